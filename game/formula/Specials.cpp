// Single actions of the story and the tutorial, by their numbers: `[special] 16, aircraft.wren`.
#include <algorithm>

#include "base/teskel/ui/input/Canvas.h"
#include "framework/component/WorldComponent.h"
#include "framework/surface/VfGameView.h"
#include "framework/world/Camera.h"
#include "game/Macro.h"
#include "game/R.h"
#include "game/S.h"
#include "game/chart/ChartMap.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/VehicleData.h"
#include "game/data/items/ItemData.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/data/story/FairData.h"
#include "game/data/story/QuestData.h"
#include "game/data/story/RankupData.h"
#include "game/formula/Call.h"
#include "game/game/Human.h"
#include "game/game/HumanTask.h"
#include "game/game/events/Fair.h"
#include "game/game/flights/TimeTable.h"
#include "game/map/Building.h"
#include "game/map/effect/MyEffect.h"
#include "game/savedata/TakeData.h"
#include "game/ui/HotelTime.h"
#include "game/ui/TouchGuide.h"
#include "game/ui/appdata/Flights.h"

namespace tarnwick::formula {

using namespace data;
using form::Macro;
using game::Human;
using map::effect::MyEffect;
using savedata::SaveData;
using ui::AppData;
using ui::HotelTime;
using ui::TouchGuide;
using velto::framework::surface::VfGameView;

namespace {

// The marker is only added to the touch guide. Markers that are there already aren't removed here.
void Guide(int32_t marker, const Ints& args = nullptr) {
    Game().touchGuide_()->Add(marker, args);
}

// Null when there is none.
Ref<Human> FirstAgent(const auto& fits) {
    // With several matches, the order of the world's list decides.
    return ui::FirstOf(Game().world_->GetObjects<Human>(), fits);
}

void Follow(const Ref<Human>& agent) {
    Game().world_->Camera().SetFollowTarget(agent, 1, 6, 0);
}

// Touches are ignored for a moment. A late tap on the last window would make the camera let go of the agent.
void FollowUndisturbed(const Ref<Human>& agent) {
    constexpr int32_t kFrames = 20;
    Follow(agent);
    Screens().IgnoreTouches(kFrames);
}

// ---- Aircraft that ask to land

// The aircraft may be null: then `onAnswer` is never called.
void AskToLand(const Ref<Human>& plane, AirlineData* airline,
               void (*onAnswer)(Human& plane, bool permitted)) {
    // The window is opened even if `plane` is null. The lambda keeps copies of its captures, as
    // the player may answer after this function has returned. `onAnswer` is a plain function
    // pointer and can't capture anything, so it must get what it needs from the aircraft or the
    // global state.
    Screens().AskToLand(plane, airline, [=](bool permitted) {
        // The reference keeps the object in memory, but the agent may have left the world before
        // the answer. Then the answer has no effect at all: `onAnswer` isn't called either.
        if (!plane || plane->IsDisposed()) return;
        if (permitted) {
            Game().world_->Camera().SetCenter(plane->Position);
            FollowUndisturbed(plane);
        } else {
            // The old tasks have to go first, or the takeoff would only wait behind them.
            plane->task_().Clear();
            plane->task_().AddTakeoff();
        }
        onAnswer(*plane, permitted);
    });
}

void AddSecondArrival() {
    constexpr int32_t kHoursLater = 6;
    const auto now = HotelTime::Calender();
    // The flight must still arrive today. At hour 10 it is planned for hour 16, and it is left out
    // if 16 is later than CANCEL_ARRIVE_HOUR; the same hour is still allowed. `now` is read once,
    // so the test and the plan use the same hour.
    if (now.Hour() + kHoursLater > HotelTime::CANCEL_ARRIVE_HOUR) return;
    if (const auto flight = Game().AddFlightPlan(nullptr, now.At(now.Hour() + kHoursLater)))
        for (const int32_t place : {1, 0})
            flight->AddCrewPassenger(Character::initCustomers_.at(place)->id_);
}

void AskForFirstLanding(const Call&) {
    Ref<Human> last;
    // The loop runs on to the end, so the last matching aircraft wins, where FirstAgent would give
    // the first. Those whose next task is the takeoff are already leaving and don't count.
    for (const Ref<Human>& agent : Game().world_->GetObjects<Human>())
        if (agent->type_ == Human::TYPE_PLANE && agent->task_().FirstId() != game::HumanTask::ID_TAKEOFF)
            last = agent;
    AskToLand(last, nullptr, [](Human& plane, bool permitted) {
        constexpr int32_t kStepsToNextTry = 700, kStepsToAskAgain = 200;
        S::SetMakeTimetable(permitted);
        if (permitted) return AddSecondArrival();
        AppData::ExecEvent(EventData::ID_LANDING_NG);
        // The refused flight isn't canceled. Its plan is used again: it counts as not yet
        // appeared, and its time moves 700 frame times ahead of now.
        plane.plan_->appear_ = false;
        plane.plan_->time_ = HotelTime::Time() + kStepsToNextTry * AppData::FRAME_TIME;
        S::SetRetryFirstPlane(kStepsToAskAgain);
    });
}

void AskForGuestLanding(const Call&) {
    // A guest is an aircraft on an arriving flight whose airline has FLAG_RANDOM. The order of the
    // tests matters: the flight and its airline may be null and are checked before they are used.
    // The callback below relies on both being there.
    const Ref<Human> guest = FirstAgent([](const Human& agent) {
        const auto& flight = agent.plan_;
        return agent.type_ == Human::TYPE_PLANE && flight &&
               flight->type_ == game::TimeTable::Types::Arrival && flight->airlineCompany_ &&
               flight->airlineCompany_->Check(AirlineData::FLAG_RANDOM);
    });
    AskToLand(guest, guest ? guest->plan_->airlineCompany_ : nullptr, [](Human& plane, bool permitted) {
        constexpr int32_t kDaysToNextGuest = 2;
        // Only a permitted landing sets the wait. After a refusal the plan is canceled, and
        // clearing `executed_` lets the airline's appear event run again.
        if (permitted) return S::SetRandomAirlineWait(kDaysToNextGuest);
        plane.plan_->ChangeState(game::TimeTable::States::Canceled);
        const AirlineData& airline = *plane.plan_->airlineCompany_;
        AppData::ExecEvent(airline.GetLandingNGEvent());
        EventData::Get(airline.GetAppearEvent()).executed_ = false;  // it may try again
    });
}

// ---- The player's aircraft

void BuyAircraft(const Call& call) {
    // Index 0 of the call holds the number of the special itself, so the arguments of a deed start
    // at 1. In `[special] 16, aircraft.wren` the aircraft is call[1].
    ui::flights::SendFor(AirplaneData::Get(call[1]));
}

void TakeDelivery(const Call&) {
    // The delivery is closed before the agent is looked for, so it doesn't stay open when no
    // delivered aircraft is found.
    S::SetDeliverPlane(-1);
    S::SetDeliverState(0);
    const Ref<Human> delivered =
        FirstAgent([](const Human& agent) { return agent.isDelivery_ && agent.planeId_ != -1; });
    if (!delivered) return;
    // Cleared before the window is shown, even if the aircraft is gone, so that the next delivery
    // doesn't find this agent again.
    delivered->isDelivery_ = false;
    // The player may have sold it while the script was waiting.
    if (const auto plane = delivered->GetPlane()) Screens().TellDelivery(plane);
}

void ShowImprovement(const Call& call) {
    Screens().TellImprovement(AirplaneData::Get(call[1]), call[2]);
}

void ChoosePaint(const Call& call) {
    AirplaneData& model = AirplaneData::Get(call[1]);
    // For a model without FLAG_COLOR the call does nothing.
    if (model.Check(AirplaneData::FLAG_COLOR)) Screens().LetChoosePaint(model);
}

void OpenTheWorld(const Call&) {
    // DoSpecial sets FLAG_INTERNATIONAL before it calls this deed, so the chart is loaded again
    // with the flag already on. The old chart must be disposed of before the new one takes its
    // place.
    Game().chart_().Dispose();
    Game().LoadChart();
    data::Award(AppData::TROPHY_INTERNATIONAL);
}

// ---- People, shops and festivals

void TeachBuilding(const Call& call) {
    // Lessons 0 to 3 exist; another number does nothing.
    const int32_t lesson = call[1];
    if (lesson == 0) Guide(TouchGuide::ID_BUILD, Ints::Of({ChipModel::ID_SPOT}));
    if (lesson == 1) Guide(TouchGuide::ID_BUILD, Ints::Of({ChipModel::ID_CAFE}));
    if (lesson == 2) Guide(TouchGuide::ID_SHOP);
    if (lesson != 3) return;
    Guide(TouchGuide::ID_BUILD, Ints::Of({ChipModel::ID_LABO}));
    // The event counts as executed without being run here, and is then killed as well.
    EventData::Get(EventData::ID_GET_POINT).executed_ = true;
    AppData::KillEvent(EventData::ID_GET_POINT);
}

void FollowSpeaker(const Call& call) {
    // The run is tested inside the condition, so a call without one matches nobody and the camera
    // stays where it is.
    const Ref<Human> guest = FirstAgent([&](const Human& agent) {
        return call.args && agent.type_ == Human::TYPE_CUSTOMER &&
               agent.customerType_ == Human::CustomerTypes::Guest && agent.charaId_ == call.args->Character;
    });
    if (guest) FollowUndisturbed(guest);
}

void BringEmployee(const Call&) {
    Character& employee = Character::Get(Character::ID_EMPLOYEE);
    // Set before the guest appears, so that AppearGuest already finds it.
    employee.stealthCome_ = true;
    Game().AppearGuest(&employee);
}

void BringShip(const Call&) {
    AppData::PlayJingle(-1);
    Game().AppearShip();
    // AppearShip isn't asked for the ship here, so it is looked up in the world by its kind and
    // vehicle. That only works after the call above. Without a ship there is neither a camera move
    // nor a sound.
    const Ref<Human> ship = FirstAgent([](const Human& agent) {
        return agent.type_ == Human::TYPE_VEHICLE && agent.charaId_ == VehicleData::ID_WATER_BUS;
    });
    if (!ship) return;
    Follow(ship);
    AppData::PlaySe(R::Sound::SHIP);
}

void ShowPrize(const Call& call) {
    QuestData& quest = QuestData::Get(call[1]);
    Screens().TellReward(quest, Character::Find(quest.client_));  // a tour has none
}

void ScheduleFirstSale() {
    S::SetSpecialsaleTime(AppData::NextSpecialSale());
    AppData::On(SaveData::FLAG_POMMOSHOP);
    Guide(TouchGuide::ID_FLYER);
}

void AnnounceSpecialSale(const Call&) {
    // FLAG_POMMOSHOP tells the first sale from later ones. The first call finds it off, and
    // ScheduleFirstSale turns it on and points at the flyer; each later call gives one flyer
    // instead. The sale itself is made in both cases.
    if (AppData::Check(SaveData::FLAG_POMMOSHOP)) {
        ItemData& flyer = ItemData::Get(ItemData::ID_FLYER);
        flyer.AddStock(1);
        Tell(Character::ID_TAVISA, Macro::LT(u"『<co=000080><0></co>』を入手しました", flyer.name_));
    } else {
        ScheduleFirstSale();
    }
    Game().MakeSpecialSale();
}

void LetOffFireworks(const Call&) {
    constexpr int32_t kFromEdge = 60;
    MyEffect::AddFireworks(kFromEdge);
    // The second one mirrors the first: with a game width of 480 they rise at 60 and 420.
    MyEffect::AddFireworks(VfGameView::Instance().GetGameWidth() - kFromEdge);
    // The sparks need a running fair and appear at the centre of each of its facilities. Without a
    // fair, only the two fireworks are seen.
    if (!Game().fair_) return;
    for (const auto& facility : FacilitiesOf(FairData::Get(Game().fair_->fairId_).facility_)) {
        const auto centre = facility->GetCenter();
        MyEffect::AddSpark(centre.X, centre.Y, centre.H);
    }
}

void OpenRanks(const Call&) {
    // At the highest rank there is nothing to open, so neither the flag nor the marker is set.
    if (AppData::IsRankMax()) return;
    AppData::On(SaveData::FLAG_RANKUP);
    Guide(TouchGuide::ID_RANKUP);
    RankupData::Get(S::Rank()).Update();
}

// ---- The store

void AskForReview(const Call&) {
    Screens().AskForReview([](bool yes) {
        if (!yes) return AppData::ExecEvent(EventData::ID_REVIEW_NG);
        velto::teskel::ui::Canvas::JumpReview();
        // The event only gets the number of medals as its argument. They are set by
        // ThankForReview, which is a special of its own, number 39.
        AppData::ExecEvent(EventData::ID_REVIEW_OK, nullptr, Ints::Of({AppData::REVIEW_MEDALS}));
    });
}

void ThankForReview(const Call&) {
    // The number is assigned and not added, so medals still waiting here would be replaced. The
    // game is saved last, after both changes.
    Game().take_->takeMedals_ = AppData::REVIEW_MEDALS;
    S::System::SetReviewState(1);
    AppData::SaveGame();
}

// Each of the three may be missing. They happen in this order.
struct Special {
    // Rows are found by this number and not by their place in the table, so gaps are allowed:
    // there is no 22.
    int32_t number;
    // 0 means none.
    int32_t flag = 0;     // of the story, which it sets
    // -1 means none, so 0 remains usable as a marker.
    int32_t marker = -1;  // the thing at which the tutorial points afterwards
    // A plain function pointer keeps the table constexpr. Lambdas fit in as long as they capture
    // nothing.
    void (*deed)(const Call&) = nullptr;
};

// Scripts use these numbers, so a row must keep its own. The search takes the first match, and a
// second row with the same number would never run. Number 2, for example, turns on FLAG_SHOP,
// points at the shop and has no deed.
constexpr Special kSpecials[] = {
    {.number = 0, .deed = AskForFirstLanding},
    {.number = 1, .deed = TeachBuilding},
    {.number = 2, .flag = SaveData::FLAG_SHOP, .marker = TouchGuide::ID_SHOP},
    {.number = 3, .deed = FollowSpeaker},
    {.number = 4, .flag = SaveData::FLAG_QUEST, .marker = TouchGuide::ID_QUEST},
    {.number = 5, .deed = ShowPrize},
    {.number = 6, .flag = SaveData::FLAG_PLANE_SHOP},
    {.number = 7, .deed = TakeDelivery},
    {.number = 8, .flag = SaveData::FLAG_FLIGHT_PLAN, .marker = TouchGuide::ID_FLIGHT_PLAN},
    {.number = 9, .flag = SaveData::FLAG_CHART, .marker = TouchGuide::ID_MAP},
    {.number = 10, .flag = SaveData::FLAG_LABO, .marker = TouchGuide::ID_LABO},
    {.number = 11, .marker = TouchGuide::ID_USE},
    {.number = 12, .flag = SaveData::FLAG_EXAMINATION},
    {.number = 13, .deed = ShowImprovement},
    {.number = 14, .flag = SaveData::FLAG_PLANE_IMPROVE, .marker = TouchGuide::ID_IMPROVE},
    {.number = 15, .deed = [](const Call&) { S::SetTouchguideGoods(1); }},
    {.number = 16, .deed = BuyAircraft},
    {.number = 17, .flag = SaveData::FLAG_INTERNATIONAL, .deed = OpenTheWorld},
    {.number = 18, .deed = AnnounceSpecialSale},
    {.number = 19, .deed = LetOffFireworks},
    {.number = 20, .deed = [](const Call&) { Screens().TellFairResult(); }},
    {.number = 21, .deed = BringShip},
    {.number = 23, .flag = SaveData::FLAG_PARTS_UPGRADE},
    {.number = 24, .flag = SaveData::FLAG_THIEF, .deed = [](const Call&) { S::SetTouchguideArrest(1); }},
    {.number = 25,
     .flag = SaveData::FLAG_FAIR,
     .deed = [](const Call&) { S::SetFairGaugePopularity(S::Popularity()); }},
    {.number = 26, .deed = BringEmployee},
    {.number = 27, .deed = OpenRanks},
    {.number = 28, .flag = SaveData::FLAG_AWARD, .marker = TouchGuide::ID_AWARD},
    {.number = 29, .marker = TouchGuide::ID_SLOT},
    {.number = 30, .marker = TouchGuide::ID_PHONE},
    {.number = 31, .deed = AskForGuestLanding},
    {.number = 32, .deed = [](const Call&) { Screens().OpenSpecialShop(); }},
    {.number = 33, .deed = [](const Call&) { S::SetSpotEvent(-1); }},
    {.number = 34, .deed = [](const Call&) { Screens().ShowEnding(); }},
    {.number = 35, .marker = TouchGuide::ID_MEDAL},
    {.number = 36, .deed = ChoosePaint},
    {.number = 37, .deed = [](const Call&) { S::SetShipNum(S::ShipNum() + 1); }},
    {.number = 38, .deed = AskForReview},
    {.number = 39, .deed = ThankForReview},
    {.number = 40, .deed = [](const Call&) { Screens().TellRanking(); }},
    {.number = 41, .deed = [](const Call&) { AirplaneData::Get(AirplaneData::ID_VELTOBALLOON).takeNum_++; }},
};

}  // namespace

void DoSpecial(const Call& call) {
    const auto special = std::ranges::find(kSpecials, call[0], &Special::number);
    // An unknown number, such as 22, is ignored without an error.
    if (special == std::end(kSpecials)) return;
    // The flag comes first, so that the deed already runs with it on.
    if (special->flag != 0) AppData::On(special->flag);
    if (special->marker != -1) Guide(special->marker);
    if (special->deed) special->deed(call);
}

}  // namespace tarnwick::formula
