// A group that asks to be flown somewhere, with what it likes, and how its journey is going.
#pragma once

#include "base/teskel/type/FixedFloat.h"
#include "game/data/Records.h"

namespace tarnwick::game {
class Airplane;
}

namespace tarnwick::data {

class CityData;
class QuestData;

class TourData : public BaseDataOf<TourData> {
    using FixedFloat = velto::teskel::type::FixedFloat;

public:
#define FIELDS "game/data/flights/TourData.def"
#include "game/data/Members.inc"

    static void OnLoadAll();

protected:
    void OnNewGame() override;
    void OnSerialize(OutputStream& stream) override;
    void OnDeserialize(InputStream& stream) override;
};

}  // namespace tarnwick::data
