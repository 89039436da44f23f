#include "game/form/PagedForm.h"

#include "game/surface/GameView.h"

namespace tarnwick::form {

using surface::GameView;

int32_t PagedForm::GetTouchValue(int32_t type, int32_t index) {
    if (GameView::TypeOf(type) == GameView::VALUE_SELECT) return select_;
    return GameView::TypeOf(type) == GameView::VALUE_PAGE ? page_ : MyFormBase::GetTouchValue(type, index);
}

void PagedForm::SetTouchValue(int32_t type, int32_t value) {
    switch (GameView::TypeOf(type)) {
        case GameView::VALUE_SELECT:
            select_ = value;
            break;
        case GameView::VALUE_PAGE:
            page_ = value;
            break;
        default:
            MyFormBase::SetTouchValue(type, value);
    }
}

}  // namespace tarnwick::form
