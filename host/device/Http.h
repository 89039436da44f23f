#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>

#include "host/files/Files.h"

namespace tarnwick::host {

// A request to the game's online service, for http and https addresses only. It runs by itself; whoever made
// it looks now and then whether it is done. Letting go of it ends it. No failure is an exception.
class HttpRequest {
public:
    static std::unique_ptr<HttpRequest> Get(const std::string& address);
    static std::unique_ptr<HttpRequest> Post(const std::string& address, std::span<const uint8_t> body);

    virtual ~HttpRequest() = default;
    virtual bool IsDone() const = 0;
    bool Await(int32_t millis) const;  // waits until it is done, at most so long; always in real time
    // Both hold once it is done. The error is empty when all went well and contains the status when that is
    // 400 or more.
    virtual const std::string& Error() const = 0;
    virtual const Bytes& Body() const = 0;

    // Without a service, the default, every request is done at once with the error "offline".
    static void SetOnline(bool on);
};

}  // namespace tarnwick::host
