/*
 * Reads the clock and the device's model, and checks ranges for the Arraycopy between arrays of
 * one type. That copy has both its ranges checked before the first element moves, and passes a
 * length of -1 for a null array.
 */
#include "base/java/lang/JSystem.h"

#include "base/teskel/ui/app/IApplication.h"
#include "host/Clock.h"
#include "host/device/Device.h"

namespace tarnwick::java::lang {

using velto::teskel::ui::IApplication;

int64_t JSystem::CurrentTimeMillis() {
    return host::Clock::UtcMillis();
}

String JSystem::GetProperty(const String& key) {
    if (key != u"Platform" && key != u"microedition.platform") return nullptr;
    return IApplication::RunOnUiThread([] { return String::FromUtf8(host::Device::Current().Model()); });
}

void JSystem::CheckRange(int32_t arrayLength, int32_t position, int32_t length) {
    if (arrayLength < 0) throw ArgumentException(u"no array to copy");
    // The subtraction can't overflow, as both numbers are known to be non-negative here, whereas
    // position + length could. With 10 elements, position 8 and length 3 fail because 8 > 7.
    if (position < 0 || length < 0 || position > arrayLength - length) {
        throw ArgumentException(String::Of(length) + u" elements from " + String::Of(position) +
                                u" in an array of " + String::Of(arrayLength));
    }
}

}  // namespace tarnwick::java::lang
