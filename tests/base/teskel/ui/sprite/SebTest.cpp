// Sprite sets on a recording device: what is drawn where.
#include "base/teskel/ui/sprite/Seb.h"

#include <gmock/gmock.h>

#include <cmath>

#include "base/java/io/InputStream.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/image/Image.h"
#include "base/teskel/ui/resource/ResourceManager.h"
#include "base/teskel/ui/sprite/SebWriter.h"
#include "host/drawing/Screen.h"
#include "host/recording/RecordingDrawing.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using host::DrawCall;
using testing::ElementsAre;
using type::PointF;
using type::Rect;
using Mode = Seb::WrapModes;
using Layers = std::vector<std::vector<Sprite>>;

constexpr int32_t kHeight = 400;
// Passed as a depth, this means that none is given.
constexpr float kNone = NAN;

// Every inner list becomes a layer, and its sprites must come in the order of their frames. The
// set has no resource folder yet, so it can't find images; Of adds one.
Ref<Seb> Make(int32_t frames, const Layers& layers) {
    SebWriter set(frames);
    for (const std::vector<Sprite>& layer : layers) {
        set.BeginLayer();
        for (const Sprite& sprite : layer)
            set.Add(sprite);
    }
    return New<Seb>(set.ToByteArray());
}

// Draws on a device that records instead of showing, so a test can compare the calls. The folder
// holds two images: number 0 is 64 by 32, number 1 is 8 by 8.
class SebTest : public testing::Test {
protected:
    SebTest() {
        IApplication::SetUiThread();
        host::Screen::SetSize(400, kHeight);
        g.Init();
        g.SetClipEnable(false);
        // One colour all over matters to the tests of areas, since pieces that look the same along
        // a side are stretched, not repeated.
        for (const Ref<Image>& image : folder->img)
            image->Clear(Graphics::RED);
    }
    // The depth method is static. Left in place, it would change the depths in later tests.
    ~SebTest() override { Seb::DepthMethod = nullptr; }

    Ref<Seb> Of(int32_t frames, const Layers& layers) const {
        const Ref<Seb> seb = Make(frames, layers);
        seb->SetResource(folder);
        return seb;
    }

    // "10,20 30x10 of 0,5 30x10": where it lies on the screen, and which pixels of its image are there.
    // Mirrored ones have negative sizes. Shapes have their colour instead.
    static std::string Describe(const host::Vertex& from, const host::Vertex& to,
                                const host::Texture* texture) {
        const auto area = [](float x, float y, float toX, float toY) {
            const auto round = [](float value) { return std::to_string(std::lround(value)); };
            return round(x) + "," + round(y) + " " + round(toX - x) + "x" + round(toY - y);
        };
        // The device counts y from the bottom of the screen and v from the bottom of the texture,
        // so both are turned over to count from the top.
        const std::string at = area(from.x, kHeight - from.y, to.x, kHeight - to.y);
        // The colour is a decimal number without its alpha: 0x1FF reads as 511.
        if (!texture) return at + " in " + std::to_string(Graphics::ColorToRgb(from.color) & 0xFFFFFF);
        const auto w = static_cast<float>(texture->Width()), h = static_cast<float>(texture->Height());
        return at + " of " + area(from.u * w, (1 - from.v) * h, to.u * w, (1 - to.v) * h);
    }
    // Takes what was recorded since the last time, in the order of drawing. Calls that are neither
    // quads nor textures are passed over.
    std::vector<std::string> Drawn() {
        std::vector<std::string> draws;
        for (const DrawCall& call : drawing.Take()) {
            const host::Texture* texture = call.material.texture.get();
            if (call.kind == DrawCall::Kind::Quads)
                draws.push_back(Describe(call.vertices[0], call.vertices[2], texture));
            if (call.kind != DrawCall::Kind::Texture) continue;
            const auto& [x, y, width, height] = call.at;
            const auto& [u, v, w, h] = call.part;
            // A texture call has a place and a size where quads have corners. This makes two
            // opposite corners of it, with y turned upwards, because Describe turns it back.
            draws.push_back(Describe({x, kHeight - y, 0, u, v + h},
                                     {x + width, kHeight - y - height, 0, u + w, v}, texture));
        }
        return draws;
    }
    template <class Draw>
    std::vector<std::string> After(Draw draw) {
        // Throws away what was recorded earlier, so that the list holds nothing but the calls made
        // by draw.
        drawing.Take();
        draw();
        return Drawn();
    }

