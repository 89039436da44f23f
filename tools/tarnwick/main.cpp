// The game. Everything else begins in game/main/Main.h.
#include "game/main/Main.h"

#include <cstdio>
#include <iostream>
#include <stdexcept>
#include <utility>

#include "framework/mono/VeltoEngineInterface.h"
#include "game/cfg/MyConfig.h"
#include "host/headless/ProgramOptions.h"

namespace tarnwick {
namespace {

constexpr int kFailed = 1, kWrongUse = 2;

void PrintUsage(std::ostream& out) {
    out << "Usage: tarnwick [OPTIONS]\n"
           "  --help            tells this\n"
           "  --version         tells the version\n"
        << host::ProgramOptions::kHelp
        << "Environment:\n"
           "  TARNWICK_DATA     the folder of saves and settings\n"
           "  TARNWICK_LANGUAGE ja or en, in place of the system's\n";
}

// The pointer leads to the callbacks but shares the ownership of the whole Main, which therefore
// lives for as long as the host holds on to them.
std::shared_ptr<host::Application> MakeGame() {
    const auto game = std::make_shared<main::Main>();
    return {game, &game->Callbacks()};
}

int Run(std::span<char*> arguments) {
    bool help = false, version = false;
    host::ProgramOptions options;
    velto::framework::mono::VeltoEngineInterface settings;
    settings.LoadSerializedObjects();
    // Swapping and maximising come before Read, so they only alter the defaults, and what Read
    // takes from the arguments has the last word.
    if (settings.LandscapeGame()) std::swap(options.width, options.height);
    options.maximised = true;
    // The conditional yields the variable itself, so the assignment sets either help or version.
    // Any other word that arrives here ends in main with the usage and kWrongUse.
    options.Read(arguments, [&](std::string_view word) {
        if (word != "--help" && word != "--version")
            throw std::invalid_argument("There is no option " + std::string(word));
        (word == "--help" ? help : version) = true;
    });
    if (help) PrintUsage(std::cout);
    // The version is kept in hundredths: 105 would be printed as 1.05. With both options the usage
    // comes first, and the game isn't started.
    if (version)
        std::printf("Tarnwick %d.%02d\n", cfg::MyConfig::kVersion / 100, cfg::MyConfig::kVersion % 100);
    return help || version ? 0 : options.Run(MakeGame);
}

}  // namespace
}  // namespace tarnwick

int main(int count, char** arguments) {
    try {
        // The handler for invalid_argument has to stand before that for std::exception, its base,
        // which would otherwise catch it.
        return tarnwick::Run({arguments + 1, static_cast<size_t>(count - 1)});
    } catch (const std::invalid_argument& error) {
        std::cerr << error.what() << "\n";
        tarnwick::PrintUsage(std::cerr);
        return tarnwick::kWrongUse;
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\n";
        return tarnwick::kFailed;
    }
}
