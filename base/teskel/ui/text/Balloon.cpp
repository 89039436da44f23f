/*
 * Draws a balloon on the screen or, when the graphics paint into a picture, leaves a copy with
 * that picture for later. On the screen the font size is settled first, then the box is measured
 * and kept inside the border, then clip and masks decide which area may be painted. Only after
 * that come frame, text and side pictures, in this order, so that the later ones lie on top. The
 * parts are placed relative to the point of the tail, and Outside converts the limits to match.
 * The border is shared by all balloons, while clip and masks belong to each one.
 */
#include "base/teskel/ui/text/Balloon.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "base/R/Library/Veltolib.h"
#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/image/Image.h"
#include "base/teskel/ui/text/TextLayout.h"
#include "base/teskel/util/text/Language.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using graphics::RectangleF;
using util::Language;

constexpr int32_t kTopLeft = 0, kTopRight = 2, kBottomLeft = 6, kTail = 9;  // frames of the sprite set
constexpr int32_t kUsualFontSize = 9;  // the frame's corners alone are high enough for it
constexpr float kTailLength = 2;       // below the box

// Comparisons with it are false, so Clamp leaves a value alone on an open side, and it stays what
// it is through the sums of Outside.
constexpr float kOpen = std::numeric_limits<float>::quiet_NaN();
RectangleF border{kOpen, kOpen, kOpen, kOpen};

bool HasBorder() {
    return !std::isnan(border.left) || !std::isnan(border.top) || !std::isnan(border.right) ||
           !std::isnan(border.bottom);
}

RectangleF Sides(int32_t x, int32_t y, int32_t width, int32_t height) {
    return graphics::Rectangle{x, y, x + width, y + height};
}

bool IsMarkup(const String& text) {
    return text.IndexOf(u'<') >= 0;
}

int32_t WidthOf(const Font& font, const String& text) {
    return IsMarkup(text) ? font.StringWidth2(text) : font.StringWidth(text);
}

// Takes the side that a mask covers off the box and off the area in which it may draw. False when it covers
// anything else of the box.
bool Cut(const RectangleF& mask, RectangleF& box, RectangleF& area) {
    const auto across = [&](float x) { return x >= mask.left && x <= mask.right; };
    const auto down = [&](float y) { return y >= mask.top && y <= mask.bottom; };
    const bool left = across(box.left), right = across(box.right), top = down(box.top),
               bottom = down(box.bottom);
    // Three edges inside the mask mean that it covers one whole side. For a box from 0 to 100
    // across and 0 to 20 down, a mask from 80 to 120 and -5 to 30 holds all but the left edge, so
    // the box now ends at 80. Four edges mean it is covered entirely, two or fewer that a corner,
    // a strip or a hole would be missing.
    if (left + right + top + bottom != 3) return false;
    if (!bottom) box.top = area.top = mask.bottom;
    if (!top) box.bottom = area.bottom = mask.top;
    if (!left) box.right = area.right = mask.left;
    if (!right) box.left = area.left = mask.right;
    return true;
}

// Pictures at the sides may reach beyond the box, but not into a mask beside it.
bool Avoid(const RectangleF& mask, RectangleF& box, RectangleF& area) {
    // Edges that merely touch don't count as beside, so such a mask goes on to Cut.
    const bool left = mask.right<box.left, right = mask.left> box.right;
    const bool above = mask.bottom<box.top, below = mask.top> box.bottom;
    const int32_t sides = left + right + above + below;
    if (sides == 0) return Cut(mask, box, area);
    // A mask that lies diagonally off a corner takes nothing from the area, since a rectangle
    // could only avoid it by giving up a whole side.
    if (sides > 1) return true;
    if (left) area.left = std::max(area.left, mask.right);
    if (right) area.right = std::min(area.right, mask.left);
    if (above) area.top = std::max(area.top, mask.bottom);
    if (below) area.bottom = std::min(area.bottom, mask.top);
    return true;
}

RectangleF Within(const RectangleF& rect, const RectangleF& limit) {
    const float right = std::min(rect.right, limit.right), bottom = std::min(rect.bottom, limit.bottom);
    // The upper limit wins in Clamp, so left never passes right. A rectangle from 0 to 10 within
    // 20 to 30 becomes 10 to 10, with no width instead of a negative one.
    return {Balloon::Clamp(rect.left, limit.left, right), Balloon::Clamp(rect.top, limit.top, bottom), right,
            bottom};
}

}  // namespace

// Where its parts lie, from the place that the tail points at.
struct Balloon::Shape {
    RectangleF box;
    RectangleF left, right;  // the room beside the text
    float textTop;
};