    host::RecordingDrawing drawing;
    Graphics g;
    const Ref<ResourceManager> folder = [] {
        const auto manager = New<ResourceManager>();
        manager->img = Array<Ref<Image>>::Of({Image::CreateImage(64, 32, Image::Format::ARGB32),
                                              Image::CreateImage(8, 8, Image::Format::ARGB32)});
        return manager;
    }();
};

TEST_F(SebTest, DrawsFramesAndLayersWhereTheyLie) {
    const Ref<Seb> seb =
        Of(4, {{{.FrameNo = 0, .TexId = 0, .X = -8, .Y = -16, .U = 16, .W = 16, .H = 16},
                {.FrameNo = 2, .TexId = 0, .X = 2, .W = 5, .H = 4, .ReverseV = true}},
               {{.FrameNo = 0, .TexId = Sprite::TEXID_NONE},
                {.FrameNo = 2, .TexId = Sprite::TEXID_FRECT, .W = 3, .H = 4, .Color = 0x1FF}}});
    // A layer of -1 draws them all. The sprite lies at -8,-16 from the position, hence 100 - 8 =
    // 92 and 50 - 16 = 34.
    EXPECT_THAT(After([&] { seb->Draw(g, 100, 50, 0, -1); }), ElementsAre("92,34 16x16 of 16,0 16x16"));
    EXPECT_THAT(After([&] { seb->Draw(g, 100, 50, 2, -1); }),
                ElementsAre("102,54 5x-4 of 0,0 5x4", "100,50 3x4 in 511"));
    // The set has 4 frames and begins again after the last, so 6 is 2. Layer 1 alone is drawn, and
    // its colour stays set in the graphics.
    EXPECT_THAT(After([&] { seb->Draw(g, 100, 50, 6, 1); }), ElementsAre("100,50 3x4 in 511"));
    EXPECT_EQ(g.GetColor(), Graphics::GetColorOfRGB(0, 1, 255));
    // Frame 6 is frame 2, mirrored about the position.
    EXPECT_THAT(After([&] { seb->Draw(g, 100, 50, 10006, 0); }), ElementsAre("99,54 -5x-4 of 0,0 5x4"));
    // Adding 10000 to a frame mirrors it: the left becomes -(2 + 5) + 1 = -6, so the image covers
    // 94 to 99 and is drawn from its right edge. The caller's flip mode must be as before.
    EXPECT_EQ(g.flipmode_, Graphics::FLIP_NONE);

    // Turned about the position of the whole, not about its own corner.
    g.PushMatrix(Matrix::Scale(2, 2, 0, 0));
    // Doubled about 100,50, the corner at -8,-16 moves to 100 - 16 = 84 and 50 - 32 = 18.
    EXPECT_THAT(After([&] { seb->Draw(g, 100, 50, 0, 0); }), ElementsAre("84,18 32x32 of 16,0 16x16"));
    g.PopMatrix();
    EXPECT_FALSE(g.CheckLocalMatrix());
}

