// A script of the story. The rules run it by its id when its moment has come, or it starts by itself when its
// terms hold.
#pragma once

#include "game/data/Records.h"

namespace tarnwick::data {

class EventData : public BaseDataOf<EventData> {
public:
#define FIELDS "game/data/story/EventData.def"
#include "game/data/Members.inc"

    static inline std::vector<EventData*> autoEvents_;  // with terms
    static void OnLoadAll();
};

}  // namespace tarnwick::data
