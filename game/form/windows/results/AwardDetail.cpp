// Which facilities have earned the points of the award, field by field.
#include "base/teskel/type/Color.h"
#include "game/data/facilities/ChipModel.h"
#include "game/form/windows/results/Stage.h"
#include "game/form/windows/shared/Lines.h"
#include "game/form/windows/shared/Rows.h"
#include "game/ui/AppDraw.h"

namespace tarnwick::form::award_detail {
namespace {

constexpr RowStyle kRows{.rows = SubForm::SHOW_RANKING_H, .top = 9};

// Headings and facilities share one list, so that scrolling can treat both as rows of equal
// height.
struct Line {
    int32_t field, points;
    const data::ChipModel* model;  // null for the field's heading
};

struct State {
    std::vector<Line> lines;
};

// Each field adds its heading and then its facilities, so a field without any still shows its
// points. The lines keep pointers to the models, which must outlive the window.
void Prepare(SubForm& w, State& state) {
    stage::Load();
    const AppData::ExamSheet sheet = w.apdat_->GetExamPoints();
    for (int32_t field = 0; field < AppData::EXAM_NUM; field++) {
        state.lines.push_back({field, sheet.points[field], nullptr});
        for (const AppData::ExamRow& row : sheet.rows[field])
            state.lines.push_back({field, row.points, &data::ChipModel::Get(row.model)});
    }
}

int32_t Count(const State& state) {
    return static_cast<int32_t>(state.lines.size());
}

// Nothing can be selected here, so the arrows only scroll and the soft key leads back.
void Update(SubForm& w, State& state) {
    ScrollWithArrows(w, Count(state), kRows.rows);
    if (Soft::MODORU) w.Close();
}

// The field picks the column in the colour picture, and rows 0 to 2 give the upper edge, the body
// and the lower edge. Together they cover 14 pixels from y - 2, without a gap.
void DrawHeading(Graphics& g, const WindowInfo& window, int32_t y, int32_t field, const String& points) {
    const int32_t x = window.Box.Left + 5, width = window.Box.Width() - 10;
    const auto& colors = *R::Ranking::Color();
    g.FillRect(x, y - 2, width, 1, colors.GetTextureColor(field, 0));
    g.FillRect(x, y - 1, width, 12, colors.GetTextureColor(field, 1));
    g.FillRect(x, y + 11, width, 1, colors.GetTextureColor(field, 2));
    g.SetColor(Graphics::WHITE);
    g.DrawStringBold(String(AppData::EXAM_NAMES[field]), x + 5, y, AppData::EXAM_COLORS[field]);
    g.DrawStringBold(points, window.Box.Right - 10, y, AppData::EXAM_COLORS[field], kFromRight);
}

void DrawFacility(Graphics& g, const WindowInfo& window, int32_t y, const data::ChipModel& model,
                  const String& points) {
    ui::AppDraw::DrawIcon(g, window.Box.Left + 10, y - 2, model);
    g.SetColor(kInk);
    // The name starts 30 from the left and is 118 narrower than the box, so it ends 88 from the
    // right. That leaves 18 pixels for the number, which ends at 70.
    g.DrawText(model.name_, window.Box.Left + 30, y, window.Box.Width() - 118, Graphics::ANCHOR_DEFAULT);
    g.DrawString(Pieces(model.PlacedNum()), window.Box.Right - 70, y, kFromRight);
    g.DrawString(points, window.Box.Right - 10, y, kFromRight);
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    const WindowInfo window = Window::Draw2(&g, u"ｴｱﾎﾟｰﾄ･ｱﾜｰﾄﾞ - 内訳 -");
    SubForm::DrawScroll(g, window, Count(state), kRows.rows, 0, GameView::VALUE_SELECT);
    g.SetColor(kHeadingBlue);
    g.DrawString(u"施設数", window.Box.Right - 60, window.Header.Y, kFromRight);
    g.DrawString(u"点数", window.Box.Right - 10, window.Header.Y, kFromRight);
    DrawFootnote(g, window, u"施設の人気を上げて点数アップ!!");

    // The smaller font is set only now, so the captions and the footnote above keep theirs.
    const auto font = pushed::FontSize(g, kRowFont);
    for (const Row& row : RowsInSight(w, window, kRows, Count(state))) {
        const Line& line = state.lines[row.index];
        const String points = SubForm::LT(u"<0>点", line.points);
        // Each kind of row sets its own colour, since a heading leaves white behind and a facility
        // leaves ink.
        if (line.model) {
            DrawFacility(g, window, row.y, *line.model, points);
        } else {
            DrawHeading(g, window, row.y, line.field, points);
        }
    }
}

}  // namespace

// The finish step releases what Prepare loads through stage, so the two must stay paired.
extern constexpr WindowKind kWindow{.prepare = WithState<Prepare>,
                                    .update = WithState<Update>,
                                    .draw = WithState<Draw>,
                                    .finish = stage::Release};

}  // namespace tarnwick::form::award_detail
