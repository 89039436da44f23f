// The life of images: how they are made, get their textures, and give them back.
#include "base/teskel/ui/image/Image.h"

#include <algorithm>
#include <mutex>
#include <new>

#include "base/common/cfg/Config.h"
#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/lang/JSystem.h"
#include "base/java/lang/JThread.h"
#include "base/teskel/io/Storage.h"
#include "base/teskel/surface/SurfaceBase.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/image/ImageAtlasManager.h"
#include "base/teskel/ui/image/ImageParts.h"
#include "base/teskel/ui/resource/ResourceManager.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/pack/JarInflater.h"
#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::velto::teskel::ui {

using common::cfg::Config;
using io::Storage;
using java::lang::JSystem;
using java::lang::JThread;
using util::Log;

namespace {

// Gives images their textures at first use and takes them back by age or by limits. A first draw
// goes through Use() to LoadTexture(), which reads and decodes the picture, hands it to
// SetTexture(), starts the watch with WatchExpiration() and then makes room with LimitImages().
// The registry keeps plain pointers under one lock but hands out references, so that giving back
// can take the lock again. An image's age is the shared Config::checkCount_ less its own
// checkCount_. Textures are made and destroyed on the UI thread, whichever thread asks.
constexpr int32_t kUnknownSide = 240;  // of a file that was never read

// Default is -1, which is no filter of the device, so it must be replaced before the cast; the
// other values pass through unchanged.
host::Texture::Filter DeviceFilter(Image::Filter filter) {
    return static_cast<host::Texture::Filter>(filter == Image::Filter::Default ? Image::DEFAULT_FILTER
                                                                               : filter);
}

// No texture counts as 0, so sums and differences of areas need no check for null.
int32_t Area(const std::shared_ptr<host::Texture>& texture) {
    return texture ? texture->Width() * texture->Height() : 0;
}

}  // namespace

// ---- All images. Any thread makes them and lets go of them, so whoever works on several takes references
// under the lock and acts without it.

class Image::Registry {
public:
    // Never destroyed, because images may exist until the program ends.
    static Registry& Get() {
        static Registry& registry = *new Registry;
        return registry;
    }

    void Add(Image* image) {
        const std::lock_guard lock(mutex_);
        all_.push_back(image);
    }
    // The lists hold plain pointers, so an image has to leave both before its memory goes.
    void Remove(Image* image) {
        const std::lock_guard lock(mutex_);
        std::erase(all_, image);
        std::erase(sources_, image);
    }
    void AddSource(Image* image) {
        const std::lock_guard lock(mutex_);
        // An image that is already listed keeps its place; it moves to the end only by being
        // removed and added again.
        if (std::find(sources_.begin(), sources_.end(), image) == sources_.end()) sources_.push_back(image);
    }
    void RemoveSource(Image* image) {
        const std::lock_guard lock(mutex_);
        std::erase(sources_, image);
    }

    // The references keep the images alive after the lock is gone. Callers need that, because
    // Release() and Dispose() lock the same mutex, which a thread can't take twice.
    std::vector<Ref<Image>> All() {
        const std::lock_guard lock(mutex_);
        std::vector<Ref<Image>> images;
        for (Image* image : all_)
            TakeInto(images, image);
        return images;
    }

    // Those that were not drawn for too long, the latest first.
    std::vector<Ref<Image>> Expired() {
        const std::lock_guard lock(mutex_);
        std::vector<Ref<Image>> images;
        for (size_t i = sources_.size(); i-- > 0;) {
            Image* image = sources_[i];
            const int32_t own = image->localSourceImageValidateFrames_;
            // With -1 the common limit holds, and 0 from either source means no expiry. With 30
            // frames and a last use at count 100, the image stays at 130 and goes at 131.
            const int32_t frames = own == -1 ? sourceImageValidateFrames_ : own;
            if (frames > 0 && !image->lockExpiration_ && Config::checkCount_ - image->checkCount_ > frames)
                TakeInto(images, image);
        }
        return images;
    }

