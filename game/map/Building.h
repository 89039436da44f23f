// A facility that stands on the airport: a counter, a shop, a spot, a flower bed. To the framework's building
// it adds what the player manages: mood and affinities, goods and prices, the book of visitors, tips. What
// only some models do lies in their behaviours, under building/.
//
// Its code lies in facility/, a file for each heading below.
#pragma once

#include <array>
#include <limits>
#include <optional>
#include <span>
#include <vector>

#include "base/Array.h"
#include "base/vfw/bsp/BspMap.h"
#include "framework/map/VfBuilding.h"
#include "game/map/Words.h"

namespace tarnwick {

namespace data {
class GoodsData;
class ItemData;
}  // namespace data
namespace game {
class Parts;
namespace saved {
class Fields;
}
}  // namespace game

namespace map {

// One visit. The payment and the rating come at different moments, and each is -1 until then.
struct VisitorRecord {
    int64_t objId_ = -1;  // of the agent in its world
    int32_t charaId_ = 0;
    int32_t money_ = -1;
    int32_t satisfaction_ = -1;
};

class Building : public VfBuilding, public vfw::bsp::IBspObject {
    using Human = game::Human;
    using Ints = Array<int32_t>;

public:
    using VisitorRecord = map::VisitorRecord;

    // ---- Life (its record in a save: Record.cpp)

    void Init(VfMap* map, int32_t xi, int32_t yi) override;
    using VfBuilding::SetModelId;
    bool SetModelId(int32_t id, int32_t frame) override;
    void ReplaceEnd();  // the player has moved it, so nobody is being served there any more

    GameMap& map_() const;
    data::ChipModel& Model() const;  // throws before it has one
    int32_t GetUpkeep() override;
    int32_t GetDestructCost() override;
    int64_t GetProductTime() const;
    int32_t GetPartsId() const;  // -1 without one
    Ref<Human> GetStaff() const;

    String GetModelName() const;  // "Cafe #2", or what the player has called it
    String GetName() const;       // the same without the model, for lists of one model

    static constexpr int32_t kNoSign = std::numeric_limits<int32_t>::max();

    int32_t number_ = 0;  // among those of its model, from 1
    Ref<game::Parts> parts_;
    std::vector<Ref<Human>> humans_;  // who are at home here
    Ref<Human> reserver_;             // for whom a guest room is held
    int32_t checkInOutFrame_ = kNoSign;
    int32_t gotoWorkWait_ = 0;
    int64_t productTime_ = 0, productLastTime_ = 0;
    int32_t showBuildEnd_ = -1;  // 0 once it was finished, unless it was free; no rule uses it
    bool initialBuild_ = false;  // it came with the airport

    // ---- Site: where it stands, and whether one can get there

    PointF GetFukidashiPosition() const override;
    Point GetGardeningLantern() const;  // empty unless it is a garden
    bool IsRunwayMap() const;
    // Whether it can be reached over one of its sides: a stand or a hangar by aircraft, all others by people.
    bool HasWay() const;
    bool RoadCheck();  // the same, but a facility that can't be reached says so in a balloon
    // Whether people who use it can walk to an entrance. This searches the map, so it isn't for every frame.
    bool CanBeReached() const;

    // The area that its mood reaches.
    bool GetBspRect(float& x, float& y, float& width, float& height) const override;
    Ref<vfw::bsp::BspKey> GetBspKey() const override { return bspKey_; }
    void SetBspKey(const Ref<vfw::bsp::BspKey>& key) override { bspKey_ = key; }

    // ---- Mood

    // With `show`, a change is shown in a balloon.
    void UpdateMood(bool show = false) { UpdateMood(show, GetMood()); }
    void UpdateMood(bool show, int32_t before);
    int32_t GetMood() const;  // with what its part adds
    int32_t GetViewMood() const;
    int32_t GetEnviromentBonus() const;  // percent; negative if its mood is lower than its model's own

    int32_t mood_ = 0;

    // ---- Affinity with each zone of customers. Both lists are null for a model that nobody visits.

    static constexpr int32_t AROUND_RANGE = 2;  // cells within which two facilities combine

