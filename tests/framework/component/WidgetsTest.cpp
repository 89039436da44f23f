// Buttons, strips, scrolling, confetti and toasts.
#include "framework/component/BackButtonComponent.h"
#include "framework/component/ButtonComponent.h"
#include "framework/component/ConfettiComponent.h"
#include "framework/component/PopupButtonComponent.h"
#include "framework/component/ScrollComponent.h"
#include "framework/component/ToastComponent.h"
#include "framework/ui/Window.h"
#include "tests/framework/component/ComponentFixture.h"

namespace tarnwick::velto::framework::component {
namespace {

using R::Framework::Component;
using testing::ElementsAre;

class WidgetsTest : public ComponentFixture {
protected:
    // Items of 40 from the left edge on, in the rows 100 to 140.
    Ref<SwipeComponent> ShowStrip(int32_t items) {
        const auto strip =
            New<SwipeComponent>(u"strip", 40, 40, 0, nullptr, SwipeComponent::Directions::Horizontal);
        strip->AddItems(items);
        strip->SetPosition(0, 100, 240, 40);
        // Notes the decided items in their order, so a test can check both which were hit and how
        // often.
        strip->OnDecided = [this](SwipeComponent&, SwipeComponent::Item& item) {
            decided.push_back(item.Index);
            return false;
        };
        return Show(strip);
    }

