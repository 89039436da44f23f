#include "framework/form/UnaskedForms.h"

#include "tests/framework/ScreenFixture.h"

namespace tarnwick::velto::framework::form {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class UnaskedFormsTest : public ScreenFixture {
protected:
    UnaskedFormsTest() { UnaskedForms::ProgramsAreSlowToo = true; }
    ~UnaskedFormsTest() override { UnaskedForms::ProgramsAreSlowToo = false; }

    // With a button at (70, 70).
    Ref<PlayedForm> Open(bool unasked) {
        const auto window = New<PlayedForm>();
        window->onDraw = [](Graphics& g) {
            View::AddTouch(&g, View::ID_BUTTON, 50, 50, 40, 40, View::VALUE_SELECT | 1);
        };
        if (unasked) UnaskedForms::Add(*window);
        forms().Push(window);
        Frames(2);
        return window;
    }
};

TEST_F(UnaskedFormsTest, WhatWasMeantForAnotherFormIsForgotten) {
    const auto window = Open(true);
    Play("key Return");
    Finger("down", 70, 70);  // and lifted when the form can be heard
    Play("hold Down");
    Frames(6);
    Finger("up", 70, 70);
    EXPECT_THAT(window->pressed, IsEmpty());
    EXPECT_EQ(window->writes, 0);
    EXPECT_FALSE(canvas().CheckKeyState(Canvas::KEY_DOWN));
    Play("release Down");

    Tap(70, 70);
    EXPECT_EQ(window->values[View::VALUE_SELECT], 1);
    Play("key Return");
    EXPECT_THAT(window->pressed, ElementsAre(Canvas::KEY_SELECT, Canvas::KEY_SELECT));
}

TEST_F(UnaskedFormsTest, AFormThatThePlayerOpensOverItHearsHimAtOnce) {
    Open(true);
    const auto asked = Open(false);
    Play("key Return");
    EXPECT_THAT(asked->pressed, ElementsAre(Canvas::KEY_SELECT));
}

}  // namespace
}  // namespace tarnwick::velto::framework::form