TEST_F(SebTest, TakesImagesOfItsFolderOrOthers) {
    const Ref<Seb> seb = Of(1, {{{.FrameNo = 0, .TexId = 0, .W = 4, .H = 4}},
                                {{.FrameNo = 0, .TexId = 7, .W = 4, .H = 4}}});  // which doesn't exist
    const Ref<Image> other = Image::CreateImage(4, 4, Image::Format::ARGB32);
    other->Clear(Graphics::RED);
    // Gives the texture if exactly one was drawn, otherwise null. The layer with image 7 must
    // therefore be left out without disturbing the other.
    const auto texture = [&](auto draw) {
        drawing.Take();
        draw();
        const std::vector<DrawCall> draws = drawing.Of(DrawCall::Kind::Texture);
        return draws.size() == 1 ? draws[0].material.texture : nullptr;
    };
    EXPECT_EQ(texture([&] { seb->Draw(g, 0, 0); }), folder->img[0]->GetImage());
    EXPECT_EQ(texture([&] { seb->DrawFrame(g, 0, 0, Seb::Images::Of({other}), 0, 0); }), other->GetImage());
    // A custom image stands in for the folder's image of the same number, even when the folder's
    // own array is handed over.
    folder->CustomImages[0] = other;
    EXPECT_EQ(texture([&] { seb->Draw(g, 0, 0); }), other->GetImage());
    EXPECT_EQ(texture([&] { seb->DrawFrame(g, 0, 0, folder->img, 0, 0); }), other->GetImage());
    // Without a folder there is no image to draw.
    EXPECT_EQ(texture([&] { Make(1, {{{.FrameNo = 0, .TexId = 0}}})->Draw(g, 0, 0); }), nullptr);
}

TEST_F(SebTest, APlainSpriteFollowsTheCallersFlipMode) {
    const auto drawn = [&](int32_t mode, bool mirrored) {
        drawing.Take();
        g.SetFlipMode(mode);
        Of(1, {{{.FrameNo = 0, .TexId = 0, .W = 4, .H = 4, .ReverseU = mirrored}}})->Draw(g, 0, 0);
        return drawing.TakeLines();
    };
    // Shows first that the recording can tell a mirrored image from a plain one. Otherwise the
    // equality below would prove nothing.
    EXPECT_NE(drawn(Graphics::FLIP_NONE, false), drawn(Graphics::FLIP_NONE, true));
    EXPECT_EQ(drawn(Graphics::FLIP_HORIZONTAL, false), drawn(Graphics::FLIP_NONE, true));
}

TEST_F(SebTest, BlendsAsStronglyAsItsColourSays) {
    Sprite sprite{.FrameNo = 0, .TexId = Sprite::TEXID_FRECT, .W = 1, .H = 1, .Blend = 1};
    sprite.Color = Graphics::GetColorOfRGB(0, 0, 0, 128);
    const Ref<Seb> seb = Of(1, {{sprite}});
    const auto alpha = [&] {
        drawing.Take();
        seb->Draw(g, 0, 0);
        return std::lround(drawing.Of(DrawCall::Kind::Quads).at(0).vertices[0].color.a * 255);
    };
    EXPECT_EQ(alpha(), 128);
    g.SetRenderMode(Graphics::OP_REPL, 128);
    // The strength of the sprite is multiplied by that of the caller: 128 * 128 / 255 is 64. The
    // caller's operator is still there afterwards.
    EXPECT_EQ(alpha(), 64);
    EXPECT_EQ(g.GetRenderModeOperator(), Graphics::OP_REPL);
}

TEST_F(SebTest, AnchorsPlaceWhatTheFrameShows) {
    const Ref<Seb> seb = Of(1, {{{.FrameNo = 0, .TexId = 0, .X = -8, .Y = -30, .W = 16, .H = 30}}});
    EXPECT_THAT(After([&] { seb->DrawAnchor(g, 100, 100, Graphics::ANCHOR_DEFAULT); }),
                ElementsAre("100,100 16x30 of 0,0 16x30"));
    // The right edge lands on 100, since 84 + 16 = 100. The top, 100 - 30 = 70, is where Draw
    // would put it as well.
    EXPECT_THAT(After([&] { seb->DrawAnchor(g, 100, 100, 0, Graphics::ANCHOR_RIGHT); }),
                ElementsAre("84,70 16x30 of 0,0 16x30"));
    // Drawn at 108,130, the sprite at -8,-30 has its top left corner at 100,100.
    EXPECT_EQ(seb->GetAnchorPosition(100, 100, 0, 17), (PointF{108, 130}));
}

