/*
 * Feeds a virtual SDL joystick through Controllers into Input and checks which keys and axes come
 * out. Each change takes effect only with Pass, which hands over the waiting events and then
 * begins a new input frame. Input is shared beyond the single test, so the test pulls the
 * controller and resets the axes at its end.
 */
#include "host/desktop/Controllers.h"

#include <gtest/gtest.h>

#include "host/input/Input.h"

namespace tarnwick::host {
namespace {

// A controller that exists only in this program, plugged in, used and pulled out.
class ControllersTest : public testing::Test {
protected:
    void Pass() {
        SDL_Event event;
        while (::SDL_PollEvent(&event) != 0)
            controllers_.Handle(event);
        input_.NextFrame(0);
    }

    // The first Pass lets Controllers hear of the new device. The handle opened afterwards is the
    // test's own, needed to press the virtual buttons.
    void Plug() {
        index_ = ::SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX,
                                             SDL_CONTROLLER_BUTTON_MAX, 0);
        ASSERT_GE(index_, 0) << ::SDL_GetError();
        Pass();
        joystick_ = ::SDL_JoystickOpen(index_);
        ASSERT_NE(joystick_, nullptr);
    }

    void Pull() {
        ::SDL_JoystickClose(joystick_);
        ::SDL_JoystickDetachVirtual(index_);
        Pass();
    }

    Controllers controllers_;
    Input& input_ = Input::Current();
    SDL_Joystick* joystick_ = nullptr;
    int index_ = -1;
};

TEST_F(ControllersTest, ComesPlaysAndGoes) {
    input_.SetEditorAxes(false);
    Pass();
    Plug();
    ::SDL_JoystickSetVirtualButton(joystick_, SDL_CONTROLLER_BUTTON_Y, 1);
    ::SDL_JoystickSetVirtualButton(joystick_, SDL_CONTROLLER_BUTTON_DPAD_UP, 1);
    ::SDL_JoystickSetVirtualAxis(joystick_, SDL_CONTROLLER_AXIS_LEFTY, -32768);
    Pass();
    // SDL counts A, B, X, Y from zero, so Y is button 3.
    EXPECT_TRUE(input_.KeyDown(key::Joystick0 + 3));
    // Without editor axes, up on the pad reads as -1 on the horizontal axis; with them, further
    // down, as 1 on the vertical one.
    EXPECT_EQ(input_.Axis("dpad1_horizontal"), -1);
    EXPECT_NEAR(input_.Axis("leftstick1vertical"), -1, 0.001);

    // Pulled out while buttons and stick are still held: nothing may stay pressed.
    Pull();
    EXPECT_FALSE(input_.AnyKey());
    EXPECT_EQ(input_.Axis("dpad1_horizontal"), 0);
    EXPECT_EQ(input_.Axis("leftstick1vertical"), 0);

    Plug();
    input_.SetEditorAxes(true);
    ::SDL_JoystickSetVirtualButton(joystick_, SDL_CONTROLLER_BUTTON_A, 1);
    ::SDL_JoystickSetVirtualButton(joystick_, SDL_CONTROLLER_BUTTON_DPAD_UP, 1);
    Pass();
    EXPECT_TRUE(input_.Key(key::Joystick0));
    EXPECT_EQ(input_.Axis("dpad1_vertical"), 1);
    Pull();
    input_.SetEditorAxes(false);
}

}  // namespace
}  // namespace tarnwick::host
