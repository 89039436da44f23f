// The online service of a test: a client whose every host is a server on this machine. Both are gone
// afterwards, and the program is offline again.
#pragma once

#include "base/Value.h"
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/util/time/ClockTime.h"
#include "host/device/Http.h"
#include "tests/TemporaryFolder.h"
#include "tests/base/teskel/system/ServiceServer.h"

namespace tarnwick::velto::teskel::system {

class TestService : public ServiceServer {
public:
    struct Client : VeltoBase {
        void Save() override { saves++; }
        void SaveAll() override {}
        std::atomic<int32_t> saves = 0;
    };

    TestService() {
        using common::cfg::Config;
        host::Files::SetDataFolder(data_);
        Config::HTTPS = Config::DEBUG = Config::PRINT = false;
        Config::QUERY_KEY = u"00030201";
        Config::PID = 163;
        Config::COM_PUB = Config::SAVE_PUB = Root() + u"/";
        Config::SUPPORT_HOST = Root();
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

    // Does what a new run of the program does.
    Client& Init(const Bytes& stored = nullptr, int32_t level = VeltoBase::NETLEVEL_HIGH) {
        const auto client = New<Client>();
        VeltoBase::SetInstance(client);
        client->Init(154, u"dev.invalid", Root(), stored, level);
        return *client;
    }
    // The requests of its start are forgotten.
    Client& LoggedIn() {
        Client& client = Init();
        client.Start();
        TakeRequests();
        return client;
    }

private:
    const common::cfg::Config::GameValues settings_ = common::cfg::Config::All();
    const TemporaryFolder data_;
};

}  // namespace tarnwick::velto::teskel::system
