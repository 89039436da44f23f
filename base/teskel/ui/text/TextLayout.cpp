/*
 * Turns a text into placed blocks, reveals them by the clock and draws them. SetText replaces
 * words and calls LayOut, which translates the text and makes the blocks again in smaller letters
 * while they overflow the box. Frame and Flush move the position of the typewriter, in thousandths
 * of a letter, and Draw shows the blocks up to there. The box, font and other settings must be in
 * place before SetText, though Draw also lays out again when the context has another scale.
 */
#include "base/teskel/ui/text/TextLayout.h"

#include <algorithm>
#include <utility>

#include "base/common/cfg/Config.h"
#include "base/java/lang/JSystem.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/text/Markup.h"
#include "base/teskel/util/text/Language.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using java::lang::JSystem;
using util::Language;

constexpr int64_t kStepMillis = 50;  // in which the typewriter goes on by its speed

// By how much letters must be narrowed to keep their shape where the context is squeezed from above.
float Narrowing(const Graphics& g) {
    if (!g.CheckLocalMatrix()) return 1;
    const graphics::RectangleF square = g.GetTransRect({0, 0, 64, 64});
    // A square that comes out 64 wide and 48 high gives 0.75. Ratios of 1 or more, and those of an
    // empty rectangle, become 1, so letters are never widened.
    const float ratio = square.Height() / square.Width();
    return ratio > 0 && ratio < 1 ? ratio : 1;
}

}  // namespace

TextLayout::TextLayout() : TextLayout(!Language::Japanese(), true) {}

TextLayout::TextLayout(bool autoScale, bool localizeFontEnable)
    : autoScale_(autoScale), localizeFontEnable_(localizeFontEnable) {
    Init();
}

void TextLayout::Init() {
    const IApplication* application = IApplication::GetCurrentApp();
    SetFont(Font());
    text_ = u"";
    color_ = Graphics::BLACK;
    width_ = height_ = kUnbounded;
    lineSpace_ = Graphics::GetLineSpace();
    anchor_ = Graphics::ANCHOR_DEFAULT;
    scaleRatio_ = application ? application->GetScaleRatio() : 100;
    multiLine_ = true;
    format_ = false;
    textWidth_ = 0;
    speed_ = kUnit;
    Reset();
}

void TextLayout::Dispose() {
    textBlocks_.clear();
    text_ = u"";
    length_ = 0;
}

void TextLayout::SetFont(const Font& font) {
    font_ = font;
    // A newly given font may still carry the pack's scale, so the next text of several lines has
    // to take it out again.
    adjustFontSize_ = false;
}

void TextLayout::SetFontSize(int32_t size) {
    font_.SetSize(size, true);
    adjustFontSize_ = false;
}

void TextLayout::SetTextCheckSize(int32_t size) {
    if (common::cfg::Config::DEBUG) textCheckSize_ = size;
}

// ---- Laying out

void TextLayout::SetText(const String& text) {
    // The lambda holds `text` by reference, so this call must not return before it has run.
    IApplication::RunOnUiThread([&] { SetReplacedText(Replace(text.IsNull() ? String(u"") : text)); });
}

void TextLayout::SetReplacedText(const String& text) {
    Language::TranslateConsoleText(text, text_);
    pos_ = beginTime_ = timeOffset_ = 0;
    font_ = WithoutPackScale();
    // The font was overwritten just now; this mark keeps the next text from taking the scale out a
    // second time.
    adjustFontSize_ |= multiLine_;
    LayOut();
}

// A pack's scale is for captions; texts of several lines find their size by themselves.
Font TextLayout::WithoutPackScale() const {
    Font font = font_;
    font.AdjustFontSize(scaleRatio_);
    const int32_t scale = font.GetFontScale();
    // The scale is divided out twice: a height of 16 at a scale of 80 becomes 20, and then 25.
    if (multiLine_ && !adjustFontSize_)
        font.SetSize(Div(Div(font.GetHeight() * 100, scale) * 100, scale), false);
    return font;
}

Font TextLayout::Localized(Font font) const {
    if (localizeFontEnable_ && font.IsNeedLocalizeScale()) font.SetSize(font.GetLocalizeScale(), true);
    return font;
}

