#include "tools/demo/windows/Scene.h"

namespace tarnwick::demo::windows {

Scenes ItemScenes() {
    return {};
}

}  // namespace tarnwick::demo::windows
