/*
 * Feeds made-up reports of fingers, keys, wheel, text and sticks to Input and checks what the
 * frames after them show. The tests report first, then advance with NextFrame and only then ask;
 * what does not fit into one frame is expected in a later one. The last test leaves the reporting
 * to an InputScript, which works on the shared Input::Current() instead of a local Input.
 */
#include "host/input/Input.h"

#include <gtest/gtest.h>

#include <string>

#include "host/drawing/Screen.h"
#include "host/input/InputScript.h"

namespace tarnwick::host {
namespace {

// The touches of a frame as text: finger, phase, position.
std::string NextTouches(Input& input) {
    static constexpr const char* kPhases[] = {"began", "moved", "still", "ended", "cancelled"};
    // Each call is a frame of half a second, so a touch that began two calls ago has lasted 1
    // second.
    input.NextFrame(0.5f);
    std::string text;
    for (const Touch& touch : input.Touches()) {
        text += (text.empty() ? "" : ", ") + std::to_string(touch.finger) + " " +
                kPhases[static_cast<int>(touch.phase)] + " " + std::to_string(static_cast<int>(touch.at.x));
    }
    return text;
}

TEST(InputTest, EveryFingerShowsOnePhaseAFrame) {
    Input input;
    input.ReportFinger(0, {10, 5}, true);
    input.ReportFinger(0, {12, 5}, true);
    input.ReportFinger(1, {50, 5}, true);
    input.ReportFinger(0, {13, 5}, false);
    input.ReportFinger(0, {70, 5}, true);  // down again while the first touch is not yet shown
    // The frame shows where finger 0 came down, at 10, though it had already gone on to 12 and
    // left at 13.
    EXPECT_EQ(NextTouches(input), "0 began 10, 1 began 50");
    EXPECT_EQ(NextTouches(input), "0 ended 13, 1 still 50");
    // Movement counts from the position last shown: 13 - 10 = 3.
    EXPECT_EQ(input.Touches()[0].moved, (Point{3, 0}));
    input.ReportFinger(1, {51, 5}, true);
    // The second touch of finger 0 had to wait until the end of its first was shown, and it now
    // stands behind the older touch of finger 1.
    EXPECT_EQ(NextTouches(input), "1 moved 51, 0 began 70");
    EXPECT_EQ(input.Touches()[0].seconds, 1);
    input.CancelFingers();
    input.ReportFinger(1, {99, 5}, false);
    EXPECT_EQ(NextTouches(input), "1 cancelled 51, 0 cancelled 70");
    EXPECT_EQ(NextTouches(input), "");

    input.ReportFinger(0, {1, 1}, true);
    input.ReportFinger(1, {9, 1}, true);
    EXPECT_EQ(NextTouches(input), "0 began 1, 1 began 9");
    input.ReportFinger(1, {5, 1}, true);
    // Finger 0 was not reported again, yet it must show as moved along with finger 1.
    EXPECT_EQ(NextTouches(input), "0 moved 1, 1 moved 5");  // a pinch
    input.CancelFingers();
    NextTouches(input);

    input.SetMultiTouch(false);
    input.ReportFinger(0, {1, 1}, true);
    input.ReportFinger(1, {2, 2}, true);
    EXPECT_EQ(NextTouches(input), "0 began 1");
}

// Each row: what was reported in one frame, and what the frames after it see. + is down, - is up.
TEST(InputTest, NoKeyPressIsLost) {
    struct Row {
        bool heldBefore;
        const char* reported;
        const char* seen;  // a letter a frame: d went down, u went up, h held, . nothing
    };
    // A key changes at most once a frame and further changes wait, so +-+ gives d, u, d in three
    // frames. A + for a key already held is no change, hence hhh.
    for (const Row& row :
         {Row{false, "+", "dhh"}, Row{false, "+-", "du."}, Row{false, "+-+", "dud"}, Row{false, "-", "..."},
          Row{true, "+", "hhh"}, Row{true, "-", "u.."}, Row{true, "-+", "udh"}, Row{true, "-+-", "udu"}}) {
        Input input;
        input.ReportKey(key::Return, row.heldBefore);
        // Uses up the frame in which the first press shows as down, so that a key held before
        // reads as h from here on.
        input.NextFrame(0);
        for (const char* change = row.reported; *change; ++change)
            input.ReportKey(key::Return, *change == '+');
        std::string seen;
        for (int frame = 0; frame < 3; ++frame) {
            input.NextFrame(0);
            const bool held = input.Key(key::Return);
            EXPECT_EQ(input.AnyKey(), held);
            seen += input.KeyDown(key::Return) ? 'd' : input.KeyUp(key::Return) ? 'u' : held ? 'h' : '.';
        }
        EXPECT_EQ(seen, row.seen) << row.heldBefore << row.reported;
    }
}

TEST(InputTest, KeysOfASlowFrameKeepTheirOrder) {
    Input input;
    const auto tap = [&](int32_t code) {
        input.ReportKey(code, true);
        input.ReportKey(code, false);
    };
    tap(key::Return);
    tap(key::Left);
    tap(key::Return);
    input.ReportKey(key::Left, true);
    std::string pressed;
    for (int frame = 0; frame < 6; ++frame) {
        input.NextFrame(0);
        // Two keys pressed one after the other must not go down in the same frame, or their order
        // could not be told.
        EXPECT_FALSE(input.KeyDown(key::Return) && input.KeyDown(key::Left));
        pressed += input.KeyDown(key::Return) ? "R" : input.KeyDown(key::Left) ? "L" : "";
    }
    EXPECT_EQ(pressed, "RLRL");
    EXPECT_TRUE(input.Key(key::Left));
    tap(key::Return);
    input.ForgetWaiting();
    input.NextFrame(0);
    EXPECT_FALSE(input.KeyDown(key::Return));
}

TEST(InputTest, WheelTextAndSticksAreThoseOfTheFrame) {
    Input input;
    input.ReportScroll({0, 1});
    input.ReportScroll({0, 1});
    input.ReportText(u"空");
    input.ReportText(u"港");
    input.ReportAxis("leftstick1vertical", 0.05f);
    input.ReportAxis("axis12", -1);
    input.NextFrame(0);
    // Two notches add up within the frame, at 0.1 each.
    EXPECT_FLOAT_EQ(input.Axis("Mouse ScrollWheel"), 0.2f);
    EXPECT_EQ(input.Typed(), u"空港");
    EXPECT_EQ(input.Axis("leftstick1vertical"), 0);
    EXPECT_EQ(input.Axis("axis12"), -1);
    EXPECT_EQ(input.Axis("no such stick"), 0);
    input.ReportMouseButton(1, true);
    input.ReleaseAll();
    input.NextFrame(0);
    EXPECT_EQ(input.Axis("Mouse ScrollWheel"), 0);
    EXPECT_EQ(input.Typed(), u"");
    EXPECT_EQ(input.Axis("axis12"), 0);
    input.NextFrame(0);
    EXPECT_FALSE(input.AnyKey());
}

TEST(InputTest, AScriptPlaysARun) {
    InputScript script(
        "# the wheel, a tap and a word\n"
        "0 size 100 200\n\n"
        "1 tap 30 20\n"
        "1 hold Return\n"
        "3 type 空港 1\n"
        "3 wheel -2\n");
    Input& input = Input::Current();
    std::string touches;
    for (int frame = 0; frame < 4; ++frame) {
        script.NextFrame();
        touches += NextTouches(input) + ";";
    }
    EXPECT_EQ(touches, ";0 began 30;0 ended 30;;");
    // The script counts y from the top and Input from the bottom: 200 - 20 = 180.
    EXPECT_EQ(input.MouseAt(), (Point{30, 180}));
    EXPECT_TRUE(input.Key(key::Return));
    EXPECT_EQ(input.Typed(), u"空港 1");
    EXPECT_EQ(input.Scroll().y, -2);
    input.ReleaseAll();
    // In turn: no frame number, an unknown command, a missing coordinate, an unknown key name, and
    // a word in place of a number.
    for (const char* wrong : {"tap 1 2", "5 jump 3", "5 tap 1", "5 key Retrun", "5 wheel up"})
        EXPECT_THROW(InputScript{wrong}, std::runtime_error) << wrong;
}

}  // namespace
}  // namespace tarnwick::host
