// Watches a running game for all that must never happen, however it is played: somebody who is
// stuck, something that is held by somebody who is gone, a night that doesn't end, books that don't add up,
// objects that pile up. Whoever runs a game for long shows it every step, and fails with its first complaint.
#pragma once

#include <map>
#include <vector>

#include "base/Ref.h"
#include "base/String.h"
#include "base/teskel/type/PointF.h"

namespace tarnwick::game {
class Human;
}

namespace tarnwick::trial {

class Inspector {
public:
    Inspector();

    void Watch();  // after each step; a load in between does no harm
    const std::vector<String>& Complaints() const { return complaints_; }

private:
    // What an agent was last seen doing, and since when: which step, and what time.
    struct Sighting {
        velto::teskel::type::PointF position;
        int32_t state = 0, task = 0;
        int64_t since = 0, sinceTime = 0;
        int64_t cameAt = 0;  // likewise a time
    };

    void Complain(const String& what);
    void WatchClock();
    void WatchBooks();
    void WatchAgents();
    void WatchAgent(const game::Human& agent, Sighting& seen);
    void WatchHolders();
    void WatchMemory();

    std::vector<String> complaints_;
    int64_t step_ = 0;
    int64_t time_, timeSince_ = 0;
    int64_t unbooked_;                       // the money that the year's report doesn't explain
    std::map<int64_t, Sighting> sightings_;  // by id
    std::vector<int64_t> living_;            // objects beyond the airport's own, on each morning
};

}  // namespace tarnwick::trial
