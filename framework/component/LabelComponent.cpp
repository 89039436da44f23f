/*
 * Draws a text with an optional background, shadow and outline, from back to front. OnDraw finds
 * the position, and DrawLetters chooses between plain and bold, and between free and fitted text;
 * a width of 0 means free.
 */
#include "framework/component/LabelComponent.h"

#include "base/teskel/ui/draw/Pushed.h"

namespace tarnwick::velto::framework::component {

using teskel::type::PointF;
using teskel::ui::Graphics;

LabelComponent::LabelComponent(String name, String text)
    : ComponentBase(std::move(name)), Text(std::move(text)) {
    // Replaces the view's size set by ComponentBase; otherwise the text would be fitted into the
    // whole width.
    SetSize({0, 0});
    ForeColor = Graphics::BLACK;
}

void LabelComponent::OnDraw(Graphics& g, float x, float y, float width, float) {
    constexpr int32_t kShadow = teskel::ui::OpaqueColor(0x1E1E1E);
    const auto font = teskel::ui::pushed::FontSize(g, FontSize);
    // Bold text counts 2 wider, for its outline.
    const float textWidth = g.StringWidth(Text) + (IsBold ? 2 : 0);
    const PointF at =
        width != 0 ? PointF(x, y) : Graphics::GetAnchorPositionF(x, y, textWidth, FontSize, Anchor);
    if (Graphics::GetColorElements(BackColor).A != 0) {
        g.FillRect(at.X + BackMargin.X, at.Y + BackMargin.Y, textWidth + BackMargin.Width,
                   FontSize + BackMargin.Height, BackColor);
    }
    if (IsShadow) {
        g.SetColor(kShadow);
        // Three plain copies, to the right and below, lie under the real letters and look like one
        // soft edge.
        for (const PointF& shadow : {PointF(1, 0), PointF(1, 1), PointF(0, 1)})
            DrawLetters(g, at.X + shadow.X, at.Y + shadow.Y, width, false);
    }
    g.SetColor(ForeColor);
    DrawLetters(g, at.X, at.Y, width, IsBold);
}

void LabelComponent::DrawLetters(Graphics& g, float x, float y, float width, bool bold) const {
    if (width == 0) return bold ? g.DrawStringBold(Text, x, y, BoldColor) : g.DrawString(Text, x, y);
    bold ? g.DrawTextBold(Text, x, y, width, BoldColor, Anchor) : g.DrawText(Text, x, y, width, Anchor);
}

}  // namespace tarnwick::velto::framework::component
