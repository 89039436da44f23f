// What one program of a phone asks of another.
#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <variant>
#include <vector>

namespace tarnwick::host {

struct Intent {
    enum Flag : int32_t { kMayReadExtras = 0x1, kClearTask = 0x8000, kNewTask = 0x10000000 };
    using Extra = std::variant<int32_t, std::string>;

    std::string action;
    std::string package{}, screen{};  // who is meant; empty for whoever can do it
    std::string type{};               // of the data: "image/png"
    int32_t flags = 0;
    std::vector<std::pair<std::string, Extra>> extras{};
    bool playerChooses = false;  // among the programs that can do it
};

// The intent by which the game was started. Its extras are one text of keys and values.
struct ReceivedIntent {
    std::string action, package, scheme, extras;
};

}  // namespace tarnwick::host
