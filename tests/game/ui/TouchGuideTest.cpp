/*
 * Adds two markers to a guide and checks that the menu follows only the one being shown, which is
 * the first added, and passes to the next when that one is removed.
 */
#include "game/ui/TouchGuide.h"

#include <gtest/gtest.h>

#include "game/component/MenuComponent.h"

namespace tarnwick::ui {
namespace {

using Menu = component::MenuComponent;

TEST(TouchGuideTest, OnlyTheShownMarkerLeadsThroughTheMenu) {
    TouchGuide::RegistAll();
    TouchGuide guide;
    guide.Add(TouchGuide::ID_MAP);
    guide.Add(TouchGuide::ID_FLYER);
    EXPECT_FALSE(guide.IsShowFlag(TouchGuide::FLAG_MENU));
    EXPECT_FALSE(Menu::LeadsTo(guide, Menu::ID_STOCK));

    guide.Remove(TouchGuide::ID_MAP);
    EXPECT_TRUE(guide.IsShowFlag(TouchGuide::FLAG_MENU));
    EXPECT_TRUE(Menu::LeadsTo(guide, Menu::ID_STOCK));
    EXPECT_FALSE(Menu::LeadsTo(guide, Menu::ID_SHOP));
}

}  // namespace
}  // namespace tarnwick::ui
