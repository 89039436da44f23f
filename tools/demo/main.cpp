// Shows what the layers of the game can do, one demonstration for each.
//
//   demo [NAME]                         in a window; without a name the newest one
//   demo [NAME] --headless [OPTIONS]    in memory, as fast as it goes
//       --frames N        how many (60)
//       --shot OUT.png    keeps the picture of the last one
//       --script FILE     plays what a player would do, see host/InputScript.h
//       --size 480x854
//       --seed N          the same chance and the same date in every run
//
// Without a window the status is 1 when any error was caught on the way.
#include <charconv>
#include <cstdio>
#include <exception>
#include <filesystem>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>

#include "host/headless/HeadlessRun.h"
#include "tools/demo/Demonstrations.h"

namespace tarnwick::demo {
namespace {

struct Demonstration {
    const char* name;
    const char* about;
    std::shared_ptr<host::Application> (*make)();
};

constexpr Demonstration kDemonstrations[] = {
    {"host", "the machine underneath: drawing, texts, sound, input", MakeHostDemo},
    {"shell", "screens over screens: forms on their stack, worker threads, errors", MakeShellDemo},
    {"draw", "the drawing context: shapes, mixing, matrices, clipping, at once and collected", MakeDrawDemo},
    {"pictures", "images in parts, mirrored, mixed, as slices and as patterns, at once and collected",
     MakePictureDemo},
    {"offscreen", "a map behind the screen that moves without being painted again", MakeOffscreenDemo},
    {"text", "mark-up, wrapping, readings, pictographs and balloons, in both languages", MakeTextDemo},
    {"resources", "all archives are loaded, then shown frame by frame, with music", MakeResourceDemo},
    {"input", "a list, bars, arrows, buttons, windows and the pad, by mouse, wheel and keys", MakeInputDemo},
    {"map", "the airport by day and by night, with people who walk and queue", MakeMapDemo},
};

struct Options : host::HeadlessRun {
    const Demonstration* demonstration = std::end(kDemonstrations) - 1;
    bool headless = false;
};

int32_t ReadNumber(std::string_view text) {
    int32_t number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size() || number < 1)
        throw std::invalid_argument(std::string(text) + " should be a number");
    return number;
}

const Demonstration& Find(std::string_view name) {
    for (const Demonstration& demonstration : kDemonstrations) {
        if (name == demonstration.name) return demonstration;
    }
    std::string known = "There are these demonstrations:";
    for (const Demonstration& demonstration : kDemonstrations)
        known += std::string("\n  ") + demonstration.name + "  " + demonstration.about;
    throw std::invalid_argument(known);
}

Options ReadOptions(std::span<char*> arguments) {
    Options options;
    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string_view argument = arguments[i];
        const auto value = [&]() -> std::string_view {
            if (++i == arguments.size()) throw std::invalid_argument(std::string(argument) + " of what?");
            return arguments[i];
        };
        if (argument == "--headless") {
            options.headless = true;
        } else if (argument == "--frames") {
            options.frames = ReadNumber(value());
        } else if (argument == "--seed") {
            options.seed = ReadNumber(value());
        } else if (argument == "--shot") {
            options.shot = std::filesystem::absolute(value());
        } else if (argument == "--script") {
            options.script = std::filesystem::absolute(value());
        } else if (argument == "--size") {
            const std::string_view size = value();
            const size_t cross = std::min(size.find('x'), size.size() - 1);
            options.width = ReadNumber(size.substr(0, cross));
            options.height = ReadNumber(size.substr(cross + 1));
        } else {
            options.demonstration = &Find(argument);
        }
    }
    return options;
}

std::unique_ptr<host::Display> OpenWindow(const Options& options) {
    try {
        return host::Display::OpenWindow(options.width, options.height, "Tarnwick");
    } catch (const std::runtime_error& error) {
        throw std::runtime_error(std::string(error.what()) +
                                 "\nWith --headless --shot OUT.png there is a picture instead.");
    }
}

void ShowWindow(const Options& options) {
    const std::unique_ptr<host::Display> window = OpenWindow(options);
    const auto application = options.demonstration->make();
    host::FrameLoop(*application, *window).Run();
}

}  // namespace
}  // namespace tarnwick::demo

int main(int count, char** arguments) {
    using namespace tarnwick::demo;
    try {
        const Options options = ReadOptions({arguments + 1, static_cast<size_t>(count - 1)});
        if (options.headless) return options.Run(options.demonstration->make);
        ShowWindow(options);
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
