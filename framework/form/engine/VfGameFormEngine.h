// The engine of the screens on which the game is played. Whenever the game may be interrupted, it turns the
// values that came with the device's notices into gifts, and opens the window that hands out all waiting
// gifts.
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
