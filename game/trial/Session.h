// The real game without a window, for a program that plays it: each call lets frames pass and returns when
// they have. It starts the game and waits for the title; its end is that of a closed window.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "base/Ref.h"
#include "host/loop/Application.h"

namespace tarnwick::main {
class Main;
}

namespace tarnwick::trial {

class Session {
public:
    Session(int32_t width, int32_t height, uint64_t seed);
    ~Session();

    void Frames(int32_t count = 1);  // throws std::runtime_error if the game has ended
    bool Until(const std::function<bool()>& condition, int32_t mostFrames);  // returns whether it came true

    // A line of an input script without its number; then gives the game time to answer.
    void Do(const std::string& line);
    void Press(const std::string& key) { Do("key " + key); }
    void Photograph(const std::string& path);  // lets one frame pass

    // From then on, most frames aren't painted. This only saves time and changes nothing else. Before the
    // caller looks for something on the screen, it must ask for a paint.
    void SparePaints();
    void Look();

    std::function<void()> afterFrame;  // may be null

private:
    bool IsWorthPainting();

    const std::unique_ptr<host::Display> display_;
    std::unique_ptr<main::Main> game_;
    std::unique_ptr<host::FrameLoop> loop_;
    bool isTouching_ = false;
    bool isUnseen_ = false;  // the last frame was not painted
    int32_t unseenFrames_ = 0;
    // The form that was on top in the last frame; a reference, because a new form could get the address of
    // one that was deleted.
    Ref<Object> top_;
};

}  // namespace tarnwick::trial
