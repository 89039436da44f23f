// What the route chart is made of: sea, land, the cities and the player's airport.
#pragma once

#include "framework/data/IChipModel.h"
#include "framework/map/MapTypes.h"
#include "game/data/Records.h"

namespace tarnwick::data {

// One object is both the table record and the model that the map framework works with, so the
// framework reaches the columns through IChipModel without a copy.
class ChartChip : public BaseDataOf<ChartChip>, public velto::framework::data::IChipModel {
public:
// The columns, such as seb_ and sizeWidth_, become members through this list.
#define FIELDS "game/data/flights/ChartChip.def"
#include "game/data/Members.inc"

    static constexpr char16_t MAPFOLDER[] = u"chart_map";

    // Leads from the interface back to the record, which the two separate base classes do not
    // offer by themselves.
    BaseData& Record() override {
        return *this;
    }
    Ref<velto::framework::map::data::ModelCore> MakeCore() override;
    Ref<velto::framework::map::data::ModelCore> Core() const;
    velto::framework::map::data::ChipStructure* Structure() const;
    Ref<velto::teskel::ui::ResourceManager> GetResource(int32_t seb) const override;
    Ref<velto::teskel::ui::Seb> GetSeb() const;
    int32_t GetWidthNum() const {
        return sizeWidth_;
    }
    int32_t GetHeightNum() const {
        return sizeHeight_;
    }
};

}  // namespace tarnwick::data
