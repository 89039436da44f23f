#include "tools/demo/windows/Scene.h"

namespace tarnwick::demo::windows {

Scenes FairScenes() {
    return {};
}

}  // namespace tarnwick::demo::windows
