// The support's window. It knows the player by the names in his saves, and ends the game when others have
// come.
#pragma once

#include "framework/form/engine/VfSpFormEngine.h"

namespace tarnwick::form::engine {

class SpFormEngine : public velto::framework::form::engine::VfSpFormEngine {
public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    String GetName() override;
    String GetInfomation() override;  // the last failure of a save
    void OnSent() override;           // then it is forgotten

protected:
    void OnReceived() override;
};

}  // namespace tarnwick::form::engine
