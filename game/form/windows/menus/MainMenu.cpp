// The menu from which the player opens all other windows. The story adds entries to it, and it closes when
// one is chosen.
#include "base/common/cfg/Config.h"
#include "base/teskel/ui/text/Balloon.h"
#include "framework/component/WorldComponent.h"
#include "game/S.h"
#include "game/component/MenuComponent.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/CityData.h"
#include "game/data/story/EventData.h"
#include "game/form/windows/menus/Boards.h"
#include "game/form/windows/shared/Answers.h"
#include "game/game/Human.h"
#include "game/game/flights/Airplane.h"
#include "game/map/GameMap.h"
#include "game/surface/GamePad.h"

namespace tarnwick::form::main_menu {
namespace {

using Menu = component::MenuComponent;
using data::ChipModel;
using data::EventData;
using savedata::SaveData;
using velto::common::cfg::Config;
using velto::framework::world::objects::BalloonStyle;
using velto::teskel::surface::TouchOption;
using velto::teskel::ui::Balloon;

// Prepare adds the entries in this order, so the groups at the top exist before the entries that
// go into them. An opensWith of 0 means that the entry is there from the start.
constexpr struct Entry {
    const SubForm::Id* group;  // null at the top
    const SubForm::Id* id;
    int32_t opensWith = 0;  // the flag of the story with which the entry appears
} kEntries[] = {
    {nullptr, &Menu::ID_BUILD},
    {nullptr, &Menu::ID_SHOP, SaveData::FLAG_SHOP},
    {nullptr, &Menu::ID_QUEST, SaveData::FLAG_QUEST},
    {nullptr, &Menu::ID_LABO, SaveData::FLAG_LABO},
    {nullptr, &Menu::ID_MANAGE},
    {nullptr, &Menu::ID_INFO},
    {nullptr, &Menu::ID_SYSTEM},
    {&Menu::ID_MANAGE, &Menu::ID_SLOT},
    {&Menu::ID_MANAGE, &Menu::ID_FLIGHT_PLAN, SaveData::FLAG_FLIGHT_PLAN},
    {&Menu::ID_MANAGE, &Menu::ID_STOCK},
    {&Menu::ID_MANAGE, &Menu::ID_RANKUP, SaveData::FLAG_RANKUP},
    {&Menu::ID_MANAGE, &Menu::ID_AWARD_SCORE, SaveData::FLAG_AWARD},
    {&Menu::ID_INFO, &Menu::ID_FACILITY_LIST},
    {&Menu::ID_INFO, &Menu::ID_CUSTOMER_LIST},
    {&Menu::ID_INFO, &Menu::ID_AIRPLANE},
    {&Menu::ID_INFO, &Menu::ID_CITY_INFO},
    {&Menu::ID_INFO, &Menu::ID_HOTEL_INFO},
    {&Menu::ID_INFO, &Menu::ID_DICTIONARY},
    {&Menu::ID_SYSTEM, &Menu::ID_SAVE},
    {&Menu::ID_SYSTEM, &Menu::ID_CONFIG},
    {&Menu::ID_SYSTEM, &Menu::ID_TUTORIAL},
    {&Menu::ID_SYSTEM, &Menu::ID_RANKING},
    {&Menu::ID_SYSTEM, &Menu::ID_EXIT},
};

// The player's aircraft say where they fly.
void LabelAircraft(AppData& game) {
    constexpr int32_t kFrames = 40;
    for (const Ref<game::Human>& agent : game.world_->GetObjects<game::Human>()) {
        const auto plane = agent->GetPlane();
        // An agent that already has a balloon keeps it, so the label doesn't cut off what is being
        // said.
        if (!plane || agent->GetFukidashiId() != -1) continue;
        const auto plan = plane->GetFlightPlan();
        // A plan without a destination is treated like no plan, which also keeps -1 out of the
        // city lookup below.
        if (!plan || plan->toCity_ == -1) {
            agent->SetFukidashi(u"ﾉｰﾌﾟﾗﾝ", kFrames, 0, Balloon::Red, BalloonStyle::Shake);
            continue;
        }
        const String flag = u"<pic=city," + String::Of(data::CityData::Get(plan->toCity_).icon_) + u">";
        agent->SetFukidashi(flag + plan->GetName(), kFrames, 0, Balloon::Blue, BalloonStyle::Normal);
    }
}

void Prepare(SubForm& w, State& state) {
    const auto menu = Menu::AddTo(w, Menu::Styles::Classic, {});
    for (const auto& [group, id, opensWith] : kEntries) {
        if (opensWith != 0 && !AppData::Check(opensWith)) continue;
        // Just the laboratory can be listed but disabled: its flag shows the entry, and a finished
        // laboratory on the map enables it. Update explains the refusal when it is clicked.
        const bool enable = *id != Menu::ID_LABO || w.apdat_->map_().GetFinishedNum(ChipModel::ID_LABO) > 0;
        group ? menu->AddMenu(*group, *id, enable) : menu->AddMenu(*id, enable);
    }
    PrepareBoards(w, state);
    LabelAircraft(*w.apdat_);
}

// Acts only on the two entries that have a condition of their own; for other ids it does nothing.
// Where the condition fails, an event runs in place of the window and the menu isn't replaced.
void Decide(SubForm& w, const SubForm::Id& id) {
    if (id == Menu::ID_SHOP) {
        if (AppData::IsPurchasePending()) return AppData::ExecEvent(EventData::ID_PUMPKIN_ABSENCE);
        w.GiveWayTo(SubForm::TYPE_SHOP);
    } else if (id == Menu::ID_FLIGHT_PLAN) {
        const bool canCheckIn = w.apdat_->map_().GetModelNum(ChipModel::ID_CHECKIN_COUNTER) > 0;
        if (!canCheckIn) return AppData::ExecEvent(EventData::ID_WANTS_CHECKIN_COUNTER);
        w.GiveWayTo(SubForm::TYPE_PLAN_SELECT);
    }
}

void Update(SubForm& w, State& state) {
    const auto menu = w.GetComponent<Menu>();
    // True only in the update in which an open group has closed. The exchange stores the present
    // state and returns the previous one, so it must run in every update, before the early return
    // below.
    const bool hasFolded = std::exchange(state.isGroupOpen, menu->IsExpand()) && !menu->IsExpand();
    // Clearing DecidedItem makes each choice count once. The soft keys are not looked at in the
    // same update.
    if (const auto decided = std::exchange(menu->DecidedItem, nullptr)) return Decide(w, decided->Id);
    if (const auto clicked = menu->ClickedItem; clicked && clicked->Id == Menu::ID_LABO && !clicked->Enable)
        Refuse(SubForm::LT(u"研究所がありません"));

    if (Soft::SAVE) {
        // The back key has up to three stages: if a group has just folded, the press is spent; if
        // the menu lacks the focus, it gets it back; only a menu that already had the focus
        // closes.
        w.GiveWayTo(SubForm::TYPE_SAVE);
    } else if (Soft::MODORU && !hasFolded) {  // one step back at a time
        if (std::exchange(menu->Focused, true)) w.Close();
    } else if (Soft::SITE) {
        Canvas::OpenBrowser(Config::URL_SITE);
    }
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    using velto::teskel::type::Alignment;
    // The side with the sensor housing gets 20 pixels, the other 5. In a view 320 wide with the
    // housing on the left, the menu starts at 20 and is 295 wide.
    const auto marginAt = [](Alignment side) { return SubForm::GetSensorHousing() == side ? 20 : 5; };
    const auto menu = w.GetComponent<Menu>();
    const auto wholeView = pushed::NoOrigin(g);
    const int32_t left = marginAt(Alignment::Left);
    menu->SetPosition(left, w.pad_->IsOverlapStyle() ? 17 : 25,
                      w.view_->GetGameWidth() - left - marginAt(Alignment::Right),
                      w.view_->GetGameHeight() - 65);
    menu->Draw(g);
    // Has minimal priority so that the entries and the boards can take a touch before it counts as
    // the soft key.
    GameView::AddTouch(GameView::ID_KEYCLICK, GameView::KEYID_SOFT2,
                       TouchOption::Create(TouchOption::FLAG_MIN_PRIORITY));
    // An open group takes the place of the boards, and their touch areas go with them.
    if (!menu->IsExpand()) DrawBoards(w, state, g);
}

// If the pad has no room for a third key, the left one opens the website while the system's group is open.
void ChooseSoftKeys(const SubForm& w, SoftKeys keys) {
    if (!w.HasSite()) return;
    if (!w.pad_->IsOverlapStyle() || Config::IsConsole()) {
        // The menu is tested for null, so the keys can also be chosen while the window has no menu
        // component.
        keys.middle = Soft::SITE.Id;
    } else if (const auto menu = w.GetComponent<Menu>(); menu && menu->IsExpand(Menu::ID_SYSTEM)) {
        keys.left = Soft::SITE.Id;
    }
}

}  // namespace

// Prepare has to come before the other two, as Update and Draw use the menu component it adds
// without a check. A constexpr variable is visible only in its own source file by default; extern
// lets others link to it.
extern constexpr WindowKind kWindow{.prepare = WithState<Prepare>,
                                    .update = WithState<Update>,
                                    .draw = WithState<Draw>,
                                    .softKeys = ChooseSoftKeys};

}  // namespace tarnwick::form::main_menu
