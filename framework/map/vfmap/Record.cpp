// A map in a saved game: its chips, buildings, doors and lot. All else comes from the archive or is worked
// out.
#include <algorithm>
#include <functional>
#include <map>
#include <memory>

#include "base/Finally.h"
#include "base/teskel/ui/sprite/Seb.h"
#include "base/teskel/util/pack/JarInflater.h"
#include "framework/map/Door.h"
#include "framework/map/Records.h"
#include "framework/map/VfBuilding.h"
#include "framework/map/VfFloor.h"
#include "framework/map/VfMap.h"
#include "framework/map/data/MapFolder.h"
#include "framework/map/data/ModelCore.h"
#include "framework/map/vfmap/EarlierContent.h"

namespace tarnwick::velto::framework::map {
namespace {

constexpr int32_t kVersionWithDoors = 1;
constexpr int32_t kOwnKind = -1;  // of a building: that of its own model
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

// Whether the next bytes are what `matches` expects. The stream stays where it is.
bool IsNext(InputStream& stream, const auto& matches) {
    const Finally back([&, start = stream.Position()] { stream.SetPosition(start); });
    try {
        return matches();
    } catch (const IOException&) {
        return false;
    }
}

bool IsBuildingNext(InputStream& stream) {
    return IsNext(stream, [&] {
        const int32_t modelId = StreamUtil::ReadShort(stream);
        const int32_t xi = StreamUtil::ReadShort(stream), yi = StreamUtil::ReadShort(stream);
        StreamUtil::ReadShort(stream);   // its frame
        StreamUtil::ReadString(stream);  // its name
        const int32_t isDisposed = stream.Read(), work = StreamUtil::ReadInt(stream);
        return modelId >= 0 && Rect(0, 0, kMaxCells, kMaxCells).Contains(xi, yi) && isDisposed <= 1 &&
               (work == -1 || VfBuilding::GetWorkingData(work));
    });
}

// Two lists of places in the list of buildings, then the first floor with its first chip.
bool AreIndexesNext(InputStream& stream, int32_t buildings) {
    return IsNext(stream, [&] {
        for (int32_t list = 0; list < 2; list++) {
            for (int32_t left = StreamUtil::ReadCount(stream, sizeof(int32_t)); left > 0; left--) {
                const int32_t index = StreamUtil::ReadInt(stream);
                if (index < -1 || index >= buildings) return false;
            }
        }
        return StreamUtil::ReadInt(stream) >= 1 && stream.Read() == 1 && StreamUtil::ReadInt(stream) == 0;
    });
}

// What a facility adds to its building's record depends on its model, and its length isn't saved. If the
// content no longer has the model, or it is another kind of facility now, the record is read as if it
// belonged to other models, until one fits.
class BuildingReader {
public:
    BuildingReader(InputStream& stream, const data::MapFolder& models, std::function<Ref<VfBuilding>()> make)
        : stream_(stream), models_(models), make_(std::move(make)) {}

    // With `kindsMayDiffer`, a model that the content has may have been another kind of facility, too.
    VfMap::Buildings ReadAll(bool kindsMayDiffer) {
        earlier_.LostBuildings.clear();
        count_ = StreamUtil::ReadCount(stream_, kLeastBuildingBytes);
        while (std::ssize(buildings_) < count_) {
            const int64_t start = stream_.Position();
            const int32_t modelId = StreamUtil::ReadShort(stream_);
            const bool isKnown = models_.HasModel(modelId);
            stream_.SetPosition(start);
            Read(isKnown && !kindsMayDiffer ? kOwnKind : KindOf(modelId));
            if (!isKnown) earlier_.LostBuildings.push_back(buildings_.back());
        }
        return buildings_;
    }

private:
    void Read(int32_t kind) {
        earlier_.Kind = kind;
        const Ref<VfBuilding> building = make_();
        building->Deserialize(stream_);
        const bool isLast = std::ssize(buildings_) + 1 == count_;
        CheckRecord(isLast ? AreIndexesNext(stream_, count_) : IsBuildingNext(stream_), u"a building");
        buildings_.push_back(building);
    }

    // The kind with which the first such record is shortest. With a longer one, the reader might take the
    // following records for a part of it, and end without an error.
    int32_t KindOf(int32_t modelId) {
        const auto [known, isNew] = kinds_.try_emplace(modelId, kOwnKind);
        if (!isNew) return known->second;
        int64_t shortest = LengthAs(kOwnKind);
        for (const auto& model : models_.Cores) {
            const int64_t length = model ? LengthAs(model->Id()) : kNoLength;
            if (length >= shortest) continue;
            shortest = length;
            known->second = model->Id();
        }
        return known->second;
    }

