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
    current_ = RefTo(this);
    form::DialogForm::Start(type_, title_, msg_, Labels());
}

void Dialog::Finish(int32_t result) {
    const auto self = std::exchange(current_, nullptr);  // the answer may open the next one
    if (onFinishMethod_) onFinishMethod_(result);
    OpenUrl(result);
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
