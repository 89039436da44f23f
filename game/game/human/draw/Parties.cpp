// Where the members of a party stand that walks as one agent: behind each other where it is narrow, else side
// by side and clear of the walls.
#include "game/data/facilities/ChipModel.h"
#include "game/data/people/Character.h"
#include "game/game/human/draw/Figure.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/map/MapChip.h"

namespace tarnwick::game::draw {

using data::ChipModel;
using map::Location;

namespace {

// Works out where each placed member of a party is drawn and which ground point decides its depth.
// PlacesOf lines the members up behind each other where the ground's model has groupLine_, and
// otherwise sets them around party.Position. The second way reads the slots that ChooseSlots keeps
// in groupOffset_, so NotePlaces runs ChooseSlots first, and has to be called as the party moves
// for the slots to follow the walls. OnThisSide then pulls a ground point back towards the party
// where a wall lies between.
constexpr size_t kMostAbreast = 3;
// Two side slots, counted in steps to the right of the walking direction, then the frame count
// used by ChooseSlots. Stands in while groupOffset_ is empty.
constexpr std::array<int32_t, 3> kSpread{-2, 2, 0};

// Kept apart because PlacesSideBySide may halve the Y of `aside` for drawing, but adds `ahead` in
// full.
struct Offset {
    PointF aside, ahead;
};
using Offsets = std::array<Offset, kMostAbreast>;

bool StandsInLine(const Human& party) {
    const ChipModel* ground = GroundOf(party);
    return ground && ground->groupLine_;
}

bool StandsInRow(const Human& party) {
    return IsStaying(party) && party.targetBuild_ &&
           ChipModel::Get(party.targetBuild_->ModelId()).groupParallel_;
}

// ---- In a line

int32_t LineDirection(const Human& party) {
    // At a security check the line follows the building's rotation, so it doesn't swing round when
    // the party turns.
    const auto building = party.GetBuilding();
    if (!building || building->ModelId() != ChipModel::ID_SECURITY_CHECK) return party.dir_;
    return building->GetRotation() == Dir::RIGHT ? Dir::UP : Dir::LEFT;
}

std::vector<Place> PlacesInLine(const Human& party, const PointF& at) {
    const size_t count = party.groupChara_.size();
    // Negative, so the others trail the first: two stand 0 and 4 steps back, three stand 0, 3 and
    // 6 steps back.
    const PointF behind = Step(LineDirection(party)) * (count == 2 ? -4.f : -3.f);
    std::vector<Place> places;
    for (size_t i = 0; i < count; i++) {
        const PointF aside = behind * static_cast<float>(i);
        places.push_back({aside, at + aside});
    }
    if (count > 2) std::swap(places[1], places[2]);  // the child walks between its parents
    return places;
}

// ---- Side by side

// On which side of the party's cell the point lies; -1 if it isn't in a neighbouring cell.
int32_t SideOf(const Human& party, const PointF& point) {
    return Dir::GetDirect(party.GetLocation(), party.Map->GetCellLocation(point), true);
}

bool HasWall(const Human& party, int32_t side) {
    const MapChip* chip = ChipUnder(party);
    return chip && chip->GetBorder(side);
}

bool HasRoom(const Human& party, const PointF& aside) {
    const PointF point = party.Position + aside;
    const int32_t side = SideOf(party, point);
    // No border of the party's own chip has to be crossed in a way SideOf can name, so there is
    // nothing to test.
    if (side == -1) return true;
    const Location from = party.GetLocation(), to = party.Map->GetCellLocation(point);
    return party.Map->CheckDataRange(from.Xi, from.Yi) && party.Map->CheckDataRange(to.Xi, to.Yi) &&
           party.Map->Route()->CheckPassNeighbor(from.Xi, from.Yi, to.Xi, to.Yi) && !HasWall(party, side);
}

// Members avoid a wall at once. They take their old places again only after a while, so that they don't jump
// to and fro along a row of doors.
void ChooseSlots(Human& party) {
    constexpr int32_t kSpreadFrames = 20;
    const PointF reach = StepToTheRight(party.dir_) * 4.f;
    const bool hasLeft = HasRoom(party, reach * -1.f), hasRight = HasRoom(party, reach);
    // Away from the blocked side by one step: with a wall on the right the shift is -1 and the
    // slots are -3 and 1. Walls on both sides cancel out and leave -2 and 2.
    const int32_t shift = (hasLeft ? 0 : 1) - (hasRight ? 0 : 1);
    const int32_t left = shift + kSpread[0], right = shift + kSpread[1];

    auto& slots = party.groupOffset_;
    const bool isWalking = party.state_ == Human::STATE_NORMAL && party.Position != party.groupOffsetLast_;
    const bool wouldSpread = slots && hasLeft && hasRight && ((*slots)[0] != left || (*slots)[1] != right);
    // A walking party with room on both sides keeps its old slots until the count reaches 20. In
    // other cases the slots are set at once and the count restarts. The order of the tests
    // matters: `slots` is read only after wouldSpread has shown that it is set.
    if (!wouldSpread || !isWalking || ++(*slots)[2] >= kSpreadFrames) slots = {left, right, 0};
    party.groupOffsetLast_ = party.Position;
}

// Otherwise a child could be hidden behind an adult.
void BringChildForward(const Human& party, size_t count, Offsets& offsets) {
    // The child swaps with the next member, or with the one before if it is last. i - 1 can't
    // wrap, because a party of one has no `aside` and fails the test.
    for (size_t i = count; i-- > 0;) {
        const bool isChild = party.groupChara_[i].chara_->physique_ == data::Character::Physiques::Child;
        if (isChild && offsets[i].aside.Y < 0)
            return std::swap(offsets[i], offsets[i + 1 < count ? i + 1 : i - 1]);
    }
}

Offsets OffsetsWalking(const Human& party, size_t count) {
    const auto slots = party.groupOffset_.value_or(kSpread);
    const PointF right = StepToTheRight(party.dir_), ahead = Step(party.dir_) * 2.f;
    const PointF first = right * static_cast<float>(slots[0]), second = right * static_cast<float>(slots[1]);
    Offsets offsets;
    if (count == 2)
        offsets = {{{first, {}}, {second, {}}}};
    else
        offsets = {{{PointF(), ahead}, {first, ahead * -1.f}, {second, ahead * -1.f}}};
    BringChildForward(party, count, offsets);
    return offsets;
}

Offsets OffsetsInRow(const Human& party, size_t count) {
    Offsets offsets;
    for (size_t i = 0; i < count; i++) {
        // Centres the row: two members stand at -2 and 2 steps, three at -4, 0 and 4.
        const float fromMiddle = static_cast<float>(i) - static_cast<float>(count - 1) / 2;
        offsets[i] = {StepToTheRight(party.dir_) * (4 * fromMiddle), PointF()};
    }
    return offsets;
}

std::vector<Place> PlacesSideBySide(const Human& party) {
    // Members past the third get no place, so DrawParty doesn't draw them and NotePlaces leaves
    // their positions alone.
    const size_t count = std::min(party.groupChara_.size(), kMostAbreast);
    const bool isInRow = StandsInRow(party);
    const Offsets offsets = (isInRow ? OffsetsInRow : OffsetsWalking)(party, count);
    std::vector<Place> places;
    for (size_t i = 0; i < count; i++) {
        const auto& [aside, ahead] = offsets[i];
        places.push_back(
            {PointF(aside.X, isInRow ? aside.Y : aside.Y / 2) + ahead, party.Position + aside + ahead});
    }
    return places;
}

}  // namespace

std::vector<Place> PlacesOf(const Human& party, const PointF& at) {
    return StandsInLine(party) ? PlacesInLine(party, at) : PlacesSideBySide(party);
}

PointF OnThisSide(const Human& party, const PointF& ground) {
    if (StandsInLine(party)) return ground;
    const PointF way = party.Position - ground, back = way.Normalize();
    // Walks from the ground point towards the party, in steps of 0.2 up to about 1 and then of 1.
    // The first try is the point itself, so a member with no wall between stays put. If nothing
    // fits, or the point is the party's own, the party's position is the answer.
    for (float gone = 0; gone * gone < way.Length2(); gone += gone < 1 ? 0.2f : 1.f) {
        const PointF tried = ground + back * gone;
        if (party.Map->GetCellLocation(tried) == party.GetLocation()) return tried;
        if (const int32_t side = SideOf(party, tried); side != -1 && !HasWall(party, side)) return tried;
    }
    return party.Position;
}

void NotePlaces(Human& party, const PointF& at) {
    if (!StandsInLine(party)) ChooseSlots(party);
    const std::vector<Place> places = PlacesOf(party, at);
    for (size_t i = 0; i < places.size(); i++) {
        // Notes the drawn offset, not the ground point that is used for depth.
        const PointF place = at + places[i].aside;
        party.groupChara_[i].pos_ = {place.X, place.Y, party.Position.H};
        party.groupChara_[i].dir_ = party.dir_;
    }
}

}  // namespace tarnwick::game::draw
