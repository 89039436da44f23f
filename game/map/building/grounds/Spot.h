// Where an aircraft stands. With its mood a spot gains a marshaller, then a tractor, then a bus. The aircraft
// tell the marshaller what to signal.
#pragma once

#include "game/map/building/Behaviour.h"

namespace tarnwick::map::building {

class Spot : public BehaviourOf<ChipModel::ID_SPOT> {
public:
    enum class MarshallerStates : int32_t { Wait, Idle, Go, IdentifyGate, Straight, Stop };
    enum : int32_t { kPlain, kWithMarshaller, kWithTractor, kWithBus };  // the grades

    int32_t GetGrade() const;
    bool IsShowMarshaller() const { return GetGrade() >= kWithMarshaller; }
    bool IsShowTractor() const { return GetGrade() >= kWithTractor; }
    bool IsShowBus() const { return GetGrade() >= kWithBus; }
    Point GetMarshallerPosition() const;
    Point GetTractorPosition() const;
    Point GetBusPosition() const;

    void ChangeMarshallerState(MarshallerStates state);
    void DrawCrew(Graphics& g);  // the marshaller, and the vehicles that are parked
    bool IsSeenAt(const Point& point) const override;

    int32_t marshallerDir_ = Dir::UP;
    int32_t marshallerFrame_ = 0;  // in its state
    MarshallerStates marshallerState_ = MarshallerStates::Wait;
    int32_t marshallerAppear_ = 0;  // frames for which he has been drawn
    Ref<Human> tractor_, bus_;      // while they are out on the apron

    void Update() override;
    void Describe(Fields& fields) override;

private:
    std::vector<std::pair<Point, int32_t>> ParkedVehicles() const;  // where, and the frame of the picture
    void DrawMarshaller(Graphics& g) const;
};

const EnumTable& EnumOf(Spot::MarshallerStates);

}  // namespace tarnwick::map::building
