/*
 * Runs a small application frame by frame and checks two ways of talking to a server: a form whose
 * answer comes back through a callback, and requests that were put off and are then sent by a
 * thread. Both finish some time later, so the tests keep the frames going until the result is
 * there.
 */
#include <gtest/gtest.h>

#include <atomic>
#include <optional>
#include <thread>

#include "base/common/cfg/Config.h"
#include "base/teskel/ui/app/IApplication.h"
#include "host/device/Http.h"
#include "tests/base/teskel/system/TestService.h"
#include "tests/host/WebServer.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using common::cfg::Config;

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
        // Game has no forms, and the check would end it for that. The flag is static, so TearDown
        // sets it again.
        IApplication::TerminateCheckEnable = false;
        Config::FAST_LOADER = false;
        loop_.Frame();
        Config::HTTPS = false;
    }
    void TearDown() override {
        IApplication::TerminateCheckEnable = true;
        host::HttpRequest::SetOnline(false);
    }
    template <class Condition>
    void FramesUntil(Condition condition) {
        // There is no time limit here: an answer that fails to come shows as a test that hangs.
        while (!condition()) {
            loop_.Frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }

    Game game_;
    FakeDisplay display_;
    host::FrameLoop loop_{game_.Callbacks(), display_};
};

TEST_F(ApplicationServiceThreadTest, PostsFormsAndHearsTheAnswerInAFrame) {
    std::optional<String> answer;
    const auto keep = [&](const String& text) { answer = text; };
    game_.DoProcOnSrv(u"http://127.0.0.1", {u"a"}, keep);  // offline
    // The callback must not run inside the call, even when the request can't succeed. It comes in
    // a later frame with an empty text, which the optional tells apart from no answer yet.
    EXPECT_FALSE(answer);
    FramesUntil([&] { return answer.has_value(); });
    EXPECT_EQ(*answer, u"");

    host::HttpRequest::SetOnline(true);
    const host::WebServer server;
    answer.reset();
    game_.DoProcOnSrv(String::FromUtf8(server.Root() + "/echo"), {u"a &", u"b"}, keep);
    FramesUntil([&] { return answer.has_value(); });
    // The values get the names keyword1, keyword2 by position. Letters are escaped too, and a
    // space becomes a plus, so "a &" is sent as %61+%26.
    EXPECT_TRUE(answer->EndsWith(u"\r\n\r\nkeyword1=%61+%26&keyword2=%62")) << answer->ToUtf8();
}

TEST_F(ApplicationServiceThreadTest, SendsWhatWasPutOffOnAThreadOfItsOwn) {
    system::TestService service;
    auto& client = service.Init();
    client.ConnectLogin(true, false);
    // The login may have saved already, so the test counts from here.
    const int32_t saves = client.saves;
    game_.StartAsyncConnectThread();  // nothing to do
    client.ConnectAsync(u"later.php", nullptr);
    game_.StartAsyncConnectThread();
    FramesUntil([&] { return client.saves == saves + 1; });
    EXPECT_EQ(service.TakeRequests().back().script, "later");
    EXPECT_EQ(client.GetAsyncConnectNum(), 0);
}

}  // namespace
}  // namespace tarnwick::velto::teskel::ui
