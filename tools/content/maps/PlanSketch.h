// Lays the plan of a model over its enlarged picture. content/README.md tells what the marks mean.
#pragma once

#include "framework/map/ViewMode.h"
#include "framework/map/data/FrameSet.h"
#include "tools/content/Canvas.h"

namespace tarnwick::content {

class PlanSketch {
    using FrameSet = velto::framework::map::data::FrameSet;
    using Location = velto::teskel::type::Location;
    using PointF = velto::teskel::type::PointF;
    using ViewMode = velto::framework::map::ViewMode;

public:
    // `anchor` is where the model's anchor chip lay in the picture before that was enlarged.
    PlanSketch(Canvas& canvas, const ViewMode& view, const PointF& anchor, int32_t times)
        : canvas_(canvas), view_(view), anchor_(anchor), times_(static_cast<float>(times)) {}

    void Draw(const FrameSet& plan);

private:
    void DrawSide(const FrameSet& plan, const Location& cell, int32_t dir);
    void DrawObstacles(const FrameSet& plan);
    void DrawNode(const velto::framework::map::data::ChipNode& node);

    PointF OnGround(const FrameSet& plan, float a, float b) const;  // in cells from its back corner
    Corner OnCanvas(const PointF& point) const;
    void Stroke(const PointF& from, const PointF& to, int32_t width, Argb colour);

    Canvas& canvas_;
    const ViewMode& view_;
    const PointF anchor_;
    const float times_;
};

}  // namespace tarnwick::content
