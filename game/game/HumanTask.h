// An agent's queue of tasks, with a builder for each kind that the game adds to the framework's moves, routes
// and queues. human/tasks/Tasks.def lists the kinds. Times are frames, points are the world's.
#pragma once

#include "game/game/human/tasks/Parameters.h"

namespace tarnwick::game {

class HumanTask : public velto::framework::map::script::MapTaskController {
    using Building = map::Building;
    using Location = velto::teskel::type::Location;
    using Point = velto::teskel::type::Point;

public:
    static constexpr char16_t kName[] = u"game.HumanTask";
#define TASK(number, name, handler) static inline const Id name{number, kName, u"" #name};
#include "game/game/human/tasks/Tasks.def"
#undef TASK

    using MapTaskController::MapTaskController;

    // ---- Walking about

    // Walks along the pavement to a cell, or to (x, y) if that isn't (0, 0). With `gate`, the agent appears
    // at an entrance; with `force`, it comes in there.
    void AddPasserRoute(int32_t xi, int32_t yi, const Location& gatePoint, bool gate, bool force, int32_t x,
                        int32_t y);
    void AddPasserRoute(int32_t xi, int32_t yi, bool gate, bool force) {
        AddPasserRoute(xi, yi, Location::Null, gate, force, 0, 0);
    }
    using MapTaskController::AddDir;
    void AddDir(int32_t dir, const Building& building);  // mirrored if the building is
    void AddIdle(int32_t time) {
        AddTask(ID_IDLE, parameters::Idle{time});
    }
    void AddReturnExit() {
        AddTask(ID_RETURN_EXIT, {});
    }
    void AddAction() {
        AddTask(ID_ACTION, {});
    }
    void AddReturnHome() {
        AddTask(ID_RETURN_HOME, {});
    }
    void AddLookAround() {
        AddTask(ID_LOOK_AROUND, {});
    }
    void AddRest(int32_t pattern, int32_t time) {
        AddTask(ID_REST, parameters::Rest{pattern, time});
    }
    void AddGather(int32_t x, int32_t y) {
        AddTask(ID_GATHER, parameters::Gather{{x, y}});
    }
    void AddStroll(int32_t xi, int32_t yi, int32_t wait) {
        AddTask(ID_STROLL, parameters::Stroll{xi, yi, wait});
    }
    void AddOpenWait(int64_t gameTime);
    void AddArrest() {
        AddTask(ID_ARREST, {});
    }
    void AddArrestAwait() {
        AddTask(ID_ARREST_AWAIT, {});
    }

    // ---- Facilities

    // Uses the facility for which the agent is queuing when the task begins, in the group and at the node
    // that it got in the queue. The numbers given here are only kept in saves.
    void AddStay(const Ref<Building>&, int32_t nodeGroup, int32_t nodeId, int32_t stayAction) {
        AddTask(ID_STAY, parameters::Stay{nodeGroup, nodeId, stayAction});
    }
    void AddCostumeChange(Human::Costumes costume, bool fast) {
        AddTask(ID_COSTUME_CHANGE, parameters::CostumeChange{costume, fast});
    }
    void AddEstimation() {
        AddTask(ID_ESTIMATION, {});
    }
    // With null, the facility is the one where the agent is.
    void AddPaySatisfaction(const Ref<Building>& facility, int32_t delay, bool special);
    void AddPayCharge(const Ref<Building>& facility, int32_t delay);
    void AddConstruction() {
        AddTask(ID_CONSTRUCTION, {});
    }
    void AddContinuesStay() {
        AddTask(ID_CONTINUES_STAY, {});
    }

    // ---- Steps that only set something

    void AddPosture(Human::Postures posture) {
        AddTask(ID_POSTURE, parameters::Posture{posture});
    }
    void AddState(int32_t state) {
        AddTask(ID_STATE, parameters::State{state});
    }
    void AddFlagOn(int32_t flag) {
        AddTask(ID_FLAG_ON, parameters::Flags{flag});
    }
    void AddFlagOff(int32_t flag) {
        AddTask(ID_FLAG_OFF, parameters::Flags{flag});
    }
    void AddSetLodgingEffectFrame(int32_t frame) {
        AddTask(ID_SET_LODGING_FRAME, parameters::LodgingFrame{frame});
    }
    void AddSeb(int32_t sebId, int32_t frame, int32_t wait) {
        AddTask(ID_SEB, parameters::Pose{sebId, frame, wait});
    }
    using MapTaskController::AddFukidashi;
    Ref<Task> AddFukidashi(int32_t fukidashiId, int32_t time, int32_t delay) override {
        return AddTask(ID_FUKIDASHI, parameters::Balloon{fukidashiId, time, delay});
    }
    void AddEvent(int32_t id, const String& args, const Array<int32_t>& argi);
    void AddTemperFrame(int32_t frame) {
        AddTask(ID_TEMPER_FRAME, parameters::TemperFrame{frame});
    }
    void AddStaminaHeal(int32_t heal) {
        AddTask(ID_STAMINA_HEAL, parameters::StaminaHeal{heal});
    }
    // Both set Human::delaySleep_. The higher the value, the sooner the agent is gone.
    void AddFadeOut(int32_t time) {
        AddTask(ID_FADE_OUT, parameters::FadeOut{time});
    }
    void AddDelaySleep(int32_t wait) {
        AddTask(ID_DELAY_SLEEP, parameters::FadeOut{wait});
    }

