// Shapes of one colour.
#include <cmath>

#include "base/common/cfg/Config.h"
#include "base/teskel/graphics/MeshManager.h"
#include "base/teskel/math/VeltoMath.h"
#include "base/teskel/ui/draw/RenderPass.h"
#include "base/teskel/ui/draw/Unseen.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "host/drawing/Drawing.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using common::cfg::Config;
using graphics::RectangleF;
using host::Drawing;
using host::Point;
using m3d4::util3d::FastMath;
using math::VeltoMath;
using util::Log;

// Draws rectangles, triangles, arcs and lines in one colour. Most methods open a ShapeScope, which
// may change x and y while it puts the position into the matrices, then compute their points and
// pass them with a list of indices to DrawShape. DrawShape repeats the shape for each render pass,
// into the mesh builder or, in GUI mode, straight to the device. Arcs take their cuts from
// ArcAngles and their points from Ellipse. Lines keep their predecessor in lastLine_, so that a
// graph between BeginLineGraph and EndLineGraph can fill the gaps at its bends.
constexpr uint32_t kTriangle[] = {0, 1, 2};
// DrawShape recognises this array by its address and then draws four-cornered shapes as quads. The
// points must therefore go round the shape in order.
constexpr uint32_t kQuad[] = {0, 1, 2, 0, 2, 3};
// Four bands between outer corners, 0 to 3, and inner ones, 4 to 7.
constexpr uint32_t kFrame[] = {0, 1, 5, 0, 5, 4, 1, 2, 6, 1, 6, 5, 2, 3, 7, 2, 7, 6, 3, 0, 4, 3, 4, 7};

Point operator+(const Point& a, const Point& b) {
    return {a.x + b.x, a.y + b.y};
}
Point operator-(const Point& a, const Point& b) {
    return {a.x - b.x, a.y - b.y};
}
Point operator*(const Point& a, float f) {
    return {a.x * f, a.y * f};
}

// The angles at which an arc is cut into straight pieces: its two ends, and whole steps between them.
class ArcAngles {
public:
    // The step must be above zero. Start and end are kept so that the end is never before the
    // start, whichever way the arc was asked for.
    ArcAngles(float startAngle, float arcAngle, float step) : step_(step) {
        // An arc that is not a number becomes empty, and more than a full turn is cut to one.
        float span = std::isnan(arcAngle) ? 0 : std::clamp(arcAngle, -360.0f, 360.0f);
        start_ = std::fmod(startAngle, 360.0f);
        if (start_ < 0) start_ += 360;
        // A backward arc covers the same angles from its other end: start 10 with arc -90 becomes
        // -80 to 10.
        if (span < 0) {
            start_ += span;
            span = -span;
        }
        end_ = start_ + span;
    }

    // Calls `add` for the start and for the end of each piece.
    template <class Add>
    void ForEach(Add add) const {
        add(start_);
        // The cuts between the ends lie at multiples of the step, not at distances from the start,
        // so arcs with different starts are cut at the same angles.
        float next = step_ + step_ * static_cast<float>(ToInt((start_ + step_) / step_));
        if (next < start_) next += step_;
        // The minimum makes the last piece end exactly at the end, however short it is. An empty
        // arc adds its start alone, from which the callers make no triangle.
        for (float last = start_; last < end_; next += step_) {
            last = std::min(next, end_);
            add(last);
        }
    }

private:
    float start_, end_;
    const float step_;
};

struct Ellipse {
    Point centre;
    float radiusX, radiusY;

    Ellipse(float x, float y, float width, float height)
        : centre{x + width / 2, y + height / 2}, radiusX(width / 2), radiusY(height / 2) {}
    // Angles run counter-clockwise from the right, while y grows downward, hence the minus. In a
    // box of 100 by 50 at (0, 0), 90 degrees gives (50, 0), and with an inward distance of 1 it
    // gives (50, 1).
    Point At(float angle, float inward = 0) const {
        return {centre.x + (radiusX - inward) * FastMath::Cos(angle),
                centre.y - (radiusY - inward) * FastMath::Sin(angle)};
    }
};

}  // namespace

