#include "game/game/events/Visitor.h"

#include "game/data/people/Character.h"
#include "game/game/Saved.h"

namespace tarnwick::game {

using namespace saved;

void Visitor::Serialize(OutputStream& stream) const {
    WriteInts(stream, {charaId_, frame_, dir_, offset_, eventId_});
}

void Visitor::Deserialize(InputStream& stream) {
    charaId_ = ReadIdOrNone<data::Character>(stream);
    frame_ = StreamUtil::ReadInt(stream);
    dir_ = ReadDir(stream);
    ReadInts(stream, {&offset_, &eventId_});  // an event that doesn't exist does nothing
}

}  // namespace tarnwick::game
