// The airport that the build has made, loaded with the game's own tables and pictures.
#include <gtest/gtest.h>

#include "base/teskel/graphics/Offscreen.h"
#include "base/teskel/io/RecordStore.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/sprite/Seb.h"
#include "framework/data/DataManager.h"
#include "framework/map/CellArea.h"
#include "framework/map/VfBuilding.h"
#include "framework/map/VfMap.h"
#include "framework/map/data/MapFolder.h"
#include "framework/map/data/ModelCore.h"
#include "game/data/Records.h"
#include "game/data/facilities/ChipModel.h"
#include "game/resource/Resource.h"
#include "host/loop/Application.h"

namespace tarnwick::resource {
namespace {

using namespace velto::framework::map;
using tarnwick::data::ChipModel;
using velto::framework::data::DataManager;
using velto::teskel::graphics::Offscreen;
using velto::teskel::io::RecordStore;
using velto::teskel::ui::Graphics;
using velto::teskel::ui::Image;
using velto::teskel::ui::Seb;

// Builds everything anew for each test, because the tests put up buildings on the map.
class ShippedMapTest : public testing::Test {
protected:
    // The order matters: the archives must be open before anything is read from them, and the
    // record types must be registered before the tables are loaded. The map comes last, since it
    // refers to models and pictures.
    ShippedMapTest() {
        RecordStore::SetResourceFiles(nullptr);
        Resource::OpenContent();
        for (const int32_t archive : kPictures)
            Resource::Load(archive);
        tarnwick::data::RegisterRecords();
        DataManager::Init();
        DataManager::LoadAllData(RecordStore::ReadRecord(1, Resource::RSRES_XLS));
        map_->Load(u"map", u"map00.mab");
    }
    // Goes the other way round: the map is let go first, then the cached map folders, and the
    // pictures only when nothing on the map uses them.
    ~ShippedMapTest() override {
        map_ = nullptr;
        velto::framework::map::data::MapFolder::EmptyAll();
        std::ranges::for_each(kPictures, Resource::Dispose);
    }

    static constexpr int32_t kPictures[] = {Resource::RSRES_CHIP, Resource::RSRES_SEASON_CHIP,
                                            Resource::RSRES_CHIP2};
    // Members are made in the order of their declaration and destroyed in reverse, so the display
    // is there before the map and outlasts it.
    const std::unique_ptr<host::Display> display_ = host::Display::OpenHeadless(64, 64);
    Ref<VfMap> map_ = New<VfMap>();
};

TEST_F(ShippedMapTest, TheHangarHidesOnlyWhoIsBehindIt) {
    constexpr int32_t kLantern = Graphics::AQUA;  // in a colour that the hangar doesn't have
    const Ref<VfBuilding> hangar = map_->BuildAtOnce(ChipModel::ID_HANGAR, 21, 35).Building();
    // One cell more on each side, so the corners of this rectangle are the nearest cells where a
    // person could stand around the hangar.
    const Rect round = Grown(hangar->GetFootprint(), 1);
    const auto isSeen = [&](const Location& cell) {
        const Point feet = map_->GetCellCenter(cell);
        const Ref<Image> picture = Image::CreateImage(16, 16);
        Offscreen::Render(picture, [&](Graphics& g, Offscreen& target) {
            target.Clear(Graphics::BLACK);
            // This puts the lantern at 6 to 9 both across and down, whatever the cell: feet.X - 2
            // becomes 6, and feet.Y - 12 becomes 6. Pixel (8, 8) is therefore inside it.
            g.SetOrigin(8 - feet.X, 18 - feet.Y);
            // The lantern is drawn before the hangar but at the depth of the person's feet, so
            // depth decides which of them is seen.
            g.SetDepth(map_->GetDepthPosition(feet));
            g.FillRect(feet.X - 2, feet.Y - 12, 4, 4, kLantern);
            hangar->Mapchip().Core()->Render(g, hangar->Mapchip(), 0, 0, {}, false);
            return true;
        });
        return picture->GetARGBPixel(8, 8) == kLantern;
    };
    // The corner with the lowest coordinates is behind the hangar. The other three are beside or
    // in front of it and must stay visible.
    EXPECT_FALSE(isSeen({round.X, round.Y}));
    EXPECT_TRUE(isSeen({round.Right() - 1, round.Bottom() - 1}));
    EXPECT_TRUE(isSeen({round.X, round.Bottom() - 1}));
    EXPECT_TRUE(isSeen({round.Right() - 1, round.Y}));
}

TEST_F(ShippedMapTest, EveryFacilityCanBeReachedOnFootFromWherePeopleCome) {
    const int32_t mirrored = Seb::GetFlipFrame(0, 1);
    map_->BuildAtOnce(ChipModel::ID_CHECKIN_COUNTER, 26, 34);
    map_->BuildAtOnce(ChipModel::ID_RESTAURANT, 30, 34, mirrored);
    map_->BuildAtOnce(ChipModel::ID_CAFE, 34, 34);
    map_->BuildAtOnce(ChipModel::ID_BENCH, 28, 37);
    map_->BuildAtOnce(ChipModel::ID_BENCH, 33, 37, mirrored);

    // Serves as both the queue and the list of visited cells. It starts with the cells where
    // people enter and grows while the loop below runs through it.
    std::vector<const VfMapChip*> reached;
    for (const VfMapChip* chip : map_->Mapchips()) {
        if (chip->ModelId() == ChipModel::ID_ENTRYPOINT_IN) reached.push_back(chip);
    }
    // Goes by index because push_back can move the elements, which would break an iterator or a
    // range loop.
    for (size_t i = 0; i < reached.size(); i++) {
        for (int32_t dir = 0; dir < Dir::END; dir++) {
            // Only steps that the cell itself allows are followed, so a wall or a closed side ends
            // the path there.
            if (!reached[i]->CheckRoute(dir)) continue;
            const Location step = Dir::GetCellOffset(dir);
            const VfMapChip* next = &map_->GetMapchip(reached[i]->Xi() + step.Xi, reached[i]->Yi() + step.Yi);
            // A cell is added once only, which is what brings the loop to an end on paths that run
            // in circles.
            if (std::ranges::count(reached, next) == 0) reached.push_back(next);
        }
    }

    int32_t places = 0;
    for (const auto& building : map_->GetBuildings()) {
        for (int32_t group = 0; group < building->GetNodeGroupNum(); group++) {
            for (int32_t node = 0; node < building->GetUsageNodeNum(group); node++, places++) {
                const VfMapChip* chip = map_->GetCell(building->GetUsagePosition(group, node));
                // The place must lie on the building's own ground. The test stops here if not, as
                // the next line needs a cell that exists.
                ASSERT_TRUE(chip && chip->Building() == building) << building->ToString().ToUtf8();
                EXPECT_EQ(std::ranges::count(reached, chip), 1) << chip->ToString().ToUtf8();
            }
        }
    }
    // Without this a map whose buildings have no places to use would pass with nothing checked.
    EXPECT_GT(places, 0);
}

}  // namespace
}  // namespace tarnwick::resource
