// The closing picture, as a postcard that floats in and, once the player has seen enough, out again.
#include "base/teskel/graph/Graph.h"
#include "base/teskel/util/text/GraphicsFont.h"
#include "game/form/windows/WindowKind.h"

namespace tarnwick::form::ending {
namespace {

using velto::teskel::graph::Graph;
using velto::teskel::type::Rect;

// kShown covers both the floating in and the time the card stands still; Draw tells them apart by
// the frame alone.
enum Scene { kShown, kLeaving };
constexpr int32_t kFadeFrames = 5;

struct State {
    Scene scene = kShown;
    int32_t frame = 0;
};

void Prepare(SubForm&) {
    R::Ending::Load();
    AppData::PlayJingle(R::Sound::SUCCESS);
}

void Update(SubForm& w, State& state) {
    // The card is gone after kFadeFrames, but the window closes only in frame 21, which leaves the
    // screen without it for a moment.
    constexpr int32_t kShortestLook = 40, kLeavingFrames = 21;
    state.frame++;
    if (state.scene == kLeaving) {
        if (state.frame >= kLeavingFrames) w.Close();
    } else if ((Selects() && state.frame >= kShortestLook) || Soft::MODORU) {
        // An ordinary choice works only from frame 40 on, so that a hasty tap does not skip the
        // picture. The back key is not held up by this.
        Enter(state, kLeaving);
    }
}

// Painted from back to front: background, owner, title and then the farewell over them.
void DrawPicture(Graphics& g, const Rect& card, int32_t alpha) {
    constexpr int32_t kOwnerCheers = 2;
    const int32_t x = card.Center().X;
    const auto fading = pushed::Opacity(g, alpha);
    R::Ending::Bg()->DrawAnchor(g, x, card.Y, 0, kAround);
    AppData::GetOwner()->Draw(g, x, card.Bottom() - 27, kOwnerCheers, -1);
    // Japanese and English have the title as a picture. Other languages try to write it with the
    // picture font, and the logo steps in when that reports failure.
    if (SubForm::Jp() || SubForm::En() ||
        !velto::teskel::util::GraphicsFont::Draw(g, u"gameclear", x, card.Y + 45, 190, kCentred))
        R::Ending::Logo()->DrawAnchor(g, x, card.Y + 15, 0, kAround);
    g.SetColor(Graphics::WHITE);
    g.DrawStringBold(u"また次回お会いしましょう!!", x, card.Bottom() - 20, kInk, kAround);
}

void Draw(const SubForm&, const State& state, Graphics& g) {
    const bool leaves = state.scene == kLeaving;
    // Without this the card would stay on the screen until the window closes.
    if (leaves && state.frame > kFadeFrames) return;
    const auto box =
        Window::Draw2(
            &g, nullptr,
            {.wider = 10, .taller = -10, .header = -1, .footer = -1, .flags = Window::Flags::HideAll})
            .Box;
    // Moves upwards both times: from 20 below its place when it comes, and to 20 above it when it
    // goes.
    const int32_t drop = leaves ? Graph::Easing(0, -20, kFadeFrames, state.frame, -80)
                                : Graph::Easing(20, 0, kFadeFrames, state.frame, 80);
    // One ramp serves both ways; on leaving it is turned round, so 255 falls to 0.
    const int32_t faded = Graph::Easing(0, 255, kFadeFrames, state.frame, 0),
                  alpha = leaves ? 255 - faded : faded;
    const Rect card(box.Left, box.Top + drop, box.Width(), box.Height());
    DrawPicture(g, card, alpha);
    TakeAnyTap();
}

void ChooseSoftKeys(const SubForm&, const State& state, SoftKeys keys) {
    // Once the card is leaving there is nothing left to go back from.
    if (state.scene != kShown) keys.right = Soft::NONE.Id;
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = Prepare,
                                    .update = WithState<Update>,
                                    .draw = WithState<Draw>,
                                    .softKeys = WithState<ChooseSoftKeys>};

}  // namespace tarnwick::form::ending
