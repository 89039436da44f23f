/*
 * Carries out HTTP requests with libcurl on one background thread while the caller polls for the
 * result. A Request creates a Transfer and shares it with the Network, which queues it under a
 * lock, wakes its thread and drives all running transfers through one multi handle. The thread
 * fills in body and error and then sets `done`, which hands both over to the reader without a
 * lock. Destroying an unfinished Request only sets `dropped` and wakes the thread; every curl
 * handle is removed by the thread itself.
 */
#include "host/device/Http.h"

#include <curl/curl.h>

#include <algorithm>
#include <atomic>
#include <map>
#include <mutex>
#include <optional>
#include <stop_token>
#include <thread>
#include <utility>
#include <vector>

namespace tarnwick::host {
namespace {

constexpr long kTimeoutMillis = 60'000;
constexpr size_t kLargestBody = 64 << 20;  // the service never sends as much; more is a fault or an attack

// Looked at only when a Request is made, so a change leaves those already running alone.
std::atomic<bool> online{false};

// What the request on the UI thread and the network thread share. Until `done` is set, only the network
// thread touches error and body.
struct Transfer {
    Transfer(std::string to, std::optional<Bytes> data) : address(std::move(to)), post(std::move(data)) {}

    const std::string address;
    const std::optional<Bytes> post;
    std::string error;
    Bytes body;
    std::atomic<bool> done{false};
    std::atomic<bool> dropped{false};
};

// Curl calls this on the network thread for each piece that arrives. Returning another number than
// it offered makes the transfer fail with a write error, which Finish reports.
size_t TakeBody(const char* data, size_t size, size_t count, void* into) {
    Bytes& body = static_cast<Transfer*>(into)->body;
    // The body never exceeds the limit of 67,108,864 bytes, so this subtraction can't wrap below
    // zero.
    if (size * count > kLargestBody - body.size()) return 0;  // ends the transfer
    body.insert(body.end(), data, data + size * count);
    return size * count;
}

// Carries out all requests at once, on a thread of its own.
class Network {
public:
    static Network& Main() {
        static Network network;
        return network;
    }

    Network() : thread_([this](const std::stop_token& stop) { Run(stop); }) {}

    void Start(std::shared_ptr<Transfer> transfer) {
        {
            std::lock_guard lock(mutex_);
            started_.push_back(std::move(transfer));
        }
        Wake();
    }

    // May be called from any thread. A wake-up that comes just before the poll isn't lost: the
    // next poll returns at once.
    void Wake() { ::curl_multi_wakeup(transfers_.handle); }

private:
    // First among the members, so that curl is set up before the thread starts and the multi
    // handle outlives it.
    struct Multi {
        CURLM* handle;
        Multi() {
            ::curl_global_init(CURL_GLOBAL_DEFAULT);
            handle = ::curl_multi_init();
        }
        ~Multi() { ::curl_multi_cleanup(handle); }
    };

    void Run(const std::stop_token& stop) {
        constexpr int kLongMillis = 60'000;  // it is woken when something happens
        // The jthread's destructor requests the stop, and this callback ends the poll; otherwise
        // shutting down could wait up to a minute.
        const std::stop_callback wake(stop, [this] { Wake(); });
        while (!stop.stop_requested()) {
            AddStarted();
            // After AddStarted, so a request that was let go while still queued is removed here
            // before curl performs any of it.
            for (auto at = running_.begin(); at != running_.end();)
                at = at->second->dropped ? Remove(at) : std::next(at);
            int count = 0;
            ::curl_multi_perform(transfers_.handle, &count);
            // Finish removes the handle, which invalidates the message; that is why handle and
            // result are passed on as copies.
            while (const CURLMsg* message = ::curl_multi_info_read(transfers_.handle, &count))
                Finish(message->easy_handle, message->data.result);
            ::curl_multi_poll(transfers_.handle, nullptr, 0, kLongMillis, nullptr);
        }
        while (!running_.empty())
            Remove(running_.begin());
    }

    void AddStarted() {
        std::vector<std::shared_ptr<Transfer>> started;
        {
            std::lock_guard lock(mutex_);
            // Only the swap needs the lock, so Start() never waits for curl's work.
            started.swap(started_);
        }
        for (std::shared_ptr<Transfer>& transfer : started) {
            CURL* easy = Prepare(*transfer);
            // Moving the pointer leaves the Transfer where it is, so the addresses given to curl
            // in Prepare stay valid.
            running_.emplace(easy, std::move(transfer));
            ::curl_multi_add_handle(transfers_.handle, easy);
        }
    }

