// Countdowns by the real clock, which go on while the game is closed. Each game step ticks those that run.
#pragma once

#include <array>
#include <functional>
#include <vector>

#include "base/Value.h"
#include "base/teskel/util/stream/ISerializable.h"

namespace tarnwick::ui {

// Always held by a Ref: the manager keeps it while it runs.
class Timer : public Object, public velto::teskel::util::ISerializable {
public:
    using OnComplete = std::function<bool()>;  // false: ask again at the next tick

    explicit Timer(OnComplete onComplete) : onComplete_(std::move(onComplete)) {}

    void Start(int64_t length);
    void Update();
    void Dispose();

    void Serialize(java::io::OutputStream& stream) const override;
    void Deserialize(java::io::InputStream& stream) override;

    // In milliseconds.
    int64_t TimeLength = 0;
    int64_t Progress = 0;
    int64_t LastTime = 0;  // the clock at the last tick

private:
    OnComplete onComplete_;
    bool started_ = false;
};

class TimeManager {
public:
    enum class Type { Upgrade, Invest };

    static constexpr int64_t MINUTE = 60'000, HOUR = 60 * MINUTE, DAY = 24 * HOUR;
    static constexpr std::array TIMETABLE{MINUTE,   3 * MINUTE, 15 * MINUTE, 30 * MINUTE, HOUR,    3 * HOUR,
                                          6 * HOUR, 12 * HOUR,  DAY,         2 * DAY,     3 * DAY, 4 * DAY,
                                          5 * DAY,  6 * DAY,    7 * DAY,     8 * DAY,     9 * DAY, 10 * DAY,
                                          11 * DAY, 12 * DAY,   13 * DAY};

    static void Add(const Ref<Timer>& timer);
    static void Remove(const Timer& timer);
    static void Update();  // what the callbacks start or end counts only from the next tick

    // How long the work takes that leads from this level to the next.
    static int64_t GetTime(Type type, int32_t thisLevel, const std::vector<Value>& args = {});
    // One medal for every three minutes, the last of which may be incomplete.
    static constexpr int32_t GetSkipTimeMedal(int64_t time) {
        return static_cast<int32_t>((time + 3 * MINUTE - 1) / (3 * MINUTE));
    }

private:
    static inline std::vector<Ref<Timer>> timers_;
};

}  // namespace tarnwick::ui
