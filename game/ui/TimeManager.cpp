/*
 * Runs timers by the system clock and looks up how long upgrades and investments take. Start puts
 * a timer into the manager's shared list, each TimeManager::Update ticks what is in it, and a
 * timer leaves once its callback returns true. A running timer that is loaded joins the list
 * again, and its stored LastTime lets the next tick count the time in between.
 */
#include "game/ui/TimeManager.h"

#include <algorithm>

#include "base/teskel/graph/Graph.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "base/teskel/util/time/TimeUtil.h"

namespace tarnwick::ui {

using velto::teskel::graph::Graph;
using velto::teskel::util::StreamUtil;
using velto::teskel::util::TimeUtil;

namespace {

// Gives a row of TIMETABLE in three stretches that meet: level 0 starts at row 2 (15 minutes),
// level 4 at row 4 (an hour), level 16 at row 8 (a day), and level 99 reaches row 14 (7 days).
int32_t InvestmentRow(int32_t level) {
    if (level <= 3) return Graph::Easing(2, 4, 4, level, 0);
    if (level <= 15) return Graph::Easing(4, 8, 12, level - 4, 0);
    return Graph::Easing(8, 14, 83, level - 16, -20);
}

}  // namespace

void Timer::Start(int64_t length) {
    TimeLength = length;
    Progress = 0;
    LastTime = TimeUtil::GetTimeMillis();
    started_ = true;
    TimeManager::Add(RefTo(this));
}

void Timer::Update() {
    if (!started_) return;
    const int64_t now = TimeUtil::GetTimeMillis();
    // If the clock was set back, nothing is added, but LastTime follows it, so counting resumes
    // from the new time. Progress stops at the length: 50 of 60 seconds and another 30 make 60.
    if (now >= LastTime) Progress = std::min(Progress + (now - LastTime), TimeLength);
    LastTime = now;
    if (Progress < TimeLength || !onComplete_) return;
    Progress = TimeLength;
    if (onComplete_()) Dispose();
}

void Timer::Dispose() {
    started_ = false;
    // Comes last, because the manager may hold the last Ref and the timer may be gone afterwards.
    TimeManager::Remove(*this);
}

void Timer::Serialize(java::io::OutputStream& stream) const {
    for (const int64_t value : {TimeLength, Progress, LastTime})
        StreamUtil::WriteLong(stream, value);
    StreamUtil::WriteBoolean(stream, started_);
}

void Timer::Deserialize(java::io::InputStream& stream) {
    // The order must be that of Serialize, as the stream has no names.
    for (int64_t* value : {&TimeLength, &Progress, &LastTime})
        *value = StreamUtil::ReadLong(stream);
    started_ = StreamUtil::ReadBoolean(stream);
    if (started_) TimeManager::Add(RefTo(this));
}

void TimeManager::Add(const Ref<Timer>& timer) {
    // A timer started again while it runs stays in the list once, so it isn't ticked twice per
    // step.
    if (std::ranges::find(timers_, timer) == timers_.end()) timers_.push_back(timer);
}

void TimeManager::Remove(const Timer& timer) {
    std::erase_if(timers_, [&](const Ref<Timer>& running) { return running.Get() == &timer; });
}

void TimeManager::Update() {
    // Walks a copy, since callbacks may add or remove timers, which would invalidate the
    // iteration. The copied Refs also keep each timer alive during its own Update.
    for (const Ref<Timer>& timer : std::vector(timers_))
        timer->Update();
}

int64_t TimeManager::GetTime(Type type, int32_t thisLevel, const std::vector<Value>&) {
    constexpr int32_t kLast = TIMETABLE.size() - 1;
    const int32_t row = type == Type::Invest ? InvestmentRow(thisLevel) : thisLevel + 1;
    if (row < 0) ThrowIndexOutOfRange(row, TIMETABLE.size());
    if (row <= kLast) return TIMETABLE[static_cast<size_t>(row)];
    // Beyond the table each row adds the last step, one day: row 22 gives 13 + 2 = 15 days.
    return TIMETABLE[kLast] + (TIMETABLE[kLast] - TIMETABLE[kLast - 1]) * (row - kLast);
}

}  // namespace tarnwick::ui
