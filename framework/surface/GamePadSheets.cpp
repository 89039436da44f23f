// The pad in each of its styles: what lies behind the keys, and where they stand.
#include <algorithm>

#include "base/java/lang/JSystem.h"
#include "base/java/util/JCalendar.h"
#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/util/text/Language.h"
#include "framework/R/Framework/System.h"
#include "framework/form/FormManager.h"
#include "framework/surface/VfGamePad.h"
#include "framework/surface/VfGameView.h"

namespace tarnwick::velto::framework::surface {

using common::cfg::Config;
using form::FormManager;
using form::VfFormBase;
using R::Framework::System;
using teskel::surface::TouchOption;
using teskel::ui::Canvas;
using teskel::ui::Font;
using teskel::ui::Graphics;
using teskel::ui::IApplication;
using Wrap = teskel::ui::Seb::WrapModes;

namespace {

constexpr int32_t kBand = 0, kStrip = 1;  // frames of the keypad's picture
// Heights in units. The first is for a side scale of 100 and shrinks with it, so 75 gives 75 * 44
// / 100 = 33; the second stays as it is.
constexpr int32_t kOverlapHeight = 44, kTinyHeight = 37;
constexpr int32_t kHandleAbove = 27;  // the strip's lower edge
constexpr float kLargeMark = 0.83f;

// Tests for null, not for an empty caption: AddSoftKey still adds a key whose caption is empty, so
// the layout has to count it as well.
bool Has(int32_t key) {
    return !VfGamePad::GetSoftLabel(key).IsNull();
}

// Keys are shown by default. A top form that isn't a VfFormBase, or one without a setting, leaves
// them visible; it takes a setting with Show off to hide them.
bool ShowsKeys() {
    const auto top = As<VfFormBase>(FormManager::GetInstance().GetTopForm());
    const VfFormBase::Setting* setting = top ? top->CurrentSetting() : nullptr;
    return !setting || setting->Show;
}

teskel::type::RectF KeyBox() {
    return VfGamePad::GetBRect(*System::Button(), 0);
}

void DrawCopyright(Graphics& g, float x, float y, float scale) {
    VfGamePad::Draw(g, x, y, *System::Copyright(), teskel::util::Language::Japanese() ? 0 : 1,
                    Graphics::ANCHOR_CENTER, scale);
}

}  // namespace

// The three rectangles are cleared before the return for Styles::Hide, so a hidden pad doesn't
// keep those of an earlier frame.
void VfGamePad::Draw(Graphics& g) {
    LeftSoftRect = RightSoftRect = MiddleSoftRect = Rect::Null;
    // OnTouchArrow lets a finger slide onto an arrow only while TapCursorKey is set. Clearing it
    // here means that the next touch has to press an arrow first.
    if (!touch_) TapCursorKey = false;
    if (Config::DEBUG) StepPanel();
    if (Style == Styles::Hide) return;

    g.SetRenderRect(x_, y_, width_, height_);
    // Runs on each way out, so what is drawn after the pad finds the scale at 100 and no render
    // rectangle.
    const Finally restore([&] {
        g.Scale(100);
        g.ClearRenderRect();
    });
    // Has to come before the scale is set, because it works in pixels.
    DrawAroundView(g);
    g.Scale(scaleRatio_);
    // DrawStrip is an argument and so runs first: its background lies behind the keys, and the
    // rectangle it returns places them.
    Draw(g, DrawStrip(g));
    DrawInformation(g);
}

// ---- Behind the keys

// In pixels. The strip is measured in whole units, so what it would leave out gets its colour here, and so do
// the margins beside the view in a nearly square window.
void VfGamePad::DrawAroundView(Graphics& g) const {
    const VfGameView& view = VfGameView::Instance();
    Seb& keypad = *System::Keypad();
    // Measured from the pad's own corner, where the render rectangle begins. With the pad at 0 and
    // a view 900 high at 60, `above` is 60 and `below` 960.
    const int32_t above = view.y_ - y_, below = above + view.height_;
    const int32_t left = view.x_ - x_, right = left + view.width_;
    // The lower margin takes the full width and the side margins end at `below`, so none overlaps
    // another. The sides begin at 0, and the band is drawn over their upper ends. The colour comes
    // from the last row of the strip's frame, which makes the margins continue it.
    for (const Rect& margin : {Rect(0, below, width_, height_ - below), Rect(0, 0, left, below),
                               Rect(right, 0, width_ - right, below)})
        if (margin.Width > 0 && margin.Height > 0)
            g.FillRect(margin.X, margin.Y, margin.Width, margin.Height,
                       keypad.GetPixel(kStrip, 0, 0, keypad.GetBRect(kStrip).Height - 1));
    if (above < 1) return;

    const teskel::ui::Sprite band = keypad.GetSprite(kBand, 0);
    // A low gap shows the band's lower part instead of squeezing it: of 40 rows, a gap of 25 takes
    // the last 25, starting at V + 15. A gap of 60 stretches the whole 40.
    const int32_t rows = std::min<int32_t>(band.H, above);
    g.DrawScaledImage(keypad.GetImage(band.TexId), 0, 0, width_, above, band.U, band.V + band.H - rows,
                      band.W, rows);
    // Drawn last, as it has to cover the band behind the status bar.
    if (Config::APPLI_TYPE == Config::APPLITYPE_IPHONE)
        g.FillRect(0, 0, width_, Canvas::GetStatusBarHeight(), Graphics::BLACK);
}

// Returns where the keys go.
VfGamePad::Rect VfGamePad::DrawStrip(Graphics& g) {
    if (useGLRender_) g.BeginGLRender();
    Font::PushLocalizeSetting(false);
    g.PushFont(font_);
    // Undone in the reverse order when the strip is finished. The keys are drawn after that, so
    // they have neither font_ nor the localize setting pushed here.
    const Finally restore([&] {
        g.PopFont();
        Font::PopLocalizeSetting();
        if (useGLRender_) g.EndGLRender();
    });

    const VfGameView& view = VfGameView::Instance();
    // `height` is in units and counts upwards from the game's lower edge.
    const auto atBottom = [&](int32_t height) {
        return Rect(Offset.X, GetGameHeight() - height, GetGameWidth(), height);
    };
    Rect strip = atBottom(Style == Styles::Tiny ? kTinyHeight : GetSideSoftScale() * kOverlapHeight / 100);
    if (Style == Styles::Plain || Style == Styles::Full) {
        // The pixels left under the view, turned into units: at a scaleRatio_ of 200, 120 pixels
        // make a strip of 60.
        strip = atBottom(ToInt((y_ + height_ - view.y_ - view.height_) * 100 / scaleRatio_));
        strip.Y += Offset.Y;
    }
    if (Style == Styles::Plain) {
        if (strip.Width >= 1 && strip.Height >= 1) DrawBackground(g, strip);
        if (hide_) AddHideArea(strip, TouchOption::FLAG_MIN_PRIORITY);
        // The background has filled the whole rest by now. From here on the rectangle serves the
        // layout of the keys, which goes by padHeight_ however tall that rest was.
        strip.Height = padHeight_;
    } else if (Style == Styles::Full) {
        strip.Height = SIZE_FULL;
        System::FullPad()->DrawRect(g, strip.X, strip.Y, strip.Width, strip.Height, 0, Wrap::Scale,
                                    Wrap::Scale);
    }
    if (Config::DEBUG) DrawDeveloperKeys(g, strip);
    return strip;
}

// The upper edge rises by the seam and the height grows by as much, so the lower edge stays: a
// strip at 400 with a height of 60 is drawn from 399.1 to 460.
void VfGamePad::DrawBackground(Graphics& g, const Rect& rect) {
    constexpr float kSeam = 0.9f;  // of the view's last unit, which forms don't fill
    System::Keypad()->DrawRect(g, rect.X, rect.Y - kSeam, rect.Width, rect.Height + kSeam, kStrip,
                               Wrap::Scale, Wrap::Magnify);
}

// ---- The keys

void VfGamePad::Draw(Graphics& g, const Rect& rect) {
    // These two styles place their keys with the strip's X and Y included. The other two count
    // from its corner, so the origin is moved for them, and `origin` must stay in scope until
    // their keys are drawn.
    if (Style == Styles::Overlap) return DrawOverlapKeys(g, rect);
    if (Style == Styles::Tiny) return DrawTinyKeys(g, rect);
    const auto origin = teskel::ui::pushed::Origin(g, rect.X, rect.Y, false);
    if (Style == Styles::Plain) DrawPlainKeys(g, rect);
    if (Style == Styles::Full) DrawFullKeys(g, rect);
}

// `x` is its middle. Without a caption there is no key.
void VfGamePad::AddSoftKey(Graphics& g, int32_t id, float x, float y) {
    constexpr int32_t kKeys[] = {Canvas::KEY_SOFT1, Canvas::KEY_SOFT2, Canvas::KEY_SOFT3, Canvas::KEY_SOFT4};
    const String caption = GetSoftLabel(id);
    if (caption.IsNull()) return;
    // ID_SOFTM has no key code of its own. It sends that of ID_SOFT3 if that one has a label,
    // otherwise that of ID_SOFT4. The lookup by difference needs the ids from ID_SOFT1 to ID_SOFT4
    // to be consecutive.
    const int32_t stoodFor = id != ID_SOFTM ? id : Has(ID_SOFT3) ? ID_SOFT3 : ID_SOFT4;
    // Under ID_WEB the key keeps the code of the first soft key, but its touches also reach
    // OnTouchSite.
    AddTouch(g, x, y, id == ID_SOFT1 && ShowsSite() ? ID_WEB : id, kKeys[stoodFor - ID_SOFT1],
             !caption.IsNullOrEmpty(), nullptr, Graphics::ANCHOR_CENTER);
}

bool VfGamePad::ShowsSite() {
    return IsWebName(GetSoftLabel(ID_SOFT1), true);
}

// Asked both when the plain pad draws the handle and in GetPullPadRect, so that the two agree. In
// debug mode the handle appears only while the developer's keys are hidden.
bool VfGamePad::ShowsHandle() const {
    return (!Config::DEBUG || hide_) && plainSize_ != PlainSize::Mini && OffersFullPad();
}

// Looks at the lowest form, not the top one, so the version stays while other forms are open above
// the title. The comparison relies on the order of FormStyles: whatever stands before Game counts.
bool VfGamePad::IsBootShown() {
    const auto lowest = As<VfFormBase>(FormManager::GetInstance().GetDownForm());
    return lowest && lowest->IsAlive() && (lowest->IsBootForm || lowest->FormStyle < form::FormStyles::Game);
}

void VfGamePad::DrawPlainKeys(Graphics& g, const Rect& rect) {
    // Reaches five units below the strip's lower edge. No Graphics is passed, so the moved origin
    // doesn't apply and the strip's own Y has to be included.
    if (hide_) AddHideArea({0, rect.Bottom() - 30, width_, 35}, TouchOption::FLAG_MIN_PRIORITY);
    if (ShowsKeys()) {
        const bool mini = plainSize_ == PlainSize::Mini;
        // Half a key from either edge, since AddSoftKey wants the middle: a key 60 wide in a strip
        // of 240 gives 30 and 210.
        const float left = ToInt(KeyBox().Width) / 2, right = rect.Width - left;
        // Centres the keys in the strip, but no lower than 7 units, or 4 in debug mode. A key 26
        // high in a strip of 50 would start at 12 and is held at 7; in a strip of 30 it starts at
        // 2.
        const float y = std::min(ToInt(rect.Height / 2 - KeyBox().Height * 0.5f), Config::DEBUG ? 4 : 7);
        const float below = y + (mini ? 30 : 32);
        AddSoftKey(g, ID_SOFT1, left, y);
        AddSoftKey(g, ID_SOFT2, right, y);
        if (ShowsSite()) DrawCopyright(g, left, below, mini ? kSpriteScale : kLargeMark);
        if (IsBootShown()) DrawVersion(g, right, below, mini ? 8 : 10);
        // Two middle keys stand side by side. If one of them is missing, ID_SOFTM takes the centre
        // for the other.
        if (Has(ID_SOFT3) && Has(ID_SOFT4)) {
            AddSoftKey(g, ID_SOFT3, GetDivisionArea(5, rect.Width - 5, 0, 1, 4).Center, y);
            AddSoftKey(g, ID_SOFT4, GetDivisionArea(5, rect.Width - 5, 0, 2, 4).Center, y);
        } else {
            AddSoftKey(g, ID_SOFTM, rect.Width / 2, y);
        }
    }
    // The handle has the same place as the middle key and gives way to it. It doesn't depend on
    // ShowsKeys, so a form that hides the keys still leaves the handle.
    if (ShowsHandle() && !Has(ID_SOFTM))
        AddTouch(g, rect.Width / 2, rect.Height + pullPadOffset_.Y - kHandleAbove, ID_PAD, 0,
                 Graphics::ANCHOR_CENTER);
}

void VfGamePad::DrawOverlapKeys(Graphics& g, const Rect& rect) {
    const float unit = GetSideSoftScale() / 100.0f;
    // Smaller keys aren't whole units wide, and would reach over the right edge.
    const float width = KeyBox().Width;
    const int32_t half = ToInt(width) / 2;
    // Both keys stand one unit further out than their width asks for: with a width of 60, the
    // middles are at Offset.X + 29 and 29 before the right edge.
    const float left = Offset.X + half - 1, right = rect.Right() - width + half + 1;
    const float y = rect.Y + (ShowsKeys() ? ToInt(10 * unit) : 0);
    if (ShowsKeys()) {
        // The corner pictures lie behind the keys, so they are drawn first, and only on a side
        // that has a key.
        Seb& corners = *System::Soft();
        if (Has(ID_SOFT1))
            Draw(g, Offset.X, rect.Bottom(), corners, 0, Graphics::ANCHOR_LEFT | Graphics::ANCHOR_BOTTOM,
                 kSpriteScale);
        if (Has(ID_SOFT2)) {
            // One unit wider: the screen may end in the middle of one.
            const RectF box = GetBRect(corners, 1);
            corners.DrawRect(g, rect.Right() - box.Width, rect.Bottom() - box.Height, box.Width + 1,
                             box.Height, 1, Wrap::Scale, Wrap::Scale);
        }
        AddSoftKey(g, ID_SOFT1, left, y);
        AddSoftKey(g, ID_SOFT2, right, y);
        if (ShowsSite()) DrawCopyright(g, left, y - 8 * unit, kSpriteScale);
        AddSoftKey(g, ID_SOFTM, right, y - 34 * unit);
    }
    // The version sits above the right key, or near the bottom edge if there is no such key.
    // Adding 0.1 makes up for rounding errors, so that a product like 7.9999995 still gives size
    // 8.
    if (IsBootShown())
        DrawVersion(g, right, Has(ID_SOFT2) ? y - 8 * unit : rect.Bottom() - 9 * unit,
                    ToInt(8 * unit + 0.1f));
}

void VfGamePad::DrawTinyKeys(Graphics& g, const Rect& rect) {
    constexpr int32_t kOutwards = 20;
    // Narrows a key across and leaves its height alone; AddPressEffect squeezes its picture by the
    // same TINY_SCALE. The local coordinates were begun inside the matrix and therefore end before
    // it is popped.
    const auto addSqueezed = [&](int32_t id, float x, float y) {
        g.PushMatrix(teskel::ui::Matrix::Scale(TINY_SCALE, 1, 0, 0));
        g.BeginLocalCoordination(x, y);
        const Finally end([&] {
            g.EndLocalCoordination();
            g.PopMatrix();
        });
        AddSoftKey(g, id, x, y);
    };
    if (ShowsKeys()) {
        const float width = KeyBox().Width, half = width * TINY_SCALE * 0.5f;
        // `half` is half of the squeezed width. With a width of 60, a half of 20 and no offset,
        // the middles are at 60 - 20 - 1 - 20 = 19 and at 20 before the right edge.
        addSqueezed(ID_SOFT1, ToInt(width - half - 1 + Offset.X) - kOutwards, rect.Y);
        addSqueezed(ID_SOFT2, ToInt(half + rect.Right() - width + Offset.X) + kOutwards, rect.Y);
    }
    if (IsBootShown()) DrawVersion(g, rect.Center().X, rect.Bottom() - 9, 8);
}

// Positions count from the strip's upper left corner, where Draw has put the origin. The arrows
// carry their key codes as values, which OnTouchArrow passes on.
void VfGamePad::DrawFullKeys(Graphics& g, const Rect& rect) {
    DrawWatch(g, 218, 106);
    DrawBattery(g, 219, 106);
    AddTouch(g, 78.039f, 0.667f, ID_UP, Canvas::KEY_UP, 0);
    AddTouch(g, 78.039f, 78.706f, ID_DOWN, Canvas::KEY_DOWN, 0);
    AddTouch(g, 58.696f, 18.009f, ID_LEFT, Canvas::KEY_LEFT, 0);
    AddTouch(g, 140.07f, 18.009f, ID_RIGHT, Canvas::KEY_RIGHT, 0);
    AddTouch(g, 86.71f, 27.347f, ID_SELECT, Canvas::KEY_SELECT, 0);

    constexpr float kUpperRow = 2, kLowerRow = 50;
    const float left = ToInt(KeyBox().Width) / 2, right = rect.Width - left;
    if (ShowsKeys()) {
        AddSoftKey(g, ID_SOFT1, left, kUpperRow);
        AddSoftKey(g, ID_SOFT2, right, kUpperRow);
        if (ShowsSite()) DrawCopyright(g, left, 36.5f, kLargeMark);
        // ID_SOFT4 has the lower right place with or without ID_SOFT3. If just one of them exists,
        // ID_SOFTM stands there for it, and the lower left stays empty.
        const bool both = Has(ID_SOFT3) && Has(ID_SOFT4);
        if (both) AddSoftKey(g, ID_SOFT3, left, kLowerRow);
        AddSoftKey(g, both ? ID_SOFT4 : ID_SOFTM, right, kLowerRow);
    }
    // Added without asking ShowsHandle, because a click on it is also the way back to the plain
    // pad.
    AddTouch(g, 0, rect.Height - kHandleAbove, ID_PAD, 0, 0);
    if (IsBootShown()) DrawVersion(g, right, 37, 10);
}

// Null while ShowsHandle says no. `offset` chooses between the place the handle has been pulled to
// and its place at rest. In a game 240 wide, a frame 80 wide starts at 120 - 40 = 80.
VfGamePad::Rect VfGamePad::GetPullPadRect(bool offset) const {
    constexpr int32_t kHandleFrame = 10;
    if (!ShowsHandle()) return Rect::Null;
    const RectF box = GetBRect(*System::Button(), kHandleFrame);
    const Point moved = offset ? pullPadOffset_ : Point();
    return {GetGameWidth() / 2 - ToInt(box.Width) / 2 + moved.X, GetGameHeight() - 22 + moved.Y,
            ToInt(box.Width), ToInt(box.Height) - 10};
}

// ---- Version, time and battery

void VfGamePad::DrawVersion(Graphics& g, float x, float y, int32_t fontSize) {
    const int32_t version = Config::APPLI_VERSION;
    // The last two digits are taken one by one to keep a zero: 105 becomes "ver 1.05", and 1234
    // becomes "ver 12.34".
    const String text =
        u"ver " + String::Of(version / 100) + u"." + String::Of(version / 10 % 10) + String::Of(version % 10);
    DrawOutlined(g, text, x, y, fontSize, Graphics::ANCHOR_CENTER);
}

void VfGamePad::DrawOutlined(Graphics& g, const String& text, float x, float y, int32_t fontSize,
                             int32_t anchor) {
    Font font = g.GetFont();
    // A small side scale can bring the requested size down to 0, so it is held at 1 or more.
    font.SetSize(std::max(fontSize, 1), false);
    const auto lettering = teskel::ui::pushed::Font(g, font);
    g.SetColor(Graphics::WHITE);
    g.DrawStringBold(text, x, y, kInk, anchor);
}

// From the right to the left.
void VfGamePad::DrawWatch(Graphics& g, float x, float y) {
    using java::util::JCalendar;
    constexpr int32_t kColon = 10, kMillisOfMinute = 60'000;
    static int64_t shownMinute = -1;
    static int32_t hour = 0, minute = 0;
    const int64_t now = java::lang::JSystem::CurrentTimeMillis() / kMillisOfMinute;
    // The calendar is read again only when the minute has changed. The -1 at the start makes the
    // first call read it.
    if (std::exchange(shownMinute, now) != now) {
        const JCalendar calendar;
        hour = calendar.Get(JCalendar::HOUR_OF_DAY);
        minute = calendar.Get(JCalendar::MINUTE);
    }
    // Frames 0 to 9 are the digits. 14:30 runs 0, 3, colon, 4, 1; at 9:05 the tens of the hour are
    // -1, which ends the loop without a leading zero.
    for (const int32_t frame : {minute % 10, minute / 10, kColon, hour % 10, hour >= 10 ? hour / 10 : -1}) {
        if (frame == -1) return;
        // Digits all advance by the width of the zero, so the time doesn't shift as they change.
        // One unit less lets neighbours overlap by their borders.
        const float step = GetBRect(*System::Watch(), frame == kColon ? kColon : 0).Width - 1;
        if (frame == kColon)
            Draw(g, x - step * 0.5f, y, *System::Watch(), frame, Graphics::ANCHOR_CENTER, kSpriteScale);
        else
            Draw(g, x, y, *System::Watch(), frame, Graphics::ANCHOR_RIGHT, kSpriteScale);
        x -= step;
    }
}

void VfGamePad::DrawBattery(Graphics& g, float x, float y) {
    // The last frame is kept for charging and the others show the level: of six frames, 5 means
    // charging and 0 to 4 the charge.
    const int32_t charging = System::Battery()->Length() - 1;
    const int32_t frame =
        IApplication::IsBatteryCharging()
            ? charging
            : teskel::graph::Graph::Easing(0, charging - 1, 100, IApplication::GetBattery(), 0);
    Draw(g, x, y, *System::Battery(), frame, 0, kSpriteScale);
}

}  // namespace tarnwick::velto::framework::surface
