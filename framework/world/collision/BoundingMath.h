// Whether two shapes meet within `deltaTime` frames of their movement, on the ground; only cylinders have a
// height. The time of a hit is the part of that movement before it: 0 for shapes that overlap already, and
// always 1 for lines that meet on the way.
#pragma once

#include "framework/world/collision/BoundingBase.h"

namespace tarnwick::velto::framework::world::collision {

class BoundingMath {
    using Hit = teskel::math::Hit;

public:
    static Hit IsHit(const BoundingCylinder& from, const BoundingCylinder& to, float deltaTime);
    static Hit IsHit(const BoundingCylinder& cylinder, const BoundingLine& line, float deltaTime);
    static Hit IsHit(const BoundingLine& from, const BoundingLine& to, float deltaTime);
};

// Meant for how shapes bounce off each other. No game uses that yet.
class Bounce {};

}  // namespace tarnwick::velto::framework::world::collision
