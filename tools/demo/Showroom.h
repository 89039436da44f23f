// The first airport of a new game, with a second hall and a park that hold one of every facility. One at
// a time gets customers; the tables of the others are laid and their belts loaded as if they had some.
#pragma once

#include <vector>

#include "game/map/Building.h"
#include "game/map/MapChip.h"

namespace tarnwick::demo {

class Showroom {
public:
    explicit Showroom(map::GameMap& airport);

    const std::vector<Ref<map::Building>>& Exhibits() const { return exhibits_; }  // as they were placed
    void Turn();                                                                   // all that can be
    void SetWork(map::Building::WorkingModes mode);                                // half done, for good
    void Invite(const Ref<map::Building>& exhibit);  // a customer for each place; the earlier ones vanish
    void KeepBusy(int32_t frame);
    void PlayEffects(const map::Point& around) const;

private:
    void Arrange(const std::vector<const data::ChipModel*>& models, const map::Rect& area);
    void Exhibit(const map::VfMapChip& chip) { exhibits_.push_back(Cast<map::Building>(chip.Building())); }

    map::GameMap& airport_;
    std::vector<Ref<map::Building>> exhibits_;
    Ref<map::Building> visited_;  // it is left to its customers
    Ref<game::Human> extra_;      // owns the bags and drives the cars
};

}  // namespace tarnwick::demo
