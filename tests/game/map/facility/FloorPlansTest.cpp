// The plans of the game's own facilities, walked by a small crowd.
#include "framework/component/WorldComponent.h"
#include "framework/map/data/ModelCore.h"
#include "framework/map/objects/MapObject.h"
#include "tests/game/RulesFixture.h"

namespace tarnwick::map {
namespace {

using data::ChipModel;
using velto::framework::map::objects::MapObject;

// Sends a crowd through each indoor facility to show that its places can be reached and left
// again. A Visitor queues for each group of places, stays there under this task, and finally walks
// back to the door, counting good stays and steps taken inside furniture. Visit updates the crowd
// by hand until all are home or 2000 steps have passed.
const velto::teskel::ui::Id kStay{1, u"test.Visitor", u"STAY"};

// Goes through all groups of places in turn, and back to where he came from.
class Visitor : public MapObject {
public:
    Visitor(const Ref<GameMap>& map, const Ref<Building>& building, const Point& from) : MapObject(map) {
        Position = from;
        for (int32_t group = 0; group < building->GetNodeGroupNum(); group++) {
            // Each queue is followed by its own stay, so the tasks must be added in this order.
            task_->AddQueue(building, group, -1);
            task_->Add(New<Task>(kStay, nullptr));
        }
        task_->AddRoute(from, true, false);
    }

    int32_t stays_ = 0, stepsInFurniture_ = 0;

private:
    void OnUpdate() override {
        task_->Update();
        stepsInFurniture_ += IsInFurniture();
    }

    // Tasks other than the stay are declined. A stay counts only in its last step, and only within
    // 1 of the place assigned, so someone stopped elsewhere ends with too few. ClearQueue then
    // gives the place up to those waiting.
    bool DoTask(TaskController&, Task& task, bool& finish) override {
        if (task.Id != kStay) return false;
        finish = task.Frame >= 40;
        if (!finish) return true;
        const Point place = targetBuild_->GetUsagePosition(targetNodeGroup_, targetNodeId_);
        stays_ += std::hypot(Position.X - place.X, Position.Y - place.Y) < 1;
        ClearQueue();
        return true;
    }

    // Well inside: one may brush past a corner.
    bool IsInFurniture() {
        const auto obstacles = GetMapchip()->GetObstacle();
        if (!obstacles) return false;
        // Turns the position into thirds of a 60 by 30 diamond. The centre, 30 right and 15 down,
        // gives x = 0 and y = 0.5, so a and b are both 1.5: the middle of the nine fields.
        const float x = (Position.X - GetMapchip()->X() - 30) / 60, y = (Position.Y - GetMapchip()->Y()) / 30;
        const float a = 3 * (y + x), b = 3 * (y - x);
        const auto isInside = [](float third) { return std::abs(third - std::floor(third) - 0.5f) < 0.25f; };
        return isInside(a) && isInside(b) && At(At(*obstacles, ToInt(b)), ToInt(a));
    }
};

class FloorPlansTest : public RulesFixture {
protected:
    static void Visit(const Ref<Building>& building) {
        EXPECT_TRUE(building->RoadCheck());
        const Point door = airport().GetCellCenter(34, 38);
        std::vector<Ref<Visitor>> crowd;
        // Two more than the first group can hold, so that some have to wait.
        for (int32_t i = building->GetUsageCapacity(0) + 2; i > 0; i--)
            crowd.push_back(app().world_->Add(New<Visitor>(RefTo(&airport()), building, door)));
        const auto isHome = [&](const Ref<Visitor>& visitor) {
            return visitor->stays_ == building->GetNodeGroupNum() && visitor->Position == PointF(door);
        };
        for (int32_t step = 0; step < 2000 && !std::ranges::all_of(crowd, isHome); step++) {
            for (const Ref<Visitor>& visitor : crowd)
                visitor->Update();
        }
        for (const Ref<Visitor>& visitor : crowd) {
            EXPECT_TRUE(isHome(visitor)) << visitor->stays_;
            EXPECT_EQ(visitor->stepsInFurniture_, 0);
            visitor->Dispose();
        }
    }
};

TEST_F(FloorPlansTest, EveryPlaceIsReachedWithoutWalkingThroughTheFurniture) {
    for (const ChipModel& model : ChipModel::data()) {
        if (!model.Check(ChipModel::FLAG_INDOOR) || model.Check(ChipModel::FLAG_BUILD_GRID)) continue;
        // With no group to visit, a visitor would be home before his first step and prove nothing.
        if (model.Core()->GetNodeGroupNum(0) == 0) continue;
        for (const int32_t frame : {0, 10000}) {
            SCOPED_TRACE(std::to_string(model.id_) + " in frame " + std::to_string(frame));
            airport().BuildAtOnce(model.id_, 31, 36, frame);
            Visit(airport().GetBuildingFromLocation(31, 36));
            // Clears the site for the next frame or model, which is built on the same cell.
            airport().Destruct(airport().GetMapchip(31, 36), false);
        }
    }
}

}  // namespace
}  // namespace tarnwick::map
