// A button made of a picture. It is pressed by lifting the finger from it, or by its shortcut key, and may
// click a key in turn. A screen either keeps one, or draws it by name in every paint:
//
//     ButtonComponent::Draw(g, u"map", x, y, seb, 0, 1, u"", 1, {}, anchor, key, true);   in the paint
//     if (ButtonComponent::CheckPressed(u"map")) …                                        in the update
#pragma once

#include "framework/component/PictureButton.h"

namespace tarnwick::velto::framework::component {

class ButtonComponent : public PictureButton {
public:
    using Seb = teskel::ui::Seb;
    using TextContents = teskel::ui::TextContents;

    enum Flags : int32_t { NotPushingShrink = 1, NotPushingLight = 2, NotPressedDiffusion = 4 };
    static constexpr int32_t kNoKey = -1;

    // What Draw writes on the button. A plain text takes the context's colour and size. After the first Draw
    // with a name, later ones only change place and `enable`.
    struct Caption {
        template <std::convertible_to<String> T>
        Caption(const T& text) : contents(String(text)), plain(true) {}
        Caption(TextContents contents) : contents(std::move(contents)) {}

        TextContents contents;
        bool plain = false;
    };
    using UIComponent::Draw;
    static Ref<ButtonComponent> Draw(Graphics& g, const String& name, int32_t x, int32_t y,
                                     const Ref<Seb>& seb, int32_t frame, int32_t pushingFrame,
                                     const Caption& caption, float scale, int32_t flag, int32_t anchor,
                                     int32_t key, bool enable, const PressedDelegate& onPressed = {},
                                     int32_t shortcutKey = kNoKey);
    static Ref<ButtonComponent> Draw(Graphics& g, const String& name, int32_t x, int32_t y,
                                     const Picture& image, const Picture& pushingImage, float scale,
                                     int32_t flag, int32_t anchor, int32_t key, bool enable,
                                     const PressedDelegate& onPressed = {}, int32_t shortcutKey = kNoKey);
    static bool CheckPressed(const String& name) { return TakePress<ButtonComponent>(name); }

    ButtonComponent(String name, Picture image, Picture pushingImage = nullptr, float scale = 1,
                    int32_t flag = 0, PreUpdateDelegate preUpdate = {}, PreDrawDelegate preDraw = {},
                    PressedDelegate onPressed = {}, int32_t key = kNoKey, int32_t shortcutKey = kNoKey);

    void Press();

    int32_t Flag;
    int32_t Key, ShortcutKey;
    bool PressEnable = true;  // else it takes no touches
    // Hears each touch first; false keeps it from the button.
    std::function<bool(const teskel::surface::TouchEvent&)> OnTouch;

protected:
    void OnUpdate() override;
    void OnDraw(Graphics& g, float x, float y, float width, float height) override;
    bool OnTouchEvent(const teskel::surface::TouchEvent& e) override;

private:
    void DrawAt(Graphics& g, int32_t x, int32_t y, int32_t anchor, bool enable);

    teskel::type::Point origin_;  // of the context, in the last paint
};

}  // namespace tarnwick::velto::framework::component
