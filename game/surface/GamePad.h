// The pad of the game: the framework's plain strip, drawn in one go.
#pragma once

#include "framework/surface/VfGamePad.h"

namespace tarnwick::surface {

class GamePad : public velto::framework::surface::VfGamePad {
public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    static GamePad* GetInstance() { return dynamic_cast<GamePad*>(VfGamePad::GetInstance()); }

    GamePad();
};

}  // namespace tarnwick::surface
