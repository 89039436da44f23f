#include "game/form/GameFormBase.h"

#include "game/surface/GameView.h"

namespace tarnwick::form {

using surface::GameView;

namespace {

// Null for the settings, which are the base's.
int32_t* TouchedField(GameFormBase& screen, int32_t type) {
    switch (GameView::TypeOf(type)) {
        case GameView::VALUE_SELECT:
            return &screen.select_;
        case GameView::VALUE_SCROLL:
            return &screen.scrollValue_;
        case GameView::VALUE_PAGE:
            return &screen.page_;
        case GameView::VALUE_TOUR_SCROLL:
            return &GameFormBase::tourViewScroll_;
        default:
            return nullptr;
    }
}

}  // namespace

int32_t GameFormBase::GetTouchValue(int32_t type, int32_t index) {
    const int32_t* field = TouchedField(*this, type);
    return field ? *field : MyFormBase::GetTouchValue(type, index);
}

void GameFormBase::SetTouchValue(int32_t type, int32_t value) {
    if (int32_t* field = TouchedField(*this, type)) {
        *field = value;
    } else {
        MyFormBase::SetTouchValue(type, value);
    }
}

}  // namespace tarnwick::form
