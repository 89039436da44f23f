// How the play screen's state names what the player means to do, for the files of the build mode and for the
// drawing over the map. Modes enters the states, and Keys hears the player in them. What he has decided is
// carried out by Works.h: Place and Land see to that, and Keys itself for runways and demolitions.
// Permissions holds the form's own questions, which are views of the verdict.
#pragma once

#include "framework/component/WorldComponent.h"
#include "framework/world/Camera.h"
#include "game/form/GameForm.h"
#include "game/form/play/build/Works.h"

namespace tarnwick::form::build {

using data::ChipArea;
using map::CellGrid;
using map::Point;

// What the screen keeps for choosing a place, beside the fields in GameForm.h.
struct Draft {
    // What select would do at the cursor: judged in each step, shown by hud/, and carried out by a press.
    Verdict verdict;
    Ref<ui::DataPack> catalogueEntry;  // the entry at which the player left the build window
    // When the player is asked which place a guest is to be shown, one press pays for it. Until he has moved
    // the cursor or pointed somewhere, no cell is marked that it could take.
    bool marksNothing = false;
};

// ---- A move

inline bool HasPicked(const GameForm& screen) {
    return screen.state_ == GameForm::STATE_REPLACE && !screen.replaceFrom_.IsEmpty();
}

inline Ref<Building> MovedFacility(const GameForm& screen) {  // null also while a runway is moved
    return HasPicked(screen) && screen.buildModel_ ? ChipAt(screen.replaceFrom_)->Building() : nullptr;
}

// ---- What select would do, with the cursor on that cell

Placing PlacingAt(const GameForm& screen, const ChipModel& model, const Location& cell);
RunwayPlan RunwayAt(const GameForm& screen, const Location& cell);
Verdict VerdictAt(const GameForm& screen, const Location& cell);
inline Verdict VerdictAtCursor(const GameForm& screen) {
    return VerdictAt(screen, screen.GetCursorLocation());
}

// The anchor of the place around that point of the world where the model fits, or Null.
Location PlaceAround(const GameForm& screen, const Point& point);

bool IsPutBack(const GameForm& screen);  // whether what is being moved would lie as before

// Shows for a while what has just been done in that cell, unless the cursor moves on.
void RestAt(GameForm& screen, const Location& cell);

void ReturnToPlay(GameForm& screen);  // and opens the build window again, if it has been kept

// Tells the player that something can't be done, and why. But if the map shows where the facility fits, and
// the cursor is in such a place, that one is meant: the cursor goes there, and the next press confirms it.
void Refuse(GameForm& screen, const String& text, Refusal refusal);

}  // namespace tarnwick::form::build