    int64_t LengthAs(int32_t kind) {
        const int64_t start = stream_.Position();
        const Finally back([&] { stream_.SetPosition(start); });
        const StreamUtil::LoadScope trial;  // what it leaves to the end of the load is dropped
        try {
            Read(kind);
            buildings_.pop_back();
            return stream_.Position() - start;
        } catch (const std::exception&) {
            return kNoLength;
        }
    }

    static constexpr int64_t kNoLength = INT64_MAX;

    InputStream& stream_;
    const data::MapFolder& models_;
    const std::function<Ref<VfBuilding>()> make_;
    EarlierContent& earlier_ = *EarlierContent::Reading;
    VfMap::Buildings buildings_;
    int32_t count_ = 0;
    std::map<int32_t, int32_t> kinds_;  // by model
};

// Removes what the content has lost, as if the player had done it.
void ClearAway(VfMap& map, const EarlierContent& earlier) {
    map.BeginUpdate();
    for (const auto& site : earlier.LostBuildings)
        map.Destruct(site->Mapchip());
    for (VfMapChip* chip : earlier.ThinnedChips) {
        const int32_t ground = map.GetDefaultGround(chip->Xi(), chip->Yi());
        if (chip->Length() == 0 && ground != -1) map.BuildAtOnce(ground, chip->Xi(), chip->Yi());
        map.ReportChange({chip->Xi(), chip->Yi(), 1, 1});
    }
    map.EndUpdate();
}

// The name becomes a path, so it must be that of a folder whose models the game has.
data::MapFolder& KnownFolder(const String& name) {
    data::MapFolder* folder = data::MapFolder::Find(name);
    CheckRecord(folder && !folder->Cores.empty(), u"the folder of a map");
    return *folder;
}

}  // namespace

int32_t EarlierContent::KnownFrame(const data::ModelCore& model, int32_t frame) {
    const auto picture = model.GetSeb();
    const int32_t plain = teskel::ui::Seb::GetRemoveFlipFrame(frame);
    return !picture || (plain >= 0 && plain < picture->Length()) ? frame : model.frame_;
}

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
    const auto earlier = std::make_shared<EarlierContent>();
    EarlierContent::Reading = earlier.get();
    const Finally done([&] {
        isLoading_ = false;
        EarlierContent::Reading = nullptr;
    });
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
    // If the content has made a model smaller, its building frees the other cells. If it has made it larger,
    // the building gets more cells only when it is moved, because they might close a way that the player has
    // built past it.
    for (VfMapChip* chip : cells_) {
        if (chip->Building() && !chip->Building()->GetFootprint().Contains(chip->Xi(), chip->Yi()))
            chip->SetBuilding(nullptr);
    }

    OnLoaded();
    isLoaded_ = true;
    StreamUtil::AddFinalDeserialize([map = RefTo(this), earlier] {
        map->warningSetup_ = true;
        map->Setup(map->stageNo_);
        // Last of all, when the agents have their targets again.
        if (!earlier->LostBuildings.empty() || !earlier->ThinnedChips.empty())
            StreamUtil::AddFinalDeserialize([map, earlier] { ClearAway(*map, *earlier); });
    });
}

void VfMap::ReadDoors(InputStream& stream) {
    doorId_ = StreamUtil::ReadLong(stream);
    for (int32_t count = StreamUtil::ReadCount(stream, kLeastDoorBytes); count > 0; count--)
        doors_.emplace_back(New<Door>(*this))->Deserialize(stream);
}

void VfMap::ReadBuildings(InputStream& stream) {
    const int64_t start = stream.Position();
    const auto make = [this] {
        const Ref<VfBuilding> building = MakeBuilding();
        building->Init(this, 0, 0);
        return building;
    };
    try {
        buildings_ = BuildingReader(stream, Folder(), make).ReadAll(false);
    } catch (const std::exception&) {
        stream.SetPosition(start);
        buildings_ = BuildingReader(stream, Folder(), make).ReadAll(true);
    }
    for (const Ref<VfBuilding>& site : EarlierContent::Reading->LostBuildings)
        site->SetWorkingMode(static_cast<int32_t>(VfBuilding::WorkingModes::Build));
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