// ---- What all shapes share

// Puts a shape's position into the matrices, and the clip into the stencil, until the end of the shape.
class Graphics::ShapeScope {
public:
    // The position comes in by reference because BeginRenderMatrix may change it; points have to
    // be computed from x and y after this, not before.
    ShapeScope(Graphics& g, float& x, float& y) : g_(g) {
        g_.BeginRenderMatrix(x, y);
        g_.UpdateGLClip();
    }
    ~ShapeScope() { g_.EndRenderMatrix(); }
    // A copy would call EndRenderMatrix a second time for one beginning.
    ShapeScope(const ShapeScope&) = delete;
    ShapeScope& operator=(const ShapeScope&) = delete;

private:
    Graphics& g_;
};

void Graphics::DrawShape(std::span<const Point> points, std::span<const uint32_t> indices, const String& name,
                         bool areLines) {
    // The overload with a colour does the drawing and doesn't count. It serves pieces that are no
    // shapes of their own, such as the joint of two lines, and this one counts a shape once,
    // however many passes it takes.
    DrawShape(points, indices, name, ArgbToColor(color_), areLines);
    if (Config::COUNT_ENABLE) Config::drawShapeCount_++;
}

void Graphics::DrawShape(std::span<const Point> points, std::span<const uint32_t> indices, const String& name,
                         const host::Color& color, bool areLines) {
    static std::vector<host::Vertex> vertices;
    for (RenderPass& pass : GetRenderPass(nullptr, color)) {
        const RenderPass::Scope scope(pass);
        // The shape has one colour, so the first colour of the pass holds for all its vertices.
        const host::Color c = pass.ShapeColors()[0];
        const auto vertex = [&c](const Point& point) { return host::Vertex{point.x, point.y, 0, 0, 0, c}; };
        vertices.clear();
        if (!IsRenderGUIMode()) {
            std::transform(points.begin(), points.end(), std::back_inserter(vertices), vertex);
            // The mesh takes the points together with their indices and isn't told about areLines,
            // so lines may be asked for in GUI mode only.
            GetMeshManager().GetMeshBuilder(pass.GetMaterial(nullptr, c.a)).Add(vertices, indices);
            continue;
        }
        pass.GetMaterial(nullptr, c.a)->SetPass();
        // It is the address that is compared, not the contents; another array with the same
        // numbers would be drawn as triangles.
        if (indices.data() == kQuad) {
            std::transform(points.begin(), points.end(), std::back_inserter(vertices), vertex);
            Drawing::Current().Draw(Drawing::List::Quads, vertices);
        } else {
            // Without an index list on the device, points used by several triangles are repeated
            // here.
            for (const uint32_t index : indices)
                vertices.push_back(vertex(points[index]));
            Drawing::Current().Draw(areLines ? Drawing::List::Lines : Drawing::List::Triangles, vertices);
        }
        if (Log::IsLoggingDrawCall) Log::AddLogDrawCall(name, 1);
    }
}

// ---- Rectangles

void Graphics::FillRect(float x, float y, float width, float height) {
    if (IsUnseen(*this)) return;
    const ShapeScope scope(*this, x, y);
    DrawShape(GetTransRectGL({x, y, x + width, y + height}), kQuad, u"* FillRect");
}

void Graphics::DrawRect(float x, float y, float width, float height) {
    if (IsUnseen(*this)) return;
    const ShapeScope scope(*this, x, y);
    // The frame lies one unit beyond the given size: x 10 and width 5 put the outer edge at 10 to
    // 16 and the inner one at 11 to 15.
    const Corners outer = GetTransRectGL({x, y, x + width + 1, y + height + 1});
    const Corners inner = GetTransRectGL({x + 1, y + 1, x + width, y + height});
    // The order is that of kFrame, first the outer corners and then the inner ones, both going
    // round the same way.
    const Point points[] = {outer[0], outer[1], outer[2], outer[3], inner[0], inner[1], inner[2], inner[3]};
    DrawShape(points, kFrame, u"* DrawRect");
}

