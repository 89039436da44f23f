// Images and polygons on a recording device: which part of which texture is drawn where.
#include <gmock/gmock.h>

#include <cmath>

#include "base/common/cfg/Config.h"
#include "base/java/io/InputStream.h"
#include "base/teskel/graphics/MeshManager.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/image/ImageAtlasManager.h"
#include "base/teskel/ui/input/Canvas.h"
#include "host/drawing/Screen.h"
#include "host/recording/RecordingDrawing.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using common::cfg::Config;
using host::DrawCall;
using testing::ElementsAre;
using testing::IsEmpty;

constexpr int32_t kWidth = 200, kHeight = 150;

// The whole picture has one colour, so tests tell its parts apart by texture coordinates and not
// by pixels. The name matters to the test of gray copies, which looks for "a_grayscale".
Ref<Image> MakeImage(int32_t width, int32_t height, int32_t argb = Graphics::RED) {
    const Ref<Image> image = Image::CreateImage(width, height, Image::Format::ARGB32);
    image->Clear(argb);
    image->SetName(u"a.png");
    return image;
}

// The device is declared before the context, so it exists when g is built and is destroyed after
// it. Both exist before the constructor's body runs; g.Init() therefore comes after the thread and
// the screen size have been set.
class GraphicsImageTest : public testing::Test {
protected:
    GraphicsImageTest() {
        IApplication::SetUiThread();
        host::Screen::SetSize(kWidth, kHeight);
        g.Init();
        g.SetClipEnable(false);
    }

    // "10,10 20,30 of 0,0 10,20": from corner to corner on the screen, of the pixels of the texture.
    static std::string Describe(const host::Vertex& from, const host::Vertex& to,
                                const host::Texture& texture) {
        // Rounding to whole numbers also hides the small fraction by which images are drawn
        // larger, so that the expected texts can name plain pixels.
        const auto round = [](float value) { return std::to_string(std::lround(value)); };
        // Vertices count y from the bottom of the screen, the texts from the top: with a height of
        // 150, a vertex at y 130 is written as 20.
        const auto at = [&](const host::Vertex& v) { return round(v.x) + "," + round(kHeight - v.y); };
        // Texture coordinates run from 0 to 1 and v also counts from the bottom, so v = 1 is the
        // first row of pixels.
        const auto texel = [&](const host::Vertex& v) {
            return round(v.u * static_cast<float>(texture.Width())) + "," +
                   round((1 - v.v) * static_cast<float>(texture.Height()));
        };
        return at(from) + " " + at(to) + " of " + texel(from) + " " + texel(to);
    }
    // Describes the quads and texture calls in their order and skips other kinds. Take() empties
    // the recording, so a second call sees what was drawn since the first.
    std::vector<std::string> Drawn() {
        std::vector<std::string> draws;
        for (const DrawCall& call : drawing.Take()) {
            // Corners 0 and 2 lie opposite each other, which is enough to show the place, the size
            // and a flip.
            if (call.kind == DrawCall::Kind::Quads)
                draws.push_back(Describe(call.vertices[0], call.vertices[2], *call.material.texture));
            if (call.kind != DrawCall::Kind::Texture) continue;
            const auto& [x, y, width, height] = call.at;
            const auto& [u, v, w, h] = call.part;
            // A texture call has its place counted from the top, so y is turned round here and
            // Describe() turns it back: 20 becomes 130 and then 20 again. The upper edge of the
            // part is v + h, as v counts from the bottom.
            draws.push_back(Describe({x, kHeight - y, 0, u, v + h},
                                     {x + width, kHeight - y - height, 0, u + w, v}, *call.material.texture));
        }
        return draws;
    }

    host::RecordingDrawing drawing;
    Graphics g;
};

