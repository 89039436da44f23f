// The hall of a new airport, in which people walk and the clock runs, but none of its rules: nobody comes and
// no flight changes its state unless the test does it.
#pragma once

#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/CityData.h"
#include "game/game/flights/Reserver.h"
#include "game/game/human/Walkers.h"
#include "tests/game/RulesFixture.h"

namespace tarnwick::game::walkers {

// An airport of rules alone, or for what is drawn one with screens.
template <class Airport>
class WalkersAt : public Airport {
protected:
    static AppData& app() { return AppData::GetInstance(); }
    static map::GameMap& airport() { return app().map_(); }

    static constexpr int32_t kBaker = 61, kFisherman = 62, kStudent = 63, kStranger = 67, kDayTrippers = 70;
    // A day from 8 to 16 o'clock is 1440 steps, the usual limit of StepUntil.
    static constexpr int32_t kHour = 180;  // steps
    static constexpr Location kMiddle{31, 36};

    WalkersAt() { OpenHall(); }

    // Apart from the constructor, so that a test which starts a new game can open the hall again.
    // It sets the time, so a test that needs another has to set it afterwards.
    static void OpenHall() {
        Airport::SetTime(1, 6, 8);
        AppData::On(savedata::SaveData::FLAG_RESIDENT);
        for (data::Character& chara : data::Character::data())
            chara.firstComing_ = true;
    }

    // The clock moves before the people do, so they act on the new time. The waits of the routes
    // on foot are counted down here because the part of the game that would do it does not run;
    // they stop at 0.
    static void Step(int32_t steps = 1) {
        for (; steps > 0; steps--) {
            S::SetGametime(S::Gametime() + AppData::FRAME_TIME);
            for (const Ref<map::EntryPointInfo>& route : airport().entryPoints_[map::GameMap::kOnFoot])
                route->appearWait_ = std::max(route->appearWait_ - 1, 0);
            app().world_->Update(true);
        }
    }
    // The condition is tested before each step, so one that holds already costs none. It is
    // evaluated once more for the result, so a condition with side effects must bear being asked
    // twice in the same state, as StaysOf does.
    static bool StepUntil(const std::function<bool()>& condition, int32_t most = 8 * kHour) {
        for (; !condition() && most > 0; most--)
            Step();
        return condition();
    }
    static bool StepUntilGone(const Ref<Human>& agent, int32_t most = 8 * kHour) {
        return StepUntil([&] { return agent->IsDisposed(); }, most);
    }
    static int32_t Agents() { return app().world_->GetObjects<Human>().Length(); }

    // Puts somebody straight into the hall, without booking, route or gate. The money is ample, so
    // that no purchase fails for want of it.
    static Ref<Human> Enter(int32_t charaId, CustomerTypes type, const Location& cell = kMiddle) {
        const auto customer = New<Human>(RefTo(&airport()), Human::TYPE_CUSTOMER, charaId);
        customer->customerType_ = type;
        customer->Position = airport().GetCellCenter(cell);
        customer->SetMoney(100'000);
        return app().world_->Add(customer);
    }
    // Somebody who has checked in, and has nothing else to do.
    static Ref<Human> Passenger(int32_t charaId, const Ref<TimeTable>& flight,
                                const Location& cell = kMiddle) {
        const Ref<Human> passenger = Enter(charaId, CustomerTypes::Departure, cell);
        passenger->plan_ = flight;
        passenger->flag_ |= Human::FLAG_CHECK_IN;
        Want(*passenger, {});
        return passenger;
    }
    // Sets the whole list: a model that is not named falls to 0, so an empty map leaves no wish at
    // all. A named model for which the customer has no entry is ignored.
    static void Want(Human& customer, const std::map<int32_t, int32_t>& interestByModel) {
        for (map::human::InterestElement& interest : customer.interest_) {
            const auto wanted = interestByModel.find(interest.Id());
            interest = {interest.Id(), wanted == interestByModel.end() ? 0 : wanted->second, false};
        }
    }

    // The time counts from the present game time, so set the clock first. The flight goes to the
    // end of the list, where back() finds it.
    static Ref<TimeTable> Departure(int32_t inHours, bool isInternational = false) {
        const auto flight = app().depatureTimeTable_.emplace_back(New<TimeTable>());
        flight->time_ = S::Gametime() + inHours * GameCalender::TIME_HOUR;
        flight->airlineCompany_ = data::AirlineData::companies_.at(0);
        flight->data_ = &data::AirplaneData::Get(0);
        // The first city, other than number 0, that is national for a domestic flight and not
        // national for an international one.
        flight->city_ = data::CityData::data().FirstWhere([&](const data::CityData& city) {
            return city.id_ != 0 && city.Check(city.FLAG_NATIONAL) != isInternational;
        });
        return flight;
    }
    // Without a flight it is the booking of a guest. With one, each character also gets a ticket
    // on it, which belongs to no person until one appears.
    static Ref<Reserver> Booking(const std::vector<int32_t>& charaIds, const Ref<TimeTable>& flight) {
        const auto booking = app().reservers_.emplace_back(New<Reserver>());
        booking->charas_ = Array<int32_t>::Of(charaIds);
        booking->plan_ = flight;
        booking->guest_ = !flight;
        for (const int32_t id : flight ? charaIds : std::vector<int32_t>())
            flight->passengerList_.push_back(New<TimeTable::Passenger>(data::Character::Get(id)));
        return booking;
    }

    // "ROUTE DIR STROLL"; a queue task with the model that it is for.
    static std::string TasksOf(const Human& agent) {
        std::string names;
        for (auto task = agent.task_().First(); task; task = task->Next) {
            // The size of the literal counts its closing zero, so 4 - 1 cuts three letters:
            // ID_ROUTE becomes ROUTE.
            names += (names.empty() ? "" : " ") + task->Id.Name().ToUtf8().substr(sizeof "ID_" - 1);
            if (task->Id == HumanTask::ID_QUEUE) names += ":" + std::to_string(int32_t{task->I[0]});
        }
        return names;
    }
    // The stay has to be the current task; somebody still on his way to the building, or queuing
    // there, is not in it.
    static bool IsIn(const Human& agent, int32_t modelId) {
        return agent.task_().FirstId() == HumanTask::ID_STAY && agent.targetBuild_ &&
               agent.targetBuild_->ModelId() == modelId;
    }
    static bool IsIndoors(const Human& agent) {
        const map::MapChip* chip = ChipUnder(agent);
        return chip && chip->Check(ChipModel::FLAG_INDOOR);
    }
};

using WalkersFixture = WalkersAt<RulesFixture>;

}  // namespace tarnwick::game::walkers
