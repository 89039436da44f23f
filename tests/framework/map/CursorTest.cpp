// The focus under a mouse.
#include "framework/map/Cursor.h"

#include "framework/world/Camera.h"
#include "tests/TemporaryFolder.h"
#include "tests/framework/ScreenFixture.h"
#include "tests/framework/map/TestMap.h"

namespace tarnwick::velto::framework::map {
namespace {

// The members depend on each other in the order of their declaration: the folder needs the path,
// the map needs the folder, and cursor_ refers into the map. Moving one of them would use another
// before it exists.
class CursorTest : public ScreenFixture {
protected:
    CursorTest() {
        world_->Add(map_);
        map_->BuildAtOnce(TestFolder::kBench, 1, 1);
        cursor_.SetMouseEnable(true);
        Config::APPLI_TYPE = Config::APPLITYPE_STEAM;  // only there a mouse points without pressing
        canvas().NotePointer(Canvas::InputDevices::Mouse, {100, 100});
    }
    // The pointer's position is static and would outlast the test.
    ~CursorTest() override { teskel::ui::IApplication::SetMouseCursor(Point::Null); }

    // A frame in which a screen finds this under the mouse; what has the focus after it.
    Ref<VfBuilding> Pick(const Ref<VfBuilding>& found, int32_t x = 100) {
        // A frame passes first, so two picks never share one. The position is set before
        // BeginMouse, and what was found counts only between BeginMouse and EndMouse.
        Frames();
        teskel::ui::IApplication::SetMouseCursor({x, 100});
        cursor_.BeginMouse();
        cursor_.SetFocusBuilding(found);
        cursor_.EndMouse();
        return cursor_.FocusBuilding();
    }

    const TemporaryFolder assets_;
    const TestFolder folder_{assets_.Path()};
    const Ref<component::WorldComponent> world_ = New<component::WorldComponent>(u"world");
    const Ref<TestMap> map_ = folder_.MakeMap(3, 3);
    Cursor& cursor_ = *map_->Cursor();
};

TEST_F(CursorTest, WhatTheMouseHasLeftKeepsTheFocusForAWhile) {
    const Ref<VfBuilding> bench = map_->GetBuilding(0);
    Pick(bench);
    // The focus survives KEEP_TIMES - 1 picks that find nothing and is lost with the next. If
    // KEEP_TIMES were 3, two empty picks would still give the bench and the third would not.
    for (int32_t frame = 1; frame < Cursor::KEEP_TIMES; frame++)
        ASSERT_EQ(Pick(nullptr), bench) << frame;
    EXPECT_FALSE(Pick(nullptr));

    // Dragging, and below it destroying the building, end the focus at once instead of after
    // KEEP_TIMES.
    Pick(bench);
    cursor_.MouseDrag();
    EXPECT_FALSE(Pick(nullptr));

    Pick(bench);
    map_->Destruct(bench->Mapchip());
    EXPECT_FALSE(Pick(nullptr));
}

TEST_F(CursorTest, TheMouseHasMovedOnlyFromOneFrameToTheNext) {
    const auto movedTo = [&](int32_t x) {
        Pick(nullptr, x);
        return cursor_.changeMouse_;
    };
    EXPECT_FALSE(movedTo(100));
    EXPECT_TRUE(movedTo(140));
    EXPECT_FALSE(movedTo(140));
    // This frame passes without the mouse being read, so the step from 140 to 180 spans two frames
    // and does not count.
    Frames();
    EXPECT_FALSE(movedTo(180));
    // The pointer moves from 180 to 220 in neighbouring frames, but while the camera is being
    // moved this is not taken for a movement of the mouse.
    world_->Camera().SetTrackPoint(50, 50, 100, 0);
    EXPECT_FALSE(movedTo(220));
}

}  // namespace
}  // namespace tarnwick::velto::framework::map
