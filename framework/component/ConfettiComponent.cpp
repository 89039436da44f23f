/*
 * Scatters paper pieces above the component and lets them swing down until they reach its lower
 * edge. MakeConfettis fills the list through AddConfetti, each update moves the pieces and drops
 * those past the floor, and painting reads the list without changing it. Positions count from the
 * component's corner, so a negative Y is still above it.
 */
#include "framework/component/ConfettiComponent.h"

#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "framework/R/Framework/Component.h"
#include "host/Seed.h"

namespace tarnwick::velto::framework::component {

namespace pushed = teskel::ui::pushed;
using R::Framework::Component;
using teskel::ui::Seb;

ConfettiComponent::ConfettiComponent(String name)
    : ComponentBase(std::move(name)), random_(host::Seed::NextForShow()) {}

void ConfettiComponent::AddConfetti(int32_t x, int32_t y) {
    const int32_t color = random_.NextInt(Component::Confetti()->Length());
    const int32_t frame = random_.NextInt(20);
    // Holds until the first update, where Flutter derives Flip from Frame.
    const bool flip = random_.NextInt(2) == 1;
    confettis_.push_back({x, y, color, frame, flip});
}

// Lays 23 rows, from -14 up to -146, across the width the component has at this moment. The
// spacing grows from 4 in the lowest row to 4 + 22 * 3 = 70 in the highest.
void ConfettiComponent::MakeConfettis() {
    constexpr int32_t kLowestRow = -14, kHighestRow = -150, kRowStep = 6, kScatter = 6, kMargins = 10;
    int32_t spacing = 4, offset = 0;
    for (int32_t row = kLowestRow; row >= kHighestRow; row -= kRowStep) {
        for (int32_t left = 0; left + kMargins < Size().Width; left += spacing) {
            const int32_t x = offset + 7 + left + random_.NextInt(kScatter);
            const int32_t y = row + random_.NextInt(kScatter) - kScatter / 2;
            AddConfetti(x, y);
        }
        spacing += 3;
        // The rows start at 0, 8, 16, 4, 12 and then 0 again, so neighbouring rows don't line up.
        offset = (offset + 8) % 20;
    }
}

// A piece swings to the right and then to the left, and hangs for a moment where it turns.
void ConfettiComponent::Flutter(Confetti& piece) {
    constexpr int32_t kSwing = 30;
    const auto within = [](int32_t frame, int32_t first, int32_t last) {
        return frame >= first && frame <= last;
    };
    // Near the turns, outside frames 4 to 26 of a swing, a piece falls by 0 or 1 instead of 1 or
    // 2.
    piece.Y += random_.NextInt(2) + (within(piece.Frame % kSwing, 4, 26) ? 1 : 0);
    piece.Frame = (piece.Frame + random_.NextInt(5) + 1) % (2 * kSwing);
    piece.Flip = piece.Frame >= kSwing;
    if (within(piece.Frame, 11, 19)) piece.X++;
    if (within(piece.Frame, 31, 49)) piece.X--;
}

void ConfettiComponent::OnUpdate() {
    for (Confetti& piece : confettis_)
        Flutter(piece);
    const float floor = Size().Height - Component::Confetti()->GetBRect().Height;
    std::erase_if(confettis_, [&](const Confetti& piece) { return piece.Y > floor; });
}

void ConfettiComponent::OnDraw(teskel::ui::Graphics& g, float x, float y, float width, float height) {
    constexpr int32_t kFadeAbove = 5;
    Seb& set = *Component::Confetti();
    const int32_t fadeLength = set.GetBRect().Height + kFadeAbove;
    g.BeginGLRender();
    const Finally collected([&] { g.EndGLRender(); });
    const auto clip = pushed::Clip(g, x, y, width, height);
    for (const Confetti& piece : confettis_) {
        if (piece.Y < 0) continue;
        // With a height of 240 and pieces 10 high, fadeLength is 15: the fade counts from Y = 225,
        // and OnUpdate removes a piece beyond 230, before it is fully transparent.
        const int32_t alpha =
            teskel::graph::Graph::Easing(255, 0, fadeLength, ToInt(piece.Y + fadeLength - height), 0);
        const auto fading = pushed::Opacity(g, alpha, Fade && alpha < 255);
        set.Draw(g, x + piece.X, y + piece.Y, Seb::GetFlipFrame(piece.Color, piece.Flip), -1);
    }
}

}  // namespace tarnwick::velto::framework::component
