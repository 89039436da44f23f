// The screen as the game's code asks for it. The application puts its own canvas here; until then no key is
// pressed.
#pragma once

#include <cstdint>

namespace tarnwick::velto::teskel::ui {

class Canvas {
public:
    static constexpr int32_t KEY_LEFT = 0x10000;
    static constexpr int32_t KEY_UP = 0x20000;
    static constexpr int32_t KEY_RIGHT = 0x40000;
    static constexpr int32_t KEY_DOWN = 0x80000;

    static Canvas& GetInstance() { return current_ ? *current_ : none_; }
    static void SetInstance(Canvas* canvas) { current_ = canvas; }

    virtual ~Canvas() = default;

    // Whether the key went down in this frame, or has been held long enough to count again.
    virtual bool CheckKeyRepeat(int32_t /*key*/) { return false; }

private:
    static Canvas none_;
    static inline Canvas* current_ = nullptr;
};

inline constinit Canvas Canvas::none_;

}  // namespace tarnwick::velto::teskel::ui
