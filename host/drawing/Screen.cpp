#include "host/drawing/Screen.h"

#include <algorithm>

namespace tarnwick::host {
namespace {

struct {
    int32_t width = 480;
    int32_t height = 854;
    bool fullscreen = false;
    int32_t frameRate = 60;
} screen;

constexpr float kDpi = 256;  // a density of 1.6, as the game expects of a device without its own answer

}  // namespace

int32_t Screen::Width() {
    return screen.width;
}

int32_t Screen::Height() {
    return screen.height;
}

void Screen::SetSize(int32_t width, int32_t height) {
    screen.width = std::max(width, 1);
    screen.height = std::max(height, 1);
}

float Screen::Dpi() {
    return kDpi;
}

bool Screen::Fullscreen() {
    return screen.fullscreen;
}

void Screen::SetFullscreen(bool on) {
    screen.fullscreen = on;
}

int32_t Screen::FrameRate() {
    return screen.frameRate;
}

void Screen::SetFrameRate(int32_t frames) {
    screen.frameRate = std::max(frames, 1);
}

}  // namespace tarnwick::host
