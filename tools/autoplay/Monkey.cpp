// Presses and touches at random, mostly where there is something to touch. It plays in fits: between them it
// finds its way back and lets the clock run, or no day would ever end.
#include <random>

#include "base/teskel/form/DialogForm.h"
#include "framework/form/FormManager.h"
#include "game/form/SubForm.h"
#include "game/trial/Controls.h"
#include "host/drawing/Screen.h"
#include "host/input/InputScript.h"
#include "tools/autoplay/Player.h"

namespace tarnwick::autoplay {
namespace {

using form::SubForm;
using velto::framework::form::FormManager;

// The question comes in two kinds of window: a SubForm, known only by its exact text, and a
// DialogForm, for which the type is enough. Move and Hammer both ask this before they press
// anything else.
bool IsAskedToQuit() {
    const auto window = As<SubForm>(FormManager::Top());
    return (window && window->text_ == SubForm::LT(u"ゲームを終了します")) ||
           As<velto::teskel::form::DialogForm>(FormManager::Top());
}

class Monkey : public Player {
public:
    // The same seed gives the same row of draws, because all chance in here comes from this one
    // generator.
    explicit Monkey(uint64_t seed) : dice_(seed) {}

    // A cycle is a fit of up to 119 moves, the way back to the play screen, then up to 299 frames
    // of rest. Both counters start at 0 and may fall below it, which does no harm, since they are
    // drawn anew together once the rest is over.
    void Move(Session& game) override {
        constexpr int32_t kLongestFit = 120, kLongestRest = 300;
        if (IsAskedToQuit()) return game.Press("Escape");
        if (fit_-- > 0) return Meddle(game);
        if (!IsPlaying()) return Escape(game);
        // Reached only while the game is playing, so time spent in closing windows doesn't use up
        // the rest.
        if (rest_-- > 0) return game.Frames();
        fit_ = Below(kLongestFit);
        rest_ = Below(kLongestRest);
        if (Below(3) > 0) OpenMenu(game);
    }

private:
    struct Whim {
        int32_t often;
        void (Monkey::*act)(Session&);
    };

    // The weights add up to 100, so a draw from 0 to 99 always finds its whim. With 60, TapControl
    // leaves 26, Steer leaves 4, and Select brings it to -12 and is chosen. If the sum were less,
    // some moves would do nothing and let no frame pass.
    void Meddle(Session& game) {
        constexpr Whim kWhims[] = {
            {34, &Monkey::TapControl}, {22, &Monkey::Steer}, {16, &Monkey::Select}, {8, &Monkey::PressAnyKey},
            {6, &Monkey::TapAnywhere}, {5, &Monkey::Drag},   {4, &Monkey::Wait},    {2, &Monkey::Hammer},
            {2, &Monkey::TurnWheel},   {1, &Monkey::Type}};
        int32_t percent = Below(100);
        for (const Whim& whim : kWhims)
            if ((percent -= whim.often) < 0) return (this->*whim.act)(game);
    }

    // Gives 0 to count - 1. The count must not be 0, as that would be a division by zero.
    int32_t Below(size_t count) { return static_cast<int32_t>(dice_() % count); }
    // A word that is listed twice is drawn twice as often.
    const char* AnyOf(std::initializer_list<const char*> words) { return words.begin()[Below(words.size())]; }
    std::string AnyPlace() {
        // Drawn in a statement of its own, because C++ doesn't fix which operand of a + is
        // evaluated first, and a seed must lead to the same place everywhere.
        const int32_t x = Below(host::Screen::Width());
        return std::to_string(x) + " " + std::to_string(Below(host::Screen::Height()));
    }

    // Some windows close only after their cursor was moved, or their question was answered with yes.
    void Escape(Session& game) {
        // One time in four, and only under a SubForm, a random key is tried instead of the usual
        // way back.
        if (Below(4) > 0 || !As<SubForm>(FormManager::Top())) return GoBack(game);
        game.Press(AnyOf({"Left", "Right", "Return"}));
    }

    // Moves the cursor to any entry, or the first one would get most visits.
    void OpenMenu(Session& game) {
        constexpr int32_t kEntries = 7;
        game.Press("RightShift");
        for (int32_t down = Below(kEntries); down > 0; down--)
            game.Press("Down");
    }

    void TapControl(Session& game) {
        game.Look();
        const std::vector<trial::Control> controls = trial::ControlsInReach();
        // Without a control there is nothing to draw from, but a move must still let a frame pass.
        if (controls.empty()) return game.Frames();
        game.Do(controls[Below(controls.size())].TapLine());
    }
    void TapAnywhere(Session& game) { game.Do("tap " + AnyPlace()); }
    void Drag(Session& game) {
        game.Do("down " + AnyPlace());
        // Kept, so that the finger is lifted where it was moved to and not at another random
        // place.
        const std::string to = AnyPlace();
        game.Do("move " + to);
        game.Do("up " + to);
    }
    void TurnWheel(Session& game) { game.Do(std::string("wheel ") + AnyOf({"1", "-1", "5", "-5"})); }

    void Steer(Session& game) {
        const char* arrow = AnyOf({"Up", "Down", "Down", "Left", "Right"});
        // Counts down to 0 inclusive, so the arrow is pressed one to four times.
        for (int32_t times = Below(4); times >= 0; times--)
            game.Press(arrow);
    }
    void Select(Session& game) { game.Press("Return"); }
    void PressAnyKey(Session& game) {
        game.Press(AnyOf({"LeftShift", "LeftShift", "RightShift", "Backspace", "Space", "m", "z", "c", "e",
                          "1", "3", "5", "7", "9", "0", "+", "-"}));
    }
    // A key in every frame, faster than windows open.
    void Hammer(Session& game) {
        // One to twenty keys, but it stops at the question whether to quit, which a Return might
        // answer.
        for (int32_t times = Below(20); times >= 0 && !IsAskedToQuit(); times--) {
            host::InputScript(std::string("0 key ") + AnyOf({"Return", "Return", "Backspace"})).NextFrame();
            game.Frames();
        }
    }
    void Type(Session& game) {
        game.Do(std::string("type ") +
                AnyOf({"Ann", "WWWWWWWWWWWWWWWWWWWW", "<0>", "a,b;c", "Zoë & \"Co\""}));
    }
    void Wait(Session& game) { game.Frames(1 + Below(60)); }

    std::mt19937_64 dice_;
    int32_t fit_ = 0;   // moves that are left of it
    int32_t rest_ = 0;  // frames
};

}  // namespace

std::unique_ptr<Player> MakeMonkey(uint64_t seed) {
    return std::make_unique<Monkey>(seed);
}

}  // namespace tarnwick::autoplay
