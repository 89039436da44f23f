/*
 * Runs a world component on a test screen and checks its camera, cursor, drawing order and speech
 * balloons. The fixture's update and draw handlers pass each frame on to the world, so time moves
 * through Frames; a test that replaces the update handler also decides whether the world still
 * updates. Input comes as fingers, keys, stick or mouse, or goes straight to TouchCamera where
 * exact steps matter. World positions are separate from screen positions, which add the view's
 * offset of (20, 40) and the zoom.
 */
#include "framework/world/Camera.h"

#include <cmath>
#include <optional>

#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/teskel/ui/text/Balloon.h"
#include "framework/component/WorldComponent.h"
#include "framework/effect/Effect.h"
#include "framework/map/Cursor.h"
#include "framework/ui/VfFukidashi.h"
#include "framework/world/objects/BalloonObject.h"
#include "tests/TemporaryFolder.h"
#include "tests/framework/ScreenFixture.h"
#include "tests/framework/map/TestMap.h"

namespace tarnwick::velto::framework::world {
namespace {

using component::WorldComponent;
using objects::BalloonObject;
using objects::WorldObject;
using teskel::surface::TouchEvent;
using teskel::type::Point;
using teskel::type::PointF;
using teskel::ui::Balloon;
using testing::ElementsAre;
using ui::VfFukidashi;
using Border = WorldComponent::Border;
using Styles = BalloonObject::Styles;

// A world in a view of 200 x 100 on the top form.
class WorldOnScreen : public ScreenFixture {
protected:
    WorldOnScreen() {
        WorldComponent::CreateTouchKind();
        world->SetPosition(20, 40, 200, 100);
        screen->AddComponent(world);
        screen->onUpdate = [this] { world->Update(); };
        screen->onDraw = [this](Graphics& g) { world->Draw(g); };
        Frames(2);
    }
    // Every test also fails here if it left an error message. The handlers are removed before the
    // world that they use.
    ~WorldOnScreen() override {
        EXPECT_THAT(errors(), ElementsAre());
        screen->onUpdate = nullptr;
        screen->onDraw = nullptr;
        screen->RemoveComponent(world);
        VfFukidashi::Reset();
    }

    void SetBorder(float right, float bottom) {
        for (const auto& [side, at] : {std::pair(Border::Left, 0.0f),
                                       {Border::Top, 0},
                                       {Border::Right, right},
                                       {Border::Bottom, bottom}})
            world->SetBorder(side, at);
    }

    // The folder is a member because the map's files must stay there while the map is in use. It
    // is created when a test asks for a map, since most tests run without one.
    Ref<map::VfMap> AddMap(int32_t side) {
        folder.emplace(assets);
        return world->Add(folder->MakeMap(side, side));
    }

