// What a customer wants to visit, and the log of where it has been.
#include "base/teskel/graph/Graph.h"
#include "framework/map/VfMap.h"
#include "framework/util/VfUtil.h"
#include "game/S.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/people/Character.h"
#include "game/data/people/InterestData.h"
#include "game/data/story/FairData.h"
#include "game/game/Human.h"
#include "game/game/events/Fair.h"
#include "game/map/Building.h"
#include "game/ui/AppData.h"

namespace tarnwick::game {

using data::ChipModel;
using data::InterestData;
using map::human::ActionRecord;
using map::human::InterestElement;
using velto::framework::util::VfUtil;
using velto::teskel::graph::Graph;

namespace {

// How many percent of the customers of a zone aren't interested in a model.
int32_t CutRatio(const ChipModel& model, int32_t zone) {
    // A zone outside the model's table, such as a negative one, counts as 0, so its customers
    // aren't held back.
    return zone >= 0 && zone < model.interestCutRatio_.Length() ? model.interestCutRatio_[zone] : 0;
}

// In percent. Where there is little to choose from, customers take what there is.
int32_t Choosiness(Human& customer) {
    // A model counts as a choice if the customer has some interest in it, the map has at least
    // one, and its cut splits the zone. A cut of 0 or 100 doesn't, as it treats all customers of
    // the zone alike.
    const auto choices = std::ranges::count_if(customer.interest_, [&](const InterestElement& interest) {
        const ChipModel* model = interest.Model();
        const int32_t cut = model ? CutRatio(*model, customer.Character().customerZone_) : 0;
        return interest.Value() > 0 && cut > 0 && cut < 100 && customer.Map->GetModelNum(model->id_) > 0;
    });
    // The first choice is taken off: one choice gives step 0, two give step 1.
    return Graph::Easing(0, 100, 3, static_cast<int32_t>(choices) - 1, 0);
}

// True if the customer ignores the model for now. Invited guests are keener: with full choosiness
// and a ratio of 40, the cut is 40 for others, but 40 / 4 = 10 for an invited guest. Good temper
// then halves the cut and doubles the keep, bad temper does the opposite.
bool PassesBy(const Human& customer, const ChipModel& model, int32_t choosiness) {
    const bool good = customer.temper_ == Human::Temper::Good, bad = customer.temper_ == Human::Temper::Bad;
    const int32_t eagerness = !customer.IsInvited() ? 1 : good ? 3 : 4;
    int32_t cut = choosiness * CutRatio(model, customer.Character().customerZone_) / (100 * eagerness);
    int32_t keep = model.visitRatio_ * eagerness;
    if (good) keep *= 2, cut /= 2;
    if (bad) keep /= 2, cut *= 2;
    // The first few customers of a day aren't choosy at all.
    if (!bad) keep = Graph::Easing(100, keep, 4, S::DayLodgingCustomers() - 2, 0);

    // Two separate draws have to go well. With a cut of 40 and a keep of 50, about 60% of 50%, so
    // 30 in 100 customers, stay interested.
    if (VfUtil::Random(100) < cut) return true;
    return VfUtil::Random(100) >= keep;
}

// Gives -1 if there is no fair or it hasn't begun yet.
int32_t ModelOfFair() {
    const Ref<Fair>& fair = ui::AppData::GetInstance().fair_;
    return fair && S::Gametime() >= fair->beginTime_ ? data::FairData::Get(fair->fairId_).facility_ : -1;
}

// For a value of 120, Up gives 220, Down 60, Great 200, Good 120, Bad 50 and Lost 0. Great and
// Good are lower limits, so they don't reduce a higher value.
int32_t Changed(int32_t value, InterestData::Values change) {
    using Values = InterestData::Values;
    switch (change) {
        case Values::Up:
            return value + 100;
        case Values::Down:
            return value / 2;
        case Values::Great:
            return std::max(value, 200);
        case Values::Good:
            return std::max(value, 100);
        case Values::Bad:
            return std::min(value, 50);
        case Values::Lost:
            return 0;
        default:
            return value;
    }
}

// Counts the use and sets the value to 0. Either is enough to keep the facility off the wish list
// in Leisure.cpp. An id that the customer has no interest in is ignored.
void Use(map::human::HumanInterest& interests, int32_t id) {
    InterestElement* interest = interests.Search(id);
    if (!interest) return;
    interest->SetUseCount(interest->UseCount() + 1);
    interests.SetItem(id, 0);
}

// An event's number and the id of a used model are looked up in the same column, which is why both
// forms of ChangeInteresting can share this.
const InterestData* ChangeAfter(int32_t eventId) {
    return InterestData::data().FirstWhere(
        [&](const InterestData& change) { return change.event_ == eventId; });
}

// Here -1 means "nothing yet", not an amount. The first real amount replaces it: -1 plus 300 is
// 300, and 50 more make 350.
void AddTo(int32_t& sum, int32_t amount) {
    if (amount != -1) sum = (sum == -1 ? 0 : sum) + amount;
}

}  // namespace

void Human::ResetRemoveInterst() {
    // Yesterday's marks must not linger on interests that the second loop skips: those without a
    // model, and the one featured by the fair.
    for (InterestElement& interest : interest_)
        if (interest.Id() >= 0) interest.SetRemove(false);
    const int32_t choosiness = Choosiness(*this);
    const int32_t featured = ModelOfFair();
    for (InterestElement& interest : interest_) {
        const ChipModel* model = interest.Model();
        if (model && model->id_ != featured) interest.SetRemove(PassesBy(*this, *model, choosiness));
    }
    interest_.Sort();
}

void Human::InterestChange(const InterestData& change) {
    // One use is forgiven before the rows are applied, so that what was used once by day can be
    // visited again at night. Its value is still 0 from that use, so a row has to raise it as
    // well.
    if (change.event_ == static_cast<int32_t>(InterestData::Events::Evening)) {
        constexpr auto kRevisit = static_cast<int64_t>(InterestData::Flags::NightRevisit);
        for (const InterestData* again : InterestData::data().With(kRevisit)) {
            InterestElement* interest = interest_.Search(again->event_);
            if (interest && interest->UseCount() > 0) interest->SetUseCount(interest->UseCount() - 1);
        }
    }
    for (const data::Ints& row : change.interests_) {
        const int32_t target = row[0];
        const auto how = static_cast<InterestData::Values>(row[1]);
        // The result is kept at 0 or above, since halving or capping a negative value would leave
        // it negative.
        if (how != InterestData::Values::None)
            interest_.SetItem(target, std::max(Changed(interest_.Item(target), how), 0));
    }
    // This comes last, so that the value ends at 0 even if one of the rows has just raised it.
    Use(interest_, change.event_);
}

void Human::ChangeInteresting(int32_t eventId) {
    if (const InterestData* change = ChangeAfter(eventId)) InterestChange(*change);
}

// Without a record of its own, the model is still marked as used. With one, InterestChange does
// that at the end.
void Human::ChangeInteresting(const ChipModel& used) {
    if (const InterestData* change = ChangeAfter(used.id_)) return InterestChange(*change);
    Use(interest_, used.id_);
}

// ---- The log

void Human::AddActionRecord(const Building& building, int32_t money, int32_t satisfaction) {
    // A party keeps one log, that of its top leader, even while it is split up.
    Human& leader = TopLeader();
    std::vector<ActionRecord>& log = leader.actionRecord_;
    // Just the last entry is compared, and by model. Two visits in a row to facilities of the same
    // model therefore share one entry, and their amounts add up.
    if (log.empty() || log.back().ModelId != building.ModelId()) {
        // A visit is logged before it is paid for. So a payment without its visit is ignored, unless the
        // party has split up: then the other half may have gone elsewhere in between.
        const bool pays = money != -1 || satisfaction != -1;
        if (pays && !leader.CheckDisbandGroup()) return;
        log.emplace_back(building);
    }
    AddTo(log.back().Charge, money);
    AddTo(log.back().Satisfaction, satisfaction);
}

bool Human::ExistActionRecord(const ChipModel& model) const {
    // Models are compared by address, and the log searched is the agent's own, not that of its
    // leader.
    return std::ranges::find(actionRecord_, &model, &ActionRecord::Model) != actionRecord_.end();
}

int32_t Human::GetOutdoorVisitCount() const {
    // Entries without a model don't count, and visits in a row to the same model count once, as
    // they share an entry.
    return static_cast<int32_t>(std::ranges::count_if(
        actionRecord_, [](const ActionRecord& use) { return use.Model() && use.Model()->CheckOutVisit(); }));
}

}  // namespace tarnwick::game
