// The drawing context on a recording device: what state does to what is drawn.
#include "base/teskel/ui/draw/Graphics.h"

#include <gmock/gmock.h>

#include "base/common/cfg/Config.h"
#include "base/teskel/graphics/MeshManager.h"
#include "base/teskel/ui/draw/RenderPass.h"
#include "base/teskel/ui/image/Image.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/text/Font.h"
#include "host/drawing/Screen.h"
#include "host/recording/RecordingDrawing.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using host::DrawCall;

constexpr int32_t kScreenWidth = 200, kScreenHeight = 100;

// The alpha type is set by hand, whatever the pixels are, because the choice of passes depends on
// it.
Ref<Image> MakePlainImage(int32_t width, int32_t height, int32_t alphaType = Image::ALPHATYPE_OPAQUE) {
    const Ref<Image> image = New<Image>(std::make_shared<host::Texture>(width, height));
    image->SetAlphaType(alphaType);
    return image;
}

// Most tests make a context of their own, which is gone before the device is. The canvas is shared
// by all tests, so every painting begun on it has to be ended.
class GraphicsTest : public testing::Test {
protected:
    GraphicsTest() { host::Screen::SetSize(kScreenWidth, kScreenHeight); }

    host::RecordingDrawing drawing;
    Canvas& canvas = Canvas::GetInstance();
};

// ---- State

TEST_F(GraphicsTest, PacksColours) {
    Graphics g;
    // Values outside 0 to 255 are brought to the nearer end: 300 and 400 become 0xFF and -5
    // becomes 0, while 20 stays as 0x14.
    g.SetColor(300, -5, 20, 400);
    EXPECT_EQ(g.GetColor(), static_cast<int32_t>(0xFFFF0014));
    // A half is 127.5 and is cut to 0x7F, not rounded up.
    EXPECT_EQ(Graphics::ColorToArgb({1, 0.5f, 0, 1}), static_cast<int32_t>(0xFFFF7F00));
    EXPECT_EQ(Graphics::ColorToRgb({1, 0, 0, 0}), Graphics::RED);
}

TEST_F(GraphicsTest, PlacesBoxesByAnchors) {
    constexpr int32_t kMiddle = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE;
    // The centre wins over the right edge, which would give 5. Half the size is 2.5, and 7.5
    // becomes 8; the variant with floats below also gives whole numbers.
    EXPECT_EQ(Graphics::GetAnchorPosition(10, 10, 5, 5, kMiddle | Graphics::ANCHOR_RIGHT), type::Point(8, 8));
    EXPECT_EQ(Graphics::GetAnchorPosition(10, 10, 5, 5, Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_BOTTOM),
              type::Point(5, 5));
    EXPECT_EQ(Graphics::GetAnchorPositionF(10, 10, 5, 5, kMiddle), type::PointF(8, 8));
}

TEST_F(GraphicsTest, ClipsInPixelsOfTheTarget) {
    Graphics g;
    g.SetClip(-0.5f, 10, 50, 20);
    EXPECT_EQ(g.GetClip(), type::Rect(0, 10, 50, 20));
    // Cuts the area -0.5 to 49.5 down to 40 to 49.5, hence a width of 9.5. With true the old clip
    // is kept on the stack; with false, as in the next call, the top is replaced. One PopClip()
    // therefore leads back to the first area.
    g.ClipRect(40, 0, 100, 15, true);
    EXPECT_EQ(g.GetRenderRect(), type::RectF(40, 10, 9.5f, 5));
    g.ClipRect(100, 100, 10, 10, false);
    EXPECT_EQ(g.GetRenderRect(), type::RectF(100, 100, 0, 0)) << "nothing is left";
    g.PopClip();
    EXPECT_EQ(g.GetRenderRect(), type::RectF(-0.5f, 10, 50, 20));

    g.Scale(150);
    // Scaling applies to the place and the size alike: 10 becomes 15 and 100 becomes 150.
    g.SetRenderRect(10, 10, 100, 100);
    EXPECT_EQ(g.GetRenderRect(), type::RectF(15, 15, 150, 150));
    g.Scale(100);
    g.Screen(800, 600);
    EXPECT_EQ(g.GetRenderRect(), type::RectF(112, 212, 800, 600));
}

