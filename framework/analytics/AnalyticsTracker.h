// Counts page views with the library's tracker, but under an id of the framework's own.
#pragma once

#include "base/teskel/analytics/AnalyticsTracker.h"

namespace tarnwick::velto::framework::analytics {

class AnalyticsTracker {
public:
    static inline String PropertyId = u"";  // VeltoServiceInterface may set it

    static void TrackPageView(bool packageName, const std::vector<String>& parts) {
        TrackPageViewId(packageName, PropertyId, parts);
    }
    static void TrackPageViewId(bool packageName, const String& id, const std::vector<String>& parts) {
        String path = u"";
        for (const String& part : parts)
            path = &part == parts.data() ? part : path + u"/" + part;
        teskel::analytics::AnalyticsTracker::TrackPageView(packageName, id, {path});
    }
    static void DispatchPageView() {}  // the library chooses the moments for that
};

}  // namespace tarnwick::velto::framework::analytics