    void UpdateCombinations();
    void UpdateAroundAffinity();                          // needs the combinations to be up to date
    int32_t GetAffinityRank(int32_t customerZone) const;  // from 0 to 10
    int32_t GetAffinityRank(const Human& human) const;    // of a group: the mean of its grown-ups
    int32_t GetAffinityBonus(const Human& human) const;   // percent

    Array<int8_t> combinations_;  // by record: 1 where it takes part
    Ints affinityBonus_;          // for each zone, what the combinations add

    // ---- Goods

    enum : int32_t { GINFO_DATA, GINFO_QUALITY, GINFO_BONUS, GINFO_AURA, GINFO_END };

    void NeedsResetGoodsSetting();  // follows its model's number of slots; an empty shop gets the default
    void SetGoods(std::span<const int32_t> goodsIds);
    Array<data::GoodsData*> ChoiseGoods(const Human& human) const;  // null if the customer likes none
    data::GoodsData* GetBuildSetting() const;                       // the first that it sells
    Ints GetGoodsInfo(int32_t goodsId) const;                       // null for what it doesn't sell
    int32_t GetGoodsBonus(int32_t goodsId) const;                   // percent

    Array<data::GoodsData*> goods_{0};  // by slot; null where that is empty
    Array<Ints> goodsInfo_;             // a row for each that is set; null for a model without slots

    // ---- Prices: what its model asks and offers, and what mood, goods and part add

    int32_t GetCharge() const;
    int32_t GetChargeBonus() const;
    int32_t GetTotalCharge() const { return GetCharge() + GetChargeBonus(); }
    int32_t GetQuality() const;
    int32_t GetQualityBonus() const;
    static int32_t GetQualityBonus(int32_t baseQuality, int32_t baseMood, int32_t mood, int32_t envBonus);
    int32_t GetTotalQuality() const;
    int32_t GetHealBonus() const;

    int32_t totalQualityCache_ = -1;  // the map fills it; -1 while it is stale

    // ---- Visitors: who came, what they left, and the items that were used here

    enum : int32_t { VRECORD_CHARA, VRECORD_MONEY, VRECORD_SATISFACTION, VRECORD_END };
    static constexpr int32_t kMonths = 12;
    static constexpr int32_t kMostListed = 127;  // a save counts in a signed byte

    // -1 for the value that isn't known yet.
    void AddVisitorRecord(const Human& human, int32_t money, int32_t satisfaction);
    void RemoveVisitorRecord(int32_t month);  // 1 to 12
    void ClearVisitorRecord();
    int32_t GetVisitorRecordNum() const;

    int32_t GetItemUseNum(const data::ItemData& item) const;
    void SetItemUseNum(const data::ItemData& item, int32_t num);

    void AddTip(const data::ItemData& item);
    bool PickTip();  // gives the oldest to the player
    bool CheckTip() const { return tip_ && !tip_->empty(); }

    struct ItemUse {
        int16_t Item, Uses;
    };

    std::array<std::vector<VisitorRecord>, kMonths> visitorRecord_;  // by month - 1, the newest first
    int64_t lastVisitorId_ = -1;
    int32_t lastVisitorMonth_ = 0;
    int32_t highestSatisfaction_ = 0, highestCharge_ = 0;
    int32_t lastMonthProfit_ = 0, thisMonthProfit_ = 0, bestProfit_ = 0;
    std::vector<ItemUse> itemUseNum_;
    std::optional<std::vector<int32_t>> tip_;  // ids of items; none until the first

protected:
    void OnUpdate() override;
    void OnBuildEnd() override;
    void OnReplaceEnd() override;
    void OnDestructEnd() override;
    void OnStartWorking(int32_t mode) override;
    void OnCompleteWorking(int32_t mode) override;
    void OnSerialize(OutputStream& stream) const override;
    void OnDeserialize(InputStream& stream) override;

private:
    void Describe(game::saved::Fields& fields);
    void OpenToVisitors();
    int32_t MoodGained() const;  // what it has more than its model's own mood

    Ref<vfw::bsp::BspKey> bspKey_;
};

}  // namespace map
}  // namespace tarnwick
