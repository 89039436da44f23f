// How the classes of this folder reach the device.
#pragma once

#include "base/String.h"
#include "base/teskel/ui/app/UiThread.h"
#include "host/device/Device.h"

namespace tarnwick::velto::teskel::native {

// What `question` answers on the UI thread, given the device.
template <class Question>
auto Ask(Question question) {
    return ui::UiThread::RunOnUiThread([&] { return question(host::Device::Current()); });
}

// Most questions are the device's own: Ask(&host::Device::IsTablet).
template <class Result, class... Parameters, class... Arguments>
Result Ask(Result (host::Device::*question)(Parameters...), const Arguments&... arguments) {
    return Ask([&](host::Device& device) { return (device.*question)(arguments...); });
}

inline String OrNull(const std::optional<std::string>& text) {
    return text ? String::FromUtf8(*text) : nullptr;
}

}  // namespace tarnwick::velto::teskel::native
