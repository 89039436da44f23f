// The pages of an event window.
#pragma once

#include "game/data/Records.h"

namespace tarnwick::data {

class EventMessageData : public BaseDataOf<EventMessageData> {
public:
#define FIELDS "game/data/story/EventMessageData.def"
#include "game/data/Members.inc"
};

}  // namespace tarnwick::data
