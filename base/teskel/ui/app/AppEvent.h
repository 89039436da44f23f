// What happens to the application as a whole, as forms are told of it.
#pragma once

#include <vector>

#include "base/Value.h"

namespace tarnwick::velto::teskel::ui {

enum class AppEventType { Hidden, Sleep, Browser, Exit, Resume };

struct AppEvent {
    AppEventType Type;
    std::vector<Value> Args;  // Browser: the address
};

}  // namespace tarnwick::velto::teskel::ui
