/*
 * Places a window in the game view, draws its frame, title, box and page arrows, and adds the
 * touch areas around it that mean back. In Draw, Place finds the rectangle and LayOut derives the
 * inner parts; then the touch areas are added and, if there is a Graphics, the drawing follows.
 * Draw2 calls it with usual sizes, and DrawWindow draws the frame alone. Page turning goes through
 * the current form: DrawPageArrows prepares its windowPage_, and PageChange reads it.
 */
#include "framework/ui/Window.h"

#include <algorithm>
#include <memory>

#include "base/teskel/type/Dir.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/util/text/Language.h"
#include "base/teskel/util/text/StringUtil.h"
#include "framework/R/Framework/Component.h"
#include "framework/component/MessageDialogComponent.h"
#include "framework/form/FormManager.h"
#include "framework/surface/VfGamePad.h"
#include "framework/surface/VfGameView.h"

namespace tarnwick::velto::framework::ui {

using form::VfFormBase;
using R::Framework::Component;
using surface::VfGamePad;
using surface::VfGameView;
using teskel::surface::TouchOption;
using teskel::type::Dir;
using teskel::type::Point;
using teskel::type::Rect;
using teskel::ui::Graphics;
using teskel::ui::Sprite;
using Flags = Window::Flags;

namespace {

// Layers of the window's first frame.
constexpr int32_t kWindowBody = 0, kLowerRightCorner = 8, kTitleHead = 9, kTitleMiddle = 10, kTitleTail = 11;

// Kept free below a placed window and at both sides of the back areas.
constexpr int32_t kViewMargin = 5;

// One common bit is enough, so HidePage | HideWnd asks for either of them.
bool Has(Flags flags, Flags any) {
    return (static_cast<int32_t>(flags) & static_cast<int32_t>(any)) != 0;
}

// Can be null, so each caller tests the result.
Ref<VfFormBase> CurrentForm() {
    return As<VfFormBase>(form::FormManager::Current());
}

// Measured in the sprite set, so the callers add the position of the window.
Rect TitleBar() {
    return Component::Window()->GetBRect(0, kTitleMiddle);
}

// Without a Graphics the origin is (0, 0), and positions stay in view coordinates.
Point OriginOf(const Graphics* g) {
    return g ? Point(g->GetOriginX(), g->GetOriginY()) : Point();
}

// Soft keys that lie over the lower corners of an upright view move its middle up.
int32_t SoftKeyLift(const VfGameView& view) {
    const VfGamePad* pad = VfGamePad::GetInstance();
    const bool covered = pad && pad->IsOverlapStyle() && view.GetWidth() < view.GetHeight();
    // Half the height of the keys plus 1: 40 gives 21.
    return covered ? VfGameView::GetSideSoftHeight() / 2 + 1 : 0;
}

Rect Place(const Graphics* g, const Point& offset, int32_t width, int32_t height) {
    constexpr int32_t kLeastPlay = 25;  // a window that leaves less of the view free stays in its middle
    const VfGameView& view = VfGameView::Instance();
    const int32_t viewHeight = view.GetGameHeight();
    // Centres the window before the offsets shift it: 200 wide in a view of 240 starts at 20.
    const int32_t left = offset.X - width / 2 + view.GetGameWidth() / 2 + Window::WindowOffset.X;
    int32_t top = offset.Y - SoftKeyLift(view) - height / 2 + viewHeight / 2 + Window::WindowOffset.Y;
    if (g && g->GetScale() == teskel::ui::IApplication::GetCurrentApp()->GetScaleRatio()) {
        // In a view 240 high, a window of 220 exceeds 215 and starts at 120 - 110 = 10, whatever
        // the offsets say. One of 200 starts at 35 at the lowest, which keeps 5 free below it.
        top = height > viewHeight - kLeastPlay ? viewHeight / 2 - height / 2
                                               : std::min(top, viewHeight - height - kViewMargin);
    }
    // The sums above are in view coordinates. The origin is taken off because drawing through g
    // adds it again.
    return {left - OriginOf(g).X, top - OriginOf(g).Y, width, height};
}

WindowInfo LayOut(const Rect& window, int32_t side, int32_t header, int32_t footer) {
    constexpr int32_t kBoxMargin = 10;
    WindowInfo info;
    // Sets only the outer edges, which are the Edges part of info; the lines below build on them.
    static_cast<Edges&>(info) = {window.X, window.Y, window.Right(), window.Bottom()};
    // Draw has widened the window by ScrollExpand, and the right side takes that off again: a
    // width of 218 with a side of 9 leaves a box 200 wide and the extra strip to its right.
    info.Box = {info.Left + side, info.Top + TitleBar().Bottom() + header,
                info.Right - side - Window::ScrollExpand, info.Bottom - footer - 3};
    const Edges& box = info.Box;
    info.Header = {box.Center(), box.Top - 16};
    // Lies 4 below the box: with the window's bottom at 300 and a footer of 20, the box ends at
    // 277 and the footer is at 281.
    info.Footer = {box.Center(), info.Bottom - footer + 1};
    // Keeps 10 free on each side, so a box 200 wide has an area of 180.
    info.Area = {box.Left + kBoxMargin, box.Top + kBoxMargin, box.Width() - 2 * kBoxMargin,
                 box.Height() - 2 * kBoxMargin};
    return info;
}

// A question is answered by its buttons, never by a slip of the finger.
bool AsksQuestion() {
    const Ref<VfFormBase> form = CurrentForm();
    const auto dialog = form ? form->GetComponent<component::MessageDialogComponent>() : nullptr;
    // A dialog with a single button is no question, so it keeps its back areas.
    return dialog && dialog->Buttons.size() >= 2;
}

// Left of the window, right of it and below it.
void AddBackAreas(Graphics* g, const Rect& window, bool arrows) {
    constexpr int32_t kArrowBand = 30;  // beside the title, a touch is meant for the arrows
    if (teskel::ui::Canvas::GetInstance().GetShowBackSoftKey() == -1) return;
    const VfGameView& view = VfGameView::Instance();
    const Point origin = OriginOf(g);
    const int32_t left = kViewMargin - origin.X, right = view.GetGameWidth() - kViewMargin - origin.X;
    // With arrows the side strips start 30 below the top of the window, otherwise at the top of
    // the view.
    const int32_t top = arrows ? window.Y + kArrowBand : -origin.Y, bottom = view.GetGameHeight() - origin.Y;
    const Rect strips[] = {{left, top, window.X - left, bottom - top},
                           {window.Right(), top, right - window.Right(), bottom - top},
                           {window.X, window.Bottom(), window.Width, bottom - window.Bottom()}};
    for (const Rect& strip : strips) {
        // A window near the edge leaves strips without size. At X 11 the left one is 11 - 5 = 6
        // wide; at X 3 it would be -2 and is left out.
        if (strip.Width < 1 || strip.Height < 1) continue;
        VfGameView::AddTouch(g, VfGameView::ID_BACK, strip.X, strip.Y, strip.Width, strip.Height, 0,
                             TouchOption::Create(TouchOption::FLAG_MIN_PRIORITY));
    }
}

String WithPageCounter(const String& title, int32_t page, int32_t pagesNum) {
    // page counts from 0 and is shown from 1, so page 2 of 12 reads 3/12, and a single page still
    // gets 1/1. The title is translated by itself, before the counter makes it a different string.
    if (pagesNum < 1) return title;
    return teskel::util::Language::LT(title) + u" " +
           teskel::util::StringUtil::Format(page + 1, pagesNum >= 10 ? 2 : 1) + u"/" + String::Of(pagesNum);
}

void DrawPageArrows(Graphics& g, const Rect& window, bool pressKeys) {
    constexpr int32_t kInset = 18;
    const Ref<VfFormBase> form = CurrentForm();
    if (!form || !form->IsActive()) return;
    // Created with the first arrows of the form; until then PageChange returns 0.
    if (!form->windowPage_) form->windowPage_.emplace();
    // Each drawing sets the change back to 0, so a caller has to read PageChange before it draws
    // the window again.
    form->windowPage_->add_ = 0;
    form->windowPage_->keyEnable_ = pressKeys;

    // A touch may arrive after the form is gone. The weak pointer doesn't keep the form alive, and
    // such a touch does nothing.
    const auto onTouch = [owner = std::weak_ptr(form.Shared())](const teskel::surface::TouchEvent& e) {
        if (const auto alive = owner.lock()) alive->OnTouchPagePress(e);
    };
    // Level with the middle of the title bar.
    const int32_t y = window.Y + TitleBar().Center().Y;
    constexpr int32_t kMiddle = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE;
    VfGameView::DrawPageArrow(g, window.X + kInset, y, Dir::LEFT, -1, true, kMiddle, onTouch);
    VfGameView::DrawPageArrow(g, window.Right() - kInset, y, Dir::RIGHT, -1, true, kMiddle, onTouch);
}

}  // namespace

int32_t Window::PageChange() {
    const Ref<VfFormBase> form = CurrentForm();
    return form && form->windowPage_ ? form->windowPage_->add_ : 0;
}

WindowInfo Window::Draw(Graphics* g, const Point& offset, int32_t width, int32_t height, const String& title,
                        int32_t side, int32_t header, int32_t footer, Flags flag, int32_t page,
                        int32_t pagesNum) {
    // The caller's height leaves out the title bar and the width leaves out ScrollExpand; both are
    // added before placing, so that the whole window is centred.
    const Rect window =
        Place(g, offset, width + ScrollExpand, height + (title.IsNull() ? 0 : TitleBar().Height));
    WindowInfo info = LayOut(window, side, header, footer);
    info.g_ = g;
    const bool arrows = pagesNum > 1 && !Has(flag, Flags::HidePage | Flags::HideWnd);
    // Stands before the test of g: a call without a Graphics still adds the touch areas and
    // returns the layout, but draws nothing and doesn't set Title.
    if (!Has(flag, Flags::InvalidTouchClose) && !AsksQuestion()) AddBackAreas(g, window, arrows);
    if (!g) return info;

    if (!Has(flag, Flags::HideWnd))
        info.Title = DrawFrame(*g, window, WithPageCounter(title, page, pagesNum), arrows);
    if (!Has(flag, Flags::HideBox))
        DrawBox(*g, info.Box.Left, info.Box.Top, info.Box.Width(), info.Box.Height());
    // The keys turn pages only if the common switch PageToKey is on and this window doesn't forbid
    // it.
    if (arrows) DrawPageArrows(*g, window, PageToKey && !Has(flag, Flags::InvalidPageToKey));
    return info;
}

WindowInfo Window::Draw2(Graphics* g, const String& title, const Differences& d) {
    constexpr int32_t kUsualWidth = 218, kUsualHeight = 186, kNarrow = 8;
    // For header and footer, -1 isn't a difference but selects the narrow edge of 8. Other values
    // are added to the usual ones: 10 wider gives 228.
    return Draw(g, d.offset, kUsualWidth + d.wider, kUsualHeight + d.taller, title, DefaultSide + d.side,
                d.header == -1 ? kNarrow : DefaultHeader + d.header,
                d.footer == -1 ? kNarrow : DefaultFooter + d.footer, d.flags, d.page, d.pages);
}

void Window::DrawWindow(Graphics& g, int32_t x, int32_t y, int32_t width, int32_t height,
                        const String& title) {
    // Takes the rectangle as it is, without placing, box, touch areas or arrows.
    DrawFrame(g, {x, y, width, height}, title, false);
}

// The result is the title bar. It keeps the distances from both sides that it has in the sprite set.
Rect Window::DrawFrame(Graphics& g, const Rect& window, const String& title, bool arrows) {
    constexpr int32_t kArrowRoom = 20;
    teskel::ui::Seb& set = *Component::Window();
    set.DrawRectLayer(g, window.X, window.Y, window.Width, window.Height, 0, kWindowBody);
    // Only the body is drawn then, and the callers get an empty title bar.
    if (title.IsNull()) return Rect::Null;

    const Sprite corner = set.GetSprite(0, kLowerRightCorner);
    const Sprite head = set.GetSprite(0, kTitleHead), tail = set.GetSprite(0, kTitleTail);
    // If the head starts at 4 in the set, the tail ends at 96 and the corner at 100, a window 218
    // wide gets a bar of 218 - 100 + 96 - 4 = 210. It starts 4 from the left edge and ends 4
    // before the right one.
    const Rect bar(window.X + head.X, window.Y + head.Y,
                   window.Width - (corner.X + corner.W) + (tail.X + tail.W) - head.X, head.H);
    set.DrawHorizontalLayer(g, bar.X, bar.Y, bar.Width, 0, kTitleHead);

    // Keeps the title clear of the arrows. Both sides lose the same, so it stays centred: a bar of
    // 210 leaves it 170.
    const int32_t inset = arrows ? kArrowRoom : 0;
    g.SetColor(TitleColor());
    g.DrawText(title, bar.X + inset, bar.Center().Y - g.GetFont().GetHeight() / 2, bar.Width - 2 * inset,
               Graphics::ANCHOR_CENTER);
    return bar;
}

}  // namespace tarnwick::velto::framework::ui
