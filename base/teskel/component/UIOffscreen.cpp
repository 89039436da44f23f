// A component's own picture: its target, and when the component paints into it.
#include "base/teskel/component/UIOffscreen.h"

#include "base/teskel/component/UIComponent.h"
#include "base/teskel/graphics/Offscreen.h"
#include "base/teskel/ui/draw/Graphics.h"

namespace tarnwick::velto::teskel::component {

using ui::Graphics;

// Null while there is no target, so a caller must check the result before drawing it.
Ref<ui::Image> UIOffscreen::Image() const {
    return object_ ? object_->GetImage() : nullptr;
}

// The old target always goes first, so switching off or leaving the last container ends here
// without a new one.
void UIOffscreen::Reset() {
    Release();
    if (!enable_ || component_.parentContainers_ == 0) return;
    // A plain pointer, because a counted one would let component and target hold each other. RefTo
    // keeps the component alive while it paints.
    UIComponent* owner = &component_;
    object_ = graphics::Offscreen::CreateOffscreen(
        [owner](Graphics& g, graphics::Offscreen& target) { return RefTo(owner)->DynamicRender(g, target); },
        [owner](Graphics& g, graphics::Offscreen& target) { return RefTo(owner)->StaticRender(g, target); },
        [owner] { return owner->OffscreenLayout(); }, order_, density_);
    object_->useLowDepthScaling_ = false;
}

void UIOffscreen::Release() {
    // object_ is emptied before Dispose runs, so code reached from there finds no target.
    if (object_) std::exchange(object_, nullptr)->Dispose();
}

// ---- The component's side

void UIComponent::Refresh(bool dynamicOnly) {
    // A full request is never lowered to a dynamic one, but a dynamic one can still be raised to
    // full.
    if (RefreshLock || refresh_ == Refreshes::Full) return;
    refresh_ = dynamicOnly ? Refreshes::Dynamic : Refreshes::Full;
}

bool UIComponent::Blur() const {
    return Offscreen.Object() && Offscreen.Object()->Blur();
}

void UIComponent::SetBlur(bool blur) {
    if (!Offscreen.Object()) return;
    if (!blur && Blur()) forceRender_ = true;  // what the target holds stays blurred
    Offscreen.Object()->SetBlur(blur);
}

int32_t UIComponent::BlurCount() const {
    constexpr int32_t kUsualFrames = 2;
    return Offscreen.Object() ? Offscreen.Object()->BlurCount() : kUsualFrames;
}

void UIComponent::SetBlurCount(int32_t frames) {
    if (Offscreen.Object()) Offscreen.Object()->SetBlurCount(frames);
}

graphics::OffscreenLayout UIComponent::OffscreenLayout() {
    graphics::OffscreenLayout layout{ToInt(size_.Width), ToInt(size_.Height), ui::Image::Format::ARGB32,
                                     ui::Image::Filter::Point};
    OnOffscreenLayout(layout);
    return layout;
}

bool UIComponent::StaticRender(Graphics& g, graphics::Offscreen& target) {
    OnStaticRender(g, target);
    return true;
}

bool UIComponent::HasNewPicture(const graphics::Offscreen& target) const {
    // These conditions outrank a pending refresh, which stays in refresh_ until painting is
    // possible.
    if (!form_ || drawCount_ == 0 || !RenderEnable) return false;
    return refresh_ != Refreshes::None || target.IsEmpty() || IsOnTopForm();
}

bool UIComponent::DynamicRender(Graphics& g, graphics::Offscreen& target) {
    OnPreDynamicRender(g, target);
    // OnPreDynamicRender has run even if nothing is painted. The flag is taken first, so it forces
    // one picture and not a second.
    if (!std::exchange(forceRender_, false) && !HasNewPicture(target)) return false;
    g.GLClear(true, true, true, BackColor);
    if (refresh_ == Refreshes::Full) target.RenderStatics();
    OnDynamicRender(g, target);
    // Cleared last, so a Refresh called while painting doesn't ask for another picture.
    refresh_ = Refreshes::None;
    return true;
}

}  // namespace tarnwick::velto::teskel::component
