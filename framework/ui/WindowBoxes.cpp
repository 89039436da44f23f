// What stands in windows: boxes, talk boxes, buttons and rows, and the colours of their texts.
#include <cstdlib>
#include <memory>

#include "base/java/lang/JSystem.h"
#include "base/teskel/type/Dir.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "framework/R/Framework/Component.h"
#include "framework/form/FormManager.h"
#include "framework/surface/VfGameView.h"
#include "framework/ui/Window.h"
#include "framework/util/VfUtil.h"

namespace tarnwick::velto::framework::ui {

namespace pushed = teskel::ui::pushed;
using R::Framework::Component;
using surface::VfGameView;
using teskel::surface::TouchOption;
using teskel::type::Dir;
using teskel::type::Point;
using teskel::type::Rect;
using teskel::ui::Graphics;
using teskel::ui::Seb;
using teskel::ui::Sprite;

namespace {

// Frames of the sets of windows and of boxes.
constexpr int32_t kBody = 0, kChosen = 1, kTouched = 2, kSwatches = 3;

// Each other value, 0 included, makes a button or a row touchable.
constexpr int32_t kNoTouch = -1;
constexpr float kUsualFont = 12;  // for which the backgrounds are drawn

// A pixel of a sprite, read once for each picture.
class Swatch {
public:
    enum Place { kCentre, kLeftEdge };
    // constexpr, so that the swatches below can be constinit; no picture is looked up until
    // Color() is called.
    constexpr Swatch(int32_t set, int32_t frame, int32_t layer, Place place = kCentre)
        : set_(set), frame_(frame), layer_(layer), place_(place) {}

