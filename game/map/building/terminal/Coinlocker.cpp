/*
 * Saves and loads the list of depositors; people who are gone are left out when writing, and
 * dropped again once loading is complete.
 */
#include "game/map/building/terminal/Coinlocker.h"

#include "game/game/Fields.h"

namespace tarnwick::map::building {

void Coinlocker::Describe(Fields& fields) {
    std::vector<Ref<Human>> present = deposit_;
    std::erase_if(present, IsGone);
    fields.List(fields.AreRead() ? deposit_ : present, sizeof(int64_t),
                [&](Ref<Human>& human) { fields.Agent(human); });
    fields.WhenLoaded([this] { std::erase_if(deposit_, IsGone); });
}

}  // namespace tarnwick::map::building
