/*
 * Gives each calling thread an HttpObject of its own behind static methods. A list holds one entry
 * per thread, the last used in front: Connect puts a new object into the caller's entry, marks it
 * busy, runs the request and marks it idle again. The questions about errors pick an entry from
 * that list and pass the call on to its object. The list and the entries are touched under lock_,
 * but requests and questions run without it, so a slow request doesn't hold up other threads.
 */
#include "base/teskel/io/Http.h"

#include <algorithm>
#include <functional>
#include <list>

#include "base/Finally.h"
#include "base/common/cfg/Config.h"
#include "base/java/lang/JThread.h"
#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/ui/app/UiThread.h"
#include "base/teskel/util/text/StringUtil.h"

namespace tarnwick::velto::teskel::io {

using common::cfg::Config;
using java::lang::JThread;

namespace {

struct HttpThread {
    JThread thread_;
    std::shared_ptr<HttpObject> http_;
    bool connect_ = false;  // a request is under way

    bool IsMine() const { return JThread::IsCurrentThread(thread_); }
    bool IsIdle() const { return !connect_; }
};

std::mutex lock_;
std::list<HttpThread> httpThreads_;  // the one that was used last comes first

// The caller must hold lock_. Splicing relinks the entry without copying it, so references to
// entries stay valid. A new entry has no HttpObject until MakeHttp gives it one.
HttpThread& BringOwnToFront() {
    const auto own = std::ranges::find_if(httpThreads_, &HttpThread::IsMine);
    if (own == httpThreads_.end()) return httpThreads_.emplace_front(HttpThread{JThread::CurrentThread()});
    httpThreads_.splice(httpThreads_.begin(), httpThreads_, own);
    return *own;
}

std::shared_ptr<HttpObject> MakeHttp() {
    constexpr size_t kThreadsKept = 20;
    const std::lock_guard lock(lock_);
    HttpThread& own = BringOwnToFront();
    own.http_ = std::make_shared<HttpObject>(Http::IsRetryEnable);
    // Set before the search below, so that the caller's own entry can't be the one that is
    // dropped.
    own.connect_ = true;
    const auto oldest =
        std::find_if(httpThreads_.rbegin(), httpThreads_.rend(), std::mem_fn(&HttpThread::IsIdle));
    // With 21 entries the idle one unused for longest goes. While all are busy the list may grow
    // beyond 20.
    if (httpThreads_.size() > kThreadsKept && oldest != httpThreads_.rend())
        httpThreads_.erase(std::prev(oldest.base()));
    return own.http_;
}

// The one whose error the calling thread is told; null before the first request.
std::shared_ptr<HttpObject> GetHttp() {
    const std::lock_guard lock(lock_);
    // The caller's own entry comes first, then the idle one that was used last; if all are busy,
    // the front one has to do.
    for (const auto test : {&HttpThread::IsMine, &HttpThread::IsIdle})
        if (const auto found = std::ranges::find_if(httpThreads_, test); found != httpThreads_.end())
            return found->http_;
    return httpThreads_.empty() ? nullptr : httpThreads_.front().http_;
}

template <class Result>
Result Ask(auto question, Result otherwise) {
    // The shared pointer keeps the object alive even if its entry is dropped from the list
    // meanwhile.
    const auto http = GetHttp();
    return http ? std::invoke(question, *http) : otherwise;
}

// Up to the first of these characters.
String Before(const String& text, std::u16string_view ends) {
    return String(text.ViewOrEmpty().substr(0, text.ViewOrEmpty().find_first_of(ends)));
}

}  // namespace

HttpObject::Parts Http::Connect(const String& url, const Bytes& send, const RequestOptions& options) {
    const auto http = MakeHttp();
    // Runs after a failure too. Moving the entry to the front here makes it the one that ended
    // last, which GetHttp offers to threads without a request.
    const Finally done([] {
        const std::lock_guard lock(lock_);
        BringOwnToFront().connect_ = false;
    });
    // A hint for developers only; the request goes on all the same.
    if (Config::DEBUG && ui::UiThread::CheckUiThread()) {
        native::VeltoPlugin::ShowToast(
            u"UIスレッドで通信が行われました。\niOS版ではフリーズします。\n" + WithoutQuery(url), 1);
    }
    return http->Connect(url, send, options);
}

void Http::Interrupt() {
    const std::lock_guard lock(lock_);
    // A busy entry has an object for certain, since MakeHttp sets both under one lock.
    for (const HttpThread& entry : httpThreads_)
        if (entry.connect_) entry.http_->Interrupt();
}

int32_t Http::GetErrorCode() {
    return Ask(&HttpObject::GetErrorCode, HTTP_OK);
}

String Http::GetErrorText() {
    // The result type is named because u"" alone would make it a character pointer.
    return Ask<String>(&HttpObject::GetErrorText, u"");
}

String Http::GetErrorText2() {
    return Ask<String>(&HttpObject::GetErrorText2, u"");
}

String Http::GetErrorUrl() {
    return Ask<String>(&HttpObject::GetErrorUrl, u"");
}

int32_t Http::PopErrorCode() {
    return Ask(&HttpObject::PopErrorCode, HTTP_OK);
}

String Http::PopErrorText() {
    return Ask<String>(&HttpObject::PopErrorText, u"");
}

String Http::PopErrorUrl() {
    return Ask<String>(&HttpObject::PopErrorUrl, u"");
}

String Http::GetHttpsUrl(const String& url) {
    if (!Config::HTTPS) return url;
    String secure = url;
    // Pairs read "from>to" and are applied in turn, each to the result of the one before; a pair
    // that doesn't split into two names is skipped. The general change of scheme comes last, so a
    // pair may still name an address with its old scheme.
    for (const String& pair : Config::HTTP_TO_HTTPS.Split(u',')) {
        const Array<String> names = util::StringUtil::Split(pair, u">", true);
        if (names.Length() == 2) secure = secure.Replace(names[0], names[1]);
    }
    return secure.Replace(u"http://", u"https://");
}

String Http::WithoutQuery(const String& url) {
    return Before(url, u"?&");
}

String Http::HostOf(const String& url) {
    const int32_t scheme = url.IsNull() ? -1 : url.IndexOf(u"://");
    return Before(scheme < 0 ? url : url.Substring(scheme + 3), u":/?");
}

}  // namespace tarnwick::velto::teskel::io
