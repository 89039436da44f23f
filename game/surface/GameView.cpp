/*
 * Adds the game's kinds of touch areas to the framework's view and answers touches on them.
 * RegisterKinds reads them from GameViewKinds.def and ties each to its margins and its answer,
 * which may open the main menu, choose a tab or pass a key click to the canvas. It also claims the
 * game's touch values, whose numbers are fixed in the header.
 */
#include "game/surface/GameView.h"

#include "base/teskel/ui/input/Canvas.h"
#include "framework/form/FormManager.h"
#include "game/form/SubForm.h"
#include "game/form/TitleForm.h"

namespace tarnwick::surface {

using velto::framework::form::FormManager;
using velto::teskel::surface::SurfaceBase;
using velto::teskel::surface::TouchEvent;
using velto::teskel::ui::Canvas;

namespace {

void OnTouchMainMenu(const Ref<Object>&, SurfaceBase&, int32_t, int32_t type, int32_t, const TouchEvent&) {
    if (type == TouchEvent::TYPE_UP)
        FormManager::GetInstance().Push(New<form::SubForm>(form::SubForm::TYPE_MAIN_MENU));
}

// A finger also chooses the tab when it slides onto it.
void OnTouchBuildTab(const Ref<Object>&, SurfaceBase&, int32_t, int32_t type, int32_t v,
                     const TouchEvent& e) {
    if (type == TouchEvent::TYPE_UP || type == TouchEvent::TYPE_ENTER) GameView::Set(v, *e.component);
}

// The same, and if the finger is lifted there, the key is pressed.
void OnTouchButton(const Ref<Object>& sender, SurfaceBase& surface, int32_t id, int32_t type, int32_t v,
                   const TouchEvent& e) {
    // The value is set before the click, so that whatever handles the key finds the touched button
    // already chosen.
    OnTouchBuildTab(sender, surface, id, type, v, e);
    if (type == TouchEvent::TYPE_UP)
        Canvas::GetInstance().KeyClick(GameView::GetKey(*e.component, Canvas::KEY_SELECT));
}

}  // namespace

const TypeInfo& GameView::Type() {
    static const TypeInfo type = TypeInfo::Class<GameView>(u"surface.GameView", &VfGameView::Type());
    return type;
}

void GameView::RegisterKinds() {
    // One known kind shows that all this has been done. A second pass would draw new touch values,
    // which couldn't match the constants.
    if (Kinds().Find(ID_BUILDTAB)) return;
// The header reads the same list to make constants of it, here each line becomes a registration.
#define TOUCH_KIND(NAME, id, left, right, top, bottom, answer) \
    RegistTouchComponent(id, left, right, top, bottom, true, true, answer);
// Looks up a kind that must already be registered, so in the list the margins have to follow their
// kind.
#define TOUCH_MARGINS(id, ...) Kinds().Find(id)->Margin = {__VA_ARGS__};
#include "game/surface/GameViewKinds.def"

    // Values are handed out in sequence, so the order here matters: 16 << 16, which is 1048576,
    // then 17 << 16 and so on. If another value was made earlier, the start fails here instead of
    // letting two meanings share a number.
    for (const int32_t value : {VALUE_SELECT2, VALUE_FOCUS, VALUE_TOUR_SCROLL, VALUE_DATE_FORMAT})
        if (CreateTouchValue() != value) throw InvalidOperationException(u"another touch value came first");
}

// The title's picture looks like a world, but can't be zoomed.
int32_t GameView::GetMouseWheelMode() const {
    const bool title = static_cast<bool>(As<form::TitleForm>(FormManager::GetInstance().GetTopForm()));
    return title ? Canvas::kWheelSteps : VfGameView::GetMouseWheelMode();
}

}  // namespace tarnwick::surface
