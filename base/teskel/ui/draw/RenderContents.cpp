#include "base/teskel/ui/draw/RenderContents.h"

#include <utility>

#include "base/Finally.h"
#include "base/teskel/ui/draw/Graphics.h"

namespace tarnwick::velto::teskel::ui {

RenderContents::RenderContents(const Ref<ui::Seb>& seb, int32_t frame, int32_t blendMode, int32_t blendColor)
    : RenderContents(seb, frame, nullptr, blendMode, blendColor) {}

RenderContents::RenderContents(RenderMethodDelegate method, const type::Rect& rect, int32_t blendMode,
                               int32_t blendColor)
    : BlendMode(blendMode), BlendColor(blendColor), Rectangle(rect), renderMethod_(std::move(method)) {}

RenderContents::RenderContents(const Ref<ui::Seb>& seb, int32_t frame, RenderMethodDelegate method,
                               int32_t blendMode, int32_t blendColor)
    : Seb(seb),
      Frame(frame),
      BlendMode(blendMode),
      BlendColor(blendColor),
      Rectangle(seb->GetBRect(frame)),
      renderMethod_(std::move(method)) {}

void RenderContents::Draw(Graphics& g, float x, float y) const {
    const bool isBlended = BlendMode != Graphics::BLEND_NONE;
    if (isBlended) g.PushBlendMode(BlendMode, BlendColor);
    const Finally popBlendMode([&] {
        if (isBlended) g.PopBlendMode();
    });
    if (Seb) Seb->Draw(g, x, y, Frame, -1);
    if (!renderMethod_) return;

    g.BeginLocalCoordination(x, y);
    const Finally endLocalCoordination([&] { g.EndLocalCoordination(); });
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
