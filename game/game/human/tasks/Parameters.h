// What each kind of task is told, and what it notes about its progress: HumanTask's builders fill these in,
// and the handlers get them back with Unpack. Saves hold the numbers in this order.
#pragma once

#include "base/teskel/task/Parameters.h"
#include "game/game/Human.h"

namespace tarnwick::game::parameters {

using velto::teskel::task::Flag;

struct Nothing {
    int32_t unused = 0;
};

using Goal = velto::framework::map::script::MapTaskController::Goal;

// A facility, given by its model and its anchor, so that a task notices when another has replaced it. If all
// are -1, it is the one where the agent is.
struct Facility {
    int32_t modelId, xi, yi;
};

// ---- Walking about

struct PasserRoute {
    int32_t exitXi, exitYi;
    Flag atEntrance, comesIn;
    int32_t gateXi, gateYi;  // -1 for none
    Goal exitPoint;          // 0, 0 for the middle of the cell
};
struct Idle {
    int32_t frames;
};
struct Gather {
    Goal at;
    Flag isAgreed = 1;
};
struct Stroll {
    int32_t xi, yi, frames;
};

// ---- Facilities

struct Stay {
    int32_t nodeGroup, nodeId, action;
};
struct CostumeChange {
    Human::Costumes costume;
    Flag isFast;
};
struct PaySatisfaction {
    Facility facility;
    int32_t delay;
    Flag isSpecial;
};
struct PayCharge {
    Facility facility;
    int32_t delay;
};
struct Rest {
    int32_t pattern, frames;
};

// ---- Steps that only set something

struct Posture {
    Human::Postures posture;
};
struct State {
    int32_t state;
};
struct Flags {
    int32_t flags;
};
struct LodgingFrame {
    int32_t frame;
};
struct Pose {
    int32_t seb, frame, frames;
};
struct Balloon {
    int32_t id, frames, delay;
};
struct TemperFrame {
    int32_t frame;
};
struct StaminaHeal {
    int32_t amount;
};
struct FadeOut {
    int32_t from;  // of Human::delaySleep_
};

// ---- Passengers

struct PassExit {
    Flag isLast;
};
struct ByeEvent {
    int32_t occasion;  // an event, or one of those in Tasks.h
};

// ---- Aircraft

struct Takeoff {
    int32_t hovered;  // frames
};
struct Landing {
    int32_t runwayId;
};
struct Fly {
    Goal to;
    Flag brakes;
};
struct Taxing {
    Goal to;
    Flag stops;
};
struct PropSpeed {
    int32_t speed;
};
struct PushBackWait {
    Flag isReleased;  // by its tug
};
struct Beacon {
    int32_t frame;  // -1 is off
};
struct StandByRunway {
    int32_t runwayId;
};
struct MarshallerChange {
    int32_t state;  // one of Spot::MarshallerStates
};

// ---- Vehicles

struct CarMove {
    Goal to;
    Flag stops;
};
struct Loading {
    int32_t unused[2] = {};
};
struct PushBack {
    Goal to, from = {};
    int32_t unused[3] = {};
};
struct Parking {
    int32_t stage;
};

}  // namespace tarnwick::game::parameters