    // The image that goes when there are too many: not drawn for long, and small. Never the latest.
    Ref<Image> FindSurplus() {
        const std::lock_guard lock(mutex_);
        int64_t pixels = 0;
        for (const Image* image : sources_)
            pixels += Area(image->image_);
        const bool isTooMany =
            sourceImageMaxCount_ > 0 && static_cast<int64_t>(sources_.size()) > sourceImageMaxCount_;
        const bool isTooMuch = sourceImageMaxPixels_ > 0 && pixels > sourceImageMaxPixels_;
        // A single texture stays even if it alone exceeds the limit. This also ends the loop in
        // LimitImages().
        if (sources_.size() < 2 || (!isTooMany && !isTooMuch)) return nullptr;

        const auto score = [](const Image* image) {
            // The highest score goes first. At age 5, 100 by 100 pixels score 5000 - 100 = 4900,
            // but 1000 by 1000 score 5000 - 10000 = -5000, so the small one goes and the big one,
            // dearer to load, stays.
            const int64_t age = Config::checkCount_ - image->checkCount_;
            return age * 1000 - Area(image->image_) / 100;
        };
        std::vector<Ref<Image>> found;
        // The range stops before the last entry, which is the texture that was just loaded; the
        // check for two entries above keeps the range from being empty.
        TakeInto(found,
                 *std::max_element(sources_.begin(), sources_.end() - 1,
                                   [&](const Image* a, const Image* b) { return score(a) < score(b); }));
        return found.empty() ? nullptr : found.front();
    }

private:
    // Unless another thread is just destroying it.
    static void TakeInto(std::vector<Ref<Image>>& list, Image* image) {
        // Once the last reference is gone, lock() gives null, although the pointer is still
        // listed. Reading it is possible because the destructor must get the registry's lock
        // before it can go on. An image still under construction gives null too.
        const std::shared_ptr<Object> object = image->weak_from_this().lock();
        if (object) list.emplace_back(std::static_pointer_cast<Image>(object));
    }

    std::mutex mutex_;
    std::vector<Image*> all_;
    std::vector<Image*> sources_;  // have a texture that can be given back; in the order in which they got it
};

std::vector<Ref<Image>> Image::All() {
    return Registry::Get().All();
}

// ---- Making them

Image::Image() {
    // The other constructors delegate to this one. If one of them throws afterwards, the
    // destructor still runs and takes the image off the lists.
    Registry::Get().Add(this);
}

Image::Image(const std::shared_ptr<host::Texture>& texture) : Image() {
    SetTexture(texture);
}

Image::Image(const Bytes& src, Format, Filter) : Image() {
    // The size comes from the header of the file, so it is known before anything is decoded.
    // SetTexture() puts the real one in its place at the first use.
    const AreaSize size = GetAreaSize(src);
    width_ = size.Width;
    height_ = size.Height;
    src_ = src;
}

Image::Image(int32_t rsId, int32_t rcId, const String& file, const String& paletteFile, Format, Filter)
    : Image() {
    file_ = file;
    paletteFile_ = paletteFile;
    rsId_ = rsId;
    rcId_ = rcId;
    width_ = height_ = kUnknownSide;
}

Image::~Image() {
    Registry::Get().Remove(this);
    if (!image_) return;
    // The function owns the texture and touches nothing of the image, which may be gone when it
    // runs. The explicit reset lets go of the texture there, not wherever the function object
    // itself is destroyed.
    auto drop = [texture = std::move(image_)]() mutable {
        if (Config::COUNT_ENABLE) Config::createImageArea_ -= Area(texture);
        texture.reset();
    };
    // Any thread may release an image, but its texture must be deleted on the UI thread.
    IApplication::CheckUiThread() ? drop() : IApplication::RunOnUiThread(std::move(drop), false);
}

