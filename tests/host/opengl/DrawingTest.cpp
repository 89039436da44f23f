/*
 * Draws small figures through Drawing, reads the pixels back and compares them with colours worked
 * out by hand. Figures go either to a headless display of 32 by 24 pixels or, through the camera
 * Picture, to a render target of their own. Drawing keeps the material last given to Use for the
 * draws that follow, so the order of Use, Draw and the reading matters in each test. Fill, Quad
 * and the pixel readers count y from the bottom, while groups, labels and DrawTexture count it
 * from the top of the screen.
 */
#include "host/drawing/Drawing.h"

#include <gtest/gtest.h>

#include <functional>
#include <stdexcept>

#include "host/drawing/Camera.h"
#include "host/drawing/Screen.h"
#include "host/files/Files.h"
#include "host/loop/Application.h"
#include "tests/Paths.h"

namespace tarnwick::host {

// For messages of failed tests.
void PrintTo(const Color& color, std::ostream* out) {
    *out << "(" << color.r << ", " << color.g << ", " << color.b << ", " << color.a << ")";
}

namespace {

using Blend = DrawState::Blend;
using Keep = DrawState::Keep;
using Stencil = DrawState::Stencil;
using List = Drawing::List;

// Channels of exactly 0 or 1 survive storage in few bits unchanged, so these colours can be
// compared with == where mixed ones need IsNear.
constexpr Color kRed{1, 0, 0, 1}, kGreen{0, 1, 0, 1}, kBlue{0, 0, 1, 1}, kBlack{0, 0, 0, 1},
    kNothing{0, 0, 0, 0};
// Puts a figure down as it is: no blending with what lies there and no regard to depth.
constexpr DrawState kFlat{.blend = Blend::Replace, .depthTest = false};

// A camera that renders a function given by the test into its own target, and only when Paint asks
// for it. Its target keeps the result, so At can be called after Paint, or even during it.
class Picture : public Camera {
public:
    Picture(int32_t width, int32_t height, std::function<void()> paint = {},
            Texture::Format format = Texture::Format::Argb32)
        : Camera(0, When::OnDemand), paint_(std::move(paint)) {
        target = std::make_shared<RenderTarget>(width, height, format);
        // Half the height and the centre as position make one unit one pixel, with the origin in
        // the lower left corner: 8 by 8 pixels give a position of (4, 4) and a view from 0 to 8.
        halfHeight = static_cast<float>(height) / 2;
        position = {static_cast<float>(width) / 2, halfHeight};
    }

    void Paint(std::function<void()> paint) {
        paint_ = std::move(paint);
        RenderNow();
    }

    Color At(int32_t x, int32_t y) const {
        Texture pixel(1, 1);
        Drawing::Current().ReadTarget(*target, x, y, 1, 1, pixel);
        return pixel.Pixel(0, 0);
    }

protected:
    void Render() override { paint_(); }

private:
    // Stays empty when the constructor got no function. Paint must then supply one before anything
    // renders, as calling an empty std::function throws.
    std::function<void()> paint_;
};

// Four corners counterclockwise from the lower left, with texture coordinates from 0 to 1 across
// the figure. List::Quads takes them four at a time; a mesh needs the indices of QuadMesh as well.
std::vector<Vertex> Quad(const Rect& at, const Color& color, float z = 0) {
    const float right = at.x + at.width, top = at.y + at.height;
    return {{at.x, at.y, z, 0, 0, color},
            {right, at.y, z, 1, 0, color},
            {right, top, z, 1, 1, color},
            {at.x, top, z, 0, 1, color}};
}

Mesh QuadMesh(const Rect& at, const Color& color, float z) {
    Mesh mesh;
    mesh.vertices = Quad(at, color, z);
    // Two triangles that share the diagonal from corner 0 to corner 2.
    mesh.indices = {0, 1, 2, 0, 2, 3};
    return mesh;
}

std::shared_ptr<Texture> Plain(const Color& color, Texture::Format format = Texture::Format::Argb32) {
    auto texture = std::make_shared<Texture>(1, 1, format);
    texture->SetPixel(0, 0, color);
    // What SetPixel writes is not drawn before an Upload.
    texture->Upload();
    return texture;
}

// Sends the colour through PNG and back, to get a texture that was decoded from file data instead
// of filled pixel by pixel.
std::shared_ptr<Texture> FromFile(const Color& color) {
    auto texture = std::make_shared<Texture>(1, 1);
    texture->Decode(Plain(color)->EncodePng());
    return texture;
}

void Fill(const Rect& at, const Color& color, const DrawState& state = kFlat, float z = 0) {
    // This state stays in use after Fill returns, and it has no texture. A later Draw without its
    // own Use would take it over.
    Drawing::Current().Use({state});
    Drawing::Current().Draw(List::Quads, Quad(at, color, z));
}

testing::AssertionResult IsNear(const Color& is, const Color& wanted) {
    // One step of an 8-bit channel may be lost to rounding; the extra hundredth absorbs float
    // errors in the comparison itself.
    const auto near = [](float a, float b) { return std::abs(a - b) < 1.01f / 255; };
    if (near(is.r, wanted.r) && near(is.g, wanted.g) && near(is.b, wanted.b) && near(is.a, wanted.a)) {
        return testing::AssertionSuccess();
    }
    return testing::AssertionFailure()
           << testing::PrintToString(is) << " instead of " << testing::PrintToString(wanted);
}

class DrawingTest : public testing::Test {
protected:
    static constexpr Rect kAll{0, 0, 8, 8};

