// What the tables of library and framework draw, on a recording device. Every sprite set stands in for its
// own: its frames are cut from one image, at (frame, number of the set).
#include <gmock/gmock.h>

#include <cmath>
#include <numbers>

#include "base/R/Library/Veltolib.h"
#include "base/common/cfg/Config.h"
#include "base/teskel/surface/SurfaceManagerBase.h"
#include "base/teskel/type/Dir.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/sprite/SebWriter.h"
#include "framework/R/Framework/Component.h"
#include "framework/R/Framework/System.h"
#include "host/Clock.h"
#include "host/drawing/Screen.h"
#include "host/recording/RecordingDrawing.h"
#include "tests/base/teskel/surface/TestScreen.h"
#include "tests/base/teskel/ui/input/Player.h"

namespace tarnwick::R {
namespace {

using Library::Veltolib;
using testing::ElementsAre;
using testing::IsEmpty;
using velto::common::cfg::Config;
using velto::teskel::surface::SurfaceBase;
using velto::teskel::surface::SurfaceManagerBase;
using velto::teskel::type::Dir;
using velto::teskel::ui::Canvas;
using velto::teskel::ui::Graphics;
using velto::teskel::ui::Image;
using velto::teskel::ui::ResourceManager;
using velto::teskel::ui::Seb;
using velto::teskel::ui::SebWriter;

// The image has to hold every frame: the last one begins at 39 across and 31 down and is 4 wide,
// well inside 128.
constexpr int32_t kScreenHeight = 400, kSets = 32, kFrames = 40, kSide = 4, kImageSide = 128;

// Tests call a drawing function with g and then Take, which turns the recorded calls back into
// set, frame, place, angle and width. This works because the constructor gives each frame of each
// set its own corner in the image.
class TablesTest : public testing::Test {
protected:
    TablesTest() {
        velto::teskel::ui::IApplication::SetUiThread();
        host::Clock::StartFrameTime();
        host::Screen::SetSize(400, kScreenHeight);
        g.Init();
        g.SetClipEnable(false);
        // The surface is made current by hand, as no surface manager runs here that would choose
        // one; the destructor takes it away again.
        SurfaceManagerBase::currentSurface_ = &surface;
        folder->img = Array<Ref<Image>>(kSets);
        folder->img[0] = folder->img[Veltolib::IMG_TOUCH_EFFECT] =
            Image::CreateImage(kImageSide, kImageSide, Image::Format::ARGB32);
        folder->img[0]->Clear(Graphics::RED);
        folder->seb = Array<Ref<Seb>>(kSets);
        for (int32_t id = 0; id < kSets; id++) {
            SebWriter set(kFrames);
            for (int32_t frame = 0; frame < kFrames; frame++)
                set.Add({.FrameNo = frame, .TexId = 0, .U = frame, .V = id, .W = kSide, .H = kSide});
            folder->seb[id] = New<Seb>(set.ToByteArray());
            folder->seb[id]->SetResource(folder);
        }
        // These three are static and share one folder. The destructor clears them, so that no
        // table keeps the pictures of a finished test.
        Veltolib::resource = Framework::Component::resource = Framework::System::resource = folder;
    }
    ~TablesTest() override {
        SurfaceManagerBase::currentSurface_ = nullptr;
        Veltolib::resource = Framework::Component::resource = Framework::System::resource = nullptr;
        // One of the tests switches to another platform and relies on this to switch back.
        Config::APPLI_TYPE = Config::APPLITYPE_ANDROID;
    }

    struct Drawn {
        int32_t set, frame;
        int32_t x, y;     // of the middle
        int32_t degrees;  // clockwise
        int32_t width;
        bool operator==(const Drawn&) const = default;
        friend std::ostream& operator<<(std::ostream& out, const Drawn& drawn) {
            return out << "{set " << drawn.set << ", frame " << drawn.frame << ", at " << drawn.x << ","
                       << drawn.y << ", turned " << drawn.degrees << ", wide " << drawn.width << "}";
        }
    };
    // Each call returns just what was drawn since the one before, so a test can check one drawing
    // after the other. Quads without a texture are passed over.
    std::vector<Drawn> Take() {
        std::vector<Drawn> all;
        for (const host::DrawCall& call : drawing.Take()) {
            const auto& [x, y, width, height] = call.at;
            const auto& [u, v, w, h] = call.part;
            if (call.kind == host::DrawCall::Kind::Texture)
                all.push_back(Describe({x, kScreenHeight - y, 0, u, v + h},
                                       {x + width, kScreenHeight - y - height, 0, u + w, v}));
            if (call.kind == host::DrawCall::Kind::Quads && call.material.texture)
                all.push_back(Describe(call.vertices[0], call.vertices[2]));
        }
        return all;
    }
    // Works from the diagonal of a square. Unturned and 4 wide, it runs 4 right and 4 down, which
    // is 45 degrees, so 45 is taken off to give 0; its length of about 5.66 divided by the root of
    // 2 gives the side, 4. For a sprite that isn't square, angle and width would both come out
    // wrong.
    static Drawn Describe(const host::Vertex& from, const host::Vertex& to) {
        const float dx = to.x - from.x, dy = from.y - to.y;
        const auto round = [](double value) { return static_cast<int32_t>(std::lround(value)); };
        const double turned = std::atan2(dy, dx) * 180 / std::numbers::pi - 45;
        // v is counted from the bottom of the image, so the larger v is the upper edge and its
        // distance from 1, times 128, is the number of the set.
        return {round((1 - std::max(from.v, to.v)) * kImageSide),
                round(std::min(from.u, to.u) * kImageSide),
                round((from.x + to.x) / 2),
                round(kScreenHeight - (from.y + to.y) / 2),
                (round(turned) + 360) % 360,
                round(std::hypot(dx, dy) / std::numbers::sqrt2)};
    }
    static void Pass(int64_t millis) {
        host::Clock::NextFrame(millis * (host::Clock::kTicksPerSecond / 1000));
    }

