// How the host's fingers become events of touch areas, frame by frame.
#include <gtest/gtest.h>

#include "base/common/cfg/Config.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/image/Image.h"
#include "host/Clock.h"
#include "host/files/Preferences.h"
#include "tests/base/teskel/surface/TestScreen.h"
#include "tests/base/teskel/ui/input/Player.h"

namespace tarnwick::velto::teskel::surface {
namespace {

using O = TouchOption;

// Holds the two numbers that touch areas may change, a scroll position and a cursor. A type other
// than kScroll reads and writes the cursor, and the second argument plays no part.
class ListForm : public form::FormBase {
public:
    static constexpr int32_t kScroll = 0x10000, kCursor = 0x20000;
    ListForm() : FormBase(1) {}
    int32_t GetTouchValue(int32_t type, int32_t) override { return type == kScroll ? scroll : cursor; }
    void SetTouchValue(int32_t type, int32_t value) override { (type == kScroll ? scroll : cursor) = value; }
    int32_t scroll = 0, cursor = 0;
};

// Differs from a plain TestSurface in its type alone, which is what gives it the behaviour tested
// in ThePadKeepsItsFingerUntilItIsLifted.
class Pad : public TestSurface {
public:
    const TypeInfo* GetType() const override {
        static const TypeInfo type = TypeInfo::Class<Pad>(u"test.Pad");
        return &type;
    }
};

// A view at twice the size. Steps are in its units, and give the events of their frame.
class SurfaceTest : public testing::Test {
protected:
    struct Area {
        char id;
        int32_t x, y, width, height;
        // Makes the option anew at each drawing, so a test can change it between two frames.
        // Without one the area gets a null option.
        std::function<Ref<O>()> option;
        int32_t value = 0;
    };

    SurfaceTest() {
        host::Clock::StartFrameTime();
        host::Screen::SetSize(480, 800);
        forms.Push(form);
        Show(view, areas);
    }

    // The drawing keeps a reference to the list and not a copy: the list has to outlive the frames
    // drawn with it, and changes to it take effect at the next Paint.
    void Show(TestSurface& surface, const std::vector<Area>& shown) {
        surface.SetScaleRatio(200);
        surface.onDraw = [&](ui::Graphics&) {
            for (const Area& a : shown)
                surface.AddTouchComponent(a.id, a.x, a.y, a.width, a.height, a.value,
                                          a.option ? a.option() : nullptr);
        };
        surface.onTouch = [this](const TouchEvent& e) { Note(e); };
    }
    // Adds an event to the text of the frame as id and name, with its distance for drags and
    // pinches. The names are looked up by the event's type, so their order must follow the numbers
    // of TouchEvent. The test's own handler runs last, so an event is already noted when that
    // handler throws.
    void Note(const TouchEvent& e) {
        constexpr const char* kNames[] = {"down", "up",   "enter", "leave",  "move",  "click", "lost",
                                          "drag", "grid", "cell",  "cancel", "start", "pinch", "on"};
        events += std::string(events.empty() ? "" : " ") + static_cast<char>(e.component->id) + "." +
                  kNames[e.type];
        if (e.type >= TouchEvent::TYPE_DRAG && e.type <= TouchEvent::TYPE_CELL_DRAG)
            events += "(" + std::to_string(e.dx) + "," + std::to_string(e.dy) + ")";
        if (e.type == TouchEvent::TYPE_PINCH) events += "(" + std::to_string(e.pinch) + ")";
        if (onEvent) onEvent(e);
    }
    // Painting comes first because it registers the areas among which DoEvents looks for the
    // finger. The clock then moves on by a twentieth of a second, and the text is emptied so that
    // the next step starts with none. An error from a handler skips all that follows it, the
    // emptying included.
    std::string Frame() {
        screen.Paint(g);
        screen.DoEvents();
        canvas.DecideKeyState();
        host::Clock::NextFrame(host::Clock::kTicksPerSecond / 20);
        return std::exchange(events, {});
    }
    std::string Touch(float x, float y) {
        // Areas are given in units of the view and the player works in pixels, so 50 becomes 100.
        player.Touch(2 * x, 2 * y);
        return Frame();
    }
    std::string Lift(float x, float y) {
        player.Lift(2 * x, 2 * y);
        return Frame();
    }
    std::string Wait() {
        player.Wait();
        return Frame();
    }
    // Three frames without new input, enough for what is left of a touch to fade before the next
    // one.
    void Rest() {
        for (int32_t i = 0; i < 3; i++)
            Wait();
    }