Ref<Image> Image::CreateImage(int32_t width, int32_t height, Format format, Filter filter) {
    if (format == Format::Default) format = Format::RGB24;
    return IApplication::RunOnUiThread([&] {
        const auto texture =
            std::make_shared<host::Texture>(width, height, static_cast<host::Texture::Format>(format));
        texture->SetFilter(DeviceFilter(filter));
        const Ref<Image> image = New<Image>(texture);
        // The pixels exist nowhere else, so UnuseExpirationImages() must pass the image by until
        // SetExpiration() allows it. The flags come before WatchExpiration(), which lists the
        // image because of isCreateImage_.
        image->isCreateImage_ = image->lockExpiration_ = true;
        image->WatchExpiration();
        return image;
    });
}

std::shared_ptr<host::Texture> Image::DecodeByteArray(const Bytes& data, Format format, Filter filter) {
    if (format == Format::Default) format = DEFAULT_FORMAT;
    // The texture starts as 1 by 1; its size is read back in SetTexture() after decoding.
    const auto texture = std::make_shared<host::Texture>(1, 1, static_cast<host::Texture::Format>(format));
    texture->SetFilter(DeviceFilter(filter));
    const auto decode = [&] {
        if (!texture->Decode(data.Span())) throw IOException(u"not a picture, or a damaged one");
    };
    try {
        // Running out of memory gets one more try, and a second failure goes to the caller. An
        // IOException isn't tried again, since the same bytes would fail again.
        decode();
    } catch (const std::bad_alloc&) {
        decode();
    }
    return texture;
}

Ref<Image> Image::Load(const Bytes& data, Format format, Filter filter) {
    return IApplication::RunOnUiThread([&] {
        // The bytes are not kept, so the image can't load again: Unuse() leaves its texture alone,
        // and it isn't watched unless SetExpiration() asks for it.
        const Ref<Image> image = New<Image>(DecodeByteArray(data, format, filter));
        image->alphaType_ = GetAlphaType(data);
        return image;
    });
}

Ref<Image> Image::Load(java::io::InputStream& stream, Format format, Filter filter) {
    return Load(util::StreamUtil::Read(stream), format, filter);
}

Ref<Image> Image::Load(const String& path, Format format, Filter filter) {
    return Load(Storage::Read(Storage::MEDIA_RESOURCE, path), format, filter);
}

Ref<Image> Image::CreateAsyncImage(std::function<Ref<Image>()> method) {
    constexpr int32_t kDelay = 50, kPause = 10;
    constexpr int64_t kBudget = 10;  // of each frame; all in milliseconds
    const Ref<Image> image = New<Image>();
    JThread([image, method = std::move(method)] {
        const auto make = [&] {
            // The budget is checked before the work, not during it. If 9 ms are used and the next
            // image takes 30, the sum is 39, and further images wait until the application sets it
            // back.
            if (asyncImageTime_ >= kBudget) return false;
            const int64_t begin = JSystem::CurrentTimeMillis();
            // The result is dereferenced at once, so the method has to return an image, not null.
            image->TakeOver(*method());
            // A clock that is set back in between would give a negative time; it counts as 0 and
            // doesn't enlarge the budget.
            asyncImageTime_ += std::max<int64_t>(JSystem::CurrentTimeMillis() - begin, 0);
            return true;
        };
        JThread::Sleep(kDelay);
        while (!IApplication::RunOnUiThread(make))
            JThread::Sleep(kPause);
    }).Start();
    return image;
}

// Takes everything of the other image but its expiration and its place in an atlas.
void Image::TakeOver(Image& other) {
    // The assignment below overwrites these two, so they are saved first. The region belongs to an
    // atlas that knows this image, not the other one.
    const int32_t frames = localSourceImageValidateFrames_;
    AtlasRegion* const region = atlasRegion_;
    *this = other;
    localSourceImageValidateFrames_ = frames;
    atlasRegion_ = region;
    WatchExpiration();
    // Both images share the texture now. Without this line, Dispose() would destroy it under the
    // image that has just taken it over.
    other.image_ = nullptr;
    other.Dispose();
}

// ---- Textures

