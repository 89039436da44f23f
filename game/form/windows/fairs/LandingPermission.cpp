// An aircraft (human_) circles over the sea and asks to land. A script waits for the result.
#include "base/teskel/graph/Graph.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/people/Character.h"
#include "game/form/windows/WindowKind.h"
#include "game/form/windows/shared/Travel.h"
#include "game/ui/AppDraw.h"
#include "game/ui/Fukidashi.h"

namespace tarnwick::form::landing_permission {
namespace {

using ui::AppDraw;
using velto::teskel::graph::Graph;
using velto::teskel::type::Rect;

// The scenes follow in this order. Refusing has no scene of its own: it closes the window straight
// from kAsking.
enum Scene { kApproaching, kAsking, kLanding };
constexpr int32_t kPermitted = 0, kRefused = 1;

struct State {
    Scene scene = kApproaching;
    int32_t frame = 0;
};

// The aircraft can be disposed of while the window is open, so Update and Draw both ask anew each
// time before they use human_.
bool HasAircraft(const SubForm& w) {
    return w.human_ && !w.human_->IsDisposed();
}

void Update(SubForm& w, State& state) {
    constexpr int32_t kApproachFrames = 10, kLandingFrames = 30;
    // An aircraft that is gone counts as refused, so the waiting script still gets an answer.
    if (!HasAircraft(w)) return w.Close(kRefused);
    state.frame++;
    if (state.scene == kApproaching && state.frame >= kApproachFrames) Enter(state, kAsking);
    if (state.scene == kLanding && state.frame >= kLandingFrames) w.Close();
    // Answers count during the question alone. In the frame in which the approach ends, the scene
    // is already kAsking here, so a press is taken at once; after the permission, cancelling has
    // no effect.
    if (state.scene != kAsking) return;
    if (Selects()) {
        w.result_ = kPermitted;  // also if the program ends before it has landed
        Enter(state, kLanding);
    } else if (Soft::CANCEL) {
        w.Close(kRefused);
    }
}

void DrawAircraft(const SubForm& w, const State& state, Graphics& g, const Rect& view) {
    constexpr int32_t kThanksFrames = 20, kLeavesAfter = 10;
    // The aircraft comes from 20 left of the middle and leaves to the right. Its departure begins
    // at frame 10 and takes 20 frames, so it ends at frame 30, when Update closes the window.
    // These numbers have to be changed together.
    const int32_t way = state.scene == kApproaching ? Graph::Easing(-20, 0, 5, state.frame, 60)
                        : state.scene == kLanding ? Graph::Easing(0, 200, 20, state.frame - kLeavesAfter, -10)
                                                  : 0;
    // While it waits, the aircraft rises and sinks by one pixel every 8 frames.
    const int32_t bob = state.scene == kAsking ? w.loopCounter_ / 8 % 2 : 0;
    // Half of the way is added to the height, so the path slopes down to the right: at -20 the
    // aircraft is 10 higher, at 200 it is 100 lower.
    const int32_t x = view.Center().X + way, y = view.Bottom() - view.Height / 3 + way / 2 - bob;
    travel::DrawAircraft(g, *w.human_->GetPlaneData(), w.human_->GetColor(), x, y, travel::Shadow::Without,
                         travel::PropellerFrame(w.loopCounter_));
    // The thanks use the aircraft's own position, so they move along with it once it leaves.
    if (state.scene == kLanding && state.frame < kThanksFrames)
        ui::Fukidashi::Show(g, x, y, 25, ui::Fukidashi::ARIGATOU, state.frame);
}

void DrawQuestion(const State& state, Graphics& g, const WindowInfo& window) {
    AppDraw::DrawResident(g, window.Box.Left + 10, window.Header.Y + 14, R::Resident::BUSTUP, 1,
                          data::Character::Get(data::Character::ID_TAVISA));
    const auto font = pushed::FontSize(g, kRowFont);
    g.SetColor(kHeadingBlue);
    ui::Fukidashi::ShowSideFukidashi(
        g, window.Box.Left + 20, window.Header.Y, window.Box.Width() - 20,
        state.scene == kLanding ? String(u"着陸を許可しました!!") : u"着陸を許可しますか？");
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    if (!HasAircraft(w)) return;
    const data::AirlineData* airline = w.human_->airlineCompany_;
    // An aircraft need not belong to an airline; the title is then empty.
    const WindowInfo window =
        Window::Draw2(&g, airline ? airline->name_ : u"", {.wider = -10, .taller = -40});
    DrawQuestion(state, g, window);
    const Rect view(window.Box.Left + 5, window.Box.Top + 5, window.Box.Width() - 10,
                    window.Box.Height() - 10);
    // The border lies one pixel outside the view, where the clipped sea cannot cover it.
    g.DrawRect2(view.X - 1, view.Y - 1, view.Width + 2, view.Height + 2, Graphics::BLACK);
    {
        // The departing aircraft is cut off at the edge of the view instead of flying across the
        // window's frame.
        const auto inside = pushed::Clip(g, view.X, view.Y, view.Width, view.Height);
        travel::DrawSea(g, view, w.loopCounter_);
        DrawAircraft(w, state, g, view);
    }
    if (state.scene == kApproaching) return;
    // After the permission the command remains, but grey and without a touch value, because Update
    // no longer takes an answer.
    const bool asks = state.scene == kAsking;
    g.SetColor(asks ? kInk : Graphics::GRAY);
    window.DrawCommand(u"許可する", kMiddle, window.Footer.Y, 10, asks, asks,
                       asks ? GameView::VALUE_DUMMY : -1);
}

void ChooseSoftKeys(const SubForm&, const State& state, SoftKeys keys) {
    // Matches Update, which heeds no key outside the question.
    if (state.scene != kAsking) keys.right = Soft::NONE.Id;
}

}  // namespace

extern constexpr WindowKind kWindow{
    .update = WithState<Update>, .draw = WithState<Draw>, .softKeys = WithState<ChooseSoftKeys>};

}  // namespace tarnwick::form::landing_permission
