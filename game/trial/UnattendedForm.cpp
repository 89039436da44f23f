#include "game/trial/UnattendedForm.h"

#include "framework/component/WorldComponent.h"
#include "framework/form/FormManager.h"
#include "framework/script/ScriptEngine.h"
#include "game/component/PopupMessage.h"
#include "game/game/events/BulletinBoard.h"
#include "game/ui/AppData.h"

namespace tarnwick::trial {

bool UnattendedForm::Update() {
    if (IsActive()) Step();
    // A script goes on when its window ends, and may open the next: under that, this form would never run
    // again.
    while (formMan_->GetFormsNum() > 1 && formMan_->GetForm(0).Get() == this && IsAlive()) {
        formMan_->Pop(formMan_->GetTopForm());
        formMan_->ExecuteInitAndFinish();
    }
    return true;
}

void UnattendedForm::Step() {
    ComUpdate();
    if (!velto::framework::script::ScriptEngine::Update()) return;
    apdat_->bulletinBoard_->Update();
    apdat_->UpdateFairGauge();
    apdat_->world_->Update(true);
    apdat_->popup_->Update(true);
    GameUpdate();
}

}  // namespace tarnwick::trial
