/*
 * Paints one sheet function twice per repaint, directly and then between BeginGLRender and
 * EndGLRender. Both calls get the same angle, which moves on after them.
 */
#include "tools/demo/TwoWays.h"

#include <algorithm>
#include <cmath>

#include "base/teskel/ui/input/Canvas.h"

namespace tarnwick::demo {

using velto::teskel::ui::Canvas;
using velto::teskel::ui::Graphics;

void TwoWays::OnGui(host::GuiEvent event) {
    if (event != host::GuiEvent::Repaint) return;
    Canvas& canvas = Canvas::GetInstance();
    Graphics::InitGUIGroup();
    if (Graphics* g = canvas.BeginPaint()) {
        g->ClearRect(0, 0, static_cast<float>(g->GetWidth()), static_cast<float>(g->GetHeight()));
        // Only whole multiples, so that edges lie on whole pixels.
        const int32_t fits = std::min(g->GetWidth() / kWidth, g->GetHeight() / 2 / kHeight);
        // The scale is in percent: 1000 by 900 pixels give min(4, 2), so 200. Too small an area
        // still gets 100.
        g->Scale(static_cast<float>(std::max(fits, 1) * 100));
        sheet_(*g, angle_);
        g->PushOrigin(0, kHeight);
        g->BeginGLRender();
        sheet_(*g, angle_);
        g->EndGLRender();
        canvas.EndPaint();
    }
    Graphics::EndGUIGroup();
    angle_ = std::fmod(angle_ + 1, 360.0f);
}

}  // namespace tarnwick::demo
