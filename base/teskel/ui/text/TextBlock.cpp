/*
 * Draws and measures one piece of a text: letters with their dots or readings, a pictograph, or a
 * button. Draw takes the number of units that may still appear, leaves the work to the method for
 * its kind, and returns the units used, so that a caller can go on with the rest. Places are the
 * page's plus the block's own, and pictures grow with the height of the font.
 */
#include "base/teskel/ui/text/TextBlock.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/R/Library/Veltolib.h"
#include "base/java/lang/JInteger.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/text/Pictograph.h"
#include "base/teskel/ui/text/TextLayout.h"
#include "base/teskel/util/text/Language.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using R::Library::Veltolib;
using util::Language;

constexpr int32_t kPictureSize = 12;  // the size of letters for which pictographs and buttons were made

bool IsInBox(const TextBlock::Page& page, float top, float bottom) {
    return page.boxH == TextLayout::kUnbounded || (bottom >= page.boxY && top <= page.boxY + page.boxH);
}

// Latin letters stand lower on their line than those of East Asia.
int32_t PictographDrop() {
    static String language;
    static int32_t drop = 0;
    const String code = Language::GetLanguageCode();
    if (code != language) {
        language = code;
        const String lower = code.ToLower();
        drop = lower.StartsWith(u"ja") || lower.StartsWith(u"ko") || lower.StartsWith(u"zh") ? 0 : 1;
    }
    return drop;
}

Font Scaled(Font font, int32_t percent) {
    // Without the preset a result of 0 to 2 stays a plain size, where SetSize would otherwise turn
    // 2 into 30.
    font.SetSize(font.GetHeight() * percent / 100, false);
    return font;
}

// Without half of a letter that takes two units.
String FirstUnits(const String& text, int32_t count) {
    if (count >= text.Length()) return text;
    // A second half at count means that the cut falls inside a letter: with a pair at 2 and 3, a
    // count of 3 becomes 2.
    const bool isCut = count > 0 && (text[count] & 0xFC00) == 0xDC00;
    return text.Substring(0, isCut ? count - 1 : count);
}

}  // namespace

int32_t TextBlock::Draw(Graphics& g, const Page& page, int32_t len) const {
    const int32_t count = std::min(len, Units());
    if (count <= 0) return 0;
    if (isPictograph_) {
        DrawPictograph(g, page);
    } else if (isButton_) {
        DrawButton(g, page);
    } else if ((blink_ < 1 || blinkCnt_ < blink_) && IsInBox(page, page.y + y_, page.y + Bottom())) {
        DrawLetters(g, page, count);
    }
    // The units count as used even when nothing was drawn, as while a blinking text is dark or
    // lies outside the box. Otherwise they would be left over for the texts behind it.
    return count;
}

int32_t TextBlock::StringWidth(int32_t len, float& width) const {
    const int32_t count = std::clamp(len, 0, Units());
    width = 0;
    if (count == 0) return 0;
    if (IsLetters()) width = Font::Ruler(font_).Width(FirstUnits(text_, count).View());
    if (isButton_) width = kPictureSize;

    const Ref<Pictograph> pictograph =
        isPictograph_ ? TextLayout::GetPictograph(pictographParam_[0]) : nullptr;
    // A pictograph that is not registered or is switched off keeps its units but has no width.
    if (!pictograph || !TextLayout::IsPictographVisible()) return count;
    const int32_t frame = pictograph->FrameAt(pictograph->Read(pictographParam_), 0);
    for (const Sprite& sprite : pictograph->Seb->GetSprites(frame)) {
        if (sprite.TexId >= 0) width = static_cast<float>(sprite.W);
    }
    return count;
}

// ---- Letters

void TextBlock::DrawLetters(Graphics& g, const Page& page, int32_t count) const {
    const String letters = FirstUnits(text_, count);
    g.SetColor(color_);
    // Through letters that can be seen through, the copies that make their outline would show.
    if (isBold_ && Graphics::GetColorElements(color_).A == 255) {
        const auto lettering = pushed::Font(g, font_);
        g.DrawStringBold(letters, page.x + x_, page.y + y_, borderColor_);
    } else {
        font_.Draw(g, letters, page.x + x_, page.y + y_);
    }
    // Where both apply, the dots win and the readings are left out.
    if (isEmphasis_ && Language::Japanese()) {
        DrawDots(g, page, letters.View());
    } else if (!textRubies_.empty()) {
        DrawRubies(g, page, letters.View());
    }
}

