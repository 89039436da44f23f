// What the airport adds to its map's record in a save. Land, walls, gates and routes follow from the chips.
#include <algorithm>

#include "framework/map/data/MapFolder.h"
#include "game/game/Fields.h"
#include "game/game/Human.h"
#include "game/map/GameMap.h"

namespace tarnwick::map {
namespace {

using game::saved::Fields;

constexpr int32_t kLeastRunwayBytes = 85, kLocationBytes = 12, kMarkerBytes = 32, kRememberedBytes = 16;

void VisitMarker(Fields& fields, const GameMap& map, Ref<EntryPointData>& marker) {
    if (fields.AreRead()) marker = New<EntryPointData>();
    fields(marker->modelId_, marker->loc_, marker->loc2_, marker->dir_);
    fields.Require(
        map.CheckDataRange(marker->loc_.Xi, marker->loc_.Yi) && marker->dir_ >= 0 && marker->dir_ < Dir::END,
        u"an entry point");
}

// The cars on the road. The set-up empties this list, but it runs before: its task for the end of the load
// was added first.
void VisitVehicles(Fields& fields, GameMap& map) {
    std::vector<int64_t> ids;
    for (const Ref<game::Human>& vehicle : map.vehicles_)
        ids.push_back(vehicle->Id());
    fields(ids);
    fields.WhenLoaded([&map, ids] {
        for (const int64_t id : ids) {
            if (const auto vehicle = As<game::Human>(map.GetObject(id))) map.vehicles_.push_back(vehicle);
        }
    });
}

void Describe(Fields& fields, GameMap& map, bool& firstSetup) {
    fields.List(map.runways_, kLeastRunwayBytes, [&](Ref<RunWay>& runway) {
        if (fields.AreRead()) runway = New<RunWay>(map);
        fields(*runway);
    });
    for (Ref<RunWay>& runway : map.runwayMap_) {
        int32_t index = game::saved::IndexIn(map.runways_, runway);
        fields(index);
        if (fields.AreRead()) runway = game::saved::EntryOf(map.runways_, index);
    }
    fields.List(map.entranceGatePoints_, kLocationBytes, [&](Location& cell) { fields(cell); });
    for (auto& markers : map.entryPointData_) {
        fields.List(markers, kMarkerBytes,
                    [&](Ref<EntryPointData>& marker) { VisitMarker(fields, map, marker); });
        // Every pair of markers becomes a route, so with a wrong count from a damaged save this would never
        // end.
        fields.Require(std::ssize(markers) <= 2 * (map.Width() + map.Height()),
                       u"more entry points than edge");
    }
    fields(firstSetup, map.initialLandSpace_.Width, map.initialLandSpace_.Height);
    VisitVehicles(fields, map);
    fields.List(map.mapchipRecord_, kRememberedBytes,
                [&](GameMap::RememberedChip& chip) { fields(chip.Xi, chip.Yi, chip.ModelId, chip.Frame); });
}

}  // namespace

void GameMap::OnSerialize(OutputStream& stream) const {
    Fields fields(stream);
    auto& self = const_cast<GameMap&>(*this);  // writing doesn't change it
    Describe(fields, self, self.firstSetup_);
}

void GameMap::OnDeserialize(InputStream& stream) {
    Fields fields(stream, RefTo(this));
    Describe(fields, *this, firstSetup_);
    std::erase_if(mapchipRecord_, [&](const auto& chip) { return !Folder().HasModel(chip.ModelId); });
}

}  // namespace tarnwick::map
