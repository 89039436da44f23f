// Customers who are yet to come. Nobody appears by chance: each morning books who enters the map when, where
// and for which flight.
#pragma once

#include "base/teskel/type/Location.h"
#include "game/game/GameRecord.h"

namespace tarnwick::game {

class Reserver : public GameRecord {
    using Location = velto::teskel::type::Location;

public:
    Reserver() = default;
    explicit Reserver(int32_t charaId) : charas_(Array<int32_t>::Of({charaId})) {}
    explicit Reserver(const data::QuestData& quest);  // for the guest whom it invites

    void Describe(saved::Fields& fields) override;

    Array<int32_t> charas_;  // the others follow the first
    int64_t time_ = 0;
    int64_t skipTime_ = 0;  // for how long they have already walked when they appear
    Ref<TimeTable> plan_;
    int32_t questId_ = -1;
    int32_t vehicleId_ = -1;  // that brings them
    bool guest_ = false;      // they won't fly
    bool stay_ = false;       // overnight
    bool thief_ = false;
    bool boom_ = false;
    Location enter_ = Location::Null;  // Null: any entry that is free
    Location exit_ = Location::Null;
    Location gate_ = Location::Null;
    bool apeearGate_ = false;  // at the entrance, not at the edge of the map
    int32_t wait_ = 0;
    bool event_ = false;
};

}  // namespace tarnwick::game
