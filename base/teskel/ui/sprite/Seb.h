// A sprite set: frames of an animation, each put together from layers that show a part of an image, a shape
// or nothing. Nearly every picture of the game is one. Its images are those of the folder it comes from, see
// ResourceManager; SebWriter makes its file.
//
//     seb->Draw(g, x, y);               as an animation that goes on by one frame a paint
//     seb->Draw(g, x, y, 3, -1);        frame 3, all layers
//     seb->Draw(g, x, y, 10003, -1);    the same, mirrored from left to right
//     seb->DrawAnchor(g, x, y, 3, Graphics::ANCHOR_CENTER | Graphics::ANCHOR_BOTTOM);
//
// Sets are made with New<Seb>(…) and drawn on the UI thread.
#pragma once

#include <functional>
#include <limits>
#include <map>
#include <memory>
#include <vector>

#include "base/Array.h"
#include "base/Ref.h"
#include "base/teskel/type/PointF.h"
#include "base/teskel/ui/sprite/DepthInfo.h"
#include "base/teskel/ui/sprite/SebFrames.h"

namespace tarnwick::velto::teskel::ui {

class Graphics;
class Image;
class ResourceManager;

class Seb : public Object {
    using PointF = type::PointF;

public:
    using Images = Array<Ref<Image>>;                    // by the numbers that sprites have for them
    using CustomImages = std::map<int32_t, Ref<Image>>;  // in place of some of them

    // Damaged data are an IOException.
    explicit Seb(const Bytes& data);
    explicit Seb(java::io::InputStream& stream);  // to its end
    Seb(const Seb& seb);  // has the same frames, but is mirrored and animated on its own
    void Dispose();       // leaves it without frames

    int32_t Length() const { return frames_->Length(); }
    int32_t GetMaxFrame() const { return frames_->Length(); }
    int32_t GetLayersNum() const { return frames_->GetLayersNum(); }
    const String& GetName() const { return name_; }
    void SetName(const String& name) { name_ = name; }
    String ToString() const override { return u"[" + name_ + u"] " + Object::ToString(); }

    // The folder and what it has; null without one.
    Ref<ResourceManager> Resource() const;
    Ref<ResourceManager> GetManager() const { return Resource(); }
    void SetResource(const Ref<ResourceManager>& resource);
    Images img() const;
    Ref<Image> GetImage(int32_t texId) const;

    // ---- Mirroring. A frame number from 10000 on shows the frame mirrored from left to right.

    static constexpr int32_t FLIP_FRAME = 10000;
    static constexpr int32_t GetRemoveFlipFrame(int32_t frame) { return frame % FLIP_FRAME; }
    static constexpr bool IsFlipFrame(int32_t frame) { return frame >= FLIP_FRAME; }
    static constexpr int32_t GetFlipFrame(int32_t frame, int32_t flip) {
        return frame % FLIP_FRAME + (flip & 1) * FLIP_FRAME;
    }
    void Reverse(bool u, bool v);  // the whole set: from left to right, from top to bottom
    bool IsFlipHorizontal() const { return flipU_; }
    bool IsFlipVertical() const { return flipV_; }
    bool Flip() const { return flip_; }  // each image is mirrored where it lies
    void SetFlip(bool flip) { flip_ = flip; }

    // ---- Animation. While it is automatic, a set that is drawn at its current frame goes on by one frame a
    // paint, and begins anew when it was not drawn in the last one.

    int32_t GetCurFrame() const { return currentFrame_; }
    void SetCurFrame(int32_t frame) { currentFrame_ = frame; }
    void Frame();  // the next one, unless it is automatic

    static bool AutoAnimation() { return autoAnimation_; }
    static void SetAutoAnimation(bool enable) { autoAnimation_ = enable; }
    bool PushThisFrameRender();              // it is drawn; whether for the first time in this paint
    static void ThisFrameRenderAnimation();  // before each paint, followed by the next
    static void ResetThisFrameRender();

    // ---- Its sprites, mirrored as the set and the frame number say. Frames that don't exist are empty,
    // layers that don't exist an error.

