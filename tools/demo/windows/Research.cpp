#include "tools/demo/windows/Scene.h"

namespace tarnwick::demo::windows {

Scenes ResearchScenes() {
    return {};
}

}  // namespace tarnwick::demo::windows
