/*
 * Turns command-line words into settings and runs the application with them. Read fills the fields
 * and throws on wrong use; Run then either hands over to HeadlessRun or opens a window, runs the
 * loop and ends the process itself. Both ways compare the error count before and after to choose
 * the status.
 */
#include "host/headless/ProgramOptions.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <thread>

#include "host/Errors.h"
#include "host/ExitStatus.h"
#include "host/sound/Sound.h"

namespace tarnwick::host {
namespace {

constexpr int32_t kLongestSide = 8192;

int32_t ReadNumber(std::string_view text, int32_t least, int32_t most = INT32_MAX) {
    int32_t number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // from_chars stops at the first character that doesn't fit, so the check of end refuses "12x".
    // A number too large for int32_t sets error.
    if (error != std::errc() || end != text.data() + text.size() || number < least || number > most) {
        throw std::invalid_argument("\"" + std::string(text) + "\" should be a number from " +
                                    std::to_string(least) + " to " + std::to_string(most));
    }
    return number;
}

std::unique_ptr<Display> OpenWindow(int32_t width, int32_t height, bool maximised) {
    try {
        return Display::OpenWindow(width, height, "Tarnwick", maximised);
    } catch (const std::runtime_error& error) {
        // The same kind of exception goes on, with a hint added for machines where no window can
        // be opened.
        throw std::runtime_error(std::string(error.what()) +
                                 "\nWith --headless --shot OUT.png there is a picture instead.");
    }
}

// All is saved and every worker has ended. The system takes the window and the driver's dozens of threads in
// one go; to let them end one by one would keep the player of a busy machine waiting for a second or more.
[[noreturn]] void EndProcess(int status) {
    constexpr std::chrono::milliseconds kDeviceAhead(150);
    SoundSource::SetHeard(false);  // the music is cut off, which clicks unless the device is silent by then
    std::this_thread::sleep_for(kDeviceAhead);
    // _Exit runs no destructors and need not flush open streams, so buffered output is written
    // here.
    std::fflush(nullptr);
    std::_Exit(status);
}

}  // namespace

bool IsOption(std::string_view word) {
    // A lone "-" and "-5" are no options, "-x" is. The cast is needed because isdigit is undefined
    // for negative char values.
    return word.size() > 1 && word[0] == '-' && !std::isdigit(static_cast<unsigned char>(word[1]));
}

void ProgramOptions::Read(std::span<char*> arguments, const std::function<void(std::string_view)>& other) {
    std::string_view needsHeadless;
    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string_view argument = arguments[i];
        // Moves i on to the next word, so each option may call it only once. For "--shot --seed 3"
        // it throws "--shot of what?", because an option can't be a value.
        const auto value = [&]() -> std::string_view {
            if (++i == arguments.size() || !*arguments[i] || IsOption(arguments[i]))
                throw std::invalid_argument(std::string(argument) + " of what?");
            // Only remembered here and checked after the loop, so that --headless may also come
            // last.
            if (argument != "--size") needsHeadless = argument;
            return arguments[i];
        };
        if (argument == "--headless") {
            headless = true;
        } else if (argument == "--frames") {
            frames = ReadNumber(value(), 1);
        } else if (argument == "--seed") {
            seed = ReadNumber(value(), 0);
        } else if (argument == "--shot") {
            // Made absolute at once, so a later change of the working directory doesn't move the
            // file.
            shot = std::filesystem::absolute(value());
        } else if (argument == "--script") {
            script = std::filesystem::absolute(value());
        } else if (argument == "--size") {
            const std::string_view size = value();
            // For "640x480" cross is 3 and the sides are "640" and "480". Without an x, cross is
            // the length, the height is an empty text, and ReadNumber refuses it.
            const size_t cross = std::min(size.find('x'), size.size());
            width = ReadNumber(size.substr(0, cross), 1, kLongestSide);
            height = ReadNumber(size.substr(std::min(cross + 1, size.size())), 1, kLongestSide);
            maximised = false;
        } else {
            other(argument);
        }
    }
    if (!headless && !needsHeadless.empty())
        throw std::invalid_argument(std::string(needsHeadless) + " goes with --headless");
}

int ProgramOptions::Run(const std::function<std::shared_ptr<Application>()>& make) const {
    // Named in full because this Run hides the one of the base, and a plain call would come back
    // here.
    if (headless) return HeadlessRun::Run(make);
    const int64_t errorsBefore = Errors::Count();
    const std::unique_ptr<Display> window = OpenWindow(width, height, maximised);
    // The loop is a temporary and is gone at the end of this statement, before the errors are
    // counted. The window isn't destroyed, because EndProcess never returns.
    FrameLoop(make(), *window).Run();
    EndProcess(Errors::Count() > errorsBefore ? ExitStatus::AfterErrors() : 0);
}

}  // namespace tarnwick::host
