/*
 * Enables the component and gives it the size of the first game surface the canvas lists; without
 * one, the size stays as UIComponent left it.
 */
#include "framework/component/ComponentBase.h"

#include "base/teskel/surface/SurfaceBase.h"
#include "base/teskel/ui/input/Canvas.h"

namespace tarnwick::velto::framework::component {

ComponentBase::ComponentBase(String name) : UIComponent(std::move(name)) {
    Enable = true;
    for (const auto& surface : teskel::ui::Canvas::GetInstance().Surfaces()) {
        if (!surface->IsGameSurface()) continue;
        SetSize(teskel::type::Size(surface->GetGameWidth(), surface->GetGameHeight()));
        break;
    }
}

}  // namespace tarnwick::velto::framework::component
