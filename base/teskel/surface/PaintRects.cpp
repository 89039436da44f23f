/*
 * Lets the user drag measuring rectangles over a surface and draws them with their position and
 * size. Update turns the mouse into surface units and starts, continues or ends a drag; Grab
 * either opens a new rectangle or picks up a corner that FindHandle finds. Both share current_,
 * the index of the rectangle being dragged, which must be cleared whenever rects_ loses an
 * element. Draw changes none of this state and looks up the pointed handle anew.
 */
#include "base/teskel/surface/PaintRects.h"

#include <algorithm>

#include "base/Finally.h"
#include "base/common/cfg/Config.h"
#include "base/teskel/surface/SurfaceBase.h"
#include "base/teskel/type/Rect.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/input/Canvas.h"
#include "host/drawing/Screen.h"
#include "host/input/Input.h"

namespace tarnwick::velto::teskel::surface {

using common::cfg::Config;
using type::PointF;
using type::Rect;
using ui::Graphics;

namespace {

constexpr size_t kCorners = 4;

PointF MouseOn(const SurfaceBase& surface) {
    const host::Point at = host::Input::Current().MouseAt();
    // The host counts y from the bottom and the surface from the top, so y is flipped before the
    // origin is taken off. At a scale of 200 with x_ 40, a mouse at x 140 gives (140 - 40) * 100 /
    // 200 = 50 units.
    const auto fromTop = static_cast<float>(host::Screen::Height()) - at.y;
    return {(at.x - static_cast<float>(surface.x_)) * 100 / surface.scaleRatio_,
            (fromTop - static_cast<float>(surface.y_)) * 100 / surface.scaleRatio_};
}

// Orders the two points first, so a drag up or to the left gives no negative size. Edges are made
// whole before they are subtracted, which keeps both where the points lie.
Rect Box(const PointF& a, const PointF& b) {
    const auto whole = [](float value) { return ToInt(value + 0.1f); };
    const int32_t left = whole(std::min(a.X, b.X)), top = whole(std::min(a.Y, b.Y));
    return {left, top, whole(std::max(a.X, b.X)) - left, whole(std::max(a.Y, b.Y)) - top};
}

// Clockwise from the upper left. Handles lie just outside the box: `out` is 1 for them.
PointF Corner(const Rect& box, size_t corner, int32_t out) {
    const bool right = corner == 1 || corner == 2, bottom = corner >= 2;
    return type::Point(right ? box.Right() : box.X - out, bottom ? box.Bottom() : box.Y - out);
}

void DrawMeasures(Graphics& g, const Rect& box, const SurfaceBase& surface) {
    constexpr int32_t kFontSize = 6, kShade = Graphics::GetColorOfRGB(0, 0, 0, 150);
    const auto font = ui::pushed::FontSize(g, kFontSize);
    const auto write = [&](const String& text, int32_t x, int32_t y, int32_t anchor) {
        // The outer max wins, so a label above a box at y 3, which would start at -5, moves to 0.
        y = std::max(std::min(y, surface.GetGameHeight() - kFontSize - 1), 0);
        ui::Canvas::DrawStringBG(g, text, x, y, kFontSize, Graphics::WHITE, kShade, anchor);
    };
    write(String::Of(box.X) + u"," + String::Of(box.Y), box.X, box.Y - kFontSize - 2, Graphics::ANCHOR_LEFT);
    const String size = String::Of(box.Width) + u"x" + String::Of(box.Height);
    // The text ends at this x. Taking at least its own width keeps it from running off the left
    // edge beside a narrow box.
    write(size, std::max(box.Right(), g.StringWidth(size)), box.Bottom() + 1, Graphics::ANCHOR_RIGHT);
}

}  // namespace

bool PaintRects::IsEditing() {
    const host::Input& input = host::Input::Current();
    return !Config::JOYSTICK_ENABLE &&
           (input.Key(host::key::LeftShift) || input.Key(host::key::RightShift)) &&
           ui::IApplication::IsPaintModeEnable();
}

void PaintRects::Update(const SurfaceBase& surface) {
    // Releasing Shift ends a drag but keeps the rectangles.
    if (!IsEditing()) return current_.reset();
    const host::Input& input = host::Input::Current();
    const PointF mouse = MouseOn(surface);
    const auto inside = [&](float at, int32_t pixels) {
        return std::max(std::min(at, static_cast<float>(pixels) * 100 / surface.scaleRatio_), 0.0f);
    };
    // Only the stored corner is kept inside the surface. Handles are searched with the raw mouse,
    // since they may lie one unit outside.
    const PointF held{inside(mouse.X, surface.width_), inside(mouse.Y, surface.height_)};

    if (input.MouseDown(0)) return Grab(mouse, held);
    if (input.MouseDown(1) && !rects_.empty()) {
        // Removes the dragged rectangle, or the newest if none is dragged. Later indices shift, so
        // current_ is reset below.
        rects_.erase(rects_.begin() + static_cast<ptrdiff_t>(current_.value_or(rects_.size() - 1)));
    } else if (input.Mouse(0) && current_) {
        rects_[*current_].moving = held;
        return;
    }
    current_.reset();
}

void PaintRects::Grab(const PointF& mouse, const PointF& inside) {
    const std::optional<Handle> handle = FindHandle(mouse);
    if (!handle) {
        current_ = rects_.size();
        return rects_.push_back({inside, inside});
    }
    current_ = handle->rect;
    PaintRect& rect = rects_[handle->rect];
    const Rect box = Box(rect.fixed, rect.moving);
    // The opposite corner becomes the fixed one: grabbing corner 3, lower left, fixes (3 + 2) % 4
    // = 1, upper right.
    rect = {Corner(box, (handle->corner + 2) % kCorners, 0), Corner(box, handle->corner, 0)};
}

std::optional<PaintRects::Handle> PaintRects::FindHandle(const PointF& at) const {
    constexpr float kReach = 6;
    std::optional<Handle> found;
    float nearest = kReach * kReach;
    for (size_t i = 0; i < rects_.size(); i++) {
        for (size_t corner = 0; corner < kCorners; corner++) {
            const float distance = (Corner(Box(rects_[i].fixed, rects_[i].moving), corner, 1) - at).Length2();
            // Compares squared distances, up to 36. On a tie the later rectangle wins, which is
            // also the one drawn on top.
            if (distance > nearest) continue;
            nearest = distance;
            found = Handle{i, corner};
        }
    }
    return found;
}

void PaintRects::Draw(Graphics& g, const SurfaceBase& surface) const {
    if (rects_.empty() || !Config::DEBUG) return;
    g.SetRenderRect(surface.x_, surface.y_, surface.width_, surface.height_);
    g.Scale(surface.scaleRatio_);
    const Finally reset([&] { g.ResetRender(); });
    for (size_t i = 0; i < rects_.size(); i++) {
        const Rect box = Box(rects_[i].fixed, rects_[i].moving);
        const PointF from = Corner(box, 0, 1), to = Corner(box, 2, 1);
        g.DrawRect(from.X, from.Y, to.X - from.X, to.Y - from.Y, Graphics::RED);
        // The dragged rectangle shows no handles.
        if (IsEditing() && current_ != i) DrawHandles(g, i, MouseOn(surface));
        DrawMeasures(g, box, surface);
    }
}

void PaintRects::DrawHandles(Graphics& g, size_t index, const PointF& mouse) const {
    constexpr int32_t kPink = Graphics::GetColorOfRGB(255, 150, 255);
    for (size_t corner = 0; corner < kCorners; corner++) {
        const PointF at = Corner(Box(rects_[index].fixed, rects_[index].moving), corner, 1);
        // FindHandle yields one handle at most, so no two are highlighted together.
        const bool pointedAt = !current_ && FindHandle(mouse) == Handle{index, corner};
        g.FillRect(at.X - 0.5f, at.Y - 0.5f, 2, 2, pointedAt ? Graphics::WHITE : kPink);
    }
}

}  // namespace tarnwick::velto::teskel::surface
