// A content record that stands for a model of a map. Through it the map engine makes the model's core and
// finds its pictures, without knowing the game's record classes.
#pragma once

#include "base/Ref.h"

namespace tarnwick::velto {

namespace teskel::ui {
class Graphics;
class ResourceManager;
}  // namespace teskel::ui

namespace framework {

namespace map {
class VfMap;
namespace data {
class ModelCore;
}
}  // namespace map

namespace data {

class BaseData;

class IChipModel {
public:
    virtual ~IChipModel() = default;

    virtual BaseData& Record() = 0;  // the same object: its id, name and flags are the model's
    virtual Ref<map::data::ModelCore> MakeCore() = 0;
    // The folder that holds this sprite set; null for -1.
    virtual Ref<teskel::ui::ResourceManager> GetResource(int32_t seb) const = 0;

    // Draws the whole model with its moving parts, as in a window. `ground` may be null.
    virtual void Draw(teskel::ui::Graphics& g, int32_t x, int32_t y, int32_t h, int32_t frame,
                      const map::VfMap& map, int32_t anchor, const IChipModel* ground) const;
    // Draws the model on the map, without its moving parts.
    virtual void Render(teskel::ui::Graphics& g, int32_t x, int32_t y, int32_t h, int32_t frame,
                        const map::VfMap& map) const;
};

}  // namespace data
}  // namespace framework
}  // namespace tarnwick::velto
