// Geometry, chips and what follows from them.
#include "base/java/lang/JString.h"
#include "framework/map/Door.h"
#include "framework/map/route/RouteGroup.h"
#include "tests/framework/map/MapFixture.h"

namespace tarnwick::velto::framework::map {
namespace {

using MapTest = MapFixture;
using testing::ElementsAre;

TEST(ViewModeTest, PointsFindTheirCellsAndSubCells) {
    const ViewMode iso = ViewMode::MakeIsometricView({64, 32}, 0), top = ViewMode::MakeTopView({64, 32});
    EXPECT_EQ(ViewMode::MakeIsometricView({64, 31}, 1).YStep, Point(-34, 17));
    // In the top view the centre is (2 + 0.5) * 64 and (3 + 0.5) * 32.
    EXPECT_EQ(top.GetCellCenter(2, 3), Point(160, 112));
    // One column to the right is 32 across and 16 down, and the centre of (0,0) is at (32,16). Ten
    // columns back give -320 + 32 and -160 + 16.
    EXPECT_EQ(iso.GetCellCenter(-10, 0), Point(-288, -144));
    // The range starts below zero on purpose: a division that cuts towards zero would put points
    // with negative coordinates into the wrong cell.
    for (const auto [x, y] : CellsOf({-12, -12, 30, 30})) {
        for (const ViewMode& view : {iso, top, ViewMode::MakeDiagonalView({64, 32}, 0, 48)}) {
            const Point middle = view.GetCellCenter(x, y);
            ASSERT_EQ(view.GetCellLocation(middle.X, middle.Y), Location(x, y));
        }
        // Adding 12 keeps the operand from being negative, since the remainder of a negative
        // number is negative or zero in C++.
        const Location sub((x + 12) % 3, (y + 12) % 3);
        ASSERT_EQ(iso.GetSubCell(iso.GetGridCenter({x, y}, sub), {x, y}), sub);
    }
    // The top view answers in whole cells even here, while the isometric one gives fractions: the
    // centre of a cell is at about 0.5.
    EXPECT_EQ(top.GetCellLocationF(100, 50), PointF(1, 1));
    EXPECT_NEAR(iso.GetCellLocationF(32, 16).X, 0.5f, 0.05f);
    EXPECT_EQ(ViewMode::MakeDiagonalView({64, 32}, 0, 0).GetCellLocation(500, 500), Location(0, 0));

    // GetDirect is the inverse of the table of offsets. No offset at all has no direction and
    // gives -1.
    for (int32_t dir = 0; dir < Dir::END; dir++)
        EXPECT_EQ(iso.GetDirect(Dir::ISOMETRIC_OFFSET[dir][0], Dir::ISOMETRIC_OFFSET[dir][1]), dir);
    EXPECT_EQ(iso.GetDirect(0, 0), -1);
}

TEST_F(MapTest, ARaisedCellInFrontTakesTheTouch) {
    // The point is in the lower left of (3,3), at (16,-12) from the centre of (3,4) and so outside
    // of that diamond. The floor raises (3,4) by 10, which leaves (16,-2), and that is inside.
    const Point low = map_->GetCellCenter(3, 3) + Point(-14, 3);
    EXPECT_EQ(map_->GetCellLocation(low, true), Location(3, 3));
    map_->BuildAtOnce(kFloor, 3, 4);
    EXPECT_EQ(map_->GetCellLocation(low, true), Location(3, 4));
    // GetCell goes by the flat grid and ignores heights.
    EXPECT_EQ(map_->GetCell(low), &Chip(3, 3));
    // Setting one cell makes the lot just that cell. (3,4) is now outside of it and no longer
    // takes the touch.
    map_->Lot().SetItem(0, 0, true);
    EXPECT_EQ(map_->GetCellLocation(low, true), Location(3, 3));
    EXPECT_EQ(map_->GetChip(-500, 0), nullptr);
    // One cell along an axis is 30 by 15 on the screen, about 33.54 long. Ten cells at speed 2
    // make 167.7, cut to 167.
    EXPECT_EQ(map_->GetMoveFrames(10, 2.0f), 167);
}

TEST_F(MapTest, TheViewRangeBecomesTheBorderOfTheWorld) {
    const auto world = New<component::WorldComponent>(u"world");
    world->Add(map_);
    // Twelve by twelve cells of 60 by 30 span 720 by 360. The leftmost cell is (0,11) at 11 * -30.
    EXPECT_EQ(map_->ViewRange(), Rect(-330, 0, 720, 360));
    // The margins are left, top, right and bottom: 100 on both sides widen 720 to 920, 50 above
    // and below make 460. The world the map was added to follows at once.
    map_->SetViewRange(map_->Lot(), {100, 50, 100, 50});
    EXPECT_EQ(map_->ViewRange(), Rect(-430, -50, 920, 460));
    EXPECT_EQ(world->GetBorder().left, -430);

    // This is the right tip of the last cell of the 2 by 1 area, so a few pixels decide between a
    // hit and a miss. An area without width is never hit.
    const Point right = map_->GetCellPosition(4, 2) + Point(60, 15);
    EXPECT_TRUE(map_->CheckCellTouch(3, 2, 2, 1, right.X - 4, right.Y - 1));
    EXPECT_FALSE(map_->CheckCellTouch(3, 2, 2, 1, right.X + 2, right.Y - 1));
    EXPECT_FALSE(map_->CheckCellTouch(3, 2, 0, 1, right.X, right.Y));
}

TEST_F(MapTest, AChipIsItsBuildingOrItsTopLayer) {
    VfMapChip& chip = Chip(3, 4);
    chip.PopLayer();
    chip.PopLayer();
    EXPECT_EQ(chip.ToString(), u"(3,4) [-1]");
    chip.SetModelId(kGrass, 0);
    chip.PushLayer(kFloor, 2);
    EXPECT_EQ(chip.ToString(), u"(3,4) [1]Floor");
    Raise(kCounter, 4, 4);
    using Pair = std::array<int32_t, 2>;
    // The list goes from the top down, with the building before the layers.
    EXPECT_THAT(chip.GetOverlapChips(), ElementsAre(Pair{kCounter, 0}, Pair{kFloor, 2}, Pair{kGrass, 0}));
    EXPECT_FALSE(chip.GetObstacle());
    Raise(kShop, 3, 4);
    // The shop, unlike the counter, hides the layers under it from the list. Of the nine parts of
    // the cell it blocks only the middle one.
    EXPECT_THAT(chip.GetOverlapChips(), ElementsAre(Pair{kShop, 0}));
    EXPECT_EQ(chip.GetObstacle(), (VfMapChip::Obstacles{{{}, {false, true, false}, {}}}));

    EXPECT_EQ(chip.GetSurfaceColor(0x646464), -1);
    chip.SetSurfaceColor({200, 100, 0});
    // The given colour is added to the chip's own, channel by channel and up to 255: 200 + 100
    // becomes 255, 100 + 100 is C8 and 0 + 100 is 64.
    EXPECT_EQ(chip.GetSurfaceColor(0x646464), static_cast<int32_t>(0xFFFFC864));

    // A chip holds at most 127 layers; one more is refused.
    while (chip.Length() < 127)
        chip.PushLayer(kFloor, 0);
    EXPECT_THROW(chip.PushLayer(kFloor, 0), InvalidOperationException);
}

TEST_F(MapTest, HeightsAddUpDownToWhatIsSolid) {
    map_->BuildAtOnce(kFloor, 5, 5);
    EXPECT_EQ(Chip(5, 5).GetFloorHeight(), 10);
    EXPECT_EQ(Chip(5, 5).GetGroundHeight(), 8);
    Raise(kGarden, 6, 5);
    // The garden is laid over the floor and adds its 9 to both heights, 10 + 9 and 8 + 9.
    EXPECT_EQ(Chip(5, 5).GetFloorHeight(), 19);
    EXPECT_EQ(Chip(5, 5).GetGroundHeight(), 17);
    Raise(kShop, 5, 6);
    // The shop is solid, so the sum stops at it and neither the garden nor the floor counts.
    EXPECT_EQ(Chip(5, 5).GetFloorHeight(), 6);
    EXPECT_EQ(Chip(5, 5).GetGroundHeight(), 0);
}

TEST_F(MapTest, AStepCostsWhatBothCellsSay) {
    const auto way = [&](int32_t x, int32_t y, int32_t dir) {
        const auto& cost = Chip(x, y).Neighbor()[dir];
        // The order is open or not, the cost that applies, the cost when closed and the cost when
        // open. For a closed way within the map the cost that applies equals the one when closed.
        return std::array<int32_t, 4>{cost.OK(), cost.Cost, cost.ProhibitCost, cost.PermitCost};
    };
    // A step off the map is closed and has a fixed cost of 1000.
    EXPECT_THAT(way(0, 0, Dir::LEFT), ElementsAre(0, 1000, 0, 0));
    map_->BuildAtOnce(kFloor, 1, 0);
    EXPECT_THAT(way(0, 0, Dir::RIGHT), ElementsAre(1, 2, 101, 1));
    map_->BuildAtOnce(kWall, 0, 1);
    EXPECT_THAT(way(0, 0, Dir::DOWN), ElementsAre(0, 103, 103, 1));
    Raise(kShop, 6, 6);
    // The shop covers columns 4 to 6. The steps go into it from the side, which is closed, then on
    // inside it, then out of it.
    EXPECT_THAT(way(3, 6, Dir::RIGHT), ElementsAre(0, 107, 107, 1));
    EXPECT_THAT(way(4, 6, Dir::RIGHT), ElementsAre(1, 20, 107, 2));
    EXPECT_THAT(way(4, 6, Dir::LEFT), ElementsAre(1, 2, 107, 2));
    // While the shop is under construction, even the way out is closed.
    Raise(kShop, 6, 6, 0, false);
    EXPECT_THAT(way(4, 6, Dir::LEFT), ElementsAre(0, 107, 107, 2));

    map_->BuildAtOnce(kMat, 9, 9);
    EXPECT_THAT(way(8, 9, Dir::RIGHT), ElementsAre(1, 1, 102, 1));
    // The mat lets only certain groups in, here the one with bit 3. A route without a group isn't
    // held back.
    EXPECT_TRUE(Chip(8, 9).CheckRoute(Dir::RIGHT, route::RouteGroup::FromInt(1 << 3)));
    EXPECT_FALSE(Chip(8, 9).CheckRoute(Dir::RIGHT, route::RouteGroup::FromInt(1)));
    EXPECT_TRUE(Chip(8, 9).CheckRoute(Dir::RIGHT, route::RouteGroup()));
}

TEST_F(MapTest, WallsAndDepths) {
    EXPECT_EQ(Chip(3, 4).GetDepth(DepthLayer::Under), -2);
    EXPECT_EQ(Chip(3, 4).GetDepth(DepthLayer::Top), 110);
    const PointF middle = map_->GetCellCenter(3, 4);
    EXPECT_EQ(map_->GetDepthPosition(middle), 105);
    EXPECT_EQ(map_->GetDepthPosition(middle, 40), 105);
    map_->BuildAtOnce(kWall, 3, 4);
    // A wall belongs to the edge between two cells: built at (3,4), it is also the upper border of
    // (3,5). Taking it down has to clear the edge again.
    EXPECT_TRUE(Chip(3, 5).GetBorder(Dir::UP));
    // Before the wall was built the height of 40 made no difference; with the wall the same point
    // gets a smaller depth.
    EXPECT_EQ(map_->GetDepthPosition(middle, 40), 94);
    map_->Destruct(Chip(3, 4));
    EXPECT_FALSE(Chip(3, 4).GetBorder(Dir::DOWN));

    Raise(kCounter, 5, 5);
    // Both cells of the counter share the first number, that of its left cell. The second grows by
    // 14 with each column, from 128 to 142.
    EXPECT_EQ(Chip(4, 5).Depth, (VfMapChip::DepthInfo{128, 128}));
    EXPECT_EQ(Chip(5, 5).Depth, (VfMapChip::DepthInfo{128, 142}));

    // The depths can also be computed for loose chips that aren't on the map, and follow the same
    // step: 2 and 2 + 14.
    Grid<Ref<VfMapChip>> sample(2, 1);
    for (int32_t x = 0; x < 2; x++)
        (sample[0][x] = New<VfMapChip>())->Init(*map_, 0, x, 0);
    sample[0][1]->PushLayer(kCounter, 0);
    VfMap::UpdateDepthMap(*map_, sample);
    EXPECT_EQ(sample[0][1]->Depth, (VfMapChip::DepthInfo{2, 16}));
}

TEST_F(MapTest, TheLotIsEverythingUntilACellIsSet) {
    MapLot& lot = map_->Lot();
    // A cell off the map is ignored, so the lot still counts as not set and covers everything.
    lot.SetItem(-1, 3, true);
    EXPECT_TRUE(lot.Item(11, 11));
    EXPECT_FALSE(lot.Item(12, 0));
    EXPECT_EQ(lot.Range(), Rect(0, 0, 12, 12));
    lot.SetItem(5, 7, true);
    lot.SetItem(2, 9, true);
    // The range also grows for a cell that is set to false: columns 2 to 10 and rows 7 to 9.
    lot.SetItem(10, 7, false);
    EXPECT_EQ(lot.Range(), Rect(2, 7, 9, 3));
    EXPECT_FALSE(lot.Item(11, 11));

    java::io::ByteArrayOutputStream out;
    lot.Serialize(out);
    const Bytes saved = out.ToByteArray();
    constexpr int32_t kWidthAt = 17;  // a width so large that the right edge wraps round
    std::ranges::copy(std::array{0x7F, 0xFF, 0xFF, 0xFF}, saved.begin() + kWidthAt);
    java::io::ByteArrayInputStream in(saved);
    EXPECT_THROW(lot.Deserialize(in, {12, 12}), IOException);
}

TEST_F(MapTest, DoorsAreAddedOnceAndGoWithTheirBuilding) {
    const auto shop = Raise(kShop, 5, 5);
    EXPECT_EQ(map_->AddDoor(shop, {0, 0}, {10, 0}, 4, nullptr), 0);
    // The same door added again gives the index of the first one instead of a second door.
    EXPECT_EQ(map_->AddDoor(shop, {0, 0}, {10, 0}, 4, nullptr), 0);
    // A door needs two different ends, since its area is spread out from the line between them.
    EXPECT_THROW(map_->AddDoor(shop, {1, 1}, {1, 1}, 4, nullptr), ArgumentException);
    EXPECT_EQ(map_->AddDoor(nullptr, {0, 0}, {2, 0}, 1, u""), 1);
    const auto door = map_->GetDoor(0);
    // The line from (0,0) to (10,0) is widened by half of the width 4 to each side.
    EXPECT_THAT(door->area_, ElementsAre(PointF(0, -2), PointF(0, 2), PointF(10, 2), PointF(10, -2)));
    EXPECT_EQ(door->radius_, 15);
    EXPECT_EQ(map_->GetDoor(1)->radius_, 10);
    // Moving the shop disposes of its door. The door that was added without a building stays.
    map_->Replace(5, 5, 6, 6, -1);
    EXPECT_TRUE(door->IsDispose);
    EXPECT_EQ(map_->GetDoorsNum(), 1);
}

TEST_F(MapTest, TheTopLayersOfAFileBecomeBuildingsAndFencesJoin) {
    Grid<data::MapWriter::Stack> cells(4, 3, {{kGrass, 0}});
    cells[1][2] = {{kShop, 0}};
    cells[2][0] = {{kFloor, 0}, {kBench, 0}};
    cells[0][3] = cells[1][3] = {{kFence, 0}, {kGrass, 0}};
    map_ = folder_.MakeMap(cells);
    ASSERT_EQ(map_->GetBuildings().size(), 1u);
    // The file names the shop at (2,1), its right bottom cell, and the shop covers (0,0) from
    // there.
    EXPECT_EQ(Chip(0, 0).Building()->ToString(), u"(2,1) [7]Shop");
    EXPECT_FALSE(Chip(0, 0).IsConstructing());
    // The file gave this cell nothing but the shop, so the ground was laid under it.
    EXPECT_EQ(Chip(2, 1).Item(0).ModelId(), kGrass);
    EXPECT_EQ(Chip(3, 0).Frame(), 3);  // beyond the edge everything joins
    EXPECT_EQ(Chip(3, 1).Frame(), 1);
    EXPECT_TRUE(map_->IsSetuped() && !map_->IsLoading() && !map_->IsUpdating());

    EXPECT_THROW(map_->Load(TestFolder::kName, u"none.mab"), IOException);
    folder_.Write("test.mab", Bytes::Of({0, 0, 0, 4}));
    EXPECT_THROW(map_->Load(TestFolder::kName, u"test.mab"), Exception);
    // A load that fails halfway must take back both states, or the map would stay locked in its
    // update.
    EXPECT_FALSE(map_->IsLoading() || map_->IsUpdating());
}

TEST_F(MapTest, TextTablesHaveFourLevels) {
    const auto read = [&](std::string_view text) {
        folder_.Write("test.mab", Bytes::Of({reinterpret_cast<const uint8_t*>(text.data()), text.size()}));
        return VfMap::LoadText(TestFolder::kName, u"test.mab");
    };
    // Lines, then @, then &, then commas divide the text. The second part of the second group is
    // "-1, 0,9": the space is skipped and only the first two numbers are kept.
    const auto table = read("1,2&3,4@5,6&-1, 0,9\r\n7,8");
    EXPECT_EQ(table.Length(), 2);
    EXPECT_THAT(table[0][1][1].Span(), testing::ElementsAreArray({-1, 0}));
    // A line break at the end starts an empty line, which is as wrong as a single number or a
    // letter.
    for (const char* text : {"1,2\n", "1", "1,x"})
        EXPECT_THROW(read(text), Exception) << text;
}

}  // namespace
}  // namespace tarnwick::velto::framework::map
