/*
 * Works out where on the screen agents of a route appear and vanish, and whether the next may
 * come. The base is the centre of the route's own cell, while the marker's model and place decide
 * the shift. Both markers must be set before any of this is called.
 */
#include "game/map/EntryPointInfo.h"

#include "game/data/facilities/ChipModel.h"
#include "game/data/people/Character.h"
#include "game/game/Human.h"
#include "game/map/GameMap.h"
#include "game/ui/AppData.h"

namespace tarnwick::map {
namespace {

using data::ChipModel;

GameMap& Airport() {
    return ui::AppData::GetInstance().map_();
}

bool IsOnQuay(const EntryPointData& marker) {
    return Airport().CheckPort(marker.loc_.Xi, marker.loc_.Yi);
}

// The street comes in from the left edge and leaves at the bottom.
bool IsOnLeftEdge(const EntryPointData& marker) {
    return marker.loc_.Xi == 0;
}

// A missing agent or one without a character counts as no cyclist, which lets callers pass null.
bool IsCyclist(const game::Human* h) {
    const data::Character* character = h ? h->GetCharacter() : nullptr;
    return character && character->type_ == data::Character::TYPE_BICYCLE;
}

// Half a cell in this direction, or with `parts` 4 a quarter.
Point Aside(int32_t dir, int32_t parts = 2) {
    // An offset of (2, 1) gives half of STEP_X and half of STEP_Y, or a quarter of each with 4
    // parts. X is halved first, Y is not.
    const Point way = Dir::GetIsometricOffset(dir);
    return {way.X / 2 * GameMap::STEP_X / parts, way.Y * GameMap::STEP_Y / parts};
}

}  // namespace

Point EntryPointInfo::GetEnterPosition(const game::Human* h) const {
    const EntryPointData& marker = *enterData_;
    Point position = Airport().GetCellCenter(enter_);
    if (marker.modelId_ == ChipModel::ID_CARPOINT_IN)  // cars keep to the left
        return position + Aside(IsOnLeftEdge(marker) ? Dir::UP : Dir::LEFT);
    // From here on only the way in for people is shifted. The shifts for the quay and for cyclists
    // add up.
    if (marker.modelId_ != ChipModel::ID_ENTRYPOINT_IN) return position;
    if (IsOnQuay(marker)) position += Aside(Dir::LEFT, 4);
    if (IsCyclist(h)) position += IsOnLeftEdge(marker) ? Point(6, -3) : Point(-6, -3);
    return position;
}

// Mirrors GetEnterPosition with the opposite directions for cars, but differs for people: the
// bottom row is shifted like the quay, so on a map 50 cells high a marker at Yi 49 moves a quarter
// cell.
Point EntryPointInfo::GetExitPosition(const game::Human* h) const {
    const EntryPointData& marker = *exitData_;
    Point position = Airport().GetCellCenter(exit_);
    if (marker.modelId_ == ChipModel::ID_CARPOINT_OUT)
        return position + Aside(IsOnLeftEdge(marker) ? Dir::DOWN : Dir::RIGHT);
    if (marker.modelId_ != ChipModel::ID_ENTRYPOINT_OUT) return position;
    if (IsOnQuay(marker) || marker.loc_.Yi == Airport().Height() - 1) position += Aside(Dir::LEFT, 4);
    if (IsCyclist(h)) position += IsOnLeftEdge(marker) ? Point(6, -3) : Point(8, 4);
    return position;
}

bool EntryPointInfo::CheckRoutePort() const {
    return IsOnQuay(*enterData_) || IsOnQuay(*exitData_);
}

// People need only wait until appearWait_ has run down, which happens elsewhere. Cars also need a
// gap: the second point, one step into the map, gives CheckHitCar the direction to look in. The
// distance counts only after a hit, and a car ahead at 119 blocks the way while one at 120 does
// not.
bool EntryPointInfo::CheckAppearPossible() const {
    constexpr float kGapToCarAhead = 120;
    if (appearWait_ > 0) return false;
    if (enterData_->modelId_ != ChipModel::ID_CARPOINT_IN) return true;
    const Point from = GetEnterPosition(nullptr);
    float distance = 0;
    return !game::Human::CheckHitCar(nullptr, from, from + Dir::GetIsometricOffset(enterData_->dir_),
                                     distance) ||
           distance >= kGapToCarAhead;
}

}  // namespace tarnwick::map
