// The touch effects that are running. The view and the pad start them, the surface manager draws them over
// everything, and a form that opens or closes takes those of the view away. UI thread only.
#pragma once

#include "framework/surface/VfTouchEffect.h"

namespace tarnwick::velto::framework::surface {

class TouchEffectManager {
    using SurfaceBase = teskel::surface::SurfaceBase;

public:
    static TouchEffectManager& GetInstance();

    std::vector<Ref<VfTouchEffect>> effects;  // a later one is drawn over an earlier one

    Ref<VfTouchEffect> AddEffect(SurfaceBase& surface, int32_t id, float x, float y,
                                 const teskel::surface::TouchComponent* component,
                                 VfTouchEffect::Argument arg = {});
    void Add(const Ref<VfTouchEffect>& effect) { effects.push_back(effect); }

    void Draw(teskel::ui::Graphics& g);  // one that fails doesn't stop the others
    void Frame();

    void Clear() { effects.clear(); }
    void RemoveEffect(int32_t index);
    void RemoveEffect(const Ref<VfTouchEffect>& effect) { std::erase(effects, effect); }
    void RemoveSurface(const SurfaceBase* surface);
    void RemoveId(int32_t id);
    void RemoveComponentId(const SurfaceBase* surface, int32_t componentId);
    void RemoveComponentKey(const SurfaceBase* surface, int64_t componentKey);

    void Dispose();  // also forgets the objects that wait to be used again

private:
    std::vector<Ref<VfTouchEffect>> effectsBuffer_;  // all that were ever made
};

}  // namespace tarnwick::velto::framework::surface
