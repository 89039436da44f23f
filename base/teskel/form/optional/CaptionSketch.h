// A decorated caption as GraphicsFontForm draws it on the screen, in key colours: red letters on blue, an
// outer outline in black, an inner one in white. From it comes the caption's picture.
#pragma once

#include <span>
#include <vector>

#include "base/teskel/type/Rect.h"
#include "base/teskel/util/text/GraphicsFont.h"

namespace tarnwick::velto::teskel::form {

class CaptionSketch {
public:
    using Color = host::Color;

    CaptionSketch(int32_t width, std::vector<Color> pixels);  // row after row from the top

    int32_t Width() const { return width_; }
    int32_t Height() const { return width_ > 0 ? static_cast<int32_t>(pixels_.size()) / width_ : 0; }
    const std::vector<Color>& Pixels() const { return pixels_; }

    void CutToLetters(int32_t margin);
    void Smooth();
    // Gives it the caption's own colours and shadow, and cuts off what is transparent.
    void Convert(const util::GraphicsFont::Data& look);

    // Whether no channel differs by `tolerance` 255ths or more.
    static bool CheckPixel(const Color& a, const Color& b, int32_t tolerance);
    // Where a short pattern repeats along the line, as on a jagged edge, its pixels become the average of
    // their neighbours in `original`.
    static void AntiAliasing(std::span<Color> line, std::span<const Color> original);

private:
    type::Rect BoxOf(bool (*counts)(const Color&)) const;
    void Cut(const type::Rect& box, const Color& outside);
    void Transpose();
    void SmoothRows(const CaptionSketch& original);
    void AddShadow(const Color& shadow);

    int32_t width_;
    std::vector<Color> pixels_;
};

}  // namespace tarnwick::velto::teskel::form