// One image serves all cases, in the order of the table. A part that reaches beyond the image is
// cut in the texture but still fills its whole place: of the 20 by 10 pixels asked for at 90,-5
// there are 10 by 5, and they are drawn 20 by 10.
TEST_F(GraphicsImageTest, DrawsPartsOfImages) {
    const Ref<Image> image = MakeImage(100, 50);
    struct {
        const char* what;
        std::function<void()> draw;
        const char* result;  // null for nothing
    } const cases[] = {
        {"the whole", [&] { g.DrawImage(image, 10, 20); }, "10,20 110,70 of 0,0 100,50"},
        {"a part", [&] { g.DrawImage(image, 10, 20, 30, 5, 20, 10); }, "10,20 30,30 of 30,5 50,15"},
        {"scaled", [&] { g.DrawScaledImage(image, 0, 0, 10, 40, 30, 5, 20, 10); }, "0,0 10,40 of 30,5 50,15"},
        {"beyond its border", [&] { g.DrawImage(image, 0, 0, 90, -5, 20, 10); }, "0,0 20,10 of 90,0 100,5"},
        {"outside of it", [&] { g.DrawImage(image, 0, 0, 100, 0, 20, 10); }, nullptr},
        {"mirrored",
         [&] {
             // The image covers 10 to 110 on the screen. Mirrored, its texel column 0 lies at 110,
             // so the corners swap in x alone.
             g.SetFlipMode(Graphics::FLIP_HORIZONTAL);
             g.DrawImage(image, 10, 20);
         },
         "110,20 10,70 of 0,0 100,50"},
        {"turned over",
         [&] {
             // Here both axes swap: the first texel of the part, 10,10, lands on the lower right
             // corner 30,30.
             g.SetFlipMode(Graphics::FLIP_ROTATE);
             g.DrawImage(image, 10, 20, 10, 10, 20, 10);
         },
         "30,30 10,20 of 10,10 30,20"},
        {"clipped",
         [&] {
             // The image is drawn at half its size, from 10,20 to 60,45, and the clip reaches from
             // 20,30 to 70,50. They share 20,30 to 60,45. Ten pixels cut at the left and at the
             // top are twenty texels each.
             g.SetImageClip(20, 30, 50, 20);
             g.DrawScaledImage(image, 10, 20, 50, 25, 0, 0, 100, 50);
         },
         "20,30 60,45 of 20,20 100,50"},
        {"clipped from above alone",
         [&] {
             // NAN as x switches off clipping in that direction, and the width of 50 then has no
             // effect. In y the rows 30 to 50 remain, which are texels 10 to 30.
             g.SetImageClip(NAN, 30, 50, 20);
             g.DrawImage(image, 10, 20);
         },
         "10,30 110,50 of 0,10 100,30"},
        {"clipped away",
         [&] {
             // The clip ends at 10,20, just where the image begins. Touching edges leave nothing
             // to draw.
             g.SetImageClip(0, 0, 10, 20);
             g.DrawImage(image, 10, 20);
         },
         nullptr},
        {"clipped and mirrored",
         [&] {
             // The clip applies to the place on the screen, after mirroring. The left 50 pixels
             // therefore show the right half of the texture, with texel 100 at x = 0 and texel 50
             // at x = 50.
             g.SetFlipMode(Graphics::FLIP_HORIZONTAL);
             g.SetImageClip(0, 0, 50, 50);
             g.DrawImage(image, 0, 0);
         },
         "50,0 0,50 of 50,0 100,50"},
        {"culled",
         [&] {
             // The area ends at x = 9 and the image begins at 10, so the draw is dropped as a
             // whole.
             g.SetCulling(0, 0, 9, 200);
             g.DrawImage(image, 10, 20);
         },
         nullptr},
        {"turned images are not culled",
         [&] {
             // The same area as before, but with a local matrix pushed the image is drawn in spite
             // of it.
             g.SetCulling(0, 0, 9, 200);
             g.PushMatrix();
             g.DrawImage(image, 10, 20);
         },
         "10,20 110,70 of 0,0 100,50"},
        {"in its standard size",
         [&] {
             // The image now counts as 50 by 25, though its texture has 100 by 50. This stays set
             // on the shared image, and the next case needs it: its part 10,5 of 20 by 10 means
             // the texels 20,10 to 60,30. Keep the two in this order and at the end.
             image->SetStandardResolution(50, 25);
             g.DrawImage(image, 10, 20);
         },
         "10,20 60,45 of 0,0 100,50"},
        {"parts of the standard size", [&] { g.DrawImage(image, 0, 0, 10, 5, 20, 10); },
         "0,0 20,10 of 20,10 60,30"},
    };
    for (const auto& each : cases) {
        // The cases leave their flips, clips, culling and matrices behind; the reset keeps them
        // from the next case. Take() then drops whatever has been recorded so far.
        g.ResetRender();
        g.SetClipEnable(false);
        drawing.Take();
        each.draw();
        if (each.result)
            EXPECT_THAT(Drawn(), ElementsAre(each.result)) << each.what;
        else
            EXPECT_THAT(Drawn(), IsEmpty()) << each.what;
    }
    // A null image and an image made without a size or texture are both passed over without an
    // exception.
    g.DrawImage(nullptr, 0, 0);
    g.DrawImage(New<Image>(), 0, 0);
    EXPECT_THAT(Drawn(), IsEmpty());
}