    ui::Player player;
    ui::Canvas& canvas = ui::Canvas::GetInstance();
    ui::Graphics g;
    form::FormManagerBase forms;
    const Ref<ListForm> form = New<ListForm>();
    // Has to stand before view, which is bound to a surface that this screen makes.
    TestScreen screen;
    TestSurface& view = screen.Add(0, 0, 480, 800);
    std::vector<Area> areas{{'A', 10, 10, 100, 100}};
    std::string events;
    std::function<void(const TouchEvent&)> onEvent;
};

TEST_F(SurfaceTest, WhatAFingerDoesToAreas) {
    const auto flag = [](int32_t flags) { return [=] { return O::Create(flags); }; };
    const Area plain{'A', 10, 10, 100, 100};
    struct Step {
        char does;  // touches, lifts or waits
        float x, y;
        const char* events;
    };
    const Step down{'t', 50, 50, "A.enter A.on A.down"};
    // A finger lifted 14 units from where it began still clicks, at 15 it drags. An area ends
    // before x + width: from 10 with a width of 100, 109 is inside and 110 is not. Once the finger
    // has left, coming back brings moves but no drag or click. Of equal areas the one added later
    // wins, and FLAG_THROUGH lets the one below hear the touch too. With FLAG_SAME_ID an area is
    // entered just by touches that began on its id, so B stays silent while the second A answers.
    const struct {
        const char* name;
        std::vector<Area> areas;
        std::vector<Step> steps;
    } cases[] = {
        {"a tap",
         {plain},
         {down, {'w', 0, 0, "A.on"}, {'l', 64, 50, "A.click A.up A.leave A.lost"}, {'w', 0, 0, ""}}},
        {"too far for a click", {plain}, {down, {'l', 65, 50, "A.drag(15,0) A.up A.leave A.lost"}}},
        {"off and back",
         {plain},
         {down,
          {'t', 55, 47, "A.drag(5,-3) A.on"},
          {'t', 110, 50, "A.leave A.lost"},
          {'t', 109, 50, "A.enter A.on"},
          {'t', 50, 50, "A.move A.on"},
          {'l', 50, 50, "A.up A.leave"}}},
        {"from outside", {plain}, {{'t', 5, 5, ""}, {'l', 12, 12, "A.enter A.up A.leave"}}},
        {"in steps, as far as the list goes",
         {{'A', 0, 0, 200, 400,
           [] {
               // A step is 10 units: 9 down is still a plain drag, and 22 down gives 2 steps. The
               // arguments 8 and 5 leave 8 - 5 = 3 steps to go, so the 250 units at the end give 3
               // and not 25.
               return O::Drag(0, 10)->Arg(Array<int32_t>::Of({8, 5}));
           },
           ListForm::kScroll}},
         {down,
          {'t', 50, 59, "A.drag(0,9) A.on"},
          {'t', 50, 72, "A.grid(0,2) A.on"},
          {'t', 50, 5, "A.drag(0,-45) A.on"},  // the form has not scrolled, so this is its top
          {'l', 50, 300, "A.grid(0,3) A.up A.leave A.lost"}}},
        {"over cells, three of them merged",
         {{'A', 0, 0, 200, 100,
           [] {
               const Ref<O> option = O::Create();
               // The eight columns start at x 40 and are 10 wide, so 85 lies in column 4 and 95 in
               // column 5. They are reported as 2 and 3 because the three merged cells count as
               // one. 5 and 199 lie outside and give the first and the last column, 0 and 7.
               option->dragCell = Array<int32_t>::Of({40, 0, 80, 100, 8, 1, 2, 3});
               return option;
           }}},
         {down,
          {'t', 5, 50, "A.cell(0,0) A.on"},
          {'t', 85, 50, "A.cell(2,0) A.on"},
          {'t', 95, 50, "A.cell(3,0) A.on"},
          {'l', 199, 50, "A.cell(7,0) A.up A.leave A.lost"}}},
        {"the later of equals",
         {{'B', 0, 0, 99, 99}, plain},
         {down, {'l', 50, 50, "A.click A.up A.leave A.lost"}}},
        {"priority before order",
         {{'A', 0, 0, 99, 99, flag(O::FLAG_MAX_PRIORITY)}, {'B', 0, 0, 99, 99}},
         {down, {'l', 50, 50, "A.click A.up A.leave A.lost"}}},
        {"through to the one below",
         {plain, {'B', 0, 0, 99, 99, flag(O::FLAG_THROUGH)}},
         {{'t', 50, 50, "B.enter B.on A.on B.down A.enter A.down"},
          {'l', 50, 50, "B.click B.up B.leave B.lost A.click A.up A.leave A.lost"}}},
        {"only for touches that began on its kind",
         {plain,
          {'B', 110, 0, 50, 99, flag(O::FLAG_SAME_ID)},
          {'A', 160, 0, 50, 99, flag(O::FLAG_SAME_ID), 1}},
         {down, {'t', 120, 50, "A.leave A.lost"}, {'t', 170, 50, "A.enter A.on"}, {'l', 120, 50, "A.leave"}}},
        {"taken, and told to nobody",
         {plain, {'B', 0, 0, 99, 99, flag(O::FLAG_CANCEL_TOUCH)}},
         {{'t', 50, 50, ""}, {'l', 50, 50, ""}}},
    };
    for (const auto& c : cases) {
        areas = c.areas;
        for (const Step& s : c.steps)
            EXPECT_EQ(s.does == 't'   ? Touch(s.x, s.y)
                      : s.does == 'l' ? Lift(s.x, s.y)
                                      : Wait(),
                      s.events)
                << c.name;
        // The cases share one surface, so traces of a touch must be gone before the next case
        // starts.
        Rest();
    }
}

TEST_F(SurfaceTest, QuickClicksAreNeitherLostNorDoubled) {
    int32_t clicks = 0;
    onEvent = [&](const TouchEvent& e) { clicks += e.type == TouchEvent::TYPE_CLICK; };
    // Three full clicks reach the host before the surface sees a frame, so they have to be queued
    // and played out over the frames that follow.
    for (const bool down : {true, false, true, false, true, false})
        player.Finger(100, 100, 0, down);  // all within one frame of the host
    Rest();
    Rest();
    Rest();
    EXPECT_EQ(clicks, 3);

    // And within one frame of the surface, as when the forms were not updated in between.
    player.Touch(100, 100);
    // Press and lift are seen together, so the whole touch is told in one frame, without enter or
    // on. The frame after it must not tell it again.
    EXPECT_EQ(Lift(50, 50), "A.down A.click A.up A.leave A.lost");
    EXPECT_EQ(Wait(), "");
}

TEST_F(SurfaceTest, AnAreaThatIsGoneIsCancelled) {
    Touch(50, 50);
    areas.clear();
    EXPECT_EQ(Wait(), "A.cancel A.cancel");  // as the one on which it began, and as the one under it
    EXPECT_EQ(Lift(50, 50), "");
}

TEST_F(SurfaceTest, PriorityCountsAcrossSurfaces) {
    const std::vector<Area> above{{'B', 0, 0, 99, 99}};
    Show(screen.Add(0, 0, 480, 800), above);
    EXPECT_EQ(Touch(50, 50), "B.enter B.on B.down");
    Lift(50, 50);
    // The lower surface now wins over the one added later, even with the lowest of the top
    // priorities.
    areas[0].option = [] { return O::Create(O::FLAG_TOP_PRIORITY | O::FLAG_MIN_PRIORITY); };
    EXPECT_EQ(Touch(50, 50), "A.enter A.on A.down");
}

TEST_F(SurfaceTest, TwoFingersPinch) {
    // Takes pixels, not units. The pinch is the change of distance in units: from 98 and 122 to 90
    // and 130 it grows from 24 to 40 pixels, and 16 pixels are 8 units.
    const auto fingers = [&](float left, float right) {
        player.Finger(left, 100, 0, true);
        player.Finger(right, 100, 1, true);
        return Wait();
    };
    fingers(100, 120);
    fingers(98, 122);
    EXPECT_EQ(fingers(90, 130), "A.pinch(8) A.leave A.on");
    EXPECT_EQ(fingers(92, 128), "A.pinch(-2) A.leave A.on");
}

TEST_F(SurfaceTest, APinchPressesNothingUnderTheRestingThumbButTheNextTouchDoes) {
    // The first finger stays at 101, one pixel from where it went down, while the other moves
    // away.
    const auto fingers = [&](float other, bool down) {
        player.Finger(101, 100, 0, down);
        player.Finger(other, 100, 1, down);
        return Wait();
    };
    Touch(50, 50);
    fingers(120, true);
    fingers(130, true);
    EXPECT_EQ(fingers(150, true), "A.pinch(10) A.leave A.lost A.on");
    // The thumb still lies on the area when the pinch ends, but the area is left and not pressed
    // again, and lifting the thumb clicks nothing.
    player.Finger(150, 100, 1, false);
    EXPECT_EQ(Wait(), "A.leave A.lost");
    player.Finger(101, 100, 0, false);
    EXPECT_EQ(Wait(), "");
    Touch(50, 50);
    EXPECT_EQ(Lift(50, 50), "A.click A.up A.leave A.lost");
}

TEST_F(SurfaceTest, TheWheelPinchesAWorldAndAClickStillCounts) {
    class World : public TestSurface {
        int32_t GetMouseWheelMode() const override { return ui::Canvas::kWheelZooms; }
    };
    // Leaves the zooming surface as the only one on the screen.
    screen.surfaceList_.clear();
    Show(screen.Add<World>(0, 0, 480, 800), areas);
    // Filled after Show, which works because the drawing reads this list by reference. At twice
    // the size the area covers the whole view.
    areas = {{'A', 0, 0, 240, 400}};
    // Gives the events of the second frame after the wheel has turned; those of the first are
    // dropped. One notch makes a pinch of 10.
    const auto scroll = [&](float notches) {
        player.Scroll(notches);
        Frame();
        return Wait();
    };
    EXPECT_EQ(scroll(1), "A.start A.pinch(10) A.on");
    EXPECT_TRUE(ui::KInput::IsMouseWheelMove());
    EXPECT_EQ(scroll(-2), "A.pinch(-20) A.leave A.lost A.on");
    EXPECT_EQ(Touch(50, 50), "A.enter A.on A.down");
    EXPECT_EQ(Lift(50, 50), "A.click A.up A.leave A.lost");

    scroll(1);
    for (int32_t i = 0; i < 4; i++)
        Rest();
    // After twelve idle frames the turned wheel must no longer count as a touch.
    EXPECT_FALSE(screen.surfaceList_[0]->IsTouch());
}

TEST_F(SurfaceTest, AChangeOfFormsSwallowsTheFingerButNotTheNext) {
    onEvent = [&](const TouchEvent& e) {
        // Clears the keys in the middle of a touch, from within its own event. The finger is still
        // down, but the area is left in the next frame and hears nothing more until a new touch
        // begins.
        if (e.type == TouchEvent::TYPE_DOWN) canvas.ClearKeyBuffer();
    };
    Touch(50, 50);
    onEvent = nullptr;
    EXPECT_EQ(Touch(52, 50), "A.leave A.lost");
    EXPECT_EQ(Touch(54, 50), "");
    EXPECT_EQ(Lift(54, 50), "");
    Wait();
    EXPECT_EQ(Touch(50, 50), "A.enter A.on A.down");
}

TEST_F(SurfaceTest, ThePadKeepsItsFingerUntilItIsLifted) {
    screen.surfaceList_.clear();
    Show(screen.Add<Pad>(0, 0, 480, 800), areas);
    Touch(50, 50);
    canvas.ClearKeyBuffer();
    // The same clearing that makes a plain surface drop the finger leaves the pad's area pressed.
    // It is left two frames after the one of the lift.
    EXPECT_EQ(Wait(), "A.on");
    Lift(50, 50);
    Wait();
    EXPECT_EQ(Wait(), "A.leave A.lost");
    EXPECT_EQ(Touch(50, 50), "A.enter A.on A.down");
}

TEST_F(SurfaceTest, DrawingARulerPressesNothing) {
    // The editor switch and the preference outlive the test, so both are put back at the end. A
    // failed EXPECT does not leave the test, so those lines are still reached.
    const bool editor = std::exchange(common::cfg::Config::TESKEL_EDITOR, true);
    host::Preferences::Main().SetText("DEVCMD_PAINTMODE", "on");
    player.Hold(host::key::LeftShift);
    EXPECT_EQ(Touch(50, 50), "");
    // The key is let go while the finger is down; the touch began as a ruler and stays one, so its
    // lift is silent too.
    player.Release(host::key::LeftShift);
    EXPECT_EQ(Lift(50, 50), "");
    Wait();
    EXPECT_EQ(Touch(50, 50), "A.enter A.on A.down");
    host::Preferences::Main().Delete("DEVCMD_PAINTMODE");
    common::cfg::Config::TESKEL_EDITOR = editor;
}

TEST_F(SurfaceTest, CallbackBeforeHookBeforeSurface) {
    std::string heard;
    view.RegistTouchEventHook(*form, [&](const TouchEvent& e) {
        heard += "h";
        // True passes the event on to the surface and false ends it here, so of enter, on and down
        // just the last is noted.
        return e.type == TouchEvent::TYPE_DOWN;
    });
    EXPECT_EQ(Touch(50, 50), "A.down");
    areas[0].option = [&] { return O::Create()->OnTouchEvent([&](const TouchEvent&) { heard += "c"; }); };
    EXPECT_EQ(Lift(50, 50), "");
    // The hook hears the three events of the touch. Once the area has a callback, that takes
    // click, up, leave and lost, and neither the hook nor the surface hears them.
    EXPECT_EQ(heard, "hhhcccc");
}

TEST_F(SurfaceTest, AHandlersErrorLeavesTheSurfaceListening) {
    onEvent = [](const TouchEvent&) { throw InvalidOperationException(u"burnt fingers"); };
    EXPECT_THROW(Touch(50, 50), InvalidOperationException);
    onEvent = nullptr;
    // The error left Frame before it could empty the text, so the event that threw is still in it.
    events.clear();
    EXPECT_EQ(Lift(50, 50), "A.click A.up A.leave A.lost");
}

TEST_F(SurfaceTest, TheTrackBringsTheBarUnderTheFinger) {
    view.SetScrollComponent('T', {'B'});
    const struct {
        std::vector<int32_t> args;
        float y;
        int32_t cursor, scroll, cursorAfter;
    } cases[] = {{{100, 10, ListForm::kCursor}, 100, 41, 0, 1},  // keeps its column
                 {{100, 10, ListForm::kCursor}, 299, 0, 90, 180},
                 {{100, 10, ListForm::kCursor}, 200, 95, 45, 95},
                 {{100, 10}, 200, 3, 45, 3}};
    // The track runs from 100 to 300 and the bar is 20 high, so the bar's middle has 180 units to
    // travel for 100 - 10 = 90 rows: y 200 gives (200 - 100 - 10) / 180 * 90 = 45. The ends are
    // clamped. With two cells to a row, a cursor out of sight moves to the first visible row and
    // keeps its column: 41 becomes 1 at row 0, and 0 becomes 180 at row 90. 95 is in row 47, still
    // in sight, and stays. Without kCursor it is left alone.
    for (const auto& c : cases) {
        areas = {
            {'B', 190, 0, 30, 20, [&] { return O::Create(Array<int32_t>::Of(c.args)); }, ListForm::kScroll},
            {'T', 200, 100, 5, 200, [] { return O::Create(Array<int32_t>::Of({2})); }}};
        form->cursor = c.cursor;
        // x 215 is beside the track, which ends at 205, but within the breadth of the bar, 190 to
        // 220, and that is enough.
        Touch(215, c.y);
        EXPECT_EQ(form->scroll, c.scroll);
        EXPECT_EQ(form->cursor, c.cursorAfter);
        // The touch counts as begun on the bar, so the finger can go on to drag it.
        EXPECT_TRUE(view.CheckFirstTouch('B'));
        Lift(215, c.y);
        Rest();
    }
}

TEST_F(SurfaceTest, OptionsAreReusedButNeverUnderTheirHolder) {
    const Ref<O> kept = O::Create(O::FLAG_MARKER);
    areas.assign(20, {'A', 0, 0, 9, 9, [] { return O::Create(O::FLAG_THROUGH); }});
    Rest();
    // Measured after three frames, when the buffer has grown to what twenty areas need. Further
    // frames must reuse those options without touching the one that is still held.
    const size_t size = O::buffer.Size();
    Rest();
    EXPECT_EQ(O::buffer.Size(), size);
    EXPECT_EQ(kept->flag, O::FLAG_MARKER);
}

TEST_F(SurfaceTest, AWindowShrinksToFit) {
    view.onDraw = [&](ui::Graphics&) {
        g.Scale(200);
        view.BeginWindow(g, 240, 240);
        // The view is 240 by 400 units, so 240 by 240 fits without a window. 480 does not, and the
        // game's width is then 480 until EndWindow brings back 240.
        EXPECT_FALSE(view.IsWindowMode());
        view.BeginWindow(g, 480, 240);
        EXPECT_EQ(view.GetGameWidth(), 480);
        view.EndWindow();
        EXPECT_EQ(view.GetGameWidth(), 240);
    };
    Wait();
}

TEST_F(SurfaceTest, APictureCarriesTheAreasThatWereDrawnIntoIt) {
    const auto picture = ui::Image::CreateImage(64, 64, ui::Image::Format::ARGB32);
    picture->AddTouchTask(
        view, TouchComponent{.surface_ = &view, .id = 'P', .x = 4, .y = 4, .width = 5, .height = 5});
    view.onDraw = [&](ui::Graphics&) { g.DrawImage(picture, 100, 100); };
    // The picture's areas are scaled with the surface: 4 and a width of 5 become 8 and 10, so the
    // area runs from 108 up to but not including 118. 107 just misses it, and 117 is its last
    // unit.
    EXPECT_EQ(Touch(107, 107), "");
    Lift(107, 107);
    EXPECT_EQ(Touch(108, 117), "P.enter P.on P.down");
}

}  // namespace
}  // namespace tarnwick::velto::teskel::surface