    Sprite GetSprite(int32_t frame, int32_t layer) const;
    Sprite Get(int32_t frame, int32_t layer) const { return GetSprite(frame, layer); }
    Sprite Item(int32_t frame, int32_t layer) const { return GetSprite(frame, layer); }
    std::vector<Sprite> GetSprites(int32_t frame) const;  // one for each layer
    std::vector<Sprite> Get(int32_t frame) const { return GetSprites(frame); }
    std::vector<Sprite> Item(int32_t frame) const { return GetSprites(frame); }
    bool CheckEmpty(int32_t frame) const;                       // nothing of it can be seen
    bool HasPixel(int32_t frame, const type::Point& at) const;  // at that point, counted from its origin
    // Remembers so many sprites of each layer, the last ones; 0 is none. For sets that have many keys and are
    // drawn again and again at a few frames.
    void SetCacheSize(int32_t size);

    // A pixel of the layer's image, counted from the corner of its sprite. Shapes are black.
    int32_t GetPixel(int32_t frame, int32_t layer, int32_t x, int32_t y) const;
    int32_t GetTextureColor(int32_t frame, int32_t layer) const { return GetPixel(frame, layer, 0, 0); }

    // ---- Where a frame, all frames together or one layer lie from the origin. Frames must exist.

    type::Rect GetBRect(int32_t frame) const;
    type::Rect GetBRect() const;
    type::Rect GetBRect(int32_t frame, int32_t layer) const;
    type::Rect GetBoundingRect(int32_t frame) const { return GetBRect(frame); }
    type::Rect GetBoundingRect() const { return GetBRect(); }
    type::Rect GetPixelRect(int32_t frame) const;  // without transparent edges, where the file knows them
    type::Rect GetPixelRect() const;

    // ---- The parts of a frame that have their own depths

    static constexpr int32_t DEPTH_NONE = std::numeric_limits<int32_t>::max();
    static void SetDefaultDepth(int32_t depth) { defaultDepth_ = depth; }
    // Found once a frame and kept: a later call changes the depths of all who hold them. Parts whose marker
    // says `ignoreDepth` get the default one. Null for a frame that doesn't exist.
    Array<Ref<DepthInfo>> GetDepthInfo(int32_t frame, int32_t scale, int32_t defaultDepth = DEPTH_NONE,
                                       int32_t ignoreDepth = DEPTH_NONE);

    // The depth of a point on the map, set by whoever draws one, for as long as he does.
    static std::function<float(float x, float y)> DepthMethod;

    // ---- Drawing. Without a frame it is the current one, and frames behind the last begin anew. Layer -1 is
    // all of them.

    int32_t WrapFrame(int32_t frame) const;  // the one that is drawn for this number
    void Draw(Graphics& g, float x, float y);
    void Draw(Graphics& g, float x, float y, int32_t frame, int32_t layer);
    void DrawAnchor(Graphics& g, float x, float y, int32_t anchor);
    void DrawAnchor(Graphics& g, float x, float y, int32_t frame, int32_t anchor);
    void DrawAnchor(Graphics& g, float x, float y, int32_t frame, int32_t layer, int32_t anchor);
    // Moves all that is drawn without an anchor, until it is cleared. The set still turns and scales about
    // the position without the offset.
    void SetOffset(float x, float y) { offset_ = {x, y}; }
    void ClearOffset() { offset_ = {}; }
    // Draws with this offset instead of that of SetOffset.
    void DrawOffset(Graphics& g, float x, float y, const PointF& offset, int32_t frame, int32_t layer);
    // Where the origin lies when the anchor places the frame.
    PointF GetAnchorPosition(float x, float y, int32_t frame, int32_t anchor) const;
    PointF GetAnchorPositionF(float x, float y, int32_t frame, int32_t anchor) const {
        return GetAnchorPosition(x, y, frame, anchor);
    }

    // Sets have no clip of their own: that of the Graphics counts.
    static void SetClip(int32_t /*x*/, int32_t /*y*/, int32_t /*w*/, int32_t /*h*/) {}
    static void ClearClip() {}
    static Array<int32_t> GetClip() { return nullptr; }

