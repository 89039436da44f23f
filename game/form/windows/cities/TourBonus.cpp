// The tour_ of a request has taken off, and the service aboard airplane_ adds to the group's satisfaction. It
// is counted up for the player first, and given when he closes the window.
#include <numeric>

#include "base/teskel/graph/Graph.h"
#include "framework/util/VfUtil.h"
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

constexpr int32_t kFlyingIn = 0, kCountingService = 1, kCountingBonus = 2;  // mode_
enum { kServiceShown, kBonusShown, kSatisfactionShown, kSatisfactionMax };  // in list1_
int32_t& Service(SubForm& w) {
    return w.value1_;
}
int32_t& Bonus(SubForm& w) {
    return w.value2_;
}
bool& IsCounted(SubForm& w) {
    return w.switch_;
}

void Prepare(SubForm& w) {
    const auto sum = [](const Array<int32_t>& values) {
        return std::accumulate(values.begin(), values.end(), 0);
    };
    Service(w) = w.airplane_->GetService();
    Bonus(w) = ToInt(2 * Service(w) / ((w.quest_->GetDifficulty() + 2) * 0.25f));
    w.list1_ = Array<int32_t>::Of({0, Bonus(w), sum(w.tour_->satisfaction_), sum(w.tour_->satisfactionMax_)});
}

// Point by point, to any member who can still take one.
void ShareOut(data::TourData& tour, int32_t points) {
    constexpr int32_t kWeight = 100;
    std::vector<int32_t> weights(tour.satisfaction_.Length());
    for (; points > 0; points--) {
        for (int32_t i = 0; i < std::ssize(weights); i++)
            weights[i] = tour.satisfaction_[i] < tour.satisfactionMax_[i] ? kWeight : 0;
        const int32_t member = velto::framework::util::VfUtil::RandomChoice(weights);
        if (member == -1) return;
        tour.satisfaction_[member]++;
    }
}

int32_t StepOf(int32_t left) {
    return std::clamp(left / 20, 1, 10);
}

void CountService(SubForm& w, bool hurries) {
    int32_t& shown = w.list1_[kServiceShown];
    if (hurries) shown = Service(w);
    if (w.frame_ >= 20) shown = std::min(shown + StepOf(Service(w) - shown), Service(w));
    if (shown < Service(w)) return;
    EnterMode(w, kCountingBonus);
    AppData::PlaySe(R::Sound::COUNT);
}

void CountBonus(SubForm& w, bool hurries) {
    int32_t &left = w.list1_[kBonusShown], &shown = w.list1_[kSatisfactionShown];
    const int32_t max = w.list1_[kSatisfactionMax];
    if (left > 0 && (hurries || w.frame_ >= 30)) {
        const int32_t step = hurries ? left : StepOf(left);
        shown = std::min(shown + step, max);
        left = shown == max ? 0 : left - step;
    }
    IsCounted(w) = left < 1;
}

void Update(SubForm& w) {
    constexpr int32_t kFlyingInFrames = 40, kDeafFrames = 10;
    const bool selects = Selects();
    w.frame2_++;
    w.frame_ += w.mode_ == kFlyingIn ? 1 : 2;
    if (w.mode_ == kFlyingIn) {
        if (w.frame_ >= kFlyingInFrames) EnterMode(w, kCountingService);
        return;
    }
    (w.mode_ == kCountingService ? CountService : CountBonus)(w, selects && w.frame_ >= kDeafFrames);
    if (!IsCounted(w) || !selects) return;
    ShareOut(*w.tour_, Bonus(w));
    w.Pop();
}

