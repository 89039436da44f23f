// What the files of the play screen share: the names that they all use, and the pieces of a frame that lie
// with their subjects. Update.cpp tells the order of those.
#pragma once

#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/input/Canvas.h"
#include "framework/component/WorldComponent.h"
#include "game/S.h"
#include "game/data/facilities/ChipModel.h"
#include "game/form/GameForm.h"
#include "game/game/Human.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/ui/AppData.h"

namespace tarnwick::form::play {

using data::ChipModel;
using game::Human;
using map::Building;
using map::GameMap;
using map::Location;
using map::MapChip;
using map::Point;
using map::PointF;
using map::Rect;
using ui::AppData;
using velto::framework::world::Camera;
using velto::teskel::graph::Graph;
using velto::teskel::ui::Canvas;

inline bool Pulses(int32_t key) {
    return Canvas::GetInstance().CheckKeyPulse(key);
}

// ---- Cursor.cpp

void Follow(GameForm& screen, const Ref<Human>& agent);  // with the camera; null stops following
Ref<Human> Followed(const GameForm& screen);             // null when it is nobody
void Glide(GameForm& screen, bool first);
void MoveCursor(GameForm& screen);

// ---- Selection.cpp

void SelectWithKey(GameForm& screen);  // a tap presses the select key, too
void ShowInformation(GameForm& screen, const Ref<Human>& agent);
void FrameCell(GameForm& screen);  // keeps the frame until the camera moves

// ---- Grab.cpp

void GrabOrScroll(GameForm& screen, const Point& finger);
void GlideToTap(GameForm& screen, const Point& finger);  // if the tap means another place than the cursor's
void LetGo(GameForm& screen);

// ---- GuideSpot.cpp

void UpdateGuideSpot(GameForm& screen);

// ---- Propellers.cpp

void PlayPropellers(const GameForm& screen);

// ---- build/Land.cpp

void EndExtention(GameForm& screen);  // when the screen has left STATE_EXTENTION

}  // namespace tarnwick::form::play
