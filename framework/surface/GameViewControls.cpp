// The controls that draw themselves while their area is registered: arrows, plus and minus, track bars and
// scroll bars.
#include <algorithm>

#include "base/teskel/graph/Graph.h"
#include "base/teskel/type/Dir.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "framework/R/Framework/Component.h"
#include "framework/R/Framework/System.h"
#include "framework/surface/VfGamePad.h"
#include "framework/surface/VfGameView.h"
#include "framework/ui/Window.h"

namespace tarnwick::velto::framework::surface {

using common::cfg::Config;
using R::Framework::System;
using teskel::surface::TouchOption;
using teskel::type::Dir;
using teskel::type::PointF;
using teskel::type::Rect;
using teskel::type::RectF;
using teskel::ui::Graphics;
using teskel::ui::IApplication;
using teskel::ui::Seb;

namespace {

constexpr float kScale = VfGamePad::kSpriteScale;
constexpr int32_t kLeftArrow = 0, kRightArrow = 2;  // frames, each followed by its pressed one
constexpr int32_t kPlus = 0, kMinus = 2;            // likewise

// The anchor is applied to the size after scaling, so the result is the box that the sprite covers
// on screen and can serve directly as a touch area.
RectF Place(const Seb& seb, int32_t frame, int32_t x, int32_t y, int32_t anchor) {
    const RectF box = seb.GetBRect(frame) * kScale;
    const PointF corner = Graphics::GetAnchorPositionF(x, y, box.Width, box.Height, anchor);
    return {corner.X, corner.Y, box.Width, box.Height};
}

// The change of scale ends with `scaled`, so whatever the caller draws next has its own scale
// again.
void DrawSmall(Graphics& g, Seb& seb, float x, float y, int32_t frame, int32_t anchor) {
    const auto scaled = teskel::ui::pushed::Scale(g, kScale);
    seb.DrawAnchor(g, x, y, frame, anchor);
}

// ---- Arrows

bool IsArrow(int32_t id) {
    // The second test takes in everything from ID_ARROWPRESS to ID_PAGE_R, so these ids must stay
    // next to each other with no other kind among them. AddTouch hands an id that passes here to
    // AddArrow.
    return id == VfGameView::ID_DLGPAGE || id == VfGameView::ID_ARROW ||
           (id >= VfGameView::ID_ARROWPRESS && id <= VfGameView::ID_PAGE_R);
}

// An id that is bound to a side wins over `dir`, which is why AddPageArrow can pass 0 for it. For
// the other arrows up counts as left, and whatever is neither up nor left counts as right.
bool PointsLeft(int32_t id, int32_t dir) {
    if (id == VfGameView::ID_ARROWPRESS_L || id == VfGameView::ID_PAGE_L) return true;
    if (id == VfGameView::ID_ARROWPRESS_R || id == VfGameView::ID_PAGE_R) return false;
    return dir == Dir::UP || dir == Dir::LEFT;
}

// `middle` is that of the arrow. A finger finds it more easily on the outer side.
Area AddArrow(Graphics& g, int32_t id, const PointF& middle, int32_t dir, int32_t value, Option opt) {
    // A left arrow whose box runs from -8 to 8 gets an area from -38 to 18: 30 more on the outer
    // side, 10 on the inner. ID_DLGPAGE keeps the bare box of its frame.
    constexpr float kMargin = 10, kOuterMargin = 30;
    const VfGameView& view = VfGameView::Instance();
    const bool left = PointsLeft(id, dir);
    // The pressed frame directly follows the released one, so a touched left arrow gets 0 + 1 and
    // a touched right arrow 2 + 1.
    const int32_t frame = (left ? kLeftArrow : kRightArrow) + (view.CheckTouch(id, value) ? 1 : 0);
    RectF box = VfGamePad::GetBRect(*System::Arrow(), frame);
    if (id != VfGameView::ID_DLGPAGE)
        box = {box.X - (left ? kOuterMargin : kMargin), box.Y - kMargin, box.Width + kOuterMargin + kMargin,
               box.Height + 2 * kMargin};
    VfGamePad::Draw(g, middle.X, middle.Y, *System::Arrow(), frame, 0, kScale);

    // The box is relative to the middle of the arrow, hence the sums. This must be the overload
    // that takes a width and a height: the one with a sprite would send an arrow's id straight
    // back here.
    const Area area = VfGameView::AddTouch(&g, id, middle.X + box.X, middle.Y + box.Y, box.Width, box.Height,
                                           value, std::move(opt));
    // Turns a drawing coordinate into one of the view by exchanging the scale of `g` for that of
    // the view. At a drawing scale of 50 and a ratio of 100, 80 becomes 40.
    const auto inView = [&](float drawn) { return ToInt(g.GetScale() * drawn / view.scaleRatio_); };
    // The origin is added first because the stored middle must hold without this Graphics.
    // AddTouch may return no area; the arrow is drawn all the same.
    if (area) area->SetPaint(inView(middle.X + g.GetOriginFX()), inView(middle.Y + g.GetOriginFY()), dir);
    return area;
}

void AddPageArrow(Graphics& g, int32_t x, int32_t y, bool left, int32_t outwards, int32_t anchor,
                  int32_t value, Option opt) {
    // The released frame determines the place even while the arrow is touched, so pressing it
    // doesn't shift the layout.
    const RectF box = Place(*System::Arrow(), left ? kLeftArrow : kRightArrow, x, y, anchor);
    // `outwards` moves the middle away from the content, to the left for a left arrow and to the
    // right for a right one. With a box at 100, 20 wide, and 3 outwards, the middles are 107 and
    // 113. The touch area moves along, as AddArrow builds it around this point.
    const PointF middle(box.X + box.Width / 2 + (left ? -outwards : outwards), box.Y + box.Height / 2);
    AddArrow(g, left ? VfGameView::ID_PAGE_L : VfGameView::ID_PAGE_R, middle, 0, value, std::move(opt));
}

// ---- Bars

// Only the knob can be touched.
void DrawTrack(Graphics& g, RectF& rect, int32_t current, int32_t positions) {
    // `rect` comes in as the whole bar and goes out as the part around the knob; only X and Width
    // change. `positions` counts the places of the knob, both ends included.
    constexpr float kThickness = 4, kGripLeft = 15, kGripWidth = 32;
    constexpr int32_t kColor = teskel::ui::OpaqueColor(0x1E1E1E);
    const float top = rect.Y + (rect.Height - kThickness) / 2;
    // Two overlapping bars, one shorter by 1 at either end and one thinner by 1 above and below,
    // leave out the four corner points and so make the track look rounded.
    g.FillRect(rect.X + 1, top, rect.Width - 2, kThickness, kColor);
    g.FillRect(rect.X, top + 1, rect.Width, kThickness - 2, kColor);

    // The knob may stand out by 1 at both ends. On a bar at 0 that is 100 wide, a knob of 12
    // travels from -1 to 89. The way is divided into `positions` - 1 steps, since 11 places have
    // 10 gaps.
    const RectF knob = System::Track()->GetBRect(0) * kScale;
    const float x =
        teskel::graph::Graph::Easing(rect.X - 1, rect.X + rect.Width - knob.Width + 1,
                                     static_cast<float>(positions - 1), static_cast<float>(current), 0.0f);
    DrawSmall(g, *System::Track(), x, top + (kThickness - knob.Height) / 2, 0, 0);
    // The area begins 15 to the left of the knob and is 32 wide, so a finger needn't hit the knob
    // exactly.
    rect.X = x - kGripLeft;
    rect.Width = kGripWidth;
}

// Three frames from `first` on: the upper end, the lower end, and what is repeated between them.
void DrawColumn(Graphics& g, int32_t x, int32_t y, int32_t height, int32_t first) {
    // The two ends take up 4 together. A column of 20 therefore repeats its middle piece over 16,
    // from y + 2 on, while one of 4 consists of the ends alone.
    constexpr int32_t kEnd = 2;
    Seb& pieces = *R::Framework::Component::Scroll();
    g.BeginFill();
    const Finally endFill([&] { g.EndFill(); });
    pieces.Draw(g, x, y, first, -1);
    pieces.Draw(g, x, y + height - kEnd, first + 1, -1);
    if (height > 2 * kEnd) pieces.DrawRepeat(g, x, y + kEnd, -1, height - 2 * kEnd, first + 2);
}

}  // namespace

Area VfGameView::AddTouch(Graphics* g, int32_t id, float x, float y, const Ref<Seb>& seb, int32_t frame,
                          int32_t value, Option opt) {
    // Without a sprite the box is empty, which leaves an area of no size at x, y.
    const Rect box = seb ? seb->GetBRect(frame) : Rect();
    // For an arrow, `frame` also serves as the direction. The sprite passed in only gives the
    // middle; the picture comes from System::Arrow(). Without a Graphics nothing can be drawn, so
    // even an arrow is then registered as a plain area.
    if (g && IsArrow(id))
        return AddArrow(*g, id, {x + box.Center().X, y + box.Center().Y}, frame, value, std::move(opt));
    return AddTouch(g, id, x + box.X, y + box.Y, box.Width, box.Height, value, std::move(opt));
}

void VfGameView::DrawArrow(Graphics& g, int32_t x, int32_t y, int32_t dir, int32_t value, bool animation,
                           int32_t anchor) {
    if (dir != Dir::LEFT && dir != Dir::RIGHT) return;
    // The arrow stands still for ten frames and then 1 further out for ten.
    const int32_t outwards = animation ? IApplication::TotalFrames() / 10 % 2 : 0;
    AddPageArrow(g, x, y, dir == Dir::LEFT, outwards, anchor, value, nullptr);
}

void VfGameView::DrawPageArrow(Graphics& g, int32_t x, int32_t y, int32_t dir, int32_t value, bool animation,
                               int32_t anchor, std::function<void(const TouchEvent&)> onTouchMethod) {
    if (dir != Dir::LEFT && dir != Dir::RIGHT) return;
    const bool left = dir == Dir::LEFT;
    // The area reaches half the game's width outwards but only a tenth inwards: 240 and 48 if the
    // game is 480 wide.
    const int32_t outer = Instance().GetGameWidth() / 2, inner = Instance().GetGameWidth() / 10;
    const int32_t below = Config::Platform() == common::cfg::Platforms::x86 ? -5 : 0;
    Option opt = TouchOption::Create(TouchOption::FLAG_MAX_PRIORITY);
    opt->Margin(left ? outer : inner, left ? inner : outer, Instance().GetGameHeight() / 2, below);
    if (onTouchMethod) opt->OnTouchEvent(std::move(onTouchMethod));
    // -1 means that the caller has no value. Any other goes into the option, because the area's
    // own value is taken up by VALUE_DUMMY plus the side.
    if (value != -1) opt->ExtendValues(value);
    // Runs through 0, 1, 2 and 3, five frames each, and jumps back to 0.
    const int32_t outwards = animation ? IApplication::TotalFrames() / 5 % 4 : 0;
    AddPageArrow(g, x, y, left, outwards, anchor, VALUE_DUMMY + (left ? 0 : 1), std::move(opt));
}

void VfGameView::DrawPlusButton(Graphics& g, int32_t x, int32_t y, int32_t value, int32_t anchor,
                                Option opt) {
    Instance()._addTouch(&g, ID_PLUS, Place(*System::PlusMinus(), 0, x, y, anchor), value, std::move(opt));
}

void VfGameView::DrawMinusButton(Graphics& g, int32_t x, int32_t y, int32_t value, int32_t anchor,
                                 Option opt) {
    // The box is that of frame 0, the plus, so both buttons have the same size. DrawControl
    // centres the minus in it.
    Instance()._addTouch(&g, ID_MINUS, Place(*System::PlusMinus(), 0, x, y, anchor), value, std::move(opt));
}

void VfGameView::DrawTrackBar(Graphics& g, int32_t x, int32_t y, int32_t width, int32_t value, int32_t max,
                              int32_t anchor, Option opt) {
    constexpr float kMargin = 2;
    const float height = System::Track()->GetBRect(0).Height * kScale;
    const PointF corner = Graphics::GetAnchorPositionF(x, y, width, height, anchor);
    if (!opt) opt = TouchOption::Create();
    // This must be set before the area is added, as DrawControl reads the number of positions from
    // index 4. Values from 0 to `max` make `max` + 1 positions: 11 for a maximum of 10. An option
    // that the caller passes in has its dragCell replaced.
    opt->dragCell =
        Array<int32_t>::Of({ToInt(corner.X) + g.GetOriginX(), g.GetOriginY(), width, 0, max + 1, 0});
    AddTouch(&g, ID_TRACKBAR, corner.X, corner.Y - kMargin, width, height + 2 * kMargin, value,
             std::move(opt));
}

VfGameView::Thumb VfGameView::DrawVerticalScroll(Graphics& g, int32_t x, int32_t y, int32_t w, int32_t h,
                                                 int32_t value, int32_t maximum, int32_t largeChange,
                                                 bool touch, bool type) {
    constexpr int32_t kTrack = 0, kThumb = 3, kHeldThumb = 6;  // first frames
    constexpr int32_t kShortestThumb = 4;
    const int32_t column = x + ui::Window::ScrollOffset + (type ? (w - 6) / 2 + 1 : (w - 4) / 2);
    DrawColumn(g, column, y, h, kTrack);

    // `maximum` is the last index, hence the + 1. The count is at least 1, which keeps the
    // divisions below valid for an empty list, and at least `largeChange`, so that a list shorter
    // than its window gets a thumb as long as the track.
    const int32_t count = std::max({maximum, largeChange - 1, 0}) + 1;
    // With a track of 100, 20 rows, 5 of them seen and row 5 on top, the thumb starts 25 down and
    // is 25 high.
    const int32_t top = y + Div(value * h, count);
    // The remaining track limits the thumb first and the minimum is applied last, so it keeps a
    // height of 4 even where less room is left. DrawColumn needs that much for its two ends.
    const int32_t height = std::max(kShortestThumb, std::min(Div(h * largeChange, count), y + h - top));
    DrawColumn(g, column - 1, top, height, touch ? kHeldThumb : kThumb);
    return {top, height};
}

// `rect` is changed for bars: it comes back as the part that a finger can take hold of. Buttons
// leave it alone. The bars read their option without a test, so they must have one.
void VfGameView::DrawControl(Graphics& g, int32_t id, RectF& rect, int32_t value, const Option& opt) {
    constexpr int32_t kCellsAcross = 4;
    if (id == ID_PLUS || id == ID_MINUS) {
        const int32_t frame = (id == ID_PLUS ? kPlus : kMinus) + (CheckTouch(id, value) ? 1 : 0);
        DrawSmall(g, *System::PlusMinus(), rect.X + rect.Width / 2, rect.Y + rect.Height / 2, frame,
                  Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE);
    } else if (id == ID_TRACKBAR) {
        DrawTrack(g, rect, GetShown(value), opt->dragCell[kCellsAcross]);
    } else if (id == ID_VSCROLLBAR || id == ID_VSCROLLBAR2) {
        DrawScrollBar(g, id, rect, value, *opt);
    }
}

void VfGameView::DrawScrollBar(Graphics& g, int32_t id, RectF& rect, int32_t value, TouchOption& opt) {
    constexpr float kThumbWidth = 5;
    const int32_t total = opt.args[0], visible = opt.args[1];
    // A list that fits entirely can't be held, which also keeps the division by `total` -
    // `visible` below away from zero.
    const bool held = visible < total && CheckFirstTouch(id, value);
    if (held) ClearMarker();
    addScrollMargin_ = opt.Check(TouchOption::FLAG_SCROLL_BAR_ADD_MARGIN);
    const Rect bar(ToInt(rect.X), ToInt(rect.Y), ToInt(rect.Width), ToInt(rect.Height));
    const Thumb thumb = DrawVerticalScroll(g, bar.X, bar.Y, bar.Width, bar.Height, GetShown(value), total - 1,
                                           visible, held, id == ID_VSCROLLBAR2);
    if (!held) {
        // Until it is held, only the thumb itself reacts, not the rest of the track.
        rect = RectF(rect.X, thumb.Top, kThumbWidth, thumb.Height);
        return;
    }

    opt.flag |= TouchOption::FLAG_MAX_PRIORITY | TouchOption::FLAG_CANCEL_SCREEN_LIMIT;
    // With a single row seen, the bar is divided into `total` cells and the cell under the finger
    // is the new row. Otherwise the drag is counted in steps from the current row; ScrollBar in
    // the touch answers tells the two apart by the event's type.
    if (visible == 1) {
        opt.dragCell = Array<int32_t>::Of(
            {bar.X + g.GetOriginX(), bar.Y + g.GetOriginY(), bar.Width, bar.Height, 0, total});
    } else {
        // The free way of the thumb divided by the rows that can be scrolled. With a bar of 100, a
        // thumb of 25 and 5 of 20 rows seen, 75 / 15 makes one row for every 5. A thumb that fills
        // the bar leaves no way, so 1 stands in for a step of 0 or less.
        const float step = (rect.Height - thumb.Height) / (total - visible);
        opt.dragGridH = step > 0 ? step : 1;
    }
    rect = {rect.X - 30, -1000, 125, 2000};  // far beyond the screen: the drag goes on wherever the finger is
}

}  // namespace tarnwick::velto::framework::surface
