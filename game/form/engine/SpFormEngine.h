// The window of the support. It tells the support the player's name, as it is in his saves, and ends the game
// if his saves were replaced.
#pragma once

#include "framework/form/engine/VfSpFormEngine.h"

namespace tarnwick::form::engine {

class SpFormEngine : public velto::framework::form::engine::VfSpFormEngine {
public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    String GetName() override;
    String GetInfomation() override;  // the last failure of a save
    void OnSent() override;           // the failure is forgotten then

protected:
    void OnReceived() override;
};

}  // namespace tarnwick::form::engine
