// What the view paints: the forms, what the options of touch areas ask for, the mark, and a developer's
// figures.
#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/common/cfg/Config.h"
#include "base/teskel/form/ScreenCapture.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/input/Joystick.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "framework/R/Framework/System.h"
#include "framework/component/WorldComponent.h"
#include "framework/form/FormManager.h"
#include "framework/surface/VfGamePad.h"
#include "framework/surface/VfGameView.h"
#include "framework/world/Camera.h"

namespace tarnwick::velto::framework::surface {

using common::cfg::Config;
using form::FormManager;
using R::Framework::System;
using teskel::form::ScreenCapture;
using teskel::surface::TouchOption;
using teskel::type::Rect;
using teskel::type::RectF;
using teskel::ui::Graphics;
using teskel::ui::Seb;
using teskel::util::Log;
using Wrap = Seb::WrapModes;

namespace {

// `source` weighs the colour and `target` what is already there. Weights that add up to 255 blend
// the two, while 64 with 255 keeps the background whole and adds light to it.
void FillMixed(Graphics& g, const RectF& rect, int32_t color, int32_t source, int32_t target) {
    const auto mixed = teskel::ui::pushed::RenderMode(g, Graphics::OP_ADD, source, target);
    g.FillRect(rect.X, rect.Y, rect.Width, rect.Height, color);
}

// The controller's button that stands for the area; by default on its upper right corner.
void DrawGlyph(Graphics& g, const RectF& area, const TouchOption& opt) {
    // The option must have a button; PaintFlags tests that before it calls.
    const auto [button, offsetX, offsetY, anchor, scale] = *opt.button;
    const auto has = [anchor = anchor](int32_t bit) { return (anchor & bit) != 0; };
    // The anchor picks a point of the area as fractions of its size. Centre and bottom on an area
    // at 100, 40 wide, give 120 on its lower edge, to which the offsets are added.
    const float across = has(Graphics::ANCHOR_LEFT) ? 0 : has(Graphics::ANCHOR_CENTER) ? 0.5f : 1;
    const float down = has(Graphics::ANCHOR_MIDDLE) ? 0.5f : has(Graphics::ANCHOR_BOTTOM) ? 1 : 0;
    // Where the picture is stretched sideways, the glyph is narrowed by the inverse to keep its
    // proportions: a stretch of 1.25 gives 0.8.
    const Graphics::StretchArea* stretch = Graphics::GetStretchArea();
    const auto narrow = teskel::ui::pushed::Transform(
        g, teskel::ui::Matrix::Scale(stretch ? 1 / stretch->scale : 1, 1, 0, 0), stretch);
    teskel::ui::Joystick::ShowButton(g, static_cast<teskel::ui::Joystick::Buttons>(button),
                                     area.X + area.Width * across + offsetX,
                                     area.Y + area.Height * down + offsetY, scale);
}

// A frame that stays, and one that grows out of it while both fade.
void DrawMark(Graphics& g, VfGameView::Paints kind, Rect rect, int32_t frame) {
    constexpr int32_t kStrength[] = {255, 224, 192, 160, 128, 96};
    constexpr int32_t kLargeSide = 31;
    constexpr int32_t kAreaLight = 8;  // a frame of the marker
    const bool ofList = kind == VfGameView::Paints::ListMark;
    const bool large = ofList && rect.Width >= kLargeSide && rect.Height >= kLargeSide;
    // Together with the -2 and 3 below, a large list mark starts 6 inside the rectangle at the
    // sides and level with it above and below.
    if (large) rect = {rect.X + 4, rect.Y + 3, rect.Width - 8, rect.Height - 6};
    // Each strength lasts 2 frames, or 3 for a large mark, so the cycle takes 12 or 18 frames.
    // Frame 7 is step 3 for a small mark and step 2 for a large one.
    const int32_t step = frame / (large ? 3 : 2) % std::ssize(kStrength);

    const auto draw = [&](int32_t grown) {
        // A list's mark lies 2 inside its row at the sides, an area's mark 2 outside; both stand
        // out by 3 above and below. The size changes by twice the amount because both sides move.
        const int32_t across = grown + (ofList ? -2 : 2), down = grown + 3;
        const Rect around(rect.X - across, rect.Y - down, rect.Width + 2 * across, rect.Height + 2 * down);
        if (ofList) return VfGameView::DrawMarker(g, around.X, around.Y, around.Width, around.Height);
        System::Marker()->DrawRect(g, around.X, around.Y, around.Width, around.Height, kAreaLight,
                                   Wrap::Scale, Wrap::Scale);
    };
    g.SetRenderMode(Graphics::OP_ADD, kStrength[step]);
    const Finally reset([&] { g.SetRenderMode(); });
    draw(0);
    // At step 0 the second frame would lie exactly on the first and double its light.
    if (step > 0) draw(step);
}

void DrawFigure(Graphics& g, const String& text, const RectF& box, float x, float y) {
    FillMixed(g, box, Graphics::BLACK, 128, 127);
    g.DrawString(text, x, y, Graphics::ANCHOR_DEFAULT, Graphics::WHITE);
}

}  // namespace

// ---- For areas

void VfGameView::PaintFlags(Graphics& g, int32_t id, const RectF& rect, int32_t value,
                            const TouchOption& opt) {
    // The mark is only queued here and drawn later by DrawDelayed. That sets an origin of its own,
    // so the present one has to be added to the position now.
    if (opt.Check(TouchOption::FLAG_MARKER) && CheckMarker(id, value) && !IsTouch())
        AddDelayPaintBuffer(g, Paints::AreaMark,
                            {ToInt(rect.X + g.GetOriginFX()), ToInt(rect.Y + g.GetOriginFY()),
                             ToInt(rect.Width), ToInt(rect.Height)});

    // Four or more arguments name another rectangle to light up than the one touched. The blinking
    // outline below keeps to the touched one.
    const RectF lit = !opt.args.IsNull() && opt.args.Length() >= 4
                          ? RectF(opt.args[0], opt.args[1], opt.args[2], opt.args[3])
                          : rect;
    // An area with a value stops pulsing once its number is the one shown; an area with the value
    // 0 goes on.
    if (opt.Check(TouchOption::FLAG_TOUCH_F_RECT) && (value == 0 || GetShown(value) != NumberOf(value))) {
        constexpr int32_t kFramesOfPulse = 45, kStrongest = 96;
        // Half a sine wave: from 0 up to about 96 in the middle of the 45 frames and down again.
        // At frame 15 the strength is 83, leaving 172 for the background.
        const int32_t strength =
            ToInt(std::sin(std::numbers::pi * (loopFrame_ % kFramesOfPulse) / kFramesOfPulse) * kStrongest);
        FillMixed(g, lit, TOUCH_RECT_COLOR, strength, 255 - strength);
    }
    if (opt.Check(TouchOption::FLAG_TOUCH_RECT)) {
        constexpr int32_t kFramesOfBlink = 12;
        // The outline jumps between the edge and 1 inside it every 12 frames.
        const float inset = loopFrame_ / kFramesOfBlink % 2;
        g.DrawRect2(rect.X + inset, rect.Y + inset, rect.Width - 2 * inset, rect.Height - 2 * inset,
                    TOUCH_RECT_COLOR);
    }
    if (opt.Check(TouchOption::FLAG_TOUCH_LIGHT) && CheckTouch(id, value))
        FillMixed(g, lit, Graphics::WHITE, 64, 255);
    if (opt.button) DrawGlyph(g, rect, opt);
}

void VfGameView::DrawMarker(Graphics& g, int32_t x, int32_t y, int32_t width, int32_t height) {
    constexpr int32_t kCorner = 8;
    constexpr int32_t kLeftEdge = 4, kRightEdge = 5, kTopEdge = 6, kBottomEdge = 7;  // frames
    Seb& marker = *System::Marker();
    // Sizes below 8 are raised to 8 so that opposite corners keep their distance. The edges are
    // left out up to that size, since nothing would remain between the corners.
    const int32_t right = x + std::max(width, kCorner), bottom = y + std::max(height, kCorner);
    marker.Draw(g, x, y, 0, -1);
    marker.Draw(g, right, y, 1, -1);
    marker.Draw(g, right, bottom, 2, -1);
    marker.Draw(g, x, bottom, 3, -1);
    // Each edge starts 4 in and is 8 shorter than the side: on a height of 40 it covers 32. Its
    // thickness is that of its own frame.
    for (const auto& [edge, frame] : {std::pair{x, kLeftEdge}, {right, kRightEdge}})
        if (height > kCorner)
            marker.DrawRect(g, edge, y + kCorner / 2, marker.GetBRect(frame).Width, height - kCorner, frame,
                            Wrap::Scale, Wrap::Magnify);
    for (const auto& [edge, frame] : {std::pair{y, kTopEdge}, {bottom, kBottomEdge}})
        if (width > kCorner)
            marker.DrawRect(g, x + kCorner / 2, edge, width - kCorner, marker.GetBRect(frame).Height, frame,
                            Wrap::Magnify, Wrap::Scale);
}

void VfGameView::AddDelayPaintBuffer(const Graphics& g, Paints kind, const Rect& rect) {
    // The scale is kept with the rectangle, because another may be set by the time the mark is
    // drawn.
    delayPaintBuffer_.push_back({kind, rect, g.GetScale()});
}

void VfGameView::DrawDelayed(Graphics& g) {
    constexpr float kExpand = 0.05f;
    if (delayPaintBuffer_.empty()) return;
    g.PushOrigin();
    g.PushImageExpand(kExpand);
    // The scale is captured here, before the loop sets those of the marks. Clearing the buffer
    // means that a mark must be queued again to be drawn another time.
    const Finally restore([&, scale = g.GetScale()] {
        delayPaintBuffer_.clear();
        g.PopImageExpand();
        g.Scale(scale);
        g.PopOrigin();
    });
    for (const DelayedPaint& paint : delayPaintBuffer_) {
        g.Scale(paint.scale);
        // The view's corner has to be expressed in the units of the mark's scale: an x_ of 40 at a
        // scale of 200 becomes 20.
        g.SetOrigin(x_ * 100 / paint.scale, y_ * 100 / paint.scale);
        DrawMark(g, paint.kind, paint.rect, markComponentFrame_);
        // The count advances with each mark drawn, not with each call. The remainder keeps it from
        // overflowing; a touch that goes down can set it back to 0, which restarts the cycle at
        // full strength.
        markComponentFrame_ = (markComponentFrame_ + 1) % INT32_MAX;
    }
}

// ---- The view itself

void VfGameView::Draw(Graphics& g) {
    DrawForms(g);
    if (FormManager::GetInstance().IsPause() || ScreenCapture::IsCapturing()) return;
    // Log output for draw calls is off while the cross and figures are drawn, then returns to what
    // it was before.
    const Finally logAgain(
        [logging = std::exchange(Log::IsLoggingDrawCall, false)] { Log::IsLoggingDrawCall = logging; });
    const VfGamePad* pad = VfGamePad::GetInstance();
    if (pad && pad->visibleTouchRange_) DrawTouchCross(g);
    if (Config::SHOW_FPS) DrawFrameRate(g);
}

void VfGameView::DrawForms(Graphics& g) {
    g.SetRenderRect(x_, y_, width_, height_);
    g.Scale(scaleRatio_);
    // The font is captured before SetFont replaces it, so this must stay above that call.
    // Resetting the scale to 100 matters to Draw, whose later figures multiply by the ratio
    // themselves.
    const Finally restore([&, font = g.GetFont()] {
        g.SetFont(font);
        g.Scale(100);
        g.ClearRenderRect();
    });
    g.SetFont(font_);
    FormManager::GetInstance().Draw(g);
}

void VfGameView::DrawTouchCross(Graphics& g) const {
    // From game to screen coordinates: with the view at 20, a ratio of 150 and a touch at 80, the
    // line is at 20 + 120 = 140.
    const float x = x_ + scaleRatio_ * lastTouchX / 100, y = y_ + scaleRatio_ * lastTouchY / 100;
    g.DrawLine(x_, y, x_ + width_, y, 1, Graphics::RED);
    g.DrawLine(x, y_, x, y_ + height_, 1, Graphics::RED);
}

void VfGameView::DrawFrameRate(Graphics& g) const {
    // All sizes of the figures are multiples of this unit, which is 1 at a ratio of 180, so they
    // grow with the view.
    const float unit = scaleRatio_ / 100 / 1.8f;
    const auto safe = GetBezellessSafeArea();
    // Without a bezel the figures start at the safe area instead of the view's corner, as they
    // could otherwise be cut off at the screen's edge.
    const float x = IsBezelless() ? safe.Left * scaleRatio_ / 100 : x_;
    const float y = IsBezelless() ? safe.Top * scaleRatio_ / 100 : y_;
    const auto font = teskel::ui::pushed::FontSize(g, ToInt(12 * unit));
    DrawFigure(g, String::Of(FormManager::GetInstance().GetFps()), {x, y, 15 * unit, 14 * unit}, x + unit,
               y + unit);

    const VfGamePad* pad = VfGamePad::GetInstance();
    const auto lowest = FormManager::GetInstance().GetDownForm();
    if (!pad || !pad->ShowDebug() || Config::PTW || !lowest) return;
    // The zoom is shown only if the lowest form has a world. Its box starts at 18 units, 3 to the
    // right of the frame rate's.
    if (const auto world = lowest->GetComponent<component::WorldComponent>())
        DrawFigure(g, u"[" + String::Of(world->Camera().Zoom()) + u"%]",
                   {x + 18 * unit, y + unit, 38 * unit, 14 * unit}, x + 19 * unit, y + unit);
}

}  // namespace tarnwick::velto::framework::surface
