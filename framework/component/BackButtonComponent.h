// The one button of a screen that has nothing else to choose: the select key presses it, and a touch on it
// clicks that key.
#pragma once

#include "framework/component/PictureButton.h"

namespace tarnwick::velto::framework::component {

class BackButtonComponent : public PictureButton {
public:
    enum Flags : int32_t { NotPushingShrink = 1, NotPressedDiffusion = 2 };

    // Called in every paint with the same name. The label may be null.
    using UIComponent::Draw;
    static void Draw(Graphics& g, const String& name, int32_t x, int32_t y, const Ref<teskel::ui::Seb>& seb,
                     int32_t frame, int32_t pushingFrame, const teskel::ui::TextContents& label, float scale,
                     int32_t flag);
    static bool CheckPressed(const String& name) { return TakePress<BackButtonComponent>(name); }

    BackButtonComponent(String name, Picture image, Picture pushingImage, float scale, int32_t flag,
                        PreUpdateDelegate preUpdate = {}, PreDrawDelegate preDraw = {},
                        PressedDelegate onPressed = {});

    int32_t Flag;

protected:
    void OnUpdate() override;
    void OnDraw(Graphics& g, float x, float y, float width, float height) override;
};

}  // namespace tarnwick::velto::framework::component