TEST_F(SebTest, AnOffsetMovesWhatHasNoAnchor) {
    const Ref<Seb> seb = Of(1, {{{.FrameNo = 0, .TexId = 0, .W = 16, .H = 30}}});
    seb->SetOffset(5, -7);
    EXPECT_THAT(After([&] {
                    // Draw adds the offset, giving 105 and 93. DrawAnchor works from the rectangle
                    // of the frame and leaves it out.
                    seb->Draw(g, 100, 100, 0, -1);
                    seb->DrawAnchor(g, 100, 100, Graphics::ANCHOR_DEFAULT);
                }),
                ElementsAre("105,93 16x30 of 0,0 16x30", "100,100 16x30 of 0,0 16x30"));
    seb->ClearOffset();
    EXPECT_THAT(After([&] { seb->Draw(g, 100, 100); }), ElementsAre("100,100 16x30 of 0,0 16x30"));
}

// Whatever the order, and after every change, a remembered sprite must be the same as one that is worked out
// again.
TEST_F(SebTest, RemembersSpritesAsTheyAre) {
    const Ref<Seb> seb =
        Of(3, {{{.FrameNo = 0, .TexId = 0, .X = 1, .W = 4}, {.FrameNo = 2, .TexId = 0, .X = 9}},
               {{.FrameNo = 1, .TexId = 0, .X = 7, .W = 2}}});
    // The copy remembers just two sprites, fewer than the frames and layers asked for below, so
    // entries are pushed out and worked out again all the time.
    const auto cached = New<Seb>(*seb);
    cached->SetCacheSize(2);
    for (int32_t round = 0; round < 4; round++) {
        for (const int32_t frame : {1, 2, 1, 10001, 0, 10001, 1, 5, -1}) {
            for (const int32_t layer : {0, 1})
                EXPECT_EQ(cached->GetSprite(frame, layer), seb->GetSprite(frame, layer)) << frame;
        }
        // Both sets change in the same way after each round, and the next round compares them. A
        // sprite remembered from before the change would then be wrong.
        for (const Ref<Seb>& each : {seb, cached}) {
            each->Reverse(round % 2 == 0, round == 1);
            each->SetFlip(round > 1);
        }
    }
    EXPECT_THROW(cached->GetSprite(0, 2), Exception);
}

TEST_F(SebTest, MirroredSetsLieElsewhere) {
    const Ref<Seb> seb = Of(5, {{{.FrameNo = 3, .TexId = 0, .X = 3, .Y = 1, .W = 5, .H = 2}}});
    const auto copy = New<Seb>(*seb);
    // The copy has its own direction: turning it leaves the first set as it was.
    copy->Reverse(true, true);
    EXPECT_EQ(seb->GetBRect(3), (Rect{3, 1, 5, 2}));
    // Mirrored across, the left is -(3 + 5) + 1 = -7. Down, as in the copy, the top is -(1 + 2) =
    // -3.
    EXPECT_EQ(seb->GetBRect(10003), (Rect{-7, 1, 5, 2}));
    EXPECT_EQ(copy->GetBRect(3), (Rect{-7, -3, 5, 2}));
    // The frame asks for mirroring and the copy is mirrored already. Across, the two cancel out
    // and the left is 3 again; down, the copy's own mirroring remains.
    EXPECT_EQ(copy->GetPixelRect(10003), (Rect{3, -3, 5, 2}));
    EXPECT_EQ(copy->GetBRect(), (Rect{-8, -2, 8, 3}));
    EXPECT_FALSE(copy->GetSprite(10003, 0).ReverseU);
    // A flip turns the image over where it lies: ReverseU changes, but x stays 3.
    copy->SetFlip(true);
    EXPECT_TRUE(copy->GetSprite(10003, 0).ReverseU);
    EXPECT_EQ(copy->GetSprite(10003, 0).X, 3);
    EXPECT_TRUE(seb->CheckEmpty(2));
    EXPECT_FALSE(seb->CheckEmpty(10003));
    // The copy must go on working when the set it was made from is gone.
    seb->Dispose();
    EXPECT_EQ(seb->Length(), 0);
    EXPECT_EQ(copy->Length(), 5);
}

