// A fair that can be held at the facilities of one model, and who would like it.
#pragma once

#include "game/data/Records.h"

namespace tarnwick::data {

class FairData : public BaseDataOf<FairData> {
public:
#define FIELDS "game/data/story/FairData.def"
#include "game/data/Members.inc"

    int32_t GetCharaAffinity(int32_t charaId) const {
        const Ints row = RowOf(charaAffinity_, charaId);
        return row.IsNull() ? 0 : row[1];
    }

protected:
    void OnNewGame() override {
        count_ = 0;
    }
};

}  // namespace tarnwick::data
