#include "game/map/human/ActionRecord.h"

#include <unordered_set>

#include "game/S.h"
#include "game/data/facilities/ChipArea.h"
#include "game/data/facilities/ChipModel.h"
#include "game/game/Saved.h"
#include "game/map/Building.h"

namespace tarnwick::map::human {

using namespace game::saved;

namespace {
constexpr int32_t kFirstArea = 1000;
}

ActionRecord::ActionRecord(const Building& building)
    : ModelId(building.ModelId()),
      Name(Regist(building.GetModelName())),
      Time(S::Gametime()),
      Xi(building.xi_),
      Yi(building.yi_) {}

data::ChipModel* ActionRecord::Model() const {
    return ModelId < kFirstArea ? data::ChipModel::Find(ModelId) : nullptr;
}

data::ChipArea* ActionRecord::Bath() const {
    return ModelId < kFirstArea ? nullptr : data::ChipArea::Find(ModelId % kFirstArea);
}

String ActionRecord::Regist(const String& name) {
    static std::unordered_set<String> nameCache_;
    return *nameCache_.insert(name).first;
}

void ActionRecord::Serialize(OutputStream& stream) const {
    StreamUtil::WriteInt(stream, ModelId);
    StreamUtil::WriteString(stream, Name);
    WriteInts(stream, {Satisfaction, Charge});
    StreamUtil::WriteLong(stream, Time);
    WriteInts(stream, {Xi, Yi});
}

void ActionRecord::Deserialize(InputStream& stream) {
    const int32_t id = StreamUtil::ReadInt(stream);
    ModelId = id < kFirstArea ? DataOf<data::ChipModel>(id)->id_
                              : kFirstArea + DataOf<data::ChipArea>(id % kFirstArea)->id_;
    Name = Regist(StreamUtil::ReadString(stream));
    ReadInts(stream, {&Satisfaction, &Charge});
    Time = StreamUtil::ReadLong(stream);
    ReadInts(stream, {&Xi, &Yi});
}

}  // namespace tarnwick::map::human