void Graphics::DrawRect2(float x, float y, float width, float height) {
    // Taking one off makes the frame fill exactly the given size: x 10 and width 5 now reach from
    // 10 to 15.
    DrawRect(x, y, width - 1, height - 1);
}

void Graphics::DrawRectPoint(float left, float top, float right, float bottom) {
    // Right and bottom are the outer edges of the frame: left 10 and right 15 give width 4, which
    // DrawRect widens to 10 to 15 again.
    DrawRect(left, top, right - left - 1, bottom - top - 1);
}

void Graphics::FillRectPoint(float left, float top, float right, float bottom) {
    FillRect(left, top, right - left, bottom - top);
}

void Graphics::FillRoundRect(float x, float y, float width, float height, float r) {
    // Quarter discs fill the corners and three upright strips the rest. With 100 by 40 and r 10
    // the strips are 10 by 20, 80 by 40 and 10 by 20. The pieces meet without overlapping, so a
    // half-transparent colour isn't laid on twice, as long as 2 * r is no more than the width and
    // the height.
    const float d = 2 * r, right = x + width, bottom = y + height;
    FillArc(x, y, d, d, 90, 90);
    FillArc(right - d, y, d, d, 0, 90);
    FillArc(right - d, bottom - d, d, d, 270, 90);
    FillArc(x, bottom - d, d, d, 180, 90);
    FillRect(x, y + r, r, height - d);
    FillRect(x + r, y, width - d, height);
    FillRect(right - r, y + r, r, height - d);
}

void Graphics::ClearRect(float x, float y, float width, float height) {
    FillRect(x, y, width, height, Canvas::GetInstance().GetBackColor());
}

void Graphics::FillClipRect() {
    // The clip region goes through FlipY alone and not through the matrices, so there is no
    // ShapeScope here. The fill is white and isn't counted as a shape.
    const RectangleF r = clip_.region;
    const Point points[] = {{r.left, FlipY(r.top)},
                            {r.right, FlipY(r.top)},
                            {r.right, FlipY(r.bottom)},
                            {r.left, FlipY(r.bottom)}};
    DrawShape(points, kQuad, u"* FillClipRect", host::kWhite);
}

// ---- Triangles and arcs

void Graphics::FillTriangle(float x1, float y1, float x2, float y2, float x3, float y3) {
    // The distances are taken before the scope can change the first corner; the other two corners
    // are then set out from wherever it lies.
    const Point to2{x2 - x1, y2 - y1}, to3{x3 - x1, y3 - y1};
    const ShapeScope scope(*this, x1, y1);
    const Point points[] = {GetTransPointGL(x1, y1), GetTransPointGL(x1 + to2.x, y1 + to2.y),
                            GetTransPointGL(x1 + to3.x, y1 + to3.y)};
    DrawShape(points, kTriangle, u"* FillTriangle");
}

