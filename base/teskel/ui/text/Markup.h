// The tags that any text may carry. They are written in small letters and take no room; whatever else stands
// in angle brackets is drawn as it is.
//
//     <co=FF8000> <co=255,128,0> … </co>   colour          <bo=000000> … </bo>   outline, in that colour
//     <si=16> … </si>                      size            <st=1> … </st>        1 bold, 2 italic
//     <bl=10> … </bl>                      blinking        <em> … </em>          dots over the letters
//     <po=cm>                              left, centre, right; top, middle, bottom. At the start of a text
//     <pic=key,frame,wait,x,y>             a pictograph    <btn=frame,layer>     a button of the controller
//     <ruby=くう/こう>空港</ruby>           a reading       <kr=0>                a Korean particle
//     <br>                                 a new line      <ff>                  a new page
#pragma once

#include <optional>
#include <vector>

#include "base/String.h"

namespace tarnwick::velto::teskel::ui {

struct Tag {
    // clang-format off
    enum class Kind {
        Color, EndColor, Size, EndSize, Style, EndStyle, Blink, EndBlink, Position, Pictograph,
        Outline, EndOutline, Button, PageBreak, Particle, Emphasis, EndEmphasis, Ruby, EndRuby,
    };
    // clang-format on
    static constexpr int32_t kLongest = 32;  // from "<" to ">"
    // Texts may come from a player's language pack, and a letter as large as it likes could fill the memory.
    static constexpr int32_t kLargestSize = 64;

    // The one that begins at a place of the text.
    static std::optional<Tag> At(const String& text, int32_t at);

    int32_t Number() const;  // 0 when the value is no number
    int32_t Color() const;   // black likewise
    std::vector<String> Parameters() const;

    Kind kind;
    String value;  // behind "="
    int32_t end;   // the place behind it
};

class Markup {
public:
    // Each "<ff>" gets a line of its own; those with nothing before or behind them go.
    static String NormalizePageBreaks(const String& text);
    // Behind each "<kr=…>" comes the form of its particle that suits the syllable before it.
    static String InsertParticles(const String& text);
};

}  // namespace tarnwick::velto::teskel::ui
