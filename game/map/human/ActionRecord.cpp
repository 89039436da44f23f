/*
 * Turns a building into one log entry, and turns the entry's number back into a table row. The
 * number serves two tables: below data::kIdsPerTable it is a facility model's id, from there on
 * the remainder is an area's id. With 1000 ids per table, 7 is model 7 and 1007 is area 7. Names
 * go through Regist both on construction and after reading.
 */
#include "game/map/human/ActionRecord.h"

#include <unordered_set>

#include "game/S.h"
#include "game/data/facilities/ChipArea.h"
#include "game/data/facilities/ChipModel.h"
#include "game/game/Fields.h"
#include "game/map/Building.h"

namespace tarnwick::map::human {

using namespace game::saved;

ActionRecord::ActionRecord(const Building& building)
    : ModelId(building.ModelId()),
      Name(Regist(building.GetModelName())),
      Time(S::Gametime()),
      Xi(building.xi_),
      Yi(building.yi_) {}

data::ChipModel* ActionRecord::Model() const {
    return ModelId < data::kIdsPerTable ? data::ChipModel::Find(ModelId) : nullptr;
}

data::ChipArea* ActionRecord::Bath() const {
    return ModelId < data::kIdsPerTable ? nullptr : data::ChipArea::Find(ModelId % data::kIdsPerTable);
}

String ActionRecord::Regist(const String& name) {
    static std::unordered_set<String> nameCache_;
    return *nameCache_.insert(name).first;
}

void ActionRecord::Describe(Fields& fields) {
    fields(ModelId);
    // ModelId has to be read before this, because its range decides which of the two tables is
    // asked.
    if (fields.AreRead())
        ModelId = ModelId < data::kIdsPerTable
                      ? DataOf<data::ChipModel>(ModelId)->id_
                      : data::kIdsPerTable + DataOf<data::ChipArea>(ModelId % data::kIdsPerTable)->id_;
    fields(Name, Satisfaction, Charge, Time, Xi, Yi);
    if (fields.AreRead()) Name = Regist(Name);
}

}  // namespace tarnwick::map::human