void Graphics::DrawArc(float x, float y, float width, float height, float startAngle, float arcAngle,
                       float lineWidth) {
    // The mode belongs to the condition because DrawShape draws lines in GUI mode only.
    const bool isHairline = lineWidth == 0 && IsRenderGUIMode();  // one pixel wide at any scale
    const ShapeScope scope(*this, x, y);
    const Ellipse ellipse(x, y, width, height);
    // Larger arcs get more pieces: 100 by 100 gives (200 * 2 / 50 + 1) * 8 + 8 = 80, so each piece
    // spans 4.5 degrees. The maximum below keeps a negative size from making the divisor zero or
    // less.
    const int32_t pieces = ToInt(((width + height) * 2 / 50 + 1) * 8 + 8);  // of a full turn

    static std::vector<Point> points;
    static std::vector<uint32_t> indices;
    points.clear();
    indices.clear();
    ArcAngles(startAngle, arcAngle, 360 / static_cast<float>(std::max(pieces, 1))).ForEach([&](float angle) {
        const Point inner = ellipse.At(angle, lineWidth), outer = ellipse.At(angle);
        points.push_back(GetTransPointGL(inner.x, inner.y));
        points.push_back(GetTransPointGL(outer.x, outer.y));
        // The first angle gives one pair of points, inner before outer, and there is nothing yet
        // to join it to.
        if (points.size() < 4) return;
        const uint32_t u = static_cast<uint32_t>(points.size()) - 3;  // the last outer point
        if (isHairline) {
            indices.insert(indices.end(), {u, u + 2});
        } else {
            // Two triangles fill the piece between the last pair and the new one. With four points
            // u is 1, and the indices are 0, 1, 3 and 0, 3, 2.
            indices.insert(indices.end(), {u - 1, u, u + 2, u - 1, u + 2, u + 1});
        }
    });
    DrawShape(points, indices, u"* DrawArc", isHairline);
}

void Graphics::DrawArc2(float x, float y, float width, float height, float startAngle, float arcAngle) {
    DrawArc(x, y, width - 1, height - 1, startAngle, arcAngle, 1);
}

void Graphics::FillArc(float x, float y, float width, float height, float startAngle, float arcAngle) {
    constexpr float kStep = 8;
    const ShapeScope scope(*this, x, y);
    const Ellipse ellipse(x, y, width, height);

    static std::vector<Point> points;
    static std::vector<uint32_t> indices;
    // The centre is point 0, and assigning it also drops the points of the call before.
    points.assign(1, GetTransPointGL(ellipse.centre.x, ellipse.centre.y));
    indices.clear();
    ArcAngles(startAngle, arcAngle, kStep).ForEach([&](float angle) {
        const Point point = ellipse.At(angle);
        points.push_back(GetTransPointGL(point.x, point.y));
        if (points.size() < 3) return;
        const uint32_t last = static_cast<uint32_t>(points.size()) - 1;
        // Each new point on the border makes a triangle with the centre and the point before it.
        for (const uint32_t index : {0U, last - 1, last})
            indices.push_back(index);
    });
    DrawShape(points, indices, u"* FillArc");
}

// ---- Lines

void Graphics::BeginLineGraph() {
    beginLineGraph_ = true;
    // Without this the first line of a graph could be joined to a line drawn before it.
    lastLine_.reset();
}

void Graphics::EndLineGraph() {
    beginLineGraph_ = false;
    lastLine_.reset();
}

void Graphics::DrawLine(float x1, float y1, float x2, float y2, float lineWidth) {
    // A level or upright line of width 1 is a rectangle that includes both ends: from (10, 5) to
    // (20, 5) it is 11 by 1. In a graph the long way is taken, because only that one remembers the
    // line.
    if (lineWidth == 1 && !beginLineGraph_ && (x1 == x2 || y1 == y2)) {
        FillRect(x1, y1, x2 - x1 + 1, y2 - y1 + 1);
        return;
    }

    // A line of odd width reaches one unit further to the left of its way than to the right.
    const Point from{x1, y1}, to{x2, y2}, way = to - from;
    const float length = std::sqrt(way.x * way.x + way.y * way.y);
    // A line without length gets no direction, which avoids a division by zero; its two sides then
    // coincide and it covers nothing.
    const Point normal = length <= 0.00001f ? Point() : Point{way.y / length, -way.x / length};
    // The half is cut to a whole number: a width of 3 reaches 1 to the right and 2 to the left.
    const float half = static_cast<float>(ToInt(lineWidth * 0.5f));
    const Point near = normal * -half, far = normal * (lineWidth - half);
    // The line is kept in the coordinates of the call, before the scope changes x1 and y1, so that
    // lines of separate calls can be compared.
    const Line line{from, to, from + near, to + near, from + far, to + far};

    const ShapeScope scope(*this, x1, y1);
    // How far the scope has moved the first point; map adds it to the others before they go
    // through the matrices.
    const Point moved = Point{x1, y1} - from;
    const auto map = [&](const Point& p) { return GetTransPointGL(p.x + moved.x, p.y + moved.y); };
    const Point points[] = {map(line.nearFrom), map(line.nearTo), map(line.farTo), map(line.farFrom)};
    DrawShape(points, kQuad, u"* DrawLine");

    std::array<Point, 3> joint;
    if (beginLineGraph_ && IsRenderGUIMode() && lastLine_ && JoinLines(*lastLine_, line, joint)) {
        for (Point& point : joint)
            point = map(point);
        DrawShape(joint, kTriangle, u"* DrawLine", ArgbToColor(color_));
    }
    // Remembered after the joint is made, since JoinLines needs the line before.
    lastLine_ = line;
}

