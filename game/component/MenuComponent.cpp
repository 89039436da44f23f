/*
 * Fills the menus with the game's entries and decides what each one shows: its icon, a count, a
 * mark for news and the tutorial's pointer. Menus.def is expanded several times, for the numbers,
 * the ids and the registration, so one list keeps them in step. Counts and news are worked out
 * from the game's records at each painting and not stored. While the entries are painted, the one
 * that the tutorial means is remembered, and the pointer is drawn after them.
 */
#include "game/component/MenuComponent.h"

#include <algorithm>

#include "base/teskel/form/QuitQuestion.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "framework/form/FormManager.h"
#include "game/R.h"
#include "game/S.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/facilities/CombinationData.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/CityData.h"
#include "game/data/items/ItemData.h"
#include "game/data/people/Character.h"
#include "game/data/story/QuestData.h"
#include "game/form/RankForm.h"
#include "game/form/SubForm.h"
#include "game/form/TitleForm.h"
#include "game/game/flights/FlightSchedule.h"
#include "game/ui/AppData.h"
#include "game/ui/TouchGuide.h"

namespace tarnwick::component {

using namespace data;
using form::SubForm;
using savedata::SaveData;
using ui::AppData;
using ui::TouchGuide;
using velto::framework::form::FormManager;
using velto::framework::form::VfFormBase;
using velto::teskel::ui::Id;
namespace pushed = velto::teskel::ui::pushed;

namespace {

// The numbers follow the order of Menus.def. They exist beside the ids because a `switch` needs
// constants for its cases.
enum Number : int32_t {
#define MENU(NAME, ...) k##NAME,
#include "game/component/Menus.def"
};

// The delegate keeps a reference to the id, not a copy, so the id must live as long as the entry
// does. A temporary one would dangle.
MenuComponent::OnDecideDelegate Opens(const Id& type) {
    return [&type] { return New<SubForm>(type); };
}

// `count` may also return a bool, which adds 0 or 1. That is how the same loop counts records and
// adds up amounts.
template <class Record, class Count>
int32_t Sum(Count count) {
    int32_t sum = 0;
    for (Record& record : Record::data())
        sum += count(record);
    return sum;
}

// Goes through all records even after a match: three matches give 3 > 0. `holds` therefore
// shouldn't have side effects.
template <class Record, class Holds>
bool Any(Holds holds) {
    return Sum<Record>(holds) > 0;
}

constexpr auto kIsNewlyFound = [](const auto& record) { return IsFound(record) && record.new_; };

// Items and aircraft carry a mark of their own for new offers. Facilities have none here, so one
// counts as new until the player has acquired it.
bool HasNewOffer() {
    return Any<ItemData>([](const ItemData& item) { return item.saleNum_ > 0 && item.saleNew_; }) ||
           Any<ChipModel>(
               [](const ChipModel& model) { return data::OnOffer(model) > 0 && !model.acquired_; }) ||
           Any<AirplaneData>([](const AirplaneData& model) { return model.sale_ && model.saleNew_; });
}

// Quests and the shop stay quiet until their flag is set in the saved game, even if their records
// already have something new. Entries without a case have no news.
bool HasNews(const Id& id) {
    switch (id) {
        case kID_BUILD:
            return Any<ChipModel>([](const ChipModel& m) { return !m.builded_ && m.IsBuildPossible(); });
        case kID_DICTIONARY:
            return Any<CombinationData>([](const CombinationData& pair) { return pair.new_; });
        case kID_QUEST:
            return AppData::Check(SaveData::FLAG_QUEST) && Any<QuestData>(kIsNewlyFound);
        case kID_SHOP:
            return AppData::Check(SaveData::FLAG_SHOP) && HasNewOffer();
        case kID_CUSTOMER_LIST:
            return Any<Character>(kIsNewlyFound);
        case kID_SLOT:
            // Airlines without FLAG_COMPANY don't count, even if they are newly found.
            return Any<AirlineData>(
                [](const AirlineData& a) { return a.Check(a.FLAG_COMPANY) && kIsNewlyFound(a); });
        case kID_FLIGHT_PLAN:
            // The player's own city is left out, so it can't put a mark on the flight plan.
            return Any<CityData>(
                [](const CityData& city) { return city.id_ != city.ID_MY && kIsNewlyFound(city); });
        default:
            return false;
    }
}

struct MenuGuide {
    int32_t guide, entry;
};

// The things at which the tutorial can point that are reached through the menu, each with the entry that
// leads there.
constexpr MenuGuide MENUGUIDE[] = {
    {TouchGuide::ID_BUILD, kID_BUILD},       {TouchGuide::ID_USE, kID_STOCK},
    {TouchGuide::ID_QUEST, kID_QUEST},       {TouchGuide::ID_SHOP, kID_SHOP},
    {TouchGuide::ID_PLANE_SHOP, kID_SHOP},   {TouchGuide::ID_FLIGHT_PLAN, kID_FLIGHT_PLAN},
    {TouchGuide::ID_LABO, kID_LABO},         {TouchGuide::ID_IMPROVE, kID_LABO},
    {TouchGuide::ID_FLYER, kID_STOCK},       {TouchGuide::ID_RANKUP, kID_RANKUP},
    {TouchGuide::ID_AWARD, kID_AWARD_SCORE}, {TouchGuide::ID_SLOT, kID_SLOT},
    {TouchGuide::ID_PHONE, kID_STOCK},       {TouchGuide::ID_MEDAL, kID_STOCK},
};

// A group shows the sum of its entries' counts. The management shows none, because it would nearly always
// have one.
int32_t BadgeWithChildren(const MenuComponent::MenuItem& item) {
    if (item.Id == kID_MANAGE) return 0;
    // The entry's own count and those of its direct children: 0 of its own with children of 3 and
    // 2 gives 5. Deeper levels aren't added.
    int32_t badge = MenuComponent::GetBadge(item.Id);
    for (const auto& child : item.Childs)
        badge += MenuComponent::GetBadge(child->Id);
    return badge;
}

// If the player backs out of the question, the menu closes, too.
void Confirm(form::MyFormBase& owner, const String& question, void (*action)()) {
    owner.Ask(question, owner.kNo, action, AppData::RemoveAllMenuForms);
}

}  // namespace

// `constinit` makes the ids ready before any code runs, so that static objects in other places can
// use them whatever the order of initialisation.
#define MENU(NAME, ...) \
    constinit const Id MenuComponent::NAME{k##NAME, u"component.MenuComponent", u"" #NAME};
#include "game/component/Menus.def"

const TypeInfo& MenuComponent::Type() {
    static const TypeInfo type =
        TypeInfo::Class<MenuComponent>(u"component.MenuComponent", &VfMenuComponent::Type());
    return type;
}

// Clearing first lets this run again without doubling the entries. Regist gets no id; the order of
// Menus.def is what lines the entries up with the numbers above.
void MenuComponent::RegistAll() {
    ClearEntries();
#define MENU(NAME, icon, onDecide, caption) Regist(caption, icon, onDecide);
#include "game/component/Menus.def"
}

Ref<MenuComponent> MenuComponent::AddTo(velto::teskel::form::FormBase& form, Styles style,
                                        std::initializer_list<Id> entries) {
    const auto menu = New<MenuComponent>(u"menu", style);
    form.AddComponent(menu, DisplayModes::Manual, 0);
    for (const Id& id : entries)
        menu->AddMenu(id, true);
    return menu;
}

// Reads the running game, so there must be one. Entries without a case return 0, for which no
// number is drawn.
int32_t MenuComponent::GetBadge(const Id& id) {
    AppData& game = AppData::GetInstance();
    switch (id) {
        case kID_SHOP:
            // Adds up the pieces on sale, not the kinds: two items with 3 and 1 left give 4. Items
            // sold for medals count as 0, and aircraft aren't included, though a new one does set
            // the mark for news.
            return Sum<ItemData>([](const ItemData& item) {
                       return item.saleShop_ == item.SHOP_MEDAL ? 0 : item.saleNum_;
                   }) +
                   Sum<ChipModel>(data::OnOffer);
        case kID_QUEST:
            return Sum<QuestData>(IsFound<QuestData>);
        case kID_LABO:
            return static_cast<int32_t>(std::ranges::count_if(
                ItemData::researchItems_, [](const ItemData* item) { return IsFound(*item); }));
        case kID_SLOT:
            // A slot holding -1 is still free, so open slots of 7, -1 and -1 show 2.
            return static_cast<int32_t>(std::ranges::count(game.OpenSlots(), -1));
        case kID_FLIGHT_PLAN:
            // Counts the plans that have no destination yet.
            return static_cast<int32_t>(std::ranges::count_if(
                game.flightSchedule_->plans_, [](const auto& plan) { return plan->toCity_ == -1; }));
        case kID_STOCK:
            return AppData::GetStock();
        default:
            return 0;
    }
}

// Several rows may name the same entry, as with the stock; one whose guide is showing is enough.
bool MenuComponent::LeadsTo(const TouchGuide& guide, const Id& id) {
    return std::ranges::any_of(
        MENUGUIDE, [&](const MenuGuide& pair) { return id == pair.entry && guide.IsShow(pair.guide); });
}

// The menu of the saved games must also work when there is no game.
bool MenuComponent::OnCheckParam(const Id& id, const String& key) {
    // S::Current() has to come first, since HasNews and the touch guide below both reach into the
    // running game.
    if (key == u"new") return S::Current() && HasNews(id);
    if (key == u"guide")
        return S::Current() && (LeadsTo(*AppData::GetInstance().touchGuide_(), id) ||
                                (id == ID_ARREST && S::TouchguideArrest() == 1));
    return VfMenuComponent::OnCheckParam(id, key);
}

// Only the two entries that ask a question are handled here; for other ids nothing happens.
// `owner` is a lambda so that the form is looked up and cast for those two alone.
void MenuComponent::Decide(const Id& id) {
    const auto owner = [&]() -> form::MyFormBase& { return *Cast<form::MyFormBase>(RefTo(Form())); };
    if (id == ID_EXIT) {
        Confirm(owner(), u"ゲームを終了します", [] {
            // saved before the play screen closes
            velto::teskel::form::QuitQuestion::SaveAndQuit([] { VfFormBase::app_().Gameover(); });
        });
    }
    if (id == ID_TITLE)
        Confirm(owner(), u"ゲームを保存せず\nタイトルへ戻りますか？",
                [] { FormManager::GetInstance().ChangeCurrentForm(AppData::GetInstance().frmTitle_); });
}

// Forgets the entry of the last painting, lets the base class paint, which sets it again through
// OnDrawMenuItem, and then draws the pointer. Drawn any earlier, it could be covered by the
// entries that follow. If several entries match, the last one painted gets it.
void MenuComponent::OnDraw(Graphics& g, float x, float y, float width, float height) {
    touchGuide_ = nullptr;
    VfMenuComponent::OnDraw(g, x, y, width, height);
    if (!touchGuide_) return;
    const Rect& item = touchGuide_->DisplayRect;
    AppData::GetInstance().touchGuide_()->DrawTouchGuide(g, item.X + item.Width / 2,
                                                         item.Y + item.Height / 2);
}

void MenuComponent::OnDrawMenuItem(Graphics& g, int32_t x, int32_t y, int32_t width, int32_t height,
                                   MenuItem& item, const Rect& textRect, Styles, MenuStates state) {
    constexpr int32_t kRightOfIcon = 23, kShade = Graphics::GetColorOfRGB(0, 0, 0, 64);
    if (item.Icon != -1) R::Com::MenuIcon()->Draw(g, x + 3, y + 3, item.Icon, -1);
    int32_t raised = 0;  // how far the caption makes room for a count
    if (const int32_t badge = BadgeWithChildren(item); badge > 0) {
        const auto small = pushed::FontSize(g, 8);
        // The count ends at the right edge of a plain entry, but beside the icon of a group. In an
        // entry 80 wide, that is x + 77 or x + 23.
        g.DrawString(u"×" + String::Of(badge), x + (item.Childs.empty() ? width - 3 : kRightOfIcon),
                     y + height - 9, Graphics::ANCHOR_RIGHT, Graphics::GetColorOfRGB(60, 100, 200));
        raised = 3;
    }
    g.SetColor(item.Enable ? Graphics::BLACK : Graphics::GRAY);
    g.DrawText(item.Name(), textRect.X + 1, textRect.Y - raised, textRect.Width - 2, Graphics::ANCHOR_CENTER);
    // The shade goes over icon, count and caption. The mark for news comes afterwards and keeps
    // its full brightness.
    if (state == MenuStates::Dark) g.FillRect(x, y, width, height, kShade);
    if (CheckParam(item.Id, u"new")) AppData::DrawNew(g, x, y, 0, 0.3f);
    if (CheckParam(item.Id, u"guide")) touchGuide_ = &item;
}

}  // namespace tarnwick::component
