#include "game/data/story/EventData.h"

namespace tarnwick::data {

void EventData::OnLoadAll() {
    autoEvents_ = data().Where([](const EventData& event) { return HasLines(event.termsScript_); });
}

}  // namespace tarnwick::data
