// A line of text, perhaps on a background. With a width it is fitted into that; without one it stands at its
// position.
#pragma once

#include "base/teskel/type/RectF.h"
#include "framework/component/ComponentBase.h"

namespace tarnwick::velto::framework::component {

class LabelComponent : public ComponentBase {
public:
    LabelComponent(String name, String text);

    String Text;
    int32_t Anchor = 0;
    int32_t FontSize = 12;
    bool IsBold = false;  // outlined in BoldColor
    int32_t BoldColor = 0;
    bool IsShadow = false;
    teskel::type::RectF BackMargin{-1, -1, 2, 2};  // added to the text's rectangle

protected:
    void OnDraw(teskel::ui::Graphics& g, float x, float y, float width, float height) override;

private:
    void DrawLetters(teskel::ui::Graphics& g, float x, float y, float width, bool bold) const;
};

}  // namespace tarnwick::velto::framework::component
