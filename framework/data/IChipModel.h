// A content record that stands for a model of a map. Through it the map engine makes the model's core and
// finds its pictures, without knowing the game's record classes.
#pragma once

#include "base/Ref.h"

namespace tarnwick::velto {

namespace teskel::ui {
class ResourceManager;
}

namespace framework {

namespace map::data {
class ModelCore;
}

namespace data {

class BaseData;

class IChipModel {
public:
    virtual ~IChipModel() = default;

    virtual BaseData& Record() = 0;  // the same object: its id, name and flags are the model's
    virtual Ref<map::data::ModelCore> MakeCore() = 0;
    // The folder that holds this sprite set; null for -1.
    virtual Ref<teskel::ui::ResourceManager> GetResource(int32_t seb) const = 0;
};

}  // namespace data
}  // namespace framework
}  // namespace tarnwick::velto
