/*
 * Works out what a city brings to the airport and what it offers as a destination. Loading ties
 * the city to its events, and a new game draws its tourism and gathers its residents and the
 * mayor's request. Passengers from there depend on popularity, fans, competing airlines and
 * running events; the appeal of flights to it depends on season, tourism and its own events.
 * Distances are measured between points on the chart, where a position of -1 means that the city
 * is not shown. Only the times in lastMapPlaneTime_ are written by the save methods here.
 */
#include "game/data/flights/CityData.h"

#include <algorithm>
#include <map>

#include "base/Number.h"
#include "base/teskel/graph/Graph.h"
#include "base/teskel/math/VeltoMath.h"
#include "base/teskel/ui/sprite/Seb.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "framework/map/Grid.h"
#include "framework/util/VfUtil.h"
#include "game/R.h"
#include "game/S.h"
#include "game/data/Rules.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/CityEvent.h"
#include "game/data/people/Character.h"
#include "game/data/story/GameEventData.h"
#include "game/data/story/QuestData.h"
#include "game/game/flights/Airplane.h"
#include "game/ui/AppData.h"

namespace tarnwick::data {

using velto::framework::util::VfUtil;
using velto::teskel::util::StreamUtil;

namespace {

constexpr int32_t kHomeFrame = 0;

float DistanceOnChart(int32_t pointFrame, int32_t fromFrame = kHomeFrame) {
    constexpr int32_t kPointLayer = 1;
    const auto from = R::Chart::ChartPoint()->Item(fromFrame, kPointLayer);
    const auto point = R::Chart::ChartPoint()->Item(pointFrame, kPointLayer);
    return velto::teskel::math::VeltoMath::GetDistance(from.X, from.Y, point.X, point.Y);
}

// How many steps of a stair the value reaches. The first step is `first` high, and each further one is higher
// by the same amount than the one before.
int32_t Stairs(int64_t value, int32_t first) {
    int32_t stairs = 0;
    for (int64_t height = first; value >= height; height += first, stairs++)
        value -= height;
    return stairs;
}

// The more airlines fly here, the fewer passengers come with each.
int32_t SharePercent() {
    // An open slot that holds -1 has no airline and does not count.
    const auto airlines = std::ranges::count_if(Game().OpenSlots(), [](int32_t id) { return id != -1; });
    return airlines < 2 ? 180 : airlines == 2 ? 90 : 60;
}

int32_t PercentOf(const GameEventData& event, int32_t effect) {
    // An event that is not running changes nothing, and a running one counts with twice its table
    // value.
    return event.execute_ ? 2 * event.effects_[effect] : 0;
}

}  // namespace

void CityData::OnLoadAll() {
    for (CityData& city : data())
        city.events_ =
            CityEvent::data().Where([&](const CityEvent& event) { return event.city_ == city.id_; });
}

void CityData::OnNewGame() {
    constexpr int32_t kMonths = 12;
    state_ = STATE_UNFINDED;
    friendshipReserve_ = friendshipBefore_ = friendship_;
    friendshipCorrect_ = 100;
    lastMapPlaneTime_ = Array<int64_t>(data().Length());
    const auto [least, most] = GetTourismRange();
    // The + 1 lets the draw reach the upper end of the range.
    tourism_ = least + VfUtil::Random(most - least + 1);
    cycle_ = VfUtil::Random(kMonths);

    // The list is filled again for each new game, so it must be emptied first or residents would
    // be listed twice.
    residents_.clear();
    for (const int32_t chara : charas_)
        if (chara != -1) residents_.push_back(&Character::Get(chara));
    mayorQuest_ = QuestData::data().FirstWhere([this](const QuestData& quest) {
        return quest.Check(QuestData::FLAG_MAYOR) && quest.CityId() == id_;
    });
    // This comes after the residents are gathered, because ChangeState may need the first of them.
    // The mark new_ is cleared afterwards, so that a city known from the start is not shown as
    // new.
    if (Check(FLAG_INIT_FIND)) {
        ChangeState(STATE_FINDED);
        new_ = false;
    }
}

void CityData::ChangeState(int32_t state) {
    EnterState(*this, state);
    if (id_ == ID_VELTO && state == STATE_FINDED && !residents_.empty())
        residents_.front()->ChangeState(Character::STATE_FINDED);
}

String CityData::GetAirportName() const {
    return id_ == ID_MY ? S::strName() : name_;
}

float CityData::DistanceTo(const CityData& other) const {
    return DistanceOnChart(other.position_[0], position_[0]);
}

// Cities with the same distance_ form a group, and each is rated by how far out it lies compared
// with the farthest of its group, which gets 100. The first pass must finish before the second,
// since any city may turn out to be the farthest.
void CityData::ResetDistRatio() {
    const std::vector<CityData*> onChart =
        data().Where([](const CityData& city) { return city.position_[0] != -1; });
    std::map<int32_t, float> farthest;  // by distance_
    for (const CityData* city : onChart)
        farthest[city->distance_] = std::max(farthest[city->distance_], DistanceOnChart(city->position_[0]));
    for (CityData* city : onChart) {
        city->distRatio_ = ToInt(velto::teskel::graph::Graph::Easing(
            0.0f, 100.0f, farthest[city->distance_], DistanceOnChart(city->position_[0]), 0.0f));
    }
}

// ---- Flights from there

AirlineData* CityData::GetAirline() const {
    // The search stops at the first id without an airline, so the ids must run from 0 without a
    // gap. If several airlines name this city, the lowest id wins.
    for (int32_t id = 0; AirlineData* airline = AirlineData::Find(id); id++)
        if (airline->city_ == id_) return airline;
    return nullptr;
}

bool CityData::CheckLandingSlot() const {
    const AirlineData* airline = GetAirline();
    return airline && airline->CheckLandingSlot();
}

int32_t CityData::GetPassengerNum() const {
    constexpr int32_t kLeast = 3, kPopularityForOne = 40, kFansForOne = 20;
    int64_t fans = 0;
    // A resident's repeaters count once the resident is found, or from the start with
    // FLAG_CITY_FIND.
    for (const Character* resident : residents_)
        if (IsFound(*resident) || resident->Check(Character::FLAG_CITY_FIND)) fans += resident->repeater_;
    const int64_t share = SharePercent();
    // The share is applied before the stairs. With two airlines, a popularity of 300 becomes 270
    // and gives 3, and 50 fans become 45 and give 1, so 3 + 3 + 1 = 7 passengers come.
    int32_t passengers = kLeast + Stairs(ui::AppData::GetPopularity() * share / 100, kPopularityForOne) +
                         Stairs(fans * share / 100, kFansForOne);

    for (const GameEventData& event : GameEventData::data()) {
        // Events aimed at another city are skipped, while those with any other target count for
        // every city.
        if (event.target_ == GameEventData::Targets::City && event.cityId_ != id_) continue;
        const int32_t percent = PercentOf(event, GameEventData::EFFIDX_ARRIVAL);
        // Events act one after the other on the result so far. From 7 passengers, 20 percent more
        // gives 8 + 2 = 10, and 20 percent less gives 5 - 1 = 4; the fixed part makes small
        // numbers move too.
        if (percent != 0) passengers = passengers * (100 + percent) / 100 + (percent > 0 ? 2 : -1);
    }
    return ui::AppData::CheckGW() ? passengers * 110 / 100 + 3 : passengers;
}

// ---- Flights to it

int32_t CityData::GetTicketPrice(const game::Airplane* plane) const {
    // Each point of service adds 2 percent: a fare_ of 100 with a service of 10 gives 120 before
    // rounding. Without an aircraft the plain fare is returned.
    return plane ? VfUtil::GetRoundValue(fare_ * (100 + 2 * plane->GetService()) / 100) : fare_;
}

int32_t CityData::GetTourismPopularity() const {
    const auto [base, percent] =
        velto::framework::map::At(SEASON_BONUS, seasonBonus_[ui::AppData::GetSeason()]);
    int32_t popularity = base + percent * tourism_ / 100;
    // Unlike in GetPassengerNum, only events aimed at this very city count.
    for (const GameEventData& event : GameEventData::data())
        if (event.target_ == GameEventData::Targets::City && event.cityId_ == id_)
            popularity = popularity * (100 + PercentOf(event, GameEventData::EFFIDX_DEPATURE)) / 100;
    return std::max(popularity, 1);
}

// A tourismBase_ of 100 gives 85 to 115. The lower end stays at 1 or above for a small base.
std::pair<int32_t, int32_t> CityData::GetTourismRange() const {
    return {std::max(tourismBase_ * 90 / 100 - 5, 1), tourismBase_ * 110 / 100 + 5};
}

void CityData::UpdateTourism() {
    int32_t step = VfUtil::Random(7) - 3;
    const auto [least, most] = GetTourismRange();
    const int32_t percent = Div((tourism_ - least) * 100, most - least);
    // In the outer quarter of the range, a step towards the near end is halved, and 1 becomes 0,
    // so the value tends to drift back. With a range of 85 to 115, a value of 110 stands at 83
    // percent, and a step of 3 shrinks to 1.
    const bool towardsNearEnd = step < 0 ? percent < 25 : percent > 75;
    if (towardsNearEnd) step /= 2;
    tourism_ = VfUtil::Clamp(tourism_ + step, least, most);
}

// ---- The save

void CityData::OnSerialize(OutputStream& stream) {
    StreamUtil::WriteArray(stream, lastMapPlaneTime_);
}

void CityData::OnDeserialize(InputStream& stream) {
    // The array gets the size of the present table, not that of the save. Cities that the save
    // lacks keep the initial value.
    lastMapPlaneTime_ = Array<int64_t>(data().Length());
    const int32_t count = StreamUtil::ReadInt(stream);
    for (int32_t city = 0; city < count; city++) {
        // Each time is read even if there is no city for it, or whatever follows in the stream
        // would be read from the wrong place.
        const int64_t time = StreamUtil::ReadLong(stream);
        if (city < lastMapPlaneTime_.Length()) lastMapPlaneTime_[city] = time;
    }
}

}  // namespace tarnwick::data
