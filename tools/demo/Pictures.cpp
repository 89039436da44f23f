// Images at work: one small picture in all the ways in which the drawing context shows it.
#include <string_view>

#include "base/teskel/ui/image/Image.h"
#include "tools/demo/Demonstrations.h"
#include "tools/demo/TwoWays.h"

namespace tarnwick::demo {
namespace {

using velto::teskel::ui::Graphics;
using velto::teskel::ui::Image;
using velto::teskel::ui::Matrix;

// Rows and letters per row alike; a shorter row would be read past its end.
constexpr int32_t kSide = 16;

// An aircraft from above, its nose to the upper right. 's' is its shadow, half seen through.
constexpr std::string_view kAircraft[kSide] = {
    "............kk..",  //
    "...........kwwk.",  //
    "..kkk.....kwbwk.",  //
    "..krrkk..kwwwk..",  //
    "...krrrkkwwwk...",  //
    "....krrrwwwks...",  //
    ".....kwwwwkss...",  //
    "....kwwwwrkss...",  //
    "...kwwwwrrrks...",  //
    ".kkwwwkkrrrks...",  //
    "krrwwkssskrrks..",  //
    ".krrksssskrrks..",  //
    "..krrkss..krks..",  //
    "...krks....kss..",  //
    "....kss.....s...",  //
    ".....s..........",  //
};

// Only 's' has an alpha of its own, 96 of 255, in the colour of the outline. Dots and unknown
// letters give 0, which is fully transparent.
int32_t ColorOf(char letter) {
    switch (letter) {
        case 'k':
            return Graphics::GetColorOfRGB(58, 46, 62);
        case 'w':
            return Graphics::GetColorOfRGB(250, 244, 228);
        case 'r':
            return Graphics::GetColorOfRGB(214, 92, 92);
        case 'b':
            return Graphics::GetColorOfRGB(92, 156, 204);
        case 's':
            return Graphics::GetColorOfRGB(58, 46, 62, 96);
        default:
            return 0;
    }
}

Ref<Image> MakeAircraft() {
    Array<int32_t> pixels(kSide * kSide);
    // Row by row from the top: pixel 18 is row 18 / 16 = 1, column 18 % 16 = 2.
    for (int32_t i = 0; i < pixels.Length(); i++)
        pixels[i] = ColorOf(kAircraft[i / kSide][static_cast<size_t>(i % kSide)]);
    const Ref<Image> image = Image::CreateImage(kSide, kSide, Image::Format::ARGB32);
    image->SetARGBPixels(0, 0, kSide, kSide, pixels);
    return image;
}

void DrawParts(Graphics& g, const Ref<Image>& image) {
    // Counts through the flip constants, so they have to follow one another. The constant also
    // sets the place: a step of 20 leaves 4 units between pictures 16 wide.
    for (int32_t flip = Graphics::FLIP_NONE; flip <= Graphics::FLIP_ROTATE; flip++) {
        g.SetFlipMode(flip);
        g.DrawImage(image, 8 + static_cast<float>(flip) * 20, 8);
    }
    // The flip mode stays set until it is changed, and the pictures below are to stand upright.
    g.SetFlipMode(Graphics::FLIP_NONE);
    g.DrawScaledImage(image, 92, 4, 32, 32, 0, 0, kSide, kSide);
    // Only the upper right quarter of the picture, the nose, at four times its size.
    g.DrawScaledImage(image, 132, 4, 32, 32, 8, 0, 8, 8);
    // The picture covers 172 to 204 across and 4 to 36 down; the clip leaves 176 to 196 and 8 to
    // 20 of it.
    g.PushImageClip(176, 8, 20, 12);
    g.DrawScaledImage(image, 172, 4, 32, 32, 0, 0, kSide, kSide);
    g.PopImageClip();
}

void DrawMixed(Graphics& g, const Ref<Image>& image) {
    constexpr int32_t kBlends[] = {Graphics::BLEND_NONE, Graphics::BLEND_COLOR, Graphics::BLEND_LIGHT,
                                   Graphics::BLEND_GRAYSCALE};
    // Six pictures in steps of 36: the four blends at 8, 44, 80 and 116, then adding at 152 and
    // subtracting at 188. Each push has its pop before the next, so no mode reaches the following
    // picture.
    float x = 8;
    for (const int32_t blend : kBlends) {
        g.PushBlendMode(blend, Graphics::GetColorOfRGB(92, 156, 204, 160));
        g.DrawScaledImage(image, x, 44, 32, 32, 0, 0, kSide, kSide);
        g.PopBlendMode();
        x += 36;
    }
    g.PushRenderMode(Graphics::OP_ADD, 128, 127);
    g.DrawScaledImage(image, x, 44, 32, 32, 0, 0, kSide, kSide);
    g.PopRenderMode();
    g.PushRenderMode(Graphics::OP_SUB, 255, 255);
    g.DrawScaledImage(image, x + 36, 44, 32, 32, 0, 0, kSide, kSide);
    g.PopRenderMode();
}

void DrawSlices(Graphics& g, const Ref<Image>& image, float angle) {
    // Sweeps of -90, -180, -270 and -360 degrees from the same start at 90: a quarter, a half,
    // three quarters and the whole, at x 8, 28, 48 and 68.
    for (int32_t i = 1; i <= 4; i++)
        g.DrawImageArc(image, static_cast<float>(i) * 20 - 12, 88, 90, static_cast<float>(i) * -90);

    // Four corners as x, y, z, with one colour each. The indices cut the square into two triangles
    // that share the diagonal from corner 0 to corner 2, and null stands for no image.
    const float corners[] = {100, 84, 0, 140, 84, 0, 140, 108, 0, 100, 108, 0};
    const int32_t colors[] = {Graphics::RED, Graphics::YELLOW, Graphics::BLUE, Graphics::LIME};
    const int32_t indices[] = {0, 1, 2, 0, 2, 3};
    g.DrawPolygons(nullptr, corners, {}, colors, indices);

    g.PushMatrix(Matrix::Rotate(angle, 16, 16));
    g.DrawScaledImage(image, 168, 80, 32, 32, 0, 0, kSide, kSide);
    g.PopMatrix();
}

// 14 by 4 copies edge to edge, from 8 to 232 across and from 124 to 188 down.
void DrawPattern(Graphics& g, const Ref<Image>& image) {
    g.BeginFill();
    for (int32_t row = 0; row < 4; row++)
        for (int32_t column = 0; column < 14; column++)
            g.DrawImage(image, 8 + static_cast<float>(column) * kSide, 124 + static_cast<float>(row) * kSide);
    g.EndFill();
}

void DrawSheet(Graphics& g, float angle) {
    // Made at the first drawing and kept, so the pixels are worked out once and not in each frame.
    // The ground is filled before the pictures, because the shadow and the blends mix with what
    // lies under them.
    static const Ref<Image> image = MakeAircraft();
    g.FillRect(0, 0, TwoWays::kWidth, TwoWays::kHeight, Graphics::GetColorOfRGB(112, 172, 96));
    DrawParts(g, image);
    DrawMixed(g, image);
    DrawSlices(g, image, angle);
    DrawPattern(g, image);
}

}  // namespace

std::shared_ptr<host::Application> MakePictureDemo() {
    return std::make_shared<TwoWays>(DrawSheet);
}

}  // namespace tarnwick::demo
