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
    for (int32_t index = formMan_->GetFormsNum() - 1; index > 0; index--)
        formMan_->Pop(formMan_->GetForm(index));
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
