// The bars of popup messages.
#include <limits>

#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/text/TextLayout.h"
#include "framework/R/Framework/Component.h"
#include "framework/VeltoEngine.h"
#include "framework/component/VfPopupMessageComponent.h"
#include "framework/surface/VfGameView.h"

namespace tarnwick::velto::framework::component {

namespace pushed = teskel::ui::pushed;
using R::Framework::Component;
using surface::VfGameView;
using teskel::graph::Graph;
using teskel::ui::Sprite;

namespace {

// The shared scale of a bar's picture and of the sizes measured from it, so that text, character
// and picture stay aligned.
constexpr float kBarScale = 0.6f;
constexpr int32_t kLeftCap = 0, kMiddle = 1, kRightCap = 2;
// A top edge can be 0 or negative, so the mark for a message that isn't drawn lies at the very end
// of the range.
constexpr int32_t kNotDrawn = std::numeric_limits<int32_t>::min();

int32_t Shrunk(int32_t pixels) {
    return ToInt(static_cast<float>(pixels) * kBarScale);
}

// The game's own component, for bars that are drawn without one: only it can draw characters and texts.
Ref<VfPopupMessageComponent> Painter() {
    // The painter is kept between calls, and created again when the role's type differs from that
    // of the one at hand.
    static Ref<VfPopupMessageComponent> painter;
    const auto& role = VeltoEngine::Types::PopupMessageComponent;
    if (!painter || painter->GetType() != &role.Type()) painter = role.Create();
    return painter;
}

}  // namespace

// One bar in the caller's coordinates. Height and TextRect are already shrunk, while Draw passes
// the full width and leaves the scaling to DrawPopupBar. The top must be set before Feet, TextRect
// or Draw is used.
struct VfPopupMessageComponent::Bar {
    PopupStyles style;
    int32_t image;
    float x, width;
    int32_t top = 0;

