#include "tools/demo/windows/Scene.h"

namespace tarnwick::demo::windows {

Scenes CustomerScenes() {
    return {};
}

}  // namespace tarnwick::demo::windows