TEST_F(GraphicsTest, PopsAllStacksAtOnce) {
    Graphics g;
    g.PushBlendMode(Graphics::BLEND_COLOR, Graphics::RED);
    // Remembers how high each stack is, and EndState() takes off all that came later, however many
    // there are: two clips, a matrix, a blend mode and a font. The colour mode pushed before it
    // stays.
    g.BeginState();
    g.PushClip(1, 1, 2, 2);
    g.PushClip(1, 1, 1, 1);
    g.PushMatrix(Matrix::Scale(2, 2, 0, 0));
    g.PushBlendMode(Graphics::BLEND_NONE, 0);
    g.PushFont(20);
    g.EndState();
    EXPECT_EQ(g.GetRenderRect(), type::RectF(0, 0, kScreenWidth, kScreenHeight));
    EXPECT_FALSE(g.CheckLocalMatrix());
    EXPECT_EQ(g.GetBlendMode(), Graphics::BLEND_COLOR);
    EXPECT_EQ(g.GetFont().GetHeight(), 12);
}

TEST_F(GraphicsTest, RefusesUnknownBlendModes) {
    Graphics g;
    EXPECT_THROW(g.SetBlendMode(4, 0), ArgumentException);
    // The mode is checked before anything is stored, so a refused call leaves the old one in
    // force.
    EXPECT_EQ(g.GetBlendMode(), Graphics::BLEND_NONE);
}

// ---- Matrices

struct Placing {
    const char* what;
    // A plain function pointer, so the lambdas in the table cannot capture anything; all they need
    // comes with g.
    void (*prepare)(Graphics& g);
    float x, y;      // where a corner is drawn
    float toX, toY;  // where it lands, from the top
};

TEST_F(GraphicsTest, PlacesPrimitives) {
    constexpr auto kTurn = [](Graphics& g) { g.PushMatrix(Matrix::Rotate(90, 0, 0)); };
    // With an origin of 5 and a scale of 200 percent, 10 lands on (5 + 10) * 2 = 30: the origin is
    // scaled too.
    const Placing placings[] = {
        {"as it is", [](Graphics&) {}, 30, 20, 30, 20},
        {"by origin and scale", [](Graphics& g) { g.SetOrigin(5, 5), g.Scale(200); }, 10, 10, 30, 30},
        {"a local matrix acts about the position itself", kTurn, 30, 20, 30, 20},
        {"inside a system, about the system's origin",
         [](Graphics& g) {
             // Pushed before the system, the matrix turns the offset 30,20 about 50,50. The offset
             // becomes -20,30, and the corner lands on 30,80.
             g.PushMatrix(Matrix::Rotate(90, 0, 0));
             g.BeginLocalCoordination({50, 50});
         },
         30, 20, 30, 80},
        {"but what is pushed inside, about the position",
         [](Graphics& g) {
             // Pushed inside the system, the matrix turns the rectangle about its own corner,
             // which stays at 50 + 30 and 50 + 20.
             g.BeginLocalCoordination({50, 50});
             g.PushMatrix(Matrix::Rotate(90, 0, 0));
         },
         30, 20, 80, 70},
    };
    for (const Placing& placing : placings) {
        Graphics g;
        placing.prepare(g);
        // Drawing may change the matrix for a while but has to put it back; the last check of the
        // loop compares the two.
        const Matrix before = g.GetScreenMatrix();
        drawing.Take();
        g.FillRect(placing.x, placing.y, 1, 1);
        // The last call is the rectangle itself, as writing the clip may have recorded others
        // before it.
        const host::Vertex corner = drawing.Take().back().vertices.at(0);
        EXPECT_NEAR(corner.x, placing.toX, 1e-4) << placing.what;
        EXPECT_NEAR(kScreenHeight - corner.y, placing.toY, 1e-4) << placing.what;
        EXPECT_EQ(g.GetScreenMatrix().GetValues(), before.GetValues()) << placing.what;
    }
}

TEST_F(GraphicsTest, SqueezesWhatIsTooWide) {
    Graphics g;
    int32_t x = 40, width = 80;
    // Both values are changed by the call: one then draws from 0 to 100, and a matrix squeezes
    // that into the 80 pixels from 40 on, so 100 lands on 40 + 100 * 0.8 = 120.
    g.BeginStretchArea(x, width, 100);
    EXPECT_EQ(x, 0);
    EXPECT_EQ(width, 100);
    const graphics::RectangleF box = g.GetTransRect({0, 0, 100, 10});
    EXPECT_FLOAT_EQ(box.left, 40);
    EXPECT_FLOAT_EQ(box.right, 120);
    // Takes the matrix off again. Whether an area is open is asked of the class and not of one
    // context, so one left open would also be seen by others.
    g.EndStretchArea();
    EXPECT_FALSE(Graphics::IsStretchArea());
    EXPECT_FALSE(g.CheckLocalMatrix());

    width = 120;
    g.BeginStretchArea(x, width, 100);
    EXPECT_FALSE(Graphics::IsStretchArea()) << "it is wide enough";
}

