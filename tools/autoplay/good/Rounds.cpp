// Walking round: presents to pick up, thieves to catch, and each day a look at something else.
#include "framework/component/WorldComponent.h"
#include "framework/world/Camera.h"
#include "game/data/people/Character.h"
#include "game/data/story/RankupData.h"
#include "game/game/Human.h"
#include "game/map/RunWay.h"
#include "game/surface/GameView.h"
#include "tools/autoplay/good/Chores.h"

namespace tarnwick::autoplay::good {
namespace {

using game::Human;

// Whoever walks by may catch the cursor's eye, and would be chosen instead.
void PressOnCell(Hands& hands, const Location& cell) {
    hands.Chase([&] { return Airport().GetCellCenter(cell); },
                [&] {
                    return Screen().GetCursorLocation() == cell && !Screen().focus_ &&
                           !Game().world_->Camera().FollowTarget();
                });
    hands.Press(kSelect);
}

// The first press follows him, the second asks who he is.
void Accost(Hands& hands, const Ref<Human>& agent) {
    constexpr float kChest = 10;
    hands.Chase([&] { return map::Point(map::PointF(agent->Position.X, agent->Position.Y - kChest)); },
                [&] { return Screen().focus_ == agent || agent->IsDisposed(); });
    hands.Press(kSelect);
    if (Game().world_->Camera().FollowTarget().Get() != agent.Get()) throw Thwarted{"somebody"};
    hands.Press(kSelect);
}

Ref<Human> AnybodyInSight(const auto& test) {
    for (const Ref<Human>& agent : Game().world_->GetObjects<Human>())
        if (test(*agent) && agent->Visible() &&
            Airport().CheckLot(agent->GetLocation().Xi, agent->GetLocation().Yi))
            return agent;
    return nullptr;
}

// ---- Sights

template <const SubForm::Id& kEntry, const SubForm::Id& kType>
void Browse(Hands& hands) {
    hands.Open(kEntry, kType);
    for (const char* key : {"Down", "Right", "Right"})
        hands.Press(key);
}

template <const SubForm::Id& kEntry, const SubForm::Id& kType>
void LookInto(Hands& hands) {
    hands.Open(kEntry, kType);
    hands.Press(kSelect);
    for (const char* key : {"Right", "Right"})
        hands.Press(key);
}

void ReadFigures(Hands& hands) {
    const auto figures = hands.Open(Menu::ID_HOTEL_INFO, SubForm::TYPE_HOTEL_INFO);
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
    for (int32_t term = 0; !AppData::IsRankMax() && term < terms->rankup_->terms_.Length(); term++) {
        hands.Choose(*terms, term);
        hands.Await(SubForm::TYPE_RANKUP_INFO);
    }
}

void ReadScores(Hands& hands) {
    const auto scores = hands.Open(Menu::ID_AWARD_SCORE, SubForm::TYPE_RANKING_SCORE);
    for (int32_t exam = 0; exam < AppData::EXAM_NUM; exam++) {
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
    if (const auto plane =
            AnybodyInSight([](const Human& agent) { return agent.type_ == Human::TYPE_PLANE; }))
        Accost(hands, plane);
}

void WatchRunway(Hands& hands) {
    PressOnCell(hands, Airport().runways_.at(0)->start_);
}

void WatchChart(Hands& hands) {
    if (!AppData::Check(SaveData::FLAG_CHART)) return;
    for (const char* key : {kLeftSoftKey, "Up", "Right", "Down", "Left"})
        hands.Press(key);
}

void WatchFacility(Hands& hands) {
    const auto facilities = Airport().GetBuildings();
    const auto newest = std::find_if(facilities.rbegin(), facilities.rend(),
                                     [](const auto& one) { return IsLeisure(one->Model()); });
    if (newest == facilities.rend()) return;
    Visit(hands, **newest);
    for (const char* key : {"Right", "Right", "Right"})
        hands.Press(key);
}

void Save(Hands& hands) {
    hands.Open(Menu::ID_SAVE, SubForm::TYPE_SAVE);
}

constexpr void (*kSights[])(Hands&) = {
    ReadFigures,   Browse<Menu::ID_TUTORIAL, SubForm::TYPE_MANUAL>,
    WatchFacility, LookInto<Menu::ID_CUSTOMER_LIST, SubForm::TYPE_CUSTOMER_LIST>,
    WatchAircraft, LookInto<Menu::ID_CITY_INFO, SubForm::TYPE_CITY_LIST>,
    WatchChart,    Browse<Menu::ID_DICTIONARY, SubForm::TYPE_DICTIONARY>,
    WatchRunway,   Browse<Menu::ID_AIRPLANE, SubForm::TYPE_PLANE_LIST>,
    ReadRankTerms, [](Hands& hands) { hands.Open(Menu::ID_CONFIG, SubForm::TYPE_CONFIG); },
    ReadScores,    ReadFlightBoard,
    ReadFlyer,     Save,
    ReadFlyer};

}  // namespace

Ref<SubForm> Visit(Hands& hands, const Building& facility) {
    PressOnCell(hands, facility.RightBottom());
    return hands.Await(SubForm::TYPE_BUILD_INFO);
}

bool PickTip(Hands& hands) {
    for (const Ref<Building>& facility : Airport().GetBuildings()) {
        if (!facility->CheckTip()) continue;
        PressOnCell(hands, facility->RightBottom());
        return true;
    }
    return false;
}

bool CatchThief(Hands& hands) {
    const auto thief =
        AnybodyInSight([](const Human& agent) { return agent.thief_ && !agent.Check(Human::FLAG_ARREST); });
    if (!thief || !AppData::Check(SaveData::FLAG_THIEF)) return false;
    const bool isUnmasked = thief->charaId_ == data::Character::ID_THIEF;
    Accost(hands, thief);
    if (!isUnmasked) {
        hands.Await(SubForm::TYPE_CUSTOMER_INFO);
        hands.Press(kLeftSoftKey);
        hands.ChooseEntry(*hands.Await(SubForm::TYPE_COMMAND_MENU), Menu::ID_ARREST);
    }
    hands.Await(SubForm::TYPE_THIEF_INFO);
    hands.Press(kSelect);
    return true;
}

bool LookAround(Hands& hands) {
    constexpr int32_t kHour = 13;
    const auto now = HotelTime::Calender();
    if (now.Hour() != kHour) return false;
    kSights[now.DayNumber() % std::size(kSights)](hands);
    return true;
}

}  // namespace tarnwick::autoplay::good
