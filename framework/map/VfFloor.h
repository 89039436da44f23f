// A floor is a grid of chips; the first floor is the map. A stage is a list of layers that a map's file may
// carry beside its chips.
#pragma once

#include <vector>

#include "framework/map/Grid.h"
#include "framework/map/MapTypes.h"

namespace tarnwick::velto::framework::map {

class VfFloor : public Object {
public:
    // Without chips yet.
    virtual void Init(VfMap& map, int32_t rank, int32_t width, int32_t height);

    VfMapChip& AddChip(int32_t xi, int32_t yi);  // a bare one

    int32_t Rank() const { return rank_; }
    Grid<Ref<VfMapChip>>& Mapchips() { return mapchips_; }
    const Grid<Ref<VfMapChip>>& Mapchips() const { return mapchips_; }

    // The size is not in the record: Init comes first.
    void Serialize(OutputStream& stream) const;
    virtual void Deserialize(InputStream& stream);

protected:
    virtual void OnSerialize(OutputStream&) const {}
    virtual void OnDeserialize(InputStream&) {}

    VfMap* map_ = nullptr;
    Grid<Ref<VfMapChip>> mapchips_;
    int32_t rank_ = 0;
};

class VfStage : public Object {
public:
    struct Chip {
        int32_t xi_ = 0, yi_ = 0;
        std::vector<int32_t> layers_;  // model, frame, model, frame …
    };

    void Load(InputStream& stream);

    std::vector<Chip> chipList_;
};

}  // namespace tarnwick::velto::framework::map