// ---- Animation

class FakeDisplay : public host::Display {
public:
    News Poll() override { return {}; }
    void Present() override {}
};

// Lets a test exchange what is painted from frame to frame.
class Game : public IApplication {
public:
    std::function<void()> draw;

protected:
    void OnUpdate() override {}
    void OnDraw() override { draw(); }
};

TEST(SebAnimationTest, SetsGoOnByOneFrameAPaintAndBeginAnewAfterAPause) {
    IApplication::TerminateCheckEnable = false;  // there are no forms
    Seb::SetAutoAnimation(true);
    const Ref<Seb> seb = Make(3, {});
    std::vector<int32_t> shown;
    {
        FakeDisplay display;
        Game game;
        host::FrameLoop loop(game.Callbacks(), display);
        // The fourth paint wraps round to 0, so the next would show 1. After two frames without a
        // paint the set begins again at 0 instead.
        for (const bool isDrawn : {true, true, true, true, false, false, true}) {
            game.draw = [&] {
                if (!isDrawn) return;
                // The first call in a paint moves the set on. Later ones return false, so a set
                // drawn several times in a paint doesn't run faster.
                EXPECT_TRUE(seb->PushThisFrameRender());
                EXPECT_FALSE(seb->PushThisFrameRender());  // a second time in one paint
                shown.push_back(seb->GetCurFrame());
            };
            loop.Frame();
        }
    }
    EXPECT_THAT(shown, ElementsAre(0, 1, 2, 0, 0));
    seb->SetCurFrame(2);
    // While sets go on by themselves, Frame does nothing. Once that is switched off, it moves from
    // 2, the last frame, to 0.
    seb->Frame();
    EXPECT_EQ(seb->GetCurFrame(), 2);
    Seb::SetAutoAnimation(false);
    seb->Frame();
    EXPECT_EQ(seb->GetCurFrame(), 0);
    EXPECT_FALSE(seb->PushThisFrameRender());
    IApplication::TerminateCheckEnable = true;
}

// ---- Depths

Sprite DepthPoint(int32_t x, int32_t y, int32_t w, int32_t h) {
    // This sprite is never seen. It says how deep the layers after it lie.
    return {.FrameNo = 0, .TexId = Sprite::TEXID_HIDERECT, .X = x, .Y = y, .W = w, .H = h};
}

TEST_F(SebTest, MarkersCutAFrameIntoPartsWithTheirOwnDepths) {
    const Sprite image{.FrameNo = 0, .TexId = 0, .X = -4, .Y = -6, .W = 8, .H = 6};
    const Sprite line{.FrameNo = 0, .TexId = Sprite::TEXID_HIDELINE, .X = 10, .Y = 20, .U = 4, .V = 2};
    const Sprite nothing{.FrameNo = 0, .TexId = Sprite::TEXID_NONE};
    const Ref<Seb> seb =
        Make(1, {{image}, {DepthPoint(2, 3, 6, 30)}, {nothing}, {image}, {image}, {line}, {image}});
    // A marker ends one part and begins the next, so there are three: layer 0, layers 3 to 4, and
    // layer 6. Layer 2 shows nothing and is left out. Parts without a depth point get the 5 handed
    // over here.
    const Array<Ref<DepthInfo>> parts = seb->GetDepthInfo(0, 1, 5);
    const auto depths = [&] { return std::array{parts[0]->depth, parts[1]->depth, parts[2]->depth}; };
    ASSERT_EQ(parts.Length(), 3);
    EXPECT_EQ(depths(), (std::array{5, 30, 5}));
    EXPECT_EQ(parts[1]->start, 3);
    EXPECT_EQ(parts[1]->GetLast(), 4);
    // The place of a marker is the middle of its bottom row: 2 + 6 / 2 = 5 and 3 + 30 - 1 = 32.
    EXPECT_EQ(parts[1]->x, 5);
    EXPECT_EQ(parts[1]->y, 32);
    EXPECT_EQ(parts[1]->GetBoundingRect(100, 100), (Rect{96, 94, 9, 7}));
    // The line runs from 10,20 by 4,2, so it ends at 14,22.
    EXPECT_THAT(parts[2]->depthLines, ElementsAre(DepthInfo::DepthLine{10, 20, 14, 22}));

    // The second argument is a factor for all depths: 7 * 2 = 14 and 30 * 2 = 60. The array is
    // used again, so whoever still holds it sees the new depths.
    EXPECT_EQ(seb->GetDepthInfo(10000, 2, 7), parts);  // the same, with other depths
    EXPECT_EQ(depths(), (std::array{14, 60, 14}));
    // Drawing wraps round after the last frame, but this doesn't: beyond the end the array is
    // null.
    EXPECT_TRUE(seb->GetDepthInfo(1, 1).IsNull());

    // A height of 1 says that the depth is in y.
    const Ref<Seb> low = Make(1, {{DepthPoint(0, 12, 1, 1)}, {image}});
    EXPECT_EQ(low->GetDepthInfo(0, 1)[0]->depth, 12);
    low->Reverse(true, false);
    EXPECT_EQ(low->GetDepthInfo(0, 1, 3, 12)[0]->depth, 3);
    EXPECT_TRUE(low->GetDepthInfo(0, 1)[0]->isDefaultDepth);
}

