// A map in a saved game: its chips, buildings, doors and lot. All else comes from the archive or is worked
// out.
#include "base/Finally.h"
#include "base/teskel/util/pack/JarInflater.h"
#include "framework/map/Door.h"
#include "framework/map/Records.h"
#include "framework/map/VfBuilding.h"
#include "framework/map/VfFloor.h"
#include "framework/map/VfMap.h"
#include "framework/map/data/MapFolder.h"

namespace tarnwick::velto::framework::map {
namespace {

constexpr int32_t kVersionWithDoors = 1;
constexpr int32_t kLeastDoorBytes = 100, kLeastBuildingBytes = 40;

void WriteEach(OutputStream& stream, const auto& list) {
    WriteCount(stream, list.size());
    for (const auto& entry : list)
        entry->Serialize(stream);
}

void WriteIndexes(OutputStream& stream, const VfMap& map, const VfMap::Buildings& list) {
    WriteCount(stream, list.size());
    for (const auto& building : list)
        StreamUtil::WriteInt(stream, map.IndexOf(building.Get()));
}

VfMap::Buildings ReadIndexes(InputStream& stream, const VfMap& map) {
    VfMap::Buildings list;
    for (int32_t count = StreamUtil::ReadCount(stream, sizeof(int32_t)); count > 0; count--) {
        if (const auto& building = map.GetBuilding(StreamUtil::ReadInt(stream))) list.push_back(building);
    }
    return list;
}

// The name becomes a path, so it must be that of a folder whose models the game has.
data::MapFolder& KnownFolder(const String& name) {
    data::MapFolder* folder = data::MapFolder::Find(name);
    CheckRecord(folder && !folder->Cores.empty(), u"the folder of a map");
    return *folder;
}

}  // namespace

void VfMap::SerializeLocal(OutputStream& stream) const {
    WorldObject::SerializeLocal(stream);
    StreamUtil::WriteVersion(stream, kVersionWithDoors);
    StreamUtil::WriteString(stream, folder_);
    StreamUtil::WriteString(stream, file_);
    setting_->Serialize(stream);
    StreamUtil::WriteInt(stream, Width());
    StreamUtil::WriteInt(stream, Height());
    lot_.Serialize(stream);
    StreamUtil::WriteInt(stream, stageNo_);
    StreamUtil::WriteLong(stream, doorId_);
    WriteEach(stream, doors_);
    WriteEach(stream, buildings_);
    WriteIndexes(stream, *this, updateBuildings_);
    WriteIndexes(stream, *this, influenceBuildings_);
    WriteEach(stream, floors_);
}

void VfMap::DeserializeLocal(InputStream& stream) {
    WorldObject::DeserializeLocal(stream);
    isLoading_ = true;
    isLoaded_ = isSetuped_ = false;
    const Finally done([&] { isLoading_ = false; });
    const auto version = StreamUtil::ReadVersion(stream);

    folder_ = StreamUtil::ReadString(stream);
    file_ = StreamUtil::ReadString(stream);
    data::MapFolder& folder = KnownFolder(folder_);
    JarInflater archive = data::MapFolder::OpenArchive(folder_);
    ReadFolder(folder, archive);
    setting_->Deserialize(stream);

    const Size size = ReadCellSize(stream);
    CheckCount(stream, size.Width * size.Height, 1);
    lot_.Deserialize(stream, size);
    stageNo_ = StreamUtil::ReadInt(stream);
    if (stream.Version() >= kVersionWithDoors) ReadDoors(stream);
    ReadBuildings(stream);
    ReadFloors(stream, size);
    for (const auto& building : buildings_)
        building->FindChips();
    for (const VfMapChip* chip : cells_) {
        CheckRecord(!chip->Building() || chip->Building()->GetFootprint().Contains(chip->Xi(), chip->Yi()),
                    u"the building of a chip");
    }

    OnLoaded();
    isLoaded_ = true;
    StreamUtil::AddFinalDeserialize([map = RefTo(this)] {
        map->warningSetup_ = true;
        map->Setup(map->stageNo_);
    });
}

void VfMap::ReadDoors(InputStream& stream) {
    doorId_ = StreamUtil::ReadLong(stream);
    for (int32_t count = StreamUtil::ReadCount(stream, kLeastDoorBytes); count > 0; count--)
        doors_.emplace_back(New<Door>(*this))->Deserialize(stream);
}

void VfMap::ReadBuildings(InputStream& stream) {
    for (int32_t count = StreamUtil::ReadCount(stream, kLeastBuildingBytes); count > 0; count--) {
        const auto building = buildings_.emplace_back(MakeBuilding());
        building->Init(this, 0, 0);
        building->Deserialize(stream);
    }
    deserializedBuildingHash_ = GetBuildingListHash(buildings_);
    updateBuildings_ = ReadIndexes(stream, *this);
    influenceBuildings_ = ReadIndexes(stream, *this);
}

void VfMap::ReadFloors(InputStream& stream, const Size& cells) {
    const int32_t count = StreamUtil::ReadCount(stream, std::max(cells.Width * cells.Height, 1));
    for (int32_t rank = 0; rank < count; rank++) {
        VfFloor& floor = *floors_.emplace_back(MakeFloor());
        floor.Init(*this, rank, cells.Width, cells.Height);
        floor.Deserialize(stream);
    }
    TakeFirstFloor();
}

}  // namespace tarnwick::velto::framework::map
