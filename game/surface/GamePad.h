// The pad of the game: the framework's plain strip, drawn at once. Its soft keys show when there is something
// new in the menus, and the tutorial can point at them.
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
    static bool IsGameMain();  // whether the player sees the running game and can control it

protected:
    using VfGamePad::Draw;
    void Draw(Graphics& g, const Rect& rect) override;
};

}  // namespace tarnwick::surface