TEST_F(SebTest, RendersEachPartUnderItsDepth) {
    const Sprite piece{.FrameNo = 0, .TexId = 0, .W = 8, .H = 8};
    const Ref<Seb> seb = Of(1, {{piece}, {DepthPoint(1, 1, 2, 30)}, {piece}});
    std::vector<float> depths;
    // Returns the first thing drawn and the depth that the graphics are left with, which is that
    // of the last part.
    const auto render = [&](auto draw) {
        drawing.Take();
        draw();
        return std::pair(Drawn().at(0), g.GetDepth());
    };
    // The marker's height of 30 is added to the depth given: 100 + 30 = 130.
    EXPECT_EQ(render([&] { seb->Render(g, 0, 0, 100, 0); }).second, 130);
    // Without a depth, the place on the ground gives it. The picture hangs above that place.
    EXPECT_EQ(render([&] { seb->Render(g, PointF(50, 200, 20), 0); }),
              std::pair(std::string("50,180 8x8 of 0,0 8x8"), 230.0f));
    // Neither a depth nor a marker applies to this layer, so the graphics keep the 230 of the call
    // before.
    EXPECT_EQ(render([&] { seb->RenderLayer(g, {0, 0}, kNone, 0, 0); }).second, 230);

    // On a map, depths are those of the places where the markers stand.
    Seb::DepthMethod = [](float x, float y) { return x + 10 * y; };
    // The marker stands at 1 + 2 / 2 = 2 and 1 + 30 - 1 = 30 from the position. The factor of 10
    // shows which part of the depth came from y.
    EXPECT_EQ(render([&] { seb->Render(g, 5, 6, 0); }).second, 5 + 2 + 10 * (6 + 30));
    // With a depth given, the method sees the marker's distance from the position, 2 and 30, but
    // not the position 5,6 itself.
    EXPECT_EQ(render([&] { seb->RenderAnchor(g, 5, 6, 100, 0, 17); }).second, 100 + 2 + 10 * 30);
}

// ---- Areas

