/*
 * Keeps a list of button pictures from one paint to the next, so that each remembers how worn it
 * is. A paint first clears the display marks, then every request revives its entry or adds a fresh
 * one, and the drawing shows the marked entries that have life left. Life falls with use and sets
 * the opacity.
 */
#include "base/teskel/ui/input/JoystickGlyphs.h"

#include "base/R/Library/Veltolib.h"
#include "base/common/cfg/Config.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/input/Joystick.h"

namespace tarnwick::velto::teskel::ui {

using R::Library::Veltolib;

void JoystickGlyphs::InitGlyphs() {
    showsGlyphs_ = common::cfg::Config::IsConsole() || Joystick::IsEmulated();
    joystickButtonDraw_.clear();
    joystickButtonType_ = JOYSTICK_BUTTON_SWITCH;
}

void JoystickGlyphs::ResetJoystickButtonDraw() {
    for (Glyph& glyph : joystickButtonDraw_)
        glyph[JOYSTICK_BUTTONDRAW_DISP] = 0;
}

void JoystickGlyphs::SetJoystickButtonDraw(int32_t button, int32_t x, int32_t y, int32_t registerID,
                                           int32_t scale) {
    if (!showsGlyphs_) return;
    for (Glyph& glyph : joystickButtonDraw_) {
        // Button and register number together identify an entry. One that is found keeps its life
        // and its first scale; only the mark and the position are renewed.
        if (glyph[JOYSTICK_BUTTONDRAW_BUTTON] != button || glyph[JOYSTICK_BUTTONDRAW_REGISTER] != registerID)
            continue;
        glyph[JOYSTICK_BUTTONDRAW_DISP] = 1;
        glyph[JOYSTICK_BUTTONDRAW_X] = x;
        glyph[JOYSTICK_BUTTONDRAW_Y] = y;
        return;
    }
    joystickButtonDraw_.push_back({button, registerID, 1, x, y, JOYSTICK_BUTTON_DRAWLIFE_MAX, scale});
    // Reached only for a new pair, so the top form isn't told again in each paint.
    if (const auto top = form::FormManagerBase::Top()) top->SetAutoCancelJoystick(button);
}

void JoystickGlyphs::DrawJoystickButtons(Graphics& g) const {
    for (const Glyph& glyph : joystickButtonDraw_) {
        if (!glyph[JOYSTICK_BUTTONDRAW_DISP] || glyph[JOYSTICK_BUTTONDRAW_LIFE] <= 0 || !Veltolib::resource)
            continue;
        const float scale = static_cast<float>(glyph[JOYSTICK_BUTTONDRAW_SCALE]) / 100;
        // Life is 4 to 1 here, as 0 was skipped above.
        const int32_t strength =
            graph::Graph::Easing(0, 255, JOYSTICK_BUTTON_DRAWLIFE_MAX, glyph[JOYSTICK_BUTTONDRAW_LIFE], 0);
        // Both results need names: a temporary would end before DrawButtons is called.
        const auto scaled = pushed::Scale(g, scale);
        const auto fading = pushed::Opacity(g, strength);
        Veltolib::DrawButtons(g, static_cast<float>(glyph[JOYSTICK_BUTTONDRAW_X]),
                              static_cast<float>(glyph[JOYSTICK_BUTTONDRAW_Y]),
                              glyph[JOYSTICK_BUTTONDRAW_BUTTON], 0, false);
    }
}

void JoystickGlyphs::RaiseJoystickButtonDraw() {
    for (Glyph& glyph : joystickButtonDraw_)
        glyph[JOYSTICK_BUTTONDRAW_LIFE] = JOYSTICK_BUTTON_DRAWLIFE_MAX;
}

void JoystickGlyphs::WearGlyphs(int32_t button) {
    for (Glyph& glyph : joystickButtonDraw_) {
        // A reference, so that the decrement below reaches the stored entry.
        int32_t& life = glyph[JOYSTICK_BUTTONDRAW_LIFE];
        if (glyph[JOYSTICK_BUTTONDRAW_BUTTON] == button && glyph[JOYSTICK_BUTTONDRAW_DISP] && life > 0)
            life--;
    }
}

}  // namespace tarnwick::velto::teskel::ui
