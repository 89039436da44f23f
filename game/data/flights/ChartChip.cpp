/*
 * Hands a tile of the route chart to the map framework. MakeCore builds the framework's model from
 * the table row, Core asks the framework for it, and Structure reads from that. Pictures come from
 * one resource that all chart tiles share.
 */
#include "game/data/flights/ChartChip.h"

#include "framework/map/data/ModelCore.h"
#include "game/resource/Resource.h"

namespace tarnwick::data {

using velto::framework::map::data::ModelCore;

Ref<ModelCore> ChartChip::MakeCore() {
    using Flags = ModelCore::Flags;
    constexpr int32_t kPassable = 1, kBlocked = 100;
    const auto core = New<ModelCore>(MAPFOLDER, *this, 0, seb_, Ints::Of({frame_}), sizeWidth_, sizeHeight_,
                                     spaces_, nullptr);
    core->SetRoute(Ints::Of({0}), kPassable, kBlocked);
    core->SetEditor(frame_, nullptr, 1);
    if (Check(FLAG_BUILDING)) core->SetFlag(Flags::Building, true);
    core->SetFlag(Flags::Lowest, Check(FLAG_LOWEST));
    // The framework's two flags are the opposite of the table's, so a tile without FLAG_STATICS is
    // marked NonStatics.
    core->SetFlag(Flags::NonStatics, !Check(FLAG_STATICS));
    core->SetFlag(Flags::NonDynamics, !Check(FLAG_DYNAMICS));
    core->SetBuildInfo(0, false);
    return core;
}

Ref<ModelCore> ChartChip::Core() const {
    return ModelCore::GetCore(*this);
}

velto::framework::map::data::ChipStructure* ChartChip::Structure() const {
    return Core()->Structure();
}

Ref<velto::teskel::ui::Seb> ChartChip::GetSeb() const {
    return GetResource(seb_)->seb[seb_];
}

// The number is ignored, as there is only one resource to choose from; GetSeb uses seb_ as the
// index within it.
Ref<velto::teskel::ui::ResourceManager> ChartChip::GetResource(int32_t) const {
    return resource::Resource::chartChip;
}

}  // namespace tarnwick::data
