// What an item adds to the quality, the charge and the mood of a facility model. The first use does most, and
// no use takes a value to an extreme.
#include <algorithm>

#include "framework/map/Grid.h"
#include "game/Macro.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/ItemEffectData.h"
#include "game/data/people/CustomerZone.h"

namespace tarnwick::data {

namespace {

using ChargeTypes = ChipModel::ChargeTypes;
using Grade = ChipModel::ItemUseEffects;
using velto::framework::map::At;

// These ids also serve as the index into power_ of an effect's record.
constexpr int32_t kQuality = ItemEffectData::EFFID_QUALITY, kCharge = ItemEffectData::EFFID_CHARGE,
                  kMood = ItemEffectData::EFFID_MOOD;
// The level of an aspect that no row of the effect names, and the yardstick for the ratings.
constexpr int32_t kUsualLevel = ItemEffectData::EFF_HARF;

constexpr const auto& kQualityRaises = ChipModel::EFFVALUETABLE[0];
constexpr const auto& kMoneyRaises = ChipModel::EFFVALUETABLE[1];
constexpr const auto& kPointRaises = ChipModel::EFFVALUETABLE[2];
constexpr const auto& kMoodRaises = ChipModel::EFFVALUETABLE[3];

// Works out one further use of an item on a model. It holds references to both, so it must not
// outlive them; GetItemUseEffect() makes one for a single call. The steps of Effect() all work on
// up_.
class NextUse {
public:
    NextUse(const ChipModel& model, const ItemData& item)
        : model_(model),
          item_(item),
          effect_(ItemEffectData::GetEffect(model, item)),
          uses_(model.GetItemUseNum(item)),
          isSeed_(item.Check(ItemData::FLAG_SEED)),
          takesMoney_(model.chargeType_ == ChargeTypes::Money),
          usualCharge_((takesMoney_ ? kMoneyRaises : kPointRaises)[kUsualLevel]) {}

    // The order matters: the reductions come first, then the limits that depend on the present
    // values, and the rating last, so that it judges what the player will really get.
    ChipModel::ItemUseEffect Effect() {
        Begin();
        if (model_.HasGoods()) LeaveRoomForGoods();
        if (uses_ > 0) DropWhatWorksOnce();
        SlowDownAboveChargeMax();
        if (isSeed_ && !item_.data_.IsNullOrEmpty()) StopAt(item_.data_[0][0]);
        KeepInBounds();
        up_.Rating = Rating();
        return up_;
    }

private:
    int32_t Level(int32_t aspect) const {
        int32_t level = kUsualLevel;
        // Row 0 is passed over. An id other than charge or mood counts as quality, and the last
        // row that fits wins.
        for (int32_t i = 1; !effect_.Rows.IsNull() && i < effect_.Rows.Length(); i++) {
            const Ints& row = effect_.Rows[i];
            if ((row[0] == kCharge || row[0] == kMood ? row[0] : kQuality) == aspect) level = row[1];
        }
        // A seed that was used before loses one level, but never drops below the usual one this
        // way.
        return isSeed_ && uses_ > 0 && level > kUsualLevel ? level - 1 : level;
    }

    // The raise of this level, multiplied by the item's power and reduced by a quarter for each earlier use.
    int32_t Raise(int32_t aspect, const std::array<int32_t, 6>& byLevel) const {
        int32_t raise = At(byLevel, Level(aspect));
        if (effect_.Record) raise = raise * effect_.Record->power_[aspect] / 100;
        if (item_.Check(ItemData::FLAG_INFINITY)) return raise;
        // A raise of 100 becomes 75 and then 56 after two earlier uses, unless the usual charge
        // raise caps it lower. A negative raise isn't softened, and items with FLAG_INFINITY never
        // get here.
        for (int32_t use = 0; use < uses_ && raise > 0; use++)
            raise = std::min(raise * 75 / 100, usualCharge_);
        return raise;
    }

    void Begin() {
        up_.QualityUp = Raise(kQuality, kQualityRaises);
        if (model_.chargeType_ != ChargeTypes::None)
            up_.ChargeUp = Raise(kCharge, takesMoney_ ? kMoneyRaises : kPointRaises);
        up_.MoodUp = Raise(kMood, kMoodRaises);

        // Affinities come along only if the item's mood level is worth something. Without them the
        // array stays null, which Rating() relies on.
        if (effect_.Specials.IsNull() || At(kMoodRaises, Level(kMood)) == 0) return;
        up_.AffinityUp = Ints(CustomerZone::data().Length());
        for (const Ints& special : effect_.Specials)
            up_.AffinityUp[special[0]] = special[1];
    }

    void LeaveRoomForGoods() {
        up_.QualityUp /= 2;
        up_.ChargeUp = up_.ChargeUp * 65 / 100;
    }

    // Mood and affinities count for the first use alone, except with ID_SEED_MOOD. A charge in
    // points can be raised again only by seeds.
    void DropWhatWorksOnce() {
        if (item_.id_ != ItemData::ID_SEED_MOOD) {
            up_.MoodUp = 0;
            up_.AffinityUp = nullptr;
        }
        if (model_.chargeType_ == ChargeTypes::Point && !isSeed_) up_.ChargeUp = 0;
    }

