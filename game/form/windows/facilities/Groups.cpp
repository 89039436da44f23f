// The airport's facilities by model, the most popular first, behind a row for all of them; page_ 0 shows how
// they do, 1 what they are fitted with.
#include <algorithm>

#include "game/form/windows/facilities/List.h"
#include "game/form/windows/shared/Answers.h"
#include "game/game/Parts.h"
#include "game/ui/AppDraw.h"

namespace tarnwick::form::facility_groups {
namespace {

using data::ChipModel;

enum : int32_t { kFigures, kParts, kPages };
// Stands where a model id would. ChipModel::Find has no model for it, and both the row of the
// total and the list of all facilities rest on that.
constexpr int32_t kAll = -1;
constexpr RowStyle kRows{.rows = SubForm::SHOW_FACILITY_H, .top = 7, .right = 10};

struct Figures {
    int32_t count = 0, quality = 0;
    int64_t profit = 0;
};

struct State {
    // Row i is described by figures[i]. Without any models there are no rows, but figures still
    // holds the total, which the footer reads.
    Ints models;  // the rows; the first is kAll
    // Of each model; worked out once, because they need a look at the whole airport.
    std::vector<Figures> figures;
};

int32_t BestQuality(const ChipModel& model) {
    const auto best = MostPopular(model);
    return best ? std::max(best->GetTotalQuality(), 0) : 0;
}

// Starts again from a single zeroed entry for the total, then adds one for each model in the order
// of the rows: models {kAll, 7, 4} give the total, then 7, then 4. Needs models to be set.
void TakeSurvey(State& state) {
    std::vector<Figures>& table = state.figures;
    table.assign(1, {});
    for (const int32_t id : state.models) {
        if (id == kAll) continue;
        const ChipModel& model = ChipModel::Get(id);
        const int32_t best = BestQuality(model);
        table.push_back({model.PlacedNum(), std::max(model.GetQuality(), best), model.lastMonthProfit_});
        // Taken after push_back, which can move the table's storage and would leave an earlier
        // reference dangling.
        Figures& all = table.front();
        all.count += model.PlacedNum();
        all.quality = std::max(all.quality, best);
        const bool isMoney = model.chargeType_ != ChipModel::ChargeTypes::Point;
        // Points can't be added to money, and a profit of exactly -1 is left out; other losses
        // count. 500, -1 and -200 give 300.
        if (isMoney && model.lastMonthProfit_ != -1) all.profit += model.lastMonthProfit_;
    }
}

void Prepare(SubForm&, State& state) {
    std::vector<std::pair<int32_t, int32_t>> ranked;  // rank and id
    // The smaller rank comes first, and one point of quality outweighs up to 999 of sort_: sort_
    // 12 with quality 30 gives -29988, ahead of sort_ 5 with quality 29 at -28995. Equal ranks go
    // by id.
    for (const ChipModel* model : ChipModel::data().Where(IsAttraction))
        if (model->PlacedNum() > 0)
            ranked.emplace_back(model->sort_ - BestQuality(*model) * 1000, model->id_);
    std::ranges::sort(ranked);
    std::vector<int32_t> ids{kAll};
    for (const auto& [place, id] : ranked)
        ids.push_back(id);
    // With nothing placed even the row for all is dropped, and Draw writes a notice instead.
    state.models = ranked.empty() ? data::Ints(0) : data::Ints::Of(ids);
    TakeSurvey(state);
}

// In the list the player may fit a part to a facility, which changes the figures here.
void OpenList(SubForm& w, State& state, int32_t modelId) {
    const auto list = New<SubForm>(SubForm::TYPE_FACILITY_LIST);
    // Null for kAll, which makes the list show all the attractions.
    list->chipModel_ = ChipModel::Find(modelId);
    if (w.page_ == kParts) list->page_ = facility_list::kSlots;
    // The callback refers to w and state, so both must outlive the list. A result other than -1
    // closes this window with it too; otherwise the figures are taken anew, but the rows keep
    // their order under the player's cursor.
    w.Push(list, [&w, &state](const auto& closed) {
        if (closed.result_ != -1) return w.Close(closed.result_);
        TakeSurvey(state);
    });
}

void Update(SubForm& w, State& state) {
    w.ScrollControl(state.models.Length(), kRows.rows);
    TurnWithArrows(w.page_, kPages);
    if (const int32_t* modelId = Chosen(w, state.models); modelId && Selects())
        return OpenList(w, state, *modelId);
    if (Soft::MODORU) w.Close();
}

void DrawCaptions(const SubForm& w, Graphics& g, const WindowInfo& window) {
    const int32_t right = window.Box.Right, y = window.Header.Y, narrow = SubForm::Jp() ? 24 : 32;
    DrawCaption(g, u"名前", window.Area.X, y);
    DrawFitted(g, CountCaption(), right - 97, y, narrow, kFromRight, kHeadingBlue);
    if (w.page_ == kFigures) DrawFitted(g, u"人気", right - 63, y, narrow, kFromRight, kHeadingBlue);
    DrawFitted(g, w.page_ == kFigures ? String(u"先月利益") : PartsCaption(), right - 10, y, 50, kFromRight,
               kHeadingBlue);
}

void DrawParts(const SubForm& w, Graphics& g, const ChipModel& model, int32_t right, int32_t y) {
    constexpr int32_t kMost = 3;
    const Array<Ref<game::Parts>> fitted = w.apdat_->GetEquipParts(model);
    if (fitted.IsNull()) return DrawPartSlot(g, right - kSlotWidth, y, nullptr);
    // With five parts the dots take the last place and the first three are drawn to the left of
    // them; up to three fill the places to the right edge.
    if (fitted.Length() > kMost) {
        right -= kSlotWidth;
        g.DrawString(u"...", right, y + 3);
    }
    const int32_t shown = std::min(fitted.Length(), kMost);
    for (int32_t i = 0; i < shown; i++)
        DrawPartSlot(g, right - kSlotWidth * (shown - i), y, fitted[i].Get());
}

void DrawGroup(const SubForm& w, const State& state, Graphics& g, const WindowInfo& window, const Row& row) {
    const ChipModel* model = ChipModel::Find(state.models[row.index]);
    const Figures& figures = state.figures.at(row.index);
    const int32_t right = window.Box.Right, y = row.y + 2;
    DrawFitted(g, model ? model->name_ : String(u"全て"), window.Area.X, y, 72, kFromLeft,
               model ? kInk : kHeadingBlue);
    g.DrawString(Pieces(figures.count), right - 100, y, kFromRight);
    if (w.page_ == kFigures) {
        DrawQuality(g, figures.quality, right - 65, y);
        // The total is a sum of money, while a model's profit may be in points and is written in
        // its own unit.
        DrawProfit(g, model ? model->GetChargeValue(figures.profit) : SubForm::YEN(figures.profit),
                   figures.profit, right - 10, y, 52);
    } else if (model && model->HasParts()) {
        DrawParts(w, g, *model, window.Area.Right(), row.y);
    }
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    const WindowInfo window = Window::Draw2(&g, u"施設の一覧", {.page = w.page_, .pages = kPages});
    DrawCaptions(w, g, window);
    {
        // The block ends the small font before the footer is drawn.
        const auto small = pushed::FontSize(g, kRowFont);
        DrawRows(w, g, window, kRows, state.models.Length(),
                 [&](const Row& row) { DrawGroup(w, state, g, window, row); });
        if (state.models.Length() == 0)
            g.DrawString(u"無し", window.Center(), window.Area.Center().Y - 5, kAround, kInk);
    }
    const int32_t y = window.Footer.Y;
    const int64_t profit = state.figures.front().profit;
    DrawCaption(g, u"合計", window.Area.X, y);
    // The row for all isn't a kind: four rows are three kinds. Without rows the subtraction would
    // give -1.
    g.DrawString(SubForm::LT(u"<0>種類", std::max(state.models.Length() - 1, 0)), window.Box.Left + 45, y,
                 kFromLeft, kInk);
    DrawProfit(g, SubForm::YEN(profit), profit, window.Area.Right(), y, 100);
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = WithState<Prepare>,
                                    .update = WithState<Update>,
                                    .draw = WithState<Draw>,
                                    .rows = RowsOf<&State::models>};

}  // namespace tarnwick::form::facility_groups
