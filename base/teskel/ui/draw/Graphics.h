// The drawing context through which every screen, every offscreen target and every picture that code draws
// into is painted. It carries the state (colour, font, clip, matrices, blending, depth) and turns shapes,
// images and texts into triangles.
//
//     if (Graphics* g = canvas.BeginPaint()) {
//         g->FillRect(10, 10, 100, 20, Graphics::NAVY);
//         g->DrawString(u"出発", 14, 14);
//         canvas.EndPaint();
//     }
//
// The screen's context draws at once; inside BeginGLRender … EndGLRender, and in all other contexts, drawing
// is collected by material in mesh managers and drawn in one go. Whatever is pushed must be popped; each
// paint begins with fresh state. Coordinates are drawing units, y grows downward; angles are degrees, 0
// points right and 90 up. UI thread only.
#pragma once

#include <algorithm>
#include <array>
#include <limits>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "base/Finally.h"
#include "base/Ref.h"
#include "base/teskel/graphics/Rectangle.h"
#include "base/teskel/type/PointF.h"
#include "base/teskel/type/RectF.h"
#include "base/teskel/ui/draw/Matrix.h"
#include "host/drawing/Text.h"
#include "host/drawing/Values.h"

namespace tarnwick::velto::teskel::graphics {
class Material;
class MeshBuilder;
class MeshManager;
class MeshRecord;
class Offscreen;
}  // namespace tarnwick::velto::teskel::graphics

namespace tarnwick::velto::teskel::ui {

class Font;
class Image;
class ImageParts;
class TextFormat;

constexpr int32_t OpaqueColor(uint32_t rgb) {
    return static_cast<int32_t>(0xFF000000 | rgb);
}

class Graphics {
public:
    // ---- Colours are one word: alpha in the highest byte, then red, green and blue
    static constexpr int32_t BLACK = OpaqueColor(0x000000);
    static constexpr int32_t MAROON = OpaqueColor(0x800000);
    static constexpr int32_t GREEN = OpaqueColor(0x008000);
    static constexpr int32_t OLIVE = OpaqueColor(0x808000);
    static constexpr int32_t NAVY = OpaqueColor(0x000080);
    static constexpr int32_t PURPLE = OpaqueColor(0x800080);
    static constexpr int32_t TEAL = OpaqueColor(0x008080);
    static constexpr int32_t GRAY = OpaqueColor(0x808080);
    static constexpr int32_t SILVER = OpaqueColor(0xC0C0C0);
    static constexpr int32_t RED = OpaqueColor(0xFF0000);
    static constexpr int32_t LIME = OpaqueColor(0x00FF00);
    static constexpr int32_t YELLOW = OpaqueColor(0xFFFF00);
    static constexpr int32_t BLUE = OpaqueColor(0x0000FF);
    static constexpr int32_t FUCHSIA = OpaqueColor(0xFF00FF);
    static constexpr int32_t AQUA = OpaqueColor(0x00FFFF);
    static constexpr int32_t WHITE = OpaqueColor(0xFFFFFF);

    struct ARGB {
        int32_t A, R, G, B;
    };

    void SetColor(int32_t argb) { color_ = argb; }
    void SetColor(int32_t r, int32_t g, int32_t b, int32_t a = 255) { SetColor(GetColorOfRGB(r, g, b, a)); }
    int32_t GetColor() const { return color_; }

    // Each channel is held within 0 … 255.
    static constexpr int32_t GetColorOfRGB(int32_t r, int32_t g, int32_t b, int32_t a = 255) {
        const auto channel = [](int32_t value) { return static_cast<uint32_t>(std::clamp(value, 0, 255)); };
        return static_cast<int32_t>(channel(a) << 24 | channel(r) << 16 | channel(g) << 8 | channel(b));
    }
    static int32_t GetColorOfName(int32_t color) { return color; }
    static ARGB GetColorElements(int32_t argb);
    static host::Color ArgbToColor(int32_t argb) { return host::FromArgb(argb); }
    static host::Color RgbToColor(int32_t rgb) {
        return host::FromArgb(OpaqueColor(static_cast<uint32_t>(rgb)));
    }
    static int32_t ColorToArgb(const host::Color& color);
    static int32_t ColorToRgb(const host::Color& color);

    // ---- Shapes in the current colour. The second forms take another colour for that one shape.
    void FillRect(float x, float y, float width, float height);
    void DrawRect(float x, float y, float width, float height);   // width + 1 by height + 1 pixels
    void DrawRect2(float x, float y, float width, float height);  // width by height pixels
    void DrawRectPoint(float left, float top, float right, float bottom);
    void FillRectPoint(float left, float top, float right, float bottom);
    void FillRoundRect(float x, float y, float width, float height, float r);
    void FillTriangle(float x1, float y1, float x2, float y2, float x3, float y3);
    void DrawLine(float x1, float y1, float x2, float y2, float lineWidth);
    // Arcs of the ellipse that fits into the rectangle, counter-clockwise for positive angles.
    void DrawArc(float x, float y, float width, float height, float startAngle, float arcAngle,
                 float lineWidth);
    void DrawArc2(float x, float y, float width, float height, float startAngle, float arcAngle);
    void FillArc(float x, float y, float width, float height, float startAngle, float arcAngle);

