// What the files of the build mode share. Checks, Permissions and Prices only answer questions; Modes enters
// the states, Keys hears the player in them, and Place and Land carry out what he has decided, by Works.h.
#pragma once

#include "framework/component/WorldComponent.h"
#include "framework/world/Camera.h"
#include "game/form/GameForm.h"
#include "game/form/play/build/Works.h"

namespace tarnwick::form::build {

using data::ChipArea;
using map::CellGrid;
using map::Point;
using map::Size;

constexpr Size kLargeBlock{2, 2};  // in which models with FLAG_LARGE_BUILD are laid

// ---- Cells

inline bool IsOwned(const MapChip& chip) {
    return Airport().CheckLot(chip.Xi(), chip.Yi());
}

inline bool IsOpenGround(const MapChip& chip) {
    return chip.ModelId() == ChipModel::ID_GRASS || chip.ModelId() == ChipModel::ID_WALL;
}

// All four of its neighbours are the player's.
inline bool IsInland(const Location& cell) {
    return std::ranges::all_of(Dir::VECTOR, [&](const auto& step) {
        return Airport().CheckLot(cell.Xi + step[0], cell.Yi + step[1]);
    });
}

// The player can't take away what he couldn't build again.
inline bool IsRemovable(const ChipModel& model) {
    return model.Check(ChipModel::FLAG_DESTRUCT) && model.state_ == ChipModel::STATE_FINDED;
}

// ---- A move

inline bool HasPicked(const GameForm& screen) {
    return screen.state_ == GameForm::STATE_REPLACE && !screen.replaceFrom_.IsEmpty();
}

inline Ref<Building> MovedFacility(const GameForm& screen) {  // null for a runway too
    return HasPicked(screen) ? ChipAt(screen.replaceFrom_)->Building() : nullptr;
}

// ---- Placing

bool IsLaidOn(const GameForm& screen, const ChipModel& model, const MapChip& chip);  // of a range
void RefusePlace();                                                                  // tells the player

}  // namespace tarnwick::form::build
