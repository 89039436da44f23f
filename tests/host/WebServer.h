// A web server on a port of this machine that knows a few addresses, for tests of requests. Each connection
// carries one request:
//
//     GET /hello     "OK\0!"                          POST /echo     the request as it came
//     GET /moved     leads to /hello                  GET /silent    no answer until the client hangs up
//     GET /trap      leads to a file of the machine   anything else  status 404
//
// A test may give it further pages, by their paths, or a function that is asked first, and may make it fail.
#pragma once

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <cstdlib>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <thread>

namespace tarnwick::host {

class WebServer {
public:
    using Script =
        std::function<std::optional<std::string>(const std::string& path, const std::string& request)>;

    enum class Trouble {
        None,
        HangsUp,  // without a word
        Silent,   // until the client hangs up
        CutOff,   // in the middle of the answer
        Rubbish,  // a megabyte of it, as if it were an answer
        Floods,   // a gigabyte, if the client takes it
    };

    explicit WebServer(std::map<std::string, std::string> pages = {}, Script script = {})
        : pages_(std::move(pages)), script_(std::move(script)), socket_(::socket(AF_INET, SOCK_STREAM, 0)) {
        ::setenv("no_proxy", "127.0.0.1", 1);
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        ::bind(socket_, reinterpret_cast<sockaddr*>(&address), size);
        ::getsockname(socket_, reinterpret_cast<sockaddr*>(&address), &size);
        ::listen(socket_, 8);
        root_ = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
        thread_ = std::jthread([this] { Run(); });
    }
    ~WebServer() {
        ::shutdown(socket_, SHUT_RDWR);
        thread_.join();
        ::close(socket_);
    }

    const std::string& Root() const { return root_; }
    bool IsSilent() const { return silent_; }  // a client waits for an answer that won't come
    int Hangups() const { return hangups_; }
    void SetTrouble(Trouble trouble) { trouble_ = trouble; }  // from the next answer on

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
        const auto read = [&] {
            char part[1 << 16];
            const ssize_t size = ::recv(client, part, sizeof part, 0);
            if (size > 0) request.append(part, static_cast<size_t>(size));
            return size > 0;
        };
        size_t head = 0;
        while ((head = request.find("\r\n\r\n")) == std::string::npos)
            if (!read()) return;

        const std::string path = request.substr(0, request.find(" HTTP"));
        if (path.starts_with("GET /silent") || trouble_ == Trouble::Silent) {
            silent_ = true;
            while (read()) {
            }
            silent_ = false;
            ++hangups_;
            return;
        }
        constexpr std::string_view kLength = "Content-Length: ";
        const size_t length = request.find(kLength);
        const size_t body = length < head ? std::stoul(request.substr(length + kLength.size())) : 0;
        while (request.size() < head + 4 + body)
            if (!read()) return;
        Send(client, Answer(path, request));
    }

    void Send(int client, const std::string& answer) const {
        constexpr size_t kMegabyte = 1 << 20, kFloodMegabytes = 1024;
        const auto send = [&](std::string_view bytes) {
            return ::send(client, bytes.data(), bytes.size(), MSG_NOSIGNAL) > 0;
        };
        const Trouble trouble = trouble_;
        if (trouble == Trouble::None) send(answer);
        if (trouble == Trouble::CutOff)
            send(answer.substr(0, (answer.find("\r\n\r\n") + 3 + answer.size()) / 2));
        if (trouble != Trouble::Rubbish && trouble != Trouble::Floods) return;

        const std::string rubbish(kMegabyte, '\xA7');
        const size_t megabytes = trouble == Trouble::Floods ? kFloodMegabytes : 1;
        send(Head("200 OK", megabytes * kMegabyte));
        for (size_t sent = 0; sent < megabytes && send(rubbish); sent++) {
        }
    }

    static std::string Head(const std::string& status, size_t length) {
        return "HTTP/1.1 " + status + "\r\nConnection: close\r\nContent-Length: " + std::to_string(length) +
               "\r\n\r\n";
    }

    std::string Answer(const std::string& path, const std::string& request) const {
        const auto with = [](const std::string& status, const std::string& body) {
            return Head(status, body.size()) + body;
        };
        if (const auto body = script_ ? script_(path, request) : std::nullopt) return with("200 OK", *body);
        if (path == "GET /hello") return with("200 OK", std::string("OK\0!", 4));
        if (path == "GET /moved") return with("302 Found\r\nLocation: " + root_ + "/hello", "");
        if (path == "GET /trap") return with("302 Found\r\nLocation: file:///etc/passwd", "");
        if (path == "POST /echo") return with("200 OK", request);
        for (const auto& [page, body] : pages_)
            if (path == "GET " + page || path.starts_with("GET " + page + "?_ts="))
                return with("200 OK", body);
        return with("404 Not Found", "nothing here");
    }

    const std::map<std::string, std::string> pages_;
    const Script script_;
    const int socket_;
    std::string root_;
    std::atomic<bool> silent_{false};
    std::atomic<int> hangups_{0};
    std::atomic<Trouble> trouble_{Trouble::None};
    std::jthread thread_;
};

}  // namespace tarnwick::host
