// A speech balloon of one line, whose tail points at a place: what people say on the map, the number of a
// flight, a face with a heart. Beside the text there can be pictures, or room that its maker draws into.
//
//     Balloon(u"うまい!!", Balloon::COLOR_BLUE).Draw(g, x, y);
//
// Drawn into a picture, a copy of it goes with the picture and is drawn on the screen, sharp at every scale.
// UI thread only.
#pragma once

#include <functional>
#include <vector>

#include "base/Ref.h"
#include "base/teskel/graphics/Rectangle.h"
#include "host/drawing/Values.h"

namespace tarnwick::velto::teskel::ui {

class Graphics;
class Seb;

class Balloon : public Object {
    using RectangleF = graphics::RectangleF;

public:
    static constexpr int32_t COLOR_BLUE = static_cast<int32_t>(0xFF0C45FB);
    static constexpr int32_t COLOR_RED = static_cast<int32_t>(0xFFFF3838);
    static constexpr int32_t COLOR_BLACK = static_cast<int32_t>(0xFF1E1E1E);
    static constexpr int32_t COLOR_SHADOW = static_cast<int32_t>(0xFFACACAC);
    // Any other colour will do too.
    enum Colors : int32_t { Blue = COLOR_BLUE, Red = COLOR_RED, Black = COLOR_BLACK, Shadow = COLOR_SHADOW };

    // Draws into the room at the sides; `y` is the top of the text, `frame` counts the balloon's draws.
    using BalloonRender =
        std::function<void(Graphics& g, float y, const RectangleF& left, const RectangleF& right)>;
    using BalloonRender2 = std::function<void(Graphics& g, float y, const RectangleF& left,
                                              const RectangleF& right, int32_t frame)>;

    Balloon(const String& text, int32_t color);
    Balloon(const Balloon& other);  // all but its WidthMax
    Balloon& operator=(const Balloon&) = default;

    // The tail points at (x, y). Borders, clip and masks are moved by the transform.
    void Draw(Graphics& g, float x, float y, const host::Matrix& transform = {});

    // ---- The text
    const String& Text() const { return text_; }
    void SetText(const String& text);  // it is translated
    int32_t TextColor() const { return textColor_; }
    void SetTextColor(int32_t color) { textColor_ = color; }
    int32_t FontSize() const { return fontSize_; }
    void SetFontSize(int32_t size) { fontSize_ = size; }
    int32_t WidthMax() const { return widthMax_; }
    void SetWidthMax(int32_t width) { widthMax_ = width; }  // smaller letters until it fits; 0 has no limit
    void SetShadow(bool show, int32_t color) { isShadow_ = show, shadowColor_ = color; }

    // ---- The shape
    float Scale() const { return scale_; }
    void SetScale(float scale) { scale_ = scale; }
    float scale2_ = 1;  // of the picture that carries it, while that is drawn
    // Nine parts, row by row, and the tail; the library's unless another is set. Null draws only the text.
    const Ref<ui::Seb>& Seb() const { return seb_; }
    void SetSeb(const Ref<ui::Seb>& seb) { seb_ = seb; }
    void SetTail(bool show) { isTail_ = show; }
    int32_t Frame() const { return frame_; }
    void SetFrame(int32_t frame) { frame_ = frame; }

    // Room around the text. With pictures, which may be null, it is as wide as they are.
    void SetSpace(int32_t left, int32_t right, int32_t top, int32_t bottom, BalloonRender2 render = {});
    void SetSpace(const Ref<ui::Seb>& leftSeb, int32_t leftFrame, const Ref<ui::Seb>& rightSeb,
                  int32_t rightFrame, int32_t top, int32_t bottom, BalloonRender2 render = {});
    template <std::invocable<Graphics&, float, RectangleF, RectangleF> Render>
    void SetSpace(int32_t left, int32_t right, int32_t top, int32_t bottom, Render render) {
        SetSpace(left, right, top, bottom, WithoutFrame(std::move(render)));
    }
    template <std::invocable<Graphics&, float, RectangleF, RectangleF> Render>
    void SetSpace(const Ref<ui::Seb>& leftSeb, int32_t leftFrame, const Ref<ui::Seb>& rightSeb,
                  int32_t rightFrame, int32_t top, int32_t bottom, Render render) {
        SetSpace(leftSeb, leftFrame, rightSeb, rightFrame, top, bottom, WithoutFrame(std::move(render)));
    }

    // ---- Where it may be
    // All balloons are pushed inside of these; not a number leaves a side open.
    static void SetBorder(float left, float right, float top, float bottom);
    void SetClip(int32_t x, int32_t y, int32_t width, int32_t height);
    // Must stay free: a side of the balloon that lies in it is cut off, any other overlap hides the balloon.
    void AddMask(int32_t x, int32_t y, int32_t width, int32_t height);

    // ---- Balloons of the usual height in many widths, painted once: each is then one image and not ten
    static void MakeTemplate();  // outside of a paint; nothing without the library's pictures
    static bool HasTemplate();
    static void ClearTemplate();
    static void DrawTemplate(Graphics& g, int32_t x, int32_t y, int32_t width, int32_t height);

    // Tiles a frame over an area; -1 is its own size.
    static void DrawRepeat(Graphics& g, float x, float y, int32_t width, int32_t height, ui::Seb& seb,
                           int32_t frame);

    // Where the limits cross, the upper one holds.
    static float ClampMin(float value, float min) { return value < min ? min : value; }
    static float ClampMax(float value, float max) { return value > max ? max : value; }
    static float Clamp(float value, float min, float max) { return ClampMax(ClampMin(value, min), max); }

private:
    struct Picture {
        Ref<ui::Seb> seb;
        int32_t frame = 0;
    };
    struct Shape;
    class Outside;

    static BalloonRender2 WithoutFrame(BalloonRender render);
    static Ref<ui::Seb> LibrarySeb();
    void Keep(Graphics& g, float x, float y) const;
    void DrawOnScreen(Graphics& g, float x, float y, const host::Matrix& transform) const;
    int32_t FitFontSize(const Graphics& g) const;
    Shape Measure(const Graphics& g, int32_t fontSize, const Outside& outside) const;
    bool FindClip(const Shape& shape, const Outside& outside, RectangleF& area) const;
    void DrawFrame(Graphics& g, const RectangleF& box) const;
    static void DrawParts(Graphics& g, ui::Seb& seb, const RectangleF& box, float tailX, bool isTail);
    static bool DrawFromTemplate(Graphics& g, const Ref<ui::Seb>& seb, const RectangleF& box);
    void DrawText(Graphics& g, float x, float y) const;
    void DrawSides(Graphics& g, const Shape& shape) const;

    String text_;
    int32_t textColor_;
    int32_t fontSize_ = 9;
    int32_t widthMax_ = 0;
    bool isShadow_ = true;
    int32_t shadowColor_ = COLOR_SHADOW;

    float scale_ = 1;
    Ref<ui::Seb> seb_;
    bool isTail_ = true;
    int32_t frame_ = 0;

    int32_t leftSpace_ = 0, rightSpace_ = 0, topSpace_ = 0, bottomSpace_ = 0;
    Picture leftPicture_, rightPicture_;
    BalloonRender2 render_;

    bool isClip_ = false;
    RectangleF clip_;
    std::vector<RectangleF> maskList_;
};

}  // namespace tarnwick::velto::teskel::ui
