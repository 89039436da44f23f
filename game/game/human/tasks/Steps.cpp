// The tasks that only set something when their turn comes.
#include "game/game/human/tasks/Tasks.h"
#include "game/ui/AppData.h"
#include "game/ui/BodySet.h"

namespace tarnwick::game::tasks {

Outcome Posture(Human& agent, Task& task) {
    agent.posture_ = Unpack<parameters::Posture>(task.I).posture;
    return Outcome::Ends;
}

Outcome State(Human& agent, Task& task) {
    agent.ChangeState(Unpack<parameters::State>(task.I).state);
    return Outcome::Ends;
}

Outcome FlagOn(Human& agent, Task& task) {
    // Only the task's bits change: flag_ 0101 with flags 0010 becomes 0111, and FlagOff turns that
    // back into 0101.
    agent.flag_ |= Unpack<parameters::Flags>(task.I).flags;
    return Outcome::Ends;
}

Outcome FlagOff(Human& agent, Task& task) {
    agent.flag_ &= ~Unpack<parameters::Flags>(task.I).flags;
    return Outcome::Ends;
}

Outcome SetLodgingFrame(Human& agent, Task& task) {
    agent.lodgingEffectFrame_ = Unpack<parameters::LodgingFrame>(task.I).frame;
    return Outcome::Ends;
}

Outcome ShowPose(Human& agent, Task& task) {
    const auto [seb, frame, frames] = Unpack<parameters::Pose>(task.I);
    PaintOf(task).SetSeb(ui::BodySet::GetSeb(seb, agent.dir_), frame);
    // The pose is set anew in each frame, up to the one in which Frame reaches frames. So even
    // with frames at 0 it is set once.
    return EndsIf(task.Frame >= frames);
}

Outcome ShowBalloon(Human& agent, Task& task) {
    const auto [id, frames, delay] = Unpack<parameters::Balloon>(task.I);
    agent.SetFukidashi(id, frames, delay);
    return Outcome::Ends;
}

Outcome RunEvent(Human& agent, Task& task) {
    // Without numbers in the task the event gets null, not an empty array. Otherwise it gets a
    // copy, so that it can't change the numbers kept in the task.
    const Array<int32_t> arguments = task.I.IsNull() ? nullptr : Array<int32_t>(task.Length());
    if (!arguments.IsNull()) std::ranges::copy(task.I, arguments.begin());
    ui::AppData::ExecEvent(agent.Character(), static_cast<int32_t>(int64_t{task.L[0]}), task.S[0], arguments);
    return Outcome::Ends;
}

Outcome TemperFrame(Human& agent, Task& task) {
    agent.temperFrame_ = Unpack<parameters::TemperFrame>(task.I).frame;
    return Outcome::Ends;
}

Outcome StaminaHeal(Human& agent, Task& task) {
    const float healed = agent.stamina_ + static_cast<float>(Unpack<parameters::StaminaHeal>(task.I).amount);
    // Stamina stops at the maximum: 90 healed by 30, with a maximum of 100, gives 100.
    agent.stamina_ = std::min(healed, static_cast<float>(agent.staminaMax_));
    return Outcome::Ends;
}

Outcome FadeOut(Human& agent, Task& task) {
    // This only sets the value and ends, so the next task doesn't wait for the fade.
    agent.delaySleep_ = Unpack<parameters::FadeOut>(task.I).from;
    return Outcome::Ends;
}

}  // namespace tarnwick::game::tasks