    void FillRect(float x, float y, float width, float height, int32_t color);
    void DrawRect(float x, float y, float width, float height, int32_t color);
    void DrawRect2(float x, float y, float width, float height, int32_t color);
    void DrawRectPoint(float left, float top, float right, float bottom, int32_t color);
    void FillRectPoint(float left, float top, float right, float bottom, int32_t color);
    void FillRoundRect(float x, float y, float width, float height, float r, int32_t color);
    void FillTriangle(float x1, float y1, float x2, float y2, float x3, float y3, int32_t color);
    void DrawLine(float x1, float y1, float x2, float y2, float lineWidth, int32_t color);
    void FillArc(float x, float y, float width, float height, float startAngle, float arcAngle,
                 int32_t color);

    // In the canvas's background colour.
    void ClearRect(float x, float y, float width, float height);

    // Lines drawn in between are joined where one begins at the end of the last.
    void BeginLineGraph();
    void EndLineGraph();

    // Indexed triangles. `verticies` holds x, y, z, `texCoords` u, v in pixels of the image, `colors` one
    // colour a vertex; the last two may be empty. Without a pivot, local matrices turn the whole about its
    // upper left corner.
    void DrawPolygons(const Ref<Image>& image, std::span<const float> verticies,
                      std::span<const float> texCoords, std::span<const int32_t> colors,
                      std::span<const int32_t> indicies, const type::PointF& pivot = type::PointF::Null);

    // ---- Images
    static constexpr int32_t FLIP_NONE = 0, FLIP_HORIZONTAL = 1, FLIP_VERTICAL = 2, FLIP_ROTATE = 3;
    static constexpr int32_t FLIP_ROTATE_LEFT = 4, FLIP_ROTATE_RIGHT = 5;

    void DrawImage(const Ref<Image>& image, float x, float y);
    void DrawImage(const Ref<Image>& image, float dx, float dy, int32_t sx, int32_t sy, int32_t width,
                   int32_t height);
    void DrawScaledImage(const Ref<Image>& image, float dx, float dy, float width, float height, int32_t sx,
                         int32_t sy, int32_t swidth, int32_t sheight);
    // A slice of the image, cut from its centre.
    void DrawImageArc(const Ref<Image>& image, float x, float y, float startAngle, float arcAngle);
    void DrawImageArc(const Ref<Image>& image, float x, float y, int32_t sx, int32_t sy, int32_t width,
                      int32_t height, float startAngle, float arcAngle);

    // With its texture repeated where the part reaches beyond it. Not for images in an atlas.
    void DrawImageRepeat(const Ref<Image>& image, float x, float y, int32_t sx, int32_t sy, int32_t width,
                         int32_t height);

    int32_t flipmode_ = FLIP_NONE;  // how images are mirrored; set around a single draw
    void SetFlipMode(int32_t flipmode) { flipmode_ = flipmode; }
    void LinearFilter(bool enable) { linearFilter_ = enable; }
    bool IsLinearFilter() const { return linearFilter_; }

    // Cuts what images draw, in the units of their positions. NaN leaves an axis free.
    void SetImageClip(float x, float y, float width, float height);
    void PushImageClip();
    void PushImageClip(float x, float y, float width, float height);
    void PopImageClip();
    type::RectF GetImageClip() const;  // empty without one
    void ClearImageClip();

    // Images that lie wholly outside are not drawn.
    void SetCulling(float x, float y, float width, float height);
    void PushCulling();
    void PushCulling(float x, float y, float width, float height);
    void PopCulling();
    const type::RectF& GetCulling() const { return culling_; }
    void ClearCulling();

    // By how much images are drawn larger, so that no gap shows between neighbours. One value for all
    // contexts.
    static constexpr float DefaultImageExpand = 0.24f;
    static void SetImageExpand(float expand);
    static float GetImageExpand() { return imageExpand_; }
    void PushImageExpand();
    void PushImageExpand(float expand);
    void PopImageExpand();

    // Images drawn edge to edge in between share the very same corners.
    void BeginFill();
    void EndFill();

    // ---- Anchors: where a point lies in the box that is placed by it
    static constexpr int32_t ANCHOR_LEFT = 1, ANCHOR_CENTER = 2, ANCHOR_RIGHT = 4;
    static constexpr int32_t ANCHOR_TOP = 16, ANCHOR_MIDDLE = 32, ANCHOR_BOTTOM = 64;
    static constexpr int32_t ANCHOR_DEFAULT = ANCHOR_LEFT | ANCHOR_TOP;
    // All of one direction
    static constexpr int32_t kAnchorsAcross = ANCHOR_LEFT | ANCHOR_CENTER | ANCHOR_RIGHT;
    static constexpr int32_t kAnchorsDown = ANCHOR_TOP | ANCHOR_MIDDLE | ANCHOR_BOTTOM;

