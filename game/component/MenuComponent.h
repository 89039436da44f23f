// The game's menus: all their entries, and the icons, counts and marks on them. Windows put their menus
// together from these ids; most entries open a window of their own.
#pragma once

#include "framework/component/VfMenuComponent.h"

namespace tarnwick::ui {
class TouchGuide;
}

namespace tarnwick::component {

class MenuComponent : public velto::framework::component::VfMenuComponent {
public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

#define MENU(NAME, ...) static const Id NAME;
#include "game/component/Menus.def"

    static void RegistAll();                // called at start-up; replaces all other entries
    static int32_t GetBadge(const Id& id);  // the number that is shown at the entry
    // Whether the player must choose this entry first to get to the thing at which the tutorial points.
    static bool LeadsTo(const ui::TouchGuide& guide, const Id& id);

    // Adds a menu to the form, which must draw it.
    static Ref<MenuComponent> AddTo(velto::teskel::form::FormBase& form, Styles style,
                                    std::initializer_list<Id> entries);

    MenuComponent() = default;
    explicit MenuComponent(String name, Styles style = Styles::Classic)
        : VfMenuComponent(std::move(name), style) {}

protected:
    void OnDraw(Graphics& g, float x, float y, float width, float height) override;
    void OnDrawMenuItem(Graphics& g, int32_t x, int32_t y, int32_t width, int32_t height, MenuItem& item,
                        const Rect& textRect, Styles style, MenuStates state) override;
    void Decide(const Id& id) override;
    bool OnCheckParam(const Id& id, const String& key) override;

private:
    const MenuItem* touchGuide_ = nullptr;  // the entry at which the tutorial points; only set while painting
};

}  // namespace tarnwick::component
