// The airport that the build has made, loaded with the game's own tables and pictures.
#include <gtest/gtest.h>

#include "base/Finally.h"
#include "base/teskel/io/RecordStore.h"
#include "framework/data/DataManager.h"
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
using velto::teskel::io::RecordStore;

TEST(ShippedMapTest, EveryFacilityCanBeReachedOnFootFromWherePeopleCome) {
    const auto display = host::Display::OpenHeadless(64, 64);
    RecordStore::SetResourceFiles(nullptr);
    Resource::OpenContent();
    constexpr int32_t kPictures[] = {Resource::RSRES_CHIP, Resource::RSRES_SEASON_CHIP,
                                     Resource::RSRES_CHIP2};
    const Finally forget([&] {
        velto::framework::map::data::MapFolder::EmptyAll();
        std::ranges::for_each(kPictures, Resource::Dispose);
    });
    for (const int32_t archive : kPictures)
        Resource::Load(archive, u"");
    tarnwick::data::RegisterRecords();
    DataManager::Init();
    DataManager::LoadAllData(RecordStore::ReadRecord(1, Resource::RSRES_XLS));

    const auto map = New<VfMap>();
    map->Load(u"map", u"hall.mab");
    std::vector<const VfMapChip*> reached;
    for (const VfMapChip* chip : map->Mapchips()) {
        if (chip->ModelId() == ChipModel::ID_ENTRYPOINT_IN) reached.push_back(chip);
    }
    for (size_t i = 0; i < reached.size(); i++) {
        for (int32_t dir = 0; dir < Dir::END; dir++) {
            if (!reached[i]->CheckRoute(dir)) continue;
            const Location step = Dir::GetCellOffset(dir);
            const VfMapChip* next = &map->GetMapchip(reached[i]->Xi() + step.Xi, reached[i]->Yi() + step.Yi);
            if (std::ranges::count(reached, next) == 0) reached.push_back(next);
        }
    }

    int32_t places = 0;
    for (const auto& building : map->GetBuildings()) {
        for (int32_t group = 0; group < building->GetNodeGroupNum(); group++) {
            for (int32_t node = 0; node < building->GetUsageNodeNum(group); node++, places++) {
                const VfMapChip* chip = map->GetCell(building->GetUsagePosition(group, node));
                ASSERT_TRUE(chip && chip->Building() == building) << building->ToString().ToUtf8();
                EXPECT_EQ(std::ranges::count(reached, chip), 1) << chip->ToString().ToUtf8();
            }
        }
    }
    EXPECT_GT(places, 0);
}

}  // namespace
}  // namespace tarnwick::resource
