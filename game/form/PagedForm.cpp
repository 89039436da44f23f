/*
 * Exposes the cursor and the page to touches; for other kinds null sends MyFormBase on to the
 * settings.
 */
#include "game/form/PagedForm.h"

#include "game/surface/GameView.h"

namespace tarnwick::form {

using surface::GameView;

int32_t* PagedForm::TouchedField(int32_t kind) {
    if (kind == GameView::VALUE_SELECT) return &select_;
    return kind == GameView::VALUE_PAGE ? &page_ : nullptr;
}

}  // namespace tarnwick::form
