// Building, moving and demolishing, and the life of a building.
#include "base/Finally.h"
#include "base/teskel/ui/app/IApplication.h"
#include "framework/ui/VfCommonControl.h"
#include "framework/util/VfUtil.h"
#include "host/Clock.h"
#include "tests/framework/map/MapFixture.h"

namespace tarnwick::velto::framework::map {
namespace {

using teskel::ui::CommonControl;
using teskel::ui::IApplication;
using testing::ElementsAre;
using EditingTest = MapFixture;

// Destruct throws on an empty cell, so a cell of the new map holds something from the start. Two
// builds on such a cell still leave just two layers, which shows that one of them replaced what
// was there while the other was laid on top.
TEST_F(EditingTest, SpaceIsLaidOnTopAndWhatIsSolidReplaces) {
    map_->BuildAtOnce(kFloor, 2, 2);
    map_->BuildAtOnce(kGrass, 2, 2, 5);
    EXPECT_EQ(Chip(2, 2).Length(), 2);
    EXPECT_EQ(Chip(2, 2).Frame(), 5);
    map_->Destruct(Chip(3, 3));
    EXPECT_EQ(Chip(3, 3).ModelId(), kGrass);
    // Demolishing normally lays the ground model again, here grass. With a ground of -1 nothing is
    // put back, so the cell ends with no layer and the next Destruct has nothing to take and
    // throws.
    map_->ground = -1;
    map_->Destruct(Chip(3, 3));
    EXPECT_EQ(Chip(3, 3).Length(), 0);
    EXPECT_THROW(map_->Destruct(Chip(3, 3)), Exception);
    EXPECT_THROW(map_->BuildAtOnce(-1, 3, 3), Exception);
}

TEST_F(EditingTest, WeightedFramesAreDrawnTwiceAndStayMirrored) {
    // The random table belongs to VfUtil as a whole and not to the map, so it has to be taken out
    // again even when an expectation or an exception ends the test early.
    const Finally reset([] { util::VfUtil::SetRandomTable(nullptr); });
    util::VfUtil::SetRandomTable(Array<int64_t>::Of({0, 1, 0, 3}));
    EXPECT_EQ(map_->BuildAtOnce(kMat, 1, 1).Frame(), 5);
    // A frame from 10000 up is the mirrored form of the frame without the 10000. The draw swaps 9
    // for 4 but keeps the mirroring, hence 10004 and not 4.
    EXPECT_EQ(map_->BuildAtOnce(kMat, 1, 2, 10009).Frame(), 10004);
}

TEST_F(EditingTest, ABatchRecomputesOnceOverAllItsCells) {
    std::vector<VfMap::MapChangeInfo> changes;
    Rect merged;
    // The change info is copied because the map has it only while an update is being ended;
    // afterwards GetMapChangeInfo gives null, as the last check below shows.
    map_->changed = [&](const Rect&) { changes.push_back(*map_->GetMapChangeInfo()); };
    map_->merged = [&](const Rect& area) { merged = area; };
    map_->BeginUpdate();
    map_->BuildAtOnce(kCounter, 3, 0);
    // Updates nest: the inner EndUpdate reports nothing, and the hook runs once when the outermost
    // one ends.
    map_->BeginUpdate();
    map_->Replace(7, 6, 7, 5, -1);
    map_->EndUpdate();
    EXPECT_TRUE(changes.empty());
    map_->EndUpdate();
    ASSERT_EQ(changes.size(), 1u);
    // The area is the union of the touched cells. The counter at (3,0) is two wide and reaches
    // left to column 2, and the move goes from (7,6) to (7,5). That gives columns 2 to 7 and rows
    // 0 to 6, so 6 by 7.
    EXPECT_EQ(changes[0].Area, Rect(2, 0, 6, 7));
    EXPECT_THAT(changes[0].AddModels, ElementsAre(kCounter, kGrass, kGrass, kGrass));
    // Merging also looks at the cells next to the changed ones, so the area grows by one on each
    // side and is cut at the map: columns 1 to 8, and rows 0 to 7 because row -1 doesn't exist.
    EXPECT_EQ(merged, Rect(1, 0, 8, 8));

    // A batch without changes still reaches the merge hook. An empty area at the origin, grown by
    // one and cut at the map, is the single cell (0,0).
    map_->BeginUpdate();
    map_->EndUpdate();
    EXPECT_EQ(merged, Rect(0, 0, 1, 1));

    // An exception from the hook has to leave the map outside of its update, or later edits would
    // wait for an EndUpdate that never comes.
    map_->changed = [](const Rect&) { throw Exception(u"in the hook"); };
    EXPECT_THROW(map_->BuildAtOnce(kFloor, 1, 1), Exception);
    EXPECT_FALSE(map_->IsUpdating() || map_->GetMapChangeInfo());
}

TEST_F(EditingTest, BuildingsMakeWayAndTellTheirNeighbours) {
    const auto bench = Raise(kBench, 3, 3), counter = Raise(kCounter, 7, 3), far = Raise(kBench, 11, 11);
    const int32_t before = counter->influenced;
    // A building is placed by its right bottom cell and extends to the left and upwards. The shop
    // is 3 by 2, so at column 1 it would need column -1.
    EXPECT_THROW(Raise(kShop, 1, 3), IndexOutOfRangeException);
    EXPECT_THROW(map_->Replace(3, 3, 12, 3, -1), IndexOutOfRangeException);
    // The shop covers columns 2 to 4 and rows 3 to 4, so the bench at (3,3) has to go. The counter
    // two columns further right is told of it, the bench in the far corner isn't.
    const auto shop = Raise(kShop, 4, 4);
    EXPECT_TRUE(bench->IsDisposed());
    EXPECT_GT(counter->influenced, before);
    EXPECT_EQ(far->influenced, 1);
    EXPECT_THAT(map_->GetBuildings(), ElementsAre(counter, far, shop));
    // The list for a set of models has its own order: the counter was raised before the far bench
    // but comes after it here.
    EXPECT_THAT(map_->GetBuildings(1 << kBench | 1 << kCounter), ElementsAre(far, counter));
    EXPECT_THAT(map_->GetTypeMapChips(1), ElementsAre(far, shop));
    EXPECT_EQ(map_->GetModelNum(kGrass), -1);

    // A building can be taken by one of its inner cells, but the target is where its right bottom
    // cell goes. Frame 10000 mirrors the shop, which turns 3 by 2 into 2 by 3, so it now covers
    // columns 4 to 5 and rows 2 to 4.
    map_->Replace(3, 3, 5, 4, 10000);
    EXPECT_EQ(shop->GetFootprint(), Rect(4, 2, 2, 3));
    EXPECT_EQ(shop->LeftTop(), Location(4, 2));
    EXPECT_FALSE(Chip(3, 3).Building());
    EXPECT_TRUE(shop->CheckNeighbor(Chip(6, 3)));
    // A cell that touches only at a corner is no neighbour.
    EXPECT_FALSE(shop->CheckNeighbor(Chip(6, 5)));
    // A building counts once however many of its cells lie in the ring, while grass counts by
    // cell. Two cells around a 2 by 3 footprint make 6 by 7, less the shop's own 6 cells and the
    // counter's 2.
    EXPECT_EQ(shop->GetAroundChips(2)[kCounter], 1);
    EXPECT_EQ(shop->GetAroundChips(2)[kGrass], 6 * 7 - 6 - 2);
    EXPECT_EQ(far->GetAroundChips(2)[kBench], 0);
    // The ring is cut at the map: only 3 by 3 cells are left around the corner, less the bench
    // itself, which isn't counted as its own neighbour.
    EXPECT_EQ(far->GetAroundChips(2)[kGrass], 8);

    // The references held here keep the buildings alive but not their map, so asking for the map
    // or a chip throws.
    map_ = nullptr;
    EXPECT_THROW(bench->Map(), NullReferenceException);
    EXPECT_THROW(shop->Mapchip(), Exception);
}

TEST_F(EditingTest, NoBuildingIsMovedIntoAFrameThatItLacks) {
    const auto shop = Raise(kShop, 5, 5), bench = Raise(kBench, 8, 8);
    // The frame has to be checked before anything is moved; otherwise the bench in the target
    // would be gone although the move fails.
    EXPECT_THROW(map_->Replace(5, 5, 8, 8, TestFolder::kFrames), IndexOutOfRangeException);
    EXPECT_EQ(shop->Frame(), 0);
    EXPECT_FALSE(bench->IsDisposed());
    EXPECT_NO_THROW(TestMap::Restore(map_->Save()));
}

TEST_F(EditingTest, MovingEverythingLosesNoBuilding) {
    map_->BuildAtOnce(kFloor, 5, 5);
    map_->BuildAtOnce(kFloor, 4, 4);
    const auto shop = Raise(kShop, 5, 5);
    // The cell (4,4) lies under the shop but isn't its right bottom cell. Its floor moves away and
    // the shop stays.
    map_->ReplaceAll(4, 4, 9, 9);
    EXPECT_EQ(Chip(9, 9).ModelId(), kFloor);
    EXPECT_EQ(Chip(4, 4).Building(), shop);
    // The target is one column away and the shop is three wide, so old and new cells overlap. The
    // moves there, back and onto itself must neither dispose of the shop nor lose the floor under
    // it.
    map_->ReplaceAll(5, 5, 6, 5);
    EXPECT_EQ(Chip(5, 5).Building(), shop);
    map_->ReplaceAll(6, 5, 5, 5);
    map_->ReplaceAll(5, 5, 5, 5);
    EXPECT_EQ(shop->RightBottom(), Location(5, 5));
    EXPECT_FALSE(shop->IsDisposed());
    EXPECT_EQ(Chip(5, 5).Item(0).ModelId(), kFloor);
}

TEST_F(EditingTest, ConstructionTakesItsTimeAndIsAnnounced) {
    struct Listener : CommonControl {
        void OnEvent(const teskel::ui::Id& event, int32_t value, const Parameters&) override {
            // Event and value are packed into one number: 607 is event 6 with value 7, the id of
            // the shop. The list then reads begun, finished, begun, cancelled.
            heard.push_back(event * 100 + value);
        }
        std::vector<int32_t> heard;
    };
    IApplication::SetCommonControl(New<Listener>());
    const Finally reset([] { IApplication::SetCommonControl(New<CommonControl>()); });

    // Without the skip the shop has to be worked on: four updates aren't enough, the fifth
    // finishes it.
    const auto shop = Raise(kShop, 5, 5, 0, false);
    for (int32_t i = 0; i < 4; i++)
        map_->OnUpdate();
    EXPECT_EQ(map_->GetFinishedNum(kShop), 0);
    map_->OnUpdate();
    EXPECT_EQ(map_->GetFinishedNum(kShop), 1);
    Raise(kShop, 9, 9, 0, false)->CancelWorking();
    // A cancelled building no longer blocks the way into its cells.
    EXPECT_TRUE(Chip(9, 10).CheckRoute(Dir::UP));
    EXPECT_THAT(static_cast<Listener&>(IApplication::GetCommonControl()).heard,
                ElementsAre(607, 707, 607, 807));

    // The extension is updated during construction too, once per update of the map.
    EXPECT_EQ(shop->GetExtension<TestExtension>()->updates, 5);
    EXPECT_FALSE(shop->SetModelId(kShop));
    EXPECT_TRUE(shop->SetModelId(kShop, 1));
    EXPECT_EQ(shop->GetExtension<TestExtension>()->updates, 5) << "it is only turned";
}

TEST_F(EditingTest, RealTimeWorkFollowsTheClockForwardOnly) {
    host::Clock::StartFrameTime();
    host::Clock::SetUtcMillis(5000);
    const auto bench = Raise(kBench, 1, 1);
    bench->StartWorking(VfBuilding::WorkingModes::Upgrade, 1000, true);
    // Only time that passes forward while advancing is added. From 5000 to 5300 gives 300; the
    // step back to 4000 adds nothing but becomes the new start; the 500 up to 4500 are lost as
    // work is paused; 4600 adds 100; the 4400 up to 9000 are cut at the total of 1000, which ends
    // the work.
    for (const auto& [now, advance, done] : {std::tuple(5300, true, 300),
                                             {4000, true, 300},
                                             {4500, false, 300},
                                             {4600, true, 400},
                                             {9000, true, 1000}}) {
        EXPECT_TRUE(bench->IsWorking());
        host::Clock::SetUtcMillis(now);
        bench->SetIsWorkingAdvance(advance);
        bench->Update();
        EXPECT_EQ(bench->WorkingTime(), done);
    }
    EXPECT_FALSE(bench->IsWorking());

    const Finally reset(VfBuilding::ForgetRegisteredWork);
    // A mode has to be registered before work can start in it. Registered modes outlive the
    // building, so they are forgotten at the end.
    EXPECT_THROW(bench->StartWorking(0, 1, false), InvalidOperationException);
    EXPECT_EQ(VfBuilding::RegistWork(true, false), 0);
    VfBuilding::RegistWork(98, false, false);
    // The next free number follows the highest one taken, not the first gap: after 0 and 98 comes
    // 99. That is also the last, so one more throws.
    EXPECT_EQ(VfBuilding::RegistWork(true, false), 99);
    EXPECT_THROW(VfBuilding::RegistWork(true, false), InvalidOperationException);
}

TEST_F(EditingTest, ExtensionsAreBoundToTheModelsThatTheyName) {
    // The model's own entry is cleared first, so that the extension can only come from Bind, which
    // looks among the registered types.
    Model(kShop).typeExtension_ = nullptr;
    Types::Register({&TestExtension::Type()});
    VfBuildingExtension::Bind();
    EXPECT_EQ(Raise(kShop, 5, 5)->GetExtension<TestExtension>()->Map(), map_.Get());
    EXPECT_FALSE(Raise(kBench, 9, 9)->GetExtension<TestExtension>());
}

TEST_F(EditingTest, AnExtensionKnowsItsBuildingAsLongAsThatLives) {
    auto shop = Raise(kShop, 5, 5);
    const Ref<VfBuildingExtension> replaced = shop->GetExtension<TestExtension>(),
                                   spare = shop->MakeExtension();
    shop->SetModelId(kShop, 1);
    EXPECT_EQ(&replaced->Building(), shop.Get());

    // The building goes only when both the map and the local reference have let go of it. The
    // extensions held here outlive it and must then throw instead of reaching into a building that
    // is gone.
    map_->Destruct(Chip(5, 5));
    shop = nullptr;
    EXPECT_THROW(replaced->Building(), NullReferenceException);
    EXPECT_THROW(spare->Building(), NullReferenceException);
}

TEST_F(EditingTest, ABuildingHidesWhatItsStructureSays) {
    using Styles = data::ChipStructure::BlindStyles;
    const auto shop = Raise(kShop, 5, 5);
    data::ChipStructure& structure = *Model(kShop).Structure();
    // This area matters only for the Custom style, though it stays set for the others as well.
    structure.BlindX = 50, structure.BlindW = structure.BlindH = 100;
    for (const auto& [style, hidden] : {std::pair(Styles::None, "...."),
                                        {Styles::All, "xxx."},
                                        {Styles::Half, "x..."},
                                        {Styles::Custom, ".xx."}}) {
        structure.BlindStyle = style;
        std::string seen;
        // The shop covers columns 3 to 5 and rows 4 to 5, so the first three cells are its own and
        // the last is just beside it. Each letter of the expected text stands for one of them in
        // this order.
        for (const Location cell : {Location(3, 4), Location(5, 4), Location(5, 5), Location(6, 5)}) {
            const Point at = map_->GetCellCenter(cell);
            seen += shop->CheckBlindArea(at.X, at.Y) ? 'x' : '.';
        }
        EXPECT_EQ(seen, hidden);
    }
}

}  // namespace
}  // namespace tarnwick::velto::framework::map
