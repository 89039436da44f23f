// Watches a running game for what must never happen, however it is played: somebody is stuck, something is
// held by somebody who has left, a night doesn't end, the accounts are wrong, guests, cars or bags are lost,
// the number of objects keeps growing. A program that runs a game for a long time calls it in every step, and
// fails with its first complaint.
#pragma once

#include <map>
#include <set>
#include <vector>

#include "base/Array.h"
#include "base/Ref.h"
#include "base/String.h"
#include "base/teskel/type/PointF.h"

namespace tarnwick::game {
class Human;
}

namespace tarnwick::map::building {
class Parking;
}

namespace tarnwick::trial {

class Inspector {
public:
    Inspector();

    void Watch();  // called after each step; there may be a load in between
    const std::vector<String>& Complaints() const { return complaints_; }

private:
    // What an agent was last seen doing, and since when: which step, and what time.
    struct Sighting {
        velto::teskel::type::PointF position;
        int32_t state = 0, task = 0;
        int64_t since = 0, sinceTime = 0;
        int64_t cameAt = 0;  // the time when it was first seen
        bool isGuest = false;
    };

    void Complain(const String& what);
    void WatchClock();
    void WatchBooks();
    void WatchAgents();
    void WatchAgent(const game::Human& agent, Sighting& seen);
    void WatchReport(int32_t newGuests);
    void WatchHolders();
    void WatchCars();
    void WatchBags();
    void WatchMemory();

    std::vector<String> complaints_;
    int64_t step_ = 0;
    int64_t time_, timeSince_ = 0;
    int64_t unbooked_;                       // the money that isn't in the year's report
    std::map<int64_t, Sighting> sightings_;  // by id
    int32_t reportedGuests_ = 0, reportedDay_ = 0;
    std::vector<std::pair<Ref<map::building::Parking>, Array<Ref<game::Human>>>> parked_;  // the drivers
    std::set<std::pair<int64_t, int32_t>> came_;  // passengers: the time of the flight, and the character
    std::vector<int64_t> living_;                 // objects beyond the airport's own, on each morning
};

}  // namespace tarnwick::trial
