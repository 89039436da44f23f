// What a pressed button leaves behind: its picture, which grows a little, fades, and then disposes of itself.
#pragma once

#include "base/teskel/ui/draw/RenderContents.h"
#include "framework/component/ComponentBase.h"
#include "framework/component/Stopwatch.h"

namespace tarnwick::velto::framework::component {

class EffectComponent : public ComponentBase {
public:
    using Picture = Ref<teskel::ui::RenderContents>;
    enum class EffectTypes : int32_t { Diffusion };

    // `position` is its middle.
    static Ref<EffectComponent> MakeDiffusion(String name, const teskel::type::PointF& position,
                                              const Picture& image, float scale, int32_t layer);
    EffectComponent(String name, const Picture& image, float scale);

    const EffectTypes Type = EffectTypes::Diffusion;
    Picture Image;
    int64_t Length = 400;  // milliseconds

    // Buttons measure and draw their pictures with these, too.
    static teskel::type::Size SizeOf(const teskel::ui::RenderContents& image, float scale);
    static void DrawCentred(teskel::ui::Graphics& g, const teskel::ui::RenderContents& image, float x,
                            float y);

protected:
    void OnUpdate() override;
    void OnDraw(teskel::ui::Graphics& g, float x, float y, float width, float height) override;

private:
    const float scale_;
    Stopwatch stopwatch_;
    int64_t time_ = 0;
};

}  // namespace tarnwick::velto::framework::component
