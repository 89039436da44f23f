// A picture that everything draws: where its pixels come from, and its texture while it has one. Pictures of
// files load when they are first drawn, and give their texture back when they were not drawn for a while;
// those in an atlas have their pixels there.
//
//     const Ref<Image> logo = Image::Load(bytes);
//     g.DrawImage(logo, 10, 10);
//     logo->Dispose();                            or let go of it
//
// Any thread may make images and ask for their pixels; it waits while the UI thread does the device's part.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "base/Array.h"
#include "base/Ref.h"
#include "base/teskel/ui/text/Font.h"
#include "host/drawing/Texture.h"

namespace tarnwick::java::io {
class InputStream;
}

namespace tarnwick::velto::teskel::surface {
class SurfaceBase;
struct TouchComponent;
}  // namespace tarnwick::velto::teskel::surface

namespace tarnwick::velto::teskel::ui {

class Balloon;
class Graphics;
class Image;
class ImageAtlas;
class ImageParts;

// Where an image lies in an atlas, or where it would if there were room.
struct AtlasRegion {
    ImageAtlas* Atlas = nullptr;
    Ref<ui::Image> Image;
    int32_t X = 0, Y = 0, Width = 0, Height = 0;  // from the upper left corner
    bool Valid = false;                           // the pixels are there
    bool Hint = false;                            // the place comes from a layout that was made earlier
    int32_t AlphaType = 0;                        // of hints
    std::vector<int32_t> Pixels;                  // on their way from one place to another

    bool IsValid() const { return Valid; }
};

struct TextRenderTask {
    String text;
    float x = 0, y = 0;  // in pixels of the image
    int32_t anchor = 0;
    int32_t color = 0;
    Font font;
};

struct BalloonRenderTask {
    Ref<Balloon> balloon;
    float x = 0, y = 0;           // in pixels of the image
    host::Matrix transform = {};  // has moved (x, y) already, but not the balloon's clip and masks
};

class Image : public Object {
public:
    // The device's own numbers.
    enum class Format : int32_t { Default = -1, ARGB4444 = 2, RGB24 = 3, ARGB32 = 5, RGB565 = 7 };
    enum class Filter : int32_t { Default = -1, Point = 0, Bilinear = 1, Trilinear = 2 };
    static constexpr Format DEFAULT_FORMAT = Format::ARGB32;
    static constexpr Filter DEFAULT_FILTER = Filter::Point;

    enum class Result { Success, Failure, Over };  // of placing it in an atlas; Over: there was no room

    // What its pixels are like decides how it is drawn.
    static constexpr int32_t ALPHATYPE_OPAQUE = 0;
    static constexpr int32_t ALPHATYPE_ALPHATEST = 1;    // each pixel is there or not
    static constexpr int32_t ALPHATYPE_TRANSPARENT = 2;  // none is solid
    static constexpr int32_t ALPHATYPE_OPATRANS = 3;     // solid and translucent ones

    // ---- Making them. Whatever can't be decoded is an IOException.
    static Ref<Image> Load(const Bytes& data, Format format = Format::Default,
                           Filter filter = Filter::Default);
    static Ref<Image> Load(java::io::InputStream& stream, Format format = Format::Default,
                           Filter filter = Filter::Default);
    static Ref<Image> Load(const String& path, Format format = Format::Default,
                           Filter filter = Filter::Default);
    // The pixels must be written before it is drawn. The default format is RGB24.
    static Ref<Image> CreateImage(int32_t width, int32_t height, Format format = Format::Default,
                                  Filter filter = Filter::Default);
    // Empty at first; `method` runs on the UI thread in some later frame and makes what it becomes.
    static Ref<Image> CreateAsyncImage(std::function<Ref<Image>()> method);

