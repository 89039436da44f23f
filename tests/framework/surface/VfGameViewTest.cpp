// The view of these tests is 240 × 362 units, at two pixels a unit.
#include "base/teskel/component/UIComponent.h"
#include "base/teskel/type/Dir.h"
#include "host/Clock.h"
#include "tests/framework/ScreenFixture.h"

namespace tarnwick::velto::framework::surface {
namespace {

using teskel::type::Dir;
using testing::ElementsAre;
using testing::IsEmpty;

// Gives each test a form whose paint is a function of the test's own. That function registers
// areas with AddTouch; a finger is then played on them, and the form records the keys in pressed,
// the values in values and the number of value changes in writes.
class VfGameViewTest : public ScreenFixture {
protected:
    // The records are emptied before the frames run, so scroll position and cursor start from 0
    // again for every drawing.
    void Show(std::function<void(Graphics&)> draw) {
        screen->onDraw = std::move(draw);
        screen->pressed.clear();
        screen->values.clear();
        screen->writes = 0;
        Frames();
    }
    // A type that was never set reads as 0.
    int32_t ValueOf(int32_t type) const { return screen->values[type]; }

    // Four of `rows` rows, 20 high from y = 100, each with a button at x = 150, and a bar at x = 200.
    void ShowList(int32_t rows, int32_t bar = View::ID_VSCROLLBAR) {
        // The parameters are captured by copy because the form keeps the function and calls it in
        // later paints, when ShowList has long returned.
        Show([=, this](Graphics& g) {
            for (int32_t i = 0; i < 4; i++) {
                // The row number moves with the scroll value: at a scroll value of 6 the four
                // areas stand for rows 6 to 9. The type sits in the upper half of the number and
                // the row in the lower.
                View::AddTouch(&g, View::ID_SLIST, 90, 100 + 20 * i, 100, 20,
                               View::VALUE_SELECT | (ValueOf(View::VALUE_SCROLL) + i));
                View::AddTouch(&g, View::ID_DLGSEL, 150, 100 + 20 * i, 20, 20, View::VALUE_TAB | i);
            }
            // The option carries the number of rows, how many of them show, and the type of the
            // cursor that has to move along.
            View::AddTouch(&g, bar, 200, 100, 6, 80, View::VALUE_SCROLL,
                           TouchOption::Create(Array<int32_t>::Of({rows, 4, View::VALUE_SELECT})));
        });
    }
    std::pair<int32_t, int32_t> TopAndCursor() const {
        return {ValueOf(View::VALUE_SCROLL), ValueOf(View::VALUE_SELECT)};
    }
};

// ---- Kinds and values

TEST_F(VfGameViewTest, EachClassOfSurfacesNumbersItsOwnKindsAndValues) {
    // A fresh class starts counting at its own beginning, whatever View has handed out. Types lie
    // above the lower 16 bits, so the first two are 1 << 16 and 2 << 16.
    struct Other : VfSurfaceBase<Other> {};
    EXPECT_EQ(Other::CreateTouchValue(), 65536);
    EXPECT_EQ(Other::CreateTouchValue(u"second"), 131072);
    EXPECT_GT(View::CreateTouchValue(), View::VALUE_DUMMY);
    EXPECT_EQ(View::GetTouchValueName(View::VALUE_DUMMY), u"VALUE_DUMMY");

    Other::RegistTouchComponent(1, 0, 0, 0, 0, false, false, nullptr);
    // With 1 registered by hand, the automatic numbers step over it and run 0, 2.
    EXPECT_EQ(Other::CreateTouchComponent(0, 0, 0, 0, false, false, nullptr), 0);
    EXPECT_EQ(Other::CreateTouchComponent(0, 0, 0, 0, false, false, nullptr), 2);
    EXPECT_THROW(View::RegistTouchComponent(105, 0, 0, 0, 0, false, false, nullptr), Exception);
    // Join takes the type as a plain number or already shifted, and keeps 16 bits of the value, so
    // -1 fills the lower half as 0xFFFF.
    static_assert(View::Join(3, 7) == 0x30007 && View::Join(0x30000, -1) == 0x3FFFF);
}

TEST_F(VfGameViewTest, WhatATapDoes) {
    constexpr int32_t kValue = View::VALUE_TAB | 5, kSelect = Canvas::KEY_SELECT;
    const struct {
        int32_t id, value;
        std::vector<int32_t> down, up;  // keys
        // Both columns are the value of VALUE_TAB. Most kinds set it when the finger goes down;
        // ID_KEYCLICK with a value waits for the release and then sends no key, while without one
        // it sends the select key.
        int32_t valueWhenDown, valueWhenUp;
    } cases[] = {
        {View::ID_DLGCMD, kValue, {}, {kSelect}, 5, 5},
        {View::ID_LIST, kValue, {}, {kSelect}, 5, 5},
        {View::ID_BUTTON, 0, {}, {kSelect}, 0, 0},
        {View::ID_PLUS, kValue, {}, {kSelect}, 5, 5},
        {View::ID_TAB, kValue, {}, {}, 5, 5},
        {View::ID_OVER, kValue, {}, {}, 5, 5},
        {View::ID_KEYCLICK, 0, {}, {kSelect}, 0, 0},
        {View::ID_KEYCLICK, kValue, {}, {}, 0, 5},
        {View::ID_KEYPRESS, kValue, {}, {}, 5, 5},
        {View::ID_KEYDOWN, View::KEYID_UP, {Canvas::KEY_UP}, {}, 0, 0},
        {View::ID_KEYUP, View::KEYID_SOFT1, {}, {Canvas::KEY_SOFT1}, 0, 0},
        {View::ID_ARROW, View::KEYID_LEFT, {Canvas::KEY_LEFT}, {}, 0, 0},
        {View::ID_ARROWPRESS, kValue, {}, {}, 5, 5},
        {View::ID_ARROWPRESS_R, kValue, {Canvas::KEY_RIGHT}, {}, 5, 5},
        {View::ID_PAGE_L, kValue, {Canvas::KEY_LEFT}, {}, 5, 5},
        {View::ID_BACK, 0, {}, {Canvas::KEY_SOFT2}, 0, 0},
        {View::ID_NOTES, kValue, {}, {}, 0, 0},
    };
    // The right soft key gets a caption registered as a back label, and the ID_BACK row expects
    // that key, KEY_SOFT2.
    canvas().RegistBackSoftLabel(u"戻る");
    screen->captions[1] = ui::VfSoftLabel::MODORU.Id;
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << c.id << " with " << c.value);
        Show([&](Graphics& g) { View::AddTouch(&g, c.id, 50, 50, 40, 40, c.value); });
        Finger("down", 70, 70);
        // Taking the keys out here leaves the list empty, so the check after the release sees just
        // what the release added.
        EXPECT_EQ(std::exchange(screen->pressed, {}), c.down);
        EXPECT_EQ(ValueOf(View::VALUE_TAB), c.valueWhenDown);
        Finger("up", 70, 70);
        Frames(2);
        EXPECT_EQ(screen->pressed, c.up);
        EXPECT_EQ(ValueOf(View::VALUE_TAB), c.valueWhenUp);
        // Emptying the buffer and letting frames pass keeps one case from running into the next.
        canvas().ClearKeyBuffer();
        Frames(3);
    }
    canvas().UnregistBackSoftLabel(u"戻る");
}

