// A whole airport in a slot, and out of it again.
#include <filesystem>
#include <thread>

#include "base/java/io/ByteArrayInputStream.h"
#include "game/form/ChartForm.h"
#include "game/form/GameForm.h"
#include "game/savedata/SaveInfo.h"
#include "tests/game/FullAirport.h"
#include "tests/game/savedata/Blocks.h"

namespace tarnwick::savedata {
namespace {

using namespace data;
using testing::IsEmpty;
using ui::AppData;
using velto::teskel::io::RecordStore;

// Saves airports by hand and through the worker that makes automatic saves, and checks that they
// load as they were. An automatic save runs on while frames go by, so the tests wait with
// PlayUntil for its summary or for a message. Summaries are kept in the system record, apart from
// the airports, and so can be read without loading one. Where a test needs a faulty airport, it
// either puts the fault into the running game before saving or replaces a block of the stored
// record.
class SaveManagerThreadTest : public GameFixture {
protected:
    // The worker takes its own time, however fast the frames go.
    void PlayUntil(const std::function<bool()>& condition) {
        // The second condition ends the wait if the game quits before the condition comes true.
        while (!condition() && IsRunning()) {
            Frames();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }
    void AutoSave() {
        // The summary is emptied first because its return is the sign that the save is done. One
        // left from an earlier save would end the wait at once.
        S::System::SetBinAuto1Info(nullptr);
        AppData::AutoSave();
        PlayUntil([] { return !S::System::binAuto1Info().IsNullOrEmpty(); });
        saves().CancelAutoSave();
    }
    static SaveInfo Summary(int32_t slot) {
        java::io::ByteArrayInputStream stream(S::System::bins()[SystemData::SYSSAVEB_SAVE1_INFO + slot]);
        SaveInfo info(slot);
        info.Deserialize(stream);
        return info;
    }
    static void LoadWith(int32_t slot, const Bytes& block) {
        const Ref<SaveData> record = Unpacked(StoredRecord());
        // A single block is exchanged, and the result is loaded through slot 1, whose record is
        // RSSYS_SAVE2.
        record->bins()[slot] = block;
        RecordStore::WriteRecord(AppData::RS_SYSTEM, AppData::RSSYS_SAVE2, record->Save());
        AppData::LoadGame(1);
    }
};

TEST_F(SaveManagerThreadTest, AnotherProcessLoadsItAndSavesTheSameAgain) {
    constexpr const char* kFolder = "PLAYED_AIRPORT_FOLDER";  // the other process finds ours there
    ::setenv(kFolder, data_.Path().c_str(), 0);
    const Finally forget([&] { ::unsetenv(kFolder); });
    const auto play = [&] {
        FullAirport::Grow(30, false);
        Frames(5);
        forms().RemoveAllDialogs();  // of the story: an automatic save waits until they are read
        Frames(5);
        AppData::SaveGame();
        AutoSave();
        End();
        using enum std::filesystem::copy_options;
        // The variable names the waiting process's folder: that process set it first, and the 0
        // given to setenv keeps the second one from replacing it with its own.
        std::filesystem::copy(data_.Path(), std::getenv(kFolder), recursive | overwrite_existing);
        // _Exit runs no destructors, so the fixture can't clear this folder away and it has to be
        // done here.
        std::filesystem::remove_all(data_.Path());
        std::_Exit(0);
    };
    // No game may be running here while the other process is started, for that one boots its own.
    End();
    ASSERT_EXIT((Boot(), NewGame(), play()), testing::ExitedWithCode(0), "");

    Boot();
    const Bytes played = StoredRecord();
    EXPECT_THAT(DifferingBlocks(played, StoredRecord(kAutoSlot)), IsEmpty());
    AppData::LoadGame(kAutoSlot);
    // The second round saves what came out of a load of a load, so a change that takes one more
    // pass to show is noticed too.
    for (int32_t round = 0; round < 2; round++) {
        SaveAndLoad();
        EXPECT_THAT(DifferingBlocks(played, StoredRecord()), IsEmpty()) << round;
    }

    // What belonged together does so again.
    const Ref<game::Human> customer = app().world_->GetObjects<game::Human>()[0];
    // These comparisons go beyond equal contents: the passenger in the plan must be the customer
    // in the world, and the schedule must share the app's own planes instead of holding copies.
    EXPECT_EQ(
        std::ranges::count(customer->plan_->passengerList_, customer, [](auto& one) { return one->human_; }),
        1);
    EXPECT_EQ(app().flightSchedule_->plans_[0]->planes_, app().airplanes_);
    const auto labo = airport().GetModelList(ChipModel::ID_LABO).at(0)->GetExtension<map::building::Labo>();
    EXPECT_EQ(std::get<Array<int32_t>>(labo->researchObject_), app().upgradeParts_.at(0));
    EXPECT_EQ(app().specialSales_.at(0)->Get<game::Parts>()->level_, 2);
    EXPECT_EQ(CityData::Get(0).name_, u"Tarn");
}

TEST_F(SaveManagerThreadTest, EachSaveLeavesItsSummaryAndAnEndingCountsOnce) {
    SetTime(3, 12, 9, 5);
    AppData::SaveGame();
    SetTime(3, 12, 20);
    S::SetIsClear(1);
    AutoSave();
    // The date puts the arguments of SetTime side by side, with two digits for each after the
    // first: 3, 12, 9 and 5 give 3'120'905.
    EXPECT_EQ(Summary(kSlot).date_, 3'120'905);
    EXPECT_EQ(Summary(kAutoSlot).name_, u"Tarnwick");
    EXPECT_EQ(S::System::Night(), 1);

    // The ending is already in this airport when it is loaded and saved again, and that must not
    // make it count twice.
    AppData::LoadGame(kAutoSlot);
    AppData::SaveGame();
    NewGame();
    EXPECT_EQ(S::ClearLaps(), 1);
}

TEST_F(SaveManagerThreadTest, AnAutomaticSaveFollowsThePlayerToTheChart) {
    forms().ChangeCurrentForm(app().frmGame_);
    Frames(5);
    S::System::SetBinAuto1Info(nullptr);
    AppData::AutoSave();
    // The form changes while the save is still under way, and its summary must arrive
    // nevertheless.
    forms().ChangeCurrentForm(app().frmChart_);
    PlayUntil([] { return !S::System::binAuto1Info().IsNullOrEmpty(); });
    EXPECT_EQ(Summary(kAutoSlot).name_, u"Tarnwick");
}

TEST_F(SaveManagerThreadTest, AFailedAutomaticSaveIsSeenOnTheScreen) {
    AutoSave();
    const Bytes before = StoredRecord(kAutoSlot);
    // Packing fails on the empty entry. No summary will come then, so the wait below is for the
    // message, and the slot must keep the bytes of the save before.
    app().reservers_.push_back(nullptr);
    AppData::AutoSave();
    PlayUntil([] { return !Message().IsNull(); });
    errors_++;
    EXPECT_THAT(Message().ToUtf8(), testing::StartsWith("セーブに失敗しました"));
    EXPECT_THAT(S::System::strError().ToUtf8(), testing::StartsWith("OnPack:3\nException:"));
    EXPECT_TRUE(std::ranges::equal(StoredRecord(kAutoSlot), before));

    Frames(5);
    Play("key Return");
    EXPECT_TRUE(IsOnTop<form::TitleForm>());
    app().reservers_.clear();
    // There is nothing to compare here: AutoSave waits for a new summary, which shows that the
    // failure doesn't block later saves.
    AutoSave();
}

TEST_F(SaveManagerThreadTest, AGameThatWasLeftForTheTitleIsNotSavedOverItsAirport) {
    AppData::SaveGame();
    const Bytes before = StoredRecord();
    forms().ChangeCurrentForm(New<form::TitleForm>());
    Frames(5);
    EXPECT_THROW(AppData::SaveGame(), Exception);
    EXPECT_TRUE(std::ranges::equal(StoredRecord(), before));
    // The system record needs no airport and can still be saved from the title.
    AppData::SaveSystem();
}

TEST_F(SaveManagerThreadTest, AnAgentWithoutADirectionLoads) {
    const auto passer = app().world_->Add(New<game::Human>(RefTo(&airport()), game::Human::TYPE_CUSTOMER,
                                                           Character::initCustomers_.at(0)->id_));
    passer->Position = airport().GetCellCenter(30, 35);
    // -1 stands for no direction. The agent must come through the load and not be dropped for it.
    passer->dir_ = -1;
    passer->RecordPosition();
    SaveAndLoad();
    EXPECT_EQ(app().world_->GetObjects<game::Human>().Length(), 1);
}

TEST_F(SaveManagerThreadTest, SomeBlocksMayBeMissing) {
    app().AddMoney(7, AppData::REPORT_SHOP);
    app().AddMoney(8, AppData::REPORT_FACILITY);
    AppData::SaveGame();
    // The blocks are emptied one at a time. SAVEB_LANDING_SLOT has to stay last, because the check
    // below looks at the slots after the final load, when all three must be empty.
    for (const int32_t slot : {SaveData::SAVEB_STRTBLE, SaveData::SAVEB_LOG, SaveData::SAVEB_SCRIPT_ENGINE,
                               SaveData::SAVEB_FAIR_HELD, SaveData::SAVEB_LANDING_SLOT})
        LoadWith(slot, Bytes(0));
    EXPECT_THAT(app().landingSlot_.Span(), testing::ElementsAre(-1, -1, -1));
    // Cut to 15 bytes, the block still holds the 7 but no longer the 8, and whatever is cut off
    // reads as 0.
    LoadWith(SaveData::SAVEB_RECORD,
             Bytes::Of(Unpacked(StoredRecord())->bins()[SaveData::SAVEB_RECORD].Span(0, 15)));
    EXPECT_THAT(app().recordReports_[0][0], testing::ElementsAre(7, 0, 0, 0, 0, 0, 0, 0));
}

TEST_F(SaveManagerThreadTest, ALoadMakesUpForWhatHasChanged) {
    for (const int32_t month : {4, 5}) {
        // The two guests differ in nothing but their time, and share vehicle 4. One of them is
        // left after the load.
        game::Reserver& car = *app().reservers_.emplace_back(New<game::Reserver>(0));
        car.guest_ = true;
        car.vehicleId_ = 4;
        car.time_ = AppData::GetGameTime(1, month, 23);
    }
    SetTime(1, 6, 0);
    AirlineData& mascots = AirlineData::Get(AirlineData::ID_VELTO);
    app().AddFlightPlan(&mascots);
    S::SetDataId(0);
    AppData::SaveGame();

    // Changed after the save, so the record was made with the plane of before. The loaded
    // timetable must follow the airline as it is now.
    mascots.plane_ = 1;
    AppData::LoadGame(kSlot);
    EXPECT_EQ(app().reservers_.size(), 1u);
    EXPECT_EQ(app().arriveTimeTable_.at(0)->data_->id_, 1);
    EXPECT_NE(S::DataId(), 0);
}

}  // namespace
}  // namespace tarnwick::savedata
