// One request at a time to a web server, and what went wrong with the last one. The caller waits for the
// answer, so requests belong on worker threads. Most callers go through Http, which has one for each thread.
//
// The online service begins a good answer with "OK" and a line feed. Anything else is a refusal: after three
// bytes a line with its ErrorCode, then a line for the player.
#pragma once

#include <atomic>
#include <mutex>
#include <vector>

#include "base/Array.h"

namespace tarnwick::velto::teskel::io {

struct RequestOptions {
    bool Check = false;     // the answer must begin with "OK"
    bool Split = false;     // it consists of parts, each behind its length
    bool AskRetry = false;  // when no answer comes, the player may have it sent again
    bool PostMark = true;   // a body gets the end mark, where Config::POST_MARK asks for one
    int64_t TimeoutMillis = 60'000;
};

class HttpObject {
public:
    using Parts = std::vector<Bytes>;

    explicit HttpObject(bool retryEnable) : IsRetryEnable(retryEnable) {}
    virtual ~HttpObject() = default;

    // A POST, or a GET when `send` is null. Every failure is raised.
    Parts Connect(const String& url, const Bytes& send, const RequestOptions& options);
    Parts Connect(const String& url, const Bytes& send, bool check, bool split) {
        return Connect(url, send, {.Check = check, .Split = split});
    }
    Bytes Connect(const String& url, const Bytes& send, bool check) {
        return Connect(url, send, check, false).front();
    }

    // ---- How an answer is read
    static Bytes PayloadOf(const Bytes& answer);  // what follows the "OK"; null for a refusal
    static Parts PartsOf(const Bytes& payload, bool split);

    // ---- From any thread

    void Interrupt();
    bool IsConnect() const { return connecting_; }

    int32_t GetErrorCode() const { return Failure().Code; }
    String GetErrorText() const;                             // for the player; never null
    String GetErrorText2() const { return Failure().Body; }  // the whole refusal
    String GetErrorUrl() const { return Failure().Url; }     // may name the player: not for logs
    // The same, and each forgets its value.
    int32_t PopErrorCode();
    String PopErrorText();
    String PopErrorUrl();

    // Tells the player that the network is away, in one of the two texts. Whether he wants another try; never
    // where the game draws its dialogs, for it can't wait for those.
    static bool AskRetry(const String& japanese, const String& english, bool askedBefore);

    bool IsRetryEnable;

private:
    struct Error {
        int32_t Code = 0;
        String Text, Body, Url;
    };

    Parts _connect(const String& url, const Bytes& send, const RequestOptions& options);
    Bytes Exchange(const String& address, const Bytes& body, int64_t timeoutMillis);
    Bytes Checked(const Bytes& answer);
    [[noreturn]] void Refuse(const Bytes& answer);
    Error Failure() const;

    mutable std::mutex lock_;  // guards the next one
    Error error_;
    bool unanswered_ = false;  // the last failure lay with the network, not with the server
    std::atomic<bool> interrupted_ = false;
    std::atomic<bool> connecting_ = false;
};

// For callers that tell failures of the line from others by their type.
class ConnectionException : public IOException {
public:
    using IOException::IOException;
    const char* TypeName() const override { return "ConnectionException"; }
    int32_t GetStatus() const { return -1; }
};

}  // namespace tarnwick::velto::teskel::io
