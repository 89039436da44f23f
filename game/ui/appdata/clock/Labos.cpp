// Analyses and upgrades of parts. They are counted in steps, so they go on while the clock stands.
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/form/SubForm.h"
#include "game/game/Parts.h"
#include "game/map/building/services/Labo.h"
#include "game/ui/appdata/clock/Rules.h"

namespace tarnwick::ui::clock::labos {
namespace {

using form::SubForm;
using map::building::Labo;
using Job = Array<int32_t>;

// Each takes its job one step further, and gives the window that shows the result once there is one.
Ref<SubForm> Analyze(const Job& job) {
    enum { kItem, kSteps };
    data::ItemData& item = data::ItemData::Get(job[kItem]);
    if (++job[kSteps] < item.GetAnalyzeTime()) return nullptr;
    const auto window = New<SubForm>(SubForm::TYPE_ANALYZE_FINISH);
    window->item_ = &item;
    return window;
}

Ref<SubForm> Upgrade(const Job& job) {
    enum { kKind, kLevel, kSteps };
    const data::PartsData& kind = data::PartsData::Get(job[kKind]);
    if (++job[kSteps] < game::Parts::GetUpgradeTime(kind, job[kLevel])) return nullptr;
    const auto window = New<SubForm>(SubForm::TYPE_UPGRADE_PARTS_FINISH);
    window->parts_ = New<game::Parts>(kind, job[kLevel]);
    return window;
}

void Advance(std::vector<Job>& jobs, Ref<SubForm> (*work)(const Job&)) {
    for (const Job& job : std::vector(jobs)) {
        const Ref<SubForm> result = work(job);
        if (!result) continue;
        AppData::Push(result);
        for (const Ref<Building>& building : data::FacilitiesOf(ChipModel::ID_LABO))
            if (const auto labo = building->GetExtension<Labo>(); labo->researchObject_ == Labo::Subject(job))
                labo->ClearResearch();
        std::erase(jobs, job);
    }
}

}  // namespace

void Work(AppData& app) {
    Advance(app.analyzeItems_, Analyze);
    Advance(app.upgradeParts_, Upgrade);
}

}  // namespace tarnwick::ui::clock::labos
