// An aircraft that the player owns. At the airport an agent stands for it; on its flights and in other cities
// there is only this record.
#pragma once

#include "game/game/flights/FlightSchedule.h"

namespace tarnwick::velto::teskel::ui {
class Image;
}

namespace tarnwick::game {

class Airplane : public GameRecord {
public:
    static constexpr int32_t STATE_FLIGHT = 0, STATE_AIRPORT = 1, STATE_COUNTRY = 2;

    Airplane() = default;
    explicit Airplane(data::AirplaneData& model) : data_(&model) {}
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    void ChangeState(int32_t state) { state_ = state; }
    void StartCruising(int32_t to);  // city 0 is home
    // In game time. If the aircraft's range is longer than the city needs, the flight is shorter.
    static int64_t GetCruisingTime(int32_t distance, int32_t cityId);
    static int64_t GetCruisingTime(const data::AirplaneData& model, int32_t cityId);
    static int64_t GetCruisingTime(const Airplane& plane, int32_t cityId);

    String GetName() const;
    String GetFullName() const;
    Ref<velto::teskel::ui::Image> GetImage() const;
    int32_t GetCapacity() const;
    int32_t GetService() const;
    int32_t GetDistance() const;
    String GetCapacityText() const;
    String GetDistanceText() const;
    int32_t GetFuelEconomy() const;
    int32_t GetFuelCost(const data::CityData& city) const;
    int32_t GetFuleCostRank() const;   // 4 is the thriftiest
    int32_t GetPurchasePrice() const;  // what selling it brings
    Ref<FlightSchedule::Plan> GetFlightPlan() const;

    void Describe(saved::Fields& fields) override;

    int64_t id_ = 0;
    data::AirplaneData* data_ = nullptr;
    data::AirlineData* owner_ = nullptr;
    int32_t number_ = 0;  // among those of its model
    String name_;         // null: model and number
    int32_t color_ = -1;
    Ref<map::Building> hangar_;
    bool sold_ = false;  // sold, but hasn't left yet

    int32_t state_ = STATE_FLIGHT;
    int32_t city_ = 0;                   // the city where it stands; also 0 while it flies
    int32_t fromCity_ = 0, toCity_ = 0;  // of this flight, or the last
    int64_t flightBeginTime_ = 0, flightEndTime_ = 0;
    float flightAngle_ = 0;  // on the chart
    int64_t returnTime_ = 0;
    std::vector<int32_t> crews_;     // the characters aboard
    Ref<TourismResult> tourResult_;  // what the tour has found, which they bring home
    int32_t lastCruiseCrewMax_ = -1, lastCruiseCrewNum_ = -1, lastCruiseProfit_ = -1;

private:
    const data::AirplaneData& Model() const;
    void StartRequestedTour();
};

}  // namespace tarnwick::game
