#include "base/java/lang/JRuntime.h"

#include <cstdlib>

#include "base/java/native/JavaPlugin.h"
#include "base/teskel/ui/IApplication.h"
#include "host/Thread.h"

namespace tarnwick::java::lang {

using native::JavaPlugin;
using velto::teskel::ui::IApplication;

int64_t JRuntime::FreeMemory() {
    return JavaPlugin::FreeMemory();
}

int64_t JRuntime::TotalMemory() {
    return JavaPlugin::TotalMemory();
}

void JRuntime::Exit(int32_t status) {
    IApplication::RunOnUiThread([status] {
        host::Thread::AbortAll();
        host::Thread::JoinAll(IApplication::ExecuteUIMethods);
        std::exit(status);
    });
}

}  // namespace tarnwick::java::lang