// Brings borders, clip and masks into the balloon's own coordinates.
class Balloon::Outside {
public:
    // Keeps a reference to the matrix values, so the transform has to outlive this object. Of the
    // matrix only the scale and shift of each axis are used.
    Outside(const Balloon& balloon, float x, float y, const host::Matrix& transform)
        : m_(transform.values),
          square_(balloon.scale_ * balloon.scale_),
          x_(x / balloon.scale2_),
          y_(y / balloon.scale2_) {}

    RectangleF Map(const RectangleF& rect) const {
        return {X(rect.left), Y(rect.top), X(rect.right), Y(rect.bottom)};
    }

private:
    float X(float x) const { return (m_[0] * x + m_[12] - x_) / square_; }
    float Y(float y) const { return (m_[5] * y + m_[13] - y_) / square_; }

    const std::array<float, 16>& m_;
    const float square_, x_, y_;
};

// ---- Making one

Balloon::Balloon(const String& text, int32_t color) : textColor_(color), seb_(LibrarySeb()) {
    SetText(text);
}

Balloon::Balloon(const Balloon& other) : Object(other) {
    *this = other;
    // Assignment copies the limit as well; only a newly constructed copy drops it, and FitFontSize
    // then leaves the font size as it is.
    widthMax_ = 0;
}

Ref<Seb> Balloon::LibrarySeb() {
    return R::Library::Veltolib::resource ? R::Library::Veltolib::Balloon() : nullptr;
}

void Balloon::SetText(const String& text) {
    // Null becomes an empty text, so the measuring and drawing code never meets a null one.
    text_ = text.IsNull() ? String(u"") : Language::LT(text);
}

void Balloon::SetSpace(int32_t left, int32_t right, int32_t top, int32_t bottom, BalloonRender2 render) {
    leftSpace_ = left;
    rightSpace_ = right;
    topSpace_ = top;
    bottomSpace_ = bottom;
    // Plain room has no pictures. The overload with pictures therefore calls this one first and
    // sets its own afterwards.
    leftPicture_ = rightPicture_ = {};
    render_ = std::move(render);
}

void Balloon::SetSpace(const Ref<ui::Seb>& leftSeb, int32_t leftFrame, const Ref<ui::Seb>& rightSeb,
                       int32_t rightFrame, int32_t top, int32_t bottom, BalloonRender2 render) {
    const Picture left{leftSeb, leftFrame}, right{rightSeb, rightFrame};
    const auto room = [](const Picture& picture) {
        // One pixel more than the picture, as a gap to the text: a width of 10 takes 11. Without a
        // picture there is no room at all.
        return picture.seb ? picture.seb->GetBRect(picture.frame).Width + 1 : 0;
    };
    SetSpace(room(left), room(right), top, bottom, std::move(render));
    leftPicture_ = left;
    rightPicture_ = right;
}

Balloon::BalloonRender2 Balloon::WithoutFrame(BalloonRender render) {
    // An empty function has to stay empty. Wrapped, it would pass the test in DrawSides and throw
    // when called.
    if (!render) return {};
    return [render = std::move(render)](Graphics& g, float y, const RectangleF& left, const RectangleF& right,
                                        int32_t) { render(g, y, left, right); };
}

void Balloon::SetBorder(float left, float right, float top, float bottom) {
    // The arguments come as left, right, top, bottom, but the rectangle takes left, top, right,
    // bottom.
    border = {left, top, right, bottom};
}

void Balloon::SetClip(int32_t x, int32_t y, int32_t width, int32_t height) {
    isClip_ = true;
    clip_ = Sides(x, y, width, height);
}

void Balloon::AddMask(int32_t x, int32_t y, int32_t width, int32_t height) {
    maskList_.push_back(Sides(x, y, width, height));
}

// ---- Drawing

void Balloon::Draw(Graphics& g, float x, float y, const host::Matrix& transform) {
    if (g.IsGUI()) {
        SetText(text_);  // the language may have changed
        DrawOnScreen(g, x, y, transform);
    } else if (g.GetImage()) {
        Keep(g, x, y);
    }
    // Counts even when the balloon was hidden or had nowhere to go. A copy left with a picture
    // starts from the count before this step.
    frame_++;
}

