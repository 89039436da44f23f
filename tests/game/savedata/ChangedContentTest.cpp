// An airport is saved, then the content changes under it: facilities are smaller, larger, of another kind or
// gone.
#include <array>
#include <fstream>
#include <sstream>

#include "framework/data/DataManager.h"
#include "framework/map/data/MapFolder.h"
#include "game/data/people/Character.h"
#include "game/data/story/QuestData.h"
#include "game/trial/UnattendedForm.h"
#include "tests/Paths.h"
#include "tests/game/FullAirport.h"
#include "tests/game/GameFixture.h"

namespace tarnwick::savedata {
namespace {

namespace fs = std::filesystem;
using data::ChipModel;

// What the first content has beside the game's own: something to visit, a plant, a carpet, and one each of
// what else an airport remembers.
constexpr std::string_view kAdded = R"(
facility 990 tea_room
    like cafe
facility 991 fern
    like fountain
facility 992 carpet
    like floor
character 990 lodger
    like clerk
goods 127 bun
    like coffee
part 990 doily
    like fluffy_towels
combination 36 tea_and_prayers
    like no_reverence
request 990 reunion
    like old_teacher
    termsScript date >= Y9M1
rankup 10 moon_port
    like pride_of_the_skies
rankup 11 star_port
    like pride_of_the_skies
)";
// 990 to 992 must agree with the ids in kAdded, while 110, 120 and 130 are facilities of the game
// itself, whose records the test edits by the heads it passes to Change.
constexpr int32_t kTeaRoom = 990, kFern = 991, kCarpet = 992, kPlanter = 110, kFountain = 120, kBamboo = 130;
constexpr int32_t kLodger = 990, kBun = 127, kDoily = 990, kReunion = 990, kTeaAndPrayers = 36,
                  kMoonPort = 10;

// Works on copies of the content sources and of the built content, both inside the test's own data
// folder, so that an edit or a build leaves the originals as they are. The order is to edit with
// Write or Change, then to call StartWithContent, which builds and boots; an edit has no effect on
// a game that already runs.
class ChangedContentTest : public GameFixture {
protected:
    ChangedContentTest() {
        fs::copy(SourcePath("content"), sources_, fs::copy_options::recursive);
        fs::copy(host::Assets::Folder(), built_, fs::copy_options::recursive);
    }
    // The plans are emptied through a static call, so they outlast the fixture. Without this,
    // those of the changed content could meet the next test in the same process.
    ~ChangedContentTest() override { Forget(); }

    // Replaces the whole file, so an empty text leaves an empty table. The stream is a temporary
    // and closes at the end of the statement, which means a build started afterwards reads
    // everything.
    void Write(const std::string& file, std::string_view text) const {
        std::ofstream(sources_ / file) << text;
    }
    // Adds a line to the record that begins with `head`.
    void Change(const std::string& file, const std::string& head, const std::string& line) const {
        std::stringstream text;
        text << std::ifstream(sources_ / file).rdbuf();
        std::string source = text.str();
        // The line break in the search makes the head match up to the end of its line, so a longer
        // name that begins alike isn't taken for it.
        const size_t at = source.find(head + "\n");
        ASSERT_NE(at, source.npos) << head;
        // "facility 110 planter" has 20 characters, so the new line goes in 21 after the start of
        // the head: behind its line break, as the first line of the record.
        source.insert(at + head.size() + 1, line + "\n");
        Write(file, source);
    }

    // The next start reads the plans again.
    void Forget() {
        End();
        velto::framework::map::data::MapFolder::EmptyAll();
    }
    void StartWithContent() {
        Forget();
        const std::string build = "content build '" + sources_.native() + "' '" + built_.native() + "'";
        // A failed build leaves the method here, before the game is pointed at the folder and
        // booted.
        ASSERT_EQ(std::system(build.c_str()), 0);
        host::Assets::SetFolder(built_);
        Boot();
    }

    void PlayOn(int32_t steps) {
        forms().ChangeCurrentForm(New<trial::UnattendedForm>());
        Frames(steps);
    }

    int32_t Count(int32_t modelId) { return static_cast<int32_t>(airport().GetModelList(modelId).size()); }

    // Of the content that will be gone: who waits by the road, what the café sells, and what the player does.
    void UseAll() {
        for (int32_t i = 0; i < 3; i++) {
            // The three stand side by side at columns 27, 28 and 29 of row 34, and the first alone
            // carries the request. With the reserver added below, the lost character is referred
            // to both from the world and from the list of those to come.
            const auto human = New<game::Human>(RefTo(&airport()), game::Human::TYPE_CUSTOMER, kLodger);
            human->Position = airport().GetCellCenter(27 + i, 34);
            human->inviteQuestId_ = i == 0 ? kReunion : -1;
            app().world_->Add(human);
            human->task_().AddStroll(28, 35, 10);
            app().reservers_.push_back(New<game::Reserver>(kLodger));
        }
        // A café must be standing already, so the airport has to be grown before UseAll is called.
        map::Building& cafe = *airport().GetModelList(ChipModel::ID_CAFE).at(0);
        cafe.SetGoods(std::array{kBun});
        cafe.parts_ = New<game::Parts>(data::PartsData::Get(kDoily), 1);
        game::Store::GetInstance().Add(*cafe.parts_);
        app().upgradeParts_.push_back(Array<int32_t>::Of({kDoily, 2, 4000}));
        data::QuestData::Get(kReunion).ChangeState(data::QuestData::STATE_CHALLENGE);
        S::SetChallengeQuest(kReunion);
        data::Character::Get(kLodger).repeater_ = 7;
        // That makes rank 11, the id of star_port in kAdded. Both added ranks vanish with the
        // second content, so the saved rank then has no record of its own.
        S::SetRank(kMoonPort + 1);
        ui::AppData::On(SaveData::FLAG_RANKUP);
    }

