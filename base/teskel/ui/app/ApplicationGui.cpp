/*
 * Runs a modal text entry or dialog from opening to answer. Start stores the mode and texts and
 * sets the result to 0; after that UpdateGUI turns keys into a new selection or a call of End,
 * while DrawGUI lays out the box and may call End itself when a button is pressed. Both work on
 * the same guiMode_, guiSelect_ and buttons_, so either may close what the other handles. The
 * result and the text stay readable until the next Start.
 */
#include "base/teskel/ui/app/ApplicationGui.h"

#include <algorithm>

#include "base/common/cfg/Config.h"
#include "base/teskel/panel/FepPanel.h"
#include "base/teskel/ui/app/ApplicationScreen.h"
#include "base/teskel/ui/input/Canvas.h"
#include "host/input/Controls.h"

namespace tarnwick::velto::teskel::ui {

using host::Color;
using host::Controls;
using host::Rect;

namespace {

// Controls of a text entry, in the order in which the keys reach them.
constexpr int32_t kField = 0, kNegative = 1, kPositive = 2;
// Select looks a control up here by its number, and DrawInput pairs buttons_[i] with entry i + 1,
// so this order, the constants above and buttons_ must change together.
constexpr const char* kInputNames[] = {"InputField", "InputNegative", "InputPositive"};

// In units of a design that is 240 wide.
constexpr float kLabelHeight = 45, kButtonWidth = 80, kFieldWidth = 200, kLine = 28, kGap = 4;
constexpr float kInputWidth = 240, kInputHeight = 127;
constexpr float kDialogWidth = 244, kDialogHeight = 160;
constexpr int32_t kFontSize = 20, kSmallTitle = 15, kMessageSize = 12;

constexpr Color kShade{0, 0, 0, 0.5f}, kFrame{0.4f, 0.42f, 0.48f, 1}, kDark{0.1f, 0.1f, 0.12f, 1};
constexpr Color kCaption{0.7f, 0.7f, 0.7f, 1};

std::string DialogButtonName(size_t index) {
    return "DialogButton" + std::to_string(index);
}

host::TextStyle Style(int32_t size, float scale, const Color& color = host::kWhite) {
    return {.size = static_cast<int32_t>(static_cast<float>(size) * scale), .color = color};
}

// Handed to the text field as its test for new text. With no current entry in the panel, nothing
// is refused.
bool HasRoom(std::u16string_view text) {
    const auto& entry = panel::FepPanel::Current;
    return !entry || entry->HasRoom(String(text));
}

String WithLines(const String& text) {
    return text.Replace(u"<br>", u"\n");
}

// Darkens the screen and opens a framed box in its middle.
Rect DrawFrame(float width, float height, float scale) {
    const auto screenWidth = static_cast<float>(ApplicationScreen::GetWidth());
    const auto screenHeight = static_cast<float>(ApplicationScreen::GetHeight());
    // On a screen of 960 by 720 at scale 3, a box of 240 by 127 units is 720 by 381 pixels and
    // starts at 120, 169.5.
    const Rect box{(screenWidth - width * scale) / 2, (screenHeight - height * scale) / 2, width * scale,
                   height * scale};
    // Painted from back to front: the frame is one unit larger than the box on each side, and the
    // box covers all of it but that border.
    Controls::Box({0, 0, screenWidth, screenHeight}, kShade);
    Controls::Box({box.x - scale, box.y - scale, box.width + 2 * scale, box.height + 2 * scale}, kFrame);
    Controls::Box(box, kDark);
    return box;
}

}  // namespace

// ---- Opening and closing

void ApplicationGui::Start(Mode mode, const String& title, const String& text) {
    guiMode_ = mode;
    guiResult_ = 0;
    inputTitle_ = title;
    inputText_ = text;
    Controls::Focus("");  // or the field would keep the caret where the last text had it
    Canvas::GetInstance().ClearKeyBuffer();
}

void ApplicationGui::StartGUI_Input(const String& title, const String& text, const String& positive,
                                    const String& negative) {
    Start(Mode::Input, title, text);
    // Negative comes first because kNegative is 1 and the buttons are drawn from the left in this
    // order.
    buttons_ = {{negative, INPUT_IDCANCEL}, {positive, INPUT_IDOK}};
    Select(kField);
}

void ApplicationGui::StartGUI_Dialog(int32_t type, const String& title, const String& message,
                                     const String& labels) {
    Start(Mode::Dialog, title, message);
    // At least one button is needed: Select(0) gives it the focus, CancelGUI_Dialog reads its
    // result, and DrawDialog divides by their number.
    buttons_ = Dialog::ButtonsOf(type, labels);
    Select(0);
}

void ApplicationGui::End(int32_t result) {
    constexpr int32_t kGuardMillis = 100;  // the key that closed it means nothing to the game
    // In a slow frame, the last letters may come together with the key that closes the field.
    if (guiMode_ == Mode::Input && result == INPUT_IDOK)
        inputText_ =
            String(Controls::LastWords(kInputNames[kField], std::u16string(inputText_.View()), HasRoom));
    // From here IsOpenGUI is false, which also ends the button loops of the drawing methods. The
    // mode must not be cleared earlier, since the text is fetched only for an entry.
    guiMode_ = Mode::None;
    guiResult_ = result;
    Canvas::GetInstance().SetInputGuard(kGuardMillis);
}

// End clears the mode, so the second test fails after the first has closed a dialog. With nothing
// open, neither does anything.
void ApplicationGui::CancelGUI_Dialog() {
    if (guiMode_ == Mode::Dialog) End(buttons_[static_cast<size_t>(guiSelect_)].result);
    if (guiMode_ == Mode::Input) End(INPUT_IDCANCEL);
}

bool ApplicationGui::IsEndGUI() {
    UpdateGUI();
    return !IsOpenGUI();
}

// ---- Keys

void ApplicationGui::Select(int32_t control) {
    guiSelect_ = control;
    // The name depends on guiMode_, so the mode must be set before a control is selected.
    Controls::Focus(guiMode_ == Mode::Input ? kInputNames[control]
                                            : DialogButtonName(static_cast<size_t>(control)));
}

// False means both "still open" and "nothing was open", and a close by a button in DrawGUI isn't
// reported here. That is why IsEndGUI asks IsOpenGUI afterwards.
bool ApplicationGui::UpdateGUI() {
    // Keys belong to an input method while it is at work.
    if (!IsOpenGUI() || Controls::IsComposing()) return false;
    guiMode_ == Mode::Input ? UpdateInput() : UpdateDialog();
    return !IsOpenGUI();
}

void ApplicationGui::UpdateInput() {
    Canvas& canvas = Canvas::GetInstance();
    // Taken before the keys move the selection: if Down and Right come together on the field, Down
    // selects the negative button and Right is still ignored. On the field, Left and Right don't
    // change the selection.
    const bool onField = guiSelect_ == kField;
    if (canvas.CheckKeyPulse(Canvas::KEY_UP)) Select(kField);
    if (canvas.CheckKeyPulse(Canvas::KEY_DOWN)) Select(kNegative);
    if (canvas.CheckKeyPulse(Canvas::KEY_RIGHT) && !onField) Select(kPositive);
    if (canvas.CheckKeyPulse(Canvas::KEY_LEFT) && !onField) Select(kNegative);
    // Pressed on the field itself, this key confirms as well. The return keeps a back key in the
    // same frame from ending the entry a second time.
    if (canvas.CheckKeyPulse(Canvas::KEY_SELECT))
        return End(guiSelect_ == kNegative ? INPUT_IDCANCEL : INPUT_IDOK);
    const int32_t back = common::cfg::Config::USE_FORMEDITOR ? Canvas::KEY_BACK : Canvas::KEY_B_BACK;
    if (canvas.CheckKeyPulse(back)) End(INPUT_IDCANCEL);
}

void ApplicationGui::UpdateDialog() {
    Canvas& canvas = Canvas::GetInstance();
    const auto last = static_cast<int32_t>(buttons_.size()) - 1;
    // The selection stops at both ends: with three buttons, last is 2, and Right on button 2 stays
    // there.
    if (canvas.CheckKeyPulse(Canvas::KEY_RIGHT)) Select(std::min(guiSelect_ + 1, last));
    if (canvas.CheckKeyPulse(Canvas::KEY_LEFT)) Select(std::max(guiSelect_ - 1, 0));
    if (canvas.CheckKeyPulse(Canvas::KEY_SELECT) || canvas.CheckKeyPulse(Canvas::KEY_BACK))
        CancelGUI_Dialog();
}

// ---- Drawing

void ApplicationGui::DrawGUI() {
    if (!IsOpenGUI()) return;
    // Whole steps only: 1280 by 720 gives 720 / 240 = 3, and 800 by 480 gives 2. A side below 240
    // would give 0, which is raised to 1.
    const int32_t scale =
        std::max(1, std::min(ApplicationScreen::GetWidth(), ApplicationScreen::GetHeight()) / 240);
    guiMode_ == Mode::Input ? DrawInput(static_cast<float>(scale)) : DrawDialog(static_cast<float>(scale));
}

void ApplicationGui::DrawTitle(const Rect& at, float scale) const {
    const String title = WithLines(inputTitle_);
    // A title with a line break takes the smaller size, so that two lines fit into the height of
    // the label.
    const int32_t size = title.IndexOf(u'\n') < 0 ? kFontSize : kSmallTitle;
    Controls::Label(at, title.View(), Style(size, scale), true);
}

void ApplicationGui::DrawInput(float scale) {
    const Rect box = DrawFrame(kInputWidth, kInputHeight, scale);
    DrawTitle({box.x, box.y + 5 * scale, box.width, kLabelHeight * scale}, scale);

    const float line = kLine * scale;
    const Rect field{box.x + (box.width - kFieldWidth * scale) / 2, box.y + 57 * scale, kFieldWidth * scale,
                     line};
    inputText_ = String(Controls::TextField(kInputNames[kField], field, std::u16string(inputText_.View()),
                                            Style(kFontSize, scale), HasRoom));
    if (Controls::HasFocus(kInputNames[kField])) guiSelect_ = kField;  // a finger may have chosen it

    // Two buttons and three gaps fill the box: (240 - 12) / 2 = 114 units each, starting at 4 and
    // at 122.
    const float width = (box.width - 3 * kGap * scale) / 2;
    const float y = box.y + box.height - line - kGap * scale;
    for (size_t i = 0; i < buttons_.size() && IsOpenGUI(); i++) {
        const Rect at{box.x + kGap * scale + static_cast<float>(i) * (width + kGap * scale), y, width, line};
        if (Controls::Button(kInputNames[i + 1], at, buttons_[i].label.View(),
                             Style(kFontSize, scale, kCaption)))
            End(buttons_[i].result);
    }
}

void ApplicationGui::DrawDialog(float scale) {
    const Rect box = DrawFrame(kDialogWidth, kDialogHeight, scale);
    DrawTitle({box.x, box.y + kGap * scale, box.width, kLabelHeight * scale}, scale);
    const float top = box.y + (kLabelHeight + kGap + 1) * scale, line = kLine * scale;
    Controls::Box({box.x, top - scale, box.width, scale}, kFrame);

    const float bottom = box.y + box.height - line - kGap * scale;
    // In units from the top of the box, the line ends at 50 and the buttons begin at 128, which
    // leaves 70 for the message after a gap above and below.
    const Rect message{box.x + (box.width - kFieldWidth * scale) / 2, top + kGap * scale, kFieldWidth * scale,
                       bottom - top - 2 * kGap * scale};
    Controls::Label(message, WithLines(inputText_).View(), Style(kMessageSize, scale), false);

    // Two buttons keep their 80 units and start at (244 - 160) / 2 = 42. Four would need 320, so
    // each shrinks to 61 and the row starts at the edge.
    const float width = std::min(kButtonWidth * scale, box.width / static_cast<float>(buttons_.size()));
    float x = box.x + (box.width - width * static_cast<float>(buttons_.size())) / 2;
    for (size_t i = 0; i < buttons_.size() && IsOpenGUI(); i++, x += width) {
        const Rect at{x + scale, bottom, width - 2 * scale, line};
        if (!Controls::Button(DialogButtonName(i), at, buttons_[i].label.View(),
                              Style(kSmallTitle, scale, kCaption)))
            continue;
        // Must come before End: with the mode cleared, Select would no longer choose the name of a
        // dialog button.
        Select(static_cast<int32_t>(i));
        End(buttons_[i].result);
    }
}

}  // namespace tarnwick::velto::teskel::ui