TEST_F(SebTest, FillsAreasWithPieces) {
    const Ref<Seb> seb = Of(1, {{{.FrameNo = 0, .TexId = 0, .U = 10, .V = 5, .W = 16, .H = 8}}});
    const auto stretch = [&](float width, float height, Mode across, Mode down) {
        return After([&] { seb->DrawRect(g, 0, 0, width, height, 0, across, down); });
    };
    // A piece that looks the same all along a side is stretched over it.
    EXPECT_THAT(After([&] { seb->DrawRepeat(g, 0, 0, 40, 10, 0); }), ElementsAre("0,0 40x10 of 10,5 16x8"));
    // A black column makes the piece differ across, but not down. So it is repeated across, 16 + 4
    // = 20, and still stretched down.
    folder->img[0]->Clear(11, 5, 1, 8, Graphics::BLACK);
    EXPECT_THAT(After([&] { seb->DrawRepeat(g, 0, 0, 20, 10, 0); }),
                ElementsAre("0,0 16x10 of 10,5 16x8", "16,0 4x10 of 10,5 4x8"));
    // One red pixel in that column makes it differ down as well. Now it is repeated both ways: 16
    // + 16 + 8 across and 8 + 2 down.
    folder->img[0]->Clear(11, 7, 1, 1, Graphics::RED);
    EXPECT_THAT(After([&] { seb->DrawRepeat(g, 0, 0, 40, 10, 0); }),
                ElementsAre("0,0 16x8 of 10,5 16x8", "16,0 16x8 of 10,5 16x8", "32,0 8x8 of 10,5 8x8",
                            "0,8 16x2 of 10,5 16x2", "16,8 16x2 of 10,5 16x2", "32,8 8x2 of 10,5 8x2"));
    // 50 of 100 shows half of the 16 pixels. The image is cut, not squeezed.
    EXPECT_THAT(After([&] { seb->DrawRatio(g, 3, 0, 50, 100, 0); }), ElementsAre("3,0 8x8 of 10,5 8x8"));
    // Magnify stretches but never squeezes: at a width of 10 the piece is cut, at 40 it grows. A
    // height of -1 stands for the piece's own, and Scale fits it either way.
    EXPECT_THAT(stretch(10, -1, Mode::Magnify, Mode::Scale), ElementsAre("0,0 10x8 of 10,5 10x8"));
    EXPECT_THAT(stretch(40, 4, Mode::Magnify, Mode::Scale), ElementsAre("0,0 40x4 of 10,5 16x8"));
    // With Ratio the width is a percentage, so 50 gives 8 of 16 pixels.
    EXPECT_THAT(stretch(50, 8, Mode::Ratio, Mode::Repeat), ElementsAre("0,0 8x8 of 10,5 8x8"));
    EXPECT_THAT(stretch(20, 8, Mode::Repeat, Mode::Clamp),
                ElementsAre("0,0 16x8 of 10,5 16x8", "16,0 4x8 of 10,5 4x8"));
    // Clamp draws the piece in its own size and fills the rest with its last column and row, 10 +
    // 16 - 1 = 25 and 5 + 8 - 1 = 12.
    EXPECT_THAT(stretch(40, 20, Mode::Clamp, Mode::Clamp),
                ElementsAre("0,0 16x8 of 10,5 16x8", "16,0 24x8 of 25,5 1x8", "0,8 16x12 of 10,12 16x1",
                            "16,8 24x12 of 25,12 1x1"));
    EXPECT_THAT(stretch(0, 20, Mode::Scale, Mode::Scale), testing::IsEmpty());

    const Sprite shape{.FrameNo = 0, .TexId = Sprite::TEXID_FRECT, .X = 1, .W = 4, .H = 4, .Color = 7};
    const Ref<Seb> plain = Of(1, {{shape}});
    // A shape has one colour, so it is stretched in a single piece. It keeps its own x of 1.
    EXPECT_THAT(After([&] { plain->DrawRepeat(g, 0, 0, 6, -1, 0); }), ElementsAre("1,0 6x4 in 7"));
    EXPECT_THAT(After([&] { plain->DrawRect(g, 0, 0, 6.0f, 9.0f, 0, Mode::Scale, Mode::Scale); }),
                ElementsAre("1,0 6x9 in 7"));
}

// Pieces of 10 by 8, told apart by where they come from in the image.
Layers Row(int32_t pieces, bool isLayers, int32_t x, int32_t y) {
    Layers layers;
    for (int32_t i = 0; i < pieces; i++) {
        // The pieces are either frames of a single layer or layers of a single frame. U is the
        // number of the piece, so "of 2,0" in a result means piece 2.
        if (i == 0 || isLayers) layers.emplace_back();
        layers.back().push_back(
            {.FrameNo = isLayers ? 0 : i, .TexId = 0, .X = x, .Y = y, .U = i, .W = 10, .H = 8});
    }
    return layers;
}

