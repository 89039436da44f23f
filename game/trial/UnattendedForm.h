// A game screen without a player: it makes one game step in each frame like the play screen, closes every
// window that opens, and draws nothing. Long runs, benchmarks and demonstrations derive from it. Like
// everything in this folder, it isn't in the player's game.
#pragma once

#include "game/form/GameFormBase.h"

namespace tarnwick::trial {

class UnattendedForm : public form::GameFormBase {
public:
    bool Init() override;
    bool Update() override;
    void Draw(Graphics&) override {}

private:
    void Step();
    void CloseWindows();
};

}  // namespace tarnwick::trial
