// A piece of the airport that is bought and placed as a whole: the runway.
#pragma once

#include "game/data/Records.h"

namespace tarnwick::velto::teskel::ui {
class Image;
}

namespace tarnwick::data {

class ChipArea : public BaseDataOf<ChipArea> {
public:
#define FIELDS "game/data/facilities/ChipArea.def"
#include "game/data/Members.inc"

    void ChangeState(int32_t state) {
        EnterState(*this, state);
    }
    const String& GetName() const {
        return name_;
    }
    int32_t GetBuildCost() const {
        return cost_;
    }
    int32_t GetUpkeep() const {
        return upkeep_;
    }

    // The picture of a runway template, as it would look on the airport's map. Null if there is no such
    // template.
    Ref<velto::teskel::ui::Image> CreateImage(int32_t pattern) const;
    void CreatePreview();  // makes the picture of the first template, unless there is one

protected:
    void OnNewGame() override {
        builded_ = false;
        number_ = 0;
        BeginState(*this, Check(FLAG_INIT));
    }
};

}  // namespace tarnwick::data
