// A new airport with stands and a hangar, and a ground crew that sends fuel and bags. Aircraft and cars come
// only when the test sends them.
#pragma once

#include <gmock/gmock.h>

#include <cstring>
#include <map>
#include <set>

#include "game/game/human/Airside.h"
#include "game/game/reports/DayReport.h"
#include "game/ui/appdata/step/Rules.h"
#include "tests/game/game/human/WalkersFixture.h"

namespace tarnwick::game::airside {

class AirsideFixture : public WalkersFixture {
protected:
    using M = ChipModel;
    using Ticket = TimeTable::Passenger;
    using States = TimeTable::States;

    static constexpr int32_t kLight = 0, kJet = 4, kHelicopter = 7, kBalloon = 8;  // models
    static constexpr int32_t kApronRow = 30, kMoodForBus = 16;

    static Ref<map::Building> OnApron(int32_t modelId, int32_t xi) { return Place(modelId, xi, kApronRow); }
    static void Demolish(const Ref<map::Building>& building) {
        airport().Destruct(building->Mapchip(), false);
    }
    static RunWay& runway() { return *airport().runways_.at(0); }

    static bool Until(const std::function<bool()>& condition, int32_t most = 12 * kHour) {
        for (; !condition() && most > 0; most--) {
            Step();
            ui::step::AssignHangars(app());
            ui::step::ServeAircraft(app());
            ui::step::ReleaseRunways(app());
        }
        return condition();
    }
    static bool UntilGone(const Ref<Human>& agent) {
        return Until([&] { return agent->IsDisposed(); });
    }
    static bool UntilAt(const Ref<Human>& agent, const velto::teskel::ui::Id& task) {
        return Until([&] { return agent->task_().FirstId() == task; });
    }
    static bool UntilIdle(const Ref<Human>& plane) {
        return Until([&] { return plane->task_().Empty() && plane->state_ == Human::STATE_HOME; });
    }

    // The first agent of a kind, and of that record unless it is -1.
    static Ref<Human> Find(int32_t type, int32_t id = -1) {
        for (const Ref<Human>& agent : app().world_->GetObjects<Human>())
            if (agent->type_ == type && (id == -1 || agent->charaId_ == id)) return agent;
        return nullptr;
    }
    static Ref<Human> Await(int32_t type, int32_t id = -1) {
        EXPECT_TRUE(Until([&] { return Find(type, id) != nullptr; }));
        return Find(type, id);
    }

    // For the message of a failure.
    static std::string Everyone() {
        std::string lines;
        for (const Ref<Human>& agent : app().world_->GetObjects<Human>())
            lines +=
                (agent->ToString() + agent->GetLocation().ToString()).ToUtf8() + " " + TasksOf(*agent) + "\n";
        return lines;
    }

    // Due to appear now, with these on board; the last of several is in transit.
    static Ref<TimeTable> Arrival(int32_t model, const std::vector<int32_t>& charaIds = {}) {
        const Ref<TimeTable> flight =
            app().AddFlightPlan(AirlineData::companies_.at(0), S::Gametime() + 3 * GameCalender::TIME_HOUR);
        flight->data_ = &AirplaneData::Get(model);
        for (const int32_t id : charaIds)
            flight->AddCrewPassenger(id, id != charaIds.front() && id == charaIds.back());
        return flight;
    }
    static Ref<Human> Land(int32_t model, const std::vector<int32_t>& charaIds = {}) {
        return app().AppearPlane(Arrival(model, charaIds), runway());
    }

    // From now on the agent's tasks are noted as they begin: "WAIT:10 TAXING DIR". Those that make up one way
    // count once.
    void Watch(const Ref<Human>& agent) {
        HumanTask& tasks = agent->task_();
        tasks.SetDoTaskMethod([&tasks, &chain = chains_[agent->Id()]](auto& queue, auto& task, bool& finish) {
            if (task.Count == 0) Note(chain, task);
            return tasks.WorldTaskController::DoTask(queue, task, finish);
        });
    }
    // What was noted since the last call.
    std::string ChainOf(const Ref<Human>& agent) { return std::exchange(chains_[agent->Id()], ""); }

private:
    static void Note(std::string& chain, const velto::teskel::task::Task& task) {
        static const std::set<std::string> withNumber{
            "WAIT",     "PROP_SPEED",  "SET_BEACON",        "STATE",      "FLAG_ON",
            "FADE_OUT", "DELAY_SLEEP", "MARSHALLER_CHANGE", "PARKING_IN", "PARKING_OUT"};
        const std::string name = task.Id.Name().ToUtf8().substr(std::strlen("ID_"));
        if (name == "ROUTE_GRID" || (name == "MOVE" && chain.ends_with("ROUTE"))) return;
        if (name == "TAXING" && chain.ends_with(name)) return;
        chain += (chain.empty() ? "" : " ") + name;
        if (withNumber.contains(name)) chain += ":" + std::to_string(int32_t{task.I[0]});
    }

    std::map<int64_t, std::string> chains_;
};

}  // namespace tarnwick::game::airside
