/*
 * Holds a starting thread behind an error dialog until the player has closed it. The form is
 * opened and then polled through calls to the UI thread, so the caller has to be another thread
 * that may block.
 */
#include "base/teskel/ui/input/XboxManager.h"

#include <cstdio>

#include "base/teskel/form/DialogForm.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/ui/app/Dialog.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/util/text/Language.h"

namespace tarnwick::velto::teskel::ui {

void XboxManager::ShowErrorDialog(const String& title, int32_t code) {
    constexpr int32_t kPollMillis = 50, kPauseMillis = 1000;
    char hex[16];
    // As unsigned, -1 prints as a blank and ffffffff: nine characters and the end mark, which fit.
    std::snprintf(hex, sizeof hex, " %x", static_cast<uint32_t>(code));
    const bool japanese = util::Language::Japanese();
    const Ref<form::FormBase> dialog = IApplication::RunOnUiThread([&] {
        // Start and Top share one call, so that no other work of the UI thread can put a form on
        // top before this one is fetched.
        form::DialogForm::Start(Dialog::DIALOG_INFO, title + String::FromUtf8(hex),
                                japanese ? String(u"起動に失敗しました") : String(u"Startup failed."),
                                japanese ? String(u"再試行") : String(u"Retry"));
        return form::FormManagerBase::Top();
    });
    IApplication::Wait([&] { return IApplication::RunOnUiThread([&] { return !dialog->CheckUsable(); }); },
                       kPollMillis, 0);
    IApplication::Sleep(kPauseMillis);
}

}  // namespace tarnwick::velto::teskel::ui
