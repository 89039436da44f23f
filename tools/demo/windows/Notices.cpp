#include "tools/demo/windows/Scene.h"

namespace tarnwick::demo::windows {

Scenes NoticeScenes() {
    return {};
}

}  // namespace tarnwick::demo::windows
