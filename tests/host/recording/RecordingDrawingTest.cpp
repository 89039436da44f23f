/*
 * Draws one frame through the current Drawing while a RecordingDrawing takes its place, then
 * compares what was recorded with readable lines. Constructing the recording redirects
 * Drawing::Current, and the end of the inner block gives the earlier drawing back. Inside the
 * block the order matters: draw first, look at single calls next, and take the lines last.
 */
#include "host/recording/RecordingDrawing.h"

#include <gmock/gmock.h>

#include "host/drawing/Camera.h"

namespace tarnwick::host {
namespace {

using testing::ElementsAre;

class Portrait : public Camera {
public:
    Portrait() : Camera(0, When::OnDemand) { target = std::make_shared<RenderTarget>(64, 32); }

protected:
    // An alpha of 0.5 is recorded as 7F, because 0.5 * 255 = 127.5 is cut off and not rounded up
    // to 80. Alpha stands before red, green and blue.
    void Render() override { Drawing::Current().ClearColor({1, 0, 0, 0.5f}); }
};

TEST(RecordingDrawingTest, DescribesWhatWasDrawn) {
    Drawing& before = Drawing::Current();
    {
        RecordingDrawing recording;
        Drawing& drawing = Drawing::Current();
        const auto map = std::make_shared<Texture>(8, 4);
        recording.Name(map, "map");

        drawing.BeginFrame();
        drawing.Use({{.blend = DrawState::Blend::Add, .depthTest = false}, map, {1, 0, 0, 0.5f}});
        // The camera draws between Use and Draw, yet the triangles below must still be recorded
        // with the state and texture chosen before it.
        Portrait().RenderNow();
        const Vertex corners[] = {{0, 0, -99.5f}, {8, 0, 0, 1, 0}, {8, 4, 0, 1, 1, {0, 1, 0, 1}}};
        drawing.Draw(Drawing::List::Triangles, corners);
        Mesh mesh;
        mesh.vertices = {{1, 1}, {2, 1}, {2, 2}, {1, 2}};
        // The record resolves the indices, so four vertices become six corners, with (1,1) and
        // (2,2) named twice.
        mesh.indices = {0, 1, 2, 0, 2, 3};
        drawing.Use({});
        drawing.Draw(mesh, {});
        drawing.BeginGroup({10, 20, 30, 40});
        drawing.DrawTexture({1, 2, 8, 4}, std::make_shared<Texture>(2, 2), {0, 0, 1, 1}, false);
        drawing.DrawLabel({3, 4, 1, 24}, u"空港", {.size = 12, .style = FontStyle::Bold});
        drawing.EndGroup();
        drawing.EndFrame();

        EXPECT_EQ(recording.Of(DrawCall::Kind::Label).at(0).text, u"空港");
        // Taking the lines also empties the record, so single calls have to be looked up before
        // this.
        EXPECT_THAT(recording.TakeLines(),
                    ElementsAre("BeginFrame",  //
                                "BeginCamera 64x32", "ClearColor #7FFF0000", "EndCamera 64x32",
                                "Triangles map Add noDepthTest mix #7FFF0000: "
                                "(0,0,-99.5 @0,0) (8,0 @1,0) (8,4 @1,1 #FF00FF00)",
                                "Mesh: (1,1) (2,1) (2,2) (1,1) (2,2) (1,2)",  //
                                "BeginGroup 10,20 30x40",                     //
                                "Texture 2x2 Replace 1,2 8x4 part 0,0 1x1",   //
                                "Label 3,4 1x24 size 12 Bold: 空港",          //
                                "EndGroup", "EndFrame"));
        EXPECT_TRUE(recording.Calls().empty());
    }
    EXPECT_EQ(&Drawing::Current(), &before);
}

}  // namespace
}  // namespace tarnwick::host
