// The game's records, with the content that ships, through the game's own loader and save manager.
#include "base/Finally.h"
#include "base/common/cfg/Config.h"
#include "framework/map/data/ModelCore.h"
#include "framework/script/ScriptData.h"
#include "framework/util/VfUtil.h"
#include "game/S.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/CityData.h"
#include "game/data/flights/TourData.h"
#include "game/data/items/GoodsData.h"
#include "game/data/items/ItemData.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/data/story/QuestData.h"
#include "game/data/story/RankupData.h"
#include "host/Log.h"
#include "tests/game/data/TablesFixture.h"

namespace tarnwick::data {
namespace {

using testing::ElementsAre;
using velto::common::cfg::Config;
using velto::framework::map::data::ModelCore;

// The tests compare moments in a game's life by the bytes its tables would save: NewGame resets
// the records, Play changes them, and Blocks takes a copy that later changes don't touch.
class RecordsTest : public TablesFixture {
protected:
    // Seeding comes before saves_.NewGame, so that whatever it draws at random comes out alike
    // each time. Without that, blocks taken after two new games could not be compared byte for
    // byte.
    void NewGame() {
        velto::framework::util::VfUtil::SetRandomSeed(7);
        saves_.NewGame(0);
        S::SetSavedataVersion(20);
    }
    // Keyed by table name, with an entry also for tables whose BinId is -1, so a lookup with at()
    // finds any table in Classes().
    static std::map<std::string, std::vector<uint8_t>> Blocks() {
        std::map<std::string, std::vector<uint8_t>> blocks;
        for (RecordClass* table : DataManager::Classes()) {
            const Bytes block = table->SerializeAll();
            blocks[table->Name().ToUtf8()].assign(block.begin(), block.end());
        }
        return blocks;
    }

