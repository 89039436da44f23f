#include "tools/demo/windows/Scene.h"

namespace tarnwick::demo::windows {

Scenes CityScenes() {
    return {};
}

}  // namespace tarnwick::demo::windows
