// Plays the tables through in thought: from what a new game has, to all that this leads to. Terms are taken
// to hold some day.
#include <algorithm>
#include <set>

#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/CityData.h"
#include "game/data/flights/CityEvent.h"
#include "game/data/items/CategoryData.h"
#include "game/data/items/GoodsData.h"
#include "game/data/items/ItemData.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/data/story/QuestData.h"
#include "game/data/story/RankupData.h"
#include "game/formula/CustomFormula.h"
#include "tools/content/story/Review.h"

namespace tarnwick::content {

using namespace data;
using F = formula::CustomFormula;

namespace {

// A player may never meet these, so nothing may hang on them alone.
constexpr int32_t kChanceEvents[] = {
    EventData::ID_FIRST_EXIT,      EventData::ID_SANDWICH_GET,        EventData::ID_DINING_GOODS_ADDITION,
    EventData::ID_APPEAR_NAP_ROOM, EventData::ID_PARTS_UPGRADE_QUEST, EventData::ID_LANDINGSLOT_FULL,
    EventData::ID_ACQUIRE_MEDAL,   EventData::ID_NEW_MERCHANT,        EventData::ID_QUEST_APPEAR};

// The first argument of [special], with what it opens. The words end the sentence "no script opens
// the shop with [special] 2".
constexpr std::pair<int32_t, const char*> kOpenings[] = {
    {2, "the shop"},       {4, "the requests"},           {8, "the flight plans"}, {9, "the chart"},
    {10, "research"},      {12, "the inspections"},       {14, "improvements"},    {17, "the world"},
    {23, "part upgrades"}, {24, "the check of suspects"}, {25, "fairs"},           {27, "the ranks"},
    {28, "the rating"}};

// All that is reached, each under the property with which a script gives it.
class Reach {
public:
    // Goes round until a round adds nothing, because a later step may open what an earlier one has
    // passed over. If a city gives the telephone in the first round, a mayor's request can be
    // followed only in the second, and its reward may lead further still. Things are only ever
    // added, so an unchanged size means that nothing new was found.
    Reach() {
        // No set has SIZE_MAX entries, so the first round is run although nothing is reached yet.
        for (size_t before = SIZE_MAX; before != reached_.size();) {
            before = reached_.size();
            FollowStory();
            FollowRequests();
            FollowCities();
        }
    }

    bool Has(int32_t property, int32_t id) const { return reached_.contains({property, id}); }
    bool Has(const CityData& city) const {
        return city.Check(CityData::FLAG_INIT_FIND) || Has(F::CITY, city.id_);
    }
    // One telephone is enough here for the requests of all mayors. Whether there are enough of
    // them is left to ReviewPhones.
    bool Has(const QuestData& quest) const {
        const bool byPhone = quest.Check(QuestData::FLAG_MAYOR) && Has(F::ITEM, ItemData::ID_PHONE);
        return quest.Check(QuestData::FLAG_INIT_FIND) || HasLines(quest.termsScript_) || byPhone ||
               quest.id_ == QuestData::ID_FAIR || Has(F::QUEST, quest.id_);
    }
    // The flag init_find counts only for subjects of research. Other items need terms, a shop that
    // sells them, or a script, reward or gift that hands them over.
    bool Has(const ItemData& item) const {
        const bool isSubject = item.category_ == CategoryData::ID_RESEARCH;
        return (isSubject && item.Check(ItemData::FLAG_INIT_FIND)) || HasLines(item.termsScript_) ||
               item.saleShop_ != -1 || Has(F::RESEARCH_ITEM, item.id_) || Has(F::ITEM, item.id_);
    }
    // For properties where it matters only that some script calls them, whatever the number.
    bool HasAny(int32_t property) const {
        return std::ranges::any_of(reached_, [=](const auto& one) { return one.first == property; });
    }

private:
    void Add(int32_t property, int32_t id) { reached_.emplace(property, id); }
    // Items and facilities share one row of numbers: the first kIdsPerTable are items, the next as
    // many are facilities. So 5 is item 5, and kIdsPerTable + 5 is facility 5. Anything outside
    // both, such as the -1 of a request without a reward, is dropped.
    void AddThing(int32_t code) {
        if (code >= 0 && code < 2 * kIdsPerTable)
            Add(code < kIdsPerTable ? F::ITEM : F::BUILD, code % kIdsPerTable);
    }

