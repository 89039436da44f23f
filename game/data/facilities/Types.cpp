// Describes the record classes of this folder.
#include "framework/map/data/ChipRotation.h"
#include "framework/script/ScriptData.h"
#include "game/data/RecordType.h"
#include "game/data/facilities/BuildCategoryData.h"
#include "game/data/facilities/ChipArea.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/facilities/CombinationData.h"

namespace tarnwick::data {

// Includes one shared description four times, each time with FIELDS naming another list of fields,
// so the order within each pair matters: the include reads the FIELDS set just before it. Another
// record class needs its own pair.
#define FIELDS "game/data/facilities/BuildCategoryData.def"
#include "game/data/RecordType.inc"
#define FIELDS "game/data/facilities/ChipArea.def"
#include "game/data/RecordType.inc"
#define FIELDS "game/data/facilities/ChipModel.def"
#include "game/data/RecordType.inc"
#define FIELDS "game/data/facilities/CombinationData.def"
#include "game/data/RecordType.inc"

}  // namespace tarnwick::data
