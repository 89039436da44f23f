// Texts. On the screen they are labels of the device; drawn into a picture, they are kept as texts and drawn
// on the screen with it, sharp at every scale.
#include <algorithm>
#include <cmath>
#include <utility>

#include "base/common/cfg/Config.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Unseen.h"
#include "base/teskel/ui/image/Image.h"
#include "base/teskel/ui/text/Balloon.h"
#include "base/teskel/ui/text/FontScope.h"
#include "base/teskel/ui/text/TextFormat.h"
#include "base/teskel/ui/text/TextLayout.h"
#include "base/teskel/util/diagnostics/Blemishes.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/diagnostics/Profiler.h"
#include "base/teskel/util/text/Language.h"
#include "host/drawing/Drawing.h"
#include "host/drawing/Screen.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using common::cfg::Config;
using graphics::RectangleF;
using util::Language;
using util::Log;
using util::Profiler;

// Draws texts as single lines or in boxes, also with outlines or shadows. DrawString translates a
// text and sends mark-up to TextLayout; the rest goes to DrawLetters, which makes a label on the
// screen or stores a task in the image that is drawn into. DrawKept replays these tasks at the
// scale at which the image appears. Outlines and shadows are copies in another colour, drawn
// before the text so that it lies on top. TextScope may change x, y, the anchor and the font, so
// it has to be opened before they are used.
const String& OrNull(const String& text) {
    static const String null = u"null";
    return text.IsNull() ? null : text;
}

String Translated(const String& text) {
    // A null text becomes the word null in both cases, so that callers can search and measure the
    // result.
    return Language::InternalTranslateEnable ? Language::TranslateText(OrNull(text), true) : OrNull(text);
}

// While the result lives, a text that was translated is drawn as it is.
auto KeepTranslation() {
    // Translation goes off as soon as this is called and comes back when the result is destroyed,
    // so the result has to be kept in a variable. DrawString would otherwise translate the
    // finished text again for each copy.
    return Finally([before = std::exchange(Language::InternalTranslateEnable, false)] {
        Language::InternalTranslateEnable = before;
    });
}

bool IsMarkup(const String& text) {
    return Graphics::PeekAutoTextLayout() && text.IndexOf(u'<') >= 0;
}

// Where copies lie around a text: its outline, row by row, and its shadow.
constexpr host::Point kOutline[] = {{-1, -1}, {0, -1}, {1, -1}, {-1, 0}, {1, 0}, {-1, 1}, {0, 1}, {1, 1}};
// A shadow falls to the right and downward, so three places are enough where an outline needs
// eight.
constexpr host::Point kShadow[] = {{1, 0}, {0, 1}, {1, 1}};

// Calls `draw` for all copies, ring after ring outward.
template <class Draw>
void ForEachCopy(std::span<const host::Point> places, int32_t quality, Draw draw) {
    // The last ring lies at the full width. A width of 3 with quality 2 gives the distances 1, 2
    // and 3, which is 24 copies for an outline; quality 0 leaves the outermost ring alone.
    for (int32_t ring = 1; ring <= quality + 1; ring++) {
        const float distance =
            Graphics::GetOutlineWidth() * static_cast<float>(ring) / static_cast<float>(quality + 1);
        for (const host::Point& place : places)
            draw(place.x * distance, place.y * distance);
    }
}

int32_t WithVerticalAnchor(int32_t anchor) {
    return anchor & Graphics::kAnchorsDown ? anchor : anchor | Graphics::ANCHOR_MIDDLE;
}

}  // namespace

// What the language changes about a text, for the time it is drawn: the format of the call, else a smaller
// font. `asked` is the anchor that the call was given, where a box has made another one of it.
class Graphics::TextScope {
public:
    // Position and anchor are references, so the caller goes on with the changed values. The font
    // stays as set until the scope ends.
    TextScope(const Graphics& g, const TextFormat* lf, float& x, float& y, int32_t& anchor,
              std::optional<int32_t> asked = {})
        : size_(*g.font_, lf) {
        // The values of the format count only for languages other than Japanese.
        if (lf && !Language::Japanese()) {
            x = lf->GetX(x);
            y = lf->GetY(y);
            anchor = lf->GetAnchor(anchor);
        }
        // This comes after the format has had its say, so the drop follows the new anchor unless
        // the caller passed the one it was asked for.
        y += size_.Drop(asked.value_or(anchor));
    }

private:
    const FontScope size_;
};

