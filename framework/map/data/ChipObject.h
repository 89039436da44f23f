// A sprite that belongs to a building and moves: a door, a belt, a sign. It shows one frame or plays a loop,
// and a queue of tasks can change its look step by step.
//
//     door->AddTask(ChipObject::Task::SetFrame(17));
//     door->AddTask(ChipObject::Task::Wait(4));
//     door->AddTask(ChipObject::Task::Reset());
#pragma once

#include <vector>

#include "base/teskel/util/stream/ISerializable.h"
#include "framework/map/MapTypes.h"

namespace tarnwick::velto::framework::map::data {

class ChipObject : public Object, public teskel::util::ISerializable {
public:
    enum class Layers : int32_t { Normal, Back, Front };  // among, behind or before the model

    class Task {
    public:
        static constexpr int32_t ID_WAIT = 0, ID_SEB = 1, ID_FRAME = 2, ID_SHOW = 3, ID_RESET = 4;
        static constexpr int32_t ID_ALPHA = 5, ID_RESET_ALL = 6, ID_PARAMETER = 7, ID_OBJECT_SEB = 8;
        static constexpr int32_t ID_OBJECT_FRAME = 9, ID_OBJECT_SHOW = 10, ID_OBJECT_RESET = 11;
        static constexpr int32_t ID_OBJECT_ALPHA = 12, ID_OFFSET = 13, ID_OBJECT_OFFSET = 14;

        explicit Task(std::vector<int32_t> param, String key = nullptr)
            : key_(std::move(key)), param_(std::move(param)) {}

        static Task Wait(int32_t steps) { return Task({ID_WAIT, steps}); }
        static Task SetSeb(int32_t seb) { return Task({ID_SEB, seb}); }
        static Task SetFrame(int32_t frame) { return Task({ID_FRAME, frame}); }
        static Task SetShow(bool show) { return Task({ID_SHOW, show}); }
        static Task SetAlpha(int32_t alpha, int32_t length) { return Task({ID_ALPHA, 0, alpha, length}); }
        static Task SetOffset(int32_t x, int32_t y, int32_t h) { return Task({ID_OFFSET, x, y, h}); }
        static Task Reset() { return Task({ID_RESET}); }

        // Tasks that act on the whole building, or on its object number i.
        static Task ResetAll() { return Task({ID_RESET_ALL}); }
        static Task SetParameter(const String& key, int32_t value) {
            return Task({ID_PARAMETER, value}, key);
        }
        static Task SetObjectSeb(int32_t i, int32_t seb) { return Task({ID_OBJECT_SEB, i, seb}); }
        static Task SetObjectFrame(int32_t i, int32_t frame) { return Task({ID_OBJECT_FRAME, i, frame}); }
        static Task SetObjectShow(int32_t i, bool show) { return Task({ID_OBJECT_SHOW, i, show}); }
        static Task SetObjectAlpha(int32_t i, int32_t alpha, int32_t length) {
            return Task({ID_OBJECT_ALPHA, i, 0, alpha, length});
        }
        static Task SetObjectOffset(int32_t i, int32_t x, int32_t y, int32_t h) {
            return Task({ID_OBJECT_OFFSET, i, x, y, h});
        }
        static Task ObjectReset(int32_t i) { return Task({ID_OBJECT_RESET, i}); }

        String key_;
        int32_t frame_ = 0;           // how many steps it has been the first
        std::vector<int32_t> param_;  // its kind, then the arguments
    };

    // Both are null for the objects of a frame set, of which buildings get copies.
    Ref<ChipObject> original_;
    VfBuilding* building_ = nullptr;

    int32_t Id = 0;
    int32_t Seb = -1;  // -1 is the model's own sprite set
    int32_t Frame = -1;
    bool Show = true;
    Layers Layer = Layers::Normal;
    bool Play = false;
    int32_t PlayEnd = -1;  // -1 is the last frame of the set
    int32_t PlayWait = 0;  // how many frames of the application longer than one each is shown
    int32_t Alpha = 255;
    Point Offset;
    bool KeepFlip = false;

    int32_t InitialSeb() const { return original_ ? original_->Seb : -1; }
    int32_t InitialFrame() const { return original_ ? original_->Frame : -1; }
    int32_t PlayFrame() const;  // the one to draw now
    DepthLayer GetDepthLayer() const { return Layer == Layers::Front ? DepthLayer::Top : DepthLayer::Normal; }
    float GetDepthOffset() const { return Layer == Layers::Back ? -0.2f : 0; }

    Ref<ChipObject> Clone() const;  // its look alone
    void Reset();                   // looks like its original again, and has no tasks

    void AddTask(Task task) { task_.push_back(std::move(task)); }
    int32_t GetTaskCount() const { return static_cast<int32_t>(task_.size()); }
    void Update();  // runs tasks up to the first that takes time

    // As "chip.sys" has it.
    void Load(InputStream& stream);
    void Save(OutputStream& stream) const;
    // As a saved building has it.
    void Serialize(OutputStream& stream) const override;
    void Deserialize(InputStream& stream) override;

private:
    int32_t Run(Task& task);

    std::vector<Task> task_;
};

}  // namespace tarnwick::velto::framework::map::data
