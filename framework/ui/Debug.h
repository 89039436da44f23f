// Switches that a developer sets by hand to see what the framework does.
#pragma once

#include "base/Ref.h"

namespace tarnwick::velto::framework::ui {

class Debug {
public:
    static inline bool Script = false;  // logs each line of a script and each property that a formula asks
    static inline bool Route = false;   // logs a map of each route that is found
    static inline bool Door = false;    // the map shows the doors of its buildings
    static inline Ref<Object> DebugObject;  // an agent whose routes are logged although `Route` is off
};

}  // namespace tarnwick::velto::framework::ui