void TextLayout::LayOut() {
    // text_ itself stays untranslated, so that a later layout starts from the source again.
    const String translated = Language::UnicodeToChanakya(Language::TranslateText(text_, true));
    const String text =
        Markup::InsertParticles(Markup::NormalizePageBreaks(translated).Replace(u"<br>", u"\n"));

    Font font = font_;
    requestFontSize_ = Localized(font).GetHeight();
    MakeBlocks(text, Localized(font));
    // A box without a height never shrinks its text, not even a single line that is too wide.
    // Shrinking works on the plain font, and each try is localized afresh.
    if (autoScale_ && height_ > 0) {
        while (Overflows() && font.GetHeight() > 1) {
            font.Shrink();
            MakeBlocks(text, Localized(font));
        }
        // Overflows lets one pixel pass: a text 49 high in a box of 48 keeps its size, and the box
        // becomes 49. The box also grows when even a height of 1 was too much.
        if (multiLine_) height_ = std::max(height_, static_cast<float>(GetHeight()));
    }

    length_ = 0;
    for (const TextBlock& block : textBlocks_)
        length_ += block.Units();
    // Readings come last, because they need the blocks in their final size.
    if (Language::Japanese()) _makeTextRubies(Localized(font));
}

bool TextLayout::Overflows() const {
    if (multiLine_) return static_cast<float>(GetHeight()) > height_ + 1;
    return width_ > 0 && IsWider(textWidth_);
}

// ---- Measures

int32_t TextLayout::GetTextWidth() const {
    return ToInt(textWidth_ + 0.9f);
}

int32_t TextLayout::GetHeight() const {
    float bottom = 0;
    for (const TextBlock& block : textBlocks_) {
        // Pictographs and buttons don't count, so a text of nothing else has a height of 0.
        if (block.IsLetters()) bottom = std::max(bottom, block.Bottom());
    }
    return ToInt(bottom + 0.9f);
}

int32_t TextLayout::GetLineHeight() const {
    // Before there are blocks, this works out the size that the font would get, without storing
    // it.
    if (!textBlocks_.empty()) return GetRenderingFontSize();
    return IApplication::RunOnUiThread([this] { return Localized(WithoutPackScale()).GetHeight(); });
}

int32_t TextLayout::GetRenderingFontSize() const {
    return textBlocks_.empty() ? -1 : textBlocks_[0].font_.GetHeight();
}

void TextLayout::AdjustSize() {
    const int32_t step = GetLineStep();
    // The last line needs no space after it, hence the added line space. With lines of 16 and a
    // space of 4, a box of 50 holds 54 / 20, so 2 lines, and becomes 36.
    const int32_t lines = ToInt((height_ + static_cast<float>(lineSpace_)) / static_cast<float>(step));
    height_ = static_cast<float>(step * lines - lineSpace_);
}

// ---- The typewriter

void TextLayout::SetSpeed(int32_t speed) {
    speed_ = Language::IsShortWords() ? speed : speed * 3 / 2;
}

void TextLayout::Frame() {
    const int64_t now = JSystem::CurrentTimeMillis();
    // The first letter shows at once. When the clock is set back, the typing begins anew.
    if (beginTime_ == 0 || now < beginTime_) beginTime_ = now - kStepMillis;
    // The same frame number as at the last call means a further call in this frame.
    if (std::exchange(lastAppFrame_, IApplication::TotalFrames()) == IApplication::TotalFrames())
        timeOffset_ += kStepMillis;
    // Worked out from the time passed and not added up, so that missed frames are made good.
    pos_ = Written(now + timeOffset_ - beginTime_);
    for (TextBlock& block : textBlocks_) {
        // For a blink_ of 10 the counter runs from 0 to 19 and starts over.
        if (block.blink_ > 0) block.blinkCnt_ = (block.blinkCnt_ + 1) % (2 * block.blink_);
    }
}

int64_t TextLayout::Written(int64_t millis) const {
    return std::clamp<int64_t>(speed_ * millis / kStepMillis, 0, End());
}

// Shows the whole text at once, as if it had begun long ago.
void TextLayout::Flush() {
    pos_ = End();
    // Rounded up so that the next Frame doesn't take the last letter back: one letter at speed
    // 1500 needs 34 milliseconds, as 33 would give only 990 of 1000.
    beginTime_ =
        JSystem::CurrentTimeMillis() - (speed_ > 0 ? (End() * kStepMillis + speed_ - 1) / speed_ : 0);
}

void TextLayout::Reset() {
    pos_ = beginTime_ = timeOffset_ = 0;
    lastAppFrame_ = 0;
}

