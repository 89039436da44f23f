// The figures of one day, which is a month of the calendar. Agents add to the latest; the windows show them.
#pragma once

#include "game/game/GameRecord.h"

namespace tarnwick::game {

class DayReport : public GameRecord {
public:
    DayReport();
    static Ref<DayReport> OfToday();  // still empty
    static void CloseBooks();         // ends the latest report, and begins the next
    void Reset();                     // notes each city's friendship, to be compared at the end

    int32_t GetCustomerTotal() const;
    int64_t GetProfitTotal() const;

    void Describe(saved::Fields& fields) override;

    int32_t year_ = 0, month_ = 0;
    // For each city, and for each airline. In a report from a save, these are as long as the tables were
    // then.
    Array<int32_t> friendship_;
    Array<int32_t> airlinePlanes_, airlinePassengers_, airlineTransit_, airlineImmigration_,
        airlineLandingFee_;
    std::vector<Ref<TourismResult>> tourResultList_;
    int32_t passengerMax_ = 0, passengerNum_ = 0;  // seats and passengers of the player's flights
    int32_t ticketProfit_ = 0;
    int32_t guests_ = 0;  // who didn't fly
    int32_t facilityProfit_ = 0, facilityPoints_ = 0;
};

}  // namespace tarnwick::game
