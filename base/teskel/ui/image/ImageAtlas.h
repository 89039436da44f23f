// One large texture that holds the pixels of many small images, so that whole screens are drawn with one
// material. A created atlas is filled while the game runs, each image in the first free place from the top. A
// prepared one comes as a finished picture with a text, the hint, that says which image lies where.
//
// The ImageAtlasManager has them all and is the way to them. UI thread only.
#pragma once

#include <map>
#include <memory>
#include <vector>

#include "base/teskel/ui/image/Image.h"

namespace tarnwick::velto::teskel::ui {

class ImageAtlas {
public:
    using AtlasRegion = ui::AtlasRegion;
    enum class Types { Create, Load };

    // The sides become powers of two.
    static std::unique_ptr<ImageAtlas> CreateImageAtlas(int32_t id, int32_t width, int32_t height,
                                                        Image::Format format, Image::Filter filter);
    ~ImageAtlas();
    ImageAtlas(const ImageAtlas&) = delete;
    ImageAtlas& operator=(const ImageAtlas&) = delete;
    // Created atlases give the images their own textures back.
    void Dispose();

    // ---- Images in and out. The region is not valid when there was no room.
    const AtlasRegion& ImageToAtlas(const Ref<Image>& image);
    void AtlasToImage(Image& image);  // gets its own texture back
    void AtlasToImages();
    void RemoveAtlas(Image& image);  // the pixels are gone
    void Compaction();               // places all anew when something has changed
    void RaiseHeightMap();           // new images go below all that are there

    // ---- Prepared atlases. A name that is excluded need not have its ".png".
    void Load(const Ref<Image>& image, const String& hint, const std::vector<String>& excludeFiles);
    Ref<Image> LoadImageFromAtlas(const String& file, const Bytes& data);  // null when it isn't there

    // Where everything lies, as text. An image that the hint names gets the place given there, and no other
    // image does. A hint that can't be read is logged and forgotten.
    void SetHint(const String& text, const std::vector<String>& excludeFiles = {});
    String GetHint() const;

    // ---- What it is
    const Ref<Image>& GetImage() const { return imgAtlas_; }
    const std::vector<std::unique_ptr<AtlasRegion>>& GetRegions() const { return regions_; }
    Bytes GetPng(bool trim = false) const;  // trimmed: only as far as there are images
    struct AtlasInfo {
        int32_t totalPixels = 0, usedPixels = 0, fragmentPixels = 0, totalImages = 0, atlasImages = 0;
    };
    AtlasInfo GetAtlasInfo() const;

    void Apply();
    bool reservedApply_ = false;  // changes are to be uploaded at the end of a batch

    // The largest first.
    static void SortForAtlas(std::vector<Ref<Image>>& images);

private:
    static constexpr int32_t BSP_WIDTH = 32, BSP_HEIGHT = 32;
    static constexpr int32_t MARGIN = 1;  // between images

    struct HeightPoint {
        int32_t X = 0, Y = 0;  // a column, and its first free row
    };
    struct Cells {
        int32_t left, top, right, bottom;  // the last ones included
    };

    ImageAtlas(int32_t id, int32_t width, int32_t height);

    void Pack(AtlasRegion& region);
    bool PackHint(AtlasRegion& region);
    bool PackSkyline(AtlasRegion& region);
    void PackSpace(AtlasRegion& region, size_t space);
    void Place(AtlasRegion& region, int32_t x, int32_t y);
    bool IsFree(int32_t x, int32_t y, int32_t w, int32_t h) const;
    void ResetHeightMap();
    void FreePlaces();

    Cells GetBspRect(int32_t x, int32_t y, int32_t w, int32_t h) const;
    template <class Action>
    void ForCells(const AtlasRegion& region, Action action);
    void RegistBSP(AtlasRegion& region);
    void UnregistBSP(AtlasRegion& region);

    void DropForgotten();
    void Empty();
    void Reset();
    void Detach(AtlasRegion& region);
    void ReadHint(const String& text, const std::vector<String>& excludeFiles);
    void AddHintRegion(const std::vector<String>& fields);
    static String KeyOf(const String& name, int32_t width, int32_t height);

    const int32_t id_;
    const int32_t width_, height_;
    Types type_ = Types::Create;
    Ref<Image> imgAtlas_;
    std::vector<std::unique_ptr<AtlasRegion>> regions_;  // of all images that were tried, the oldest first
    std::vector<std::unique_ptr<AtlasRegion>> spaces_;   // that removed images have left
    std::vector<HeightPoint> heightMap_;                 // in the order in which they are tried
    bool change_ = false;                                // since the last compaction
    // Cells of a coarse grid: what lies in or near them.
    std::vector<std::vector<AtlasRegion*>> bspMap_;
    std::map<String, AtlasRegion> hintRegions_;
    std::vector<HeightPoint> hintHeightMap_;
};

}  // namespace tarnwick::velto::teskel::ui
