/*
 * Tells how far a laboratory's job has come, and saves which job it is. The type decides how the
 * subject is read: as a record id for items and improvements, or as a copy of a job row for
 * analysis and parts. Progress of an id is looked up in its record; that of a row comes from the
 * row itself.
 */
#include "game/map/building/services/Labo.h"

#include <algorithm>

#include "game/data/flights/AirplaneData.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/game/Fields.h"
#include "game/game/Parts.h"
#include "game/ui/AppData.h"

namespace tarnwick::map::building {
namespace {

using data::AirplaneData;
using data::ItemData;
using Job = Array<int32_t>;

bool IsOfRecord(LaboTypes type) {
    return type == LaboTypes::Item || type == LaboTypes::Improve;
}

const std::vector<Job>& JobsOf(LaboTypes type) {
    const ui::AppData& game = ui::AppData::GetInstance();
    // Every type but Analyze gets the parts list, even None, so callers must check the type
    // themselves.
    return type == LaboTypes::Analyze ? game.analyzeItems_ : game.upgradeParts_;
}

}  // namespace

void Labo::ClearResearch() {
    researchType_ = Types::None;
    researchObject_ = {};
}

Labo::Progress Labo::GetProgress() const {
    if (const int32_t* id = std::get_if<int32_t>(&researchObject_)) {
        if (researchType_ == Types::Item) {
            const ItemData& item = ItemData::Get(*id);
            return {item.researchProgress_, item.GetResearchTime()};
        }
        const AirplaneData& airplane = AirplaneData::Get(*id);
        return {airplane.improveProgress_, airplane.GetImproveTime()};
    }
    if (!std::holds_alternative<Job>(researchObject_)) return {};
    const Job& job = std::get<Job>(researchObject_);
    // An analysis row holds the item id and then its progress. A parts row holds the part id, a
    // value for the upgrade time, and then the progress.
    if (researchType_ == Types::Analyze) return {job[1], ItemData::Get(job[0]).GetAnalyzeTime()};
    return {job[2], game::Parts::GetUpgradeTime(data::PartsData::Get(job[0]), job[1])};
}

// Research is saved with the id of its subject, other work with the place of its job in the game's list.
void Labo::Describe(Fields& fields) {
    // Clearing first means that a laboratory loaded as idle keeps no earlier subject.
    if (fields.AreRead()) ClearResearch();
    auto type = static_cast<int32_t>(researchType_);
    // None is -1 and Parts is 3, so the limit passed is 4.
    IndexOrNone(fields, type, static_cast<int32_t>(Types::Parts) + 1);
    researchType_ = static_cast<Types>(type);
    if (!IsResearching()) return;
    // The id of a record, or the place of a job in the list.
    int32_t subject = -1;
    if (const int32_t* id = std::get_if<int32_t>(&researchObject_)) subject = *id;
    if (const Job* job = std::get_if<Job>(&researchObject_)) {
        const std::vector<Job>& jobs = JobsOf(researchType_);
        const auto found = std::ranges::find(jobs, *job);
        // A job that is not in the list is saved as -1.
        if (found != jobs.end()) subject = static_cast<int32_t>(found - jobs.begin());
    }
    fields(subject);
    // The row is fetched only after loading, when the game's lists can be relied on. If the place
    // is out of range, the type stays but the subject is empty, and progress is 0 of 0.
    fields.WhenLoaded([this, subject] {
        const std::vector<Job>& jobs = JobsOf(researchType_);
        if (!IsOfRecord(researchType_) && subject >= 0 && subject < std::ssize(jobs))
            researchObject_ = At(jobs, subject);
    });
    if (!fields.AreRead() || !IsOfRecord(researchType_)) return;
    researchObject_ = subject;
    // An id without a record ends the research altogether, since GetProgress would look it up.
    if (researchType_ == Types::Item ? !ItemData::Find(subject) : !AirplaneData::Find(subject))
        ClearResearch();
}

}  // namespace tarnwick::map::building
