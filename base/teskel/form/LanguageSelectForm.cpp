/*
 * Lets the player choose one of the languages handed to the constructor, by key or by touch, and
 * leaves the index of the choice as text in results_[0] before it closes. One state at a time
 * decides which screen is updated and drawn: the languages, a list of sheets, or a running
 * transfer. ChangeState is the way from one to the next, since it also sets the soft labels and
 * restarts the frame count. Drawing the languages registers their touch areas as well, so what can
 * be touched matches what is seen.
 */
#include "base/teskel/form/LanguageSelectForm.h"

#include "base/Finally.h"
#include "base/R/Library/Veltolib.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/text/TextLayout.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/text/StringUtil.h"
#include "host/device/Http.h"

namespace tarnwick::velto::teskel::form {

using common::cfg::Config;
using R::Library::Veltolib;
using type::PointF;
using type::SizeF;
using ui::Canvas;
using ui::Graphics;

namespace {

// Up to six languages stand in one column; a seventh makes it two.
constexpr size_t kLongestColumn = 6;
// Two spellings of the same name. The constructor turns the short one into the other, so that
// DrawLanguageTitle has to compare with only one.
constexpr char16_t kThai[] = u"ไทย", kHindi[] = u"हिन्दी", kHindiShort[] = u"हिंदी";

}  // namespace

const TypeInfo& LanguageSelectForm::Type() {
    static const TypeInfo type = TypeInfo::Class<LanguageSelectForm>(u"velto.teskel.form.LanguageSelectForm");
    return type;
}

LanguageSelectForm::LanguageSelectForm(std::vector<String> languages, int32_t index)
    : LibraryFormBase(FORMID_LANGUAGESELECT),
      langs_(std::move(languages)),
      index_(index),
      draw2rows_(langs_.size() > kLongestColumn) {
    std::ranges::replace(langs_, String(kHindiShort), String(kHindi));
    // select_ moves with the cursor, while index_ keeps the language in use, which DrawLanguages
    // marks in a look of its own.
    select_ = index;
    util::Log::Info(u"langs_.Length = " + String::Of(LanguageCount()) + u"    draw2rows_[" +
                    String::Of(draw2rows_) + u"]");
}

LanguageSelectForm::~LanguageSelectForm() = default;

bool LanguageSelectForm::Init() {
    LibraryFormBase::Init();
    accessID_ = Config::CSV_ID;
    sheets_ = util::StringUtil::Split(Config::CSV_NAMES, u"/");
    ChangeState(STATE_SELECT);
    return true;
}

bool LanguageSelectForm::Finish() {
    request_ = nullptr;
    return LibraryFormBase::Finish();
}

void LanguageSelectForm::ChangeState(State state) {
    // Only a debug build of the settings offers the two tools for sheets beside the way back.
    if (state == STATE_SELECT && Config::DEBUG) {
        SetSoftLabel(u"CSV出力", kBack, u"CSV入力");
    } else {
        // While something is loading, the same key cancels instead of going back.
        SetSoftLabel(u"", state == STATE_LOADING ? String(u"ｷｬﾝｾﾙ") : String(kBack));
    }
    frame_ = 0;
    state_ = state;
}

// ---- Keys and touches

bool LanguageSelectForm::Update() {
    LibraryFormBase::Update();
    frame_ = (frame_ + 1) % FRAME_MAX;
    // A message lies above this form, which runs again only once it was answered.
    const AfterMessage then = std::exchange(afterMessage_, AfterMessage::Stay);
    if (then == AfterMessage::EndGame)
        ui::IApplication::GetCurrentApp()->Gameover();
    else if (then == AfterMessage::Select)
        ChangeState(STATE_SELECT);
    else if (state_ == STATE_SELECT)
        UpdateSelect();
    else if (state_ == STATE_SHEET_SELECT)
        UpdateSheetSelect();
    else
        UpdateLoading();
    return true;
}

void LanguageSelectForm::UpdateSelect() {
    // MoveSelection divides by the number of languages, so an empty list must not get there. Such
    // a list can still be left by the back key.
    if (!langs_.empty()) MoveSelection();
    if (!langs_.empty() && Canvas::GetInstance().CheckKeyPulse(Canvas::KEY_SELECT)) {
        results_[0] = String::Of(select_);
        Pop();
    } else if (IsPushSoftLabel(kBack, Canvas::KEY_BACK)) {
        // Closes without writing a result, which is how leaving differs from choosing.
        Pop();
    } else {
        UpdateTools();
    }
}

void LanguageSelectForm::MoveSelection() {
    // A held key goes on moving the cursor, whereas choosing in UpdateSelect takes a fresh press.
    const auto pressed = [](int32_t key) { return Canvas::GetInstance().CheckKeyRepeat(key); };
    int32_t step = 0;
    if (!draw2rows_)
        step = (pressed(Canvas::KEY_DOWN) ? 1 : 0) - (pressed(Canvas::KEY_UP) ? 1 : 0);
    else if (pressed(Canvas::KEY_UP))
        step = -2;
    else if (pressed(Canvas::KEY_DOWN))
        step = 2;
    else if (pressed(Canvas::KEY_LEFT))
        step = -1;
    else if (pressed(Canvas::KEY_RIGHT))
        step = 1;
    // The count is added first because a negative number would stay negative under %. With seven
    // languages, up from 0 gives (0 - 2 + 7) % 7 = 5, and down from 6 gives 1. With an odd count,
    // going over the edge thus changes the column.
    select_ = (select_ + step + LanguageCount()) % LanguageCount();
}

bool LanguageSelectForm::OnTouchEvent(const TouchEvent& e) {
    if (e.component->id == ID_DLGCMD) OnTouchDlgCmd(e.type, e.component->value, e);
    return false;
}

int32_t LanguageSelectForm::GetTouchValue(int32_t type, int32_t index) {
    // The menu of sheets reads and writes its choice through this pair, so sheetSelect_ follows it
    // without any other call.
    return type == VALUE_SELMENU ? sheetSelect_ : LibraryFormBase::GetTouchValue(type, index);
}

void LanguageSelectForm::SetTouchValue(int32_t type, int32_t value) {
    if (type == VALUE_SELMENU) sheetSelect_ = value;
    LibraryFormBase::SetTouchValue(type, value);
}

// ---- Drawing

void LanguageSelectForm::Draw(Graphics& g) {
    constexpr int32_t kShade = Graphics::GetColorOfRGB(0, 0, 0, 128);
    LibraryFormBase::Draw(g);
    const auto absolute = ui::pushed::NoOrigin(g);
    const SizeF view = ViewSize(g);
    g.FillRect(0, 0, view.Width, view.Height, kShade);
    if (state_ == STATE_SELECT) DrawLanguages(g);
    if (state_ == STATE_SHEET_SELECT) DrawSheets(g);
    if (state_ == STATE_LOADING) DrawLoading(g);
}

void LanguageSelectForm::DrawLanguages(Graphics& g) const {
    constexpr int32_t kColumn = 150, kGap = 2, kFrame = 16, kLowRow = 26;
    constexpr float kSmallScreen = 400;
    int32_t width = kColumn + kGap;
    if (draw2rows_) {
        const SizeF view = ViewSize(g);
        // Two columns need 302 pixels, or less if the view is narrower: 300 leave 284 after the
        // frame.
        width = std::min(2 * kColumn + kGap, ToInt(view.Width) - kFrame);
        // On a small screen that is wider than high, the window takes three quarters, 302 * 3 / 4
        // = 226, which makes rows of 112 pixels.
        if (view.Width < kSmallScreen && view.Width > view.Height) width = (2 * kColumn + kGap) * 3 / 4;
    }
    const int32_t columns = draw2rows_ ? 2 : 1, rowWidth = (width - kGap) / columns;
    // The number of rows is rounded up, so seven languages in two columns get four rows, the last
    // one half empty.
    const int32_t rowHeight = draw2rows_ ? kLowRow : kRowHeight,
                  rows = (LanguageCount() + columns - 1) / columns;
    const PointF corner = DrawWindow(g, u"Select Language(" + String::Of(LanguageCount()) + u")", width,
                                     kRowsTop + rows * rowHeight, false);

    // The font for Hindi has other shapes in the place of many Latin letters.
    const bool cancelled = ui::Font::FONT_CANCEL;
    // The setting is shared by all drawing of text, so it must be put back when this method ends,
    // however it ends. The title of the window was already drawn with the old value.
    ui::Font::FONT_CANCEL |= util::Language::GetLanguageCode() == u"hi";
    const Finally fontBack([=] { ui::Font::FONT_CANCEL = cancelled; });
    const SizeF size{static_cast<float>(rowWidth), static_cast<float>(rowHeight)};
    for (int32_t i = 0; i < LanguageCount(); i++) {
        // Languages run from left to right, then down: in two columns, number 3 stands in the
        // right one, in the second row. A single column is only moved in by half the gap.
        const PointF at{corner.X + static_cast<float>(draw2rows_ ? i % 2 * (rowWidth + kGap) : kGap / 2),
                        corner.Y + static_cast<float>(kRowsTop + i / columns * rowHeight)};
        DrawRow(g, langs_[static_cast<size_t>(i)], at, size,
                i == select_  ? kSelected
                : i == index_ ? kInUse
                              : kPlain);
        // The area is the same as the row, and its value is the index of the language, as with the
        // keys.
        AddTouch(ID_DLGCMD, at.X, at.Y, size.Width, size.Height, Tv(VALUE_SELECT, i), nullptr);
    }
}

void LanguageSelectForm::DrawRow(Graphics& g, const String& title, PointF at, SizeF size, int32_t look) {
    constexpr int32_t kSelectedInk = Graphics::GetColorOfRGB(48, 181, 236);
    if (Veltolib::resource)
        Veltolib::Window()->DrawHorizontalRectLayer(g, at.X, at.Y + 1, ToInt(size.Width),
                                                    ToInt(size.Height) - 2, look, 0);
    DrawLanguageTitle(g, title, at, size, look == kSelected ? kSelectedInk : kInk);
}

// No font of the other languages can write Thai or Hindi, so these two names are pictures.
void LanguageSelectForm::DrawLanguageTitle(Graphics& g, const String& title, PointF at, SizeF size,
                                           int32_t color) {
    constexpr int32_t kLeft = 104, kThaiTop = 210, kHindiTop = 252, kWidth = 152, kHeight = 42;
    constexpr float kShown = 1.0f / 3, kPictureTop = 7, kInsetX = 20, kInsetY = 4;
    constexpr int32_t kLineSpace = 6;
    // Without the library's resource there are no pictures, and even these names are drawn as
    // text.
    if (Veltolib::resource && (title == kThai || title == kHindi)) {
        // The picture is shown at a third of its size, about 51 by 14 pixels, in the middle of the
        // row. Both names lie in the same image, one below the other, so only the top of the part
        // differs.
        g.DrawScaledImage(Veltolib::GetImage(Veltolib::IMG_TITLE_PICTURES),
                          at.X + (size.Width - kWidth * kShown) / 2, at.Y + kPictureTop, kWidth * kShown,
                          kHeight * kShown, kLeft, title == kThai ? kThaiTop : kHindiTop, kWidth, kHeight);
        return;
    }
    ui::TextLayout::Draw(g, title, at.X + kInsetX, at.Y + kInsetY, size.Width - 2 * kInsetX,
                         size.Height - 2 * kInsetY, color, kLineSpace,
                         Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE);
}

}  // namespace tarnwick::velto::teskel::form
