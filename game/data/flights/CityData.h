// A city on the route chart: what a flight there costs and earns, who lives there, and how far the friendship
// with it has grown. The first is home.
#pragma once

#include <array>

#include "game/data/Records.h"

namespace tarnwick::data {

class Character;
class CityEvent;
class QuestData;

class CityData : public BaseDataOf<CityData> {
public:
#define FIELDS "game/data/flights/CityData.def"
#include "game/data/Members.inc"

    // What a season adds to the tourism, and the percentage it leaves of it.
    static constexpr std::array<std::array<int32_t, 2>, 5> SEASON_BONUS{
        {{0, 70}, {0, 85}, {0, 100}, {3, 115}, {5, 130}}};

    static void OnLoadAll();

    void ChangeState(int32_t state);
    std::pair<int32_t, int32_t> GetTourismRange() const;  // both included

protected:
    void OnNewGame() override;
    void OnSerialize(OutputStream& stream) override;
    void OnDeserialize(InputStream& stream) override;
};

}  // namespace tarnwick::data
