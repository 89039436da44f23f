// The framework's own way to the device around the game.
#pragma once

#include "base/teskel/util/diagnostics/Log.h"

namespace tarnwick::velto::framework::native {

class AppPlugin {
public:
    // Opens the composer of the device's mail program. No device here has one.
    static void LaunchMailer(const String& /*subject*/, const String& /*text*/) {
        teskel::util::Log::Info(u"LaunchMailer[Platform Unknown]");
    }
};

}  // namespace tarnwick::velto::framework::native
