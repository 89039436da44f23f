/*
 * Checks the reader of sprite sets, mostly by a round trip: SebWriter collects keys layer by layer
 * and turns them into bytes, SebFrames reads those, and GetSprite works out what one layer shows
 * in one frame. A key holds until the next one of its layer, with the position moving between
 * them, and the last key shows in its own frame alone. Other tests read a set written out byte by
 * byte, mirror sprites, and damage a good file to see that the reader answers with an IOException.
 */
#include "base/teskel/ui/sprite/SebFrames.h"

#include <gtest/gtest.h>

#include "base/java/io/InputStream.h"
#include "base/teskel/ui/sprite/SebWriter.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using type::Rect;

constexpr int32_t Argb(uint32_t value) {
    return static_cast<int32_t>(value);
}

Sprite At(const SebFrames& frames, int32_t frame, int32_t layer = 0) {
    return frames.GetSprite(frame, layer, false, false);
}

// Every kind of sprite, numbers of every size, and a part that can be seen.
Bytes Rich() {
    SebWriter set(6);
    set.BeginLayer();
    set.Add({.FrameNo = 0, .TexId = 5, .X = -128, .Y = 3, .U = 255, .V = 256, .W = 20, .H = 11});
    set.Add({.FrameNo = 1, .TexId = 300, .X = -500, .Y = 500, .W = 9, .H = 9, .ReverseU = true});
    set.Add(
        {.FrameNo = 4, .TexId = 0, .W = 9, .H = 9, .ReverseV = true, .Blend = 2, .Color = Argb(0x80112233)});
    set.BeginLayer();
    set.BeginLayer();
    set.Add({.FrameNo = 2, .TexId = Sprite::TEXID_FRECT, .W = 200, .H = 1, .Color = Argb(0xFF0000FF)});
    set.Add({.FrameNo = 3, .TexId = Sprite::TEXID_HIDERECT, .X = 7, .W = 1000, .H = 1000});
    set.Add({.FrameNo = 5, .TexId = Sprite::TEXID_HIDELINE, .U = -4, .V = 2, .W = 4, .H = 2});
    set.SetPixelRects({{1, 2, 3, 4}});
    return set.ToByteArray();
}

TEST(SebFramesTest, GivesBackWhatWasWritten) {
    const SebFrames frames(Rich());
    EXPECT_EQ(frames.Length(), 6);
    EXPECT_EQ(frames.GetLayersNum(), 3);
    EXPECT_EQ(At(frames, 0),
              (Sprite{.FrameNo = 0, .TexId = 5, .X = -128, .Y = 3, .U = 255, .V = 256, .W = 20, .H = 11}));
    EXPECT_TRUE(At(frames, 1).ReverseU);
    EXPECT_EQ(At(frames, 4).Color, Argb(0x80112233));
    EXPECT_EQ(At(frames, 5, 2).U, -4);
    // There are three ways to be empty: a layer without keys, a frame after the last key, and a
    // frame before the first one. A layer that doesn't exist is an error instead.
    EXPECT_TRUE(At(frames, 0, 1).IsEmpty());
    EXPECT_TRUE(At(frames, 5).IsEmpty());
    EXPECT_TRUE(At(frames, 1, 2).IsEmpty());
    EXPECT_THROW(At(frames, 0, 3), IndexOutOfRangeException);

    // A third of the way, x is -500 + 166 = -334 and y is 500 - 166 = 334. With the 9 pixels of
    // the image the bottom is 343, and the shape of layer 2 reaches right to 200, so the width is
    // 200 + 334 = 534.
    EXPECT_EQ(frames.GetRect(2), (Rect{-334, 0, 534, 343}));  // layer 0 is on its way from frame 1 to 4
    EXPECT_EQ(frames.GetRect(3).Width, 9);                    // nobody sees the marker
    EXPECT_EQ(frames.GetRect(5), Rect());
    EXPECT_EQ(frames.GetPixelRect(0), (Rect{1, 2, 3, 4}));
    // Just one pixel rectangle was written, so later frames fall back to the rectangle of their
    // sprites.
    EXPECT_EQ(frames.GetPixelRect(1), frames.GetRect(1));
    EXPECT_THROW(frames.GetRect(6), IndexOutOfRangeException);

    SebWriter wrong(3);
    wrong.BeginLayer();
    // 40000 doesn't fit into a signed 16-bit number. That is noticed when the bytes are made,
    // while a second key for the same frame is refused at once.
    wrong.Add({.FrameNo = 1, .X = 40000});
    EXPECT_THROW(wrong.Add({.FrameNo = 1}), ArgumentException);
    EXPECT_THROW(wrong.ToByteArray(), OverflowException);
}