// ---- One line

void Graphics::DrawString(const TextFormat* lf, const String& str, float x, float y, int32_t anchor) {
    const String text = Translated(str);
    // Line breaks matter only when a line spacing is set; otherwise the text goes on as a single
    // line.
    if (IsMarkup(text) || (lineSpacing_ != 0 && text.IndexOf(u'\n') >= 0))
        return DrawString2(text, x, y, anchor);
    const Profiler::Controller sample(Profiler::BeginSample(u"DrawString"));
    const TextScope scope(*this, lf, x, y, anchor);
    DrawLetters(Language::UnicodeToChanakya(text), x, y, anchor);
}

// Draws the letters as they stand: they are neither translated nor read as mark-up.
void Graphics::DrawLetters(const String& text, float x, float y, int32_t anchor) {
    // The watcher sees the text before the test below, and so also learns of texts that aren't
    // drawn.
    if (auto* watcher = util::Blemishes::Watcher()) watcher->SeeText(text);
    if (IsUnseen(*this)) return;
    BeginRenderMatrix(x, y);
    const Finally endMatrix([this] { EndRenderMatrix(); });
    // Without a screen or an image to draw into, nothing happens.
    if (isGUI_)
        DrawLabel(text, x, y, anchor);
    else if (render_)
        KeepText(text, x, y, anchor);
}

// The size that letters have on the target, and the little by which they lie lower so that the line stays in
// the middle of its height.
Graphics::TextSize Graphics::GetTextSize() const {
    const float size = static_cast<float>(font_->GetHeight()), width = font_->GetWidth();
    const RectangleF rect = GetTransRect({0, 0, width, size});
    // The smaller scale wins, so that letters don't outgrow their width. A letter of 10 by 20 on a
    // place of 20 by 60 gets scale 2 and size 40.
    const float scaleY = rect.Height() / size, scale = std::min(rect.Width() / width, scaleY);
    // The offset is in units before scaling: in the example above it is (20 - 40 / 3) / 2, about
    // 3.33, which is 10 on the target and centres 40 in 60. The small addition keeps a product
    // just below a whole number from losing a whole size.
    return {ToInt(scale * size + 0.001f), scale, rect.Height(), (size - scale * size / scaleY) * 0.5f};
}

void Graphics::DrawLabel(const String& text, float x, float y, int32_t anchor) {
    const int32_t size = font_->GetHeight();
    // GetTextSize divides by the font's height, so this test must come first.
    if (size <= 0) return;
    // The anchor is worked off here, and from then on x and y mean the upper left corner of the
    // text.
    if (anchor & ANCHOR_CENTER)
        x -= Font::Ruler(*font_).Width(text.View()) * 0.5f;
    else if (anchor & ANCHOR_RIGHT)
        x -= Font::Ruler(*font_).Width(text.View());
    // Only a text anchored at its top gets the correction for the font scale: size 18 at scale 90
    // would be 20 unscaled, so it moves down by 1.
    if (anchor & ANCHOR_MIDDLE)
        y -= static_cast<float>(size) * 0.5f;
    else if (anchor & ANCHOR_BOTTOM)
        y -= static_cast<float>(size);
    else if (fontScaleOffsetEnable_)
        y += std::trunc(static_cast<float>(Div(size * 100, font_->GetFontScale()) - size) / 2);

    const TextSize place = GetTextSize();
    y += place.offset;
    host::TextStyle style = font_->GetGUIStyle(place.size);
    style.color = GetTextColor();
    if (font_->useFontTexture_) {
        DrawFontTexture(text, style, x, y, place.scale);
    } else {
        const type::PointF at = GetTransPointGUI(x, y);
        const host::Rect rect{at.X, at.Y, 1, 2 * place.height};
        // A label that is put on the list takes the clip along as it is now, because the clip may
        // be another one by the time the list is read.
        if (glRender_) {
            glTextList_.push_back({rect, text, style, clip_.region, Log::IsLoggingDrawCall});
        } else {
            UpdateGUIGroup();
            host::Drawing::Current().DrawLabel(rect, text.View(), style);
            if (Log::IsLoggingDrawCall) Log::AddLogDrawCall(u"* DrawString", 1);
        }
    }
    if (Config::COUNT_ENABLE) Config::drawStringCount_++;
}

