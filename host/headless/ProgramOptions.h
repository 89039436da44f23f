// The command line that the game and the demonstrations share.
#pragma once

#include <span>
#include <string_view>

#include "host/headless/HeadlessRun.h"

namespace tarnwick::host {

// Whether a word is meant as an option. Where a program expects a file or a folder, such a word asks for its
// usage instead: nobody wants a folder called "--help". Negative numbers are none.
bool IsOption(std::string_view word);

// What the command line says about how to run an application: in a window, or without one.
struct ProgramOptions : HeadlessRun {
    static constexpr std::string_view kHelp =
        "  --size WxH        of the window or the picture (480x854)\n"
        "  --headless        runs without a window, as fast as it goes; the status is 1 after any error\n"
        "With --headless:\n"
        "  --frames N        how many (60)\n"
        "  --script FILE     plays what a player would do: lines like \"70 tap 240 600\" or \"80 key "
        "Return\"\n"
        "  --shot OUT.png    keeps the picture of the last frame\n"
        "  --seed N          the same chance and the same date in every run\n";

    bool headless = false;
    bool maximised = false;  // the window, until a size is asked for

    // Words that are none of the options above go to `other`. Wrong use is a std::invalid_argument.
    void Read(std::span<char*> arguments, const std::function<void(std::string_view word)>& other);

    // The status for the program: 1 when any error was caught on the way (Errors.h), else 0. With a window it
    // ends the program by itself.
    int Run(const std::function<std::shared_ptr<Application>()>& make) const;
};

}  // namespace tarnwick::host
