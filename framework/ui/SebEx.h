// Draws a sprite set that belongs to a building, mirrored when the building is turned.
#pragma once

#include <limits>

#include "base/teskel/ui/sprite/Seb.h"
#include "framework/map/VfBuilding.h"
#include "framework/map/VfMap.h"

namespace tarnwick::velto::framework::ui {

// Draws a building's sprite set by adjusting the position and frame first and then passing them to
// the Seb. All overloads end in one of two methods, the Render with a depth or the Draw with plain
// coordinates, and both of these call Rotate once. An overload that forwards must therefore pass
// its values unturned, since a second Rotate would undo the mirroring and shift x again. The
// overloads that take a point subtract its height from y, so a point with Y 100 and H 20 is drawn
// at y 80.
class SebEx {
    using Building = map::VfBuilding;
    using Graphics = teskel::ui::Graphics;
    using PointF = teskel::type::PointF;
    using Seb = teskel::ui::Seb;

public:
    static void Rotate(const Building& building, float& x, float& /*y*/, float& /*depth*/, int32_t& frame) {
        if (building.GetRotation() == building.GetRotationBase()) return;
        // A toggle, not a set: a frame that comes in mirrored loses FLIP_FRAME and is drawn plain
        // on a turned building.
        frame += Seb::IsFlipFrame(frame) ? -Seb::FLIP_FRAME : Seb::FLIP_FRAME;
        // The shift is the same whichever way the frame was toggled, and it is always added to the
        // caller's x.
        x += building.Map().SIZE_W();
    }

    static void Render(Seb& seb, Graphics& g, float x, float y, float depth, int32_t frame,
                       const Building& building, int32_t layer) {
        Rotate(building, x, y, depth, frame);
        seb.RenderLayer(g, x, y, depth, frame, layer);
    }
    static void Render(Seb& seb, Graphics& g, float x, float y, int32_t frame, const Building& building,
                       int32_t layer) {
        Render(seb, g, x, y, kNoDepth, frame, building, layer);
    }
    static void Draw(Seb& seb, Graphics& g, float x, float y, int32_t frame, const Building& building,
                     int32_t layer) {
        // Fills Rotate's parameter and goes no further, as Seb's Draw takes no depth.
        float depth = kNoDepth;
        Rotate(building, x, y, depth, frame);
        seb.Draw(g, x, y, frame, layer);
    }

    // The same at a point's height above the ground.
    static void Render(Seb& seb, Graphics& g, const PointF& at, float depth, int32_t frame,
                       const Building& building, int32_t layer) {
        Render(seb, g, at.X, at.Y - at.H, depth, frame, building, layer);
    }
    static void Render(Seb& seb, Graphics& g, const PointF& at, int32_t frame, const Building& building,
                       int32_t layer) {
        Render(seb, g, at.X, at.Y - at.H, frame, building, layer);
    }
    static void Draw(Seb& seb, Graphics& g, const PointF& at, int32_t frame, const Building& building,
                     int32_t layer) {
        Draw(seb, g, at.X, at.Y - at.H, frame, building, layer);
    }

private:
    // NaN equals no number, so it can't be mistaken for a depth that a caller chose, not even 0.
    static constexpr float kNoDepth = std::numeric_limits<float>::quiet_NaN();
};

}  // namespace tarnwick::velto::framework::ui
