// The view of the game: the framework's, with the kinds of touch areas and the touch values that only the
// game's screens use. Some names also exist in the framework, where they have other numbers. UI thread only.
#pragma once

#include "framework/surface/VfGameView.h"

namespace tarnwick::surface {

class GameView : public velto::framework::surface::VfGameView {
public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    static GameView* GetInstance() { return dynamic_cast<GameView*>(VfGameView::GetInstance()); }

    // Called at start-up, before any other kind or value is made. A second call changes nothing.
    static void RegisterKinds();

#define TOUCH_KIND(NAME, id, ...) static constexpr int32_t NAME = id;
#define TOUCH_MARGINS(...)
#include "game/surface/GameViewKinds.def"

    static constexpr int32_t VALUE_SELECT2 = 16 << 16, VALUE_FOCUS = 17 << 16;
    static constexpr int32_t VALUE_TOUR_SCROLL = 18 << 16, VALUE_DATE_FORMAT = 19 << 16;

    int32_t GetMouseWheelMode() const override;
};

}  // namespace tarnwick::surface
