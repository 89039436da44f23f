#include "game/trial/UnattendedForm.h"

#include "framework/component/WorldComponent.h"
#include "framework/form/FormManager.h"
#include "framework/script/ScriptEngine.h"
#include "game/component/PopupMessage.h"
#include "game/game/events/BulletinBoard.h"
#include "game/ui/AppData.h"

namespace tarnwick::trial {

// A script can open a window between two updates. Then this form isn't updated any more, but a floating
// component still is, and it closes the window.
bool UnattendedForm::Init() {
    using velto::teskel::component::UIComponent;
    const auto closer = AddComponent(New<UIComponent>(u"closer"), UIComponent::DisplayModes::Float, 0);
    closer->PreUpdate = [this](UIComponent&) { CloseWindows(); };
    return GameFormBase::Init();
}

bool UnattendedForm::Update() {
    if (IsActive()) Step();
    CloseWindows();
    return true;
}

void UnattendedForm::CloseWindows() {
    for (int32_t index = formMan_->GetFormsNum() - 1; index > 0 && IsAlive(); index--)
        formMan_->Pop(formMan_->GetForm(index));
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
