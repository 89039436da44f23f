#include "base/teskel/form/QuitQuestion.h"

#include <utility>

#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/form/UnaskedForms.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/app/SaveRecorderBase.h"
#include "base/teskel/util/text/Language.h"
#include "host/Clock.h"

namespace tarnwick::velto::teskel::form {
namespace {

using ui::Dialog;
using util::Language;

String Question(const String& loss) {
    const String question = Language::TranslateText(u"ゲームを終了します");
    return loss.IsNull() ? question : loss + u"\n" + question;
}

std::weak_ptr<QuitQuestion> open;
int64_t openedAt = 0;

}  // namespace

bool QuitQuestion::HasJustComeUp() {
    return !open.expired() && host::Clock::Ticks() - openedAt < host::Clock::kTicksPerSecond;
}

void QuitQuestion::SaveAndQuit(std::function<void()> quit) {
    const bool insists = !open.expired();  // the save closes it, like any window
    if (ui::IApplication* application = ui::IApplication::GetCurrentApp()) application->OnEnding();
    ui::SaveRecorderBase* saves = ui::SaveRecorderBase::GetInstance();
    const String loss = saves ? saves->TakeLoss() : nullptr;
    if (loss.IsNull() || insists) return quit();
    // By then he may have made room.
    const auto question = New<QuitQuestion>(loss, [quit = std::move(quit)] { SaveAndQuit(quit); });
    open = question.Shared();
    openedAt = host::Clock::Ticks();
    UnaskedForms::Add(*question);  // its "Yes" lies where the player may just have clicked on another
    FormManagerBase::GetInstance()->Push(question);
}

QuitQuestion::QuitQuestion(const String& loss, std::function<void()> quit)
    : DialogForm(Dialog::DIALOG_YESNO, Language::TranslateText(u"確認"), Question(loss), nullptr),
      quit_(std::move(quit)) {}

bool QuitQuestion::Init() {
    constexpr int32_t kNo = 1;
    DialogForm::Init();
    select_ = kNo;
    return true;
}

bool QuitQuestion::Finish() {
    DialogForm::Finish();
    if (std::exchange(result_, 0) == Dialog::BUTTON_YES) quit_();  // this may come here again
    return true;
}

}  // namespace tarnwick::velto::teskel::form
