// A map folder with a dozen models of every kind, and maps of it that note what their hooks hear. For tests
// and benchmarks; it needs no content and no screen.
//
//     TestFolder folder(temporary.Path());      models, structures and merge sets
//     const auto map = folder.MakeMap(20, 20);  all grass
//     map->BuildAtOnce(TestFolder::kCounter, 5, 5);
#pragma once

#include <filesystem>
#include <fstream>

#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/teskel/ui/resource/ResourceManager.h"
#include "base/teskel/ui/sprite/SebWriter.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "framework/data/BaseData.h"
#include "framework/data/IChipModel.h"
#include "framework/map/CellArea.h"
#include "framework/map/VfBuildingExtension.h"
#include "framework/map/VfMapOf.h"
#include "framework/map/data/ChipObject.h"
#include "framework/map/data/ChipRotation.h"
#include "framework/map/data/ChipStructure.h"
#include "framework/map/data/MapFolder.h"
#include "framework/map/data/MapWriter.h"
#include "framework/map/data/MergeChipSet.h"
#include "framework/map/data/ModelCore.h"
#include "host/files/Files.h"

namespace tarnwick::velto::framework::map {

// Record and chip model in one object, filled in by TestFolder::Add. It comes from no data file,
// so asking for its class or format throws.
class TestModel : public framework::data::BaseData, public framework::data::IChipModel {
public:
    BaseData& Record() override { return *this; }
    // Null, because TestFolder::Add makes the cores itself and puts them into the folder's list.
    Ref<data::ModelCore> MakeCore() override { return nullptr; }
    Ref<teskel::ui::ResourceManager> GetResource(int32_t seb) const override {
        // Any number but -1 gives the same pictures, which all models share.
        return seb == -1 ? nullptr : pictures;
    }
    framework::data::RecordClass& GetClass() const override { throw NotSupportedException(); }
    framework::data::DataFormat GetFormat() const override { throw NotSupportedException(); }

    Ref<teskel::ui::ResourceManager> pictures;
};

// Counts the updates of its building.
class TestExtension : public VfBuildingExtension {
public:
    static const TypeInfo& Type() {
        static const TypeInfo type =
            TypeInfo::Class<TestExtension>(u"test.Extension", &VfBuildingExtension::Type());
        return type;
    }
    // Here 7 equals TestFolder::kShop, the model that gets this extension, while 99 is beyond the
    // ids in that folder.
    Definition GetDefinition() const override { return {u"testmap", {7, 99}}; }
    void Update() override { updates++; }
    // The count is part of the record, so two maps whose extensions were updated a different
    // number of times do not save the same bytes.
    void Serialize(OutputStream& stream) const override { StreamUtil::WriteInt(stream, updates); }
    void Deserialize(InputStream& stream) override { updates = StreamUtil::ReadInt(stream); }

    int32_t updates = 0;
};

// Counts how often it was told of its surroundings, and takes itself off the map as soon as its
// destruction ends.
class TestBuilding : public VfBuilding {
public:
    void UpdateAroundInfluence() override { influenced++; }
    int32_t influenced = 0;

protected:
    void OnDestructEnd() override { Map().RemoveBuilding(*this); }
};

class TestMap : public VfMapOf<VfStage, VfFloor, VfMapChip, TestBuilding> {
public:
    static const TypeInfo& Type() {
        static const TypeInfo type = TypeInfo::Class<TestMap>(u"test.Map", &VfMap::Type());
        return type;
    }
    const TypeInfo* GetType() const override { return &Type(); }

    // The model that OnGetDefaultGround answers for every cell; 0 is kGrass. It is not in the
    // record, so a restored map starts with 0 again.
    int32_t ground = 0;
    // Either may stay empty. The hooks test for that, since calling an empty std::function throws.
    std::function<void(const Rect&)> changed, merged;

    Bytes Save() const {
        java::io::ByteArrayOutputStream stream;
        Serialize(stream);
        return stream.ToByteArray();
    }
    // The scope has to be open before anything is read, and Finish comes once the whole map is
    // there. If reading throws, Finish is skipped and the error reaches the caller. The result has
    // no callbacks set.
    static Ref<TestMap> Restore(const Bytes& saved) {
        java::io::ByteArrayInputStream stream(saved);
        StreamUtil::LoadScope load;
        const auto map = New<TestMap>();
        map->Deserialize(stream);
        load.Finish();
        return map;
    }

protected:
    int32_t OnGetDefaultGround(int32_t, int32_t) override { return ground; }
    void OnMapChanged(const Rect& area) override {
        if (changed) changed(area);
    }
    void OnMerged(const Rect& area) override {
        if (merged) merged(area);
    }
};

// Writes the files of a small map folder and fills in its models in memory. The asset folder and
// the tables of MapFolder are shared by the whole process, and both constructor and destructor
// empty those tables, so only one TestFolder may live at a time.
class TestFolder {
public:
    static constexpr char16_t kName[] = u"testmap";
    // A model's id is its place in the list of cores, so AddModels must add them in exactly this
    // order. MakeStructures relies on the order as well: models up to kMat are Passing.
    enum Id : int32_t {
        kGrass,    // solid ground, 2 high
        kFloor,    // lies on the ground, 8 high
        kMat,      // has no say in routes; only group 3 may step on it; frames by chance
        kWall,     // a layer, barred; frame 0 has a wall in front, frame 1 on the left
        kFence,    // joins up and down; the joined frames are higher and have a wall
        kBench,    // a building of one cell with one seat
        kCounter,  // 2 x 1, two seats and two places to wait; frame 1 is the other way round
        kShop,     // 3 x 2, solid, walls all round, five updates to build, two objects, an extension
        kGarden,   // 2 x 3 in four directions, slow to cross; what is beneath counts
        kModels
    };
    static constexpr int32_t kFrames = 40;  // of every sprite set