void Image::SetTexture(std::shared_ptr<host::Texture> texture) {
    // Must come before the move, while the old texture can still be measured. Replacing 100 by 50
    // pixels with 200 by 50 adds 10000 - 5000 = 5000.
    if (Config::COUNT_ENABLE) Config::createImageArea_ += Area(texture) - Area(image_);
    image_ = std::move(texture);
    // Without a texture the last size stays, so an image that was given back can still be laid
    // out.
    if (!image_) return;
    width_ = image_->Width();
    height_ = image_->Height();
}

// Textures that can be given back are watched from now on.
void Image::WatchExpiration() {
    // The age starts now. With a checkCount_ of 0 at frame 1000, a fresh texture would count as
    // 1000 frames old and expire at once.
    checkCount_ = Config::checkCount_;
    if (image_ && (isCreateImage_ || isForceExpiration_ || IsReloadable())) Registry::Get().AddSource(this);
}

void Image::Use() {
    if (image_ || GetAtlasRegion() || !IsReloadable()) return;
    IApplication::RunOnUiThread([this] { LoadTexture(); });
}

// After a failure the image still has no texture, so CheckUse() tries again at the next draw.
void Image::TryUse() {
    try {
        Use();
    } catch (const std::exception& error) {
        Log::Survived(u"the picture " + name_, error);
    }
}

void Image::LoadTexture() {
    const Ref<util::JarInflater> pack = rsId_ == -1 ? nullptr : ResourceManager::OpenJarCache(rsId_, rcId_);
    const auto read = [&](const String& file) -> Bytes {
        if (file.IsNull()) return nullptr;
        if (rsId_ == -1) return Storage::Read(Storage::MEDIA_RESOURCE, file);
        return pack ? pack->GetData(file) : nullptr;
    };

    // Bytes in memory win over files. The palette is put in before decoding, because it replaces
    // colours inside the file's own bytes.
    const Bytes picture = src_.IsNull() ? OverwritePaletteData(read(file_), read(paletteFile_)) : src_;
    if (picture.IsNull()) {
        Log::Info(u"Image.use() 失敗 [" + name_ + u"]" + (file_.IsNull() ? u"" : u" file=" + file_));
        return;
    }
    // Decoded into a local first: if this throws, the image keeps its state.
    const std::shared_ptr<host::Texture> texture = DecodeByteArray(picture, Format::Default, Filter::Default);
    try {
        // Pieces from memory are read at each load, those from a file only while there are none,
        // so a reload doesn't read that file again.
        if (!optSrc_.IsNull())
            LoadOptimize(optSrc_, nullptr);
        else if (!parts_ && !file_.IsNull())
            LoadOptimize(read(GetOptionFile(file_)), nullptr);
    } catch (const std::exception& error) {
        Log::Info(u"loadOptimize [" + name_ + u"]", error);  // the picture itself is whole
    }

    if (alphaType_ == -1) alphaType_ = GetAlphaType(picture);
    SetTexture(texture);
    // Watching comes before limiting. The new texture then counts towards the limits, but stands
    // last in the list, where FindSurplus() doesn't pick it unless it was listed before.
    WatchExpiration();
    LimitImages();
    ImageAtlasManager& atlases = ImageAtlasManager::GetInstance();
    if (imageAtlasId_ != -1 && atlases.IsEnable()) atlases.ImageToAtlas(imageAtlasId_, RefTo(this));
}

void Image::LimitImages() const {
    if (sourceImageMaxCount_ <= 0 && sourceImageMaxPixels_ <= 0) return;
    // Each round gives back one texture and looks again. It ends because Release() takes the image
    // off the list that FindSurplus() searches.
    while (const Ref<Image> image = Registry::Get().FindSurplus()) {
        // An age of 1 means that it was used in the frame before. Such images are loaded and given
        // back in turn, a sign that the limits are too tight for what is drawn.
        if (Config::USE_UNUSE_CHECK && Config::checkCount_ - image->checkCount_ == 1)
            Log::Info(u"[" + image->name_ + u"] use-unuse");
        image->GiveBack();
    }
}

void Image::UnuseExpirationImages() {
    for (const Ref<Image>& image : Registry::Get().Expired())
        image->GiveBack();
}