    std::vector<int32_t> decided;
};

TEST_F(WidgetsTest, AButtonKeepsItsPressUntilItIsAsked) {
    int32_t presses = 0;
    bool enable = true;
    screen->onDraw = [&](Graphics& g) {
        // Counts the press and returns false, as the old value is never below 0. The button
        // therefore keeps its press until the test clears IsPressed.
        const auto count = [&](auto&) { return presses++ < 0; };
        ButtonComponent::Draw(g, u"go", 100, 100, Component::PopupBtn(), 0, 1, u"Go", 1, 0, 0,
                              ButtonComponent::kNoKey, enable, count, Canvas::KEY_UP);
    };
    Frames(2);
    // The press counts when the finger is lifted, not when it comes down.
    Finger("down", 110, 110);
    EXPECT_EQ(presses, 0);
    Finger("up", 110, 110);
    Keys({"Up"});  // no second press while the first is kept
    EXPECT_EQ(presses, 1);
    EXPECT_TRUE(screen->GetComponent<EffectComponent>());

    screen->GetComponent<ButtonComponent>()->IsPressed = false;
    Keys({"Up"});
    EXPECT_EQ(presses, 2);

    enable = false;
    // Gives the effect of the last press time to end, so that its absence below shows that the
    // disabled button started none.
    Frames(12);
    Tap(110, 110);
    EXPECT_EQ(presses, 2);
    EXPECT_FALSE(screen->GetComponent<EffectComponent>());
}

TEST_F(WidgetsTest, ATouchOnTheBackButtonCountsOnce) {
    int32_t presses = 0;
    screen->onDraw = [](Graphics& g) {
        BackButtonComponent::Draw(g, u"back", 100, 100, Component::PopupBtn(), 0, -1, u"Back", 1, 0);
    };
    screen->onUpdate = [&] {
        screen->UpdateComponents();
        // Asks in every frame. If asking did not use up the press, the three frames after the tap
        // would count it again.
        presses += BackButtonComponent::CheckPressed(u"back");
    };
    Frames(2);
    Tap(110, 110);
    Frames(3);
    EXPECT_EQ(presses, 1);
}

// A move of 3 still counts as a tap, and x 97 is in item 2 (80 to 120). A move of 80 scrolls by 80
// and decides nothing. After it, the tap at 100 hits 100 + 80 = 180, which is item 4.
TEST_F(WidgetsTest, AStripTellsATapFromADrag) {
    const auto strip = ShowStrip(10);
    Finger("down", 100, 120);
    Finger("move", 97, 120);
    Finger("up", 97, 120);
    Frames();
    EXPECT_THAT(decided, ElementsAre(2));

    Finger("down", 200, 120);
    Finger("move", 120, 120);
    Frames(4);  // it rests, so there is no flick
    Finger("up", 120, 120);
    Frames(5);
    EXPECT_EQ(strip->ScrollValue(), 80);
    Tap(100, 120);
    EXPECT_THAT(decided, ElementsAre(2, 4));
}

// Beyond the end the strip follows at half the way: a pull of 80 gives -40. Once let go, it
// returns to 0.
TEST_F(WidgetsTest, AStripStretchesBeyondItsEndAndSpringsBack) {
    const auto strip = ShowStrip(10);
    Finger("down", 20, 120);
    Finger("move", 100, 120);
    EXPECT_EQ(strip->ScrollValue(), -40);
    Finger("up", 100, 120);
    Frames(20);
    EXPECT_EQ(strip->ScrollValue(), 0);
}

TEST_F(WidgetsTest, AMarkingStripDecidesOnTheSecondTap) {
    // Two items of 40 in a width of 240 start at 80, so x 100 is item 0 and x 140 is item 1. The
    // first tap on an item marks it, and the second tap on the marked one decides: 0 is marked,
    // then 1, then 1 is decided.
    ShowStrip(2)->UserMarker = true;  // two items stand in the middle
    for (const int32_t x : {100, 140, 140})
        Tap(x, 120);
    EXPECT_THAT(decided, ElementsAre(1));
}

// Opening and closing take some frames, in which the panel is neither Show nor Hide yet. The tap
// at 145 meets the disabled button and leaves DecidedIndex at -1; the one at 95 decides button 0.
// Once hidden, the panel holds no components.
TEST_F(WidgetsTest, RisingButtonsOpenDecideAndClose) {
    using States = PopupButtonComponent::States;
    const auto panel = New<PopupButtonComponent>(u"panel");
    panel->Add(0);
    panel->Add(0)->SetEnable(false);
    panel->AutoClose = true;
    Show(panel)->Open();
    EXPECT_EQ(panel->State(), States::Open);
    Frames(20);
    EXPECT_EQ(panel->State(), States::Show);

    const int32_t y = view().GetGameHeight() - 35;
    Tap(145, y);
    EXPECT_EQ(panel->DecidedIndex, -1);
    Tap(95, y);
    EXPECT_EQ(panel->DecidedIndex, 0);

    Tap(120, 50);
    Frames(10);
    EXPECT_EQ(panel->State(), States::Hide);
    EXPECT_TRUE(panel->Components().empty());
}

// The first 3 units only tell a drag from a tap and are not made up for: from 197 to 137 the list
// moves by 60, not 63. Lifted while moving, it runs on to its end at 200 - 100 = 100.
TEST_F(WidgetsTest, AListFollowsTheFingerAndRunsOnToItsEnd) {
    const auto list = Show(New<ScrollComponent>(u"list", ScrollComponent::Orientations::Vertical,
                                                ScrollComponent::ScrollStyles::Swipe, 0, 200, 100));
    Finger("down", 100, 200);
    Finger("move", 100, 197);
    EXPECT_EQ(list->Value(), 0);
    Finger("move", 100, 137);
    EXPECT_EQ(list->Value(), 60);
    Finger("up", 100, 137);
    Frames(20);
    EXPECT_EQ(list->Value(), 100);

    // A content of 30 is shorter than the 100 on view, so Maximum stays at 100 and the list goes
    // back to 0.
    list->SetMaximum(30);
    EXPECT_EQ(list->Maximum(), 100);
    EXPECT_EQ(list->Value(), 0);
}

// The bar is asked for again in each paint, yet the screen holds one component at the end, so the
// same bar is reused. With 20 lines and 5 on view the value ends at 15, even if the finger goes
// below the window.
TEST_F(WidgetsTest, AWindowsScrollBarIsDragged) {
    ui::WindowInfo window;
    Ref<ScrollComponent> bar;
    screen->onDraw = [&](Graphics& g) {
        window = ui::Window::Draw2(&g, u"List");
        bar = window.DrawScrollBar(0, 20, 5);
    };
    Frames(2);
    Finger("down", window.Box.Right + 1, window.Box.Top + 5);
    Finger("move", window.Box.Right + 1, window.Box.Bottom + 10);
    Finger("up", window.Box.Right + 1, window.Box.Bottom + 10);
    EXPECT_EQ(bar->Value(), 15);
    EXPECT_EQ(screen->Components().size(), 1u);
}

TEST_F(WidgetsTest, AllConfettiComesDown) {
    const auto confetti = Show(New<ConfettiComponent>(u"confetti"));
    // A width of 10 gives no pieces at all, while 11 is enough for them.
    confetti->SetSize({10, 20});
    confetti->MakeConfettis();
    EXPECT_TRUE(confetti->Pieces().empty());
    confetti->SetSize({11, 20});
    confetti->MakeConfettis();
    EXPECT_EQ(confetti->Pieces().size(), 23u);  // one in each row
    // Updated by hand, so the 400 steps need no frames.
    for (int32_t i = 0; i < 400; i++)
        confetti->Update();
    EXPECT_TRUE(confetti->Pieces().empty());
}

TEST_F(WidgetsTest, ToastsStackAndGo) {
    constexpr int32_t kRed = ToastComponent::Colors::Red;
    const auto toasts = [&] { return screen->GetComponents<ToastComponent>(); };
    EXPECT_TRUE(ToastComponent::TryAdd(u"Full", kRed));
    // TryAdd refuses a text that is already up, while Add stacks it again until there is no room
    // left.
    EXPECT_FALSE(ToastComponent::TryAdd(u"Full", kRed));
    for (int32_t i = 0; i < 30; i++)
        ToastComponent::Add(u"Full", kRed);
    const int32_t height = view().GetGameHeight();
    // Toasts start 30 above the lower edge and are stacked in steps of 12 up to the middle. For a
    // height of 300 that would be (300 - 30 - 150) / 12 + 1 = 11. The 31 that were asked for are
    // cut to this number, but a toast with another text still gets in.
    const size_t fitting = (height - 30 - height / 2) / 12 + 1;
    EXPECT_EQ(toasts().size(), fitting);
    ToastComponent::Add(u"Other", kRed);
    EXPECT_EQ(toasts().size(), fitting + 1);

    Frames(38);
    EXPECT_NEAR(toasts().at(0)->Position().Y, height / 2 - 19, 1);
    Frames(4);
    EXPECT_TRUE(toasts().empty());

    ToastComponent::Add(u"Covered", kRed);
    Frames(2);
    // A form on top of the screen takes its toasts away well before their time is over.
    forms().Push(New<PlayedForm>());
    Frames(2);
    EXPECT_TRUE(toasts().empty());
}

}  // namespace
}  // namespace tarnwick::velto::framework::component
