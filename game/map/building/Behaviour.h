// What the behaviours of facilities share. Each serves one model, and keeps what can be seen of a visit: bags
// on a belt, dishes on a table, an open door. The agents tell it what happens; it counts the time, draws and
// saves.
//
//     terminal/   the way of passengers and their bags
//     food/       where they eat and drink
//     services/   baths, laboratory and police
//     grounds/    spots, car parks and the forest
#pragma once

#include "framework/map/Records.h"
#include "framework/map/VfBuildingExtension.h"
#include "game/data/facilities/ChipModel.h"
#include "game/game/GameRecord.h"
#include "game/map/Words.h"

namespace tarnwick::map::building {

using data::ChipModel;
using game::saved::Fields;

// Registers the behaviours, so that their models get them when the tables are loaded.
void RegisterBehaviours();

class Behaviour : public velto::framework::map::VfBuildingExtension {
public:
    void Serialize(OutputStream& stream) const final;
    void Deserialize(InputStream& stream) final;
    virtual void Describe(Fields&) {}  // its record, if it has any state

protected:
    using Human = game::Human;

    map::Building& Facility() const;
    Point AnchorPosition() const;
    // Of the facility's moving parts; null when its plan has fewer.
    velto::framework::map::data::ChipObject* Part(int32_t index) const;
    void SetDepth(Graphics& g, const PointF& at, float nearer = 0) const;

    static bool IsGone(const Ref<Human>& agent);

    static void IndexOrNone(Fields& fields, int32_t& index,
                            int32_t count);  // -1 if it isn't below the count
};

template <int32_t kModelId, class Base = Behaviour>
class BehaviourOf : public Base {
public:
    using Base::Base;
    Behaviour::Definition GetDefinition() const final { return {ChipModel::MAPFOLDER, kModelId}; }
};

}  // namespace tarnwick::map::building