    // ---- Boarding and getting off

    void AddGetOff() {
        AddTask(ID_GET_OFF, {});
    }
    void AddBoardingIdle() {
        AddTask(ID_BOARDING_IDLE, {});
    }
    void AddRideOnAirplane(int64_t planeId) {
        AddWithAgent(ID_RIDE_ON_AIRPLANE, planeId);
    }
    void AddPassExit(bool close) {
        AddTask(ID_PASS_EXIT, parameters::PassExit{close});
    }
    void AddByeEvent(int32_t evdId) {
        AddTask(ID_BYE_EVENT, parameters::ByeEvent{evdId});
    }
    void AddRideIdle() {
        AddTask(ID_RIDE_IDLE, {});
    }
    void AddRideOnBus() {
        AddTask(ID_RIDE_ON_BUS, {});
    }

    // ---- In the air

    void AddTakeoff() {
        AddTask(ID_TAKEOFF, parameters::Takeoff{});
    }
    void AddLanding(int32_t runwayId) {
        AddTask(ID_LANDING, parameters::Landing{runwayId});
    }
    void AddFly(const Point& to, bool decelerate) {
        AddTask(ID_FLY, parameters::Fly{{to.X, to.Y}, decelerate});
    }
    void AddAscend() {
        AddTask(ID_ASCEND, parameters::Nothing{});
    }
    void AddBalloonDir() {
        AddTask(ID_BALLOON_DIR, parameters::Nothing{});
    }

    // ---- Taxiing

    void AddTaxing(int32_t x, int32_t y, bool stop) {
        AddTask(ID_TAXING, parameters::Taxing{{x, y}, stop});
    }
    void AddTaxing(int32_t x, int32_t y, float speed);
    void AddPropSpeed(int32_t speed) {
        AddTask(ID_PROP_SPEED, parameters::PropSpeed{speed});
    }
    void AddGoSpot() {
        AddTask(ID_GO_SPOT, {});
    }
    void AddSpotWaiting() {
        AddTask(ID_SPOT_WAITING, {});
    }
    void AddGoHangar() {
        AddTask(ID_GO_HANGAR, {});
    }
    void AddDeliveryFinish() {
        AddTask(ID_DELIVERY_FINISH, {});
    }
    void AddPayLandingFee() {
        AddTask(ID_PAY_LANDING_FEE, {});
    }
    void AddPushBackWait() {
        AddTask(ID_PUSHBACK_WAIT, parameters::PushBackWait{});
    }
    // Frame -1 is off.
    void AddSetBeacon(int32_t frame) {
        AddTask(ID_SET_BEACON, parameters::Beacon{frame});
    }
    void AddStandByRunway(int32_t runwayId) {
        AddTask(ID_STANDBY_RUNWAY, parameters::StandByRunway{runwayId});
    }
    // One of Spot::MarshallerStates.
    void AddMarshallerChange(int32_t state) {
        AddTask(ID_MARSHALLER_CHANGE, parameters::MarshallerChange{state});
    }

    // ---- Vehicles

    void AddCarMove(int32_t x, int32_t y, bool stop) {
        AddTask(ID_CAR_MOVE, parameters::CarMove{{x, y}, stop});
    }
    void AddArrivedBus() {
        AddTask(ID_ARRIVED_BUS, {});
    }
    void AddRefuel(const Human& plane) {
        AddWithAgent(ID_REFUEL, plane.Id());
    }
    void AddLoading() {
        AddTask(ID_LOADING, parameters::Loading{});
    }
    void AddUnloading() {
        AddTask(ID_UNLOADING, {});
    }
    void AddPushBack(int32_t x, int32_t y) {
        AddTask(ID_PUSHBACK, parameters::PushBack{{x, y}});
    }
    // Modes of driving in: 0 on the road, 1 at the barrier. Driving out: 0 the driver has come back, 1 at the
    // barrier, 2 on the road.
    void AddParkingIn(int32_t mode) {
        AddTask(ID_PARKING_IN, parameters::Parking{mode});
    }
    void AddParkingOut(int32_t mode) {
        AddTask(ID_PARKING_OUT, parameters::Parking{mode});
    }

private:
    void AddWithAgent(const Id& id, int64_t agentId);
};

}  // namespace tarnwick::game
