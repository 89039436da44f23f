// The pieces of the play screen's picture. World.cpp lists those that are drawn into the world, each under
// its depth, and Screen.cpp those that lie over it.
#pragma once

#include "framework/map/data/ModelCore.h"
#include "game/data/facilities/ChipModel.h"
#include "game/form/GameForm.h"
#include "game/form/overlays/Kit.h"
#include "game/form/play/build/Screen.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/map/draw/Scopes.h"

namespace tarnwick::form::hud {

using namespace overlays;
using build::RunwayOn;
using build::Verdict;
using data::ChipModel;
using map::GameMap;
using map::Location;
using map::MapChip;
using map::Point;
using map::PointF;
using map::Rect;
using map::Size;
using velto::framework::map::DepthLayer;
using velto::teskel::ui::Seb;

// ---- What the player is doing

inline bool IsIn(const GameForm& s, const auto&... states) {
    return ((s.state_ == states) || ...);
}

inline bool IsWatching(const GameForm& s) {
    return IsIn(s, s.STATE_MAIN, s.STATE_CATCH);
}

// A single facility hangs at the cursor, new or picked up.
inline bool IsPlacing(const GameForm& s) {
    return IsIn(s, s.STATE_BUILD, s.STATE_REPLACE) && s.buildModel_ && !s.replaceRunway_;
}

inline bool IsDragging(const GameForm& s) {
    return IsIn(s, s.STATE_BUILD, s.STATE_BUILD_RANGE, s.STATE_REPLACE, s.STATE_DESTRUCT,
                s.STATE_GUIDE_SPOT) &&
           s.world_->Camera().IsTouch() && s.touchBuildDrag_ && !s.isBuildTrack_;
}

// What is about to be built blinks: it is seen in the first half of each round.
constexpr int32_t kBlinkRound = 20;
inline bool ShowsGhost(const GameForm& s) {
    return s.constructBlinkWait_ < kBlinkRound / 2;
}

// The cell that was touched, or else the cursor's; null outside the map.
inline MapChip* PointedChip(const GameForm& s) {
    return s.onTouchChip_ ? s.onTouchChip_ : s.GetCursorChip();
}

// ---- In the world (Ranges.cpp, Ghost.cpp)

inline Seb& RangeIn(bool allowed) {
    return allowed ? *R::Game::BlueRange() : *R::Game::RedRange();
}

// Draws a range on the ground, and once more faintly over whatever stands in front of it.
void Tinted(Graphics& g, const auto& draw, float depthOffset = 1) {
    {
        const auto nearer = map::Nearer(g, depthOffset);
        draw();
    }
    const auto faint = pushed::Opacity(g, 96);
    const auto inFront = map::Nearer(g, 100);
    draw();
}

void DrawSelection(const GameForm& s, Graphics& g);
void DrawTarget(const GameForm& s, Graphics& g, const Verdict& verdict);  // what the cursor points at
void DrawPending(const GameForm& s, Graphics& g, const Verdict& verdict);
void DrawPlacingAids(const GameForm& s, Graphics& g);
void DrawGhost(const GameForm& s, Graphics& g, const Verdict& verdict);
void DrawRunwayGhost(const GameForm& s, Graphics& g, const Verdict& verdict);
void DrawDragArrows(GameForm& s, Graphics& g);

// ---- On the screen (Circles.cpp, Followed.cpp, Counter.cpp, Choices.cpp)

void DrawMoodCircle(GameForm& s, Graphics& g);
void DrawGuideCircle(GameForm& s, Graphics& g);
void TellOfFollowed(Graphics& g, const InfoBar& bar, const game::Human& agent);
void DrawPopularity(GameForm& s, Graphics& g, int32_t right, int32_t bottom);
void DrawChoices(GameForm& s, Graphics& g);

}  // namespace tarnwick::form::hud
