// A game screen with nobody before it: it carries the game on a step a frame as the play screen does, closes
// whatever window opens, and draws nothing. Long runs, benchmarks and demonstrations derive from it. Like all
// of this folder it is no part of the game that the player gets.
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
