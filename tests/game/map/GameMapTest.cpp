// The first map, its land and walls, its light, and its block in a save.
#include "game/map/GameMap.h"

#include "game/S.h"
#include "game/game/Human.h"
#include "game/ui/HotelTime.h"
#include "tests/game/map/MapFixture.h"

namespace tarnwick::map {
namespace {

using GameMapTest = MapFixture;

TEST_F(GameMapTest, TheFirstMapHasAllThatTheOpeningNeeds) {
    EXPECT_EQ(airport().Lot().Range(), Rect(20, 22, 24, 18));
    EXPECT_EQ(airport().initialLandSpace_, Size(20, 22));
    EXPECT_EQ(airport().GetModelNum(ChipModel::ID_SPOT), 0);
    EXPECT_THAT(airport().entranceGatePoints_, ElementsAre(Location(31, 39)));
    EXPECT_EQ(airport().ModelAt(0, 41), ChipModel::ID_SIDEWAY);  // the marker is gone

    // Passengers come only by a route that has a gate at its side; the ferry's guests need the other two.
    const auto& walks = airport().entryPoints_[GameMap::kOnFoot];
    const auto some = [&](auto fits) { return std::ranges::any_of(walks, fits); };
    EXPECT_EQ(walks.size(), 6u);
    EXPECT_TRUE(some([](const auto& walk) { return walk->gateIsSide_ == std::vector{true}; }));
    EXPECT_TRUE(some([](const auto& walk) { return walk->exitData_->loc_.Xi == 0; }));
    EXPECT_TRUE(some([](const auto& walk) {
        return walk->exitData_->loc_.Yi == airport().Height() - 1 && !walk->CheckRoutePort();
    }));
    for (const auto& walk : walks) {
        EXPECT_TRUE(CanWalk(walk->enter_, walk->exit_));
        EXPECT_TRUE(CanWalk(walk->enter_, {30, 35}));
        if (walk->gateIsSide_ != std::vector{true}) continue;
        // Just the columns count toward the gate, 33 for each: a walk that enters at x = 0 gets 30
        // * 33 = 990.
        EXPECT_EQ(walk->gateDist_[0], (30 - walk->enter_.Xi) * 33);
    }

    const auto& drives = airport().entryPoints_[GameMap::kByRoad];
    ASSERT_EQ(drives.size(), 2u);
    EXPECT_EQ(drives[0]->gates_, airport().gates_);
    EXPECT_TRUE(drives[1]->gates_.empty());
    EXPECT_EQ(drives[0]->GetEnterPosition(nullptr), airport().GetCellCenter(0, 44) + Point(15, -7));
    EXPECT_EQ(drives[1]->GetExitPosition(nullptr), airport().GetCellCenter(0, 45) + Point(-15, 7));
    for (const auto& drive : drives)
        EXPECT_TRUE(Leads(ChipModel::RouteGroups::Road, drive->enter_, drive->exit_));
}

TEST_F(GameMapTest, ClearedWildernessBecomesLand) {
    // The first strip widens the land to the columns 18 to 43, and the second then covers its
    // whole upper side, so the land is a full rectangle after either.
    for (const Rect& strip : {Rect(18, 22, 2, 18), Rect(18, 14, 26, 8)}) {
        const GameMap::Batch batch(airport());
        for (const auto [x, y] : CellsOf(strip)) {
            MapChip& chip = airport().GetMapchip(x, y);
            if (!chip.Check(ChipModel::FLAG_LOWEST)) airport().Destruct(chip);
            EXPECT_EQ(chip.ModelId(), ChipModel::ID_GRASS);
        }
    }
    EXPECT_EQ(airport().Lot().Range(), Rect(18, 14, 26, 26));
    EXPECT_EQ(airport().GetLandSpace(), Size(18, 14));
}

TEST_F(GameMapTest, WallsFollowTheFloor) {
    // Taken before the flowers are placed: the wall removes them for good, so the land must match
    // this survey once the floors are gone.
    const auto before = Survey(airport());
    const auto flowers = Place(kFlowerBox, 39, 33);
    Place(ChipModel::ID_FLOOR, 40, 33);
    EXPECT_TRUE(flowers->IsDisposed());
    // Row by row around the floor at -1: the corners are 5, 7, 6 and 4, the upper and lower sides
    // 0 and 2, the left and right ones 1 and 3.
    EXPECT_THAT(FramesOf(ChipModel::ID_WALL, {39, 32, 3, 3}), ElementsAre(5, 0, 7, 1, -1, 3, 6, 2, 4));
    EXPECT_FALSE(CanWalk({42, 33}, {40, 33}));

    // A gap of one cell becomes a flower bed, and the wall runs straight past it.
    Place(ChipModel::ID_FLOOR, 40, 35);
    EXPECT_THAT(FramesOf(ChipModel::ID_WALL, {39, 34, 3, 1}), ElementsAre(1, 12, 17));
    // An inner corner takes the place of a side and a post.
    Place(ChipModel::ID_FLOOR, 36, 38);
    EXPECT_THAT(FramesOf(ChipModel::ID_WALL, {36, 37, 2, 3}), ElementsAre(9, 7, -1, 3, 2, 4));
    ExpectAsIfLoaded();

    for (const Location& floor : {Location(40, 33), Location(40, 35), Location(36, 38)})
        Remove(floor.Xi, floor.Yi);
    ExpectSame(Survey(airport()), before);
}

TEST_F(GameMapTest, WhatIsRareGoesIntoStockWhenAWallNeedsItsPlace) {
    const auto tower = Place(ChipModel::ID_CONTROL_TOWER, 40, 33);
    tower->number_ = 2;
    tower->name_ = u"Lookout";
    // The wall around this floor needs the tower's cell at x = 40. Unlike the flower box, the
    // tower isn't lost: it leaves the map and waits in its model's stock under the name it was
    // given.
    Place(ChipModel::ID_FLOOR, 41, 33);
    EXPECT_TRUE(tower->IsDisposed());
    EXPECT_THAT(FramesOf(ChipModel::ID_WALL, {39, 32, 2, 2}), ElementsAre(-1, 5, -1, 1));
    const auto& stocks = ChipModel::Get(ChipModel::ID_CONTROL_TOWER).Stocks();
    ASSERT_EQ(stocks.size(), 1u);
    EXPECT_EQ(stocks[0].Name, u"Lookout");
}

TEST_F(GameMapTest, EveryThirdPieceOfADarkWallGetsALamp) {
    CellGrid<int32_t> wall(15, 2, -1);
    // Seven pieces at x = 1, 3 and on to 13, with an empty cell between neighbours.
    for (int32_t x = 1; x < wall.Width(); x += 2)
        wall[1][x] = 0;
    CellGrid<int32_t> unvisited = wall;
    airport().RecurPassWall2(wall, unvisited, 1, 1, -1, -1, 0, Location::Null, 0);
    std::vector<int32_t> frames(wall.begin(), wall.end());
    std::erase(frames, -1);
    // Counted from the start of the walk at x = 1, the third and sixth pieces turn from 0 to 1.
    EXPECT_THAT(frames, ElementsAre(0, 0, 1, 0, 0, 1, 0));
}

TEST_F(GameMapTest, TheOtherPlanOfRecomputationBringsTheWallsAlong) {
    S::SetMultithread(1);
    airport().BuildAtOnce(ChipModel::ID_FLOOR, 40, 33, 0);
    EXPECT_EQ(airport().ModelAt(39, 33), ChipModel::ID_WALL);
    EXPECT_FALSE(airport().IsUpdating());
    ExpectAsIfLoaded();
}

TEST_F(GameMapTest, AnEditAtNightLeavesNoSeamInTheLight) {
    ui::HotelTime::SetTime(ui::HotelTime::Calender().At(23));
    airport().UpdateLigting();
    EXPECT_EQ(airport().GetMapchip(5, 5).GetSurfaceColor(0), GameMap::GetAmbientColor());
    EXPECT_NE(airport().GetMapchip(7, 42).GetSurfaceColor(0), GameMap::GetAmbientColor());
    EXPECT_EQ(airport().GetMapchip(29, 33).GetSurfaceColor(0), Graphics::WHITE) << "the hall stays lit";
    // Four edits along a diagonal, from 20, 34 to 23, 37, update the light bit by bit. A load
    // works it out in one go, and both have to agree.
    for (int32_t x = 20; x < 24; x++)
        Place(kFlowerBox, x, 14 + x);
    ExpectAsIfLoaded();
}

TEST_F(GameMapTest, ABatchThatFailsTwiceTellsTheFirstError) {
    // Its OnEdited() fails when a batch closes. The switch is off at first, so that loading the
    // copy isn't disturbed.
    struct BrokenMap : GameMap {
        void OnEdited() override {
            if (isBroken) throw std::out_of_range("no such wall");
        }
        bool isBroken = false;
    };
    const auto map = Unpack<BrokenMap>(Pack(airport()));
    map->isBroken = true;
    const auto edit = [&] {
        // The batch closes while the FormatException is on its way out. A second exception that
        // left its destructor then would end the process, so it has to be caught and counted
        // there, and the first one comes through.
        const GameMap::Batch batch(*map);
        throw FormatException(u"no such facility");
    };
    EXPECT_THROW(edit(), FormatException);
    errors_++;  // the second one
}

TEST_F(GameMapTest, CarsAndAircraftAreFoundAgainAfterALoad) {
    using game::Human;
    const auto make = [](int32_t type) { return New<Human>(RefTo(&airport()), type, 0); };
    // Ids are kept instead of references, since a load makes new objects and these ones are no
    // longer those on the map.
    const int64_t first = app().world_->Add(make(Human::TYPE_VEHICLE))->Id();
    // This one is in the map's list but was never added to the world, so the loaded list has just
    // the other two.
    airport().vehicles_.push_back(make(Human::TYPE_VEHICLE));  // of no world
    const int64_t second = app().world_->Add(make(Human::TYPE_VEHICLE))->Id();
    const int64_t plane =
        (airport().runways_[0]->usingPlane_ = app().world_->Add(make(Human::TYPE_PLANE)))->Id();
    SaveAndLoad();
    EXPECT_THAT(airport().vehicles_,
                ElementsAre(airport().GetObject<Human>(first), airport().GetObject<Human>(second)));
    EXPECT_EQ(airport().GetRunway(*airport().GetObject<Human>(plane)), airport().runways_[0]);
}

TEST_F(GameMapTest, ItsBlockComesBackAndADamagedOneIsRefused) {
    // Gives the last part of the block one entry: a count and four numbers of 4 bytes each are the
    // 20 bytes taken off below.
    airport().PushRecord(3, 42, ChipModel::ID_STREET_LIGHT, 0);
    const Bytes sound = Pack(airport());
    EXPECT_TRUE(std::ranges::equal(Pack(*Unpack(sound)), sound));

    // Where the parts of the block begin, from its end backward.
    const int32_t remembered = sound.Length() - 20, vehicles = remembered - 4;
    // A list of markers is a count of 4 bytes and records of 32, so four car markers take 132
    // bytes and the six others 196. A field added to the block shifts these offsets.
    const int32_t carMarkers = vehicles - 9 - (4 + 4 * 32), markers = carMarkers - (4 + 6 * 32);
    const int32_t gatePoints = markers - 16, cells = gatePoints - 4 * airport().Width() * airport().Height();
    const int32_t runway = cells - (89 + 4 * 16 * 4), runways = runway - 4, columns = runway + 61;
    const std::pair<int32_t, int32_t> kDamages[] = {
        {runways, -1},     {runways, 1 << 30}, {runway, -1},          {runway + 12, 1 << 30},
        {runway + 16, 0},  {columns, -1},      {columns, 4000},       {columns + 4, 1 << 30},
        {cells, 1},        {cells, -2},        {gatePoints, 1 << 30}, {markers, -1},
        {markers + 8, 60}, {markers + 32, 4},  {carMarkers, 1 << 30}, {vehicles, 1 << 30},
        {remembered, 2},
    };
    for (const auto& [at, number] : kDamages) {
        // A fresh copy for each case, so that one damage can't hide behind the one before.
        const Bytes damaged = Bytes::Of(sound.Span());
        // The block stores its numbers with the highest byte first: 4000 goes in as 0, 0, 15, 160.
        for (int32_t i = 0; i < 4; i++)
            damaged[at + i] = static_cast<uint8_t>(number >> (24 - 8 * i));
        EXPECT_THROW(Unpack(damaged), Exception) << at - runways << ": " << number;
    }
}

}  // namespace
}  // namespace tarnwick::map
