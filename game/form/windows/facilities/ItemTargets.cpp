// The models on which item_ can be used. The window stays open as long as the player has another one of the
// item. The rows tell what the item does to each model; if the window is opened with a page_ other than 0,
// they tell what each model is worth to the airport.
#include <algorithm>

#include "game/data/items/ItemData.h"
#include "game/form/windows/shared/Facilities.h"
#include "game/ui/AppDraw.h"
#include "game/ui/GUtil.h"

namespace tarnwick::form::item_targets {
namespace {

using data::ChipModel;

constexpr RowStyle kRows{
    .rows = SubForm::SHOW_FACILITY_H, .top = 8, .right = 10, .takesTwoTaps = true, .hidesFinger = true};

struct State {
    Ints models;  // the rows
};

void Prepare(SubForm& w, State& state) {
    std::vector<int32_t> ids;
    for (const ChipModel* model : ChipModel::data().With(ChipModel::FLAG_VISIT))
        if (model->PlacedNum() > 0) ids.push_back(model->id_);
    // The greatest Promise comes first, being negated for the ascending sort; equal ones go by
    // sort_. This is done when the window opens, so rows don't change places after a use, even if
    // the item now promises something else.
    std::ranges::stable_sort(ids, {}, [&](int32_t id) {
        const ChipModel& model = ChipModel::Get(id);
        return std::pair(-Promise(model, *w.item_), model.sort_);
    });
    state.models = data::Ints::Of(ids);
}

void Use(SubForm& w, ChipModel& model) {
    const auto effect = New<SubForm>(SubForm::TYPE_USE_ITEM_EFFECT);
    effect->item_ = w.item_;
    effect->chipModel_ = &model;
    // The item is spent before the stock is looked at: of two, one is left and the window stays
    // open under the effect; of one, none is left and the window closes.
    w.item_->SubStock(1);
    w.Push(effect);
    if (w.item_->GetStock() < 1) w.Close();
}

void Update(SubForm& w, State& state) {
    w.ScrollControl(state.models.Length(), kRows.rows);
    // The stock is tested here as well so that it can't be taken below zero, should an update
    // still come after the last one was spent.
    if (const int32_t* id = Chosen(w, state.models); id && Selects() && w.item_->GetStock() > 0)
        return Use(w, ChipModel::Get(*id));
    if (Soft::MODORU) w.Close();
}

void DrawHeader(const SubForm& w, Graphics& g, const WindowInfo& window) {
    const int32_t x = window.Area.X, y = window.Header.Y;
    DrawSlot(g, x - 1, y - 2, kGoodsSlot);
    ui::AppDraw::DrawIcon(g, x, y - 1, *w.item_);
    ui::GUtil::DrawNumImage(g, R::Com::Num18(), u"c", w.item_->GetStock(), u"", x + 18, y + 2, 0, kFromLeft);
    const bool tellsEffect = w.page_ == 0;
    // 60 and 80 are the distances at which DrawTarget centres this column, so they must change
    // together.
    DrawCaption(g, tellsEffect ? u"効果" : u"人気", window.Box.Right - (tellsEffect ? 60 : 80), y, kAround);
    DrawCaption(g, tellsEffect ? u"回数" : u"料金", window.Area.Right(), y, kFromRight);
}

void DrawTarget(const SubForm& w, const State& state, Graphics& g, const WindowInfo& window, const Row& row) {
    const ChipModel& model = ChipModel::Get(state.models[row.index]);
    const int32_t y = row.y + 2, right = window.Area.Right();
    ui::AppDraw::DrawIcon(g, window.Area.X, row.y - 1, model);
    g.DrawText(model.name_, window.Area.X + 20, y, 98, kFromLeft);
    // Must split on the page in the same way as DrawHeader, or captions and figures won't match.
    if (w.page_ != 0) {
        DrawQualityAround(g, model.GetQuality(), window.Box.Right - 80, y);
        return g.DrawString(model.GetChargeValue(model.GetCharge()), right, y, kFromRight);
    }
    DrawItemEffect(g, model, *w.item_, window.Box.Right - 60, y);
    // The column stays blank at 0.
    if (const int32_t uses = model.GetItemUseNum(*w.item_); uses != 0)
        g.DrawString(SubForm::LT(u"<0>回", uses), right, y, kFromRight);
}

// Drawn for the chosen row on either page, so a model's worth can be seen while the rows tell the
// item's effect. The charge is left out for a model that takes none.
void DrawWorth(Graphics& g, const WindowInfo& window, const ChipModel& model) {
    const int32_t y = window.Footer.Y, right = window.Area.Right();
    DrawFitted(g, u"人気", window.Area.X - 5, y, 30, kFromLeft, kHeadingBlue);
    DrawQuality(g, model.GetQuality(), window.Area.X + 50, y + 1);
    if (model.chargeType_ == ChipModel::ChargeTypes::None) return;
    DrawCaption(g, model.GetChargeName(), right - 70, y);
    g.DrawString(model.GetChargeValue(model.GetCharge()), right + 5, y, kFromRight, kInk);
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    const WindowInfo window = Window::Draw2(&g, u"強化する施設の一覧");
    DrawHeader(w, g, window);
    // A new airport can have seeds from an earlier one before it has a facility.
    if (state.models.Length() == 0) DrawFootnote(g, window, u"使える施設がまだありません");
    // Kept to the end of the function, so the worth in the footer is small too, while the header
    // and the footnote are already drawn in the normal size.
    const auto small = pushed::FontSize(g, kRowFont);
    DrawRows(w, g, window, kRows, state.models.Length(),
             [&](const Row& row) { DrawTarget(w, state, g, window, row); });
    // Shares the footer with the footnote above, but without rows there is no chosen one, so the
    // two don't meet.
    if (const int32_t* id = Chosen(w, state.models)) DrawWorth(g, window, ChipModel::Get(*id));
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = WithState<Prepare>,
                                    .update = WithState<Update>,
                                    .draw = WithState<Draw>,
                                    .rows = RowsOf<&State::models>,
                                    .spendsAtOnce = true};

}  // namespace tarnwick::form::item_targets
