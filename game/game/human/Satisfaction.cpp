// How a customer rates the use of a facility. A rating above what it expects earns points, and the points of
// all customers of one kind win fans.
#include <map>

#include "framework/component/WorldComponent.h"
#include "framework/util/VfUtil.h"
#include "game/S.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/items/GoodsData.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/data/story/QuestData.h"
#include "game/game/Human.h"
#include "game/map/Building.h"
#include "game/ui/AppData.h"
#include "game/ui/Fukidashi.h"
#include "game/ui/HotelTime.h"
#include "game/ui/appdata/Lottery.h"

namespace tarnwick::game {

using data::ChipModel;
using data::EventData;
using data::HalvedAbove;
using data::QuestData;
using ui::AppData;
using ui::Fukidashi;
using velto::framework::util::VfUtil;

namespace {

// For each rank of affinity: the lowest percentage of the facility's quality that a customer gives, and the
// chance that he is delighted.
constexpr std::array MIN{70, 75, 80, 85, 90, 92, 94, 96, 98, 99, 100};
// Both tables hold one entry for each rank from 0 to 10. At rank 0 the chance is 0, so such a
// customer is delighted only when forced.
constexpr std::array RATIO{0, 5, 20, 22, 24, 26, 28, 30, 32, 34, 36};

constexpr int32_t kBalloonFrames = 20;

int32_t ByRank(const auto& table, int32_t rank) {
    return table[std::clamp<int32_t>(rank, 0, std::size(table) - 1)];
}

// What a customer says who is delighted with a facility.
int32_t PraiseOf(int32_t modelId) {
    using F = Fukidashi;
    using M = ChipModel;
    static const std::map<int32_t, std::vector<int32_t>> FUKIDASHI_TABLE{
        {M::ID_NAP_ROOM, {F::OHAYOU}},
        {M::ID_VENDOR, {F::UMAI, F::GOKUGOKU}},
        {M::ID_GIFT_SHOP, {F::KORENISIYOU, F::PRESENT}},
        {M::ID_ELECTRO_SHOP, {F::KORENISIYOU, F::PRESENT}},
        {M::ID_BOOK_STORE, {F::KORENISIYOU, F::MEISAKUDA}},
        {M::ID_GODDS_STORE, {F::KORENISIYOU, F::OMOSIROI, F::PRESENT}},
        {M::ID_DRUG_STORE, {F::KORENISIYOU, F::HUMU, F::YOIDOME}},
        {M::ID_MASSAGE_CHAIR, {F::AAA}},
        {M::ID_BOUTIQUE, {F::KORENISIYOU, F::SUTEKI, F::IINE}},
        {M::ID_BENTO, {F::KORENISIYOU, F::ZYURURI, F::TANOSIMI}},
        {M::ID_SWEETS, {F::KORENISIYOU, F::ZYURURI, F::PRESENT}},
        {M::ID_CAFE, {F::UMAI, F::IINE, F::TAMARAN}},
        {M::ID_SUSHI, {F::UMAI, F::IINE, F::TAMARAN}},
        {M::ID_BAR, {F::UMAI, F::IINE, F::TAMARAN}},
        {M::ID_RESTAURANT, {F::UMAI, F::IINE, F::TAMARAN}},
        {M::ID_DINING, {F::UMAI, F::IINE, F::TAMARAN}},
        {M::ID_RENTAL, {F::YOROSIKU, F::ARIGATOU}},
        {M::ID_INFOMATION, {F::NARUHODO, F::HUMU, F::SUTEKI, F::ARIGATOU}},
        {M::ID_CLINIC, {F::NARUHODO, F::HUMU}},
        {M::ID_BEAUTY_SALON, {F::IINE, F::SUTEKI}},
        {M::ID_PC_ROOM, {F::HUMU, F::NARUHODO}},
        {M::ID_SALON, {F::TSUYATSUYA, F::TAMARAN, F::KIMOCHIII}},
        {M::ID_SHRINE, {F::NAMUNAMU}},
        {M::ID_TOILET, {F::FOO}},
        {M::ID_O2CAPSULE, {F::MUNYAMUNYA, F::MATTARI}},
        {M::ID_GOLF_SIM, {F::TANOSII, F::NICESHOT}},
        {M::ID_FLIGHT_SIM, {F::TANOSII, F::OMOSIROI, F::AAA}},
        {M::ID_POST, {F::YOROSIKU}},
        {M::ID_SHOESHINE, {F::IINE, F::SUTEKI, F::PIKAPIKA}},
        {M::ID_COINLOCKER, {F::TANOSIMI, F::YOROSIKU}},
        {M::ID_THEATER_ROOM, {F::OMOSIROI, F::KANDOU, F::NAKERU}},
        {M::ID_DECK, {F::SUTEKI, F::SUBARASII, F::TANOSII, F::KUUHUKU}},
        {M::ID_BATH, {F::FOO, F::MATTARI, F::TAMARAN, F::IIYUDA}},
        {M::ID_FOOT_BATH, {F::FOO, F::KIMOCHIII}},
    };
    const auto row = FUKIDASHI_TABLE.find(modelId);
    if (row == FUKIDASHI_TABLE.end()) return F::TANOSII;
    return ui::Any(row->second);
}

bool IsAtLeisure(const Ref<Human>& agent) {
    constexpr int32_t kBusy =
        Human::FLAG_EXIT | Human::FLAG_BOARDING_ANNOUNCE | Human::FLAG_SKIP_OK | Human::FLAG_ENTRANCE;
    return agent->type_ == Human::TYPE_CUSTOMER && agent->customerType_ != Human::CustomerTypes::Passer &&
           !agent->Check(kBusy);
}

// The more customers there are, the lower the chance. On the first day it is 0.
int32_t ChanceOfDelight(const Human& customer, int32_t affinityRank) {
    const main::GameCalender now = ui::HotelTime::Calender();
    const int32_t chance = ByRank(RATIO, affinityRank);
    if (chance == 0 || (now.Year() == 1 && now.Month() == 4)) return 0;
    const auto crowd = std::ranges::count_if(customer.GetWorld().GetObjects<Human>(), IsAtLeisure);
    // Each further 20 customers add 1 to the divisor: a chance of 20 stays 20 for a crowd of 1 and
    // becomes 10 for 21. The cast to double avoids steps of 20 customers.
    return crowd < 1 ? chance : ToInt(chance / (static_cast<double>(crowd - 1) / 20 + 1));
}

// If a party has split up, its two halves may rate separately. Then each rating counts half.
bool RatesInHalves(const Human& customer) {
    if (customer.groupParent_) return customer.groupChildSatisfact_;
    // The first child speaks for all of them, so the flag has to be the same for the whole party.
    return !customer.groupChildren_.empty() && customer.groupChildren_.front()->groupChildSatisfact_;
}

int32_t PointsOf(const Human& customer, int32_t satisfaction, bool delighted) {
    const data::Character& chara = customer.Character();
    int32_t points = Human::CountSatisfaction(satisfaction, Human::GetClaimValue(customer.GetClaimLevel()));
    // 4 points become 6 plus 1 to 3, so 7 to 9, and even 0 points become 1 to 3. A star guest gets
    // no extra points, but at least 1.
    if (delighted)
        points = chara.IsStarGuest() ? std::max(points, 1) : points * 150 / 100 + VfUtil::Random(3) + 1;
    if (points < 1) return 0;
    if (RatesInHalves(customer)) points = std::max(points / 2, 1);
    const int32_t most = chara.GetSatisfactionMax();
    // The limit applies after the halving. A limit below 1 means none, and invited guests have
    // none.
    return !customer.IsInvited() && most >= 1 ? std::min(points, most) : points;
}

bool CanWinFans(const data::Character& chara) {
    return chara.repeater_ < data::Character::REPEATER_MAX;
}

bool ShowsGain(const Ref<Human>& agent) {
    return agent && !agent->IsDisposed() &&
           (agent->addSatisfactionFrame_ != 0 || agent->addRepeaterFrame_ != 0);
}

}  // namespace

// ---- One use

int32_t Human::GetSatisfaction(Building& facility) {
    return GetSatisfaction(facility, facility.GetQuality(), facility.GetQualityBonus(),
                           facility.GetAffinityBonus(*this), facility.GetAffinityRank(*this));
}

int32_t Human::GetSatisfaction(const Building& facility, int32_t quality, int32_t qualityBonus,
                               int32_t affinityBonus, int32_t affinityRank) const {
    // With an affinity bonus of 120, a quality of 50 and a quality bonus of 10 the worth is 120 *
    // 60 / 100 = 72. Rank 2 then gives 80 to 99 percent of it, so 57 to 71.
    int32_t worth = affinityBonus * (quality + qualityBonus) / 100;
    if (const ChipModel& model = facility.Model(); model.HasGoods()) {
        for (const data::GoodsData* goods : buildGoods_)
            worth += goods->GetQuality(&model) / 2;
    }
    const int32_t satisfaction = worth * (ByRank(MIN, affinityRank) + VfUtil::Random(20)) / 100;
    // Rounding may end in 0, but a facility with a quality of 1 or more still gives 1.
    return satisfaction == 0 && quality >= 1 ? 1 : satisfaction;
}

bool Human::SpecialSatisfaction(Building& facility, bool force, int32_t balloon) {
    const int32_t chance = ChanceOfDelight(*this, facility.GetAffinityRank(*this));
    // Random(100) is at least 0, so a chance of 0 fails unless forced. The balloon is set only
    // after success.
    if (VfUtil::Random(100) >= chance && !force) return false;
    SetFukidashi(balloon == -1 ? PraiseOf(facility.ModelId()) : balloon, kBalloonFrames, 0);
    return true;
}

// One point for each tenth of the claim by which the satisfaction exceeds it. From ten points on, each
// further point needs more.
int32_t Human::CountSatisfaction(int32_t satisfaction, int32_t claim) {
    if (satisfaction < claim) return 0;
    // A claim of 40 has tenths of 4, so a satisfaction of 72 gives 32 / 4 = 8 points. For claims
    // below 10 the tenth would be 0; max makes it 1 and prevents a division by zero.
    int32_t points = HalvedAbove(20, HalvedAbove(10, (satisfaction - claim) / std::max(claim / 10, 1)));
    for (int32_t knee = 15; points > knee; knee += 5)
        points = HalvedAbove(knee, points);
    return points;
}

void Human::PaySatisfaction(Building& facility, int32_t delay, bool special, int32_t balloon) {
    showInviteGague_ = true;
    // A party is rated through its leader; a child rates for itself only with
    // groupChildSatisfact_.
    if (groupParent_ && !groupChildSatisfact_) return;
    if (delay >= 1) {
        // Nothing is rated yet. The facility is kept by its model and cell rather than by a
        // reference.
        addSatisfactionDelay_ = DelayedPayment{0, delay, facility.ModelId(), facility.xi_, facility.yi_};
        return;
    }

    const data::Character& chara = Character();
    // The first rating of all is a sure delight. The mark is set at once, so that no later rating
    // is forced for this reason.
    const bool firstEver = S::FirstSatisfaction() == 0;
    if (firstEver) S::SetFirstSatisfaction(1);
    if (chara.Check(data::Character::FLAG_RESIDENT)) AppData::TryExecEvent(chara, EventData::ID_NEW_MERCHANT);

    const int32_t satisfaction = GetSatisfaction(facility);
    const bool delighted =
        SpecialSatisfaction(facility, special || firstEver || chara.IsStarGuest(), balloon);
    // What an invited guest says doesn't show how satisfied he is.
    if (IsInvited() && GetFukidashiId() != -1)
        SetFukidashi(VfUtil::Random(2) != 0 ? Fukidashi::NARUHODO : Fukidashi::HUMU, kBalloonFrames, 0);
    const int32_t points = PointsOf(*this, satisfaction, delighted);

    facility.AddVisitorRecord(*this, -1, points);
    AddActionRecord(facility, -1, points);
    const String whoAndWhere = GetName() + u"\t" + facility.Model().name_;
    if (points < 1) {
        if (IsInvited()) AppData::TryExecEvent(EventData::ID_QUALITY_LOW, whoAndWhere);
    } else if (chara.GetSatisfactMaxRatio() >= 1) {
        // Once the character can win no more fans, its customers add nothing here, but the event
        // is still tried. Invited guests add their points regardless.
        if (IsInvited() || CanWinFans(chara)) AddSatisfaction(points, RefTo(&facility));
        AppData::TryExecEvent(EventData::ID_FIRST_SATISFACTION, whoAndWhere);
    }
    facility.Model().useNum_++;
}

void Human::AddSatisfaction(int32_t value, const Ref<Building>& facility) {
    data::Character& chara = Leader().Character();
    // The points belong to the leader, and this customer copies the new total, so that both hold
    // the same sum.
    Leader().evalPoints_ += value;
    evalPoints_ = Leader().evalPoints_;
    addEvalPoints_ = value;

    addSatisfactionFrame_ = 1;
    addSatisfactionBuild_ = facility;
    addRepeaterFrame_ = 0;
    // The old numbers are noted before chara.AddSatisfaction changes them; the fans won are the
    // difference afterwards.
    addRepeaterNow_ = chara.repeater_;
    if (IsInvited()) {
        // An invited guest returns below without giving points to his character. The gain shown is
        // the step from inviteSatisfaction_ to the new value, which isn't stored there here.
        addSatisfactionValue_ = CalcInviteSatisfaction() - inviteSatisfaction_;
        addSatisfactionNow_ = inviteSatisfaction_;
        addSatisfactionMax_ = GetEvalMax();
        return;
    }
    addSatisfactionValue_ = value;
    addSatisfactionNow_ = chara.satisfaction_;
    addSatisfactionMax_ = chara.GetSatisfactionMax();
    chara.AddSatisfaction(value);
    addRepeaterUp_ = chara.repeater_ - addRepeaterNow_;
    // One customer shows the gain for its whole kind; another takes over only when that one is
    // gone or has finished.
    if (!ShowsGain(chara.dispSatisfaction_)) chara.dispSatisfaction_ = RefTo(this);
}

// ---- What it expects

float Human::GetClaimLevel() const {
    return TopLeader().Character().GetClaimLevel(&TopLeader());
}

int32_t Human::GetClaimValue(float level) {
    return HalvedAbove(30, ToInt(level * 6 + 8));
}

int32_t Human::GetClaimStars() const {
    return TopLeader().Character().GetClaimStars(&TopLeader());
}

int32_t Human::GetEvalMax() const {
    const int32_t own = Character().satisfactionMax_;
    if (!IsInvited()) return own * 80 / 100;
    const QuestData& quest = QuestData::Get(inviteQuestId_);
    const int32_t usual = quest.type_ == QuestData::Types::Tour ? 100 : 70;
    // Each failed invitation lowers the goal by 5, at most by 10: a tour without a value of its
    // own asks 100, then 95, then 90.
    const int32_t mercy = 5 * std::clamp(quest.inviteFailedCount_, 0, 2);
    return (own == -1 ? usual : own) - mercy;
}

int32_t Human::CalcInviteSatisfaction() const {
    const int32_t most = GetEvalMax();
    // Beyond the goal only a third counts: with a goal of 90, 120 points give 90 + 30 / 3 = 100.
    return evalPoints_ <= most ? evalPoints_ : most + (evalPoints_ - most) / 3;
}

int32_t Human::CustomerSatisfactionFilter(int32_t satisfaction) const {
    const int64_t asked = IsInvited() ? QuestData::Get(inviteQuestId_).conditionValue_ : -1;
    // With 400 asked, a satisfaction of 70 has a surplus of 30 and gives 10. Without such a
    // condition, ten times the claim level is subtracted.
    const int32_t surplus =
        satisfaction - (asked != -1 ? static_cast<int32_t>(asked / 10) : ToInt(GetClaimLevel() * 10));
    // A surplus from -2 to 2 counts as 1 if there is any satisfaction; a larger shortfall gives a
    // negative result.
    return satisfaction >= 1 && surplus / 3 == 0 ? 1 : surplus / 3;
}

// ---- The visit as a whole

int32_t Human::GetEstimationRatio() const {
    const int32_t full = Character().GetSatisfactMaxRatio() * 30 / 100;
    // With a maximum of 100, full is 30, and 15 points give 50 percent. A full of 0 is caught
    // before the division.
    return full == 0 ? 0 : HalvedAbove(full, evalPoints_) * 100 / full;
}

int32_t Human::GetEstimationRank() const {
    constexpr std::array<int32_t, SATISFACTION_RANK_MAX> kLeastRatio{1, 11, 51, 81, 100};
    // upper_bound counts the thresholds that the ratio has reached: 0 gives rank 0, 50 gives 2,
    // 100 gives 5. PayEstimation uses the rank as an index, so kByRank needs one row more than
    // there are thresholds.
    return static_cast<int32_t>(std::ranges::upper_bound(kLeastRatio, GetEstimationRatio()) -
                                kLeastRatio.begin());
}

void Human::PayEstimation() {
    struct Verdict {
        int32_t bonus, chance, balloon;
    };
    constexpr Verdict kByRank[] = {
        {0, 30, Fukidashi::MANZOKU1},  {1, 30, Fukidashi::MANZOKU2},  {4, 30, Fukidashi::MANZOKU3},
        {10, 30, Fukidashi::MANZOKU4}, {15, 50, Fukidashi::MANZOKU5}, {20, 100, Fukidashi::MANZOKU6},
    };
    if (IsInvited()) return;
    data::Character& chara = Character();
    // The rank is taken before the bonus, because AddSatisfaction raises evalPoints_, from which
    // it is computed.
    const int32_t rank = GetEstimationRank();
    const Verdict& verdict = kByRank[rank];
    if (rank >= 1 && CanWinFans(chara)) AddSatisfaction(verdict.bonus, nullptr);

    // A rank above the previous best is spoken of for certain, so the comparison has to come
    // before the best is updated.
    const bool speaks = VfUtil::Random(100) < verdict.chance || rank > chara.highEstimationRank_;
    chara.highEstimationRank_ = std::max(chara.highEstimationRank_, rank);
    if (speaks) SetFukidashi(verdict.balloon, kBalloonFrames, 0);
}

}  // namespace tarnwick::game
