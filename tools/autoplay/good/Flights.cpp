// Which airlines come, where our own aircraft go, and which aircraft those are.
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/CityData.h"
#include "game/data/people/Character.h"
#include "game/game/flights/Airplane.h"
#include "tools/autoplay/good/Chores.h"

namespace tarnwick::autoplay::good {
namespace {

using data::AirlineData;
using data::CityData;
using game::Airplane;
using Plan = game::FlightSchedule::Plan;

// As many aircraft as all plans together can hold; more would have nowhere to fly.
constexpr int32_t kLargestFleet = game::FlightSchedule::GetPlanMax() * Plan::GetAirplaneMax();

// A city without FLAG_NATIONAL can be served only when both a security check and an immigration
// desk stand.
bool CanServe(const CityData& city) {
    return IsFound(city) && city.id_ != CityData::ID_MY &&
           (city.Check(CityData::FLAG_NATIONAL) ||
            (Built(ChipModel::ID_SECURITY_CHECK) > 0 && Built(ChipModel::ID_IMMIGRATION) > 0));
}

// ---- Other airlines

// How many fans are still to be won among those whom it brings, on average.
int32_t Promise(const AirlineData& airline) {
    int32_t fans = 0, people = 0;
    for (const data::Character* resident : CityData::Get(airline.city_).residents_) {
        if (!IsFound(*resident)) continue;
        fans += resident->REPEATER_MAX - resident->repeater_;
        people++;
    }
    // The added 1 keeps the result above the 0 with which SignAirline marks an airline that is out
    // of the question. With 70 fans to win among 3 people it is 1 + 23 = 24; with nobody found
    // yet, max avoids a division by zero and it is 1.
    return 1 + fans / std::max(people, 1);
}

// ---- Plans

const std::vector<Ref<Plan>>& Plans() {
    return Game().flightSchedule_->plans_;
}

// Where these aircraft should fly: first to cities whose friendship can still grow, though some of the
// aircraft may not reach them and are taken off the plan; then to the city with the best fare that all can
// reach.
const CityData* Destination(const Plan& plan, const std::vector<Ref<Airplane>>& planes) {
    constexpr double kFriendship = 1e6;
    // The list must not be empty, or there is no shortest and longest. Employ adds its aircraft
    // before asking, and PlanFlights skips plans without any.
    const auto [shortest, longest] =
        std::ranges::minmax(planes, {}, [](const auto& plane) { return plane->GetDistance(); });
    // Relies on there being two plans, with index 0 and 1.
    const int32_t other = Plans().at(1 - plan.index_)->toCity_;
    return BestOf<CityData>([&](const CityData& city) {
        const bool canGainFriendship = city.friendship_ < city.friendshipMax_;
        // With ranges of 500 and 900, a city at 800 is considered while its friendship can grow,
        // but not for its fare alone.
        if (!CanServe(city) || city.distance_ > (canGainFriendship ? longest : shortest)->GetDistance())
            return 0.0;
        if (!canGainFriendship) return static_cast<double>(city.fare_);
        // The large factor puts friendship ahead of fares. A city that the other plan already
        // serves gets half of it, so the two plans spread out; between equals, the one with the
        // lower maximum of friendship wins, as it is sooner complete.
        return kFriendship * (city.id_ == other ? 1 : 2) - city.friendshipMax_;
    });
}

void ChooseCity(Hands& hands, const CityData& city) {
    const auto cities = hands.Await(SubForm::TYPE_PLAN_ROUTE);
    hands.Choose(*cities, RowOf(*cities, city.id_));
}

// The newcomer may be null, when only the destination changes. Each choice must bring the editor
// back on top before the next key, or the key would go to the wrong window.
bool Edit(Hands& hands, const Plan& plan, const CityData& city, const Ref<Airplane>& newcomer) {
    enum Pane : int32_t { kDestination, kAircraft, kDone };
    const auto plans = hands.Open(Menu::ID_FLIGHT_PLAN, SubForm::TYPE_PLAN_SELECT);
    const bool isNew = plan.toCity_ == -1;
    hands.Steer(plans->select_, plan.index_, "Right");
    hands.Press(kSelect);
    // A plan without a city asks for one before its editor opens.
    if (isNew) ChooseCity(hands, city);
    const auto editor = hands.Await(SubForm::TYPE_FLIGHT_SCHEDULE);
    // The plan is read afresh here, so a city that was just set for a new plan isn't chosen a
    // second time.
    if (plan.toCity_ != city.id_) {
        hands.Steer(editor->focus_, kDestination, "Up");
        hands.Press(kSelect);
        ChooseCity(hands, city);
        hands.Await(SubForm::TYPE_FLIGHT_SCHEDULE);
    }
    if (newcomer) {
        hands.Steer(editor->focus_, kAircraft);
        // The row after the last aircraft is the free one: with two on the plan, rows 0 and 1 are
        // taken and row 2 is chosen.
        hands.Choose(*editor, static_cast<int32_t>(plan.planes_.size()));
        const auto fleet = hands.Await(SubForm::TYPE_PLAN_AIRPLANE);
        // The list holds places in airplanes_, and -1 for a row without an aircraft, which must be
        // ruled out before at() is called.
        hands.Choose(*fleet, RowWhere(IdsIn(*fleet), [&](int32_t place) {
            return place != -1 && Game().airplanes_.at(place) == newcomer;
        }));
        hands.Await(SubForm::TYPE_FLIGHT_SCHEDULE);
    }
    hands.Steer(editor->focus_, kDone);
    hands.Press(kSelect);
    return true;
}

// Puts the aircraft on the plan with the fewest others whose destination it can reach.
bool Employ(Hands& hands, const Ref<Airplane>& plane) {
    const auto destination = [&](const Plan& plan) {
        auto planes = plan.planes_;
        planes.push_back(plane);
        return Destination(plan, planes);
    };
    const Ref<Plan> plan = Best(Plans(), [&](const Plan& one) {
        const CityData* city = destination(one);
        // The distance is checked again, because Destination may pick a city that only the
        // longest-ranged aircraft on the plan can reach. The score is the number of free places,
        // so a full plan gets 0.
        return city && city->distance_ <= plane->GetDistance()
                   ? Plan::GetAirplaneMax() - std::ssize(one.planes_)
                   : 0;
    });
    return plan && Edit(hands, *plan, *destination(*plan), plane);
}

// ---- The fleet

int32_t FleetWanted() {
    // At rank 5 this is 1 + 10 / 3 = 4. Even at rank 0 one aircraft is wanted.
    return std::min(1 + S::Rank() * 2 / 3, kLargestFleet);
}

AirplaneData* BestOnSale() {
    return BestOf<AirplaneData>(
        [](const AirplaneData& model) { return model.sale_ ? model.qualityMax_ : 0; });
}

Ref<Airplane> Poorest() {
    return Best(Game().GetAirplanes(), [](const Airplane& plane) { return 1.0 / plane.data_->qualityMax_; });
}

bool IsOutdone(const Airplane& plane, const AirplaneData& model) {
    // Quality must at least double, as from 40 to 80, and the range must grow too; otherwise
    // aircraft would be sold and bought again for little.
    return 2 * plane.data_->qualityMax_ <= model.qualityMax_ && plane.GetDistance() < model.distance_;
}

bool Sell(Hands& hands, const Ref<Airplane>& plane) {
    const auto fleet = hands.Open(Menu::ID_AIRPLANE, SubForm::TYPE_PLANE_LIST);
    // Each aircraft has its own page, in the order of GetAirplanes(), so its position there is the
    // page to turn to.
    hands.ChoosePage(*fleet,
                     RowWhere(Game().GetAirplanes(), [&](const auto& other) { return other == plane; }));
    hands.Agree();
    return true;
}

bool Buy(Hands& hands, const AirplaneData& model) {
    hands.Choose(*hands.Open(Menu::ID_SHOP, SubForm::TYPE_SHOP), 0);
    const auto dealer = hands.Await(SubForm::TYPE_PLANE_SHOP);
    hands.ChoosePage(*dealer, RowOf(*dealer, model.id_));
    // A model that comes in several colours opens a window for them in place of the usual
    // question, and the colour marked there is taken as it is.
    if (model.Check(AirplaneData::FLAG_COLOR)) {
        hands.Await(SubForm::TYPE_AIRPLANE_COLOR_SELECT);
        hands.Press(kSelect);
    } else {
        hands.Agree();
    }
    return true;
}

}  // namespace

bool SignAirline(Hands& hands) {
    constexpr int32_t kWorthTheFee = 35;  // more fans to win
    const AirlineData* best = BestOf<AirlineData>([](const AirlineData& airline) {
        const bool isFree = airline.IsCompany() && IsFound(airline) && !airline.CheckLandingSlot();
        return isFree && CanServe(CityData::Get(airline.city_)) ? Promise(airline) : 0;
    });
    if (!best || !CanAfford(best->contractFee_)) return false;
    for (int32_t slot = Game().GetSlotNum(); slot-- > 0;) {
        const AirlineData* holder = AirlineData::Find(Game().landingSlot_[slot]);
        // A slot that is taken changes hands only for a clear gain: a holder with 20 yields to a
        // newcomer with 55, but not to one with 54. An empty slot has no holder and is used at
        // once.
        if (holder && Promise(*holder) + kWorthTheFee > Promise(*best)) continue;
        hands.Choose(*hands.Open(Menu::ID_SLOT, SubForm::TYPE_SLOT), slot);
        const auto airlines = hands.Await(SubForm::TYPE_AIRLINE_SELECT);
        hands.ChoosePage(*airlines, RowOf(*airlines, best->id_));
        hands.Agree();
        return true;
    }
    return false;
}

bool PlanFlights(Hands& hands) {
    if (!AppData::Check(SaveData::FLAG_FLIGHT_PLAN) || Built(ChipModel::ID_CHECKIN_COUNTER) == 0)
        return false;
    // Idle aircraft come before changes of route. Each call makes one edit at most, because an
    // edit leaves the lists and windows changed.
    for (const Ref<Airplane>& plane : Game().GetAirplanes())
        if (!plane->GetFlightPlan() && Employ(hands, plane)) return true;
    for (const Ref<Plan>& plan : Plans()) {
        const CityData* city = plan->planes_.empty() ? nullptr : Destination(*plan, plan->planes_);
        if (city && city->id_ != plan->toCity_) return Edit(hands, *plan, *city, nullptr);
    }
    return false;
}

AirplaneData* NextAircraft() {
    AirplaneData* model = BestOnSale();
    // Poorest() is reached only when the fleet has the wanted size, which is at least one, so
    // there is an aircraft to compare.
    const bool isWanted =
        Game().GetAirplanesNum() < FleetWanted() || (model && IsOutdone(*Poorest(), *model));
    return isWanted ? model : nullptr;
}

bool WantsHangar() {
    const int32_t fleet = Game().GetAirplanesNum(true);
    const AirplaneData* model = NextAircraft();
    const bool canBuy = model && fleet < FleetWanted() && CanSpareForFleet(model->GetPrice());
    // No hangar is wanted while one is to spare. The first is built without regard to money for an
    // aircraft; later ones need an aircraft that can be bought or developed.
    return Built(ChipModel::ID_HANGAR) <= fleet && (fleet == 0 || canBuy || IsAircraftInReach());
}

// The poorest aircraft makes room for one that is to be developed, or for a far better one.
bool RenewFleet(Hands& hands) {
    if (!BestOnSale() || AppData::IsPurchasePending()) return false;
    const int32_t fleet = Game().GetAirplanesNum(true);
    // A developed aircraft takes precedence over buying. Until the fleet is at its largest,
    // nothing is sold for it.
    if (IsAircraftInReach()) return fleet >= kLargestFleet && Sell(hands, Poorest());
    const AirplaneData* model = NextAircraft();
    if (!model || !CanSpareForFleet(model->GetPrice())) return false;
    if (!Game().GetVacantHangars(true).empty()) return Buy(hands, *model);
    // Selling only makes room. The purchase follows in a later call, when a hangar is vacant.
    return fleet >= FleetWanted() && fleet >= Built(ChipModel::ID_HANGAR) && Sell(hands, Poorest());
}

}  // namespace tarnwick::autoplay::good
