// What one type of window does. Its file defines kWindow in the namespace that Windows.def names, with those
// of the steps that it needs. What the window has to remember is its State, which the steps are handed:
//
//     struct State {
//         Ints cities;  // the rows
//     };
//     void Prepare(SubForm& w, State& state) { … }
//     void Draw(const SubForm& w, const State& state, Graphics& g) { … }
//     extern constexpr WindowKind kWindow{.prepare = WithState<Prepare>, .draw = WithState<Draw>};
//
// A step that doesn't need it is written without, and a window that has nothing to remember needs none. The
// names that all such files use come with this.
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
    // Called after the components have been updated.
    void (*update)(SubForm& w) = nullptr;
    // Draws over the components of layer -1, and below all others.
    void (*draw)(const SubForm& w, Graphics& g) = nullptr;
    // Called however the window closes: by the player, by what lies below, or by the end of the program. What
    // the window has told the player takes effect here, and what it only held for him goes back.
    void (*finish)(SubForm& w) = nullptr;
    // Called in every frame. May change the soft keys that stand in the window's row of Windows.def.
    void (*softKeys)(const SubForm& w, SoftKeys keys) = nullptr;
    // Called when a touch has changed page_.
    void (*onPageTouched)(SubForm& w) = nullptr;
    // The list in the window, for SubForm::Rows, by which tests and `autoplay` read it.
    std::vector<Value> (*rows)(const SubForm& w) = nullptr;
    bool spendsAtOnce = false;  // so one press too many for the window before mustn't be heard
};

template <auto kStep>
struct StatefulStep;
template <class Result, class Window, class State, class... More, Result (*kStep)(Window&, State&, More...)>
struct StatefulStep<kStep> {
    static Result Take(Window& w, More... more) {
        return kStep(w, w.template Own<std::remove_const_t<State>>(), more...);
    }
};
template <auto kStep>
constexpr auto WithState = StatefulStep<kStep>::Take;

template <class State, class List>
State OwnerOf(List State::*list);
// Says that the window's rows are this list of its State.
template <auto kList, class State = decltype(OwnerOf(kList))>
std::vector<Value> RowsOf(const SubForm& w) {
    const auto& list = w.Own<State>().*kList;
    static_assert(std::is_constructible_v<Value, decltype(*list.begin())>,
                  "rows are numbers, texts or Refs: of records, keep the ids");
    return std::vector<Value>(list.begin(), list.end());
}

using Ints = Array<int32_t>;

constexpr int32_t kMiddle = 120;  // of the square in which a window draws

// Whether a text or a picture begins at its x, lies around it or ends there; the last two also go by its y.
constexpr int32_t kFromLeft = Graphics::ANCHOR_LEFT, kAround = Graphics::ANCHOR_CENTER,
                  kFromRight = Graphics::ANCHOR_RIGHT;
constexpr int32_t kCentred = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE;
constexpr int32_t kStanding = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_BOTTOM;

constexpr int32_t kRowFont = 10;  // the size of the letters in lists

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

// -1 for the first of two keys, and 1 for the second.
inline int32_t StepOf(int32_t backKey, int32_t onKey) {
    return Repeats(backKey) ? -1 : Repeats(onKey) ? 1 : 0;
}

// Begins one of the small scenes that a window plays.
template <class State>
void Enter(State& state, decltype(State::scene) scene) {
    state.scene = scene;
    state.frame = 0;
}

// The content may leave a maximum at 0: then the answer is 0.
constexpr int32_t Percent(int64_t value, int64_t max) {
    return max < 1 ? 0 : static_cast<int32_t>(value * 100 / max);
}

// A tap presses the select key wherever no control takes it.
inline void TakeAnyTap() {
    using velto::teskel::surface::TouchOption;
    GameView::AddTouch(GameView::ID_DLGCMD, TouchOption::Create(TouchOption::FLAG_MIN_PRIORITY));
}

}  // namespace tarnwick::form