    // The assets are in this folder from now on.
    explicit TestFolder(const std::string& assets,
                        const data::MapSetting::Entry& setting = {.DepthMode = DepthModes::Delux,
                                                                  .ChipSize{60, 30},
                                                                  .IgnoreDepth = -999})
        : files_(assets + "/Data/testmap/") {
        // The order matters: the tables are emptied before models go in, and the models must be
        // there before MakeStructures, which looks up each one by its id.
        host::Assets::SetFolder(assets);
        data::MapFolder::EmptyAll();
        AddModels();
        Write("setting.sys", data::MapWriter::Setting(setting));
        Write("chip.sys", data::MapWriter::Structures(MakeStructures()));
        const auto fence = New<data::MergeChipSet>(kName);
        fence->modelIds_ = {kFence};
        // The values are frames of the fence: 0 uses its first frame set, and 1 to 3 use the
        // joined set that MakeStructures adds for that range.
        fence->frames_[0] = 0, fence->frames_[1] = 1, fence->frames_[3] = 2, fence->frames_[13] = 3;
        Write("merge.sys", data::MapWriter::MergeSets({fence}));
    }
    ~TestFolder() { data::MapFolder::EmptyAll(); }

    static data::ModelCore& Model(int32_t id) { return *data::MapFolder::Of(kName).Core(id); }
    void Write(const std::string& name, const Bytes& bytes) const {
        std::filesystem::create_directories(files_);
        // The stream is a temporary, so the file is closed and complete when the statement ends.
        // An earlier file of that name is replaced.
        std::ofstream(files_ + name, std::ios::binary) << std::string(bytes.begin(), bytes.end());
    }
    void Remove(const std::string& name) const { std::filesystem::remove(files_ + name); }

    // Every map goes through the same test.mab, which the next call overwrites. Pass an object of
    // a derived class as map to hear more hooks.
    Ref<TestMap> MakeMap(const Grid<data::MapWriter::Stack>& cells, Ref<TestMap> map = New<TestMap>()) const {
        Write("test.mab", data::MapWriter::Body(cells));
        map->Load(kName, u"test.mab");
        return map;
    }
    Ref<TestMap> MakeMap(int32_t width, int32_t height) const {
        return MakeMap({width, height, {{kGrass, 0}}});
    }

private:
    using Ints = Array<int32_t>;

    data::ModelCore& Add(const String& name, const Size& size, bool space, const Ints& starts = nullptr) {
        auto& cores = data::ModelCore::Data(kName);
        const auto record = New<TestModel>();
        // Taken before the core is added, so the first model gets 0 and each id equals its index.
        record->id_ = static_cast<int32_t>(cores.size());
        record->name_ = name;
        // One bit for each model, such as 128 for the shop with id 7. This has room for ids up to
        // 62 without touching the sign bit.
        record->flag_ = int64_t{1} << record->id_;
        record->pictures = pictures_;
        const auto rotation = starts.IsNull() ? nullptr : New<data::ChipRotation>();
        if (rotation) std::ranges::copy(starts, rotation->Frames.begin());
        cores.push_back(New<data::ModelCore>(kName, *record, record->id_ % 2, 0, Ints::Of({0}), size.Width,
                                             size.Height, space ? Ints::Of({-1}) : nullptr, rotation));
        // The second argument is the cost of a step and runs 1, 2, 3 by id: grass 1, floor 2, mat
        // 3, wall 1 and so on to the garden with 3.
        cores.back()->SetRoute(Ints::Of({0}), 1 + record->id_ % 3, 100 + record->id_);
        // Refers to the core, not to its slot in the list, so it still holds when later models
        // make the list grow.
        return *cores.back();
    }

