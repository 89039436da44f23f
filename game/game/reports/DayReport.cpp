/*
 * Keeps the books of the airport in a list of reports whose last entry is the current one.
 * CloseBooks settles that entry, updates the best results and appends a fresh report from OfToday.
 * The columns by city and airline are sized in the constructor, and both Reset and Describe build
 * on those sizes.
 */
#include "game/game/reports/DayReport.h"

#include <numeric>

#include "game/S.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/CityData.h"
#include "game/data/story/EventData.h"
#include "game/game/Fields.h"
#include "game/game/tours/TourismResult.h"
#include "game/ui/AppData.h"
#include "game/ui/HotelTime.h"

namespace tarnwick::game {

using namespace saved;
using data::CityData;

namespace {

// Lets the constructor and Describe treat these columns in one loop. Describe visits them in this
// order, so changing it changes the order in a saved game.
constexpr Array<int32_t> DayReport::*kByAirline[] = {
    &DayReport::airlinePlanes_, &DayReport::airlinePassengers_, &DayReport::airlineTransit_,
    &DayReport::airlineImmigration_, &DayReport::airlineLandingFee_};

int64_t Sum(const Array<int32_t>& values) {
    // The start value makes the sum 64 bits wide; a plain 0 would add up in int32_t.
    return std::accumulate(values.begin(), values.end(), int64_t{0});
}

void CloseTourism(const DayReport& day) {
    // front() needs at least one result, which CloseBooks makes sure of before it calls.
    CityData& city = CityData::Get(day.tourResultList_.front()->city_);
    city.friendshipBefore_ = city.friendship_;
    if (day.passengerNum_ >= day.passengerMax_) ui::AppData::TryExecEvent(data::EventData::ID_PASSANGER_FULL);
    S::SetDepatureCount(S::DepatureCount() + 1);
}

}  // namespace

DayReport::DayReport() : friendship_(CityData::data().Length()) {
    for (const auto column : kByAirline)
        this->*column = Array<int32_t>(data::AirlineData::data().Length());
}

Ref<DayReport> DayReport::OfToday() {
    const auto report = New<DayReport>();
    report->Reset();
    report->year_ = ui::HotelTime::Calender().Year();
    report->month_ = ui::HotelTime::Calender().Month();
    return report;
}

void DayReport::CloseBooks() {
    constexpr size_t kDaysKept = 12;
    auto& days = ui::AppData::GetInstance().dayReports_;
    const DayReport& today = *days.back();
    if (!today.tourResultList_.empty()) CloseTourism(today);
    S::SetBestDayProfit(std::max(S::BestDayProfit(), today.GetProfitTotal()));
    S::SetBestDayCustomer(std::max(S::BestDayCustomer(), today.GetCustomerTotal()));
    // Appended only after the old entry has been settled, as back() means the current report. With
    // 12 already kept, this makes 13, and the oldest is dropped.
    days.push_back(OfToday());
    if (days.size() > kDaysKept) days.erase(days.begin());
}

void DayReport::Reset() {
    *this = DayReport();
    // Notes each friendship as it stands at the start of the report. The assignment above has
    // sized the column, and the city's id is the index.
    for (const CityData& city : CityData::data())
        friendship_[city.id_] = city.friendship_;
}

int32_t DayReport::GetCustomerTotal() const {
    // Passengers in transit have a column of their own and aren't added here.
    return passengerNum_ + guests_ + static_cast<int32_t>(Sum(airlinePassengers_));
}

int64_t DayReport::GetProfitTotal() const {
    return Sum(airlineLandingFee_) + ticketProfit_ + facilityProfit_;
}

void DayReport::Describe(Fields& fields) {
    fields(year_, month_);
    // The content may have more cities and airlines than when the game was saved.
    const auto visitColumn = [&](Array<int32_t>& column) {
        // Holds the column in its present length, in case the saved one is missing or shorter.
        // With 5 cities saved and 8 now, the first 5 values come from the save and the other 3
        // keep what they had before. A saved column that is long enough is taken as it is.
        const Array<int32_t> whole = column;
        fields(column);
        if (!column.IsNull() && column.Length() >= whole.Length()) return;
        if (!column.IsNull()) std::ranges::copy(column, whole.begin());
        column = whole;
    };
    visitColumn(friendship_);
    for (const auto column : kByAirline)
        visitColumn(this->*column);
    fields(tourResultList_, passengerMax_, passengerNum_, ticketProfit_, guests_, facilityProfit_,
           facilityPoints_);
}

}  // namespace tarnwick::game
