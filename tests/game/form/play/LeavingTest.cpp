// The player leaves the game over some window, such as a newspaper: what is kept, and what comes again.
#include <sys/resource.h>

#include "base/teskel/form/DialogForm.h"
#include "base/teskel/form/UnaskedForms.h"
#include "base/teskel/io/PlayerPrefs.h"
#include "framework/script/ScriptData.h"
#include "framework/script/ScriptEngine.h"
#include "game/Announcements.h"
#include "game/component/MenuComponent.h"
#include "game/data/items/CategoryData.h"
#include "game/data/items/ItemData.h"
#include "game/data/story/GameEventData.h"
#include "game/data/story/QuestData.h"
#include "game/form/ChartForm.h"
#include "game/form/play/Play.h"
#include "game/formula/CustomFormula.h"
#include "game/game/Store.h"
#include "game/panel/MainPanel.h"
#include "game/savedata/SaveInfo.h"
#include "game/ui/DataPack.h"
#include "tests/game/PlayFixture.h"

namespace tarnwick::form {
namespace {

using namespace play;
using velto::teskel::form::UnaskedForms;
using velto::teskel::ui::IApplication;
using Ints = Array<int32_t>;

// Plays the end and the next start of the program within one process, and a full disk by a limit
// on the size of files.
class LeavingTest : public PlayFixture {
protected:
    // The end of the program, and the next start.
    void LeaveAndComeBack() {
        // The save is loaded over the play that is still running. A failed assertion leaves just
        // this method, so the test itself goes on after it.
        ASSERT_TRUE(saves().SaveAtEnd());
        AppData::LoadGame(kAutoSlot);
        ShowPlayScreen();
    }
    // The limit holds for the whole process and for each file it writes, so it has to be lifted
    // again before anything else is saved. Only the soft limit is lowered; with the hard one left
    // open it can be raised again.
    static void LimitFiles(rlim_t bytes) {
        const rlimit limit{bytes, RLIM_INFINITY};
        ::setrlimit(RLIMIT_FSIZE, &limit);
    }
    // 10'000 bytes are too few for a save. The result is false if the program stays open to ask
    // the player first. The limit is lifted before returning, so there is room again when he
    // answers.
    bool ClosesAtOnceWithAFullDisk() {
        LimitFiles(10'000);
        const bool ends = IApplication::GetCurrentApp()->Callbacks().OnClose();
        LimitFiles(RLIM_INFINITY);
        // The failed save is reported as an error. This is the number the test expects, and it has
        // to keep up with those that were reported.
        errors_++;
        return ends;
    }
    // The window that is on top.
    void Read() {
        // Presses until another window is on top, as a talk may have several pages. The comparison
        // is by object, so a second talk that follows the first counts as another window.
        const Ref<Object> shown = forms().GetTopForm();
        for (int32_t presses = 0; presses < 20 && forms().GetTopForm() == shown; presses++) {
            Keys({"Return"});
            Frames(5);
        }
    }
};

// Begins with the script of one event just started and no frame run since, so each test decides
// what else happens in that same step.
class NewspaperTest : public GameFixture {
protected:
    // Publishes some news, of which somebody speaks afterwards.
    NewspaperTest() {
        const data::EventData& ninthYear = data::EventData::Get(18);
        SilenceEvents(&ninthYear);
        forms().ChangeCurrentForm(app().frmGame_);
        Frames(5);
        AppData::ExecuteScript(ninthYear.execsScript_);
    }