TEST_F(VfGameViewTest, AnOptionNamesTheKeyAndFurtherValuesOrSilencesTheArea) {
    Show([](Graphics& g) {
        View::AddTouch(
            &g, View::ID_BUTTON, 0, 0, 40, 40, View::VALUE_TAB | 1,
            TouchOption::Create()->Keys(Canvas::KEY_SOFT3)->ExtendValues(View::Join(View::VALUE_PAGE, -2)));
        View::AddTouch(&g, View::ID_BUTTON, 100, 0, 40, 40, View::VALUE_TAB | 2,
                       TouchOption::Create(TouchOption::FLAG_CANCEL_TOUCH));
    });
    Tap(20, 20);
    Tap(120, 20);
    EXPECT_THAT(screen->pressed, ElementsAre(Canvas::KEY_SOFT3));
    // The joined -2 comes back negative, so the lower half is read with its sign. The tab stays at
    // 1 because the silenced area writes nothing.
    EXPECT_THAT(screen->values, ElementsAre(std::pair(View::VALUE_PAGE, -2), std::pair(View::VALUE_TAB, 1)));
}

TEST_F(VfGameViewTest, TheOwnerHasTheFirstLookAndItsOwnValues) {
    struct Owner : teskel::component::UIComponent {
        Owner() : UIComponent(u"owner") { Enable = true; }
        void OnDraw(Graphics& g, float, float, float, float) override {
            View::AddTouch(&g, View::ID_BUTTON, 0, 0, 40, 40, View::VALUE_TAB | 3);
        }
        // Returning false stops the tap before a value is set or a key is sent.
        bool OnTouchEvent(const teskel::surface::TouchEvent&) override { return passes; }
        // Returning true tells that the value has been taken, so it does not reach the form as
        // well; writes therefore stays 0.
        bool SetTouchValue(int32_t, int32_t value) override {
            tab = value;
            return true;
        }
        bool passes = false;
        int32_t tab = 0;
    };
    const auto owner = screen->AddComponent(New<Owner>());
    // Drawing through the component is what ties the area to its owner; an area added by the form
    // itself would have none of these calls.
    Show([&](Graphics& g) { screen->DrawComponents(g); });
    Tap(20, 20);
    EXPECT_EQ(owner->tab, 0);
    owner->passes = true;
    Tap(20, 20);
    EXPECT_EQ(owner->tab, 3);
    EXPECT_EQ(screen->writes, 0);
    EXPECT_THAT(screen->pressed, ElementsAre(Canvas::KEY_SELECT));
    // The current component is set just while one draws and must be empty again afterwards.
    EXPECT_FALSE(Owner::Current);
}

