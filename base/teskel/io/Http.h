// Requests to web servers from any worker thread, without an object of one's own. The last error of each
// thread is kept; a thread that made no request, such as the UI thread, is told of the one that ended last.
//
//     try { Http::Connect(url, nullptr, true); } catch (const Exception&) { Show(Http::GetErrorText()); }
#pragma once

#include "base/teskel/io/HttpObject.h"

namespace tarnwick::velto::teskel::io {

class Http {
public:
    static constexpr int32_t HTTP_OK = 0;
    static constexpr int32_t HTTP_NG = -98;  // a failure for which no server gave a code

    static inline std::atomic<bool> IsRetryEnable = false;  // for all requests that begin from now on

    // ---- As those of HttpObject

    static HttpObject::Parts Connect(const String& url, const Bytes& send, const RequestOptions& options);
    static HttpObject::Parts Connect(const String& url, const Bytes& send, bool check, bool split) {
        return Connect(url, send, {.Check = check, .Split = split});
    }
    static Bytes Connect(const String& url, const Bytes& send, bool check) {
        return Connect(url, send, check, false).front();
    }
    static void Interrupt();  // all that are under way

    // Before the first request the texts are empty.
    static int32_t GetErrorCode();
    static String GetErrorText();
    static String GetErrorText2();
    static String GetErrorUrl();
    static int32_t PopErrorCode();
    static String PopErrorText();
    static String PopErrorUrl();

    // ---- Addresses

    static String GetHttpsUrl(const String& url);   // with secure transport, where Config::HTTPS asks for it
    static String WithoutQuery(const String& url);  // what may be logged of it
    static String HostOf(const String& url);        // the bare name, without scheme, port and path
};

}  // namespace tarnwick::velto::teskel::io
