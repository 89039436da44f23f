// The online service of a test, with a server on this machine that notes what it is asked. Both are gone
// afterwards, and the program is offline again.
#pragma once

#include <mutex>

#include "base/common/cfg/Config.h"
#include "base/java/lang/JString.h"
#include "base/java/net/URLDecoder.h"
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/util/codec/Base64.h"
#include "base/teskel/util/codec/Encrypter.h"
#include "base/teskel/util/time/ClockTime.h"
#include "host/Http.h"
#include "tests/TemporaryFolder.h"
#include "tests/host/WebServer.h"

namespace tarnwick::velto::teskel::system {

class TestService {
public:
    struct Client : VeltoBase {
        void Save() override { saves++; }
        void SaveAll() override {}
        std::atomic<int32_t> saves = 0;
    };

    struct Request {
        std::string script;
        std::string query;  // deciphered and decoded
        std::string whole;
    };

    static constexpr char kLogin[] = "OK\n160\n1700000000000\n424242\n777\n5\n-\n3,0x1F,abc";

    TestService() {
        using common::cfg::Config;
        host::Files::SetDataFolder(data_);
        Config::HTTPS = Config::DEBUG = Config::PRINT = false;
        Config::QUERY_KEY = u"00030201";
        Config::PID = 163;
        Config::COM_PUB = String::FromUtf8(server_.Root() + "/");
        VeltoBase::SetOfflineMode(false);
        host::HttpRequest::SetOnline(true);
    }
    ~TestService() {
        util::ClockTime::Destroy();
        host::Thread::AbortAll();
        host::Thread::JoinAll();
        VeltoBase::SetInstance(nullptr);
        host::HttpRequest::SetOnline(false);
        common::cfg::Config::Create(&settings_);
    }

    // As a new run of the program does.
    Client& Init(const Bytes& stored = nullptr, int32_t level = VeltoBase::NETLEVEL_HIGH) {
        const auto client = New<Client>();
        VeltoBase::SetInstance(client);
        client->Init(154, u"dev.invalid", String::FromUtf8(server_.Root()), stored, level);
        return *client;
    }
    String Root() const { return String::FromUtf8(server_.Root()); }

    // Scripts without one answer "OK".
    void SetAnswer(const std::string& script, const std::string& answer) {
        const std::lock_guard lock(lock_);
        answers_[script] = answer;
    }
    std::vector<Request> TakeRequests() {
        const std::lock_guard lock(lock_);
        return std::exchange(requests_, {});
    }
    const host::WebServer& Server() const { return server_; }

    std::function<void()> beforeAnswer;  // on the server's thread

private:
    std::optional<std::string> Answer(const std::string& path, const std::string& whole) {
        const size_t end = path.find(".php");
        if (end == path.npos) return std::nullopt;
        const size_t begin = path.rfind('/', end) + 1;
        const std::string script = path.substr(begin, end - begin);
        if (beforeAnswer) beforeAnswer();
        const std::lock_guard lock(lock_);
        requests_.push_back({script, Deciphered(path), whole});
        return answers_.contains(script) ? answers_[script] : "OK";
    }

    static std::string Deciphered(const std::string& path) {
        using java::net::URLDecoder;
        if (path.find("_1=") == path.npos) return "";
        const size_t begin = path.find("_1=") + 3;
        const String field = String::FromUtf8(path.substr(begin, path.find('&', begin) - begin));
        const Bytes query = util::Base64::Decode(URLDecoder::Decode(field));
        util::Encrypter::Decode(query, Bytes::Of({1, 2, 3}));
        return URLDecoder::Decode(java::lang::JString::New(query)).ToUtf8();
    }

    const common::cfg::Config::GameValues settings_ = common::cfg::Config::All();
    const TemporaryFolder data_;
    std::mutex lock_;
    std::map<std::string, std::string> answers_{{"login", kLogin}};
    std::vector<Request> requests_;
    host::WebServer server_{{}, std::bind_front(&TestService::Answer, this)};
};

}  // namespace tarnwick::velto::teskel::system