// The extra width is shared by both sides: the image starts half of it further left and is wider
// by all of it, so that images placed side by side overlap.
TEST_F(GraphicsImageTest, NeighboursOverlapALittle) {
    drawing.Take();
    g.DrawImage(MakeImage(10, 10), 20, 20);
    const host::Rect at = drawing.Take().back().at;
    const float expand = Graphics::GetImageExpand();
    EXPECT_GT(expand, 0);
    EXPECT_NEAR(at.x, 20 - expand / 2, 1e-4);
    EXPECT_NEAR(at.width, 10 + expand, 1e-4);
}

TEST_F(GraphicsImageTest, DrawsFromAnAtlas) {
    ImageAtlasManager& atlases = ImageAtlasManager::GetInstance();
    const Ref<Image> first = MakeImage(20, 20), second = MakeImage(30, 10, 0x80FFFFFF);
    // The order of these two lines decides the places in the atlas: the second image begins at 21,
    // which is the 20 pixels of the first and one more.
    first->SetImageAtlasId(0);
    second->SetImageAtlasId(0);
    drawing.Take();
    g.DrawImage(second, 0, 0);
    g.PushMatrix();
    // Parts are counted from the image's own corner and then moved with it: 21 + 5 gives 26. The
    // pushed matrix shows that drawing by way of a matrix finds the same texels.
    g.DrawImage(second, 10, 0, 5, 5, 5, 5);
    EXPECT_THAT(Drawn(), ElementsAre("0,0 30,10 of 21,0 51,10", "10,0 15,5 of 26,5 31,10"));
    second->Dispose();
    g.DrawImage(second, 0, 0);
    EXPECT_THAT(Drawn(), IsEmpty());
    // The manager is shared by the whole program, so its atlases are cleared here and do not reach
    // the tests that follow.
    atlases.Dispose();
}

TEST_F(GraphicsImageTest, GrayPicturesAreMadeOnce) {
    const Ref<Image> image = MakeImage(20, 20, static_cast<int32_t>(0x80FF0060));
    g.SetBlendMode(Graphics::BLEND_GRAYSCALE, 0);
    drawing.Take();
    g.DrawImage(image, 0, 0, 5, 5, 10, 10);
    g.DrawImage(image, 50, 0, 5, 5, 10, 10);
    // Of() leaves the recording as it is, so Drawn() can still describe the same two calls below.
    const std::vector<DrawCall> draws = drawing.Of(DrawCall::Kind::Texture);
    ASSERT_EQ(draws.size(), 2U);
    EXPECT_EQ(draws[0].material.texture, draws[1].material.texture);
    // Gray is the plain mean of the three colours: (255 + 0 + 96) / 3 = 117, which is 0x75. The
    // alpha of 0x80 is kept. The copy begins at the drawn part, hence the texels from 0,0 and not
    // from 5,5.
    EXPECT_EQ(draws[0].material.texture->ReadBlock(0, 0, 1, 1)[0], static_cast<int32_t>(0x80757575));
    EXPECT_THAT(Drawn(), ElementsAre("0,0 10,10 of 0,0 10,10", "50,0 60,10 of 0,0 10,10"));

    const auto copies = [] {
        int32_t count = 0;
        for (const Ref<Image>& each : Image::All())
            count += each->GetName() == u"a_grayscale";
        return count;
    };
    EXPECT_EQ(copies(), 1);
    // Moves the shared counter on by hand, so that the copy, not drawn since, is old enough to be
    // removed by the next line.
    Config::checkCount_ += 21;
    Image::UnuseExpirationImages();
    EXPECT_EQ(copies(), 0);
}

