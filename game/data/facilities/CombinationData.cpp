/*
 * Judges a combination by the sum of its affinities and words it for the player, where the range
 * text borrows the name that GetFacilityName finds.
 */
#include "game/data/facilities/CombinationData.h"

#include "framework/util/VfUtil.h"
#include "game/Macro.h"
#include "game/data/facilities/ChipModel.h"

namespace tarnwick::data {

using form::Macro;

bool CombinationData::IsGood() const {
    return velto::framework::util::VfUtil::Sum(affinity_) >= 0;
}

String CombinationData::GetFacilityName(const Ints& facilities) {
    // The list must hold at least one id, since the first is read without a check.
    const ChipModel& first = ChipModel::Get(facilities[0]);
    return facilities.Length() > 1 && first.type_ == ChipModel::TYPE_BENCH ? Macro::LT(u"ベンチ類")
                                                                           : first.name_;
}

String CombinationData::GetEffectRange() const {
    return Check(FLAG_MUTUAL) ? Macro::LT(u"お互いに") : Macro::LT(u"<0>側の", GetFacilityName());
}

}  // namespace tarnwick::data
