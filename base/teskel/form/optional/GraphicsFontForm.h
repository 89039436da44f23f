// A developer's tool that paints the decorated captions which GraphicsFont::Create has asked for, one after
// the other: it draws a sketch, takes a picture of the screen, and writes the result below the data folder.
#pragma once

#include "base/teskel/form/optional/OverlayForm.h"
#include "base/teskel/util/text/GraphicsFont.h"

namespace tarnwick::velto::teskel::form {

class GraphicsFontForm : public OverlayForm {
public:
    static const TypeInfo& Type();

    GraphicsFontForm() : OverlayForm(FORMID_GRAPHICS_FONT) {}

    const TypeInfo* GetType() const override { return &Type(); }
    bool Init() override;
    bool Update() override;
    void Draw(Graphics& g) override;

private:
    Ref<ui::Image> Develop(const ui::Image& screen, const util::GraphicsFont::Data& look) const;

    type::Rect captureRect_;  // where the sketch lies, in pixels of the screen
    int32_t frame_ = 0;       // since its turn came
};

}  // namespace tarnwick::velto::teskel::form
