/*
 * Keeps the running touch effects in drawing order and a pool of those made by AddEffect. An
 * effect enters through AddEffect or Add, is drawn and advanced once per paint, and leaves when
 * its Frame returns true or one of the Remove methods matches it. Leaving the list is what makes a
 * pooled effect free for its next use.
 */
#include "framework/surface/TouchEffectManager.h"

#include <algorithm>

#include "base/teskel/util/diagnostics/Log.h"
#include "framework/VeltoEngine.h"

namespace tarnwick::velto::framework::surface {

using teskel::surface::TouchComponent;

TouchEffectManager& TouchEffectManager::GetInstance() {
    static TouchEffectManager manager;
    return manager;
}

Ref<VfTouchEffect> TouchEffectManager::AddEffect(SurfaceBase& surface, int32_t id, float x, float y,
                                                 const TouchComponent* component,
                                                 VfTouchEffect::Argument arg) {
    // Idle means in the pool but not in the running list. A caller that keeps a reference to an
    // ended effect may therefore see it start again for another touch.
    const auto idle = std::ranges::find_if(effectsBuffer_, [&](const auto& effect) {
        return std::ranges::find(effects, effect) == effects.end();
    });
    const Ref<VfTouchEffect> effect =
        idle != effectsBuffer_.end() ? *idle
                                     : effectsBuffer_.emplace_back(VeltoEngine::Types::TouchEffect.Create());
    effect->Init(surface, id, x, y, component, std::move(arg));
    Add(effect);
    return effect;
}

void TouchEffectManager::Draw(teskel::ui::Graphics& g) {
    // The loop walks the list itself, so an effect must not add or remove effects while it draws.
    for (const auto& effect : effects) {
        try {
            effect->Draw(g);
        } catch (const std::exception& error) {
            teskel::util::Log::Survived(u"touch effect", error);
        }
    }
}

void TouchEffectManager::Frame() {
    std::erase_if(effects, [](const auto& effect) { return effect->Frame(); });
}

void TouchEffectManager::RemoveEffect(int32_t index) {
    if (index < 0 || index >= std::ssize(effects)) ThrowIndexOutOfRange(index, std::ssize(effects));
    // Later effects move down one place, so several indices have to be removed from the highest
    // down.
    effects.erase(effects.begin() + index);
}

void TouchEffectManager::RemoveSurface(const SurfaceBase* surface) {
    std::erase_if(effects, [&](const auto& effect) { return effect->surface_ == surface; });
}

void TouchEffectManager::RemoveId(int32_t id) {
    std::erase_if(effects, [&](const auto& effect) { return effect->id_ == id; });
}

void TouchEffectManager::RemoveComponentId(const SurfaceBase* surface, int32_t componentId) {
    std::erase_if(effects, [&](const auto& effect) {
        // Takes the effects of all areas with this id on the surface, whereas RemoveComponentKey
        // needs the whole key to match.
        return effect->surface_ == surface && TouchComponent::GetId(effect->key_) == componentId;
    });
}

void TouchEffectManager::RemoveComponentKey(const SurfaceBase* surface, int64_t componentKey) {
    std::erase_if(effects, [&](const auto& effect) {
        return effect->surface_ == surface && effect->key_ == componentKey;
    });
}

void TouchEffectManager::Dispose() {
    effects.clear();
    effectsBuffer_.clear();
}

}  // namespace tarnwick::velto::framework::surface
