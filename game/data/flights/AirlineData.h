// An airline that flies to the airport: the player's own, private flights, the companies of the cities, and
// three guests that turn up by themselves.
#pragma once

#include <array>

#include "game/data/Records.h"

namespace tarnwick::data {

class CityData;

class AirlineData : public BaseDataOf<AirlineData> {
public:
#define FIELDS "game/data/flights/AirlineData.def"
#include "game/data/Members.inc"

    // A guest, and the year and month from which it may come.
    static constexpr std::array<std::array<int32_t, 3>, 3> RANDOM_AIRLINES{
        {{ID_ZENTRIK, 2, 4}, {ID_GORREL, 3, 6}, {ID_AIRSHIP, 2, 8}}};

    static std::vector<AirlineData*> companies_;
    static void OnLoadAll();

    static AirlineData& My() {
        return Get(ID_MY);
    }
    static AirlineData& Private() {
        return Get(ID_PRIVATE);
    }
    bool IsCompany() const {
        return Check(FLAG_COMPANY);
    }
    void ChangeState(int32_t state) {
        EnterState(*this, state);
    }

    int32_t GetSeatNum() const {
        return seatNum_;
    }
    // The colour of its aircraft. For an invitation, it is the colour of that request; with -1 there is none.
    int32_t GetColor(int32_t questId) const;
    static void UpdateColors() {}
    bool CheckLandingSlot() const;  // it holds one at the airport
    const CityData& Home() const;   // the player's, if it is the airline of a guest
    void Greet() const;             // speaks to the player if it holds a landing slot

    // The events that tell a guest's visit; -1 for all other airlines.
    int32_t GetAppearEvent() const {
        return Visit().appear;
    }
    int32_t GetLandingOKEvent() const {
        return Visit().landingOK;
    }
    int32_t GetLandingNGEvent() const {
        return Visit().landingNG;
    }
    int32_t GetComingEvent() const {
        return Visit().coming;
    }
    int32_t GetReturnEvent() const {
        return Visit().leaving;
    }

protected:
    void OnLoad(DataPointer& row) override;
    void OnNewGame() override;

private:
    struct VisitEvents {
        int32_t appear = -1, landingOK = -1, landingNG = -1, coming = -1, leaving = -1;
    };
    VisitEvents Visit() const;

    // The values of the table. The player or a save may change the columns, but the next game begins with
    // these.
    String tableName_, tableCode_;
    int32_t tableIcon_ = 0;
};

}  // namespace tarnwick::data
