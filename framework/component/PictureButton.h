// What all buttons with a picture have in common: they get smaller under the finger, leave a fading copy when
// they are pressed, and remember the press until it is asked for.
#pragma once

#include <utility>

#include "base/teskel/ui/text/TextContents.h"
#include "framework/component/EffectComponent.h"
#include "framework/component/Immediate.h"

namespace tarnwick::velto::framework::component {

class PictureButton : public ComponentBase {
public:
    using Graphics = teskel::ui::Graphics;
    using Picture = Ref<teskel::ui::RenderContents>;
    using PressedDelegate = std::function<bool(UIComponent&)>;  // true: the press is dealt with

    static constexpr int64_t LENGTH = 300;  // milliseconds in which it shrinks

    // The button is as large as its picture. The picture for the pressed state may be null.
    const Picture& Image() const { return image_; }
    const Picture& PushingImage() const { return pushingImage_; }
    float Scale() const { return scale_; }
    void SetImage(Picture image) { image_ = std::move(image), Resize(); }
    void SetPushingImage(Picture image) { pushingImage_ = std::move(image), Resize(); }
    void SetScale(float scale) { scale_ = scale, Resize(); }

    teskel::ui::TextContents Text, PushingText;  // only the first is drawn
    PressedDelegate OnPressed;
    bool IsPressed = false;
    bool IsPushing() const { return isPushing_; }

protected:
    PictureButton(String name, Picture image, Picture pushingImage, float scale, PreUpdateDelegate preUpdate,
                  PreDrawDelegate preDraw, PressedDelegate onPressed);

    static Picture PushingPicture(const Ref<teskel::ui::Seb>& seb, int32_t frame, int32_t pushingFrame);
    template <class Button>
    static bool TakePress(const String& name) {
        IComponentContainer* container = CurrentContainer();
        const Ref<Button> button = container ? container->GetComponent<Button>(name) : nullptr;
        return button && std::exchange(button->IsPressed, false);
    }

    void Latch();
    void Diffuse(const teskel::type::Point& origin);
    void DrawFace(Graphics& g, const teskel::type::RectF& box, bool shrinks, bool lights);

    void OnPreDraw(Graphics& g, teskel::surface::SurfaceBase* surface) override;

private:
    void Resize();

    Picture image_, pushingImage_;
    float scale_;
    bool isPushing_ = false;
    Stopwatch stopwatch_;
    int64_t touchTime_ = 0;  // how far it has shrunk
};

}  // namespace tarnwick::velto::framework::component
