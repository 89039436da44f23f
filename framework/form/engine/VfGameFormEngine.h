// The engine of the screens on which the game is played. Whenever the game can bear an interruption, it makes
// gifts of the values that came with the device's notices, and has all that wait handed out.
#pragma once

#include "framework/form/engine/FormEngine.h"

namespace tarnwick::velto::framework::form::engine {

class VfGameFormEngine : public FormEngine {
public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    void PostUpdate() override;
    virtual bool IsEventExecutable() const { return true; }
};

}  // namespace tarnwick::velto::framework::form::engine
