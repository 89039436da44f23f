#include "base/teskel/util/diagnostics/TeskelUtil.h"

#include <algorithm>
#include <charconv>

#include "base/Exception.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "host/device/Device.h"
#include "host/loop/Application.h"

namespace tarnwick::velto::teskel::util {

namespace {

// The numbers at the start of a version text, without what may follow them.
std::vector<int32_t> NumbersOf(const String& version) {
    std::vector<int32_t> numbers;
    const std::string text = version.Trim().ToUtf8();
    const char* const end = text.data() + std::min(text.find_first_not_of("0123456789."), text.size());
    for (const char* at = text.data(); at <= end; at++) {
        const auto [next, error] = std::from_chars(at, end, numbers.emplace_back());
        if (error != std::errc()) throw FormatException(version + u" is no version");
        at = next;  // at a dot or the end
    }
    return numbers;
}

}  // namespace

bool TeskelUtil::CheckTeskelVersion(const String& version) {
    // The engine's version never changes, so any thread may ask for it.
    const auto engine = NumbersOf(String::FromUtf8(host::Device::Current().EngineVersion()));
    const auto asked = NumbersOf(version);
    for (size_t i = 0; i < std::min(engine.size(), asked.size()); i++) {
        if (engine[i] != asked[i]) return engine[i] > asked[i];
    }
    return true;
}

void TeskelUtil::CaptureScreenshot(const String& path) {
    Log::Info(u"FrameLoop::SaveShot " + path);
    host::FrameLoop::SaveShot(path.ToUtf8());
}

}  // namespace tarnwick::velto::teskel::util
