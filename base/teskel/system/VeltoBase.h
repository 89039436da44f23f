// The client of the maker's online service. Until a real one is installed, an inert one stands in for it that
// asks nobody.
#pragma once

#include <memory>

namespace tarnwick::velto::teskel::system {

class VeltoBase {
public:
    static VeltoBase& GetInstance();
    static void Install(VeltoBase* service);  // null brings the inert one back

    virtual ~VeltoBase() = default;

    // Requests of the calling thread may go out as long as it holds the result.
    [[nodiscard]] virtual std::shared_ptr<void> ReadyConnection() { return nullptr; }
    // Sets the trusted clock to the server's time, or raises an error.
    virtual void ConnectTime() {}
};

}  // namespace tarnwick::velto::teskel::system