// ---- Collected in meshes

class MeshesTest : public GraphicsImageTest {
protected:
    MeshesTest() { layer().BeginMesh(); }

    graphics::MeshManager& layer() { return batched.GetMeshManager(); }
    // Closes the mesh before reading, since corners are looked up in finished layers; to collect
    // anew, call BeginMesh() first. The reference points into the layer itself, and at() throws if
    // no such mesh was made.
    const std::vector<host::Vertex>& Vertices(size_t mesh = 0) {
        layer().EndMesh();
        return layer().GetLayerMeshes().at(mesh).layer->groups.at(0)->mesh.vertices;
    }

    // Must stand before the context that draws on it, as members are built in this order. It is as
    // large as the screen, so corners from both contexts can be turned round with the same
    // kHeight.
    const Ref<Image> target = MakeImage(kWidth, kHeight);
    Graphics batched{target};
};

TEST_F(MeshesTest, OneMaterialForAllPartsOfAPicture) {
    const Ref<Image> sheet = MakeImage(64, 64);
    for (int32_t i = 0; i < 10; i++)
        batched.DrawImage(sheet, static_cast<float>(10 * i), 0, 4 * i, 0, 4, 4);
    batched.SetBlendMode(Graphics::BLEND_COLOR, Graphics::RED);
    batched.DrawImage(sheet, 0, 0);
    batched.SetBlendMode(Graphics::BLEND_NONE, 0);
    batched.DrawImage(sheet, 0, 0);
    layer().EndMesh();
    // Ten parts, one coloured picture and one plain picture make twelve quads. The colour needs a
    // mesh of its own, but going back to plain drawing opens no third one.
    ASSERT_EQ(layer().GetLayerMeshes().size(), 2U);
    EXPECT_EQ(Vertices(0).size() + Vertices(1).size(), 12U * 4);
}

TEST_F(MeshesTest, MirroredPicturesLieAsThoseDrawnAtOnce) {
    const Ref<Image> image = MakeImage(100, 50);
    struct {
        const char* what;
        std::function<void(Graphics&)> draw;
    } const cases[] = {
        {"the whole", [&](Graphics& to) { to.DrawImage(image, 10, 20); }},
        {"a part", [&](Graphics& to) { to.DrawImage(image, 10, 20, 30, 5, 20, 10); }},
        {"scaled", [&](Graphics& to) { to.DrawScaledImage(image, 10, 20, 50, 80, 0, 0, 100, 50); }},
        {"turned",
         [&](Graphics& to) {
             to.PushMatrix(Matrix::Rotate(90, 0, 0));
             to.DrawImage(image, 60, 20);
             to.PopMatrix();
         }},
    };
    // Each picture is drawn by both contexts, one collecting corners and the other drawing at
    // once, and must come out with the same corners and texels. Drawn() has to find exactly one
    // text, so the collecting context must not have reached the device yet.
    for (const int32_t flipmode : {Graphics::FLIP_HORIZONTAL, Graphics::FLIP_VERTICAL, Graphics::FLIP_ROTATE,
                                   Graphics::FLIP_ROTATE_LEFT}) {
        for (const auto& [what, draw] : cases) {
            layer().BeginMesh();
            drawing.Take();
            for (Graphics* to : {&batched, &g}) {
                to->SetFlipMode(flipmode);
                draw(*to);
            }
            const std::string collected = Describe(Vertices()[0], Vertices()[2], *image->GetImage());
            EXPECT_THAT(Drawn(), ElementsAre(collected)) << what << ", mode " << flipmode;
        }
    }
}