    Image();
    explicit Image(const std::shared_ptr<host::Texture>& texture);
    // These load at their first use: from bytes that they keep, from a file among the assets, or from one in
    // the pack that is record `rcId` of store `rsId`. They have the default format and filter, whatever is
    // asked.
    explicit Image(const Bytes& src, Format format = Format::Default, Filter filter = Filter::Default);
    Image(const String& file, Format format, Filter filter) : Image(file, nullptr, format, filter) {}
    Image(const String& file, const String& paletteFile, Format format, Filter filter)
        : Image(-1, -1, file, paletteFile, format, filter) {}
    Image(int32_t rsId, int32_t rcId, const String& file, const String& paletteFile, Format format,
          Filter filter);
    ~Image() override;
    Image(const Image&) = delete;

    // ---- Its life
    void Use();    // loads the texture if there is something to load
    void Unuse();  // gives it back; created images lose their pixels
    // Loads the texture before a draw. If that fails, the error is logged and nothing is drawn.
    void CheckUse() {
        if (!image_ && !GetAtlasRegion()) TryUse();
    }
    void Release();  // gives the texture back, whatever the image can do without it
    void Dispose();
    bool IsDisposed() const { return isDisposed_; }
    static std::vector<Ref<Image>> All();  // that are not disposed, the oldest first

    // Whether the texture goes when the image was not drawn for more than `validateFrames`; -1 takes what
    // holds for all images.
    void SetExpiration(bool yes, int32_t validateFrames);
    bool IsExpiration() const { return !lockExpiration_; }
    static void UnuseExpirationImages();  // once a drawn frame, after the paint

    // Limits for all textures that images can give back; 0 is none. Those not drawn for longest go first.
    static void SetSourceImageMaxCount(int32_t count) { sourceImageMaxCount_ = count; }
    static void SetSourceImageMaxPixels(int32_t pixels) { sourceImageMaxPixels_ = pixels; }
    static void SetSourceImageValidateFrames(int32_t frames) { sourceImageValidateFrames_ = frames; }

    // ---- What it is
    const std::shared_ptr<host::Texture>& GetImage() const { return image_; }  // null without a texture
    std::shared_ptr<host::Texture> GetTexture2D() const;  // the same; an error for a target of cameras
    int32_t GetWidth() const { return width_; }           // 240 by 240 until a file was read
    int32_t GetHeight() const { return height_; }
    const String& GetName() const { return name_; }
    void SetName(const String& name) { name_ = name; }
    String GetFullName() const;  // with the folder it came from
    String ToString() const override { return u"[" + name_ + u"] " + Object::ToString(); }

    int32_t GetAlphaType() const { return alphaType_ >= 0 ? alphaType_ : FindAlphaType(); }
    void SetAlphaType(int32_t type) { alphaType_ = type; }
    // The size in which it is meant to be drawn, where it has more or fewer pixels.
    void SetStandardResolution(int32_t width, int32_t height) {
        standardWidth_ = width;
        standardHeight_ = height;
    }

    // A context that draws into it; null without a texture.
    std::unique_ptr<Graphics> GetGraphics();

    // ---- Atlases. An image without a valid region draws from its own texture.
    Result SetImageAtlasId(int32_t id);  // -1 takes it out
    int32_t ImageAtlasId() const { return imageAtlasId_; }
    const AtlasRegion* GetAtlasRegion() const {
        return atlasRegion_ && atlasRegion_->Valid ? atlasRegion_ : nullptr;
    }

    // ---- Pictures that are put together from pieces of others (".opt" files); see ImageParts.h
    void LoadOptimize(const Bytes& data, const Array<Ref<Image>>& images);  // null data change nothing
    void LoadOptimize(java::io::InputStream& stream, const Array<Ref<Image>>& images);
    bool HasOptimize() const { return parts_ != nullptr; }
    const ImageParts* GetParts() const { return parts_.get(); }  // null when it has its own pixels

