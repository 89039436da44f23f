// A player who can't make up his mind: every few hours he pulls down, moves or turns something that is in
// use, and some hours later he puts back what is gone. Like a real one he may not take the last of what an
// airport needs.
#pragma once

#include <deque>
#include <functional>

#include "game/map/Words.h"

namespace tarnwick::sim {

class Wrecker {
public:
    void Step();

private:
    void Strike();
    void PullDown(map::Building& facility);
    void Move(map::Building& facility);
    void TakePlaceOfAnother(map::Building& facility);
    void PullDown(map::RunWay& runway);
    void Repair();

    std::deque<std::function<void()>> repairs_;  // the oldest first; they outlive a load
};

}  // namespace tarnwick::sim
