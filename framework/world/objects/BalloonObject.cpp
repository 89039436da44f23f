/*
 * Counts a balloon's delay and then its age in updates, removes it from its world when its length
 * is reached, and draws it at its position, raised by what GetH gives for its style and age. The
 * static Show methods draw through the same GetH without any object in a world, so both ways move
 * alike.
 */
#include "framework/world/objects/BalloonObject.h"

#include <utility>

#include "base/TypeInfo.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/text/Balloon.h"
#include "base/teskel/util/text/Language.h"
#include "framework/component/WorldComponent.h"
#include "framework/world/Camera.h"

namespace tarnwick::velto::framework::world::objects {

using teskel::form::FormManagerBase;
using teskel::graph::Graph;
using teskel::util::Language;

// The other constructors delegate here and then fill balloon_. This one leaves it null, so whoever
// calls it directly must set it before the first drawing. A negative delay counts as its absolute
// value: -5 waits like 5.
BalloonObject::BalloonObject(int32_t length, int32_t delay, Styles style)
    : WorldObject(Flags::Update | Flags::DynamicRender),
      delay_(delay < 0 ? -delay : delay),
      length_(length),
      style_(style) {}

BalloonObject::BalloonObject(const String& text, int32_t length, int32_t delay, int32_t color, Styles style)
    : BalloonObject(length, delay, style) {
    balloon_ = New<Balloon>(Language::LT(text), color);
}

BalloonObject::BalloonObject(const Ref<Seb>& seb, int32_t frame, int32_t length, int32_t delay, Styles style)
    : BalloonObject(length, delay, style) {
    balloon_ = PictureBalloon(seb, frame);
}

BalloonObject::BalloonObject(const Balloon& balloon, int32_t length, int32_t delay, Styles style)
    : BalloonObject(length, delay, style) {
    balloon_ = New<Balloon>(balloon);
}

const TypeInfo& BalloonObject::Type() {
    static const TypeInfo type =
        TypeInfo::Class<BalloonObject>(u"velto.framework.world.objects.BalloonObject", &WorldObject::Type());
    return type;
}

Ref<teskel::ui::Balloon> BalloonObject::PictureBalloon(const Ref<Seb>& seb, int32_t frame) {
    // The picture takes its place in the balloon through SetSpace. Show and the constructor share
    // this, so a picture looks the same in both.
    const auto balloon = New<Balloon>(u"", Balloon::COLOR_BLUE);
    balloon->SetSpace(seb, frame, nullptr, 0, 0, 0);
    return balloon;
}

void BalloonObject::Show(Graphics& g, int32_t x, int32_t y, int32_t h, const String& text, int32_t color,
                         Styles style, int32_t time) {
    Show(g, x, y, h, *New<Balloon>(text, color), style, time);
}

void BalloonObject::Show(Graphics& g, int32_t x, int32_t y, int32_t h, const Ref<Seb>& seb, int32_t frame,
                         Styles style, int32_t time) {
    Show(g, x, y, h, *PictureBalloon(seb, frame), style, time);
}

void BalloonObject::Show(Graphics& g, int32_t x, int32_t y, int32_t h, Balloon& balloon, Styles style,
                         int32_t time) {
    // Up is towards smaller y: with y 100, h 20 and a lift of 1 the tail is at 79.
    balloon.Draw(g, static_cast<float>(x), static_cast<float>(y - h - GetH(style, time)));
}

int32_t BalloonObject::GetH(Styles style, int32_t frame) {
    constexpr int32_t kShakeFrames = 16, kShakeBeat = 4;
    constexpr int32_t kRise = 3;  // a unit a frame
    // Lifts by 0, 1, 0, 1 for four frames each, then rests at 0 from frame 16 on.
    if (style == Styles::Shake) return frame < kShakeFrames ? frame / kShakeBeat % 2 : 0;
    if (style == Styles::Up) return Graph::Easing(0, kRise, kRise, frame, 0);
    if (style == Styles::Down) return -Graph::Easing(0, kRise, kRise, frame, 0);
    return 0;
}

// The balloon must be seen once before it ages, so this happens when the next frame begins.
void BalloonObject::OnUpdate() {
    // With a delay of 3 the first two updates only count down. The third reaches 0 and sets
    // isShown_, but returns with frame_ still 0; the fourth makes it 1. Without a delay the first
    // update only sets isShown_.
    if (delay_ > 0 && --delay_ > 0) return;
    if (!std::exchange(isShown_, true)) return;
    frame_++;
    // Only -1 is endless. A length of 0 ends at the same update as 1, since frame_ is already 1 at
    // the first comparison.
    if (length_ != -1 && frame_ >= length_) Destroy();
}

void BalloonObject::LiveThroughPause() {
    if (!playingOnly_) OnUpdate();
}

void BalloonObject::OnDynamicRender(Graphics& g) {
    const WorldComponent& world = GetWorld();
    if (delay_ > 0 || (playingOnly_ && !world.IsPlaying())) return;
    // A world without a form, or whose form isn't the top one, shows no balloons.
    if (!world.Form() || world.Form() != FormManagerBase::GetInstance()->GetTopForm().Get()) return;

    // A tail at (100, 200) gives a box from (40, 170) to (160, 210). Outside the camera only the
    // drawing is skipped; the age runs on in OnUpdate.
    constexpr RectF kReach{-60, -30, 120, 40};  // of a wide balloon, from its tail
    const float y = Position.Y - (Position.H + static_cast<float>(GetH(style_, frame_)));
    if (world.Camera().CheckHitRect(Position.X + kReach.X, y + kReach.Y, kReach.Width, kReach.Height))
        balloon_->Draw(g, Position.X, y);
}

}  // namespace tarnwick::velto::framework::world::objects
