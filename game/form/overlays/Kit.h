// What the bars and banners of the two game screens are drawn with, and the names that all their files use.
#pragma once

#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/sprite/Seb.h"
#include "game/S.h"
#include "game/form/windows/shared/Lines.h"

namespace tarnwick::form {

using velto::teskel::graph::Graph;
using velto::teskel::ui::IApplication;

namespace overlays {

// 0 and 1 in turn, each for so many frames.
inline int32_t Blink(int32_t frames) {
    return IApplication::TotalFrames() / frames % 2;
}

inline int32_t SpinningPropeller() {
    return Blink(1) + 1;
}

void FitView();                         // VIEW_W and VIEW_H follow the size of the screen
velto::teskel::type::Rect WholeView();  // with the last unit, of which the screen shows only a part

// The line of information at the lower edge, between the soft keys. While it lives, letters have its size,
// and what is laid out for 240 units is squeezed into a narrower gap. Texts are placed by their distance from
// the nearer end: a negative one counts from the right.
class InfoBar {
public:
    InfoBar(Graphics& g, int32_t raised);  // so far above the lower edge
    ~InfoBar();
    InfoBar(const InfoBar&) = delete;

    static int32_t Height();
    int32_t Left() const { return left_; }
    int32_t Width() const { return width_; }
    int32_t Top() const { return top_; }
    int32_t Bottom() const { return top_ + Height(); }
    int32_t X(int32_t place) const { return place < 0 ? left_ + width_ + place : left_ + place; }
    float TextY() const { return top_ + 4.5f; }
    float IconY() const { return TextY() - 1; }

    // The text is drawn into a field that begins at `place`, in smaller letters if it wouldn't fit.
    void Text(const String& text, int32_t place, int32_t width, int32_t anchor = kFromLeft,
              int32_t color = Graphics::WHITE) const;
    // The label of the value to its right.
    void Label(const String& text, int32_t place, int32_t width) const;
    void Sum(int64_t price) const;  // at the right end, red if the player can't pay it

    // At the left end.
    void Aircraft(const data::AirplaneData& model, int32_t color, int32_t propFrame) const;
    void Flight(const String& number, const data::AirlineData* airline, int32_t nameWidth) const;
    void Time(const String& label, const String& time) const;  // at the right end
    static String ClockText(int64_t time);

private:
    Graphics& g_;
    int32_t left_ = 0, width_ = 0, top_;
};

}  // namespace overlays
}  // namespace tarnwick::form
