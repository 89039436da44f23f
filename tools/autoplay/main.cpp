// A player for tests. It runs the real game without a window and as fast as it goes; Options.h tells how to
// call it. The status is 1 when an error was caught or anything got stuck, and 2 after wrong use.
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <stdexcept>

#include "game/trial/ScratchData.h"
#include "host/ExitStatus.h"
#include "tools/autoplay/Run.h"

namespace tarnwick::autoplay {
namespace {

std::unique_ptr<Player> MakePlayer(const Options& options) {
    if (options.player == "idle") return MakeIdle();
    if (options.player == "monkey") return MakeMonkey(options.seed);
    if (options.player == "good") return MakeGood();
    throw std::invalid_argument(Options::kUsage);
}

int Play(const Options& options) {
    const std::unique_ptr<Player> player = MakePlayer(options);
    std::optional<trial::ScratchData> data;
    if (!std::getenv("TARNWICK_DATA")) data.emplace();
    if (!options.shots.empty()) std::filesystem::create_directories(options.shots);
    return Run(options, *player).Play() ? 0 : 1;
}

}  // namespace
}  // namespace tarnwick::autoplay

int main(int count, char** arguments) {
    using namespace tarnwick::autoplay;
    try {
        return Play(Options({arguments + 1, static_cast<size_t>(count - 1)}));
    } catch (const std::invalid_argument& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 2;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return tarnwick::host::ExitStatus::AfterErrors();
    }
}