    // The upper left corner of the box.
    static type::Point GetAnchorPosition(int32_t x, int32_t y, int32_t w, int32_t h, int32_t anchor);
    static type::PointF GetAnchorPositionF(float x, float y, float w, float h, int32_t anchor);

    // ---- Texts. They are given in Japanese and translated when drawn; a null text is drawn as "null". The
    // format may be null. The names that end in 2 take mark-up.
    void DrawString(const TextFormat* lf, const String& str, float x, float y,
                    int32_t anchor = ANCHOR_DEFAULT);
    void DrawString2(const TextFormat* lf, const String& str, float x, float y,
                     int32_t anchor = ANCHOR_DEFAULT);
    void DrawString(const TextFormat* lf, const String& str, float x, float y, int32_t anchor,
                    int32_t color) {
        const ColorScope scope(*this, color);
        DrawString(lf, str, x, y, anchor);
    }
    void DrawString2(const TextFormat* lf, const String& str, float x, float y, int32_t anchor,
                     int32_t color) {
        const ColorScope scope(*this, color);
        DrawString2(lf, str, x, y, anchor);
    }

    // With an outline, or a shadow to the lower right, in `color`.
    void DrawStringBold(const TextFormat* lf, const String& str, float x, float y, int32_t color,
                        int32_t anchor = ANCHOR_DEFAULT);
    void DrawStringBold2(const TextFormat* lf, const String& str, float x, float y, int32_t color,
                         int32_t anchor = ANCHOR_DEFAULT);
    void DrawStringShadow(const TextFormat* lf, const String& str, float x, float y, int32_t color,
                          int32_t anchor = ANCHOR_DEFAULT);
    void DrawStringShadow2(const TextFormat* lf, const String& str, float x, float y, int32_t color,
                           int32_t anchor = ANCHOR_DEFAULT);

    // Laid out in a box; a negative width lies to the left of x. The result is the width that was used.
    float DrawText(const TextFormat* lf, const String& str, float x, float y, float width, int32_t anchor);
    float DrawTextBold(const TextFormat* lf, const String& str, float x, float y, float width, int32_t color,
                       int32_t anchor);
    float DrawTextShadow(const TextFormat* lf, const String& str, float x, float y, float width,
                         int32_t color, int32_t anchor);

    // The same without a format.
    void DrawString(const String& str, float x, float y, int32_t anchor = ANCHOR_DEFAULT) {
        DrawString(nullptr, str, x, y, anchor);
    }
    void DrawString(const String& str, float x, float y, int32_t anchor, int32_t color) {
        DrawString(nullptr, str, x, y, anchor, color);
    }
    void DrawString(int64_t v, float x, float y, int32_t anchor = ANCHOR_DEFAULT) {
        DrawString(nullptr, v, x, y, anchor);
    }
    void DrawString(const TextFormat* lf, int64_t v, float x, float y, int32_t anchor = ANCHOR_DEFAULT) {
        DrawString(lf, String::Of(v), x, y, anchor);
    }
    void DrawChars(std::u16string_view data, float x, float y, int32_t off, int32_t len) {
        DrawString(nullptr, String(data).Substring(off, len), x, y);
    }
    void DrawString2(const String& str, float x, float y, int32_t anchor = ANCHOR_DEFAULT) {
        DrawString2(nullptr, str, x, y, anchor);
    }
    void DrawString2(const String& str, float x, float y, int32_t anchor, int32_t color) {
        DrawString2(nullptr, str, x, y, anchor, color);
    }
    void DrawStringBold(const String& str, float x, float y, int32_t color, int32_t anchor = ANCHOR_DEFAULT) {
        DrawStringBold(nullptr, str, x, y, color, anchor);
    }
    void DrawStringBold2(const String& str, float x, float y, int32_t color,
                         int32_t anchor = ANCHOR_DEFAULT) {
        DrawStringBold2(nullptr, str, x, y, color, anchor);
    }
    void DrawStringShadow(const String& str, float x, float y, int32_t color,
                          int32_t anchor = ANCHOR_DEFAULT) {
        DrawStringShadow(nullptr, str, x, y, color, anchor);
    }
    void DrawStringShadow2(const String& str, float x, float y, int32_t color,
                           int32_t anchor = ANCHOR_DEFAULT) {
        DrawStringShadow2(nullptr, str, x, y, color, anchor);
    }
    float DrawText(const String& str, float x, float y, float width, int32_t anchor) {
        return DrawText(nullptr, str, x, y, width, anchor);
    }
    float DrawTextBold(const String& str, float x, float y, float width, int32_t color, int32_t anchor) {
        return DrawTextBold(nullptr, str, x, y, width, color, anchor);
    }
    float DrawTextShadow(const String& str, float x, float y, float width, int32_t color, int32_t anchor) {
        return DrawTextShadow(nullptr, str, x, y, width, color, anchor);
    }

