/*
 * Answers questions about the device: language, country, time zone and memory, all read on the UI
 * thread whichever thread asks. Language, country and zone are kept together in `place`, guarded
 * by `mutex`; the first question fills it through Init, and a later call of Init reads the device
 * anew. UTC offsets come from a constant table instead.
 */
#include "base/java/native/JavaPlugin.h"

#include <mutex>
#include <optional>

#include "base/teskel/ui/app/IApplication.h"
#include "host/device/Device.h"

namespace tarnwick::java::native {
namespace {

using velto::teskel::ui::IApplication;

constexpr int32_t kMillisPerMinute = 60'000;

struct Zones {
    int32_t minutes;
    std::string_view names;  // each between two spaces
};
constexpr Zones kZones[] = {
#include "base/java/native/ZoneTable.inc"
};

struct Place {
    JavaPlugin::Locale locale;
    String zone;
};

std::mutex mutex;
std::optional<Place> place;

Place ReadDevice() {
    host::Device& device = host::Device::Current();
    return {{String::FromUtf8(device.Language()), String::FromUtf8(device.Country())},
            String::FromUtf8(device.TimeZone())};
}

Place CurrentPlace() {
    {
        const std::lock_guard lock(mutex);
        if (place) return *place;
    }
    // Init takes the mutex itself, and std::mutex can't be locked twice by one thread, so the lock
    // above must be gone by now. Two threads may both get here; the later write stays. Nothing
    // empties `place` again, so the read below finds a value.
    JavaPlugin::Init();
    const std::lock_guard lock(mutex);
    return *place;
}

}  // namespace

void JavaPlugin::Init() {
    // Asked without the lock, because the UI thread may be asking for the same at this moment.
    Place current = IApplication::RunOnUiThread(ReadDevice);
    const std::lock_guard lock(mutex);
    place = std::move(current);
}

JavaPlugin::Locale JavaPlugin::GetDefaultLocale() {
    return CurrentPlace().locale;
}

String JavaPlugin::GetDefaultTimeZone() {
    return CurrentPlace().zone;
}

int32_t JavaPlugin::GetUtcOffset(const String& timezone) {
    // The spaces keep a name from matching a part of a longer one: " GMT " is not found in "
    // Etc/GMT ". The first row that holds the name wins, and an unknown name gives 0, the same as
    // UTC.
    const std::string name = " " + timezone.ToUtf8() + " ";
    for (const Zones& zones : kZones)
        if (zones.names.find(name) != std::string_view::npos) return zones.minutes * kMillisPerMinute;
    return 0;
}

int64_t JavaPlugin::FreeMemory() {
    return IApplication::RunOnUiThread([] {
        host::Device& device = host::Device::Current();
        return device.HeapSize() - device.UsedHeap();
    });
}

int64_t JavaPlugin::TotalMemory() {
    return IApplication::RunOnUiThread([] { return host::Device::Current().HeapSize(); });
}

}  // namespace tarnwick::java::native
