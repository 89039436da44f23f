#include "tools/demo/windows/Scene.h"

namespace tarnwick::demo::windows {

Scenes FlightScenes() {
    return {};
}

}  // namespace tarnwick::demo::windows
