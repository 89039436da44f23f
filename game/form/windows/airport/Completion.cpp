/*
 * Works out how far the player has got in seven fields, each as a percentage. Completion pairs
 * every field with a scoring function and the best score, and Share applies the function to all
 * records of one table. A scoring function returns empty for a record that must not count, which
 * keeps it out of both the sum reached and the sum possible. A new field needs such a function and
 * a `best` that matches its highest score.
 */
#include "game/form/windows/airport/Completion.h"

#include <algorithm>

#include "game/data/facilities/ChipModel.h"
#include "game/data/facilities/CombinationData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/CityData.h"
#include "game/data/items/GoodsData.h"
#include "game/data/people/Character.h"
#include "game/data/story/QuestData.h"
#include "game/form/windows/WindowKind.h"

namespace tarnwick::form::airport_info {
namespace {

using namespace data;
using Score = std::optional<int32_t>;  // empty for a record that doesn't count

// The sum of all records' scores, in percent of what is reached when each has `best`.
template <class Record>
int32_t Share(Score (*scoreOf)(const Record&), int32_t best) {
    // With a best score of 100, the scores 50, 100 and empty give 150 out of 200, which is 75
    // percent. The sums have 64 bits so that large tables don't overflow them.
    int64_t reached = 0, possible = 0;
    for (const Record& record : Record::data()) {
        const Score score = scoreOf(record);
        reached += score.value_or(0);
        // This asks whether there is a score, not whether it is above zero. A score of 0 still
        // adds to what is possible and so lowers the share.
        if (score) possible += best;
    }
    return Percent(reached, possible);
}

Score Friendship(const CityData& city) {
    // The home airport's own city can't be befriended and would hold the rate down.
    if (city.id_ == CityData::ID_MY) return {};
    return std::clamp(Percent(city.friendship_, city.friendshipMax_), 0, 100);
}

Score Fans(const Character& chara) {
    return chara.CheckNormalCustomer() ? Score(chara.repeater_) : Score();
}

Score IsOwned(const ChipModel& model) {
    if (model.buildCategory_ == -1) return {};
    // The truth value becomes a score of 1 or 0, so the best for this field is 1.
    return model.acquired_ || model.builded_ || model.GetStockNum() > 0;
}

Score Discovery(const CombinationData& combination) {
    return IsFound(combination);
}

Score Level(const GoodsData& goods) {
    // Food that hasn't been found scores 0 and isn't left out, so it lowers the rate until it is
    // found.
    return IsFound(goods) ? goods.level_ : 0;
}

Score IsDone(const QuestData& quest) {
    const bool recurs = quest.id_ == QuestData::ID_PUBLICITY || quest.id_ == QuestData::ID_FAIR;
    // Quests that recur, have no name or are marked as deleted would keep the rate from ever
    // reaching 100.
    if (recurs || quest.name_.IsNullOrEmpty() || quest.Check(QuestData::FLAG_DELETE)) return {};
    return quest.state_ == QuestData::STATE_COMPLETED;
}

Score Improvement(const AirplaneData& model) {
    const bool counts = model.Check(AirplaneData::FLAG_NORMAL) || model.id_ == AirplaneData::ID_VELTOBALLOON;
    // A model whose two limits add up to zero has nothing to improve, so it is left out rather
    // than scored.
    const bool canImprove = model.capacityImproveMax_ + model.qualityImproveMax_ > 0;
    return counts && canImprove ? Score(model.GetImproveRatio()) : Score();
}

}  // namespace

std::vector<Rate> Completion() {
    return {{u"全都市の友好度", Share(Friendship, 100)},
            {u"全客層のファン", Share(Fans, Character::REPEATER_MAX)},
            {u"施設と植物の発見率", Share(IsOwned, 1)},
            {u"組み合わせ相性", Share(Discovery, 1)},
            {u"全料理のレベル", Share(Level, GoodsData::LEVEL_MAX)},
            {u"依頼の達成率", Share(IsDone, 1)},
            {u"全機体の改良率", Share(Improvement, 100)}};
}

}  // namespace tarnwick::form::airport_info
