#include "tools/demo/windows/Scene.h"

namespace tarnwick::demo::windows {

Scenes AircraftScenes() {
    return {};
}

}  // namespace tarnwick::demo::windows
