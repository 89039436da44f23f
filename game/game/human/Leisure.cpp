// What a customer does with its spare time. It lists the facilities that it is interested in, may use and can
// pay for, and goes to the one that Choice.cpp chooses. A thief only pretends to do so.
#include "game/data/Rules.h"
#include "game/data/items/GoodsData.h"
#include "game/data/items/PartsData.h"
#include "game/data/people/InterestData.h"
#include "game/game/human/Walkers.h"
#include "game/ui/Fukidashi.h"

namespace tarnwick::game {

using namespace walkers;
using data::GoodsData;
using map::human::InterestElement;

namespace {

// A wish of this strength ends the search in Collect, and also spares the choice the last doubts
// in Declines.
constexpr int32_t kStrongInterest = 1000;

bool IsHungry(const Human& customer) {
    // Below 100, meals are ruled out and a shop has to offer a drink or something sweet.
    return customer.appetite_ >= 100;
}

bool IsFurniture(const ChipModel& model) {
    // These are no wishes: Suits refuses them, and a lodger on one of them doesn't count as being
    // on the move.
    return IsBench(model) || model.type_ == ChipModel::TYPE_GUEST_ROOM;
}

// ---- The candidates

class WishList {
public:
    explicit WishList(Human& customer)
        : customer_(customer), isGuest_(customer.customerType_ == CustomerTypes::Guest) {}

    void Collect() {
        // The interests must be sorted before this, as PursueInterests does. Stopping at a craving
        // makes sense just because weaker wishes follow.
        const auto& byModel = customer_.Map->ModelTable();
        for (const InterestElement& interest : customer_.interest_) {
            if (interest.Value() < 1 || interest.UseCount() > 0) continue;
            if (const ChipModel* model = interest.Model()) {
                const auto& facilities = map::At(byModel, model->id_);
                if (!facilities.empty() && Suits(*model)) Consider(*model, facilities);
            }
            // A strong wish that can't be met doesn't end the search. With wishes of 1500, 1200
            // and 300, and no facility for the first, the search goes on to 1200 and stops there
            // if that one adds a facility. Guests look through their whole list.
            isCraving = !isGuest_ && !stays.empty() && interest.Value() >= kStrongInterest;
            if (isCraving) return;
        }
    }

    // Free facilities don't count here. A customer who could afford none of those that charge
    // lacks money, even if stays holds some that are free.
    bool LacksMoney() const { return tooDear_ && !affordable_; }

    std::vector<Human::BuildStay> stays;
    bool isCraving = false;  // one wish is so strong that weaker ones weren't considered

private:
    bool Suits(const ChipModel& model) const {
        // A model that costs no stamina suits even an exhausted customer.
        const bool isTooTired =
            model.staminaCost_ >= 1 && static_cast<float>(model.staminaCost_) > customer_.stamina_;
        const bool wantsNoMeal =
            model.visitPurpose_ == ChipModel::VisitPurposes::Meal && !IsHungry(customer_);
        if (IsFurniture(model) || isTooTired || wantsNoMeal) return false;
        // A guest with this flag accepts nothing but a café. PursueInterests clears the flag once
        // a visit has been chosen.
        if (isGuest_) return !customer_.Check(Human::FLAG_FIRST_RESIDENT) || model.id_ == ChipModel::ID_CAFE;
        // Other customers need a model that can be visited indoors, and a party of two or more
        // needs one that takes groups.
        return model.CheckInVisit() && S::CustomerPositiveness() != 0 &&
               (customer_.groupChara_.size() < 2 || model.groupTowards_);
    }

    // Drinks and sweets are welcome even if the customer isn't hungry.
    bool Tempts(const GoodsData* goods) const {
        // An empty shelf, which has no goods, tempts nobody.
        return goods && (IsHungry(customer_) || goods->dishCategory_ == GoodsData::DISHCATE_DRINK ||
                         goods->dishCategory_ == GoodsData::DISHCATE_SWEETS);
    }