    int32_t StringWidth(const String& text) const { return StringWidth(nullptr, text); }
    int32_t StringWidth(const TextFormat* lf, const String& text) const;
    float StringWidthF(const String& text) const { return StringWidthF(nullptr, text); }
    float StringWidthF(const TextFormat* lf, const String& text) const;
    // After the font was made smaller so that the text fits `width`.
    float TextWidth(const String& str, float width) { return TextWidth(nullptr, str, width); }
    float TextWidth(const TextFormat* lf, const String& str, float width);

    // Balloons that have already been drawn into this context's picture don't cover this rectangle.
    void MaskBalloon(int32_t x, int32_t y, int32_t width, int32_t height);

    // ---- Fonts
    void SetFont(const Font& font);
    Font GetFont() const;  // a copy
    void PushFont();
    void PushFont(const Font& font);
    void PushFont(int32_t size);  // 0, 1 and 2 are the presets of 12, 24 and 30 pixels
    void PopFont();

    // Makes the font small enough for all texts to fit; returns by how many sizes.
    int32_t BeginReduceFont(int32_t widthMax, std::span<const String> strings);
    void EndReduceFont();
    int32_t GetFontSize(int32_t widthMax, std::span<const String> strings);  // -1: they fit as it is

    // Texts as pictures that are painted once, in place of labels.
    static inline bool DefaultUseFontTexture = false;  // for each context from its next Init() on
    void PushFontTexture(bool use);
    void PopFontTexture();
    static void ClearFontTextures();  // those unused for 40 frames go by themselves

    static void SetOutlineWidth(float width) { outlineWidth_ = width; }
    static float GetOutlineWidth() { return outlineWidth_; }
    static void SetOutlineQuality(int32_t quality) { outlineQuality_ = quality; }
    static int32_t GetOutlineQuality() { return outlineQuality_; }
    static void SetLineSpace(int32_t lineSpace) { lineSpacing_ = lineSpace; }
    static int32_t GetLineSpace() { return lineSpacing_; }
    bool fontScaleOffsetEnable_ = true;  // off while a text layout places lines by itself

    // Whether texts with a "<" are mark-up: one switch, and a stack for each thread that lays out texts.
    static void SetAutoTextLayout(bool enable) { autoTextLayout_ = enable; }
    static bool IsAutoTextLayout() { return autoTextLayout_; }
    static void PushAutoTextLayout(bool enable);
    static bool PopAutoTextLayout();
    static bool PeekAutoTextLayout();

    // ---- Clipping
    void SetClip(float x, float y, float width, float height);
    void PushClip();
    void PushClip(float x, float y, float width, float height);
    void PopClip();
    void ClipRect(float x, float y, float width, float height, bool push);  // only ever makes it smaller
    void ClearClip();
    type::Rect GetClip() const;         // in pixels of the target, like the next
    type::RectF GetRenderRect() const;  // of the clip, not of what SetRenderRect was given

    // Where there is no stencil, clipping stays off and these return false.
    bool SetClipEnable(bool enable);
    bool PushClipEnable(bool enable);
    void PushClipEnable();
    void PopClipEnable();
    bool IsClipEnable() const { return clipEnable_; }
    bool CheckClip();  // the same, but the first time that clipping is off, the log tells
    static bool IsStencil() { return true; }  // every device we draw on has one

    // Clips to shapes: what is drawn between begin and end isn't seen itself, but decides where later draws
    // are seen. With `clear` that is nowhere at first, otherwise in the clip rectangle.
    void SetFigureClipBegin(bool clear);
    void SetFigureClipMode(bool clip);  // true: shapes become visible; false: they are cut out
    void SetFigureClipEnd();
    void ClearFigureClip();

    // ---- Place and scale
    void Scale(float percent);
    float GetScale() const { return scale_; }
    void SetOrigin(float x, float y);
    void PushOrigin();
    void PushOrigin(float x, float y, bool concat = true);  // concat: relative to the last one
    void PopOrigin();
    int32_t GetOriginX() const { return ToInt(originX_); }
    int32_t GetOriginY() const { return ToInt(originY_); }
    float GetOriginFX() const { return originX_; }
    float GetOriginFY() const { return originY_; }

    // The part of the target that the following drawing fills; its corner becomes the origin.
    void SetRenderRect(int32_t x, int32_t y, int32_t width, int32_t height);
    void ClearRenderRect();
    const type::RectF& GetRenderArea() const { return renderRect_; }  // that part, in pixels
    void Screen(int32_t width, int32_t height);  // dims the target and goes on in its middle

