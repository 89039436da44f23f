// What all windows with a text have in common. A form adds one as a component, asks it in each update whether
// the player has finished with it, and then closes.
#pragma once

#include "framework/component/ComponentBase.h"
#include "framework/ui/WindowInfo.h"

namespace tarnwick::velto::framework::component {

class DialogComponent : public ComponentBase {
public:
    using Graphics = teskel::ui::Graphics;

    static constexpr int32_t kTextColor = static_cast<int32_t>(0xFF252336);

    String Title;
    String Text = u"";
    int32_t HeaderSize, FooterSize;
    ui::WindowInfo WindowInfo;  // of the last paint

protected:
    DialogComponent(String name, String title, int32_t header, int32_t footer)
        : ComponentBase(std::move(name)), Title(std::move(title)), HeaderSize(header), FooterSize(footer) {
        DefaultLayer = -1;
        ForeColor = kTextColor;
    }
};

}  // namespace tarnwick::velto::framework::component
