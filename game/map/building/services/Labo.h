// A laboratory knows which job it is at. The job itself goes on in its record, or in a list of the game's.
#pragma once

#include <variant>

#include "game/map/building/Behaviour.h"

namespace tarnwick::map::building {

enum class LaboTypes : int32_t { None = -1, Item, Improve, Analyze, Parts };

class Labo : public BehaviourOf<ChipModel::ID_LABO> {
public:
    using Types = LaboTypes;
    // The id of the item that is researched, or of the aircraft type that is improved. Otherwise the very row
    // of AppData::analyzeItems_ or upgradeParts_; none when a save has lost it.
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
