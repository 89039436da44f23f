/*
 * Plays a menu with keys and taps and checks which item ends up selected, which list is open and
 * which item is decided. The fixture registers the items, and Open builds a fresh menu from them
 * and puts it on the screen, whose handlers update and draw it while there is one. The last
 * selection is kept outside the menu object, so Close both disposes of the menu and forgets the
 * selection. Further tests cover that memory, entries that open a form, and the soft keys beside
 * the menu.
 */
#include "framework/component/VfMenuComponent.h"

#include <string>
#include <vector>

#include "framework/component/TouchKinds.h"
#include "tests/framework/ScreenFixture.h"

namespace tarnwick::velto::framework::component {
namespace {

using Menu = VfMenuComponent;
using Styles = Menu::Styles;
using teskel::ui::Id;

class VfMenuComponentTest : public ScreenFixture {
protected:
    VfMenuComponentTest() {
        CreateTouchKinds();
        screen->captions[1] = ui::VfSoftLabel::MODORU.Id;
        // The screen goes on running between Close and the next Open, hence the test for a menu.
        // The menu is added in Manual mode, and these two handlers drive it.
        screen->onUpdate = [this] {
            if (menu) menu->Update();
        };
        screen->onDraw = [this](Graphics& g) {
            if (menu) menu->Draw(g);
        };
    }
    ~VfMenuComponentTest() override { Close(); }

    // ForgetSelection is needed besides Dispose: the selection outlives the menu, and the next
    // case would otherwise begin where this one ended.
    void Close() {
        if (menu) menu->Dispose();
        menu = nullptr;
        Menu::ForgetSelection();
    }
    // `build` has two children, and `locked` is disabled.
    void Open(Styles style, int32_t columnOfSave = 0) {
        menu = New<Menu>(u"menu", style);
        menu->AddMenu(build, true);
        // The first argument is the parent, so build has to be in the menu already.
        menu->AddMenu(build, road, true);
        menu->AddMenu(build, shop, true);
        menu->AddMenu(locked, false);
        menu->AddMenu(columnOfSave, save, true);
        screen->AddComponent(menu, Menu::DisplayModes::Manual, 0);
        Frames(5);
    }
    Id Decided() const { return menu->DecidedItem ? menu->DecidedItem->Id : Id::Empty; }

    const Id build = Menu::Regist(u"Build", nullptr), road = Menu::Regist(u"Road", nullptr);
    const Id shop = Menu::Regist(u"Shop", nullptr), locked = Menu::Regist(u"Locked", nullptr);
    const Id save = Menu::Regist(u"Save", nullptr), none = Id::Empty;
    Ref<Menu> menu;
};

// In Classic, Up from build wraps to save. Right opens the list of build on road, Up wraps there
// to shop, and Right on shop, which has no children, decides it. Return opens a list just as Right
// does, and Escape closes it without a decision. On locked, Return and Right change nothing. In
// Icon, Left leads into the list and Right back out.
TEST_F(VfMenuComponentTest, WhereKeysLead) {
    const struct {
        Styles style;
        int32_t columnOfSave;
        std::vector<std::string> keys;
        Id selected;
        bool expanded;
        Id decided;
    } cases[] = {
        {Styles::Classic, 0, {"Up"}, save, false, none},
        {Styles::Classic, 0, {"Up", "Down"}, build, false, none},
        {Styles::Classic, 0, {"Right"}, road, true, none},
        {Styles::Classic, 0, {"Right", "Up", "Right"}, shop, true, shop},
        {Styles::Classic, 0, {"Right", "Left"}, build, false, none},
        {Styles::Classic, 0, {"Return", "Escape"}, build, false, none},
        {Styles::Classic, 0, {"Down", "Return", "Right"}, locked, false, none},
        {Styles::Classic, 0, {"Up", "Return"}, save, false, save},
        {Styles::Icon, 0, {"Left", "Left"}, road, true, none},
        {Styles::Icon, 0, {"Left", "Right"}, build, false, none},
        {Styles::Icon, 1, {"Down", "Left"}, save, false, none},
        {Styles::Command, 0, {"Up", "Left"}, save, false, none},
    };
    for (const auto& c : cases) {
        // Names the index of the failing case, since the expectations below are shared by all of
        // them.
        SCOPED_TRACE(&c - cases);
        Open(c.style, c.columnOfSave);
        for (const std::string& key : c.keys) {
            Play("key " + key);
            Frames(2);
        }
        EXPECT_EQ(menu->SelectedItemId().Value, c.selected.Value);
        EXPECT_EQ(menu->IsExpand(), c.expanded);
        EXPECT_EQ(Decided().Value, c.decided.Value);
        Close();
    }
    EXPECT_THAT(errors(), testing::IsEmpty());
}

// Build has children, so a tap on it opens its list and decides nothing. Shop has none, so the tap
// on it is a decision.
TEST_F(VfMenuComponentTest, OneTouchOpensAListAndTheNextDecides) {
    Open(Styles::Classic);
    EXPECT_EQ(menu->GetMenuRect(), Rect(0, 1, 72, 81));
    Tap(menu->GetMenuItem(build)->DisplayRect);
    EXPECT_TRUE(menu->IsExpand(build));
    EXPECT_FALSE(menu->DecidedItem);
    Tap(menu->GetMenuItem(shop)->DisplayRect);
    EXPECT_EQ(Decided().Value, shop.Value);
}

TEST_F(VfMenuComponentTest, TheNextMenuBeginsWhereTheLastEnded) {
    Open(Styles::Classic);
    menu->RestoreSubMenu = true;
    menu->Expand(build);
    menu->Select(shop);
    // Close would not do here, as it also forgets the selection that the next menu has to pick up.
    menu->Dispose();
    Open(Styles::Classic);
    EXPECT_TRUE(menu->IsExpand(build));
    EXPECT_EQ(menu->SelectedItemId().Value, shop.Value);
}

TEST_F(VfMenuComponentTest, AnEntryOpensItsFormInPlaceOfTheMenus) {
    const auto next = New<PlayedForm>();
    // The maker holds the form weakly, so that the registered entry does not keep it alive. As
    // lock gives back the same form, the test can compare it with the one on top.
    const Id entry =
        Menu::Regist(u"Next", [weak = std::weak_ptr(next.Shared())] { return Ref<PlayedForm>(weak.lock()); });
    Open(Styles::Classic);
    menu->AddMenu(entry, true);
    menu->Select(entry);
    Play("key Return");
    Frames(2);
    EXPECT_EQ(As<PlayedForm>(forms().GetTopForm()), next);
    // An entry with a maker leads to its form and is not reported as decided, unlike save, which
    // was registered with nullptr.
    EXPECT_FALSE(menu->DecidedItem);
}

TEST_F(VfMenuComponentTest, TheSoftKeysKeepClearOfIt) {
    int32_t presses = 0;
    // This takes the place of the fixture's update, so the menu opened below is drawn but not
    // updated from here.
    screen->onUpdate = [&] { presses += Canvas::GetInstance().CheckKeyPulse(Canvas::KEY_SOFT2); };
    const auto tapTheKeysUpperEdge = [&] {
        Frames(3);
        // One unit below the upper edge of the key: with no menu the tap presses the key, and with
        // the menu open the count stays at 1.
        Tap(pad().RightSoftRect.Center().X, pad().RightSoftRect.Y + 1);
        Frames(3);
    };
    tapTheKeysUpperEdge();
    EXPECT_EQ(presses, 1);
    Open(Styles::Classic);
    tapTheKeysUpperEdge();
    EXPECT_EQ(presses, 1);
}

}  // namespace
}  // namespace tarnwick::velto::framework::component
