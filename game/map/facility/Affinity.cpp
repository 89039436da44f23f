// How well a facility suits each zone of customers, by its model, its neighbours, its goods and its part.
#include <algorithm>

#include "game/Macro.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/facilities/CombinationData.h"
#include "game/data/items/GoodsData.h"
#include "game/data/items/PartsData.h"
#include "game/data/people/Character.h"
#include "game/data/people/CustomerZone.h"
#include "game/data/story/EventData.h"
#include "game/game/Human.h"
#include "game/game/Parts.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/ui/AppData.h"

namespace tarnwick::map {
namespace {

using data::Character;
using data::ChipModel;
using data::CombinationData;
using data::EventData;
using ui::AppData;

// Affinities are stored in these units. Dividing by the unit gives a rank from 0 to kTopRank.
constexpr int32_t kUnit = ChipModel::AFFINITY_UNIT;
constexpr int32_t kTopRank = ChipModel::AFFINITY_MAX / kUnit;
// The rank of a facility that has no bonus table.
constexpr int32_t kUsualRank = 2;

// Good news is told the first time a combination that is still unfound appears. The state is only
// read here, not changed.
void TellOf(const CombinationData& combination, bool isFirst, const ChipModel& model,
            const ChipModel& partner) {
    constexpr int32_t kDelay = 10;
    const bool isNews =
        isFirst && combination.state_ == CombinationData::STATE_UNFINDED && combination.IsGood();
    const int32_t event = combination.IsGood() ? EventData::ID_AFFINITY_UP : EventData::ID_AFFINITY_DOWN;
    // Without news, the event for up or down runs only if it hasn't happened yet. News passes this
    // check in any case.
    if (!isNews && AppData::CheckAlreadyEvent(event)) return;

    // The tab separates the two names, which fill <0> and <1> of the message. The event gets the
    // same text.
    const String names = model.name_ + u"\t" + partner.name_;
    if (isNews) {
        data::Tell(Character::ID_TAVISA,
                   form::Macro::LT(u"<co=60,100,200><0></co>と<co=60,100,200><1></co>の相性アップ!!", names),
                   kDelay);
    }
    AppData::TryExecEvent(event, names);
}

}  // namespace

void Building::UpdateCombinations() {
    const ChipModel& model = Model();
    if (!Check(ChipModel::FLAG_VISIT) || !model.IsBuildEnable() || model.combinations_.IsNullOrEmpty())
        return;
    if (combinations_.IsNull()) combinations_ = Array<int8_t>(CombinationData::data().Length());
    // The marks are rebuilt from nothing, so a partner that has been removed no longer counts.
    std::ranges::fill(combinations_, 0);

    const std::vector<int32_t> around = GetAroundChips(AROUND_RANGE);
    for (const Ints& row : model.combinations_) {
        const CombinationData& combination = CombinationData::Get(row[0]);
        // The second number of the row tells on which side of the combination this model stands.
        // The partners are then sought on the other side.
        const Ints& candidates = row[1] == 0 ? combination.aroundFacility_ : combination.facilities_;
        // `around` holds a count for each model id. The first partner found is enough: two of them
        // nearby give the same mark as one, and only the first is named.
        const auto partner = std::ranges::find_if(candidates, [&](int32_t id) { return At(around, id) > 0; });
        if (partner == candidates.end()) continue;
        combinations_[combination.id_] = 1;
        // The map's counts are only raised here. A combination is the first of its kind only if
        // its count stood at zero before.
        const bool isFirst = ++At(map_().combinations_, combination.id_) == 1;
        TellOf(combination, isFirst, model, ChipModel::Get(*partner));
    }
}

// Reads the marks that UpdateCombinations leaves, so that has to run first.
void Building::UpdateAroundAffinity() {
    if (IsRunwayMap() || !Check(ChipModel::FLAG_VISIT)) return;
    std::ranges::fill(affinityBonus_, 0);
    for (int32_t id = 0; id < combinations_.Length(); id++) {
        const CombinationData* combination = CombinationData::Find(id);  // null: the content has lost it
        if (combinations_[id] <= 0 || !combination) continue;
        for (int32_t zone = 0; zone < affinityBonus_.Length(); zone++)
            affinityBonus_[zone] += combination->affinity_[zone];
    }
    const Ints& own = Model().customerZoneAffinity_;
    // Cuts the bonus to whole ranks and stops it where the model's own rank reaches the top. With
    // a unit of 10 and a top rank of 5, an own affinity of 30 and a bonus of 47 leave min(4, 2)
    // ranks, so 20. A negative bonus isn't limited here; GetAffinityRank does that.
    for (int32_t zone = 0; zone < affinityBonus_.Length(); zone++)
        affinityBonus_[zone] = kUnit * std::min(affinityBonus_[zone] / kUnit, kTopRank - own[zone] / kUnit);
}

int32_t Building::GetAffinityRank(int32_t customerZone) const {
    if (affinityBonus_.IsNull()) return kUsualRank;
    int32_t affinity = Model().customerZoneAffinity_[customerZone] + affinityBonus_[customerZone];
    for (const data::GoodsData* goods : goods_) {
        // Goods and parts give their affinity in ranks, so it is multiplied by the unit before it
        // is added. Empty slots are skipped.
        if (goods) affinity += kUnit * goods->affinity_[customerZone];
    }
    if (parts_ && parts_->Data()) affinity += kUnit * parts_->Data()->affinity_[customerZone];
    // Clamped before the division, so that the rank can serve as an index.
    return std::clamp(affinity, 0, ChipModel::AFFINITY_MAX) / kUnit;
}

int32_t Building::GetAffinityRank(const Human& human) const {
    if (human.groupChara_.empty()) return GetAffinityRank(human.Character().customerZone_);
    // The group itself counts as one voice, so the divisor is never zero even if the members are
    // all children. Ranks 3 for the group and 4 and 4 for two adults give 11 / 3, cut to 3.
    int32_t sum = GetAffinityRank(data::CustomerZone::ID_GROUP), count = 1;
    for (const Human::GroupHuman& member : human.groupChara_) {
        if (member.chara_->physique_ == Character::Physiques::Child) continue;
        sum += GetAffinityRank(member.chara_->customerZone_);
        count++;
    }
    return sum / count;
}

int32_t Building::GetAffinityBonus(const Human& human) const {
    // The table needs an entry for each rank from 0 to kTopRank.
    return At(ChipModel::AFFINITY_BONUS_RATIO, GetAffinityRank(human));
}

}  // namespace tarnwick::map
