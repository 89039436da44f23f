/*
 * Draws windows on a test screen and checks where their parts lie, which touches they answer and
 * which colours they leave behind. Show installs a draw handler that stays in place after it
 * returns, so the taps that follow meet the window just drawn. The positions depend on the static
 * ScrollExpand, which the fixture fixes and later restores.
 */
#include "framework/ui/Window.h"

#include <algorithm>
#include <array>
#include <functional>
#include <string>
#include <vector>

#include "tests/framework/ScreenFixture.h"

namespace tarnwick::velto::framework::ui {
namespace {

using Flags = Window::Flags;
using teskel::type::Point;
using testing::ElementsAre;

class WindowTest : public ScreenFixture {
protected:
    WindowTest() { Window::ScrollExpand = 2; }
    ~WindowTest() override { Window::ScrollExpand = expand_; }

    // Takes draw by value because the handler keeps it for later frames. It clears the recorded
    // keys first, so a test counts the ones pressed since this window appeared.
    WindowInfo Show(std::function<WindowInfo(Graphics&)> draw) {
        screen->onDraw = [this, draw](Graphics& g) { shown_ = draw(g); };
        screen->pressed.clear();
        Frames(2);
        return shown_;
    }

private:
    // Initialized before the constructor's body runs, and so it still gets the value from before
    // the change to 2.
    const int32_t expand_ = Window::ScrollExpand;
    WindowInfo shown_;
};

TEST_F(WindowTest, WhereItsPartsLie) {
    using Four = std::array<int32_t, 4>;
    const auto sides = [](const Edges& e) { return Four{e.Left, e.Top, e.Right, e.Bottom}; };
    const auto usual = [](Graphics& g) { return Window::Draw2(&g, u"A"); };
    const auto message = [](Graphics& g) { return Window::Draw(&g, 217, 104, u"A", 12, 8, 27); };
    const auto narrow = [](Graphics& g) { return Window::Draw2(&g, String(), {.header = -1, .footer = -1}); };
    // The offset is limited to what the screen allows: of the 200 asked for, the top moves just
    // 75, from 81 to 156, and the height stays 201.
    const auto low = [](Graphics& g) { return Window::Draw2(&g, u"A", {.offset = Point(0, 200)}); };
    const auto high = [](Graphics& g) { return Window::Draw(&g, Point(0, 9), 218, 202, u"A", 8, 24, 21); };
    const struct {
        std::string size;
        // Drawing is deferred to Show, since the layout has to be computed at the screen size of
        // its own row.
        std::function<WindowInfo(Graphics&)> draw;
        Four window, box, headerAndFooter;
    } cases[] = {
        {"480 854", usual, {10, 81, 230, 282}, {18, 123, 220, 258}, {119, 107, 119, 262}},
        {"480 854", message, {11, 122, 230, 241}, {23, 148, 216, 211}, {119, 132, 119, 215}},
        {"480 854", narrow, {10, 88, 230, 274}, {18, 114, 220, 263}, {119, 98, 119, 267}},
        {"480 854", low, {10, 156, 230, 357}, {18, 198, 220, 333}, {119, 182, 119, 337}},
        {"1280 720", usual, {103, 20, 323, 221}, {111, 62, 313, 197}, {212, 46, 212, 201}},
        {"1280 720", high, {103, 12, 323, 229}, {111, 54, 313, 205}, {212, 38, 212, 209}},
    };
    for (const auto& c : cases) {
        Play("size " + c.size);
        // Lets the new size settle before the window is laid out.
        Frames(12);
        const WindowInfo w = Show(c.draw);
        EXPECT_EQ(sides(w), c.window);
        EXPECT_EQ(sides(w.Box), c.box);
        EXPECT_EQ((Four{w.Header.X, w.Header.Y, w.Footer.X, w.Footer.Y}), c.headerAndFooter);
    }
}

TEST_F(WindowTest, ATouchBesideItGoesBack) {
    // The second caption belongs to KEY_SOFT2, the key that a touch beside the window is expected
    // to press.
    screen->captions[1] = VfSoftLabel::MODORU.Id;
    const struct {
        Flags flags;
        int32_t pages;
        Point touch;
        bool back;
    } cases[] = {
        {Flags::Default, 0, {120, 320}, true},  {Flags::Default, 0, {120, 30}, false},
        {Flags::Default, 0, {120, 180}, false}, {Flags::Default, 1, {20, 30}, true},
        {Flags::Default, 2, {20, 30}, false},   {Flags::InvalidTouchClose, 0, {120, 320}, false},
    };
    for (const auto& c : cases) {
        Show([c](Graphics& g) { return Window::Draw(&g, 120, 120, u"A", 8, 8, 8, c.flags, 0, c.pages); });
        Tap(c.touch.X, c.touch.Y);
        // The pointer difference is the row's index, printed when a row fails. Counting also
        // catches a touch that presses the key twice.
        EXPECT_EQ(std::ranges::count(screen->pressed, Canvas::KEY_SOFT2), c.back ? 1 : 0) << &c - cases;
    }
}

TEST_F(WindowTest, ItsArrowsTurnThePages) {
    const WindowInfo w = Show([](Graphics& g) { return Window::Draw2(&g, u"A", {.page = 0, .pages = 3}); });
    std::vector<int32_t> turns;
    screen->onUpdate = [&] {
        // Asked twice in one update, PageChange must give the same answer both times: reading
        // doesn't use it up.
        if (Window::PageChange() != 0) turns.push_back(Window::PageChange());
    };
    Tap(w.Right - 18, w.Title.Center().Y);
    Tap(w.Left + 18, w.Title.Center().Y);
    // The window is drawn with page 0 throughout. PageChange reports a direction, even to the left
    // of the first page, and leaves turning the page to the caller.
    EXPECT_THAT(turns, ElementsAre(1, -1));
}

TEST_F(WindowTest, AButtonTakesTouchesAndAWarningKeepsItsColour) {
    Rect button;
    std::array<int32_t, 2> colors{};
    Show([&](Graphics& g) {
        const WindowInfo w = Window::Draw2(&g, u"A");
        // VALUE_SELECT and the value 3 share one number. A tap on the returned rectangle stores 3
        // under VALUE_SELECT and presses the select key.
        button = w.DrawCommand(u"Yes", w.Footer.X, w.Footer.Y, 10, true, true, View::VALUE_SELECT | 3);
        colors[0] = g.GetColor();
        g.SetColor(Graphics::RED);
        // Red is set beforehand and must still be the colour afterwards, whereas the command above
        // changes it to its own text colour.
        w.DrawSelectBox(u"No", w.Area.X, w.Area.Y, w.Area.Width, true, false, -1);
        colors[1] = g.GetColor();
        return w;
    });
    EXPECT_THAT(colors, ElementsAre(Window::CommandTextColor(), Graphics::RED));
    Tap(button);
    EXPECT_THAT(screen->pressed, ElementsAre(Canvas::KEY_SELECT));
    EXPECT_EQ(screen->values[View::VALUE_SELECT], 3);
}

}  // namespace
}  // namespace tarnwick::velto::framework::ui
