// The belt on which the bags of arrivals go round until their owners take them. A bag may be there before its
// owner has left the aircraft: it then belongs to the passenger's entry in the timetable.
#pragma once

#include <vector>

#include "game/game/flights/TimeTable.h"
#include "game/map/building/Behaviour.h"

namespace tarnwick::map::building {

class BeltConveyor : public BehaviourOf<ChipModel::ID_BELT_CONVEYOR> {
public:
    static constexpr int32_t AROUND_LENGTH = 80;  // the last frame of a round
    static constexpr int32_t WAIT = 2;            // frames at the start of the belt that must be clear

    struct Baggage {
        Ref<game::TimeTable::Passenger> passenger_;
        Ref<game::Human> owner_;
        int32_t baggage_ = 0;  // its kind
        int32_t frame_ = 0;
        Point pos_ = Point::Null;  // empty while it is out of sight
        int32_t wait_ = 5;
        bool unloadLock_ = false;  // it is still on the cart
        bool pick_ = false;        // its owner has hold of it
    };

    void AddBaggage(const Ref<Human>& human);
    void AddBaggage(const Ref<game::TimeTable::Passenger>& passenger, bool unloadLock);
    void RemoveBaggage(const Human& human);
    Point GetBaggagePosition(const Baggage& bag) const;
    Point GetBaggagePosition(int32_t frame) const;

    std::vector<Baggage> baggageList_;

    void Update() override;
    void Render(Graphics& g, VfMapChip& mc, const Point& pos, int32_t frame) override;
    void Describe(Fields& fields) override;

private:
    void Carry(Baggage& bag) const;
};

}  // namespace tarnwick::map::building
