// A city on the route chart: what a flight there costs and earns, who lives there, and how far the friendship
// with it has grown. The first is home.
#pragma once

#include <array>

#include "game/data/Records.h"

namespace tarnwick::game {
class Airplane;
}

namespace tarnwick::data {

class AirlineData;
class Character;
class CityEvent;
class QuestData;

class CityData : public BaseDataOf<CityData> {
public:
#define FIELDS "game/data/flights/CityData.def"
#include "game/data/Members.inc"

    // For each season, a number that is added to the tourism, and a percentage by which it is multiplied.
    static constexpr std::array<std::array<int32_t, 2>, 5> SEASON_BONUS{
        {{0, 70}, {0, 85}, {0, 100}, {3, 115}, {5, 130}}};

    static void OnLoadAll();

    void ChangeState(int32_t state);
    int32_t GetFriendshipMax() const {
        return friendshipMax_;
    }
    String GetAirportName() const;  // of home, as the player has named it
    String GetDistanceText() const {
        return DistanceText(distance_);
    }
    float DistanceTo(const CityData& other) const;  // on the chart
    static void ResetDistRatio();  // worked out from the points on the chart, when its sprites are loaded

    // ---- Flights from there

    AirlineData* GetAirline() const;  // that is at home there
    bool CheckLandingSlot() const;    // that airline holds one at the airport
    int32_t GetPassengerNum() const;  // who want to come

    // ---- Flights to it

    int32_t GetTicketPrice(const game::Airplane* plane) const;  // good service raises it
    int32_t GetTourismPopularity() const;                       // with the season and the news
    std::pair<int32_t, int32_t> GetTourismRange() const;        // both included
    void UpdateTourism();  // changes it a little each day, within that range

protected:
    void OnNewGame() override;
    void OnSerialize(OutputStream& stream) override;
    void OnDeserialize(InputStream& stream) override;
};

}  // namespace tarnwick::data