// The copy has all its measures in pixels of the picture.
void Balloon::Keep(Graphics& g, float x, float y) const {
    const auto copy = New<Balloon>(*this);
    const type::RectF own = g.GetRenderRect();
    // The render rectangle counts as a clip only when it is smaller than the picture; otherwise
    // the picture's own clip is used, which still has to be transformed. If the chosen one is
    // empty, the copy keeps the clip of this balloon.
    const bool clips =
        g.IsClipEnable() && (ToInt(own.Width) < g.GetWidth() || ToInt(own.Height) < g.GetHeight());
    const type::RectF clip = clips ? own : g.GetImageClip();
    if (!clip.IsEmpty()) {
        const RectangleF sides{clip.Left(), clip.Top(), clip.Right(), clip.Bottom()};
        copy->isClip_ = true;
        copy->clip_ = clips ? sides : g.GetTransRect(sides);
    }
    g.BeginRenderMatrix(x, y);
    const Finally endMatrix([&] { g.EndRenderMatrix(); });
    const RectangleF probe = g.GetTransRect({0, 0, 60, 20});
    // The smaller of the two stretches is taken, so the copy keeps its proportions: a probe that
    // comes out as 120 by 30 gives min(2, 1.5) = 1.5.
    copy->scale_ *= std::min(probe.Width() / 60, probe.Height() / 20);
    const type::PointF at = g.GetTransPoint(x, y);
    g.GetImage()->balloonRenderTasks_.push_back({copy, at.X, at.Y});
}

void Balloon::DrawOnScreen(Graphics& g, float x, float y, const host::Matrix& transform) const {
    const int32_t fontSize = FitFontSize(g);
    const Outside outside(*this, x, y, transform);
    const auto scaled = pushed::Scale(g, scale_ * scale2_);
    const auto local = pushed::LocalCoordinates(g, x, y);
    // Has to be pushed before Measure, which takes the width of the text from the font of the
    // graphics.
    const auto font = pushed::FontSize(g, fontSize);
    const Shape shape = Measure(g, fontSize, outside);
    RectangleF area;
    if (!FindClip(shape, outside, area)) return;
    // FindClip works in units divided by scale_, so the area is multiplied back here.
    g.ClipRect(area.left * scale_, area.top * scale_, area.Width() * scale_, area.Height() * scale_, true);
    const pushed::Pop popClip(g, &Graphics::PopClip);

    DrawFrame(g, shape.box);
    // Small letters move down by half of what they lack, to stay in the middle: size 5 is drawn (9
    // - 5) / 2 = 2 lower.
    DrawText(g, shape.left.right,
             shape.textTop + static_cast<float>(std::max(kUsualFontSize - fontSize, 0)) / 2);
    DrawSides(g, shape);
}

int32_t Balloon::FitFontSize(const Graphics& g) const {
    constexpr int32_t kSmallest = 5;
    int32_t size = fontSize_;
    // Goes down one size at a time and stops at 5 even if the text is still too wide. With a limit
    // of 50, and widths of 60, 54 and 48 at sizes 9, 8 and 7, the result is 7 at scale 1.
    for (Font font = g.GetFont(); widthMax_ > 0 && size > kSmallest; size--) {
        font.SetSize(size, true);
        if (static_cast<float>(WidthOf(font, text_)) <= scale_ * scale2_ * static_cast<float>(widthMax_))
            break;
    }
    return size;
}

Balloon::Shape Balloon::Measure(const Graphics& g, int32_t fontSize, const Outside& outside) const {
    const auto part = [&](int32_t frame) { return seb_ ? seb_->GetBRect(frame) : type::Rect(); };
    const type::Rect first = part(kTopLeft);
    const int32_t rightEdge = part(kTopRight).Width, bottomEdge = part(kBottomLeft).Height;

    // The text reaches a little into the corners, and what is left has an even width, for the tail's sake.
    const int32_t textWidth = WidthOf(g.GetFont(), text_);
    // A text 20 wide gives 16 and an overlap of 2 on each side; one of 21 gives 18 and 1.5. Under
    // 2 nothing is left between the corners.
    const int32_t inner = textWidth >= 2 ? (textWidth - 3) / 2 * 2 : 0;
    const float overlap = static_cast<float>(textWidth - inner) / 2;
    const int32_t width = first.Width + leftSpace_ + inner + rightSpace_ + rightEdge;
    const int32_t height =
        first.Height + topSpace_ + std::max(fontSize - kUsualFontSize, 0) + bottomSpace_ + bottomEdge;

    // A border that is not a number compares as false.
    const RectangleF limit = outside.Map(border);
    const auto w = static_cast<float>(width), h = static_cast<float>(height);
    // If the box is wider than the border allows, its right edge stays inside and the left one
    // sticks out.
    const float left = Clamp(static_cast<float>(-(width / 2) - 1), limit.left, limit.right - w);
    const float top = Clamp(-h - kTailLength, limit.top, limit.bottom - h);

    const auto room = [&](float from, int32_t space) {
        return RectangleF(from, top + static_cast<float>(first.Height - 4), from + static_cast<float>(space),
                          top + static_cast<float>(height - bottomEdge + 5));
    };
    // The text fits exactly between the two rooms. With corners 5 wide, 11 of space on the left,
    // none on the right and a text of 20, the width is 37: the left room runs from 3 to 14, the
    // text from 14 to 34, and the right room begins at 34.
    return {{left, top, left + w, top + h},
            room(left + static_cast<float>(first.Width) - overlap, leftSpace_),
            room(left + static_cast<float>(width - rightEdge - rightSpace_) + overlap, rightSpace_),
            top + static_cast<float>(4 + topSpace_)};
}