    // Takes the calls of all branches, as if each IF came true one day. The first group of
    // properties is entered under the id as written. The second names things by the shared
    // numbers, so it goes through AddThing and ends up under ITEM or BUILD, never under GIFT or
    // SALE.
    void Follow(const Script& script) {
        for (const int32_t property : {F::BUILD, F::GOODS, F::AIRPLANE, F::CITY, F::AIRLINE, F::CUSTOMER,
                                       F::QUEST, F::RESEARCH_ITEM, F::SPECIAL, F::LANDTICKET_SALES})
            for (const int32_t id : FirstArguments(script, property))
                Add(property, id);
        for (const int32_t property : {F::ITEM, F::GIFT, F::SALE})
            for (const int32_t code : FirstArguments(script, property))
                AddThing(code);
    }

    void FollowStory() {
        // An event of chance is passed over only while it has no terms. With terms it is followed
        // like the others.
        for (const EventData& event : EventData::data())
            if (HasLines(event.termsScript_) || std::ranges::count(kChanceEvents, event.id_) == 0)
                Follow(event.execsScript_);
        for (const RankupData& rank : RankupData::data())
            Follow(rank.script_);
        // Asks what has been reached so far, so an item that is found later in a round has its
        // script followed in the next.
        for (const ItemData& item : ItemData::data())
            if (Has(item)) Follow(item.execsScript_);
    }

    void FollowRequests() {
        for (const QuestData& quest : QuestData::data()) {
            if (!Has(quest)) continue;
            AddThing(quest.rewardItem_);
            for (const Script& script : {quest.findScript_, quest.completeScript_, quest.inviteSucceed_})
                Follow(script);
        }
    }

    void FollowCities() {
        for (const CityData& city : CityData::data()) {
            if (!Has(city)) continue;
            // A gift is a pair, the thing and how many of it. Only the thing matters here;
            // ReviewPhones reads the number.
            for (const Ints& gift : city.goalItems_)
                AddThing(gift[0]);
            // Only the first of this city's charas is sure to come. HasCustomer therefore leaves
            // its other charas out of those who fly in.
            if (city.id_ == CityData::ID_VELTO) Add(F::CUSTOMER, city.charas_[0]);
            for (const CityEvent* story : city.events_) {
                Add(F::CUSTOMER, story->chara_);
                Add(F::QUEST, story->questId_);
                AddThing(story->itemId_);
                // The script counts only in a story that brings neither a customer nor a request.
                if (story->chara_ == -1 && story->questId_ == -1) Follow(story->script_);
            }
        }
    }

