#include "game/form/windows/notices/Notice.h"

#include "base/teskel/ui/app/IApplication.h"
#include "framework/component/WorldComponent.h"
#include "game/form/GameForm.h"
#include "game/game/Human.h"

namespace tarnwick::form::notice {

EventDialogComponent& PageOf(const SubForm& w) {
    return *w.GetComponent<EventDialogComponent>();
}

void Announce(SubForm& w, const String& title, const String& text, const String& arg, int32_t style) {
    const auto page = w.SetEvent(style, u"");
    page->Title = SubForm::LT(title);
    page->SetText(SubForm::LT(text, arg), kLines);
}

void CloseWhenRead(SubForm& w, void (*effect)(SubForm& w)) {
    if (!PageOf(w).IsFinished()) return;
    const Finally close([&] { w.Close(); });  // an effect that fails half way must not come again
    if (effect) effect(w);
}

void Follow(const Ref<game::Human>& agent) {
    constexpr int32_t kGlideFrames = 6;
    if (!agent || agent->IsDisposed()) return;
    AppData::GetInstance().world_->Camera().SetFollowTarget(agent, 1, kGlideFrames, 0);
}

void ShowPopularityOf(const std::function<void()>& change) {
    AppData& app = AppData::GetInstance();
    app.UpdatePopularity();
    const int32_t before = AppData::GetPopularity();
    change();
    app.UpdatePopularity();
    const int32_t gain = AppData::GetPopularity() - before;
    if (gain > 0 && app.frmGame_) app.frmGame_->AddPopularityEffect(gain);
}

Rect DrawBox(const SubForm& w, Graphics& g) {
    constexpr int32_t kRim = 2;
    const int32_t y = Stage(w).Center().Y;
    R::Event::Box()->Draw(g, kMiddle, y, velto::teskel::ui::IApplication::TotalFrames() % 6 / 2, -1);
    const Rect box = R::Event::Box()->GetBRect(0);
    return {kMiddle + box.X + kRim, y + box.Y + kRim, box.Width - 2 * kRim, box.Height - 2 * kRim};
}

}  // namespace tarnwick::form::notice
