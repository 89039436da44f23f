#include "base/java/lang/JRuntime.h"

#include <cstdlib>

#include "base/java/lang/JThread.h"
#include "base/java/native/JavaPlugin.h"
#include "base/teskel/ui/app/IApplication.h"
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
    const auto end = [status] {
        host::Thread::AbortAll();
        host::Thread::JoinAll(IApplication::ExecuteUIMethods);
        std::exit(status);
    };
    // This doesn't wait for the UI thread, because the UI thread waits for all workers, including this one.
    IApplication::RunOnUiThread(end, false);
    for (;;)
        JThread::Sleep(1000);
}

}  // namespace tarnwick::java::lang
