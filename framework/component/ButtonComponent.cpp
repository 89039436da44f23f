#include "framework/component/ButtonComponent.h"

#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/input/Canvas.h"
#include "framework/surface/VfGameView.h"

namespace tarnwick::velto::framework::component {

using surface::VfGameView;
using teskel::surface::TouchEvent;
using teskel::ui::Canvas;

Ref<ButtonComponent> ButtonComponent::Draw(Graphics& g, const String& name, int32_t x, int32_t y,
                                           const Ref<Seb>& seb, int32_t frame, int32_t pushingFrame,
                                           const Caption& caption, float scale, int32_t flag, int32_t anchor,
                                           int32_t key, bool enable, const PressedDelegate& onPressed,
                                           int32_t shortcutKey) {
    const auto button = FindOrAdd<ButtonComponent>(name, [&] {
        const auto made = New<ButtonComponent>(name, New<teskel::ui::RenderContents>(seb, frame),
                                               PushingPicture(seb, frame, pushingFrame), scale, flag, nullptr,
                                               nullptr, onPressed, key, shortcutKey);
        made->Text = caption.plain ? TextContents(g, caption.contents.Text) : caption.contents;
        return made;
    });
    button->DrawAt(g, x, y, anchor, enable);
    return button;
}

Ref<ButtonComponent> ButtonComponent::Draw(Graphics& g, const String& name, int32_t x, int32_t y,
                                           const Picture& image, const Picture& pushingImage, float scale,
                                           int32_t flag, int32_t anchor, int32_t key, bool enable,
                                           const PressedDelegate& onPressed, int32_t shortcutKey) {
    const auto button = FindOrAdd<ButtonComponent>(name, [&] {
        return New<ButtonComponent>(name, image, pushingImage, scale, flag, nullptr, nullptr, onPressed, key,
                                    shortcutKey);
    });
    button->DrawAt(g, x, y, anchor, enable);
    return button;
}

void ButtonComponent::DrawAt(Graphics& g, int32_t x, int32_t y, int32_t anchor, bool enable) {
    SetPosition(Graphics::GetAnchorPosition(x, y, ToInt(Size().Width), ToInt(Size().Height), anchor));
    Enable = enable;
    Draw(g);
}

ButtonComponent::ButtonComponent(String name, Picture image, Picture pushingImage, float scale, int32_t flag,
                                 PreUpdateDelegate preUpdate, PreDrawDelegate preDraw,
                                 PressedDelegate onPressed, int32_t key, int32_t shortcutKey)
    : PictureButton(std::move(name), std::move(image), std::move(pushingImage), scale, std::move(preUpdate),
                    std::move(preDraw), std::move(onPressed)),
      Flag(flag),
      Key(key),
      ShortcutKey(shortcutKey) {
    if (ShortcutKey != kNoKey) KeyInputMode = KeyInputModes::Modeless;
}

void ButtonComponent::Press() {
    Latch();
    if (!(Flag & NotPressedDiffusion)) Diffuse(origin_);
    if (Key != kNoKey) Canvas::GetInstance().KeyClick(Key);
}

void ButtonComponent::OnUpdate() {
    if (!IsPressed && ShortcutKey != kNoKey && Canvas::GetInstance().CheckKeyPulse(ShortcutKey)) Press();
}

void ButtonComponent::OnDraw(Graphics& g, float x, float y, float width, float height) {
    origin_ = {g.GetOriginX(), g.GetOriginY()};
    DrawFace(g, {x, y, width, height}, !(Flag & NotPushingShrink), !(Flag & NotPushingLight));
    if (PressEnable) VfGameView::AddTouch(&g, VfGameView::ID_BUTTON, x, y, width, height, 0);
}

bool ButtonComponent::OnTouchEvent(const TouchEvent& e) {
    if (e.component->id != VfGameView::ID_BUTTON) return true;
    if (OnTouch && !OnTouch(e)) return false;
    if (e.type != TouchEvent::TYPE_UP) return true;
    Press();
    return false;
}

}  // namespace tarnwick::velto::framework::component
