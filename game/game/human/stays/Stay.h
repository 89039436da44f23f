// The words in which the use of a facility is told. A timeline is a function that runs from its top in every
// frame of the stay. Each step takes the next so many frames, and acts only while the stay is among them; so
// a timeline keeps nothing, and a game can be saved in the middle of it. Stays.def lists them all.
//
//     Outcome Rent(Stay& s) {
//         s.Wait(10);
//         s.Alternate(4, 4, kClerk, 3, 4);   four times: 4 frames with frame 3 of the clerk, 4 with frame 4
//         s.Pay();                           an instant: it takes no time
//         s.Act(10, Body::HAND_U, 0);
//         return s.Done();
//     }
#pragma once

#include <initializer_list>

#include "framework/map/data/ChipObject.h"
#include "game/R.h"
#include "game/data/facilities/ChipModel.h"
#include "game/game/HumanTask.h"
#include "game/map/Building.h"

namespace tarnwick::game::stays {

using data::ChipModel;
using map::Dir;
using map::Point;
using map::PointF;
using R::Body;
using velto::framework::map::data::ChipObject;
using velto::teskel::task::Task;
using Cue = ChipObject::Task;

constexpr int32_t kClerk = 0;  // its index among the moving parts, in each facility that has a clerk

enum class Outcome {
    GoesOn,
    Done,
    HandedOver,  // finished here; the agent goes on to another node group of the same facility
    // After these two, the customer neither pays nor judges in this frame.
    Held,
    BrokenOff,
};

class Stay {
public:
    static constexpr int32_t kAnyNode = -1;

    Stay(Human& human, Task& stayTask);

    Human& agent;
    Task& task;
    const Ref<map::Building> facility;
    const int32_t group, node;  // where the agent is
    bool isMirrored = true;     // with a facility that is turned

    template <class Behaviour>
    Behaviour& Its() const {
        return *facility->GetExtension<Behaviour>();
    }
    ChipObject& Object(int32_t index) const;  // a moving part of the facility
    Task::PaintInfo& Paint() const { return *task.Paint; }

    // ---- In every frame, unless a later step says otherwise

    void Pose(int32_t seb, int32_t frame = 0, const PointF& offset = {});
    // Turned to the side that it faces, and never mirrored.
    void PoseAsItFaces(int32_t pose, const PointF& offset = {});
    void HideBag();

    // ---- Spans

    bool For(int32_t frames) { return task.FrameChecker().Check(frames); }
    void Wait(int32_t frames) { For(frames); }
    void Act(int32_t frames, int32_t seb, int32_t frame, const PointF& offset = {});
    void Show(int32_t frames, int32_t object, int32_t frame);
    void Alternate(int32_t times, int32_t frames, int32_t object, int32_t first, int32_t second);
    void Fiddle(int32_t times, int32_t seb);  // the hands go to and fro, 8 frames each time

    // ---- Instants

    bool Now() { return For(0); }
    void Set(int32_t object, int32_t frame) { Show(0, object, frame); }
    void Reveal(int32_t object);
    void Reveal(int32_t object, int32_t frame);
    void Conceal(int32_t object);
    void Reset(int32_t object);
    void Start(int32_t object, std::initializer_list<Cue> cues);  // the object goes through them by itself
    void Pay(int32_t delay = 0);
    void Judge(int32_t delay = 0);
    void Sparkle(int32_t height, int32_t dx = 0);  // over a finished treatment

    // ---- These count only once in a visit, however often a timeline or Pay and Judge call them

    void PayOnce(int32_t delay = 0);
    void JudgeOnce(int32_t delay = 0);

    // ---- How the frame ends

    bool IsThrough() const { return task.FrameChecker().IsFinished(); }
    Outcome Done() const { return IsThrough() ? Outcome::Done : Outcome::GoesOn; }
    Outcome DoneAndTidied() const;  // resets all objects to how they were built
    // The last step: the agent goes on to that node group.
    Outcome MoveOn(int32_t nextGroup, int32_t nextNode = kAnyNode);
    Outcome Hold();  // this frame is repeated
    Outcome Restart();
};

#define STAY(MODEL, Timeline) Outcome Timeline(Stay& s);
#include "game/game/human/stays/Stays.def"
#undef STAY

Outcome SleepInRoom(Stay& s);
Outcome RestOnSeat(Stay& s);
Outcome Visit(Stay& s);

void TakeInHand(Stay& s, const data::GoodsData& goods, bool onPlate);

}  // namespace tarnwick::game::stays
