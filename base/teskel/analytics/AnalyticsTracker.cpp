/*
 * Restores stored page views into a queue in memory and sends them in order from a background
 * thread. Setup reads the preferences and starts DispatchPageView, whose thread calls SendFirst
 * until the queue is empty or a request fails. After each attempt the whole queue is written back,
 * so the preferences follow what is still to be sent. Threads share the queue only through
 * WithQueue. The functions at the end stand apart from this and build text values.
 */
#include "base/teskel/analytics/AnalyticsTracker.h"

#include <deque>
#include <mutex>

#include "base/Finally.h"
#include "base/java/lang/JInteger.h"
#include "base/java/lang/JLong.h"
#include "base/java/lang/JThread.h"
#include "base/teskel/io/HttpObject.h"
#include "base/teskel/io/PlayerPrefs.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "host/Seed.h"

namespace tarnwick::velto::teskel::analytics {
namespace {

using Hit = AnalyticsTracker::AnalyticsData;
using io::PlayerPrefs;
using util::Log;

struct Queue {
    std::mutex lock;
    std::deque<Hit> hits;  // the oldest first
    bool isSetup = false, isSent = false;
};

Queue& TheQueue() {
    static Queue queue;
    return queue;
}

// Holds the lock while `work` runs. The mutex isn't recursive, so `work` must not call WithQueue
// again, and slow work such as a request belongs outside.
template <class Work>
auto WithQueue(Work work) {
    Queue& queue = TheQueue();
    const std::lock_guard hold(queue.lock);
    return work(queue);
}

void Read(const String& stored) {
    // Anything this short holds at most the version mark, and so no hits.
    if (stored.Length() < 2) return;
    for (const String& line : stored.Substring(1).Split(u'\n')) {
        const std::vector<String> fields = line.Split(u'\t');
        // A missing field makes at() throw. The hits of the lines before it are in the queue by
        // then and stay there.
        const Hit hit{fields.at(0), java::lang::JInteger::ParseInt(fields.at(1)),
                      java::lang::JLong::ParseLong(fields.at(2))};
        WithQueue([&](Queue& queue) { queue.hits.push_back(hit); });
    }
}

String StoredForm(const Queue& queue) {
    String lines;
    for (const Hit& hit : queue.hits) {
        if (!lines.IsNull()) lines = lines + u"\n";
        lines = lines + hit.Url + u"\t" + String::Of(hit.Retry) + u"\t" + String::Of(hit.Date);
    }
    return u"1" + lines;
}

// A failure is only logged: the game goes on as well without page views.
void Save() try {
    ui::IApplication::RunOnUiThread([] {
        PlayerPrefs::SetString(AnalyticsTracker::ANALYTICS_KEY, WithQueue(StoredForm));
        PlayerPrefs::Save();
    });
} catch (const std::exception& error) {
    Log::Info(error);
}

bool Send(const String& url) try {
    io::HttpObject(false).Connect(url, nullptr, false);
    return true;
} catch (const std::exception& error) {
    Log::Info(error);
    return false;
}

// Sends the oldest hit. False when there is none, or when it failed: then the others wait, too.
bool SendFirst() {
    // The address is copied out, so that the request runs without the lock. Null stands for an
    // empty queue.
    const String url =
        WithQueue([](Queue& queue) { return queue.hits.empty() ? nullptr : queue.hits.front().Url; });
    if (url.IsNull()) return false;
    const bool sent = Send(url);
    WithQueue([&](Queue& queue) {
        // Reset may have emptied the queue while the request was under way.
        if (queue.hits.empty()) return;
        if (sent) return queue.hits.pop_front();
        queue.hits.front().Retry++;
    });
    Save();
    return sent;
}

}  // namespace

void AnalyticsTracker::Setup() {
    // Only the first call after the start or a Reset gets past this line.
    if (WithQueue([](Queue& queue) { return std::exchange(queue.isSetup, true); })) return;
    const String stored = PlayerPrefs::GetString(ANALYTICS_KEY);
    if (stored.IsNullOrEmpty()) return Save();
    try {
        Read(stored);
        DispatchPageView();
    } catch (const std::exception&) {
        Log::Info(u"The stored page views are damaged.");
    }
}

void AnalyticsTracker::Reset() {
    WithQueue([](Queue& queue) {
        queue.hits.clear();
        queue.isSetup = false;
    });
}

void AnalyticsTracker::DispatchPageView() {
    if (common::cfg::Config::TESKEL_EDITOR) return;
    // The order matters: isSent is set only when there are hits. Set for an empty queue it would
    // stay on, since no thread would start to clear it, and later dispatches would return here.
    if (WithQueue([](Queue& queue) { return queue.hits.empty() || std::exchange(queue.isSent, true); }))
        return;
    java::lang::JThread([] {
        // Clears the mark even when sending throws, so that a later dispatch can start.
        const Finally end([] { WithQueue([](Queue& queue) { queue.isSent = false; }); });
        while (SendFirst()) {
        }
    }).Start();
}

String AnalyticsTracker::Encode(const String& text) {
    constexpr std::string_view kDigits = "0123456789ABCDEF", kMarks = "-._~";
    std::string encoded;
    for (const char c : text.ToUtf8()) {
        const bool isWord = (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z');
        if (isWord || kMarks.find(c) != kMarks.npos) {
            encoded += c;
        } else {
            // Works on UTF-8 bytes, so one character may give several groups: a space becomes %20,
            // and é becomes %C3%A9. The mask by 15 keeps the index in range where char is signed.
            encoded += {'%', kDigits[c >> 4 & 15], kDigits[c & 15]};
        }
    }
    return String::FromUtf8(encoded);
}

String AnalyticsTracker::MakeClientId() {
    std::string id = "xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx";
    for (char& c : id) {
        if (c == 'x') c = "0123456789abcdef"[host::Seed::NextForShow() & 15];
        // The 4 in the pattern marks a random UUID, and this digit its variant, which allows only
        // 8, 9, a or b.
        if (c == 'y') c = "89ab"[host::Seed::NextForShow() & 3];
    }
    return String::FromUtf8(id);
}

String AnalyticsTracker::GetApplicationName() {
    // The part after the last dot: "com.example.game" gives "game".
    return ui::IApplication::GetPackageName().Split(u'.').back();
}

}  // namespace tarnwick::velto::teskel::analytics
