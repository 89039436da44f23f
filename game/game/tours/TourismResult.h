// What a tour has brought in. It flies home with the aircraft and ends up in the day's report.
#pragma once

#include "game/game/GameRecord.h"

namespace tarnwick::ui {
class DataPack;
}

namespace tarnwick::game {

class TourismResult : public GameRecord {
public:
    void CheckFriendship() const;  // notes and tells when it is complete
    // What its passengers bring home is the player's, and the aircraft has nothing more to tell.
    static void HandOver(Airplane& plane);

    void Describe(saved::Fields& fields) override;

    int32_t city_ = 0;
    std::vector<data::Character*> members_;
    std::vector<Ref<ui::DataPack>> pickItems_;
    int32_t points_ = 0;  // of friendship
};

}  // namespace tarnwick::game