    // With other images.
    void Draw(Graphics& g, float x, float y, const Images& images, int32_t layer);
    void Draw(Graphics& g, float x, float y, const Images& images, const CustomImages& custom, int32_t layer);
    void DrawFrame(Graphics& g, float x, float y, const Images& images, int32_t frame, int32_t layer);
    void DrawFrame(Graphics& g, float x, float y, const Images& images, const CustomImages& custom,
                   int32_t frame, int32_t layer);
    void Draw(Graphics& g, float x, float y, const Images& images, const Sprite& sprite);
    void Draw(Graphics& g, float x, float y, const Images& images, const CustomImages& custom,
              const Sprite& sprite);
    Ref<Image> GetImage(const Images& images, int32_t texId) const;

    // ---- Drawing on a map: each part of the frame under its own depth. The position lies on the ground, and
    // the set its height above it. `depth` is that of the position; NaN takes its y. Frames must exist.

    void Render(Graphics& g, const PointF& pos, float depth, int32_t frame) {
        RenderLayer(g, pos, depth, frame, -1);
    }
    void Render(Graphics& g, const PointF& pos, int32_t frame) { RenderLayer(g, pos, kNoDepth, frame, -1); }
    void Render(Graphics& g, float x, float y, float depth, int32_t frame) {
        RenderLayer(g, {x, y}, depth, frame, -1);
    }
    void Render(Graphics& g, float x, float y, int32_t frame) { RenderLayer(g, {x, y}, kNoDepth, frame, -1); }
    void Render(Graphics& g, const PointF& pos, float depth, int32_t frame, const DepthInfo& part);

    void RenderLayer(Graphics& g, const PointF& pos, float depth, int32_t frame, int32_t layer);
    void RenderLayer(Graphics& g, const PointF& pos, int32_t frame, int32_t layer) {
        RenderLayer(g, pos, kNoDepth, frame, layer);
    }
    void RenderLayer(Graphics& g, float x, float y, float depth, int32_t frame, int32_t layer) {
        RenderLayer(g, {x, y}, depth, frame, layer);
    }
    void RenderLayer(Graphics& g, float x, float y, int32_t frame, int32_t layer) {
        RenderLayer(g, {x, y}, kNoDepth, frame, layer);
    }

    void RenderAnchor(Graphics& g, const PointF& pos, float depth, int32_t anchor);
    void RenderAnchor(Graphics& g, const PointF& pos, float depth, int32_t frame, int32_t anchor);
    void RenderAnchor(Graphics& g, const PointF& pos, float depth, int32_t frame, int32_t layer,
                      int32_t anchor);
    void RenderAnchor(Graphics& g, float x, float y, float depth, int32_t anchor) {
        RenderAnchor(g, {x, y}, depth, anchor);
    }
    void RenderAnchor(Graphics& g, float x, float y, float depth, int32_t frame, int32_t anchor) {
        RenderAnchor(g, {x, y}, depth, frame, anchor);
    }
    void RenderAnchor(Graphics& g, float x, float y, float depth, int32_t frame, int32_t layer,
                      int32_t anchor) {
        RenderAnchor(g, {x, y}, depth, frame, layer, anchor);
    }

    // ---- Filling areas with small pieces. Frames and layers must exist; the first layer is taken where none
    // is named. A layer that is empty in that frame draws nothing.

    // Tiles, the last ones cut. -1 is the piece's own size.
    void DrawRepeat(Graphics& g, float x, float y, int32_t width, int32_t height, int32_t frame) {
        DrawRepeatLayer(g, x, y, width, height, frame, 0);
    }
    void DrawRepeatLayer(Graphics& g, float x, float y, int32_t width, int32_t height, int32_t frame,
                         int32_t layer);
    // The same over so many percent of its size.
    void DrawRatio(Graphics& g, float x, float y, float widthRatio, float heightRatio, int32_t frame);
    void DrawRatioLayer(Graphics& g, float x, float y, float widthRatio, float heightRatio, int32_t frame,
                        int32_t layer);

    // How a piece fills a length.
    enum class WrapModes : int32_t {
        Repeat,   // tiles
        Magnify,  // is stretched when it is too short, and cut when it is too long
        Scale,    // is stretched or squeezed
        Ratio,    // like Magnify, the length being so many percent of its own
        Clamp,    // the last row of pixels is stretched over the rest
    };
    void DrawRect(Graphics& g, float x, float y, float width, float height, int32_t frame,
                  WrapModes horizontal, WrapModes vertical) {
        DrawRectLayer(g, x, y, width, height, frame, 0, horizontal, vertical);
    }
    void DrawRectLayer(Graphics& g, float x, float y, float width, float height, int32_t frame, int32_t layer,
                       WrapModes horizontal, WrapModes vertical);

