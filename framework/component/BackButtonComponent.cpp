#include "framework/component/BackButtonComponent.h"

#include "base/teskel/ui/input/Canvas.h"
#include "framework/surface/VfGameView.h"

namespace tarnwick::velto::framework::component {

using surface::VfGameView;
using teskel::ui::Canvas;

void BackButtonComponent::Draw(Graphics& g, const String& name, int32_t x, int32_t y,
                               const Ref<teskel::ui::Seb>& seb, int32_t frame, int32_t pushingFrame,
                               const teskel::ui::TextContents& label, float scale, int32_t flag) {
    const auto button = FindOrAdd<BackButtonComponent>(name, [&] {
        const auto made = New<BackButtonComponent>(name, New<teskel::ui::RenderContents>(seb, frame),
                                                   PushingPicture(seb, frame, pushingFrame), scale, flag);
        made->Text = label;
        return made;
    });
    button->SetPosition(teskel::type::Point(x, y));
    button->Draw(g);
}

BackButtonComponent::BackButtonComponent(String name, Picture image, Picture pushingImage, float scale,
                                         int32_t flag, PreUpdateDelegate preUpdate, PreDrawDelegate preDraw,
                                         PressedDelegate onPressed)
    : PictureButton(std::move(name), std::move(image), std::move(pushingImage), scale, std::move(preUpdate),
                    std::move(preDraw), std::move(onPressed)),
      Flag(flag) {}

void BackButtonComponent::OnUpdate() {
    if (!Canvas::GetInstance().CheckKeyPulse(Canvas::KEY_SELECT)) return;
    Latch();
    if (!(Flag & NotPressedDiffusion)) Diffuse({});
}

void BackButtonComponent::OnDraw(Graphics& g, float x, float y, float width, float height) {
    DrawFace(g, {x, y, width, height}, !(Flag & NotPushingShrink), false);
    VfGameView::AddTouch(&g, VfGameView::ID_BUTTON, x, y, width, height, 0);
}

}  // namespace tarnwick::velto::framework::component
