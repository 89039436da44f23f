#include "base/teskel/util/pack/ResourceLoader.h"

#include <algorithm>
#include <exception>

#include "base/teskel/io/RecordStore.h"
#include "base/teskel/ui/resource/ResourceManager.h"

namespace tarnwick::velto::teskel::util {

using States = LoadTask::States;

void LoadTask::Execute() const {
    constexpr int32_t kResourceStore = 1;
    if (!slot_) {
        if (method_) method_(name_);
        return;
    }
    if (*slot_) return;
    const Slot manager = resource_ ? resource_ : New<ui::ResourceManager>();
    if (resRecord_ == -1)
        manager->Load(resDirectory_);
    else
        manager->Load(io::RecordStore::ReadRecord(kResourceStore, resRecord_));
    *slot_ = manager;
}

bool LoadTask::IsSame(const LoadTask& other) const {
    return name_.IsNull() ? slot_ == other.slot_ : name_ == other.name_;
}

void ResourceLoader::Add(const Ref<LoadTask>& task) {
    const auto same = std::find_if(tasks_.begin(), tasks_.end(),
                                   [&](const Ref<LoadTask>& each) { return task->IsSame(*each); });
    if (same == tasks_.end())
        tasks_.push_back(task);
    else
        *same = task;
}

// The tasks run one after the other on the caller's thread. Most of the work must be done by the UI thread,
// so more threads wouldn't help.
void ResourceLoader::StartLoading() {
    std::exception_ptr first;
    for (const Ref<LoadTask>& task : tasks_) {
        if (task->state_ == States::Complete) continue;
        task->state_ = States::Loading;
        try {
            task->Execute();
            task->state_ = States::Complete;
        } catch (const std::exception&) {
            task->state_ = States::Failure;
            if (!first) first = std::current_exception();
        }
    }
    if (first) std::rethrow_exception(first);
}

int32_t ResourceLoader::Progress() const {
    const auto done = std::count_if(tasks_.begin(), tasks_.end(), [](const Ref<LoadTask>& task) {
        return task->state_ == States::Complete;
    });
    return tasks_.empty() ? 0 : static_cast<int32_t>(done * 100 / std::ssize(tasks_));
}

}  // namespace tarnwick::velto::teskel::util
