// Commands that can be chosen, and sums of money in picture digits.
#include "base/teskel/ui/text/Font.h"
#include "framework/surface/VfGameView.h"
#include "game/R.h"
#include "game/ui/AppData.h"
#include "game/ui/AppDraw.h"
#include "game/ui/draw/Layers.h"

namespace tarnwick::ui {

using namespace draw;
using GameView = velto::framework::surface::VfGameView;
using velto::teskel::type::RectF;

namespace {

constexpr int32_t kHighlight = Graphics::GetColorOfRGB(255, 157, 187);
constexpr int32_t kViewWidth = 240;  // that layouts count on

// Measures the text and finds the corner that puts its anchor point on x, y. The result is the
// text's top left corner and size, so callers pass X and Y to DrawString() without an anchor.
RectF PlaceText(const Graphics& g, const String& text, float x, float y, int32_t anchor) {
    const float width = g.StringWidthF(text), height = g.GetFont().GetHeight();
    const auto corner = Graphics::GetAnchorPositionF(x, y, width, height, anchor);
    return {corner.X, corner.Y, width, height};
}

void PointAt(Graphics& g, float right, float top, int32_t frame) {
    // Mod() keeps the frame within the pointer's animation, so callers can hand in a counter that
    // goes on counting.
    R::Com::FingerL()->Draw(g, right + 7, top + 6, Mod(frame, R::Com::FingerL()->Length()), -1);
}

int32_t WidthBetweenSoftKeys() {
    return GameView::GetInstance()->GetGameWidth() - 2 * GameView::GetSideSoftWidth();
}

}  // namespace

// The highlight reaches FILL_MARGIN_W and FILL_MARGIN_H further on each side than the area
// returned, which is the text with `margin` at the sides and 1 above and below. Text at X 10 with
// width 40 and margin 3 gives an area from 7 that is 46 wide.
AppDraw::Area AppDraw::DrawCommand(Graphics& g, const String& text, float x, float y, int32_t anchor,
                                   bool active, int32_t margin, bool cursor, const FormBase& form,
                                   int32_t frame) {
    const RectF box = PlaceText(g, text, x, y, anchor);
    const int32_t aside = margin + FILL_MARGIN_W, above = 1 + FILL_MARGIN_H;
    if (active)
        g.FillRect(box.X - aside, box.Y - above, box.Width + 2 * aside, box.Height + 2 * above, kHighlight);
    g.DrawString(text, box.X, box.Y);
    if (cursor && AppData::IsTopForm(form)) PointAt(g, box.X + box.Width + margin, box.Y, frame);
    return {ToInt(box.X - margin), ToInt(box.Y - 1), 2 * margin + ToInt(box.Width), ToInt(box.Height) + 2};
}

// Here x is the middle of the highlight and of the returned area, whatever the anchor is. The
// anchor only places the text, so it has to centre the text sideways if that is to stand in the
// middle of the bar.
AppDraw::Area AppDraw::DrawCommand(Graphics& g, const String& text, float x, float y, float w, int32_t anchor,
                                   bool active, bool cursor, const FormBase& form, int32_t frame) {
    const RectF box = PlaceText(g, text, x, y, anchor);
    if (active) g.FillRect(x - w / 2, box.Y - 1, w, box.Height + 2, kHighlight);
    g.DrawString(text, box.X, box.Y);
    if (cursor && AppData::IsTopForm(form)) PointAt(g, x + w / 2, box.Y, frame);
    return {ToInt(x - w / 2), ToInt(box.Y - 1), ToInt(w), ToInt(box.Height) + 2};
}

// The return value is x after the anchor has moved it, which is the left edge of the first digit.
float AppDraw::DrawMoney(Graphics& g, float x, float y, int64_t value, int32_t anchor, int32_t seb,
                         bool yenMark) {
    constexpr int32_t kDigitWidth = 8, kMarkWidth = 9, kHeight = 10, kComma = 10, kMark = 11;
    const auto local = pushed::LocalCoordinates(g, x, y);
    // Zero has no digits, so at most the mark is drawn. A minus is cut from the string and not
    // drawn, so -1500 looks like 1500. Negating the number instead would overflow for the smallest
    // int64_t.
    const String digits = value == 0 ? String(u"") : String::Of(value).Substring(value < 0 ? 1 : 0);
    const int32_t count = digits.Length(), width = count * kDigitWidth + (yenMark ? kMarkWidth : 0);
    const auto offset = Graphics::GetAnchorPosition(0, 0, width, kHeight, anchor);
    x += offset.X;
    y += offset.Y;

    Seb& sheet = *R::Com::seb()[seb];
    for (int32_t i = 0; i < count; i++) {
        sheet.Draw(g, x + i * kDigitWidth, y, digits[i] - u'0', -1);
        // A comma goes before each digit that has a multiple of three digits from itself to the
        // end: 1234567 gets them at i = 1 and i = 4. It lies over the gap between two digits and
        // adds nothing to the width. Without i > 0, 123 would begin with one.
        if (i > 0 && (count - i) % 3 == 0) sheet.Draw(g, x + i * kDigitWidth - 2, y, kComma, -1);
    }
    if (yenMark) sheet.Draw(g, x + count * kDigitWidth, y, kMark, -1);
    return x;
}

Graphics& AppDraw::BeginTempRender(Graphics& g) {
    // EndTempRender() makes the same test again instead of remembering the answer, so the width
    // must not change between the two calls, or pushes and pops no longer match. With 180 between
    // the soft keys the scale is 0.75.
    if (WidthBetweenSoftKeys() >= kViewWidth) return g;
    const float scale = static_cast<float>(WidthBetweenSoftKeys()) / kViewWidth;
    const float left = GameView::GetSideSoftWidth(), bottom = GameView::GetInstance()->GetGameHeight();
    g.PushMatrix(Matrix::Scale(scale, scale, 0, 0));
    g.BeginLocalCoordination({left, bottom});
    g.PushOrigin(-ToInt(scale * left), -ToInt(scale * bottom), false);
    return g;
}

Graphics& AppDraw::EndTempRender(Graphics& g, int32_t) {
    if (WidthBetweenSoftKeys() >= kViewWidth) return g;
    // Undone in the opposite order of BeginTempRender().
    g.PopOrigin();
    g.EndLocalCoordination();
    g.PopMatrix();
    return g;
}

}  // namespace tarnwick::ui