    // ---- Matrices. Local ones turn and scale each primitive about its own position; inside a local
    // coordinate system, those pushed before it act about the system's origin.
    void PushMatrix(const Matrix& matrix = {});
    void PopMatrix();
    void SetMatrix(const Matrix& matrix);
    Matrix GetMatrix() const;
    void InsertMatrix(int32_t index, const Matrix& matrix);
    void RemoveMatrix(int32_t index);
    void ClearLocalMatrix();
    Matrix GetLocalMatrix() const;
    const Matrix& GetScreenMatrix() const;
    bool CheckLocalMatrix() const { return !localMatrixStack_.empty() || CheckLocalCoordinate(); }
    bool CheckLocalCoordinate() const { return !localCoordinates_.empty(); }

    void BeginLocalCoordination(const type::PointF& at = {});
    // Only while there is a local matrix: the system begins at the position, which then becomes 0.
    void BeginLocalCoordination(float& x, float& y);
    void BeginLocalCoordination(int32_t& x, int32_t& y);
    void BeginLocalCoordination(float& x);
    void BeginLocalCoordination(int32_t& x);
    void EndLocalCoordination();

    // Squeezes what needs `widthMin` into `width`; x and width become those to draw with. Only one is open.
    struct StretchArea {
        int32_t x = 0, width = 0, widthMax = 0;
        float scale = 1;
    };
    void BeginStretchArea(int32_t& x, int32_t& width, int32_t widthMin);
    void EndStretchArea();
    static bool IsStretchArea() { return GetStretchArea() != nullptr; }
    static const StretchArea* GetStretchArea();  // null when none is open

    // ---- Render mode: replace, add or subtract, source and target weighted by ratios of 0 … 255
    static constexpr int32_t OP_REPL = 0, OP_ADD = 1, OP_SUB = 2;
    void SetRenderMode() { SetRenderMode(OP_REPL, 255, 0); }
    void SetRenderMode(int32_t op, int32_t src) { SetRenderMode(op, src, op == OP_ADD ? 255 - src : 255); }
    void SetRenderMode(int32_t op, int32_t src, int32_t dst);
    void PushRenderMode();
    void PushRenderMode(int32_t op, int32_t src, int32_t dst);
    void PopRenderMode();
    int32_t GetRenderModeOperator() const { return renderMode_.op; }
    int32_t GetRenderModeSrcRatio() const { return renderMode_.src; }
    int32_t GetRenderModeDstRatio() const { return renderMode_.dst; }

    // Some devices don't have these. This one has all.
    static constexpr bool IsRenderModeEnable() { return true; }
    static constexpr bool CheckAlphaRectEnable() { return true; }
    static constexpr bool CheckTransparentImageEnable() { return true; }

    // ---- Blend mode: moves colours towards one, multiplies them by it, or draws images in grey
    static constexpr int32_t BLEND_NONE = 0, BLEND_COLOR = 1, BLEND_LIGHT = 2, BLEND_GRAYSCALE = 3;
    void SetBlendMode(int32_t mode, int32_t argb);
    void SetBlendMode(int32_t mode, int32_t r, int32_t g, int32_t b, int32_t a);
    void PushBlendMode();
    void PushBlendMode(int32_t mode, int32_t argb);
    void PushBlendMode(int32_t mode, int32_t r, int32_t g, int32_t b, int32_t a);
    void PopBlendMode();
    int32_t GetBlendMode() const { return blendMode_.mode; }
    int32_t GetBlendColor() const { return blendMode_.argb; }

    // ---- Order. Larger depths are nearer; a higher queue is drawn later.
    void SetDepth(float depth);
    float GetDepth() const { return setDepthValue_; }
    void SetDepthOffset(float offset);
    float GetDepthOffset() const { return depthOffset_; }
    void PushDepthOffset();
    void PushDepthOffset(float offset);  // adds to the last one
    void PopDepthOffset();               // acts with the next depth
    void SetDepthScale(float scale) { depthScale_ = scale; }
    void SetRenderQueue(int32_t queue);
    int32_t GetRenderQueue() const { return renderQueue_; }
    void PushRenderQueue();
    void PushRenderQueue(int32_t queue);
    void PopRenderQueue();

    // Pops all stacks back to where they were at the begin, but not the depth offset.
    void BeginState();
    void EndState();

    // ---- Collecting what the screen's context draws. Brackets nest; force closes them all.
    void BeginGLRender(bool clipEnable = true);
    void EndGLRender(bool force = false);
    bool IsGLRender() const { return glRender_; }
    void FlushGLRender(bool meshOnly);
    void SetCameraDepth(int32_t depth) { cameraDepth_ = depth; }
    int32_t GetCameraDepth() const { return cameraDepth_; }

