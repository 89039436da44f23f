// An airline that flies to the airport: the player's own, private flights, the companies of the cities, and
// three guests that turn up by themselves.
#pragma once

#include <array>
#include <functional>

#include "game/data/Records.h"

namespace tarnwick::data {

class AirlineData : public BaseDataOf<AirlineData> {
public:
#define FIELDS "game/data/flights/AirlineData.def"
#include "game/data/Members.inc"

    // A guest, and the year and month from which it may come.
    static constexpr std::array<std::array<int32_t, 3>, 3> RANDOM_AIRLINES{
        {{ID_ZENTRIK, 2, 4}, {ID_GORREL, 3, 6}, {ID_AIRSHIP, 2, 8}}};

    static inline std::vector<AirlineData*> companies_;
    static void OnLoadAll() {
        companies_ = data().Where(std::mem_fn(&AirlineData::IsCompany));
    }

    static AirlineData& My() {
        return Get(ID_MY);
    }
    static AirlineData& Private() {
        return Get(ID_PRIVATE);
    }
    bool IsCompany() const {
        return Check(FLAG_COMPANY);
    }

protected:
    void OnNewGame() override {
        state_ = Check(FLAG_INIT_FIND) ? STATE_FINDED : STATE_UNFINDED;
        if (Check(FLAG_INIT_FIND)) new_ = false;
        if (Check(FLAG_INIT_SET)) comingEvent_ = true;
    }
};

}  // namespace tarnwick::data
