// The tour_ of a request has taken off, and the service aboard airplane_ adds to the group's satisfaction. It
// is counted up for the player first, and given when he closes the window.
#include <numeric>

#include "base/teskel/graph/Graph.h"
#include "game/data/flights/TourData.h"
#include "game/data/people/Character.h"
#include "game/data/story/QuestData.h"
#include "game/form/windows/cities/Satisfaction.h"
#include "game/form/windows/shared/Travel.h"
#include "game/ui/AppDraw.h"
#include "game/ui/GUtil.h"
#include "game/ui/Util.h"

namespace tarnwick::form::tour_bonus {
namespace {

using namespace travel;
using velto::teskel::graph::Graph;
using velto::teskel::type::Rect;

enum Scene { kFlyingIn, kCountingService, kCountingBonus };

struct State {
    Scene scene = kFlyingIn;
    int32_t frame = 0, age = 0;  // of the scene, of the window
    int32_t service = 0, bonus = 0;
    int32_t shownService = 0, bonusToCount = 0;
    int32_t shownSatisfaction = 0, satisfactionMax = 0;
    bool isCounted = false;
};

// Only takes copies: the tour itself gets the bonus in Finish, so the sum shown at first is the
// one from before it.
void Prepare(SubForm& w, State& state) {
    const auto sum = [](const Array<int32_t>& values) {
        return std::accumulate(values.begin(), values.end(), 0);
    };
    state.service = w.airplane_->GetService();
    state.bonus = w.quest_->GetServiceBonus(*w.airplane_);
    state.bonusToCount = state.bonus;
    state.shownSatisfaction = sum(w.tour_->satisfaction_);
    state.satisfactionMax = sum(w.tour_->satisfactionMax_);
}

// A twentieth of what is left, but 1 to 10: 300 gives 10, 100 gives 5, and below 40 it is 1. It is
// 1 for 0 as well, so callers must keep the result from passing the goal.
int32_t StepOf(int32_t left) {
    return std::clamp(left / 20, 1, 10);
}

void CountService(State& state, bool hurries) {
    int32_t& shown = state.shownService;
    // A press jumps to the end, and the scene changes in the same update.
    if (hurries) shown = state.service;
    if (state.frame >= 20) shown = std::min(shown + StepOf(state.service - shown), state.service);
    // A service of 0 is reached at once, without a pause.
    if (shown < state.service) return;
    Enter(state, kCountingBonus);
    AppData::PlaySe(R::Sound::COUNT);
}

void CountBonus(State& state, bool hurries) {
    int32_t &left = state.bonusToCount, &shown = state.shownSatisfaction;
    const int32_t max = state.satisfactionMax;
    if (left > 0 && (hurries || state.frame >= 30)) {
        const int32_t step = hurries ? left : StepOf(left);
        // The sum stops at max, and what is left of the bonus is dropped from the count. At 95 of
        // 100 with 30 left, it takes five steps of 1, and in the fifth left goes from 26 to 0.
        shown = std::min(shown + step, max);
        left = shown == max ? 0 : left - step;
    }
    state.isCounted = left < 1;
}

void Update(SubForm& w, State& state) {
    // A press before frame 10 of a counting scene doesn't hurry it, so one press can't skip both
    // counts.
    constexpr int32_t kFlyingInFrames = 40, kDeafFrames = 10;
    const bool selects = Selects();
    state.age++;
    // The counting scenes run at two frames per update, so a limit there can be stepped over and
    // must be tested with >= or <, not ==.
    state.frame += state.scene == kFlyingIn ? 1 : 2;
    if (state.scene == kFlyingIn) {
        if (state.frame >= kFlyingInFrames) Enter(state, kCountingService);
        return;
    }
    (state.scene == kCountingService ? CountService : CountBonus)(state,
                                                                  selects && state.frame >= kDeafFrames);
    if (state.isCounted && selects) w.Close();
}

void Finish(SubForm& w, State& state) {
    // The whole bonus, however much of it the display has counted or dropped at the maximum.
    w.tour_->Please(state.bonus);
}

void DrawFlight(const SubForm& w, const State& state, Graphics& g, const Rect& view) {
    g.DrawRect2(view.X - 1, view.Y - 1, view.Width + 2, view.Height + 2, Graphics::BLACK);
    // Keeps the sea and the aircraft inside of the picture while it flies in from 80 pixels
    // further left and 40 higher.
    const auto clip = pushed::Clip(g, view.X, view.Y, view.Width, view.Height);
    DrawSea(g, view, state.frame);
    const auto behind = [&](int32_t by) {
        return state.scene == kFlyingIn ? Graph::Easing(by, 0, 30, state.frame, 60) : 0;
    };
    // age goes on over the change of scene, so the bobbing, one pixel up or down after 8 updates,
    // keeps its beat.
    const int32_t bob = state.frame == 0 ? 0 : state.age / 8 % 2;
    DrawAircraft(g, *w.airplane_, view.X + view.Width / 2 + behind(-80), view.Y + 67 + behind(-40) - bob,
                 Shadow::Without, PropellerFrame(state.age));
}

void DrawSatisfaction(const State& state, Graphics& g, int32_t x, int32_t y) {
    constexpr satisfaction::Moods kMoods{.smiles = 10, .beams = 50};
    // The face goes by the bonus and not by the sum on the bar: 9 leaves it plain, 10 makes it
    // smile, 50 beam.
    satisfaction::DrawBar(g, x, y, state.shownSatisfaction, state.satisfactionMax,
                          state.scene == kFlyingIn ? 0 : kMoods.FaceOf(state.bonus));
    if (state.scene == kCountingBonus && state.frame > 2 && state.bonusToCount > 0)
        DrawPlusDigits(g, state.bonusToCount,
                       x + satisfaction::kBarWidth + 1 + Graph::Easing(-10, 0, 5, state.frame - 3, 80), y);
}

// How high the number and the passengers jump when the counting is complete.
int32_t Hop(const State& state) {
    return state.scene == kCountingBonus ? ui::Util::Easing2(0, 2, 4, state.frame - 3, 80) : 0;
}

void DrawService(const State& state, Graphics& g, int32_t y) {
    DrawCaption(g, u"快適性", kMiddle, y, kAround);
    if (state.scene == kFlyingIn) return;
    const bool isRising = state.scene == kCountingService;
    // The number starts ten pixels below its place and rises while it fades in; afterwards it only
    // hops.
    const float lift =
        isRising ? Graph::Easing(-10.0f, 0.0f, 10.0f, static_cast<float>(state.frame), 80.0f) : Hop(state);
    {
        const auto fading = pushed::Opacity(g, Graph::Easing(0, 255, 10, state.frame, -80), isRising);
        ui::GUtil::DrawNumImage(g, R::Com::Num21(), String::Of(state.shownService), kMiddle, y + 18 - lift, 0,
                                kCentred);
    }
    const auto& sparks = R::Effect::ItemUseSuccess();
    // The sparks play once, when the bonus scene begins, with frame as the number of the picture.
    if (!isRising && state.frame < sparks->Length()) sparks->Draw(g, kMiddle, y + 23, state.frame, -1);
}

// On both sides of the number.
void DrawPassengers(const SubForm& w, const State& state, Graphics& g, int32_t ground) {
    constexpr int32_t kOnLeft = 3, kSeat = 14;
    for (int32_t i = 0; i < std::ssize(w.airplane_->crews_); i++) {
        // The first three sit at 53, 67 and 81, the others from 161 on, which leaves the middle to
        // the number.
        const int32_t x = i < kOnLeft ? 53 + kSeat * i : 161 + kSeat * (i - kOnLeft);
        ui::AppDraw::DrawChara(g, x, ground - Hop(state), R::Body::SIT_R, 0,
                               data::Character::Get(w.airplane_->crews_[i]));
    }
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    const WindowInfo window = Window::Draw2(&g, w.tour_->name_, {.header = -1});
    const auto& box = window.Box;
    DrawFlight(w, state, g, {box.Left + 5, box.Top + 5, box.Width() - 10, 100});
    DrawSatisfaction(state, g, box.Center() - 46, box.Top + 9);
    DrawService(state, g, box.Top + 115);
    DrawPassengers(w, state, g, box.Bottom - 6);
    if (state.isCounted) {
        g.DrawString2(w.LT(u"満足度が <co=0,0,255><0>P</co> アップしました!!", state.bonus), kMiddle,
                      window.Footer.Y, kAround, kInk);
        DrawPushMark(g, window);
    }
    GameView::AddTouch(GameView::ID_DLGSEL);
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = WithState<Prepare>,
                                    .update = WithState<Update>,
                                    .draw = WithState<Draw>,
                                    .finish = WithState<Finish>};

}  // namespace tarnwick::form::tour_bonus
