/*
 * Works out from the mood which of the marshaller, tractor and bus a stand shows, places them
 * around its centre, and draws and saves them. Callers set a signal through ChangeMarshallerState;
 * Update then counts its frames, and DrawMarshaller turns state and frame into a picture. A
 * vehicle is drawn on the stand only while no agent is held for it. Drawing also changes state,
 * since DrawCrew counts the frames of the marshaller's appearance.
 */
#include "game/map/building/grounds/Spot.h"

#include <algorithm>

#include "game/R.h"
#include "game/game/Fields.h"
#include "game/game/Human.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/map/draw/Scopes.h"
#include "game/ui/AppData.h"
#include "game/ui/Fukidashi.h"

namespace tarnwick::map::building {
namespace {

using States = Spot::MarshallerStates;

// The place of a threshold fixes the grade: mood 3 gives 0, moods 4 to 8 give 1, 9 to 15 give 2,
// and 16 or more gives 3.
constexpr std::array kMoodOfGrade{4, 9, 16};
constexpr int32_t kSignalFrames = 60;  // of "go" and "stop"

// How many of the thresholds are not above the value.
int32_t Reached(std::span<const int32_t> thresholds, int32_t value) {
    // The search is binary, so the thresholds must be in ascending order.
    return static_cast<int32_t>(std::ranges::upper_bound(thresholds, value) - thresholds.begin());
}

// The vehicles stand in a row behind the marshaller.
Point Behind(int32_t marshallerDir, int32_t steps) {
    const bool alongX = marshallerDir == Dir::LEFT || marshallerDir == Dir::RIGHT;
    return Dir::GetIsometricOffset(alongX ? Dir::UP : Dir::LEFT) * steps;
}

struct Pose {
    int32_t Seb, Frame;
};

// The frame returned counts from the start of one direction's block; DrawMarshaller adds the
// block. A pose must therefore stay below ten.
Pose PoseOf(States state, int32_t frame) {
    switch (state) {
        case States::Idle:
            // The two pictures change places every ten frames.
            return {R::Game::MARSHALLER_IDLE, frame / 10 % 2};
        case States::Go:
            return {R::Game::MARSHALLER_GO, 0};
        case States::IdentifyGate:
            // Shows picture 0 before frame 20, 1 from 20, 2 from 30, and holds 3 from 34 on.
            return {R::Game::MARSHALLER_SPOT, Reached(std::array{20, 30, 34}, frame)};
        case States::Straight:
            // Swings through pictures 2, 1, 0, 1 for four frames each. Frame 9 gives 9 / 4 % 4 =
            // 2, so picture 0.
            return {R::Game::MARSHALLER_STRAIGHT, std::abs(2 - frame / 4 % 4)};
        case States::Stop:
            return {R::Game::MARSHALLER_STOP, Reached(std::array{10, 14, 18, 22}, frame)};
        // Wait ends up here and shows the first picture of the gate signal.
        default:
            return {R::Game::MARSHALLER_SPOT, 0};
    }
}

}  // namespace

const EnumTable& EnumOf(Spot::MarshallerStates) {
    // The numbers repeat the order of the enum in the header, so a change there must be made here
    // too.
    static const EnumTable table{
        u"map.building.Spot.MarshallerStates",
        {{u"Wait", 0}, {u"Idle", 1}, {u"Go", 2}, {u"IdentifyGate", 3}, {u"Straight", 4}, {u"Stop", 5}}};
    return table;
}

int32_t Spot::GetGrade() const {
    return Reached(kMoodOfGrade, Facility().GetMood());
}

Point Spot::GetMarshallerPosition() const {
    const Point centre = Facility().GetCenter();
    const Point aside(GameMap::STEP_X + GameMap::STEP_X / 2, 0),
        before(0, GameMap::STEP_Y + GameMap::STEP_Y / 2);
    // LEFT and UP share one place. An offset is one and a half steps from the centre.
    if (marshallerDir_ == Dir::LEFT || marshallerDir_ == Dir::UP) return centre + before;
    if (marshallerDir_ == Dir::RIGHT) return centre - aside;
    return marshallerDir_ == Dir::DOWN ? centre + aside : centre;
}

Point Spot::GetTractorPosition() const {
    return GetMarshallerPosition() + Behind(marshallerDir_, 15);
}

// The bus is measured from the tractor, so it stands 15 + 6 = 21 steps from the marshaller, and
// moving the tractor moves it too.
Point Spot::GetBusPosition() const {
    return GetTractorPosition() + Behind(marshallerDir_, 6);
}

void Spot::ChangeMarshallerState(MarshallerStates state) {
    marshallerState_ = state;
    // Poses and the signal timeout count from here, so setting the same state again restarts it.
    marshallerFrame_ = 0;
}

void Spot::Update() {
    const bool signals = marshallerState_ == States::Go || marshallerState_ == States::Stop;
    // The increment stands first in the condition so that frames are counted in every state. Go
    // and Stop end at the 60th update; the others last until they are changed.
    if (++marshallerFrame_ >= kSignalFrames && signals) marshallerState_ = States::Wait;
    // Letting go of a vehicle that is gone makes ParkedVehicles show it on the stand again.
    if (IsGone(tractor_)) tractor_ = nullptr;
    if (IsGone(bus_)) bus_ = nullptr;
}

// ---- Drawing

std::vector<std::pair<Point, int32_t>> Spot::ParkedVehicles() const {
    constexpr int32_t kFirstBusFrame = 4;
    std::vector<std::pair<Point, int32_t>> parked;
    if (IsShowTractor() && !tractor_) parked.emplace_back(GetTractorPosition(), marshallerDir_);
    // Tractor and bus share one picture set, with the bus frames after the tractor's four.
    if (IsShowBus() && !bus_) parked.emplace_back(GetBusPosition(), kFirstBusFrame + marshallerDir_);
    return parked;
}

void Spot::DrawCrew(Graphics& g) {
    if (IsShowMarshaller()) DrawMarshaller(g);
    // The count falls to 0 while he is not shown, so the smoke plays again when he returns. It is
    // raised after drawing, so the first drawing sees 0.
    marshallerAppear_ = IsShowMarshaller() ? marshallerAppear_ + 1 : 0;

    for (const auto& [at, frame] : ParkedVehicles()) {
        SetDepth(g, at);
        DrawAt(g, *R::Game::SpotCar(), at, frame);
    }
}

// The vehicles rise over the stand behind this one.
bool Spot::IsSeenAt(const Point& point) const {
    return std::ranges::any_of(ParkedVehicles(), [&](const auto& vehicle) {
        return R::Game::SpotCar()->HasPixel(vehicle.second, point - vehicle.first);
    });
}

void Spot::DrawMarshaller(Graphics& g) const {
    constexpr int32_t kFramesPerDir = 10, kGlowingFrames = 40;
    constexpr int32_t kCallFrames = 20, kHeadHeight = 24;
    const Point at = GetMarshallerPosition();
    const Pose pose = PoseOf(marshallerState_, marshallerFrame_);
    auto& figure = *R::Game::seb()[pose.Seb];
    // Direction 2 with pose 3 gives frame 23, and the glowing picture is then 63.
    const int32_t frame = marshallerDir_ * kFramesPerDir + pose.Frame;

    SetDepth(g, at);
    DrawAt(g, figure, at, frame);
    if (marshallerState_ == States::Go && marshallerFrame_ < kCallFrames)
        ui::Fukidashi::Show(g, at.X, at.Y, kHeadHeight, ui::Fukidashi::GO, marshallerFrame_);
    if (ui::AppData::CheckLighting()) {
        const auto glowing = pushed::BlendMode(g, Graphics::BLEND_LIGHT, Graphics::WHITE);
        SetDepth(g, at, 1);
        DrawAt(g, figure, at, kGlowingFrames + frame);
    }
    // Each smoke picture lasts two drawings, and the smoke ends after its last picture.
    if (marshallerAppear_ / 2 < R::Effect::Smoke3()->Length()) {
        SetDepth(g, at, 2);
        DrawAt(g, *R::Effect::Smoke3(), at, marshallerAppear_ / 2);
    }
}

// ---- The record

void Spot::Describe(Fields& fields) {
    constexpr int32_t kVehiclesVersion = 16;
    IndexOrNone(fields, marshallerDir_, Dir::END);
    fields(marshallerFrame_, marshallerState_, marshallerAppear_);
    // Negative numbers from a save become 0, because all three are used to work out picture
    // frames.
    if (fields.AreRead())
        for (int32_t* number : {&marshallerDir_, &marshallerFrame_, &marshallerAppear_})
            *number = std::max(*number, 0);
    // The vehicles come last in the record, so that reading can stop here for a save that does not
    // have them.
    if (!fields.Since(kVehiclesVersion)) return;
    fields.Agent(tractor_);
    fields.Agent(bus_);
}

}  // namespace tarnwick::map::building
