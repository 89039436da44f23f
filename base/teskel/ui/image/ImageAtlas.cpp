// What is in an atlas, and its hints. ImageAtlasPlaces.cpp finds the places.
#include "base/teskel/ui/image/ImageAtlas.h"

#include <algorithm>

#include "base/java/lang/JInteger.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/image/ImageAtlasManager.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/diagnostics/TeskelUtil.h"

namespace tarnwick::velto::teskel::ui {

using java::lang::JInteger;
using util::Log;

namespace {

// Keeps the pixels of many images in one big picture and remembers where each lies. ImageToAtlas()
// gives an image a region and has it packed; RemoveAtlas() takes it out, and Detach() keeps the
// image's pointer and the atlas's list in step. An atlas is either filled while the program runs
// or loaded ready-made with a hint, a text that GetHint() writes and SetHint() reads. type_ tells
// the two apart, and Empty() gives pixels back to images only in the first kind. From hints,
// LoadImageFromAtlas() makes images without decoding their files.
int32_t Side(int32_t wished) {
    constexpr int32_t kSmallest = 32;
    return std::max(Image::GetPowerOf2Value(wished), kSmallest);
}

}  // namespace

// ---- Its life

std::unique_ptr<ImageAtlas> ImageAtlas::CreateImageAtlas(int32_t id, int32_t width, int32_t height,
                                                         Image::Format format, Image::Filter filter) {
    if (format == Image::Format::Default) format = Image::Format::ARGB32;
    // The sides are rounded up to powers of two, at least 32: a wish of 300 by 20 gives 512 by 32.
    std::unique_ptr<ImageAtlas> atlas(new ImageAtlas(id, Side(width), Side(height)));
    // While a prepared atlas is being loaded, it stays without a picture here; Load() puts one in.
    if (ImageAtlasManager::GetInstance().isAtlasLoading_) return atlas;
    atlas->imgAtlas_ = Image::CreateImage(atlas->width_, atlas->height_, format, filter);
    atlas->imgAtlas_->SetName(u"ImageAtlas" + String::Of(id));
    atlas->imgAtlas_->Clear(0);
    return atlas;
}

// The map has one entry for each block of BSP_WIDTH by BSP_HEIGHT pixels, counted from the rounded
// sides.
ImageAtlas::ImageAtlas(int32_t id, int32_t width, int32_t height)
    : id_(id),
      width_(width),
      height_(height),
      bspMap_(static_cast<size_t>(width / BSP_WIDTH) * static_cast<size_t>(height / BSP_HEIGHT)) {
    ResetHeightMap();
}

// Images may outlive the atlas, and each would keep a pointer to a region that is gone. Reset()
// clears those pointers.
ImageAtlas::~ImageAtlas() {
    Reset();
}

void ImageAtlas::Dispose() {
    const IApplication* application = IApplication::GetCurrentApp();
    // Must come before the picture is disposed, because the images copy their pixels out of it.
    // When the application is ending, that work is spared.
    if (!application || !application->IsTermination()) Empty();
    hintRegions_.clear();
    Reset();
    if (imgAtlas_) imgAtlas_->Dispose();
    imgAtlas_ = nullptr;
    type_ = Types::Create;
}

// Images of a prepared atlas have no pixels but its own. The others get textures of their own back.
void ImageAtlas::Empty() {
    if (type_ == Types::Create) AtlasToImages();
}

void ImageAtlas::Reset() {
    // Detach() removes the region from the list, so the loop takes the last one until none is
    // left.
    while (!regions_.empty())
        Detach(*regions_.back());
    FreePlaces();
    // A hint's height points replace the first ones of the map; the smaller size bounds the copy.
    // Without a hint nothing is copied.
    std::copy_n(hintHeightMap_.begin(), std::min(hintHeightMap_.size(), heightMap_.size()),
                heightMap_.begin());
    change_ = false;
}

// Images that only the atlas still refers to are removed, and others can take their places.
void ImageAtlas::DropForgotten() {
    std::vector<Ref<Image>> forgotten;
    // A count of 1 is the region's own reference. The images are gathered first because
    // RemoveAtlas() changes the list that is walked here.
    for (const auto& region : regions_)
        if (region->Image.Owner().use_count() == 1) forgotten.push_back(region->Image);
    for (const Ref<Image>& image : forgotten)
        RemoveAtlas(*image);
}

// The image forgets the region, and the atlas forgets both.
void ImageAtlas::Detach(AtlasRegion& region) {
    const Ref<Image> image = region.Image;  // this may be the last reference to it
    image->atlasRegion_ = nullptr;
    // Found by its address, since several regions can have the same place. This destroys the
    // region, so the caller's reference to it is dead afterwards.
    std::erase_if(regions_, [&](const auto& each) { return each.get() == &region; });
}

void ImageAtlas::Apply() {
    reservedApply_ = false;
    imgAtlas_->Apply();
}

// ---- Images in and out

const AtlasRegion& ImageAtlas::ImageToAtlas(const Ref<Image>& image) {
    // An image that is already here keeps its region, even one without a place, so asking again
    // doesn't pack it again.
    if (image->atlasRegion_ && image->atlasRegion_->Atlas == this) return *image->atlasRegion_;
    DropForgotten();
    image->GetAlphaType();  // as long as it has its own pixels
    // Regions are allocated one by one because images point to them; their addresses must hold
    // when the list grows.
    AtlasRegion& region = *regions_.emplace_back(std::make_unique<AtlasRegion>());
    region.Atlas = this;
    region.Image = image;
    region.Width = image->GetWidth();
    region.Height = image->GetHeight();
    image->atlasRegion_ = &region;
    Pack(region);
    // Without room the region stays in the list but isn't valid, and the image goes on drawing
    // from its own texture. The caller has to look at Valid.
    if (region.Valid) {
        reservedApply_ = true;
        // While applying is locked, the written pixels don't show yet; reservedApply_ remembers
        // that Apply() is still due.
        if (!ImageAtlasManager::GetInstance().LockApply()) Apply();
    }
    return region;
}

void ImageAtlas::AtlasToImage(Image& image) {
    const AtlasRegion* region = image.GetAtlasRegion();
    if (region && region->Atlas == this && !image.image_ && !image.isDisposed_) {
        // The pixels are read while the region is still valid. RemoveAtlas() below clears the
        // place, and after it the image couldn't find them.
        image.OwnPixels(region->Width, region->Height,
                        image.GetNativePixels(0, 0, region->Width, region->Height));
    }
    RemoveAtlas(image);
}

void ImageAtlas::AtlasToImages() {
    while (!regions_.empty()) {
        // The region holds a reference that goes when it is detached; this one keeps the image
        // until its turn is over.
        const Ref<Image> image = regions_.back()->Image;
        AtlasToImage(*image);
    }
}

void ImageAtlas::RemoveAtlas(Image& image) {
    AtlasRegion* region = image.atlasRegion_;
    // Set even if the image isn't in this atlas, so that its next load doesn't put it into one.
    image.imageAtlasId_ = -1;
    if (!region || region->Atlas != this) return;
    if (region->Valid) {
        UnregistBSP(*region);
        // A place that a hint has given stays as it is: the same image may come back, or be there twice.
        if (!region->Hint) {
            // The freed place becomes a space of the same size and is registered in the region's
            // stead, so that a later image can use it. Its pixels are cleared, or a smaller image
            // there would have old ones beside it.
            AtlasRegion& space = *spaces_.emplace_back(std::make_unique<AtlasRegion>());
            space.X = region->X;
            space.Y = region->Y;
            space.Width = region->Width;
            space.Height = region->Height;
            space.Valid = true;
            RegistBSP(space);
            imgAtlas_->Clear(region->X, region->Y, region->Width, region->Height, 0);
        }
        change_ = true;
    }
    // Regions that found no room have no place to free, but must leave the list as well.
    Detach(*region);
}

// ---- Hints

void ImageAtlas::Load(const Ref<Image>& image, const String& hint, const std::vector<String>& excludeFiles) {
    // Images of an atlas that was filled here save their pixels before its picture goes. Those of
    // an earlier prepared one are detached by the Reset() in SetHint().
    Empty();
    if (imgAtlas_) imgAtlas_->Dispose();
    imgAtlas_ = image;
    imgAtlas_->SetName(u"ImageAtlas" + String::Of(id_));
    type_ = Types::Load;
    // The new picture must be in place by now, since AddHintRegion() checks the regions against
    // its size.
    SetHint(hint, excludeFiles);
    change_ = reservedApply_ = false;
}

Ref<Image> ImageAtlas::LoadImageFromAtlas(const String& file, const Bytes& data) {
    if (type_ != Types::Load) return nullptr;
    const Image::AreaSize size = Image::GetAreaSize(data);
    // Name and size must both match, so a file whose picture has changed its size isn't taken from
    // the atlas. An X of -1 marks an image that had no room when the hint was written.
    const auto hint = hintRegions_.find(KeyOf(file, size.Width, size.Height));
    if (hint == hintRegions_.end() || hint->second.X == -1) return nullptr;

    DropForgotten();
    const Ref<Image> image = New<Image>();
    // The hint is copied, not used up: loading the same file twice gives two images with the same
    // place.
    AtlasRegion& region = *regions_.emplace_back(std::make_unique<AtlasRegion>(hint->second));
    region.Image = image;
    region.Valid = true;
    image->SetName(file);
    image->SetAlphaType(region.AlphaType);
    // There is no texture to take the size from, so it comes from the region.
    image->width_ = region.Width;
    image->height_ = region.Height;
    image->atlasRegion_ = &region;
    image->imageAtlasId_ = id_;
    return image;
}

// A picture "a.png" of 16 by 32 has the key "a.png,16,32". Reading hints and looking them up must
// build it alike.
String ImageAtlas::KeyOf(const String& name, int32_t width, int32_t height) {
    return name + u"," + String::Of(width) + u"," + String::Of(height);
}

void ImageAtlas::SetHint(const String& text, const std::vector<String>& excludeFiles) {
    Empty();
    hintRegions_.clear();
    hintHeightMap_.clear();
    try {
        ReadHint(text, excludeFiles);
    } catch (const Exception& error) {
        Log::Info(u"ImageAtlas.SetHint", error);
        // A hint counts as a whole or not at all; what was read before the error is dropped, and
        // the atlas goes on without hints.
        hintRegions_.clear();
        hintHeightMap_.clear();
    }
    Reset();
}

// The text has a count of points, a line for each, a count of regions and a line for each. "1",
// "0,0", "1", "a.png,0,0,16,16,3" on four lines give one point and one region.
void ImageAtlas::ReadHint(const String& text, const std::vector<String>& excludeFiles) {
    const std::vector<String> lines = text.Split(u'\n');
    size_t next = 0;
    const auto line = [&]() -> const String& {
        if (next >= lines.size()) throw FormatException(u"the hint ends early");
        return lines[next++];
    };
    const auto isExcluded = [&](const String& name) {
        return std::any_of(excludeFiles.begin(), excludeFiles.end(), [&](const String& each) {
            // An entry without a dot also means the PNG of that name: "logo" excludes "logo" and
            // "logo.png", but not "logo.gif".
            return name == each || (each.IndexOf(u'.') < 0 && name == each + u".png");
        });
    };

    for (int32_t points = JInteger::ParseInt(line()); points > 0; points--) {
        const std::vector<String> fields = line().Split(u',');
        if (fields.size() < 2) throw FormatException(u"a point of the hint is incomplete");
        hintHeightMap_.push_back({JInteger::ParseInt(fields[0]), JInteger::ParseInt(fields[1])});
        const HeightPoint& point = hintHeightMap_.back();
        if (point.X < 0 || point.Y < 0) throw FormatException(u"a point of the hint lies outside");
    }
    for (int32_t regions = JInteger::ParseInt(line()); regions > 0; regions--) {
        const std::vector<String> fields = line().Split(u',');
        if (fields.size() < 5) throw FormatException(u"a region of the hint is incomplete");
        const String& name = fields[0];
        const int32_t folder = std::max(name.LastIndexOf(u'/'), name.LastIndexOf(u'\\'));
        // Compared with and without the folder, so "logo.png" also excludes "menu/logo.png".
        // Without a separator, folder is -1 and the second name is the whole one.
        if (!isExcluded(name) && !isExcluded(name.Substring(folder + 1))) AddHintRegion(fields);
    }
}

void ImageAtlas::AddHintRegion(const std::vector<String>& fields) {
    const auto number = [&](size_t field) {
        // ReadHint() guarantees five fields; a missing sixth, the alpha type, reads as 0, which is
        // opaque.
        return field < fields.size() ? JInteger::ParseInt(fields[field]) : 0;
    };
    AtlasRegion region{this, nullptr, number(1), number(2), number(3), number(4), false, true, number(5), {}};
    // Subtracting the position avoids a sum that could overflow, and the checks for negative
    // values come first. In an atlas 256 wide, a region at X 200 may be up to 56 wide.
    const bool isInside = region.X >= 0 && region.Y >= 0 && region.Width >= 0 && region.Height >= 0 &&
                          region.Width <= imgAtlas_->GetWidth() - region.X &&
                          region.Height <= imgAtlas_->GetHeight() - region.Y;
    if (region.X != -1 && !isInside) throw FormatException(fields[0] + u" lies outside of the atlas");
    // If two lines have the same name and size, the later one holds.
    hintRegions_.insert_or_assign(KeyOf(fields[0], region.Width, region.Height), std::move(region));
}

String ImageAtlas::GetHint() const {
    std::u16string text;
    const auto add = [&](std::initializer_list<int32_t> numbers) {
        // A comma goes before each number except at the start of a line. After a name it is
        // wanted, which gives "a.png,0,0,16,16,3".
        for (const int32_t number : numbers)
            text.append(text.empty() || text.back() == u'\n' ? u"" : u",").append(String::Of(number).View());
    };
    add({static_cast<int32_t>(heightMap_.size())});
    for (const HeightPoint& point : heightMap_) {
        text += u'\n';
        add({point.X, point.Y});
    }

    std::vector<const AtlasRegion*> named;
    // Without a name an image couldn't be found again. They are sorted out before the count is
    // written, because ReadHint() reads exactly that many lines.
    for (const auto& region : regions_)
        if (!region->Image->GetName().IsNullOrEmpty()) named.push_back(region.get());
    if (named.size() < regions_.size()) Log::Info(u"GetHint : 名前が設定されてないイメージがあります");
    text += u'\n';
    add({static_cast<int32_t>(named.size())});
    for (const AtlasRegion* region : named) {
        text.append(u"\n").append(region->Image->GetFullName().View());
        // Images without room are written with -1 for both coordinates, which AddHintRegion()
        // accepts and LoadImageFromAtlas() passes over.
        add({region->Valid ? region->X : -1, region->Valid ? region->Y : -1, region->Width, region->Height,
             region->Image->GetAlphaType()});
    }
    return String(text);
}

// ---- What it is

Bytes ImageAtlas::GetPng(bool trim) const {
    if (trim) {
        int32_t width = 0, height = 0;
        for (const auto& region : regions_) {
            if (!region->Valid) continue;
            // The part reaches from the upper left corner to the farthest edges: 32 by 32 at (0,
            // 0) and 16 by 48 at (32, 0) give 48 by 48.
            width = std::max(width, region->X + region->Width);
            height = std::max(height, region->Y + region->Height);
        }
        try {
            host::Texture part(width, height);
            part.WriteBlock(0, 0, width, height, imgAtlas_->GetNativePixels(0, 0, width, height));
            return util::TeskelUtil::EncodeToPNG(part);
        } catch (const std::exception& error) {
            Log::Info(error);  // then it is written whole
        }
    }
    return util::TeskelUtil::EncodeToPNG(*imgAtlas_->GetImage());
}

ImageAtlas::AtlasInfo ImageAtlas::GetAtlasInfo() const {
    AtlasInfo info;
    info.totalPixels = imgAtlas_->GetWidth() * imgAtlas_->GetHeight();
    // Counts images without room too, so totalImages less atlasImages is the number that didn't
    // fit.
    info.totalImages = static_cast<int32_t>(regions_.size());
    for (const auto& region : regions_) {
        if (!region->Valid) continue;
        info.usedPixels += region->Width * region->Height;
        info.atlasImages++;
    }
    // Fragments are the listed spaces, such as those that RemoveAtlas() leaves behind.
    for (const auto& space : spaces_)
        info.fragmentPixels += space->Width * space->Height;
    return info;
}

}  // namespace tarnwick::velto::teskel::ui
