// A small picture that stands in a text like a letter: a coin, a star, a face. The game registers each under
// a key (TextLayout::AddPictograph), and a tag calls it: "<pic=key,frame,wait,x,y>", where all but the key
// may be left out. Its measures are those for letters of size 12; it grows and shrinks with them.
#pragma once

#include <vector>

#include "base/Ref.h"
#include "base/teskel/ui/draw/Matrix.h"

namespace tarnwick::velto::teskel::ui {

class Graphics;
class Seb;
struct Sprite;

class Pictograph : public Object {
public:
    static constexpr int32_t kAllFrames = -1;  // "∞" in a tag

    Pictograph(String key, Ref<ui::Seb> seb, int32_t frame, int32_t wait, int32_t x, int32_t y,
               int32_t margin, int32_t scale, bool enableColor);

    const String& Key() const { return key_; }

    Ref<ui::Seb> Seb;
    int32_t Frame;
    int32_t Wait;    // draws of the text for each frame, when it shows all in turn
    int32_t X, Y;    // from the letter's place; X also takes room
    int32_t Margin;  // room behind it
    Matrix Transform;
    int32_t Scale;     // in percent
    bool EnableColor;  // it takes on the colour of the text

    // ---- For the layout
    // What one tag asks of it.
    struct Use {
        int32_t frame, wait, x, y;
    };
    Use Read(const std::vector<String>& parameters) const;  // one that is no number is an error
    int32_t Width(const Use& use, int32_t fontSize) const;
    int32_t FrameAt(const Use& use, int32_t draws) const;
    // `unit` is the size of one of its pixels.
    void Draw(Graphics& g, float x, float y, int32_t frame, float unit) const;

private:
    void DrawLayer(Graphics& g, float x, float y, const Sprite& sprite, float unit) const;

    String key_;
};

}  // namespace tarnwick::velto::teskel::ui