    // The window that has just come gets 20 frames before the key, and 5 more to react to it.
    void Press(const char* key) {
        Frames(20);
        Keys({key});
        Frames(5);
    }
    void LeaveAndComeBack() {
        Frames(5);
        ASSERT_TRUE(saves().SaveAtEnd());
        AppData::LoadGame(kAutoSlot);
        forms().ChangeCurrentForm(app().frmGame_);
        Frames(5);
    }
};

TEST_F(NewspaperTest, IsReadBeforeAnybodySpeaksOfIt) {
    Frames(5);
    EXPECT_TRUE(Shows(SubForm::TYPE_DIALOG)) << "it is announced";
    Press("Return");
    EXPECT_TRUE(Shows(SubForm::TYPE_NEWS));
    Press("Escape");
    EXPECT_TRUE(Shows(SubForm::TYPE_TALK));
}

// Follows how far the reading has got over three leaves: over the announcement, over the newspaper
// and over the talk after it.
TEST_F(NewspaperTest, WhoLeavesTheGameOverItFindsItAgain) {
    LeaveAndComeBack();
    EXPECT_TRUE(Shows(SubForm::TYPE_DIALOG));
    Press("Return");
    // The newspaper itself is open now. It doesn't count as read until it is closed, so coming
    // back begins with its announcement again.
    LeaveAndComeBack();
    EXPECT_TRUE(Shows(SubForm::TYPE_DIALOG));
    Press("Return");
    Press("Return");
    EXPECT_TRUE(Shows(SubForm::TYPE_TALK));
    // The newspaper has been closed, so just the talk comes again.
    LeaveAndComeBack();
    EXPECT_TRUE(Shows(SubForm::TYPE_TALK));
    for (int32_t presses = 0; presses < 10 && Shows(SubForm::TYPE_TALK); presses++)
        Press("Return");
    EXPECT_EQ(forms().GetFormsNum(), 1) << "that was all";
}

TEST_F(LeavingTest, WhoLeavesTheGameOverATalkIsGivenEverythingOnce) {
    using formula::CustomFormula;
    using Lines = Array<Ints>;
    using velto::framework::script::ScriptData;
    constexpr int32_t kInner = 18;
    const Ints talk = Ints::Of({CustomFormula::TALK, 0});
    const auto give = [](int32_t money) { return Ints::Of({CustomFormula::MONEY, money}); };
    // The inner event is run from the middle of the outer script, so the save has to keep a
    // position in both.
    data::EventData::Get(kInner).execsScript_ = New<ScriptData>(Lines::Of({give(1), talk, give(10), talk}));
    const int64_t money = S::Money();
    // Each amount is a decimal place of its own. One given twice would show as a 2 in the sum and
    // one lost as a 0: 1 + 10 + 100 + 1000 + 10'000 + 100'000 = 111'111. There are two talks in
    // the inner script, two in the outer and one in the script below, which makes five.
    AppData::ExecuteScript(New<ScriptData>(Lines::Of(
        {give(100), Ints::Of({CustomFormula::EVENT, kInner}), give(1000), talk, give(10'000), talk})));
    AppData::ExecuteScript(New<ScriptData>(Lines::Of({talk, give(100'000)})));
    Frames(5);
    int32_t talks = 0;
    for (; Shows(SubForm::TYPE_TALK) && talks < 20; talks++) {
        // The game is left over each talk before it is read, so each one has to come a second time
        // while the money before it must not.
        LeaveAndComeBack();
        ASSERT_TRUE(Shows(SubForm::TYPE_TALK)) << "it comes again";
        Read();
    }
    EXPECT_EQ(talks, 5);
    EXPECT_EQ(S::Money() - money, 111'111);
}

TEST_F(LeavingTest, WhoLeavesTheGameOverAPresentHasIt) {
    using formula::CustomFormula;
    using velto::framework::script::ScriptData;
    const data::ItemData& medal = data::ItemData::Get(data::ItemData::ID_MEDAL);
    const int64_t money = S::Money(), medals = medal.GetStock();
    // Unlike a talk, a present isn't shown again after coming back: the three medals are already
    // in stock, and the script goes on to what follows.
    const Ints gift = Ints::Of({CustomFormula::GIFT, medal.id_, 3});
    AppData::ExecuteScript(New<ScriptData>(Array<Ints>::Of(
        {Ints::Of({CustomFormula::MONEY, 1}), gift, Ints::Of({CustomFormula::MONEY, 10}), gift})));
    for (int32_t presents = 1; presents <= 2; presents++) {
        Frames(5);
        ASSERT_TRUE(Shows(SubForm::TYPE_GIFT));
        LeaveAndComeBack();
        // 3 after the first present and 6 after the second: neither lost nor given twice.
        EXPECT_EQ(medal.GetStock() - medals, 3 * presents);
    }
    EXPECT_EQ(forms().GetFormsNum(), 1);
    EXPECT_EQ(S::Money() - money, 11);
}

TEST_F(GameFixture, WhoLeavesTheGameOverThePedlarKeepsWhatHeHasBought) {
    const data::EventData& visit = data::EventData::Get(data::EventData::ID_SPECIALSHOP_ENTER);
    SilenceEvents(&visit);
    forms().ChangeCurrentForm(app().frmGame_);
    Frames(5);
    app().MakeSpecialSale();
    AppData::ExecEvent(visit.id_);
    // Some talk comes before the shop opens; the bound ends the test if it doesn't.
    for (int32_t presses = 0; presses < 20 && !Shows(SubForm::TYPE_SPECIAL_SHOP); presses++) {
        Keys({"Return"});
        Frames(20);
    }
    ASSERT_TRUE(Shows(SubForm::TYPE_SPECIAL_SHOP));
    // Enough for whatever he offers, so the purchase can't fail for its price.
    S::SetMoney(10'000'000);
    Keys({"Right", "Return"});
    Frames(20);
    ASSERT_FALSE(Shows(SubForm::TYPE_SPECIAL_SHOP)) << "he hands it over";
    const int64_t left = S::Money();
    ASSERT_LT(left, 10'000'000);
    const auto owned = [] { return game::Store::GetInstance().GetTotal(); };
    const int32_t total = owned();

    // The game is left while the goods are being handed over. Money and goods have to agree in the
    // save: the price is paid and the ware is there.
    ASSERT_TRUE(saves().SaveAtEnd());
    AppData::LoadGame(kAutoSlot);
    EXPECT_EQ(S::Money(), left);
    EXPECT_EQ(owned(), total);
    EXPECT_GT(S::SpecialsaleTime(), S::Gametime()) << "he will come again";
}

TEST_F(GameFixture, NobodyAsksForAPlaceAgainOnceTheChoiceIsGone) {
    const data::EventData& question = data::EventData::Get(data::EventData::ID_INVITE_SPOT_SELECT);
    SilenceEvents(&question);
    forms().ChangeCurrentForm(app().frmGame_);
    Frames(5);
    app().frmGame_->GuideSpotMode(*data::QuestData::invites_.at(0), {});
    // The talk asks for a place for the choice that has just begun, and makes sense only as long
    // as that lasts.
    AppData::ExecEvent(question.id_, u"Wren");
    Frames(5);
    ASSERT_TRUE(Shows(SubForm::TYPE_TALK));
    // Saving at the end gives up the choice of a place. The question therefore has to vanish both
    // from the play that goes on and from the save.
    ASSERT_TRUE(saves().SaveAtEnd());
    Frames(10);
    EXPECT_FALSE(Shows(SubForm::TYPE_TALK)) << "the disk was full, and he has gone on";
    AppData::LoadGame(kAutoSlot);
    forms().ChangeCurrentForm(app().frmGame_);
    Frames(10);
    EXPECT_FALSE(Shows(SubForm::TYPE_TALK));
}

TEST_F(NewspaperTest, WaitsUntilAWindowOfTheSameStepIsClosed) {
    // The script of the newspaper was started in the constructor, and no frame has run since, so
    // both want to open in the same step. The window on sale goes first, and the newspaper must
    // wait and not be lost.
    Screens().TellOnSale(data::ItemData::Get(data::ItemData::ID_MEDAL));
    Frames(5);
    EXPECT_TRUE(Shows(SubForm::TYPE_NEW_SALE));
    for (int32_t presses = 0; presses < 10 && Shows(SubForm::TYPE_NEW_SALE); presses++)
        Press("Return");
    EXPECT_TRUE(Shows(SubForm::TYPE_DIALOG));
    Press("Return");
    EXPECT_TRUE(Shows(SubForm::TYPE_NEWS));
}

TEST_F(LeavingTest, NothingIsInTheWayOfTheLastSave) {
    // States of the play screen, windows above it, the question about quitting, and the chart in
    // its place: from each of them the game must be able to save and end.
    const std::function<void()> kWays[] = {
        [&] { screen().BuildMode(&ChipModel::Get(ChipModel::ID_CAFE), nullptr, -1); },
        [&] { screen().ReplaceMode(nullptr); },
        [&] { screen().DestructMode(); },
        [&] { forms().Push(New<SubForm>(SubForm::TYPE_MAIN_MENU)); },
        [&] { forms().Push(New<SubForm>(SubForm::TYPE_HOTEL_INFO)); },
        [&] { forms().ShowTerminationDialog(); },
        [&] { forms().ChangeCurrentForm(app().frmChart_); },
    };
    for (const auto& enter : kWays) {
        // With 0 frames the save comes before the new state or window has run even once; with 5 it
        // has settled.
        for (const int32_t frames : {0, 5}) {
            enter();
            Frames(frames);
            // Another amount in each round, so that the save found below must be the one just made
            // and not that of the round before.
            S::SetMoney(S::Money() + 1);
            EXPECT_TRUE(saves().SaveAtEnd());
            EXPECT_EQ(savedata::SaveInfo::Find(kAutoSlot).value().money_, S::Money());
            EXPECT_EQ(forms().GetFormsNum(), 1);
            // The next way has to begin from the main state.
            screen().ChangeState(GameForm::STATE_MAIN);
        }
    }
}

// Land is cleared in a scene of a second, and the ticket is used up before that.
TEST_F(LeavingTest, WhoLeavesTheGameWhileLandIsClearedHasIt) {
    const auto lot = [] { return airport().Lot().Range(); };
    const map::Rect before = lot();
    forms().Push(New<SubForm>(SubForm::TYPE_HOTEL_INFO));
    Frames(5);
    screen().ExtentionMode(2);
    Frames(3);
    // Makes sure that the land isn't cleared yet when the game is left; otherwise the test would
    // pass without checking anything.
    ASSERT_EQ(lot(), before);
    LeaveAndComeBack();
    EXPECT_GT(lot().Width, before.Width);
}

// The item counts as used from the moment that it is opened.
TEST_F(LeavingTest, WhoLeavesTheGameWhileABoostIsOpenedHasIt) {
    // The stock is emptied first, so that the one item in the window is the one that Return opens.
    for (data::ItemData* item : data::ItemData::data().With(data::ItemData::FLAG_INVENTORY))
        item->SubStock(item->GetStock());
    const data::ItemData& amber = data::ItemData::Get(data::ItemData::ID_AUB);
    // Of two pieces one has to be left: 2 would mean that the item wasn't used and 0 that it was
    // used twice.
    data::ItemData::Get(amber.id_).AddStock(2);
    // The sum over the models shows the effect, whichever of them the boost has raised.
    const auto popularity = [] {
        int32_t sum = 0;
        for (const ChipModel& model : ChipModel::data())
            sum += model.GetQuality();
        return sum;
    };
    const int32_t before = popularity();
    forms().Push(New<SubForm>(SubForm::TYPE_STOCK));
    Frames(5);
    Keys({"Return"});
    ASSERT_TRUE(Shows(SubForm::TYPE_STOCK)) << "it is still being opened";
    LeaveAndComeBack();
    EXPECT_EQ(amber.GetStock(), 1);
    EXPECT_GT(popularity(), before);
}

TEST_F(LeavingTest, QuittingByTheMenuKeepsThePlay) {
    using Menu = component::MenuComponent;
    const int64_t money = S::Money() + 1;
    S::SetMoney(money);
    const auto window = New<SubForm>(SubForm::TYPE_MAIN_MENU);
    forms().Push(window);
    Frames(5);
    const auto menu = window->GetComponent<Menu>();
    menu->DecideMenu(menu->GetMenuItem(Menu::ID_EXIT));
    Frames(5);
    // The question stands on no, so Left has to come before Return.
    Keys({"Left", "Return"});
    Frames(10);
    EXPECT_FALSE(IsRunning());
    // The program has ended, so the record is read from the store itself and not through the state
    // of the game.
    velto::teskel::util::Property record;
    record.Load(StoredRecord(kAutoSlot));
    EXPECT_EQ(record.lngs[savedata::SaveData::SAVEL_MONEY], money);
}

TEST_F(LeavingTest, WhoQuitsWithAFullDiskReadsItAndIsAskedOnceMore) {
    const auto quit = [&] {
        forms().ShowTerminationDialog();
        Frames(5);
        Keys({"Left", "Return"});
        Frames(60);
    };
    LimitFiles(10'000);
    quit();
    LimitFiles(RLIM_INFINITY);
    // One error for the save that failed, as the quitting here doesn't go through the helper that
    // counts it.
    errors_++;
    ASSERT_TRUE(IsRunning());
    const auto question = As<velto::teskel::form::DialogForm>(forms().GetTopForm());
    ASSERT_TRUE(question);
    // 0003 is the file of the automatic save, so the player reads which one couldn't be written.
    EXPECT_TRUE(question->GetMessage().Contains(u"0003"));
    EXPECT_TRUE(UnaskedForms::Contains(question)) << "a double click on the first mustn't answer it";
    // Return alone says no: the play goes on, and there is still no automatic save.
    Keys({"Return"});
    Frames(60);
    EXPECT_TRUE(IsRunning());
    EXPECT_FALSE(savedata::SaveInfo::Find(kAutoSlot));

    // There is room again, so the same way out now saves and ends.
    quit();
    EXPECT_FALSE(IsRunning());
    EXPECT_TRUE(savedata::SaveInfo::Find(kAutoSlot));
}

TEST_F(LeavingTest, WhoClosesTheWindowWithAFullDiskIsAskedFirstAndMayGoOn) {
    // The talk is there to show that the question comes above it and that saying no leads back to
    // it unharmed.
    AppData::ExecuteScript(New<velto::framework::script::ScriptData>(
        Array<Ints>::Of({Ints::Of({formula::CustomFormula::TALK, 0})})));
    Frames(5);
    for (int32_t times = 0; times < 2; times++) {
        ASSERT_TRUE(Shows(SubForm::TYPE_TALK)) << "he hasn't heard it yet";
        EXPECT_FALSE(ClosesAtOnceWithAFullDisk());
        EXPECT_TRUE(Message().Contains(u"0003"));
        Keys({"Return"});
        Frames(20);
    }
    EXPECT_FALSE(ClosesAtOnceWithAFullDisk());
    // No frame lies between the two calls, so the second must not count as an answer to the
    // question. After 20 frames it does, and the program ends although the disk is still full.
    EXPECT_FALSE(IApplication::GetCurrentApp()->Callbacks().OnClose()) << "it was a double click";
    Frames(20);
    EXPECT_TRUE(ClosesAtOnceWithAFullDisk()) << "he insists";
    Frames(5);
    EXPECT_FALSE(IsRunning());
}

TEST_F(LeavingTest, TheQuestionIsNotHiddenBehindANameThatIsBeingWritten) {
    // A panel for writing a name is open. If it stayed on top, the question would wait unseen and
    // Return would go to the panel.
    New<panel::MainPanel>(u"飛行機の名前変更", u"Wren", 10)->Show(Canvas::GetInstance(), nullptr);
    Frames(5);
    ASSERT_FALSE(ClosesAtOnceWithAFullDisk());
    Frames(5);
    Keys({"Return"});
    Frames(20);
    EXPECT_TRUE(forms().GetTopForm()->CheckMainWindow()) << "he has said no";
}

TEST_F(LeavingTest, WhoMakesRoomBeforeHeSaysYesIsSaved) {
    ASSERT_FALSE(ClosesAtOnceWithAFullDisk());
    Frames(5);
    // The helper has already lifted the limit, so saying yes has to try the save once more and not
    // simply end without it.
    Keys({"Left", "Return"});
    Frames(60);
    EXPECT_FALSE(IsRunning());
    EXPECT_TRUE(savedata::SaveInfo::Find(kAutoSlot));
}

TEST_F(LeavingTest, AFullDiskLosesASettingAndNotTheGame) {
    using velto::teskel::io::PlayerPrefs;
    PlayerPrefs::SetInt(u"a setting", 1);
    // With 0 bytes nothing at all can be written to a file. Neither call may throw, but each of
    // the two reports its error.
    LimitFiles(0);
    EXPECT_NO_THROW(PlayerPrefs::Save());
    EXPECT_NO_THROW(AppData::SaveSystem());
    LimitFiles(RLIM_INFINITY);
    errors_ += 2;
}

// The clock stands while one builds, so the time doesn't tell which save is further on.
TEST_F(LeavingTest, WhoContinuesTheOlderSaveByMistakeCanHaveTheOtherBack) {
    AppData::SaveGame();
    // One coin less makes the automatic save differ from the manual one, so the files can be told
    // apart by their contents.
    S::SetMoney(S::Money() - 1);
    ASSERT_TRUE(saves().SaveAtEnd());
    const auto built = host::Files::Read(data_ / "rs/0003");
    AppData::LoadGame(kSlot);
    ShowPlayScreen();
    // The play continued from the manual save now overwrites the automatic one, whose former
    // contents have to be found under the name with _kept1.
    ASSERT_TRUE(saves().SaveAtEnd());
    EXPECT_NE(host::Files::Read(data_ / "rs/0003"), built);
    EXPECT_EQ(host::Files::Read(data_ / "rs/0003_kept1"), built);
}

// What the day report tells of happens when its window closes.
TEST_F(LeavingTest, WhoLeavesTheGameOverTheDayReportFindsTheBooksClosed) {
    const size_t days = app().dayReports_.size();
    Screens().TellDayReport();
    Frames(5);
    // Leaving counts as closing the window: the books get exactly one more day, and the report
    // isn't shown a second time.
    LeaveAndComeBack();
    EXPECT_EQ(app().dayReports_.size(), days + 1);
    EXPECT_EQ(forms().GetFormsNum(), 1);
}

TEST_F(LeavingTest, WhatTheShopHasSoldIsKeptUnderTheNoticeThatTellsOfIt) {
    // Nothing is on sale except the two things chosen below, so their places in the shop are
    // known.
    for (data::ItemData& item : data::ItemData::data())
        item.saleNum_ = 0;
    for (ChipModel& model : ChipModel::data())
        model.saleNum_ = 0;
    data::ItemData& ware = *data::ItemData::InCategory(data::CategoryData::ID_ITEM).at(0);
    // A design that comes to the shop and can be bought once. It is set to undiscovered, because
    // it is the buying that makes it known and brings up the notice.
    ChipModel& design = *ChipModel::data().FirstWhere(
        [](auto& one) { return one.arrivalCategory_ != -1 && one.Check(ChipModel::FLAG_UNIQUE); });
    ware.saleNum_ = design.saleNum_ = 1;
    design.state_ = ChipModel::STATE_UNFINDED;
    S::SetMoney(10'000'000);
    const int64_t stock = ware.GetStock();
    // Marked as done already, so that the talk after a purchase doesn't come between the two.
    data::EventData::Get(data::EventData::ID_PURCHASE_FINISH).executed_ = true;
    forms().Push(New<SubForm>(SubForm::TYPE_SHOP));
    Frames(5);
    const auto buyNext = [&] {
        for (const char* key : {"Down", "Return"}) {
            Keys({key});
            Frames(4);
        }
    };
    buyNext();
    // The first purchase is the ware and the second the design, whose notice is then on top when
    // the game is left.
    buyNext();
    ASSERT_TRUE(Shows(SubForm::TYPE_NEW_BUILD));
    const int64_t left = S::Money();

    LeaveAndComeBack();
    // One piece of each and the money unchanged: neither purchase is lost, paid again or delivered
    // twice.
    EXPECT_EQ(ware.GetStock(), stock + 1);
    EXPECT_EQ(S::Money(), left);
    EXPECT_EQ(design.state_, ChipModel::STATE_FINDED);
    EXPECT_EQ(design.GetStockNum(), 1);
}

// The clock stands while one builds, so the save of the day doesn't come.
TEST_F(LeavingTest, WhatWasBuiltOutlivesAPowerCut) {
    screen().BuildMode(&ChipModel::Get(ChipModel::ID_CAFE), nullptr, -1);
    Frames(5);
    S::SetMoney(12'345);
    // Leaving the mode for building has to save by itself. Nothing here asks for a save, and the
    // odd amount of money shows that the one found was made after it was set.
    Keys({"Escape"});
    Frames(20);
    ASSERT_TRUE(screen().IsMainState());
    EXPECT_EQ(savedata::SaveInfo::Find(kAutoSlot).value().money_, 12'345);
}

// The script that fails waits in the save, so the same error comes each time that the player continues.
TEST_F(LeavingTest, TheLastSoundSaveOutlivesAFaultInTheAirportItself) {
    using velto::framework::script::ScriptData;
    constexpr int32_t kNothing = 99'999, kDelay = 30;
    // There is no item with this id, so the script fails as soon as it runs.
    const Ints fault = Ints::Of({formula::CustomFormula::RESEARCH_ITEM, kNothing});
    // The delay lets the program end before the script is due, so the script goes into the save
    // while the airport is still sound.
    velto::framework::script::ScriptEngine::instance().Execute(New<ScriptData>(Array<Ints>::Of({fault})),
                                                               nullptr, nullptr, 0, kDelay);
    End();
    const Bytes sound = StoredRecord(kAutoSlot);
    ASSERT_FALSE(sound.IsNullOrEmpty());
    for (int32_t start = 0; start < 5; start++) {
        Boot();
        AppData::LoadGame(kAutoSlot);
        forms().ChangeCurrentForm(app().frmGame_);
        // 60 frames are twice the delay, enough for the script to fail after each loading.
        Frames(2 * kDelay);
        EXPECT_EQ(host::Errors::Count(), ++errors_);
        // Closes the message about the error, after which the program ends by itself.
        Keys({"Return"});
        Frames(5);
        ASSERT_FALSE(IsRunning());
        End();
        // However often the player starts, the faulty play must not replace the record from which
        // he continues.
        EXPECT_TRUE(std::ranges::equal(StoredRecord(kAutoSlot), sound));
    }
    // The airport with the error is put aside in a directory of its own. It must not take the
    // place of a kept save, which is there for the player.
    EXPECT_TRUE(host::Files::Exists(data_ / "rs/error/0003"));
    EXPECT_FALSE(host::Files::Exists(data_ / "rs/0003_kept1"));
}

// The error leaves an airport with which nobody can play on, so that one isn't saved.
TEST_F(LeavingTest, AnErrorWhileTheGameEndsLeavesTheLastSave) {
    using velto::framework::script::ScriptData;
    const Ints fault = Ints::Of({formula::CustomFormula::RESEARCH_ITEM, 99'999});
    ASSERT_TRUE(saves().SaveAtEnd());
    const Bytes sound = StoredRecord(kAutoSlot);
    // Once the player quits by the question, and once the program is simply ended.
    for (const bool isAsked : {true, false}) {
        data::GameEventData& event = data::GameEventData::Get(0);
        // The script of the event is run when its news is closed, and ending the game closes it.
        // The error thus comes in the middle of the last save.
        event.execsScript_ = New<ScriptData>(Array<Ints>::Of({fault}));
        Screens().TellWorldNews(event);
        Frames(5);
        if (isAsked) {
            forms().ShowTerminationDialog();
            Frames(20);
            Keys({"Left", "Return"});
            Frames(20);
            Keys({"Return"});  // the error has been read
            Frames(5);
            EXPECT_FALSE(IsRunning());
        }
        End();
        EXPECT_EQ(host::Errors::Count(), ++errors_);
        EXPECT_TRUE(std::ranges::equal(StoredRecord(kAutoSlot), sound));
        // The program has ended, so the second way needs a new start from the record that has just
        // been compared.
        Boot();
        AppData::LoadGame(kAutoSlot);
        ShowPlayScreen();
    }
}

// Whatever the windows were about to tell belongs to no airport any more.
TEST_F(LeavingTest, AfterAnErrorNobodySpeaks) {
    using velto::framework::script::ScriptData;
    // Closing the ranking would bring this talk. After the error it must not come any more.
    data::EventData::Get(data::EventData::ID_RANKING_PRIZE).execsScript_ =
        New<ScriptData>(Array<Ints>::Of({Ints::Of({formula::CustomFormula::TALK, 0})}));
    Screens().TellRanking();
    Frames(5);
    forms().Push(New<SubForm>(SubForm::TYPE_TOURISM_RESULT));  // it has no aircraft
    Frames(5);
    EXPECT_EQ(host::Errors::Count(), ++errors_);
    // One key for the error is enough to end the program; a talk in between would keep it running.
    Keys({"Return"});
    Frames(5);
    EXPECT_FALSE(IsRunning());
    End();
}

TEST_F(LeavingTest, AHastyPressDoesNotHideThatASaveFailed) {
    UnaskedForms::AlsoForPrograms = true;
    const Finally quickAgain([] { UnaskedForms::AlsoForPrograms = false; });
    // An empty entry among the reservers makes the save fail. It is taken out right afterwards, so
    // that nothing later stumbles over it.
    app().reservers_.push_back(nullptr);
    forms().Push(New<SubForm>(SubForm::TYPE_SAVE));
    Frames();
    Keys({"Escape"});  // while the game is being saved
    app().reservers_.pop_back();
    errors_++;
    // The news of the failure has just appeared, so this press comes too soon and must not close
    // it. After 8 frames the same key does.
    Keys({"Return"});
    EXPECT_TRUE(Shows(SubForm::TYPE_SAVE));
    Frames(8);
    Keys({"Return"});
    EXPECT_FALSE(Shows(SubForm::TYPE_SAVE));
}

}  // namespace
}  // namespace tarnwick::form