void DrawFlight(const SubForm& w, Graphics& g, const Rect& view) {
    g.DrawRect2(view.X - 1, view.Y - 1, view.Width + 2, view.Height + 2, Graphics::BLACK);
    const auto clip = pushed::Clip(g, view.X, view.Y, view.Width, view.Height);
    DrawSea(g, view, w.frame_);
    const auto behind = [&](int32_t by) {
        return w.mode_ == kFlyingIn ? Graph::Easing(by, 0, 30, w.frame_, 60) : 0;
    };
    const int32_t bob = w.frame_ == 0 ? 0 : w.frame2_ / 8 % 2;
    DrawAircraft(g, *w.airplane_, view.X + view.Width / 2 + behind(-80), view.Y + 67 + behind(-40) - bob,
                 Shadow::Without, PropellerFrame(w.frame2_));
}

void DrawSatisfaction(SubForm& w, Graphics& g, int32_t x, int32_t y) {
    constexpr satisfaction::Moods kMoods{.smiles = 10, .beams = 50};
    satisfaction::DrawBar(g, x, y, w.list1_[kSatisfactionShown], w.list1_[kSatisfactionMax],
                          w.mode_ == kFlyingIn ? 0 : kMoods.FaceOf(Bonus(w)));
    if (w.mode_ == kCountingBonus && w.frame_ > 2 && w.list1_[kBonusShown] > 0)
        DrawPlusDigits(g, w.list1_[kBonusShown],
                       x + satisfaction::kBarWidth + 1 + Graph::Easing(-10, 0, 5, w.frame_ - 3, 80), y);
}

// How high the number and the passengers hop when the counting is complete.
int32_t Hop(const SubForm& w) {
    return w.mode_ == kCountingBonus ? ui::Util::Easing2(0, 2, 4, w.frame_ - 3, 80) : 0;
}

void DrawService(const SubForm& w, Graphics& g, int32_t y) {
    DrawCaption(g, u"快適性", kMiddle, y, kAround);
    if (w.mode_ == kFlyingIn) return;
    const bool isRising = w.mode_ == kCountingService;
    const float lift =
        isRising ? Graph::Easing(-10.0f, 0.0f, 10.0f, static_cast<float>(w.frame_), 80.0f) : Hop(w);
    {
        const auto fading = pushed::Opacity(g, Graph::Easing(0, 255, 10, w.frame_, -80), isRising);
        ui::GUtil::DrawNumImage(g, R::Com::Num21(), String::Of(w.list1_[kServiceShown]), kMiddle,
                                y + 18 - lift, 0, kCentred);
    }
    const auto& sparks = R::Effect::ItemUseSuccess();
    if (!isRising && w.frame_ < sparks->Length()) sparks->Draw(g, kMiddle, y + 23, w.frame_, -1);
}

// On both sides of the number.
void DrawPassengers(const SubForm& w, Graphics& g, int32_t ground) {
    constexpr int32_t kOnLeft = 3, kSeat = 14;
    for (int32_t i = 0; i < std::ssize(w.airplane_->crews_); i++) {
        const int32_t x = i < kOnLeft ? 53 + kSeat * i : 161 + kSeat * (i - kOnLeft);
        ui::AppDraw::DrawChara(g, x, ground - Hop(w), R::Body::SIT_R, 0,
                               data::Character::Get(w.airplane_->crews_[i]));
    }
}

void Draw(SubForm& w, Graphics& g) {
    const WindowInfo window = Window::Draw2(&g, w.tour_->name_, {.header = -1});
    const auto& box = window.Box;
    DrawFlight(w, g, {box.Left + 5, box.Top + 5, box.Width() - 10, 100});
    DrawSatisfaction(w, g, box.Center() - 46, box.Top + 9);
    DrawService(w, g, box.Top + 115);
    DrawPassengers(w, g, box.Bottom - 6);
    if (IsCounted(w)) {
        g.DrawString2(w.LT(u"満足度が <co=0,0,255><0>P</co> アップしました!!", Bonus(w)), kMiddle,
                      window.Footer.Y, kAround, kInk);
        DrawPushMark(g, window);
    }
    GameView::AddTouch(GameView::ID_DLGSEL);
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = Prepare, .update = Update, .draw = Draw};

}  // namespace tarnwick::form::tour_bonus