    Color ScreenAt(int32_t x, int32_t y) {
        // The size given here does not matter, as ReadScreen makes the texture as large as the
        // screen.
        Texture shot(1, 1);
        drawing.ReadScreen(shot);
        return shot.Pixel(x, y);
    }

    const std::unique_ptr<Display> display = Display::OpenHeadless(32, 24);
    Drawing& drawing = Drawing::Current();
};

TEST_F(DrawingTest, BlendsByTheFormulas) {
    // A target stores only 0 to 1, so the wanted value is cut likewise: Subtract with a red of 1
    // at alpha 1 on 0.8 gives -0.2, stored as 0.
    const auto cut = [](float value) { return std::min(std::max(value, 0.0f), 1.0f); };
    struct Row {
        Blend blend;
        std::function<float(float c, float a, float d)> color;
        std::function<float(float a, float da)> alpha;
    };
    // In the formulas c and a are the colour and alpha drawn, d and da those already there. Over
    // with a red of 0.4 at alpha 0.4 on an opaque 0.8 gives 0.4 * 0.4 + 0.8 * 0.6 = 0.64, and an
    // alpha of 0.4 + 1 * 0.6 = 1.
    const Row rows[] = {
        {Blend::Replace, [](float c, float, float) { return c; }, [](float a, float) { return a; }},
        {Blend::Over, [](float c, float a, float d) { return c * a + d * (1 - a); },
         [](float a, float da) { return a + da * (1 - a); }},
        {Blend::Add, [](float c, float a, float d) { return d + c * a; },
         [](float a, float da) { return da + a * a; }},
        {Blend::Dim, [](float, float a, float d) { return d * (1 - a); },
         [](float a, float da) { return a + da * (1 - a); }},
        {Blend::SubtractOver, [](float c, float a, float d) { return d - c * a; },
         [](float a, float da) { return da * (1 - a) - a; }},
        {Blend::Subtract, [](float c, float a, float d) { return d - c * a; },
         [](float a, float da) { return da - a * a; }},
    };
    const Color there[] = {{0.8f, 0.4f, 0.2f, 1}, {0.2f, 0.6f, 1, 0.6f}, kNothing};
    const Color drawn[] = {{1, 0.6f, 0.2f, 1}, {0.4f, 0.8f, 0, 0.4f}, {1, 1, 1, 0}};
    Picture picture(8, 8);
    for (const Row& row : rows) {
        for (const Color& d : there) {
            for (const Color& c : drawn) {
                picture.Paint([&] {
                    drawing.ClearColor(d);
                    Fill(kAll, c, {.blend = row.blend});
                });
                const Color wanted{cut(row.color(c.r, c.a, d.r)), cut(row.color(c.g, c.a, d.g)),
                                   cut(row.color(c.b, c.a, d.b)), cut(row.alpha(c.a, d.a))};
                EXPECT_TRUE(IsNear(picture.At(4, 4), wanted)) << static_cast<int>(row.blend);
            }
        }
    }
}

TEST_F(DrawingTest, KeepsPixelsByTheirAlpha) {
    struct Row {
        Keep keep;
        std::array<bool, 4> kept;  // at alpha 1/255, 3/255, 252/255 and 1
    };
    // The values lie close on both sides of the two limits: Visible starts between 1/255 and
    // 3/255, Solid between 252/255 and 1. Translucent is the exact opposite of Solid, so a picture
    // drawn once with each loses no pixel and draws none twice.
    const float alphas[] = {1 / 255.0f, 3 / 255.0f, 252 / 255.0f, 1};
    Picture picture(8, 8);
    for (const Row& row :
         {Row{Keep::All, {true, true, true, true}}, Row{Keep::Visible, {false, true, true, true}},
          Row{Keep::Solid, {false, false, false, true}}, Row{Keep::Translucent, {true, true, true, false}}}) {
        for (size_t i = 0; i < 4; i++) {
            picture.Paint([&] {
                drawing.ClearColor(kNothing);
                // With Replace a kept pixel has a red of 1 however small its alpha is, so red
                // alone tells whether it was kept. White vertices leave the texture's alpha as it
                // is.
                drawing.Use({{.blend = Blend::Replace, .keep = row.keep}, Plain({1, 0, 0, alphas[i]})});
                drawing.Draw(List::Quads, Quad(kAll, kWhite));
            });
            EXPECT_EQ(picture.At(4, 4).r == 1, row.kept[i]) << static_cast<int>(row.keep) << " " << alphas[i];
        }
    }
}

TEST_F(DrawingTest, ColorsTexturesByVertexAndMix) {
    const auto texture = Plain({0.8f, 0.4f, 0.2f, 0.6f});
    const Color tint{0.5f, 1, 1, 0.5f}, mix{1, 0, 0.5f, 0.25f};
    // The mix colour's alpha of 0.25 is its share, and the colour mixed in is first multiplied by
    // the texture's alpha of 0.6. For red: 0.8 * 0.75 + 1 * 0.6 * 0.25 = 0.75, which the tint then
    // halves to 0.375.
    const auto mixed = [&](float color, float to) { return color * 0.75f + to * 0.6f * 0.25f; };
    struct Row {
        Material material;
        Color wanted;
    };
    // In turn: texture times vertex colour, the texture alone, the mix before the vertex colour,
    // and a format without alpha. That last one counts as opaque, so its alpha is the tint's 0.5
    // and not 0.3.
    const Row rows[] = {
        {{kFlat, texture}, {0.4f, 0.4f, 0.2f, 0.3f}},
        {{{.blend = Blend::Replace, .vertexColor = false}, texture}, {0.8f, 0.4f, 0.2f, 0.6f}},
        {{kFlat, texture, mix}, {mixed(0.8f, 1) / 2, mixed(0.4f, 0), mixed(0.2f, 0.5f), 0.3f}},
        {{kFlat, Plain({0.8f, 0.4f, 0.2f, 0.6f}, Texture::Format::Rgb24)}, {0.4f, 0.4f, 0.2f, 0.5f}},
    };
    Picture picture(8, 8);
    for (const Row& row : rows) {
        picture.Paint([&] {
            drawing.Use(row.material);
            drawing.Draw(List::Quads, Quad(kAll, tint));
        });
        EXPECT_TRUE(IsNear(picture.At(4, 4), row.wanted));
    }
}

TEST_F(DrawingTest, DrawsInsideTheStencilOnly) {
    Picture picture(8, 8);
    picture.Paint([&] {
        // Marks columns 0 to 5, then takes 2 and 3 out again, so Inside may paint 0, 1, 4 and 5.
        // Without colorWrite the two masks leave no colour of their own. The green strip uses no
        // stencil and ignores the marks.
        Fill({0, 0, 6, 8}, kWhite, {.stencil = Stencil::Mark, .colorWrite = false});
        Fill({2, 0, 2, 8}, kWhite, {.stencil = Stencil::Clear, .colorWrite = false});
        Fill(kAll, kRed, {.stencil = Stencil::Inside});
        Fill({0, 6, 8, 2}, kGreen);
    });
    EXPECT_EQ(picture.At(1, 1), kRed);
    EXPECT_EQ(picture.At(3, 1), kNothing);
    EXPECT_EQ(picture.At(5, 1), kRed);
    EXPECT_EQ(picture.At(7, 1), kNothing);
    EXPECT_EQ(picture.At(3, 7), kGreen);
    // Each render starts without marks.
    picture.Paint([&] { Fill(kAll, kBlue, {.stencil = Stencil::Inside}); });
    // The blue found no marks and painted nothing, while the colour of the first render is still
    // there.
    EXPECT_EQ(picture.At(1, 1), kRed);
}

// The screen only remembers a plain rectangle, until a second figure comes.
TEST_F(DrawingTest, AClipOfTheScreenBeginsWithAWipe) {
    constexpr DrawState kMark{.stencil = Stencil::Mark, .colorWrite = false},
        kInside{.stencil = Stencil::Inside};
    drawing.BeginFrame();
    Fill(kAll, kBlack, {.depthWrite = true}, 0.5f);
    Fill(kAll, kWhite, kMark, 1);
    // Wipes the marks and also sets the depth to -100. The black figure had left 0.5, and the
    // masks and fills that follow at depth 0 would fail their test against it.
    Fill({0, 0, 1000, 1000}, kWhite,
         {.stencil = Stencil::Clear, .depthTest = false, .depthWrite = true, .colorWrite = false}, -100);
    Fill({0, 0, 2, 8}, kWhite, kMark);
    Fill(kAll, kRed, kInside);
    // One marked rectangle of two columns: red stops before column 2.
    EXPECT_EQ(ScreenAt(1, 4), kRed);
    EXPECT_EQ(ScreenAt(2, 4), kBlack);

    Fill({4, 0, 2, 8}, kWhite, kMark);
    Fill(kAll, kGreen, kInside);
    // The second mark adds to the first instead of replacing it. Columns 0, 1, 4 and 5 are now
    // open and the gap between them stays black.
    EXPECT_EQ(ScreenAt(1, 4), kGreen);
    EXPECT_EQ(ScreenAt(3, 4), kBlack);
    EXPECT_EQ(ScreenAt(5, 4), kGreen);
}

TEST_F(DrawingTest, TestsAndWritesDepth) {
    struct Row {
        DrawState first;
        float firstZ;
        DrawState second;
        float secondZ;
        bool secondSeen;
    };
    const DrawState solid{.blend = Blend::Replace, .depthWrite = true};
    const DrawState over{.blend = Blend::Replace, .depthTest = false, .depthWrite = true};
    const DrawState ghost{.blend = Blend::Replace, .depthTest = true, .depthWrite = false};
    // A greater z lies nearer on the screen, and an equal one still passes, as the third row
    // shows. After `ghost`, which writes no depth, a figure further back is seen all the same;
    // `over` is seen although it lies behind, since it does not test.
    const Row rows[] = {
        {solid, -5, solid, -4, true},   {solid, -4, solid, -5, false}, {solid, -4, solid, -4, true},
        {ghost, -4, solid, -5, true},   {solid, -4, over, -5, true},   {solid, -100, solid, 0.5f, true},
        {solid, 0.5f, solid, 0, false},
    };
    for (const Row& row : rows) {
        drawing.BeginFrame();
        Fill(kAll, kRed, row.first, row.firstZ);
        Fill(kAll, kGreen, row.second, row.secondZ);
        EXPECT_EQ(ScreenAt(4, 4), row.secondSeen ? kGreen : kRed) << row.firstZ << " " << row.secondZ;
        // -4.5 lies before what `over` has written without a test, but behind the first figure.
        Fill(kAll, kBlue, solid, row.second == over ? -4.5f : -100);
        EXPECT_EQ(ScreenAt(4, 4), row.second == over ? kBlue : row.secondSeen ? kGreen : kRed);
        drawing.ClearDepth();
        Fill(kAll, kBlue, solid, -100);
        // At -100 blue can win only because ClearDepth has removed the nearer depths; the colours
        // stay until it is drawn.
        EXPECT_EQ(ScreenAt(4, 4), kBlue);
    }
}

// Every row covers all that is above it and lies one step nearer. They are drawn out of order, as happens
// when pictures are gathered by their material.
TEST_F(DrawingTest, KeepsOrderAtTheFinestDepthStep) {
    const DrawState solid{.blend = Blend::Replace, .depthWrite = true};
    // Counts the rows that show their own colour, red for even and green for odd ones; 24 means
    // that none was covered by a wrong neighbour.
    const auto countRight = [](const std::function<Color(int32_t)>& at) {
        int32_t right = 0;
        for (int32_t row = 0; row < 24; row++)
            right += at(row) == (row % 2 ? kGreen : kRed);
        return right;
    };
    // All odd rows come before all even ones. Row 2 is thus drawn after row 3 and covers its
    // pixels as well, so only the depth can keep row 3 green.
    const auto inTwoColors = [](const std::function<void(int32_t, const Color&)>& draw) {
        for (int32_t row = 1; row < 24; row += 2)
            draw(row, kGreen);
        for (int32_t row = 0; row < 24; row += 2)
            draw(row, kRed);
    };
    // The small step is the hard case: floats near 1,498,976 are 0.125 apart, so subtracting
    // 0.1575 moves the depth by exactly one representable value. Any precision lost on the way to
    // the depth test would make neighbours equal, and the later one would win.
    for (const float step : {107.52f, 0.1575f}) {
        for (const float start : {1'498'976.0f, 750'000.0f, 184'374.0f, 10'000.0f}) {
            std::array<float, 24> depths;
            depths[0] = start;
            for (size_t i = 1; i < depths.size(); i++)
                depths[i] = depths[i - 1] - step;
            Picture picture(8, 24);
            picture.Paint([&] {
                drawing.Use({solid});
                inTwoColors([&](int32_t row, const Color& color) {
                    const float y = static_cast<float>(row);
                    drawing.Draw(QuadMesh({0, y, 8, 24 - y}, color, depths[static_cast<size_t>(row)]),
                                 Matrix{});
                });
            });
            EXPECT_EQ(countRight([&](int32_t row) { return picture.At(4, row); }), 24)
                << step << " " << start;
        }
    }
    for (const float start : {1'498'976.0f, 5'000.0f}) {
        drawing.BeginFrame();
        inTwoColors([&](int32_t row, const Color& color) {
            // On the screen the greater z is nearer, so the depth is scaled by a negative factor:
            // 1,498,976 becomes about -99.83, and a step of 107.52 becomes about 0.0072.
            const float y = static_cast<float>(row), z = start - y * 107.52f;
            Fill({0, y, 8, 24 - y}, color, solid, z * -99.9f / 1'500'000);
        });
        EXPECT_EQ(countRight([&](int32_t row) { return ScreenAt(4, row); }), 24) << start;
    }
}

TEST_F(DrawingTest, CutsFlatDrawingToItsGroup) {
    const auto red = Plain(kRed), green = Plain(kGreen), veil = Plain({0, 0, 1, 0.5f});
    const Rect large{-50, -50, 100, 100}, whole{0, 0, 1, 1};
    drawing.BeginFrame();
    drawing.EndGroup();  // nothing to end
    drawing.BeginGroup({4, 2, 10, 10});
    // The rectangle is measured from the group's corner and reaches beyond it on all sides; what
    // remains is the group itself, columns 4 to 13 and rows 2 to 11.
    drawing.DrawTexture(large, red, whole, true);
    drawing.BeginGroup({20, 2, 4, 4});  // takes the place of the open one
    // Begins at (20 + 1, 2 + 1) = (21, 3) and is cut at column 24 and row 6. Were the groups
    // nested, the first one would cut all of it away.
    drawing.DrawTexture({1, 1, 50, 50}, green, whole, true);
    drawing.DrawTexture({2, 2, 50, 50}, veil, whole, true);
    drawing.EndGroup();
    drawing.DrawTexture({30, 0, 1, 1}, green, whole, false);

    Texture shot(1, 1);
    drawing.ReadScreen(shot);
    const auto at = [&](int32_t x, int32_t y) { return shot.Pixel(x, 23 - y); };  // from the top
    EXPECT_EQ(at(4, 2), kRed);
    EXPECT_EQ(at(13, 11), kRed);
    // Pixels just outside each edge: four around the first group, then one inside the second group
    // but before its picture, two beyond that group, and one below the single pixel drawn after
    // EndGroup.
    for (const auto& [x, y] :
         {std::pair{3, 2}, {4, 1}, {14, 11}, {13, 12}, {20, 2}, {24, 5}, {23, 6}, {30, 1}}) {
        EXPECT_EQ(at(x, y), kBlack) << x << " " << y;
    }
    EXPECT_EQ(at(21, 3), kGreen);
    // The half transparent blue begins at (22, 4) and lies over the green here, which gives half
    // of each.
    EXPECT_TRUE(IsNear(at(23, 5), {0, 0.5f, 0.5f, 1}));
    EXPECT_EQ(at(30, 0), kGreen);
}

TEST_F(DrawingTest, DrawsLabelsBeyondTheirRectangleButNotTheirGroup) {
    Assets::SetFolder(SourcePath("content"));
    const TextStyle style{.size = 12, .color = {0, 1, 0, 0.5f}};
    Texture shot(1, 1);
    // Gives the strongest green within a rectangle counted from the top, so 0 means that no part
    // of a letter reached it.
    const auto seenIn = [&](int32_t left, int32_t top, int32_t right, int32_t bottom) {
        float most = 0;
        for (int32_t x = left; x < right; x++) {
            for (int32_t y = top; y < bottom; y++)
                most = std::max(most, shot.Pixel(x, 23 - y).g);
        }
        return most;
    };
    drawing.BeginFrame();
    drawing.BeginGroup({4, 2, 20, 20});
    // The label starts at 4 + 2 = 6 across and 2 + 1 = 3 down. Its width of 1 neither cuts nor
    // wraps the text.
    drawing.DrawLabel({2, 1, 1, 24}, u"空港空港", style);
    drawing.ReadScreen(shot);
    // The first character fills 12 pixels, from 6 to 18, and full green at alpha 0.5 over black
    // gives about 0.5. The second one is cut at 4 + 20 = 24, the group's edge, and nothing lies
    // below the single line.
    EXPECT_NEAR(seenIn(6, 3, 18, 15), 0.5f, 0.1f);
    EXPECT_GT(seenIn(18, 3, 24, 15), 0.3f);
    EXPECT_EQ(seenIn(24, 0, 32, 24) + seenIn(0, 0, 6, 24) + seenIn(0, 15, 32, 24), 0);
    EXPECT_EQ(shot.Pixel(12, 12).r, 0);
}

TEST_F(DrawingTest, BringsTheOuterStateBackAfterNestedCameras) {
    const auto green = Plain(kGreen);
    Picture inner(4, 4), outer(8, 8);
    drawing.BeginFrame();
    drawing.Use({kFlat});
    drawing.BeginGroup({16, 0, 8, 8});
    // Lists of vertices are neither moved nor cut by the open group, so this lands at the screen's
    // corner.
    drawing.Draw(List::Quads, Quad(kAll, kRed));
    outer.Paint([&] {
        drawing.Use({{.blend = Blend::Replace, .colorWrite = true}, green});
        inner.Paint([&] {
            Fill({0, 0, 2, 4}, kBlue, {.stencil = Stencil::Mark});
            // Left open on purpose: neither this group nor the mark and blue of the inner camera
            // may reach the outer one, which goes on with its green texture.
            drawing.BeginGroup({0, 0, 1, 1});
        });
        drawing.Draw(List::Quads, Quad({0, 0, 4, 8}, kWhite));
    });
    // Needs both the material and the view of the screen back: these rows, 8 to 15, lie above the
    // 8 rows of the outer picture.
    drawing.Draw(List::Quads, Quad({0, 8, 8, 8}, kRed));
    // Still cut to the group opened before the cameras. Its rows 0 to 7 from the top are 16 to 23
    // from the bottom, which the last three checks go around.
    drawing.DrawTexture({0, 0, 100, 100}, green, {0, 0, 1, 1}, true);
    EXPECT_EQ(inner.At(1, 3), kBlue);
    EXPECT_EQ(inner.At(3, 3), kNothing);
    EXPECT_EQ(outer.At(3, 7), kGreen);
    EXPECT_EQ(outer.At(5, 7), kNothing);
    EXPECT_EQ(ScreenAt(1, 1), kRed);
    EXPECT_EQ(ScreenAt(7, 15), kRed);
    EXPECT_EQ(ScreenAt(8, 15), kBlack);
    EXPECT_EQ(ScreenAt(16, 16), kGreen);
    EXPECT_EQ(ScreenAt(16, 15), kBlack);
    EXPECT_EQ(ScreenAt(24, 16), kBlack);
}

TEST_F(DrawingTest, KeepsColorBetweenRendersAndFrames) {
    const DrawState solid{.blend = Blend::Replace, .depthWrite = true};
    Picture picture(8, 8);
    // A render starts with fresh depth but keeps the colours of the one before, unless clearAll is
    // set. The second figure therefore shows at -100, and the rest of the red stays beside it.
    picture.Paint([&] { Fill({0, 0, 4, 8}, kRed, solid, 1); });
    picture.Paint([&] { Fill({0, 0, 2, 8}, kGreen, solid, -100); });  // the depth of before is gone
    EXPECT_EQ(picture.At(1, 4), kGreen);
    EXPECT_EQ(picture.At(3, 4), kRed);
    picture.clearAll = true;
    picture.Paint([&] { Fill({0, 0, 1, 8}, kGreen); });
    EXPECT_EQ(picture.At(3, 4), kNothing);

    drawing.BeginFrame();
    Fill({0, 0, 16, 24}, kRed, solid, 1);
    drawing.EndFrame();
    drawing.BeginFrame();
    Fill({0, 0, 2, 24}, kGreen, solid, -100);
    drawing.EndFrame();
    EXPECT_EQ(ScreenAt(1, 4), kGreen);
    EXPECT_EQ(ScreenAt(3, 4), kRed);
    Screen::SetSize(64, 48);  // the picture goes along until the next paint
    drawing.BeginFrame();
    // The old picture is stretched to the doubled size: (20, 40) was (10, 20), inside the red that
    // ended at 16, and (60, 40) was (30, 20).
    EXPECT_EQ(ScreenAt(20, 40), kRed);
    EXPECT_EQ(ScreenAt(60, 40), kBlack);
}

TEST_F(DrawingTest, ReadsBlocksOfTargetsAndDrawsTargets) {
    Picture picture(16, 8, {}, Texture::Format::Rgb565);
    picture.Paint([&] {
        drawing.ClearColor({0, 0, 0, 0});
        Fill({12, 6, 4, 2}, {1, 0, 0, 0.5f});
    });
    Texture block(8, 8);
    // The part read lands at the corner of the block, so block pixel (2, 2) is target pixel (12,
    // 6), the first red one.
    drawing.ReadTarget(*picture.target, 10, 4, 6, 4, block);
    EXPECT_EQ(block.Pixel(1, 3), kBlack);  // a target without alpha is opaque
    EXPECT_EQ(block.Pixel(2, 2), kRed);
    EXPECT_EQ(block.Pixel(2, 1), kBlack);
    // 11 + 6 = 17 columns do not fit into a width of 16.
    EXPECT_THROW(drawing.ReadTarget(*picture.target, 11, 4, 6, 4, block), std::out_of_range);

    drawing.BeginFrame();
    drawing.DrawTexture({0, 0, 16, 8}, picture.target, {0, 0, 1, 1}, true);
    // The target appears upright: screen row 23 shows its top row 7, which is red, and row 21
    // shows row 5, below the red.
    EXPECT_EQ(ScreenAt(13, 23), kRed);
    EXPECT_EQ(ScreenAt(13, 21), kBlack);
}

TEST_F(DrawingTest, DrawsTexturesAsTheyWereAtEachDraw) {
    drawing.BeginFrame();
    // The screen is read only after all four draws, so a draw put off until then would show the
    // texture's later state and not the one it had when drawn.
    for (const auto& texture : {Plain(kRed), FromFile(kRed)}) {
        const auto draw = [&](float x) {
            drawing.Use({kFlat, texture});
            drawing.Draw(List::Quads, Quad({x, 0, 4, 4}, kWhite));
        };
        Fill({0, 0, 16, 4}, kBlack);
        draw(0);
        texture->SetPixel(0, 0, kGreen);
        draw(4);  // written, but not visible yet
        texture->Upload();
        draw(8);
        texture->Destroy();
        texture->Destroy();
        // A destroyed texture draws nothing, which leaves the black strip visible, and destroying
        // it twice is allowed.
        draw(12);
        for (const auto& [x, color] : {std::pair{1, kRed}, {5, kRed}, {9, kGreen}, {13, kBlack}}) {
            EXPECT_EQ(ScreenAt(x, 1), color) << x;
        }
    }
    const auto written = FromFile(kRed);
    written->SetPixel(0, 0, kGreen);
    drawing.Use({kFlat, written});
    drawing.Draw(List::Quads, Quad({0, 0, 4, 4}, kWhite));
    EXPECT_EQ(ScreenAt(1, 1), kRed);  // also where nobody had drawn it before

    const auto pair = std::make_shared<Texture>(2, 1);
    // The numbers are pixels as signed 32-bit ARGB: -0x10000 is 0xFFFF0000 and -0xFF0100 is
    // 0xFF00FF00.
    pair->WriteBlock(0, 0, 2, 1, std::array{-0x10000, -0xFF0100});  // red, green
    pair->Upload();
    pair->SetFilter(Texture::Filter::Point);
    // The source runs from 0.5 to 1.5, so screen column 7 reads at 0.5 + 7.5 / 8 = 1.4375. Without
    // Repeat that stays at the last pixel, green; with it the place is 0.4375, in the red half.
    drawing.DrawTexture({0, 0, 8, 2}, pair, {0.5f, 0, 1, 1}, false);
    pair->SetWrap(Texture::Wrap::Repeat);
    drawing.DrawTexture({0, 2, 8, 2}, pair, {0.5f, 0, 1, 1}, false);
    pair->SetFilter(Texture::Filter::Bilinear);
    drawing.DrawTexture({0, 4, 8, 2}, pair, {0, 0, 1, 1}, false);
    EXPECT_EQ(ScreenAt(7, 23), kGreen);
    EXPECT_EQ(ScreenAt(7, 21), kRed);
    // Column 3 reads at 3.5 / 8 = 0.4375, or 0.375 of the way from the centre of the red pixel to
    // that of the green one.
    EXPECT_TRUE(IsNear(ScreenAt(3, 19), {0.625f, 0.375f, 0, 1}));
}

TEST_F(DrawingTest, DrawsMeshesByTheirMatrix) {
    Mesh mesh = QuadMesh({0, 0, 2, 2}, kRed, 0);
    Matrix moved;
    moved.values[0] = 2;  // twice as wide
    // Element 12 moves along x and element 13 along y. With the doubled width the mesh covers 4 to
    // 8, and the camera's shift by one makes that columns 3 to 6 of the picture.
    moved.values[12] = 4;
    Picture picture(16, 8);
    picture.position.x += 1;
    picture.Paint([&] {
        drawing.Use({kFlat});
        drawing.Draw(mesh, moved);
        drawing.Draw(mesh, moved);  // from now on it is kept
        for (Vertex& vertex : mesh.vertices)
            vertex.color = kGreen;
        // The kept copy is drawn, so the new colour does not show before Changed is called.
        // Unmoved, the mesh covers -1 to 1 in the picture, which leaves only column 0 red.
        drawing.Draw(mesh, {});
        mesh.Changed();
        moved.values[13] = 4;
        drawing.Draw(mesh, moved);
        // With four vertices the highest valid index is 3. The bad one is reported as an exception
        // at the next draw after Changed.
        mesh.indices.push_back(4);
        mesh.Changed();
        EXPECT_THROW(drawing.Draw(mesh, moved), std::out_of_range);
    });
    EXPECT_EQ(picture.At(0, 0), kRed);
    EXPECT_EQ(picture.At(1, 0), kNothing);
    EXPECT_EQ(picture.At(3, 0), kRed);
    EXPECT_EQ(picture.At(6, 1), kRed);
    EXPECT_EQ(picture.At(7, 0), kNothing);
    EXPECT_EQ(picture.At(3, 5), kGreen);
}

TEST_F(DrawingTest, SoftensTheTarget) {
    Picture picture(64, 64);
    const auto paint = [&] {
        drawing.ClearColor(kNothing);
        Fill({0, 0, 32, 64}, kRed);
    };
    picture.Paint(paint);
    EXPECT_EQ(picture.At(31, 32), kRed);
    EXPECT_EQ(picture.At(32, 32), kNothing);
    picture.blur = {.enabled = true, .iterations = 2, .spread = 1};
    picture.Paint(paint);
    EXPECT_EQ(picture.At(2, 32), kRed);
    EXPECT_EQ(picture.At(61, 32).a, 0);
    // Across the former edge the alpha may only fall from left to right. Far from the edge the
    // blur must leave red and nothing as they were.
    float before = 1;
    for (int32_t x = 20; x < 44; x += 4) {
        const Color color = picture.At(x, 32);
        EXPECT_LE(color.a, before);
        before = color.a;
    }
    EXPECT_NEAR(picture.At(31, 32).a, 0.5f, 0.15f);
}

TEST_F(DrawingTest, SurvivesWhatHappensToTargetsWhileTheyRender) {
    Picture picture(8, 8);
    picture.Paint([&] {
        Fill({0, 0, 4, 8}, kRed);
        drawing.Use({kFlat, picture.target});
        drawing.Draw(List::Quads, Quad(kAll, kWhite));  // into itself: nothing
        // Reading in the middle of a render sees what was drawn so far, and the target must not be
        // fed to itself as a texture.
        EXPECT_EQ(picture.At(1, 1), kRed);
    });
    EXPECT_EQ(picture.At(1, 1), kRed);
    EXPECT_EQ(picture.At(5, 1), kNothing);
    // The exception reaches the caller of Paint, and the next Paint has to work as if nothing had
    // happened.
    EXPECT_THROW(picture.Paint([] { throw std::runtime_error("while rendering"); }), std::runtime_error);
    picture.Paint([&] {
        // The target goes away under the running render. The later Fill has nowhere to go, but the
        // screen must be usable afterwards.
        picture.target->Destroy();
        picture.target = nullptr;
        Fill(kAll, kRed);
    });
    drawing.BeginFrame();
    Fill(kAll, kGreen);
    EXPECT_EQ(ScreenAt(1, 1), kGreen);
}

TEST_F(DrawingTest, DrawsAnyNumberInOrder) {
    std::vector<Vertex> quads;
    // Makes 80,000 vertices, more than 16-bit indices can address, so they cannot go out in one
    // piece with such indices. Only the very last quad is green and has to end on top.
    for (int32_t i = 0; i < 20'000; i++) {
        for (const Vertex& vertex : Quad(kAll, i == 19'999 ? kGreen : kRed))
            quads.push_back(vertex);
    }
    drawing.BeginFrame();
    drawing.Use({kFlat});
    drawing.Draw(List::Quads, quads);
    EXPECT_EQ(ScreenAt(4, 4), kGreen);
    // The first three vertices make a triangle in the default white; the fourth is left over and
    // ignored, so (7, 7) stays green.
    drawing.Draw(List::Triangles, std::vector<Vertex>{{0, 0}, {8, 0}, {0, 8}, {8, 8}});  // one and a rest
    // A height of 12.5 runs through the centres of row 12, so the line falls clearly into that
    // row.
    drawing.Draw(List::Lines, std::vector<Vertex>{{0, 12.5f, 0, 0, 0, kBlue}, {8, 12.5f, 0, 0, 0, kBlue}});
    EXPECT_EQ(ScreenAt(1, 1), kWhite);
    EXPECT_EQ(ScreenAt(7, 7), kGreen);
    EXPECT_EQ(ScreenAt(4, 12), kBlue);
}

TEST(DrawingWithoutDisplayTest, DrawsNothing) {
    // The texture is made and uploaded before there is a display, and drawn without one. It also
    // outlives both displays, so its own destruction has to cope with that.
    auto texture = Plain(kRed);
    Drawing::Current().DrawTexture({}, texture, {}, true);
    {
        const auto display = Display::OpenHeadless(32, 24);
        texture->Upload();
    }
    const auto display = Display::OpenHeadless(32, 24);  // what the first one kept is not ours
    Drawing::Current().DrawTexture({0, 0, 32, 24}, texture, {0, 0, 1, 1}, true);
    Texture shot(1, 1);
    Drawing::Current().ReadScreen(shot);
    EXPECT_EQ(shot.Pixel(4, 4), kBlack);
}

// Cameras render in their order, one that fails costs no other its picture, and they may come and go
// meanwhile.
TEST(CameraTest, RendersAllInOrder) {
    std::string calls;
    struct Named : Camera {
        Named(char name, int32_t order, std::string& calls, std::function<void()> more = {})
            : Camera(order), name_(name), calls_(calls), more_(std::move(more)) {
            target = std::make_shared<RenderTarget>(1, 1);
        }
        void LateUpdate() override { calls_ += name_; }
        void Render() override {
            calls_ += static_cast<char>(std::toupper(name_));
            if (more_) more_();
        }
        char name_;
        std::string& calls_;
        std::function<void()> more_;
    };
    // Made first although its order is the highest, so that sorting shows. It is also declared
    // before `third`, whose function captures and destroys it.
    std::unique_ptr<Named> last = std::make_unique<Named>('d', 3, calls);
    Named third('c', 2, calls, [&] { last = nullptr; });
    Named first('a', -100, calls, [] { throw std::runtime_error("expected by this test"); });
    Named second('b', 2, calls);
    Named resting('r', 9, calls);
    resting.target = nullptr;
    Camera::LateUpdateAll();
    Camera::RenderAll();
    // The late updates follow the order numbers, with c before b for the equal 2 because it was
    // made first. In the renders A is noted before it throws, C removes d before its turn, and r
    // is left out for want of a target.
    EXPECT_EQ(calls, "acbdrACB");
}

}  // namespace
}  // namespace tarnwick::host
