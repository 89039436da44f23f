// Tomorrow's departures of the player's own aircraft. There are two plans, and the one with more aircraft
// ready flies.
#include "base/teskel/graph/Graph.h"
#include "game/data/flights/TourData.h"
#include "game/data/story/QuestData.h"
#include "game/game/flights/FlightSchedule.h"
#include "game/ui/appdata/Flights.h"

namespace tarnwick::ui {

using namespace flights;
using game::FlightSchedule;

namespace {

using Fleet = std::vector<Ref<Airplane>>;

// How suitable each hour is for another departure: the more so, the further it is from all others.
class Hours {
public:
    // A single aircraft prefers the afternoon. If there are several, the first leaves at noon.
    explicit Hours(int32_t aircraft) {
        // All other hours keep the 0 they start with. Occupy only lowers weights, so they never
        // become eligible before a departure hour does.
        for (int32_t hour = FlightSchedule::DEPARTURE_HOUR_BEGIN; hour <= FlightSchedule::DEPARTURE_HOUR_LAST;
             hour++)
            Weight(hour) = 100;
        if (aircraft == 1) Weight(16) = 101;
        if (aircraft == 2) Weight(12) = 102, Weight(16) = 101;
        // The small lead settles what would otherwise be a draw. Occupying 12 reaches only to 15
        // and leaves 16 in front, and that in turn reaches to 19 and leaves 20. With four or more
        // aircraft no hour is preferred.
        if (aircraft == 3) Weight(12) = 103, Weight(16) = 102, Weight(20) = 101;
    }

    void Occupy(int32_t taken) {
        constexpr int32_t kReach = 3;
        // Cut off at both ends, so that hours near midnight don't reach outside the array.
        for (int32_t hour = std::max(taken - kReach, 0); hour <= std::min(taken + kReach, kLast); hour++) {
            // The limit is lowest at the taken hour itself and rises with the distance.
            const int32_t most =
                velto::teskel::graph::Graph::Easing(1, 100, kReach + 1, std::abs(hour - taken), 0);
            // An hour between two departures keeps the lower of its limits, so the order of the
            // calls doesn't matter.
            Weight(hour) = std::min(Weight(hour), most);
        }
    }

    // Draws among the hours that share the highest weight and occupies the winner, so that the
    // next call moves away from it.
    int32_t TakeBest() {
        std::vector<int32_t> best;
        for (int32_t hour = 0; hour <= kLast; hour++)
            if (Weight(hour) == std::ranges::max(weights_)) best.push_back(hour);
        const int32_t hour = Any(best);
        Occupy(hour);
        return hour;
    }

private:
    static constexpr int32_t kLast = 24;

    // The hour has to lie between 0 and kLast, as it isn't checked here.
    int32_t& Weight(int32_t hour) { return weights_[static_cast<size_t>(hour)]; }

    std::array<int32_t, kLast + 1> weights_{};
};

// The plan's aircraft, without one that is reserved for a tour.
Fleet AircraftOf(const FlightSchedule::Plan& plan) {
    const data::QuestData* quest = AppData::GetChallengeQuest();
    const Ref<Airplane> touring =
        quest && quest->type_ == data::QuestData::Types::Tour ? quest->Tour().airplane_ : nullptr;
    // A copy, so the plan itself keeps its aircraft and its empty places.
    Fleet fleet = plan.planes_;
    std::erase_if(fleet, [&](const Ref<Airplane>& plane) { return !plane || plane == touring; });
    return fleet;
}

Ref<TimeTable> NextDeparture(const AppData& app, const Ref<Airplane>& plane) {
    return app.GetNextFlight(plane, TimeTable::Types::Departure);
}

// Null if no plan has an aircraft that is free.
Ref<FlightSchedule::Plan> ReadiestPlan(const AppData& app) {
    Ref<FlightSchedule::Plan> readiest;
    int64_t bestPercent = -1;
    for (const Ref<FlightSchedule::Plan>& plan : app.flightSchedule_->plans_) {
        if (plan->toCity_ == -1) continue;
        const Fleet fleet = AircraftOf(*plan);
        // An aircraft that already departs tomorrow counts as ready too, so flights entered
        // earlier don't speak against their own plan.
        const int64_t ready = std::ranges::count_if(fleet, [&](const Ref<Airplane>& plane) {
            const Ref<TimeTable> next = NextDeparture(app, plane);
            return !next || DaysAhead(*next) == kTomorrow;
        });
        // Compares shares, not numbers: 2 ready of 3 make 66 percent and lose to 1 of 1. An equal
        // share leaves the earlier plan in front. Testing for 0 first also prevents a division by
        // zero for an empty fleet.
        if (ready == 0 || ready * 100 / CountOf(fleet) <= bestPercent) continue;
        bestPercent = ready * 100 / CountOf(fleet);
        readiest = plan;
    }
    return readiest;
}

}  // namespace

// Can run again on the same day without doubling flights, because aircraft that already depart
// tomorrow are passed over.
void AppData::MakeRegularTimeTable() {
    const Ref<FlightSchedule::Plan> plan = ReadiestPlan(*this);
    if (!plan) return;
    const Fleet fleet = AircraftOf(*plan);
    Hours hours(CountOf(fleet));
    // Has to come before the first TakeBest, so that new flights keep their distance from those
    // already planned. A canceled flight frees its hour.
    for (const Ref<TimeTable>& flight : depatureTimeTable_)
        if (!IsCanceled(*flight) && DaysAhead(*flight) == kTomorrow)
            hours.Occupy(GameCalender(flight->time_).Hour());

    const size_t before = depatureTimeTable_.size();
    for (const Ref<Airplane>& plane : fleet) {
        if (const Ref<TimeTable> next = NextDeparture(*this, plane); next && DaysAhead(*next) == kTomorrow)
            continue;
        // Refers to the flight itself, not to its place in the list, so it stays valid when the
        // list grows.
        TimeTable& flight = *depatureTimeTable_.emplace_back(New<TimeTable>());
        flight.plane_ = plane;
        flight.data_ = plane->data_;
        flight.planeObject_ = GetAirplaneObject(plane);
        // Sets the hour on today's date and then moves on by TIME_MONTH, the step to the next day
        // of play.
        flight.time_ = HotelTime::Calender().At(hours.TakeBest()) + GameCalender::TIME_MONTH;
        flight.city_ = &CityData::Get(plan->toCity_);
        flight.airlineCompany_ = &AirlineData::My();
    }
    // New numbers are needed only if a flight was added.
    if (depatureTimeTable_.size() > before) UpdateFlightNo();
}

}  // namespace tarnwick::ui
