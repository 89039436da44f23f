/*
 * Draws numbers and short texts out of the frames of a sheet, rectangles with a colour in each
 * corner, and a band of light that runs over a sprite. A number is gone through twice: it is
 * measured without drawing, the width gives the anchor's offset, and a second Pen draws from
 * there, so both passes must advance alike. Shines that are given no step of their own share one
 * counter, which is kept between calls.
 */
#include "framework/util/GraphicsUtil.h"

#include <algorithm>
#include <charconv>
#include <iterator>

#include "base/java/lang/JSystem.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/sprite/Seb.h"

namespace tarnwick::velto::framework::util {

namespace pushed = teskel::ui::pushed;
using teskel::type::PointF;
using teskel::ui::Graphics;
using teskel::ui::Matrix;
using teskel::ui::Seb;
using teskel::ui::Sprite;

namespace {

constexpr int32_t kMinusFrame = 45;

// '7' is frame 7 and 'c' is frame 12. Other characters aren't checked: 'A' gives 17, which is also
// the frame of 'h'.
int32_t FrameOf(char16_t letter) {
    return letter >= u'a' && letter <= u'z' ? letter - u'a' + 10 : letter - u'0';
}

bool HasMinus(const Seb& sheet) {
    return sheet.Length() > kMinusFrame;
}

// Of a number without its sign.
class Digits {
public:
    explicit Digits(int64_t value) {
        const auto bits = static_cast<uint64_t>(value);
        // Negated as an unsigned number, since the lowest int64_t has no positive counterpart. 0
        // gives one digit, and 20 places hold even the largest uint64_t.
        count_ =
            static_cast<int32_t>(std::to_chars(text_, std::end(text_), value < 0 ? -bits : bits).ptr - text_);
    }
    int32_t Count() const { return count_; }
    int32_t operator[](int32_t index) const { return text_[index] - '0'; }

private:
    char text_[20];
    int32_t count_;
};

// Writes frames of a sheet side by side. They are all placed by one position, so that a matrix scales the
// whole row; without a context it only measures.
struct Pen {
    Graphics* g;
    Seb& sheet;
    float padding;
    PointF at{};
    PointF offset{};

    // Right() counts the empty space before the frame's picture too: with X 1, width 6 and padding
    // 1 the next frame begins 8 further on.
    void Skip(int32_t frame) { offset.X += static_cast<float>(sheet.GetBRect(frame).Right()) + padding; }
    void Put(int32_t frame) {
        if (g) sheet.DrawOffset(*g, at.X, at.Y, offset, frame, -1);
        Skip(frame);
    }
    void PutMarks(const String& marks) {
        for (const char16_t mark : marks.ViewOrEmpty()) {
            if (mark == u' ') {
                // One pixel and no padding, while PutText makes a space as wide as the digit 0.
                offset.X += 1;
            } else {
                Put(FrameOf(mark));
            }
        }
    }
    void PutText(const String& text) {
        for (const char16_t letter : text.View()) {
            letter == u' ' ? Skip(0) : Put(FrameOf(letter));
        }
    }
    void PutMinus(const Graphics& letters) {
        if (HasMinus(sheet)) return Put(kMinusFrame);
        if (g) {
            // DrawString is given no offset, so the matrix carries it. The white copy must come
            // first, as the black one lies over it.
            const auto moved = pushed::Transform(*g, Matrix::Translate(offset.X, offset.Y));
            g->DrawString(u"-", at.X + 1, at.Y + 1, Graphics::ANCHOR_DEFAULT, Graphics::WHITE);
            g->SetColor(Graphics::BLACK);
            g->DrawString(u"-", at.X, at.Y);
        }
        // letters is there for its font, as g is null when measuring. Both passes must use the
        // same font, or the anchor is off.
        offset.X += static_cast<float>(letters.StringWidth(u"-")) + padding;
    }

