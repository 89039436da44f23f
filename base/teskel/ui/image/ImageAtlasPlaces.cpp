// How an atlas finds a place for each image.
#include <algorithm>
#include <new>
#include <utility>

#include "base/Finally.h"
#include "base/teskel/ui/image/ImageAtlas.h"
#include "base/teskel/util/collections/ArrayUtil.h"
#include "base/teskel/util/diagnostics/Log.h"

namespace tarnwick::velto::teskel::ui {

using util::ArrayUtil;
using util::Log;

namespace {

// A pixel of height counts as much as a hundred of width: for sizes tall images come first, and for places
// those near the top.
int32_t SizeKey(int32_t width, int32_t height) {
    // 64 by 32 gives 3264 and 32 by 64 gives 6432, so the second is placed first.
    return width + 100 * height;
}

}  // namespace

// The height map is a skyline seen from above: for each column the first free row.

void ImageAtlas::Pack(AtlasRegion& region) {
    constexpr int64_t kGoodFit = 5000;
    if (PackHint(region)) return;
    region.Valid = false;

    // An index equal to the size means that no space fits.
    size_t best = spaces_.size();
    int64_t bestWaste = 0;
    for (size_t i = 0; i < spaces_.size(); i++) {
        const int64_t spareWidth = spaces_[i]->Width - region.Width;
        const int64_t spareHeight = spaces_[i]->Height - region.Height;
        if (spareWidth < 0 || spareHeight < 0) continue;
        // The waste is 0 as soon as one side fits exactly, however long the other is. With the
        // factor, only products up to 4 stay below kGoodFit: 4 gives 4004, 5 gives 5005.
        const int64_t waste = spareWidth * spareHeight * 1001;
        if (best < spaces_.size() && waste >= bestWaste) continue;
        best = i;
        bestWaste = waste;
    }
    const bool hasSpace = best < spaces_.size();
    // A nearly exact space is used at once. A looser one is kept back until the skyline has no
    // room, since PackSpace uses up the whole space and returns no remainder.
    if (hasSpace && bestWaste < kGoodFit) {
        PackSpace(region, best);
    } else if (!PackSkyline(region) && hasSpace) {
        PackSpace(region, best);
    }
    // Without a place, pixels that were taken out beforehand go back to an image that has no
    // texture of its own; otherwise clearing them below would lose them.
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
    // X is -1 when the hint names the image but gives no place. The result is still true, so that
    // Pack doesn't look for another one. Pack then skips RegistBSP too, as FreePlaces enters the
    // hint's own region in the grid.
    if (hint->second.X != -1) Place(region, hint->second.X, hint->second.Y);
    return true;
}

void ImageAtlas::PackSpace(AtlasRegion& region, size_t index) {
    // Taken out of the list first, so that it lives until its position has been read. The grid
    // must forget it before it is destroyed at the return.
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
    // An image of 30 by 20 at 0, 0 sets columns 0 to 29 to row 21. Column 30 stays at row 0 but is
    // blocked by the margin, so the next image can start at column 31.
    for (HeightPoint& point : heightMap_)
        if (point.X >= region.X && point.X < region.X + region.Width)
            point.Y = region.Y + region.Height + MARGIN;
    // find_if takes the first point that is free, so the order of the list decides which place is
    // preferred.
    ArrayUtil::QuickSort(heightMap_, [](const HeightPoint& a, const HeightPoint& b) {
        return int64_t{SizeKey(a.X, a.Y)} - SizeKey(b.X, b.Y);
    });
    return true;
}

bool ImageAtlas::IsFree(int32_t x, int32_t y, int32_t w, int32_t h) const {
    if (x + w - 1 >= imgAtlas_->GetWidth() || y + h - 1 >= imgAtlas_->GetHeight()) return false;
    const auto blocks = [&](const AtlasRegion* other) {
        // Hinted regions block even while their image is not there, which keeps the place for it.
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
    // Compaction has filled these already, because the atlas is cleared before it gets here.
    // Otherwise they have to be read before the image is released below.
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

// All but those that a hint has given.
void ImageAtlas::FreePlaces() {
    ResetHeightMap();
    spaces_.clear();
    for (auto& cell : bspMap_)
        cell.clear();
    // These go back into the grid before anything is packed, so that no other image takes their
    // places.
    for (auto& [key, region] : hintRegions_)
        if (region.X != -1) RegistBSP(region);
}

void ImageAtlas::RaiseHeightMap() {
    int32_t lowest = 0;
    for (const HeightPoint& point : heightMap_)
        lowest = std::max(lowest, point.Y);
    // A wide image may fit at no column's own row. In an atlas 64 wide, with 30 by 20 at column 0
    // and 30 by 50 at column 31, one 60 wide can start only at columns 0 to 4, where row 21 is
    // blocked by the taller neighbour. With all columns at row 51 it fits, if there is height
    // left. The reset also puts the columns back in order.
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
    // Stands before the reading, so that pixels already read are let go when memory runs out.
    const Finally end([this] {
        for (const auto& region : regions_)
            region->Pixels.clear();
        imgAtlas_->Apply();
    });
    try {
        // All are read before the atlas is cleared, since placed images have their pixels only
        // there.
        for (const auto& region : regions_)
            region->Pixels = region->Image->GetNativePixels(0, 0, region->Width, region->Height);
    } catch (const std::bad_alloc&) {
        Log::Info(u"ImageAtlas.Compaction : OutOfMemory");
        // Nothing has been moved yet, and change_ is still set, so a later call tries again.
        return;
    }

    std::vector<AtlasRegion*> regions;
    for (const auto& region : regions_) {
        region->Valid = false;
        regions.push_back(region.get());
    }
    // Sorts a list of pointers, so that regions_ itself stays in order of age.
    std::stable_sort(regions.begin(), regions.end(), [](const AtlasRegion* a, const AtlasRegion* b) {
        return SizeKey(a->Width, a->Height) > SizeKey(b->Width, b->Height);
    });
    FreePlaces();
    imgAtlas_->Clear(0);

    for (AtlasRegion* region : regions)
        Pack(*region);
    if (std::any_of(regions.begin(), regions.end(), [](const AtlasRegion* region) { return !region->Valid; }))
        RaiseHeightMap();
    // The second round, below everything that the first one placed.
    for (AtlasRegion* region : regions)
        if (!region->Valid) Pack(*region);
    // Has to come last, as Pack sets it.
    change_ = false;
}

// ---- The grid. A region stands in every cell where it could be in the way of another.

ImageAtlas::Cells ImageAtlas::GetBspRect(int32_t x, int32_t y, int32_t w, int32_t h) const {
    // Reaches a little further than the region, for the margin: x 40 and w 30 give columns 1 to 3.
    // The limits keep it inside the grid at the edges.
    return {std::max((x - MARGIN) / BSP_WIDTH, 0), std::max((y - MARGIN) / BSP_HEIGHT, 0),
            std::min((x + w + BSP_WIDTH) / BSP_WIDTH, width_ / BSP_WIDTH - 1),
            std::min((y + h + BSP_HEIGHT) / BSP_HEIGHT, height_ / BSP_HEIGHT - 1)};
}

template <class Action>
void ImageAtlas::ForCells(const AtlasRegion& region, Action action) {
    // The cells follow from the position and size, so these must not change between RegistBSP and
    // UnregistBSP, or pointers stay behind in the old cells.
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

}  // namespace tarnwick::velto::teskel::ui