// False when it is hidden.
bool Balloon::FindClip(const Shape& shape, const Outside& outside, RectangleF& area) const {
    constexpr float kReach = 200;  // of what is drawn at the sides
    // Divided by scale_ to match what Map returns. At scale 2 an edge at 40 becomes 20, and a mask
    // edge 80 away from the tail's point becomes 80 / 4 = 20 too. The tail counts as part of the
    // box.
    RectangleF box{shape.box.left / scale_, shape.box.top / scale_, shape.box.right / scale_,
                   (shape.box.bottom + (isTail_ ? kTailLength : 0)) / scale_};
    area = {box.left - kReach, box.top - kReach, box.right + kReach, box.bottom + kReach};
    if (isClip_) {
        area = Within(area, outside.Map(clip_));
        box = Within(box, area);
    }
    // Each mask sees the box as the ones before it have cut it. The first that hides the balloon
    // ends the search, and the area is then not used.
    return std::ranges::all_of(maskList_,
                               [&](const RectangleF& mask) { return Avoid(outside.Map(mask), box, area); });
}

void Balloon::DrawFrame(Graphics& g, const RectangleF& box) const {
    // The template has its tails in the middle.
    if (!seb_ || (isTail_ && !HasBorder() && DrawFromTemplate(g, seb_, box))) return;
    DrawParts(g, *seb_, box, 0, isTail_);
}

// The tail is left out where it would hang from a corner.
void Balloon::DrawParts(Graphics& g, ui::Seb& seb, const RectangleF& box, float tailX, bool isTail) {
    constexpr float kTailLeft = 5, kTailTop = 4, kCorner = 4;
    // The added half guards against float sums: a width of 36.9999 still comes out as 37.
    seb.DrawRect(g, box.left, box.top, ToInt(box.Width() + 0.5f), ToInt(box.Height() + 0.5f), kTopLeft);
    if (!isTail) return;
    const float left = tailX - kTailLeft, right = left + static_cast<float>(seb.GetBRect(kTail).Width);
    // With a tail 10 wide at 0, which spans -5 to 5, the box has to reach from -9 or less to 9 or
    // more.
    if (left >= box.left + kCorner && right <= box.right - kCorner)
        seb.Draw(g, left, box.bottom - kTailTop, kTail, -1);
}

void Balloon::DrawRepeat(Graphics& g, float x, float y, int32_t width, int32_t height, ui::Seb& seb,
                         int32_t frame) {
    seb.DrawRepeat(g, x, y, width, height, frame);
}

void Balloon::DrawText(Graphics& g, float x, float y) const {
    const auto draw = [&](const String& text, float lower, int32_t color) {
        g.SetColor(color);
        // Asks the full text, not the one passed in, so that the shadow without its colour tags is
        // drawn by the same method as the text above it.
        IsMarkup(text_) ? g.DrawString2(text, x, y + lower) : g.DrawString(text, x, y + lower);
    };
    if (isShadow_) {
        // Puts back the former setting, whichever it was, even when drawing throws; it is shared
        // beyond this balloon.
        const Finally show(
            [before = TextLayout::IsPictographVisible()] { TextLayout::SetPictographVisible(before); });
        TextLayout::SetPictographVisible(false);
        const String shadow = TextLayout::RemoveColorTag(text_);
        draw(shadow, 0.5f, shadowColor_);
        if (!native::VeltoPlugin::IsWeakDrawDevice()) draw(shadow, 0.25f, shadowColor_);
    }
    draw(text_, 0, textColor_);
}

void Balloon::DrawSides(Graphics& g, const Shape& shape) const {
    const auto draw = [&](const Picture& picture, float x) {
        if (!picture.seb) return;
        const type::Rect rect = picture.seb->GetBRect(picture.frame);
        // Centres the picture on the line of text: 13 high beside a font 9 high, it begins 2 above
        // the text.
        const float top = shape.textTop + static_cast<float>(g.GetFont().GetHeight() - rect.Height) * 0.5f;
        // Taking off the rectangle's own position puts its upper left corner at the wanted place,
        // wherever the set has its origin.
        picture.seb->Draw(g, x - static_cast<float>(rect.X), top - static_cast<float>(rect.Y), picture.frame,
                          -1);
    };
    draw(leftPicture_, shape.left.left);
    // The spare pixel of the room goes on the side of the text; on the left it already lies there.
    draw(rightPicture_, shape.right.left + 1);
    if (render_) render_(g, shape.textTop, shape.left, shape.right, frame_);
}

}  // namespace tarnwick::velto::teskel::ui
