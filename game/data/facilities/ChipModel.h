// Everything that can stand on the airport's map: ground, runways, walls, counters, shops, trees. Its id is
// also the number of its model in the map's folder. Besides what the table says, a record knows how its model
// has fared in this game: whether it is found, what the shop and the stock hold of it, what items have made
// of it.
//
// ChipModel.cpp sets a model up and tells its values; ChipModelShop, …Items, …Draw and …Save have the rest.
#pragma once

#include <array>
#include <map>
#include <optional>

#include "framework/data/IChipModel.h"
#include "framework/map/MapTypes.h"
#include "game/data/Records.h"

namespace tarnwick::data {

class ItemData;
class PartsData;

class ChipModel : public BaseDataOf<ChipModel>, public velto::framework::data::IChipModel {
    using ChipRotation = velto::framework::map::data::ChipRotation;
    using Graphics = velto::teskel::ui::Graphics;
    using ModelCore = velto::framework::map::data::ModelCore;
    using Point = velto::teskel::type::Point;
    using ShadeStyles = velto::framework::map::ShadeStyles;
    using VfMap = velto::framework::map::VfMap;
    using VfMapChip = velto::framework::map::VfMapChip;

public:
    // A facility that isn't built yet, or was removed from the map.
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

    // Lists for the rules that run in every step.
    static inline std::vector<ChipModel*> autoSales_, gardens_, allRangeMoods_, inVisitBuilds_,
        outVisitBuilds_, visitBuilds_, roadCheckBuilds_, guestRooms_;
    static void OnLoadAll();

    // ---- What it is. A design costs the same as the model that it is a design of, and has the same text
    // unless it has its own.

    const String& Explain() const;
    int32_t BuildPrice() const {
        return Group().buildPrice_;
    }
    int32_t Upkeep() const {
        return Group().upkeep_;
    }
    int32_t GetUpkeep() const {
        return Upkeep();
    }
    int32_t RemovalCost() const {
        return Group().removal_;
    }
    int32_t GetWidthNum() const {
        return sizeWidth_;
    }
    int32_t GetHeightNum() const {
        return sizeHeight_;
    }

    bool CheckInVisit() const {
        return CheckAll(FLAG_VISIT | FLAG_INDOOR);
    }
    bool CheckOutVisit() const {
        return Check(FLAG_VISIT) && !Check(FLAG_INDOOR);
    }
    bool CheckIndoorAndOutdoor() const {
        return outdoorModelId_ != -1 || realModel_;
    }
    bool CheckBathFloor() const {
        return floorType_ == FloorTypes::Bathhouse;
    }
    bool CheckRouteGroup(int32_t groupNo) const;
    bool CheckRouteGroup(RouteGroups group) const {
        return CheckRouteGroup(static_cast<int32_t>(group));
    }
    bool IsCornerPlant() const {
        return false;
    }

    // ---- What it is worth to visitors, with all that items have added

    int32_t GetCharge() const {
        return charge_ + chargeUp_ + chargeDishUp_;
    }
    int32_t GetQuality() const {
        return quality_ + qualityUp_ + qualityDishUp_;
    }
    int32_t GetUsualMood() const {
        return GetMood(false);
    }
    int32_t GetMood(bool season = true) const;             // in the present season, if that matters
    int32_t GetMood(int32_t season) const;                 // 0 is spring
    int32_t GetAffinityRank(int32_t customerZone) const;   // 0 to 10
    int32_t GetAffinityBonus(int32_t customerZone) const;  // percent
    int32_t GetLatestExamPoint(int32_t exam) const;        // -1 before the first examination
    void SetLatestExamPoint(int32_t exam, int32_t pts);

    static String GetMoodName();
    String GetChargeName() const;
    String GetChargeValue(int64_t value) const {
        return GetChargeValue(chargeType_, value);
    }
    static String GetChargeValue(ChargeTypes type, int64_t value);
    static String GetChargeValue(int32_t type, int64_t value) {
        return GetChargeValue(static_cast<ChargeTypes>(type), value);
    }

    // ---- Building, stock and shop. All designs of a model share the stock and prices of the first, their
    // root.

    void ChangeState(int32_t state) {
        EnterState(*this, state);
    }
    bool IsBuildEnable() const;                             // the build window has a place for it
    bool IsBuildPossible() const;                           // and offers it now
    int32_t GetBuildPrice(bool ignoreStock = false) const;  // of the next one, whatever is in stock
    int32_t PlacedNum() const;                              // on the airport's map, of this very model