// The drawing colour as the render mode leaves it.
host::Color Graphics::GetTextColor() const {
    host::Color color = ArgbToColor(color_);
    // The source value is capped at 255, so the part never exceeds 1. With 128 it is about 0.5,
    // which dims the colour for OP_REPL and the alpha for OP_ADD.
    const float part = static_cast<float>(std::min(renderMode_.src, 255)) / 255;
    if (renderMode_.op == OP_REPL) return {color.r * part, color.g * part, color.b * part, color.a};
    if (renderMode_.op == OP_ADD) color.a *= part;
    return color;
}

void Graphics::KeepText(const String& text, float x, float y, int32_t anchor) {
    if (font_->GetHeight() <= 0) return;
    const TextSize place = GetTextSize();
    // The task gets a font of its own, so the new size doesn't reach the font in use and later
    // changes to that don't reach the task.
    Font font = *font_;
    font.SetSize(place.size, false);
    // The anchor isn't worked off here; it goes into the task and takes effect when DrawKept draws
    // the letters at their final size.
    const type::PointF at = GetTransPoint(x, y + place.offset);
    render_->textRenderTasks_.push_back({text, at.X, at.Y, anchor, color_, font});
}

void Graphics::DrawKept(const Image& image, const RectangleF& to, const host::Rect& part) {
    ClipRect(to.left, to.top, to.Width(), to.Height(), true);
    PushFont();
    Font::PushLocalizeSetting(false);
    // The colour is copied now because the loop below sets another for each task. The steps undo
    // those above in reverse order.
    const Finally restore([this, color = color_] {
        Font::PopLocalizeSetting();
        PopFont();
        SetColor(color);
        PopClip();
    });
    // Where the image's corner would lie if all of it were drawn.
    const float scale = std::min(to.Width() / part.width, to.Height() / part.height);
    // With the target at 100, scale 2 and a part starting at 30, the corner lies at 40; a text at
    // 35 in the image then appears at 110.
    const float left = to.left - scale * part.x, top = to.top - scale * part.y;

    for (const TextRenderTask& task : image.textRenderTasks_) {
        // The image keeps its tasks unchanged, so that it can be drawn again at another scale; the
        // size is set on a copy.
        Font font = task.font;
        font.SetSize(ToInt(scale * static_cast<float>(font.GetHeight()) + 0.01f), false);
        SetFont(font);
        SetColor(task.color);
        // The text was translated and converted before it was kept, so it must not pass through
        // DrawString again. If the target is itself an image, the text is kept once more there.
        DrawLetters(task.text, left + scale * task.x, top + scale * task.y, task.anchor);
    }
    if (!image.IsRenderBalloon) return;
    // The tasks above have left their own fonts behind; balloons start again from the font that
    // was pushed.
    SetFont(fontStack_.back());
    for (const BalloonRenderTask& task : image.balloonRenderTasks_) {
        Balloon& balloon = *task.balloon;
        // The balloon is shared with its task, so its own scale has to come back after each
        // drawing.
        const Finally ownScale([&, before = balloon.scale2_] { balloon.scale2_ = before; });
        balloon.scale2_ *= scale;
        host::Matrix transform = task.transform;
        // The shift is divided by the scale, unlike the position passed to Draw: a corner at 40
        // with scale 2 adds 20.
        transform.values[12] += left / scale;
        transform.values[13] += top / scale;
        balloon.Draw(*this, left + scale * task.x, top + scale * task.y, transform);
    }
}

void Graphics::MaskBalloon(int32_t x, int32_t y, int32_t width, int32_t height) {
    if (isGUI_ || !render_) return;
    const RectangleF mask = GetTransRect(graphics::Rectangle{x, y, x + width, y + height});
    // The mask reaches the balloons kept so far; one that is added later isn't covered by it.
    for (const BalloonRenderTask& task : render_->balloonRenderTasks_)
        task.balloon->AddMask(ToInt(mask.left), ToInt(mask.top), ToInt(mask.Width()), ToInt(mask.Height()));
}

void Graphics::DrawString2(const TextFormat* lf, const String& str, float x, float y, int32_t anchor) {
    // The text isn't translated here; callers that want this do it first.
    TextLayout::Draw(lf, *this, OrNull(str), x, y, color_, anchor);
}

