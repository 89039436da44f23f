#include "tools/demo/windows/Scene.h"

namespace tarnwick::demo::windows {

Scenes RequestScenes() {
    return {};
}

}  // namespace tarnwick::demo::windows
