// Timed work, and a building's frame.
#include <algorithm>
#include <map>
#include <utility>

#include "base/teskel/util/time/TimeUtil.h"
#include "framework/map/VfBuilding.h"
#include "framework/map/VfBuildingExtension.h"
#include "framework/map/VfMap.h"
#include "framework/map/data/ChipObject.h"

namespace tarnwick::velto::framework::map {
namespace {

using teskel::util::TimeUtil;
using WorkingData = VfBuilding::WorkingData;

constexpr int32_t kNone = static_cast<int32_t>(VfBuilding::WorkingModes::None);
constexpr int32_t kBuild = static_cast<int32_t>(VfBuilding::WorkingModes::Build);
constexpr int32_t kUpgrade = static_cast<int32_t>(VfBuilding::WorkingModes::Upgrade);

// Built afresh on each call, so ForgetRegisteredWork can return to this state.
std::map<int32_t, WorkingData> FrameworkModes() {
    return {{kBuild, {kBuild, true, true}}, {kUpgrade, {kUpgrade, true, true}}};
}

std::map<int32_t, WorkingData>& Modes() {
    // Created on first use, so kinds can be registered even while other static objects are being
    // set up.
    static auto modes = FrameworkModes();
    return modes;
}

// Idleness isn't registered: nothing needs to be refreshed for it.
WorkingData Registered(int32_t mode) {
    if (mode == kNone) return {kNone, false, false};
    const WorkingData* work = VfBuilding::GetWorkingData(mode);
    if (!work) throw InvalidOperationException(u"work of the unknown kind " + String::Of(mode));
    // A copy, because hooks that run later may change the table while the caller still needs the
    // flags.
    return *work;
}

}  // namespace

void VfBuilding::RegistWork(int32_t id, bool refresh, bool keepOut) {
    if (id < 0) throw ArgumentOutOfRangeException(u"work of the kind " + String::Of(id));
    // An id that is already registered gets the new flags.
    Modes()[id] = {id, refresh, keepOut};
}

int32_t VfBuilding::RegistWork(bool refresh, bool keepOut) {
    const auto build = Modes().find(kBuild);
    // One more than the highest id below kBuild, or 0 if there is none. With 0 and 5 taken the
    // result is 6: gaps aren't filled.
    const int32_t id = build == Modes().begin() ? 0 : std::prev(build)->first + 1;
    // The numbers below kBuild are used up, and going on would overwrite the framework's own
    // entry.
    if (id == kBuild) throw InvalidOperationException(u"no number is left for another kind of work");
    RegistWork(id, refresh, keepOut);
    return id;
}

const WorkingData* VfBuilding::GetWorkingData(int32_t id) {
    const auto found = Modes().find(id);
    return found == Modes().end() ? nullptr : &found->second;
}

void VfBuilding::ForgetRegisteredWork() {
    Modes() = FrameworkModes();
}

void VfBuilding::SetWorkingMode(int32_t mode) {
    workingMode_ = mode;
    NoteChange();
}

void VfBuilding::StartWorking(int32_t mode, int64_t time, bool realtime) {
    // Looked up first, so an unknown kind throws before any field has changed.
    const WorkingData work = Registered(mode);
    workingTimeMax_ = time;
    workingTime_ = 0;
    workingRealTime_ = realtime;
    workingLastTime_ = TimeUtil::GetTimeMillis();
    counter_ = 0;
    // Set after the times, so that OnStartWorking finds the work complete and may replace it.
    SetWorkingMode(mode);
    OnStartWorking(mode);
    Map().ClearRenderChips();
    if (work.Refresh) Map().RefreshWorld();
}

bool VfBuilding::Update() {
    if (IsWorking()) AdvanceWork();
    counter_++;
    // By index, because each of these may give the building another frame, and so other objects and another
    // extension.
    for (size_t i = 0; i < objects_.size(); i++)
        Ref(objects_[i])->Update();
    if (const auto extension = extension_) extension->Update();
    OnUpdate();
    return false;
}

void VfBuilding::AdvanceWork() {
    // Without real time, each update counts as one unit.
    int64_t elapsed = 1;
    if (workingRealTime_) {
        const int64_t now = TimeUtil::GetTimeMillis();
        // The last time moves on even while the work is halted, so the pause isn't made up for
        // later.
        elapsed = now - std::exchange(workingLastTime_, now);
    }
    if (!isWorkingAdvance_) return;
    // A clock set back adds nothing. At 9800 of 10000, 500 more milliseconds are capped at 10000,
    // and the work completes in this same update.
    if (elapsed > 0) workingTime_ = std::min(workingTime_ + elapsed, workingTimeMax_);
    if (workingTime_ >= workingTimeMax_) CompleteWorking();
}

void VfBuilding::CompleteWorking() {
    if (!IsWorking()) return;
    const Ref<VfBuilding> alive = RefTo(this);
    // Kept before the mode is cleared. The hooks then meet an idle building and can start the next
    // work themselves.
    const WorkingData finished = Registered(workingMode_);
    SetWorkingMode(kNone);
    if (finished.Id == kBuild) {
        BuildEnd();
        Map().ReportChange(GetFootprint());
    }
    OnCompleteWorking(finished.Id);
    // During an update of the map, the single refreshes below are left out.
    if (Map().IsUpdating()) return;

    // Read again, as OnCompleteWorking may have started something. Going from a kind that keeps
    // out to idleness, or the reverse, changes the costs around the building.
    const WorkingData next = Registered(workingMode_);
    if (finished.Refresh || next.Refresh) Map().RefreshWorld();
    if (finished.Id != kBuild && (finished.KeepOut || next.KeepOut)) UpdateNeighborCost();
    Map().ClearRenderChips();
    Map().UpdateFloorHeight(GetFootprint());
}

void VfBuilding::CancelWorking() {
    if (!IsWorking()) return;
    const Ref<VfBuilding> alive = RefTo(this);
    const WorkingData cancelled = Registered(workingMode_);
    // To give up the construction is to remove the building. It still has its position afterwards,
    // so the footprint can be reported.
    if (cancelled.Id == kBuild) {
        DestructEnd();
        Map().ReportChange(GetFootprint());
    }
    OnCancelWorking();
    if (cancelled.Refresh) Map().RefreshWorld();
    // Unlike on completion, the mode is cleared after the hook, and not if the hook has started
    // work of another kind.
    if (workingMode_ == cancelled.Id) SetWorkingMode(kNone);
}

}  // namespace tarnwick::velto::framework::map