int32_t TextLayout::GetNextHeight() const {
    int64_t units =
        Written(beginTime_ == 0 ? kStepMillis : JSystem::CurrentTimeMillis() - beginTime_) / kUnit;
    int32_t height = 0;
    for (const TextBlock& block : textBlocks_) {
        if (units <= 0) break;
        if (block.IsLetters()) height = std::max(height, ToInt(block.Bottom()));
        units -= block.text_.Length();
    }
    return height;
}

int32_t TextLayout::StringWidth() const {
    auto units = static_cast<int32_t>(pos_ / kUnit);
    float right = 0;
    for (const TextBlock& block : textBlocks_) {
        if (units <= 0) break;
        float width = 0;
        units -= block.StringWidth(units, width);
        // Each block replaces the result of the one before, so in a text of several lines the last
        // line that shows decides, not the widest.
        right = block.x_ + width - textBlocks_[0].x_;
    }
    return ToInt(right);
}

// ---- Drawing

void TextLayout::Draw(Graphics& g, float x, float y, float scrollV) {
    // Letters have whole sizes in pixels of the screen, so that at another scale they are not quite as wide.
    if (g.GetScale() != scaleRatio_) {
        // Asked before LayOut, which may change the length. An empty text would also count as
        // ended, hence the check.
        const bool wasEnd = length_ > 0 && IsEnd();
        scaleRatio_ = g.GetScale();
        LayOut();
        if (wasEnd) Flush();
    }
    const float narrowing = Narrowing(g);
    const auto narrowed = pushed::Transform(g, Matrix::Scale(narrowing, 1, 0, 0), narrowing < 1);
    const auto local = pushed::LocalCoordinates(g, x, y);
    const Finally restore([&, color = g.GetColor()] { g.SetColor(color); });
    DrawBoxes(g, x, y);
    if (overArea_) ClipToBox(g, x, y);
    // Hangs on the same flag as the clipping above, so that nothing is popped that wasn't pushed.
    const pushed::Pop popClip(g, &Graphics::PopClip, overArea_);
    DrawBlocks(g, x, y, scrollV);
    if (draw_ < INT32_MAX) draw_++;
}

void TextLayout::ClipToBox(Graphics& g, float x, float y) const {
    constexpr float kDescent = 2;  // Latin letters reach below their line
    constexpr float kFar = 10'000;
    // Without a height only the sides are clipped.
    if (height_ == kUnbounded) return g.ClipRect(x, y - kFar, width_, 2 * kFar, true);
    g.ClipRect(x, y, width_, height_ + (height_ > 0 && !Language::Japanese() ? kDescent : 0), true);
}

void TextLayout::DrawBoxes(Graphics& g, float x, float y) const {
    if (width_ == kUnbounded || height_ == kUnbounded) return;
    const auto frame = [&](float around, int32_t color) {
        g.DrawRect2(x - around, y - around, width_ + 2 * around, height_ + 2 * around, color);
    };
    if (renderRectVisible_) frame(2, Graphics::LIME);

    const int32_t size = GetRenderingFontSize();
    const int32_t least = textCheckSize_ == -1 ? font_.GetHeight() : textCheckSize_;
    // With a textCheckSize_ of 0, as at first, no size is too small and no red frame appears. At
    // -1, a font of 24 that was drawn at 20 gets one.
    if (!autoScale_ || size == -1 || size >= least || size == font_.GetHeight()) return;
    frame(2, Graphics::RED);
    frame(3, Graphics::RED);
}

// The blocks are translated and have their sizes: the context must do nothing of that again.
void TextLayout::DrawBlocks(Graphics& g, float x, float y, float scrollV) const {
    Graphics::PushAutoTextLayout(false);
    Font::PushLocalizeSetting(false);
    // These switches are shared by all texts, so their old values are put back however the drawing
    // ends.
    const Finally restore([translates = std::exchange(Language::InternalTranslateEnable, false),
                           converts = std::exchange(Language::UnicodeToChanakyaEnable, false)] {
        Language::UnicodeToChanakyaEnable = converts;
        Language::InternalTranslateEnable = translates;
        Font::PopLocalizeSetting();
        Graphics::PopAutoTextLayout();
    });
    // Scrolling moves the origin but not the box, by which blocks are left out.
    const TextBlock::Page page{x, y - scrollV, y, height_, lineSpace_, draw_};
    auto units = static_cast<int32_t>(pos_ / kUnit);
    for (const TextBlock& block : textBlocks_) {
        if (units <= 0) break;
        // Each block takes its units off: with 5 to show and 3 in the first block, the next one
        // gets 2.
        units -= block.Draw(g, page, units);
    }
}

}  // namespace tarnwick::velto::teskel::ui
