// From the title into a game and back to its save, and the windows that every game has, by keys and touches.
#include "base/teskel/ui/text/TextLayout.h"
#include "framework/component/EventDialogComponent.h"
#include "framework/component/MessageDialogComponent.h"
#include "game/component/MenuComponent.h"
#include "game/form/GameForm.h"
#include "game/form/MenuForm.h"
#include "game/form/RankForm.h"
#include "game/form/SaveForm.h"
#include "game/form/SubForm.h"
#include "game/surface/GameView.h"
#include "host/input/Input.h"
#include "tests/game/GameFixture.h"

namespace tarnwick::form {
namespace {

using Menu = component::MenuComponent;
using savedata::SaveData;
using savedata::SystemData;
using ui::AppData;

// Opens windows straight on the form stack, or starts the program again to come through the title.
// Tests that concern saves work on the record files in the data folder as well.
class FrontScreensTest : public GameFixture {
protected:
    Ref<SubForm> Open(const Ref<SubForm>& window) {
        forms().Push(window);
        Frames(5);
        return window;
    }
    Ref<SubForm> Open(const SubForm::Id& type) { return Open(New<SubForm>(type)); }
    // Restarts the program, waits for the title to take input and enters the list of saves. A
    // failed check leaves only this method, not the test that called it.
    void OpenSaves() {
        Boot();
        Frames(70);
        Keys({"Return"});
        ASSERT_TRUE(IsOnTop<SaveForm>());
    }
    // Returned by reference, so that a test can overwrite the summary as well as read it.
    static Bytes& Summary() { return S::System::bins()[SystemData::SYSSAVEB_SAVE1_INFO]; }
};

TEST_F(FrontScreensTest, TheLanguagesAreInReachOfTheKeys) {
    Boot();
    Frames(70);
    Keys({"Right"});
    Frames(5);
    EXPECT_FALSE(IsOnTop<TitleForm>());
    Keys({"Escape"});
    Until(IsOnTop<TitleForm>);
}

TEST_F(FrontScreensTest, TheMouseBringsTheMenuBackAndATouchThatDoesChoosesNothing) {
    const auto isStartInSight = [] {
        return trial::FindControl(surface::GameView::ID_DLGSEL, surface::GameView::VALUE_SELECT).has_value();
    };
    Boot();
    Frames(70);
    ASSERT_TRUE(isStartInSight());
    // Looked up while the menu is in sight, because a hidden control cannot be found. The same tap
    // is used later when the menu is hidden.
    const std::string start =
        trial::FindControl(surface::GameView::ID_DLGSEL, surface::GameView::VALUE_SELECT)->TapLine();

    // Without input for this long the title hides its menu.
    Frames(110);
    EXPECT_FALSE(isStartInSight());
    host::Input::Current().ReportMouse({100, 100});
    Frames(2);
    EXPECT_TRUE(isStartInSight());
    Play(start);
    Frames(3);
    EXPECT_TRUE(IsOnTop<SaveForm>());
    Keys({"Escape"});
    Until(IsOnTop<TitleForm>);

    Frames(110);
    EXPECT_FALSE(isStartInSight());
    // The touch falls exactly where the start button would be, yet it only brings the menu back.
    // Ten frames later the same touch chooses it.
    Play(start);
    Frames(3);
    EXPECT_TRUE(IsOnTop<TitleForm>() && isStartInSight());
    Frames(10);
    Play(start);
    Frames(3);
    EXPECT_TRUE(IsOnTop<SaveForm>());
}

TEST_F(FrontScreensTest, ADialogAnswersWithItsButtonOrWithNone) {
    auto dialog = Open(SubForm::MakeDialog(u"?", u"a\t\tc", 2));
    // The result is the number of the chosen button, here 1; backing out with Escape gives -1,
    // which no button has.
    Keys({"Left", "Return"});
    EXPECT_EQ(dialog->result_, 1);
    dialog = Open(SubForm::MakeDialog(u"?", u"a\tb"));
    Keys({"Escape"});
    EXPECT_EQ(dialog->result_, -1);
    EXPECT_TRUE(IsOnTop<TitleForm>());
}

TEST_F(FrontScreensTest, AnEventHasThePagesOfItsShorterList) {
    // Two pictures against three texts make two pages, so the third text is not reached. The
    // titles come in one string, parted by tabs.
    const auto event =
        Open(SubForm::MakeEvent(Array<int32_t>::Of({SubForm::EVENT_HOTEL, SubForm::EVENT_HAPPY}),
                                Array<String>::Of({u"<0>", u"<1>", u"never"}), u"one\ttwo"));
    EXPECT_EQ(event->eventTexts_[1], u"two");
    // The limit of twelve presses ends the loop even if the window refuses to close; the checks
    // below then fail.
    for (int32_t presses = 0; presses < 12 && event->IsTop(); presses++)
        Keys({"Return"});
    EXPECT_EQ(event->page_, 2);
    EXPECT_FALSE(event->IsTop());
}

TEST_F(FrontScreensTest, AListKeepsItsCursorInSight) {
    const struct {
        // Six rows are visible. Row 9 of 10 needs a scroll of 9 - 6 + 1 = 4, which is also the
        // most that ten rows allow, so 7 comes back to 4. Row 0 pulls the scroll to 0, a list of
        // three fits without scrolling, and an empty list leaves the value as it was.
        int32_t count, row, before, after;
    } cases[] = {{10, 9, 0, 4}, {10, 0, 4, 0}, {3, 2, 2, 0}, {10, 7, 7, 4}, {0, 0, 3, 3}};
    for (const auto& c : cases) {
        SubForm list(SubForm::TYPE_WAIT);
        list.scrollValue_ = c.before;
        list.ScrollUpdate(c.count, 6, c.row);
        EXPECT_EQ(list.scrollValue_, c.after) << c.count << " rows, at " << c.row;
    }
}

TEST_F(FrontScreensTest, TheMainMenuGrowsWithTheStory) {
    EXPECT_EQ(Open(SubForm::TYPE_MAIN_MENU)->GetComponent<Menu>()->GetMenus().size(), 4u);
    Keys({"Escape"});
    // Three flags add only two entries, and the one for the laboratory is listed but disabled.
    AppData::On(SaveData::FLAG_LABO | SaveData::FLAG_SHOP | SaveData::FLAG_FAIR);
    const auto menu = Open(SubForm::TYPE_MAIN_MENU)->GetComponent<Menu>();
    EXPECT_EQ(menu->GetMenus().size(), 6u);
    EXPECT_FALSE(menu->GetMenuItem(Menu::ID_LABO)->Enable);

    // Declining to quit leaves it open; backing out of the question closes it.
    menu->DecideMenu(menu->GetMenuItem(Menu::ID_EXIT));
    Frames(5);
    // Return takes the answer that is selected when the question opens, which is no.
    Keys({"Return"});
    EXPECT_TRUE(Shows(SubForm::TYPE_MAIN_MENU));
    menu->DecideMenu(menu->GetMenuItem(Menu::ID_EXIT));
    Frames(5);
    Keys({"Escape"});
    EXPECT_TRUE(IsOnTop<TitleForm>());
}

TEST_F(FrontScreensTest, TheBackKeyClosesOneLevelOfTheMenuAtATime) {
    // By key and by mouse alike, Escape first folds the opened entry and only the second press
    // closes the menu.
    for (const bool byMouse : {false, true}) {
        const auto menu = Open(SubForm::TYPE_MAIN_MENU)->GetComponent<Menu>();
        menu->Select(Menu::ID_SYSTEM);
        byMouse ? Tap(Menu::TID_MAINMENU, Menu::ID_SYSTEM) : Keys({"Return"});
        EXPECT_TRUE(menu->IsExpand(Menu::ID_SYSTEM));
        Keys({"Escape"});
        EXPECT_TRUE(Shows(SubForm::TYPE_MAIN_MENU) && !menu->IsExpand());
        Keys({"Escape"});
        EXPECT_TRUE(IsOnTop<TitleForm>());
    }
}

TEST_F(FrontScreensTest, SettingsGoRoundAndOutliveTheRun) {
    Open(SubForm::TYPE_CONFIG);
    // The rows are speed, music and effects. Speed does not move yet, music goes from its top
    // level 5 round to 0, and effects go down from 5 to 4. The restart shows that both levels were
    // stored.
    Keys({"Right", "Down", "Right", "Down", "Left", "Escape"});
    EXPECT_EQ(S::GameSpeed(), 0) << "until the first ending";
    Boot();
    EXPECT_EQ(S::System::BgmLevel(), 0);
    EXPECT_EQ(S::System::SeLevel(), 4);
}

TEST_F(FrontScreensTest, ControlsComeBeforeATapAnywhere) {
    Open(SubForm::TYPE_CONFIG);
    // The taps hit controls by their place on the screen, so they must move along with the layout
    // of the window.
    Play("tap 193 318");  // the music's minus
    Play("tap 354 414");  // "am/pm"
    EXPECT_EQ(S::System::BgmLevel(), 4);
    EXPECT_EQ(S::DateFormat(), 1);
}

TEST_F(FrontScreensTest, ANewAirportIsFoundedByTouchOnceItsOwnerHasSaidYes) {
    using surface::GameView;
    constexpr int32_t kSlot = 1, kWoman = 1, kStart = 4;
    const auto window = New<SubForm>(SubForm::TYPE_NEWGAME);
    // The town comes first and the airport's name second: the checks at the end find the second as
    // the name of the game and the first in place of the tag for the city.
    window->textAry_ = Array<String>::Of({u"Fell", u"Fell Field", u"FEL"});
    window->value3_ = kSlot;
    Open(window);
    // The kind of control and the option's number are joined in one value, as for the start button
    // below.
    Tap(GameView::ID_DLGSEL, GameView::VALUE_SELECT2 | kWoman);
    EXPECT_EQ(window->select_, 3);
    // Presses start and answers the question with the given key. Unlike the questions about saves,
    // this one takes Return as a yes.
    const auto start = [&](const char* answer) {
        Tap(GameView::ID_DLGCMD, GameView::VALUE_SELECT | kStart);
        Frames(5);
        Keys({answer});
        Frames(5);
    };
    start("Escape");
    EXPECT_EQ(S::strName(), String(u"Tarnwick"));

    start("Return");
    // Founding takes many frames, so this waits until the game form lies beneath the top one, with
    // a generous limit.
    Until([] { return forms().GetDownForm() == app().frmGame_; }, 100'000);
    EXPECT_EQ(S::strName(), String(u"Fell Field"));
    EXPECT_EQ(velto::teskel::ui::TextLayout::Replace(u"<city>"), u"Fell") << "what texts call the town";
    EXPECT_EQ(S::Owner(), kWoman);
    EXPECT_EQ(saves().GetSaveSlot(false), kSlot);
}

TEST_F(FrontScreensTest, ASavedGameIsDeletedOnlyAfterAYes) {
    Open(SubForm::TYPE_SAVE);
    Keys({"Return"});
    OpenSaves();
    // Chooses the save, goes up to deletion and answers with the selected no. The summary must
    // still be there; only Left before Return says yes.
    Keys({"Return", "Up", "Return", "Return"});
    EXPECT_TRUE(IsOnTop<MenuForm>());
    EXPECT_GT(Summary().Length(), 0);
    Keys({"Return", "Left", "Return"});
    // Starts again so that the deletion is read from what was stored, not from memory.
    Boot();
    EXPECT_EQ(Summary().Length(), 0);
}

TEST_F(FrontScreensTest, WhatIsOfferedDoesNotHangOnTheSystemRecord) {
    using savedata::SaveInfo;
    NewGame(1, u"Deleted");
    AppData::SaveGame();
    OpenSaves();  // the backup of the system record knows this game, and not the next
    Keys({"Return", "Up", "Return", "Left", "Return"});
    NewGame(kSlot, u"Kept");
    S::SetMoney(4321);
    AppData::SaveGame();

    // First only the system record is lost, then its backup too. In the first round both removals
    // name the same file, and removing a file that is not there does no harm.
    for (const char* lost : {"rs/0000", "rs/0000_backup"}) {
        End();
        std::filesystem::remove(data_ / "rs/0000");
        std::filesystem::remove(data_ / lost);
        Boot();
        // The older backup still knows the deleted game, which must not come back through it.
        EXPECT_FALSE(SaveInfo::Find(1)) << lost;
        const SaveInfo kept = SaveInfo::Find(kSlot).value();
        EXPECT_EQ(std::pair(kept.name_.ToUtf8(), kept.money_), std::pair(std::string("Kept"), int64_t{4321}));
    }
    errors_++;  // for the lost record that its backup has replaced
    Frames(70);
    Keys({"Return", "Return", "Return"});
    // There may be no current game while it loads, so that is asked before its money.
    Until([] { return S::Current() && S::Money() == 4321; }, 100'000);

    NewGame(1, u"Anew");
    AppData::SaveGame();
    EXPECT_EQ(SaveInfo::Find(1).value().name_, u"Anew");
}

TEST_F(FrontScreensTest, TheRecordTellsWhatASlotHoldsNotItsSummary) {
    using savedata::SaveInfo;
    S::SetMoney(4321);
    AppData::SaveGame();
    // Three empty bytes are no summary, so the right amount can only come from the record itself.
    Summary() = Bytes(3);
    EXPECT_EQ(SaveInfo::Find(kSlot).value().money_, 4321);
    AppData::SaveGame();
    host::Files::Write(data_ / "rs/0001", host::Bytes(9));  // it may still have a backup
    EXPECT_EQ(SaveInfo::Find(kSlot).value().money_, 4321);
    // A damaged record still lets the slot be read, but a slot whose record is gone counts as
    // empty.
    std::filesystem::remove(data_ / "rs/0001");
    EXPECT_FALSE(SaveInfo::Find(kSlot));
}

TEST_F(FrontScreensTest, TheNewerSaveOfAPositionIsOfferedFirst) {
    for (const bool isAutomaticNewer : {true, false}) {
        NewGame();
        // The manual save gets 1500, so 2000 makes the automatic one newer and 1000 makes it
        // older.
        S::SetLasttime(isAutomaticNewer ? 2000 : 1000);
        AppData::SaveGame();
        // Renaming the record turns a manual save into an automatic one without waiting for the
        // game to make it.
        std::filesystem::rename(data_ / "rs/0001", data_ / "rs/0003");
        S::SetLasttime(1500);
        AppData::SaveGame();
        OpenSaves();
        EXPECT_EQ(As<SaveForm>(forms().GetTopForm())->SaveSlot(), isAutomaticNewer ? kAutoSlot : kSlot);
    }
}

TEST_F(FrontScreensTest, ANewAirportBesideTheOnlySaveOfAnotherAsksFirst) {
    AppData::SaveGame();
    std::filesystem::rename(data_ / "rs/0001", data_ / "rs/0003");
    OpenSaves();
    EXPECT_EQ(As<SaveForm>(forms().GetTopForm())->SaveSlot(), kAutoSlot);
    // Goes from the automatic save to the empty slot and chooses it; the second Return answers the
    // question with no.
    Keys({"Down", "Return", "Return"});
    EXPECT_TRUE(IsOnTop<SaveForm>()) << "the question's answer is no";
    Keys({"Return", "Left", "Return"});
    EXPECT_TRUE(Shows(SubForm::TYPE_NEWGAME));
}

TEST_F(FrontScreensTest, AnAirportBesideTheAutomaticSaveOfAnotherIsContinuedOnlyAfterAYes) {
    AppData::SaveGame();
    std::filesystem::rename(data_ / "rs/0001", data_ / "rs/0003");
    // Another id makes the next save a different game from the one now in the automatic slot.
    S::SetDataId(S::DataId() + 1);
    AppData::SaveGame();
    OpenSaves();
    // Sets the slot directly, so the test does not depend on which of the two saves is offered
    // first.
    As<SaveForm>(forms().GetTopForm())->SetSaveSlot(kSlot);
    Keys({"Return", "Return", "Return"});
    EXPECT_TRUE(IsOnTop<SaveForm>()) << "the question's answer is no";
    // The same way as before, with Left ahead of the last Return to turn the answer into a yes.
    Keys({"Return", "Return", "Left", "Return"});
    EXPECT_FALSE(IsOnTop<SaveForm>());
}

}  // namespace
}  // namespace tarnwick::form
