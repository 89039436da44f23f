// The engine of the boot screen. In its Init the screen lists what has to be loaded; the engine does that on
// a thread of its own while the screen goes on drawing, and calls it back when all is there. An error of a
// task is shown, and ends the application.
//
//     engine->AddLoading(Resource::chip, Resource::RSRES_CHIP, 0);
//     engine->OnLoadComplete = [this] { Leave(); };
#pragma once

#include <atomic>
#include <functional>

#include "framework/form/engine/FormEngine.h"

namespace tarnwick::velto::teskel::ui {
class ResourceManager;
}

namespace tarnwick::velto::framework::form::engine {

class VfBootFormEngine : public FormEngine {
public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    enum class SystemLoadings : int32_t { VeltoService = 1 };  // the framework's own tasks
    using TaskMethod = std::function<void(const String& name)>;
    using Slot = Ref<teskel::ui::ResourceManager>;

    // ---- Tasks run by their order, and those of one order as they were added. Not while they run.
    void AddLoading(TaskMethod method, const String& name, int32_t order);
    // A slot that holds sounds is left as it is, so that music can go on through another boot.
    void AddLoading(Slot& slot, int32_t resRecord, int32_t order);
    void AddLoading(Slot& slot, const String& resName, int32_t order);
    void AddLoading(SystemLoadings load, int32_t order);  // in place of the same one
    void RemoveLoading(SystemLoadings load);
    bool ContainsLoading(SystemLoadings load) const;

    int32_t LoadingProgress() const;  // in percent

    int32_t AfterLoadWait = 0;             // updates for which the full bar stays
    std::function<void()> OnLoadComplete;  // on the UI thread; never when there is no task

    void PreInit() override;
    void PostInit() override;
    bool PreUpdate() override;
    void PostDraw(Graphics& g) override;

private:
    struct LoadTask {
        std::function<void()> Execute;
        int32_t Order;
        std::optional<SystemLoadings> SystemLoading;
        int32_t Weight = 1;  // its share of the bar
    };
    enum class Phase { Idle, Loading, Loaded, Drawn };

    void Add(LoadTask task);
    bool LoadNext();

    std::vector<LoadTask> task_;
    std::atomic<size_t> taskIndex_ = 0;
    std::atomic<Phase> callLoadComplete_ = Phase::Idle;
    int32_t afterLoadCount_ = 0;
};

}  // namespace tarnwick::velto::framework::form::engine