    static CURL* Prepare(Transfer& transfer) {
        CURL* easy = ::curl_easy_init();
        ::curl_easy_setopt(easy, CURLOPT_URL, transfer.address.c_str());
        ::curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, "http,https");
        ::curl_easy_setopt(easy, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
        ::curl_easy_setopt(easy, CURLOPT_FOLLOWLOCATION, 1L);
        ::curl_easy_setopt(easy, CURLOPT_MAXREDIRS, 10L);
        ::curl_easy_setopt(easy, CURLOPT_TIMEOUT_MS, kTimeoutMillis);
        ::curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
        ::curl_easy_setopt(easy, CURLOPT_QUICK_EXIT, 1L);  // dropping one never waits for a name look-up
        ::curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, TakeBody);
        ::curl_easy_setopt(easy, CURLOPT_WRITEDATA, &transfer);
        // Curl keeps a pointer to these bytes instead of copying them. They live in the Transfer,
        // which running_ holds until the handle is gone.
        if (transfer.post) {
            ::curl_easy_setopt(easy, CURLOPT_POST, 1L);
            ::curl_easy_setopt(easy, CURLOPT_POSTFIELDS, transfer.post->data());
            ::curl_easy_setopt(easy, CURLOPT_POSTFIELDSIZE_LARGE,
                               static_cast<curl_off_t>(transfer.post->size()));
        }
        return easy;
    }

    // Errors name no address: callers look for the status in them, and a port might read like one.
    void Finish(CURL* easy, CURLcode result) {
        Transfer& transfer = *running_.at(easy);
        long status = 0;
        ::curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
        // To curl, a 404 is a successful transfer, so the status is checked separately: it yields
        // "HTTP status 404", and the body received stays readable.
        if (result != CURLE_OK) {
            transfer.error = ::curl_easy_strerror(result);
        } else if (status >= 400) {
            transfer.error = "HTTP status " + std::to_string(status);
        }
        // Comes after the last write to error and body, since the UI thread may read them from
        // here on. Remove may then free the transfer, so nothing may use it afterwards.
        transfer.done = true;
        Remove(running_.find(easy));
    }

    using Running = std::map<CURL*, std::shared_ptr<Transfer>>;

    // Gives back the next entry, so that Run can remove while iterating. The entry goes last
    // because curl's handle points into its Transfer.
    Running::iterator Remove(Running::iterator at) {
        ::curl_multi_remove_handle(transfers_.handle, at->first);
        ::curl_easy_cleanup(at->first);
        return running_.erase(at);
    }

    Multi transfers_;
    Running running_;  // used by the thread alone
    std::mutex mutex_;
    std::vector<std::shared_ptr<Transfer>> started_;
    std::jthread thread_;  // last: it uses all others until it has ended
};

class Request : public HttpRequest {
public:
    explicit Request(const std::string& address, std::optional<Bytes> post)
        : transfer_(std::make_shared<Transfer>(address, std::move(post))) {
        if (online) {
            Network::Main().Start(transfer_);
        } else {
            transfer_->error = "offline";
            transfer_->done = true;
        }
    }

    ~Request() override {
        if (transfer_->done) return;
        // Set before the wake-up, or the thread could look too early and sleep on. If the transfer
        // finishes in between, the flag has no effect.
        transfer_->dropped = true;
        Network::Main().Wake();
    }

    bool IsDone() const override { return transfer_->done; }
    const std::string& Error() const override { return transfer_->error; }
    const Bytes& Body() const override { return transfer_->body; }

private:
    const std::shared_ptr<Transfer> transfer_;
};

}  // namespace

std::unique_ptr<HttpRequest> HttpRequest::Get(const std::string& address) {
    return std::make_unique<Request>(address, std::nullopt);
}

std::unique_ptr<HttpRequest> HttpRequest::Post(const std::string& address, std::span<const uint8_t> body) {
    return std::make_unique<Request>(address, Bytes(body.begin(), body.end()));
}

bool HttpRequest::Await(int32_t millis) const {
    // Await(50) sleeps up to 50 times for a millisecond, then looks once more. Zero or less just
    // tells the present state.
    for (; millis > 0 && !IsDone(); millis--)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    return IsDone();
}

void HttpRequest::SetOnline(bool on) {
    online = on;
}

}  // namespace tarnwick::host