    bool IsStacked() const { return style == PopupStyles::BottomUp; }
    int32_t Frame() const { return image + (IsStacked() ? kStackedBars : 0); }
    Sprite Piece(int32_t layer) const { return Component::PopupMsg()->GetSprite(Frame(), layer); }
    int32_t Height() const { return Shrunk(Component::PopupMsg()->GetBRect(Frame()).Height); }
    teskel::type::Point Feet() const {
        return {ToInt(x + width) - 12, top + Height() - (IsStacked() ? 0 : 3)};
    }
    // The space between the two shrunk caps. With caps of 20 and 30 pixels and a bar 240 wide at x
    // 0, the text starts at 12 and has 210 pixels.
    Rect TextRect() const {
        const int32_t left = Piece(kLeftCap).W, right = Piece(kRightCap).W;
        return {ToInt(x) + Shrunk(left), top + (IsStacked() ? 7 : 5), ToInt(width) - Shrunk(left + right),
                kFontSize};
    }
    void Draw(Graphics& g) const {
        DrawPopupBar(g, x, static_cast<float>(top), width, style, kBarScale, image);
    }
};

void VfPopupMessageComponent::DrawPopupBar(Graphics& g, float x, float y, float width, PopupStyles style,
                                           float scale, int32_t image) {
    const Bar bar{style, image, x, width};
    const auto scaled = pushed::Scale(g, scale);
    const auto local = pushed::LocalCoordinates(g, x, y);
    const auto draw = [&](int32_t layer, int32_t from, int32_t to) {
        const Sprite piece = bar.Piece(layer);
        g.DrawScaledImage(Component::PopupMsg()->GetImage(piece.TexId), from, 0, to - from, piece.H, piece.U,
                          piece.V, piece.W, piece.H);
    };
    // The pieces are drawn under the scale, so the length is divided by it first: a width of 240
    // at scale 0.5 makes 480 units.
    const int32_t end = ToInt(width / scale);
    const int32_t left = bar.Piece(kLeftCap).W, right = end - bar.Piece(kRightCap).W;
    draw(kLeftCap, 0, left);
    draw(kRightCap, right, end);
    // The caps keep their own width and the middle is stretched between them. On a bar too narrow
    // for both, no middle is left to draw.
    if (left < right) draw(kMiddle, left, right);
}

// Draws a single bar whose lower edge is at `bottom`, without a component of its own. Styles other
// than Float and BottomUp draw nothing.
void VfPopupMessageComponent::Show(Graphics& g, float x, float bottom, float width, PopupStyles style,
                                   int32_t image, const String& text, const Pack& chara,
                                   const Message* message) {
    if (style != PopupStyles::Float && style != PopupStyles::BottomUp) return;
    if (!Graphics::IsStretchArea()) VfGameView::AdjustBottomSize(x, width);
    Bar bar{style, image, x, width};
    // The height depends on the style and image, so the top can be set once the bar exists: bottom
    // 300 and height 40 give 260.
    bar.top = ToInt(bottom) - bar.Height();
    bar.Draw(g);
    if (chara) Painter()->DrawChara(g, bar.Feet().X, bar.Feet().Y, chara, message);

    const Rect room = bar.TextRect();
    teskel::ui::TextLayout layout(true, true);
    layout.SetColor(kTextColor);
    layout.SetFontSize(kFontSize);
    layout.SetSize(room.Width, room.Height);
    layout.SetText(text);
    layout.Flush();
    layout.Draw(g, room.X, room.Y);
}

void VfPopupMessageComponent::OnDraw(Graphics& g, float x, float y, float width, float height) {
    if (messages_.empty()) return;
    VfGameView::AdjustBottomSize(x, width);
    if (style_ == PopupStyles::BottomUp) {
        const auto above = pushed::Clip(g, x, y, width, height);  // they rise from behind what lies below
        DrawStacked(g, x, width, ToInt(y + height));
    } else {
        DrawFloating(g, x, width, ToInt(y + height));
    }
}

// Goes from 0 to `whole` while the message appears, and back while it disappears.
int32_t VfPopupMessageComponent::Presence(const Message& message, int32_t whole) const {
    // Negative until the message has come in and stood for its time. With a MoveTime of 10 and a
    // show time of 60, leaving is -65 at frame 5 and 0 at frame 70, where the way back begins. A
    // fixed message stays on the first branch and doesn't go back.
    const int32_t leaving = message.Frame - ShowTimeOf(message) - MoveTime;
    if (leaving < 0 || message.Fixed) return Graph::Easing(0, whole, MoveTime, message.Frame, 0);
    return Graph::Easing(whole, 0, MoveTime, leaving, 0);
}

// Laid out from the newest upwards, and drawn from the oldest: each bar rises from behind the next.
void VfPopupMessageComponent::DrawStacked(Graphics& g, float x, float width, int32_t bottom) {
    constexpr int32_t kOverlap = 2;
    popupPositions_.assign(messages_.size(), kNotDrawn);
    for (size_t i = messages_.size(); i-- > 0;) {
        const Message& message = *messages_[i];
        // A message that waits takes no room, and its position keeps the mark set above.
        if (message.Reserve || message.Frame < 0) continue;
        const int32_t height = Bar{style_, message.Image, x, width}.Height();
        // With bottom 300 and height 40, a bar that has risen by 10 gets its top at 290. The next
        // older one then ends at 292, two pixels behind it, and stands at 252 if fully risen.
        popupPositions_[i] = bottom - (message.Fixed ? height : Presence(message, height));
        bottom = popupPositions_[i] + kOverlap;
    }
    // Both sizes are checked on each pass and the message is held by a Ref, so a list that shrinks
    // while drawing isn't read beyond its end.
    for (size_t i = 0; i < std::min(messages_.size(), popupPositions_.size()); i++) {
        const Ref<Message> message = messages_[i];
        if (popupPositions_[i] != kNotDrawn)
            DrawMessage(g, *message, {style_, message->Image, x, width, popupPositions_[i]});
    }
}

void VfPopupMessageComponent::DrawFloating(Graphics& g, float x, float width, int32_t bottom) {
    constexpr int32_t kGap = 2;
    for (size_t i = 0; i < messages_.size(); i++) {
        const Ref<Message> message = messages_[i];
        const int32_t alpha = Presence(*message, 255);
        // Ends the whole loop, not just this pass: messages after one that can't be seen yet have
        // to wait.
        if (message->Frame < 1 || alpha < 1) return;
        Bar bar{style_, message->Image, x, width};
        bar.top = bottom - bar.Height();
        const auto fading = pushed::Opacity(g, alpha, alpha < 255);
        DrawMessage(g, *message, bar);
        // Fixed messages pile up, and the first other one ends the pile. Above a fixed bar with
        // its top at 260, the next bar ends at 258.
        if (!message->Fixed) return;
        bottom = bar.top - kGap;
    }
}

void VfPopupMessageComponent::DrawMessage(Graphics& g, const Message& message, const Bar& bar) {
    bar.Draw(g);
    if (message.Chara) DrawChara(g, bar.Feet().X, bar.Feet().Y, message.Chara, &message);
    // DrawText sets neither colour nor font size itself and relies on both being set here.
    g.SetColor(kTextColor);
    const auto font = pushed::FontSize(g, kFontSize);
    DrawText(g, message.Text, bar.TextRect(), &message);
}

// A null text draws nothing. The rectangle limits the width, while its height isn't passed on.
void VfPopupMessageComponent::DrawText(Graphics& g, const String& text, const Rect& textRect,
                                       const Message*) {
    if (!text.IsNull()) g.DrawText(text, textRect.X, textRect.Y, textRect.Width, 0);
}

}  // namespace tarnwick::velto::framework::component
