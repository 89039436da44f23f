/*
 * Loads what a boot screen has listed and reports back once a draw has followed the end of
 * loading. PreInit readies the system record and drops the old list, the form's Init fills it, and
 * PostInit weighs the tasks and starts them. LoadNext works through the sorted list, on a thread
 * or one task per update, and moves the phase from Loading to Loaded. PostDraw makes that Drawn,
 * and PreUpdate then waits and calls OnLoadComplete. The atomic phase and task index carry the
 * progress between the threads.
 */
#include "framework/form/engine/VfBootFormEngine.h"

#include <algorithm>

#include "base/teskel/io/RecordStore.h"
#include "base/teskel/ui/app/Dialog.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/resource/ResourceManager.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/text/Language.h"
#include "framework/VeltoEngine.h"
#include "framework/form/VfFormBase.h"
#include "framework/main/StartException.h"
#include "framework/main/VfAppData.h"
#include "framework/savedata/VfSaveManager.h"
#include "framework/system/VfVeltoService.h"

namespace tarnwick::velto::framework::form::engine {

using common::cfg::Config;
using main::StartException;
using savedata::VfSystemData;
using system::VfVeltoService;
using teskel::io::RecordStore;
using teskel::ui::Dialog;
using teskel::ui::IApplication;
using teskel::ui::ResourceManager;

namespace {

constexpr int32_t kResourceStore = 1;

// From the pack, or where that is null from the folder of loose files.
void Fill(VfBootFormEngine::Slot& slot, const String& folder, const Bytes& pack) {
    // Filled and checked apart from the slot, so an exception on the way leaves the old manager in
    // place and undisposed.
    const auto manager = New<ResourceManager>();
    manager->SetFolderName(folder);
    pack.IsNull() ? manager->Load(folder) : manager->Load(pack);
    StartException::DemandWhole(*manager);
    if (const auto old = std::exchange(slot, manager)) old->Dispose();
}

bool HoldsSounds(const VfBootFormEngine::Slot& slot) {
    return slot && !slot->sound.IsNullOrEmpty();
}

void ShowError(const String& text) {
    IApplication::RunOnUiThread(
        [&] { Dialog::Tell(u"エラー", text, [] { VfFormBase::app_().Gameover(); }); });
}

void InitService(Bytes block) {
    VfVeltoService& service = VfVeltoService::GetInstance();
    StartException::Storing([&] {
        service.Init(Config::APPLI_VERSION, VfVeltoService::DefaultDevHost, VfVeltoService::DefaultPubHost,
                     block, VfVeltoService::DefaultNetworkLevel);
    });
    // The dialog says that the online service's record was damaged and has been repaired, and that
    // the airport is unharmed.
    if (!service.TakeLoadError()) return;
    Dialog::Tell(u"確認", u"オンラインサービスの記録が破損していたため<br>修復しました。空港は無事です。");
}

}  // namespace

const TypeInfo& VfBootFormEngine::Type() {
    static const TypeInfo type = TypeInfo::Class<VfBootFormEngine>(
        u"velto.framework.form.engine.VfBootFormEngine", &FormEngine::Type());
    return type;
}

// ---- The tasks

void VfBootFormEngine::Add(LoadTask task) {
    // upper_bound gives the place behind tasks of the same order: with orders 0, 1, 1 in the list,
    // a new 1 goes to the end and a new 0 to place 1.
    const auto place = std::ranges::upper_bound(task_, task.Order, {}, &LoadTask::Order);
    task_.insert(place, std::move(task));
}

void VfBootFormEngine::AddLoading(TaskMethod method, const String& name, int32_t order) {
    Add({[method = std::move(method), name] { method(name); }, order});
}

void VfBootFormEngine::AddLoading(Slot& slot, int32_t resRecord, int32_t order) {
    // The slot is looked at when the task runs, not when it is added. It is held by reference, so
    // it has to outlive the task.
    const auto load = [&slot, resRecord] {
        if (HoldsSounds(slot)) return;
        const String file = RecordStore::GetFileName(kResourceStore, resRecord);
        const String folder = file.Substring(0, file.LastIndexOf(u'.'));
        StartException::Reading(
            folder, [&] { Fill(slot, folder, RecordStore::ReadRecord(kResourceStore, resRecord)); });
    };
    Add({load, order});
}

void VfBootFormEngine::AddLoading(Slot& slot, const String& resName, int32_t order) {
    const auto load = [&slot, resName] {
        if (!HoldsSounds(slot)) StartException::Reading(resName, [&] { Fill(slot, resName, nullptr); });
    };
    Add({load, order});
}

void VfBootFormEngine::AddLoading(SystemLoadings load, int32_t order) {
    // Removed first, so the task is not listed twice and the newest order counts.
    RemoveLoading(load);
    Add({[] { VfVeltoService::GetInstance().Start(); }, order, load});
}

void VfBootFormEngine::RemoveLoading(SystemLoadings load) {
    std::erase_if(task_, [=](const LoadTask& task) { return task.SystemLoading == load; });
}

bool VfBootFormEngine::ContainsLoading(SystemLoadings load) const {
    return std::ranges::any_of(task_, [=](const LoadTask& task) { return task.SystemLoading == load; });
}

int32_t VfBootFormEngine::LoadingProgress() const {
    // Read once, since the loading thread can raise it during the loop.
    const size_t running = taskIndex_;
    int32_t sum = 0, done = 0;
    for (size_t i = 0; i < task_.size(); i++) {
        const LoadTask& task = task_[i];
        sum += task.Weight;
        if (i < running) done += task.Weight;
        // Four tasks of weight 1 and a service task of weight 4 make 8: with two tasks done and
        // the service at 50 percent, that is (2 + 2) * 100 / 8 = 50.
        if (i == running && task.SystemLoading)
            done += task.Weight * VfVeltoService::GetInstance().GetStartProgress() / 100;
    }
    return sum < 1 ? 100 : done * 100 / sum;
}

// ---- The loading

void VfBootFormEngine::PreInit() {
    if (!VfSystemData::Current()) VeltoEngine::GetInstance().Load_system();
    // The form's Init lists its tasks anew after this, so those of an earlier boot would otherwise
    // run again. System tasks stay, which is why ContainsLoading is asked below.
    std::erase_if(task_, [](const LoadTask& task) { return !task.SystemLoading; });
    teskel::component::UIComponent::RemoveKeepComponents();

    VfSystemData& system = *VfSystemData::Current();
    InitService(system.sysBins()[VfSystemData::SYSBIN_VELTO_SERVICE]);
    if (system.Version < Config::APPLI_VERSION) system.Version = Config::APPLI_VERSION;
    if (VfVeltoService::AutoConnect && !ContainsLoading(SystemLoadings::VeltoService))
        AddLoading(SystemLoadings::VeltoService, 1);
    taskIndex_ = 0;
    callLoadComplete_ = Phase::Idle;
    afterLoadCount_ = 0;
}

void VfBootFormEngine::PostInit() {
    // Asking a server takes about as long as everything else together.
    const auto own = std::ranges::count_if(task_, [](const LoadTask& task) { return !task.SystemLoading; });
    for (LoadTask& task : task_)
        if (task.SystemLoading) task.Weight = VfVeltoService::OfflineMode() ? 1 : static_cast<int32_t>(own);
    if (task_.empty()) return;

    // Set before the thread starts; afterwards it could overwrite the Loaded of a quick thread.
    callLoadComplete_ = Phase::Loading;
    if (host::Clock::IsFrameTime()) return;
    // The captured reference keeps the engine alive for as long as the thread works on its tasks.
    java::lang::JThread([self = RefTo(this)] {
        while (self->LoadNext())
            java::lang::JThread::Sleep(0);  // ends this thread when the player has quit
    }).Start();
}

// Does one task, and after the last one saves the system record. Returns whether there is more to do.
bool VfBootFormEngine::LoadNext() {
    try {
        task_[taskIndex_].Execute();
        // Raised only after the task has run, so LoadingProgress counts it as the running one
        // until then.
        if (++taskIndex_ < task_.size()) return true;
        main::VfAppData::SaveSystem();
        callLoadComplete_ = Phase::Loaded;
    } catch (const std::exception& error) {
        // Idle keeps PreUpdate from running the failed task again and from calling OnLoadComplete.
        callLoadComplete_ = Phase::Idle;
        teskel::util::Log::Survived(u"the loading", error);
        const auto* explained = dynamic_cast<const teskel::util::VeltoException*>(&error);
        ShowError(explained ? explained->DisplayMessage() : String(u"エラーが発生しました。"));
    }
    return false;
}

bool VfBootFormEngine::PreUpdate() {
    // If time goes by frames, a thread would end in a different frame on each machine. So each task takes one
    // frame instead.
    if (host::Clock::IsFrameTime() && callLoadComplete_ == Phase::Loading) LoadNext();

    // The count rises only in phase Drawn: with an AfterLoadWait of 2, two updates pass and the
    // third makes the call.
    if (callLoadComplete_ != Phase::Drawn || afterLoadCount_++ < AfterLoadWait) return true;
    callLoadComplete_ = Phase::Idle;
    if (OnLoadComplete) OnLoadComplete();
    // If the callback has put another form on top, this form's own update is skipped.
    return Form->IsTop();
}

void VfBootFormEngine::PostDraw(Graphics&) {
    if (callLoadComplete_ == Phase::Loaded) callLoadComplete_ = Phase::Drawn;
}

}  // namespace tarnwick::velto::framework::form::engine