    // Over the whole target. -1 is opaque black.
    void GLClear(bool clearDepth, bool clearColor, bool clearStencil, int32_t color);

    // The device's group for labels and plain images. The application calls them before and after a paint.
    static void InitGUIGroup();
    static void EndGUIGroup();

    // ---- The context itself. Without a target it is the screen's; there is one, and the canvas has it.
    Graphics();
    explicit Graphics(const Ref<Image>& image);
    Graphics(graphics::Offscreen& offscreen, bool dynamic);
    ~Graphics();
    Graphics(const Graphics&) = delete;
    Graphics& operator=(const Graphics&) = delete;

    void Init();         // as if it were new
    void ResetRender();  // fresh state for a paint, in the target's present size
    void Dispose();
    static Graphics* GetCurrent() { return current_; }  // that of the latest paint
    static void SetCurrent(Graphics* g) { current_ = g; }

    class Aside;  // lets another context be painted in the middle of a paint

    bool IsGUI() const { return isGUI_; }
    int32_t GetWidth() const { return width_; }
    int32_t GetHeight() const { return height_; }
    const Ref<Image>& GetImage() const { return render_; }            // null for the screen
    graphics::Offscreen* GetOffscreen() const { return offscreen_; }  // null but for a dynamic layer
    static inline int32_t DepthBits = 0;  // of the screen; below 17, depths are packed closer
    int32_t GetDepthBits() const;

    // Only remembered: images are drawn through the render cache, whatever this says.
    static void SetRenderCache(bool enable) { renderCacheEnable_ = enable; }
    static bool IsRenderCache() { return renderCacheEnable_; }

    // ---- For what draws triangles: images, polygons, the mesh managers

    // One of the steps in which the render mode draws a primitive; see RenderPass.h.
    class RenderPass;
    // None to four; valid until the next call. The colours are one for all vertices or one for each.
    std::span<RenderPass> GetRenderPass(const Image* image, std::span<const host::Color> colors);
    std::span<RenderPass> GetRenderPass(const Image* image = nullptr,
                                        const host::Color& color = host::kWhite);
    void SetMaterial(const Ref<graphics::Material>& material);  // in place of every pass's own; null ends it

    // True while it draws at once, false while it draws into the layers of a mesh manager.
    bool IsRenderGUIMode() const { return isGUI_ && !glRender_; }

    // Each primitive moves its position into the matrices while there are local ones, and takes it out again.
    bool BeginRenderMatrix(float& x, float& y);
    void EndRenderMatrix();

    // Corners from the upper left clockwise, in the space of the target: y from the bottom.
    using Corners = std::array<host::Point, 4>;
    Corners GetTransRectGL(const graphics::RectangleF& rect) const;
    host::Point GetTransPointGL(float x, float y) const;
    float FlipY(float y) const { return flipHeight_ - y; }
    // Pixels of the target, and the same relative to the device's group.
    graphics::RectangleF GetTransRect(const graphics::RectangleF& rect) const;
    type::PointF GetTransPoint(float x, float y) const;
    graphics::RectangleF GetTransRectGUI(const graphics::RectangleF& rect) const;
    type::PointF GetTransPointGUI(float x, float y) const;

    void UpdateGLClip();    // before triangles
    void UpdateGUIGroup();  // before labels and the device's plain images

    // While this holds, shapes go into the stencil.
    bool IsFigureClipRecorded() const { return setFigureClip_; }
    bool IsFigureClipMask() const { return isFigureClipMask_; }
    bool IsFigureClip() const { return setFigureClip_ || useFigureClip_; }

    graphics::MeshManager& GetMeshManager() const;
    std::span<const std::unique_ptr<graphics::MeshManager>> GetMeshManagers() const;
    void SetCurrentMeshManager(int32_t id);

    // What is drawn in between can be removed from a static layer later.
    void BeginMeshRecord();
    Ref<graphics::MeshRecord> EndMeshRecord();

private:
    // A colour, for as long as it lives.
    class ColorScope {
    public:
        ColorScope(Graphics& g, int32_t color) : g_(g), before_(g.GetColor()) { g_.SetColor(color); }
        ~ColorScope() { g_.SetColor(before_); }
        ColorScope(const ColorScope&) = delete;
        ColorScope& operator=(const ColorScope&) = delete;

    private:
        Graphics& g_;
        const int32_t before_;
    };
    class ShapeScope;
    class ImageScope;
    class TextScope;

    // Triangles of one colour, in the space of the target; drawn at once, they can be lines too. The name is
    // for the log of draw calls.
    void DrawShape(std::span<const host::Point> points, std::span<const uint32_t> indices, const String& name,
                   const host::Color& color, bool areLines = false);
    void DrawShape(std::span<const host::Point> points, std::span<const uint32_t> indices, const String& name,
                   bool areLines = false);

