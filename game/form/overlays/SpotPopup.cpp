// The warning that stands are lacking lasts for as long as an aircraft waits for one.
#include "game/component/PopupMessage.h"
#include "game/data/Rules.h"
#include "game/form/GameFormBase.h"
#include "game/game/human/Airside.h"

namespace tarnwick::form {

void GameFormBase::UpdateSpotPopup() {
    using game::airside::kNoStandPopup;
    const auto waits = [](const Ref<game::Human>& agent) {
        return agent->task_().FirstId() == game::HumanTask::ID_SPOT_WAITING;
    };
    if (apdat_->popup_->Get(kNoStandPopup) &&
        std::ranges::none_of(apdat_->world_->GetObjects<game::Human>(), waits))
        data::StopTelling(kNoStandPopup);
}

}  // namespace tarnwick::form
