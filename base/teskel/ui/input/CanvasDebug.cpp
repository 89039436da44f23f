// What a debug build can lay over the screen: the state of the devices, and the stack of forms.
#include <cstdio>

#include "base/common/cfg/Config.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/input/Canvas.h"
#include "host/drawing/Screen.h"
#include "host/input/Input.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using common::cfg::Config;

// Both overlays start at the same height, one along the right edge and the other along the left,
// so they don't begin on top of each other.
constexpr int32_t kMargin = 8, kTop = 112;

// Draws the lines downwards from y; x is their right or left edge, depending on the anchor. At
// size 36 a list from 112 has its lines at 112, 150 and 188.
void DrawLines(Graphics& g, const std::vector<String>& lines, int32_t x, int32_t y, int32_t size,
               int32_t anchor) {
    constexpr int32_t kShade = Graphics::GetColorOfRGB(0, 0, 0, 128), kLeading = 2;
    // DrawStringBG measures with the font the context has at that moment, so the size must be set
    // before the first line.
    const auto font = pushed::FontSize(g, size);
    for (const String& line : lines) {
        Canvas::DrawStringBG(g, line, x, y, size, Graphics::WHITE, kShade, anchor);
        y += size + kLeading;
    }
}

void DescribeJoystick(std::vector<String>& lines) {
    // clang-format off
    constexpr std::pair<std::u16string_view, int32_t> kControls[] = {
        {u"L-Stick-LR", 16}, {u"L-Stick-UD", 17}, {u"R-Stick-LR", 20}, {u"R-Stick-UD", 21},
        {u"Button A", 0}, {u"Button B", 1}, {u"Button X", 2}, {u"Button Y", 3},
        {u"Button L", 6}, {u"Button R", 7}, {u"Button ZL", 8}, {u"Button ZR", 9}, {u"Button +", 10}, {u"Button -", 11},
        {u"D-Pad Left", 12}, {u"D-Pad Up", 13}, {u"D-Pad Right", 14}, {u"D-Pad Down", 15}};
    // clang-format on
    for (const auto& [name, index] : kControls) {
        char axis[16];
        // Two decimals keep the text short, and snprintf cuts whatever would not fit the buffer.
        std::snprintf(axis, sizeof axis, "%.2f", Canvas::GetJoystickAxis(index));
        const char* button = Canvas::GetJoystickButton(index) ? "o" : "x";
        // Both values are read for each control, and the index decides which is shown: sticks as a
        // number, buttons as o or x.
        const bool isStick = index >= Canvas::JOYSTICK_INDEX_StickLLeft;
        lines.push_back(String(name) + u"[" + String::FromUtf8(isStick ? axis : button) + u"]");
    }
}

}  // namespace

void Canvas::DrawStringBG(Graphics& g, const String& text, int32_t x, int32_t y, int32_t fontSize,
                          int32_t textColor, int32_t backColor, int32_t anchor) {
    const int32_t width = g.StringWidth(text);
    // The box needs its true left edge, while DrawString takes the anchor point itself.
    // Right-anchored at 1912 with a width of 300, the box begins at 1612.
    const int32_t left = anchor & Graphics::ANCHOR_RIGHT ? x - width : x;
    // fontSize sets only the height of the box. The text is drawn in the context's current font,
    // so the caller must have chosen the same size.
    g.FillRect(static_cast<float>(left), static_cast<float>(y + 1), static_cast<float>(width),
               static_cast<float>(fontSize), backColor);
    g.DrawString(text, static_cast<float>(x), static_cast<float>(y), anchor, textColor);
}

void Canvas::DrawDebugInfo(Graphics& g, int32_t dx, int32_t dy) const {
    constexpr int32_t kFontSize = 36;
    // Asked at each call, since the controller can switch the setting while the program runs.
    if (!Config::DEBUG) return;
    std::vector<String> lines{
        u"Screen(" + String::Of(host::Screen::Width()) + u"," + String::Of(host::Screen::Height()) + u")",
        u"Keyboard[" + String(host::Input::Current().Typed()) + u"]",
        hasJoystick_ ? String(u"hasJoystick_[true]") : String(u"hasJoystick_[false]")};
    if (Config::JOYSTICK_ENABLE) DescribeJoystick(lines);
    // -1 is taken as "usual place" for each coordinate separately, so it can't be used as a
    // position. dx is the right edge of the text.
    DrawLines(g, lines, dx == -1 ? GetWidth() - kMargin : dx, dy == -1 ? kTop : dy, kFontSize,
              Graphics::ANCHOR_RIGHT);
}

void Canvas::DrawDebugForm(Graphics& g) {
    constexpr float kFontSize = 12;
    const IApplication* application = IApplication::GetCurrentApp();
    const form::FormManagerBase* forms = form::FormManagerBase::GetInstance();
    // The application and the form manager may both be absent early on, so they are tested before
    // the first use.
    if (!Config::DEBUG || !application || !forms) return;
    std::vector<String> lines;
    for (int32_t i = 0; i < forms->GetFormsNum(); i++) {
        const Ref<form::FormBase> form = forms->GetForm(i);
        lines.push_back(form->ToString() + u"    SoftKey(" + form->GetLeftSoftLabel() + u"," +
                        form->GetRightSoftLabel() + u")");
    }
    // The scale is a percentage: at 250 the size 12 becomes 30.
    DrawLines(g, lines, kMargin, kTop, ToInt(application->GetScaleRatio() * kFontSize / 100),
              Graphics::ANCHOR_LEFT);
}

}  // namespace tarnwick::velto::teskel::ui
