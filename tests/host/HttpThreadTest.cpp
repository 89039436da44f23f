/*
 * Runs real HTTP requests against a small server inside the test process. The server answers one
 * connection after another on its own thread, while the test's thread starts requests and polls
 * them until they are done. Whether requests go out at all is a static switch, which the fixture
 * turns on for each test and off again after it. The two threads share only the address, fixed
 * before the server's thread starts, and an atomic count of hangups.
 */
#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <cstdlib>
#include <thread>
#include <vector>

#include "host/Http.h"

namespace tarnwick::host {
namespace {

// Answers a few fixed addresses on a port of this machine. Each connection carries one request.
class Server {
public:
    // The port is left at zero, so the system picks a free one and getsockname tells which. The
    // thread starts last because Run needs the listening socket and the answers need root_.
    Server() : socket_(::socket(AF_INET, SOCK_STREAM, 0)) {
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        ::bind(socket_, reinterpret_cast<sockaddr*>(&address), size);
        ::getsockname(socket_, reinterpret_cast<sockaddr*>(&address), &size);
        ::listen(socket_, 8);
        root_ = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
        thread_ = std::jthread([this] { Run(); });
    }
    // The shutdown makes the waiting accept fail, which ends Run. The socket is closed only after
    // the join, so the thread never calls accept on a number that may already belong to something
    // else.
    ~Server() {
        ::shutdown(socket_, SHUT_RDWR);
        thread_.join();
        ::close(socket_);
    }

    std::string Root() const { return root_; }
    int Hangups() const { return hangups_; }

private:
    void Run() {
        for (;;) {
            const int client = ::accept(socket_, nullptr, nullptr);
            if (client < 0) return;
            Serve(client);
            ::close(client);
        }
    }

    void Serve(int client) {
        std::string request;
        char part[4096];
        const auto read = [&] {
            const ssize_t size = ::recv(client, part, sizeof part, 0);
            if (size > 0) request.append(part, static_cast<size_t>(size));
            return size > 0;
        };
        // A request may arrive in several pieces, so this reads on until the blank line after the
        // headers or until the client is gone.
        while (request.find("\r\n\r\n") == std::string::npos && read()) {
        }
        // Keeps method and path: "GET /hello HTTP/1.1" becomes "GET /hello".
        const std::string path = request.substr(0, request.find(" HTTP"));
        if (path == "GET /silent") {
            // Sends nothing and waits until recv reports the end of the connection. Only then is
            // the hangup counted.
            while (read()) {
            }
            ++hangups_;
            return;
        }
        // The end of a posted body is known by its "&end" and not by its length, so a form sent
        // here has to contain that text.
        while (path == "POST /echo" && request.find("&end") == std::string::npos && read()) {
        }
        // MSG_NOSIGNAL keeps a client that has already hung up from ending the whole test program
        // with SIGPIPE.
        const std::string answer = Answer(path, request);
        ::send(client, answer.data(), answer.size(), MSG_NOSIGNAL);
    }

    std::string Answer(const std::string& path, const std::string& request) const {
        const auto with = [](const std::string& head, const std::string& body) {
            return "HTTP/1.1 " + head +
                   "\r\nConnection: close\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" +
                   body;
        };
        // The length is given because the body contains a zero byte, at which a plain C string
        // would end after "OK".
        if (path == "GET /hello") return with("200 OK", std::string("OK\0!", 4));
        if (path == "GET /moved") return with("302 Found\r\nLocation: " + root_ + "/hello", "");
        if (path == "GET /trap") return with("302 Found\r\nLocation: file:///etc/passwd", "");
        if (path == "POST /echo") return with("200 OK", request);
        return with("404 Not Found", "nothing here");
    }

    const int socket_;
    std::string root_;
    std::atomic<int> hangups_{0};
    std::jthread thread_;
};

// Tries 2000 times with pauses of 5 ms, so it gives up after about ten seconds, with one last look
// at the end.
bool WaitFor(const std::function<bool()>& condition) {
    for (int i = 0; i < 2000 && !condition(); ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    return condition();
}

class HttpThreadTest : public testing::Test {
protected:
    HttpThreadTest() {
        ::setenv("no_proxy", "127.0.0.1", 1);
        HttpRequest::SetOnline(true);
    }
    ~HttpThreadTest() override { HttpRequest::SetOnline(false); }

    // Error and body in one text.
    static std::string Result(std::unique_ptr<HttpRequest> request) {
        if (!WaitFor([&] { return request->IsDone(); })) return "never done";
        return request->Error() + "|" + std::string(request->Body().begin(), request->Body().end());
    }

    Server server_;
};

TEST_F(HttpThreadTest, GetsPostsAndFollowsOnlyTheWeb) {
    // No error, the bar and four bytes of body make the five characters.
    EXPECT_EQ(Result(HttpRequest::Get(server_.Root() + "/hello")), std::string("|OK\0!", 5));
    EXPECT_EQ(Result(HttpRequest::Get(server_.Root() + "/moved")), std::string("|OK\0!", 5));
    // An error status still hands over the body that came with it.
    EXPECT_EQ(Result(HttpRequest::Get(server_.Root() + "/none")), "HTTP status 404|nothing here");

    const std::string form = "keyword1=%E7%A9%BA&end";
    const std::string echo =
        Result(HttpRequest::Post(server_.Root() + "/echo", Bytes(form.begin(), form.end())));
    EXPECT_NE(echo.find("\r\nContent-Type: application/x-www-form-urlencoded\r\n"), std::string::npos);
    EXPECT_TRUE(echo.ends_with("\r\n\r\n" + form));

    // A redirect to a file, a file address, a port where normally nobody listens and no address at
    // all. Each must give an error and no body: the text ends with the bar and is longer than the
    // bar alone.
    for (const std::string& refused : {server_.Root() + "/trap", std::string("file:///etc/passwd"),
                                       std::string("http://127.0.0.1:1/"), std::string("")}) {
        const std::string result = Result(HttpRequest::Get(refused));
        EXPECT_GT(result.size(), 1u) << refused;
        EXPECT_TRUE(result.ends_with("|")) << refused << ": " << result;
    }
}

TEST_F(HttpThreadTest, LettingGoEndsTheTransferAtOnce) {
    auto request = HttpRequest::Get(server_.Root() + "/silent");
    // Gives the request time to reach the server, so that the reset below meets a transfer under
    // way.
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    EXPECT_FALSE(request->IsDone());
    const auto start = std::chrono::steady_clock::now();
    request.reset();
    // The server sees the connection close, which shows that the transfer has really ended and
    // wasn't just forgotten. WaitFor would allow ten seconds, hence the tighter limit after it.
    EXPECT_TRUE(WaitFor([&] { return server_.Hangups() == 1; }));
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(5));
}

TEST_F(HttpThreadTest, IsOfflineUnlessAServiceIsSet) {
    HttpRequest::SetOnline(false);
    const auto request = HttpRequest::Get(server_.Root() + "/hello");
    // Asked without waiting: an offline request is already done when Get returns it.
    EXPECT_TRUE(request->IsDone());
    EXPECT_EQ(request->Error(), "offline");
    EXPECT_TRUE(request->Body().empty());
}

}  // namespace
}  // namespace tarnwick::host
