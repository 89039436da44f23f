/*
 * Keeps the atlases in a table indexed by their numbers and moves images between them and their
 * own textures. An image goes in through Image::SetImageAtlasId, which takes it out of its old
 * atlas first and then calls ImageToAtlas, where a missing atlas is made. On the way out the atlas
 * is found through the region that the image points to, not through the number. Calls that change
 * many images hold a Batch, so that lockApply_ stays set until the last change and the uploads
 * follow together.
 */
#include "base/teskel/ui/image/ImageAtlasManager.h"

#include <algorithm>
#include <map>

#include "base/Finally.h"
#include "base/teskel/io/Storage.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/util/diagnostics/Log.h"

namespace tarnwick::velto::teskel::ui {

using io::Storage;
using util::Log;

ImageAtlasManager& ImageAtlasManager::GetInstance() {
    static ImageAtlasManager& manager = *new ImageAtlasManager;  // images may ask to the very end
    return manager;
}

// Atlases that change meanwhile are uploaded once, at the end.
class ImageAtlasManager::Batch {
public:
    // The lock is a flag and not a count, so batches must not be nested: the end of the inner one
    // would release the outer one too.
    explicit Batch(ImageAtlasManager& manager) : manager_(manager) { manager_.lockApply_ = true; }
    ~Batch() {
        // Cleared first, so that the uploads below no longer run under the lock. Being in a
        // destructor, this also covers early returns and exceptions.
        manager_.lockApply_ = false;
        IApplication::RunOnUiThread([this] {
            for (const auto& atlas : manager_.imageAtlas_)
                if (atlas && atlas->reservedApply_) atlas->Apply();
        });
    }
    Batch(const Batch&) = delete;
    Batch& operator=(const Batch&) = delete;

private:
    ImageAtlasManager& manager_;
};

ImageAtlas* ImageAtlasManager::GetAtlas(int32_t id) const {
    // A number outside the table throws, while one inside it may still give null. Callers that are
    // not sure have to check both.
    if (id < 0 || id >= GetAtlasCount()) ThrowIndexOutOfRange(id, GetAtlasCount());
    return imageAtlas_[static_cast<size_t>(id)].get();
}

void ImageAtlasManager::CreateImageAtlas(int32_t id, int32_t width, int32_t height, Image::Format format,
                                         Image::Filter filter) {
    if (!enable_) return;
    IApplication::RunOnUiThread([&] {
        if (id < 0) ThrowIndexOutOfRange(id, GetAtlasCount());
        // The old atlas has to let go of its images before its slot is overwritten. A number past
        // the end is simply ignored there.
        Dispose(id);
        // Numbers in between become empty slots: id 5 with a table of 2 gives 6 entries, of which
        // 2 to 4 stay null.
        if (id >= GetAtlasCount()) imageAtlas_.resize(static_cast<size_t>(id) + 1);
        imageAtlas_[static_cast<size_t>(id)] =
            ImageAtlas::CreateImageAtlas(id, width, height, format, filter);
    });
}

void ImageAtlasManager::CheckAtlas(int32_t id, int32_t size) {
    constexpr int32_t kUsualSize = 512;
    const ImageAtlas* atlas = id < GetAtlasCount() ? GetAtlas(id) : nullptr;
    const Ref<Image> image = atlas ? atlas->GetImage() : nullptr;
    // An atlas of another size is replaced, and its images have to leave it. As sides are powers
    // of two, a size such as 500 never matches and would replace the atlas at each call.
    if (atlas && (size < 1 || (image && image->GetWidth() == size && image->GetHeight() == size))) return;
    const int32_t side = size < 1 ? kUsualSize : size;
    CreateImageAtlas(id, side, side, Image::Format::ARGB32);
}

// ---- Single images

Image::Result ImageAtlasManager::ImageToAtlas(int32_t id, const Ref<Image>& image) {
    return IApplication::RunOnUiThread([&] {
        try {
            CheckAtlas(id, 0);
            const AtlasRegion& region = GetAtlas(id)->ImageToAtlas(image);
            // An image that the hint names counts as a success even if the hint gives it no place,
            // so a batch doesn't carry it on to the next atlas.
            return region.Valid || region.Hint ? Image::Result::Success : Image::Result::Over;
        } catch (const std::exception& error) {
            Log::Survived(u"an atlas", error);
            return Image::Result::Failure;
        }
    });
}

void ImageAtlasManager::AtlasToImage(Image& image) {
    IApplication::RunOnUiThread([&] {
        if (image.atlasRegion_) image.atlasRegion_->Atlas->AtlasToImage(image);
        // Also for an image without a region: one that found no room still carries the number of
        // the atlas that was tried.
        image.imageAtlasId_ = -1;
    });
}

void ImageAtlasManager::RemoveAtlas(Image& image) {
    IApplication::RunOnUiThread([&] {
        if (image.atlasRegion_) image.atlasRegion_->Atlas->RemoveAtlas(image);
        image.imageAtlasId_ = -1;
    });
}

Image::Result Image::SetImageAtlasId(int32_t id) {
    ImageAtlasManager& atlases = ImageAtlasManager::GetInstance();
    if (!atlases.IsEnable()) return Result::Failure;
    CheckUse();
    // Has to come before the next lines: it sets the number to -1, and it brings back the texture
    // that image_ is checked for below. The new number stays even when the atlas turns out to be
    // full.
    atlases.AtlasToImage(*this);
    imageAtlasId_ = id;
    if (id == -1) return Result::Success;
    return image_ ? atlases.ImageToAtlas(id, RefTo(this)) : Result::Failure;
}

// ---- Many at once

namespace {

// Returns those that found no room.
std::vector<Ref<Image>> Place(int32_t id, const std::vector<Ref<Image>>& images) {
    std::vector<Ref<Image>> over;
    // Null images and those that failed for another reason are dropped here, so they are not tried
    // in further atlases.
    for (const Ref<Image>& image : images)
        if (image && image->SetImageAtlasId(id) == Image::Result::Over) over.push_back(image);
    return over;
}

}  // namespace

void ImageAtlasManager::ImageToAtlas(int32_t id, int32_t max, int32_t size, std::vector<Ref<Image>> images,
                                     const String& hint) {
    if (!enable_) return;
    const Batch batch(*this);
    CheckAtlas(id, size);
    // Only the first atlas gets the hint. A null hint leaves the one that is there.
    if (!hint.IsNull()) IApplication::RunOnUiThread([&] { GetAtlas(id)->SetHint(hint); });
    ImageAtlas::SortForAtlas(images);

    // Each atlas gets a second try below everything that is there, before the next one is begun.
    for (const int32_t last = id + max - 1;; id++) {
        images = Place(id, images);
        if (images.empty()) return;
        GetAtlas(id)->RaiseHeightMap();
        images = Place(id, images);
        if (images.empty() || id == last) return;
        CheckAtlas(id + 1, size);
    }
}

void ImageAtlasManager::Compaction(int32_t id) {
    if (!enable_) return;
    IApplication::RunOnUiThread([&] {
        // A number that no atlas has matches nothing and does not throw.
        for (int32_t i = 0; i < GetAtlasCount(); i++)
            if (GetAtlas(i) && (id == -1 || id == i)) GetAtlas(i)->Compaction();
    });
}

// ---- Prepared ones

void ImageAtlasManager::LoadImageAtlas(int32_t id, const Ref<Image>& image, const String& hint,
                                       const std::vector<String>& excludeFiles) {
    if (!enable_) return;
    const Batch batch(*this);
    IApplication::RunOnUiThread([&] {
        isAtlasLoading_ = true;
        // Resets the flag even when Load throws. It ends before the batch does, so the uploads run
        // with the flag already off.
        const Finally end([this] { isAtlasLoading_ = false; });
        // The atlas is a square over the longer side: a picture of 1024 by 512 gets one of 1024 by
        // 1024.
        CheckAtlas(id, Image::GetPowerOf2Value(std::max(image->GetWidth(), image->GetHeight())));
        GetAtlas(id)->Load(image, hint, excludeFiles);
        loadAtlas_ = true;
    });
}

Ref<Image> ImageAtlasManager::LoadImageFromAtlas(const String& file, const Bytes& data) {
    return IApplication::RunOnUiThread([&]() -> Ref<Image> {
        // When several atlases have the image, the lowest number wins.
        for (const auto& atlas : imageAtlas_) {
            const Ref<Image> image = atlas ? atlas->LoadImageFromAtlas(file, data) : nullptr;
            if (image) return image;
        }
        return nullptr;
    });
}

// ---- Writing them

namespace {

constexpr char16_t kFolder[] = u"atlas/";

void Write(const String& name, const Bytes& data) {
    Storage::Write(Storage::MEDIA_DATAFOLDER, kFolder + name, data);
}

void Write(const String& name, const String& text) {
    const std::string utf8 = text.ToUtf8();
    Write(name, Bytes::Of({reinterpret_cast<const uint8_t*>(utf8.data()), utf8.size()}));
}

void ClearFolder() {
    Storage::Delete(Storage::MEDIA_DATAFOLDER, kFolder);
    Storage::Write(Storage::MEDIA_DATAFOLDER, kFolder, nullptr);
}

// The images that have no place, and those that have several.
void WriteFindings(const ImageAtlas& atlas) {
    String over, twice;
    std::map<String, int32_t> counts;
    for (const auto& region : atlas.GetRegions()) {
        const String name = region->Image->GetFullName();
        if (!region->Valid) over = (over.IsNull() ? u"" : over + u"\n") + name;
        const String size = u" (" + String::Of(region->Width) + u"x" + String::Of(region->Height) + u")\n";
        // Only placed regions are counted. The test for exactly 2 lists an image once, even if it
        // lies there three times.
        if (region->Valid && ++counts[name + size] == 2) twice = twice + name + size;
    }
    const String& name = atlas.GetImage()->GetName();
    if (!over.IsNull()) Write(name + u"_over.txt", over);
    if (!twice.IsNull()) Write(name + u"_重複.txt", twice);
}

void Save(const ImageAtlas* atlas) {
    if (!atlas || atlas->GetRegions().empty()) return;
    const String& name = atlas->GetImage()->GetName();
    Write(name + u".png", atlas->GetPng(true));
    Write(name + u"_check.png", atlas->GetPng());
    Write(name + u".txt", atlas->GetHint());
    WriteFindings(*atlas);
}

}  // namespace

void ImageAtlasManager::SavePng() {
    IApplication::RunOnUiThread([this] {
        ClearFolder();
        for (const auto& atlas : imageAtlas_)
            Save(atlas.get());
    });
}

void ImageAtlasManager::SavePng(int32_t id) {
    IApplication::RunOnUiThread([&] {
        ClearFolder();
        if (id >= 0 && id < GetAtlasCount()) Save(GetAtlas(id));
    });
}

// ---- The end

void ImageAtlasManager::Dispose() {
    for (int32_t id = GetAtlasCount(); id-- > 0;)
        Dispose(id);
}

void ImageAtlasManager::Dispose(int32_t id) {
    // CreateImageAtlas relies on this quiet return when the number is new.
    if (id < 0 || id >= GetAtlasCount()) return;
    IApplication::RunOnUiThread([&] {
        std::unique_ptr<ImageAtlas>& atlas = imageAtlas_[static_cast<size_t>(id)];
        if (atlas) atlas->Dispose();
        // The slot stays in the table as null, so the other atlases keep their numbers.
        atlas = nullptr;
    });
}

}  // namespace tarnwick::velto::teskel::ui
