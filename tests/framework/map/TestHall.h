// A world with a map that is drawn in letters, and guests who queue at its counters. For tests and
// benchmarks.
#pragma once

#include <unistd.h>

#include <filesystem>
#include <string>

#include "framework/VeltoEngine.h"
#include "framework/component/WorldComponent.h"
#include "framework/map/objects/MapObject.h"
#include "tests/framework/map/TestMap.h"

namespace tarnwick::velto::framework::map {

// An agent that does nothing but its tasks.
class Walker : public objects::MapObject {
public:
    using MapObject::MapObject;

    std::vector<int32_t> hooks;
    int32_t seats = 1;
    int32_t GetRequiredSeats(const VfBuilding&, int32_t) const override { return seats; }

protected:
    void OnUpdate() override { task_->Update(); }
    void OnPassageHook(const Array<int32_t>& args) override { hooks.push_back(args[0]); }
};

// Without a task it goes to a counter; when it has been served there it walks to the exit and leaves. All
// that it knows lies in its tasks, so a save holds it.
class Guest : public Walker {
public:
    explicit Guest(const Ref<VfMap>& map) : Walker(map) {}
    static const TypeInfo& Type() {
        static const TypeInfo type = TypeInfo::Class<Guest>(u"test.Guest", &MapObject::Type());
        return type;
    }
    const TypeInfo* GetType() const override { return &Type(); }

    static constexpr int32_t kServiceFrames = 40;
    static constexpr Location kExit{2, 2};
    static inline std::function<void(Guest&)> served;  // as its service begins

protected:
    static inline const teskel::ui::Id kService{1, u"test.Guest", u"SERVICE"};

    void OnUpdate() override {
        const VfMap::Buildings& counters = At(Map->ModelTable(), TestFolder::kCounter);
        if (task_->Empty() && !counters.empty()) {
            task_->AddQueue(At(counters, Id() % std::ssize(counters)), 0, -1);
            task_->Add(New<Task>(kService, nullptr));
        }
        Walker::OnUpdate();
    }

    bool DoTask(TaskController&, Task& task, bool& finish) override {
        if (task.Id != kService) return false;
        if (task.Frame == 0 && served) served(*this);
        finish = task.Frame >= kServiceFrames;
        if (!finish) return true;
        ClearQueue();
        task_->AddRoute(Map->GetCellCenter(kExit), false, false);
        task_->AddRemove();
        return true;
    }
};

class TestHall {
public:
    // On grass: '#' a wall, ':' floor, which costs twice as much, 'm' a mat for group 3, 'b' a bench; and at
    // their anchors 'C' a counter of 2 x 1 and 'S' a solid shop of 3 x 2.
    explicit TestHall(const std::vector<std::string>& rows, Ref<TestMap> empty = New<TestMap>()) {
        Types::Register({&TestMap::Type(), &Guest::Type()});
        VeltoEngine::Types::AddConstructor<Guest, Ref<VfMap>>();
        const Grid<data::MapWriter::Stack> grass(std::ssize(rows[0]), std::ssize(rows),
                                                 {{TestFolder::kGrass, 0}});
        map = world->Add(folder.MakeMap(grass, empty));
        const std::map<char, int32_t> models{{'#', TestFolder::kWall},    {':', TestFolder::kFloor},
                                             {'m', TestFolder::kMat},     {'b', TestFolder::kBench},
                                             {'C', TestFolder::kCounter}, {'S', TestFolder::kShop}};
        map->BeginUpdate();
        for (const auto [x, y] : CellsOf(map->Bounds()))
            if (models.contains(rows[y][x])) map->BuildAtOnce(models.at(rows[y][x]), x, y);
        map->EndUpdate();
    }
    TestHall(int32_t width, int32_t height) : TestHall(std::vector(height, std::string(width, '.'))) {}
    ~TestHall() {
        Guest::served = nullptr;
        std::filesystem::remove_all(assets);
    }

    route::RouteMap& Routes() const { return *map->Route(); }
    Ref<VfBuilding> BuildingAt(int32_t x, int32_t y) const { return map->GetBuildingFromLocation(x, y); }
    static data::FrameSet& Structure(int32_t model) {
        return TestFolder::Model(model).Structure()->Frames[0];
    }

    template <class Agent = Walker>
    Ref<Agent> Enter(int32_t x, int32_t y) const {
        const auto agent = New<Agent>(map);
        agent->Position = map->GetCellCenter(x, y);
        return world->Add(agent);
    }
    void Run(int32_t frames = 1) const {
        while (frames-- > 0)
            world->Update(true);
    }

    Bytes Save() const {
        java::io::ByteArrayOutputStream stream;
        world->Serialize(stream);
        return stream.ToByteArray();
    }
    // After an error all is as it was.
    void Load(const Bytes& saved) {
        const auto loaded = New<component::WorldComponent>(u"world");
        java::io::ByteArrayInputStream stream(saved);
        StreamUtil::LoadScope load;
        loaded->Deserialize(stream);
        load.Finish();
        world = loaded;
        map = world->GetObject<TestMap>();
    }

    const std::string assets =
        std::filesystem::temp_directory_path() / ("hall-" + std::to_string(::getpid()));
    TestFolder folder{assets};
    Ref<component::WorldComponent> world = New<component::WorldComponent>(u"world");
    Ref<TestMap> map;
};

}  // namespace tarnwick::velto::framework::map
