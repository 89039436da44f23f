// The pad of the game: the framework's plain strip, drawn in one go. Its soft keys tell when something new
// waits in the menus, and the tutorial points at them.
#pragma once

#include "framework/surface/VfGamePad.h"

namespace tarnwick::surface {

class GamePad : public velto::framework::surface::VfGamePad {
public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    static GamePad* GetInstance() { return dynamic_cast<GamePad*>(VfGamePad::GetInstance()); }

    GamePad();

    static bool IsNew();
    static bool IsGuide();
    static bool IsGameMain();  // the player is looking at the running game, and has it in hand

protected:
    using VfGamePad::Draw;
    void Draw(Graphics& g, const Rect& rect) override;
};

}  // namespace tarnwick::surface
