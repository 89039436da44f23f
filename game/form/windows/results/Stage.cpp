/*
 * Draws one scored field as a plate with icon, name, bar and number, and looks after the pictures
 * this takes. A window calls Load first, because PlateOf takes the row height from a loaded
 * picture and DrawField builds on PlateOf. Callers can ask PlateOf for the same rectangle to place
 * a cursor or touch area on it. The pictures are shared between windows, so Release drops them
 * only when no living window of the known kinds remains.
 */
#include "game/form/windows/results/Stage.h"

#include "base/teskel/graph/Graph.h"
#include "base/teskel/type/Color.h"
#include "framework/form/FormManager.h"
#include "game/ui/GUtil.h"

namespace tarnwick::form::stage {

using velto::teskel::type::Rect;

namespace {

// Each group has four frames, one for each field, so a field must be from 0 to 3: field 2 has
// plate 2, bar 6, filling 10 and tick 14.
constexpr int32_t kPlate = 0, kBar = 4, kFilling = 8, kTick = 12;  // the first frames of the gauge
constexpr int32_t kBarLeft = 65, kBesideBar = 73;

// A further type of window that draws with these pictures has to be listed here, or Release may
// take them away while it is open.
bool UsesStage(const SubForm& w) {
    return w.type_ == SubForm::TYPE_RANKING || w.type_ == SubForm::TYPE_RANKING_SCORE ||
           w.type_ == SubForm::TYPE_RANKING_DETAIL || w.type_ == SubForm::TYPE_FAIR_RESULT;
}

// Spreads scores from 1 to the maximum evenly over lengths from 1 to the plate's width less 79, so
// a plate 179 wide gives 1 to 100. Ticks and fillings both use it and therefore agree.
int32_t LengthOf(const Rect& plate, int32_t score) {
    return velto::teskel::graph::Graph::Easing(1, plate.Width - kBesideBar - 6, AppData::EXAM_POINT_MAX - 1,
                                               score - 1, 0);
}

void DrawTicks(Graphics& g, const Rect& plate, int32_t field) {
    constexpr int32_t kStep = 100;
    for (int32_t score = kStep; score < AppData::EXAM_POINT_MAX; score += kStep)
        R::Ranking::Gauge()->Draw(g, plate.X + kBarLeft + 2 + LengthOf(plate, score), plate.Y + 5,
                                  kTick + field, -1);
}

void DrawFilling(Graphics& g, const Rect& plate, int32_t field, int32_t score) {
    // The scale begins at 1, so a score of zero has no length and leaves the bar empty.
    if (score < 1) return;
    R::Ranking::Gauge()->DrawRepeat(g, plate.X + kBarLeft + 3, plate.Y + 8, LengthOf(plate, score), -1,
                                    kFilling + field);
}

}  // namespace

void Load() {
    // Several windows may call this; only the first loads.
    if (!R::Ranking::Resource()) R::Ranking::Load();
}

void Release(SubForm& w) {
    for (int32_t i = 0; i < w.formMan_->GetFormsNum(); i++) {
        const auto other = As<SubForm>(w.formMan_->GetForm(i));
        // Forms of other classes come out as null and are passed over. One living user is enough
        // to keep the pictures.
        if (other && other->IsAlive() && UsesStage(*other)) return;
    }
    R::Ranking::Dispose();
}

Rect PlateOf(const WindowInfo& window, int32_t field) {
    const int32_t height = R::Ranking::Gauge()->GetBRect(kPlate).Height - 5;
    // Rows follow each other with a gap of one. A picture 35 high gives plates of 30, and field 2
    // begins 6 + 62 below the top of the box.
    return {window.Box.Left + 4, window.Box.Top + 6 + field * (height + 1), window.Box.Width() - 8, height};
}

void DrawField(Graphics& g, const WindowInfo& window, int32_t field, int32_t score, int32_t before) {
    const Rect plate = PlateOf(window, field);
    auto& gauge = *R::Ranking::Gauge();
    gauge.DrawHorizontalRectLayer(g, plate.X, plate.Y, plate.Width, plate.Height, kPlate + field, 0);
    R::Ranking::Icon()->Draw(g, plate.X + 4, plate.Y + plate.Height / 2 - 23, field, -1);
    {
        const auto font = pushed::FontSize(g, 9);
        g.SetColor(Graphics::WHITE);
        g.DrawStringBold(String(AppData::EXAM_NAMES[field]), plate.X + 4, plate.Y + 3,
                         AppData::EXAM_COLORS[field]);
    }
    gauge.DrawHorizontalLayer(g, plate.X + kBarLeft, plate.Y + 5, plate.Width - kBesideBar, kBar + field, 0);
    DrawTicks(g, plate, field);
    DrawFilling(g, plate, field, score);
    // The old score is painted darker over the new one, so the gain stays bright at the end: from
    // 220 to 300, the last 80 points. After a fall or no change there is no gain to show.
    if (before < score) {
        const auto darker = pushed::RenderMode(g, Graphics::OP_REPL, 240, 0);
        DrawFilling(g, plate, field, before);
    }
    {
        const auto faint = pushed::Opacity(g, 128);
        // The filling has covered the first ticks, so they are drawn again over it, half
        // transparent.
        DrawTicks(g, plate, field);
    }
    ui::GUtil::DrawNumImage(g, R::Ranking::NumRanking1(), u"", score, SubForm::Jp() ? String(u"a") : u"",
                            plate.Right() - 50, plate.Y + 20, 0, kFromRight);
}

}  // namespace tarnwick::form::stage
