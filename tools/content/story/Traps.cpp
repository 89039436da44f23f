// Values that look harmless in a record, and spoil the game by the rules that reckon with them.
#include <algorithm>

#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/ChartChip.h"
#include "game/data/flights/CityData.h"
#include "game/data/items/GoodsData.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/ItemEffectData.h"
#include "game/data/items/PartsData.h"
#include "game/data/people/Character.h"
#include "game/data/story/GameEventData.h"
#include "game/data/story/RankupData.h"
#include "game/formula/CustomFormula.h"
#include "tools/content/story/Review.h"

namespace tarnwick::content {

using namespace data;
using formula::CustomFormula;

namespace {

// The cases come from the game's own list of stays, so a model that is added there is known here
// without a change.
bool HasTimeline(int32_t modelId) {
    switch (modelId) {
// Turns a line of the list into a case label and drops the timeline. As the labels fall through to
// one return, a model listed twice would not compile.
#define STAY(MODEL, Timeline) case ChipModel::MODEL:
#include "game/game/human/stays/Stays.def"
#undef STAY
        return true;
        default:
            return false;
    }
}

// Looks at one model by itself. What depends on how many models share a trait is left to
// ReviewFacilities.
void ReviewFacility(Review& review, const ChipModel& model) {
    constexpr int32_t kLeastPoints = 9, kFirstClaim = 10, kCheapest = 100, kDearest = 85'000'000,
                      kMostStock = 127;
    // Benches are left out of the rules on visitors and on gardens, whatever flags they have.
    const bool isSeat = model.type_ == ChipModel::TYPE_BENCH;
    const bool isLeisure = model.Check(ChipModel::FLAG_VISIT) && !isSeat;
    const bool bringsCrowds = model.id_ == ChipModel::ID_CONTROL_TOWER || model.id_ == ChipModel::ID_PARKING;
    const auto refuse = [&](bool wrong, const char* why) { review.Refuse(model, wrong, why); };
    refuse(bringsCrowds && !model.Check(ChipModel::FLAG_UNIQUE),
           "each one brings more visitors, so it needs the flag unique");
    refuse(model.Check(ChipModel::FLAG_GARDEN) && model.Check(ChipModel::FLAG_MOOD_EFFECT) && !isSeat,
           "gardens with mood_effect raise each other without end");
    refuse(isLeisure && model.staminaCost_ < 1, "without a staminaCost visitors never tire");
    refuse(isLeisure && model.quality_ < kFirstClaim, "a quality below 10 pleases nobody");
    // Both frames are needed; one of the two isn't enough. Models with a timeline of their own and
    // guest rooms are let off below.
    const bool isSettled = model.payChargeFrame_ != -1 && model.paySatisfactionFrame_ != -1;
    refuse(isLeisure && !isSettled && !HasTimeline(model.id_) && model.type_ != ChipModel::TYPE_GUEST_ROOM,
           "without a payChargeFrame and a paySatisfactionFrame it earns neither money nor fans");
    const auto sellsHere = [&](const GoodsData& goods) { return goods.GetBuildAffinity(&model) > 0; };
    // Asks only for models that start with slots for goods. One kind of goods with an affinity
    // above 0 is enough.
    refuse(model.goodsSlotNumInit_ > 0 && !GoodsData::data().FirstWhere(sellsHere),
           "nobody can build it unless some goods have it among their facilities");
    // A charge of 8 is refused and 9 passes. Models that charge in another way aren't meant.
    refuse(model.chargeType_ == ChipModel::ChargeTypes::Point && model.charge_ < kLeastPoints,
           "points are paid in tens, so a charge below 9 earns none");
    refuse(!model.Check(ChipModel::FLAG_BUILDING) && model.popularity_ > 0,
           "its popularity would count for every cell");
    // What can be neither torn down nor built by the player is taken for scenery.
    refuse(!model.Check(ChipModel::FLAG_DESTRUCT) && model.buildCategory_ == -1 && model.upkeep_ > 0,
           "its upkeep would be due for every piece of the scenery");
    refuse(isLeisure && model.chargeType_ == ChipModel::ChargeTypes::None,
           "an item used on it has nothing to improve without a chargeType");
    // Refuses 1 to 99. A price of 0 passes, as that is simply free.
    refuse(model.buildPrice_ > 0 && model.buildPrice_ < kCheapest, "a price below 100 is rounded to nothing");
    // All three must come together: a unique model that the shop sells may stay if building it
    // costs nothing.
    refuse(model.Check(ChipModel::FLAG_UNIQUE) && model.arrivalCategory_ != -1 && model.buildPrice_ > 0,
           "the shop sells each one, so it is paid for twice unless building is free");
    // The limit itself is refused already: 84,999,999 is the highest price that passes.
    refuse(model.buildPrice_ >= kDearest, "its price overflows as it rises");
    refuse(model.firstHaveNum_ > kMostStock, "a save can't count more than 127 in stock");
}

void ReviewFacilities(Review& review) {
    constexpr int32_t kExams = 4;
    constexpr size_t kModelsForFullMarks = 6;
    for (const ChipModel& model : ChipModel::data())
        ReviewFacility(review, model);
    // The columns are counted from 0 here but from 1 in the complaint, so exam 0 is told as column
    // 1.
    for (int32_t exam = 0; exam < kExams; exam++) {
        const auto models =
            ChipModel::data().Where([=](const ChipModel& model) { return model.examRatios_[exam] > 0; });
        review.Refuse(models.size() < kModelsForFullMarks, "five stars need six facilities in column " +
                                                               std::to_string(exam + 1) + " of examRatios");
    }
    const auto moody = std::ranges::count_if(ChipModel::visitBuilds_,
                                             [](const ChipModel* model) { return model->mood_ > 0; });
    // Refuses more than half: of 20 facilities, 10 with a mood pass and 11 don't.
    review.Refuse(2 * moody > std::ssize(ChipModel::visitBuilds_),
                  "with a mood on most facilities, guests are won before they have seen any");
    // Both traits must be found in the same model; one that charges points and another that is
    // there from the start don't help.
    review.Refuse(!ChipModel::data().FirstWhere([](const ChipModel& model) {
        return model.chargeType_ == ChipModel::ChargeTypes::Point && model.Check(ChipModel::FLAG_INIT);
    }),
                  "research needs a facility from the start whose chargeType is point");
}

void ReviewPeople(Review& review) {
    for (const Character* chara : Character::customers_)
        review.Refuse(*chara, chara->CheckGroupCustomer() && !chara->Check(Character::FLAG_RESIDENT),
                      "a group comes only with the flag resident");
    // Ten known customers pass, the eleventh is too many. Only ordinary ones are counted.
    constexpr std::ptrdiff_t kMostAtFirst = 10;
    const auto known = std::ranges::count_if(Character::customers_, [](const Character* one) {
        return one->Check(Character::FLAG_INIT_FIND) && one->CheckNormalCustomer();
    });
    review.Refuse(known > kMostAtFirst,
                  "each customer is harder to please than the one found before, so few can have init_find");
    // Takes any test on a resident. One person must meet the whole of it, so traits spread over
    // several people don't count.
    const auto anyResident = [](auto fits) { return std::ranges::any_of(Character::residents_, fits); };
    review.Refuse(
        !anyResident([](const Character* one) {
            return one->Check(Character::FLAG_INIT_FIND) && one->age_ == Character::AGE_MIDDLE &&
                   one->gender_ == Character::GENDER_FEMALE;
        }),
        "the first neighbour to call is a woman of middle age with the flags resident and init_find");
    review.Refuse(!anyResident([](const Character* one) {
        return one->Check(Character::FLAG_THIEF) && one->CheckNormalCustomer();
    }),
                  "the pickpocket needs an ordinary resident with the flag thief to dress up as");
    review.Refuse(Character::initCustomers_.size() < 2,
                  "the first flights need two with the flag init_customer");
}

void ReviewWorld(Review& review) {
    for (const CityData& city : CityData::data()) {
        // An empty place among the charas is -1, and has to be ruled out before Get is asked for
        // the record.
        const auto known = std::ranges::count_if(city.charas_, [](int32_t id) {
            return id != -1 && Character::Get(id).Check(Character::FLAG_CITY_FIND);
        });
        // The home city and the last airline's city are exempt from this, but not from the need
        // for a chart_chip below.
        review.Refuse(city, known < 2 && city.id_ != CityData::ID_MY && city.id_ != CityData::ID_VELTO,
                      "its flights are half empty unless two of its charas have the flag city_find");
        const auto isHere = [&](const ChartChip& place) { return place.city_ == city.id_; };
        review.Refuse(city, !ChartChip::data().FirstWhere(isHere),
                      "no route chart shows it without a chart_chip on the maps in maps/chart_map");
    }
    for (const GameEventData& event : GameEventData::data()) {
        // An event without a list can strike anywhere, and so at home too. Leaving the list out is
        // therefore as wrong here as naming the home city.
        const bool mayBeHome = event.cities_.IsNullOrEmpty() || Holds(event.cities_, CityData::ID_MY);
        review.Refuse(event, event.target_ == GameEventData::Targets::City && mayBeHome,
                      "it needs a list of cities without the home city, where it would change nothing");
    }
}

void ReviewGoods(Review& review) {
    for (const GoodsData& goods : GoodsData::data()) {
        // Compares both directions of a pair. If tea names cake with 30 and cake names tea with 0,
        // the complaint falls on tea, the one with the higher number, and not on cake as well.
        // Goods compared with themselves are equal and never refused.
        const auto isDisloyal = [&](const GoodsData& other) {
            return other.GetGoodsAffinity(goods) < goods.GetGoodsAffinity(other);
        };
        review.Refuse(goods, GoodsData::data().FirstWhere(isDisloyal),
                      "what goes with it must name it with the same number, or their order would count");
    }
}

void ReviewRewards(Review& review) {
    constexpr int32_t kMostMood = 10, kStartingMoney = 300'000;
    // Looks at the mood alone: 10 passes, 11 is refused.
    for (const ItemEffectData& effect : ItemEffectData::data())
        review.Refuse(effect, effect.power_[ItemEffectData::EFFID_MOOD] > kMostMood,
                      "its third power is in whole points of mood, not in percent");
    for (const RankupData& rank : RankupData::data())
        for (const Ints& term : rank.terms_)
            review.Refuse(rank, term[0] == RankupData::TERMID_MONEY && term[1] <= kStartingMoney,
                          "a new game has that much money already");
    // Here the number matters and not just the call, because it is shown to the player.
    for (const int32_t id : {ItemData::ID_MEDAL_MONEY, ItemData::ID_MEDAL_POINT})
        review.Refuse(ItemData::Get(id),
                      ArgumentOf(ItemData::Get(id).execsScript_, CustomFormula::GIFT) == -1,
                      "the collector's shop tells the amount of its first [gift]");
    review.Refuse(PartsData::data().With(PartsData::FLAG_ZENTRIK).empty(),
                  "the tycoon needs a part with the flag zentrik to give");
}

}  // namespace

// The passes share nothing but the review, so their order decides only the order of the
// complaints.
void ReviewTraps(Review& review) {
    ReviewFacilities(review);
    ReviewPeople(review);
    ReviewWorld(review);
    ReviewGoods(review);
    ReviewRewards(review);
}

}  // namespace tarnwick::content
