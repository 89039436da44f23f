// The tasks that only set something when their turn comes.
#include "game/game/human/tasks/Tasks.h"
#include "game/ui/AppData.h"
#include "game/ui/BodySet.h"

namespace tarnwick::game::tasks {

Outcome Posture(Human& agent, Task& task) {
    agent.posture_ = static_cast<Human::Postures>(int32_t{task.I[0]});
    return Outcome::Ends;
}

Outcome State(Human& agent, Task& task) {
    agent.ChangeState(task.I[0]);
    return Outcome::Ends;
}

Outcome FlagOn(Human& agent, Task& task) {
    agent.flag_ |= task.I[0];
    return Outcome::Ends;
}

Outcome FlagOff(Human& agent, Task& task) {
    agent.flag_ &= ~int32_t{task.I[0]};
    return Outcome::Ends;
}

Outcome SetLodgingFrame(Human& agent, Task& task) {
    agent.lodgingEffectFrame_ = task.I[0];
    return Outcome::Ends;
}

Outcome ShowPose(Human& agent, Task& task) {
    PaintOf(task).SetSeb(ui::BodySet::GetSeb(task.I[0], agent.dir_), task.I[1]);
    return EndsIf(task.Frame >= task.I[2]);
}

Outcome ShowBalloon(Human& agent, Task& task) {
    agent.SetFukidashi(task.I[0], task.I[1], task.I[2]);
    return Outcome::Ends;
}

Outcome RunEvent(Human& agent, Task& task) {
    const Array<int32_t> arguments = task.I.IsNull() ? nullptr : Array<int32_t>(task.Length());
    if (!arguments.IsNull()) std::ranges::copy(task.I, arguments.begin());
    ui::AppData::ExecEvent(agent.Character(), static_cast<int32_t>(int64_t{task.L[0]}), task.S[0], arguments);
    return Outcome::Ends;
}

Outcome TemperFrame(Human& agent, Task& task) {
    agent.temperFrame_ = task.I[0];
    return Outcome::Ends;
}

Outcome StaminaHeal(Human& agent, Task& task) {
    const float healed = agent.stamina_ + static_cast<float>(int32_t{task.I[0]});
    agent.stamina_ = std::min(healed, static_cast<float>(agent.staminaMax_));
    return Outcome::Ends;
}

Outcome FadeOut(Human& agent, Task& task) {
    agent.delaySleep_ = task.I[0];
    return Outcome::Ends;
}

}  // namespace tarnwick::game::tasks
