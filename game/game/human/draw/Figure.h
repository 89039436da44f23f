// How somebody on foot stands there: what its walk, its task and the ground make of it. It follows from the
// agent alone. Drawing shows it, and once a frame the update notes what outlives the frame.
#pragma once

#include "game/game/human/draw/Drawing.h"

namespace tarnwick::game::draw {

struct Pose {
    int32_t seb, frame;  // of R::Body

    bool Is(int32_t group) const;
};

struct Figure {
    explicit Figure(const Human& person);

    float Raised(const PointF& point) const { return point.Y - point.H - floor; }  // to the screen's y

    const Task::PaintInfo* paint = nullptr;  // what its task wants of the picture; null for nothing
    bool isHidden;                           // by the facility that it is in
    bool isAsleep;
    bool isOnlyFace;
    Pose pose;
    PointF at;  // its feet
    float floor = 0;
    float depth = 0, nearer = 0;  // the latter on a moving walkway, before its rail, and part of the former

private:
    void FollowTask(const Human& person);
    void KeepToWalkway(const Human& person);
    void StandOnFloor(const Human& person);
    void FallAsleep(const Human& person);
};

// Some characters of the story have no pictures of a body, and walk about as a face.
bool IsOnlyFace(const Human& person);
bool ShowsBag(const Human& person, const Figure& figure);

// ---- Parties: where their members stand, beside or behind each other

struct Place {
    PointF aside;   // from where the agent is drawn
    PointF ground;  // the point of the map on which that is
};

// One for each member. Side by side there is room for three.
std::vector<Place> PlacesOf(const Human& party, const PointF& at);
// A member that reaches past a wall must not be drawn as if it stood behind that, nor on top of it.
PointF OnThisSide(const Human& party, const PointF& ground);

// ---- What outlives the frame: that the bag is put down, and where the members of a party are

void NoteFigure(Human& person);
void NotePlaces(Human& party, const PointF& at);

}  // namespace tarnwick::game::draw
