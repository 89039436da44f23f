#include "tools/demo/windows/Scene.h"

namespace tarnwick::demo::windows {

Scenes GoodsScenes() {
    return {};
}

}  // namespace tarnwick::demo::windows
