/*
 * Runs an application for a fixed number of frames with scripted input and turns the errors on the
 * way into an exit status. Run reads the script, prepares the process-wide device, clock and
 * chance, then steps the loop frame by frame and may save a picture of the last one.
 */
#include "host/headless/HeadlessRun.h"

#include <stdexcept>

#include "host/Clock.h"
#include "host/Errors.h"
#include "host/ExitStatus.h"
#include "host/Log.h"
#include "host/Seed.h"
#include "host/Thread.h"
#include "host/device/Device.h"
#include "host/files/Files.h"
#include "host/input/InputScript.h"

namespace tarnwick::host {
namespace {

constexpr int64_t kFixedDate = 1'767'268'800'000;  // noon of 2026-01-01, UTC

// Opens no browser, because nobody is there to use it.
class UnattendedDevice : public Device {
    bool OpenAddress(const std::string& address) override {
        // Only the part before the question mark is logged: "page?x=1" appears as "page". Without
        // one, find gives npos and the whole address is logged.
        LogLine("No browser for " + address.substr(0, address.find('?')));
        return false;
    }
    bool OpenFolder(const std::string&) override { return false; }
};

InputScript ReadScript(const std::string& path) {
    if (path.empty()) return InputScript("");
    const std::optional<Bytes> text = Files::Read(path);
    if (!text) throw std::invalid_argument("There is no script " + path);
    return InputScript(std::string(text->begin(), text->end()));
}

}  // namespace

void HeadlessRun::PrepareMachine(std::optional<uint64_t> seed) {
    // Static, because the installed pointer is used after this function returns.
    static UnattendedDevice device;
    Device::Install(&device);
    Clock::StartFrameTime();
    Thread::RunInTurns(true);
    if (!seed) return;
    Seed::Set(*seed);
    Clock::SetUtcMillis(kFixedDate);
}

int HeadlessRun::Run(const std::function<std::shared_ptr<Application>()>& make) const {
    InputScript player = ReadScript(script);
    const int64_t errorsBefore = Errors::Count();
    // A picture left by an earlier run would otherwise pass the check for a missing one below.
    if (!shot.empty()) Files::Delete(shot);
    PrepareMachine(seed);
    {
        // Declared before the loop, so it is destroyed after it. The block ends both before the
        // errors are counted, so errors during the teardown count, too.
        const auto display = Display::OpenHeadless(width, height, Display::Pictures::Wanted);
        FrameLoop loop(make(), *display);
        for (int32_t frame = 1; frame <= frames; ++frame) {
            player.NextFrame();
            // Asked for before the last frame runs. If the loop stops sooner, say in frame 10 of
            // 60, this is never reached, and the missing picture is noted as an error.
            if (frame == frames) FrameLoop::SaveShot(shot);
            if (!loop.Frame()) break;
        }
    }
    if (!shot.empty() && !Files::Exists(shot)) Errors::Note("the run", "there is no picture " + shot);
    const int64_t errors = Errors::Count() - errorsBefore;
    if (errors > 0) LogLine("Errors: " + std::to_string(errors));
    return errors > 0 ? ExitStatus::AfterErrors() : 0;
}

}  // namespace tarnwick::host
