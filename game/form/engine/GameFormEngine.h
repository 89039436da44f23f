// The engine of the play screen and the route chart: gifts wait until the player is at leisure there.
#pragma once

#include "framework/form/VfFormBase.h"
#include "framework/form/engine/VfGameFormEngine.h"

namespace tarnwick::form::engine {

class GameFormEngine : public velto::framework::form::engine::VfGameFormEngine {
public:
    static const TypeInfo& Type() {
        static const TypeInfo type =
            TypeInfo::Class<GameFormEngine>(u"form.engine.GameFormEngine", &VfGameFormEngine::Type());
        return type;
    }
    const TypeInfo* GetType() const override { return &Type(); }

    bool IsEventExecutable() const override { return Form && Form->IsActive(); }
};

}  // namespace tarnwick::form::engine
