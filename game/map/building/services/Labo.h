// A laboratory knows which job it is working on. The progress is kept in the subject's record, or in a list
// of the game.
#pragma once

#include <variant>

#include "game/map/building/Behaviour.h"

namespace tarnwick::map::building {

enum class LaboTypes : int32_t { None = -1, Item, Improve, Analyze, Parts };

class Labo : public BehaviourOf<ChipModel::ID_LABO> {
public:
    using Types = LaboTypes;
    // For research it is the item's id, and for an improvement the aircraft type's. For other work it is the
    // row of AppData::analyzeItems_ or upgradeParts_. Empty if a save has lost the job.
    using Subject = std::variant<std::monostate, int32_t, Array<int32_t>>;
    struct Progress {
        int64_t Done = 0, Total = 0;
    };

    bool IsResearching() const { return researchType_ != Types::None; }
    Progress GetProgress() const;  // 0 of 0 without a job
    void ClearResearch();
    void Reset() { ClearResearch(); }

    Types researchType_ = Types::None;
    Subject researchObject_;

    void Describe(Fields& fields) override;
};

}  // namespace tarnwick::map::building
