// An aircraft (human_) circles over the sea and asks to land. A script waits for the result.
#include "base/teskel/graph/Graph.h"
#include "base/teskel/type/Dir.h"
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

constexpr int32_t kApproaching = 0, kAsking = 1, kLanding = 2;  // mode_
constexpr int32_t kPermitted = 0, kRefused = 1;

int32_t& Age(SubForm& w) {
    return w.frame2_;
}

bool HasAircraft(const SubForm& w) {
    return w.human_ && !w.human_->IsDisposed();
}

void Update(SubForm& w) {
    constexpr int32_t kApproachFrames = 10, kLandingFrames = 30;
    if (!HasAircraft(w)) return void(w.Pop(kRefused));
    w.frame_++;
    Age(w)++;
    if (w.mode_ == kApproaching && w.frame_ >= kApproachFrames) EnterMode(w, kAsking);
    if (w.mode_ == kLanding && w.frame_ >= kLandingFrames) w.Pop(kPermitted);
    if (w.mode_ != kAsking) return;
    if (Selects()) return EnterMode(w, kLanding);
    if (Soft::CANCEL) w.Pop(kRefused);
}

void DrawAircraft(SubForm& w, Graphics& g, const Rect& view) {
    constexpr int32_t kThanksFrames = 20, kLeavesAfter = 10;
    const int32_t way = w.mode_ == kApproaching ? Graph::Easing(-20, 0, 5, w.frame_, 60)
                        : w.mode_ == kLanding   ? Graph::Easing(0, 200, 20, w.frame_ - kLeavesAfter, -10)
                                                : 0;
    const int32_t bob = w.mode_ == kAsking ? Age(w) / 8 % 2 : 0;
    const int32_t x = view.Center().X + way, y = view.Bottom() - view.Height / 3 + way / 2 - bob;
    AppDraw::DrawPlane(g, x, y, 0, velto::teskel::type::Dir::RIGHT, Age(w) / 2 % 2 + 1,
                       *w.human_->GetPlaneData(), w.human_->GetColor(), AppDraw::PlaneBits::Plane, -1);
    if (w.mode_ == kLanding && w.frame_ < kThanksFrames)
        ui::Fukidashi::Show(g, x, y, 25, ui::Fukidashi::ARIGATOU, w.frame_);
}

void DrawQuestion(const SubForm& w, Graphics& g, const WindowInfo& window) {
    AppDraw::DrawResident(g, window.Box.Left + 10, window.Header.Y + 14, R::Resident::BUSTUP, 1,
                          data::Character::Get(data::Character::ID_TAVISA));
    const auto font = pushed::FontSize(g, 10);
    g.SetColor(kHeadingBlue);
    ui::Fukidashi::ShowSideFukidashi(
        g, window.Box.Left + 20, window.Header.Y, window.Box.Width() - 20,
        w.mode_ == kLanding ? String(u"着陸を許可しました!!") : u"着陸を許可しますか？");
}

void Draw(SubForm& w, Graphics& g) {
    if (!HasAircraft(w)) return;
    const data::AirlineData* airline = w.human_->airlineCompany_;
    const WindowInfo window =
        Window::Draw2(&g, airline ? airline->name_ : u"", {.wider = -10, .taller = -40});
    DrawQuestion(w, g, window);
    const Rect view(window.Box.Left + 5, window.Box.Top + 5, window.Box.Width() - 10,
                    window.Box.Height() - 10);
    g.DrawRect2(view.X - 1, view.Y - 1, view.Width + 2, view.Height + 2, Graphics::BLACK);
    {
        const auto inside = pushed::Clip(g, view.X, view.Y, view.Width, view.Height);
        travel::DrawSea(g, view, Age(w));
        DrawAircraft(w, g, view);
    }
    if (w.mode_ == kApproaching) return;
    const bool asks = w.mode_ == kAsking;
    g.SetColor(asks ? kInk : Graphics::GRAY);
    window.DrawCommand(u"許可する", kMiddle, window.Footer.Y, 10, asks, asks,
                       asks ? GameView::VALUE_DUMMY : -1);
}

void ChooseSoftKeys(SubForm& w, SoftKeys keys) {
    if (w.mode_ != kAsking) keys.right = Soft::NONE.Id;
}

}  // namespace

extern constexpr WindowKind kWindow{.update = Update, .draw = Draw, .softKeys = ChooseSoftKeys};

}  // namespace tarnwick::form::landing_permission
