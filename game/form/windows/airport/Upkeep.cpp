// What the facilities of each model cost a day.
#include <algorithm>

#include "game/form/windows/shared/Facilities.h"

namespace tarnwick::form::upkeep {
namespace {

using data::ChipModel;

constexpr RowStyle kRows{.rows = SubForm::SHOW_UPKEEP_H, .top = 8};

struct State {
    // Ids of the models, in the order in which they are drawn.
    Ints models;  // the rows
    int32_t count = 0, cost = 0;
};

// A model costing 300 with 4 placed gives 1200. The result is 0 if the model is free or none is
// placed, and Prepare uses that to leave it out.
int32_t CostOf(const ChipModel& model) {
    return model.Upkeep() * model.PlacedNum();
}

void Prepare(SubForm&, State& state) {
    std::vector<int32_t> ids;
    for (const ChipModel& model : ChipModel::data()) {
        // Skipping comes before the sums, so the total count covers only the listed models.
        // Facilities that cost nothing are not in it.
        if (CostOf(model) == 0) continue;
        ids.push_back(model.id_);
        state.count += model.PlacedNum();
        state.cost += CostOf(model);
    }
    // Orders the rows by sort_, and models with equal sort_ stay in the order of the data.
    std::ranges::stable_sort(ids, {}, [](int32_t id) { return ChipModel::Get(id).sort_; });
    state.models = data::Ints::Of(ids);
}

void Update(SubForm& w, State& state) {
    // The list only scrolls, as no row here can be chosen.
    ScrollWithArrows(w, state.models.Length(), kRows.rows);
    if (Soft::MODORU) w.Close();
}

// Used for both the total and the rows, so their columns line up. It sets no colour, so the caller
// must do so first: black for the total, kInk for the rows.
void DrawSums(Graphics& g, const WindowInfo& window, int32_t y, int32_t count, int32_t cost) {
    g.DrawString(count, window.Box.Right - 86, y, kFromRight);
    g.DrawString(SubForm::YEN(cost), window.Area.Right(), y, kFromRight);
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    const WindowInfo window = Window::Draw2(&g, u"維持費の詳細");
    DrawCaption(g, u"名前", window.Area.X, window.Header.Y);
    DrawCaption(g, CountCaption(), window.Box.Right - 80, window.Header.Y, kFromRight);
    DrawCaption(g, u"維持費", window.Area.Right(), window.Header.Y, kFromRight);
    DrawCaption(g, u"合計", window.Area.X, window.Footer.Y);
    g.SetColor(Graphics::BLACK);
    DrawSums(g, window, window.Footer.Y, state.count, state.cost);

    SubForm::DrawScroll(g, window, state.models.Length(), kRows.rows, 0, -1);
    const auto small = pushed::FontSize(g, kRowFont);
    g.SetColor(kInk);
    // Goes only through the rows in view, and row.index is the position in the whole list.
    for (const Row& row : RowsInSight(w, window, kRows, state.models.Length())) {
        const ChipModel& model = ChipModel::Get(state.models[row.index]);
        g.DrawText(model.name_, window.Area.X, row.y, 88, kFromLeft);
        DrawSums(g, window, row.y, model.PlacedNum(), CostOf(model));
    }
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = WithState<Prepare>,
                                    .update = WithState<Update>,
                                    .draw = WithState<Draw>,
                                    .rows = RowsOf<&State::models>};

}  // namespace tarnwick::form::upkeep
