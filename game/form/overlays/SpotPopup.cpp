// The warning that stands are lacking lasts for as long as an aircraft waits for one.
#include "framework/component/WorldComponent.h"
#include "game/component/PopupMessage.h"
#include "game/form/GameFormBase.h"
#include "game/game/HumanTask.h"
#include "game/ui/AppData.h"

namespace tarnwick::form {

void GameFormBase::UpdateSpotPopup() {
    static constexpr char16_t kKey[] = u"spot";
    const auto waits = [](const Ref<game::Human>& agent) {
        return agent->task_().FirstId() == game::HumanTask::ID_SPOT_WAITING;
    };
    if (apdat_->popup_->Get(kKey) && std::ranges::none_of(apdat_->world_->GetObjects<game::Human>(), waits))
        apdat_->popup_->Remove(kKey);
}

}  // namespace tarnwick::form
