// Entrances, car parks and the pier: what they open, and that all is as before when they go.
#include "framework/map/objects/MapObject.h"
#include "framework/map/script/MapTaskController.h"
#include "game/S.h"
#include "game/data/story/EventData.h"
#include "game/map/building/terminal/Entrance.h"
#include "game/ui/HotelTime.h"
#include "tests/game/map/MapFixture.h"

namespace tarnwick::map {
namespace {

using main::GameCalender;
using StreetTest = MapFixture;

constexpr Location kPavement{0, 41};

TEST_F(StreetTest, AnEntranceOpensTheFenceAndJoinsTheRoutes) {
    const auto before = Survey(airport());
    // Asks the drive anew at each call, because the edits below change how many gates it passes.
    const auto gatesPassed = [] { return airport().entryPoints_[GameMap::kByRoad][0]->gates_.size(); };
    MapChip& entrance =
        airport().BuildEntrance(ChipModel::Get(ChipModel::ID_ENTRANCE), 0, {23, kFenceRow - 1});
    entrance.Building()->CompleteWorking();

    EXPECT_THAT(FramesOf(ChipModel::ID_FENCE, {21, kFenceRow, 4, 1}), ElementsAre(2, -1, -1, 1));
    EXPECT_THAT(FramesOf(ChipModel::ID_WALL, {21, 36, 4, 1}), ElementsAre(5, 0, 0, 7));
    EXPECT_EQ(airport().ModelAt(22, 42), ChipModel::ID_SIDEWAY);  // its lamp
    EXPECT_TRUE(CanWalk(kPavement, {22, 37}));
    EXPECT_TRUE(airport().GetGate(23, 39) && !airport().GetGate(24, 39));
    EXPECT_EQ(gatesPassed(), 2u);
    EXPECT_EQ(airport().entranceGatePoints_.size(), 2u);
    ExpectAsIfLoaded();

    airport().DestructEntrance(entrance);
    // The entrance doesn't take its floor along, so the four cells behind it are removed
    // separately before the map can match the survey.
    for (const auto [x, y] : CellsOf({22, 37, 2, 2}))
        Remove(x, y);
    EXPECT_EQ(gatesPassed(), 1u);
    // The record holds what the building displaced, such as the lamp, and is empty once that is
    // back in its place.
    EXPECT_TRUE(airport().mapchipRecord_.empty());
    ExpectSame(Survey(airport()), before);
}

TEST_F(StreetTest, ACarParkGetsADriveToTheRoad) {
    const auto before = Survey(airport());
    const Rect land = airport().Lot().Range();
    MapChip& parking = airport().BuildParking(ChipModel::Get(ChipModel::ID_PARKING), 0, {23, kFenceRow});
    parking.Building()->CompleteWorking();

    EXPECT_THAT(FramesOf(ChipModel::ID_SIDEWAY, {21, kFenceRow + 1, 3, 2}), ElementsAre(1, 2, 3, 1, 2, 3));
    // The drive is three cells wide, x 21 to 23, and so is the gap in the fence.
    EXPECT_THAT(FramesOf(ChipModel::ID_FENCE, {20, kFenceRow, 5, 1}), ElementsAre(2, -1, -1, -1, 1));
    // The car park stands in the fence's row, one below the land, which must not grow by it.
    EXPECT_EQ(airport().Lot().Range(), land);
    const Location barrier = airport().GetCellLocation(parking.Building()->GetUsagePosition(0, 0));
    EXPECT_TRUE(Leads(ChipModel::RouteGroups::Road, {0, 44}, barrier));
    EXPECT_TRUE(CanWalk(kPavement, {44, 41}));
    ExpectAsIfLoaded();

    airport().DestructParking(parking);
    ExpectSame(Survey(airport()), before);
}

TEST_F(StreetTest, OncomingCarsKeepTheirLanes) {
    // A car reduced to its task, so that nothing but the route moves it.
    struct Car : velto::framework::map::objects::MapObject {
        using MapObject::MapObject;
        void OnUpdate() override { task_->Update(); }
    };
    for (int32_t lane = 0; const auto& drive : airport().entryPoints_[GameMap::kByRoad]) {
        const auto car = app().world_->Add(New<Car>(RefTo(&airport())));
        car->Position = drive->GetEnterPosition(nullptr);
        car->dir_ = drive->enterData_->dir_;
        car->routeGroup_ = car->routeGroup_.Only(static_cast<int32_t>(ChipModel::RouteGroups::Road));
        car->task_->AddRoute(drive->GetExitPosition(nullptr), true, false);
        // The middle line of the road is at y = 45 and at x = 42.
        float furthest = 0;
        // The limit of 2000 frames ends the loop for a car that gets stuck, and the check below
        // then finds its task unfinished.
        for (int32_t frame = 0; frame < 2000 && !car->task_->Empty(); frame++) {
            car->Update();
            const PointF at = airport().GetCellLocationF(car->Position);
            // The smaller of the two differences is the signed distance to a middle line that
            // bends at the corner, and the lanes are at -1 and 1. A car at x = 0, y = 44 has -1:
            // right for lane 0, but 2 off in lane 1. Staying below 0.6 keeps it clear of the
            // middle line.
            furthest = std::max(furthest, std::abs(std::min(at.Y - 45, 42 - at.X) - (lane == 0 ? -1 : 1)));
        }
        EXPECT_TRUE(car->task_->Empty());
        EXPECT_LT(furthest, 0.6f) << lane;
        lane++;
    }
}

TEST_F(StreetTest, ADoorStaysOpenOrOpensAgainWhenSomebodyComes) {
    const auto entrance = airport().GetModelList(ChipModel::ID_ENTRANCE).at(0);
    auto& door = *entrance->GetExtension<building::Entrance>();
    velto::framework::map::objects::MapObject somebody(RefTo(&airport()));
    constexpr struct {
        bool opening;
        int32_t frame, then;
    } kCases[] = {{false, 3, 3}, {false, 9, 20}, {true, 3, 3}, {true, 9, 5}};
    // However the door was moving, it is opening afterwards. Frame 3 stays, while frame 9 becomes
    // 20 if the door was closing and 5 if it was opening already.
    for (const auto& [opening, frame, then] : kCases) {
        std::tie(door.opening_, door.frame_) = std::pair(opening, frame);
        airport().OnDoorEnter(somebody, 0, entrance, nullptr, {}, {}, 0);
        EXPECT_EQ(std::pair(door.opening_, door.frame_), std::pair(true, then));
    }
}

TEST_F(StreetTest, AFailedEditClosesItsBatch) {
    // The exception cuts the edit short, and a batch still open after it would hold the map in its
    // updating state.
    EXPECT_THROW(airport().BuildEntrance(ChipModel::Get(ChipModel::ID_ENTRANCE), 0, {0, 39}), Exception);
    EXPECT_FALSE(airport().IsUpdating());
}

TEST_F(StreetTest, ThePierIsFinishedAtThreeInTheMorning) {
    constexpr struct {
        int32_t hour, minute, minutesOfWork;
    } kCases[] = {{22, 0, 29 * 60}, {14, 0, 13 * 60}, {15, 30, 11 * 60 + 30}};
    Ref<Building> pier;
    // From 14:00 to three o'clock it is 13 hours, and from 15:30 eleven and a half. At 22:00 the
    // next three o'clock is just 5 hours off, so the work runs a day longer, 29 hours.
    for (const auto& [hour, minute, minutesOfWork] : kCases) {
        ui::HotelTime::SetTime(GameCalender(1, 12, hour, minute).GetTimeInMillis());
        if (pier) Remove(pier->xi_, pier->yi_);
        ASSERT_TRUE(airport().BuildPier());
        pier = airport().GetModelList(ChipModel::ID_PIER).at(0);
        EXPECT_EQ(pier->WorkingTimeMax(), minutesOfWork * GameCalender::TIME_MINUTE) << hour;
        EXPECT_EQ(S::BuildPierTime(), ui::HotelTime::Time());
    }
    data::EventData::Get(data::EventData::ID_COMPLETE_PIER).executed_ = true;  // no ceremony
    pier->CompleteWorking();
    EXPECT_TRUE(airport().CheckPort(pier->xi_ - 1, pier->yi_));
    EXPECT_TRUE(CanWalk({pier->xi_, pier->yi_ - 1}, kPavement));
    for (int32_t y = 25; y < airport().Height(); y++)
        EXPECT_EQ(airport().ModelAt(pier->xi_ + 1, y), ChipModel::ID_SEA);  // where the ferry sails
    ExpectAsIfLoaded();

    Remove(pier->xi_, pier->yi_);
    EXPECT_EQ(airport().ModelAt(pier->xi_, pier->yi_), ChipModel::ID_SEA);
    // The loop could build again after removing the pier alone, but without the steps beside it
    // there is no new pier.
    Remove(pier->xi_ - 2, pier->yi_ - 1);  // the steps
    EXPECT_FALSE(airport().BuildPier());
    ExpectAsIfLoaded();
}

}  // namespace
}  // namespace tarnwick::map
