// Everything that can stand on the airport's map: ground, runways, walls, counters, shops, trees. Its id is
// also the number of its model in the map's folder. Besides what the table says, a record knows how its model
// has fared in this game: whether it is found, what the shop and the stock hold of it, what items have made
// of it.
#pragma once

#include <array>

#include "framework/data/IChipModel.h"
#include "game/data/Records.h"

namespace tarnwick::velto::framework::map::data {
class ChipRotation;
}

namespace tarnwick::data {

class ItemData;
class PartsData;

class ChipModel : public BaseDataOf<ChipModel>, public velto::framework::data::IChipModel {
    using ChipRotation = velto::framework::map::data::ChipRotation;

public:
    // One that is not built yet, or was taken off the map.
    struct Stock {
        Stock(int32_t number, int64_t date, String name)
            : Number(number), Name(std::move(name)), Date(date) {}

        int32_t Number;
        String Name;
        int64_t Date;  // since when, by the machine's clock
    };
    struct ItemUse {
        int32_t Item, Uses;
    };

#define FIELDS "game/data/facilities/ChipModel.def"
#include "game/data/Members.inc"

    static constexpr char16_t MAPFOLDER[] = u"map";
    static constexpr int32_t kFirstDesign = 100;  // an entry of designs_ is a model's id plus this
    static constexpr std::array AFFINITY_BONUS_RATIO{0, 50, 100, 105, 110, 115, 120, 125, 130, 135, 140};
    static constexpr std::array SEASONBONUS{90, 90, 100, 150};  // percent, from SEASONBONUS_VERY_BAD on
    // What an item adds, by the level of its effect.
    static constexpr std::array<std::array<int32_t, 6>, 4> EFFVALUETABLE{{
        {-2, 0, 2, 2, 3, 4},            // quality
        {-100, 0, 100, 150, 200, 300},  // a charge of money
        {-2, 0, 2, 3, 4, 6},            // a charge of points
        {0, 0, 100, 110, 125, 150},     // mood
    }};

    // For the rules that run in every step.
    static inline std::vector<ChipModel*> autoSales_, gardens_, allRangeMoods_, inVisitBuilds_,
        outVisitBuilds_, visitBuilds_, roadCheckBuilds_, guestRooms_;
    static void OnLoadAll();

    bool CheckInVisit() const {
        return CheckAll(FLAG_VISIT | FLAG_INDOOR);
    }
    bool CheckOutVisit() const {
        return Check(FLAG_VISIT) && !Check(FLAG_INDOOR);
    }

    // ---- Stock and shop. All designs of a model share the stock of the first, their root.

    void ChangeState(int32_t state);
    bool IsStock() const {
        return Root().Check(FLAG_UNIQUE | FLAG_STORE);
    }
    void PushStock(int32_t number, int64_t date, const String& name);  // date 0 is now
    void SetSaleNum(int32_t num);

    // ---- Goods

    int32_t GetGoodsSlotNum() const;
    bool HasGoods() const {
        return GetGoodsSlotNum() > 0;
    }
    void SetGoodsFind(int32_t goodsId, bool value);

    // ---- The map

    BaseData& Record() override {
        return *this;
    }
    Ref<velto::framework::map::data::ModelCore> MakeCore() override;
    Ref<velto::teskel::ui::ResourceManager> GetResource(int32_t seb) const override;

protected:
    void OnLoad(DataPointer& row) override;
    void OnNewGame() override;
    void OnSerialize(OutputStream& stream) override;
    void OnDeserialize(InputStream& stream) override;

private:
    ChipModel& Root() const;
    void BeginShopAndStock();
    void ListCombinations();
    void ListGoods();
    void WriteGoods(OutputStream& stream) const;
    void ReadGoods(InputStream& stream);
};

}  // namespace tarnwick::data
