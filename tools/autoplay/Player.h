// A player who sits in front of the game. He may look at any state, but can only change it by keys and
// touches.
#pragma once

#include <memory>

#include "game/trial/Session.h"

namespace tarnwick::autoplay {

using trial::Session;

class Player {
public:
    virtual ~Player() = default;
    // Does one thing, however long it takes, and lets at least a frame pass. Between two moves the game may
    // be started again.
    virtual void Move(Session& game) = 0;
};

std::unique_ptr<Player> MakeIdle();
std::unique_ptr<Player> MakeMonkey(uint64_t seed);
std::unique_ptr<Player> MakeGood();  // good/

// ---- What all players do (Habits.cpp)

bool IsPlaying();            // the play screen or the chart is on top, and its clock runs
void GoBack(Session& game);  // presses one key to get there
void Enter(Session& game);   // from the title into the latest saved airport, or else a new one

}  // namespace tarnwick::autoplay