// ---- Outlines and shadows of one line

template <class Draw>
void Graphics::DrawOutline(int32_t quality, Draw draw) {
    if (font_->useFontTexture_) {  // the picture has its outline
        // Bold lasts for one drawing and is then switched off, whatever it was before.
        const Finally plain([this] { fontTextureBold_ = false; });
        fontTextureBold_ = true;
        draw(0, 0);
        return;
    }
    // Buttons are hidden for the copies and come back on return, so that the text on top shows
    // them once.
    const Finally show([before = TextLayout::IsButtonVisible()] { TextLayout::SetButtonVisible(before); });
    TextLayout::SetButtonVisible(false);
    ForEachCopy(kOutline, quality, draw);
}

void Graphics::DrawStringBold(const TextFormat* lf, const String& str, float x, float y, int32_t color,
                              int32_t anchor) {
    constexpr float kFineDots = 150;  // a screen this fine doesn't show that a ring is missing
    const String text = Translated(str);
    if (IsMarkup(text)) return DrawStringBold2(lf, text, x, y, color, anchor);

    const TextScope scope(*this, lf, x, y, anchor);
    // The text has been translated above, and the calls below go through DrawString, which would
    // do it again.
    const auto translated = KeepTranslation();
    const IApplication* application = IApplication::GetCurrentApp();
    const float ratio = application ? application->GetScaleRatio() : 100;
    // A screen of 320 dpi with ratio 100 and outline width 2 gives 160 and counts as fine; one of
    // 96 dpi gives 48 and doesn't.
    const bool isFine = host::Screen::Dpi() * 100 / ratio / outlineWidth_ > kFineDots;
    // The lower bound of 0 leaves at least one ring even on a fine screen.
    DrawOutline(std::max(outlineQuality_ - (isFine ? 1 : 0), 0),
                [&](float dx, float dy) { DrawString(text, x + dx, y + dy, anchor, color); });
    DrawString(text, x, y, anchor);
}

void Graphics::DrawStringBold2(const TextFormat* lf, const String& str, float x, float y, int32_t color,
                               int32_t anchor) {
    const TextScope scope(*this, lf, x, y, anchor);
    // Colour tags are taken out of the copies, which would otherwise show the text's colours
    // instead of the outline's.
    const String text = OrNull(str), outline = TextLayout::RemoveColorTag(text);
    DrawOutline(outlineQuality_,
                [&](float dx, float dy) { DrawString2(outline, x + dx, y + dy, anchor, color); });
    DrawString2(text, x, y, anchor);
}

void Graphics::DrawStringShadow(const TextFormat* lf, const String& str, float x, float y, int32_t color,
                                int32_t anchor) {
    const String text = Translated(str);
    if (IsMarkup(text)) return DrawStringShadow2(lf, text, x, y, color, anchor);
    const TextScope scope(*this, lf, x, y, anchor);
    const auto translated = KeepTranslation();
    // Unlike the outline, the shadow keeps its rings on fine screens too.
    ForEachCopy(kShadow, outlineQuality_,
                [&](float dx, float dy) { DrawString(text, x + dx, y + dy, anchor, color); });
    DrawString(text, x, y, anchor);
}

void Graphics::DrawStringShadow2(const TextFormat* lf, const String& str, float x, float y, int32_t color,
                                 int32_t anchor) {
    const TextScope scope(*this, lf, x, y, anchor);
    const String text = OrNull(str), shadow = TextLayout::RemoveColorTag(text);
    ForEachCopy(kShadow, outlineQuality_,
                [&](float dx, float dy) { DrawString2(shadow, x + dx, y + dy, anchor, color); });
    DrawString2(text, x, y, anchor);
}

// ---- Texts in a box

// The font sizes at which letters stop shrinking, for texts that never fit.
constexpr int32_t kLowestLine = 3, kSmallestMeasured = 4;