    // Visitors who don't fly come to spend money, so they ignore what is free.
    bool Affords(const ChipModel& model, const map::Building& facility) {
        // A charge of another type than money counts as free.
        const int32_t charge = model.chargeType_ == ChipModel::ChargeTypes::Money ? facility.GetCharge() : 0;
        if (charge < 1) return !isGuest_;
        // A cashless facility takes customers whatever they have on them. Otherwise, with 300 in
        // hand, a charge of 200 is noted as affordable and one of 500 as too dear.
        const bool canPay =
            customer_.Money() >= charge || facility.GetPartsId() == data::PartsData::ID_CASHLESS;
        (canPay ? affordable_ : tooDear_) = true;
        return canPay;
    }

    void Consider(const ChipModel& model, const map::VfMap::Buildings& facilities) {
        const bool sellsGoods = model.HasGoods();
        const auto tempts = [&](const GoodsData* goods) { return Tempts(goods); };
        for (const Ref<map::VfBuilding>& building : facilities) {
            map::Building& facility = FacilityOf(*building);
            // This is asked before the price, so that a shop with nothing tempting doesn't make
            // the customer seem short of money.
            if (sellsGoods && std::ranges::none_of(facility.goods_, tempts)) continue;
            if (Affords(model, facility)) stays.push_back({RefTo(&facility)});
        }
    }

