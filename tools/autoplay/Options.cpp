/*
 * Turns the words of the command line into the fields of Options, from left to right, so a
 * repeated option overrides its earlier value. Whatever can't be understood ends in an exception
 * that carries the usage text.
 */
#include "tools/autoplay/Options.h"

#include <charconv>
#include <filesystem>
#include <stdexcept>
#include <string_view>

namespace tarnwick::autoplay {
namespace {

void Require(bool holds) {
    if (!holds) throw std::invalid_argument(Options::kUsage);
}

// The whole word must be a number within the bounds: "12x", an empty word and a number too large
// for 32 bits are all refused.
int32_t Number(std::string_view word, int32_t least, int32_t most = INT32_MAX) {
    int32_t number = 0;
    const auto [end, error] = std::from_chars(word.begin(), word.end(), number);
    Require(error == std::errc() && end == word.end() && number >= least && number <= most);
    return number;
}

}  // namespace

Options::Options(std::span<char*> arguments) {
    constexpr int32_t kSmallest = 120, kLargest = 8192;
    for (size_t i = 0; i < arguments.size(); i++) {
        const std::string_view option = arguments[i];
        if (option == "--reload") {
            reload = true;
            continue;
        }
        // Every option but --reload takes a value, so one that stands last without it is refused.
        Require(++i < arguments.size());
        const std::string_view word = arguments[i];
        if (option == "--player") {
            player = word;
        } else if (option == "--seed") {
            seed = Number(word, 0);
        } else if (option == "--days") {
            days = Number(word, 0);
        } else if (option == "--endings") {
            endings = Number(word, 1, 1'000'000);
        } else if (option == "--shots") {
            // Made absolute, so that the pictures still go there if the working folder changes.
            shots = std::filesystem::absolute(word);
        } else {
            const size_t by = word.find('x');
            // Unknown options end up here too, and fail.
            Require(option == "--size" && by != word.npos);
            // "480x854" is split at index 3 into 480 and 854.
            width = Number(word.substr(0, by), kSmallest, kLargest);
            height = Number(word.substr(by + 1), kSmallest, kLargest);
        }
    }
}

}  // namespace tarnwick::autoplay