    // Everybody who asks a table meets only what the content has.
    static void ExpectNoBlanks() {
        for (const auto* table : velto::framework::data::DataManager::Classes())
            for (const auto* record : table->Present())
                EXPECT_FALSE(record->name_.IsNull()) << table->Name().ToUtf8() << " " << record->id_;
    }

    const fs::path sources_ = data_ / "sources", built_ = data_ / "built";
};

// Goes through three contents: with the added records, without them and with others altered, and
// with the added ones again. The same slot is carried through all of them, so what belongs to a
// lost record has to survive being saved by a game that doesn't have it.
TEST_F(ChangedContentTest, AnAirportOfBeforeIsPlayedOn) {
    Write("tables/zz.txt", kAdded);
    StartWithContent();
    NewGame();
    SilenceEvents();
    FullAirport::Grow(60, true);
    Place(kCarpet, 5, 5);
    Place(kFern, 40, 38);
    UseAll();
    PlayOn(500);
    const int32_t cafes = Count(ChipModel::ID_CAFE), planters = Count(kPlanter), bamboos = Count(kBamboo);
    const auto standing = [&] {  // the walls follow the others
        return static_cast<int32_t>(airport().GetBuildings().size()) - Count(ChipModel::ID_WALL);
    };
    // With 50 facilities besides the walls, 4 tea rooms and 2 ferns, 44 would have to stand after
    // the load. Both numbers are taken before the save, from the airport as it was played.
    const int32_t all = standing(), lost = Count(kTeaRoom) + Count(kFern);
    // Without these the later comparisons could hold simply because nothing was there to be lost
    // or altered.
    ASSERT_GT(Count(kTeaRoom), 0);
    ASSERT_GT(Count(kFern), 0);
    ASSERT_GT(bamboos, 0);
    ChipModel::Get(kTeaRoom).saleNum_ = 5;
    // A facility whose only partner will no longer exist: nothing else works out its combinations again.
    const auto single = [&]() -> map::Building& {
        // The list ends with the lambda, but the airport still holds the building, so the
        // reference that is returned stays good.
        const auto all = airport().GetBuildings();
        return **std::ranges::find_if(all, [](const auto& facility) {
            return !facility->combinations_.IsNull() && facility->Model().combinations_.IsNullOrEmpty();
        });
    };
    // 36 is the id of a combination in kAdded, so after the load this entry would name one without
    // a record. UpdateAroundAffinity is called below to see that it copes.
    single().combinations_[kTeaAndPrayers] = 1;
    ui::AppData::SaveGame();

    Write("tables/zz.txt", "");
    Change("tables/facilities/gardens.txt", "facility 110 planter", "    sizeWidth 2");
    Change("tables/facilities/gardens.txt", "facility 120 fountain", "    sizeWidth 1");
    Change("tables/facilities/gardens.txt", "facility 130 bamboo", "    flags visit");
    Change("tables/facilities/leisure.txt", "facility 43 pc_room", "    sizeWidth 1");
    // The model gets a plan to go with its new width, and so does the massage chair below.
    Write("archives/chip/pcroom.plan", "model pc_room\nenter down\nstay 0 0.5 0.5 0 down");
    Change("tables/facilities/leisure.txt", "facility 25 massage_chair", "    sizeWidth 2");
    Write("archives/chip/massagechair.plan", "model massage_chair\nenter down\nstay 0 0.5 0.5 0 down");
    StartWithContent();
    ui::AppData::LoadGame(kSlot);
    SilenceEvents();
    EXPECT_EQ(Count(ChipModel::ID_CAFE), cafes);
    EXPECT_EQ(Count(kPlanter), planters);
    EXPECT_EQ(Count(kBamboo), bamboos);
    EXPECT_EQ(standing(), all - lost);
    EXPECT_NO_THROW(single().UpdateAroundAffinity());
    const int64_t loaded = S::Gametime();
    PlayOn(2000);
    EXPECT_GT(S::Gametime(), loaded);
    ExpectNoBlanks();
    forms().Push(New<form::SubForm>(form::SubForm::TYPE_RANKUP_INFO));
    Frames(5);
    SaveAndLoad();
    PlayOn(300);
    ExpectNoBlanks();
    // This save is made without the added records. The checks after the next start therefore show
    // that their values passed through it, and not merely that the first save held them.
    ui::AppData::SaveGame();

    // If the content has a lost record again, it is as it was.
    Write("tables/zz.txt", kAdded);
    StartWithContent();
    ui::AppData::LoadGame(kSlot);
    SilenceEvents();
    EXPECT_EQ(ChipModel::Get(kTeaRoom).saleNum_, 5);
    EXPECT_EQ(data::Character::Get(kLodger).repeater_, 7);
    EXPECT_EQ(data::QuestData::Get(kReunion).state_, data::QuestData::STATE_CHALLENGE);
    PlayOn(300);
}

}  // namespace
}  // namespace tarnwick::savedata
