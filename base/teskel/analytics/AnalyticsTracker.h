// Page views for a collector on the web. This edition records none; it only delivers those that an earlier
// one has left in the preferences, one at a time and on a thread of its own. A hit that fails stays first in
// the queue until the next dispatch.
#pragma once

#include <vector>

#include "base/String.h"

namespace tarnwick::velto::teskel::analytics {

class AnalyticsTracker {
public:
    enum class HitType : int32_t {
        PageView,
        ScreenView,
        Event,
        Transaction,
        Item,
        Social,
        Exception,
        Timing
    };
    static constexpr std::u16string_view HIT_TYPES[] = {
        u"pageview", u"screenview", u"event", u"transaction", u"item", u"social", u"exception", u"timing"};

    // The version "1", then a line for each hit with tabs between its three fields.
    static constexpr char16_t ANALYTICS_KEY[] = u"_AnalyticsTracker";
    struct AnalyticsData {
        String Url;         // may name the player: not for logs
        int32_t Retry = 0;  // how often it has failed
        int64_t Date = 0;
    };

    static void Setup();  // by the application at its start; of a damaged queue the beginning is kept
    static void Reset();  // at its end

    static void TrackPageView(bool /*packageName*/, const String& /*id*/,
                              const std::vector<String>& /*path*/) {}
    static void DispatchPageView();  // from any thread

    // ---- What the address of a hit is made of
    static String Encode(const String& text);
    static String MakeClientId();  // a random UUID
    static String GetApplicationName();
};

}  // namespace tarnwick::velto::teskel::analytics
