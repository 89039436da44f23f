#include "tools/demo/windows/Scene.h"

namespace tarnwick::demo::windows {

Scenes FacilityScenes() {
    return {};
}

}  // namespace tarnwick::demo::windows