    const TemporaryFolder assets;
    std::optional<map::TestFolder> folder;
    const Ref<WorldComponent> world = New<WorldComponent>(u"world");
    // Refers into world, so it has to be declared after it.
    Camera& camera = world->Camera();
};

// ---- The camera

TEST_F(WorldOnScreen, TheViewStaysInsideTheBorderAtEveryZoom) {
    camera.SetPosition(-5000.5f, 70);
    EXPECT_EQ(camera.Position(), PointF(-5000.5f, 70)) << "there is none yet";
    SetBorder(1000, 150);
    const struct {
        int32_t zoom;
        PointF wanted, position;
    } cases[] = {
        {100, {-9, -9}, {0, 0}},         {100, {10.7f, 9999}, {10, 50}},
        {200, {9999, 9999}, {900, 100}}, {50, {9999, 0}, {600, -25}},  // higher than the world: in the middle
        {1, {0, 0}, {0, -25}},
    };
    for (const auto& c : cases) {
        camera.SetZoom(c.zoom);
        camera.SetPosition(c.wanted);
        EXPECT_EQ(camera.Position(), c.position) << c.zoom;
    }
    world->SetCursor(Point(9999, -5));
    EXPECT_EQ(world->Cursor(), Point(994, 0));
}

TEST_F(WorldOnScreen, ZoomingKeepsTheCentre) {
    camera.SetCenter(300, 300);
    camera.SetZoom(200);
    EXPECT_EQ(camera.Center(), PointF(300, 300));
    EXPECT_EQ(world->Cursor(), Point(300, 300));
    // At zoom 200 the view covers 100 x 50 and begins at (250, 275), so x is (310 - 250) * 2 = 120
    // and y is (300 - 275) * 2 = 50. These positions count from the view's corner, not the
    // screen's.
    EXPECT_EQ(world->GetScreenPosition(310, 300), PointF(120, 50));
    EXPECT_EQ(world->GetWorldPosition(120, 50), PointF(310, 300));

    java::io::ByteArrayOutputStream out;
    camera.Serialize(out);
    const Bytes saved = out.ToByteArray();
    // The zoom comes last in the record, and 200 fits into its lowest byte, so clearing that byte
    // makes the whole zoom 0.
    saved[saved.Length() - 1] = 0;
    java::io::ByteArrayInputStream in(saved);
    EXPECT_THROW(camera.Deserialize(in), FormatException) << "zoom 0";
}

TEST_F(WorldOnScreen, ItGlidesToAPointAndFollowsAnObject) {
    camera.SetCenter(0, 0);
    int32_t finished = 0;
    camera.SetTrackPoint(40, 80, 4, 0, [&] { finished++; });
    Frames(2);
    EXPECT_EQ(camera.Center(), PointF(20, 40));
    Frames(2);
    EXPECT_EQ(camera.Center(), PointF(40, 80));
    // Arriving and finishing are different moments: the camera is there after four frames, and the
    // callback comes in a later frame, once.
    EXPECT_EQ(finished, 0);
    Frames(3);
    EXPECT_EQ(finished, 1);

    const auto target = world->Add(New<WorldObject>());
    target->Position = {100, 100, 10};
    camera.SetFollowTarget(target, {5, 0}, 2, 2, 0);
    Frames(3);
    // The offset of 5 goes to x, and the height of 10 lifts the target on the screen, so y is 100
    // - 10 = 90.
    EXPECT_EQ(camera.Center(), PointF(105, 90));
    target->Position.X += 40;
    Frames();
    // The target is now at 145 with its offset. The camera takes two frames for the way, so after
    // one it has covered half of the 40.
    EXPECT_EQ(camera.Center(), PointF(125, 90));
    target->Dispose();
    // A disposed target is let go, so the camera doesn't hold on to an object that has left the
    // world.
    EXPECT_FALSE(camera.FollowTarget());
    EXPECT_FALSE(camera.IsTracking());
}

TEST_F(WorldOnScreen, AFingerTapsDragsAndThrowsIt) {
    Finger("down", 100, 80);
    Finger("move", 102, 80);
    Finger("up", 102, 80);
    Frames();
    EXPECT_EQ(camera.Position(), PointF(0, 0)) << "it only trembled";
    EXPECT_THAT(screen->pressed, ElementsAre(Canvas::KEY_SELECT));

    Finger("down", 100, 80);
    // The drag begins inside the view and keeps its hold when the finger leaves it. The world
    // follows the finger, so the camera moves the other way: 40 to the right and 120 up. No border
    // is set, which is why y may be negative.
    Finger("move", 60, 80);
    Finger("move", 60, 200);  // out of the view
    Frames(3);
    Finger("up", 60, 200);
    Frames(10);
    EXPECT_NEAR(camera.Position().X, 40, 1);
    EXPECT_NEAR(camera.Position().Y, -120, 1);
    // Still the one key press from the tap; a drag doesn't select.
    EXPECT_EQ(screen->pressed.size(), 1);

    camera.SetPosition(0, 0);
    // Sent directly to the camera, so the speed at release is exactly 20 per event. The drag
    // itself accounts for 20 and the glide after release for 45.
    for (const TouchEvent& e : {TouchEvent{.type = TouchEvent::TYPE_DOWN},
                                {.type = TouchEvent::TYPE_GRID_DRAG, .x = -20, .dx = -20},
                                {.type = TouchEvent::TYPE_UP}})
        camera.TouchCamera(view(), 0, e.type, 0, e);
    Frames(20);
    EXPECT_EQ(camera.Position().X, 20 + 45);
}

TEST_F(WorldOnScreen, APinchRestsAtAHundredUnlessItBeginsThere) {
    const auto pinch = [&](int32_t by) {
        camera.TouchCamera(view(), 0, TouchEvent::TYPE_PINCH, 0, {.pinch = by});
        return camera.Zoom();
    };
    EXPECT_EQ(pinch(-10), 90);
    EXPECT_EQ(pinch(10), 100);
    // Coming from 90, the zoom catches at 100 and needs 40 more to get free: 35 isn't enough, and
    // 10 more makes 45, which shows as 105.
    EXPECT_EQ(pinch(35), 100);
    EXPECT_EQ(pinch(10), 105);
    EXPECT_EQ(pinch(999), 200);
    camera.SetZoom(100);
    // Without pinches for a few frames the gesture is over. The next one begins at 100 and so
    // moves off at once.
    Frames(4);
    EXPECT_EQ(pinch(5), 105);
}

TEST_F(WorldOnScreen, AHeldKeyMovesTheCursorFasterAndFaster) {
    camera.SetCenter(0, 0);
    std::vector<int32_t> steps;
    screen->onUpdate = [&] {
        const int32_t before = world->Cursor().X;
        // The step is measured across both calls, so a second move within the same frame would
        // show up in the expected numbers.
        for (int call = 0; call < 2; call++)
            camera.MoveCursor(camera.Viewport(), true);
        const int32_t step = world->Cursor().X - before;
        if (step != 0 && (steps.empty() || steps.back() != step)) steps.push_back(step);
    };
    Play("hold Right");
    Frames(30);
    EXPECT_THAT(steps, ElementsAre(3, 6, 12));
    EXPECT_EQ(camera.Center(), PointF(world->Cursor()));
}

TEST_F(WorldOnScreen, TheStickMovesTheCursorAsFarOnTheScreenAtEveryZoom) {
    Config::JOYSTICK_ENABLE = true;
    screen->onUpdate = [this] { camera.MoveCursor(camera.Viewport(), true); };
    Play("stick leftstick1horizontal 1");
    for (const int32_t zoom : {100, 200, 50}) {
        camera.SetZoom(zoom);
        camera.SetCenter(0, 0);
        Frames();
        // The distance on the screen is 12 at each zoom, so in the world it is 12, 6 and 24.
        EXPECT_EQ(world->Cursor(), Point(1200 / zoom, 0));
    }
}

TEST_F(WorldOnScreen, AFingerAtTheEdgeSlidesTheWorldUpToItsBorder) {
    SetBorder(400, 400);
    camera.SetSwipeEnable(false);
    Camera::MoveCursorResult result;
    Finger("down", 120, 90);
    screen->onUpdate = [&] { result = camera.MoveCursor(camera.Viewport(), true); };
    // In the middle of the view the finger places the cursor, (120 - 20, 90 - 40) = (100, 50), and
    // the world stands still.
    Frames(3);
    EXPECT_FALSE(result.IsMove());
    EXPECT_EQ(world->Cursor(), Point(100, 50));

    Finger("move", 210, 90);
    EXPECT_TRUE(result.IsMove() && result.TouchScreenRight() && !result.TouchScreenDown());
    Frames(60);
    // The world is 400 wide and the view 200, so sliding ends at 200, and further frames change
    // nothing.
    EXPECT_EQ(camera.Position(), PointF(200, 0));
    EXPECT_EQ(world->Cursor(), Point(394, 50));
}

TEST_F(WorldOnScreen, TheMouseLeadsTheCursorWhileAScreenPicks) {
    map::Cursor& cursor = *AddMap(4)->Cursor();
    cursor.SetMouseEnable(true);
    camera.SetZoom(200);
    camera.SetPosition(10, 20);
    Config::APPLI_TYPE = Config::APPLITYPE_STEAM;
    canvas().NotePointer(Canvas::InputDevices::Mouse, {100, 100});
    Frames();
    // Turns 60 units of the form into real pixels at the screen's scale. Rounding up keeps the way
    // back from ending at 59.
    const int32_t pixels = static_cast<int32_t>(std::ceil(60 * view().scaleRatio_ / 100));
    teskel::ui::IApplication::SetMouseCursor({pixels, pixels});
    world->SetCursor(Point(5, 5));
    cursor.BeginMouse();
    // The form position 60 lies at (40, 20) in the view. At zoom 200 that is (20, 10) in the
    // world, and the camera's (10, 20) makes it (30, 30).
    EXPECT_EQ(world->Cursor(), Point(30, 30));
    cursor.EndMouse();
    EXPECT_EQ(world->Cursor(), Point(5, 5));
    // The mouse position is global and would otherwise lead the cursor in later tests.
    teskel::ui::IApplication::SetMouseCursor(Point::Null);
}

TEST_F(WorldOnScreen, ItKnowsTheCellsInView) {
    map::Location begin, end;
    camera.GetMapArea(begin, end);
    // Without a map there are no cells, and both ends stay null.
    EXPECT_FALSE(begin || end);
    const Point middle = AddMap(12)->GetCellCenter(6, 10);
    camera.SetCenter(PointF(middle));
    camera.GetMapArea(begin, end);
    // The view reaches three cells to each side of (6, 10). Downwards that would be row 13, but
    // the map of 12 cells ends at 11.
    EXPECT_EQ(begin, map::Location(3, 7));
    EXPECT_EQ(end, map::Location(9, 11)) << "the map ends there";
}

// ---- Drawing

TEST_F(WorldOnScreen, ObjectsAreRenderedFromBackToFrontAndThenDrawnFlat) {
    // Writes a letter for the drawing phase and one for its own name, so the text shows the order
    // of all calls.
    struct Marker : effect::Effect {
        Marker(std::string& calls, char name, float y) : calls(calls), name(name) { Position.Y = y; }
        void OnStaticRender(Graphics&) override { calls += {'s', name, ' '}; }
        void OnDynamicRender(Graphics&) override { calls += {'r', name, ' '}; }
        void OnDraw(Graphics&) override { calls += {'d', name, ' '}; }
        void OnDraw2D(Graphics&) override { calls += {'2', name, ' '}; }
        std::string& calls;
        char name;
    };
    std::string calls;
    const auto a = world->Add(New<Marker>(calls, 'a', 30));
    const auto b = world->Add(New<Marker>(calls, 'b', 10));
    const auto c = world->Add(New<Marker>(calls, 'c', 20));
    c->SetVisible(false);
    world->Refresh();
    Frames(2);
    // After Refresh the static pass runs once, in the order of adding, and isn't repeated in the
    // second frame. The dynamic pass goes by y, so b at 10 comes before a at 30. The flat passes
    // return to the order of adding, and the hidden c takes part in none.
    EXPECT_EQ(calls, "sa sb rb ra da db 2a 2b rb ra da db 2a 2b ");

    calls.clear();
    c->SetVisible(true);
    // Objects 0.6 apart tie, and those 1.2 apart don't. So c ties with a and with b, while a still
    // belongs before b. Such ties don't carry over from one pair to the next, so a plain
    // comparison sort can't be relied on for this order.
    a->Position.Y = 10, b->Position.Y = 11.2f, c->Position.Y = 10.6f;
    Frames(1);
    EXPECT_EQ(calls.substr(0, 9), "ra rb rc ")
        << "an object that ties with both neighbours keeps neither from its place";
}

// ---- Balloons

TEST_F(WorldOnScreen, ABalloonGivesWayOnlyToAnEqualOrMoreUrgentOne) {
    const int32_t mild = VfFukidashi::Regist(u"a", Balloon::Blue, Styles::Up, 4);
    const int32_t urgent = VfFukidashi::Regist(u"b", Balloon::Red, Styles::Shake, 5);
    const auto speaker = New<WorldObject>();
    EXPECT_FALSE(speaker->SetFukidashi(mild, -1, 0)) << "it isn't in a world";
    Config::DEBUG = true;
    // The same call that was merely refused throws once DEBUG is on.
    EXPECT_THROW(speaker->SetFukidashi(mild, -1, 0), InvalidOperationException);

    world->Add(speaker);
    EXPECT_TRUE(speaker->SetFukidashi(u"text", -1, 0, Balloon::Blue, Styles::Normal));
    // A balloon with free text has no registered id and reports -2; having no balloon is -1.
    EXPECT_EQ(speaker->GetFukidashiId(), -2);
    EXPECT_TRUE(speaker->SetFukidashi(urgent, -1, 0));
    EXPECT_FALSE(speaker->SetFukidashi(mild, -1, 0));
    EXPECT_FALSE(speaker->SetFukidashi(u"text", -1, 0, Balloon::Blue, Styles::Normal));
    // The same urgency is enough to replace a balloon. This one also brings an offset, which is
    // added to the speaker's position: (50 + 1, 50 + 2, 3).
    EXPECT_TRUE(speaker->SetFukidashi({1, 2, 3}, urgent, -1, 0));
    speaker->Position = {50, 50};
    Frames(30);
    EXPECT_EQ(speaker->FukidashiObject()->Position, PointF(51, 52, 3));
    // The speaker and one balloon: those that were replaced have left the world.
    EXPECT_EQ(world->Objects().size(), 2);
    speaker->SetVisible(false);
    EXPECT_EQ(speaker->GetFukidashiId(), -1);
    EXPECT_TRUE(VfFukidashi::GetText(2).IsNull());
}

TEST_F(WorldOnScreen, ABalloonsTimeIsThatOfItsWorldWhetherItIsPaintedOrNot) {
    const auto balloon = VfFukidashi::Add(*world, u"text", 5, 3, Balloon::Blue, Styles::Normal);
    Frames(4);
    screen->onDraw = nullptr;
    Frames();
    // The balloon waits 3 frames and then lasts 5. Five frames have passed, one of them unpainted,
    // and 5 - 3 = 2.
    EXPECT_EQ(balloon->frame_, 2);
    world->SetIsPlaying(false);
    // Added during the pause, this one does run in it, for 1 + 5 = 6 frames, while the balloon
    // from before the pause stands still at 2.
    const auto inPause = VfFukidashi::Add(*world, u"text", 5, 1, Balloon::Blue, Styles::Normal);
    Frames(5);
    EXPECT_FALSE(inPause->IsDisposed());
    Frames();
    EXPECT_TRUE(inPause->IsDisposed());
    EXPECT_EQ(balloon->frame_, 2);

    world->SetIsPlaying(true);
    screen->onUpdate = [this] { world->Update(), world->Update(); };
    Frames();
    EXPECT_EQ(balloon->frame_, 4) << "double speed";
    Frames();
    // The second double update brings the balloon past its fifth frame, and it removes itself from
    // the world.
    EXPECT_TRUE(world->Objects().empty());
}

}  // namespace
}  // namespace tarnwick::velto::framework::world
