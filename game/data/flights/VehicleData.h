// What drives: the trucks of the apron, the cars of the road, and the ferry.
#pragma once

#include "game/data/Records.h"

namespace tarnwick::velto::teskel::ui {
class Seb;
}

namespace tarnwick::data {

class VehicleData : public BaseDataOf<VehicleData> {
public:
#define FIELDS "game/data/flights/VehicleData.def"
#include "game/data/Members.inc"

    Ref<velto::teskel::ui::Seb> GetSeb() const;
};

}  // namespace tarnwick::data