    bool IsStock() const {
        return Root().Check(FLAG_UNIQUE | FLAG_STORE);
    }
    int32_t GetStockNum() const;       // both -1 unless it is kept in stock
    int32_t GetTotalStockNum() const;  // with those that are built
    // How many the player may own this year, as far as the shop is concerned; -1 if there is no limit.
    int32_t GetMaxSales() const;
    void PushStock(int32_t number, int64_t date, const String& name);  // date 0 is now
    std::optional<Stock> PopStock();                                   // the oldest
    void ClearStock() {
        Root().stocks_.clear();
    }
    std::vector<Stock>& Stocks() const {
        return Group().stocks_;
    }
    void SetStocks(std::vector<Stock> stocks) {
        Stocks() = std::move(stocks);
    }
    int32_t Number() const {
        return Group().number_;
    }
    void SetNumber(int32_t number) {
        Group().number_ = number;
    }

    // With `notice`, a popup tells the player if it is new in the shop.
    void SetSaleNum(int32_t num, bool notice);
    void AddSale(int32_t num, bool notice) {
        SetSaleNum(num + saleNum_, notice);
    }
    int32_t GetSalePrice() const;  // -1 if the shop has none
    int32_t GetPrice() const {
        return GetSalePrice();
    }

    // ---- Goods and parts. A model has one or the other.

    int32_t GetGoodsSlotNum() const;
    bool HasGoods() const {
        return GetGoodsSlotNum() > 0;
    }
    bool HasParts() const {
        return !HasGoods() && !equipableParts_.empty();
    }
    bool GetGoodsFind(int32_t goodsId) const;
    void SetGoodsFind(int32_t goodsId, bool value = true);
    // In steps.
    int32_t GetGoodsSwapTime() const {
        return 200;
    }
    int32_t GetGoodsSwapCost() const {
        return buildPrice_ / 600 * 100;
    }

    // ---- Items that are used on it

    struct ItemUseEffect {
        ItemUseEffects Rating = ItemUseEffects::None;
        int32_t QualityUp = 0, ChargeUp = 0, MoodUp = 0;
        Ints AffinityUp;  // by zone; null for none
    };
    // What one more use of the item would add. This changes nothing; the caller does.
    ItemUseEffect GetItemUseEffect(const ItemData& item) const {
        return GetItemUseEffect(*this, item);
    }
    static ItemUseEffect GetItemUseEffect(const ChipModel& model, const ItemData& item);
    static String GetItemUseEffectText(ItemUseEffects effect);  // a mark from × to ◎
    static String GetItemUseEffectText(int32_t effect) {
        return GetItemUseEffectText(static_cast<ItemUseEffects>(effect));
    }
    int32_t GetItemUseNum(const ItemData& item) const;
    bool CheckItemUseFind(const ItemData& item) const;
    void AddItemUseNum(const ItemData& item, int32_t add);

    // ---- As a model of the map

    static ChipModel* From(const ModelCore* core);  // null for null
    BaseData& Record() override {
        return *this;
    }
    Ref<ModelCore> MakeCore() override;
    Ref<ModelCore> Core() const;
    velto::framework::map::data::ChipStructure* Structure() const;
    // These three are null if the model has no sprites.
    Ref<velto::teskel::ui::ResourceManager> GetResource(int32_t seb) const override;
    Ref<velto::teskel::ui::ResourceManager> GetResource() const;
    Ref<velto::teskel::ui::Seb> GetSeb() const;

    velto::teskel::type::Size GetSize(int32_t frame) const;  // in cells
    float GetScale(int32_t maxWidth) const;                  // at which its footprint is so many pixels wide
    Array<Point> GetLampPoint(int32_t frame) const;          // from its origin; null without sprites

    using IChipModel::Render;
    void Render(Graphics& g, int32_t x, int32_t y, int32_t h, int32_t frame, const VfMap& map,
                bool renderObjects) const;
    void Render(Graphics& g, const VfMapChip& mc, int32_t h, int32_t frame) const;
    // Draws it in the light of that chip.
    void RenderShading(Graphics& g, const VfMapChip& mc, int32_t h, int32_t frame, ShadeStyles shadeStyle,
                       int32_t emissiveColor, const Point& offset) const;
    void DrawShading(Graphics& g, const VfMapChip& mc, int32_t h, int32_t frame, ShadeStyles shadeStyle,
                     int32_t emissiveColor) const;

protected:
    void OnLoad(DataPointer& row) override;
    void OnNewGame() override;
    void OnSerialize(OutputStream& stream) override;
    void OnDeserialize(InputStream& stream) override;

private:
    ChipModel& Group() const {
        return designGroup_ ? *designGroup_ : const_cast<ChipModel&>(*this);
    }
    ChipModel& Root() const;
    int32_t PlacedNumWithDesigns() const;
    void BeginShopAndStock();
    void ListCombinations();
    void ListGoods();
    void WriteGoods(OutputStream& stream) const;
    void ReadGoods(InputStream& stream);

    mutable std::map<int32_t, Array<Point>> lampTable_;  // by frame
};

}  // namespace tarnwick::data
