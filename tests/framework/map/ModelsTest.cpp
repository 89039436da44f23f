// What a map folder knows of its models: directions, structures, merge sets, chip objects and cuts.
#include "base/teskel/util/codec/Base64.h"
#include "base/teskel/util/pack/JarInflater.h"
#include "framework/map/data/RenderContents.h"
#include "tests/framework/map/MapFixture.h"

namespace tarnwick::velto::framework::map::data {
namespace {

using testing::ElementsAre;
using Task = ChipObject::Task;
using Sides = FrameSet::Sides;
using Ints = Array<int32_t>;
using ModelsTest = MapFixture;
constexpr RouteKind kStop = RouteKind::Stop, kMove = RouteKind::Move, kHarf = RouteKind::Harf,
                    kNone = RouteKind::None;

TEST(ChipRotationTest, FramesBelongToTheNearestStartBelowThem) {
    ChipRotation rotation;
    // The start nearest below 25 is 20, which is direction 2. A start of -1 means that the model
    // lacks that direction, and a frame below the first start has none.
    for (const auto& [starts, frame, dir] : {std::tuple(std::array{0, 10, 20, 30}, 25, 2),
                                             {{-1, 10, -1, -1}, 5, 0},
                                             {{10, 20, 30, 40}, 5, -1}}) {
        rotation.Frames = starts;
        EXPECT_EQ(rotation.DirectionOf(frame), dir);
    }
    rotation.Frames = {-1, 8, 4, -1};
    // Without a frame the direction with the lowest start is taken, 4 at index 2. For frame 9 it
    // is 8 at index 1.
    EXPECT_EQ(rotation.Base(-1), 2);
    EXPECT_EQ(rotation.Base(9), 1);

    rotation.Frames = {0, -1, 4, -1};
    EXPECT_THAT(teskel::util::Base64::Decode(rotation.Pack()).Span(),
                testing::ElementsAreArray({0, 0, 255, 255, 0, 4, 255, 255, 255, 0}));
    ChipRotation read;
    // A value other than -1 is set first, to show that UnPack overwrites it.
    read.Priority = 3;
    read.UnPack(rotation.Pack());
    EXPECT_EQ(read.Frames, rotation.Frames);
    EXPECT_EQ(read.Priority, -1);
}

TEST_F(ModelsTest, TurnedFramesSwapTheSizeAndTheirSetsHaveIt) {
    // Mirroring swaps the sides of the shop. The garden and the counter have frames of their own
    // for a turned model, and there 10012 and 10001 keep the size of 12 and 1 instead of swapping
    // it once more.
    for (const auto& [model, frame, size] : {std::tuple(kShop, 10003, Size(2, 3)),
                                             {kGarden, 12, {3, 2}},
                                             {kGarden, 21, {2, 3}},
                                             {kGarden, 10012, {3, 2}},
                                             {kCounter, 1, {1, 2}},
                                             {kCounter, 10001, {1, 2}},
                                             {kCounter, 0, {2, 1}}}) {
        EXPECT_EQ(Model(model).GetSize(frame), size) << frame;
        // The size and the frame set must agree, since a set is read cell by cell over the size of
        // the model.
        EXPECT_EQ(Model(model).GetFrameSet(frame)->Cells(), size) << frame;
    }
    EXPECT_EQ(Model(kGarden).GetFrameSet(10)->Height[0][0], 9);
    // The place where the model is used turns along with it, both its position and the way it
    // faces.
    EXPECT_EQ(Model(kCounter).GetUsageNode(1, 0, 0)->Pos, Point(60, 0));
    EXPECT_EQ(Model(kCounter).GetUsageNode(1, 0, 0)->Dir, Dir::LEFT);
}

TEST_F(ModelsTest, SpaceAndNodesAreAnsweredByFrame) {
    ModelCore& core = Model(kBench);
    // Only frame 3 is listed as space. Its mirrored form 10003 counts as the same frame, while -1
    // and 999 are simply no space.
    const auto listed =
        New<ModelCore>(core.folder_, core.ChipModel(), 0, 0, nullptr, 1, 1, Ints::Of({3}), nullptr);
    for (const auto& [frame, space] :
         {std::pair(3, true), {10003, true}, {2, false}, {-1, false}, {999, false}})
        EXPECT_EQ(listed->CheckSpace(frame), space);
    // Making a core also registers it under its model, in place of the earlier one.
    EXPECT_EQ(ModelCore::GetCore(core.ChipModel()), listed);
    // With -1 in place of 0 and no list, a frame needn't be named to be space.
    EXPECT_TRUE(New<ModelCore>(core.folder_, core.ChipModel(), 0, -1, nullptr, 1, 1, nullptr, nullptr)
                    ->CheckSpace(7));

    ModelCore& counter = Model(kCounter);
    EXPECT_EQ(counter.GetUsageCapacity(0, 0), 2);
    // The capacity follows from the nodes unless the structure sets a lower limit.
    counter.Structure()->UsageCapacity = 1;
    EXPECT_EQ(counter.GetUsageCapacity(0, 0), 1);
    EXPECT_EQ(counter.GetQueueNodeNum(0, 0), 2);
    EXPECT_EQ(counter.GetUsageNodes(0, 1), nullptr);
    // Two nodes have the indices 0 and 1. Asking beyond them, or for a usage that doesn't exist,
    // gives null and doesn't throw.
    EXPECT_EQ(counter.GetQueueNode(0, 0, 2), nullptr);

    ModelCore::UpdateMergeables();
    EXPECT_TRUE(Model(kFence).isMergeable_);
    EXPECT_FALSE(counter.isMergeable_);
}

TEST(FrameSetTest, RoutesFollowFromTheTypeAndTurnWithTheModel) {
    // The routes have a ring of one cell around the model: [1][1] and [1][2] are the two cells of
    // the 2 by 1 set, and row 0 lies outside.
    FrameSet set(nullptr, {2, 1});
    set.DeriveRoutes(RouteType::Stop);
    EXPECT_EQ(set.Route[1][1], (Sides{kMove, kHarf, kMove, kMove}));
    EXPECT_EQ(set.Route[1][2], (Sides{kMove, kMove, kMove, kHarf}));
    EXPECT_EQ(set.Route[0][1], (Sides{kStop, kStop, kNone, kStop}));
    EXPECT_EQ(set.Route[0][0], (Sides{kStop, kStop, kStop, kStop}));
    EXPECT_EQ(set.GetMoveRouteNum(), 8);
    set.Borders[0][2] = {true, false};
    set.Objects = {New<ChipObject>()};

    // Flipping swaps rows with columns, so the border at [0][2] goes to [2][0] with its two walls
    // exchanged, and flipping twice restores the routes. Turning by -3 is the same as one quarter
    // forward. The objects are kept by a flip and dropped by a turn.
    const FrameSet flipped = set.MakeFlip(), turned = set.MakeRotate(-3);
    EXPECT_EQ(flipped.Route[1][1], (Sides{kMove, kMove, kHarf, kMove}));
    EXPECT_EQ(flipped.Borders[2][0], (FrameSet::Walls{false, true}));
    EXPECT_EQ(flipped.MakeFlip().Route, set.Route);
    EXPECT_EQ(flipped.Objects.size(), 1u);
    EXPECT_EQ(turned.Route[2][1], (Sides{kHarf, kMove, kMove, kMove}));
    EXPECT_TRUE(turned.Objects.empty());
}

TEST_F(ModelsTest, TheLowestSetFromTheSecondOnServesAFrame) {
    ChipStructure& structure = *Model(kGarden).Structure();
    // The first set covers the frames 0 to 99 but serves only when no later one does.
    structure.Frames[0].Frame = {{0, 99}};
    for (const FrameSet::Range range : {FrameSet::Range{0, 9}, {0, 4}, {10005, 10005}, {11, 12}}) {
        FrameSet& set = structure.Frames.emplace_back(&structure, Size(2, 3));
        set.Frame = {range};
        // The heights are filled with the end of the range, so a result shows which set it came
        // from. The reference is used only within this round, as the next emplace_back may move
        // the sets.
        std::ranges::fill(set.Height, range[1]);
    }
    // Both {0, 9} and {0, 4} contain frame 2, and the earlier one is taken.
    EXPECT_EQ(structure.GetFrameSet(2), &structure.Frames[1]);
    EXPECT_EQ(structure.GetFrameSet(10005), &structure.Frames[3]);
    // Each stored set has its own turned ones, whichever is asked for first.
    EXPECT_EQ(structure.GetFrameSet(10)->Height[1][1], 1);
    // Frame 10 is in none of the later ranges and falls back to the first set. Frame 11 is in {11,
    // 12}, so it gets the turned form of that set.
    EXPECT_EQ(structure.GetFrameSet(11)->Height[1][1], 12);
}

TEST_F(ModelsTest, AStructureOfAnotherSizeKeepsOnlyItsPlaces) {
    const auto small = New<ChipStructure>(RefTo(&Model(kBench)), nullptr);
    small->SetType(RouteType::Move);
    small->Frames[0].Height[0][0] = 7;
    // The ids are 0 and 2, which leaves a gap at 1.
    small->Frames[0].Nodes = {{{{.Id = 0}, {.Id = 2, .Pos{1, 2}}}}, {}};
    // The structure was made for the bench but is stored for the counter, and a second time for
    // 77, a number that must not disturb the loading.
    folder_.Write("chip.sys", MapWriter::Structures({{kCounter, small}, {77, small}}));
    JarInflater archive = MapFolder::OpenArchive(TestFolder::kName);
    map_ = nullptr;
    ChipStructure::LoadAll(TestFolder::kName, archive);

    const FrameSet& set = *Model(kCounter).GetFrameSet(0);
    // The sizes differ, so the height of 7 isn't taken over. The routes are derived anew from the
    // type Move for the counter's own two cells.
    EXPECT_EQ(set.Height, Grid<int32_t>(2, 1));
    EXPECT_EQ(set.Route[1][2][Dir::RIGHT], kMove);
    // Nodes are put at the index of their id. The gap at 1 is filled with a default node, whose id
    // is 0, and the node with id 2 comes third.
    EXPECT_THAT(set.UsageNodes()[0], ElementsAre(testing::_, testing::Field(&ChipNode::Id, 0),
                                                 testing::Field(&ChipNode::Pos, Point(1, 2))));
    // Models that the file doesn't name have no routes and no places.
    EXPECT_EQ(Model(kGrass).GetFrameSet(0)->GetMoveRouteNum(), 0);
    EXPECT_TRUE(Model(kGrass).GetFrameSet(0)->Nodes.empty());
}

TEST_F(ModelsTest, TheFullestPatternThatCanBeDrawnWins) {
    EXPECT_EQ(MergeChipSet::GetKeyFromId(48), 7399);
    EXPECT_EQ(MergeChipSet::GetKeyFromId(26), 6338);
    EXPECT_EQ(MergeChipSet::GetIdFromKey(7398), 45);
    EXPECT_EQ(MergeChipSet::GetIdFromKey(0), -1);

    const auto frameAmong = [&](std::array<std::array<int32_t, 3>, 3> around) {
        return map_->GetMerge(kFence, around);
    };
    constexpr int32_t F = kFence;
    // The rows of the argument are the cells above, beside and below. There are fences above, to
    // the left and below, but the fullest pattern with a frame joins only above and below. A fence
    // on the left alone matches no more than the plain frame 0.
    EXPECT_EQ(frameAmong({{{0, F, 0}, {F, 0, 0}, {0, F, 0}}}), 3);
    EXPECT_EQ(frameAmong({{{0, F, 0}}}), 1);
    EXPECT_EQ(frameAmong({{{}, {F, 0, 0}}}), 0);
    // A model without a merge set has no merged frame.
    EXPECT_EQ(map_->GetMerge(kWall, {}), -1);

    MergeChipSet& fence = *MergeChipSet::Data(TestFolder::kName)[0];
    // The pattern for above and below now points to a frame that the model lacks. GetMerge passes
    // over it and takes the next best, the one for above alone.
    fence.frames_[13] = TestFolder::kFrames;
    EXPECT_EQ(frameAmong({{{0, F, 0}, {}, {0, F, 0}}}), 1);
    fence.modelIds_.push_back(500);
    // ErrorCheck drops the model that isn't known and turns the frame that can't be drawn into -1.
    fence.ErrorCheck();
    EXPECT_THAT(fence.modelIds_, ElementsAre(F));
    EXPECT_EQ(fence.frames_[13], -1);
    // Without a first frame the set gives nothing, even though there is a fence above.
    fence.frames_[0] = -1;
    EXPECT_EQ(frameAmong({{{0, F, 0}}}), -1);
}

TEST_F(ModelsTest, TasksRunUpToTheFirstThatTakesTime) {
    const auto shop = Raise(kShop, 5, 5);
    ChipObject &door = *shop->Objects()[0], &sign = *shop->Objects()[1];
    // The tasks are queued on the door, and the value is read after each update until the queue is
    // empty. It is passed by reference so that changes are seen, and the limit of 9 ends the loop
    // if a task never finishes.
    const auto watch = [&](std::vector<Task> tasks, const int32_t& value) {
        std::ranges::for_each(tasks, [&](const Task& task) { door.AddTask(task); });
        std::vector<int32_t> seen;
        while (door.GetTaskCount() > 0 && seen.size() < 9) {
            shop->Update();
            seen.push_back(value);
        }
        return seen;
    };
    // The first update sets the frame and begins to wait, the second ends the waiting, and the
    // third sets the next frame.
    EXPECT_THAT(watch({Task::SetFrame(3), Task::Wait(2), Task::SetFrame(4)}, door.Frame),
                ElementsAre(3, 3, 4));
    // The first value is still the start; each of the four steps then takes a quarter of 255, cut
    // to whole numbers: 191.25, 127.5, 63.75, 0.
    EXPECT_THAT(watch({Task::SetAlpha(0, 4)}, door.Alpha), ElementsAre(255, 191, 127, 63, 0));
    // A task of the door can act on another object of the same building, here the sign at index 1.
    // From 255 to 55 in two steps passes 155.
    EXPECT_THAT(watch({Task::SetObjectAlpha(1, 55, 2)}, sign.Alpha), ElementsAre(255, 155, 55));
    // None of these takes time, not even the unknown task 99 or a wait of 0, so one update runs
    // them all.
    EXPECT_THAT(watch({Task::SetParameter(u"open", 1), Task::ObjectReset(1), Task({99}), Task::Wait(0),
                       Task::SetObjectFrame(1, 9)},
                      sign.Frame),
                ElementsAre(9));
    EXPECT_EQ(sign.Alpha, 255);
    EXPECT_EQ(shop->GetParameter(u"open", 0), 1);
    EXPECT_THAT(watch({Task::ResetAll(), Task::SetFrame(30)}, door.Frame), ElementsAre(2));
    // ResetAll also clears the parameters of the building, so the default passed here comes back.
    EXPECT_EQ(shop->GetParameter(u"open", 0), 0);
    // The shop has only the objects 0 and 1.
    EXPECT_THROW(watch({Task::SetObjectShow(2, false)}, door.Frame), IndexOutOfRangeException);
    EXPECT_NO_THROW(shop->Update()) << "a task that fails does so only once";

    sign.Play = true;
    sign.Frame = 20;
    EXPECT_EQ(sign.PlayFrame(), 7);
    sign.PlayEnd = 3;
    EXPECT_EQ(sign.PlayFrame(), 20);
}

TEST(CutTest, ALargeModelFallsIntoStripsAlongItsEdges) {
    const TemporaryFolder assets;
    const TestFolder folder(assets.Path(), {.ChipSize{64, 32}, .IgnoreDepth = -999});
    const auto map = folder.MakeMap(2, 2);
    const auto pieces = [&](int32_t model, int32_t frame, bool front) {
        std::vector<std::array<int32_t, 3>> all;
        // Each piece is reduced to its left edge, its right edge and its depth.
        for (const auto& piece : folder.Model(model).GetRenderContents(*map, frame, front)->Elements)
            all.push_back({piece.ClipX, piece.ClipX + piece.ClipW, piece.Depth});
        return all;
    };
    using Piece = std::array<int32_t, 3>;
    // The inner cut is where the depth changes. The outer edges go 1000 beyond the cells, -32 -
    // 1000 and 64 + 1000, so that a picture wider than its cells isn't clipped.
    EXPECT_THAT(pieces(TestFolder::kCounter, 0, true), ElementsAre(Piece{-1032, 0, -8}, Piece{0, 1064, 8}));
    EXPECT_THAT(pieces(TestFolder::kCounter, 0, false),
                ElementsAre(Piece{-1032, 32, -8}, Piece{32, 1064, 8}));
    // Mirrored, the second cell lies to the upper right. The cells now span 0 to 96, and the
    // nearer strip with depth 8 is the left one.
    EXPECT_THAT(pieces(TestFolder::kCounter, 10000, false),
                ElementsAre(Piece{-1000, 32, 8}, Piece{32, 1096, -8}));
    // There is one strip for each cell along the two front edges, with the corner cell shared: 3 +
    // 2 - 1. For the counter that makes 2 + 1 - 1.
    EXPECT_EQ(pieces(TestFolder::kShop, 0, false).size(), 4u);
    EXPECT_THAT(folder.Model(TestFolder::kCounter).GetRenderDepth(*map, 0, false)->Cells(),
                testing::ElementsAreArray({std::array{-8, -8}, {-8, 8}}));

    // The floor isn't cut: it is a single piece with an empty clip and one depth.
    EXPECT_THAT(pieces(TestFolder::kFloor, 0, false), ElementsAre(Piece{0, 0, 16}));
    folder.Model(TestFolder::kWall).SetFlag(ModelFlags::Closed | ModelFlags::Underlayer, true);
    // With both flags set the depth is lowered by 100, from 31 to -69, which puts the model behind
    // things at the usual depths.
    EXPECT_THAT(pieces(TestFolder::kWall, 0, false), ElementsAre(Piece{0, 0, 31 - 100}));
    EXPECT_THROW(pieces(TestFolder::kWall, TestFolder::kFrames, false), IndexOutOfRangeException);
}

}  // namespace
}  // namespace tarnwick::velto::framework::map::data
