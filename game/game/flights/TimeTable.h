// One flight: the arrival or the departure of an aircraft, with its passengers. The clock makes a day's
// flights in advance; aircraft and passengers keep to their times and move them from state to state.
#pragma once

#include <array>

#include "base/teskel/type/Location.h"
#include "game/game/GameRecord.h"

namespace tarnwick::game {

// Outside of the class, so that other headers can declare it without this one.
enum class TimeTableTypes : int32_t { Departure, Arrival };

class TimeTable : public GameRecord {
    using Location = velto::teskel::type::Location;

public:
    using Types = TimeTableTypes;
    enum class States : int32_t { Canceled, CheckIn, Boarding, End, Departed, Arrived, ArriveWait };
    enum class SeatClass : int32_t { First, Economy };

    static inline const std::array<String, 7> STATE_NAMES{u"欠航",     u"手続き中", u"搭乗中",  u"搭乗終了",
                                                          u"出発済み", u"到着済み", u"到着待ち"};
    static constexpr int32_t APPEAR_FRAME_LENGTH = 14;

    class Passenger : public GameRecord {
    public:
        enum class BaggageStates : int32_t { Customer, Stock, Airplane, Loading, Unloading, Belt };

        Passenger() = default;
        explicit Passenger(data::Character& chara) : chara_(&chara) {}

        void Describe(saved::Fields& fields) override;

        data::Character* chara_ = nullptr;
        Ref<Human> human_;  // may have left the world
        bool isBoarding_ = false;
        bool isGetOff_ = false;
        bool isTransit_ = false;
        int32_t fare_ = 0;
        SeatClass seatClass_ = SeatClass::Economy;
        int32_t baggage_ = -1;  // one of Human::Baggages
        BaggageStates baggageState_ = BaggageStates::Customer;
        Location baggageCounter_ = Location::Null;  // that took the bag
    };

    // The next flight of the same aircraft: a departure whose time is still to be set, an arrival a day
    // later.
    Ref<TimeTable> MakeDeparture() const;
    Ref<TimeTable> MakeArrive() const;
    void ChangeState(States state);  // cancelling an arrival also cancels the departure that follows it
    void AddCrewPassenger(int32_t charaId, bool transit = true);  // `transit`: flies on with the aircraft
    Ref<Passenger> TicketOf(const Human& traveller) const;        // null without one
    // Whether passengers can't reach it any more.
    bool IsOver() const {
        return state_ == States::Canceled || state_ == States::End || state_ == States::Departed;
    }
    bool IsExpected() const { return !IsOver() && state_ != States::Arrived; }

    int64_t GetAppearTime() const { return MinutesBefore(180); }
    int64_t GetAnnounceTime() const { return MinutesBefore(135); }
    int64_t GetBoardingGatherTime() const { return MinutesBefore(120); }
    int64_t GetBoardingTime() const { return MinutesBefore(60); }

    int32_t GetTicketPrice(SeatClass seatClass = SeatClass::Economy) const;
    bool IsOtherPlane() const;         // not the player's
    bool IsOnTimePerformance() const;  // private flights don't count for that
    String GetFlightNo() const;
    void GetFlightRoute(data::CityData*& city1, data::CityData*& city2) const;
    int32_t GetColor() const;

    void Describe(saved::Fields& fields) override;

    Types type_ = Types::Departure;
    States state_ = States::CheckIn;
    int64_t time_ = -1;  // of landing or take-off
    String flightNo_;
    int32_t questId_ = -1;  // that it flies for
    data::AirlineData* airlineCompany_ = nullptr;
    data::Character* owner_ = nullptr;
    data::CityData* city_ = nullptr;      // from which or to which
    data::CityData* nextCity_ = nullptr;  // for an arrival that flies on to another city
    Ref<TimeTable> departure_;            // that follows an arrival

    data::AirplaneData* data_ = nullptr;
    Ref<Airplane> plane_;     // if it is the player's
    Ref<Human> planeObject_;  // on the map
    std::vector<data::Character*> crew_;
    std::vector<Ref<Passenger>> passengerList_;  // as they were booked

    Ref<map::Building> gate_;
    Location gateLoc_ = Location::Null;
    bool appear_ = false;
    int32_t appearFrame_ = 0;
    bool holding_ = false;  // is due, but no runway is free
    bool retry_ = false;    // found no stand, and comes again
    bool announce_ = false;
    int32_t announceFrame_ = 0;
    bool busChecked_ = false;

private:
    int64_t MinutesBefore(int64_t minutes) const { return time_ - minutes * 60'000; }
    Ref<TimeTable> WithSameAircraft(Types type, States state) const;
    void DescribeDeparture(saved::Fields& fields);
};

const EnumTable& EnumOf(TimeTable::Types);
const EnumTable& EnumOf(TimeTable::States);
const EnumTable& EnumOf(TimeTable::SeatClass);
const EnumTable& EnumOf(TimeTable::Passenger::BaggageStates);

}  // namespace tarnwick::game
