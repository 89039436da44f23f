/*
 * Gives an engine's type information and its thread's state, and opens plain forms driven by the
 * engine itself.
 */
#include "framework/form/engine/FormEngine.h"

#include "framework/form/FormManager.h"

namespace tarnwick::velto::framework::form::engine {

const TypeInfo& FormEngine::Type() {
    static const TypeInfo type = TypeInfo::Class<FormEngine>(u"velto.framework.form.engine.FormEngine");
    return type;
}

ThreadController::States FormEngine::ThreadState() const {
    return Thread ? Thread->State() : ThreadController::States::None;
}

void FormEngine::ShowForm(FormStyles style) {
    const auto form = New<VfFormBase>(style);
    // The engine is set before the push, so the form already has it when it enters the stack.
    form->SetEngine(RefTo(this));
    FormManager::GetInstance().Push(form);
}

}  // namespace tarnwick::velto::framework::form::engine