    // ---- Texts
    struct TextSize {
        int32_t size;  // of the letters, in pixels of the target
        float scale;   // of the target to drawing units, where they differ the smaller one
        float height;  // of the line, in pixels
        float offset;  // how much lower letters lie that are smaller than their line
    };
    TextSize GetTextSize() const;
    host::Color GetTextColor() const;
    void DrawLetters(const String& text, float x, float y, int32_t anchor);
    void DrawLabel(const String& text, float x, float y, int32_t anchor);
    void DrawFontTexture(const String& text, const host::TextStyle& style, float x, float y, float scale);
    template <class Draw>
    void DrawOutline(int32_t quality, Draw draw);
    float DrawTextCopies(const TextFormat* lf, const String& str, float x, float y, float width,
                         int32_t color, int32_t anchor, std::span<const host::Point> places);
    Font FitFont(const String& text, float width, int32_t smallest) const;
    void KeepText(const String& text, float x, float y, int32_t anchor);
    // The texts and balloons that were drawn into an image, when a part of it is drawn on the screen.
    void DrawKept(const Image& image, const graphics::RectangleF& to, const host::Rect& part);

    // ---- Images: every image draw ends in the last of these
    static void LogMissingImage();
    void _drawImage(const Ref<Image>& image, float dx, float dy, float width, float height, int32_t sx,
                    int32_t sy, float swidth, float sheight);
    void _drawBitmap(const Ref<Image>& image, float dx, float dy, float width, float height, float sx,
                     float sy, float swidth, float sheight, int32_t flipmode = FLIP_NONE);

    struct Extent;
    void DrawParts(const Ref<Image>& image, const ImageParts& parts, Extent x, Extent y);
    static void CountImage(const Image& image, float area);
    void DrawTriangles(const Ref<Image>& texture, std::span<host::Vertex> vertices,
                       std::span<const host::Color> colors, std::span<const int32_t> indicies);

    // The steps of a bitmap. `part` is what is shown of the image, and becomes its place in the texture.
    const Ref<Image>& FindTexture(const Ref<Image>& image, host::Rect& part);
    const Ref<Image>& FindGrayscale(const Ref<Image>& image, host::Rect& part);
    bool FindInCache(const Image& texture);
    bool FindTexels(const Image& texture, host::Rect& part, bool isKnown);
    void Weld(Corners& corners, const graphics::RectangleF& asked);
    void AddToMeshes(const Corners& corners);
    void DrawPasses(const Ref<Image>& texture, const Corners& corners);
    void DrawNow(graphics::Material& material, const Corners& corners, const host::Color& color) const;
    bool IsPlainImage() const;
    void DrawPlainImage(const Image& texture, const graphics::RectangleF& quad, bool blend);

    struct RenderMode {
        int32_t op = OP_REPL, src = 255, dst = 0;
        bool operator==(const RenderMode&) const = default;
    };
    struct BlendMode {
        int32_t mode = BLEND_NONE, argb = 0;
        bool operator==(const BlendMode&) const = default;
    };

    // What the last image was drawn with: the next part of the same image takes the short way, straight into
    // the same meshes. The two modes are compared, since each of many figures has them set and taken back;
    // everything else that changes passes, materials or meshes empties the cache.
    struct RenderCache {
        bool empty = true;
        const Image* image = nullptr;
        int32_t alphaType = -1;
        int32_t epoch = 0;  // of the mesh manager
        RenderMode renderMode;
        BlendMode blendMode;
        host::Rect source;                               // the part of the texture
        host::Rect texels;                               // the same as u and v, from the bottom
        bool valid = false;                              // something is left of the source
        size_t count = 0;                                // of passes
        std::array<graphics::MeshBuilder*, 4> meshes{};  // by pass, like the next
        std::array<host::Color, 4> colors{};
    };
    void ResetRenderCache() { renderCache_.empty = true; }
    static inline bool renderCacheEnable_ = true;

    struct GravityPoint {
        host::Point point, to;  // a corner as it was asked for, and where the first image drew it
    };
    struct GrayscaleImage {
        Ref<Image> source, image;
        type::Rect part;  // of the source, in its pixels
    };

    // ---- Clip and stencil
    void StoreClip(const graphics::RectangleF& rect);
    void SetClipStale() { isClipRegionGL_ = false; }
    void MarkClipRegion();   // in the stencil
    void FlushBeforeClip();  // draws what was collected under the old one
    void DrawQueuedTexts();
    void FillClipRect();

    // ---- Matrices
    void UpdateWorldMatrix();
    // A matrix is often pushed and popped for a single picture, so products wait until somebody asks for
    // them.
    void MatricesChanged(size_t from = 0) { changedMatrices_ = std::min(changedMatrices_, from); }

    void SetMeshDepth(float depth);
    void TakeSize();
    void ResetFont();

