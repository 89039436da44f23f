// The engine of the play screen and the route chart. It hands over gifts when the player isn't busy there.
#pragma once

#include "framework/form/engine/VfGameFormEngine.h"
#include "game/form/GameFormBase.h"

namespace tarnwick::form::engine {

class GameFormEngine : public velto::framework::form::engine::VfGameFormEngine {
public:
    static const TypeInfo& Type() {
        static const TypeInfo type =
            TypeInfo::Class<GameFormEngine>(u"form.engine.GameFormEngine", &VfGameFormEngine::Type());
        return type;
    }
    const TypeInfo* GetType() const override { return &Type(); }

    bool IsEventExecutable() const override {
        const auto* screen = dynamic_cast<const GameFormBase*>(Form);
        return screen && screen->IsActive() && screen->IsMainState();
    }
};

}  // namespace tarnwick::form::engine
