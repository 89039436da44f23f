/*
 * Draws the game's marks over the framework's strip: a badge when a menu has something new, and
 * the tutorial's pointer at a soft key. Each draw asks the menus, the soft keys and the tutorial
 * again, so the marks vanish as soon as their reason does. The static questions can be asked
 * without an instance.
 */
#include "game/surface/GamePad.h"

#include <algorithm>

#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "framework/form/FormManager.h"
#include "game/S.h"
#include "game/component/MenuComponent.h"
#include "game/form/ChartForm.h"
#include "game/form/GameForm.h"
#include "game/ui/AppData.h"
#include "game/ui/Soft.h"
#include "game/ui/TouchGuide.h"

namespace tarnwick::surface {

using Menu = component::MenuComponent;
using ui::AppData;
using ui::Soft;
using ui::TouchGuide;
using velto::teskel::ui::Graphics;

namespace {

// Only these entries can raise the badge. A menu that is missing here may have news without the
// key showing it.
constexpr const velto::teskel::ui::Id* CHECK_MENUS[] = {
    &Menu::ID_BUILD,      &Menu::ID_LABO,   &Menu::ID_QUEST,         &Menu::ID_SHOP,
    &Menu::ID_INFO,       &Menu::ID_SYSTEM, &Menu::ID_FACILITY_LIST, &Menu::ID_HOTEL_INFO,
    &Menu::ID_DICTIONARY, &Menu::ID_SAVE,   &Menu::ID_CONFIG,        &Menu::ID_TUTORIAL,
    &Menu::ID_RANKING,    &Menu::ID_TITLE,  &Menu::ID_FLIGHT_PLAN,   &Menu::ID_SLOT};

void PointAt(Graphics& g, const velto::teskel::type::Rect& key, bool mirrored) {
    const auto turned =
        velto::teskel::ui::pushed::Transform(g, velto::teskel::ui::Matrix::Scale(-1, 1, 0, 0), mirrored);
    AppData::GetInstance().touchGuide_()->DrawTouchGuide(g, key.X + key.Width / 2, key.Y + key.Height / 2);
}

}  // namespace

const TypeInfo& GamePad::Type() {
    static const TypeInfo type = TypeInfo::Class<GamePad>(u"surface.GamePad", &VfGamePad::Type());
    return type;
}

GamePad::GamePad() {
    DefaultStyle = Styles::Plain;
    useGLRender_ = true;
}

bool GamePad::IsNew() {
    // Hidden entries don't count, or the badge would announce something that the player can't find
    // in the menu.
    return std::ranges::any_of(CHECK_MENUS,
                               [](const auto* id) { return Menu::IsVisible(*id) && Menu::IsNew(*id); });
}

bool GamePad::IsGuide() {
    return AppData::GetInstance().touchGuide_()->IsShowFlag(TouchGuide::FLAG_MENU);
}

bool GamePad::IsGameMain() {
    // Only the form on top counts. The chart is enough by itself, while the game's form must also
    // be in its main state with scene mode 0.
    const auto top = velto::framework::form::FormManager::Top();
    const auto play = As<form::GameForm>(top);
    return play ? play->IsMainState() && S::Scenemode() == 0 : !!As<form::ChartForm>(top);
}

void GamePad::Draw(Graphics& g, const Rect& rect) {
    VfGamePad::Draw(g, rect);
    // Without a current record there is only the framework's strip, as the marks below depend on
    // the game's state.
    if (!S::Current()) return;
    if (Soft::MENU.IsShow()) {
        // Alternates between 0 and 1 every ten frames: frames 0 to 9 give 0, frames 10 to 19 give
        // 1 and lift the badge by one pixel.
        const int32_t hop = velto::teskel::ui::IApplication::TotalFrames() / 10 % 2;
        const Rect& key = RightSoftRect;
        if (IsNew()) AppData::DrawNew(g, key.Right(), key.Y - 4 - hop, Graphics::ANCHOR_RIGHT, 0.3f);
        if (IsGuide()) PointAt(g, key, true);
    }
    // MAP and COMMAND share the left key, so each pointer also needs its own soft key to be
    // showing.
    if (Soft::MAP.IsShow() && AppData::GetInstance().touchGuide_()->IsShow(TouchGuide::ID_MAP))
        PointAt(g, LeftSoftRect, true);
    if (Soft::COMMAND.IsShow() && S::TouchguideArrest() == 1) PointAt(g, LeftSoftRect, false);
}

}  // namespace tarnwick::surface
