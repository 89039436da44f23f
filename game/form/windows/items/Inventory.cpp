/*
 * Lists what the player owns in tabs and puts the chosen thing to use. The tabs share their packs,
 * so a number that is renewed through the first tab is right in the others too. An update normally
 * turns pages and passes the chosen row on, by its kind, to another window, a question or a scene;
 * while a scene runs, the whole update belongs to that scene. Drawing follows the same switch and
 * shows either the list alone or a darkened list with the scene over it. The first tab must stay
 * in its place, because listing, counting and the fallback for a page without a tab rely on it.
 */
#include "game/form/windows/items/Inventory.h"

#include "game/data/facilities/ChipModel.h"
#include "game/data/items/CategoryData.h"
#include "game/data/items/ItemData.h"
#include "game/form/GameForm.h"
#include "game/form/windows/items/Fitting.h"
#include "game/form/windows/shared/Answers.h"
#include "game/form/windows/shared/Rows.h"
#include "game/formula/CustomFormula.h"
#include "game/game/Parts.h"
#include "game/game/Store.h"
#include "game/map/Building.h"
#include "game/ui/AppDraw.h"
#include "game/ui/DataPack.h"
#include "game/ui/TouchGuide.h"

namespace tarnwick::form::inventory {
namespace {

using data::CategoryData;
using data::ChipModel;
using data::ItemData;
using game::Parts;
using game::Store;
using ui::DataList;
using ui::DataPack;
using ui::TouchGuide;
using velto::teskel::surface::TouchOption;

// Starts at -1 so that an Id minus kAll is an index from 0 to 3 into the tab names.
enum Tab : int32_t { kAll = -1, kItems, kFacilities, kParts };

constexpr RowStyle kRows{.rows = SubForm::SHOW_STOCK_H, .top = 6, .step = 20, .band = kPaleBand};

// ---- The rows

DataList& Shown(const SubForm& w, const State& state) {
    // When the page has no tab, the first one stands in. Prepare keeps that one even if it is
    // empty, so front() is valid here.
    const auto* tab = EntryAt(state.tabs, w.page_);
    return tab ? **tab : *state.tabs.front();
}

// Pushes the same pack, not a copy, into the first tab and the tab of its kind. If Prepare has
// dropped that second tab as empty, the row appears in the first one only.
void AddRow(State& state, Tab kind, const Ref<DataPack>& row) {
    for (const Ref<DataList>& tab : state.tabs)
        if (tab->Id == kAll || tab->Id == kind) tab->List.push_back(row);
}

bool IsListed(State& state, const Object& thing) {
    return std::ranges::any_of(state.tabs.front()->List, [&](auto& row) { return row->Data->Equals(thing); });
}

// A row that holds neither an item nor parts, such as a facility model, can be looked at but not
// used. Use counts on this test, because it gets its item by dereferencing.
bool CanUse(const DataPack& row) {
    if (row.Num() < 1) return false;
    const auto item = row.Get<ItemData>();
    return item ? item->Check(ItemData::FLAG_USE) || item->category_ == CategoryData::ID_ITEM
                : row.Get<Parts>() != nullptr;
}

void Prepare(SubForm& w, State& state) {
    // The first tab has to be kAll, since the rest of the code takes front() for the tab with all
    // rows.
    for (const Tab tab : {kAll, kItems, kFacilities, kParts})
        state.tabs.push_back(New<DataList>(tab));

    auto items = ItemData::data().With(ItemData::FLAG_INVENTORY);
    // Taking 10000 off brings usable items to the top: a usable one with sort_ 300 gets -9700 and
    // comes before an unusable one with sort_ 5. This works while the sort_ values lie less than
    // 10000 apart. Equal keys keep their order.
    std::ranges::stable_sort(items, {}, [](const ItemData* item) {
        return item->sort_ - (item->Check(ItemData::FLAG_USE) ? 10000 : 0);
    });
    for (ItemData* item : items)
        if (item->GetStock() > 0) List(state, *item);

    auto models = ChipModel::data().With(ChipModel::FLAG_UNIQUE);
    std::ranges::stable_sort(models, {}, &ChipModel::sort_);
    for (ChipModel* model : models)
        if (model->GetStockNum() > 0)
            AddRow(state, kFacilities, DataPack::Make(*model, model->GetStockNum()));

    // Equal parts end up in one row, because List passes over a part that has one already; the
    // number comes from the store.
    for (const Ref<Parts>& parts : Store::GetInstance().GetParts())
        List(state, *parts);
    // Must wait until all rows are in. The first tab is exempt, so that a player who owns nothing
    // still gets an empty list.
    std::erase_if(state.tabs, [](const auto& tab) { return tab->Id != kAll && tab->List.empty(); });
    w.apdat_->touchGuide_()->Remove(TouchGuide::ID_USE);
}

// ---- Using things

void ChooseFacility(SubForm& w, State& state, const Ref<Parts>& parts) {
    const auto list = New<SubForm>(SubForm::TYPE_FACILITY_EQUIP_LIST);
    list->parts_ = parts;
    // The callback holds a Ref of its own to the parts, since the caller's variable is gone by the
    // time the list closes. The state is held by reference and must outlive the list.
    w.Push(list, [&state, parts](auto& closed) {
        // With -1 no facility was chosen, so store, rows and facility stay as they are.
        if (closed.result_ == -1) return;
        map::Building& facility = *static_cast<SubForm&>(closed).building_;
        // The part that comes back may have had no row, if its only piece was in the facility.
        // List adds one then, and Recount corrects the rows that were there before, including that
        // of the part just fitted.
        if (const Ref<Parts> old = Refit(facility, parts)) List(state, *old);
        Recount(state);
        ToastDone(SubForm::LT(u"<0>に装備しました", facility.GetModelName()));
    });
}

void ChooseModel(SubForm& w, State& state, ItemData& material) {
    const auto list = New<SubForm>(SubForm::TYPE_ITEM_FACILITY_LIST);
    list->item_ = &material;
    // The numbers are read again whatever the result, so the rows are right even if the list
    // closes without one.
    w.Push(list, [&state](auto&) { Recount(state); });
}

void ExtendLand(SubForm& w, ItemData& deed) {
    // The caller has checked that land can be extended, so the deed isn't spent in vain. The
    // extension is at least 1, even if the script's argument is 0.
    deed.SubStock(1);
    w.Close(1);
    w.apdat_->frmGame_->ExtentionMode(
        std::max(data::ArgumentOf(deed.execsScript_, formula::CustomFormula::LANDEXPAND), 1));
}

void Use(SubForm& w, State& state, ItemData& item) {
    // Comes before the test for ID_ITEM, so that ID_AUB is opened like a box whatever its
    // category.
    if (item.category_ == CategoryData::ID_BOX || item.id_ == ItemData::ID_AUB)
        return BeginOpening(state, item);
    if (item.category_ == CategoryData::ID_ITEM) return ChooseModel(w, state, item);
    if (item.id_ == ItemData::ID_FLYER) {
        w.Push(New<SubForm>(SubForm::TYPE_FLYER));
        return;
    }
    if (item.id_ == ItemData::ID_MEDAL) return w.GiveWayTo(SubForm::TYPE_MEDAL_SHOP);
    // Asked before the question appears, so the player can't agree to something that would be
    // impossible.
    if (item.id_ == ItemData::ID_LAND_EXPAND && !w.apdat_->frmGame_->CanExtendLand()) return;
    w.Ask(SubForm::LT(u"<co=60,100,200><0></co>を使用します", item.name_), SubForm::kYes,
          [&w, &state, &item] {
              if (item.id_ == ItemData::ID_PHONE) BeginCall(w, state, item);
              if (item.id_ == ItemData::ID_LAND_EXPAND) ExtendLand(w, item);
          });
}

void Update(SubForm& w, State& state) {
    // A scene takes the whole update: until it ends, there is no paging, no scrolling and no
    // closing from here.
    if (state.scene == kOpening) return UpdateOpening(w, state);
    if (state.scene == kCalling) return UpdateCall(w, state);
    TurnWithArrows(w.page_, std::ssize(state.tabs));
    // On a change of page the old position could lie beyond the end of a shorter tab, so it goes
    // back to 0 before anything reads it. From page 0 to 1, exchange gives 0, which differs from
    // 1; in the next update it gives 1 and nothing is reset.
    if (std::exchange(state.lastPage, w.page_) != w.page_) w.select_ = w.scrollValue_ = 0;
    w.ScrollControl(Shown(w, state).Count(), kRows.rows);
    if (const auto* row = Chosen(w, Shown(w, state).List); row && Selects() && CanUse(**row)) {
        // CanUse has made sure that the row holds parts or an item, so what isn't parts can be
        // dereferenced as an item below.
        if (const auto parts = (*row)->Get<Parts>()) return ChooseFacility(w, state, parts);
        return Use(w, state, *(*row)->Get<ItemData>());
    }
    if (Soft::MODORU) w.Close();
}

// If the window closes in the middle of a scene, that scene still gets its own ending.
void Finish(SubForm& w, State& state) {
    if (state.scene == kOpening) EndOpening(w, state);
    if (state.scene == kCalling) EndCall(state);
}

std::vector<Value> Rows(const SubForm& w, const State& state) {
    const auto& rows = Shown(w, state).List;
    return {rows.begin(), rows.end()};
}

void ChooseSoftKeys(const SubForm&, const State& state, SoftKeys keys) {
    // During a scene Update returns before it asks for a key, so the right key has nothing to
    // offer.
    if (state.scene != kList) keys.right = Soft::NONE.Id;
}

// ---- Drawing

bool IsPointedAt(const SubForm& w, const DataPack& row) {
    constexpr std::pair<int32_t, int32_t> kGuides[] = {{ItemData::ID_PHONE, TouchGuide::ID_PHONE},
                                                       {ItemData::ID_MEDAL, TouchGuide::ID_MEDAL},
                                                       {ItemData::ID_FLYER, TouchGuide::ID_FLYER}};
    const int32_t shown = w.apdat_->touchGuide_()->GetShowId();
    const auto item = row.Get<ItemData>();
    // ID_USE points at whichever row is asked about; the other guides fit only the item they are
    // paired with.
    return shown == TouchGuide::ID_USE ||
           (item && std::ranges::count(kGuides, std::pair(item->id_, shown)) > 0);
}

void DrawUseButton(const SubForm& w, const State& state, Graphics& g, int32_t x, const Row& row,
                   const DataPack& pack) {
    const auto& button = R::Com::Use();
    // Flag and row index share one number. The highlight test and the touch area must use the same
    // value, or the wrong button would light up.
    const int32_t value = GameView::VALUE_SELECT | row.index;
    button->Draw(g, x, row.y, 0, -1);
    if (w.view_->CheckTouch(GameView::ID_DLGSEL, value)) {
        const auto lit = pushed::Highlight(g);
        button->Draw(g, x, row.y, 0, -1);
    }
    GameView::AddTouch(&g, GameView::ID_DLGSEL, x, row.y, button, 0, value,
                       TouchOption::Create()->Margin(10, 10, 3, 3));
    const auto centre = button->GetBRect(0).Center();
    // Drawing the row is what fixes the place for the touch guide, so Draw may call DrawTouchGuide
    // only after the list. If several rows match, the last one drawn wins.
    if (state.scene == kList && IsPointedAt(w, pack)) w.touchGuidePoint_ = {x + centre.X, row.y + centre.Y};
}

void DrawRow(const SubForm& w, const State& state, Graphics& g, const WindowInfo& window, const Row& row) {
    const DataPack& pack = *Shown(w, state)[row.index];
    const int32_t left = window.Box.Left, ink = pack.Num() < 1 ? kGreyedOut : kInk;
    BeginRow(g, window, kRows, row, TouchOption::Create(CanUse(pack) ? TouchOption::FLAG_MARKER : 0));
    ui::AppDraw::DrawIcon(g, left + 10, row.y - 1, pack);
    // The name makes room for the button at 120: 30 + 88 ends at 118. Without a button it may
    // reach 155.
    DrawFitted(g, pack.Name(), left + 30, row.y + 2, CanUse(pack) ? 88 : 125, kFromLeft, ink);
    if (CanUse(pack)) DrawUseButton(w, state, g, left + 120, row, pack);
    DrawFitted(g, Pieces(pack.Num()), window.Box.Right - 10, row.y + 2, 36, kFromRight, ink);
    if (state.scene == kList) DrawFinger(w, g, window, kRows, row);
}

WindowInfo DrawList(const SubForm& w, const State& state, Graphics& g) {
    static const std::array<String, 4> kTabNames{u"全て", u"アイテム", u"建築", u"施設用品"};
    const DataList& tab = Shown(w, state);
    const WindowInfo window =
        Window::Draw2(&g, u"持ち物",
                      {.taller = 12,
                       .footer = -1,
                       .flags = state.scene == kList ? Window::Flags::Default : Window::Flags::HidePage,
                       .page = w.page_,
                       .pages = static_cast<int32_t>(state.tabs.size())});
    SubForm::DrawScroll(g, window, tab.Count(), kRows.rows, 0, GameView::VALUE_SELECT);
    // Goes by the tab's Id, not the page, because dropped tabs shift the pages. Without an items
    // tab, page 1 is kFacilities, and 1 - (-1) = 2 gives its name.
    DrawCaption(g, SubForm::LT(kTabNames.at(tab.Id - kAll)).Trim(), window.Area.X, window.Header.Y);
    DrawCaption(g, u"所有", window.Area.Right(), window.Header.Y, kFromRight);
    const auto small = pushed::FontSize(g, kRowFont);
    for (const Row& row : RowsInSight(w, window, kRows, tab.Count()))
        DrawRow(w, state, g, window, row);
    if (tab.List.empty()) g.DrawString(u"無し", window.Center(), window.Area.Center().Y - 20, kAround, kInk);
    DrawRule(g, window, window.Area.Bottom() - 25);
    if (const auto* row = Chosen(w, tab.List))
        DrawExplanation(g, (*row)->GetExplain(), window.Box.Left + 4, window.Area.Bottom() - 19,
                        window.Box.Width() - 8, 24);
    return window;
}

WindowInfo DrawListBehindScene(const SubForm& w, const State& state, Graphics& g) {
    constexpr int32_t kFar = 1000;
    // The list is only a backdrop now, so its rows and buttons must not take touches. Registration
    // is on again when this returns, before the scene draws its own.
    w.view_->SetTouchRegistEnable(false);
    const Finally enable([&] { w.view_->SetTouchRegistEnable(true); });
    const WindowInfo window = DrawList(w, state, g);
    g.FillRect(-kFar, -kFar, 2 * kFar, 2 * kFar, Graphics::GetColorOfRGB(0, 0, 0, 128));
    return window;
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    w.BeginWindow(g);
    const Finally end([&] { w.EndWindow(); });
    // The list is an argument of the call, so it is painted before the scene.
    if (state.scene != kList)
        return (state.scene == kCalling ? DrawCall : DrawOpening)(state, g, DrawListBehindScene(w, state, g));
    DrawList(w, state, g);
    w.DrawTouchGuide(g);
}

}  // namespace

void Recount(State& state) {
    for (const Ref<DataPack>& row : state.tabs.front()->List) {
        // The first tab is enough, because the others hold the same packs. Rows of facility models
        // keep their number. A row that falls to 0 remains, greyed and no longer usable.
        if (const auto item = row->Get<ItemData>()) row->SetNum(item->GetStock());
        if (const auto parts = row->Get<Parts>()) row->SetNum(Store::GetInstance().GetStock(*parts));
    }
}

void List(State& state, ItemData& item) {
    if (!IsListed(state, item)) AddRow(state, kItems, DataPack::Make(item, item.GetStock()));
}

void List(State& state, const Parts& parts) {
    if (IsListed(state, parts)) return;
    // The row gets its own copy, so it doesn't depend on the object in the store or in a facility.
    AddRow(state, kParts, DataPack::Make(New<Parts>(parts), Store::GetInstance().GetStock(parts)));
}

extern constexpr WindowKind kWindow{.prepare = WithState<Prepare>,
                                    .update = WithState<Update>,
                                    .draw = WithState<Draw>,
                                    .finish = WithState<Finish>,
                                    .softKeys = WithState<ChooseSoftKeys>,
                                    .rows = WithState<Rows>};

}  // namespace tarnwick::form::inventory