// The gap that two lines leave on the outer side of their bend.
bool Graphics::JoinLines(const Line& last, const Line& line, std::array<Point, 3>& gap) {
    // The ends are compared exactly; a line that starts even slightly elsewhere gets no joint.
    if (!(last.to == line.from)) return false;
    std::array<float, 2> cross;
    const auto crosses = [&](const Point& a, const Point& b, const Point& c, const Point& d) {
        return VeltoMath::CheckHitLine(a.x, a.y, b.x, b.y, c.x, c.y, d.x, d.y, &cross);
    };
    // Where the near sides cross, they are the inner side of the bend. The gap is then on the far
    // side, between the crossing and the two far corners.
    if (crosses(line.nearFrom, line.nearTo, last.nearFrom, last.nearTo)) {
        gap = {Point{cross[0], cross[1]}, line.farFrom, last.farTo};
        return true;
    }
    if (crosses(line.farFrom, line.farTo, last.farFrom, last.farTo)) {
        gap = {Point{cross[0], cross[1]}, line.nearFrom, last.nearTo};
        return true;
    }
    return false;
}

// ---- The same in a colour of their own

void Graphics::FillRect(float x, float y, float width, float height, int32_t color) {
    // The colour holds while the scope lives, and the overload without a colour does the drawing.
    // The overloads below work in the same way.
    const ColorScope scope(*this, color);
    FillRect(x, y, width, height);
}
void Graphics::DrawRect(float x, float y, float width, float height, int32_t color) {
    const ColorScope scope(*this, color);
    DrawRect(x, y, width, height);
}
void Graphics::DrawRect2(float x, float y, float width, float height, int32_t color) {
    const ColorScope scope(*this, color);
    DrawRect2(x, y, width, height);
}
void Graphics::DrawRectPoint(float left, float top, float right, float bottom, int32_t color) {
    const ColorScope scope(*this, color);
    DrawRectPoint(left, top, right, bottom);
}
void Graphics::FillRectPoint(float left, float top, float right, float bottom, int32_t color) {
    const ColorScope scope(*this, color);
    FillRectPoint(left, top, right, bottom);
}
void Graphics::FillRoundRect(float x, float y, float width, float height, float r, int32_t color) {
    // One scope spans all the arcs and rectangles that make up the shape.
    const ColorScope scope(*this, color);
    FillRoundRect(x, y, width, height, r);
}
void Graphics::FillTriangle(float x1, float y1, float x2, float y2, float x3, float y3, int32_t color) {
    const ColorScope scope(*this, color);
    FillTriangle(x1, y1, x2, y2, x3, y3);
}
void Graphics::DrawLine(float x1, float y1, float x2, float y2, float lineWidth, int32_t color) {
    // In a graph, the joint to the line before is drawn inside this scope too and so takes the
    // colour of the later line.
    const ColorScope scope(*this, color);
    DrawLine(x1, y1, x2, y2, lineWidth);
}
void Graphics::FillArc(float x, float y, float width, float height, float startAngle, float arcAngle,
                       int32_t color) {
    const ColorScope scope(*this, color);
    FillArc(x, y, width, height, startAngle, arcAngle);
}

}  // namespace tarnwick::velto::teskel::ui
