/*
 * Holds the state of one aircraft and answers questions about it, mostly by asking its model data.
 * A flight begins in StartCruising, which fixes the route and the times, changes the state, and
 * only then lets the takeoff event and a requested tour react. The getters reach the model through
 * Model(), which throws if there is none.
 */
#include "game/game/flights/Airplane.h"

#include "framework/util/VfUtil.h"
#include "game/Announcements.h"
#include "game/Macro.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/CityData.h"
#include "game/data/flights/TourData.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/data/story/QuestData.h"
#include "game/game/Fields.h"
#include "game/game/tours/TourismResult.h"
#include "game/ui/AppData.h"
#include "game/ui/HotelTime.h"

namespace tarnwick::game {

using namespace saved;
using data::AirplaneData;
using data::CityData;
using data::EventData;
using data::TourData;
using ui::AppData;

const TypeInfo& Airplane::Type() {
    static const TypeInfo type = TypeInfo::Class<Airplane>(u"game.Airplane");
    return type;
}

const AirplaneData& Airplane::Model() const {
    if (!data_) ThrowNullReference();
    return *data_;
}

// ---- Its flights

int64_t Airplane::GetCruisingTime(int32_t distance, int32_t cityId) {
    // Two hours, and up to two more hours for the farthest city of the same class.
    constexpr int64_t kLeast = 2 * main::GameCalender::TIME_HOUR;
    const CityData& city = CityData::Get(cityId);
    const int64_t time = kLeast + city.distRatio_ * (kLeast / 100);
    const int32_t surplus = distance - city.distance_;
    // One class more than needed saves a quarter of the time, two or more save half: a flight of
    // four hours takes three or two. A range that is too short counts like an exact one.
    return time * (surplus < 1 ? 100 : surplus == 1 ? 75 : 50) / 100;
}

int64_t Airplane::GetCruisingTime(const AirplaneData& model, int32_t cityId) {
    return GetCruisingTime(model.distance_, cityId);
}

int64_t Airplane::GetCruisingTime(const Airplane& plane, int32_t cityId) {
    return GetCruisingTime(plane.Model(), cityId);
}

void Airplane::StartCruising(int32_t to) {
    // Must come before city_ is overwritten below, or the place of departure is lost.
    fromCity_ = city_;
    toCity_ = to;
    flightBeginTime_ = ui::HotelTime::Time();
    // The far end of the route decides the time: the destination on the way out, the city of
    // departure on the way home.
    flightEndTime_ = flightBeginTime_ + GetCruisingTime(*this, to == CityData::ID_MY ? fromCity_ : to);
    // The same value as standing at home, so only state_ tells the two apart.
    city_ = CityData::ID_MY;
    ChangeState(STATE_FLIGHT);

    AppData::TryExecEvent(EventData::ID_FIRST_TAKEOFF, GetName() + u"\t" + CityData::Get(to).name_);
    // Needs toCity_ of this flight, which is set above.
    StartRequestedTour();
}

void Airplane::StartRequestedTour() {
    data::QuestData* quest = AppData::GetChallengeQuest();
    if (!quest || quest->type_ != data::QuestData::Types::Tour) return;
    TourData& tour = quest->Tour();
    // The tour leaves only with the very aircraft it is booked on, and only if that flies to the
    // city of the tour.
    if (tour.airplane_.Get() != this || !tour.city_ || tour.city_->id_ != toCity_) return;
    if (tour.progress_ != TourData::ProgressStates::Arrived) return;
    // Moved on from Arrived, so a later takeoff fails the test above and the bonus event isn't
    // started again for this tour.
    tour.progress_ = TourData::ProgressStates::Depatured;
    AppData::ExecEvent(EventData::ID_TOUR_PLANE_BONUS, tour.GetGroupName());
    Screens().TellRequestedTourLeft(*quest, RefTo(this));
}

Ref<FlightSchedule::Plan> Airplane::GetFlightPlan() const {
    // The first plan that holds this aircraft; null if none does.
    for (const Ref<FlightSchedule::Plan>& plan : AppData::GetInstance().flightSchedule_->plans_)
        if (plan->Holds(*this)) return plan;
    return nullptr;
}

// ---- What it is

String Airplane::GetName() const {
    if (!name_.IsNull()) return name_;
    // The tab separates the texts for <0> and <1>. number_ counts from zero, so 0 is shown as 1.
    return form::Macro::LT(u"<0><1>号", Model().name_ + u"\t" + String::Of(number_ + 1));
}

String Airplane::GetFullName() const {
    return Model().model_ + u" " + GetName();
}

Ref<velto::teskel::ui::Image> Airplane::GetImage() const {
    // -1 means that no color is set, and blue is used.
    return Model().GetImage(color_ == -1 ? AirplaneData::COLOR_BLUE : color_);
}

int32_t Airplane::GetCapacity() const {
    return Model().GetCapacity();
}

int32_t Airplane::GetService() const {
    return Model().GetService();
}

int32_t Airplane::GetDistance() const {
    return Model().distance_;
}

String Airplane::GetCapacityText() const {
    return Model().GetCapacityText();
}

String Airplane::GetDistanceText() const {
    return Model().GetDistanceText();
}

int32_t Airplane::GetFuelEconomy() const {
    return Model().fuelEconomy_;
}

int32_t Airplane::GetFuelCost(const CityData& city) const {
    // The economy is a percentage: a cost of 1,200 at 80 gives 960 before the rounding.
    return velto::framework::util::VfUtil::GetRoundValue(city.fuelCost_ * GetFuelEconomy() / 100);
}

int32_t Airplane::GetFuleCostRank() const {
    return Model().GetFuleCostRank();
}

int32_t Airplane::GetPurchasePrice() const {
    // Half the price, divided first so that the result is a multiple of 100: 12,345 gives 61, then
    // 6,100.
    return Model().price_ / 200 * 100;
}

// ---- The record

void Airplane::Describe(Fields& fields) {
    fields(id_);
    fields.Data(data_);
    fields.Data(owner_);
    for (int32_t* city : {&city_, &fromCity_, &toCity_})
        fields.Id<CityData>(*city);
    fields(flightBeginTime_, flightEndTime_, flightAngle_);
    // The limits are the lowest and the highest state, so a new state beyond them needs a new
    // limit.
    fields.Within(state_, STATE_FLIGHT, STATE_COUNTRY);
    fields.Facility(hangar_);
    fields(name_, returnTime_);
    fields.List(crews_, sizeof(int32_t), [&](int32_t& member) { fields.Id<data::Character>(member); });
    fields(tourResult_, lastCruiseCrewMax_, lastCruiseCrewNum_, lastCruiseProfit_);
    // In a save from before the given version these are skipped and keep their defaults, such as
    // -1 for color_.
    if (fields.Since(10)) fields(sold_);
    if (fields.Since(14)) fields(number_);
    if (fields.Since(15)) fields.Within(color_, -1, AirplaneData::COLOR_END - 1);
}

}  // namespace tarnwick::game
