// What one person says in a talk, and who speaks next.
#pragma once

#include "game/data/Records.h"

namespace tarnwick::data {

class TalkData : public BaseDataOf<TalkData> {
public:
#define FIELDS "game/data/story/TalkData.def"
#include "game/data/Members.inc"

    TalkData() {
        chara_ = next_ = -1;
    }
};

}  // namespace tarnwick::data
