#include "game/game/events/Visitor.h"

#include "game/data/people/Character.h"
#include "game/game/Fields.h"

namespace tarnwick::game {

using namespace saved;

void Visitor::Describe(Fields& fields) {
    fields.IdOrNone<data::Character>(charaId_);
    fields(frame_);
    fields.Direction(dir_);
    fields(offset_, eventId_);  // an event that doesn't exist does nothing
}

}  // namespace tarnwick::game
