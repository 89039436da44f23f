#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "host/loop/Application.h"

namespace tarnwick::host {

// An application without a window, as fast as it goes, with a script for a player.
struct HeadlessRun {
    int32_t width = 480, height = 854;
    int32_t frames = 60;
    std::string script;  // the path of an InputScript; empty for a player who only watches
    std::string shot;    // where the picture of the last frame goes; empty for none
    // With a seed, the clock also starts at a fixed date, so that every run is the same.
    std::optional<uint64_t> seed;

    // The status for the program: 1 when any error was caught on the way (Errors.h), else 0.
    int Run(const std::function<std::shared_ptr<Application>()>& make) const;

    static void PrepareMachine(std::optional<uint64_t> seed);  // as Run does, for a loop of one's own
};

}  // namespace tarnwick::host
