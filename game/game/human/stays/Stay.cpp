/*
 * Carries out the steps of a timeline on the customer's picture, the facility's moving parts and
 * the payment. Spans ask For whether the current frame is theirs and instants ask Now, and both
 * count on in the same frame checker of the task. A step must therefore be called in every frame,
 * even when it does nothing, or all later steps shift. What has to outlast a frame lies in the
 * agent, the task or the objects, not in the Stay.
 */
#include "game/game/human/stays/Stay.h"

#include <utility>

#include "game/data/items/GoodsData.h"
#include "game/game/human/tasks/Tasks.h"
#include "game/map/effect/MyEffect.h"
#include "game/ui/BodySet.h"

namespace tarnwick::game::stays {

Stay::Stay(Human& human, Task& stayTask)
    : agent(human),
      task(stayTask),
      facility(Cast<map::Building>(human.targetBuild_)),
      group(human.targetNodeGroup_),
      node(human.targetNodeId_) {
    tasks::PaintOf(task);
}

// The result is dereferenced unchecked, so the index must be one that the facility has.
ChipObject& Stay::Object(int32_t index) const {
    return *map::At(facility->Objects(), index);
}

// ---- In every frame

void Stay::Pose(int32_t seb, int32_t frame, const PointF& offset) {
    Paint().SetSeb(seb, frame);
    Paint().Pos = offset;
}

void Stay::PoseAsItFaces(int32_t pose, const PointF& offset) {
    // The direction is already in the picture chosen here, so mirroring must be off, or the
    // customer would be turned twice.
    Pose(ui::BodySet::GetSeb(pose, agent.dir_), 0, offset);
    isMirrored = false;
}

void Stay::HideBag() {
    if (Paint().Args.IsNull()) Paint().Args = Array<int32_t>(1);
}

// ---- Spans

void Stay::Act(int32_t frames, int32_t seb, int32_t frame, const PointF& offset) {
    // Outside its span it leaves the picture alone, so what an earlier Pose has set stays visible.
    if (For(frames)) Pose(seb, frame, offset);
}

void Stay::Show(int32_t frames, int32_t object, int32_t frame) {
    if (For(frames)) Object(object).Frame = frame;
}

// Takes times * 2 * frames in all: 3 times with 4 frames each are 24.
void Stay::Alternate(int32_t times, int32_t frames, int32_t object, int32_t first, int32_t second) {
    for (int32_t i = 0; i < times; i++) {
        Show(frames, object, first);
        Show(frames, object, second);
    }
}

void Stay::Fiddle(int32_t times, int32_t seb) {
    for (int32_t i = 0; i < times; i++) {
        Act(4, seb, 1);
        Act(4, seb, 2);
    }
}

// ---- Instants

void Stay::Reveal(int32_t object) {
    if (Now()) Object(object).Show = true;
}

void Stay::Reveal(int32_t object, int32_t frame) {
    Reveal(object);
    Set(object, frame);
}

void Stay::Conceal(int32_t object) {
    if (Now()) Object(object).Show = false;
}

void Stay::Reset(int32_t object) {
    if (Now()) Object(object).Reset();
}

void Stay::Start(int32_t object, std::initializer_list<Cue> cues) {
    // Cues pile up in the object, so they may be added in one frame only.
    if (!Now()) return;
    for (const Cue& cue : cues)
        Object(object).AddTask(cue);
}

void Stay::Pay(int32_t delay) {
    if (Now()) PayOnce(delay);
}

void Stay::Judge(int32_t delay) {
    if (Now()) JudgeOnce(delay);
}

void Stay::Sparkle(int32_t height, int32_t dx) {
    if (Now())
        map::effect::MyEffect::AddFinish(ToInt(agent.Position.X) + dx, ToInt(agent.Position.Y), height);
}

// ---- Once a visit

void Stay::PayOnce(int32_t delay) {
    // The exchange sets the flag and returns its old value, so only the first call finds false and
    // charges the customer.
    if (!std::exchange(agent.stayPayCharge_, true)) agent.PayCharge(*facility, delay);
}

void Stay::JudgeOnce(int32_t delay) {
    if (!std::exchange(agent.stayPaySatisfaction_, true)) agent.PaySatisfaction(*facility, delay);
}

// ---- How the frame ends

Outcome Stay::DoneAndTidied() const {
    // Waits for the last frame, as an earlier reset would undo the steps still showing.
    if (IsThrough()) facility->ResetObjects();
    return Done();
}

Outcome Stay::MoveOn(int32_t nextGroup, int32_t nextNode) {
    if (Now()) {
        // The agent first queues for any node of the group, and only the stay after that names a
        // particular one.
        agent.task_().AddQueue(facility, nextGroup, kAnyNode);
        agent.task_().AddStay(facility, nextGroup, nextNode, 0);
    }
    return IsThrough() ? Outcome::HandedOver : Outcome::GoesOn;
}

Outcome Stay::Hold() {
    task.Frame--;
    return Outcome::Held;
}

Outcome Stay::Restart() {
    // The count goes up before the next run, so -1 becomes frame 0.
    task.Frame = -1;
    return Outcome::Held;
}

void TakeInHand(Stay& s, const data::GoodsData& goods, bool onPlate) {
    s.agent.gadget_ = {&goods, goods.GetImage(&s.facility->Model())};
    // Has to follow the assignment above, which replaces the whole gadget_.
    if (onPlate) s.agent.gadget_.case_ = static_cast<int8_t>(goods.plate_);
}

}  // namespace tarnwick::game::stays
