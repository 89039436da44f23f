/*
 * Each agent is drawn in two passes: OnDynamicRender sends it to the drawing for its kind, and
 * OnDraw adds the finger over the one that is followed or focused. The helpers in draw supply
 * light, fading and depth to those drawings. Heights build on each other: GetFloorInfo looks at
 * the ground, GetHeadHeight adds the pose, and GetFukidashiPosition adds room for gauges.
 * GetHeadHeight builds a Figure, which itself asks GetFloorInfo; so GetFloorInfo must not use
 * either of them, or the calls would never end.
 */
#include "game/game/human/draw/Drawing.h"

#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/input/Canvas.h"
#include "framework/component/WorldComponent.h"
#include "framework/map/Cursor.h"
#include "framework/world/Camera.h"
#include "game/Announcements.h"
#include "game/R.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/people/Character.h"
#include "game/game/HumanTask.h"
#include "game/game/human/draw/Figure.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/map/MapChip.h"
#include "game/ui/AppData.h"

namespace tarnwick::game {

using namespace draw;
using data::ChipModel;
using velto::teskel::graph::Graph;
using velto::teskel::ui::Canvas;
using velto::teskel::ui::IApplication;
using FloorInfo = Human::FloorInfo;

namespace {

// With touch, or before the device is known, a focused agent gets no finger. The finger over a
// followed agent doesn't depend on this.
bool HasPointingFinger() {
    const Canvas::InputDevices device = Canvas::GetCurrentInputDevice();
    return device != Canvas::InputDevices::Touch && device != Canvas::InputDevices::Unknown;
}

// An aircraft is large, and a tractor has carts behind it.
bool IsLarge(const Human& agent) {
    return agent.type_ == Human::TYPE_PLANE || agent.type_ == Human::TYPE_VEHICLE;
}

// The area includes all that may be drawn around the figure: his party, his bag, and marks over his head.
bool IsInSight(const Human& person) {
    constexpr float kReach = 100;
    const PointF& at = person.Position;
    // The area reaches 100 to the left, to the right and below, and 200 above. It starts from the
    // raised position, so it moves along with an agent that is high up.
    return person.GetWorld().Camera().CheckHitRect(at.X - kReach, at.Y - at.H - 2 * kReach, 2 * kReach,
                                                   3 * kReach);
}

// ---- Floors. `in` counts cells from the first chip of the facility.

constexpr int32_t kRoofHeight = 24;

bool IsBetween(float value, float least, float most) {
    return least <= value && value <= most;
}

// Swapping the axes lets the same limits serve both orientations. Lengthwise the height is 6 up to
// 0.8 and 3 up to 0.9; beyond that, or outside the strip from 0.1 to 0.6, the ordinary floor
// counts.
std::optional<FloorInfo> InCapsule(PointF in, bool isTurned) {
    if (isTurned) std::swap(in.X, in.Y);
    if (!IsBetween(in.Y, 0.1f, 0.6f) || in.X > 0.9f) return std::nullopt;
    return FloorInfo{.height = in.X <= 0.8f ? 6 : 3};
}

// The rotation decides which axis is which. Facing down, a person is in the water from X 0.5 on,
// with Y between 0.1 and 0.9; otherwise X and Y change roles. The result sets a pose and its
// frame, which Figure::StandOnFloor takes over.
std::optional<FloorInfo> InBath(const PointF& in, int32_t rotation) {
    const bool isDown = rotation == Dir::DOWN;
    if ((isDown ? in.X : in.Y) < 0.5f || !IsBetween(isDown ? in.Y : in.X, 0.1f, 0.9f)) return std::nullopt;
    return FloorInfo{.seb = R::Body::BATH_D, .frame = 0};
}

FloorInfo OnDeckStairs(const PointF& in, int32_t rotation) {
    const float along = rotation == Dir::UP ? in.Y : in.X;
    // The stairs begin at 0.4 of the way and are 0.6 long: the height goes from 24 there down to 0
    // at 1.0.
    return {.height = ToInt(Graph::Easing(float{kRoofHeight}, 0.f, 0.6f, along - 0.4f, 0.f))};
}

// For pieces of wall on which people can walk: on some everywhere, on others in one quarter.
FloorInfo OnWall(int32_t frame, const PointF& in) {
    constexpr std::array kRoofed{0, 1, 3, 5, 7, 8, 9, 10, 11, 17};
    // Frames 4 and 6 carry a roof only in the quarter with X from 0.5 and Y up to 0.5. Frames that
    // aren't named here leave people at height 0.
    const bool isOnRoof = std::ranges::count(kRoofed, frame) > 0 ||
                          ((frame == 4 || frame == 6) && in.X >= 0.5f && in.Y <= 0.5f);
    return {.height = isOnRoof ? kRoofHeight : 0};
}

}  // namespace

// ---- Shared

pushed::Pop draw::InItsLight(Graphics& g, const Human& agent) {
    const MapChip* chip = ChipUnder(agent);
    // Outside the map there is no cell to take the light from, so the general light of the map is
    // used.
    return map::Lit(g, chip ? chip->GetLightingColor(0) : map::GameMap::GetAmbientColor());
}

pushed::Pop draw::Fading(Graphics& g, const Human& agent) {
    constexpr int32_t kFadeFrames = 30;
    // While delaySleep_ is above 0, the opacity follows it from 255 to 0 over 30 frames. At 0 or
    // below, the agent is drawn in full.
    return map::Faded(g,
                      agent.delaySleep_ > 0 ? Graph::Easing(255, 0, kFadeFrames, agent.delaySleep_, 0) : 255);
}

float draw::DepthAt(const Human& agent, const PointF& at) {
    // The agent's own depth holds only for its exact position. For any other point, such as one
    // moved by a task, the map is asked.
    return at == agent.Position ? agent.GetDepth() : agent.Map->GetDepthPosition(at);
}

void draw::SetDepth(Graphics& g, const Human& agent, const PointF& at, float nearer) {
    // A larger value lies further in front. The gauges use this to stay above whatever stands
    // around the agent.
    g.SetDepth(DepthAt(agent, at) + nearer);
}

const ChipModel* draw::GroundOf(const Human& agent) {
    const MapChip* chip = ChipUnder(agent);
    return chip ? chip->Model() : nullptr;
}

bool draw::IsStaying(const Human& agent) {
    return agent.task_().FirstId() == HumanTask::ID_STAY;
}

bool draw::IsFollowed(const Human& agent) {
    return agent.GetWorld().Camera().FollowTarget().Get() == &agent;
}

bool draw::IsFocused(const Human& agent) {
    return Screens().FocusedAgent().Get() == &agent;
}

// ---- The two passes

void Human::OnDynamicRender(Graphics& g) {
    // Large agents skip the test of the area, as its size is meant for a person, so they are
    // passed on even when out of view.
    if (!Visible() || (!IsLarge(*this) && !IsInSight(*this))) return;
    // The gauges are drawn before the body. They still end up above it because they set a much
    // nearer depth of their own.
    DrawInfo(g);
    if (type_ == TYPE_PLANE)
        DrawAircraft(g, *this);
    else if (type_ == TYPE_VEHICLE)
        DrawVehicle(g, *this);
    else
        DrawPerson(g, *this);
}

void Human::OnDraw(Graphics& g) {
    MapObject::OnDraw(g);
    const bool isFollowed = Screens().IsFollowed(*this);
    // The finger appears only while the play screen is idle, and only over an agent that the
    // camera follows or the cursor is on.
    if ((!isFollowed && !IsFocused(*this)) || !Screens().IsPlayScreenIdle()) return;

    const auto pointFrom = [&](int32_t above) {
        R::Com::FingerD()->Draw(g, Position.X, Position.Y - Position.H - static_cast<float>(above), 0, -1);
    };
    // This must agree with the conditions under which DrawAircraft draws a balloon; otherwise the
    // finger would cover the balloon or float too high.
    const bool hasBalloon = isDelivery_ || (IsInvited() && !crew_.empty());
    // Every 10 frames the finger moves by one: it stands at 38 and 37 in turn over a balloon, at
    // 16 and 15 without one.
    if (isFollowed)
        pointFrom((hasBalloon ? 38 : 16) - IApplication::TotalFrames() / 10 % 2);
    else if (HasPointingFinger() && !GetWorld().Camera().FollowTarget())
        pointFrom(GetHeadHeight() + 10);
}

// ---- How high it stands

std::optional<FloorInfo> Human::GetFloorInfo() const {
    const MapChip* chip = ChipUnder(*this);
    if (!chip) return std::nullopt;
    const auto from = [&](const map::Location& cell) {
        // The place is measured in cells, with its fraction: at 5.7 and 3.2, counted from the cell
        // 5, 3, it is 0.7 and 0.2. Facilities are counted from their first cell, so values above 1
        // can occur in larger ones.
        return Map->GetCellLocationF(Position) - PointF(Point(cell.Xi, cell.Yi));
    };
    const int32_t modelId = chip->ModelId();
    // Only customers are lifted onto walls. Others go on to the test for a building below.
    if (modelId == ChipModel::ID_WALL && type_ == TYPE_CUSTOMER)
        return OnWall(chip->Frame(), from(GetLocation()));

    const VfBuilding* building = chip->VfMapChip::Building().Get();
    if (!building) return std::nullopt;
    switch (modelId) {
        case ChipModel::ID_O2CAPSULE:
            return InCapsule(from(building->LeftTop()),
                             building->GetRotation() != building->GetRotationBase());
        case ChipModel::ID_BATH:
            return InBath(from(building->LeftTop()), building->GetRotation());
        case ChipModel::ID_DECK:
            return OnDeckStairs(from(building->LeftTop()), building->GetRotation());
        default:
            return std::nullopt;
    }
}

int32_t Human::GetHeadHeight() const {
    constexpr int32_t kStanding = 26, kLow = 22;
    // The pose is worked out only for agents with a character, since the test for one comes first.
    // Lying or sitting takes 4 off the height; a raised floor is added in both cases, so a sleeper
    // on a floor of height 6 has his head at 28.
    const auto isLow = [this] {
        const Pose pose = Figure(*this).pose;
        return pose.Is(R::Body::SLEEP_D) || pose.Is(R::Body::SIT_U);
    };
    return (GetCharacter() && isLow() ? kLow : kStanding) + GetFloorInfo().value_or(FloorInfo{}).height;
}

PointF Human::GetFukidashiPosition() const {
    constexpr int32_t kGaugeHeight = 14, kEnvelopeHeight = 25;
    const data::Character* chara = GetCharacter();
    int32_t lift = GetHeadHeight() + (chara ? chara->height_ : 0) - 2;
    // World() is tested before IsFollowed, which needs the world for its camera. An agent outside
    // the world can therefore be asked for this position too.
    const bool isWatched =
        type_ == TYPE_CUSTOMER && World() && (IsInvited() || IsFollowed(*this) || IsFocused(*this));
    // The room for a gauge is added once, even if both reasons apply. A standing customer with a
    // height_ of 0 on the plain floor gets 26 - 2 = 24, or 38 with a gauge.
    if (addSatisfactionFrame_ > 0 || isWatched) lift += kGaugeHeight;
    if (type_ == TYPE_PLANE && charaId_ == data::AirplaneData::ID_VELTOBALLOON) lift += kEnvelopeHeight;
    return MapObject::GetFukidashiPosition() + PointF(0, 0, static_cast<float>(lift));
}

}  // namespace tarnwick::game