    // ---- Pixels, counted from the upper left corner. Reading finds those in an atlas; writing reaches only
    // the image's own texture. Without a texture, pixels read as white and writing does nothing.
    host::Color GetPixel(int32_t x, int32_t y) const;
    host::Color GetPixelBilinear(float fx, float fy) const;
    int32_t GetRGBPixel(int32_t x, int32_t y) const;
    int32_t GetARGBPixel(int32_t x, int32_t y) const;
    int32_t GetRGBPixelBilinear(float fx, float fy) const;
    int32_t GetARGBPixelBilinear(float fx, float fy) const;
    void SetPixel(int32_t x, int32_t y, const host::Color& color);
    void SetRGBPixel(int32_t x, int32_t y, int32_t rgb);
    void SetARGBPixel(int32_t x, int32_t y, int32_t argb);

    // Blocks, row after row from the top, in `pixels` from `off` on. A null array is made as long as needed.
    Array<host::Color> GetPixels(int32_t x, int32_t y, int32_t w, int32_t h,
                                 const Array<host::Color>& pixels = nullptr, int32_t off = 0) const;
    Array<int32_t> GetARGBPixels(int32_t x, int32_t y, int32_t w, int32_t h,
                                 const Array<int32_t>& pixels = nullptr, int32_t off = 0) const;
    Array<int32_t> GetRGBPixels(int32_t x, int32_t y, int32_t w, int32_t h,
                                const Array<int32_t>& pixels = nullptr, int32_t off = 0) const;
    void SetPixels(int32_t x, int32_t y, int32_t w, int32_t h, const Array<host::Color>& pixels,
                   int32_t off = 0);
    void SetARGBPixels(int32_t x, int32_t y, int32_t w, int32_t h, const Array<int32_t>& pixels,
                       int32_t off = 0);
    void SetRGBPixels(int32_t x, int32_t y, int32_t w, int32_t h, const Array<int32_t>& pixels,
                      int32_t off = 0);

    // As the device keeps them: packed ARGB, the rows from the bottom up. Written ones show after Apply().
    std::vector<int32_t> GetNativePixels(int32_t x, int32_t y, int32_t w, int32_t h) const;
    void SetNativePixels(int32_t x, int32_t y, int32_t w, int32_t h, std::span<const int32_t> argb);
    void Apply();

    void Clear(int32_t argb) { Clear(0, 0, width_, height_, argb); }
    void Clear(int32_t x, int32_t y, int32_t w, int32_t h, int32_t argb);
    void EraseColor(int32_t argb) { Clear(argb); }
    void EraseColor(int32_t r, int32_t g, int32_t b, int32_t a);

    // Whether pixels of the transparent colour are seen through.
    void SetTransparentEnabled(bool enabled);
    void SetTransparentColor(int32_t rgb) { transparentColor_ = rgb; }
    int32_t GetTransparentColor() const { return transparentColor_; }

    void SetFilterMode(Filter filter);
    void SetWrapMode(bool repeat);

    // Not for images in an atlas. The form with `srcX` keeps only that part of the picture.
    void Resize(int32_t percent);
    void Resize(int32_t w, int32_t h) { Resize(w, h, 0, 0, width_, height_); }
    void Resize(int32_t w, int32_t h, int32_t srcX, int32_t srcY, int32_t srcW, int32_t srcH);
    static void Resize(host::Texture& texture, int32_t w, int32_t h, Filter filter);

    // ---- About files and formats
    static String GetFileFormat(const Bytes& data);  // "gif", "png", "jpg" or null
    struct AreaSize {
        int32_t Width = 0, Height = 0;
    };
    static AreaSize GetAreaSize(const Bytes& data);  // without decoding; 0 by 0 for other files
    static int32_t GetAlphaType(const Bytes& data);  // -1 when only the pixels can tell
    static std::shared_ptr<host::Texture> DecodeByteArray(const Bytes& data, Format format, Filter filter);
    static String GetOptionFile(const String& file);  // "a.png,bin" has its pieces in "a.opt"

