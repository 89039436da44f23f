/*
 * Keeps an instant within the supported years; the constructors from a number or the clock pass
 * through SetTime and its check.
 */
#include "base/java/util/JDate.h"

#include <chrono>

#include "base/java/lang/JSystem.h"

namespace tarnwick::java::util {
namespace {

constexpr int64_t FirstMilliOf(int year) {
    const std::chrono::sys_days day = std::chrono::year(year) / 1 / 1;
    return std::chrono::milliseconds(day.time_since_epoch()).count();
}

}  // namespace

JDate::JDate() : JDate(lang::JSystem::CurrentTimeMillis()) {}

void JDate::SetTime(int64_t time) {
    // A failed call thus leaves 1970 behind, not the old date; JCalendar::Set tries new values on
    // a separate JDate for this reason.
    date_ = 0;
    if (time < FirstMilliOf(1) || time >= FirstMilliOf(10000))
        throw ArgumentOutOfRangeException(u"a date outside the years 1 to 9999");
    date_ = time;
}

bool JDate::Equals(const Object& other) const {
    const auto* date = dynamic_cast<const JDate*>(&other);
    return date && date->date_ == date_;
}

}  // namespace tarnwick::java::util