    // Members are built in this order, so the recorder is there before g, and the screen before
    // the surface that is added to it.
    host::RecordingDrawing drawing;
    Graphics g;
    velto::teskel::ui::Player player;
    Canvas& canvas = Canvas::GetInstance();
    velto::teskel::surface::TestScreen screen;
    SurfaceBase& surface = screen.Add(0, 0, 101, 60);
    const Ref<ResourceManager> folder = New<ResourceManager>();
};

// The mark turns 30 degrees for every 100 milliseconds. 250 make two steps and leave 50 over,
// which the next 50 complete to a third step, 90 degrees. After a pause of more than ten seconds
// it starts afresh at 0; simply turning on for 100 steps would have given 210.
TEST_F(TablesTest, TheWaitingMarkTurnsWithTheClock) {
    const auto turnedAfter = [&](int64_t millis) {
        Pass(millis);
        Veltolib::DrawConnectingAnim(g, false);
        return Take().at(0).degrees;
    };
    EXPECT_EQ(turnedAfter(10'001), 0);
    EXPECT_EQ(turnedAfter(250), 60);
    EXPECT_EQ(turnedAfter(50), 90);  // what was left of the last time counts
    EXPECT_EQ(turnedAfter(10'001), 0);

    // The position is the top left corner, hence the middle at 52, 32 for a side of 4. The
    // background must come first, or it would cover the mark.
    Veltolib::DrawConnectingAnim(g, 50, 30, true);
    EXPECT_THAT(Take(), ElementsAre(Drawn{Veltolib::CONNECTING_BG, 0, 52, 32, 0, kSide},
                                    Drawn{Veltolib::CONNECTING_ANIM, 0, 52, 32, 0, kSide}));
}

// The steps come from the number of paints and not from the clock, which isn't moved here. Eleven
// further paints all differ from the first and the twelfth equals it, so one round takes twelve
// paints.
TEST_F(TablesTest, TheSavingMarkTurnsWithEveryPaint) {
    Veltolib::SetAutoSavePosition(40, 20);
    Veltolib::DrawAutoSaveAnim(g, true, false);
    const std::vector<Drawn> first = Take();
    ASSERT_EQ(first.size(), 2u);
    EXPECT_EQ(first[0].set, Veltolib::CONNECTING_ANIM);
    EXPECT_EQ(first[0].width, kSide / 2);
    EXPECT_EQ(first[1], (Drawn{Veltolib::AUTO_SAVE, 0, 42, 22, 0, kSide}));
    for (int32_t i = 0; i < 11; i++) {
        Veltolib::DrawAutoSaveAnim(g, false, false);
        EXPECT_NE(Take()[0].degrees, first[0].degrees);
    }
    Veltolib::DrawAutoSaveAnim(g, false, false);
    EXPECT_EQ(Take(), first);
}

TEST_F(TablesTest, ButtonsLookAsOnTheController) {
    // Gives only set and frame of what was drawn, as the place doesn't matter here.
    const auto draw = [&](int32_t frame, int32_t layer, bool reverse, bool force = false) {
        Veltolib::DrawButtons(g, 0, 0, frame, layer, reverse, force);
        std::vector<std::pair<int32_t, int32_t>> drawn;
        for (const Drawn& one : Take())
            drawn.emplace_back(one.set, one.frame);
        return drawn;
    };
    canvas.SetJoystickKeyReverse(true);
    canvas.joystickButtonType_ = Canvas::JOYSTICK_BUTTON_OFF;
    EXPECT_THAT(draw(2, 0, false), IsEmpty());
    canvas.joystickButtonType_ = 2;
    EXPECT_THAT(draw(18, 0, false), ElementsAre(std::pair(Veltolib::BUTTONS_PS4, 18)));
    // Layer 1 shows the frame 16 further on, 34 for 18, but only for some buttons: 20 stays as it
    // is.
    EXPECT_THAT(draw(18, 1, false), ElementsAre(std::pair(Veltolib::BUTTONS_PS4, 34)));
    EXPECT_THAT(draw(20, 1, false), ElementsAre(std::pair(Veltolib::BUTTONS_PS4, 20)));
    canvas.joystickButtonType_ = 3;
    // With reverse set, frames 0 and 1 trade places.
    EXPECT_THAT(draw(0, 0, true), ElementsAre(std::pair(Veltolib::BUTTONS_XBOX, 1)));
    EXPECT_THAT(draw(1, 0, true), ElementsAre(std::pair(Veltolib::BUTTONS_XBOX, 0)));
    // On this platform button 0 isn't drawn unless force is given, while 7 is drawn in any case.
    Config::APPLI_TYPE = Config::APPLITYPE_STEAM;
    EXPECT_THAT(draw(0, 0, false), IsEmpty());
    EXPECT_THAT(draw(7, 0, false), testing::SizeIs(1));
    EXPECT_THAT(draw(0, 0, false, true), testing::SizeIs(1));
}

TEST_F(TablesTest, ThePrivacyButtonOpensItsPage) {
    Config::URL_PRIVACY = u"https://example.org/priv.html";
    // Touch areas are registered while painting, so each paint drops those of the last one, opens
    // a new registration and only then draws.
    const auto paint = [&] {
        surface.ClearTouchComponent();
        surface.BeginTouchRegist(g);
        Veltolib::DrawPrivacyPolicy(g, 100, 50, Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_BOTTOM);
        return Take();
    };
    // Keeps the address that is opened, so that the test can read it.
    velto::teskel::ui::Browser browser;
    EXPECT_THAT(paint(), ElementsAre(Drawn{Veltolib::PRIVACY_POLICY, 0, 98, 48, 0, kSide}));
    // Anchored by its right and bottom edges at 100, 50, the sprite begins at 96, 46. The finger
    // is ten units outside on both axes and still has to hit.
    player.Touch(86, 36);  // the corner of its margin
    screen.DoEvents();
    EXPECT_THAT(paint(), ElementsAre(Drawn{Veltolib::PRIVACY_POLICY, 1, 98, 48, 0, kSide}));
    // The press only changes the frame; the page must not open before the finger is lifted.
    EXPECT_EQ(browser.opened, "");
    player.Lift(86, 36);
    screen.DoEvents();
    EXPECT_THAT(browser.opened,
                testing::StartsWith("https://example.org/priv.html?pid=" + std::to_string(Config::PID)));
    // The address is static and the fixture doesn't reset it, so the test has to.
    Config::URL_PRIVACY = nullptr;
}

TEST_F(TablesTest, MarksWrapAndFade) {
    // The count 17 comes round to frame 1. At twice the scale the side is 8, which moves the
    // middle from 12 to 14.
    Veltolib::DrawNewText(g, 10, 10, 17, 1);
    EXPECT_THAT(Take(), ElementsAre(Drawn{Veltolib::NEW, 1, 12, 12, 0, kSide}));
    Veltolib::DrawNewText(g, 10, 10, 2, 2);
    EXPECT_THAT(Take(), ElementsAre(Drawn{Veltolib::NEW, 2, 14, 14, 0, 2 * kSide}));

    // The last two numbers work as a step and the last step: 1 of 0 is past the end and draws
    // nothing, and 5 of 10 has grown from 80 to 100.
    Veltolib::DrawTouchEffect(g, 100, 100, 0, 0);
    EXPECT_THAT(Take(), ElementsAre(Drawn{0, 0, 100, 100, 0, 80}));
    Veltolib::DrawTouchEffect(g, 100, 100, 1, 0);
    EXPECT_THAT(Take(), IsEmpty());
    Veltolib::DrawTouchEffect(g, 100, 100, 5, 10);
    EXPECT_THAT(Take(), ElementsAre(Drawn{0, 0, 100, 100, 0, 100}));
    // The effect has to leave the render mode as plain copying, or whatever is drawn next would be
    // blended too.
    EXPECT_EQ(g.GetRenderModeOperator(), Graphics::OP_REPL);
}

TEST_F(TablesTest, FingerAndArrowsKnowTheirDirections) {
    using Framework::Component, Framework::System;
    // The finger is placed by its top left corner, so its middle is at 22, 32, while the arrows
    // below are centred on the point they are given.
    Component::DrawFinger(g, 20, 30, Dir::DOWN);
    EXPECT_THAT(Take(), ElementsAre(Drawn{Component::FINGER, Dir::DOWN, 22, 32, 0, kSide}));
    // Holds the arrow's frame for each direction in the order of the Dir values from UP on; a new
    // direction before END needs an entry here. It hides the constant of the same name above.
    constexpr int32_t kFrames[] = {4, 2, 5, 0};
    for (int32_t dir = Dir::UP; dir < Dir::END; dir++) {
        System::DrawArrow(g, 50, 50, dir, false);
        EXPECT_THAT(Take(), ElementsAre(Drawn{System::ARROW, kFrames[dir], 50, 50, 0, kSide}));
    }
}

}  // namespace
}  // namespace tarnwick::R
