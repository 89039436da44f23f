// What the drawing of all agents shares.
//
//     Drawing.cpp    which kind it is, the finger over it, and how tall it is
//     Figure.cpp     the pose of a person;  Parties.cpp: where the members of a party stand
//     People.cpp     body, bag and marks
//     Aircraft.cpp, Vehicles.cpp
//     Gauges.cpp     fuel, satisfaction and stamina
#pragma once

#include "game/game/human/Walkers.h"
#include "game/map/draw/Scopes.h"

namespace tarnwick::game::draw {

using map::Dir;
using map::Graphics;
using map::MapChip;
using map::PointF;
using velto::teskel::task::Task;
using walkers::ChipUnder;
namespace pushed = velto::teskel::ui::pushed;

void DrawAircraft(Graphics& g, const Human& aircraft);
void DrawVehicle(Graphics& g, const Human& vehicle);
void DrawPerson(Graphics& g, const Human& person);

// As long as the result lives, everything is drawn in the light of the agent's cell, and faded as far as the
// agent.
[[nodiscard]] pushed::Pop InItsLight(Graphics& g, const Human& agent);
[[nodiscard]] pushed::Pop Fading(Graphics& g, const Human& agent);

float DepthAt(const Human& agent, const PointF& at);
void SetDepth(Graphics& g, const Human& agent, const PointF& at, float nearer = 0);
const data::ChipModel* GroundOf(const Human& agent);  // null outside the map, and where the chip is bare
bool IsStaying(const Human& agent);

bool IsFollowed(const Human& agent);  // by the camera
bool IsFocused(const Human& agent);   // by the cursor

inline PointF Step(int32_t dir) {
    return Dir::GetIsometricOffset(dir);
}
inline PointF StepToTheRight(int32_t dir) {
    return Step((dir + 1) % Dir::END);
}
inline bool FacesAway(int32_t dir) {
    return dir == Dir::UP || dir == Dir::LEFT;
}
inline bool FacesScreenRight(int32_t dir) {
    return dir == Dir::UP || dir == Dir::RIGHT;
}

}  // namespace tarnwick::game::draw
