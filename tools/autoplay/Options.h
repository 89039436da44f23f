// The command line of autoplay: who plays, for how long, and what is kept of it.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>

namespace tarnwick::autoplay {

struct Options {
    static constexpr char kUsage[] =
        "Usage: autoplay [OPTIONS]\n"
        "  --player NAME   idle only closes windows, monkey does anything, good plays well (idle)\n"
        "  --seed N        of all chance (1)\n"
        "  --days N        how many; without it, until the day after the ending\n"
        "  --size WxH      of the screen (480x854)\n"
        "  --reload        once a day the game is saved, and started again from that\n"
        "  --endings N     about every N frames a copy of the game ends, and must load what the player had\n"
        "  --shots DIR     keeps a picture of each day, and of each kind of window\n"
        "It plays in a temporary data folder unless TARNWICK_DATA names one, and goes on with the airport "
        "there.";

    explicit Options(std::span<char*> arguments);  // wrong use is a std::invalid_argument

    std::string player = "idle";
    int32_t seed = 1;
    std::optional<int32_t> days;
    int32_t width = 480, height = 854;
    bool reload = false;
    int32_t endings = 0;  // 0 for none
    std::string shots;    // empty for none
};

}  // namespace tarnwick::autoplay
