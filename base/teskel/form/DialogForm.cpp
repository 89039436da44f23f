/*
 * Shows a message with its buttons in a window sized to the text, and hands the chosen result to a
 * ui::Dialog if it was given one. The constructor measures the message and fixes the window; from
 * then on Update reads the keys, and Draw paints the buttons and registers their touch areas.
 * Decide and Back only record a result through End: the next Update pops the form, and Finish
 * passes the result on. dialog_ is emptied when it is answered, so one that is still there at
 * destruction is abandoned.
 */
#include "base/teskel/form/DialogForm.h"

#include <algorithm>
#include <utility>

#include "base/common/cfg/Config.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/form/UnaskedForms.h"
#include "base/teskel/io/RecordStore.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/input/Canvas.h"

namespace tarnwick::velto::teskel::form {
namespace {

using common::cfg::Config;
using ui::Canvas;
using ui::Dialog;
using ui::Graphics;

constexpr int32_t kMargin = 8;  // beside the message
constexpr int32_t kLineHeight = 12, kWidestSpace = 6;
constexpr char16_t kBack[] = u"戻る";

int32_t CountWrittenLines(const String& message) {
    // "a<br>b\nc" counts as 3. Even an empty message has 1 line, so LineSpaceFor never divides by
    // zero.
    return 1 + static_cast<int32_t>(std::ranges::count(message.Replace(u"<br>", u"\n").View(), u'\n'));
}

// The number of lines when the message is broken for this width.
int32_t CountLines(const String& message, int32_t windowWidth) {
    ui::TextLayout layout(false, true);
    // With no space between the lines, the height divided by the line height gives their number.
    layout.SetLineSpace(0);
    layout.SetSize(static_cast<float>(windowWidth - 2 * kMargin), ui::TextLayout::kUnbounded);
    layout.SetText(message);
    return std::max(CountWrittenLines(message), layout.GetHeight() / std::max(layout.GetLineHeight(), 1));
}

// The more lines a message has, the less space is between them.
int32_t LineSpaceFor(int32_t lines) {
    // 24 shared among the lines, held between 1 and 6: up to 4 lines get 6, 10 lines get 2, and
    // from 13 on it is 1.
    return std::clamp(4 * kWidestSpace / lines, 1, kWidestSpace);
}

struct Fit {
    int32_t width, height, lineSpace;
};

// The window is as high as the message needs. If the screen isn't high enough, the window gets wider.
Fit FitWindow(const String& message, int32_t around, const type::Size& room) {
    constexpr int32_t kWider = 40;
    // With one row of buttons 58 is taken around the message, so 10 lines need 58 + 10 * (2 + 12)
    // = 198. Widening goes on only while the layout itself breaks lines and 40 more still fit the
    // room; otherwise the height is cut to the room, which also ends the loop.
    for (int32_t width = DialogForm::DEFAULT_WINDOW_W;; width += kWider) {
        const int32_t lines = CountLines(message, width), lineSpace = LineSpaceFor(lines);
        const int32_t height = around + lines * (lineSpace + kLineHeight);
        const bool canGetFewer = lines > CountWrittenLines(message) && width + kWider <= room.Width;
        if (height <= room.Height || !canGetFewer) return {width, std::min(height, room.Height), lineSpace};
    }
}

}  // namespace

const TypeInfo& DialogForm::Type() {
    static const TypeInfo type = TypeInfo::Class<DialogForm>(u"velto.teskel.form.DialogForm");
    return type;
}

// ---- Making one

DialogForm::DialogForm(int32_t type, String title, String message, const String& cmds, bool cmdsVertical)
    : LibraryFormBase(FORMID_DIALOG),
      title_(std::move(title)),
      message_(message.IsNull() ? String(u"") : std::move(message)),
      buttons_(Dialog::ButtonsOf(type, cmds)),
      cmdsVertical_(cmdsVertical) {
    // Shared by all dialogs, so making a new one wipes the answer of the last.
    dialogResult_ = kOpen;
    // Without an app there is no screen to measure. The unlimited height then makes FitWindow
    // accept its first width, 200.
    type::Size room{DEFAULT_WINDOW_W, INT32_MAX};
    if (ui::IApplication::GetCurrentApp()) {
        constexpr int32_t kBeside = 20;
        const type::SizeF screen = ScreenSize();
        // An upright screen also has the soft keys.
        const int32_t spared = ToInt(screen.Width) > ToInt(screen.Height) ? 20 : 60;
        room = {ToInt(screen.Width) - kBeside, ToInt(screen.Height) - spared};
    }
    const Fit fit = FitWindow(message_, HeightAroundMessage(), room);
    ResizeWindow(fit.width, fit.height, fit.lineSpace);
}

DialogForm::~DialogForm() {
    // Still set only if Finish never ran, for example when the form was made but not started.
    if (dialog_) dialog_->Abandon();
}

void DialogForm::Start(int32_t type, const String& title, const String& message, const String& cmds,
                       const Ref<Dialog>& dialog) {
    FormManagerBase* forms = FormManagerBase::GetInstance();
    if (!forms) return;
    const auto form = New<DialogForm>(type, title, message, cmds);
    // Set before the push, so that Finish has it however soon the form ends.
    form->dialog_ = dialog;
    UnaskedForms::Add(*form);  // the player may be pressing keys for what it covers
    forms->Push(form);
}

bool DialogForm::IsEnd() {
    return ui::IApplication::RunOnUiThread([] {
        const Ref<FormBase> top = FormManagerBase::Top();
        return !top || top->GetId() != FORMID_DIALOG;
    });
}

int32_t DialogForm::ButtonWidth() const {
    constexpr int32_t kUsual = 100, kStacked = 192, kRow = 198;
    // In a row a single button gets 100, two get 198 / 2 - 6 = 93 each, and three get 60.
    return cmdsVertical_ ? kStacked : std::min(kUsual, kRow / ButtonCount() - BUTTON_PADING);
}

int32_t DialogForm::HeightAroundMessage() const {
    return TITLE_H + 2 * kMargin + (cmdsVertical_ ? ButtonCount() : 1) * BUTTON_H;
}

void DialogForm::ResizeWindow(int32_t windowW, int32_t windowH, int32_t lineSpace) {
    // Must come before ShowMessage, which derives the text area from it.
    windowSize_ = {windowW, windowH};
    textLay_.SetLineSpace(lineSpace == -1 ? LineSpaceFor(CountLines(message_, windowW)) : lineSpace);
    textLay_.SetColor(kInk);
    ShowMessage(message_);
}

// Window size and line space stay as they are, so a replaced message is laid out in the frame made
// for the first one.
void DialogForm::ShowMessage(const String& message) {
    message_ = message;
    textLay_.SetSize(static_cast<float>(windowSize_.Width - 2 * kMargin),
                     static_cast<float>(windowSize_.Height - HeightAroundMessage()));
    textLay_.SetText(message_);
    textLay_.Flush();
}

// ---- On the stack

bool DialogForm::Init() {
    LibraryFormBase::Init();
    select_ = 0;
    SetSoftLabel(u"", kBack);
    return true;
}

bool DialogForm::Update() {
    LibraryFormBase::Update();
    // End only sets the flag, so the form leaves here, one update after the answer. No key is
    // looked at any more.
    if (end_) return Pop();
    MoveSelection();
    if (Canvas::GetInstance().CheckKeyPulse(Canvas::KEY_SELECT)) {
        Decide();
        // Leaves out the back key, which would overwrite the answer in the same frame.
        return true;
    }
    if (Config::APPLI_TYPE == Config::APPLITYPE_STEAM) CountToDeletion();
    if (IsPushSoftLabel(kBack, Canvas::KEY_BACK)) Back();
    return true;
}

void DialogForm::MoveSelection() {
    if (ButtonCount() < 2) return;
    Canvas& canvas = Canvas::GetInstance();
    // Adding the count less one steps back without going negative: with 3 buttons, going up from 0
    // gives 2 % 3 = 2, the last.
    if (canvas.CheckKeyRepeat(cmdsVertical_ ? Canvas::KEY_UP : Canvas::KEY_LEFT))
        select_ += ButtonCount() - 1;
    if (canvas.CheckKeyRepeat(cmdsVertical_ ? Canvas::KEY_DOWN : Canvas::KEY_RIGHT)) select_++;
    select_ %= ButtonCount();
}

// In the desktop store's edition, pressing 0 ten times in a dialog deletes all saves: for players whose saves
// keep the game from starting.
void DialogForm::CountToDeletion() {
    constexpr int32_t kWarnsFrom = 5, kDeletesAt = 10;
    if (!Canvas::GetInstance().CheckKeyPulse(Canvas::KEY_0)) return;
    removeCount_++;
    // Presses 5 to 9 announce 5 down to 1 more. The tenth deletes, and later ones do nothing,
    // because only a count of exactly 10 gets past the next check.
    if (removeCount_ >= kWarnsFrom && removeCount_ < kDeletesAt)
        ShowMessage(LT(u"セーブデータ削除まで\nあと <0>回", kDeletesAt - removeCount_));
    if (removeCount_ != kDeletesAt) return;
    io::RecordStore::OpenRecordStore(0).RemoveAllRecord();
    ShowMessage(u"セーブデータを削除しました");
}

void DialogForm::Decide() {
    End(buttons_[static_cast<size_t>(std::clamp(select_, 0, ButtonCount() - 1))].result);
}

void DialogForm::Back() {
    End(Dialog::kBackedOut);
}

void DialogForm::End(int32_t result) {
    // GetResult reads the shared value, while a caller that holds the form reads result_. A second
    // call replaces both.
    dialogResult_ = result_ = result;
    end_ = true;
}

bool DialogForm::Finish() {
    LibraryFormBase::Finish();
    textLay_.Dispose();
    // Emptied first, so the destructor has nothing to abandon. A form that leaves the stack
    // without End counts as backed out.
    if (const Ref<Dialog> dialog = std::exchange(dialog_, nullptr))
        dialog->Finish(end_ ? result_ : Dialog::kBackedOut);
    return true;
}

// ---- Drawing

void DialogForm::Draw(Graphics& g) {
    constexpr float kMessageTop = TITLE_H + 10;
    LibraryFormBase::Draw(g);
    if (end_) return;
    const auto absolute = ui::pushed::NoOrigin(g);
    const type::PointF corner = DrawWindow(g, title_, windowSize_.Width, windowSize_.Height, bgDraw_);
    textLay_.Draw(g, corner.X + kMargin, corner.Y + kMessageTop);
    DrawButtons(g, corner.X, corner.Y + static_cast<float>(windowSize_.Height));
}

void DialogForm::DrawButtons(Graphics& g, float left, float bottom) const {
    const int32_t width = ButtonWidth(), count = ButtonCount(), pitch = width + BUTTON_PADING;
    for (int32_t i = 0; i < count; i++) {
        // Centres the row: two buttons of 93 have a pitch of 99 and are shifted by -49 and 50,
        // which puts them at 4 and 103 in a window of 200.
        const int32_t across = cmdsVertical_ ? 0 : pitch * i - (count - 1) * pitch / 2;
        const float x = left + static_cast<float>((windowSize_.Width - width) / 2 + across);
        // Stacked buttons are counted up from the bottom edge, so the first one is the highest.
        const float y = bottom + 1 - static_cast<float>(BUTTON_H * (cmdsVertical_ ? count - i : 1));
        DrawButton(g, buttons_[static_cast<size_t>(i)].label, x, y, width, i == select_);
        if (count > 1) AddButtonTouch(i, x, y);
    }
    if (count == 1) AddTouch(ID_DLGCMD, nullptr);  // the whole screen presses the only button
}

// Fingers get more room than the button has, wherever no other button lies.
void DialogForm::AddButtonTouch(int32_t index, float x, float y) const {
    constexpr float kMore = 12, kInRow = 40;
    // Stacked buttons are 21 apart, and their areas must meet without overlapping. With three, the
    // first reaches from y - 14 to y + 19, which is where the second begins, 2 above its own y;
    // the last gets its extra room below.
    const float above = !cmdsVertical_ ? kMore : index == 0 ? kMore + 2 : 2;
    const bool isOuter = index == 0 || index == ButtonCount() - 1;
    const float height = !cmdsVertical_ ? kInRow : isOuter ? BUTTON_H + kMore : BUTTON_H;
    AddTouch(ID_DLGCMD, x, y - above, static_cast<float>(ButtonWidth()), height, Tv(VALUE_SELECT, index),
             nullptr);
}

}  // namespace tarnwick::velto::teskel::form
