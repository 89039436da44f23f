#include "tools/demo/windows/Scene.h"

namespace tarnwick::demo::windows {

Scenes ResultScenes() {
    return {};
}

}  // namespace tarnwick::demo::windows