// ---- Passes

struct Mode {
    int32_t op, source, target;
    std::vector<std::string> draws;  // of a white rectangle: state and colour
};

TEST_F(GraphicsTest, DrawsRenderModesInPasses) {
    // Source and target are weights out of 255. If no single blend does for both, the target is
    // first dimmed by the rest, 255 - 100 = 155 or 0x9B, and the source is then added with 100 or
    // 0x64. Weights that complete each other, such as 100 and 155, need one pass, and a source of
    // 0 that keeps the whole target needs none.
    const Mode modes[] = {
        {Graphics::OP_REPL, 255, 77, {"#FFFFFFFF"}},
        {Graphics::OP_REPL, 128, 0, {"#FF808080"}},
        {Graphics::OP_ADD, 255, 1, {"#FFFFFFFF"}},
        {Graphics::OP_ADD, 128, 128, {"#80FFFFFF"}},
        {Graphics::OP_ADD, 0, 255, {}},
        {Graphics::OP_ADD, 100, 100, {"Dim #9BFFFFFF", "Add #64FFFFFF"}},
        {Graphics::OP_SUB, 0, 200, {"Dim #37FFFFFF"}},
        {Graphics::OP_SUB, 255, 255, {"Subtract #FFFFFFFF"}},
        {Graphics::OP_SUB, 100, 155, {"SubtractOver #64FFFFFF"}},
    };
    // The value of the blend state is the index, so the names must keep the order of that
    // enumeration.
    constexpr const char* kBlends[] = {"Replace ", "", "Add ", "Dim ", "SubtractOver ", "Subtract "};
    Graphics g;
    g.SetColor(Graphics::WHITE);
    // Without this the writing of the clip could add calls of its own, and every recorded call is
    // compared here.
    g.SetClipEnable(false);
    for (const Mode& mode : modes) {
        g.SetRenderMode(mode.op, mode.source, mode.target);
        drawing.Take();
        g.FillRect(0, 0, 10, 10);
        std::vector<std::string> draws;
        for (const DrawCall& call : drawing.Take()) {
            char color[12];
            std::snprintf(color, sizeof color, "#%08X",
                          static_cast<uint32_t>(Graphics::ColorToArgb(call.vertices[0].color)));
            draws.push_back(kBlends[static_cast<size_t>(call.material.state.blend)] + std::string(color));
        }
        EXPECT_EQ(draws, mode.draws) << mode.op << ' ' << mode.source << ' ' << mode.target;
    }
}

TEST_F(GraphicsTest, SplitsImagesWithSolidAndTranslucentParts) {
    const Ref<Image> both = MakePlainImage(8, 8, Image::ALPHATYPE_OPATRANS);
    Graphics screen, batched(MakePlainImage(64, 64));
    // A context that collects for an image draws the solid and the translucent parts in separate
    // passes. Adding with 100 and 100 needs two passes for each, which makes four.
    EXPECT_EQ(batched.GetRenderPass(both.Get()).size(), 2U);
    EXPECT_EQ(screen.GetRenderPass(both.Get()).size(), 1U) << "drawn at once";
    batched.SetRenderMode(Graphics::OP_ADD, 100, 100);
    EXPECT_EQ(batched.GetRenderPass(both.Get()).size(), 4U);
}

