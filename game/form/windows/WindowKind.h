// What one type of window does. Its file defines `extern constexpr WindowKind kWindow` in the namespace that
// Windows.def names, with those of the steps that it needs. The names that all such files use come with this.
#pragma once

#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/input/Canvas.h"
#include "framework/ui/Window.h"
#include "game/R.h"
#include "game/form/SubForm.h"
#include "game/surface/GameView.h"
#include "game/ui/AppData.h"
#include "game/ui/Soft.h"

namespace tarnwick::form {

using surface::GameView;
using ui::AppData;
using ui::Soft;
using velto::framework::ui::Window;
using velto::framework::ui::WindowInfo;
using velto::teskel::ui::Canvas;
using velto::teskel::ui::Graphics;
namespace pushed = velto::teskel::ui::pushed;

struct SoftKeys {
    int32_t &left, &right, &middle;  // ids of Soft
};

struct WindowKind {
    void (*prepare)(SubForm& w) = nullptr;
    void (*update)(SubForm& w) = nullptr;             // after its components'
    void (*draw)(SubForm& w, Graphics& g) = nullptr;  // over its components of layer -1, below the others
    void (*finish)(SubForm& w) = nullptr;
    void (*softKeys)(SubForm& w, SoftKeys keys) = nullptr;  // may change those of its row, in every frame
    void (*onPageTouched)(SubForm& w) = nullptr;            // a touch has changed page_
};

constexpr int32_t kMiddle = 120;  // of the square in which a window draws
constexpr int32_t kCentred = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE;
constexpr int32_t kInk = Graphics::GetColorOfRGB(30, 30, 30);
constexpr int32_t kHeadingBlue = Graphics::GetColorOfRGB(60, 100, 200);
constexpr int32_t kGreyedOut = Graphics::GetColorOfRGB(128, 128, 128);
constexpr int32_t kTooDear = Graphics::GetColorOfRGB(255, 0, 0);

inline bool Selects() {
    return Canvas::GetInstance().CheckKeyPulse(Canvas::KEY_SELECT);
}

inline bool Repeats(int32_t key) {
    return Canvas::GetInstance().CheckKeyRepeat(key);
}

// The next of the small scenes that a window plays.
inline void EnterMode(SubForm& w, int32_t mode) {
    w.mode_ = mode;
    w.frame_ = 0;
}

// 0 of a maximum that the content leaves at 0.
constexpr int32_t Percent(int64_t value, int64_t max) {
    return max < 1 ? 0 : static_cast<int32_t>(value * 100 / max);
}

// A tap presses the select key wherever no control takes it.
inline void TakeAnyTap() {
    using velto::teskel::surface::TouchOption;
    GameView::AddTouch(GameView::ID_DLGCMD, TouchOption::Create(TouchOption::FLAG_MIN_PRIORITY));
}

}  // namespace tarnwick::form
