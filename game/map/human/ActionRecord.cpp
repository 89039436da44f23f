#include "game/map/human/ActionRecord.h"

#include <unordered_set>

#include "game/S.h"
#include "game/data/facilities/ChipArea.h"
#include "game/data/facilities/ChipModel.h"
#include "game/game/Fields.h"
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

void ActionRecord::Describe(Fields& fields) {
    fields(ModelId);
    if (fields.AreRead())
        ModelId = ModelId < kFirstArea ? DataOf<data::ChipModel>(ModelId)->id_
                                       : kFirstArea + DataOf<data::ChipArea>(ModelId % kFirstArea)->id_;
    fields(Name, Satisfaction, Charge, Time, Xi, Yi);
    if (fields.AreRead()) Name = Regist(Name);
}

}  // namespace tarnwick::map::human
