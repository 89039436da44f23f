// What a control shows on itself, such as the face of a button: a frame of a sprite set, something that code
// draws over a rectangle, or one over the other. It can be blended with a colour. A sprite set will do where
// one of these is wanted.
#pragma once

#include <functional>

#include "base/teskel/type/RectF.h"
#include "base/teskel/ui/sprite/Seb.h"

namespace tarnwick::velto::teskel::ui {

class RenderContents : public Object {
public:
    using RenderMethodDelegate = std::function<void(Graphics& g, const type::RectF& area)>;

    RenderContents(const Ref<ui::Seb>& seb, int32_t frame = 0, int32_t blendMode = 0, int32_t blendColor = 0);
    RenderContents(RenderMethodDelegate method, const type::Rect& rect, int32_t blendMode,
                   int32_t blendColor);
    RenderContents(const Ref<ui::Seb>& seb, int32_t frame, RenderMethodDelegate method, int32_t blendMode,
                   int32_t blendColor);

    void Draw(Graphics& g, float x, float y) const;
    String ToString() const override;  // the name of the sprite set

    Ref<ui::Seb> Seb;  // may be null
    int32_t Frame = 0;
    int32_t BlendMode = 0;  // as the drawing context has them
    int32_t BlendColor = 0;
    type::Rect Rectangle;  // relative to the place where it is drawn

private:
    RenderMethodDelegate renderMethod_;
};

}  // namespace tarnwick::velto::teskel::ui
