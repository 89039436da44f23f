#include "game/surface/TouchEffect.h"

#include "base/java/lang/JSystem.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "game/R.h"

namespace tarnwick::surface {

const TypeInfo& TouchEffect::Type() {
    static const TypeInfo type = TypeInfo::Class<TouchEffect>(u"surface.TouchEffect", &VfTouchEffect::Type());
    return type;
}

void TouchEffect::Draw(Graphics& g) {
    constexpr int64_t kStepMillis = 50, kLastStep = 8;
    const int64_t step = (java::lang::JSystem::CurrentTimeMillis() - time_) / kStepMillis;
    if (id_ == ID_BUILDTAB) {
        if (step <= kLastStep) DrawBuildTab(g, static_cast<int32_t>(step));
    } else if (id_ != ID_HUMAN) {
        VfTouchEffect::Draw(g);
    }
}

// The chosen tab grows and fades.
void TouchEffect::DrawBuildTab(Graphics& g, int32_t step) const {
    constexpr int32_t kChosen = 1, kGrowthOfStep = 3, kFirstStrength = 180, kFadeOfStep = 20;
    const velto::teskel::ui::Sprite tab = R::Com::Grbar()->GetSprite(kChosen, 0);
    const float scale = surface_->scaleRatio_ / 100, grown = scale * (kGrowthOfStep * step);
    g.SetRenderMode(Graphics::OP_ADD, kFirstStrength - kFadeOfStep * step);
    const Finally restore([&] { g.SetRenderMode(); });
    g.DrawScaledImage(R::Com::Grbar()->GetImage(tab.TexId), scale * (x_ + tab.X) + surface_->x_ - grown / 2,
                      scale * (y_ + tab.Y) + surface_->y_ - grown / 2, scale * tab.W + grown,
                      scale * tab.H + grown, tab.U, tab.V, tab.W, tab.H);
}

}  // namespace tarnwick::surface
