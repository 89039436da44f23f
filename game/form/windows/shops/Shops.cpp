// The two shops that are lists: the merchant's, for money, and the one for medals.
#include "game/S.h"
#include "base/teskel/ui/text/TextLayout.h"
#include "framework/script/ScriptData.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/items/ItemData.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/form/windows/shared/Answers.h"
#include "game/form/windows/shared/Facilities.h"
#include "game/formula/CustomFormula.h"
#include "game/ui/AppDraw.h"
#include "game/ui/DataPack.h"
#include "game/ui/GUtil.h"
#include "game/ui/TouchGuide.h"

namespace tarnwick::form {

using data::ChipModel;
using data::EventData;
using data::ItemData;
using ui::AppDraw;
using ui::DataList;
using ui::DataPack;
using ui::GUtil;
using ui::TouchGuide;

namespace {

// The goods of one open shop. A row whose number falls to 0 stays in the list until the window
// closes, so the indexes of the other rows don't shift under the cursor.
struct State {
    // Each pack has an item or a facility model, and the number that is left, or -1 if there is no limit.
    Ref<DataList> wares = New<DataList>(0);
};

// The place is added to the ware's own sort number, which moves whole groups of goods without
// changing the order within a group.
template <class Ware>
void Offer(State& state, Ware& ware, int32_t count, int32_t place) {
    state.wares->List.push_back(DataPack::Make(ware, count)->SetSort(ware.sort_ + place));
}

// Each purchase raises the price.
template <class Ware>
void BookSale(Ware& ware, DataPack& row) {
    ware.buyNum_++;
    ware.raiseUp_++;
    ware.acquired_ = true;
    ware.saleNew_ = false;
    // The ware and its row are both lowered, so the open list agrees with the data without being
    // built anew: 3 left in both become 2 in both. Goods without a limit leave here with their
    // numbers unchanged.
    if (ware.saleInfinity_ || ware.saleNum_ < 1) return;
    ware.saleNum_--;
    row.SetNum(row.Num() - 1);
}

std::vector<Value> Rows(const SubForm&, const State& state) {
    return {state.wares->List.begin(), state.wares->List.end()};
}

// The row that the player wants to buy in this update, or null.
Ref<DataPack> Wanted(SubForm& w, State& state) {
    w.ScrollControl(state.wares->Count(), SubForm::SHOW_SHOP_H);
    const auto* row = Chosen(w, state.wares->List);
    // A number of -1 passes this test, so goods without a limit can be bought, and choosing a
    // sold-out row does nothing. The row is null when select_ lies outside the list, as it does
    // after LeaveRow.
    return row && Selects() && (*row)->Num() != 0 ? *row : nullptr;
}

// -1 for things that aren't kept in stock.
int32_t Owned(const DataPack& row) {
    if (const auto model = row.Get<ChipModel>()) return model->GetStockNum();
    const auto item = row.Get<ItemData>();
    if (!item || item->id_ == ItemData::ID_MEDAL_MONEY || item->id_ == ItemData::ID_MEDAL_POINT) return -1;
    // An item that stands for a facility or for another item has no count of its own that matters
    // here. What the player owns is the stock of the thing it stands for.
    if (item->relativeModel_) return item->relativeModel_->GetStockNum();
    if (item->relativeItem_) return item->relativeItem_->GetStock();
    return item->Check(ItemData::FLAG_INVENTORY) ? item->GetStock() : -1;
}

void DrawDetails(const SubForm& w, const State& state, Graphics& g, const WindowInfo& window) {
    const auto& box = window.Box;
    DrawRule(g, window, box.Bottom - 33, 2, kRuleBrown);
    const auto* row = Chosen(w, state.wares->List);
    if (!row) return;
    const int32_t owned = Owned(**row);
    // The explanation gives up 40 of its width when the number owned stands to its right, and has
    // the whole width when Owned gives -1.
    DrawExplanation(g, velto::teskel::ui::TextLayout::RemovePositionTag((*row)->GetComment()), window.Area.X,
                    box.Bottom - 30, window.Area.Width - (owned == -1 ? 0 : 40), 27, 0);
    if (owned == -1) return;
    DrawFitted(g, u"所有数", window.Area.Right(), box.Bottom - 30, 36, kFromRight, kHeadingBlue);
    g.DrawString(Pieces(owned), window.Area.Right(), box.Bottom - 16, kFromRight, kInk);
}

void DrawCount(Graphics& g, const DataPack& row, int32_t right, int32_t y) {
    // Neither 0 nor -1 is drawn: a sold-out row shows no number, and goods without a limit have
    // none.
    if (row.Num() > 0) GUtil::DrawNumImage(g, R::Com::Num18(), row.Num(), right, y, 0, kFromRight);
}

}  // namespace

namespace shop {
namespace {

using data::AirplaneData;
using velto::teskel::surface::TouchOption;

constexpr RowStyle kRows{.rows = SubForm::SHOW_SHOP_H, .top = 6, .step = 20, .takesTwoTaps = true};
constexpr int32_t kToAircraft = 0;  // the row that leads to the aircraft has this in place of a ware

// What is new comes first, and facilities last.
void FillShelves(State& state) {
    // With a sort number of 20, a new item gets -980, an older one 20, a new facility 9020 and an
    // older one 10020. The groups stay apart only while the sort numbers are small against these
    // steps.
    constexpr int32_t kNew = -1000, kFacilities = 10000;
    for (ItemData& item : ItemData::data())
        if (item.saleNum_ > 0 && item.saleShop_ != ItemData::SHOP_MEDAL)
            Offer(state, item, item.saleNum_, item.new_ ? kNew : 0);
    for (ChipModel& model : ChipModel::data())
        if (const int32_t count = data::OnOffer(model); count > 0)
            Offer(state, model, count, kFacilities + (model.new_ ? kNew : 0));
    // The row for the aircraft goes in after the sorting, because it has no ware and no sort
    // number to hold it at the top. It is there only if some model is on sale.
    state.wares->Sort();
    if (AirplaneData::data().FirstWhere(std::mem_fn(&AirplaneData::sale_)))
        state.wares->List.insert(state.wares->List.begin(), DataPack::Make(kToAircraft));
}

void Prepare(SubForm& w, State& state) {
    FillShelves(state);
    w.apdat_->touchGuide_()->Remove(TouchGuide::ID_SHOP);
    // This is asked before the greeting below. On the first visit the merchant hasn't introduced
    // himself yet, so the sale for bad weather isn't mentioned before he has.
    if (S::Weather() != 0 && AppData::CheckAlreadyEvent(EventData::ID_MERCHANT_IN))
        SpeakOverOnce(w, EventData::ID_BAD_WEATHER_SALE);
    SpeakOverOnce(w, EventData::ID_MERCHANT_IN);
}

void HandOver(ItemData& item, DataPack& row) {
    BookSale(item, row);
    item.AddStock(1);
    // An item with FLAG_USE only goes into stock. For the others the script runs at once, as part
    // of the purchase.
    if (!item.Check(ItemData::FLAG_USE)) AppData::ExecuteScript(item.execsScript_);
}

// The first purchase of an ordinary model makes it known and adds no piece to the stock. A unique
// model gives its piece the first time, too, and a known model gives one piece with each purchase.
// A notice is pushed only when the model was new.
void HandOver(SubForm& w, ChipModel& model, DataPack& row) {
    // This has to be read before ChangeState, since the stock and the notice below both depend on
    // the state before the purchase.
    const bool isNew = model.state_ == ChipModel::STATE_UNFINDED;
    if (isNew) model.ChangeState(ChipModel::STATE_FINDED);
    if (!isNew || model.Check(ChipModel::FLAG_UNIQUE)) data::AddToStock(model, 1);
    BookSale(model, row);
    // This comes after BookSale so that it has the last word on the row. If the model, with its
    // new state and stock, is no longer worth buying, the row shows as sold out even if its number
    // was still above 0.
    if (!data::IsWorthBuying(model)) row.SetNum(0);
    if (!isNew) return;
    const auto notice = New<SubForm>(SubForm::TYPE_NEW_BUILD);
    notice->data_ = DataPack::Make(model);
    notice->arg1_ = SubForm::kPaidPresent;
    w.Push(notice);
}

void Buy(SubForm& w, DataPack& row) {
    // The price is taken before HandOver, because BookSale raises it for the next purchase. When
    // the purchase is refused, neither money nor goods have been touched yet.
    const int32_t price = row.GetSalePrice();
    if (RefuseUnlessPaid(price)) return;
    AppData::PlaySe(R::Sound::COIN);
    w.apdat_->SubMoney(price, AppData::REPORT_SHOP);
    if (const auto item = row.Get<ItemData>()) HandOver(*item, row);
    if (const auto model = row.Get<ChipModel>()) HandOver(w, *model, row);
    if (!AppData::IsTopForm(w)) return LeaveRow(w);  // a window tells the player what he has bought
    // A purchase gets this far only if no other window has opened over the shop. The first of
    // these is answered by a talk, and later ones by a short message with the name of the ware.
    if (!AppData::CheckAlreadyEvent(EventData::ID_PURCHASE_FINISH))
        return SpeakOver(w, EventData::ID_PURCHASE_FINISH);
    ToastDone(SubForm::LT(u"<0>を購入しました", row.Name()));
}

void Update(SubForm& w, State& state) {
    w.ScrollControlLR(state.wares->Count(), kRows.rows);
    // A purchase, or the way to the aircraft, ends the update, so the back key isn't looked at in
    // the same one.
    if (const Ref<DataPack> row = Wanted(w, state))
        return *row == kToAircraft ? PushAndPassOn(w, New<SubForm>(SubForm::TYPE_PLANE_SHOP)) : Buy(w, *row);
    if (!Soft::MODORU) return;
    AppData::TryExecEvent(EventData::ID_MERCHANT_OUT);
    w.Close();
}

void DrawWayToAircraft(const SubForm& w, Graphics& g, const WindowInfo& window, const Row& row) {
    const auto& area = window.Area;
    R::Com::Transport()->DrawAnchor(g, area.X + 8, row.y + 7, 0, kCentred);
    DrawCaption(g, u"『飛行機の購入』", area.X + 20, row.y + 2);
    DrawOnwardArrows(g, area.Right(), row.y + 3);
    if (AirplaneData::data().FirstWhere(
            [](const AirplaneData& model) { return model.sale_ && model.saleNew_; }))
        DrawNewBadge(g, area.X - 6, row.y - 4);
    // The point is set while drawing because the place of the row is known only here. If the row
    // is scrolled out of sight, the point keeps its last value.
    if (w.apdat_->touchGuide_()->IsShow(TouchGuide::ID_PLANE_SHOP))
        w.touchGuidePoint_ = {area.Right() - 50, row.y + 3};
}

// The price is blue while bad weather lowers it. What is free can't get cheaper.
void DrawPrice(Graphics& g, int32_t price, int32_t right, const Row& row) {
    // The test for money comes first: a lowered price that the player still can't pay is red, not
    // blue. A price of 0 that passes it has the colour of the row even in bad weather.
    const int32_t color = !AppData::CheckMoney(price)      ? kLossRed
                          : S::Weather() != 0 && price > 0 ? Graphics::BLUE
                                                           : row.ink;
    DrawFitted(g, SubForm::YEN(price), right, row.y + 2, 48, kFromRight, color);
}

// The pack must hold an item or a model, since the model is used unchecked wherever there is no
// item. Draw therefore sends the row for the aircraft to DrawWayToAircraft.
void DrawWare(Graphics& g, const WindowInfo& window, const Row& row, const DataPack& pack) {
    const auto& area = window.Area;
    const auto model = pack.Get<ChipModel>();
    const auto item = pack.Get<ItemData>();
    AppDraw::DrawIcon(g, area.X, row.y - 1, pack);
    DrawFitted(g, pack.Name(), area.X + 20, row.y + 2, 92, kFromLeft, pack.Num() == 0 ? kGreyedOut : row.ink);
    if (pack.Num() != 0) DrawPrice(g, pack.GetSalePrice(), area.Right(), row);
    if (item ? item->saleNew_ : !model->acquired_) DrawNewBadge(g, area.X - 6, row.y - 4);
    // Being drawn counts as being read, so goods further down stay unread until the player scrolls
    // to them.
    pack.Get<velto::framework::data::BaseData>()->SetRead(true);
    // The first purchase of an ordinary facility gives no piece, as HandOver shows, so no number
    // of pieces is drawn for it.
    const bool isPieces =
        item || model->Check(ChipModel::FLAG_UNIQUE) || model->state_ != ChipModel::STATE_UNFINDED;
    if (isPieces && !pack.IsSaleInfinity()) DrawCount(g, pack, window.Box.Right - 62, row.y + 2);
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    const WindowInfo window = Window::Draw2(&g, u"アイテムの購入", {.taller = 2});
    const int32_t count = state.wares->Count(), top = window.Header.Y;
    SubForm::DrawScroll(g, window, count, kRows.rows, 0, GameView::VALUE_SELECT);
    DrawCaption(g, u"合計", window.Area.X, top);
    g.DrawString(SubForm::LT(u"<0>種類", count), window.Area.X + 32, top, kFromLeft, kInk);
    DrawCaption(g, u"在庫", window.Box.Right - 56, top, kFromRight);
    DrawCaption(g, u"価格", window.Area.Right(), top, kFromRight);
    DrawFootnote(g, window, u"選択した商品を購入します");
    // The headings above keep the usual font. The small one holds to the end of the function, so
    // the details are drawn in it, too.
    const auto small = pushed::FontSize(g, kRowFont);
    // DrawRows would do these steps itself, but it has one touch option for the whole list. Here
    // the row for the aircraft, which spends nothing, gets an option of its own, and null leaves
    // the two taps of kRows to the goods.
    for (const Row& row : RowsInSight(w, window, kRows, count)) {
        const DataPack& pack = *(*state.wares)[row.index];
        BeginRow(g, window, kRows, row, pack == kToAircraft ? TouchOption::Create() : nullptr);
        pack == kToAircraft ? DrawWayToAircraft(w, g, window, row) : DrawWare(g, window, row, pack);
        DrawFinger(w, g, window, kRows, row);
    }
    if (count == 0) g.DrawString(u"在庫切れです", kMiddle, window.Box.Top + 8, kAround, kInk);
    DrawDetails(w, state, g, window);
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = WithState<Prepare>,
                                    .update = WithState<Update>,
                                    .draw = WithState<Draw>,
                                    .rows = WithState<Rows>,
                                    .spendsAtOnce = true};

}  // namespace shop

namespace medal_shop {
namespace {

constexpr RowStyle kRows{.rows = SubForm::SHOW_SHOP_H, .top = 9, .takesTwoTaps = true};

// Medals are an item whose stock is the purse of this shop: the price is compared with that stock,
// and paying lowers it.
ItemData& Medal() {
    return ItemData::Get(ItemData::ID_MEDAL);
}

void Prepare(SubForm& w, State& state) {
    for (ItemData& item : ItemData::data()) {
        if (item.saleShop_ != ItemData::SHOP_MEDAL) continue;
        const int32_t shortfall = item.saleNumFirst_ - item.saleNum_ - item.buyNum_;
        if (!item.saleInfinity_ && shortfall > 0) item.saleNum_ = shortfall;
        // An item that was sold out earlier isn't offered when the window opens again. One that
        // sells out during this visit stays as a grey row with the number 0.
        if (item.saleInfinity_ || item.saleNum_ > 0)
            Offer(state, item, item.saleInfinity_ ? -1 : item.saleNum_, 0);
    }
    state.wares->Sort();
    w.apdat_->touchGuide_()->Remove(TouchGuide::ID_MEDAL);
    const bool isKnown = AppData::CheckAlreadyEvent(EventData::ID_MEDALSHOP_APPEAR);
    // Something is said at each visit, the introduction first and a greeting later. The list
    // therefore opens with no row chosen.
    SpeakOver(w, isKnown ? EventData::ID_MEDALSHOP_ENTER : EventData::ID_MEDALSHOP_APPEAR);
}

void Buy(SubForm& w, DataPack& row) {
    // As in the other shop, the price must be read before BookSale raises it. With 4 medals and a
    // price of 5 the purchase is refused and nothing has changed; with 5 medals the stock falls to
    // 0.
    const int32_t price = row.GetSalePrice();
    if (Medal().GetStock() < price) return Refuse(SubForm::LT(u"<0>が足りません", Medal().name_));
    Medal().SubStock(price);
    // Prepare puts only items on the list, so the pack is used without a test for null.
    ItemData& item = *row.Get<ItemData>();
    BookSale(item, row);
    item.AddStock(1);
    // The script runs for every ware here, whether it has FLAG_USE or not, and with the character
    // of the medal shop as its speaker or subject.
    AppData::ExecuteScript(data::Character::Get(data::Character::ID_MEDAL), item.execsScript_);
    if (!AppData::IsTopForm(w)) LeaveRow(w);  // somebody hands it over and speaks
}

void Update(SubForm& w, State& state) {
    if (const Ref<DataPack> row = Wanted(w, state)) return Buy(w, *row);
    if (!Soft::MODORU) return;
    AppData::ExecEvent(EventData::ID_MEDALSHOP_EXIT);
    w.Close();
}

// For money and points, the amount from their script is drawn instead of a name.
void DrawName(Graphics& g, const ItemData& item, int32_t x, int32_t y, int32_t ink) {
    if (item.id_ != ItemData::ID_MEDAL_MONEY && item.id_ != ItemData::ID_MEDAL_POINT)
        return DrawFitted(g, item.name_, x, y, 92, kFromLeft, ink);
    const int32_t amount = item.execsScript_->GetProperty(formula::CustomFormula::GIFT)[2];
    if (item.id_ == ItemData::ID_MEDAL_MONEY) return GUtil::DrawNumGold(g, amount, x, y, kFromLeft);
    GUtil::DrawNumPoint(g, amount, x, y, kFromLeft, false, 0.67f, 0.67f);
}

void DrawRow(Graphics& g, const WindowInfo& window, const Row& row, const DataPack& pack) {
    AppDraw::DrawIcon(g, window.Area.X, row.y - 1, pack);
    DrawName(g, *pack.Get<ItemData>(), window.Area.X + 20, row.y + 2, pack.Num() == 0 ? kGreyedOut : row.ink);
    DrawCount(g, pack, window.Box.Right - 62, row.y + 2);
    // A sold-out row ends here without a price. A row with the number -1 goes on, with a price but
    // no count.
    if (pack.Num() == 0) return;
    const int32_t price = pack.GetSalePrice();
    // This is the same comparison as in Buy, so the digits change exactly when a purchase would be
    // refused for want of medals.
    GUtil::DrawNumImage(g, Medal().GetStock() < price ? R::Com::NumMedalR() : R::Com::NumMedal(), price,
                        window.Area.Right(), row.y + 1, 0, kFromRight);
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    const WindowInfo window = Window::Draw2(&g, u"メダル交換");
    const int32_t left = window.Box.Left, top = window.Header.Y;
    R::Game::BananaBar()->DrawAnchor(g, left, top - 5, 0, Graphics::ANCHOR_DEFAULT);
    AppDraw::DrawIcon(g, left + 4, top - 3, Medal());
    GUtil::DrawNumImage(g, R::Com::NumMedal(), Medal().GetStock(), left + 50, top - 1, 0, kFromRight);
    DrawCaption(g, u"在庫", window.Box.Right - 58, top, kFromRight);
    DrawFitted(g, u"必要ﾒﾀﾞﾙ", window.Box.Right - 2, top, 50, kFromRight, kHeadingBlue);
    DrawFootnote(g, window, u"選択した商品を購入します");
    const auto small = pushed::FontSize(g, kRowFont);
    // All rows are alike here, so DrawRows can take care of the band, the touch areas, the finger
    // and the scroll bar.
    DrawRows(w, g, window, kRows, state.wares->Count(),
             [&](const Row& row) { DrawRow(g, window, row, *(*state.wares)[row.index]); });
    DrawDetails(w, state, g, window);
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = WithState<Prepare>,
                                    .update = WithState<Update>,
                                    .draw = WithState<Draw>,
                                    .rows = WithState<Rows>};

}  // namespace medal_shop
}  // namespace tarnwick::form
