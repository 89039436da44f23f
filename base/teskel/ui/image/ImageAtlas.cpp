#include "base/teskel/ui/image/ImageAtlas.h"

#include <algorithm>
#include <new>
#include <utility>

#include "base/Finally.h"
#include "base/java/lang/JInteger.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/image/ImageAtlasManager.h"
#include "base/teskel/util/collections/ArrayUtil.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/diagnostics/TeskelUtil.h"

namespace tarnwick::velto::teskel::ui {

using java::lang::JInteger;
using util::ArrayUtil;
using util::Log;

namespace {

int32_t Side(int32_t wished) {
    constexpr int32_t kSmallest = 32;
    return std::max(Image::GetPowerOf2Value(wished), kSmallest);
}

// A pixel of height counts as much as a hundred of width: for sizes tall images come first, and for places
// those near the top.
int32_t SizeKey(int32_t width, int32_t height) {
    return width + 100 * height;
}

}  // namespace

// ---- Its life

std::unique_ptr<ImageAtlas> ImageAtlas::CreateImageAtlas(int32_t id, int32_t width, int32_t height,
                                                         Image::Format format, Image::Filter filter) {
    if (format == Image::Format::Default) format = Image::Format::ARGB32;
    std::unique_ptr<ImageAtlas> atlas(new ImageAtlas(id, Side(width), Side(height)));
    if (ImageAtlasManager::GetInstance().isAtlasLoading_) return atlas;
    atlas->imgAtlas_ = Image::CreateImage(atlas->width_, atlas->height_, format, filter);
    atlas->imgAtlas_->SetName(u"ImageAtlas" + String::Of(id));
    atlas->imgAtlas_->Clear(0);
    return atlas;
}

ImageAtlas::ImageAtlas(int32_t id, int32_t width, int32_t height)
    : id_(id),
      width_(width),
      height_(height),
      bspMap_(static_cast<size_t>(width / BSP_WIDTH) * static_cast<size_t>(height / BSP_HEIGHT)) {
    ResetHeightMap();
}

ImageAtlas::~ImageAtlas() {
    Reset();
}

void ImageAtlas::Dispose() {
    const IApplication* application = IApplication::GetCurrentApp();
    if (!application || !application->IsTermination()) Empty();
    hintRegions_.clear();
    Reset();
    if (imgAtlas_) imgAtlas_->Dispose();
    imgAtlas_ = nullptr;
    type_ = Types::Create;
}

// Images of a prepared atlas live on its picture alone, the others go on by themselves.
void ImageAtlas::Empty() {
    if (type_ == Types::Create) AtlasToImages();
}

void ImageAtlas::Reset() {
    while (!regions_.empty())
        Detach(*regions_.back());
    spaces_.clear();
    for (auto& cell : bspMap_)
        cell.clear();
    ResetHeightMap();
    for (auto& [key, region] : hintRegions_)
        if (region.X != -1) RegistBSP(region);
    std::copy_n(hintHeightMap_.begin(), std::min(hintHeightMap_.size(), heightMap_.size()),
                heightMap_.begin());
    change_ = false;
}

// Images that only the atlas still refers to are removed, and others can take their places.
void ImageAtlas::DropForgotten() {
    std::vector<Ref<Image>> forgotten;
    for (const auto& region : regions_)
        if (region->Image.Owner().use_count() == 1) forgotten.push_back(region->Image);
    for (const Ref<Image>& image : forgotten)
        RemoveAtlas(*image);
}

// The image forgets the region, and the atlas both.
void ImageAtlas::Detach(AtlasRegion& region) {
    const Ref<Image> image = region.Image;  // this may be the last reference to it
    image->atlasRegion_ = nullptr;
    std::erase_if(regions_, [&](const auto& each) { return each.get() == &region; });
}

void ImageAtlas::Apply() {
    reservedApply_ = false;
    imgAtlas_->Apply();
}

// ---- Images in and out

const AtlasRegion& ImageAtlas::ImageToAtlas(const Ref<Image>& image) {
    if (image->atlasRegion_ && image->atlasRegion_->Atlas == this) return *image->atlasRegion_;
    DropForgotten();
    image->GetAlphaType();  // as long as it has its own pixels
    AtlasRegion& region = *regions_.emplace_back(std::make_unique<AtlasRegion>());
    region.Atlas = this;
    region.Image = image;
    region.Width = image->GetWidth();
    region.Height = image->GetHeight();
    image->atlasRegion_ = &region;
    Pack(region);
    if (region.Valid) {
        reservedApply_ = true;
        if (!ImageAtlasManager::GetInstance().LockApply()) Apply();
    }
    return region;
}

void ImageAtlas::AtlasToImage(Image& image) {
    const AtlasRegion* region = image.GetAtlasRegion();
    if (region && region->Atlas == this && !image.image_ && !image.isDisposed_) {
        image.OwnPixels(region->Width, region->Height,
                        image.GetNativePixels(0, 0, region->Width, region->Height));
    }
    RemoveAtlas(image);
}

void ImageAtlas::AtlasToImages() {
    while (!regions_.empty()) {
        const Ref<Image> image = regions_.back()->Image;
        AtlasToImage(*image);
    }
}

void ImageAtlas::RemoveAtlas(Image& image) {
    AtlasRegion* region = image.atlasRegion_;
    image.imageAtlasId_ = -1;
    if (!region || region->Atlas != this) return;
    if (region->Valid) {
        UnregistBSP(*region);
        // A place that a hint has given stays as it is: the same image may come back, or be there twice.
        if (!region->Hint) {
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
    Detach(*region);
}

// ---- Places. The height map is a skyline seen from above: for each column the first free row.

void ImageAtlas::Pack(AtlasRegion& region) {
    constexpr int64_t kGoodFit = 5000;
    if (PackHint(region)) return;
    region.Valid = false;

    size_t best = spaces_.size();
    int64_t bestWaste = 0;
    for (size_t i = 0; i < spaces_.size(); i++) {
        const int64_t spareWidth = spaces_[i]->Width - region.Width;
        const int64_t spareHeight = spaces_[i]->Height - region.Height;
        if (spareWidth < 0 || spareHeight < 0) continue;
        const int64_t waste = spareWidth * spareHeight * 1001;
        if (best < spaces_.size() && waste >= bestWaste) continue;
        best = i;
        bestWaste = waste;
    }
    const bool hasSpace = best < spaces_.size();
    if (hasSpace && bestWaste < kGoodFit) {
        PackSpace(region, best);
    } else if (!PackSkyline(region) && hasSpace) {
        PackSpace(region, best);
    }
    if (region.Valid)
        RegistBSP(region);
    else if (!region.Pixels.empty() && !region.Image->image_)
        region.Image->OwnPixels(region.Width, region.Height, std::exchange(region.Pixels, {}));
    region.Pixels.clear();
    change_ = true;
}

bool ImageAtlas::PackHint(AtlasRegion& region) {
    const auto hint = hintRegions_.find(KeyOf(region.Image->GetFullName(), region.Width, region.Height));
    if (hint == hintRegions_.end()) return false;
    region.Hint = true;
    if (hint->second.X != -1) Place(region, hint->second.X, hint->second.Y);
    return true;
}

void ImageAtlas::PackSpace(AtlasRegion& region, size_t index) {
    const std::unique_ptr<AtlasRegion> space = std::move(spaces_[index]);
    spaces_.erase(spaces_.begin() + static_cast<ptrdiff_t>(index));
    UnregistBSP(*space);
    Place(region, space->X, space->Y);
}

bool ImageAtlas::PackSkyline(AtlasRegion& region) {
    const auto found = std::find_if(heightMap_.begin(), heightMap_.end(), [&](const HeightPoint& point) {
        return IsFree(point.X, point.Y, region.Width, region.Height);
    });
    if (found == heightMap_.end()) return false;
    Place(region, found->X, found->Y);
    for (HeightPoint& point : heightMap_)
        if (point.X >= region.X && point.X < region.X + region.Width)
            point.Y = region.Y + region.Height + MARGIN;
    ArrayUtil::QuickSort(heightMap_, [](const HeightPoint& a, const HeightPoint& b) {
        return int64_t{SizeKey(a.X, a.Y)} - SizeKey(b.X, b.Y);
    });
    return true;
}

bool ImageAtlas::IsFree(int32_t x, int32_t y, int32_t w, int32_t h) const {
    if (x + w - 1 >= imgAtlas_->GetWidth() || y + h - 1 >= imgAtlas_->GetHeight()) return false;
    const auto blocks = [&](const AtlasRegion* other) {
        return (other->Valid || other->Hint) && x - MARGIN < other->X + other->Width &&
               y - MARGIN < other->Y + other->Height && x + w + MARGIN > other->X &&
               y + h + MARGIN > other->Y;
    };
    const Cells cells = GetBspRect(x, y, w, h);
    for (int32_t row = cells.top; row <= cells.bottom; row++) {
        for (int32_t column = cells.left; column <= cells.right; column++) {
            const auto& cell = bspMap_[static_cast<size_t>(row * (width_ / BSP_WIDTH) + column)];
            if (std::any_of(cell.begin(), cell.end(), blocks)) return false;
        }
    }
    return true;
}

// The pixels move from the image to the atlas.
void ImageAtlas::Place(AtlasRegion& region, int32_t x, int32_t y) {
    Image& image = *region.Image;
    if (region.Pixels.empty()) region.Pixels = image.GetNativePixels(0, 0, region.Width, region.Height);
    imgAtlas_->SetNativePixels(x, y, region.Width, region.Height, region.Pixels);
    region.X = x;
    region.Y = y;
    region.Valid = true;
    region.Pixels.clear();
    image.Release();
}

void ImageAtlas::ResetHeightMap() {
    heightMap_.assign(static_cast<size_t>(width_), {});
    for (size_t i = 0; i < heightMap_.size(); i++)
        heightMap_[i].X = static_cast<int32_t>(i);
}

void ImageAtlas::RaiseHeightMap() {
    int32_t lowest = 0;
    for (const HeightPoint& point : heightMap_)
        lowest = std::max(lowest, point.Y);
    ResetHeightMap();
    for (HeightPoint& point : heightMap_)
        point.Y = lowest;
}

void ImageAtlas::SortForAtlas(std::vector<Ref<Image>>& images) {
    const auto key = [](const Ref<Image>& image) {
        return image && image->ImageAtlasId() != -1 ? SizeKey(image->GetWidth(), image->GetHeight()) : 0;
    };
    std::stable_sort(images.begin(), images.end(),
                     [&](const Ref<Image>& a, const Ref<Image>& b) { return key(a) > key(b); });
}

void ImageAtlas::Compaction() {
    if (!change_ || type_ == Types::Load) return;  // a prepared one also holds what nobody uses just now
    const Finally end([this] {
        for (const auto& region : regions_)
            region->Pixels.clear();
        imgAtlas_->Apply();
    });
    try {
        for (const auto& region : regions_)
            region->Pixels = region->Image->GetNativePixels(0, 0, region->Width, region->Height);
    } catch (const std::bad_alloc&) {
        Log::Info(u"ImageAtlas.Compaction : OutOfMemory");
        return;
    }

    std::vector<AtlasRegion*> regions;
    for (const auto& region : regions_) {
        region->Valid = false;
        regions.push_back(region.get());
    }
    std::stable_sort(regions.begin(), regions.end(), [](const AtlasRegion* a, const AtlasRegion* b) {
        return SizeKey(a->Width, a->Height) > SizeKey(b->Width, b->Height);
    });
    ResetHeightMap();
    spaces_.clear();
    for (auto& cell : bspMap_)
        cell.clear();
    for (auto& [key, region] : hintRegions_)
        if (region.X != -1) RegistBSP(region);
    imgAtlas_->Clear(0);

    for (AtlasRegion* region : regions)
        Pack(*region);
    if (std::any_of(regions.begin(), regions.end(), [](const AtlasRegion* region) { return !region->Valid; }))
        RaiseHeightMap();
    for (AtlasRegion* region : regions)
        if (!region->Valid) Pack(*region);
    change_ = false;
}

// ---- The grid. A region stands in every cell where it could be in the way of another.

ImageAtlas::Cells ImageAtlas::GetBspRect(int32_t x, int32_t y, int32_t w, int32_t h) const {
    return {std::max((x - MARGIN) / BSP_WIDTH, 0), std::max((y - MARGIN) / BSP_HEIGHT, 0),
            std::min((x + w + BSP_WIDTH) / BSP_WIDTH, width_ / BSP_WIDTH - 1),
            std::min((y + h + BSP_HEIGHT) / BSP_HEIGHT, height_ / BSP_HEIGHT - 1)};
}

template <class Action>
void ImageAtlas::ForCells(const AtlasRegion& region, Action action) {
    const Cells cells = GetBspRect(region.X, region.Y, region.Width, region.Height);
    for (int32_t row = cells.top; row <= cells.bottom; row++)
        for (int32_t column = cells.left; column <= cells.right; column++)
            action(bspMap_[static_cast<size_t>(row * (width_ / BSP_WIDTH) + column)]);
}

void ImageAtlas::RegistBSP(AtlasRegion& region) {
    ForCells(region, [&](auto& cell) { cell.push_back(&region); });
}

void ImageAtlas::UnregistBSP(AtlasRegion& region) {
    ForCells(region, [&](auto& cell) { std::erase(cell, &region); });
}

// ---- Hints

void ImageAtlas::Load(const Ref<Image>& image, const String& hint, const std::vector<String>& excludeFiles) {
    Empty();
    if (imgAtlas_) imgAtlas_->Dispose();
    imgAtlas_ = image;
    imgAtlas_->SetName(u"ImageAtlas" + String::Of(id_));
    type_ = Types::Load;
    SetHint(hint, excludeFiles);
    change_ = reservedApply_ = false;
}

Ref<Image> ImageAtlas::LoadImageFromAtlas(const String& file, const Bytes& data) {
    if (type_ != Types::Load) return nullptr;
    const Image::AreaSize size = Image::GetAreaSize(data);
    const auto hint = hintRegions_.find(KeyOf(file, size.Width, size.Height));
    if (hint == hintRegions_.end() || hint->second.X == -1) return nullptr;

    DropForgotten();
    const Ref<Image> image = New<Image>();
    AtlasRegion& region = *regions_.emplace_back(std::make_unique<AtlasRegion>(hint->second));
    region.Image = image;
    region.Valid = true;
    image->SetName(file);
    image->SetAlphaType(region.AlphaType);
    image->width_ = region.Width;
    image->height_ = region.Height;
    image->atlasRegion_ = &region;
    image->imageAtlasId_ = id_;
    return image;
}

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
        hintRegions_.clear();
        hintHeightMap_.clear();
    }
    Reset();
}

void ImageAtlas::ReadHint(const String& text, const std::vector<String>& excludeFiles) {
    const std::vector<String> lines = text.Split(u'\n');
    size_t next = 0;
    const auto line = [&]() -> const String& {
        if (next >= lines.size()) throw FormatException(u"the hint ends early");
        return lines[next++];
    };
    const auto isExcluded = [&](const String& name) {
        return std::any_of(excludeFiles.begin(), excludeFiles.end(), [&](const String& each) {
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
        if (!isExcluded(name) && !isExcluded(name.Substring(folder + 1))) AddHintRegion(fields);
    }
}

void ImageAtlas::AddHintRegion(const std::vector<String>& fields) {
    const auto number = [&](size_t field) {
        return field < fields.size() ? JInteger::ParseInt(fields[field]) : 0;
    };
    AtlasRegion region{this, nullptr, number(1), number(2), number(3), number(4), false, true, number(5), {}};
    const bool isInside = region.X >= 0 && region.Y >= 0 && region.Width >= 0 && region.Height >= 0 &&
                          region.Width <= imgAtlas_->GetWidth() - region.X &&
                          region.Height <= imgAtlas_->GetHeight() - region.Y;
    if (region.X != -1 && !isInside) throw FormatException(fields[0] + u" lies outside of the atlas");
    hintRegions_.insert_or_assign(KeyOf(fields[0], region.Width, region.Height), std::move(region));
}

String ImageAtlas::GetHint() const {
    std::u16string text;
    const auto add = [&](std::initializer_list<int32_t> numbers) {
        for (const int32_t number : numbers)
            text.append(text.empty() || text.back() == u'\n' ? u"" : u",").append(String::Of(number).View());
    };
    add({static_cast<int32_t>(heightMap_.size())});
    for (const HeightPoint& point : heightMap_) {
        text += u'\n';
        add({point.X, point.Y});
    }

    std::vector<const AtlasRegion*> named;
    for (const auto& region : regions_)
        if (!region->Image->GetName().IsNullOrEmpty()) named.push_back(region.get());
    if (named.size() < regions_.size()) Log::Info(u"GetHint : 名前が設定されてないイメージがあります");
    text += u'\n';
    add({static_cast<int32_t>(named.size())});
    for (const AtlasRegion* region : named) {
        text.append(u"\n").append(region->Image->GetFullName().View());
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
    info.totalImages = static_cast<int32_t>(regions_.size());
    for (const auto& region : regions_) {
        if (!region->Valid) continue;
        info.usedPixels += region->Width * region->Height;
        info.atlasImages++;
    }
    for (const auto& space : spaces_)
        info.fragmentPixels += space->Width * space->Height;
    return info;
}

}  // namespace tarnwick::velto::teskel::ui
