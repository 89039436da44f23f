// What the drawing of all agents shares.
//
//     Drawing.cpp    which kind it is, the finger over it, and how tall it is
//     People.cpp     pose, body, bag and marks;  Parties.cpp: where the members of a party stand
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
using walkers::ModelUnder;

void DrawAircraft(Graphics& g, const Human& aircraft);
void DrawVehicle(Graphics& g, const Human& vehicle);
void DrawPerson(Graphics& g, Human& person);

// For as long as they are held: the light of its chip, and its fading when it leaves.
[[nodiscard]] map::Popper InItsLight(Graphics& g, const Human& agent);
[[nodiscard]] map::Popper Fading(Graphics& g, const Human& agent);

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

// ---- Parties

struct Place {
    PointF aside;  // from where the agent is drawn
    PointF depth;  // the point of the map that tells what hides this member
};

// One for each member. Side by side there is room for three.
std::vector<Place> PlacesInLine(const Human& party, const PointF& at);
std::vector<Place> PlacesSideBySide(Human& party);

}  // namespace tarnwick::game::draw
