// The player leaves the game over some window, such as a newspaper: what is kept, and what comes again.
#include <sys/resource.h>

#include "base/teskel/form/DialogForm.h"
#include "base/teskel/form/UnaskedForms.h"
#include "framework/script/DelayScript.h"
#include "game/Announcements.h"
#include "game/component/MenuComponent.h"
#include "game/data/items/CategoryData.h"
#include "game/data/items/ItemData.h"
#include "game/data/story/GameEventData.h"
#include "game/form/ChartForm.h"
#include "game/form/play/Play.h"
#include "game/formula/CustomFormula.h"
#include "game/savedata/SaveInfo.h"
#include "game/ui/DataPack.h"
#include "tests/game/PlayFixture.h"
#include "tests/game/savedata/Blocks.h"

namespace tarnwick::form {
namespace {

using namespace play;
using velto::teskel::form::UnaskedForms;
using Ints = Array<int32_t>;

class LeavingTest : public PlayFixture {
protected:
    // The window over which the game has ended.
    void LoadAndCloseWhatComesAgain() {
        while (forms().GetFormsNum() > 1) {  // nothing of the old airport may reach the loaded one
            forms().RemoveAllDialogs();
            Frames();
        }
        AppData::LoadGame(kAutoSlot);
        forms().ChangeCurrentForm(app().frmGame_);
        Frames(5);
        const Ref<Object> shown = forms().GetTopForm();
        for (int32_t presses = 0; presses < 20 && forms().GetTopForm() == shown; presses++) {
            Keys({"Return"});
            Frames(5);
        }
    }
};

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

TEST_F(NewspaperTest, WhoLeavesTheGameOverItFindsItAgain) {
    LeaveAndComeBack();
    EXPECT_TRUE(Shows(SubForm::TYPE_DIALOG));
    Press("Return");
    LeaveAndComeBack();
    EXPECT_TRUE(Shows(SubForm::TYPE_DIALOG));
    Press("Return");
    Press("Return");
    EXPECT_TRUE(Shows(SubForm::TYPE_TALK));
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
    data::EventData::Get(kInner).execsScript_ = New<ScriptData>(Lines::Of({give(1), talk, give(10), talk}));
    const int64_t money = S::Money();
    AppData::ExecuteScript(New<ScriptData>(Lines::Of(
        {give(100), Ints::Of({CustomFormula::EVENT, kInner}), give(1000), talk, give(10'000), talk})));
    AppData::ExecuteScript(New<ScriptData>(Lines::Of({talk, give(100'000)})));
    Frames(5);
    int32_t talks = 0;
    for (; Shows(SubForm::TYPE_TALK) && talks < 20; talks++) {
        ASSERT_TRUE(saves().SaveAtEnd());
        LoadAndCloseWhatComesAgain();
    }
    EXPECT_EQ(talks, 5);
    EXPECT_EQ(S::Money() - money, 111'111);
}

TEST_F(LeavingTest, WhoLeavesTheGameOverAPresentIsGivenItOnceAndLosesNothingElse) {
    using formula::CustomFormula;
    using velto::framework::script::ScriptData;
    const data::ItemData& medal = data::ItemData::Get(data::ItemData::ID_MEDAL);
    const int64_t money = S::Money(), medals = medal.GetStock();
    const Ints gift = Ints::Of({CustomFormula::GIFT, medal.id_, 3});
    AppData::ExecuteScript(New<ScriptData>(Array<Ints>::Of(
        {Ints::Of({CustomFormula::MONEY, 1}), gift, Ints::Of({CustomFormula::MONEY, 10}), gift})));
    Frames(5);
    int32_t presents = 0;
    for (; Shows(SubForm::TYPE_GIFT) && presents < 9; presents++) {
        ASSERT_TRUE(saves().SaveAtEnd());
        EXPECT_EQ(savedata::SaveInfo::Find(kAutoSlot).value().money_, S::Money());
        LoadAndCloseWhatComesAgain();
    }
    EXPECT_EQ(presents, 2);
    EXPECT_EQ(S::Money() - money, 11);
    EXPECT_EQ(medal.GetStock() - medals, 6);
}

TEST_F(GameFixture, WhatThePedlarHasSoldIsKeptAndHeWaitsWithTheRest) {
    const data::EventData& visit = data::EventData::Get(data::EventData::ID_SPECIALSHOP_ENTER);
    SilenceEvents(&visit);
    forms().ChangeCurrentForm(app().frmGame_);
    Frames(5);
    app().MakeSpecialSale();
    AppData::ExecEvent(visit.id_);
    const auto pressUntilShown = [&] {
        for (int32_t presses = 0; presses < 20 && !Shows(SubForm::TYPE_SPECIAL_SHOP); presses++) {
            Keys({"Return"});
            Frames(20);
        }
        return Shows(SubForm::TYPE_SPECIAL_SHOP);
    };
    ASSERT_TRUE(pressUntilShown());
    for (const char* towards : {"Right", "Left"}) {  // a fitting, and an item
        S::SetMoney(10'000'000);
        Keys({towards, "Return"});
        Frames(20);
        ASSERT_FALSE(Shows(SubForm::TYPE_SPECIAL_SHOP)) << "he hands it over";
        const int64_t left = S::Money();
        ASSERT_LT(left, 10'000'000);

        ASSERT_TRUE(saves().SaveAtEnd());
        AppData::LoadGame(kAutoSlot);
        forms().ChangeCurrentForm(app().frmGame_);
        Frames(10);
        ASSERT_TRUE(Shows(SubForm::TYPE_SPECIAL_SHOP));
        EXPECT_EQ(S::Money(), left);
    }
    EXPECT_EQ(app().specialSales_.front()->Num(), 0);
    EXPECT_EQ(app().specialSales_.back()->Num(), 0);
}

TEST_F(GameFixture, NobodyAsksForAPlaceAgainOnceTheChoiceIsGone) {
    const data::EventData& question = data::EventData::Get(data::EventData::ID_INVITE_SPOT_SELECT);
    SilenceEvents(&question);
    forms().ChangeCurrentForm(app().frmGame_);
    Frames(5);
    AppData::ExecEvent(question.id_, u"Wren");
    Frames(5);
    ASSERT_TRUE(Shows(SubForm::TYPE_TALK));
    ASSERT_TRUE(saves().SaveAtEnd());
    AppData::LoadGame(kAutoSlot);
    forms().ChangeCurrentForm(app().frmGame_);
    Frames(10);
    EXPECT_FALSE(Shows(SubForm::TYPE_TALK));
}

TEST_F(NewspaperTest, WaitsUntilAWindowOfTheSameStepIsClosed) {
    Screens().TellOnSale(data::ItemData::Get(data::ItemData::ID_MEDAL));
    Frames(5);
    EXPECT_TRUE(Shows(SubForm::TYPE_NEW_SALE));
    for (int32_t presses = 0; presses < 10 && Shows(SubForm::TYPE_NEW_SALE); presses++)
        Press("Return");
    EXPECT_TRUE(Shows(SubForm::TYPE_DIALOG));
    Press("Return");
    EXPECT_TRUE(Shows(SubForm::TYPE_NEWS));
}

TEST_F(LeavingTest, TheEndIsSavedUnderWhateverThePlayerCanLeave) {
    const std::function<void()> kWays[] = {
        [&] { screen().BuildMode(&ChipModel::Get(ChipModel::ID_CAFE), nullptr, -1); },
        [&] { screen().ReplaceMode(nullptr); },
        [&] { screen().DestructMode(); },
        [&] { forms().Push(New<SubForm>(SubForm::TYPE_MAIN_MENU)); },
        [&] { forms().Push(New<SubForm>(SubForm::TYPE_HOTEL_INFO)); },
    };
    for (const auto& enter : kWays) {
        EXPECT_TRUE(saves().SaveAtEnd());
        const Bytes atRest = StoredRecord(kAutoSlot);
        enter();
        Frames(5);
        S::SetMoney(S::Money() + 1);
        EXPECT_TRUE(saves().SaveAtEnd());
        EXPECT_EQ(savedata::SaveInfo::Find(kAutoSlot).value().money_, S::Money());
        EXPECT_THAT(savedata::DifferingBlocks(atRest, StoredRecord(kAutoSlot)), testing::IsEmpty());
        screen().ChangeState(GameForm::STATE_MAIN);
        Close();
    }
    forms().ChangeCurrentForm(app().frmChart_);
    Frames(5);
    EXPECT_TRUE(saves().SaveAtEnd());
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
    Keys({"Left", "Return"});
    Frames(10);
    EXPECT_FALSE(IsRunning());
    velto::teskel::util::Property record;
    record.Load(StoredRecord(kAutoSlot));
    EXPECT_EQ(record.lngs[savedata::SaveData::SAVEL_MONEY], money);
}

TEST_F(LeavingTest, WhoQuitsWithAFullDiskReadsItAndIsAskedOnceMore) {
    const auto limitFiles = [](rlim_t bytes) {
        const rlimit limit{bytes, RLIM_INFINITY};
        ::setrlimit(RLIMIT_FSIZE, &limit);
    };
    const auto quit = [&] {
        forms().ShowTerminationDialog();
        Frames(5);
        Keys({"Left", "Return"});
        Frames(60);
    };
    limitFiles(10'000);
    quit();
    limitFiles(RLIM_INFINITY);
    errors_++;
    ASSERT_TRUE(IsRunning());
    const auto question = As<velto::teskel::form::DialogForm>(forms().GetTopForm());
    ASSERT_TRUE(question);
    EXPECT_TRUE(question->GetMessage().Contains(u"0003"));
    EXPECT_TRUE(UnaskedForms::Contains(question)) << "a double click on the first mustn't answer it";
    Keys({"Return"});
    Frames(60);
    EXPECT_TRUE(IsRunning());
    EXPECT_FALSE(savedata::SaveInfo::Find(kAutoSlot));

    quit();
    EXPECT_FALSE(IsRunning());
    EXPECT_TRUE(savedata::SaveInfo::Find(kAutoSlot));
}

TEST_F(LeavingTest, WhereSomethingIsHalfDoneTheEndSavesWhatWasThereBefore) {
    const auto window = New<SubForm>(SubForm::TYPE_MAIN_MENU);
    const auto endsWith = [](int64_t money) {
        S::SetMoney(S::Money() + 1);
        saves().SaveAtEnd();
        return savedata::SaveInfo::Find(kAutoSlot).value().money_ == money;
    };
    S::SetMoney(100);
    ASSERT_TRUE(saves().SaveAtEnd());
    forms().Push(window);
    EXPECT_TRUE(endsWith(100)) << "it has yet to begin";
    Frames(5);
    EXPECT_TRUE(endsWith(102)) << "a menu is no obstacle";
    S::SetMoney(200);
    Frames(300);
    window->script_ = New<velto::framework::script::DelayScript>();
    EXPECT_TRUE(endsWith(200)) << "a script waits for it";
}

// However short the time between the two.
TEST_F(LeavingTest, WhatWasJustBuiltIsKeptUnderAWindowThatHasYetToHandSomethingOver) {
    const std::function<void()> kWays[] = {
        [&] { screen().BuildMode(&ChipModel::Get(ChipModel::ID_CAFE), nullptr, -1); },
        [&] { forms().Push(New<SubForm>(SubForm::TYPE_MAIN_MENU)); },
        [&] { Screens().TellWorldNews(data::GameEventData::Get(0)); },
    };
    int64_t money = 100;
    for (const auto& enter : kWays) {
        enter();
        Frames(3);
        S::SetMoney(++money);
        screen().ChangeState(GameForm::STATE_MAIN);
        forms().RemoveAllDialogs();
        Frames(1);
        Screens().TellDayReport();
        Frames(5);
        EXPECT_TRUE(saves().SaveAtEnd());
        EXPECT_EQ(savedata::SaveInfo::Find(kAutoSlot).value().money_, money);
        EXPECT_FALSE(saves().SaveAtEnd()) << "there is nothing newer";
        Close();
    }
}

TEST_F(LeavingTest, WhatTheShopHasSoldIsKeptUnderTheNoticeThatTellsOfIt) {
    for (data::ItemData& item : data::ItemData::data())
        item.saleNum_ = 0;
    for (ChipModel& model : ChipModel::data())
        model.saleNum_ = 0;
    data::ItemData& ware = *data::ItemData::InCategory(data::CategoryData::ID_ITEM).at(0);
    ChipModel& design = *ChipModel::data().FirstWhere(
        [](auto& one) { return one.arrivalCategory_ != -1 && one.Check(ChipModel::FLAG_UNIQUE); });
    ware.saleNum_ = design.saleNum_ = 1;
    design.state_ = ChipModel::STATE_UNFINDED;
    S::SetMoney(10'000'000);
    const int64_t stock = ware.GetStock();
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
    buyNext();
    ASSERT_TRUE(Shows(SubForm::TYPE_NEW_BUILD));
    const int64_t left = S::Money();

    ASSERT_TRUE(saves().SaveAtEnd());
    for (int32_t presses = 0; presses < 5 && Shows(SubForm::TYPE_NEW_BUILD); presses++)
        Keys({"Return"});
    EXPECT_EQ(design.GetStockNum(), 1) << "reading of it gives no other";
    AppData::LoadGame(kAutoSlot);
    EXPECT_EQ(ware.GetStock(), stock + 1);
    EXPECT_EQ(S::Money(), left);
    EXPECT_EQ(design.state_, ChipModel::STATE_FINDED);
    EXPECT_EQ(design.GetStockNum(), 1);
}

TEST_F(LeavingTest, AHastyPressDoesNotHideThatASaveFailed) {
    UnaskedForms::ProgramsAreSlowToo = true;
    const Finally quickAgain([] { UnaskedForms::ProgramsAreSlowToo = false; });
    app().reservers_.push_back(nullptr);
    forms().Push(New<SubForm>(SubForm::TYPE_SAVE));
    Frames();
    Keys({"Escape"});  // while the game is being saved
    app().reservers_.pop_back();
    errors_++;
    Keys({"Return"});
    EXPECT_TRUE(Shows(SubForm::TYPE_SAVE));
    Frames(8);
    Keys({"Return"});
    EXPECT_FALSE(Shows(SubForm::TYPE_SAVE));
}

}  // namespace
}  // namespace tarnwick::form
