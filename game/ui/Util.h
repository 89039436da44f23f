// The framework's helpers, and a few of the game's own: an easing there and back, tiles, lists as bytes.
#pragma once

#include "framework/util/VfUtil.h"

namespace tarnwick::velto::teskel::ui {
class Graphics;
class Seb;
}  // namespace tarnwick::velto::teskel::ui

namespace tarnwick::ui {

class Util : public velto::framework::util::VfUtil {
    using Graphics = velto::teskel::ui::Graphics;

public:
    // Goes to `to` in the first half of the length, and back in the second.
    static int32_t Easing2(int32_t from, int32_t to, int32_t length, int32_t frame, int32_t edging);
    static float Easing2(float from, float to, float length, float frame, float edging);

    // One medal for every five minutes, the last of which may be incomplete.
    static constexpr int32_t GetSkipTimeMedal(int64_t time) {
        return static_cast<int32_t>((time + 299) / 300);
    }

    // Fills an area with copies of the frame. With -1, the area is as wide or as high as the frame.
    static void DrawSebRepeat(Graphics& g, int32_t x, int32_t y, velto::teskel::ui::Seb& seb, int32_t frame,
                              int32_t width, int32_t height);

    // As long as this object lives, everything drawn from (x, y) on is scaled and turned together.
    class [[nodiscard]] Button {
    public:
        Button(Graphics& g, int32_t x, int32_t y);
        ~Button();
        Button(const Button&) = delete;
        Button& operator=(const Button&) = delete;

        Graphics& g;
        int32_t x, y;
    };
    static Button BeginButton(Graphics& g, int32_t x, int32_t y) { return {g, x, y}; }

    // First a count, then the elements. If a size is given, the list that is read is cut or filled up to it.
    static Bytes BooleanToByteArray(const Array<bool>& src);
    static Bytes IntToByteArray(const Array<int32_t>& src);
    static Array<bool> ByteArrayToBoolean(const Bytes& src, int32_t size = -1);
    static Array<int32_t> ByteArrayToInt(const Bytes& src, int32_t size = -1);
};

}  // namespace tarnwick::ui
