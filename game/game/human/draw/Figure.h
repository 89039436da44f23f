// How a person on foot looks: this depends on its walk, its task and the ground. All of it follows from the
// agent alone, so drawing only reads it. What must be remembered after the frame is noted by the update, once
// a frame.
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
    // `depth` is the depth at which it is drawn. `nearer` is contained in it: on a moving walkway, how much
    // it is nearer than the rail.
    float depth = 0, nearer = 0;

private:
    void FollowTask(const Human& person);
    void KeepToWalkway(const Human& person);
    void StandOnFloor(const Human& person);
    void FallAsleep(const Human& person);
};

// Some characters of the story have no pictures of a body. They are drawn as a walking face.
bool IsOnlyFace(const Human& person);
bool ShowsBag(const Human& person, const Figure& figure);

// ---- Parties: where their members stand, beside or behind each other

struct Place {
    PointF aside;   // from where the agent is drawn
    PointF ground;  // where on the map the member stands
};

// A place for each member. Side by side, there is room for three.
std::vector<Place> PlacesOf(const Human& party, const PointF& at);
// If a member stands beyond a wall, it must be drawn neither behind the wall nor on top of it.
PointF OnThisSide(const Human& party, const PointF& ground);

// ---- What is remembered after the frame: whether the bag is put down, and where the members of a party are

void NoteFigure(Human& person);
void NotePlaces(Human& party, const PointF& at);

}  // namespace tarnwick::game::draw
