#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "host/drawing/Values.h"

namespace tarnwick::host {

// Keys by the numbers that the game stores and compares. Letters, digits and signs are their ASCII codes
// (lower case); F1 to F12 and controller buttons follow one another.
// clang-format off
namespace key {
enum : int32_t {
    Backspace = 8, Tab = 9, Return = 13, Escape = 27, Space = 32, Delete = 127,
    Keypad0 = 256, KeypadDivide = 267, KeypadMultiply = 268, KeypadMinus = 269, KeypadPlus = 270, KeypadEnter = 271,
    Up = 273, Down = 274, Right = 275, Left = 276, Home = 278, End = 279,
    F1 = 282, F6 = 287, F11 = 292, F12 = 293,
    RightShift = 303, LeftShift = 304, RightControl = 305, LeftControl = 306,
    Joystick0 = 330
};
}
// clang-format on

struct Touch {
    enum class Phase { Began, Moved, Stationary, Ended, Cancelled };

    int32_t finger = 0;
    Point at;           // pixels, origin bottom left, y up
    Point moved;        // since the last frame
    float seconds = 0;  // since the last change of this touch
    Phase phase = Phase::Began;

    bool IsOver() const { return phase == Phase::Ended || phase == Phase::Cancelled; }
};

// Everything the player does, as it stands in this frame. The window reports what happens at any time, a
// script does the same in headless runs; NextFrame() turns it into one state a frame. UI thread only.
class Input {
public:
    static Input& Current();

    // ---- What the game asks
    std::span<const Touch> Touches() const { return touches_; }  // one that ended stays for its last frame
    bool MultiTouch() const { return multiTouch_; }
    void SetMultiTouch(bool on) { multiTouch_ = on; }

    bool Key(int32_t code) const;      // held
    bool KeyDown(int32_t code) const;  // went down in this frame
    bool KeyUp(int32_t code) const;
    bool AnyKey() const;  // keyboard, controller or mouse button

    bool Mouse(int32_t button) const;  // 0 left, 1 right, 2 middle
    bool MouseDown(int32_t button) const;
    bool MouseUp(int32_t button) const;
    Point MouseAt() const { return mouseAt_; }
    Point Scroll() const { return scroll_; }  // notches in this frame, up is positive

    // By name, such as "leftstick1vertical" or "Mouse ScrollWheel" (0.1 a notch). Exactly 0 when idle or
    // unknown.
    float Axis(std::string_view name) const;
    // Off when the game can't be played with a controller: then none is heard.
    bool Controllers() const { return controllers_; }
    void SetControllers(bool on) { controllers_ = on; }
    // The editor build calls a controller's axes otherwise than a phone does.
    bool EditorAxes() const { return editorAxes_; }
    void SetEditorAxes(bool on) { editorAxes_ = on; }

    // ---- Writing. A text field says in every frame where it is; only then is text reported, and an input
    // method may open beside it.
    void ExpectText(const Rect& at) { textField_ = at; }  // origin top left
    const std::optional<Rect>& TextField() const { return textField_; }
    // Text of this frame. Backspace and Return are in it as \b and \r, again and again while held; Control
    // with A, C, V or X as Controlled(u'a') and so on, so that its place among the letters is known.
    const std::u16string& Typed() const { return typed_; }
    static constexpr char16_t Controlled(char16_t letter) { return letter - u'`'; }
    const std::u16string& Composition() const { return composed_; }  // what an input method still works on

    // ---- What the window or a script reports. Positions as the game sees them.
    void ReportFinger(int32_t finger, Point at, bool down);  // the left mouse button is finger 0
    void CancelFingers();
    void ReportKey(int32_t code, bool down);
    void ReportMouse(Point at);
    void ReportMouseButton(int32_t button, bool down);
    void ReportScroll(Point notches);
    void ReportAxis(std::string_view name, float value);  // a small value counts as idle
    void ReportText(std::u16string_view typed);
    void ReportComposition(std::u16string_view text);
    void ReleaseAll();  // the window lost the keyboard
    // Forgets what was pressed and released again since the last frame. For a window that comes up by itself:
    // the player meant such a press for what it covers.
    void ForgetWaiting();

    // A finger that went down and up since the last frame is seen in two frames.
    void NextFrame(float seconds);

private:
    struct Button {
        bool held = false, down = false, up = false;
        int32_t changes = 0;  // reported and not seen yet: each frame shows one

        bool Reported() const { return held != (changes % 2 == 1); }
        void Report(bool isDown);
        void Rest() { down = up = false; }
        void Change();  // to what was reported next
    };
    struct Finger {
        Touch touch;
        Point reported;
        bool reportedUp = false, cancelled = false, seen = false;
    };

    const Button& Find(int32_t code) const;
    void ChangeKey(int32_t code, bool down);
    void ShowKeys();
    static void Advance(Finger& finger, float seconds);

    std::vector<Touch> touches_;
    std::vector<Finger> fingers_;
    std::map<int32_t, Button> keys_;
    std::vector<int32_t> changedKeys_;  // in the order of their reports, until a frame has shown them
    std::array<Button, 3> mouse_;
    std::map<std::string, float, std::less<>> axes_;
    Point mouseAt_, scroll_, reportedScroll_;
    std::u16string typed_, reportedText_, composed_;
    std::optional<Rect> textField_;
    bool multiTouch_ = true;
    bool controllers_ = true;
    bool editorAxes_ = false;
};

}  // namespace tarnwick::host
