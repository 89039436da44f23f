// A new game with agents in it who stand still.
#pragma once

#include "framework/component/WorldComponent.h"
#include "game/data/people/Character.h"
#include "game/game/HumanTask.h"
#include "tests/game/RulesFixture.h"

namespace tarnwick::game {

// Puts agents into the airport of whichever fixture it is given, and makes chance predictable. Add
// creates an agent at a fixed cell and hands it to the world; Customer and SplitOff build on it.
// The table of random numbers is global, so the destructor takes it away again.
template <class Airport>
class AgentsAt : public Airport {
protected:
    using Airport::airport, Airport::app;

    using Character = data::Character;
    using ChipModel = data::ChipModel;

    static constexpr int32_t kBaker = 61, kTeacher = 65, kDayTrippers = 70;  // those two together
    static constexpr int32_t kInvitation = 41;

    AgentsAt() { Airport::SilenceEvents(); }
    ~AgentsAt() override { velto::framework::util::VfUtil::SetRandomTable(nullptr); }

    // With a single number in the table, each draw yields that number until the next call.
    static void AlwaysDraw(int64_t number) {
        velto::framework::util::VfUtil::SetRandomTable(Array<int64_t>::Of({number}));
    }
    static Ref<Human> Add(int32_t type, int32_t id) {
        const Ref<Human> agent = New<Human>(RefTo(&airport()), type, id);
        agent->Position = airport().GetCellCenter(31, 37);
        return app().world_->Add(agent);
    }
    static Ref<Human> Customer(int32_t id = kBaker) { return Add(Human::TYPE_CUSTOMER, id); }

    // The second of the party goes alone.
    static Ref<Human> SplitOff(const Ref<Human>& leader) {
        // The leader's last character moves over, so the party keeps its size, and parent and
        // children point at each other. The leader needs at least one entry in groupChara_.
        const Ref<Human> member = Customer(kTeacher);
        member->groupChara_ = {leader->groupChara_.back()};
        member->groupParent_ = leader;
        leader->groupChara_.pop_back();
        leader->groupChildren_ = {member};
        return member;
    }
};

using AgentFixture = AgentsAt<RulesFixture>;

}  // namespace tarnwick::game
