// A finger that came down on several things gets a row of bubbles, one for each.
#include "base/teskel/surface/TouchOption.h"
#include "game/form/play/hud/Hud.h"
#include "game/ui/AppDraw.h"

namespace tarnwick::form::hud {
namespace {

using game::Human;
using ui::AppDraw;

void DrawFacility(Graphics& g, const MapChip& chip, const Point& foot) {
    const ChipModel* model = chip.Model();
    if (!model) return;
    const Size size = model->GetSize(chip.Frame());
    const int32_t width = (size.Width + size.Height) * GameMap::STEP_X;
    // The picture is fitted to a width of 21 but never drawn above 0.3 of its size: a width of 140
    // gives 0.15, while 35 would give 0.6 and gets 0.3.
    const auto small = pushed::Scale(g, std::min(21.0f / width, 0.3f));
    model->Draw(g, foot.X, foot.Y - 7, 0, chip.Frame(), chip.Map(), kAround | Graphics::ANCHOR_BOTTOM,
                nullptr);
}

void DrawContent(Graphics& g, const GameForm::ChoiceTarget& target, const Point& foot, const Rect& box) {
    const auto* agent = std::get_if<Ref<Human>>(&target);
    // A customer is drawn before the clip is set and so may stick out of the bubble.
    if (agent && (*agent)->type_ == Human::TYPE_CUSTOMER)
        return AppDraw::DrawChara(g, foot.X, foot.Y - 8, R::Body::STAND_D, 0, **agent);
    // Leaves 2 free at the left, top and right, and 7 at the bottom, where the tail is.
    const auto inside = pushed::Clip(g, box.X + 2, box.Y + 2, box.Width - 4, box.Height - 9);
    if (!agent) return DrawFacility(g, *std::get<MapChip*>(target), foot);
    // Any other kind of Human gets an empty bubble.
    if ((*agent)->type_ != Human::TYPE_PLANE) return;
    const auto half = pushed::Scale(g, 0.5f);
    AppDraw::DrawPlane(g, foot.X, foot.Y - 11, 0, map::Dir::RIGHT, 0, *(*agent)->GetPlaneData(),
                       (*agent)->GetColor(), AppDraw::PlaneBits::Plane, -1);
}

void DrawBubble(GameForm& s, Graphics& g, int32_t index, const Point& foot) {
    constexpr int32_t kOnItsTail = kAround | Graphics::ANCHOR_BOTTOM;
    Seb& bubble = *R::Game::Choice();
    const Rect size = bubble.GetBRect();
    const Rect box(foot.X - size.Width / 2, foot.Y - size.Height, size.Width, size.Height);
    const bool touched = s.view_->CheckTouch(GameView::ID_CHOICE, index);
    {
        const auto swollen = pushed::Scale(g, 1.1f, touched);
        bubble.DrawAnchor(g, foot.X, foot.Y, 0, kOnItsTail);
        DrawContent(g, s.touchChoiceTargets_[index], foot, box);
        // The touched bubble is drawn once more in white over its contents and added to them, so
        // that all of it lights up.
        if (touched) {
            const auto white = pushed::BlendMode(g, Graphics::BLEND_COLOR, Graphics::WHITE);
            const auto flash = pushed::RenderMode(g, Graphics::OP_ADD, 128, 128);
            bubble.DrawAnchor(g, foot.X, foot.Y, 0, kOnItsTail);
        }
    }
    // The handler runs after this function has returned, so it holds a Ref to the screen instead
    // of using s.
    const auto onTouch = [screen = RefTo(&s)](const GameForm::TouchEvent& e) { screen->OnTouchChoice(e); };
    GameView::AddTouch(&g, GameView::ID_CHOICE, box.X, box.Y, box.Width, box.Height, index,
                       velto::teskel::surface::TouchOption::Create()->OnTouchEvent(onTouch));
}

}  // namespace

void DrawChoices(GameForm& s, Graphics& g) {
    constexpr int32_t kPitch = 30, kOverHead = 42, kRise = 10;
    if (!s.touchChoiceOn_) return;
    // While the camera follows someone, the row goes along, placed anew at each drawing.
    if (const auto followed = s.world_->Camera().FollowTarget())
        s.touchChoicePoint_ =
            Point(s.world_->GetScreenPosition(followed->Position.X, followed->Position.Y - kOverHead));

    // The row stays within reach, also for a touch at the edge of the view.
    const auto count = static_cast<int32_t>(s.touchChoiceTargets_.size());
    const int32_t span = kPitch * (count - 1), lastLeft = s.view_->GetGameWidth() - kPitch / 2 - span;
    // With 3 bubbles span is 60, and in a view 240 wide lastLeft is 165, so a touch at 230 puts
    // them at 165, 195 and 225. The left limit is applied last: a row too long for the view runs
    // out on the right.
    const int32_t left = std::max(std::min(s.touchChoicePoint_.X - span / 2, lastLeft), kPitch / 2);
    const int32_t highest = s.TOP_INFO_BAR + R::Game::Choice()->GetBRect().Height + kRise;
    // The limit already includes the rise of 10, so that risen bubbles stay below the upper bar.
    // Each drawing moves the rise on by one frame.
    const int32_t y =
        std::max(s.touchChoicePoint_.Y, highest) - Graph::Easing(0, kRise, 3, s.touchChoiceFrame_++, 80);
    for (int32_t i = 0; i < count; i++)
        DrawBubble(s, g, i, {left + kPitch * i, y});
}

}  // namespace tarnwick::form::hud
