/*
 * Answers questions about the computer and opens pages and folders on a Linux desktop. Language,
 * country and time zone are worked out afresh at each call from environment variables, with fixed
 * values to fall back on. Callers reach the object through Current(), which prefers an installed
 * device to the built-in one.
 */
#include "host/device/Device.h"

#include <malloc.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <thread>

#include "host/Clock.h"
#include "host/Log.h"

extern char** environ;

namespace tarnwick::host {
namespace {

// Not owned: whoever installs a device must keep it alive until another, or null, is installed.
// Null brings back the desktop's own.
Device* installedDevice = nullptr;

// The value of the first of these variables that isn't empty.
std::string Environment(std::initializer_list<const char*> names) {
    for (const char* name : names) {
        const char* value = std::getenv(name);
        if (value && *value) return value;
    }
    return "";
}

// "de_AT" of "de_AT.UTF-8@euro:de:en".
std::string Locale() {
    std::string locale = Environment({"TARNWICK_LANGUAGE", "LANGUAGE", "LC_ALL", "LC_MESSAGES", "LANG"});
    locale = locale.substr(0, locale.find_first_of(".@:"));
    // The ending is cut off first, so "C.UTF-8" counts as "C" and becomes "en_US" too.
    return locale.empty() || locale == "C" || locale == "POSIX" ? "en_US" : locale;
}

// TZ and the system's link both may name a zone's file.
std::string SystemZone() {
    constexpr std::string_view kFolder = "zoneinfo/";
    std::error_code none;
    std::string zone = Environment({"TZ"});
    // A leading colon is allowed in TZ and is not part of the name.
    if (zone.starts_with(':')) zone.erase(0, 1);
    if (zone.empty()) zone = "/etc/localtime";
    // A path that already contains the folder needs no look at the link. If the link can't be
    // read, the error code keeps this from throwing and the zone becomes empty, which ends as
    // "UTC".
    if (zone.find(kFolder) == std::string::npos && zone.starts_with('/'))
        zone = std::filesystem::read_symlink(zone, none);
    // "/usr/share/zoneinfo/Europe/Vienna" becomes "Europe/Vienna". A plain name from TZ stays as
    // it is.
    if (const size_t at = zone.rfind(kFolder); at != std::string::npos) zone.erase(0, at + kFolder.size());
    return zone.empty() ? "UTC" : zone;
}

// `what` is passed to the program as one argument, never as part of a command line.
bool OpenWithDesktop(std::string what) {
    // The argument list needs writable characters, which is why both texts are strings of this
    // function's own.
    std::string opener = "xdg-open";
    char* const arguments[] = {opener.data(), what.data(), nullptr};
    pid_t child = 0;
    if (::posix_spawnp(&child, opener.c_str(), nullptr, nullptr, arguments, environ) != 0) return false;
    // Somebody must wait for the child or it would remain as a zombie. A thread does it so that
    // the caller isn't held up; true therefore means that the opener was started, not that it
    // succeeded.
    std::thread([child] { ::waitpid(child, nullptr, 0); }).detach();
    return true;
}

}  // namespace

bool IsWebAddress(const std::string& address) {
    const bool web = address.starts_with("http://") || address.starts_with("https://");
    // Compared as unsigned, since bytes of UTF-8 above 127 may be negative as char and would fail
    // the test against the space.
    return web && std::all_of(address.begin(), address.end(),
                              [](char c) { return static_cast<unsigned char>(c) > ' ' && c != 0x7F; });
}

Device& Device::Current() {
    static Device desktop;
    return installedDevice ? *installedDevice : desktop;
}

void Device::Install(Device* device) {
    installedDevice = device;
}

std::string Device::ComputerName() {
    // The last byte is kept out of the call and stays zero, so a name that is cut off still ends.
    std::array<char, 256> name{};
    ::gethostname(name.data(), name.size() - 1);
    return name.data();
}

std::string Device::Language() {
    const std::string locale = Locale();
    return locale.substr(0, locale.find_first_of("-_"));
}

std::string Device::Country() {
    const std::string locale = Locale();
    const size_t separator = locale.find_first_of("-_");
    // "de_AT" gives "AT"; a locale of a language alone, such as "de", gives an empty country.
    return separator == std::string::npos ? "" : locale.substr(separator + 1);
}

std::string Device::TimeZone() {
    const std::string zone = Environment({"TARNWICK_ZONE"});
    return zone.empty() ? SystemZone() : zone;
}

std::string Device::WebPreview() {
    return Environment({"TARNWICK_PREVIEW"});
}

int64_t Device::HeapSize() {
    const auto heap = ::mallinfo2();
    return static_cast<int64_t>(heap.arena + heap.hblkhd);
}

int64_t Device::UsedHeap() {
    const auto heap = ::mallinfo2();
    // Blocks that malloc maps on their own count in full here and in HeapSize(), so the two differ
    // by what is free in the arena.
    return static_cast<int64_t>(heap.uordblks + heap.hblkhd);
}

int64_t Device::ClockTime() {
    return Clock::UtcMillis();
}

void Device::ShowToast(std::string_view text) {
    LogLine(text);
}

bool Device::OpenAddress(const std::string& address) {
    const std::string page = address.substr(0, address.find('?'));  // the part after "?" may contain secrets
    if (!IsWebAddress(address)) {
        LogLine("Not an address for a browser: " + page);
        return false;
    }
    if (OpenWithDesktop(address)) return true;
    LogLine("No browser for " + page);
    return false;
}

bool Device::OpenFolder(const std::string& path) {
    std::error_code none;
    // An absolute path begins with a slash, so the opener can't take a folder named "-x" for an
    // option.
    return std::filesystem::is_directory(path, none) && OpenWithDesktop(std::filesystem::absolute(path));
}

}  // namespace tarnwick::host
