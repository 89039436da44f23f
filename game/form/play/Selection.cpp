// What is at a point of the world, and what choosing it does: an agent is followed first, and tells about
// itself when it is chosen again.
#include "game/R.h"
#include "game/data/people/Character.h"
#include "game/form/SubForm.h"
#include "game/form/play/Play.h"

namespace tarnwick::form {

using namespace play;

namespace {

constexpr int32_t kPersonHeight = 26;

bool CanBePicked(const Human& agent) {
    if (agent.type_ == Human::TYPE_PLANE) return agent.Visible();
    if (agent.type_ != Human::TYPE_CUSTOMER || !agent.Visible()) return false;
    const Location cell = agent.GetLocation();
    return agent.map_().CheckLot(cell.Xi, cell.Yi);
}

// By how much a press may miss somebody: half as far with a mouse as with a finger, and not at all with the
// keys' cursor. A player who uses the keys may still point with the mouse now and then.
int32_t Margin(const Camera& camera, int32_t onScreen) {
    if (GameForm::IsKeyMode() && !Canvas::GetInstance().IsPointingDevice()) return 0;
    return camera.ToWorld(onScreen) /
           (Canvas::GetCurrentInputDevice() == Canvas::InputDevices::Mouse ? 2 : 1);
}

bool IsHit(const Human& agent, const Camera& camera, const Point& at) {
    struct Body {
        int32_t width, height, marginX, marginY;
    };
    constexpr Body kAircraft{45, 45, 15, 15}, kPerson{16, kPersonHeight, 12, 8};
    const Body& body = agent.type_ == Human::TYPE_PLANE ? kAircraft : kPerson;
    const int32_t marginX = Margin(camera, body.marginX), marginY = Margin(camera, body.marginY);
    const int32_t left = ToInt(agent.Position.X) - body.width / 2 - marginX;
    if (at.X < left || at.X >= left + body.width + 2 * marginX) return false;
    const int32_t feet = ToInt(agent.Position.Y - agent.Position.H) - agent.GetFloorHeight();
    return at.Y >= feet - body.height - marginY && at.Y < feet + marginY;
}

PointF MedalOf(const Building& facility) {
    const auto medal = R::Game::TipMedal()->GetBRect();
    const PointF balloon = facility.GetFukidashiPosition();
    return {balloon.X, balloon.Y - balloon.H + static_cast<float>(medal.Y + medal.Height / 2)};
}

// Pictures rise above the ground, so whatever stands further down may hide what is behind it.
Ref<Building> FacilityAt(const GameMap& map, const Point& point) {
    constexpr int32_t kHighest = 160, kFence = 16;
    const PointF foot = point;
    Ref<Building> seen, last;
    for (int32_t height = 0; height <= kHighest; height++) {
        const Ref<Building> facility = map.GetBuilding(foot.X, foot.Y + static_cast<float>(height));
        if (!facility || facility == last) continue;
        last = facility;
        const bool isHiddenWall = map.placing_ && facility->ModelId() == ChipModel::ID_WALL;
        if (facility->IsConstructing() ? height <= kFence : !isHiddenWall && facility->IsSeenAt(point))
            seen = facility;
    }
    return seen;
}

}  // namespace

// ---- What is there

std::vector<Ref<Human>> GameForm::GetHumans(int32_t x, int32_t y) const {
    std::vector<Ref<Human>> hit;
    for (const Ref<Human>& agent : world_->GetObjects<Human>())
        if (CanBePicked(*agent) && IsHit(*agent, world_->Camera(), {x, y})) hit.push_back(agent);
    std::ranges::stable_sort(hit, {}, [&](const Ref<Human>& agent) {
        const PointF head(agent->Position.X, agent->Position.Y - agent->Position.H - kPersonHeight);
        const Point way(head - PointF(Point(x, y)));
        return way.Dot(way);
    });
    return hit;
}

Ref<Human> GameForm::GetHuman(int32_t x, int32_t y) const {
    const std::vector<Ref<Human>> hit = GetHumans(x, y);
    return hit.empty() ? nullptr : hit.front();
}

MapChip* GameForm::GetTouchCell(int32_t x, int32_t y) const {
    const GameMap& map = apdat_->map_();
    const Ref<Building> seen = FacilityAt(map, {x, y});
    if (!seen) return map.GetCell(PointF(Point(x, y)), true);
    // The last row of a car park lies beyond the land.
    return map.GetMapChipFromLocation(seen->xi_, seen->yi_ - (seen->ModelId() == ChipModel::ID_PARKING));
}

bool GameForm::CheckTouchCell(int32_t xi, int32_t yi, int32_t tx, int32_t ty) const {
    return apdat_->map_().CheckCellTouch(xi, yi, 1, 1, static_cast<float>(tx), static_cast<float>(ty));
}

// ---- Choosing it

bool GameForm::PickTip(int32_t x, int32_t y) {
    constexpr int32_t kReach = 60;  // on the screen
    const PointF at(Point(x, y));
    const auto reach = static_cast<float>(world_->Camera().ToWorld(kReach));
    bool picked = false;
    for (const Ref<Building>& facility : apdat_->map_().GetBuildings()) {
        if (!facility->CheckTip() || (MedalOf(*facility) - at).Length2() >= reach * reach) continue;
        facility->PickTip();
        picked = true;
    }
    return picked;
}

void play::SelectWithKey(GameForm& screen) {
    if (const Ref<Human> followed = Followed(screen)) return ShowInformation(screen, followed);

    // The finger may have been on a roof, above a plot of another facility: the frame would go there.
    if (const MapChip* touched = std::exchange(screen.onTouchChip_, nullptr))
        screen.world_->SetCursor(touched->GetCenter());
    MapChip* chip = screen.GetCursorChip();
    if (const Ref<Building> facility = chip ? chip->Building() : nullptr; facility && facility->CheckTip()) {
        facility->PickTip();
        return;
    }
    const Ref<Human> agent = screen.onTouchHuman_ ? screen.onTouchHuman_ : screen.focus_;
    screen.focus_ = screen.onTouchHuman_ = nullptr;
    if (agent && !agent->IsDisposed()) return Follow(screen, agent);
    if (chip && chip->Map().CheckLot(chip->Xi(), chip->Yi())) screen.SelectChip(*chip);
}

void play::ShowInformation(GameForm& screen, const Ref<Human>& agent) {
    Ref<SubForm> window;
    if (agent->type_ == Human::TYPE_PLANE) {
        window = New<SubForm>(SubForm::TYPE_AIRPLANE_INFO);
        window->planeData_ = agent->GetPlaneData();
        window->airplane_ = agent->GetPlane();
    } else if (agent->type_ == Human::TYPE_CUSTOMER) {
        const bool isThief = agent->charaId_ == data::Character::ID_THIEF;
        window = New<SubForm>(isThief ? SubForm::TYPE_THIEF_INFO : SubForm::TYPE_CUSTOMER_INFO);
        window->chara_ = agent->GetCharacter();
    } else {
        return;
    }
    window->human_ = agent;
    screen.Push(window);
}

void play::FrameCell(GameForm& screen) {
    screen.drawSelectFrame_ = true;
    screen.selectTouchCamera_ = screen.world_->Camera().Position();
}

}  // namespace tarnwick::form
