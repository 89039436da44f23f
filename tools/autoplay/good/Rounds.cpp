// Walking round: presents to pick up, thieves to catch, and each day a look at something else.
#include "framework/component/WorldComponent.h"
#include "framework/world/Camera.h"
#include "game/data/people/Character.h"
#include "game/data/story/RankupData.h"
#include "game/game/Human.h"
#include "game/map/RunWay.h"
#include "game/surface/GameView.h"
#include "game/ui/TouchGuide.h"
#include "tools/autoplay/good/Chores.h"

namespace tarnwick::autoplay::good {
namespace {

using game::Human;
using ui::TouchGuide;

// Tries the centre of each cell and four points around it, and takes the first with nobody there.
// If people cover them all, the chore is given up.
map::Point PointWithoutPeople(const Rect& cells) {
    constexpr map::Point kCorners[] = {{0, 0}, {0, 9}, {-18, 0}, {18, 0}, {0, -9}};
    for (const auto [x, y] : CellsOf(cells))
        for (const map::Point& corner : kCorners)
            if (const map::Point at = Airport().GetCellCenter(x, y) + corner; !Screen().GetHuman(at.X, at.Y))
                return at;
    throw Thwarted();
}

// If somebody stands under the cursor, the press would choose him, so another cell is taken.
void PressOn(Hands& hands, const Rect& cells) {
    // The spot is chosen once, but people walk on. The second condition therefore also waits until
    // nobody has the focus and the camera follows no one, since the press would otherwise go to a
    // person.
    const map::Point spot = PointWithoutPeople(cells);
    hands.Chase([&] { return spot; },
                [&] {
                    const Location at = Screen().GetCursorLocation();
                    return cells.Contains(at.Xi, at.Yi) && !Screen().focus_ &&
                           !Game().world_->Camera().FollowTarget();
                });
    hands.Press(kSelect);
}

// The first press follows the person, the second asks who he is.
void Accost(Hands& hands, const Ref<Human>& agent) {
    constexpr float kChest = 10;
    // The target is worked out anew as the person walks. The chase also ends if he is gone, for
    // otherwise it could never arrive. The check of the camera below then finds that nobody is
    // being followed and throws.
    hands.Chase([&] { return map::Point(map::PointF(agent->Position.X, agent->Position.Y - kChest)); },
                [&] { return Screen().focus_ == agent || agent->IsDisposed(); });
    hands.Press(kSelect);
    if (Game().world_->Camera().FollowTarget().Get() != agent.Get()) throw Thwarted();
    hands.Press(kSelect);
}

// People beyond our land are left out, even if they are visible. Null means that nobody passed.
Ref<Human> AnybodyInSight(const auto& test) {
    for (const Ref<Human>& agent : Game().world_->GetObjects<Human>())
        if (test(*agent) && agent->Visible() &&
            Airport().CheckLot(agent->GetLocation().Xi, agent->GetLocation().Yi))
            return agent;
    return nullptr;
}

// ---- Sights

template <const SubForm::Id& kEntry, const SubForm::Id& kType>
void Open(Hands& hands) {
    // The ids are template arguments, so each use is a plain function that takes only the hands
    // and can stand in the tables below.
    hands.Open(kEntry, kType);
}

template <const SubForm::Id& kEntry, const SubForm::Id& kType>
void Browse(Hands& hands) {
    hands.Open(kEntry, kType);
    for (const char* key : {"Down", "Right", "Right"})
        hands.Press(key);
}

// Unlike Browse, this opens the row under the cursor and turns pages there.
template <const SubForm::Id& kEntry, const SubForm::Id& kType>
void LookInto(Hands& hands) {
    hands.Open(kEntry, kType);
    hands.Press(kSelect);
    for (const char* key : {"Right", "Right"})
        hands.Press(key);
}

void ReadFigures(Hands& hands) {
    const auto figures = hands.Open(Menu::ID_HOTEL_INFO, SubForm::TYPE_HOTEL_INFO);
    // After each look the list must be on top again before the next row can be chosen.
    for (const int32_t row : {0, 1, 3, 4}) {
        hands.Choose(*figures, row);
        hands.Press(kBack);
        hands.Await(SubForm::TYPE_HOTEL_INFO);
    }
    for (const char* key : {"Right", "Right"})
        hands.Press(key);
}

void ReadRankTerms(Hands& hands) {
    const auto terms = hands.Open(Menu::ID_RANKUP, SubForm::TYPE_RANKUP_INFO);
    // At the highest rank there is no next one whose terms could be read, so that test comes first
    // in the condition.
    for (int32_t term = 0; !AppData::IsRankMax() && term < terms->rankup_->terms_.Length(); term++) {
        hands.Choose(*terms, term);
        hands.Await(SubForm::TYPE_RANKUP_INFO);
    }
}

void ReadScores(Hands& hands) {
    const auto scores = hands.Open(Menu::ID_AWARD_SCORE, SubForm::TYPE_RANKING_SCORE);
    for (int32_t exam = 0; exam < AppData::EXAM_NUM; exam++) {
        // Choosing a row may bring up something to read first. Await gets through it and back to
        // the scores.
        hands.Choose(*scores, exam);
        hands.Await(SubForm::TYPE_RANKING_SCORE);
    }
}

void ReadFlightBoard(Hands& hands) {
    hands.OpenMenu();
    hands.Tap(surface::GameView::ID_DLGSEL, 0);
    hands.Await(SubForm::TYPE_TIMETABLE);
    hands.Press(kLeftSoftKey);
}

void ReadFlyer(Hands& hands) {
    if (const ItemData& flyer = ItemData::Get(ItemData::ID_FLYER); flyer.GetStock() > 0)
        TakeOut(hands, flyer);
}

void WatchAircraft(Hands& hands) {
    // Aircraft are among the people of the world, so one can be followed and asked about like a
    // customer.
    if (const auto plane =
            AnybodyInSight([](const Human& agent) { return agent.type_ == Human::TYPE_PLANE; }))
        Accost(hands, plane);
}

void WatchRunway(Hands& hands) {
    // The first runway is pressed within the 2 by 2 cells at its start.
    const Location& corner = Airport().runways_.at(0)->start_;
    PressOn(hands, {corner.Xi, corner.Yi, 2, 2});
}

void WatchChart(Hands& hands) {
    // Without the chart the keys would go to something else, so the day's sight is skipped.
    if (!AppData::Check(SaveData::FLAG_CHART)) return;
    for (const char* key : {kLeftSoftKey, "Up", "Right", "Down", "Left"})
        hands.Press(key);
}

void WatchFacility(Hands& hands) {
    const auto facilities = Airport().GetBuildings();
    // The list is searched from its end, which takes the last entry for the newest.
    const auto newest = std::find_if(facilities.rbegin(), facilities.rend(),
                                     [](const auto& one) { return IsLeisure(one->Model()); });
    if (newest == facilities.rend()) return;
    Visit(hands, **newest);
    for (const char* key : {"Right", "Right", "Right"})
        hands.Press(key);
}

// The day number picks the sight, so the order here is the order of the days. With 17 entries, day
// 20 gives 20 % 17 = 3, the list of customers. ReadFlyer comes twice in a round.
constexpr void (*kSights[])(Hands&) = {
    ReadFigures,   Browse<Menu::ID_TUTORIAL, SubForm::TYPE_MANUAL>,
    WatchFacility, LookInto<Menu::ID_CUSTOMER_LIST, SubForm::TYPE_CUSTOMER_LIST>,
    WatchAircraft, LookInto<Menu::ID_CITY_INFO, SubForm::TYPE_CITY_LIST>,
    WatchChart,    Browse<Menu::ID_DICTIONARY, SubForm::TYPE_DICTIONARY>,
    WatchRunway,   Browse<Menu::ID_AIRPLANE, SubForm::TYPE_PLANE_LIST>,
    ReadRankTerms, Open<Menu::ID_CONFIG, SubForm::TYPE_CONFIG>,
    ReadScores,    ReadFlightBoard,
    ReadFlyer,     Open<Menu::ID_SAVE, SubForm::TYPE_SAVE>,
    ReadFlyer};

// Pairs what the finger points at with the way there. For a guide that isn't listed, FollowFinger
// does nothing and returns false.
constexpr struct {
    int32_t guide;
    void (*follow)(Hands&);
} kFingers[] = {
    {TouchGuide::ID_USE, Open<Menu::ID_STOCK, SubForm::TYPE_STOCK>},
    {TouchGuide::ID_QUEST, Open<Menu::ID_QUEST, SubForm::TYPE_QUEST_LIST>},
    {TouchGuide::ID_LABO, Open<Menu::ID_LABO, SubForm::TYPE_LABORATORY>},
    {TouchGuide::ID_SLOT, Open<Menu::ID_SLOT, SubForm::TYPE_SLOT>},
    {TouchGuide::ID_SHOP, Open<Menu::ID_SHOP, SubForm::TYPE_SHOP>},
    {TouchGuide::ID_MEDAL, [](Hands& hands) { TakeOut(hands, ItemData::Get(ItemData::ID_MEDAL)); }},
    {TouchGuide::ID_MAP, WatchChart},
    {TouchGuide::ID_FLYER, ReadFlyer},
    {TouchGuide::ID_RANKUP, ReadRankTerms},
    {TouchGuide::ID_AWARD, ReadScores},
};

}  // namespace

Ref<SubForm> Visit(Hands& hands, const Building& facility) {
    // Any cell of the footprint will do, so a facility can be reached even if somebody stands
    // before part of it.
    PressOn(hands, facility.GetFootprint());
    return hands.Await(SubForm::TYPE_BUILD_INFO);
}

// Picks up one present per call. True means that there may be more.
bool PickTip(Hands& hands) {
    for (const Ref<Building>& facility : Airport().GetBuildings()) {
        if (!facility->CheckTip()) continue;
        hands.Aim(facility->RightBottom());
        hands.Press(kSelect);
        return true;
    }
    return false;
}

bool CatchThief(Hands& hands) {
    const auto thief =
        AnybodyInSight([](const Human& agent) { return agent.thief_ && !agent.Check(Human::FLAG_ARREST); });
    if (!thief || !AppData::Check(SaveData::FLAG_THIEF)) return false;
    // This decides the way to the arrest. A thief who is known as one shows his own window at
    // once. One who looks like a customer must first be arrested through the command menu of the
    // customer's window.
    const bool isKnownAsThief = thief->charaId_ == data::Character::ID_THIEF;
    Accost(hands, thief);
    if (!isKnownAsThief) {
        hands.Await(SubForm::TYPE_CUSTOMER_INFO);
        hands.Press(kLeftSoftKey);
        hands.ChooseEntry(*hands.Await(SubForm::TYPE_COMMAND_MENU), Menu::ID_ARREST);
    }
    hands.Await(SubForm::TYPE_THIEF_INFO);
    hands.Press(kSelect);
    return true;
}

// The tutorial's finger stays until he has been where it points, even if he has no business there.
bool FollowFinger(Hands& hands) {
    // True means that the finger was followed, not that anything came of it: ReadFlyer, for one,
    // does nothing without a flyer in stock.
    const int32_t shown = Game().touchGuide_()->GetShowId();
    for (const auto& [guide, follow] : kFingers) {
        if (guide != shown) continue;
        follow(hands);
        return true;
    }
    return false;
}

// He looks at the details first, and then at the result.
void AttendAward(Hands& hands) {
    // The window is kept because it is needed twice. Once the details are closed it is on top
    // again, and is pressed through a second time.
    const Ref<SubForm> award = TopWindow();
    hands.PressThrough(*award);
    if (!SubForm::Is(TopWindow(), SubForm::TYPE_RANKING_DETAIL)) return;
    hands.Press(kBack);
    hands.Press("Right");
    hands.PressThrough(*award);
}

// Runs in a single hour of the day and reports true even if the sight had nothing to show.
bool LookAround(Hands& hands) {
    constexpr int32_t kHour = 13;
    const auto now = HotelTime::Calender();
    if (now.Hour() != kHour) return false;
    kSights[now.DayNumber() % std::size(kSights)](hands);
    return true;
}

}  // namespace tarnwick::autoplay::good
