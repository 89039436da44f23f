// The score sheet at the end of a game: twelve figures of the airport as points, on two pages that each end
// with a sum. Its window counts them up line by line.
#pragma once

#include <array>

#include "game/game/GameRecord.h"

namespace tarnwick::game {

class Clearpoint : public Object {
public:
    static constexpr int32_t POINT_MONEY = 0, POINT_RANK = 1, POINT_POPULARITY = 2, POINT_CUSTOMERTYPE = 3,
                             POINT_FANS = 4, POINT_CUSTOMERS = 5, POINT_TOTAL1 = 6;
    static constexpr int32_t POINT_AIRPLANES = 7, POINT_CITY = 8, POINT_QUEST = 9, POINT_DISH = 10,
                             POINT_COMBINATION = 11, POINT_MOOD = 12, POINT_TOTAL2 = 13, POINT_END = 14;
    static constexpr std::array POINT_PAGE{POINT_TOTAL1 + 1, POINT_END};  // where each ends

    struct PointData {
        String Name;
        String Value;       // "<0>" is the figure
        float Score = 0;    // for each unit of that
        int32_t Count = 0;  // points that the window adds in a step
        int32_t Lines = 1;
    };

    void Init();   // from the airport as it is now; notes that the player has seen the end
    void Enter();  // among the player's records
    void AddData(int32_t id, const String& name, const String& value, float score, int32_t count,
                 int32_t lines);

    std::array<PointData, POINT_END> pointTable_;
    std::array<std::array<String, 2>, POINT_END> edItems_;  // name and value, translated
    std::array<int64_t, POINT_END> edPoints_{};
    std::array<int64_t, POINT_END> edEffectPoints_{};  // that are shown by now
    Ref<map::Building> bestMood_;                      // null if no facility has a view
};

}  // namespace tarnwick::game
