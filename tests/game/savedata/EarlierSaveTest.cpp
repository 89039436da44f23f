// Old saves: the file beside this is an airport of sixty days, saved in version 20 of the blocks.
#include "tests/Paths.h"
#include "tests/game/savedata/Blocks.h"

namespace tarnwick::savedata {
namespace {

using testing::Contains;
using testing::IsEmpty;
using testing::Not;
using ui::AppData;

TEST_F(GameFixture, AnEarlierAirportIsSavedTheSameAgain) {
    AppData::SaveGame();  // makes the folder
    std::filesystem::copy_file(SourcePath("tests/game/savedata/airport"), data_ / "rs/0001",
                               std::filesystem::copy_options::overwrite_existing);
    const Bytes stored = StoredRecord();
    AppData::LoadGame(kSlot);
    AppData::SaveGame();
    const Bytes again = StoredRecord();
    // Only these blocks must be the same: those of the tables follow the content, and those of the worlds
    // remember the window's size.
    for (const int32_t slot :
         {SaveData::SAVEB_AIRPLANES, SaveData::SAVEB_TIMETABLE, SaveData::SAVEB_RESERVERS,
          SaveData::SAVEB_TOURISM, SaveData::SAVEB_FLIGHT_SCHEDULE, SaveData::SAVEB_MAPPLANES,
          SaveData::SAVEB_DAY_REPORT, SaveData::SAVEB_HOTELLOG, SaveData::SAVEB_STORE,
          SaveData::SAVEB_RECORD})
        EXPECT_THAT(DifferingBlocks(stored, again), Not(Contains(slot)));
    SaveAndLoad();
    EXPECT_THAT(DifferingBlocks(again, StoredRecord()), IsEmpty());
}

}  // namespace
}  // namespace tarnwick::savedata