TEST_F(MeshesTest, EachFigureHasItsOwnLight) {
    constexpr int32_t kDusk = Graphics::GetColorOfRGB(128, 128, 128),
                      kNight = Graphics::GetColorOfRGB(64, 64, 64);
    const Ref<Image> sheet = MakeImage(64, 64);
    // The light is kept in the colour of the corners and not in the material, so all four quads
    // lie in one mesh although the light changes between them. Every fourth corner starts a new
    // quad.
    for (const int32_t light : {kDusk, kDusk, kNight, kDusk}) {
        batched.PushBlendMode(Graphics::BLEND_LIGHT, light);
        batched.DrawImage(sheet, 0, 0, 0, 0, 4, 4);
        batched.PopBlendMode();
    }
    std::vector<int32_t> lights;
    for (size_t corner = 0; corner < Vertices().size(); corner += 4)
        lights.push_back(Graphics::ColorToArgb(Vertices()[corner].color));
    EXPECT_EQ(lights, (std::vector{kDusk, kDusk, kNight, kDusk}));
}

TEST_F(MeshesTest, TilesOfAnAreaShareTheirCorners) {
    const Ref<Image> tile = MakeImage(10, 10);
    // At 130 percent the first tile ends at 13 and the second would begin at 13.52. Between
    // BeginFill() and EndFill() the second takes over the edge of the first, so no gap shows. The
    // third, drawn after EndFill() at the same place, keeps its own edge.
    batched.Scale(130);
    batched.BeginFill();
    batched.DrawImage(tile, 0, 0);
    batched.DrawImage(tile, 10.4f, 0);
    batched.EndFill();
    batched.DrawImage(tile, 10.4f, 0);
    const std::vector<host::Vertex>& corners = Vertices();
    // Three quads of four corners: shared edges have equal coordinates, but the corners themselves
    // are not merged.
    ASSERT_EQ(corners.size(), 12U);
    EXPECT_EQ(corners[4].x, corners[1].x);
    EXPECT_EQ(corners[7].y, corners[2].y);
    EXPECT_NE(corners[8].x, corners[1].x);
}

TEST_F(MeshesTest, PicturesArePutTogetherFromPieces) {
    const Ref<Image> image = MakeImage(40, 20), other = MakeImage(100, 100);
    // Two blocks of 20 by 20: the left one is filled by a piece of the other picture, the right one has a
    // piece of its own in the middle.
    image->LoadOptimize(Bytes::Of({20, 20,  2,   1,                                       //
                                   1,  0,   0,   0, 0, 0, 0, 0, 50, 0, 60, 0, 20, 0, 20,  //
                                   1,  255, 255, 0, 5, 0, 5, 0, 1,  0, 2,  0, 10, 0, 10}),
                        Array<Ref<Image>>::Of({other}));
    drawing.Take();
    g.DrawImage(image, 100, 0);
    EXPECT_THAT(Drawn(), ElementsAre("100,0 120,20 of 50,60 70,80", "125,5 135,15 of 1,2 11,12"));
    // The part 20,0 to 30,10 is drawn at twice its size. It meets the piece, which covers 25,5 to
    // 35,15, in 5 by 5 pixels; these start (25 - 20) * 2 = 10 pixels in.
    g.DrawScaledImage(image, 0, 0, 20, 20, 20, 0, 10, 10);
    EXPECT_THAT(Drawn(), ElementsAre("10,10 20,20 of 1,2 6,7"));
    g.PushMatrix(Matrix::Scale(2, 2, 0, 0));
    // The matrix acts about the position 10,10. The piece lies 5 pixels inside the part, so it
    // starts at 10 + 5 * 2 = 20 and is 20 pixels wide.
    g.DrawImage(image, 10, 10, 20, 0, 20, 20);
    EXPECT_THAT(Drawn(), ElementsAre("20,20 40,40 of 1,2 11,12"));
    g.PopMatrix();

    image->LoadOptimize(Bytes::Of({255, 1, 1, 8, 9, 10, 10, 0, 0, 0, 2, 0, 0, 0, 30, 0, 40, 0, 8, 0, 10}),
                        Array<Ref<Image>>::Of({other}));
    g.DrawImage(image, 0, 0, 8, 9, 10, 10);
    EXPECT_THAT(Drawn(), ElementsAre("2,0 10,10 of 30,40 38,50"));
    // One row more than the part drawn above and nothing appears: after this loading a part is
    // found by its exact size, not cut out of a larger whole.
    g.DrawImage(image, 0, 0, 8, 9, 10, 11);
    EXPECT_THAT(Drawn(), IsEmpty());
}

