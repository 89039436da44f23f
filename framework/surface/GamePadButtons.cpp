// One button of the pad: its face, its caption and its touch area.
#include "base/common/cfg/Config.h"
#include "base/java/lang/JInteger.h"
#include "base/java/lang/JSystem.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/input/Joystick.h"
#include "base/teskel/util/text/Language.h"
#include "framework/R/Framework/System.h"
#include "framework/component/VfMenuComponent.h"
#include "framework/form/FormManager.h"
#include "framework/surface/VfGamePad.h"

namespace tarnwick::velto::framework::surface {

using common::cfg::Config;
using R::Framework::System;
using teskel::surface::TouchOption;
using teskel::type::RectF;
using teskel::ui::Graphics;
using teskel::ui::Joystick;

// A button as it is placed in this paint.
struct VfGamePad::Button {
    int32_t row;  // the id that gives it its look and its margins
    int32_t id;   // the one that it answers to: a middle key may stand for the site's
    RectF box;    // of its picture, from the picture's origin
    float x, y;   // of that origin

    int32_t Look() const { return LookOf(row); }
    // A look below kCrossLook owns three neighbouring frames, so look 2 has 6 for disabled, 7 for
    // plain and 8 for pressed. AddTouch measures the plain one with the same sum.
    int32_t Disabled() const { return Look() * 3; }  // frames
    int32_t Plain() const { return Disabled() + 1; }
    int32_t Pressed() const { return Disabled() + 2; }
    void Draw(Graphics& g, int32_t frame) const {
        VfGamePad::Draw(g, x, y, *System::Button(), frame, 0, kSpriteScale);
    }
};

namespace {

constexpr int32_t kSoftLook = 0, kDeveloperLook = 1;
constexpr int32_t kMiddle = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE;

enum Column { C_L, C_R, C_T, C_B, C_TEX };
// The macro drops the name and the id, so a row is found by its place. The rows have to follow the
// ids upwards from ID_SOFT1 without a gap, and their numbers follow Column: four margins, then the
// look.
constexpr std::array<int32_t, 5> COMPONENTS[] = {
#define PAD_BUTTON(NAME, id, ...) {__VA_ARGS__},
#include "framework/surface/GamePadButtons.def"
};

const std::array<int32_t, 5>& RowOf(int32_t id) {
    const int32_t index = id - VfGamePad::ID_SOFT1;
    if (index < 0 || index >= std::ssize(COMPONENTS)) ThrowIndexOutOfRange(index, std::ssize(COMPONENTS));
    return COMPONENTS[index];
}

// "r,g,b" or "r,g,b,a"; 0 for anything else.
int32_t ReadColor(const String& text) {
    // Three pieces get an alpha of 255, so "200,0,0" is opaque. A piece that ParseInt rejects also
    // ends in 0, which DrawCaption takes as no colour given.
    const std::vector<String> pieces = text.Split(u',');
    if (pieces.size() != 3 && pieces.size() != 4) return 0;
    try {
        const auto channel = [&](size_t i) {
            return i < pieces.size() ? java::lang::JInteger::ParseInt(pieces[i]) : 255;
        };
        return Graphics::GetColorOfRGB(channel(0), channel(1), channel(2), channel(3));
    } catch (const Exception&) {
        return 0;
    }
}

// There is nothing to skip or to command before a game runs.
bool IsWithheld(int32_t id) {
    if (!Config::DEBUG ||
        (id != VfGamePad::ID_DEBUG && id != VfGamePad::ID_SKIP && id != VfGamePad::ID_SKIP2))
        return false;
    // The lowest form decides, so a window opened over the title still counts as being before the
    // game.
    const auto lowest = form::FormManager::GetInstance().GetDownForm();
    return lowest && (lowest->GetTypeName().Contains(u"Boot") || lowest->GetTypeName().Contains(u"Title"));
}

// Where a rectangle is on the screen while the context squeezes what it draws.
RectF AsSeen(const Graphics& g, const RectF& rect) {
    if (!g.CheckLocalMatrix()) return rect;
    float corners[] = {rect.X, rect.Y, rect.X + rect.Width, rect.Y + rect.Height};
    g.GetLocalMatrix().MapPoints(corners);
    return {corners[0], corners[1], corners[2] - corners[0], corners[3] - corners[1]};
}

teskel::type::Rect Truncated(const RectF& rect) {
    return {ToInt(rect.X), ToInt(rect.Y), ToInt(rect.Width), ToInt(rect.Height)};
}

}  // namespace

int32_t VfGamePad::LookOf(int32_t id) {
    return RowOf(id)[C_TEX];
}

// Does a whole button in one go: measures its picture, resolves the anchor, lets DrawFace draw it
// and, if that says it can be touched, hands it to Register. An id without a row in COMPONENTS
// throws at LookOf.
void VfGamePad::AddTouch(Graphics& g, float x, float y, int32_t id, int32_t value, bool enable, Option opt,
                         int32_t anchor) {
    if (IsWithheld(id)) return;
    const int32_t look = LookOf(id);
    const RectF box = look < kCrossLook ? GetBRect(*System::Button(), look * 3 + 1)
                                        : GetBRect(*System::FullPad(), look - kCrossLook);
    // The origin is added by hand here and switched off by the next statement. It has to be read
    // first, and with the origin still on, the drawing below would be shifted by it twice.
    const auto corner = Graphics::GetAnchorPositionF(x + g.GetOriginFX() + box.X, y + g.GetOriginFY() + box.Y,
                                                     box.Width, box.Height, anchor);
    const auto absolute = teskel::ui::pushed::NoOrigin(g);

    const bool middle = id >= ID_SOFT3 && id <= ID_SOFTM;
    // Noted before DrawFace runs, so these rectangles are also set for a key that turns out to be
    // disabled or hidden. They leave out the touch margins.
    if (look == kSoftLook)
        (middle           ? MiddleSoftRect
         : id == ID_SOFT2 ? RightSoftRect
                          : LeftSoftRect) = Truncated(AsSeen(g, {corner.X, corner.Y, box.Width, box.Height}));

    // Only the id becomes ID_WEB. The row stays, so the key keeps the look and margins of its own
    // place, while press checks and touch areas use the site's id.
    const Button button{id, middle && IsWebName(GetSoftLabel(id), false) ? ID_WEB : id, box, corner.X,
                        corner.Y};
    const bool touchable = DrawFace(g, button, enable);
    if (touchable && (!TapCursorKey || IsArrow(id))) Register(g, button, value, std::move(opt));
}

// ---- Its picture

// Returns whether the button can be touched.
bool VfGamePad::DrawFace(Graphics& g, const Button& button, bool enable) {
    const bool pressed = CheckFirstTouch(button.id);
    // Nothing is drawn here for a key that isn't lit, yet it can be touched if it is enabled. An
    // arrow lights up only with TapCursorKey on.
    if (button.Look() >= kCrossLook) {
        const bool lit = IsArrow(button.id) ? TapCursorKey && CheckTouch(button.id) : pressed;
        if (lit) Draw(g, button.x, button.y, *System::FullPad(), button.Look() - kCrossLook, 0, kSpriteScale);
        return enable;
    }
    const bool handle = button.id == ID_PAD || button.id == ID_PAD_MINI;
    if (!enable) {
        if (handle || !GetSoftLabel(button.id).IsNull()) button.Draw(g, button.Disabled());
        return false;
    }

    const Caption& caption =
        ReadCaption(button.Look() == kSoftLook ? GetSoftLabel(button.id) : DeveloperCaption(button.id));
    // The lookup uses the text without its colours. A command switched off there is neither drawn
    // nor touchable; one without an entry is shown.
    if (const auto shown = commandVisibility_.find(caption.text);
        shown != commandVisibility_.end() && !shown->second)
        return false;
    button.Draw(g, button.Plain());
    if (pressed) button.Draw(g, button.Pressed());
    if (handle)
        Draw(g, button.x + button.box.Width * 0.5f, button.y + button.box.Height * 0.5f, *System::PadOn(),
             Style == Styles::Full ? 1 : 0, kMiddle, kSpriteScale);
    if (!caption.text.IsNull()) DrawCaption(g, button, caption, pressed);
    return true;
}

// "text|colour of the text|tint of the button"
const VfGamePad::Caption& VfGamePad::ReadCaption(const String& source) {
    // Each distinct source is parsed once and then kept. The returned reference stays valid while
    // the map grows, because an unordered_map doesn't move its elements when it rehashes.
    static std::unordered_map<String, Caption> dicLabels_;
    const auto [entry, isNew] = dicLabels_.try_emplace(source);
    if (isNew && !source.IsNull()) {
        std::vector<String> parts = source.Split(u'|');
        // Padding to three parts lets the next line read colour and tint even from a bare "pause".
        // "slow|128,0,128|0,255,0,64" gives the text slow, an opaque purple and a green tint with
        // alpha 64.
        parts.resize(3, u"");
        entry->second = {parts[0].Split(u',').front(), ReadColor(parts[1]), ReadColor(parts[2])};
    }
    return entry->second;
}

// Light on a dark face, dark on a light one.
int32_t VfGamePad::GetButtonLabelColor(int32_t texId) {
    static std::map<int32_t, int32_t> labelColorTable_;
    if (const auto known = labelColorTable_.find(texId); known != labelColorTable_.end())
        return known->second;
    const Rect face = System::Button()->GetBRect(texId, 0);
    const host::Color pixel =
        Graphics::ArgbToColor(System::Button()->GetPixel(texId, 0, face.Width / 2, face.Height / 2));
    // Alpha is left out of the sum. A middle grey of 0.5 in each channel gives exactly 1.5 and
    // still counts as dark, so its text is white.
    return labelColorTable_[texId] = pixel.r + pixel.g + pixel.b <= 1.5f ? Graphics::WHITE : kInk;
}

void VfGamePad::DrawCaption(Graphics& g, const Button& button, const Caption& caption, bool pressed) {
    constexpr int32_t kMascotMillis = 400, kDeveloperFontSize = 6;
    // The tint is the plain picture drawn once more in additive mode. It would lie over the
    // pressed picture, so a pressed key goes without it. Both modes end with this block, before
    // the text is drawn.
    if (caption.tint != 0 && !pressed) {
        const auto half = teskel::ui::pushed::RenderMode(g, Graphics::OP_ADD, 128, 128);
        const auto tinted = teskel::ui::pushed::BlendMode(g, Graphics::BLEND_COLOR, caption.tint);
        button.Draw(g, button.Plain());
    }

    const float unit = GetSideSoftScale() / 100.0f;
    float x = button.x + (button.box.Width + button.box.X) * 0.5f - unit, width = 42 * unit;
    const float y = button.y + (button.box.Height + button.box.Y) * 0.5f - unit;
    if (button.id == ID_WEB) {
        // A bit, not a remainder, which is negative before 1970.
        const auto frame = static_cast<int32_t>(java::lang::JSystem::CurrentTimeMillis() / kMascotMillis & 1);
        Draw(g, x - 20 * unit, y - 8 * unit, *System::Velto(), frame, 0, kSpriteScale);
        // The text makes room for the picture on its left: at unit 1 it spans -21 to 21 around the
        // middle before this, and -6.5 to 24.5 after.
        x += 9 * unit;
        width -= 11 * unit;
    }

    teskel::ui::Font font = g.GetFont();
    // A scale above 100 enlarges developer captions but leaves soft labels at their font height.
    // At 50 the developer size is 6 * 0.5 = 3; the lower bound keeps tiny scales from asking for
    // 0.
    if (button.Look() == kDeveloperLook || unit < 1)
        font.SetSize(std::max(1, ToInt(unit * (button.Look() == kDeveloperLook ? kDeveloperFontSize
                                                                               : font.GetHeight()))),
                     false);
    const auto lettering = teskel::ui::pushed::Font(g, font);

    // GetLabelColor comes first, then the caption's own colour, then a default that suits the
    // look. In the first two, 0 means unset.
    int32_t color = GetLabelColor(caption.text);
    if (color == 0) color = caption.color;
    if (color == 0)
        color = button.Look() == kSoftLook ? ui::VfSoftLabel::LabelColor()
                                           : GetButtonLabelColor(pressed ? button.Pressed() : button.Plain());
    g.SetColor(color);
    g.DrawText(teskel::util::Language::TranslateSoftLabel(caption.text), x - width * 0.5f, y, width, kMiddle);
    if (Joystick::IsShown()) DrawControllerHint(g, button);
}

void VfGamePad::DrawControllerHint(Graphics& g, const Button& button) const {
    const float unit = GetSideSoftScale() / 100.0f;
    const RectF face = GetBRect(*System::Button(), button.Disabled());
    const float right = face.X + face.Width;
    const bool over = IsOverlapStyle();
    const auto show = [&](Joystick::Buttons which, float x, float y) {
        Joystick::ShowFadeButton(g, which, button.x + x, button.y + y, -1);
    };
    if (button.row == ID_SOFT1 || button.row == ID_WEB) show(Joystick::Buttons::L, (over ? 8 : 6) * unit, 0);
    if (button.row == ID_SOFT2) show(Joystick::Buttons::R, right - (over ? 8 : 6) * unit, 0);
    if (button.row == ID_SOFTM)
        show(Joystick::Buttons::ZR, right - (over ? 10 : 6) * unit, (over ? 4 : 5) * unit);
}

// ---- Its area

bool VfGamePad::IsSoftTouchMinimum() const {
    const auto top = As<form::VfFormBase>(form::FormManager::GetInstance().GetTopForm());
    return top && top->GetComponent<component::VfMenuComponent>();
}

// Later steps overrule earlier ones: the top of -4 under a menu replaces the 3 of the right key,
// and in the overlap style the middle key gets -2 all round instead. A negative margin shrinks the
// area.
VfGamePad::Margins VfGamePad::MarginsOf(int32_t id) const {
    const auto& row = RowOf(id);
    Margins margins{row[C_L], row[C_R], row[C_T], row[C_B]};
    // In the corner the middle key stands on top of the right one.
    if (Style == Styles::Overlap && !GetSoftLabel(ID_SOFTM).IsNull()) {
        if (id == ID_SOFT2) margins.top = 3;
        if (id == ID_SOFTM) margins.bottom = -4;
    }
    if (IsSoftTouchMinimum()) {
        margins.top = -4;
        if (IsOverlapStyle() && id == ID_SOFTM) margins = {-2, -2, -2, -2};
    }
    // The arrows reach for a finger that slides around the cross, but less towards its middle.
    if (TapCursorKey && IsArrow(id)) {
        // The side facing the middle of the cross grows by 5, the others by 10. ID_RIGHT gets 5 on
        // its left and 10 on the other three, added to what the steps above left.
        margins.left += id == ID_RIGHT ? 5 : 10;
        margins.right += id == ID_LEFT ? 5 : 10;
        margins.top += id == ID_DOWN ? 5 : 10;
        margins.bottom += id == ID_UP ? 5 : 10;
    }
    return margins;
}

RectF VfGamePad::TouchRect(const Button& button) const {
    const Margins margins = MarginsOf(button.row);
    const RectF& box = button.box;
    // box.X moves the left edge but comes off the width again, so the right edge depends on
    // box.Width alone. With x 100, box.X 2, box.Width 40 and side margins of 3, the area runs from
    // 99 to 143.
    return {button.x + box.X - margins.left, button.y + box.Y - margins.top,
            box.Width + margins.left + margins.right - box.X,
            box.Height + margins.top + margins.bottom - box.Y};
}

void VfGamePad::Register(Graphics& g, const Button& button, int32_t value, Option opt) {
    const int32_t id = button.id;
    if (!opt) opt = TouchOption::Create();
    if (!IsOverlapStyle()) opt->flag |= TouchOption::FLAG_MIN_PRIORITY;
    const bool skips = id == ID_SKIP || id == ID_SKIP2;
    // Unlike the |= above, this assignment drops the low priority and whatever flags the caller
    // passed.
    if (id == ID_DIALOG || IsArrow(id) || (skips && Style == Styles::Full))
        opt->flag = TouchOption::FLAG_THROUGH;

    // The first area may shrink beside its neighbours. The second doesn't, and knows the picture's place.
    const RectF rect = AsSeen(g, TouchRect(button));
    // Both areas carry the same id and value. The second still needs opt, so it is moved only
    // there.
    AddTouch(id, rect, value, opt);
    const Rect place = Truncated(rect), picture = Truncated(AsSeen(g, {button.x, button.y, 0, 0}));
    if (const Area area =
            AddTouchComponent(id, place.X, place.Y, place.Width, place.Height, value, std::move(opt)))
        area->SetPaint(picture.X, picture.Y);
}

Area VfGamePad::AddTouch(int32_t id, const RectF& rect, int32_t value, Option opt) {
    const Rect place = Truncated(rect);
    const Area area =
        AddTouchComponent(id, place.X, place.Y, place.Width, place.Height, value, std::move(opt));
    if (area) Separate(*area);
    return area;
}

// An area where a developer can bring hidden keys back.
void VfGamePad::AddHideArea(const Rect& rect, int32_t flags) {
    AddTouchComponent(ID_HIDE, rect.X, rect.Y, rect.Width, rect.Height, 0, TouchOption::Create(flags));
}

}  // namespace tarnwick::velto::framework::surface
