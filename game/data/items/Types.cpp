// Describes the record classes of this folder.
#include "framework/script/ScriptData.h"
#include "game/data/RecordType.h"
#include "game/data/items/CategoryData.h"
#include "game/data/items/GoodsData.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/ItemEffectData.h"
#include "game/data/items/PartsData.h"

namespace tarnwick::data {

// FIELDS names the list that RecordType.inc works through. It is defined again for each class with
// no #undef in between, so the include has to remove it; otherwise the next definition would clash
// with this one.
#define FIELDS "game/data/items/CategoryData.def"
#include "game/data/RecordType.inc"
#define FIELDS "game/data/items/GoodsData.def"
#include "game/data/RecordType.inc"
#define FIELDS "game/data/items/ItemData.def"
#include "game/data/RecordType.inc"
#define FIELDS "game/data/items/ItemEffectData.def"
#include "game/data/RecordType.inc"
#define FIELDS "game/data/items/PartsData.def"
#include "game/data/RecordType.inc"

}  // namespace tarnwick::data
