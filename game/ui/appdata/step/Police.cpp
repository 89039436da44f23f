// When there is a thief, the player is warned first. If he doesn't catch him, a guard from the police box
// does.
#include "framework/map/data/ChipObject.h"
#include "game/ui/appdata/step/Rules.h"

namespace tarnwick::ui::step {
namespace {

// Null if there is no thief, or if a guard is already after him.
Ref<Human> ThiefAtLarge(AppData& app) {
    Ref<Human> thief;
    for (const Ref<Human>& agent : app.world_->GetObjects<Human>()) {
        if (agent->type_ == Human::TYPE_WORKER && agent->charaId_ == Character::ID_GUARDMAN) return nullptr;
        if (agent->type_ == Human::TYPE_CUSTOMER && agent->thief_) thief = agent;
    }
    return thief;
}

void SendGuard(AppData& app) {
    GameMap& map = app.map_();
    const auto boxes = map.GetFinishedList(ChipModel::ID_POLICE);
    const Ref<Human> thief = boxes.empty() ? nullptr : ThiefAtLarge(app);
    if (!thief) return;
    const auto reachable = thief->GetPassableBuildings(boxes, map.Route()->kNoLimit);
    if (reachable.empty()) return;

    // The figure in the box is hidden while the guard is out.
    const map::VfBuilding& box = *reachable.front().Building;
    map::At(box.Objects(), 0)->Show = false;
    const auto guard = New<Human>(RefTo(&map), Human::TYPE_WORKER, Character::ID_GUARDMAN);
    guard->dir_ = GameMap::Facing(box);
    guard->Position = map.GetCellPosition(box.xi_, box.yi_) + Point(guard->dir_ == Dir::DOWN ? 11 : 49, 12);
    game::walkers::WalkTo(*guard, Point(thief->Position));
    guard->task_().AddArrest();
    app.world_->Add(guard);
    thief->task_().Clear();
    thief->task_().AddArrestAwait();
}

}  // namespace

void HuntThief(AppData& app) {
    constexpr int32_t kSighted = 200, kPoliceCome = 900, kInterval = 20;
    if (S::ThiefFrame() == -1) return;
    const int32_t steps = S::ThiefFrame() + 1;
    S::SetThiefFrame(steps);
    if (steps >= kPoliceCome && steps % kInterval == 0) SendGuard(app);
    if (steps == kSighted) app.TryExecEvent(EventData::ID_THIEF_APPEAR);
    if (steps >= kSighted)
        data::KeepTelling(game::walkers::kThiefPopup, Wording::LT(u"不審者の目撃情報が寄せられています"));
}

}  // namespace tarnwick::ui::step
