// Customers by age and gender, and the groups. What facilities and goods are worth is told for each zone.
#pragma once

#include "game/data/Records.h"

namespace tarnwick::data {

class Character;

class CustomerZone : public BaseDataOf<CustomerZone> {
public:
#define FIELDS "game/data/people/CustomerZone.def"
#include "game/data/Members.inc"

    static inline const std::vector<std::vector<int32_t>> GENDER_SEPARATE_LIST{
        {ID_YOUNG_MALE, ID_YOUNG_FEMALE},
        {ID_MIDDLE_MALE, ID_MIDDLE_FEMALE},
        {ID_OLD_MALE, ID_OLD_FEMALE},
        {ID_GROUP}};
    static constexpr int32_t ACTIVITY_LIST[2][3] = {{ID_YOUNG_MALE, ID_MIDDLE_MALE, ID_OLD_MALE},
                                                    {ID_YOUNG_FEMALE, ID_MIDDLE_FEMALE, ID_OLD_FEMALE}};

    static CustomerZone* GetCustomerZone(int32_t gender, int32_t age);  // null when none is for these
    String GetAgeText() const;

protected:
    void OnNewGame() override;
};

}  // namespace tarnwick::data
