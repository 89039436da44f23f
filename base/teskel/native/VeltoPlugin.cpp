#include "base/teskel/native/VeltoPlugin.h"

#include "base/teskel/ui/IApplication.h"
#include "host/Device.h"

namespace tarnwick::velto::teskel::native {

using ui::IApplication;

String VeltoPlugin::GetReleaseNumber() {
    const std::string release = IApplication::RunOnUiThread([] { return host::Device::Current().Release(); });
    std::string number;
    for (const char c : release)
        if ((c >= '0' && c <= '9') || c == '.') number += c;
    return number.empty() ? String(u"7.0") : String::FromUtf8(number);
}

bool VeltoPlugin::SetClockTime(int64_t time, int32_t precision) {
    return IApplication::RunOnUiThread([=] { return host::Device::Current().SetClockTime(time, precision); });
}

int64_t VeltoPlugin::GetClockTime() {
    return IApplication::RunOnUiThread([] { return host::Device::Current().ClockTime(); });
}

}  // namespace tarnwick::velto::teskel::native
