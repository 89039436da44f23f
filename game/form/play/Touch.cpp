// A finger on the map. The camera scrolls and zooms by itself, and turns a tap into the select key; before
// that the screen sees what the finger has come down on, and may forbid either.
#include <map>

#include "base/common/cfg/Config.h"
#include "base/java/lang/JSystem.h"
#include "base/teskel/surface/TouchComponent.h"
#include "base/teskel/surface/TouchEvent.h"
#include "framework/map/Cursor.h"
#include "game/form/play/Play.h"
#include "game/form/play/build/Screen.h"
#include "game/map/effect/MyEffect.h"

namespace tarnwick::form {

using namespace play;
using ChoiceTarget = GameForm::ChoiceTarget;
using velto::framework::map::Cursor;
using velto::framework::world::objects::WorldObject;

namespace {

// The list of choices keeps its old entries. They don't matter once touchChoiceOn_ is false,
// because OnTouchChoice then ignores them.
void Forget(GameForm& screen) {
    screen.touchChoiceOn_ = screen.drawSelectFrame_ = false;
    screen.onTouchHuman_ = nullptr;
    screen.onTouchChip_ = nullptr;
}

// The agent that is remembered and the one that flashes can differ: Pick keeps the followed one
// although another may be nearer to the finger. SelectWithKey later takes the remembered one.
void Touch(GameForm& screen, const Ref<Human>& agent, const Human& flashing) {
    screen.onTouchHuman_ = agent;
    map::effect::MyEffect::AddHuman(flashing);
}

void Touch(GameForm& screen, MapChip& chip) {
    screen.onTouchChip_ = &chip;
    FrameCell(screen);
}

// Decides whether a cell competes with the agents under the same finger. Pick still touches a cell
// that fails this if there is no agent.
bool IsWorthChoosing(const MapChip& chip) {
    return chip.Map().CheckLot(chip.Xi(), chip.Yi()) && !build::RunwayOn(chip) &&
           chip.Check(ChipModel::FLAG_SELECT);
}

// ---- Whom a mouse has just left stays in reach for a while

Ref<Human> KeptAgent(const Cursor& cursor) {
    const auto* object = std::get_if<Ref<WorldObject>>(&cursor.KeepObject());
    return object ? As<Human>(*object) : nullptr;
}

// Pick asks this only when the finger has hit no agent. A runway or a facility that can take the
// focus goes before the kept agent, and while somebody is followed nobody is kept in reach.
Ref<Human> KeptAgentInReach(const GameForm& screen, const Cursor& cursor, const MapChip* chip) {
    const bool isTaken =
        chip && (build::RunwayOn(*chip) ||
                 (IsWorthChoosing(*chip) && cursor.CheckFocusable(chip->VfMapChip::Building())));
    return isTaken || Followed(screen) ? nullptr : KeptAgent(cursor);
}

// ---- Several things under one finger

float ScreenX(const ChoiceTarget& target) {
    if (const auto* agent = std::get_if<Ref<Human>>(&target)) return (*agent)->Position.X;
    const MapChip& chip = *std::get<MapChip*>(target);
    return static_cast<float>((chip.Building() ? chip.Building()->GetCenter() : chip.GetCenter()).X);
}

// The position in the list is what OnTouchChoice gets back as the component's value, so the order
// here has to be the order of the choices shown. Targets with the same X all stay, in the order in
// which they came.
void OfferChoice(GameForm& screen, const std::vector<ChoiceTarget>& targets, const PointF& finger) {
    std::multimap<float, ChoiceTarget> fromLeft;
    for (const ChoiceTarget& target : targets)
        fromLeft.emplace(ScreenX(target), target);
    screen.touchChoiceOn_ = true;
    screen.touchChoiceFrame_ = 0;
    screen.touchChoicePoint_ = Point(screen.world_->GetScreenPosition(finger.X, finger.Y));
    screen.touchChoiceTargets_.clear();
    for (const auto& [x, target] : fromLeft)
        screen.touchChoiceTargets_.push_back(target);
}

// ---- Coming down

void SweepTips(GameForm& screen) {
    // From here on a drag collects tips instead of moving the map. Leave has to switch swiping and
    // clicking on again, or the camera would stay locked.
    Camera& camera = screen.world_->Camera();
    screen.touchPickMode_ = true;
    camera.SetSwipeEnable(false);
    camera.SetClickEnable(false);
}

void Pick(GameForm& screen, const Point& finger) {
    const std::vector<Ref<Human>> agents = screen.GetHumans(finger.X, finger.Y);
    // Returning here keeps the agent followed, so that the select key can open its information.
    // With nobody followed the count is 0, as the list holds no empty entries.
    if (const Ref<Human> followed = Followed(screen); std::ranges::count(agents, followed) > 0)
        return Touch(screen, followed, *agents.front());

    MapChip* chip = screen.GetTouchCell(finger.X, finger.Y);
    Cursor& cursor = *screen.apdat_->map_().Cursor();
    const Ref<Human> nearest = agents.empty() ? KeptAgentInReach(screen, cursor, chip) : agents.front();
    // The kept agent is given up as soon as the finger means something else, be it another agent
    // or a cell. It stays if it is itself the nearest, or if there is nothing at all.
    if (nearest ? nearest != KeptAgent(cursor) : chip && KeptAgent(cursor)) cursor.ResetKeepObject();

    std::vector<ChoiceTarget> targets(agents.begin(), agents.end());
    // The kept agent isn't among the targets, so it never causes a choice by itself. One agent in
    // front of a selectable facility makes two targets and does.
    if (chip && IsWorthChoosing(*chip)) targets.insert(targets.begin(), chip);
    if (targets.size() > 1) OfferChoice(screen, targets, PointF(finger));

    if (nearest) {
        Touch(screen, nearest, *nearest);
    } else if (chip) {
        Touch(screen, *chip);
    }
    Follow(screen, nullptr);
}

void ComeDown(GameForm& screen, const Point& finger) {
    Forget(screen);
    // Update takes this flag back in its next frame and then leaves out the second inner update of
    // double speed.
    screen.touchSkip_ = true;
    screen.touchPickMode_ = false;
    screen.touchBuildDragFrame_ = 0;
    screen.touchBuildDragEnd_ = Point::Null;
    screen.onTouchTime_ = java::lang::JSystem::CurrentTimeMillis();

    if (screen.IsMainState()) {
        // Tips go first: a press that collects one selects nothing beneath it.
        screen.PickTip(finger.X, finger.Y) ? SweepTips(screen) : Pick(screen, finger);
    } else if (screen.IsBuildState() || screen.state_ == GameForm::STATE_GUIDE_SPOT) {
        // While the map is still moving to the place of one click, the next one means no other place.
        screen.forceTouch_ = screen.world_->Camera().IsTrackingPoint();
        GrabOrScroll(screen, finger);
    }
    // SelectWithKey falls back on focus_ when no agent was touched, so an agent focused earlier
    // must not outlast a press on something else.
    if (screen.focus_ != screen.onTouchHuman_) screen.focus_ = nullptr;
}

void Leave(GameForm& screen) {
    LetGo(screen);
    screen.touchPickMode_ = screen.forceTouch_ = false;
    screen.world_->Camera().SetSwipeEnable(true);
    screen.world_->Camera().SetClickEnable(true);
}

}  // namespace

void GameForm::OnTouchCamera(int32_t type, int32_t, const TouchEvent& e) {
    using namespace velto::common::cfg;
    const bool isDrag = type == TouchEvent::TYPE_DRAG || type == TouchEvent::TYPE_GRID_DRAG;
    if (isDrag && touchPickMode_) PickTip(e.x, e.y);
    switch (type) {
        case TouchEvent::TYPE_DOWN:
            // The wait is counted down once a frame in Update. Until it is over, a new press
            // changes nothing here.
            if (touchDisableWait_ <= 0) ComeDown(*this, {e.x, e.y});
            break;
        case TouchEvent::TYPE_ON:
            constructBlinkWait_ = 0;
            break;
        case TouchEvent::TYPE_GRID_DRAG:
        case TouchEvent::TYPE_PINCH:
            if (touchDisableWait_ > 0) break;
            // The finger has moved on or is zooming, so what it came down on is no longer meant
            // and a later select key must not use it.
            Forget(*this);
            focus_ = nullptr;
            break;
        case TouchEvent::TYPE_CLICK:
            GlideToTap(*this, {e.x, e.y});
            break;
        case TouchEvent::TYPE_UP:
            if (Config::Platform() == Platforms::x86) drawSelectFrame_ = false;
            break;
        case TouchEvent::TYPE_LEAVE:
        case TouchEvent::TYPE_CANCEL:
            Leave(*this);
    }
}

void GameForm::OnTouchChoice(const TouchEvent& e) {
    if (e.type != TouchEvent::TYPE_UP || !touchChoiceOn_) return;
    // A copy, which keeps the agent alive even if the list changes while its window is being
    // opened.
    const ChoiceTarget target = map::At(touchChoiceTargets_, e.component->value);
    touchChoiceOn_ = false;
    if (MapChip* const* chip = std::get_if<MapChip*>(&target)) {
        Touch(*this, **chip);
        SelectChip(**chip);
    } else if (const auto& agent = std::get<Ref<Human>>(target); !agent->IsDisposed()) {
        Touch(*this, agent, *agent);
        ShowInformation(*this, agent);
    }
}

}  // namespace tarnwick::form
