/*
 * Draws a sprite frame, then the output of a callback over it, both under one optional blend mode.
 * The constructors settle the rectangle once, and Draw hands it to the callback moved to the place
 * of drawing.
 */
#include "base/teskel/ui/draw/RenderContents.h"

#include <utility>

#include "base/teskel/ui/draw/Pushed.h"

namespace tarnwick::velto::teskel::ui {

RenderContents::RenderContents(const Ref<ui::Seb>& seb, int32_t frame, int32_t blendMode, int32_t blendColor)
    : RenderContents(seb, frame, nullptr, blendMode, blendColor) {}

RenderContents::RenderContents(RenderMethodDelegate method, const type::Rect& rect, int32_t blendMode,
                               int32_t blendColor)
    : BlendMode(blendMode), BlendColor(blendColor), Rectangle(rect), renderMethod_(std::move(method)) {}

// The set must not be null here, as the rectangle is read from it. Changing Frame later leaves
// Rectangle as it is.
RenderContents::RenderContents(const Ref<ui::Seb>& seb, int32_t frame, RenderMethodDelegate method,
                               int32_t blendMode, int32_t blendColor)
    : Seb(seb),
      Frame(frame),
      BlendMode(blendMode),
      BlendColor(blendColor),
      Rectangle(seb->GetBRect(frame)),
      renderMethod_(std::move(method)) {}

void RenderContents::Draw(Graphics& g, float x, float y) const {
    const auto blended = pushed::BlendMode(g, BlendMode, BlendColor, BlendMode != Graphics::BLEND_NONE);
    if (Seb) Seb->Draw(g, x, y, Frame, -1);
    if (!renderMethod_) return;

    // Under a matrix this sets x and y to 0, so the area has to be computed afterwards.
    const auto local = pushed::LocalCoordinates(g, x, y);
    type::RectF area = Rectangle;
    area.X += x;
    area.Y += y;
    renderMethod_(g, area);
}

String RenderContents::ToString() const {
    if (!Seb) return Object::ToString();
    return Seb->GetName().IsNull() ? String(u"") : Seb->GetName();
}

}  // namespace tarnwick::velto::teskel::ui
