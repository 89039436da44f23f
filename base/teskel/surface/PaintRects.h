// A ruler for whoever lays out a screen: in the editor's paint mode, dragging with Shift held draws
// rectangles over the game that show their place and size. Corners can be grabbed again; the right button
// removes one.
#pragma once

#include <optional>
#include <vector>

#include "base/teskel/type/PointF.h"

namespace tarnwick::velto::teskel::ui {
class Graphics;
}

namespace tarnwick::velto::teskel::surface {

class SurfaceBase;

class PaintRects {
public:
    static bool IsEditing();  // the mouse is the ruler's, not the game's

    void Update(const SurfaceBase& surface);
    void Draw(ui::Graphics& g, const SurfaceBase& surface) const;

private:
    // In units of the surface.
    struct PaintRect {
        type::PointF fixed, moving;
    };
    struct Handle {
        size_t rect, corner;
        bool operator==(const Handle&) const = default;
    };

    std::optional<Handle> FindHandle(const type::PointF& at) const;
    void Grab(const type::PointF& mouse, const type::PointF& inside);
    void DrawHandles(ui::Graphics& g, size_t index, const type::PointF& mouse) const;

    std::vector<PaintRect> rects_;
    std::optional<size_t> current_;
};

}  // namespace tarnwick::velto::teskel::surface
