// All atlases by their numbers, and whether there are any at all. Images come here when they load or go; the
// boot puts whole folders into atlases or loads prepared ones.
//
//     ImageAtlasManager& atlases = ImageAtlasManager::GetInstance();
//     atlases.LoadImageAtlas(0, Image::Load(u"atlas/ImageAtlas0.png"), hint, {});
//
// From any thread; the caller waits for the UI thread.
#pragma once

#include "base/teskel/ui/image/ImageAtlas.h"

namespace tarnwick::velto::teskel::ui {

class ImageAtlasManager {
public:
    static ImageAtlasManager& GetInstance();

    // Off: images keep their own textures.
    void SetEnable(bool enable) { enable_ = enable; }
    bool IsEnable() const { return enable_; }
    bool IsLoadAtlas() const { return loadAtlas_; }  // there are prepared ones

    int32_t GetAtlasCount() const { return static_cast<int32_t>(imageAtlas_.size()); }
    ImageAtlas* GetAtlas(int32_t id) const;  // null for an empty number

    // In place of the one with this number.
    void CreateImageAtlas(int32_t id, int32_t width, int32_t height,
                          Image::Format format = Image::Format::Default,
                          Image::Filter filter = Image::Filter::Default);
    void CheckAtlas(int32_t id, int32_t size);  // makes it unless it is there in this size; below 1: any

    // ---- Single images
    Image::Result ImageToAtlas(int32_t id, const Ref<Image>& image);
    void AtlasToImage(Image& image);
    void RemoveAtlas(Image& image);

    // ---- Many at once, over as many as `max` atlases. Those that fit nowhere keep their own textures.
    void ImageToAtlas(int32_t id, int32_t size, std::vector<Ref<Image>> images, const String& hint) {
        ImageToAtlas(id, 1, size, std::move(images), hint);
    }
    void ImageToAtlas(int32_t id, int32_t max, int32_t size, std::vector<Ref<Image>> images,
                      const String& hint);
    void Compaction(int32_t id);  // -1: all

    // ---- Prepared ones
    void LoadImageAtlas(int32_t id, const Ref<Image>& image, const String& hint,
                        const std::vector<String>& excludeFiles = {});
    // The file is looked up by name and by the size that its data tell; null when no atlas has it.
    Ref<Image> LoadImageFromAtlas(const String& file, const Bytes& data);
    // Writes pictures and hints into the folder "atlas" of the player's files.
    void SavePng();
    void SavePng(int32_t id);

    void Dispose();
    void Dispose(int32_t id);

    bool LockApply() const { return lockApply_; }  // a batch runs: changed atlases are uploaded at its end

private:
    friend class ImageAtlas;
    class Batch;

    std::vector<std::unique_ptr<ImageAtlas>> imageAtlas_;
    bool enable_ = true;
    bool loadAtlas_ = false;
    bool isAtlasLoading_ = false;  // atlases made meanwhile get no texture
    bool lockApply_ = false;
};

}  // namespace tarnwick::velto::teskel::ui
