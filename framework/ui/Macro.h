// Shorthand for work that a loading or saving thread hands to the UI thread and waits for.
#pragma once

#include "base/teskel/ui/app/UiThread.h"

namespace tarnwick::velto::framework::ui {

class Macro {
public:
    // Its result is returned and its error raised here.
    template <class Method>
    static auto Run(Method start) {
        return teskel::ui::UiThread::RunOnUiThread(std::move(start));
    }
};

}  // namespace tarnwick::velto::framework::ui
