/*
 * Decodes PNG, GIF and JPEG files into textures, encodes textures as PNG, and checks that pixels
 * survive being dropped from memory, that damaged files leave a texture untouched and that blocks
 * outside it are refused. Pixels are compared as 32-bit ARGB numbers in rows from the bottom up.
 * The pictures come from the source tree, and several tests damage a copy in memory at known
 * offsets of its header.
 */
#include "host/drawing/Texture.h"

#include <gtest/gtest.h>

#include <stdexcept>

#include "host/drawing/Drawing.h"
#include "tests/Paths.h"

namespace tarnwick::host {
namespace {

using Pixels = std::vector<int32_t>;
using Format = Texture::Format;

// Opaque colours such as 0xFFFF0000 are too large for an int32_t and would not be allowed inside
// braces; the cast keeps their bits.
constexpr int32_t Argb(uint32_t value) {
    return static_cast<int32_t>(value);
}

Bytes PictureFile(const std::string& name) {
    // A missing picture makes value() throw, so the test fails here and not later with a puzzling
    // comparison.
    return Files::Read(SourcePath("tests/host/pictures/") + name).value();
}

Pixels All(const Texture& texture) {
    return texture.ReadBlock(0, 0, texture.Width(), texture.Height());
}

TEST(TextureTest, ReadsPictureFiles) {
    const int32_t red = Argb(0xFFFF0000), green = Argb(0xFF00FF00), blue = Argb(0xFF0000FF), none = 0;
    // A transparent pixel may still have a colour. The same palette file shows this: with Rgb24
    // the alpha is dropped, so its half green reads as full green and its clear blue as blue.
    const int32_t halfGreen = Argb(0x8000FF00), clearBlue = Argb(0x000000FF), clearWhite = Argb(0x00FFFFFF);
    const int32_t white = Argb(0xFFFFFFFF);
    struct {
        const char* file;
        Format format;
        int32_t width, height;
        Pixels pixels;  // from the bottom
    } const cases[] = {
        {"palette.png", Format::Argb32, 4, 1, {red, halfGreen, clearBlue, white}},
        {"palette.png", Format::Rgb24, 4, 1, {red, green, blue, white}},
        {"deep.png", Format::Argb32, 2, 1, {Argb(0xFF8040C0), Argb(0xFFFF0010)}},  // 16 bits a colour
        // Two pictures; the first covers the middle of the whole and has a transparent pixel.
        {"frames.gif",
         Format::Argb4444,
         4,
         3,
         {none, blue, green, none, none, red, clearWhite, none, none, none, none, none}},
    };
    for (const auto& each : cases) {
        // The texture starts as a single pixel, so the sizes below show that Decode takes the size
        // from the file, while the format stays the one given here.
        Texture texture(1, 1, each.format);
        ASSERT_TRUE(texture.Decode(PictureFile(each.file))) << each.file;
        EXPECT_EQ(texture.Width(), each.width);
        EXPECT_EQ(texture.Height(), each.height);
        EXPECT_EQ(All(texture), each.pixels) << each.file;
        EXPECT_EQ(texture.PixelFormat(), each.format);
    }

    Texture photo(1, 1);
    ASSERT_TRUE(photo.Decode(PictureFile("halves.jpg")));
    // JPEG loses a little of each colour, so the halves are only asked to be nearly pure, at
    // points far from the border between them.
    EXPECT_GT(photo.Pixel(0, 7).r, 0.95f);
    EXPECT_GT(photo.Pixel(15, 0).b, 0.95f);
}

TEST(TextureTest, WritesPngThatReadsBackExactly) {
    Texture texture(3, 2);
    // These are pixels that go wrong if colours are multiplied by alpha on the way: a colour with
    // alpha 0, white with alpha 1, and grey at about half.
    const Pixels pixels{0, Argb(0x00123456), Argb(0x01FFFFFF), Argb(0x80808080), -1, Argb(0xFF010203)};
    texture.WriteBlock(0, 0, 3, 2, pixels);
    Texture copy(1, 1);
    ASSERT_TRUE(copy.Decode(texture.EncodePng()));
    EXPECT_EQ(All(copy), pixels);
}

TEST(TextureTest, PngsOfAnyNumberOfColorsReadBackExactly) {
    // PNG palettes hold at most 2, 4, 16 or 256 colours, depending on the bits for a pixel. The
    // counts lie at such limits and just past them, where a writer has to change to another form.
    for (const int32_t colors : {2, 3, 16, 17, 256, 257, 1600}) {
        Texture texture(40, 40);
        Pixels pixels;
        for (int32_t i = 0; i < 1600; ++i)
            pixels.push_back(Argb(0x01020304) * (i % colors));
        texture.WriteBlock(0, 0, 40, 40, pixels);
        Texture copy(1, 1);
        ASSERT_TRUE(copy.Decode(texture.EncodePng()));
        EXPECT_EQ(All(copy), pixels) << colors;
    }
}

TEST(TextureTest, PixelsOfAFileComeBackWhenTheyAreNeeded) {
    for (const Format format : {Format::Argb32, Format::Rgb24}) {
        Texture texture(1, 1, format);
        ASSERT_TRUE(texture.Decode(PictureFile("palette.png")));
        Pixels pixels = All(texture);
        texture.ForgetPixels();
        EXPECT_EQ(All(texture), pixels);

        texture.ForgetPixels();
        // The pixels have just been dropped, so setting one must first bring back the others, or
        // they would be lost.
        texture.SetPixel(1, 0, kWhite);
        pixels[1] = -1;
        // From here on the file would give the old second pixel, so dropping the pixels must not
        // lead to reading it again.
        texture.ForgetPixels();  // no file has them now
        EXPECT_EQ(All(texture), pixels);
    }
}

TEST(TextureTest, DamagedFilesChangeNothing) {
    Texture texture(2, 1);
    const Pixels before{1, 2};
    texture.WriteBlock(0, 0, 2, 1, before);
    // A refusal means more than the result false: size and pixels must still be those from before,
    // so nothing may be changed until the file has proved good.
    const auto expectRefused = [&](std::span<const uint8_t> file, const std::string& what) {
        EXPECT_FALSE(texture.Decode(file)) << what;
        EXPECT_EQ(texture.Width(), 2);
        EXPECT_EQ(All(texture), before);
    };
    constexpr size_t kFirstPictureOfGif = 57;
    for (const auto& [name, whole] : {std::pair{"palette.png", size_t{109}},
                                      {"halves.jpg", size_t{655}},
                                      {"frames.gif", kFirstPictureOfGif}}) {
        const Bytes file = PictureFile(name);
        // Each length from 0 up to one byte less than the given one is tried, so the cut falls
        // within every header and block on the way.
        for (size_t length = 0; length < whole; ++length)
            expectRefused({file.data(), length}, name + (" cut to " + std::to_string(length)));
    }

    Bytes damaged = PictureFile("palette.png");
    // The last 12 bytes of a PNG are its end chunk, so this bit lies in the chunk before. Chunks
    // carry a checksum, by which a single changed bit is noticed.
    damaged[damaged.size() - 20] ^= 1;
    expectRefused(damaged, "a wrong bit");

    // Pictures of four thousand million pixels, in a few bytes.
    Bytes gif = PictureFile("frames.gif");
    // Bytes 6 to 9 of a GIF are the width and height of the whole, two bytes each; filled with
    // 0xFF they say 65535 by 65535.
    std::fill_n(gif.begin() + 6, 4, uint8_t{0xFF});
    expectRefused(gif, "huge whole");
    gif = PictureFile("frames.gif");
    std::fill_n(gif.begin() + 46, 4, uint8_t{0xFF});
    expectRefused(gif, "picture larger than the whole");
    Bytes photo = PictureFile("halves.jpg");
    const uint8_t frame[] = {0xFF, 0xC0};
    // After the two bytes of the frame marker come two of length and one of precision, so height
    // and width start 5 bytes on.
    std::fill_n(std::search(photo.begin(), photo.end(), std::begin(frame), std::end(frame)) + 5, 4,
                uint8_t{0xFF});
    expectRefused(photo, "huge photo");
}

TEST(TextureTest, BlocksStayInside) {
    Texture texture(4, 3, Format::Rgb565);
    texture.WriteBlock(1, 1, 2, 2, Pixels{1, 2, 3, 4});
    // The block's second row lies at y = 2, so x = 1 and 2 hold 3 and 4, and x = 3 was never
    // written. The format has no alpha, so the pixels read as opaque.
    EXPECT_EQ(texture.ReadBlock(1, 2, 3, 1), (Pixels{Argb(0xFF000003), Argb(0xFF000004), Argb(0xFF000000)}));
    EXPECT_THROW(texture.ReadBlock(3, 0, 2, 1), std::out_of_range);
    // Here y + height would be 1 + INT32_MAX, which overflows, so the check must not simply add
    // the two as 32-bit numbers.
    EXPECT_THROW(texture.ReadBlock(0, 1, 1, INT32_MAX), std::out_of_range);
    EXPECT_THROW(texture.WriteBlock(-1, 0, 1, 1, Pixels{1}), std::out_of_range);
    EXPECT_THROW(texture.WriteBlock(0, 0, 2, 2, Pixels{1, 2, 3}), std::out_of_range);
    EXPECT_THROW(texture.Resize(-1, 1), std::length_error);
    // 70,000 times 70,000 is 4.9 thousand million, more than 32 bits can count.
    EXPECT_THROW(Texture(70'000, 70'000), std::length_error);

    // Destroying twice is allowed. Afterwards reading a pixel throws, decoding is refused and
    // uploading does nothing that would fail the test.
    texture.Destroy();
    texture.Destroy();
    EXPECT_THROW(texture.Pixel(0, 0), std::out_of_range);
    EXPECT_FALSE(texture.Decode(PictureFile("palette.png")));
    texture.Upload();
}

TEST(TextureTest, SamplesBetweenThePixels) {
    Texture texture(4, 2);
    for (int32_t x = 0; x < 4; ++x) {
        texture.SetPixel(x, 0, {static_cast<float>(x) / 3, 0, 0, 1});
        texture.SetPixel(x, 1, {static_cast<float>(x) / 3, 1, 0, 1});
    }
    using Wrap = Texture::Wrap;
    // Pixel n lies at n / width, not half a pixel further. So u = 0.375 is 1.5 pixels, halfway
    // between 1/3 and 2/3 red, which is 0.5. At 0.875, or 3.5 pixels, Clamp stays at the last
    // pixel and gives 1, while Repeat mixes it with the first and gives 0.5.
    const struct {
        Wrap wrap;
        float u, v, red, green;
    } cases[] = {
        {Wrap::Clamp, 0, 0, 0, 0},          {Wrap::Clamp, 0.5f, 0.5f, 2.0f / 3, 1},
        {Wrap::Clamp, 0.375f, 0, 0.5f, 0},  {Wrap::Clamp, 0, 0.25f, 0, 0.5f},
        {Wrap::Clamp, 0.875f, 0, 1, 0},     {Wrap::Clamp, -9e9f, 9e9f, 0, 1},
        {Wrap::Repeat, 0.875f, 0, 0.5f, 0}, {Wrap::Repeat, -0.25f, 1.5f, 1, 1},
    };
    for (const auto& each : cases) {
        texture.SetWrap(each.wrap);
        const Color color = texture.Sample(each.u, each.v);
        EXPECT_NEAR(color.r, each.red, 1e-6f) << each.u;
        EXPECT_NEAR(color.g, each.green, 1e-6f) << each.v;
    }
}

}  // namespace
}  // namespace tarnwick::host
