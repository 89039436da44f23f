/*
 * Asks for one line of text and hands back an accepted text or null. Init sets the limits and
 * fills the panel, so it comes before either Show. A press on the first button sends the text
 * through Check, which leads to Accepted and End, or to Refuse and another try. End passes the
 * result to the callback, or leaves it in result_ for the Show that waits; waits_ tells the two
 * ways apart.
 */
#include "base/vfw/panel/MainPanel.h"

#include <utility>

#include "base/common/cfg/Config.h"
#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/ui/app/Dialog.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/text/Font.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/text/Language.h"

namespace tarnwick::vfw::panel {

using velto::common::cfg::Config;
using velto::teskel::panel::Button;
using velto::teskel::panel::Component;
using velto::teskel::panel::Label;
using velto::teskel::ui::Dialog;
using velto::teskel::util::Language;

namespace {

constexpr char16_t kEndMark[] = u"\b";
constexpr char16_t kQuoteAndSemicolon[] = u"';";

bool IsSwitch() {
    return Config::Platform() == velto::common::cfg::Platforms::NSwitch;
}

String WithoutEndMarks(String text) {
    // A loop, because a text may end in more than one mark.
    while (text.EndsWith(kEndMark))
        text = text.Substring(0, text.Length() - 1);
    return text;
}

// Makes "/ | < >" of "/|<>", for the message about forbidden characters.
String Spaced(std::u16string_view letters) {
    String list;
    for (const char16_t letter : letters)
        list = (list.IsNull() ? list : list + u" ") + String::Of(letter);
    return list;
}

}  // namespace

bool MainPanel::IsSupportsLanguage() {
    const String code = Language::GetLanguageCode();
    // An unknown language counts as supported here, which is why Init tests for a null code
    // itself.
    return !IsSwitch() || code.IsNull() || !code.ToLower().StartsWith(u"th");
}

int32_t MainPanel::GetStringWidth(const String& text) {
    return velto::teskel::ui::Font().StringWidth(text);
}

void MainPanel::Init(const String& label, const String& defaultText, int32_t maxLength, int32_t inputMode,
                     const String& itemName) {
    constexpr int32_t kColumns = 20;
    constexpr float kLeeway = 1.3f;
    originalText_ = defaultText;
    maxLength_ = maxLength;
    // If the row of w's measures 100, the room is 130. A negative length is raised to 0 first,
    // since as a string's size it would become huge. Fitted reads this width below.
    maxWidth_ = ToInt(GetStringWidth(String(std::u16string(std::max(maxLength, 0), u'w'))) * kLeeway);
    inputMode_ = inputMode;
    if (!itemName.IsNull()) itemName_ = itemName;
    // Overrides what SetEndMark and SetTrim chose before, so call those after Init. For KANA both
    // keep their values.
    if (inputMode != TextBox::KANA) {
        endMark_ = false;
        trim_ = true;
    }

    const bool unreadable = !IsSupportsLanguage() || (IsSwitch() && Language::GetLanguageCode().IsNull());
    Add(New<Label>(unreadable ? String(u"Change Name") : label));
    Add(New<TextBox>(Language::Japanese() ? defaultText : Fitted(defaultText), kColumns, 1,
                     TextBox::DISPLAY_ANY));
    Add(New<Button>(u"決定"));
    Add(New<Button>(u"戻る"));
    text_->SetInputMode(inputMode);
    text_->SetMaxLength(maxLength);
    // Read back from the box, whose text may be shorter than the one passed in; Accepted compares
    // with this one to see whether the player changed anything.
    defaultText_ = text_->GetText();
}

// The longest beginning that is no wider than maxWidth_; a text that fits comes back whole.
String MainPanel::Fitted(const String& text) const {
    int32_t length = 0;
    while (length < text.Length() && GetStringWidth(text.Substring(0, length + 1)) <= maxWidth_)
        length++;
    return text.Substring(0, length);
}

// ---- Showing it

void MainPanel::Show(Canvas& canvas, OnFinishMethod onFinish) {
    bkCanvas_ = &canvas;
    onFinishMethod_ = std::move(onFinish);
    Start();
    // Saved before they are blanked below; End puts these four back.
    for (int32_t i = 0; i < std::ssize(bkSoftLabels_); i++)
        bkSoftLabels_[i] = canvas.GetSoftLabel(i);
    canvas.SetSoftLabel(u"", u"", nullptr, nullptr);
    canvas.UpdateSoftLabel();
}

String MainPanel::Show(Canvas& canvas) {
    bkCanvas_ = &canvas;
    waits_ = true;
    // A refused text leaves end_ false, so the next pass opens the box again.
    while (!end_) {
        FepPanel::Show();
        velto::teskel::ui::IApplication::Sleep(1);
    }
    return result_;
}

void MainPanel::ComponentAction(const Ref<Component>& c, int32_t type, int32_t) {
    constexpr int32_t kGuardMillis = 100;  // the key that went back must not close the window below too
    if (type != BUTTON_PRESSED) return;
    if (c.Get() != btn1_.Get()) {
        bkCanvas_->SetInputGuard(kGuardMillis);
        return End(nullptr);
    }
    // Line breaks become spaces before trimming, so one at the end goes too. Check then sees the
    // text just as it would be accepted.
    const String line = text_->GetText().Replace(u"\n", u" ");
    const String text = trim_ ? line.Trim() : line;
    const int32_t fault = Check(text);
    fault == TB_OK ? End(Accepted(text)) : Refuse(fault);
}

String MainPanel::Accepted(const String& text) const {
    // An untouched box returns the caller's whole text, even if only its beginning fitted. With
    // the mark switched off, one that the original already carried is removed as well.
    const String result = text == defaultText_ ? originalText_ : text + kEndMark;
    return endMark_ ? result : WithoutEndMarks(result);
}

void MainPanel::Refuse(int32_t fault) {
    // The reference keeps the panel alive while the dialog is open.
    const auto again = [self = RefTo(this)] {
        if (!self->waits_) self->ReStart();
    };
    Dialog::Tell(u"ﾒｯｾｰｼﾞ", MessageOf(fault), again, Dialog::DIALOG_WARNING);
}

// The captions come back first, so that the caller may set others.
void MainPanel::End(const String& result) {
    result_ = result;
    end_ = true;
    if (waits_) return;
    bkCanvas_->SetSoftLabel(bkSoftLabels_[0], bkSoftLabels_[1], bkSoftLabels_[2], bkSoftLabels_[3]);
    bkCanvas_->UpdateSoftLabel();
    // The callback leaves its member before it runs, so a second End wouldn't call it again.
    if (const OnFinishMethod onFinish = std::exchange(onFinishMethod_, nullptr)) onFinish(result);
}

// ---- What may be typed

int32_t MainPanel::Check(const String& text) const {
    // The original may carry the mark: "abc" typed over "abc\b" is no change. An unchanged text
    // skips the word and length tests, but not those for symbols and emptiness.
    const bool changed = text != originalText_.Replace(kEndMark, nullptr);
    if (Config::CHECK_NGWORD_PANEL && changed && velto::teskel::native::VeltoPlugin::CheckNgWord(text))
        return TB_NG_WORD;
    // The tests run from the highest fault down, and the first hit is returned, so a new one must
    // take its place by number.
    if (text.Contains(kQuoteAndSemicolon)) return TB_NG_SYMBOL2;
    if (text.Replace(kEndMark, nullptr).Trim().IsNullOrEmpty()) return TB_NG_EMPTY;
    if (text.View().find_first_of(prohibition_) != std::u16string_view::npos) return TB_NG_SYMBOL;
    if (!changed || !IsTooLong(text)) return TB_OK;
    // Only a debug build lets an overlong number pass.
    if (!Config::DEBUG || inputMode_ != TextBox::NUMBER) return TB_NG_OVER;
    velto::teskel::util::Log::Info(u"文字数を超えましたが無視します　※デバッグ版");
    return TB_OK;
}

bool MainPanel::IsTooLong(const String& text) const {
    // Letters are counted one by one here, however wide they are.
    if (maxLength_ <= kMostCountedLetters) return text.Length() > maxLength_;
    return Language::Japanese() ? GetStringLength(text) > maxLength_ : GetStringWidth(text) > maxWidth_;
}

String MainPanel::MessageOf(int32_t fault) const {
    constexpr static char16_t kNotAllowed[] = u"システムの都合上 <0> は使えません";
    if (fault == TB_NG_OVER) return LengthMessage();
    if (fault == TB_NG_SYMBOL) return Language::LT(kNotAllowed, Spaced(prohibition_));
    if (fault == TB_NG_EMPTY) return Language::LT(u"<0>を入力して下さい", itemName_);
    if (fault == TB_NG_SYMBOL2) return Language::LT(kNotAllowed, kQuoteAndSemicolon);
    // TB_OK has no message and gives null.
    return fault == TB_NG_WORD ? Language::LT(u"入力された言葉（単語）はご使用になれません。") : nullptr;
}

String MainPanel::LengthMessage() const {
    if (!Language::Japanese()) return Language::LT(u"内容を短くして下さい");
    // This limit counts narrow letters, so 14 is told as 7 wide ones. Up to three, it counts
    // letters as they are and isn't halved.
    if (inputMode_ == TextBox::KANA && maxLength_ > kMostCountedLetters)
        return Language::LT(u"全角<0>文字以内にして下さい", maxLength_ / 2);
    return Language::LT(u"<0>文字以内にして下さい", maxLength_);
}

}  // namespace tarnwick::vfw::panel