    void AddModels() {
        teskel::ui::SebWriter set(kFrames);
        set.BeginLayer();
        // Keys on the first and the last frame, 0 and 39, make the layer span all kFrames frames.
        for (const int32_t frame : {0, kFrames - 1})
            set.Add({.FrameNo = frame, .TexId = 0, .W = 60, .H = 30});
        pictures_->seb = Array<Ref<teskel::ui::Seb>>::Of({New<teskel::ui::Seb>(set.ToByteArray())});

        Add(u"Grass", {1, 1}, false);
        Add(u"Floor", {1, 1}, true);
        Add(u"Mat", {1, 1}, true).SetEditor(0, Array<Ints>::Of({Ints::Of({4, 1}), Ints::Of({5, 3})}), 1);
        Add(u"Wall", {1, 1}, true);
        Add(u"Fence", {1, 1}, true);
        Add(u"Bench", {1, 1}, true).SetFlag(data::ModelFlags::Building, true);
        // A start frame for each of four directions, -1 where there is none: the counter has two,
        // 0 and 1, while the garden has four, ten frames apart.
        Add(u"Counter", {2, 1}, true, Ints::Of({-1, 0, 1, -1}));
        data::ModelCore& shop = Add(u"Shop", {3, 2}, false);
        shop.SetBuildInfo(5, false);
        shop.typeExtension_ = &TestExtension::Type();
        Add(u"Garden", {2, 3}, true, Ints::Of({0, 10, 20, 30}));
    }

    // Gives a frame set its places to stay and to wait, each kind in one group. Without places to
    // wait the queue forms outside.
    static void AddPlaces(data::FrameSet& set, std::vector<Point> stays, std::vector<Point> waits = {}) {
        set.Nodes.assign(2, {{}});
        for (const auto type : {data::NodeType::Usage, data::NodeType::Queue}) {
            // The type serves as the index, so Usage and Queue must be 0 and 1, the two entries
            // assigned above. Each list numbers its nodes from 0.
            auto& nodes = set.Nodes[static_cast<size_t>(type)][0];
            for (const Point& at : type == data::NodeType::Usage ? stays : waits)
                nodes.push_back({type, 0, static_cast<int32_t>(nodes.size()), at, Dir::UP});
        }
        set.Queue.emplace_back(0).Point =
            waits.empty() ? data::QueuePoints::Outside : data::QueuePoints::Node;
    }

    static std::map<int32_t, Ref<data::ChipStructure>> MakeStructures() {
        using data::RouteType;
        std::map<int32_t, Ref<data::ChipStructure>> all;
        // Sets up the structure of a model with one height for all its cells and returns its first
        // frame set for further changes.
        const auto make = [&](Id id, RouteType type, int32_t height) -> data::FrameSet& {
            const auto structure = all[id] = New<data::ChipStructure>(RefTo(&Model(id)), nullptr);
            structure->SetType(type);
            structure->Passing = id <= kMat;
            structure->UsageCapacity = -1;
            std::ranges::fill(structure->Frames[0].Height, height);
            return structure->Frames[0];
        };
        // Adds a frame set for the frames first to last. It starts as a copy of the model's first
        // set, so make has to come before it, and what the first set is given later does not reach
        // the copy.
        const auto another = [&](Id id, int32_t first, int32_t last) -> data::FrameSet& {
            data::FrameSet& set = all[id]->Frames.emplace_back(all[id]->Frames[0].Clone());
            set.Frame = {{first, last}};
            return set;
        };
        make(kGrass, RouteType::Move, 2);
        make(kFloor, RouteType::Move, 8);
        make(kMat, RouteType::None, 1).Groups[0][0] = Ints::Of({3});
        data::FrameSet& wall = make(kWall, RouteType::Custom, 0);
        another(kWall, 1, 1).Borders[0][0][0] = true;
        wall.Borders[1][0][1] = true;
        make(kFence, RouteType::Stop, 0);
        data::FrameSet& joined = another(kFence, 1, 3);
        joined.DeriveRoutes(RouteType::None);
        joined.Height[0][0] = 5;
        joined.Borders[0][1][0] = true;
        AddPlaces(make(kBench, RouteType::Move, 0), {{30, 15, 4}});
        AddPlaces(make(kCounter, RouteType::Move, 0), {{0, 0}, {30, 12}}, {{22, 20}, {10, 26}});

        data::FrameSet& shop = make(kShop, RouteType::Stop, 3);
        shop.Height[0][2] = 6;
        // Obstacles are kept in thirds of a cell, row first: row 4, column 7 is the middle of the
        // cell at x 2, y 1.
        shop.Obstacle[4][7] = true;
        // Borders belong to edges, so the grid is one larger each way than the 3 x 2 cells. The
        // first flag is the edge on the left of a cell and the second the one at its back: (0, 0)
        // gets both, (1, 1) neither, and (3, 0) only the first, which closes the right side.
        for (const auto [x, y] : CellsOf({0, 0, 4, 3}))
            shop.Borders[y][x] = {y < 2 && (x == 0 || x == 3), x < 3 && (y == 0 || y == 2)};
        for (const int32_t frame : {2, 7})
            shop.Objects.emplace_back(New<data::ChipObject>())->Frame = frame;

        data::FrameSet& garden = make(kGarden, RouteType::Move, 1);
        garden.Route[1][1].fill(RouteKind::Weak);
        garden.Route[3][2].fill(RouteKind::None);
        // One corner is higher than the rest, so the four directions of the garden can be told
        // apart.
        garden.Height[2][0] = 9;
        garden.Borders[3][2] = {true, true};
        return all;
    }

    const std::string files_;
    const Ref<teskel::ui::ResourceManager> pictures_ = New<teskel::ui::ResourceManager>();
};

}  // namespace tarnwick::velto::framework::map
