// The facilities that stand on the border of the airport and open it: entrances and car parks towards the
// street, the pier towards the sea. Below the player's land lie a row of fence, two of pavement, the second
// with the lamps, and the road.
#include <algorithm>

#include "game/S.h"
#include "game/data/facilities/ChipModel.h"
#include "game/map/GameMap.h"
#include "game/ui/HotelTime.h"

namespace tarnwick::map {
namespace {

using data::ChipModel;
using main::GameCalender;

// Opens the border of the airport and closes it again. Entrances and car parks are changed first,
// and then AdjustPortFence corrects the fence under and beside them, since it reads the right
// frame from the row above the fence. Street lights and street fence that are in the way go into
// mapchipRecord_ through PushRecord and come back through PopRecord when the opening is removed.
// The pier only takes away port fence, and PierFinishTime sets when its construction ends.
enum FenceFrame : int32_t { kNoFence = -1, kWholeFence, kFenceBegins, kFenceEnds };
enum PavementFrame : int32_t { kPlainPavement, kDriveBegins, kDrive, kDriveEnds };

void Clear(GameMap& map, const Rect& area, std::initializer_list<int32_t> models) {
    for (const auto [x, y] : CellsOf(area)) {
        if (std::ranges::count(models, map.ModelAt(x, y)) > 0) map.Destruct(map.GetMapchip(x, y));
    }
}

void PutAwayFurniture(GameMap& map, int32_t xi, int32_t yi) {
    const int32_t modelId = map.ModelAt(xi, yi);
    if (modelId != ChipModel::ID_STREET_LIGHT && modelId != ChipModel::ID_STREET_FENCE) return;
    MapChip& chip = map.GetMapchip(xi, yi);
    // Recorded before Destruct, while the chip still has its frame.
    map.PushRecord(xi, yi, modelId, chip.Frame());
    map.Destruct(chip);
}

void PutBackFurniture(GameMap& map, int32_t xi, int32_t yi) {
    int32_t modelId, frame;
    if (map.PopRecord(xi, yi, modelId, frame)) map.BuildAtOnce(modelId, xi, yi, frame);
}

// If floor was laid there, walls would come to the cells around it, and something of the player's might have
// to make room.
bool HasRoomForFloor(const GameMap& map, int32_t xi, int32_t yi) {
    for (const auto [x, y] : CellsOf(Grown({xi, yi, 1, 1}, 1))) {
        // Neighbours off the map or outside the lot don't stand in the way, which is why the cell
        // itself is checked against the map at the end.
        if (!map.CheckDataRange(x, y) || !map.CheckLot(x, y)) continue;
        const ChipModel* model = map.GetMapchip(x, y).Model();
        if (map.runwayMap_[y][x] || !model) return false;
        if (model->id_ != ChipModel::ID_WALL && model->id_ != ChipModel::ID_GRASS && model->wall_ == -1)
            return false;
    }
    return map.CheckDataRange(xi, yi);
}

// At three in the morning, when nobody watches, and at least twelve hours from now.
int64_t PierFinishTime(int64_t now) {
    constexpr int32_t kHour = 3;
    const GameCalender earliest(now + 12 * GameCalender::TIME_HOUR);
    // Started at 14:00, earliest is 2:00 and the pier is done at 3:00, thirteen hours later.
    // Started at 10:00, earliest is 22:00; three o'clock is over by then, so TIME_MONTH is added.
    return earliest.At(kHour) + (earliest.Hour() > kHour ? GameCalender::TIME_MONTH : 0);
}

}  // namespace

// ---- Entrances

MapChip& GameMap::BuildEntrance(const ChipModel& model, int32_t frame, const Location& loc) {
    const Batch batch(*this);
    const Rect site = Footprint(loc.Xi, loc.Yi, model.GetSize(frame));
    MapChip& entrance = Build(model.id_, loc.Xi, loc.Yi, frame);
    for (int32_t x = site.X; x < site.Right(); x++) {
        // Up to two rows of floor lead inwards. The first row without room ends the column, so the
        // second isn't tried without the first.
        for (int32_t y = loc.Yi - 1; y >= loc.Yi - 2 && HasRoomForFloor(*this, x, y); y--) {
            Clear(*this, {x, y, 1, 1}, {ChipModel::ID_WALL});
            if (ModelAt(x, y) == ChipModel::ID_GRASS) Build(ChipModel::ID_FLOOR, x, y);
        }
    }
    // One cell more on either side, because the fence beside the opening may need an end piece.
    for (int32_t x = site.X - 1; x <= site.Right(); x++)
        AdjustPortFence(x, site.Bottom());
    for (int32_t x = site.X; x < site.Right(); x++) {
        for (int32_t y = site.Bottom(); y < site.Bottom() + 3; y++)
            PutAwayFurniture(*this, x, y);
    }
    return entrance;
}

void GameMap::DestructEntrance(MapChip& chip) {
    const Batch batch(*this);
    const VfBuilding& entrance = *chip.VfMapChip::Building();
    // Copied before Destruct, because the steps below need the place after the building is gone.
    const Rect site = entrance.GetFootprint();
    Destruct(entrance.Mapchip());
    for (const auto [x, y] : CellsOf(site))
        Reshape(GetMapchip(x, y), ChipModel::ID_GRASS, 0);
    AdjustPortFence(site.X - 1, site.Bottom());
    AdjustPortFence(site.Right(), site.Bottom());
    for (int32_t x = site.X; x < site.Right(); x++) {
        AdjustPortFence(x, site.Bottom());
        PutBackFurniture(*this, x, site.Bottom() + 2);
    }
}

// ---- Car parks. Their last row is that of the fence.

MapChip& GameMap::BuildParking(const ChipModel& model, int32_t frame, const Location& loc) {
    const Batch batch(*this);
    const Rect site = Footprint(loc.Xi, loc.Yi, model.GetSize(frame));
    Clear(*this, site, {ChipModel::ID_WALL});
    Clear(*this, Grown(site, 1), {ChipModel::ID_WALL, ChipModel::ID_FENCE, ChipModel::ID_FLOOR});
    MapChip& parking = Build(model.id_, loc.Xi, loc.Yi, frame);
    // The clearing took the fence on both sides as well; where pavement is left, this builds it
    // anew with the frame that fits the car park.
    AdjustPortFence(site.X - 1, loc.Yi);
    AdjustPortFence(site.Right(), loc.Yi);
    for (int32_t x = site.X; x < site.Right(); x++) {
        // A car park on columns 10 to 12 gets the frames 1, 2 and 3. With a single column the
        // first test wins, and it gets kDriveBegins.
        const int32_t drive = x == site.X ? kDriveBegins : x == loc.Xi ? kDriveEnds : kDrive;
        for (int32_t y = site.Bottom(); y < site.Bottom() + 2; y++) {
            PutAwayFurniture(*this, x, y);
            if (ModelAt(x, y) == ChipModel::ID_SIDEWAY)
                Reshape(GetMapchip(x, y), ChipModel::ID_SIDEWAY, drive);
        }
    }
    return parking;
}

void GameMap::DestructParking(MapChip& chip) {
    const Batch batch(*this);
    const VfBuilding& parking = *chip.VfMapChip::Building();
    const Rect site = parking.GetFootprint();
    const int32_t fenceRow = parking.yi_;
    Destruct(parking.Mapchip());
    AdjustPortFence(site.X - 1, fenceRow);
    AdjustPortFence(site.Right(), fenceRow);
    for (int32_t x = site.X; x < site.Right(); x++)
        AdjustPortFence(x, fenceRow);
    for (const auto [x, y] : CellsOf(Overlap({site.X, site.Bottom(), site.Width, 2}, Bounds()))) {
        Reshape(GetMapchip(x, y), ChipModel::ID_SIDEWAY, kPlainPavement);
        // The lower of the two rows of pavement. The furniture comes back after Reshape, which
        // would otherwise turn it into pavement.
        if (y == fenceRow + 2) PutBackFurniture(*this, x, y);
    }
}

// ---- The pier

MapChip* GameMap::BuildPier() {
    const Batch batch(*this);
    const auto stairs = std::ranges::find_if(Mapchips(), [](const VfMapChip* chip) {
        return chip->ModelId() == ChipModel::ID_STAIRS && chip->Frame() == 0;
    });
    if (stairs == Mapchips().end()) return nullptr;

    // The stairs fix the place: the sea wall is the next column, and the pier's last row is one
    // below them.
    const int32_t seaWall = (*stairs)->Xi() + 1, lastRow = (*stairs)->Yi() + 1;
    for (int32_t row = 0; row < ChipModel::Get(ChipModel::ID_PIER).GetSize(0).Height; row++)
        Clear(*this, {seaWall, lastRow - row, 1, 1}, {ChipModel::ID_PORT_FENCE});
    if (ModelAt(seaWall + 1, lastRow) != ChipModel::ID_SEA) return nullptr;

    VfMapChip& pier = Build(ChipModel::ID_PIER, seaWall + 1, lastRow);
    const int64_t now = ui::HotelTime::Time();
    S::SetBuildPierTime(now);
    // This is a duration, not a point in time. It is measured from the same now that S stores, so
    // both lead to the same end.
    pier.Building()->SetWorkingTimeMax(PierFinishTime(now) - now);
    return &static_cast<MapChip&>(pier);
}

// ---- The fence

int32_t GameMap::GetAdjustPortFence(int32_t xi, int32_t yi) const {
    const auto isParking = [&](int32_t x) { return ModelAt(x, yi - 1) == ChipModel::ID_PARKING; };
    const auto opens = [&](int32_t x) {
        return isParking(x) || ModelAt(x, yi - 1) == ChipModel::ID_ENTRANCE;
    };
    if (opens(xi)) return kNoFence;
    // Has to come before the next line, which would leave the gap open. A single cell between two
    // car parks keeps a whole fence; between an entrance and another opening it gets none.
    if (isParking(xi - 1) && isParking(xi + 1)) return kWholeFence;
    if (opens(xi - 1)) return opens(xi + 1) ? kNoFence : kFenceBegins;
    // With only an entrance on columns 5 and 6, column 4 gets kFenceEnds and column 7
    // kFenceBegins.
    return opens(xi + 1) ? kFenceEnds : kWholeFence;
}

void GameMap::AdjustPortFence(int32_t xi, int32_t yi) {
    const int32_t modelId = ModelAt(xi, yi), frame = GetAdjustPortFence(xi, yi);
    if (modelId == ChipModel::ID_SIDEWAY && frame != kNoFence)
        BuildAtOnce(ChipModel::ID_FENCE, xi, yi, frame);
    // A fence built just above has the right frame already; modelId still says pavement, so it
    // returns here.
    if (modelId != ChipModel::ID_FENCE) return;
    MapChip& fence = GetMapchip(xi, yi);
    if (frame == kNoFence) {
        Destruct(fence);
    } else if (frame != fence.Frame()) {
        Reshape(fence, ChipModel::ID_FENCE, frame);
    }
}

// ---- What had to make room

void GameMap::PushRecord(int32_t xi, int32_t yi, int32_t modelId, int32_t frame) {
    mapchipRecord_.push_back({xi, yi, modelId, frame});
}

// Hands each record out once, the oldest first if a cell has several. Without a record, modelId is
// -1 and frame 0.
bool GameMap::PopRecord(int32_t xi, int32_t yi, int32_t& modelId, int32_t& frame) {
    const auto found = std::ranges::find_if(
        mapchipRecord_, [&](const RememberedChip& chip) { return chip.Xi == xi && chip.Yi == yi; });
    const bool known = found != mapchipRecord_.end();
    modelId = known ? found->ModelId : -1;
    frame = known ? found->Frame : 0;
    if (known) mapchipRecord_.erase(found);
    return known;
}

}  // namespace tarnwick::map
