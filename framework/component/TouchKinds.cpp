/*
 * Registers one kind of touch area per handler with the game view and stores its id in the static
 * TID of the component's class. When a touch arrives, the stored function casts the sender back to
 * that class and calls the handler on it.
 */
#include "framework/component/TouchKinds.h"

#include "framework/component/PopupButtonComponent.h"
#include "framework/component/ScrollComponent.h"
#include "framework/component/SwipeComponent.h"
#include "framework/component/VfMenuComponent.h"
#include "framework/component/WorldComponent.h"
#include "framework/surface/VfGameView.h"

namespace tarnwick::velto::framework::component {

using teskel::surface::TouchEvent;

namespace {

// Makes a kind of touch area whose events go to the component that registered the area.
template <class Owner>
void Create(int32_t& id, void (Owner::*handler)(const TouchEvent&)) {
    // The ids start at -1, so any other value means that the kind exists.
    if (id != -1) return;
    id = surface::VfGameView::CreateTouchComponent(
        0, 0, 0, 0, false, true,
        [handler](const Ref<Object>& sender, auto&, int32_t, int32_t, int32_t, const TouchEvent& e) {
            (*Cast<Owner>(sender).*handler)(e);
        });
}

}  // namespace

void CreateTouchKinds() {
    WorldComponent::CreateTouchKind();
    // The pointers to private handlers are formed here because this function is the friend; Create
    // itself has no access to them.
    Create(VfMenuComponent::TID_MAINMENU, &VfMenuComponent::OnTouchMainMenu);
    Create(VfMenuComponent::TID_SUBMENU, &VfMenuComponent::OnTouchSubMenu);
    Create(ScrollComponent::TID_SCROLL, &ScrollComponent::OnTouchScroll);
    Create(SwipeComponent::TID_SWIPEBOX, &SwipeComponent::OnTouchSwipe);
    Create(PopupButtonComponent::TOUCH_BACK, &PopupButtonComponent::CallOnTouchBack);
}

}  // namespace tarnwick::velto::framework::component
