// A message or a question: text_, with selectButtons_ of which select_ is chosen at first.
#include "base/teskel/util/text/StringUtil.h"
#include "framework/component/MessageDialogComponent.h"
#include "game/form/windows/WindowKind.h"

namespace tarnwick::form {

using velto::framework::component::MessageDialogComponent;

// Carries the message in text_, selectButtons_ and select_ until Prepare passes all three to a
// MessageDialogComponent; Update then closes the window with the index of the chosen button. The
// labels come as one string separated by tabs, so two labels with a tab between them make two
// buttons.
Ref<SubForm> SubForm::MakeDialog(const String& text, const String& buttons, int32_t select) {
    const auto window = New<SubForm>(TYPE_DIALOG);
    window->text_ = text;
    if (!buttons.IsNullOrEmpty())
        window->selectButtons_ = velto::teskel::util::StringUtil::Split(buttons, u"\t");
    window->select_ = select;
    return window;
}

namespace dialog {
namespace {

void Prepare(SubForm& w) {
    std::vector<String> buttons;
    // selectButtons_ stays null when MakeDialog got no labels, and the component then receives an
    // empty list.
    if (!w.selectButtons_.IsNull()) buttons.assign(w.selectButtons_.begin(), w.selectButtons_.end());
    w.AddComponent(New<MessageDialogComponent>(u"dialog"))->SetText(w.text_, std::move(buttons), w.select_);
}

void Update(SubForm& w) {
    const int32_t answer = w.GetComponent<MessageDialogComponent>()->DecidedIndex;
    // -1 means that nothing is decided yet; index 0 is already an answer.
    if (answer != -1) w.Close(answer);
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = Prepare, .update = Update};

}  // namespace dialog
}  // namespace tarnwick::form
