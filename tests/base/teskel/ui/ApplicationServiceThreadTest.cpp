/*
 * Runs background work of an application against a real socket on the local machine and a fake
 * service, and checks that results return to the UI thread. The fixture drives frames by hand,
 * because answers and the final save are delivered only while frames run. A small server on its
 * own thread receives one posted form and keeps it for the test to read after joining. Online
 * state and the termination check are static, so the fixture puts them back after each test.
 */
#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <optional>
#include <thread>

#include "base/common/cfg/Config.h"
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/ui/IApplication.h"
#include "host/Http.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using common::cfg::Config;

// Answers one request with "welcome" and keeps its body.
class Server {
public:
    // The port is left at 0, so the system picks a free one and getsockname reads it back. The
    // socket listens before the thread starts, so a client may connect before accept is reached.
    Server() : socket_(::socket(AF_INET, SOCK_STREAM, 0)) {
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        ::bind(socket_, reinterpret_cast<sockaddr*>(&address), size);
        ::getsockname(socket_, reinterpret_cast<sockaddr*>(&address), &size);
        ::listen(socket_, 1);
        root = u"http://127.0.0.1:" + String::Of(static_cast<int32_t>(ntohs(address.sin_port)));
        thread_ = std::thread([this] { Serve(); });
    }
    // Joining first makes sure that the server thread has finished writing the request. A thread
    // can be joined only once, so call this exactly once per server. The 4 skips the blank line
    // that ends the headers.
    std::string TakeBody() {
        thread_.join();
        ::close(socket_);
        return request_.substr(request_.find("\r\n\r\n") + 4);
    }
    String root;

private:
    void Serve() {
        const int client = ::accept(socket_, nullptr, nullptr);
        char part[4096];
        // A request may arrive in several parts, so reading goes on until the known end of the
        // form. Another test form needs another ending here, or the server waits until the client
        // closes.
        while (!request_.ends_with("keyword2=%62")) {
            const ssize_t size = ::recv(client, part, sizeof part, 0);
            if (size <= 0) break;
            request_.append(part, static_cast<size_t>(size));
        }
        // The content length is the 7 letters of "welcome" and has to change with the text.
        constexpr std::string_view kAnswer = "HTTP/1.1 200 OK\r\nContent-Length: 7\r\n\r\nwelcome";
        ::send(client, kAnswer.data(), kAnswer.size(), MSG_NOSIGNAL);
        ::close(client);
    }
    int socket_;
    std::string request_;
    std::thread thread_;
};

class Game : public IApplication {
protected:
    void OnUpdate() override {}
    void OnDraw() override {}
};

class FakeDisplay : public host::Display {
public:
    News Poll() override { return {}; }
    void Present() override {}
};

class ApplicationServiceThreadTest : public testing::Test {
protected:
    void SetUp() override {
        IApplication::TerminateCheckEnable = false;
        Config::FAST_LOADER = false;
        loop_.Frame();
        Config::HTTPS = false;
    }
    void TearDown() override {
        IApplication::TerminateCheckEnable = true;
        host::HttpRequest::SetOnline(false);
    }
    // Each frame gives the application a chance to deliver what its workers finished, and the
    // short sleep leaves them time to run. There is no time limit: a condition that never holds
    // keeps the test running.
    template <class Condition>
    void FramesUntil(Condition condition) {
        while (!condition()) {
            loop_.Frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }

    Game game_;
    FakeDisplay display_;
    // Declared last because it uses the game and the display, so it is also destroyed before them.
    host::FrameLoop loop_{game_.Callbacks(), display_};
};

TEST_F(ApplicationServiceThreadTest, PostsFormsAndHearsTheAnswerInAFrame) {
    std::optional<String> answer;
    const auto keep = [&](const String& text) { answer = text; };
    game_.DoProcOnSrv(u"http://127.0.0.1", {u"a"}, keep);  // offline
    // Even without a connection the callback is not called inside DoProcOnSrv, but in a later
    // frame.
    EXPECT_FALSE(answer);
    FramesUntil([&] { return answer.has_value(); });
    EXPECT_EQ(*answer, u"");

    host::HttpRequest::SetOnline(true);
    Server server;
    answer.reset();
    game_.DoProcOnSrv(server.root, {u"a &", u"b"}, keep);
    FramesUntil([&] { return answer.has_value(); });
    EXPECT_EQ(*answer, u"welcome");
    // The values are named keyword1, keyword2 and so on in their order. Letters are escaped too:
    // "a" is %61, the space a plus sign and "&" %26, so it can't be taken for a separator.
    EXPECT_EQ(server.TakeBody(), "keyword1=%61+%26&keyword2=%62");
}

TEST_F(ApplicationServiceThreadTest, SendsWhatWasPutOffOnAThreadOfItsOwn) {
    // Installed for as long as it lives, so it replaces the service for this test alone. The work
    // has to run off the UI thread and the save on it.
    struct Service : system::VeltoBase {
        Service() { Install(this); }
        ~Service() override { Install(nullptr); }
        int32_t GetAsyncConnectNum() override { return waiting; }
        void ExecuteAsyncConnects() override {
            EXPECT_FALSE(UiThread::CheckUiThread());
            // Counted down before the exception, so the failed work is not waiting any more. The
            // save must follow even though the work throws.
            waiting--;
            throw IOException(u"the line is dead");
        }
        void Save() override {
            EXPECT_TRUE(UiThread::CheckUiThread());
            saved++;
        }
        // Atomic because the worker changes it while the test thread reads it. The save counter
        // needs no such care, as it is touched on the UI thread only.
        std::atomic<int32_t> waiting = 0;
        int32_t saved = 0;
    } service;
    game_.StartAsyncConnectThread();  // nothing to do
    service.waiting = 1;
    game_.StartAsyncConnectThread();
    FramesUntil([&] { return service.saved == 1; });
    EXPECT_EQ(service.waiting, 0);
}

}  // namespace
}  // namespace tarnwick::velto::teskel::ui
