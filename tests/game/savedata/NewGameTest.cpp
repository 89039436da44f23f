// The first morning, and what it inherits.
#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "game/data/facilities/CombinationData.h"
#include "game/data/items/GoodsData.h"
#include "game/form/GameForm.h"
#include "game/game/reports/HotelRecord.h"
#include "game/savedata/TakeData.h"
#include "tests/game/FullAirport.h"
#include "tests/game/savedata/Blocks.h"

namespace tarnwick::savedata {
namespace {

using namespace data;
using testing::ElementsAre;
using testing::IsEmpty;
using ui::AppData;

// Begins games and checks both the state of the first morning and what an earlier game hands on.
// The inheritance is a TakeData: saving a game collects it into the system record, and a new game
// draws on it. Tests that need a certain inheritance set the fields of the app's own TakeData
// before they call NewGame. Packed and Read go through the same streams without a game, so that
// single bytes of the format can be altered and read back.
class NewGameTest : public GameFixture {
protected:
    static Bytes Packed(const TakeData& take) {
        java::io::ByteArrayOutputStream stream;
        take.Serialize(stream);
        return stream.ToByteArray();
    }
    static Ref<TakeData> Read(const Bytes& block) {
        java::io::ByteArrayInputStream stream(block);
        const auto take = New<TakeData>();
        take->Deserialize(stream);
        return take;
    }
};

TEST_F(NewGameTest, ItBeginsOnAnAprilMorningWithThePlayersNames) {
    // Taken before the named game overwrites it. The game begun without names at the end must
    // bring it back.
    const String ownCode = AirlineData::My().code_;
    NewGame(1, u"Fell Field", u"FFA");
    EXPECT_EQ(S::Gametime(), 284'400'000);
    EXPECT_EQ(S::System::CurrentSave(), 1);
    EXPECT_THAT((std::vector{CityData::Get(0).name_, AirlineData::My().name_, AirlineData::My().code_}),
                ElementsAre(String(u"Tarn"), String(u"Fell Field"), String(u"FFA")));
    // One landing slot is taken from the start, and -1 marks the other two as empty.
    EXPECT_THAT(app().landingSlot_.Span(), ElementsAre(testing::Ne(-1), -1, -1));
    EXPECT_EQ(app().hotelLog_.at(0)->Month, 4);
    EXPECT_EQ(app().dayReport_()->month_, 4);
    EXPECT_EQ(S::System::strMoneyHighscoreName(), u"Tarnwick");  // the first to have had that much

    const ChipModel& gate = ChipModel::Get(ChipModel::ID_BOARDING_GATE);
    const Ref<map::Building> built = airport().GetModelList(gate.id_).at(0);
    EXPECT_TRUE(built->initialBuild_ && gate.acquired_ && gate.builded_);
    // The first gate bears number 1, and the model already stands at 2, the number for the next.
    EXPECT_EQ(std::pair(built->number_, gate.Number()), std::pair(1, 2));
    EXPECT_EQ(gate.state_, ChipModel::STATE_UNFINDED);
    EXPECT_FALSE(ChipModel::data().FirstWhere([](const ChipModel& model) { return model.new_; }));

    NewGame();
    EXPECT_EQ(AirlineData::My().code_, ownCode);
}

TEST_F(NewGameTest, WrongChoicesLeaveNoGame) {
    // A single name is too few, and the next list holds numbers where names belong. Both must fail
    // before anything of a game exists.
    EXPECT_ANY_THROW(AppData::NewGame(0, {String(u"Tarn")}));
    EXPECT_ANY_THROW(AppData::NewGame(0, {1, 2, 3, 4}));
    EXPECT_FALSE(S::Current() || app().world_);
}

TEST_F(NewGameTest, ButForItsInheritanceASecondGameIsLikeTheFirst) {
    const int64_t start = host::Clock::UtcMillis();
    // Clock and inheritance are put back each time, so whatever still differs was left over by the
    // game in between.
    const auto begin = [&] {
        host::Clock::SetUtcMillis(start);
        app().take_ = New<TakeData>();
        NewGame();
        AppData::SaveGame();
        return std::pair(StoredRecord(), Object::Living());
    };
    const auto [first, objects] = begin();
    FullAirport::Grow(20, false);
    app().ChangeWeather(AppData::Weathers::Rain);
    SaveAndLoad();

    const auto [second, objectsAfter] = begin();
    EXPECT_THAT(DifferingBlocks(first, second), IsEmpty());
    // DifferingBlocks looks at the byte blocks alone, so the numbers of the record need
    // comparisons of their own.
    EXPECT_TRUE(std::ranges::equal(Unpacked(first)->ints(), Unpacked(second)->ints()));
    EXPECT_TRUE(std::ranges::equal(Unpacked(first)->lngs(), Unpacked(second)->lngs()));
    EXPECT_LT(objectsAfter, objects + 100);  // the pictures of what was built may stay, but no map or agent
}

TEST_F(NewGameTest, ALaterGameInheritsAShare) {
    constexpr int32_t kStatue = ChipModel::ID_VELTO_BOSATSU;
    const int32_t fan = Character::initCustomers_.at(0)->id_, material = ItemData::materials_.at(0)->id_;
    // The stock before the five below is the measure for the later check. Five statues pass on 1
    // and a count of 50 passes on 10, a fifth in both cases, while the 4 flyers and 2 medals
    // arrive in full.
    const int32_t statues = ChipModel::Get(kStatue).GetStockNum();
    ChipModel::Get(kStatue).acquired_ = true;
    for (int32_t number = 1; number <= 5; number++)
        ChipModel::Get(kStatue).PushStock(number, 0, u"");
    Character::Get(fan).repeater_ = 50;
    CombinationData::Get(0).ChangeState(CombinationData::STATE_FINDED);
    ChipModel::Get(ChipModel::ID_CAFE).AddItemUseNum(ItemData::Get(material), 2);
    GoodsData::Get(GoodsData::ID_SANDWICH).ChangeState(GoodsData::STATE_FINDED);
    GoodsData::Get(GoodsData::ID_SANDWICH).level_ = 3;
    ItemData::Get(ItemData::ID_FLYER).flag_ |= ItemData::FLAG_TAKE;
    game::Store::GetInstance().Add(ItemData::Get(ItemData::ID_FLYER), 4);
    app().take_->takeMedals_ = 2;
    // Two kinds with three parts of level 1 and one of level 3 each make 8 parts. The new game has
    // 8 as well, but shared out otherwise: 7 of the first kind at level 1, and 1 of the second at
    // level 3.
    for (const int32_t id : {PartsData::ID_SPEED_REGI, PartsData::ID_CASHLESS})
        for (const int32_t level : {1, 1, 1, 3})
            game::Store::GetInstance().Add(game::Parts(PartsData::Get(id), level));

    AppData::SaveGame();
    const Bytes collected = S::System::binTake();
    // Saving the same game again must not collect its things a second time.
    AppData::SaveGame();
    EXPECT_TRUE(std::ranges::equal(collected, S::System::binTake()));

    // A game that is only begun adds nothing.
    Boot();
    // The first of these games receives the inheritance and is dropped at once. If it passed
    // anything on, the second would find more than the amounts checked below.
    NewGame();
    NewGame();
    const game::Store& store = game::Store::GetInstance();
    EXPECT_EQ(ChipModel::Get(kStatue).GetStockNum(), statues + 1);
    EXPECT_EQ(Character::Get(fan).repeater_, 10);
    EXPECT_EQ(CombinationData::Get(0).state_, CombinationData::STATE_FINDED);
    EXPECT_TRUE(ChipModel::Get(ChipModel::ID_CAFE).CheckItemUseFind(ItemData::Get(material)));
    // That the material suits the café is still known, but how often it was used begins at 0
    // again.
    EXPECT_EQ(ChipModel::Get(ChipModel::ID_CAFE).GetItemUseNum(ItemData::Get(material)), 0);
    EXPECT_EQ(GoodsData::Get(GoodsData::ID_SANDWICH).level_, 3);
    EXPECT_EQ(ItemData::Get(ItemData::ID_FLYER).GetStock(), 4);
    EXPECT_EQ(ItemData::Get(ItemData::ID_MEDAL).GetStock(), 2);
    EXPECT_EQ(store.GetStock(game::Parts(PartsData::Get(PartsData::ID_SPEED_REGI), 1)), 7);
    EXPECT_EQ(store.GetStock(game::Parts(PartsData::Get(PartsData::ID_CASHLESS), 3)), 1);
    EXPECT_EQ(store.GetTotal(), 8);
    EXPECT_TRUE(AppData::CheckAlreadyEvent(EventData::ID_GET_PARTS)) << "parts would be explained again";
}

TEST_F(NewGameTest, NobodyExplainsTheInheritanceBeforeTheWelcome) {
    app().take_->takeItemNum_[ItemData::materials_.at(0)->id_] = 3;
    app().take_->takeItemNum_[ItemData::ID_PHONE] = 1;
    NewGame();
    // These frames pass on the title, where a window about the inherited items would already show.
    // Once the game's own form is up, the talk that comes must belong to the event of the new
    // game.
    Frames(10);
    EXPECT_TRUE(IsOnTop<form::TitleForm>());
    forms().ChangeCurrentForm(app().frmGame_);
    Until([] { return Shows(form::SubForm::TYPE_TALK); });
    EXPECT_TRUE(AppData::CheckRunningEvent(EventData::ID_NEWGAME));
}

TEST_F(NewGameTest, TheInheritanceOutlivesChangesOfItsFormatAndOfTheTables) {
    EXPECT_GE(Packed(TakeData()).Length(), 75);  // fields are only ever added

    TakeData larger;
    larger.takeModelNum_ = TakeData::Counts(5000);
    // 4999 is the last of the 5000 entries. The block has to be read whole despite its length, and
    // entry 3 must keep its value.
    larger.takeModelNum_[3] = larger.takeModelNum_[4999] = 2;
    const Bytes block = Packed(larger);
    EXPECT_EQ(Read(block)->takeModelNum_[3], 2);
    constexpr int32_t kVersionAt = 6, kFirstIdAt = 15;
    // The version is four bytes behind the letters V, E and R, and byte 6 is the last of them.
    // Under version 9 the counts aren't taken from the block, so entry 3 reads 0. The next change
    // comes on top of this one, spoils the first id and has the block refused.
    block[kVersionAt] = 9;
    EXPECT_EQ(Read(block)->takeModelNum_[3], 0);
    block[kFirstIdAt] = 0xFF;
    EXPECT_THROW(Read(block), Exception);
}

TEST_F(NewGameTest, ADamagedInheritanceDoesNotStopEveryStart) {
    Boot();  // leaves a backup
    const Bytes whole = S::System::binTake();
    // The letters and the version are there, but a single byte follows, so reading breaks off
    // after the beginning. The next start has to report one error, which is counted below, and go
    // back to the backup.
    S::System::SetBinTake(Bytes::Of({'V', 'E', 'R', 0, 0, 0, 11, 0x7F}));
    AppData::SaveSystem();
    Boot();
    errors_++;
    EXPECT_TRUE(std::ranges::equal(S::System::binTake(), whole));
}

}  // namespace
}  // namespace tarnwick::savedata