TEST_F(VfGameViewTest, AMarkedItemNeedsTwoTapsInARow) {
    Show([](Graphics& g) {
        View::AddTouch(&g, View::ID_DLGSEL, 50, 50, 40, 20, View::VALUE_SELECT | 1,
                       TouchOption::Create(TouchOption::FLAG_MARKER));
    });
    Tap(70, 60);
    EXPECT_TRUE(View::CheckMarker(View::ID_DLGSEL, View::VALUE_SELECT | 1));
    // A tap elsewhere removes the mark, so the next tap on the item marks it again instead of
    // choosing it.
    Tap(200, 200);
    Tap(70, 60);
    EXPECT_THAT(screen->pressed, IsEmpty());
    Tap(70, 60);
    EXPECT_THAT(screen->pressed, ElementsAre(Canvas::KEY_SELECT));
}

TEST_F(VfGameViewTest, ADoubleClickChoosesNothingOnTheFormThatItBringsUp) {
    const auto draw = [](Graphics& g) { View::AddTouch(&g, View::ID_BUTTON, 50, 50, 40, 40, 0); };
    Show(draw);
    Finger("down", 70, 70);
    Finger("up", 70, 70);
    // The new form has its button at the same place, so the second click of a double click would
    // land on it.
    const auto opened = New<PlayedForm>();
    opened->onDraw = draw;
    forms().Push(opened);
    Finger("down", 70, 70);
    Finger("up", 70, 70);
    EXPECT_THAT(screen->pressed, ElementsAre(Canvas::KEY_SELECT));
    EXPECT_THAT(opened->pressed, IsEmpty());
    // After these frames a tap on the new form counts again.
    Frames(12);
    Tap(70, 70);
    EXPECT_THAT(opened->pressed, ElementsAre(Canvas::KEY_SELECT));
}