    // The table of colours inside a GIF.
    struct PaletteInfo {
        int32_t Offset = 0, Colors = 0;
    };
    static std::optional<PaletteInfo> GetPaletteInfo(const Bytes& data);
    // Puts the colours of a ".pal" file, three bytes each, in place of those of a GIF; other pictures stay as
    // they are. Changes and returns the image's bytes. The last form takes some of the colours.
    static Bytes OverwritePaletteData(const Bytes& image, const Bytes& palette);
    static Bytes OverwritePaletteData(const Bytes& image, const Bytes& palette, int32_t imageOffset,
                                      int32_t paletteOffset, int32_t colors);

    static bool IsAlphaFormat(Format format) { return format != Format::RGB24 && format != Format::RGB565; }
    // Targets of cameras have three formats.
    static host::Texture::Format GetRenderTextureFormat(Format format);
    static int32_t GetPowerOf2Value(int32_t v);  // the smallest that is not less

    // ---- Set by whoever made the image
    String folderName_;          // of its resource folder
    Bytes src_, optSrc_;         // the files of picture and pieces, where they stay in memory
    String file_, paletteFile_;  // and where they don't
    int32_t rsId_ = -1, rcId_ = -1;
    bool useBin_ = false;      // the files are to stay in memory
    int32_t renderQueue_ = 0;  // is added to that of the context
    int32_t standardWidth_ = 0, standardHeight_ = 0;
    int32_t imageAtlasId_ = -1;

    int32_t checkCount_ = 0;  // the drawn frame in which it was last used

    // Texts and balloons that were drawn into it; they are drawn on the screen with it, sharp at every scale.
    std::vector<TextRenderTask> textRenderTasks_;
    std::vector<BalloonRenderTask> balloonRenderTasks_;
    bool IsRenderBalloon = true;
    // Touch areas that lie in it; they are registered wherever it is drawn on the screen.
    std::vector<Ref<surface::TouchComponent>> touchTasks_;  // in its pixels
    void AddTouchTask(surface::SurfaceBase& surface, const surface::TouchComponent& area);

    // Time that CreateAsyncImage took in this frame, in milliseconds. The application sets it back.
    static inline int64_t asyncImageTime_ = 0;

private:
    friend class ImageAtlas;
    friend class ImageAtlasManager;
    class Registry;

    Image& operator=(const Image&) = default;

    bool IsReloadable() const { return !src_.IsNull() || !file_.IsNull(); }
    void TryUse();
    void LoadTexture();
    void SetTexture(std::shared_ptr<host::Texture> texture);
    void WatchExpiration();
    void LeaveAtlas();
    void TakeOver(Image& other);
    void GiveBack();
    void LimitImages() const;
    int32_t FindAlphaType() const;

    struct Place {
        std::shared_ptr<host::Texture> texture;
        int32_t x = 0, y = 0;  // of the image in it, from the upper left corner
    };
    Place FindPixels() const;
    void ReplaceTexture(int32_t w, int32_t h, Format format);
    void OwnPixels(int32_t w, int32_t h, std::span<const int32_t> native);  // in a new texture

    static inline int32_t sourceImageMaxCount_ = 0;
    static inline int32_t sourceImageMaxPixels_ = 0;
    static inline int32_t sourceImageValidateFrames_ = 0;

    std::shared_ptr<host::Texture> image_;
    int32_t width_ = 0, height_ = 0;
    String name_ = u"";
    mutable int32_t alphaType_ = -1;  // until somebody asks
    bool isDisposed_ = false;
    bool isCreateImage_ = false;      // its pixels can't be had again
    bool isForceExpiration_ = false;  // the same for a texture that it was given; set by SetExpiration
    bool lockExpiration_ = false;
    int32_t localSourceImageValidateFrames_ = -1;
    int32_t transparentColor_ = 0;
    AtlasRegion* atlasRegion_ = nullptr;  // belongs to the atlas
    std::shared_ptr<const ImageParts> parts_;
};

}  // namespace tarnwick::velto::teskel::ui