    // Something in every kind of field and in all that records add themselves.
    static void Play() {
        ChipModel& cafe = ChipModel::Get(ChipModel::ID_CAFE);
        cafe.ChangeState(ChipModel::STATE_FINDED);
        cafe.latestExamPoints_ = Ints::Of({1, 2, 3, 4});
        cafe.itemUseNum_.push_back({20, 3});
        cafe.SetGoodsFind(GoodsData::ID_SANDWICH);
        cafe.goodsLog_.push_back(Ints::Of({9, 1}));
        Character& guest = *Character::residents_.at(0);
        guest.ChangeState(Character::STATE_FINDED);
        guest.customerLog_->push_back({4, 1, 0});
        guest.eventCheckTable_ = {1, 100};
        // Needs more than 32 bits: cut to that width anywhere on the way through a save, it would
        // come back as 0.
        CityData::Get(1).lastMapPlaneTime_[2] = int64_t{1} << 40;
        AirplaneData::Get(0).improveType_ = AirplaneData::ImproveTypes::Quality;
        TourData& tour = TourData::Get(0);
        tour.city_ = CityData::Find(2);
        // One number lands at different indexes of two arrays. ASaveOutlivesChangesOfTheContent
        // later shortens both to one member and looks for the 33 at index 0 of satisfactionMax_.
        tour.satisfaction_[1] = tour.satisfactionMax_[0] = 33;
        QuestData::Get(QuestData::ID_PUBLICITY).ChangeState(QuestData::STATE_FINDED);
        QuestData::Get(QuestData::ID_PUBLICITY).completeCount_ = 2;
        QuestData::Get(QuestData::ID_PUBLICITY).rewardNum_ = 9;
        AirlineData::My().code_ = u"ZZZ";
        EventData::Get(EventData::ID_NEWGAME).executed_ = true;
        RankupData::Get(1).termsComplete_[1] = true;
        ItemData::Get(ItemData::ID_MEDAL).stock_ = 5;
    }
};

// Stored tables and saves rely on these.
TEST_F(RecordsTest, EveryTableHasItsPlaceAndItsSavedFields) {
    std::string list;
    for (RecordClass* table : DataManager::Classes()) {
        const DataFormat& format = table->Format();
        list += table->Name().ToUtf8();
        // Tables without a BinId are listed by their bare name; the others get "@id:number of
        // fields".
        if (format.BinId != -1)
            list += "@" + std::to_string(format.BinId) + ":" + std::to_string(format.Fields.size());
        list += " ";
    }
    // "CityData@41:10" reads as BinId 41 with ten fields. One string pins the order of the tables,
    // their ids and their field counts, so a field that is added or dropped shows up here.
    EXPECT_EQ(
        list,
        "AirlineData@42:7 AirplaneData@40:11 BuildCategoryData CategoryData Character@0:23 ChartChip "
        "ChipArea@10:3 ChipModel@4:27 CityData@41:10 CityEvent@51:1 CombinationData@18:1 CustomerZone@35:1 "
        "EventData@16:1 EventMessageData FairData@58:1 GameEventData@57:6 GoodsData@49:4 InterestData "
        "ItemData@1:15 ItemEffectData ManualData NewsData PartsData@56:4 QuestData@21:22 RankupData@61:2 "
        "TalkData TourData@50:3 VehicleData ");
    // Nested types are looked up by name, with a plus sign between the outer and the inner one, so
    // renaming or moving such an enum breaks the lookup.
    for (const char16_t* name :
         {u"data.AirplaneData+ImproveTypes", u"data.QuestData+DataType", u"data.TourData+ProgressStates"})
        EXPECT_TRUE(Types::Find(String(std::u16string_view(name))));
}

TEST_F(RecordsTest, LoadingTiesTheRecordsTogether) {
    const ChipModel& cafe = ChipModel::Get(ChipModel::ID_CAFE);
    // The core lists share their index with the ids of ChipModel. Since at() throws when out of
    // range, the check of index 0 below shows an entry that exists but holds null.
    const ModelCore& core = *ModelCore::Data(u"map").at(ChipModel::ID_CAFE);
    EXPECT_EQ(core.Name(), cafe.name_);
    EXPECT_TRUE(core.Check(ModelCore::Flags::Building) && !core.Check(ModelCore::Flags::NonDynamics));
    EXPECT_EQ(ModelCore::Data(u"map").at(0), nullptr);
    EXPECT_TRUE(ModelCore::Data(u"chart_map").at(10));

    const EventData& opening = EventData::Get(EventData::ID_NEWGAME);
    // A script points back to the record that holds it and to the name of the field it stands in.
    EXPECT_EQ(opening.execsScript_->BelongData, &opening);
    EXPECT_EQ(opening.execsScript_->BelongField, u"execsScript_");
    EXPECT_TRUE(opening.termsScript_->IsEmpty());
    EXPECT_EQ(ChipModel::Get(ChipModel::ID_BOOK_STORE).relativeItem_->relativeModel_->id_,
              ChipModel::ID_BOOK_STORE);
    EXPECT_EQ(TourData::Get(0).quest_->type_, QuestData::Types::Tour);

    // The links checked from here on are read after a new game. The reference cafe was taken
    // before it and is still used, so a new game has to leave the record objects where they are.
    NewGame();
    EXPECT_EQ(CityData::Get(2).mayorQuest_, QuestData::nationalMayors_.at(0));
    EXPECT_EQ(CityData::Get(1).residents_.at(0)->city_, 1);
    EXPECT_THAT(cafe.goods_.Span(), testing::Contains(GoodsData::ID_SANDWICH));
    EXPECT_EQ(cafe.customerZoneAffinity_[1], cafe.firstAffinity_[1] * 5);
    EXPECT_EQ(ChipModel::Get(ChipModel::Get(ChipModel::ID_VELTO_BOSATSU).outdoorModelId_).realModel_->id_,
              ChipModel::ID_VELTO_BOSATSU);
}

TEST_F(RecordsTest, TheTablesComeInThePlayersLanguage) {
    // The language is static and would carry over into whatever runs next in this process, so its
    // old value is captured here, before the loop changes it.
    const Finally asBefore([language = Config::LANGUAGE] { Config::LANGUAGE = language; });
    for (const auto& [language, name] : {std::pair{0, String(u"滑走路")}, {1, u"Runway"}}) {
        Config::LANGUAGE = language;
        // The names are read from the tables while loading, so the language has to be set first.
        Load();
        EXPECT_EQ(ChipModel::Get(ChipModel::ID_RUNWAY).name_, name);
    }
}

TEST_F(RecordsTest, ANewGameForgetsAndASaveRemembers) {
    NewGame();
    const auto fresh = Blocks();
    Play();
    const auto played = Blocks();
    // If Play changed nothing that is saved, the comparisons below would hold without proving
    // anything.
    EXPECT_NE(played, fresh);
    S::SetSavedataVersion(0);
    saves_.SaveGame();

    NewGame();
    EXPECT_EQ(Blocks(), fresh);
    EXPECT_NE(QuestData::Get(QuestData::ID_PUBLICITY).rewardNum_, 9);
    Load();  // as another run of the program would
    saves_.LoadGame(0);
    EXPECT_EQ(Blocks(), played);
    // This compares pointers: after Load the tour must refer to the city that Find returns now,
    // not to the one Play assigned.
    EXPECT_EQ(TourData::Get(0).city_, CityData::Find(2));
}

TEST_F(RecordsTest, StockOfAnyLengthIsSaved) {
    // The counts lie on both sides of the step in the length prefix. 127 entries take 127 * 16 =
    // 2032 bytes more than none; 128 take 2048 and 4 further bytes, 2052 in all.
    for (const int32_t count : {127, 128, 300}) {
        NewGame();
        ChipModel& tower = ChipModel::Get(ChipModel::ID_CONTROL_TOWER);
        tower.stocks_.clear();
        // Measured with the tower's stock emptied, so that the difference below comes from the
        // stock alone.
        const int32_t empty = ChipModel::Class().SerializeAll().Length();
        for (int32_t i = 0; i < count; i++)
            tower.PushStock(i, 5, u"");
        const Bytes block = ChipModel::Class().SerializeAll();
        EXPECT_EQ(block.Length() - empty, count * 16 + (count > 127 ? 4 : 0));
        // Another new game drops the entries pushed above, so those counted afterwards can only
        // come from the block.
        NewGame();
        ChipModel::Class().DeserializeAll(block);
        ASSERT_EQ(tower.stocks_.size(), count);
        EXPECT_EQ(tower.stocks_.back().Number, count - 1);
    }
}

TEST_F(RecordsTest, ARequestThatWasMadeInPlayBelongsToItsSave) {
    NewGame();
    const Ref<QuestData> made = New<QuestData>();
    // An id that the shipped content does not use; otherwise Find(1000) would still return a
    // record after the new game.
    made->id_ = 1000;
    made->dataType_ = QuestData::DataType::Random;
    made->name_ = u"急ぎの用";
    made->client_ = 3;
    made->completeScript_ = New<ScriptData>(Ints::Of({1, 500}));
    QuestData::Class().Add(made);
    saves_.SaveGame();
    NewGame();
    EXPECT_EQ(QuestData::Find(1000), nullptr);

    saves_.LoadGame(0);
    const QuestData& loaded = QuestData::Get(1000);
    EXPECT_EQ(loaded.name_, made->name_);
    EXPECT_EQ(loaded.client_, 3);
    // Neither this field nor conditionValue_ was set on the record above; a request rebuilt from a
    // save has to show -1 in both.
    EXPECT_EQ(loaded.groupId_, -1);
    EXPECT_EQ(loaded.conditionValue_, -1);
    EXPECT_EQ(ArgumentOf(loaded.completeScript_, 1), 500);
    EXPECT_EQ(loaded.termsScript_, nullptr);
}

TEST_F(RecordsTest, ASaveOutlivesChangesOfTheContent) {
    NewGame();
    Play();
    const auto played = Blocks();
    // Feeds a table the bytes saved during play, after its content has been changed by the test.
    const auto restore = [&](RecordClass& table) {
        table.DeserializeAll(Bytes::Of(played.at(table.Name().ToUtf8())));
    };

    // Three terms now. The flags follow the length of terms_: the true that Play stored at index 1
    // keeps its place, and the rest are false.
    RankupData::Get(1).terms_ = Ints2(3);
    restore(RankupData::Class());
    EXPECT_THAT(RankupData::Get(1).termsComplete_.Span(), ElementsAre(false, true, false));
    TourData::Get(0).members_ = Ints2(1);
    restore(TourData::Class());
    EXPECT_THAT(TourData::Get(0).satisfactionMax_.Span(), ElementsAre(33));

    QuestData& once = QuestData::Get(QuestData::ID_LANDOWNER);
    once.completeCount_ = 1;
    // Taken while the request has a completion count but no infinity flag; the flag is set before
    // reading, so the block meets a record of another kind than the one that wrote it.
    const Bytes requests = QuestData::Class().SerializeAll();
    once.flag_ |= QuestData::FLAG_INFINITY;
    EXPECT_NO_THROW(QuestData::Class().DeserializeAll(requests));

    // Every table has lost all its rows.
    for (RecordClass* table : DataManager::Classes())
        table->LoadAll(u"");
    for (RecordClass* table : DataManager::Classes()) {
        if (table->Format().BinId == -1) continue;
        // With no rows left, the block has no record to go to. The table must still give back the
        // same bytes, so that a save keeps the data of rows the content lacks.
        restore(*table);
        EXPECT_TRUE(table->Present().empty());
        EXPECT_THAT(table->SerializeAll().Span(),
                    testing::ElementsAreArray(played.at(table->Name().ToUtf8())));
    }
}

TEST_F(RecordsTest, DamageInABlockIsAnErrorAtWorst) {
    constexpr size_t kPlaces = 60;
    host::SetLogSink([](std::string_view) {});
    NewGame();
    Play();
    const auto played = Blocks();
    for (RecordClass* table : {&ChipModel::Class(), &Character::Class(), &CityData::Class(),
                               &TourData::Class(), &QuestData::Class()}) {
        const std::vector<uint8_t>& good = played.at(table->Name().ToUtf8());
        // The step spreads at most 60 places over a block: 600 bytes give a step of 11 and 55
        // places. A block shorter than 60 bytes is hit at every byte.
        for (size_t at = 0; at < good.size(); at += good.size() / kPlaces + 1) {
            const Bytes block = Bytes::Of(good);
            // One byte is damaged per attempt, starting again from the good bytes: at odd places
            // the low seven bits flip, at even places all eight.
            block[at] ^= at % 2 ? 0x7F : 0xFF;
            // A block may be refused with an Exception or be read with wrong values; anything else
            // thrown would fail the test.
            try {
                table->DeserializeAll(block);
            } catch (const Exception&) {
            }
        }
    }
    NewGame();
    // Play pushed an entry here and the damaged blocks were read over it, so an empty list shows
    // that a new game clears up after both.
    EXPECT_EQ(ChipModel::Get(ChipModel::ID_CAFE).itemUseNum_.size(), 0);
}

}  // namespace
}  // namespace tarnwick::data
