/*
 * Builds what is known about characters before they visit: the shared lists after loading, each
 * one's starting values in a new game, and the moment of being found. OnLoadAll sorts the
 * customers into lists and ranks the ordinary ones within their zone. OnNewGame then derives
 * interests and milestones from the models and requests, so those must be loaded by then.
 * ChangeState hands out the find number on which the difficulty of an ordinary customer later
 * rests.
 */
#include "game/data/people/Character.h"

#include <algorithm>
#include <map>

#include "base/teskel/graph/Graph.h"
#include "framework/map/objects/MapObject.h"
#include "framework/script/ScriptData.h"
#include "game/R.h"
#include "game/S.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/CityData.h"
#include "game/data/people/CustomerZone.h"
#include "game/data/story/QuestData.h"
#include "game/formula/CustomFormula.h"
#include "game/ui/AppDraw.h"

namespace tarnwick::data {

// Indexed by the gender and age constants, so the order here must follow theirs.
const std::array<String, Character::GENDER_END> Character::GENDERNAMES{u"男性", u"女性"};
const std::array<String, Character::AGE_END> Character::AGENAMES{u"若者", u"中年", u"年配"};
// From easiest to hardest. GetClaimText uses half the number of stars as the index.
const std::array<String, 7> Character::CLAIM_TEXT{u"非常に簡単", u"簡単",         u"普通",    u"やや難しい",
                                                  u"難しい",     u"非常に難しい", u"至難の業"};
std::vector<Character*> Character::customers_, Character::initCustomers_, Character::residents_,
    Character::autoFinds_;

// ---- Loading

void Character::OnLoad(DataPointer&) {
    constexpr int32_t kPlainMale = 210, kPlainFemale = 211;
    // Fills an open second body with the plain one for the gender, but only if the first body is
    // set.
    if (bodies_.Length() > 1 && bodies_[0] != -1 && bodies_[1] == -1)
        bodies_[1] = gender_ == GENDER_MALE ? kPlainMale : kPlainFemale;
}

void Character::OnLoadAll() {
    customers_ = data().Where([](const Character& chara) { return chara.type_ == TYPE_CUSTOMER; });
    // Emptied first, so that loading again doesn't list anybody twice.
    initCustomers_ = residents_ = autoFinds_ = {};
    std::map<int32_t, std::vector<Character*>> zones;
    for (Character* chara : customers_) {
        if (chara->Check(FLAG_INIT_CUSTOMER)) initCustomers_.push_back(chara);
        if (chara->Check(FLAG_RESIDENT)) residents_.push_back(chara);
        if (HasLines(chara->termsScript_)) autoFinds_.push_back(chara);
        if (chara->CheckNormalCustomer()) zones[chara->customerZone_].push_back(chara);
    }

    normalCustomerNum_ = 0;
    for (auto& [zone, members] : zones) {
        std::ranges::stable_sort(members, {}, &Character::sort_);
        // A zone enters the map only with its first member, so the size is at least 1 here. The
        // index comes from the rank among the members, on a scale from 0 to 10, and not from the
        // value of sort_.
        const auto last = static_cast<float>(members.size() - 1);
        for (float place = 0; Character * chara : members)
            chara->customerZoneIndex_ = velto::teskel::graph::Graph::Easing(0.0f, 10.0f, last, place++, 0.0f);
        normalCustomerNum_ += static_cast<int32_t>(members.size());
    }
}

// ---- A new game

void Character::OnNewGame() {
    interests_ = ListInterests();
    exp_ = satisfaction_ = 0;
    repeater_ = 1;
    const CityData* home =
        CityData::data().FirstWhere([this](const CityData& city) { return Holds(city.charas_, id_); });
    // The first city that lists this character is its home. Discover takes -1 as living nearby.
    city_ = home ? home->id_ : -1;
    state_ = STATE_UNFINDED;
    if (CheckNormalCustomer()) customerLog_.emplace();
    satisfactionEvents_ = ListMilestones();
}

Ints2 Character::ListInterests() const {
    std::vector<Ints> interests;
    for (const ChipModel* model : ChipModel::visitBuilds_) {
        if (customerZone_ == -1 || model->firstAffinity_[customerZone_] <= 0) continue;
        // Rows for the same model multiply as percentages: 150 and then 50 give 100 → 150 → 75. A
        // row with 0 takes the model off the list. A character without a zone gets no interests.
        int32_t weight = 100;
        for (const Ints& own : collectInterests_)
            if (own[0] == model->id_) weight = own[1] * weight / 100;
        if (weight >= 1) interests.push_back(Ints::Of({model->id_, weight}));
    }
    return Ints2::Of(interests);
}

// Requests whose only condition is a number of this character's fans. Last comes the prize for the highest
// number.
Ints2 Character::ListMilestones() const {
    std::vector<Ints> milestones;
    for (const QuestData* quest : QuestData::autoQuests_) {
        if (quest->termsScript_->Length() != 1) continue;
        const Ints call = quest->termsScript_->GetProperty(formula::CustomFormula::POPULARITY);
        // The call must name this character and carry a number of fans in its third place; shorter
        // calls are passed over.
        if (!call.IsNull() && call.Length() > 2 && call[1] == id_)
            milestones.push_back(Ints::Of({quest->id_, call[2]}));
    }
    std::ranges::stable_sort(milestones, {}, [](const Ints& milestone) { return milestone[1]; });
    // Added after sorting so that it stays last even beside a request for the same number. The id
    // -1 tells it from a request.
    if (Check(FLAG_VFAMILY) || clearPrize_ != -1) milestones.push_back(Ints::Of({-1, REPEATER_MAX}));
    return Ints2::Of(milestones);
}

// ---- Who it is

bool Character::CheckGroupCustomer() const {
    return customerZone_ == CustomerZone::ID_GROUP;
}

int32_t Character::GetGenderBits() const {
    if (!CheckGroupCustomer()) return 1 << gender_;
    // With members of both genders the result is 1 | 2 = 3.
    int32_t bits = 0;
    for (const int32_t member : group_)
        bits |= 1 << Get(member).gender_;
    return bits;
}

float Character::GetMoveSpeed() const {
    return velto::framework::map::objects::MapObject::DEFAULT_MOVE_SPEED;
}

void Character::DrawBustup(velto::teskel::ui::Graphics& g, int32_t x, int32_t y, int32_t) const {
    if (talk_ == -1) return ui::AppDraw::DrawChara(g, x, y, R::Body::BUSTUP, 0, *this);
    ui::AppDraw::DrawResident(g, x, y, R::Resident::BUSTUP, 0, talk_);
}

void Character::ChangeState(int32_t state) {
    // Has to look at the old state, so it stands before the assignment.
    if (state_ == STATE_UNFINDED && state == STATE_FINDED && Check(FLAG_CUSTOMER)) new_ = true;
    state_ = state;
    if (findNo_ != -1 || state != STATE_FINDED) return;
    // The number is given once and then kept. Only ordinary customers move the counter on: if it
    // stands at 5, a special guest gets 5 and so does the next ordinary one, after whom it is 6.
    findNo_ = S::CustomerFindNo();
    if (CheckNormalCustomer()) S::SetCustomerFindNo(findNo_ + 1);
}

}  // namespace tarnwick::data