TEST_F(GraphicsTest, MovesColoursOnlyWhereSomethingIsAdded) {
    Graphics g;
    g.SetClipEnable(false);
    g.SetBlendMode(Graphics::BLEND_COLOR, Graphics::RED);
    g.SetRenderMode(Graphics::OP_ADD, 100, 100);
    drawing.Take();
    // The first pass dims what is there and keeps the blue given here. The second adds, and there
    // the red of the blend mode takes its place. The mode is in force again afterwards.
    g.FillRect(0, 0, 10, 10, Graphics::BLUE);
    const std::vector<DrawCall> draws = drawing.Take();
    ASSERT_EQ(draws.size(), 2U);
    EXPECT_EQ(draws[0].vertices[0].color.b, 1) << "the plain colour darkens";
    EXPECT_EQ(draws[1].vertices[0].color.r, 1);
    EXPECT_EQ(draws[1].vertices[0].color.b, 0);
    EXPECT_EQ(g.GetBlendMode(), Graphics::BLEND_COLOR);

    g.SetRenderMode();
    // The light is 0x80FFFF00. Its alpha is its strength: red and green become 255 * 128 / 255 =
    // 0x80, blue stays 0, and the drawn colour itself remains opaque.
    g.SetBlendMode(Graphics::BLEND_LIGHT, 0x80FFFFFF & ~0xFF);
    drawing.Take();
    g.FillRect(0, 0, 10, 10, Graphics::WHITE);
    EXPECT_EQ(Graphics::ColorToArgb(drawing.Take().at(0).vertices[0].color),
              static_cast<int32_t>(0xFF808000));
}

// ---- Shapes

TEST_F(GraphicsTest, ShapesCoverTheirPixels) {
    struct Shape {
        const char* what;
        void (*draw)(Graphics& g);
        float left, top, right, bottom;
    };
    // DrawRect includes the pixels at its far edges and so covers 11 by 11, while the other two
    // stay within 10 by 10. Inside a graph a line of width 1 lies one pixel higher and ends at 10
    // instead of 11.
    const Shape shapes[] = {
        {"DrawRect", [](Graphics& g) { g.DrawRect(0, 0, 10, 10); }, 0, 0, 11, 11},
        {"DrawRect2", [](Graphics& g) { g.DrawRect2(0, 0, 10, 10); }, 0, 0, 10, 10},
        {"DrawRectPoint", [](Graphics& g) { g.DrawRectPoint(0, 0, 10, 10); }, 0, 0, 10, 10},
        {"a straight line", [](Graphics& g) { g.DrawLine(0, 5, 10, 5, 1); }, 0, 5, 11, 6},
        {"in a graph", [](Graphics& g) { g.BeginLineGraph(), g.DrawLine(0, 5, 10, 5, 1); }, 0, 4, 10, 5},
        {"a thick line", [](Graphics& g) { g.DrawLine(0, 5, 10, 5, 3); }, 0, 3, 10, 6},
        {"a triangle", [](Graphics& g) { g.FillTriangle(1, 2, 11, 2, 1, 12); }, 1, 2, 11, 12},
        {"a quarter", [](Graphics& g) { g.FillArc(0, 0, 20, 20, 0, 90); }, 10, 0, 20, 10},
        {"backwards", [](Graphics& g) { g.FillArc(0, 0, 20, 20, 0, -90); }, 10, 10, 20, 20},
        {"an outline", [](Graphics& g) { g.DrawArc(0, 0, 20, 20, 0, 360, 2); }, 0, 0, 20, 20},
    };
    for (const Shape& shape : shapes) {
        Graphics g;
        drawing.Take();
        shape.draw(g);
        // Starts inside out, so the first corner sets all four sides.
        graphics::RectangleF box{1000, 1000, -1000, -1000};
        // Kept in a variable so that the corners live as long as the loop below. The last call
        // alone is measured; a shape must put its whole extent into it.
        const std::vector<DrawCall> calls = drawing.Take();
        for (const host::Vertex& v : calls.back().vertices) {
            const float y = kScreenHeight - v.y;
            box = {std::min(box.left, v.x), std::min(box.top, y), std::max(box.right, v.x),
                   std::max(box.bottom, y)};
        }
        EXPECT_NEAR(box.left, shape.left, 1e-4) << shape.what;
        EXPECT_NEAR(box.top, shape.top, 1e-4) << shape.what;
        EXPECT_NEAR(box.right, shape.right, 1e-4) << shape.what;
        EXPECT_NEAR(box.bottom, shape.bottom, 1e-4) << shape.what;
    }
}

