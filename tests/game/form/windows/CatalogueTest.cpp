// The build window: its tabs, its cells and its cursor.
#include "game/ui/TouchGuide.h"
#include "tests/game/BuildFixture.h"

namespace tarnwick::form {
namespace {

using namespace build;
using Catalogue = BuildFixture;

// The ground where a cell can be touched may reach at most a quarter of its width to the left of
// where it is painted.
TEST_F(Catalogue, TheCellsOfTheCatalogueKeepToTheirOwnGround) {
    Keys({"m", "Return"});
    const auto cell = [](int32_t index) {
        return GameView::Instance().GetComponent(GameView::ID_SLIST, GameView::VALUE_SELECT | index);
    };
    EXPECT_GE(cell(1)->x, cell(1)->paintX - cell(1)->width / 4);
    Play("size 1280 900");
    Frames(5);
    // Cells 5 and 8 lie one row apart, so their distance is the height of a row. Added to the top
    // of cell 8 it gives the bottom edge, which must end above the strip of the soft keys.
    const int32_t rowHeight = cell(8)->y - cell(5)->y;
    EXPECT_LE(cell(8)->y + rowHeight, GameView::Instance().GetGameHeight() - GameView::GetSideSoftHeight());
}

TEST_F(Catalogue, WhoScrollsByTheBarKeepsTheMarkInSight) {
    Keys({"m", "Return"});
    Frames(5);
    const auto window = As<SubForm>(forms().GetTopForm());
    const auto bar = GameView::Instance().GetComponent(GameView::ID_VSCROLLBAR, GameView::VALUE_SCROLL);
    // The bar is measured in the view's own coordinates, but Play touches the screen, so each
    // point is converted first.
    const auto onBar = [&](int32_t y) {
        const Point at = GameView::Instance().LocalTouchToScreen(bar->x + bar->width / 2, bar->y + y);
        return std::to_string(at.X) + " " + std::to_string(at.Y);
    };
    // Select and scroll go back to 0 before each deed, so that the second can't pass on what the
    // first has moved. A control for the marked cell means that the mark has followed into the
    // part in sight.
    const auto scrolls = [&](const std::string& deed) {
        window->select_ = window->scrollValue_ = 0;
        Frames(2);
        Play(deed);
        EXPECT_GT(window->scrollValue_, 0) << deed;
        EXPECT_TRUE(trial::FindControl(GameView::ID_SLIST, GameView::VALUE_SELECT | window->select_)) << deed;
    };
    scrolls("down " + onBar(50) + "\n2 move " + onBar(100) + "\n4 up " + onBar(100));
    scrolls("tap " + onBar(140));
}

// Some cells hold a negative number instead of a model, as the second and fourth do here, so a row
// can't be taken for a ChipModel unchecked.
TEST_F(Catalogue, TheCatalogueWrapsOverItsTabsAndRefusesWhatIsTooDear) {
    Keys({"m", "Return"});
    const auto window = As<SubForm>(forms().GetTopForm());
    const auto entry = [&](size_t row) { return window->Rows().at(row).AsObject<ui::DataPack>(); };
    EXPECT_EQ(entry(0)->Get<ChipModel>()->id_, M::ID_FLOOR);
    EXPECT_TRUE(*entry(1) == -1 && *entry(3) == -2);

    // Left from the first column goes from tab 0 round to tab 3 and lands in the last column of
    // the first row. Right undoes both.
    Keys({"Down", "Left"});
    EXPECT_EQ(window->page_, 3);
    EXPECT_EQ(window->select_, SubForm::GetBuildTable().Width - 1);
    Keys({"Right"});
    EXPECT_EQ(window->page_, 0);
    EXPECT_EQ(window->select_, 0);

    // F12 turns forward and F11 back: 0, 1, 2, and then 1 again.
    for (const int32_t trigger : {host::key::F12, host::key::F12, host::key::F11})
        Play("key " + std::to_string(trigger));
    EXPECT_EQ(window->page_, 1);
    Keys({"z"});
    EXPECT_EQ(window->page_, 0);
    EXPECT_TRUE(Shows(SubForm::TYPE_BUILD)) << "the key that also chooses has only turned the tab";
    // Pressed alone, z turns the tab back. Held together with Down it must not, and the cursor
    // goes down one row, which adds the width of the table to the index.
    Play("hold z\n0 hold Down\n0 release z\n0 release Down");
    EXPECT_EQ(window->page_, 0) << "the cursor has moved instead";
    EXPECT_EQ(window->select_, SubForm::GetBuildTable().Width);
    Keys({"Up"});

    // Up has brought the cursor back to the floor, so Return tries to choose a model that can't be
    // paid for. The window has to stay open, with the world behind it blurred until it closes.
    S::SetMoney(0);
    Keys({"Return"});
    EXPECT_TRUE(Shows(SubForm::TYPE_BUILD));
    EXPECT_TRUE(app().world_->Blur());
    Back();
    EXPECT_FALSE(app().world_->Blur());
}

TEST_F(Catalogue, TheCatalogueOpensWhereItWasLeftAndTheKeypadChoosesItsTab) {
    // Each opening makes a new window, so the top form is fetched anew at every use and not kept.
    const auto top = [] { return As<SubForm>(forms().GetTopForm()); };
    const auto chosen = [&] { return top()->Rows().at(top()->select_).AsObject<ui::DataPack>(); };
    const auto open = [&] {
        Keys({"m", "Return"});
        ASSERT_TRUE(Shows(SubForm::TYPE_BUILD));
        Frames(6);
    };
    open();
    // The digits count from 1 and the pages from 0, so 4 opens page 3.
    Play("key " + std::to_string(host::key::Keypad0 + 4));
    EXPECT_EQ(top()->page_, 3);
    for (int32_t row = 0; row < 5; row++)
        Keys({"Down"});
    const auto last = chosen();
    // Once built, it loses its place before what is still new.
    ASSERT_TRUE(last->Get<ChipModel>());
    // The flag changes the order of the rows. On opening again the entry is therefore compared by
    // what it holds, not by its row number.
    last->Get<ChipModel>()->builded_ = true;
    Back();
    open();
    EXPECT_TRUE(chosen()->HoldsTheSame(*last));
    EXPECT_TRUE(trial::FindControl(GameView::ID_SLIST, GameView::VALUE_SELECT | top()->select_));

    // The tutorial's finger finds the other tab.
    app().touchGuide_()->Add(ui::TouchGuide::ID_BUILD, Array<int32_t>::Of({M::ID_SPOT}));
    Back();
    open();
    EXPECT_TRUE(chosen()->HoldsTheSame(*last));

    // In this tab, the finger must be able to point at the cell.
    const auto first = top()->Rows().front().AsObject<ui::DataPack>()->Get<ChipModel>();
    // Without this check the last expectation would prove nothing, since a window that was never
    // scrolled would be at 0 anyway.
    ASSERT_TRUE(first && top()->scrollValue_ > 0);
    app().touchGuide_()->Remove(ui::TouchGuide::ID_BUILD, M::ID_SPOT);
    app().touchGuide_()->Add(ui::TouchGuide::ID_BUILD, Array<int32_t>::Of({first->id_}));
    Back();
    open();
    EXPECT_EQ(top()->scrollValue_, 0);
}

}  // namespace
}  // namespace tarnwick::form
