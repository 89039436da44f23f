// Somebody of the story who walks onto the screen to begin an event.
#pragma once

#include "base/teskel/type/Dir.h"
#include "game/game/GameRecord.h"

namespace tarnwick::game {

class Visitor : public GameRecord {
public:
    void Describe(saved::Fields& fields) override;

    int32_t charaId_ = -1;
    int32_t frame_ = 0;
    int32_t dir_ = velto::teskel::type::Dir::LEFT;
    int32_t offset_ = 0;
    int32_t eventId_ = -1;
};

}  // namespace tarnwick::game