    // Looks the picture up on each call but reads the pixel only when it is another picture than
    // last time, so new pictures bring new colours without a reset.
    int32_t Color() {
        const Sprite sprite = Component::seb()[set_]->GetSprite(frame_, layer_);
        const Ref<teskel::ui::Image> image = Component::GetImage(sprite.TexId);
        // The weak reference doesn't keep an old picture alive. Once that is gone, lock() gives
        // null, so a new picture at the same address isn't taken for it.
        if (readFrom_.lock() != image.Shared()) {
            color_ = image->GetARGBPixel(sprite.U + (place_ == kCentre ? sprite.W / 2 : 0),
                                         sprite.V + sprite.H / 2);
            readFrom_ = image.Shared();
        }
        return color_;
    }

private:
    const int32_t set_, frame_, layer_;
    const Place place_;
    std::weak_ptr<teskel::ui::Image> readFrom_;
    int32_t color_ = 0;
};

// Towards the side from which the speaker is farther away.
int32_t TailDirection(const Rect& box, const Point& speaker) {
    const auto beyond = [](int32_t at, int32_t begin, int32_t end) {
        return at < begin ? at - begin - 1 : at >= end ? at - end + 1 : 0;
    };
    const int32_t dx = beyond(speaker.X, box.X, box.Right()), dy = beyond(speaker.Y, box.Y, box.Bottom());
    // Equal distances go sideways. With dx 30 and dy -40 the tail points up.
    if (std::abs(dx) < std::abs(dy)) return dy < 0 ? Dir::UP : Dir::DOWN;
    return dx < 0 ? Dir::LEFT : Dir::RIGHT;
}

// In the sprite set, each tail lies where it would be on the smallest box. On larger boxes it keeps this
// distance from the corners.
void DrawTail(Graphics& g, const Rect& box, const Point& speaker) {
    // The direction is added to 9 as a number, so the tails' layers must follow the order of Dir's
    // values.
    constexpr int32_t kLowerRightCorner = 8, kTails = 9;
    Seb& set = *Component::Talk();
    const int32_t dir = TailDirection(box, speaker);
    const Sprite tail = set.GetSprite(kBody, kTails + dir), corner = set.GetSprite(kBody, kLowerRightCorner);
    Point at(box.X, box.Y);
    if (dir == Dir::UP || dir == Dir::DOWN) {
        // Drawing adds the sprite's own X, so the tail stays at least tail.X away from either
        // corner. On a box from 0 to 100, with tail.X 8 and tail.W 6, at.X lies between 0 and 78
        // and the tail between 8 and 92.
        at.X = util::VfUtil::Clamp(speaker.X, box.X, box.Right() - 2 * tail.X - tail.W);
    } else {
        at.Y = util::VfUtil::Clamp(speaker.Y, box.Y, box.Bottom() - 2 * tail.Y - tail.H);
    }
    // The lower right corner ends where the smallest box does, so this moves the tail down by as
    // much as the box is taller. On a box from 0 to 100, with a corner that ends at 24, at.Y is
    // 76.
    if (dir == Dir::DOWN) at.Y = box.Bottom() - (corner.Y + corner.H);
    if (dir == Dir::RIGHT) at.X = box.Right() - (corner.X + corner.W);
    set.Draw(g, at.X, at.Y, kBody, kTails + dir);
}

float FontScale(const Rect& box) {
    return static_cast<float>(box.Height) / kUsualFont;
}

float HalfBackground(const Seb& set, const Rect& box) {
    return FontScale(box) * static_cast<float>(set.GetBRect(kChosen).Height) * 0.5f;
}

// kind and touchValue must be the ones that the caller gives to AddTouch, or the touch isn't found
// here.
void DrawBackground(Graphics& g, Seb& set, const Rect& box, float top, int32_t kind, int32_t touchValue) {
    const bool touched = touchValue != kNoTouch && VfGameView::Instance().CheckTouch(kind, touchValue);
    const auto scaled = pushed::Scale(g, FontScale(box));
    // The scale widens the frame again, so the width is divided by it first: for a font of 24, a
    // box 100 wide is drawn as 50.
    set.DrawHorizontalLayer(g, box.X, top, ToInt(box.Width / FontScale(box)), touched ? kTouched : kChosen,
                            0);
}

// drop moves a text only: a render function gets the box as it is, in the colour set here. With a
// null text nothing is drawn, but the colour is set all the same.
void DrawCaption(Graphics& g, const Caption& caption, const Rect& box, float drop, int32_t color) {
    if (g.GetColor() != Graphics::GRAY && g.GetColor() != Graphics::RED) g.SetColor(color);
    if (caption.render) {
        caption.render(g, box.X, box.Y, box.Width);
    } else if (!caption.text.IsNull()) {
        g.DrawText(caption.text, box.X, box.Y + drop, box.Width, Graphics::ANCHOR_CENTER);
    }
}

void DrawCursor(Graphics& g, const Rect& box) {
    constexpr int64_t kSwingMillis = 200;
    const auto form = As<form::VfFormBase>(form::FormManager::Current());
    // A form that isn't active hides the finger. Without a current form, or with one that isn't a
    // VfFormBase, it is drawn.
    if (form && !form->IsActive()) return;
    // Changes between 0 and 1 every 200 ms, so the finger moves 2 to the left and back. It depends
    // on the clock alone, so several fingers swing together.
    const auto swing = static_cast<int32_t>(java::lang::JSystem::CurrentTimeMillis() / kSwingMillis & 1);
    Component::Finger()->Draw(g, box.Right() - 1 - 2 * swing, box.Center().Y - 3, Dir::LEFT, -1);
}

// Only X is taken from the anchor: y is the top edge, not the middle. With x 120, a text of 40 and
// a margin of 10, the box is 60 wide and begins at 90.
Rect AroundText(const Graphics& g, const String& text, int32_t x, int32_t y, int32_t margin) {
    const int32_t width = g.StringWidth(text) + 2 * margin, height = g.GetFont().GetHeight();
    return {ToInt(Graphics::GetAnchorPositionF(x, y, width, height, Graphics::ANCHOR_CENTER).X), y, width,
            height};
}

constinit Swatch titleColor(Component::WINDOW, kSwatches, 0);
constinit Swatch windowTextColor(Component::WINDOW, kSwatches, 1);
constinit Swatch commandTextColor(Component::WINDOW, kSwatches, 2);
constinit Swatch commandBackColor(Component::WINDOW, kChosen, 0);
constinit Swatch textColor(Component::BOX, kSwatches, 0);
constinit Swatch selectTextColor(Component::BOX, kSwatches, 1);
constinit Swatch selectBackColor(Component::BOX, kChosen, 0);
constinit Swatch borderColor(Component::BOX, kBody, 3, Swatch::kLeftEdge);

}  // namespace

// ---- Boxes

void Window::DrawBox(Graphics& g, int32_t x, int32_t y, int32_t width, int32_t height) {
    Component::Box()->DrawRectLayer(g, x, y, width, height, kBody, 0);
}

void Window::DrawTalk(Graphics& g, int32_t x, int32_t y, int32_t width, int32_t height,
                      const Point& fukiPosition) {
    Component::Talk()->DrawRectLayer(g, x, y, width, height, kBody, 0);
    const Rect box(x, y, width, height);
    // The tail comes after the body, so it covers the border where the two meet. A speaker inside
    // the box gets none.
    if (fukiPosition && !box.Contains(fukiPosition.X, fukiPosition.Y)) DrawTail(g, box, fukiPosition);
}

// ---- Buttons and rows

Rect Window::DrawCommandBox(Graphics& g, const Caption& caption, int32_t x, int32_t y, int32_t width,
                            bool active, bool cursor, int32_t touchValue, const Option& opt) {
    const Rect box(x, y, width, g.GetFont().GetHeight());
    Seb& set = *Component::Window();
    if (active)
        DrawBackground(g, set, box, box.Center().Y - ToInt(HalfBackground(set, box)), VfGameView::ID_DLGCMD,
                       touchValue);
    // A font higher than the usual one moves the text up by half the difference: 24 gives -6, and
    // 12 gives 0.
    DrawCaption(g, caption, box, (kUsualFont - box.Height) * 0.5f,
                active ? CommandTextColor() : WindowTextColor());
    if (active && cursor) DrawCursor(g, box);
    // active plays no part here: an inactive button takes touches too.
    if (touchValue != kNoTouch) {
        // The button's background shows the touch already.
        const Option option = opt ? opt : TouchOption::Create();
        // Written into the caller's own option, where it stays: a row given the same option
        // afterwards has no touch light either.
        option->denyFlag |= TouchOption::FLAG_TOUCH_LIGHT;
        VfGameView::AddTouch(&g, VfGameView::ID_DLGCMD, x, y, width, box.Height, touchValue, option);
    }
    return box;
}

// Unlike a button, a row draws its text without a drop and passes opt on unchanged.
Rect Window::DrawSelectBox(Graphics& g, const Caption& caption, int32_t x, int32_t y, int32_t width,
                           bool active, bool cursor, int32_t touchValue, const Option& opt) {
    const Rect box(x, y, width, g.GetFont().GetHeight());
    Seb& set = *Component::Box();
    if (active)
        DrawBackground(g, set, box, y + box.Height * 0.5f - HalfBackground(set, box), VfGameView::ID_DLGSEL,
                       touchValue);
    DrawCaption(g, caption, box, 0, active ? SelectTextColor() : TextColor());
    if (active && cursor) DrawCursor(g, box);
    if (touchValue != kNoTouch)
        VfGameView::AddTouch(&g, VfGameView::ID_DLGSEL, x, y, width, box.Height, touchValue, opt);
    return box;
}

// The text is measured in the context's current font, so that must be set before the call. The
// result tells the caller where the box really begins.
Rect Window::DrawCommand(Graphics& g, const String& text, int32_t x, int32_t y, int32_t margin, bool active,
                         bool cursor, int32_t touchValue, const Option& opt) {
    const Rect box = AroundText(g, text, x, y, margin);
    return DrawCommandBox(g, text, box.X, box.Y, box.Width, active, cursor, touchValue, opt);
}

Rect Window::DrawSelect(Graphics& g, const String& text, int32_t x, int32_t y, int32_t margin, bool active,
                        bool cursor, int32_t touchValue, const Option& opt) {
    const Rect box = AroundText(g, text, x, y, margin);
    return DrawSelectBox(g, text, box.X, box.Y, box.Width, active, cursor, touchValue, opt);
}

// ---- Colours

int32_t Window::TitleColor() {
    return titleColor.Color();
}

int32_t Window::TextColor() {
    return textColor.Color();
}

int32_t Window::SelectTextColor() {
    return selectTextColor.Color();
}

int32_t Window::SelectBackColor() {
    return selectBackColor.Color();
}

int32_t Window::WindowTextColor() {
    return windowTextColor.Color();
}

int32_t Window::CommandTextColor() {
    return commandTextColor.Color();
}

int32_t Window::CommandBackColor() {
    return commandBackColor.Color();
}

int32_t Window::BorderColor() {
    return borderColor.Color();
}

}  // namespace tarnwick::velto::framework::ui
