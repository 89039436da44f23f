#pragma once

#include <chrono>

#include "base/Ref.h"

namespace tarnwick::java::util {

// An instant in the years 1 to 9999, in milliseconds since 1970-01-01 00:00:00 UTC.
class JDate : public Object {
public:
    using DateTime = std::chrono::sys_time<std::chrono::milliseconds>;

    JDate();  // now
    explicit JDate(int64_t date) { SetTime(date); }
    explicit JDate(DateTime date) : JDate(date.time_since_epoch().count()) {}

    int64_t GetTime() const { return date_; }
    void SetTime(int64_t time);  // outside the years: an error, and the date becomes 0
    DateTime GetDateTime() const { return DateTime(std::chrono::milliseconds(date_)); }
    Ref<JDate> Clone() const { return New<JDate>(date_); }

    bool Equals(const Object& other) const override;
    int32_t GetHashCode() const override { return static_cast<int32_t>(date_ ^ date_ >> 32); }

private:
    int64_t date_ = 0;
};

}  // namespace tarnwick::java::util
