/*
 * Moves and paints one touch effect by the wall clock, so its pace doesn't depend on the frame
 * rate. Init resets the whole state for the next use, Frame advances the position and reports the
 * end, and Draw derives size and strength from the age alone.
 */
#include "framework/surface/VfTouchEffect.h"

#include "base/java/lang/JSystem.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/sprite/Seb.h"

namespace tarnwick::velto::framework::surface {

using java::lang::JSystem;

namespace {

constexpr int32_t kLifeMillis = 400, kStepMillis = 50, kLastStep = 8;
constexpr int32_t kFirstStrength = 160, kFadeOfStep = 18;
constexpr float kGrowthOfStep = 0.02f;

void Move(float& position, float& speed, float acceleration, float seconds) {
    position += speed * seconds;
    const float next = speed + acceleration * seconds;
    // A change of sign means that the brake has used up the speed, so it stays at 0. Speed 10 with
    // acceleration -40 over half a second would give -10 and becomes 0.
    speed = (next < 0) == (speed < 0) ? next : 0;
}

}  // namespace

const TypeInfo& VfTouchEffect::Type() {
    static const TypeInfo type = TypeInfo::Class<VfTouchEffect>(u"velto.framework.surface.VfTouchEffect");
    return type;
}

void VfTouchEffect::Init(SurfaceBase& surface, int32_t id, float x, float y, const TouchComponent* component,
                         Argument arg) {
    // Held as a bare pointer: the surface has to outlive the drawing of this effect.
    surface_ = &surface;
    id_ = id;
    x_ = x;
    y_ = y;
    vx_ = vy_ = ax_ = ay_ = 0;
    time_ = lastFrameTime_ = JSystem::CurrentTimeMillis();
    key_ = component ? component->GetKey() : 0;
    arg_ = std::move(arg);
}

bool VfTouchEffect::Frame() {
    const int64_t now = JSystem::CurrentTimeMillis();
    if (now < time_ || now - time_ >= kLifeMillis) return true;  // the clock may have been set back
    const float seconds = static_cast<float>(now - std::exchange(lastFrameTime_, now)) / 1000;
    Move(x_, vx_, ax_, seconds);
    Move(y_, vy_, ay_, seconds);
    return false;
}

void VfTouchEffect::Draw(Graphics& g) {
    const auto step = static_cast<int32_t>((JSystem::CurrentTimeMillis() - time_) / kStepMillis);
    const Picture* picture = std::get_if<Picture>(&arg_);
    // Draw checks the age itself, as it may run after the last Frame. Step 8 still has strength
    // 160 - 144 = 16; step 9 would fall to -2.
    if (id_ != ID_BUTTON || !picture || step > kLastStep) return;

    const float scale = surface_->scaleRatio_ / 100, grown = 1 + kGrowthOfStep * static_cast<float>(step);
    const teskel::type::Rect box = picture->seb->GetBRect(picture->frame);
    // The growth is left out here, so the anchor point doesn't drift as the picture swells.
    const float x = scale * x_ + surface_->x_ + scale * picture->scaleX * box.Center().X;
    const float y = scale * y_ + surface_->y_ + scale * picture->scaleY * box.Center().Y;

    g.SetRenderMode(Graphics::OP_ADD, kFirstStrength - kFadeOfStep * step);
    g.PushMatrix(
        teskel::ui::Matrix::Scale(grown * scale * picture->scaleX, grown * scale * picture->scaleY, 0, 0));
    const Finally restore([&] {
        g.PopMatrix();
        g.SetRenderMode();
    });
    if (box.X < 0 && box.Y < 0)  // it lies about its origin already
        picture->seb->Draw(g, x, y, picture->frame, -1);
    else
        picture->seb->DrawAnchor(g, x, y, picture->frame, Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE);
}

}  // namespace tarnwick::velto::framework::surface
