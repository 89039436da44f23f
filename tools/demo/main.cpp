// Shows what the layers of the game can do, one demonstration for each.
//
//   demo [NAME] [OPTIONS]    without a name the newest one; host/headless/ProgramOptions.h lists the options
//   demo windows FOLDER      a picture of every window; windows/Album.h tells more
#include <cstdio>
#include <exception>
#include <stdexcept>
#include <string>
#include <string_view>

#include "host/headless/ProgramOptions.h"
#include "tools/demo/Demonstrations.h"
#include "tools/demo/windows/Album.h"

namespace tarnwick::demo {
namespace {

// One row of the table below. The maker is a plain function pointer, so the table can be a
// compile-time constant and listing the rows builds no application.
struct Demonstration {
    const char* name;
    const char* about;
    std::shared_ptr<host::Application> (*make)();
};

// The order matters: main() takes the last row when no name is given, so a new demonstration
// belongs at the end. "windows" has no row, because main() handles that word before it looks here.
constexpr Demonstration kDemonstrations[] = {
    {"shell", "screens over screens: forms on their stack, worker threads, errors", MakeShellDemo},
    {"draw", "the drawing context: shapes, mixing, matrices, clipping, at once and collected", MakeDrawDemo},
    {"pictures", "images in parts, mirrored, mixed, as slices and as patterns, at once and collected",
     MakePictureDemo},
    {"text", "mark-up, wrapping, readings, pictographs and balloons, in both languages", MakeTextDemo},
    {"input", "a list, bars, arrows, buttons, windows and the pad, by mouse, wheel and keys", MakeInputDemo},
    {"kit", "windows, menus, dialogs, talks, popups and buttons, in the language of the run", MakeKitDemo},
    {"showroom",
     "every facility in every light and season, building sites and effects; keys 0 to 9, of which 4 "
     "and 6 lead from facility to facility",
     MakeShowroomDemo},
    {"tour", "a tour in every city, and the ticker", MakeTourDemo},
    {"airport", "a furnished airport at work, day after day; keys 0 to 6", MakeAirportDemo},
};

// Returns a reference into the constant table, so main() may keep its address. An unknown name
// doesn't return; it throws with the list of names as the message.
const Demonstration& Find(std::string_view name) {
    for (const Demonstration& demonstration : kDemonstrations) {
        if (name == demonstration.name) return demonstration;
    }
    std::string known = "There are these demonstrations:";
    for (const Demonstration& demonstration : kDemonstrations)
        known += std::string("\n  ") + demonstration.name + "  " + demonstration.about;
    throw std::invalid_argument(known + "\n  windows  writes a picture of every window into a folder");
}

}  // namespace
}  // namespace tarnwick::demo

int main(int count, char** arguments) {
    using namespace tarnwick::demo;
    try {
        // The count is tested first, since without arguments arguments[1] is a null pointer, which
        // a string_view must not be compared with.
        if (count > 1 && arguments[1] == std::string_view("windows"))
            return windows::WriteAlbum({arguments + 2, static_cast<size_t>(count - 2)});
        const Demonstration* demonstration = std::end(kDemonstrations) - 1;
        tarnwick::host::ProgramOptions options;
        // Find's exception passes out through this callback, so a mistyped name ends in the
        // handler below, with the list on stderr and status 1.
        options.Read({arguments + 1, static_cast<size_t>(count - 1)},
                     [&](std::string_view name) { demonstration = &Find(name); });
        return options.Run(demonstration->make);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