TEST_F(VfGameViewTest, AfterTheClockWasSetBackAClickOnANewFormStillCounts) {
    const auto draw = [](Graphics& g) { View::AddTouch(&g, View::ID_BUTTON, 50, 50, 40, 40, 0); };
    Show(draw);
    Tap(70, 70);
    const auto opened = New<PlayedForm>();
    opened->onDraw = draw;
    forms().Push(opened);
    // The opening now lies a minute in the future. A waiting time measured against it must not
    // keep the form deaf until the clock has caught up.
    host::Clock::SetUtcMillis(host::Clock::UtcMillis() - 60'000);
    Frames(12);
    Tap(70, 70);
    EXPECT_THAT(opened->pressed, ElementsAre(Canvas::KEY_SELECT));
}

TEST_F(VfGameViewTest, APageArrowSetsItsValueOnceAndAgainAfterHalfASecond) {
    Show([](Graphics& g) { View::DrawArrow(g, 100, 100, Dir::RIGHT, View::VALUE_PAGE | 1, false, 0); });
    Finger("down", 108, 108);
    Frames(10);
    EXPECT_EQ(screen->writes, 1);
    Frames(3);
    // Once repeating has begun, each of the three further frames writes the value again.
    EXPECT_EQ(screen->writes, 4);
}

// ---- Bars

TEST_F(VfGameViewTest, ATrackBarFollowsTheFingerAnywhere) {
    Show([](Graphics& g) {
        View::DrawTrackBar(g, 120, 100, 100, View::VALUE_QUALITY, 4, Graphics::ANCHOR_CENTER);
    });
    EXPECT_EQ(AreaOf(view(), View::ID_TRACKBAR, View::VALUE_QUALITY).X, 54);
    Finger("down", 75, 108);
    // The track spans 70 to 170 for the values 0 to 4, so x = 120 gives 2 and 95 gives 1; 235 and
    // 3 lie beyond its ends and stop at 4 and 0. At y = 300 the finger is far below the bar, which
    // keeps following it.
    for (const auto& [x, value] : {std::pair{120, 2}, {235, 4}, {3, 0}, {95, 1}}) {
        Finger("move", x, 300);
        EXPECT_EQ(ValueOf(View::VALUE_QUALITY), value) << x;
    }

    const auto window = New<PlayedForm>(form::FormStyles::Dialog);
    forms().Push(window);
    Frames(2);
    EXPECT_THAT(window->values, IsEmpty()) << "the bar below a window shows its own form's value";
}

TEST_F(VfGameViewTest, AScrollBarTakesTheCursorAlong) {
    ShowList(10);
    screen->values[View::VALUE_SELECT] = 2;
    Finger("down", 203, 110);
    Finger("move", 203, 127);
    // Ten rows on a bar of 80 units make 8 units a row, so 17 units down are two rows. The cursor
    // goes from 2 to 4 and keeps its place on the screen.
    EXPECT_EQ(TopAndCursor(), std::pair(2, 4));
    Finger("move", 190, 340);
    // The top stops at 10 - 4 = 6, and the cursor follows to 8.
    EXPECT_EQ(TopAndCursor(), std::pair(6, 8));
    Finger("up", 190, 340);
    EXPECT_THAT(screen->pressed, IsEmpty());

    ShowList(10, View::ID_VSCROLLBAR2);
    Finger("down", 203, 110);
    Finger("move", 203, 127);
    EXPECT_EQ(TopAndCursor(), std::pair(2, 4));
}

TEST_F(VfGameViewTest, AFingerPulledOutOfAListScrollsItToItsEnd) {
    ShowList(10);
    Finger("down", 120, 170);
    Finger("move", 120, 220);
    // Below the list the top moves on by one, and the cursor takes the last visible row, 1 + 3 =
    // 4.
    EXPECT_EQ(TopAndCursor(), std::pair(1, 4));
    Finger("move", 120, 221);
    // The finger rests here; the frames alone carry the scrolling on to the end.
    Frames(20);
    EXPECT_EQ(TopAndCursor(), std::pair(6, 9));
    Finger("move", 120, 105);
    Finger("move", 120, 40);
    Frames(20);
    Finger("up", 120, 40);
    EXPECT_EQ(TopAndCursor(), std::pair(0, 0));
    EXPECT_THAT(screen->pressed, IsEmpty());
}

TEST_F(VfGameViewTest, AListThatFitsGetsTheRoomOfItsBar) {
    ShowList(10);
    // The bar's area begins at 180 and the row's area ends there, 10 + 170.
    EXPECT_EQ(AreaOf(view(), View::ID_SLIST, View::VALUE_SELECT | 0), Rect(10, 97, 170, 23));
    EXPECT_EQ(AreaOf(view(), View::ID_VSCROLLBAR, View::VALUE_SCROLL), Rect(180, 80, 60, 72));
    ShowList(4);
    // With nothing to scroll the bar's area draws back to 200 and the row's area reaches up to it,
    // 10 + 190.
    EXPECT_EQ(AreaOf(view(), View::ID_SLIST, View::VALUE_SELECT | 3), Rect(10, 160, 190, 23));
    EXPECT_EQ(AreaOf(view(), View::ID_VSCROLLBAR, View::VALUE_SCROLL), Rect(200, 80, 60, 120));
}

// ---- From rectangles to areas

TEST_F(VfGameViewTest, NeighboursShareWhatTheyOverlap) {
    // Two areas of one kind are cut in the middle of their overlap, along the direction in which
    // they lie apart: 30 to 40 is cut at 35, and 29 to 40 at 34.5, which becomes 35. Which one was
    // added first does not matter there. Identical rectangles split their width, the first taking
    // the left half.
    const struct {
        Rect first, second;
        int32_t flags;
        Rect firstThen, secondThen;
    } cases[] = {
        {{0, 0, 40, 30}, {30, 0, 40, 30}, 0, {0, 0, 35, 30}, {35, 0, 35, 30}},
        {{29, 5, 40, 30}, {0, 0, 40, 30}, 0, {35, 5, 34, 30}, {0, 0, 35, 30}},
        {{0, 0, 10, 90}, {0, 50, 10, 90}, 0, {0, 0, 10, 70}, {0, 70, 10, 70}},
        {{0, 0, 90, 10}, {50, 0, 90, 10}, 0, {0, 0, 70, 10}, {70, 0, 70, 10}},
        {{0, 0, 40, 30}, {0, 0, 40, 30}, 0, {0, 0, 20, 30}, {20, 0, 20, 30}},
        {{0, 0, 40, 30}, {30, 0, 40, 30}, TouchOption::FLAG_MAX_PRIORITY, {0, 0, 40, 30}, {30, 0, 40, 30}},
    };
    for (const auto& c : cases) {
        Show([&](Graphics& g) {
            View::AddTouch(&g, View::ID_TAB, c.first.X, c.first.Y, c.first.Width, c.first.Height, 1);
            View::AddTouch(&g, View::ID_TAB, c.second.X, c.second.Y, c.second.Width, c.second.Height, 2,
                           TouchOption::Create(c.flags));
            // A button lies across both tabs, and the cut between them must stay where it is.
            View::AddTouch(&g, View::ID_BUTTON, 5, 5, 50, 50, 3);
        });
        EXPECT_EQ(AreaOf(view(), View::ID_TAB, 1), c.firstThen);
        EXPECT_EQ(AreaOf(view(), View::ID_TAB, 2), c.secondThen);
    }
}

TEST_F(VfGameViewTest, AreasFollowOriginAndScaleAndEndAtTheView) {
    Show([](Graphics& g) {
        // The origin moves the list to y = 350. Its area grows past the rectangle and is then cut
        // at the view's edges, 0, 240 and 362.
        g.PushOrigin(20, 40);
        View::AddTouch(&g, View::ID_LIST, 0, 310, 10, 10, 1);
        // The margins count left, right, top, bottom: 20 - 30 = -10 and 40 - 2 = 38, with 30 + 1 +
        // 10 wide and 10 + 2 + 3 high. The flag lets the area keep its negative x.
        View::AddTouch(&g, View::ID_TAB, 0, 0, 10, 10, 2,
                       TouchOption::Create(TouchOption::FLAG_CANCEL_SCREEN_LIMIT)->Margin(30, 1, 2, 3));
        View::AddTouch(&g, View::ID_TAB, 0, 0, 10, 10, 3,
                       TouchOption::Create(TouchOption::FLAG_CANCEL_COMPONENT));
        // A window 480 wide is halved to fit the 240 units of the view, and the origin shrinks
        // with it: (20 + 100) / 2 = 60 and (40 + 100) / 2 = 70.
        view().BeginWindow(g, 480, 100);
        View::AddTouch(&g, View::ID_BUTTON, 100, 100, 40, 20, 4);
        view().EndWindow();
        g.PopOrigin();
    });
    EXPECT_EQ(AreaOf(view(), View::ID_LIST, 1), Rect(0, 340, 240, 22));
    EXPECT_EQ(AreaOf(view(), View::ID_TAB, 2), Rect(-10, 38, 41, 15));
    EXPECT_TRUE(AreaOf(view(), View::ID_TAB, 3).IsEmpty());
    EXPECT_EQ(AreaOf(view(), View::ID_BUTTON, 4), Rect(60, 70, 20, 10));
    EXPECT_FALSE(View::AddTouch(View::ID_TAB, 0)) << "outside of a paint";
}

}  // namespace
}  // namespace tarnwick::velto::framework::surface