TEST_F(SebTest, BarsConsistOfHeadBodyAndTail) {
    // The body takes what the ends leave, 24 - 10 - 10 = 4, and is drawn before them. The pieces
    // of the second set lie around their origin, so there a length of 14 runs from the middle of
    // the head at 100 to the middle of the tail at 114.
    const Ref<Seb> frames = Of(3, Row(3, false, 0, 0)), around = Of(3, Row(3, false, -5, -4));
    EXPECT_THAT(After([&] { frames->DrawHorizontal(g, 100, 0, 24, 0); }),
                ElementsAre("110,0 4x8 of 1,0 4x8", "100,0 10x8 of 0,0 10x8", "114,0 10x8 of 2,0 10x8"));
    // Head and tail keep their size, so the bar becomes 20 wide, more than the 15 asked for.
    EXPECT_THAT(After([&] { frames->DrawHorizontal(g, 100, 0, 15, 0); }),  // too short for a body
                ElementsAre("100,0 10x8 of 0,0 10x8", "110,0 10x8 of 2,0 10x8"));
    // Down, the 20 pixels are divided into 8 + 4 + 8. Across, all three pieces are stretched to
    // 30.
    EXPECT_THAT(After([&] { frames->DrawVerticalRect(g, 0, 100, 30, 20, 0); }),
                ElementsAre("0,108 30x4 of 1,0 10x4", "0,100 30x8 of 0,0 10x8", "0,112 30x8 of 2,0 10x8"));
    // Around the two ends: the body reaches from the head's right to the tail's left.
    EXPECT_THAT(After([&] { around->DrawHorizontal(g, 100, 100, 14, 0); }),
                ElementsAre("100,96 4x8 of 1,0 4x8", "95,96 10x8 of 0,0 10x8", "109,96 10x8 of 2,0 10x8"));

    const Ref<Seb> layers = Of(1, Row(3, true, 3, 5));  // where they lie in their frame doesn't count
    EXPECT_THAT(After([&] { layers->DrawHorizontalLayer(g, 100, 0, 24, 0, 0); }),
                ElementsAre("110,0 4x8 of 1,0 4x8", "100,0 10x8 of 0,0 10x8", "114,0 10x8 of 2,0 10x8"));
}

TEST_F(SebTest, WindowFramesConsistOfNinePieces) {
    const auto expected =
        ElementsAre("100,108 10x4 of 3,0 10x4", "110,108 4x4 of 4,0 4x4", "114,108 10x4 of 5,0 10x4",  //
                    "110,100 4x8 of 1,0 4x8", "100,100 10x8 of 0,0 10x8", "114,100 10x8 of 2,0 10x8",  //
                    "110,112 4x8 of 7,0 4x8", "100,112 10x8 of 6,0 10x8", "114,112 10x8 of 8,0 10x8");
    const Ref<Seb> frames = Of(9, Row(9, false, 0, 0));
    EXPECT_THAT(After([&] { frames->DrawRect(g, 100, 100, 24, 20, 0); }), expected);
    EXPECT_EQ(After([&] { frames->DrawRect(g, 100, 100, 5, 5, 0); }).size(), 4u);  // the corners alone

    // One frame that shows the window in its smallest size.
    Layers grid = Row(9, true, 0, 0);
    for (int32_t i = 0; i < 9; i++) {
        // Piece 5, for example, lies at 5 % 3 * 10 = 20 and 5 / 3 * 8 = 8. It is still drawn at
        // 114,108, since the size asked for decides the places.
        grid[static_cast<size_t>(i)][0].X = i % 3 * 10;
        grid[static_cast<size_t>(i)][0].Y = i / 3 * 8;
    }
    const Ref<Seb> layers = Of(1, grid);
    EXPECT_THAT(After([&] { layers->DrawRectLayer(g, 100, 100, 24, 20, 0, 0); }), expected);
}

}  // namespace
}  // namespace tarnwick::velto::teskel::ui
