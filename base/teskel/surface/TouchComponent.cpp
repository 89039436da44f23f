/*
 * Copies a touch area together with its option, so that changing one area's option leaves the
 * other's alone.
 */
#include "base/teskel/surface/TouchComponent.h"

namespace tarnwick::velto::teskel::surface {

Ref<TouchComponent> TouchComponent::Copy(const TouchComponent& other) {
    Ref<TouchComponent> copy = New<TouchComponent>(other);
    // No offscreen picture carries the copy.
    copy->hasCount = 0;
    if (other.option) copy->option = TouchOption::Copy(*other.option);
    return copy;
}

}  // namespace tarnwick::velto::teskel::surface
