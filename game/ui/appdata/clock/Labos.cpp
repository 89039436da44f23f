// Analyses and upgrades of parts. They are counted in steps, so they go on while the clock stands.
#include "game/Announcements.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/game/Parts.h"
#include "game/map/building/services/Labo.h"
#include "game/ui/appdata/clock/Rules.h"

namespace tarnwick::ui::clock::labos {
namespace {

using map::building::Labo;
using Job = Array<int32_t>;

// Each of these takes a job one step further, and returns whether it is finished.
bool Analyze(const Job& job) {
    enum { kItem, kSteps };
    data::ItemData& item = data::ItemData::Get(job[kItem]);
    if (++job[kSteps] < item.GetAnalyzeTime()) return false;
    Screens().TellAnalyzed(item);
    return true;
}

bool Upgrade(const Job& job) {
    enum { kKind, kLevel, kSteps };
    const data::PartsData& kind = data::PartsData::Get(job[kKind]);
    if (++job[kSteps] < game::Parts::GetUpgradeTime(kind, job[kLevel])) return false;
    Screens().TellUpgraded(New<game::Parts>(kind, job[kLevel]));
    return true;
}

void Advance(std::vector<Job>& jobs, bool (*work)(const Job&)) {
    for (const Job& job : std::vector(jobs)) {
        if (!work(job)) continue;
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
