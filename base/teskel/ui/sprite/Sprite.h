// One layer of a sprite set at one frame: a rectangle cut from an image, a shape, or a marker that nobody
// sees. Where a layer shows nothing its sprite is empty.
#pragma once

#include <cstdint>

namespace tarnwick::velto::teskel::ui {

struct Sprite {
    // What a sprite is that cuts nothing from an image. Other negative numbers are marks for whoever looks
    // for them; they draw nothing.
    static constexpr int32_t TEXID_NONE = -1;
    static constexpr int32_t TEXID_FRECT = -2;     // a filled rectangle
    static constexpr int32_t TEXID_RECT = -3;      // its outline
    static constexpr int32_t TEXID_LINE = -4;      // from one corner to the opposite one
    static constexpr int32_t TEXID_HIDELINE = -8;  // lines on the ground; a part of the frame begins here
    static constexpr int32_t TEXID_HIDERECT = -9;  // a point on the ground; a part with its own depth begins

    // As strongly as the alpha of the colour says.
    static constexpr int32_t BLEND_MIX = 1, BLEND_ADD = 2, BLEND_SUB = 3;

    int32_t FrameNo = -1;
    int32_t TexId = TEXID_NONE;  // from 0 on an image of the folder
    int32_t X = 0, Y = 0;        // of the upper left corner, from the origin of the set
    int32_t U = 0, V = 0;        // the corner in the image; of ground lines, how far the first end is
    int32_t W = 0, H = 0;        // the size; of ground lines, how far the second end is
    bool ReverseU = false;       // the image is mirrored from left to right
    bool ReverseV = false;       // and from top to bottom
    uint8_t Blend = 0;
    int32_t Color = -1;  // of shapes; packed like those of Graphics

    // The same values by number, which is not their order above.
    static constexpr int32_t SP_FRAME_NO = 0, SP_TEX_ID = 1, SP_U = 2, SP_V = 3, SP_W = 4, SP_H = 5;
    static constexpr int32_t SP_TRANS_X = 6, SP_TRANS_Y = 7, SP_REVERS_U = 8, SP_REVERS_V = 9;
    static constexpr int32_t SP_BLEND = 10, SP_COLOR = 11, SP_END = 12;
    int32_t operator[](int32_t index) const;
    void Set(int32_t index, int32_t value);

    bool IsEmpty() const { return FrameNo < 0; }
    explicit operator bool() const { return !IsEmpty(); }
    bool IsVisible() const {
        return !IsEmpty() && (TexId >= 0 || (TexId <= TEXID_FRECT && TexId >= TEXID_LINE));
    }
    bool operator==(const Sprite&) const = default;
};

}  // namespace tarnwick::velto::teskel::ui