    void SlowDownAboveChargeMax() {
        // With a maximum of 1000, a charge of 900 and a raise of 200, the first 100 count in full
        // and the rest for a fifth, which gives 120. Above the maximum the room is 0 and the whole
        // raise is cut to a fifth.
        const int32_t room = std::max(model_.chargeMax_ - model_.GetCharge(), 0);
        if (up_.ChargeUp > room) up_.ChargeUp = room + (up_.ChargeUp - room) / 5;
    }

    // With a limit of 50, a value of 45 takes at most 5 more and one of 60 nothing. Negative
    // raises pass unchanged. The mood is compared as it is in the present season.
    void StopAt(int32_t limit) {
        const auto stop = [=](int32_t& raise, int32_t now) {
            raise = std::min(raise, std::max(limit - now, 0));
        };
        stop(up_.QualityUp, model_.GetQuality());
        stop(up_.ChargeUp, model_.GetCharge());
        stop(up_.MoodUp, model_.GetMood());
    }

    // A value is at most doubled, and never falls to 0.
    void KeepInBounds() {
        const int32_t quality = model_.GetQuality(), charge = model_.GetCharge();
        up_.QualityUp = std::min(up_.QualityUp, quality);
        // Money moves in tens: 187 becomes 180.
        if (takesMoney_) up_.ChargeUp = std::min(up_.ChargeUp, charge) / 10 * 10;
        if (up_.QualityUp < 0) up_.QualityUp = std::max(up_.QualityUp, 1 - quality);
        // A charge of 150 in money can lose 50 at most, since 100 must remain; in points 1 must
        // remain.
        if (up_.ChargeUp < 0) up_.ChargeUp = std::max(up_.ChargeUp, (takesMoney_ ? 100 : 1) - charge);
    }

    Grade Rating() const {
        if (!up_.AffinityUp.IsNull() || (up_.MoodUp > 0 && (isSeed_ || item_.id_ != ItemData::ID_SEED_MOOD)))
            return Grade::Great;
        return isSeed_ ? SeedRating() : MaterialRating();
    }

    // Goods cost a seed one grade, and so does an earlier use.
    Grade SeedRating() const {
        if (up_.QualityUp == 0 && up_.ChargeUp == 0 && up_.MoodUp == 0) return Grade::None;
        if (model_.HasGoods()) return uses_ == 0 ? Grade::Good : Grade::Weak;
        return uses_ == 0 ? Grade::Great : Grade::Good;
    }

    // The sum of both changes in percent of a usual effect. Quality and charge count half each.
    Grade MaterialRating() const {
        if (model_.chargeType_ == ChargeTypes::None) return Grade::None;
        const auto charge = static_cast<float>(usualCharge_);
        // Converts quality into charge. If the usual raises are 100 and 2, a point of quality is
        // worth 50, so +2 and +100 together make 100 percent, while +2 alone makes 50.
        const float worth = charge / static_cast<float>(kQualityRaises[kUsualLevel]);
        const float percent = (worth * static_cast<float>(up_.QualityUp) + static_cast<float>(up_.ChargeUp)) *
                              100 / (2 * charge);
        if (percent <= 0) return percent < 0 ? Grade::Bad : Grade::None;
        return percent < 100 ? Grade::Weak : percent <= 150 ? Grade::Good : Grade::Great;
    }

    const ChipModel& model_;
    const ItemData& item_;
    const ItemEffectData::Effect effect_;
    const int32_t uses_;  // so far
    // Must stay declared before usualCharge_, whose initializer reads takesMoney_.
    const bool isSeed_, takesMoney_;
    const int32_t usualCharge_;
    ChipModel::ItemUseEffect up_;
};

// The pointer leads into the list itself and is valid only until the list grows. Null means there
// is no entry.
auto* FindUse(auto& uses, const ItemData& item) {
    const auto use = std::ranges::find(uses, item.id_, &ChipModel::ItemUse::Item);
    return use == uses.end() ? nullptr : &*use;
}

}  // namespace

ChipModel::ItemUseEffect ChipModel::GetItemUseEffect(const ChipModel& model, const ItemData& item) {
    return NextUse(model, item).Effect();
}

String ChipModel::GetItemUseEffectText(ItemUseEffects effect) {
    static const String marks[] = {u"×", u"×", u"△", u"○", u"◎"};
    // The overload for integers casts without a check, so values outside the grades are caught
    // here before they index the marks.
    if (effect < Grade::Bad || effect > Grade::Great) return u"";
    return form::Macro::LT(marks[static_cast<size_t>(effect)]);
}

int32_t ChipModel::GetItemUseNum(const ItemData& item) const {
    const ItemUse* use = FindUse(itemUseNum_, item);
    return use ? use->Uses : 0;
}

bool ChipModel::CheckItemUseFind(const ItemData& item) const {
    // An entry is enough, even with 0 uses, so this can be true while GetItemUseNum() gives 0.
    return FindUse(itemUseNum_, item);
}

void ChipModel::AddItemUseNum(const ItemData& item, int32_t add) {
    if (ItemUse* use = FindUse(itemUseNum_, item)) {
        use->Uses += add;
    } else {
        itemUseNum_.push_back({item.id_, add});
    }
}

}  // namespace tarnwick::data
