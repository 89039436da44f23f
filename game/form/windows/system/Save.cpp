// Saves the game, and tells how it went. The player sees the box before the work begins.
#include "base/teskel/form/UnaskedForms.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "framework/component/MessageDialogComponent.h"
#include "framework/surface/TouchEffectManager.h"
#include "game/form/windows/WindowKind.h"
#include "game/savedata/SaveManager.h"

namespace tarnwick::form::save {
namespace {

using velto::framework::component::MessageDialogComponent;
using velto::teskel::form::UnaskedForms;

enum Progress { kOpened, kShown, kDone };

struct State {
    Progress progress = kOpened;
};

String Save(SubForm& w) try {
    AppData::SaveGame();
    return u"ゲームセーブ完了";
} catch (const std::exception& error) {
    velto::teskel::util::Log::Survived(u"saving the game", error);
    UnaskedForms::Add(w);  // or a hasty press, which expects success, would close the box unread
    return SubForm::LT(u"セーブに失敗しました") + u"\n" + savedata::SaveManager::ReasonOf(error);
}

void Prepare(SubForm& w) {
    const auto box = w.AddComponent(New<MessageDialogComponent>(u"dialog"));
    box->SetText(u"ゲームセーブ中");
    box->ShowButtons = false;
}

void Update(SubForm& w, State& state) {
    const auto box = w.GetComponent<MessageDialogComponent>();
    if (state.progress == kOpened) {
        velto::framework::surface::TouchEffectManager::GetInstance().Clear();
        state.progress = kShown;
    } else if (state.progress == kShown) {
        box->SetText(Save(w));
        box->ShowButtons = true;
        state.progress = kDone;
    } else if (Soft::MODORU || box->DecidedIndex != -1) {
        w.Close();
    }
}

// There is no "Back" before the game is saved, because the player wouldn't be told if saving failed.
void ChooseSoftKeys(const SubForm&, const State& state, SoftKeys keys) {
    if (state.progress != kDone) keys.right = Soft::NONE.Id;
}

}  // namespace

extern constexpr WindowKind kWindow{
    .prepare = Prepare, .update = WithState<Update>, .softKeys = WithState<ChooseSoftKeys>};

}  // namespace tarnwick::form::save
