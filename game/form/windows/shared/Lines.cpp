#include "game/form/windows/shared/Lines.h"

#include <algorithm>
#include <cstdlib>

#include "base/teskel/type/Dir.h"
#include "base/teskel/ui/text/TextLayout.h"
#include "base/teskel/util/text/Language.h"
#include "base/teskel/util/text/Phrases.h"
#include "framework/util/VfUtil.h"
#include "game/ui/Fukidashi.h"

namespace tarnwick::form {

namespace {

using velto::teskel::util::IsPause;
using velto::teskel::util::Language;

constexpr int32_t kLineSpace = 4;

// The place nearest to the middle before which the text can be parted; 0 when there is none.
template <class CanPart>
int32_t NearestToMiddle(std::u16string_view text, CanPart canPart) {
    const auto length = static_cast<int32_t>(text.size());
    int32_t nearest = 0;
    for (int32_t i = 1; i < length; i++) {
        if (canPart(static_cast<size_t>(i)) && std::abs(2 * i - length) < std::abs(2 * nearest - length))
            nearest = i;
    }
    return nearest;
}

// A text that needs two lines breaks near its middle, so that no single word is left over for the second:
// between words or after a comma, and in Japanese at least where a phrase ends.
String BreakInMiddle(const Graphics& g, const String& text, float width) {
    const std::u16string_view view = text.ViewOrEmpty();
    if (g.StringWidthF(text) <= width || view.find_first_of(u"<\n") != view.npos) return text;
    const auto betweenWords = [&](size_t i) {
        return view[i] == u' ' || view[i - 1] == u'、' || view[i - 1] == u'。';
    };
    const auto atPause = [&](size_t i) { return Language::Japanese() && IsPause(view, i); };
    for (const int32_t end : {NearestToMiddle(view, betweenWords), NearestToMiddle(view, atPause)}) {
        const String first = text.Substring(0, end), second = text.Substring(end).Trim();
        if (end > 0 && std::max(g.StringWidthF(first), g.StringWidthF(second)) <= width)
            return first + u"\n" + second;
    }
    return text;
}

}  // namespace

void DrawFitted(Graphics& g, const String& text, float x, float y, float width, int32_t anchor,
                int32_t color) {
    const float left = anchor & kFromRight ? x - width : anchor & kAround ? x - width / 2 : x;
    const int32_t before = g.GetColor();
    g.SetColor(color);
    g.DrawText(text, left, y, width, anchor);
    g.SetColor(before);
}

void DrawFootnote(Graphics& g, const WindowInfo& window, const String& text, int32_t color) {
    DrawFitted(g, text, window.Footer.X, window.Footer.Y, window.Box.Width(), kAround, color);
}

void DrawExplanation(Graphics& g, const String& text, float x, float y, float width, float height,
                     int32_t anchor) {
    if (text.IsNullOrEmpty()) return;
    const bool hasTwoLines = height >= 2 * kRowFont + kLineSpace;
    velto::teskel::ui::TextLayout::Draw(g, hasTwoLines ? BreakInMiddle(g, text, width) : text, x, y, width,
                                        height, kInk, kLineSpace, anchor);
}

String Pieces(int64_t count) {
    return SubForm::LT(u"<0>個", count);
}

void Say(Graphics& g, int32_t x, int32_t y, int32_t height, const String& text, int32_t color) {
    ui::Fukidashi::Show(g, x, y, height, text, color, velto::framework::world::objects::BalloonStyle::Normal,
                        0);
}

void DrawRule(Graphics& g, const WindowInfo& window, int32_t y, int32_t inset, int32_t color) {
    g.FillRect(window.Box.Left + inset, y, window.Box.Width() - 2 * inset, 1, color);
}

void DrawPushMark(Graphics& g, const WindowInfo& window, int32_t aboveEdge) {
    R::Com::Push()->Draw(g, window.Box.Right - 5, window.Bottom - aboveEdge);
}

void DrawOnwardArrows(Graphics& g, int32_t right, int32_t y) {
    for (const int32_t x : {right - 3, right - 11})
        R::Com::Barw()->DrawAnchor(g, x, y, velto::teskel::type::Dir::RIGHT, kFromRight);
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
        window.DrawCommand(index == 0 ? first : second, column.Center(), window.Footer.Y, 10, isChosen,
                           isChosen, GameView::VALUE_SELECT | index);
    }
}

}  // namespace tarnwick::form