TEST_F(GraphicsTest, CutsArcsAtTheSameAnglesEverywhere) {
    Graphics g;
    drawing.Take();
    g.DrawArc(0, 0, 100, 100, 0, 360, 1);
    // A full turn in 80 steps is 4.5 degrees for each. As the first step is double, 79 pieces
    // remain, with two triangles or six corners each.
    EXPECT_EQ(drawing.Take().back().vertices.size(), 79U * 6) << "80 steps, the first one double";
    g.DrawArc(0, 0, 100, 100, 0, 360, 0);
    EXPECT_EQ(drawing.Take().back().kind, DrawCall::Kind::Lines);
    g.FillArc(0, 0, 20, 20, 0, 90);
    // The smaller circle is cut every 8 degrees. The first step goes to 16, nine more reach 88,
    // and a short one ends at 90: eleven triangles.
    EXPECT_EQ(drawing.Take().back().vertices.size(), 11U * 3) << "to 16, 24, 32 … 88 and 90 degrees";
}

TEST_F(GraphicsTest, FillsTheBendOfALineGraph) {
    Graphics g;
    g.BeginLineGraph();
    g.DrawLine(10, 10, 20, 10, 4);
    // Drops the first line, so that the triangle counted next can come from the bend alone. The
    // second line starts at 20,10, where the first one ended.
    drawing.Take();
    g.DrawLine(20, 10, 20, 20, 4);
    EXPECT_EQ(drawing.Of(DrawCall::Kind::Triangles).size(), 1U);
    drawing.Take();
    g.DrawLine(50, 50, 60, 55, 4);
    EXPECT_TRUE(drawing.Of(DrawCall::Kind::Triangles).empty()) << "it begins elsewhere";
}

// ---- Clip and brackets

TEST_F(GraphicsTest, WritesTheClipOnlyWhenItChanged) {
    Graphics g;
    // Counts the calls that write the clip and empties the recording, so each count covers what
    // was drawn since the last.
    const auto marks = [&] {
        int32_t count = 0;
        for (const DrawCall& call : drawing.Take())
            count += call.material.state.stencil == host::DrawState::Stencil::Mark;
        return count;
    };
    marks();
    g.SetClip(0, 0, 50, 50);
    g.FillRect(0, 0, 10, 10);
    g.FillRect(0, 0, 10, 10);
    EXPECT_EQ(marks(), 1);
    // Switching the clip on, even if it was on already, makes the next drawing write it again.
    // While it is off, a new clip is not written at all.
    g.SetClipEnable(true);
    g.FillRect(0, 0, 10, 10);
    EXPECT_EQ(marks(), 1) << "it may have been overwritten";
    g.SetClipEnable(false);
    g.SetClip(0, 0, 20, 20);
    g.FillRect(0, 0, 10, 10);
    EXPECT_EQ(marks(), 0);
}

TEST_F(GraphicsTest, CollectsInBrackets) {
    Graphics* g = canvas.BeginPaint();
    ASSERT_TRUE(g);
    EXPECT_EQ(canvas.BeginPaint(nullptr, -1), nullptr) << "the screen is being painted";
    // From here on rectangles are collected and do not reach the device. The second
    // BeginGLRender() sends off what has been collected and opens another bracket, so after one
    // EndGLRender() there is still one open.
    g->BeginGLRender(false);
    g->FillRect(0, 0, 10, 10, Graphics::RED);
    g->FillRect(5, 5, 10, 10, Graphics::BLUE);
    EXPECT_TRUE(drawing.Of(DrawCall::Kind::Mesh).empty());
    g->BeginGLRender(false);
    EXPECT_EQ(drawing.Of(DrawCall::Kind::Mesh).size(), 1U) << "both in one";
    g->FillRect(0, 0, 1, 1);
    g->EndGLRender();
    EXPECT_TRUE(g->IsGLRender());
    // Closes the bracket that is still open. The single pixel makes the second mesh, and Of()
    // still finds the first.
    canvas.EndPaint();
    EXPECT_FALSE(g->IsGLRender());
    const std::vector<DrawCall> meshes = drawing.Of(DrawCall::Kind::Mesh);
    ASSERT_EQ(meshes.size(), 2U);
    // The depth as the screen sees it: the z of the corner times the scale for z in the matrix.
    const float z = meshes[0].vertices[0].z * meshes[0].matrix.values[10];
    EXPECT_TRUE(-100 < z && z < -99) << "from the far end of the screen's depths, but " << z;
    EXPECT_LT(meshes[0].vertices.back().z, meshes[0].vertices[0].z) << "later ones are nearer";
    // The context stays the current one after painting has ended, and the canvas can be opened
    // again.
    EXPECT_EQ(Graphics::GetCurrent(), g);
    EXPECT_TRUE(canvas.BeginPaint());
    canvas.EndPaint();
}

}  // namespace
}  // namespace tarnwick::velto::teskel::ui
