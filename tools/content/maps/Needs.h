// What the game's code takes for granted about a facility: the places at which its visits are played, the
// objects that they move, and the frames, sizes and directions that its drawing counts on.
#pragma once

#include "framework/map/data/ChipStructure.h"
#include "tools/content/maps/Models.h"

namespace tarnwick::content {

using Plans = std::map<int32_t, Ref<chips::data::ChipStructure>>;  // by model

// A sentence for each thing that a model lacks. The tables must be loaded.
std::vector<std::string> CheckFacilities(const Models& models, const Plans& plans);

}  // namespace tarnwick::content
