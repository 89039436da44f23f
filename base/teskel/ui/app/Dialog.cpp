/*
 * Shows a message or a question either through the device or as a form over the game, as
 * Config::GUI_DIALOG says. ShowNative has the answer when it returns, while Start hands the dialog
 * to a form and keeps it in `open_` until Finish or Abandon takes it out. An answer goes through
 * OpenUrl on either way, which opens the address from the text after Yes or OK.
 */
#include "base/teskel/ui/app/Dialog.h"

#include <utility>

#include "base/common/cfg/Config.h"
#include "base/teskel/form/DialogForm.h"
#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/util/text/Language.h"

namespace tarnwick::velto::teskel::ui {

using common::cfg::Config;
using util::Language;

Dialog::Dialog(int32_t type, const String& title) : type_(type), title_(Language::TranslateText(title)) {}

std::vector<Dialog::Button> Dialog::ButtonsOf(int32_t type, const String& labels) {
    const std::vector<String> given = labels.IsNull() ? std::vector<String>() : labels.Split(u',');
    std::vector<Button> buttons;
    if (type == DIALOG_YESNO || type == DIALOG_YESNOCANCEL) {
        buttons = {{u"はい", BUTTON_YES}, {u"いいえ", BUTTON_NO}};
        if (type == DIALOG_YESNOCANCEL) buttons.push_back({u"中止", BUTTON_CANCEL});
    } else if (given.empty() || (type >= DIALOG_INFO && type <= DIALOG_ERROR)) {
        buttons = {{u"了解", BUTTON_OK}};
    } else {
        for (const String& label : given)
            buttons.push_back({label, static_cast<int32_t>(buttons.size())});
    }
    // Given labels replace the usual ones by position and leave the results alone: "Go,Stay" for
    // DIALOG_YESNO gives Go the result 4 and Stay 8. With "Go" alone, the second button keeps its
    // usual label, translated.
    for (size_t i = 0; i < buttons.size(); i++)
        buttons[i].label = i < given.size() ? given[i] : Language::LT(buttons[i].label);
    return buttons;
}

void Dialog::Tell(const String& title, const String& text, std::function<void()> then, int32_t type) {
    const auto dialog = New<Dialog>(type, title);
    dialog->SetText(text);
    dialog->Show([then = std::move(then)](int32_t) {
        if (then) then();
    });
}

void Dialog::TellError(const String& text, std::function<void()> then) {
    // A tab would make SetText take the rest of the error text for an address.
    Tell(u"ｴﾗｰ", text.Replace(u"\t", u" "), std::move(then), DIALOG_ERROR);
}

void Dialog::Ask(const String& title, const String& text, std::function<void(bool yes)> then) {
    const auto dialog = New<Dialog>(DIALOG_YESNO, title);
    dialog->SetText(text);
    // Backing out counts as a no. `then` is called without a test, so it must not be empty.
    dialog->Show([then = std::move(then)](int32_t answer) { then(answer == BUTTON_YES); });
}

void Dialog::SetText(const String& text) {
    const std::vector<String> parts = text.Split(u'\t');
    msg_ = Language::TranslateText(parts[0]).Replace(u"<br>", u"\n");
    url_ = parts.size() > 1 ? parts[1] : String();
}

int32_t Dialog::ShowSelection() {
    onFinishMethod_ = nullptr;
    if (!Config::GUI_DIALOG) return ShowNative();
    Start();
    return -1;
}

void Dialog::Show(OnFinishMethod onFinish) {
    if (!Config::GUI_DIALOG) return onFinish(ShowNative());
    onFinishMethod_ = std::move(onFinish);
    Start();
}

int32_t Dialog::ShowNative() {
    const int32_t result = native::VeltoPlugin::ShowDialog(type_, title_, msg_, Labels());
    OpenUrl(result);
    Canvas::GetInstance().ClearKeyBuffer();
    return result;
}

void Dialog::Start() {
    form::DialogForm::Start(type_, title_, msg_, Labels(), RefTo(this));
    open_.push_back(RefTo(this));
}

void Dialog::Finish(int32_t result) {
    // `open_` may hold the last reference, and Abandon drops it; `self` keeps the dialog alive for
    // the callback. As it has left `open_` by then, a second Finish does nothing.
    const Ref<Dialog> self = RefTo(this);
    if (!Abandon()) return;
    if (onFinishMethod_) onFinishMethod_(result);
    OpenUrl(result);
}

bool Dialog::Abandon() {
    return std::erase(open_, RefTo(this)) > 0;
}

void Dialog::OpenUrl(int32_t result) const {
    if (!url_.IsNull() && (result == BUTTON_YES || result == BUTTON_OK))
        Canvas::GetInstance().OpenBrowser(url_);
}

String Dialog::Labels() const {
    if (cmds_.empty()) return nullptr;
    String labels = cmds_[0];
    for (size_t i = 1; i < cmds_.size(); i++)
        labels = labels + u"," + cmds_[i];
    return labels;
}

}  // namespace tarnwick::velto::teskel::ui
