// Loads several resource folders in a row, each into the place that waits for it, and runs what else has to
// be done on the way. For loading threads: meanwhile the UI thread can ask how far they are.
//
//     ResourceLoader loader;
//     loader.Add(ranking_, u"ranking");
//     loader.Add(com_, Resource::RSRES_COM);
//     loader.Add([this](const String&) { ReadScores(); }, u"scores");
//     loader.StartLoading();
#pragma once

#include <atomic>
#include <functional>
#include <vector>

#include "base/Ref.h"

namespace tarnwick::velto::teskel::ui {
class ResourceManager;
}

namespace tarnwick::velto::teskel::util {

// One step: a slot is filled, unless something is in it already, or a method is called with the task's name.
class LoadTask {
public:
    enum class States { None, Loading, Complete, Failure };
    using Slot = Ref<ui::ResourceManager>;
    using TaskMethod = std::function<void(const String& name)>;

    // From a record of the resource packs or from a folder, into `resource` or a new manager. The slot must
    // outlive the task.
    LoadTask(Slot& slot, int32_t resRecord, const Slot& resource = nullptr)
        : slot_(&slot), resource_(resource), resRecord_(resRecord) {}
    LoadTask(Slot& slot, const String& resDirectory, const Slot& resource = nullptr)
        : slot_(&slot), resource_(resource), resDirectory_(resDirectory) {}
    LoadTask(TaskMethod method, const String& name) : name_(name), method_(std::move(method)) {}

    void Execute() const;

private:
    friend class ResourceLoader;

    bool IsSame(const LoadTask& other) const;

    String name_;
    TaskMethod method_;
    Slot* slot_ = nullptr;
    Slot resource_;
    int32_t resRecord_ = -1;  // else the folder
    String resDirectory_;

    std::atomic<States> state_ = States::None;
};

class ResourceLoader {
public:
    // Takes the place of an earlier task with the same name or, without one, for the same slot.
    void Add(const Ref<LoadTask>& task);
    void Add(LoadTask::TaskMethod method, const String& name) { Add(New<LoadTask>(std::move(method), name)); }
    void Add(LoadTask::Slot& slot, const String& resName) { Add(New<LoadTask>(slot, resName)); }
    void Add(LoadTask::Slot& slot, int32_t resRecord, const LoadTask::Slot& resource = nullptr) {
        Add(New<LoadTask>(slot, resRecord, resource));
    }

    // Returns when every task was tried, and throws the first error there was. Another start repeats what has
    // failed.
    void StartLoading();
    int32_t Progress() const;  // in percent; any thread may ask while it loads

private:
    std::vector<Ref<LoadTask>> tasks_;
};

}  // namespace tarnwick::velto::teskel::util