TEST(SebFramesTest, FullFilesKeepTheColourOfShapesWhereImagesHaveTheirMirroring) {
    const SebFrames frames(Bytes::Of({0,    1,    0,    3,    0,    3,    0,    0,  // one layer of three
                                      0,    0,    0,    4,    0,    1,    0,    2,    0,    32,
                                      0,    16,   0xFF, 0xF0, 0xFF, 0xE0, 0,    1,    0,    0,  //
                                      0,    1,    0xFF, 0xFE, 0,    0,    0,    0,    0,    8,
                                      0,    8,    0,    0,    0,    0,    0x40, 0x11, 0x22, 0x33,  //
                                      0,    2,    0xFF, 0xFE, 0,    0,    0,    0,    0,    8,
                                      0,    8,    0,    0,    0,    0,    0x10, 0x11, 0x22, 0x33,  //
                                      0,    0,    0,    5,    'N',  'O',  'N',  'E',  9,  // nobody knows it
                                      0,    0,    0,    14,   'R',  'E',  'C',  'T',  0,    1,
                                      0xFF, 0xFF, 0,    0,    0,    2,    0,    3}));
    EXPECT_EQ(At(frames, 0), (Sprite{.FrameNo = 0,
                                     .TexId = 4,
                                     .X = -16,
                                     .Y = -32,
                                     .U = 1,
                                     .V = 2,
                                     .W = 32,
                                     .H = 16,
                                     .ReverseU = true}));
    EXPECT_EQ(At(frames, 1).Blend, Sprite::BLEND_ADD);
    // An alpha of 0x80 is the strength of the blending. The next key has no blending and comes out
    // opaque.
    EXPECT_EQ(At(frames, 1).Color, Argb(0x80112233));
    EXPECT_EQ(At(frames, 2).Blend, 0);
    EXPECT_EQ(At(frames, 2).Color, Argb(0xFF112233));
    // This rectangle follows the unknown chunk, so it is found only if that chunk is skipped by
    // exactly its length.
    EXPECT_EQ(frames.GetPixelRect(0), (Rect{-1, 0, 2, 3}));
}

TEST(SebFramesTest, SpritesMoveBetweenKeysInTruncatedSteps) {
    const auto xs = [](int32_t to) {
        SebWriter set(5);
        set.BeginLayer();
        set.Add({.FrameNo = 0, .TexId = 0, .W = 5, .H = 5, .Blend = 1});  // solid white needs no mixing
        set.Add({.FrameNo = 4, .TexId = 1, .X = to});
        const SebFrames frames(set.ToByteArray());
        EXPECT_EQ(At(frames, 3).TexId, 0);
        EXPECT_EQ(At(frames, 3).Blend, 0);
        return std::array{At(frames, 1).X, At(frames, 2).X, At(frames, 3).X};
    };
    // The steps are 2.5, 5 and 7.5. They are cut towards zero, so the way to -10 gives -2 and -7,
    // where rounding down would give -3 and -8.
    EXPECT_EQ(xs(10), (std::array{2, 5, 7}));
    EXPECT_EQ(xs(-10), (std::array{-2, -5, -7}));
}

TEST(SebFramesTest, MirrorsAboutTheOrigin) {
    SebWriter set(1);
    set.BeginLayer();
    set.Add({.FrameNo = 0, .TexId = 0, .X = 3, .Y = 4, .W = 5, .H = 6});
    set.BeginLayer();
    set.Add({.FrameNo = 0, .TexId = Sprite::TEXID_HIDELINE, .X = 1, .Y = 2, .U = 3, .V = 4, .W = 5, .H = 6});
    const SebFrames frames(set.ToByteArray());
    const Sprite image = frames.GetSprite(0, 0, true, true);
    // Across, the new left is -(3 + 5) + 1 = -7. Down, it is -(4 + 6) = -10 without the extra
    // pixel.
    EXPECT_EQ(image.X, -7);  // one more to the right than -8
    EXPECT_EQ(image.Y, -10);
    EXPECT_TRUE(image.ReverseU && image.ReverseV);
    const Sprite line = frames.GetSprite(0, 1, true, false);
    // A line has end points instead of a size, so each of its x values just changes its sign, and
    // no pixel is added.
    EXPECT_EQ((std::array{line.X, line.U, line.W, line.Y, line.V, line.H}),
              (std::array{-1, -3, -5, 2, 4, 6}));
}

// Wherever the file ends and whatever single byte changes: frames or an error, never a crash or much memory.
TEST(SebFramesTest, DamagedFilesAreErrors) {
    const Bytes file = Rich();
    const int32_t chunk = 4 + 4 + 2 + 8;  // a file that ends before it is whole
    for (int32_t length = 0; length < file.Length(); length++) {
        // Cut exactly here, the file lacks just its pixel rectangles, which it may do, so this
        // length is no error.
        if (length == file.Length() - chunk) continue;
        const Bytes cut = Bytes::Of(std::span<const uint8_t>(file.Span(0, length)));
        EXPECT_THROW(SebFrames{cut}, IOException) << length;
    }
    int32_t errors = 0;
    for (int32_t at = 0; at < file.Length(); at++) {
        for (const uint8_t value : {0, 1, 0x7F, 0x80, 0xFF}) {
            const Bytes changed = file.Clone();
            changed[at] = value;
            try {
                const SebFrames frames(changed);
                // A changed byte can turn a count into a huge one, so the loops stop at 9. Frames
                // -1 and Length() lie just outside the set and must not throw. Exceptions other
                // than IOException are not caught and fail the test.
                for (int32_t layer = 0; layer < std::min(frames.GetLayersNum(), 9); layer++)
                    for (int32_t frame = -1; frame <= std::min(frames.Length(), 9); frame++)
                        At(frames, frame, layer);
            } catch (const IOException&) {
                errors++;
            }
        }
    }
    // Many changes merely give other valid numbers, so not every one is an error. The limit makes
    // sure that damage is noticed at all.
    EXPECT_GT(errors, 50);
}

}  // namespace
}  // namespace tarnwick::velto::teskel::ui
