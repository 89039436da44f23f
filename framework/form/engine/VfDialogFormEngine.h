// The engine of windows. It adds nothing to them: it is there for a game to replace.
#pragma once

#include "framework/form/engine/FormEngine.h"

namespace tarnwick::velto::framework::form::engine {

class VfDialogFormEngine : public FormEngine {
public:
    static const TypeInfo& Type() {
        static const TypeInfo type = TypeInfo::Class<VfDialogFormEngine>(
            u"velto.framework.form.engine.VfDialogFormEngine", &FormEngine::Type());
        return type;
    }
    const TypeInfo* GetType() const override { return &Type(); }
};

}  // namespace tarnwick::velto::framework::form::engine