    // Pairs of property and id. Being a set, it doesn't grow when something is reached twice, and
    // the loop in the constructor relies on that to come to an end.
    std::set<std::pair<int32_t, int32_t>> reached_;
};

bool HasBuildable(const Reach& reach, const ChipModel& model) {
    // A first stock of 0 still counts as sold; only a negative one, or the lack of an
    // arrivalCategory, keeps a model out of the shop.
    const bool isSold = model.saleNumFirst_ >= 0 && model.arrivalCategory_ != -1;  // the shop lists no other
    return model.Check(ChipModel::FLAG_INIT) || isSold || model.firstHaveNum_ > 0 ||
           reach.Has(F::BUILD, model.id_);
}

// Only an ordinary customer can come without being invited. The last airline brings nobody who isn't known.
bool HasCustomer(const Reach& reach, const Character& chara) {
    const bool fliesIn = chara.Check(Character::FLAG_CITY_FIND) &&
                         !Holds(CityData::Get(CityData::ID_VELTO).charas_, chara.id_);
    const bool turnsUp = fliesIn || HasLines(chara.termsScript_);
    // The ordinary kind is asked for only of those who turn up by themselves. With init_find, or
    // brought by a script or a city's story, any kind will do.
    return chara.Check(Character::FLAG_INIT_FIND) || (turnsUp && chara.CheckNormalCustomer()) ||
           chara.id_ == Character::ID_EMPLOYEE || reach.Has(F::CUSTOMER, chara.id_);
}

void ReviewRecords(Review& review, const Reach& reach) {
    // Takes whether the record can be had, and turns it round for Refuse, which wants to know what
    // is wrong.
    const auto want = [&](const auto& record, bool has) {
        review.Refuse(record, !has, "nothing that a player is sure to meet leads to it");
    };
    // Without a buildCategory a model isn't looked at, so scenery raises no complaint.
    for (const ChipModel& model : ChipModel::data())
        if (model.buildCategory_ != -1) want(model, HasBuildable(reach, model));
    for (const GoodsData& goods : GoodsData::data())
        want(goods, goods.Check(GoodsData::FLAG_INIT_FIND) || reach.Has(F::GOODS, goods.id_));
    for (const ItemData* subject : ItemData::researchItems_)
        want(*subject, reach.Has(*subject));
    // Of the items that are no subjects of research, only these two are asked for.
    for (const int32_t id : {ItemData::ID_MEDAL, ItemData::ID_AUB})
        want(ItemData::Get(id), reach.Has(F::ITEM, id));
    for (const QuestData& quest : QuestData::data())
        want(quest, reach.Has(quest));
    for (const CityData& city : CityData::data())
        want(city, reach.Has(city));
    for (const AirlineData* airline : AirlineData::companies_)
        want(*airline, airline->Check(AirlineData::FLAG_INIT_FIND) || reach.Has(F::AIRLINE, airline->id_));
    // Those with the flag special are left out, not refused.
    for (const Character* chara : Character::customers_)
        if (!chara->Check(Character::FLAG_SPECIAL)) want(*chara, HasCustomer(reach, *chara));
}

void ReviewCities(Review& review, const Reach& reach) {
    constexpr size_t kFriendsForTheWorld = 3;
    // Becomes the longest distance among the aircraft that can be had. If there are none it stays
    // 0, and any city farther away than that is refused.
    int32_t range = 0;
    for (const AirplaneData& model : AirplaneData::data())
        if (reach.Has(F::AIRPLANE, model.id_)) range = std::max(range, model.distance_);
    for (const CityData& city : CityData::data()) {
        // A city exactly at the end of the range can still be reached.
        review.Refuse(city, city.distance_ > range, "no aircraft that a player can get flies so far");
        review.Refuse(city, city.goalItems_.Length() > 0 && city.mayor_ == -1,
                      "it needs a mayor to hand over its goalItems");
    }
    const auto friends = CityData::data().Where([](const CityData& city) {
        return city.Check(CityData::FLAG_NATIONAL) && city.goalItems_.Length() > 0;
    });
    review.Refuse(friends.size() < kFriendsForTheWorld,
                  "the world opens only after three cities at home have given their goalItems");
}

// Each telephone can call only one mayor.
void ReviewPhones(Review& review, const Reach& reach) {
    // Adds up the numbers of the gifts, not the gifts: one gift of three telephones calls three
    // mayors.
    int32_t phones = 0;
    for (const CityData& city : CityData::data())
        for (const Ints& gift : city.goalItems_)
            if (gift[0] == ItemData::ID_PHONE) phones += gift[1];
    // Requests with terms, or brought by a script or a city's story, don't need a call, so they
    // use up no telephone.
    const auto waiting = QuestData::data().Where([&](const QuestData& quest) {
        return quest.Check(QuestData::FLAG_MAYOR) && !HasLines(quest.termsScript_) &&
               !reach.Has(F::QUEST, quest.id_);
    });
    // Three waiting requests with three telephones pass; a fourth request is refused. The
    // complaint names no record, since it is the sum that is wrong.
    review.Refuse(std::ssize(waiting) > phones,
                  "there are more mayors to call than telephones among the goalItems");
}

void ReviewRanks(Review& review) {
    // Two different stocks: facilities that visitors use, and requests without the flag delete.
    const auto models = std::ssize(ChipModel::visitBuilds_);
    const auto requests = std::ssize(
        QuestData::data().Where([](const QuestData& quest) { return !quest.Check(QuestData::FLAG_DELETE); }));
    for (const RankupData& rank : RankupData::data()) {
        for (const Ints& term : rank.terms_) {
            // The number asked for stands third in a term on facilities but second in one on
            // requests. Asking for exactly as many as there are is allowed: with 20 such
            // facilities, 20 passes and 21 is refused.
            review.Refuse(rank,
                          (term[0] == RankupData::TERMID_FACILITY && term[2] > models) ||
                              (term[0] == RankupData::TERMID_QUEST && term[1] > requests),
                          "it asks for more than the tables hold");
        }
    }
}

}  // namespace

void ReviewReach(Review& review) {
    // Finished before the first check and const from then on, so the order of the checks below
    // changes only the order of the complaints.
    const Reach reach;
    for (const auto& [special, what] : kOpenings)
        review.Refuse(!reach.Has(F::SPECIAL, special),
                      "no script opens " + std::string(what) + " with [special] " + std::to_string(special));
    review.Refuse(!reach.HasAny(F::LANDTICKET_SALES),
                  "without [landticket_sales] only one plot is ever sold");
    ReviewRecords(review, reach);
    ReviewCities(review, reach);
    ReviewPhones(review, reach);
    ReviewRanks(review);
}

}  // namespace tarnwick::content
