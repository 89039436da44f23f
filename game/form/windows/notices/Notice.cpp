/*
 * Gives the notice windows their shared steps, which a window kind uses as its update or calls
 * from its own prepare, draw and finish; apart from the camera step, they work through the
 * window's EventDialogComponent, which therefore has to exist.
 */
#include "game/form/windows/notices/Notice.h"

#include "base/teskel/ui/app/IApplication.h"
#include "framework/component/WorldComponent.h"
#include "framework/world/Camera.h"
#include "game/game/Human.h"

namespace tarnwick::form::notice {

EventDialogComponent& PageOf(const SubForm& w) {
    return *w.GetComponent<EventDialogComponent>();
}

void Announce(SubForm& w, const String& title, const String& text, const String& arg, int32_t style) {
    w.SetEvent(style, SubForm::LT(text, arg))->Title = SubForm::LT(title);
}

void CloseOnceRead(SubForm& w) {
    if (PageOf(w).IsFinished()) w.Close();
}

void Follow(const Ref<game::Human>& agent) {
    constexpr int32_t kGlideFrames = 6;
    if (!agent || agent->IsDisposed()) return;
    AppData::GetInstance().world_->Camera().SetFollowTarget(agent, 1, kGlideFrames, 0);
}

Rect DrawBox(const SubForm& w, Graphics& g) {
    constexpr int32_t kRim = 2;
    const int32_t y = Stage(w).Center().Y;
    // The count gives frames 0, 0, 1, 1, 2, 2 and starts again.
    R::Event::Box()->Draw(g, kMiddle, y, velto::teskel::ui::IApplication::TotalFrames() % 6 / 2, -1);
    const Rect box = R::Event::Box()->GetBRect(0);
    // The rim comes off both sides, so a box 40 wide leaves 36.
    return {kMiddle + box.X + kRim, y + box.Y + kRim, box.Width - 2 * kRim, box.Height - 2 * kRim};
}

}  // namespace tarnwick::form::notice
