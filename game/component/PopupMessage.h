// The game's notices at the lower edge of the play screen and the chart, with a character at the end of each
// bar. Four kinds tell of something that has gone up, with an arrow that bobs.
#pragma once

#include "framework/component/VfPopupMessageComponent.h"

namespace tarnwick::component {

class PopupMessage : public velto::framework::component::VfPopupMessageComponent {
public:
    static constexpr int32_t ID_LVUP = 0;
    static constexpr int32_t ID_REPEATER = 1;  // a new regular; options: the gains in fans and in money
    static constexpr int32_t ID_MONEYUP = 2;   // option: the gain
    static constexpr int32_t ID_DISHUP = 3;    // option: the id of the goods
    static constexpr char16_t KEY_SECURITY_CHECK[] = u"security";

    static void RegistAll();  // at start-up

    PopupMessage() : VfPopupMessageComponent(u"popup", PopupStyles::BottomUp) {}

    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

protected:
    void OnPreUpdate() override;
    void OnPreDraw(Graphics& g, velto::teskel::surface::SurfaceBase* surface) override;
    void DrawChara(Graphics& g, int32_t x, int32_t y, const Pack& chara, const Message* message) override;
    void DrawText(Graphics& g, const String& text, const Rect& textRect, const Message* message) override;

private:
    static void DrawRegular(Graphics& g, const Rect& line, const Message& message);
};

}  // namespace tarnwick::component