    struct LocalMatrix {
        Matrix own;
        mutable Matrix through;  // the world matrix and all own ones up to this
    };
    struct LocalCoordinate {
        size_t index = 0;  // of its translation among the local matrices
        size_t begin = 0;  // of the matrices that were pushed inside it
    };
    struct ClipState {
        graphics::RectangleF rect;
        graphics::Rectangle region;  // the same in whole pixels
    };
    struct StackState {
        size_t clip, font, renderMode, matrix, blendMode, clipEnable, origin, renderQueue, imageClip, culling,
            imageExpand;
    };
    // The last of what was pushed. False when nothing is left.
    template <class T>
    static bool TakeTop(std::vector<T>& stack, T& value) {
        if (stack.empty()) return false;
        value = stack.back();
        stack.pop_back();
        return true;
    }
    struct GLText {  // a label that waits for the end of the bracket
        host::Rect position;
        String text;
        host::TextStyle style;
        graphics::Rectangle clip;
        bool log;
    };
    struct Line {  // of a line graph: its ends, and those of its two long sides
        host::Point from, to, nearFrom, nearTo, farFrom, farTo;
    };
    static bool JoinLines(const Line& last, const Line& line, std::array<host::Point, 3>& gap);
    struct GuiGroup {
        graphics::Rectangle rect;
        bool open = false;
    };

    static inline Graphics* current_ = nullptr;
    static GuiGroup guiGroup_;
    static std::optional<StretchArea> stretchArea_;
    static inline int32_t clipWarning_ = 0;  // clips that were set while clipping was off
    static inline float imageExpand_ = DefaultImageExpand;
    static inline float outlineWidth_ = 1;
    static inline int32_t outlineQuality_ = 0;  // rings beyond the first
    static inline int32_t lineSpacing_ = 0;
    static inline bool autoTextLayout_ = false;
    static thread_local std::vector<bool> autoTextLayoutStack_;

    const bool isGUI_;
    const Ref<Image> render_;
    graphics::Offscreen* const offscreen_ = nullptr;
    int32_t width_ = 0, height_ = 0;
    float flipHeight_ = 0;  // the height, or 0 in a static layer

    std::vector<std::unique_ptr<graphics::MeshManager>> meshManList_;  // slots may be empty
    size_t meshId_ = 0;

    int32_t color_ = BLACK;
    float scale_ = 100;
    type::RectF renderRect_;
    float originX_ = 0, originY_ = 0;
    std::vector<host::Point> originStack_;

    RenderMode renderMode_;
    bool renderIsReplace_ = true;
    std::vector<RenderMode> renderModeStack_;
    BlendMode blendMode_;
    host::Color blendColor_;
    std::vector<BlendMode> blendModeStack_;
    int32_t renderQueue_ = 0;
    std::vector<int32_t> renderQueueStack_;
    Ref<graphics::Material> renderForceMaterial_;
    RenderCache renderCache_;

    ClipState clip_;
    std::vector<ClipState> clipStack_;
    bool clipEnable_ = false;
    std::vector<bool> clipEnableStack_;
    graphics::Rectangle clipRegionGL_;  // what the stencil holds
    bool isClipRegionGL_ = false;       // and whether it still does
    bool setFigureClip_ = false, useFigureClip_ = false, isFigureClipMask_ = false;

    static constexpr size_t kNoMatrix = std::numeric_limits<size_t>::max();
    Matrix worldMatrix_;
    mutable Matrix screenMatrix_;                 // the last product
    mutable size_t changedMatrices_ = kNoMatrix;  // the first local matrix whose product is out of date
    std::vector<LocalMatrix> localMatrixStack_;
    std::vector<LocalCoordinate> localCoordinates_;
    std::vector<Matrix> backupWorldMatrix_;
    std::vector<bool> renderMatrixEnable_;

    float depthOffset_ = 0, depthScale_ = 100, setDepthValue_ = 0;
    std::vector<float> depthOffsetStack_;
    int32_t cameraDepth_ = 0;

    std::vector<StackState> stackState_;

    bool glRender_ = false;
    int32_t glRenderCount_ = 0;
    std::vector<GLText> glTextList_;

    bool beginLineGraph_ = false;
    std::optional<Line> lastLine_;

    bool linearFilter_ = true;
    std::array<float, 4> imageClip_{};  // x, y, width, height; NaN where it is off
    std::vector<std::array<float, 4>> imageClipStack_;
    type::RectF culling_ = type::RectF::Null;
    std::vector<type::RectF> cullingStack_;
    std::vector<float> imageExpandStack_;
    int32_t beginFillCount_ = 0;
    std::vector<GravityPoint> gravityPoints_;
    std::vector<GrayscaleImage> grayscaleImages_;

    std::unique_ptr<Font> font_;
    std::vector<Font> fontStack_;
    bool beginReduceFont_ = false;
    std::vector<bool> useFontTextureStack_;
    bool fontTextureBold_ = false;
};

}  // namespace tarnwick::velto::teskel::ui
