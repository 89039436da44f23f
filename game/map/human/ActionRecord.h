// One use of a facility in the log of a customer's visit: what the customer paid there, and how he liked it.
#pragma once

#include "base/String.h"

namespace tarnwick::data {
class ChipArea;
class ChipModel;
}  // namespace tarnwick::data
namespace tarnwick::game::saved {
class Fields;
}

namespace tarnwick::map {

class Building;

namespace human {

class ActionRecord {
public:
    ActionRecord() = default;
    explicit ActionRecord(const Building& building);  // with the present time

    // One of these two is null.
    data::ChipModel* Model() const;
    data::ChipArea* Bath() const;

    static String Regist(const String& name);  // all records with the same text share one copy

    void Describe(game::saved::Fields& fields);

    int32_t ModelId = 0;  // from 1000 on, an area
    String Name;
    int32_t Satisfaction = -1;  // none
    int32_t Charge = -1;        // money or points
    int64_t Time = 0;
    int32_t Xi = 0, Yi = 0;
};

}  // namespace human
}  // namespace tarnwick::map
