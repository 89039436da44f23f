#pragma once

#include <chrono>

#include "base/Ref.h"

namespace tarnwick::java::util {

// A zone by its identifier, "Asia/Tokyo", with its standard offset from UTC: there is no daylight saving.
class JTimeZone : public Object {
public:
    explicit JTimeZone(String id);  // without an identifier an error; an unknown one has the offset 0

    static Ref<JTimeZone> GetDefault();
    static Ref<JTimeZone> GetTimeZone(const String& id);  // null without an identifier

    Ref<JTimeZone> Clone() const { return New<JTimeZone>(id_); }

    const String& GetID() const { return id_; }
    int64_t UtcOffset() const { return utcOffset_; }  // milliseconds
    String ToString() const override { return id_; }

    // The zone's description in one value.
    struct TimeZoneInfo {
        String Id;
        std::chrono::milliseconds BaseUtcOffset;
        String DisplayName;
        String StandardName;
    };
    TimeZoneInfo GetTimeZoneInfo() const { return {id_, std::chrono::milliseconds(utcOffset_), id_, id_}; }

private:
    String id_;
    int64_t utcOffset_;
};

}  // namespace tarnwick::java::util
