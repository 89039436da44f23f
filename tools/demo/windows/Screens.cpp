// No windows, but what lies beneath them: the play screen, and the route chart. Building.cpp has the rest of
// its states.
#include "game/S.h"
#include "framework/form/FormManager.h"
#include "game/chart/ChartCursor.h"
#include "game/chart/ChartMap.h"
#include "game/component/PopupMessage.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/CityData.h"
#include "game/data/flights/TourData.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/data/story/QuestData.h"
#include "game/form/ChartForm.h"
#include "game/form/GameForm.h"
#include "game/form/chart/Planes.h"
#include "game/form/play/build/Screen.h"
#include "game/game/Human.h"
#include "game/game/events/Fair.h"
#include "game/game/events/Visitor.h"
#include "game/game/flights/Airplane.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/ui/DataPack.h"
#include "tools/demo/windows/Scene.h"

namespace tarnwick::demo::windows {
namespace {

using namespace data;
using form::ChartForm;
using form::GameForm;
using game::Human;
using game::TimeTable;
using velto::framework::form::FormManager;

// The assignment inside the call gives the caller's reference, such as Game().frmGame_, and the
// form manager the same new object. The second call is there so that callers can go on at once to
// set fields of the screen they get back.
template <class Screen>
Screen& Show(Ref<Screen>& screen) {
    FormManager::GetInstance().ChangeCurrentForm(screen = New<Screen>());
    FormManager::GetInstance().ExecuteInitAndFinish();
    return *screen;
}

Ref<map::Building> Cafe() {
    return FacilitiesOf(ChipModel::ID_CAFE).at(0);
}

// With the cursor on the café.
GameForm& Play() {
    GameForm& screen = Show(Game().frmGame_);
    const map::Point middle = Game().map_().GetCellCenter(Cafe()->RightBottom());
    Game().world_->SetCursor(middle.X, middle.Y);
    return screen;
}

// Gives the first match in the order of the world's list, so the same test finds the same agent
// again while nothing has changed. Finding nobody is an error rather than null, so callers use the
// result without a check.
Ref<Human> FindAgent(const std::function<bool(const Human&)>& matches) {
    for (const Ref<Human>& agent : Game().world_->GetObjects<Human>())
        if (matches(*agent)) return agent;
    throw std::runtime_error("nobody is there for this scene");
}

bool IsPassenger(const Human& agent) {
    return agent.type_ == Human::TYPE_CUSTOMER && agent.plan_ && agent.entered_ && agent.Visible();
}

// GetPlane() is part of the test, so callers may go straight on to the plane of an agent found
// with it.
bool IsOurs(const Human& agent) {
    return agent.type_ == Human::TYPE_PLANE && agent.GetPlane();
}

// Only a closure is made here: the screen is opened and the agent looked up when the scene starts.
// The test is copied into it, because the argument is gone by then.
std::function<void()> Follow(const std::function<bool(const Human&)>& matches) {
    return [matches] { Play().StartCatch(FindAgent(matches)); };
}

// The type is compared first, so only quests of that type count down `skipped`. With 1, the first
// Invest quest finds 1, fails and leaves 0; the second finds 0 and is taken.
QuestData& RequestOf(QuestData::Types type, int32_t skipped = 0) {
    return *QuestData::data().FirstWhere(
        [&](const QuestData& quest) { return quest.type_ == type && skipped-- == 0; });
}

// Invest requests aren't set as the challenge quest here, so the two in ShowBanners don't take
// that place from the Invite request accepted before them.
void Accept(QuestData& quest) {
    if (quest.type_ != QuestData::Types::Invest) S::SetChallengeQuest(quest.id_);
    quest.Start();
}

// The next flight is an hour away, with so many aboard.
TimeTable& Herald(int32_t passengers) {
    Play();
    const Ref<TimeTable> flight = Game().AddFlightPlan(nullptr, S::Gametime() + 4 * 3'600'000);
    // Other arrivals that haven't appeared yet are struck out, so none of them can come before the
    // new flight. Those that have appeared stay.
    std::erase_if(Game().arriveTimeTable_,
                  [&](const auto& other) { return other != flight && !other->appear_; });
    // Each entry is the same character: Herald(4) gives four equal ones and Herald(0) an empty
    // crew. The passenger is looked up even for 0, so one has to be there.
    flight->crew_.assign(passengers, &FindAgent(IsPassenger)->Character());
    return *flight;
}

void ShowBanners() {
    Herald(4);
    Accept(RequestOf(QuestData::Types::Invite));
    Accept(RequestOf(QuestData::Types::Invest));
    Accept(RequestOf(QuestData::Types::Invest, 1));
    Game().AddVisitor(Character::ID_JUDGE, EventData::ID_NEWGAME);
}

void ReceiveMayor() {
    Play();
    QuestData& visit = *QuestData::data().With(QuestData::FLAG_MAYOR).at(0);
    Accept(visit);
    visit.human_ = FindAgent(IsPassenger);
}

void ShowPopups() {
    for (const String& text :
         {String(u"空港の人気がアップしました!!"), String(u"おすすめスポットを選んでください")})
        Game().popup_->Add(GameForm::LT(text), ui::DataPack::Make(Character::Get(Character::ID_TAVISA)));
}

void HeraldTour() {
    QuestData& quest = RequestOf(QuestData::Types::Tour);
    quest.Tour().city_ = &CityData::Get(CityData::ID_NEIGHBOUR);
    quest.Tour().airplane_ = FindAgent(IsOurs)->GetPlane();
    Herald(0).questId_ = quest.id_;
    Accept(quest);
}

void FollowAirship() {
    Follow(IsOurs)();
    const Ref<Human> plane = FindAgent(IsOurs);
    // Agent and plane each refer to a model, so both are switched to the same one.
    plane->charaId_ = AirplaneData::data().With(AirplaneData::FLAG_BALLOON).at(0)->id_;
    plane->GetPlane()->data_ = &AirplaneData::Get(plane->charaId_);
}

void Decorate() {
    S::SetLodgingBoom(1);
    Game().fair_ = New<game::Fair>();
    Game().fair_->fairId_ = 0;
    Game().fair_->start_ = true;
}

void SendTour() {
    const Ref<game::Airplane> plane = FindAgent(IsOurs)->GetPlane();
    plane->city_ = CityData::ID_NEIGHBOUR;
    plane->crews_.assign(3, FindAgent(IsPassenger)->charaId_);
    Game().MakeTour(plane);
    Game().MakeTour(plane);
}

void OfferChoices() {
    GameForm& screen = Play();
    const auto cafe = Cafe();
    screen.onTouchChip_ = &Game().map_().GetMapchip(cafe->xi_, cafe->yi_);
    screen.touchChoiceTargets_ = {screen.onTouchChip_, FindAgent(IsPassenger), FindAgent(IsOurs)};
    screen.touchChoicePoint_ = {120, 120};
    screen.touchChoiceOn_ = true;
    // Half of the largest value lies far beyond the times a game reaches, and leaves room to add a
    // duration without overflow.
    screen.onTouchTime_ = INT64_MAX / 2;
}

// The flag stands where the player has pointed.
void PointOutSpot() {
    GameForm& screen = Play();
    screen.GuideSpotMode(RequestOf(QuestData::Types::Invite), {});
    screen.draft_->marksNothing = false;
}

// The play screen is opened first, then the chart takes its place. All cities count as found, so
// that scenes can point at whichever they need.
ChartForm& Chart() {
    Play();
    for (CityData& city : CityData::data())
        city.state_ = CityData::STATE_FINDED;
    return Show(Game().frmChart_);
}

std::function<void()> FocusOn(int32_t city) {
    return [city] {
        ChartForm& screen = Chart();
        screen.focusChip_ = screen.GetCityBuilding(city);
        screen.world_->SetCursor(screen.GetCityPosition(city).X, screen.GetCityPosition(city).Y);
    };
}

void FollowFlight() {
    ChartForm& screen = Chart();
    // There is no break, but once followTarget_ is set the condition keeps it: of three planes
    // that pass CheckPlane, the first is followed.
    for (const Ref<Object>& plane : form::route_chart::ListPlanes(Game()))
        if (screen.CheckPlane(plane) && !screen.followTarget_)
            screen.followTarget_ = New<chart::ChartObject>(plane);
}

void FlyAtNight() {
    constexpr int64_t kHour = 3'600'000;
    const Ref<game::Airplane> plane = FindAgent(IsOurs)->GetPlane();
    S::SetGametime(S::Gametime() + 11 * kHour);
    plane->StartCruising(CityData::ID_NEIGHBOUR);
    // The beginning is moved back by kHour, so that the picture shows the plane on its way rather
    // than just leaving.
    plane->flightBeginTime_ -= kHour;
    Chart().followTarget_ = New<chart::ChartObject>(plane);
    Game().chart_().UpdateBrightness();
}

void OpenWorld() {
    Chart();
    AppData::On(savedata::SaveData::FLAG_INTERNATIONAL);
    // Chart() ran before the flag was set, so the chart is thrown away and loaded again with the
    // flag on.
    Game().chart_().Dispose();
    Game().LoadChart();
}

}  // namespace

// The comma operator runs its calls from left to right, so Follow has opened the screen before
// ShowPopups or SendTour add to it.
Scenes ScreenScenes() {
    return {
        {"screen-banners", ShowBanners, "", 15},
        {"screen-mayor", ReceiveMayor, "", 15},
        {"screen-holding", [] { Herald(8).holding_ = true, Accept(RequestOf(QuestData::Types::Quality)); },
         "Right"},
        {"screen-tour-banner", HeraldTour, "", 25},
        {"screen-popups", [] { Follow(IsPassenger)(), ShowPopups(); }, "", 5},
        {"screen-airship", FollowAirship, "", 1},
        {"screen-passenger", Follow(IsPassenger), "", 5},
        {"screen-own-plane", Follow(IsOurs), "", 5},
        {"screen-delivery", [] { Follow(IsOurs)(), FindAgent(IsOurs)->isDelivery_ = true; }, "", 1},
        {"screen-other-plane", Follow([](const Human& a) { return a.GetPlaneData() && !IsOurs(a); }), "", 5},
        {"screen-tour", [] { Follow(IsPassenger)(), SendTour(), Decorate(); }, "", 60},
        {"screen-choices", OfferChoices, "", 1},
        {"screen-toast", [] { Play().AddPopularityEffect(12), AppData::LackMoney(1); }, "", 5},
        {"screen-guide", PointOutSpot, "", 1},
        {"screen-chart-airport", FocusOn(CityData::ID_MY), "", 5},
        {"screen-chart-city", FocusOn(CityData::ID_NEIGHBOUR), "", 5},
        {"screen-chart-tour", [] { SendTour(), FollowFlight(); }, "", 60},
        {"screen-chart-flight", FollowFlight, "", 5},
        {"screen-chart-night", FlyAtNight, "", 5},
        {"screen-chart-world", OpenWorld, "Up", 5},
    };
}

}  // namespace tarnwick::demo::windows