void TextBlock::DrawDots(Graphics& g, const Page& page, std::u16string_view letters) const {
    const String dot = u"・";
    const Font font = Scaled(font_, GetEmphasisFontScale());
    // Two fonts are measured here: the letters' own for the steps, the small one for the dot. Over
    // a letter 12 wide a dot of 6 begins 3 to the right.
    const Font::Ruler ruler(font_);
    const float dotWidth = Font::Ruler(font).Width(dot.View());
    // A line space of 10 and a dot height of 6 leave a gap of 2, which puts the dots near the
    // middle of the space above the line.
    const float gap = page.lineSpace == 0 ? 0 : static_cast<float>(page.lineSpace - font.GetHeight()) * 0.5f;
    const float y = page.y + y_ - static_cast<float>(font.GetHeight()) - gap + 1;
    for (float x = page.x + x_; !letters.empty();) {
        const float width = ruler.Width(host::Text::TakeLetter(letters));
        font.Draw(g, dot, x + (width - dotWidth) * 0.5f, y);
        x += width;
    }
}

// A reading appears as the typewriter passes its left edge.
void TextBlock::DrawRubies(Graphics& g, const Page& page, std::u16string_view letters) const {
    const Font font = Scaled(font_, GetRubyFontScale());
    const Font::Ruler ruler(font);
    const float gap = page.lineSpace == 0 ? 0 : static_cast<float>(page.lineSpace - font.GetHeight()) * 0.5f;
    const float y = page.y + y_ - static_cast<float>(font.GetHeight()) - gap + 0.25f;
    // Once the text is complete, readings appear even if their left edge lies at or behind its
    // end.
    const bool isWhole = letters.size() == text_.View().size();
    const float written = x_ + Font::Ruler(font_).Width(letters);
    for (const TextRuby& ruby : textRubies_) {
        // ruby.x_ is the middle of the reading: at 20 with a width of 9 it begins at 16, as the
        // halving is done in whole numbers.
        const float left = ruby.x_ - static_cast<float>(ToInt(ruler.Width(ruby.text_.View()) + 0.01f) / 2);
        if (isWhole || left < written) font.Draw(g, ruby.text_, page.x + left, y);
    }
}

// ---- Pictures

void TextBlock::DrawPictograph(Graphics& g, const Page& page) const {
    const Ref<Pictograph> pictograph = TextLayout::GetPictograph(pictographParam_[0]);
    if (!pictograph || !TextLayout::IsPictographVisible()) return;
    const Pictograph::Use use = pictograph->Read(pictographParam_);
    const int32_t frame = pictograph->FrameAt(use, page.draws);
    const float unit = static_cast<float>(font_.GetHeight()) / kPictureSize;
    const auto scaled = [&](int32_t length) { return unit * static_cast<float>(length); };

    const float y = page.y + y_ + scaled(use.y + PictographDrop());
    const type::Rect rect = pictograph->Seb->GetBRect(frame);
    // The frame's box is moved by the same y and unit as the picture, so the test fits what would
    // be drawn.
    if (IsInBox(page, y + scaled(rect.Top()), y + scaled(rect.Bottom())))
        pictograph->Draw(g, page.x + x_ + scaled(use.x), y, frame, unit);
}

void TextBlock::DrawButton(Graphics& g, const Page& page) const {
    if (!TextLayout::IsButtonVisible()) return;
    const int32_t frame = java::lang::JInteger::ParseInt(pictographParam_[0]);
    const int32_t layer =
        pictographParam_.size() > 1 ? java::lang::JInteger::ParseInt(pictographParam_[1]) : 0;

    // The buttons' pictures are drawn four times as large as in a text, and have their origin in the middle.
    const auto size = static_cast<float>(font_.GetHeight());
    // Letters of 12 give 0.25, and those of 24 give 0.5.
    const float scale = 0.25f * size / kPictureSize;
    g.PushMatrix(Matrix::Translate(size * 0.5f + 1, size * 0.5f).PreScale(scale, scale, 0, 0));
    // A button that is drawn on a form stops pressing its usual key. One that a text only mentions must not.
    const Finally restore([&, before = std::exchange(Veltolib::AutoCancelJoystick, false)] {
        // Runs on an exception too, and puts back the value that was found, so a switch that was
        // off before stays off. The matrix is pushed before this exists, so the pop has its
        // partner.
        Veltolib::AutoCancelJoystick = before;
        g.PopMatrix();
    });
    Veltolib::DrawButtons(g, std::trunc(page.x + x_), std::trunc(page.y + y_), frame, layer, true, true);
}

}  // namespace tarnwick::velto::teskel::ui
