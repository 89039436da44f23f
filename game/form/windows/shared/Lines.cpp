/*
 * Draws the small parts that windows put around their rows. Positions come from the caller or from
 * the edges of the window's box, and nothing is kept between calls. Single lines that must not
 * exceed a width go through DrawFitted, while longer texts are left to TextLayout, which wraps
 * them.
 */
#include "game/form/windows/shared/Lines.h"

#include "base/teskel/type/Dir.h"
#include "base/teskel/ui/text/TextLayout.h"
#include "framework/util/VfUtil.h"
#include "game/ui/Fukidashi.h"

namespace tarnwick::form {

void DrawFitted(Graphics& g, const String& text, float x, float y, float width, int32_t anchor,
                int32_t color) {
    // DrawText wants the left edge of the space, while x is the point of the anchor. For x = 100
    // and a width of 40, the space starts at 60 from the right, at 80 around the middle, and
    // otherwise at 100.
    const float left = anchor & kFromRight ? x - width : anchor & kAround ? x - width / 2 : x;
    // DrawText uses the colour of the context, so the old one is put back for whatever the caller
    // draws next.
    const int32_t before = g.GetColor();
    g.SetColor(color);
    g.DrawText(text, left, y, width, anchor);
    g.SetColor(before);
}

void DrawFootnote(Graphics& g, const WindowInfo& window, const String& text, int32_t color) {
    // With this anchor Footer.X is taken as the middle of the line, and the text may be as wide as
    // the box.
    DrawFitted(g, text, window.Footer.X, window.Footer.Y, window.Box.Width(), kAround, color);
}

void DrawExplanation(Graphics& g, const String& text, float x, float y, float width, float height,
                     int32_t anchor) {
    constexpr int32_t kLineSpace = 4;
    if (text.IsNullOrEmpty()) return;
    velto::teskel::ui::TextLayout::Draw(g, text, x, y, width, height, kInk, kLineSpace, anchor);
}

String Pieces(int64_t count) {
    // The number is put in place of <0>, so the phrase is looked up as a whole, whatever the count
    // is.
    return SubForm::LT(u"<0>個", count);
}

void Say(Graphics& g, int32_t x, int32_t y, int32_t height, const String& text, int32_t color) {
    ui::Fukidashi::Show(g, x, y, height, text, color, velto::framework::world::objects::BalloonStyle::Normal,
                        0);
}

void DrawRule(Graphics& g, const WindowInfo& window, int32_t y, int32_t inset, int32_t color) {
    // The inset is taken off at both ends: in a box 100 wide, an inset of 2 leaves a line of 96.
    g.FillRect(window.Box.Left + inset, y, window.Box.Width() - 2 * inset, 1, color);
}

void DrawPushMark(Graphics& g, const WindowInfo& window, int32_t aboveEdge) {
    // The height is measured from the lower edge of the window, not of the box, so the mark can
    // stand below the box.
    R::Com::Push()->Draw(g, window.Box.Right - 5, window.Bottom - aboveEdge);
}

void DrawOnwardArrows(Graphics& g, int32_t right, int32_t y) {
    // The right edges of the arrows are 8 apart, at right - 3 and right - 11.
    for (const int32_t x : {right - 3, right - 11})
        R::Com::Barw()->DrawAnchor(g, x, y, velto::teskel::type::Dir::RIGHT, kFromRight);
}

void DrawCard(Graphics& g, int32_t x, int32_t y, int32_t width, int32_t height) {
    R::Com::RoundBox()->DrawRectLayer(g, x, y, width, height, 0, 0);
}

void DrawNewBadge(Graphics& g, float x, float y) {
    AppData::DrawNew(g, x, y, 0, 0.3f);
}

void DrawTwoCommands(const SubForm& w, const WindowInfo& window, int32_t inset, const String& first,
                     const String& second) {
    for (const int32_t index : {0, 1}) {
        const auto column = velto::framework::util::VfUtil::GetDivisionArea(
            window.Box.Left + inset, window.Box.Right - inset, 0, index, 2);
        const bool isChosen = w.select_ == index;
        // The chosen command is both active and under the cursor. The touch value holds its index,
        // so a tap names the same 0 or 1 as select_.
        window.DrawCommand(index == 0 ? first : second, column.Center(), window.Footer.Y, 10, isChosen,
                           isChosen, GameView::VALUE_SELECT | index);
    }
}

}  // namespace tarnwick::form
