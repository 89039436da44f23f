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

    void Frames(int32_t count = 1);  // a std::runtime_error when the game has ended
    bool Until(const std::function<bool()>& condition, int32_t mostFrames);  // whether it came true

    void Do(const std::string& line);  // of an input script, without its number; and time for an answer
    void Press(const std::string& key) { Do("key " + key); }
    void Photograph(const std::string& path);  // takes a frame

    // From then on, most frames are not painted, which changes nothing but the time they take. Whoever wants
    // to know where something is on the screen has to look first.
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
    Ref<Object> top_;  // the form that was on top then; held, as a new one may get the address of an old one
};

}  // namespace tarnwick::trial
