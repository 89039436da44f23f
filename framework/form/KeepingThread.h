// A worker for a form. The player may close the form meanwhile, so what the work needs is kept until it ends,
// and is let go of on the UI thread, where pictures belong.
#pragma once

#include "base/Finally.h"
#include "base/java/lang/JThread.h"
#include "base/teskel/ui/app/UiThread.h"

namespace tarnwick::velto::framework::form {

inline void StartKeepingThread(std::vector<Ref<Object>> needed, std::function<void()> work) {
    const auto kept = std::make_shared<std::vector<Ref<Object>>>(std::move(needed));
    java::lang::JThread([kept, work] {
        const Finally release([&] { teskel::ui::UiThread::RunOnUiThread([kept] { kept->clear(); }, false); });
        work();
    }).Start();
}

}  // namespace tarnwick::velto::framework::form
