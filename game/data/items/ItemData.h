// What the player can hold, buy or research: money and points, materials that improve a facility, tickets,
// boxes, subjects for the laboratory.
#pragma once

#include <array>

#include "game/data/Records.h"

namespace tarnwick::data {

class ChipModel;

class ItemData : public BaseDataOf<ItemData> {
public:
#define FIELDS "game/data/items/ItemData.def"
#include "game/data/Members.inc"

    static constexpr std::array SHOP_SEEDITEMS{ID_SEED_QUALITY, ID_SEED_CHARGE};
    static constexpr std::array ARRIVAL_AMOUNT{150, 50};  // by ARRIVALCATE_…

    ItemData() {
        category_ = saleShop_ = -1;
    }

    static inline std::vector<ItemData*> autoSales_, equipItems_, medalItems_, materials_, boxItems_,
        analyzeItems_;
    // Subjects of research: all, those that bring an aircraft, and those whose cost is computed.
    static inline std::vector<ItemData*> researchItems_, planeItems_, researchItems2_;
    static void OnLoadAll();
    static std::vector<ItemData*> InCategory(int32_t category);

    void ChangeState(int32_t state);
    void SetSaleNum(int32_t num);

protected:
    void OnNewGame() override;

private:
    void LinkRelatives();
};

}  // namespace tarnwick::data