    // Bars of a head, a body that fills the length, and a tail: three frames from `head` on, or three layers
    // of one frame. The "Rect" forms stretch them across the bar; -1 is the body's own size.
    void DrawHorizontal(Graphics& g, float x, float y, int32_t width, int32_t head);
    void DrawHorizontalRect(Graphics& g, float x, float y, int32_t width, int32_t height, int32_t head);
    void DrawHorizontalLayer(Graphics& g, float x, float y, int32_t width, int32_t frame, int32_t headLayer);
    void DrawHorizontalRectLayer(Graphics& g, float x, float y, int32_t width, int32_t height, int32_t frame,
                                 int32_t headLayer);
    void DrawVertical(Graphics& g, float x, float y, int32_t height, int32_t head);
    void DrawVerticalRect(Graphics& g, float x, float y, int32_t width, int32_t height, int32_t head);
    void DrawVerticalLayer(Graphics& g, float x, float y, int32_t height, int32_t frame, int32_t headLayer);
    void DrawVerticalRectLayer(Graphics& g, float x, float y, int32_t width, int32_t height, int32_t frame,
                               int32_t headLayer);

    // Window frames of nine pieces, row by row.
    void DrawRect(Graphics& g, float x, float y, int32_t width, int32_t height, int32_t head);
    void DrawRectLayer(Graphics& g, float x, float y, int32_t width, int32_t height, int32_t frame,
                       int32_t headLayer);

private:
    static constexpr float kNoDepth = std::numeric_limits<float>::quiet_NaN();
    // Where the images of a draw come from.
    struct Source {
        explicit Source(const Seb& seb);                       // the folder
        explicit Source(const Seb& seb, const Images& given);  // which may be the folder's too
        Source(const Images& given, const CustomImages& customs) : images(given), custom(customs) {}

        const Ref<ResourceManager> folder;  // stays meanwhile
        const Images& images;
        const CustomImages& custom;
    };
    class Pieces;  // of a bar or window frame

    void _draw(Graphics& g, float x, float y, const Source& source, int32_t frame, int32_t layer,
               const PointF& offset) const;
    void DrawSprite(Graphics& g, float x, float y, const Source& source, const Sprite& sprite,
                    const PointF& offset) const;
    const Ref<Image>& FindImage(const Source& source, int32_t texId) const;
    // Each visible part of the frame under its depth: `draw` gets the numbers of its layers.
    template <class Action>
    void ForParts(Graphics& g, const PointF& pos, float depth, int32_t frame, Action draw);
    Sprite Decode(int32_t frame, int32_t layer) const;
    Sprite FindCached(int32_t frame, int32_t layer) const;
    type::Rect Mirrored(type::Rect rect, int32_t frame) const;
    Array<Ref<DepthInfo>> FindDepthInfo(int32_t frame, int32_t scale, int32_t depth,
                                        int32_t ignoreDepth) const;

    std::shared_ptr<const SebFrames> frames_;
    String name_ = u"";
    std::weak_ptr<ResourceManager> resource_;
    bool flipU_ = false, flipV_ = false, flip_ = false;
    PointF offset_;
    struct Cached {
        int32_t frame = -1;
        Sprite sprite;
    };
    mutable std::vector<std::vector<Cached>> cache_;    // by layer, the one used last first
    std::vector<Array<Ref<DepthInfo>>> depthInfoList_;  // by frame; null until somebody asks

    int32_t currentFrame_ = 0;
    bool isThisFrameRender_ = false;  // drawn in this paint
    int32_t lastRenderFrame_ = 0;     // the application's frame in which it was drawn

    static inline bool autoAnimation_ = false;
    static std::vector<Ref<Seb>> thisFrameRenderSebs_;
    static inline int32_t defaultDepth_ = 0;
};

}  // namespace tarnwick::velto::teskel::ui
