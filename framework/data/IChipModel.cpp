#include "framework/data/IChipModel.h"

#include "framework/map/data/ModelCore.h"

namespace tarnwick::velto::framework::data {

using map::data::ModelCore;

void IChipModel::Draw(teskel::ui::Graphics& g, int32_t x, int32_t y, int32_t h, int32_t frame,
                      const map::VfMap& map, int32_t anchor, const IChipModel* ground) const {
    ModelCore::GetCore(*this)->Draw(g, x, y, h, frame, map, anchor,
                                    ground ? ModelCore::GetCore(*ground) : nullptr, true);
}

void IChipModel::Render(teskel::ui::Graphics& g, int32_t x, int32_t y, int32_t h, int32_t frame,
                        const map::VfMap& map) const {
    ModelCore::GetCore(*this)->Render(g, x, y, h, frame, map, false);
}

}  // namespace tarnwick::velto::framework::data