void Image::GiveBack() {
    // Pixels that can't be had again are lost with the texture, so the image ends with them.
    // Others just lose the texture and load it at the next use.
    isCreateImage_ || isForceExpiration_ ? Dispose() : Unuse();
}

void Image::Unuse() {
    // An image whose pixels lie only in an atlas has no texture of its own and keeps its place
    // there.
    if (!image_ || (!isCreateImage_ && !IsReloadable())) return;
    Release();
    LeaveAtlas();
}

void Image::LeaveAtlas() {
    if (imageAtlasId_ != -1) ImageAtlasManager::GetInstance().RemoveAtlas(*this);
}

void Image::Release() {
    if (!image_) return;
    IApplication::RunOnUiThread([this] {
        Registry::Get().RemoveSource(this);
        // This reference keeps the texture until SetTexture() has taken its area off the count;
        // only then is it destroyed.
        const std::shared_ptr<host::Texture> texture = image_;
        SetTexture(nullptr);
        texture->Destroy();
    });
}

void Image::SetExpiration(bool yes, int32_t validateFrames) {
    if (!IsReloadable() && !isCreateImage_) {
        // Such an image was handed its texture and has nothing to load it from. The flag must be
        // set before WatchExpiration(), which would otherwise not list it.
        isForceExpiration_ = true;
        yes ? WatchExpiration() : Registry::Get().RemoveSource(this);
    }
    lockExpiration_ = !yes;
    localSourceImageValidateFrames_ = validateFrames;
}

void Image::AddTouchTask(surface::SurfaceBase& surface, const surface::TouchComponent& area) {
    const auto task = surface::TouchComponent::Copy(area);
    task->surface_ = &surface;
    // The scale is in percent: a length of 20 at 150 becomes 30.01 and then 30. The added 0.01
    // lifts products that float rounding left just under a whole number.
    for (int32_t* length : {&task->x, &task->y, &task->width, &task->height})
        *length = ToInt(static_cast<float>(*length) * surface.GetScaleRatio() / 100 + 0.01f);
    touchTasks_.push_back(task);
}

void Image::Dispose() {
    if (isDisposed_) return;
    const std::shared_ptr<Object> self = weak_from_this().lock();  // others may let go of it meanwhile
    Release();
    LeaveAtlas();
    parts_ = nullptr;  // and with it its references to other images
    // With the sources gone, IsReloadable() is false, and a later Use() loads nothing.
    src_ = optSrc_ = nullptr;
    file_ = paletteFile_ = nullptr;
    textRenderTasks_.clear();
    balloonRenderTasks_.clear();
    touchTasks_.clear();
    width_ = height_ = 0;
    isDisposed_ = true;
    // Release() takes it off the list of textures at most; this removes it from All() too.
    Registry::Get().Remove(this);
}

// ---- What it is

Image::Place Image::FindPixels() const {
    const AtlasRegion* region = GetAtlasRegion();
    if (!region) return {GetTexture2D()};
    // The caller adds the offset: for a region at (64, 32), the image's pixel (3, 5) is at (67,
    // 37) of the atlas.
    return {region->Atlas->GetImage()->GetTexture2D(), region->X, region->Y};
}

String Image::GetFullName() const {
    return folderName_.IsNullOrEmpty() ? name_ : folderName_ + u"/" + name_;
}

std::shared_ptr<host::Texture> Image::GetTexture2D() const {
    if (image_ && image_->IsTarget())
        throw InvalidOperationException(u"Texture2D以外のテクスチャでgetTexture2Dが呼び出されました");
    return image_;
}

void Image::LoadOptimize(const Bytes& data, const Array<Ref<Image>>& images) {
    if (data.IsNull()) return;
    java::io::ByteArrayInputStream stream(data);
    LoadOptimize(stream, images);
}

void Image::LoadOptimize(java::io::InputStream& stream, const Array<Ref<Image>>& images) {
    // The new parts are complete before they are assigned, so a stream that fails leaves the old
    // ones in place.
    parts_ = std::make_shared<const ImageParts>(stream, images);
}

}  // namespace tarnwick::velto::teskel::ui