// ---- Polygons

TEST_F(MeshesTest, PolygonsHaveColoursAndTexels) {
    // Corners come as x, y and z, texels as pairs counted in pixels from the top of the image.
    const float square[] = {10, 10, 0, 30, 10, 0, 30, 20, 0, 10, 20, 0}, texels[] = {0, 0, 8, 0, 8, 4, 0, 4};
    const int32_t colors[] = {0x00FF0000, Graphics::RED, Graphics::RED, Graphics::BLUE};
    const int32_t indices[] = {0, 1, 2, 0, 2, 3};
    batched.DrawPolygons(nullptr, square, {}, colors, indices);
    EXPECT_EQ(Vertices()[3].color.b, 1);
    EXPECT_EQ(Vertices()[0].color.a, 0);
    EXPECT_EQ(Vertices()[2].x, 30);
    EXPECT_EQ(Vertices()[2].y, kHeight - 20);
    EXPECT_EQ(layer().GetLayerMeshes()[0].material->GetShader().state.blend, host::DrawState::Blend::Over);

    layer().BeginMesh();
    batched.DrawPolygons(MakeImage(16, 8), square, texels, {}, indices);
    // Corner 2 has the texel 8,4 in an image of 16 by 8: u is 8 / 16, and v is 1 - 4 / 8 as it
    // counts from below. Without colours the corners are white.
    EXPECT_EQ(Vertices()[2].u, 0.5f);
    EXPECT_EQ(Vertices()[2].v, 0.5f);
    EXPECT_EQ(Vertices()[2].color, host::kWhite);

    // Four corners allow the indices 0 to 3. Colours must be given for all corners or for none, so
    // three of them are refused as well.
    const int32_t wrong[] = {0, 1, 4};
    EXPECT_THROW(batched.DrawPolygons(nullptr, square, {}, {}, wrong), IndexOutOfRangeException);
    EXPECT_THROW(batched.DrawPolygons(nullptr, square, {}, {colors, 3}, indices), ArgumentException);

    // A local matrix turns the whole about its corner.
    layer().BeginMesh();
    batched.PushMatrix(Matrix::Scale(2, 2, 0, 0));
    // The last argument is the point that stays in place: x goes from 30 to 10 + 2 * (30 - 10) =
    // 50, and y from 20 to 30.
    batched.DrawPolygons(nullptr, square, {}, {}, indices, {10, 10});
    EXPECT_EQ(Vertices()[2].x, 50);
    EXPECT_EQ(Vertices()[2].y, kHeight - 30);
}

TEST_F(MeshesTest, SlicesOfImages) {
    const Ref<Image> image = MakeImage(20, 10);
    batched.SetImageExpand(0);
    const auto slice = [&](float start, float arc) {
        layer().BeginMesh();
        batched.DrawImageArc(image, 100, 0, start, arc);
        layer().EndMesh();
        std::vector<std::string> corners;
        // A slice that is too thin makes no mesh at all, and Vertices() would then throw.
        if (!layer().GetLayerMeshes().empty())
            for (const host::Vertex& v : Vertices())
                corners.push_back(std::to_string(std::lround(v.x)) + "," +
                                  std::to_string(std::lround(kHeight - v.y)));
        return corners;
    };
    // The centre is 110,5. Angles start at the right and run against the clock, so 90 degrees
    // cover the upper right quarter. A negative arc runs the other way, yet its corners are listed
    // from its lower angle upwards.
    EXPECT_THAT(slice(0, 90), ElementsAre("110,5", "120,5", "120,0", "110,0"));
    EXPECT_THAT(slice(0, -90), ElementsAre("110,5", "110,10", "120,10", "120,5"));
    // More than a full turn is cut to one: the outline starts below the centre, passes all four
    // corners and ends where it began.
    EXPECT_THAT(slice(-90, 500),
                ElementsAre("110,5", "110,10", "120,10", "120,0", "100,0", "100,10", "110,10"));
    EXPECT_THAT(slice(0, 0.05f), IsEmpty());
}

}  // namespace
}  // namespace tarnwick::velto::teskel::ui
