// Whether what stands on the map may be moved or taken away.
#include "game/data/facilities/ChipArea.h"
#include "game/form/play/build/Verdict.h"
#include "game/map/building/services/Labo.h"

namespace tarnwick::form::build {

using enum Refusal;

namespace {

// One that is still being built isn't needed yet.
bool CanBeSpared(const MapChip& chip, const ChipModel& model) {
    return chip.IsConstructing() || data::TermsHold(model.removalTermScript_);
}

}  // namespace

Refusal WhyNotMove(const MapChip& chip) {
    if (RunwayOn(chip) || chip.ModelId() == ChipModel::ID_PARKING) return None;
    if (!chip.Building()) return Nothing;
    if (!IsOwned(chip)) return OutsideLand;
    const ChipModel& real = Real(*chip.Model());
    const ChipModel& model = real.designGroup_ ? *real.designGroup_ : real;
    if (IsDoor(model.id_)) return None;
    if (!IsFound(model) || !model.IsBuildEnable()) return Firm;
    return CanBeSpared(chip, model) ? None : NeededMeanwhile;
}

Refusal WhyNotDemolish(const MapChip& chip) {
    if (!chip.Model()) return Nothing;
    const ChipModel& model = Real(*chip.Model());
    if (model.id_ != ChipModel::ID_PARKING && !IsOwned(chip)) return OutsideLand;
    if (const Ref<RunWay> runway = RunwayOn(chip)) return IsFound(RunWay::Area()) ? WhyNeeded(*runway) : Firm;
    // In this mode walls are hidden: the player sees grass there.
    const bool isBare = !chip.Building() || model.id_ == ChipModel::ID_WALL;
    if (!IsRemovable(model)) return isBare ? Nothing : Firm;
    if (!CanBeSpared(chip, model)) return OnlyOne;
    return chip.Building() ? WhyNeeded(*chip.Building()) : None;
}

Refusal WhyNeeded(const Building& facility) {
    const int32_t id = facility.ModelId(), finished = Airport().GetFinishedNum(id);
    if (id == ChipModel::ID_LABO && facility.GetExtension<map::building::Labo>()->IsResearching())
        return Researching;
    // Without a stand nobody lands, and who can't afford another one would never earn it.
    if (id == ChipModel::ID_SPOT && Airport().GetModelNum(id) < 2) return LastFinished;
    if (facility.IsConstructing()) return None;
    if (id == ChipModel::ID_HANGAR && !data::Game().HasHangarForAnother()) return HangarsNeeded;
    const bool isAlwaysNeeded =
        IsDoor(id) || id == ChipModel::ID_ENTRANCE || id == ChipModel::ID_CHECKIN_COUNTER;
    return isAlwaysNeeded && finished < 2 ? LastFinished : None;
}

Refusal WhyNeeded(const RunWay&) {
    return Airport().runways_.size() < 2 ? LastFinished : None;
}

}  // namespace tarnwick::form::build
