// The engine of action screens. It adds nothing to them: it is there for a game to replace.
#pragma once

#include "framework/form/engine/FormEngine.h"

namespace tarnwick::velto::framework::form::engine {

class VfActionFormEngine : public FormEngine {
public:
    static const TypeInfo& Type() {
        static const TypeInfo type = TypeInfo::Class<VfActionFormEngine>(
            u"velto.framework.form.engine.VfActionFormEngine", &FormEngine::Type());
        return type;
    }
    const TypeInfo* GetType() const override { return &Type(); }
};

}  // namespace tarnwick::velto::framework::form::engine