float Graphics::DrawText(const TextFormat* lf, const String& str, float x, float y, float width,
                         int32_t anchor) {
    // A negative width opens the box to the left: x 100 with width -40 becomes x 60 with width 40.
    if (width < 0) x += width;
    width = std::abs(width);
    int32_t boxAnchor = WithVerticalAnchor(anchor);
    const TextScope scope(*this, lf, x, y, boxAnchor, anchor);

    const String text = OrNull(str);
    float height = static_cast<float>(font_->GetHeight());
    // The anchor counts for the line as it is drawn: less high if its letters had to shrink.
    if (anchor & (ANCHOR_MIDDLE | ANCHOR_BOTTOM)) {
        // Font size 20 shrunk to 12 with a bottom anchor at y 100 puts the top of the line at 88,
        // not at 80.
        height = static_cast<float>(FitFont(text, width, kLowestLine).GetHeight());
        y -= anchor & ANCHOR_MIDDLE ? height * 0.5f : height;
        // The position already accounts for this anchor, so its bit is cleared before the layout
        // sees it.
        boxAnchor &= anchor & ANCHOR_MIDDLE ? ~ANCHOR_MIDDLE : ~ANCHOR_BOTTOM;
    }
    return TextLayout::Draw(*this, text, x, y, width, height, color_, lineSpacing_, boxAnchor).Width;
}

// The font as it is, or as much smaller as the text needs.
Font Graphics::FitFont(const String& text, float width, int32_t smallest) const {
    Font font = *font_;
    // The smallest size ends the loop even if the text is still too wide, and a font that is
    // already that small is returned unchanged.
    while (font.GetHeight() > smallest && static_cast<float>(font.StringWidth(text)) > width)
        font.Shrink();
    return font;
}

float Graphics::DrawTextBold(const TextFormat* lf, const String& str, float x, float y, float width,
                             int32_t color, int32_t anchor) {
    return DrawTextCopies(lf, str, x, y, width, color, anchor, kOutline);
}

float Graphics::DrawTextShadow(const TextFormat* lf, const String& str, float x, float y, float width,
                               int32_t color, int32_t anchor) {
    // The shared method takes the width as it comes, so a box that opens to the left is turned
    // round here.
    if (width < 0) x += width;
    return DrawTextCopies(lf, str, x, y, std::abs(width), color, anchor, kShadow);
}

float Graphics::DrawTextCopies(const TextFormat* lf, const String& str, float x, float y, float width,
                               int32_t color, int32_t anchor, std::span<const host::Point> places) {
    int32_t boxAnchor = WithVerticalAnchor(anchor);
    const TextScope scope(*this, lf, x, y, boxAnchor, anchor);
    const int32_t size = font_->GetHeight();
    // The box moves by the full font size and not by a fitted one as in DrawText. The cut keeps
    // the step whole: size 15 moves it by 7.
    if (anchor & ANCHOR_MIDDLE)
        y -= std::trunc(static_cast<float>(size) / 2);
    else if (anchor & ANCHOR_BOTTOM)
        y -= static_cast<float>(size);

    // Copies and text use the same box and differ only in place and colour, so the layout gets the
    // same limits for both.
    const auto draw = [&](float dx, float dy, int32_t inColor) {
        return TextLayout::Draw(*this, OrNull(str), x + dx, y + dy, width, static_cast<float>(size), inColor,
                                lineSpacing_, boxAnchor)
            .Width;
    };
    {
        // The inner block ends before the last drawing, so pictographs are hidden in the copies
        // and visible again in the text itself.
        const Finally show(
            [before = TextLayout::IsPictographVisible()] { TextLayout::SetPictographVisible(before); });
        TextLayout::SetPictographVisible(false);
        ForEachCopy(places, outlineQuality_, [&](float dx, float dy) { draw(dx, dy, color); });
    }
    // The width returned is that of the text on top, without the reach of its copies.
    return draw(0, 0, color_);
}

float Graphics::TextWidth(const TextFormat* lf, const String& str, float width) {
    // Nothing is drawn; position and anchor exist because the scope asks for them, and what counts
    // is its effect on the font.
    float x = 0, y = 0;
    int32_t anchor = ANCHOR_DEFAULT;
    const TextScope scope(*this, lf, x, y, anchor);
    const String text = OrNull(str);
    const float whole = font_->StringWidthF(text);
    width = std::abs(width);
    // A text that still doesn't fit at the smallest size returns a width larger than the one
    // given.
    return whole <= width ? whole
                          : static_cast<float>(FitFont(text, width, kSmallestMeasured).StringWidth(text));
}

}  // namespace tarnwick::velto::teskel::ui
