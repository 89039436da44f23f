// What the facilities of each model in list1_ cost a day.
#include <algorithm>

#include "game/form/windows/shared/Facilities.h"

namespace tarnwick::form::upkeep {
namespace {

using data::ChipModel;

constexpr RowStyle kRows{.rows = SubForm::SHOW_UPKEEP_H, .top = 8};

int32_t& TotalCount(SubForm& w) {
    return w.value1_;
}

int32_t& TotalCost(SubForm& w) {
    return w.value2_;
}

int32_t CostOf(const ChipModel& model) {
    return model.Upkeep() * model.PlacedNum();
}

void Prepare(SubForm& w) {
    std::vector<int32_t> ids;
    for (const ChipModel& model : ChipModel::data()) {
        if (CostOf(model) == 0) continue;
        ids.push_back(model.id_);
        TotalCount(w) += model.PlacedNum();
        TotalCost(w) += CostOf(model);
    }
    std::ranges::stable_sort(ids, {}, [](int32_t id) { return ChipModel::Get(id).sort_; });
    w.list1_ = data::Ints::Of(ids);
}

void Update(SubForm& w) {
    ScrollWithArrows(w, w.list1_.Length(), kRows.rows);
    if (Soft::MODORU) w.Pop();
}

void DrawSums(Graphics& g, const WindowInfo& window, int32_t y, int32_t count, int32_t cost) {
    g.DrawString(count, window.Box.Right - 86, y, kFromRight);
    g.DrawString(SubForm::YEN(cost, true), window.Area.Right(), y, kFromRight);
}

void Draw(SubForm& w, Graphics& g) {
    const WindowInfo window = Window::Draw2(&g, u"維持費の詳細");
    DrawCaption(g, u"名前", window.Area.X, window.Header.Y);
    DrawCaption(g, CountCaption(), window.Box.Right - 80, window.Header.Y, kFromRight);
    DrawCaption(g, u"維持費", window.Area.Right(), window.Header.Y, kFromRight);
    DrawCaption(g, u"合計", window.Area.X, window.Footer.Y);
    g.SetColor(Graphics::BLACK);
    DrawSums(g, window, window.Footer.Y, TotalCount(w), TotalCost(w));

    SubForm::DrawScroll(g, window, w.list1_.Length(), kRows.rows, 0, -1);
    const auto small = pushed::FontSize(g, kRowFont);
    g.SetColor(kInk);
    for (const Row& row : RowsInSight(w, window, kRows, w.list1_.Length())) {
        const ChipModel& model = ChipModel::Get(w.list1_[row.index]);
        g.DrawText(model.name_, window.Area.X, row.y, 88, kFromLeft);
        DrawSums(g, window, row.y, model.PlacedNum(), CostOf(model));
    }
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = Prepare, .update = Update, .draw = Draw};

}  // namespace tarnwick::form::upkeep
