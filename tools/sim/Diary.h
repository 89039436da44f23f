// What happened in a run: a line for each day, and at the end a list of what never happened.
#pragma once

#include <map>
#include <set>

#include "game/ui/AppData.h"

namespace tarnwick::sim {

class Diary {
public:
    void Note();           // after each step; it prints a day's line when that is over
    void TraceAircraft();  // a line whenever an aircraft begins another task, or waits for something else
    void Close() const;

private:
    void PrintDay() const;

    // As they were in the last step, because they are cleared at midnight.
    main::GameCalender day_;
    ui::AppData::Report report_{};
    int32_t landed_ = 0, left_ = 0, cancelled_ = 0;
    int32_t weather_ = 0;

    int32_t steps_ = 0, mostAgents_ = 0;        // of the day
    std::set<int32_t> tasks_, visited_, paid_;  // ever
    std::map<int64_t, String> lastTraces_;      // by aircraft
};

}  // namespace tarnwick::sim
