#include "tools/demo/windows/Scene.h"

namespace tarnwick::demo::windows {

Scenes ShopScenes() {
    return {};
}

}  // namespace tarnwick::demo::windows