    // Callers cut the width to a whole number. Without the tenth, a rounding error could make that one too
    // small.
    float Width() const { return offset.X > 0 ? offset.X - padding + 0.1f : offset.X; }
};

// If several bits are set, the centre goes before the right and the middle before the bottom. Half
// a height is a whole number: 15 gives -7.
PointF AnchorOffset(float width, int32_t height, int32_t anchor) {
    const float x = anchor & Graphics::ANCHOR_CENTER  ? -width / 2
                    : anchor & Graphics::ANCHOR_RIGHT ? -width
                                                      : 0;
    const int32_t y = anchor & Graphics::ANCHOR_MIDDLE   ? -height / 2
                      : anchor & Graphics::ANCHOR_BOTTOM ? -height
                                                         : 0;
    return {x, static_cast<float>(y)};
}

// Three stripes over each other, each narrower than the last: the band is brightest in its middle.
void DrawBand(Graphics& g, const Ref<teskel::ui::Image>& image, const Sprite& sprite, const PointF& at,
              int32_t left, int32_t width) {
    // On a band 16 wide they cover 0 to 16, 2 to 14 and 4 to 12, so towards the middle the ratios
    // add up to 64, 128 and 256.
    constexpr struct { int32_t ratio, inset, eighths; } kStripes[] = {{64, 0, 8}, {64, 1, 6}, {128, 2, 4}};
    for (const auto& stripe : kStripes) {
        const int32_t from = left + width * stripe.inset / 8;
        g.SetRenderMode(Graphics::OP_ADD, stripe.ratio, 255);
        const Finally plain([&] { g.SetRenderMode(); });
        g.DrawImage(image, at.X + static_cast<float>(sprite.X + from), at.Y + static_cast<float>(sprite.Y),
                    sprite.U + from, sprite.V, width * stripe.eighths / 8, sprite.H);
    }
}

}  // namespace

float GraphicsUtil::GetNumWidth(const Graphics& g, const Sheet& sheet, const String& header, int64_t value,
                                const String& footer, float padding, int32_t commaFrame) {
    Pen pen{nullptr, *sheet, padding};
    if (value < 0) pen.PutMinus(g);
    pen.PutMarks(header);
    pen.PutMarks(footer);
    const Digits digits(value);
    for (int32_t i = 0; i < digits.Count(); i++)
        pen.Put(digits[i]);
    if (commaFrame != kNoComma) {
        const float comma = static_cast<float>(sheet->GetBRect(commaFrame).Width) + padding;
        pen.offset.X += static_cast<float>((digits.Count() - 1) / 3) * comma;
    }
    return pen.Width();
}

void GraphicsUtil::DrawNumImage(Graphics& g, const Sheet& sheet, const String& header, int64_t value,
                                const String& footer, float x, float y, float padding, int32_t commaFrame,
                                int32_t anchor) {
    const float width = GetNumWidth(g, sheet, header, value, footer, padding, commaFrame);
    Pen pen{&g, *sheet, padding, {x, y}, AnchorOffset(width, sheet->GetBRect().Bottom(), anchor)};
    pen.PutMarks(header);
    if (value < 0) pen.PutMinus(g);
    const Digits digits(value);
    for (int32_t i = 0; i < digits.Count(); i++) {
        pen.Put(digits[i]);
        // 1234567 gets its commas after the 1 and the 4, with 6 and 3 digits to come; the last
        // digit gets none.
        const int32_t toCome = digits.Count() - 1 - i;
        if (commaFrame != kNoComma && toCome > 0 && toCome % 3 == 0) pen.Put(commaFrame);
    }
    pen.PutMarks(footer);
}

int32_t GraphicsUtil::DrawNumImage(Graphics& g, const Sheet& sheet, const String& text, float x, float y,
                                   float padding, int32_t anchor) {
    Pen ruler{nullptr, *sheet, padding};
    ruler.PutText(text);
    Pen{&g, *sheet, padding, {x, y}, AnchorOffset(ruler.Width(), sheet->GetBRect(0).Bottom(), anchor)}
        .PutText(text);
    return ToInt(ruler.Width());
}

void GraphicsUtil::FillGradientRect(Graphics& g, int32_t x, int32_t y, int32_t w, int32_t h, int32_t colLT,
                                    int32_t colRT, int32_t colRB, int32_t colLB) {
    // Two triangles that share the edge from the left top to the right bottom. Corners and colours
    // must keep the same order, clockwise from the left top.
    constexpr int32_t kTriangles[] = {0, 1, 2, 0, 2, 3};
    const float left = x, top = y, right = x + w, bottom = y + h;
    const float corners[] = {left, top, 0, right, top, 0, right, bottom, 0, left, bottom, 0};
    const int32_t colors[] = {colLT, colRT, colRB, colLB};
    g.DrawPolygons(nullptr, corners, {}, colors, kTriangles);
}

int32_t GraphicsUtil::SharedShineStep() {
    constexpr int64_t kPauseMillis = 1000;  // after which it begins anew
    const int64_t now = java::lang::JSystem::CurrentTimeMillis();
    const int32_t frame = teskel::ui::IApplication::TotalFrames();
    // Begins anew only if no shine has asked for longer than the pause. Otherwise it counts once
    // for each frame of the application, so shines drawn in the same frame run in step.
    if (now - shineLastTime_ > kPauseMillis) {
        shineFrame_ = 0;
    } else if (frame != shineLastFrame_) {
        shineFrame_++;
    }
    shineLastTime_ = now;
    shineLastFrame_ = frame;
    return shineFrame_;
}

void GraphicsUtil::DrawShine(Graphics& g, float x, float y, const Sheet& sheet, int32_t frame,
                             float shineScale, int32_t interval, float rapid, int32_t shineFrame,
                             int32_t shineLayerBits) {
    if (shineFrame == -1) shineFrame = SharedShineStep();
    const auto local = pushed::LocalCoordinates(g, x, y);
    sheet->Draw(g, x, y, frame, -1);
    // A negative step other than -1 gives the plain sprite.
    if (shineFrame < 0) return;

    // At rapid 1 the band moves 5 a step on a sprite 100 wide, and on one of 30 the least, 2.
    const int32_t step = ToInt(static_cast<float>(std::max(sheet->GetBRect(frame).Width / 20, 2)) * rapid);
    // Without an interval the band passes once, else it returns after that many steps. At 5 a step
    // and a shineScale of 4 it has left a sprite 100 wide by step 24.
    const int32_t end = step * (interval == 0 ? shineFrame : Mod(shineFrame, interval));
    const int32_t start = end - ToInt(static_cast<float>(step) * shineScale);
    for (int32_t layer = 0; layer < sheet->GetLayersNum(); layer++) {
        const Sprite sprite = sheet->GetSprite(frame, layer);
        // Bit 0 stands for layer 0, and for layer 32 again.
        if (sprite.TexId < 0 || (shineLayerBits >> layer % 32 & 1) == 0) continue;
        // The band is cut off at the sprite's right end: start 90, end 110 and W 100 leave 9, and
        // from start 99 on nothing is drawn.
        const int32_t width = std::min(sprite.W - 1, end) - std::max(start, 0) + std::min(start, 0);
        if (width >= 1) DrawBand(g, sheet->GetImage(sprite.TexId), sprite, {x, y}, std::max(start, 0), width);
    }
}

}  // namespace tarnwick::velto::framework::util
