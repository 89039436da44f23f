/*
 * Runs the title scene for 20'000 steps and checks after each that a landing aircraft has the
 * runway to itself and that the aircraft don't pile up.
 */
#include "game/form/title/Scene.h"

#include <gtest/gtest.h>

#include "base/java/util/JRandom.h"

namespace tarnwick::form::title {
namespace {

TEST(SceneTest, AircraftTakeTurnsOnTheRunwayAndAllLeaveAgain) {
    using Plane = Scene::PlaneObject;
    // The fixed seed makes each run the same, so a failing step can be found again.
    java::util::JRandom random(5);
    Scene scene(random);
    scene.Begin();
    int32_t landingSteps = 0, climbingSteps = 0;
    for (int32_t step = 0; step < 20'000; step++) {
        scene.UpdateObjects();
        int32_t landing = 0, leaving = 0;
        for (const Plane& plane : scene.Planes()) {
            landing += plane.type_ == Plane::Types::Landing && !plane.taxing_;
            leaving += plane.type_ == Plane::Types::Flight;
            climbingSteps += plane.type_ == Plane::Types::Flight && plane.pos_.H > 0;
        }
        ASSERT_TRUE(landing == 0 || landing + leaving == 1) << step;
        ASSERT_LE(scene.Planes().size(), 5u) << step;
        landingSteps += landing;
    }
    // A scene without traffic would pass the checks above, so the sums demand real landings and
    // climbs.
    EXPECT_GT(landingSteps, 2000);
    EXPECT_GT(climbingSteps, 200);
}

}  // namespace
}  // namespace tarnwick::form::title
