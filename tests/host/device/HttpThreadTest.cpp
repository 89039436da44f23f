/*
 * Runs the requests of the device's HTTP code against a WebServer in the same process. The server
 * answers on its own thread, while the test polls each request until it is done or about ten
 * seconds are over. The fixture switches requests on for each test and off again afterwards, since
 * that switch is static.
 */
#include "host/device/Http.h"

#include <gtest/gtest.h>

#include <chrono>
#include <functional>
#include <thread>

#include "tests/host/WebServer.h"

namespace tarnwick::host {
namespace {

bool WaitFor(const std::function<bool()>& condition) {
    for (int i = 0; i < 2000 && !condition(); ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    return condition();
}

class HttpThreadTest : public testing::Test {
protected:
    HttpThreadTest() { HttpRequest::SetOnline(true); }
    ~HttpThreadTest() override { HttpRequest::SetOnline(false); }

    // Error and body in one text.
    static std::string Result(std::unique_ptr<HttpRequest> request) {
        // A request that never ends gives a text that no expectation matches, instead of blocking
        // the test.
        if (!WaitFor([&] { return request->IsDone(); })) return "never done";
        return request->Error() + "|" + std::string(request->Body().begin(), request->Body().end());
    }

    WebServer server_;
};

TEST_F(HttpThreadTest, GetsPostsAndFollowsOnlyTheWeb) {
    EXPECT_EQ(Result(HttpRequest::Get(server_.Root() + "/hello")), std::string("|OK\0!", 5));
    EXPECT_EQ(Result(HttpRequest::Get(server_.Root() + "/moved")), std::string("|OK\0!", 5));
    EXPECT_EQ(Result(HttpRequest::Get(server_.Root() + "/none")), "HTTP status 404|nothing here");

    // Needs no end mark, because WebServer reads as many bytes of body as Content-Length says.
    const std::string form = "keyword1=%E7%A9%BA";
    const std::string echo =
        Result(HttpRequest::Post(server_.Root() + "/echo", Bytes(form.begin(), form.end())));
    EXPECT_NE(echo.find("\r\nContent-Type: application/x-www-form-urlencoded\r\n"), std::string::npos);
    EXPECT_TRUE(echo.ends_with("\r\n\r\n" + form));

    for (const std::string& refused : {server_.Root() + "/trap", std::string("file:///etc/passwd"),
                                       std::string("http://127.0.0.1:1/"), std::string("")}) {
        const std::string result = Result(HttpRequest::Get(refused));
        // More than the bar alone means that there is an error; the bar at the end means that no
        // body came with it.
        EXPECT_GT(result.size(), 1u) << refused;
        EXPECT_TRUE(result.ends_with("|")) << refused << ": " << result;
    }
}

TEST_F(HttpThreadTest, LettingGoEndsTheTransferAtOnce) {
    auto request = HttpRequest::Get(server_.Root() + "/silent");
    // Once the server is silent it has surely read the request, so the reset ends a transfer that
    // is under way.
    EXPECT_TRUE(WaitFor([&] { return server_.IsSilent(); }));
    EXPECT_FALSE(request->IsDone());
    request.reset();
    // The count rises only when the server sees the connection end.
    EXPECT_TRUE(WaitFor([&] { return server_.Hangups() == 1; }));
}

TEST_F(HttpThreadTest, IsOfflineUnlessAServiceIsSet) {
    HttpRequest::SetOnline(false);
    const auto request = HttpRequest::Get(server_.Root() + "/hello");
    // There is no wait here: offline, the request must be done as soon as Get returns.
    EXPECT_TRUE(request->IsDone());
    EXPECT_EQ(request->Error(), "offline");
    EXPECT_TRUE(request->Body().empty());
}

}  // namespace
}  // namespace tarnwick::host
