/*
 * Gives the desktop's answers where a constant won't do, from the environment, the standard
 * library and the programs installed. Callers reach them through Current(), which prefers an
 * installed device to the desktop one it builds on first use. Install() keeps only the pointer, so
 * the caller owns its device and must install null before destroying it.
 */
#include "host/Device.h"

#include <spawn.h>
#include <sys/wait.h>

#include <algorithm>
#include <cstdlib>
#include <thread>

#include "host/Clock.h"
#include "host/Log.h"

extern char** environ;

namespace tarnwick::host {
namespace {

Device* installed = nullptr;

std::string EnvironmentOr(const char* name, const char* missing) {
    const char* value = std::getenv(name);
    return value && *value ? value : missing;
}

bool IsWebAddress(const std::string& address) {
    const bool web = address.starts_with("http://") || address.starts_with("https://");
    // The cast keeps bytes of 0x80 and above, negative in a signed char, from passing for control
    // characters.
    return web && std::all_of(address.begin(), address.end(),
                              [](char c) { return static_cast<unsigned char>(c) > ' ' && c != 0x7F; });
}

}  // namespace

Device& Device::Current() {
    static Device desktop;
    return installed ? *installed : desktop;
}

void Device::Install(Device* device) {
    installed = device;
}

int32_t Device::ProcessorCount() {
    // hardware_concurrency() may return 0 when it can't tell.
    return static_cast<int32_t>(std::max(1u, std::thread::hardware_concurrency()));
}

std::string Device::Language() {
    const std::string locale = EnvironmentOr("TARNWICK_LANGUAGE", "ja-JP");
    // "en-GB" gives "en"; without a separator, npos makes substr take the whole.
    return locale.substr(0, locale.find_first_of("-_"));
}

std::string Device::Country() {
    const std::string locale = EnvironmentOr("TARNWICK_LANGUAGE", "ja-JP");
    const size_t separator = locale.find_first_of("-_");
    return separator == std::string::npos ? "" : locale.substr(separator + 1);
}

std::string Device::TimeZone() {
    return EnvironmentOr("TARNWICK_ZONE", "Asia/Tokyo");
}

int64_t Device::ClockTime() {
    return Clock::UtcMillis();
}

void Device::ShowToast(std::string_view text) {
    LogLine(text);
}

// The address is one argument of the opener, never part of a command line.
bool Device::OpenAddress(const std::string& address) {
    if (!IsWebAddress(address)) {
        LogLine("Not an address for a browser: " + address);
        return false;
    }
    std::string opener = "xdg-open";
    std::string argument = address;
    char* const arguments[] = {opener.data(), argument.data(), nullptr};
    pid_t child = 0;
    if (::posix_spawnp(&child, opener.c_str(), nullptr, nullptr, arguments, environ) != 0) {
        LogLine("No browser for " + address);
        return false;
    }
    // Somebody must wait for the child, or it stays a zombie; this thread does, without holding up
    // the caller.
    std::thread([child] { ::waitpid(child, nullptr, 0); }).detach();
    return true;
}

}  // namespace tarnwick::host
