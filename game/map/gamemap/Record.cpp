// What the airport adds to its map's record in a save. Land, walls, gates and routes follow from the chips.
#include <algorithm>

#include "framework/map/Records.h"
#include "framework/map/data/MapFolder.h"
#include "game/game/Human.h"
#include "game/map/GameMap.h"

namespace tarnwick::map {
namespace {

using velto::framework::map::CheckRecord;
using velto::framework::map::WriteCount;

constexpr int32_t kLeastRunwayBytes = 85, kLocationBytes = 12, kMarkerBytes = 32, kRememberedBytes = 16;

void WriteList(OutputStream& stream, const auto& list, const auto& write) {
    WriteCount(stream, list.size());
    std::ranges::for_each(list, write);
}

auto ReadList(InputStream& stream, int32_t bytesEach, const auto& read) {
    std::vector<decltype(read())> list;
    std::generate_n(std::back_inserter(list), StreamUtil::ReadCount(stream, bytesEach), read);
    return list;
}

void WriteMarker(OutputStream& stream, const EntryPointData& marker) {
    StreamUtil::WriteInt(stream, marker.modelId_);
    StreamUtil::WriteLocation(stream, marker.loc_);
    StreamUtil::WriteLocation(stream, marker.loc2_);
    StreamUtil::WriteInt(stream, marker.dir_);
}

Ref<EntryPointData> ReadMarker(InputStream& stream, const GameMap& map) {
    const auto marker = New<EntryPointData>();
    marker->modelId_ = StreamUtil::ReadInt(stream);
    marker->loc_ = StreamUtil::ReadLocation(stream);
    marker->loc2_ = StreamUtil::ReadLocation(stream);
    marker->dir_ = StreamUtil::ReadInt(stream);
    CheckRecord(
        map.CheckDataRange(marker->loc_.Xi, marker->loc_.Yi) && marker->dir_ >= 0 && marker->dir_ < Dir::END,
        u"an entry point");
    return marker;
}

GameMap::RememberedChip ReadRemembered(InputStream& stream) {
    const auto next = [&] { return StreamUtil::ReadInt(stream); };
    return {next(), next(), next(), next()};
}

}  // namespace

void GameMap::OnSerialize(OutputStream& stream) const {
    WriteList(stream, runways_, [&](const auto& runway) { runway->Serialize(stream); });
    for (const Ref<RunWay>& runway : runwayMap_) {
        const auto found = runway ? std::ranges::find(runways_, runway) : runways_.end();
        StreamUtil::WriteInt(stream,
                             found == runways_.end() ? -1 : static_cast<int32_t>(found - runways_.begin()));
    }
    WriteList(stream, entranceGatePoints_,
              [&](const auto& cell) { StreamUtil::WriteLocation(stream, cell); });
    for (const auto& markers : entryPointData_)
        WriteList(stream, markers, [&](const auto& marker) { WriteMarker(stream, *marker); });
    StreamUtil::WriteBoolean(stream, firstSetup_);
    StreamUtil::WriteInt(stream, initialLandSpace_.Width);
    StreamUtil::WriteInt(stream, initialLandSpace_.Height);
    WriteList(stream, vehicles_, [&](const auto& vehicle) { StreamUtil::WriteLong(stream, vehicle->Id()); });
    WriteList(stream, mapchipRecord_, [&](const RememberedChip& chip) {
        for (const int32_t number : {chip.Xi, chip.Yi, chip.ModelId, chip.Frame})
            StreamUtil::WriteInt(stream, number);
    });
}

void GameMap::OnDeserialize(InputStream& stream) {
    runways_ = ReadList(stream, kLeastRunwayBytes, [&] {
        const auto runway = New<RunWay>(*this);
        runway->Deserialize(stream);
        return runway;
    });
    for (Ref<RunWay>& runway : runwayMap_) {
        const int32_t index = StreamUtil::ReadInt(stream);
        CheckRecord(index >= -1 && index < std::ssize(runways_), u"the runway of a cell");
        runway = index == -1 ? nullptr : runways_[index];
    }
    entranceGatePoints_ = ReadList(stream, kLocationBytes, [&] { return StreamUtil::ReadLocation(stream); });
    for (auto& markers : entryPointData_) {
        markers = ReadList(stream, kMarkerBytes, [&] { return ReadMarker(stream, *this); });
        // Each pair of markers becomes a route, so a damaged count would take for ever.
        CheckRecord(std::ssize(markers) <= 2 * (Width() + Height()), u"more entry points than edge");
    }
    firstSetup_ = StreamUtil::ReadBoolean(stream);
    initialLandSpace_.Width = StreamUtil::ReadInt(stream);
    initialLandSpace_.Height = StreamUtil::ReadInt(stream);

    // The set-up, which empties the list, has asked for its turn before this.
    const auto ids = ReadList(stream, sizeof(int64_t), [&] { return StreamUtil::ReadLong(stream); });
    StreamUtil::AddFinalDeserialize([map = RefTo(this), ids] {
        for (const int64_t id : ids) {
            if (const auto vehicle = As<game::Human>(map->GetObject(id))) map->vehicles_.push_back(vehicle);
        }
    });
    mapchipRecord_ = ReadList(stream, kRememberedBytes, [&] { return ReadRemembered(stream); });
    std::erase_if(mapchipRecord_, [&](const auto& chip) { return !Folder().HasModel(chip.ModelId); });
}

}  // namespace tarnwick::map
