// The player's regular flights: two plans, each with a city and the aircraft that fly there every day.
#pragma once

#include "game/game/GameRecord.h"

namespace tarnwick::game {

class FlightSchedule : public GameRecord {
public:
    static constexpr int32_t DEPARTURE_HOUR_BEGIN = 12, DEPARTURE_HOUR_LAST = 20;

    class Plan : public Object {
    public:
        explicit Plan(int32_t index) : index_(index) {}

        static constexpr int32_t GetAirplaneMax() { return 3; }
        String GetName() const { return GetPlanName(index_); }
        Ref<Plan> Clone() const;  // to be edited
        bool Holds(const Airplane& plane) const;

        int32_t index_;
        int32_t toCity_ = -1;
        std::vector<Ref<Airplane>> planes_;  // null is an empty slot
        int32_t processIndex_ = 0;
    };

    static constexpr int32_t GetPlanMax() { return 2; }
    static String GetPlanName(int32_t index);

    void Describe(saved::Fields& fields) override;

    std::vector<Ref<Plan>> plans_;
};

}  // namespace tarnwick::game
