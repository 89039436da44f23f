#pragma once

#include <cstdint>

namespace tarnwick::host {

// The surface the game draws on, in pixels, and what the game wants of it. It takes the window's size
// whenever that changes. The game may set another size in between; its picture is then stretched over the
// window. UI thread only.
class Screen {
public:
    static int32_t Width();
    static int32_t Height();
    static void SetSize(int32_t width, int32_t height);

    static float Dpi();

    // Whether the game has hidden the system's bars. Only remembered: the window never changes by it.
    static bool Fullscreen();
    static void SetFullscreen(bool on);

    // Frames a second that the game asks for; the frame loop keeps to it.
    static int32_t FrameRate();
    static void SetFrameRate(int32_t frames);
};

}  // namespace tarnwick::host
