// How fast an agent is, by its kind and by the ground under it.
#include "game/data/flights/VehicleData.h"
#include "game/game/human/Walkers.h"

namespace tarnwick::game {

using namespace walkers;
using data::VehicleData;

namespace {

// A speed set for the single vehicle goes before that of its kind; 0 means that none is set.
float VehicleSpeed(const Human& vehicle) {
    constexpr float kOnTheRoad = 6;
    if (vehicle.carSpeedMax_ != 0) return vehicle.carSpeedMax_;
    switch (vehicle.charaId_) {
        case VehicleData::ID_FUEL:
        case VehicleData::ID_WATER_BUS:
            return Human::DEFAULT_MOVE_SPEED;
        case VehicleData::ID_TOWING_TRACK:
        case VehicleData::ID_PASSENGER_BUS:
            return 3 * Human::DEFAULT_MOVE_SPEED;
        case VehicleData::ID_TOWING_CAR:
            return vehicle.rapid_;
        default:
            return kOnTheRoad;
    }
}

// Only a plane on the ground is slowed by grass. With a base of 10 it does 12, and 6 on grass; a
// delivery does 20, and 10 on grass.
float AircraftSpeed(const Human& plane, float base) {
    const float speed = base * (plane.isDelivery_ ? 2 : 1.2f);
    return plane.Position.H <= 1 && ModelUnder(plane) == ChipModel::ID_GRASS ? speed * 0.5f : speed;
}

// A guard runs until he has caught the thief.
bool IsInPursuit(const Human& worker) {
    return worker.charaId_ == data::Character::ID_GUARDMAN && worker.groupChara_.size() <= 1;
}

// The first reason that applies decides, and they don't add up: somebody called to his gate walks
// at 1.5 even while a fair is running.
float SpeedFactor(const Human& customer) {
    if (customer.Check(Human::FLAG_BOARDING_ANNOUNCE) ||
        (customer.thief_ && customer.Check(Human::FLAG_EXIT)))
        return 1.5f;
    return customer.customerType_ != CustomerTypes::Passer && RunningFair() ? 1.1f : 1;
}

bool IsOnDeckStairs(const Human& customer, const map::MapChip& chip) {
    constexpr float kStairsBegin = 0.4f;
    if (chip.ModelId() != ChipModel::ID_DECK) return false;
    const Ref<map::Building> deck = chip.Building();
    const PointF cell = customer.Map->GetCellLocationF(customer.Position);
    const bool facesUp = deck->GetRotation() == Dir::UP;
    // The cell position has fractions, so this is the distance from the deck's own cell along the
    // axis it faces. For a deck at yi_ 7 that faces up, the stairs begin at 7.4.
    return (facesUp ? cell.Y : cell.X) - static_cast<float>(facesUp ? deck->yi_ : deck->xi_) >= kStairsBegin;
}

// The order matters. A cyclist ignores the ground and any hurry, and a running walkway replaces
// the hurry with its own factor. Otherwise the factors multiply: with a base of 4, a called
// passenger on the deck's stairs gets 4 * 1.5 / 3 = 2, and half of that on slow ground.
float CustomerSpeed(const Human& customer, const data::Character* chara, float base) {
    if (chara && chara->type_ == data::Character::TYPE_BICYCLE) return base * 1.5f;
    const map::MapChip* chip = ChipUnder(customer);
    if (IsRunningWalkway(chip)) return base * 2;
    float factor = SpeedFactor(customer);
    if (!chip) return base * factor;
    if (IsOnDeckStairs(customer, *chip)) factor /= 3;
    return chip->Check(ChipModel::FLAG_SLOW) ? base * factor * 0.5f : base * factor;
}

// If both are on the same spot, the one who is earlier in the world's list goes first.
bool IsRightBehind(const Human& customer, const Human& other, bool otherIsEarlier) {
    constexpr float kNear = 15, kLaneWidth = 4;
    const PointF to = other.Position - customer.Position;
    if (other.dir_ != customer.dir_ || to.Length2() >= kNear * kNear) return false;
    // There is no direction between two people on one spot, so neither would count as behind and
    // they would walk on as one. The order in the list makes exactly one of them give way.
    if (to.Length2() == 0) return otherIsEarlier;
    const PointF ahead = Dir::GetIsometricOffset(customer.dir_);
    // The first product tells whether the other is in front. The second is the distance to the
    // side, as the normalized vector stands at a right angle to the way ahead.
    return ahead.Dot(to) > 0 && std::abs(PointF(-ahead.Y, ahead.X).Normalize().Dot(to)) < kLaneWidth;
}

}  // namespace

float Human::GetMoveSpeed() const {
    if (type_ == TYPE_VEHICLE) return VehicleSpeed(*this);
    const data::Character* chara = GetCharacter();
    const float base = chara ? chara->GetMoveSpeed() : DEFAULT_MOVE_SPEED;
    if (type_ == TYPE_CUSTOMER) return CustomerSpeed(*this, chara, base);
    if (type_ == TYPE_PLANE) return AircraftSpeed(*this, base);
    return type_ == TYPE_WORKER && IsInPursuit(*this) ? base * 2 : base;
}

// A tow car pushes the aircraft and drives back again, always facing the same way.
bool Human::Move(float x, float y, float step) {
    // The move may turn the agent, so the direction is kept here and put back afterwards.
    const int32_t facing = dir_;
    const bool isThere = MapObject::Move(x, y, step);
    if (type_ == TYPE_VEHICLE && charaId_ == VehicleData::ID_TOWING_CAR) dir_ = facing;
    return isThere;
}

float Human::GetSpeedCorrect() {
    constexpr float kBehindAnother = 0.8f;
    // NaN stands for "not worked out yet". Any other value is returned as it is, so a crowd is
    // searched once per person and not again for each one behind.
    if (!std::isnan(speedCorrect_)) return speedCorrect_;
    speedCorrect_ = 1;  // if people stand in a ring, each behind the next, this ends the search
    if (!IsCustomer(*this)) return speedCorrect_;

    bool isEarlier = true;
    for (const Ref<Human>& other : GetWorld().GetObjects<Human>()) {
        if (other.Get() == this) {
            isEarlier = false;
        } else if (IsCustomer(*other) && IsRightBehind(*this, *other, isEarlier)) {
            // The other's own factor is worked out first, so a line slows down towards its end: 1
            // for the first, 0.8 for the second, 0.64 for the third. With several people ahead,
            // the slowest counts.
            const float limit = kBehindAnother * other->GetSpeedCorrect();
            speedCorrect_ = std::min(speedCorrect_, limit);
        }
    }
    return speedCorrect_;
}

// Turns a vector on the screen into one of the four directions of the slanted grid. If STEP_X were
// 2 and STEP_Y 1, (2, 1) would give right 4 and down 0, so RIGHT, and (-2, 1) right 0 and down 2,
// so DOWN. A tie, and with it the zero vector, gives UP.
int32_t Human::GetHumanDirect(float vx, float vy) {
    const auto stepX = static_cast<float>(map::GameMap::STEP_X),
               stepY = static_cast<float>(map::GameMap::STEP_Y);
    const float right = stepX * vy / stepY + vx, down = vy - stepY * vx / stepX;
    if (std::abs(right) > std::abs(down)) return right < 0 ? Dir::LEFT : Dir::RIGHT;
    return std::abs(right) < std::abs(down) && down > 0 ? Dir::DOWN : Dir::UP;
}

}  // namespace tarnwick::game