    Human& customer_;
    const bool isGuest_;
    bool affordable_ = false, tooDear_ = false;
};

// In percent. It grows with what the guest has already done, and towards the evening.
int32_t ChanceOfGoingHome(const Human& guest) {
    // In percent, for one to five or more things done. Night counts as two more: after two visits
    // it is 10 by day and 40 at night.
    constexpr std::array kOfLongVisit{5, 10, 20, 40, 60};
    if (S::CustomerPositiveness() == 0) return 100;
    const int32_t done = static_cast<int32_t>(guest.actionRecord_.size()),
                  hour = HotelTime::Calender().Hour();
    // The chance is 50 from this hour and 100 two hours later. Drivers who have done something
    // start at 16, so all of them are leaving by 18; the others have until 20.
    const int32_t evening = guest.Check(Human::FLAG_DRIVER) && done >= 1 ? 16 : 18;
    if (hour < 5 || hour >= evening + 2) return 100;
    if (hour >= evening) return 50;
    // Nobody goes home during the day before having done something.
    if (done == 0) return 0;
    if (!guest.longVisitGuest_) return done == 1 ? 40 : 100;
    return map::At(kOfLongVisit, std::min(done + (HotelTime::IsNight() ? 2 : 0), 5) - 1);
}

// A passenger whose flight leaves tomorrow stays for the night.
void PlanNight(Human& passenger) {
    // A bedtime of -1 means that none is set. A passenger who has one keeps it.
    if (passenger.bedTime_ == -1 && passenger.plan_ && HotelTime::IsNight() &&
        HotelTime::Time() <= GameCalender(passenger.plan_->time_).At(HotelTime::STOP_HOUR))
        passenger.ResetActionTime();
}

// ---- Second thoughts

bool LeadsOn(const ChipModel& visited, const ChipModel& next) {
    // These are the rows that InterestChange applies: first the model, then the kind of change.
    // The visited model leads on if its record has a row for the next one with a kind of 1 or
    // more.
    const auto raises = [&](const data::Ints& change) { return change[0] == next.id_ && change[1] >= 1; };
    return data::InterestData::data().FirstWhere([&](const data::InterestData& record) {
        return record.event_ == visited.id_ && std::ranges::any_of(record.interests_, raises);
    });
}

bool IsLodgerOnTheMove(const Human& customer) {
    const map::MapChip* chip = ChipUnder(customer);
    const ChipModel* ground = chip ? chip->Model() : nullptr;
    // Ground without a model, or no cell at all, doesn't count as being on the move.
    return customer.lodgingDaysMax_ != 0 && !IsSettled(customer) && ground && !IsFurniture(*ground);
}

// Decides whether the customer drops a choice that has already been made. Outdoor facilities,
// invited guests and immigrators are exempt.
bool Declines(const Human& customer, const Human::ChoiceData& choice, const ChipModel* lastVisited) {
    const ChipModel& model = choice.build_.Building->Model();
    if (!model.CheckInVisit() || customer.IsInvited() || customer.customerType_ == CustomerTypes::Immigrator)
        return false;
    // The weaker the interest, the more likely a refusal: at 60 the limit is 30, so about seven in
    // ten decline. A bad temper declines outright below 100.
    if (choice.interst_ < 100 &&
        (VfUtil::Random(100) > choice.interst_ / 2 || customer.temper_ == Human::Temper::Bad))
        return true;
    // From here on, two of three choices are accepted without further questions.
    if (customer.interest_.Item(model) >= kStrongInterest || VfUtil::Random(3) != 0) return false;
    // The rest are dropped just by lodgers on the move, and not if the last visit has led to this
    // one.
    return !(lastVisited && LeadsOn(*lastVisited, model)) && IsLodgerOnTheMove(customer);
}

void ComplainOfEmptyWallet(Human& customer) {
    constexpr int32_t kFrames = 30;
    // Once is enough. The flag is set together with the bubble, so a customer who is busy now can
    // still complain later.
    if (customer.Check(Human::FLAG_RACK_MONEY)) return;
    if (customer.state_ != Human::STATE_HOME && customer.state_ != Human::STATE_REST) return;
    customer.SetFukidashi(ui::Fukidashi::RACK_MONEY, kFrames, 0);
    customer.flag_ |= Human::FLAG_RACK_MONEY;
}

// ---- The thief

// A thief steals more as the years pass.
int32_t PickLoot() {
    const int32_t scale =
        data::HalvedAbove(400, data::HalvedAbove(200, 2 * HotelTime::Calender().DayNumber() + 76));
    // The division comes before the last factor, so the loot is a multiple of 50. With a scale of
    // 78 and a draw of 10, 1000 * 78 / 5000 is 15, which makes 750.
    return (VfUtil::Random(31) * 50 + 500) * scale / 5000 * 50;
}

void ActAsThief(Human& thief) {
    constexpr int32_t kLooksAroundFor = 100;  // steps
    // When the time is up or night falls, the thief's clock is reset and the popup withdrawn
    // before he leaves, with whatever he has taken so far.
    if (S::ThiefFrame() > Human::THIEF_ESCAPE_TIME || HotelTime::IsNight()) {
        S::SetThiefFrame(-1);
        data::StopTelling(kThiefPopup);
        return thief.ReturnExit();
    }
    // Once he has looked around for long enough, each further call adds new loot to what he
    // carries.
    if (S::ThiefFrame() > kLooksAroundFor) thief.SetMoney(thief.Money() + PickLoot());
    thief.Stroll();
}

}  // namespace

bool walkers::PursueInterests(Human& customer, const ChipModel* lastVisited) {
    customer.interest_.Sort();
    WishList wishes(customer);
    if (customer.customerType_ == CustomerTypes::Guest) {
        if (customer.thief_) {
            ActAsThief(customer);
            return true;
        }
        // If the guest feels like going home, the wish list stays empty.
        if (VfUtil::Random(100) >= ChanceOfGoingHome(customer)) wishes.Collect();
    } else if (customer.customerType_ != CustomerTypes::Passer) {
        PlanNight(customer);
        wishes.Collect();
    }

    // A member who has split off from the party doesn't count as broke, so he neither looks for an
    // ATM nor complains.
    const bool isBroke = wishes.LacksMoney() && !customer.groupParent_;
    // The ATM comes before the choice, so even facilities that are free have to wait until the
    // customer has been there.
    if (isBroke && !customer.Check(Human::FLAG_ATM) && customer.GotoAtm()) return true;
    const std::optional<Human::ChoiceData> choice = customer.ChoiceBuild(wishes.stays);
    if (!choice) {
        if (isBroke) ComplainOfEmptyWallet(customer);
        // False tells the caller that the customer is still without a destination.
        return false;
    }
    // A craving isn't subject to second thoughts.
    if (!wishes.isCraving && Declines(customer, *choice, lastVisited)) return false;

    Visit(customer, *choice);
    choice->build_.Building->Model().gotoCount_++;
    // The first destination has been found, so from now on a guest may go to more than cafés.
    customer.flag_ &= ~Human::FLAG_FIRST_RESIDENT;
    return true;
}

}  // namespace tarnwick::game
