#include "tools/demo/windows/Scene.h"

namespace tarnwick::demo::windows {

Scenes AirportScenes() {
    return {};
}

}  // namespace tarnwick::demo::windows
