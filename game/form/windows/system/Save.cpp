// Saves the game, and tells how it went. saveState_ lets the player see the box before the work begins.
#include "base/teskel/util/diagnostics/Log.h"
#include "framework/component/MessageDialogComponent.h"
#include "framework/surface/TouchEffectManager.h"
#include "game/form/windows/WindowKind.h"
#include "game/savedata/SaveManager.h"

namespace tarnwick::form::save {
namespace {

using velto::framework::component::MessageDialogComponent;

constexpr int32_t kOpened = 0, kShown = 1, kDone = 2;

String Save() try {
    AppData::SaveGame();
    return u"ゲームセーブ完了";
} catch (const std::exception& error) {
    velto::teskel::util::Log::Survived(u"saving the game", error);
    return SubForm::LT(u"セーブに失敗しました") + u"\n" + savedata::SaveManager::ReasonOf(error);
}

void Prepare(SubForm& w) {
    const auto box = w.AddComponent(New<MessageDialogComponent>(u"dialog"));
    box->SetText(u"ゲームセーブ中");
    box->ShowButtons = false;
}

void Update(SubForm& w) {
    const auto box = w.GetComponent<MessageDialogComponent>();
    if (w.saveState_ == kOpened) {
        velto::framework::surface::TouchEffectManager::GetInstance().Clear();
        w.saveState_ = kShown;
    } else if (w.saveState_ == kShown) {
        box->SetText(Save());
        box->ShowButtons = true;
        w.saveState_ = kDone;
    } else if (Soft::MODORU || box->DecidedIndex != -1) {
        w.Pop();
    }
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = Prepare, .update = Update};

}  // namespace tarnwick::form::save
