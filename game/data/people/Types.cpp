// Describes the record classes of this folder.
#include "framework/script/ScriptData.h"
#include "game/data/RecordType.h"
#include "game/data/people/Character.h"
#include "game/data/people/CustomerZone.h"
#include "game/data/people/InterestData.h"

namespace tarnwick::data {

// The class headers include the same .def files for their members, so a field added to one of
// those lists reaches both the class and its description here.
#define FIELDS "game/data/people/Character.def"
#include "game/data/RecordType.inc"
#define FIELDS "game/data/people/CustomerZone.def"
#include "game/data/RecordType.inc"
#define FIELDS "game/data/people/InterestData.def"
#include "game/data/RecordType.inc"

}  // namespace tarnwick::data
