// Facilities one by one: those of chipModel_ or all, to go to or to stock anew; and those that parts_ can be
// fitted to.
#include "game/form/windows/facilities/List.h"

#include <algorithm>

#include "game/data/Rules.h"
#include "game/data/items/PartsData.h"
#include "game/form/windows/goods/Goods.h"
#include "game/form/windows/shared/Answers.h"
#include "game/game/Parts.h"
#include "game/ui/AppDraw.h"

namespace tarnwick::form {

using data::ChipModel;
using map::Building;
using ui::AppDraw;

namespace {

constexpr float kIconInSlot = 0.875f;
constexpr RowStyle kRows{.rows = SubForm::SHOW_FACILITY_H, .top = 7, .right = 10, .hidesFinger = true};

struct State {
    Facilities facilities;  // the rows
};

// Takes the list by value, so a caller can move its own in. Orders by the model's sort_ and then
// by number_, so numbers 1 and 2 of a model come in that order; ones equal in both keep their
// places.
Facilities InOrder(Facilities facilities) {
    std::ranges::stable_sort(
        facilities, {}, [](const Ref<Building>& one) { return std::pair(one->Model().sort_, one->number_); });
    return facilities;
}

// The facility in the chosen row if the select key was pressed, else null.
Ref<Building> Pick(SubForm& w, State& state) {
    // Facilities can be torn down while the window is open. They go first, because the scroll
    // length and the cursor must fit the rows that are left.
    DropDemolished(state.facilities);
    w.ScrollControl(std::ssize(state.facilities), kRows.rows);
    const Ref<Building>* chosen = Chosen(w, state.facilities);
    // Gives out a copy of the Ref, so the caller doesn't depend on the list staying as it is.
    return chosen && Selects() ? *chosen : nullptr;
}

void RefuseWhileBusy() {
    Refuse(u"その施設は工事中のため変更できません");
}

// Popularity and scenery; `right` is where the second ends.
void DrawStandingCaptions(Graphics& g, const WindowInfo& window, int32_t right) {
    DrawCaption(g, u"名前", window.Area.X, window.Header.Y);
    DrawCaption(g, u"人気", right - 32, window.Header.Y, kFromRight);
    DrawFitted(g, u"景色", right + 2, window.Header.Y, 30, kFromRight, kHeadingBlue);
}

void DrawStanding(Graphics& g, const Building& facility, int32_t right, const Row& row) {
    DrawQuality(g, facility.GetTotalQuality(), right - 35, row.y + 2);
    DrawMood(g, Scenery(facility), right, row.y + 2);
}

void DrawName(Graphics& g, const WindowInfo& window, const ChipModel& model, const String& name,
              int32_t width, const Row& row) {
    AppDraw::DrawIcon(g, window.Area.X, row.y - 1, model);
    g.DrawText(name, window.Area.X + 20, row.y + 2, width, kFromLeft);
}

void DrawSlots(Graphics& g, const Building& facility, int32_t right, const Row& row) {
    // A model with parts has one place for them; others have one for each entry of goods_.
    if (facility.Model().HasParts()) return DrawPartSlot(g, right - kSlotWidth, row.y, facility.parts_.Get());
    // The slots end at the right edge: with three, the first starts three widths to the left. A
    // null entry is a place with nothing in it and still takes its width.
    int32_t x = right - kSlotWidth * facility.goods_.Length();
    for (const data::GoodsData* goods : facility.goods_) {
        DrawSlot(g, x, row.y - 1, goods ? kGoodsSlot : kEmptySlot);
        // Begun after the slot is drawn and ended with each pass, so the icon alone is reduced and
        // the next slot has its full size.
        const auto small = pushed::Scale(g, kIconInSlot);
        if (goods) AppDraw::DrawIcon(g, x + 1, row.y, *goods, &facility.Model(), -1);
        x += kSlotWidth;
    }
}

}  // namespace

// Outside the unnamed namespace because the list of models draws its slots with it too. A null
// part gives the empty slot.
void DrawPartSlot(Graphics& g, int32_t x, int32_t rowTop, const game::Parts* part) {
    DrawSlot(g, x, rowTop - 1, part ? kPartsSlot : kEmptySlot);
    const auto small = pushed::Scale(g, kIconInSlot);
    if (part) AppDraw::DrawIcon(g, x + 1, rowTop, *part);
}

// The result is 1 when the cursor has been sent to the facility on the map.
namespace facility_list {
namespace {

void Prepare(SubForm& w, State& state) {
    // Without chipModel_ the list takes in all the attractions, not one model's facilities.
    state.facilities = InOrder(w.chipModel_ ? data::FacilitiesOf(w.chipModel_->id_) : Attractions());
}

void Update(SubForm& w, State& state) {
    TurnWithArrows(w.page_, kPages);
    const Ref<Building> facility = Pick(w, state);
    if (!facility) {
        if (Soft::MODORU) w.Close();
    } else if (w.page_ == kSlots) {
        // While work goes on, goods and parts can't be changed, but the other pages still let the
        // player go to the facility.
        facility->IsWorking() ? RefuseWhileBusy() : ChangeGoodsParts(w, facility);
    } else {
        GoTo(*facility);
        // The list of models, if it is the opener, passes the 1 on by closing with it as well.
        w.Close(1);
    }
}

// A list of all facilities counts as not selling goods, and its captions speak of parts.
bool SellsGoods(const SubForm& w) {
    return w.chipModel_ && w.chipModel_->HasGoods();
}

String LastCaption(const SubForm& w) {
    if (w.page_ == kTakings) return u"先月利益";
    if (w.page_ == kSlots && SellsGoods(w)) return SubForm::Jp() ? String(u"料理") : String(u"販売商品");
    if (w.page_ == kSlots) return PartsCaption();
    return w.chipModel_ ? w.chipModel_->GetChargeName() : String(u"料金");
}

void DrawCaptions(const SubForm& w, Graphics& g, const WindowInfo& window) {
    DrawFitted(g, LastCaption(w), window.Area.Right(), window.Header.Y, 50, kFromRight, kHeadingBlue);
    if (w.page_ != kTakings) return DrawStandingCaptions(g, window, window.Box.Right - 65);
    DrawCaption(g, u"名前", window.Area.X, window.Header.Y);
    DrawCaption(g, u"年間利用", window.Box.Right - 90, window.Header.Y, kFromRight);
}

// In a list of one model the number is enough. Seats and plants have no number.
String NameIn(const SubForm& w, const Building& facility) {
    // An empty String stands for no number, so both cases fall back on the model's name.
    const String number = w.chipModel_ ? facility.GetName() : String(u"");
    return number.IsNullOrEmpty() ? facility.Model().name_ : number;
}

void DrawFacility(const SubForm& w, const State& state, Graphics& g, const WindowInfo& window,
                  const Row& row) {
    const Building& facility = *state.facilities[row.index];
    const ChipModel& model = facility.Model();
    const int32_t right = window.Area.Right(), y = row.y + 2;
    // Set before the name is drawn. Only kSlots greys out a busy facility, since that is the page
    // where Update refuses it.
    if (w.page_ == kSlots && facility.IsWorking()) g.SetColor(kGreyedOut);
    DrawName(g, window, model, NameIn(w, facility), 52, row);
    if (w.page_ == kTakings) {
        g.DrawString(SubForm::LT(u"<0>人", facility.GetVisitorRecordNum()), right - 80, y, kFromRight);
        return DrawProfit(g, model.GetChargeValue(facility.lastMonthProfit_), facility.lastMonthProfit_,
                          right, y, 75);
    }
    DrawStanding(g, facility, right - 55, row);
    if (w.page_ == kSlots) return DrawSlots(g, facility, right, row);
    // The last column stays blank for a model without a charge.
    if (model.chargeType_ != ChipModel::ChargeTypes::None)
        DrawFitted(g, model.GetChargeValue(facility.GetTotalCharge()), right, y, 50, kFromRight, row.ink);
}

void DrawFooter(const SubForm& w, const State& state, Graphics& g, const WindowInfo& window) {
    if (w.page_ == kSlots)
        return DrawFootnote(g, window,
                            SellsGoods(w) ? String(u"選択した施設の料理を変更します")
                                          : String(u"選択した施設の用品を変更します"));
    // In a list of one model the title has its name already. In the list of all, the footer gives
    // the chosen facility's name and address.
    if (w.chipModel_) return DrawFootnote(g, window, u"選択した施設へ移動します");
    const Ref<Building>* listed = Chosen(w, state.facilities);
    if (!listed) return;
    const Building& chosen = **listed;
    DrawFitted(g, chosen.Model().name_, window.Area.X, window.Footer.Y, 105, kFromLeft, kHeadingBlue);
    // LT takes its values as one string, parted by tabs: 12 and 34 go in with a tab between them
    // and fill <0> and <1>.
    g.DrawString(SubForm::LT(u"住所(<0>,<1>)", String::Of(chosen.xi_) + u"\t" + String::Of(chosen.yi_)),
                 window.Area.Right(), window.Footer.Y, kFromRight, kInk);
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    const String title =
        SubForm::LT(w.chipModel_ ? w.chipModel_->name_ : String(u"全ての施設")) + SubForm::LT(u"一覧 ");
    const WindowInfo window = Window::Draw2(&g, title, {.page = w.page_, .pages = kPages});
    DrawCaptions(w, g, window);
    DrawFooter(w, state, g, window);
    const auto small = pushed::FontSize(g, kRowFont);
    DrawRows(w, g, window, kRows, std::ssize(state.facilities),
             [&](const Row& row) { DrawFacility(w, state, g, window, row); });
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = WithState<Prepare>,
                                    .update = WithState<Update>,
                                    .draw = WithState<Draw>,
                                    .rows = RowsOf<&State::facilities>};

}  // namespace facility_list

// The result is 1 when the opener should fit the part to building_.
namespace equip_list {
namespace {

void Prepare(SubForm& w, State& state) {
    Facilities fitting;
    // Goes by model, since whether a part fits is asked of the model. Each facility of a fitting
    // model is listed, including busy ones and ones that hold a part already.
    for (const ChipModel& model : ChipModel::data())
        if (w.parts_->Data()->CheckEquip(model))
            std::ranges::copy(data::FacilitiesOf(model.id_), std::back_inserter(fitting));
    state.facilities = InOrder(std::move(fitting));
}

void Update(SubForm& w, State& state) {
    const Ref<Building> facility = Pick(w, state);
    if (!facility) {
        // With nothing that fits, the select key closes the window as well, since there is nothing
        // to pick.
        if (Soft::MODORU || (state.facilities.empty() && Selects())) w.Close();
    } else if (facility->IsWorking()) {
        RefuseWhileBusy();
    } else {
        // Must be set before Close, which hands over to the opener. The part isn't fitted here.
        w.building_ = facility;
        w.Close(1);
    }
}

// What the part is for, while none of it stands. One from an earlier game may fit only what isn't known yet.
void DrawMissing(const SubForm& w, Graphics& g, const WindowInfo& window) {
    const std::vector<ChipModel*> models = w.parts_->Data()->GetEquipModels();
    DrawCaption(g, u"装備可能な施設", window.Area.X, window.Header.Y);
    DrawFootnote(g, window, u"空港内に存在していません");
    const auto small = pushed::FontSize(g, kRowFont);
    g.SetColor(kGreyedOut);
    // Without models the loop below has no rows, and this line takes their place.
    if (models.empty()) g.DrawString(SubForm::LT(u"？？？？"), window.Area.X + 20, window.Box.Top + 9);
    // These are models, not facilities that could be chosen: Update counts the rows of
    // state.facilities, which is empty here.
    for (const Row& row : RowsInSight(w, window, kRows, std::ssize(models)))
        DrawName(g, window, *models[row.index], models[row.index]->name_, 160, row);
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    const WindowInfo window = Window::Draw2(&g, SubForm::LT(u"<0>の装備", w.parts_->GetName()));
    // Also comes about if the last facility is torn down while the window is open, since Pick
    // drops it.
    if (state.facilities.empty()) return DrawMissing(w, g, window);
    const int32_t standingEnd = window.Box.Right - 37;
    DrawStandingCaptions(g, window, standingEnd);
    DrawFitted(g, u"用品", window.Box.Right - 5, window.Header.Y, 27, kFromRight, kHeadingBlue);
    DrawFootnote(g, window, u"装備する施設を選びましょう");

    const auto small = pushed::FontSize(g, kRowFont);
    // A copy, because kRows is shared with the other list, whose rows don't ask for the second
    // tap.
    RowStyle style = kRows;
    style.takesTwoTaps = true;
    DrawRows(w, g, window, style, std::ssize(state.facilities), [&](const Row& row) {
        const Building& facility = *state.facilities[row.index];
        if (facility.IsWorking()) g.SetColor(kGreyedOut);
        DrawName(g, window, facility.Model(), facility.Model().name_, 78, row);
        DrawStanding(g, facility, standingEnd, row);
        DrawSlots(g, facility, window.Area.Right(), row);
    });
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = WithState<Prepare>,
                                    .update = WithState<Update>,
                                    .draw = WithState<Draw>,
                                    .rows = RowsOf<&State::facilities>};

}  // namespace equip_list
}  // namespace tarnwick::form
