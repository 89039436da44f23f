#include "base/teskel/ui/app/ApplicationManager.h"

#include "base/teskel/ui/image/Image.h"
#include "base/teskel/ui/resource/ResourceManager.h"
#include "base/teskel/ui/sound/SoundPlayer.h"

namespace tarnwick::velto::teskel::ui {
namespace {

template <class T>
void DisposeNewestFirst(const std::vector<Ref<T>>& all) {
    for (auto one = all.rbegin(); one != all.rend(); ++one)
        (*one)->Dispose();
}

}  // namespace

void ApplicationManager::ReleaseAllResource() {
    SoundPlayer::GetInstance().StopAll();
    DisposeNewestFirst(ResourceManager::All());
    DisposeNewestFirst(Image::All());
}

}  // namespace tarnwick::velto::teskel::ui
