// Along the upper and the lower edge: the top bar, a visitor who looks in, and the strip of a tour.
#include "base/teskel/surface/TouchOption.h"
#include "base/teskel/ui/input/Joystick.h"
#include "game/data/people/Character.h"
#include "game/form/ChartForm.h"
#include "game/form/overlays/Kit.h"
#include "game/game/events/Visitor.h"
#include "game/game/tours/Tourism.h"
#include "game/surface/GamePad.h"
#include "game/ui/AppDraw.h"

namespace tarnwick::form {

using ui::AppDraw;
using velto::teskel::ui::Joystick;

void GameFormBase::DrawTopBar(Graphics& g) {
    AppData::DrawTopBar(g);
}

void GameFormBase::DrawVisitor(Graphics& g) {
    constexpr int32_t kRising = 6, kSettling = 3, kSpeaks = 20;
    int32_t x = 0, width = 0;
    GameView::GetBottomSize(x, width);  // not behind a soft key
    x += 12;
    for (const Ref<game::Visitor>& visitor : apdat_->visitors_) {
        const data::Character& chara = data::Character::Get(visitor->charaId_);
        // The visitor comes up from 26 units below the lower edge to 4 in six frames, then sinks
        // back to 6 in the next three. The second easing counts from the end of the first, so
        // kRising is subtracted.
        const int32_t frame = visitor->frame_;
        const int32_t y =
            view_->GetGameHeight() + (frame < kRising ? Graph::Easing(26, 4, kRising, frame, 40)
                                                      : Graph::Easing(4, 6, kSettling, frame - kRising, -40));
        // -1 means the character has no face, so the body sprite is used.
        if (chara.talk_ == -1) {
            AppDraw::DrawChara(g, x, y, R::Body::STAND_R, 0, chara);
        } else {
            AppDraw::DrawResident(g, x, y, R::Resident::TALK_U, 0, chara);
        }
        if (frame >= kSpeaks) Say(g, x, y, 26, u"...");
    }
}

void GameFormBase::DrawTourView(Graphics& g) {
    constexpr int32_t kBarRoom = 7;
    const auto count = static_cast<int32_t>(apdat_->tours_.size());
    if (count == 0 || (pad_->IsOverlapStyle() && !IsActive())) return;
    const int32_t risen = apdat_->GetTourViewHeight();
    // On the chart the strip sits above the information bar. While risen is smaller than
    // TOURVIEW_HEIGHT, the rest of the strip reaches below its resting place, which makes it slide
    // in.
    const int32_t top = view_->GetGameHeight() - risen - (dynamic_cast<ChartForm*>(this) ? MAPINFO_BAR : 0);
    // Tours may have ended since the last frame: with position 2 and two tours left, it becomes 1.
    // The return above ensures count is at least 1; std::clamp needs an upper limit not below the
    // lower one.
    tourViewScroll_ = std::clamp(tourViewScroll_, 0, count - 1);

    int32_t left = 0, width = view_->GetGameWidth();
    GameView::GetBottomSize(left, width);
    g.FillRect(left, top, width, TOURVIEW_HEIGHT, Graphics::BLACK);
    // The tour leaves 7 units free on the right: one as a gap, three for the scroll bar, three as
    // a margin.
    apdat_->tours_[tourViewScroll_]->Draw(g, left, top, width - kBarRoom, TOURVIEW_HEIGHT);
    // An inactive form still shows the strip, but offers nothing to touch.
    if (!IsActive()) return;

    const int32_t bar = left + width - 6;
    GameView::AddTouch(&g, GameView::ID_VSCROLLBAR, bar, top + 1, 3, TOURVIEW_HEIGHT - 2,
                       GameView::VALUE_TOUR_SCROLL,
                       velto::teskel::surface::TouchOption::Create(Array<int32_t>::Of({count, 1, -1})));
    GameView::AddTouch(&g, GameView::ID_SCROLLBG, bar, top + 1, 3, TOURVIEW_HEIGHT - 2, 0);
    if (count > 1) Joystick::ShowButton(g, Joystick::Buttons::X, bar + 1, top + risen / 2, 50);
}

}  // namespace tarnwick::form
