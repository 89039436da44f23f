// What most rules include, compiled once for them. Each file still names what it needs.
#pragma once

#include "base/Precompiled.h"

#include "game/data/facilities/ChipModel.h"
#include "game/game/Human.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/ui/AppData.h"
