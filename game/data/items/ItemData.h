// What the player can hold, buy or research: money and points, materials that improve a facility, tickets,
// boxes, subjects for the laboratory. How many the player has is known to game::Store.
#pragma once

#include <array>

#include "game/data/Records.h"

namespace tarnwick::data {

class CategoryData;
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

    // ---- What it is

    CategoryData& GetCategoryData() const;
    bool CheckCategory(int64_t flag) const;
    // The facility model that its script gives, and the name of that; null for none.
    ChipModel* GetModel() const {
        return relativeModel_;
    }
    String GetArg() const;
    String GetExplain() const;  // its own, or that of what it gives
    String GetNumText(int64_t count) const;
    // Whether the list contains the model, or begins with -1, which means all models.
    static bool IsSpecialEffect(const Ints& models, const ChipModel& model);
    static int32_t GetMedalOfDiamond(int32_t diamonds) {
        return diamonds * DIAMOND_RATE;
    }

    // ---- Finding and holding it

    using BaseDataOf::Find;
    void Find() {
        ChangeState(STATE_FINDED);
    }
    void ChangeState(int32_t state);
    bool CheckAppear() const;  // its terms hold
    // When the player gets the first of a kind, an event explains it. A subject of research is only marked as
    // found, and has no stock.
    void AddStock(int32_t count, bool newGame = false);
    std::vector<int32_t> EventsOfFirst() const;  // which tell the player about it once he has one
    void SubStock(int32_t count);
    int32_t GetStock() const;

    // ---- The shops, in ItemShop.cpp

    void SetSaleNum(int32_t num, bool notice);  // with `notice` a popup tells what the merchant has got in
    void AddSale(int32_t num, bool notice) {
        SetSaleNum(saleNum_ + num, notice);
    }
    int32_t GetPrice() const;
    int32_t GetPurchaseCost() const;      // 0 for a category that isn't sold
    int32_t GetSpecialSalePrice() const;  // at the travelling merchant's

    // ---- The laboratory, in ItemResearch.cpp. Times are in steps.

    static constexpr int64_t kUsualLaboTime = 1200;
    int64_t GetResearchTime() const {
        return researchTime_ == -1 ? kUsualLaboTime : researchTime_;
    }
    int64_t GetAnalyzeTime() const {
        return kUsualLaboTime;
    }
    int32_t GetResearchCost() const;  // points
    void StartResearch();
    static void UpdateResearches();  // one step, in which at most one is completed
    void CompleteResearch();

protected:
    void OnNewGame() override;

private:
    void LinkRelatives();
};

}  // namespace tarnwick::data
