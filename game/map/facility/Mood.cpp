// How pleasant it is at a facility: its model's own mood, that of the gardens nearby and of the whole
// airport, and the view. A spot grows with its mood.
#include "framework/world/Camera.h"
#include "game/S.h"
#include "game/data/Rules.h"
#include "game/data/story/EventData.h"
#include "game/game/Parts.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/map/MoodTally.h"
#include "game/map/building/grounds/Spot.h"
#include "game/map/effect/MyEffect.h"
#include "game/ui/AppData.h"
#include "game/ui/Fukidashi.h"

namespace tarnwick::map {
namespace {

using building::Spot;
using data::ChipModel;
using data::EventData;
using data::HalvedAbove;
using ui::AppData;
using ui::Fukidashi;

// Works out mood_ from the model, the gardens around and the view, and shows the player a change
// that happens near the screen. UpdateMood gets the earlier mood as an argument, so the caller has
// to read GetMood before anything changes. Parts aren't in mood_; GetMood adds them at each
// reading. MoodGained and GetEnviromentBonus start from that sum and carry it on into prices and
// quality.
constexpr int32_t kChangeFrames = 25, kEvolutionFrames = 40;
constexpr std::array kViewByWallFrame{5, 0, 5, 0, 5, 0, 0, 0, 0, 5, 5, 5};  // those with windows give one

int32_t MoodOfSurroundings(const Building& facility) {
    MoodTally tally(facility.map_());
    for (const Building* garden : tally.GardensAround(facility.GetFootprint())) {
        // A garden doesn't count as its own neighbour, since its mood has already come in through
        // the model.
        if (garden == &facility) continue;
        const int32_t ratio =
            GameMap::GetMoodEffectRatio(garden->RightBottom(), garden->Model(), garden->Frame(), facility);
        tally.Add(*garden, ratio, MoodTally::MoodOf(*garden));
    }
    return tally.Total();
}

// Models other than the spot stay at 0, so UpdateMood never finds them promoted.
int32_t GradeOf(const Building& facility) {
    return facility.ModelId() == ChipModel::ID_SPOT ? facility.GetExtension<Spot>()->GetGrade() : 0;
}

void Promote(const Building& facility) {
    constexpr std::array kEvents{EventData::ID_SPOT_UPGRADE, EventData::ID_SPOT_TRACTOR,
                                 EventData::ID_SPOT_BUS};
    const auto spot = facility.GetExtension<Spot>();
    const int32_t grade = spot->GetGrade();
    if (grade >= Spot::kWithTractor) {
        const Point vehicle = grade == Spot::kWithBus ? spot->GetBusPosition() : spot->GetTractorPosition();
        effect::MyEffect::AddSmoke2(vehicle.X, vehicle.Y, vehicle.H);
    }
    // The grade must be at least kWithMarshaller, which gives index 0. If a spot climbs several
    // grades at once, just the event of the grade it reaches is considered.
    const int32_t event = At(kEvents, grade - Spot::kWithMarshaller);
    // An event is shown once, and not while SpotEvent is still set from another one.
    if (AppData::CheckAlreadyEvent(event) || S::SpotEvent() != -1) return;
    AppData::ExecEvent(event, facility.GetModelName());
    S::SetSpotEvent(1);
}

}  // namespace

// The bounds are exclusive: with the view starting at X = 100, a balloon at 41 is near and one at
// 40 isn't. Height plays no part.
bool IsNearView(const Building& facility) {
    constexpr float kMargin = 60;
    const auto view = facility.Map().GetWorld().Camera().View();
    const PointF at = facility.GetFukidashiPosition();
    return at.X > view.X - kMargin && at.X < view.Right() + kMargin && at.Y > view.Y - kMargin &&
           at.Y < view.Bottom() + kMargin;
}

void Building::UpdateMood(bool show, int32_t before) {
    if (IsRunwayMap()) return;
    // Has to be read before mood_ is overwritten, or the growth of a spot would go unnoticed
    // below.
    const int32_t gradeBefore = GradeOf(*this);
    // Set ahead of the checks, so a building site or a facility without mood effect still has its
    // model's mood.
    mood_ = Model().GetMood();
    if (!Check(ChipModel::FLAG_MOOD_EFFECT) || IsConstructing() || !Map().IsLoaded() ||
        !Map().CheckLot(xi_, yi_))
        return;
    mood_ += MoodOfSurroundings(*this) + GetViewMood();
    if (before == 0) return;  // it is new, so this is no change

    const int32_t change = GetMood() - before;
    const bool promoted = GradeOf(*this) > gradeBefore;
    // Stands before the check on show and distance, so a promotion counts even when no balloon
    // appears.
    if (promoted) Promote(*this);
    if (change == 0 || !show || !IsNearView(*this)) return;
    if (promoted) {
        SetFukidashi(Fukidashi::EVOLUTION, kEvolutionFrames, 0, change);
    } else {
        SetFukidashi(change > 0 ? Fukidashi::MOOD_UP : Fukidashi::MOOD_DOWN, kChangeFrames, 0, change);
    }
}

int32_t Building::GetMood() const {
    return mood_ + (parts_ ? parts_->GetMoodUp() : 0);
}

// Measured against the model's plain mood_, whereas UpdateMood starts from its GetMood(); any
// difference between the two counts as gained.
int32_t Building::MoodGained() const {
    return GetMood() - Model().mood_;
}

// Looks at the one cell ahead of the right bottom corner. A wall with frame 2 there gives 5, frame
// 1 gives 0, and a frame outside the table gives 0 too; a negative one becomes a huge size_t and
// fails the same test.
int32_t Building::GetViewMood() const {
    if (!Check(ChipModel::FLAG_VIEW) || GetRotation() == -1) return 0;
    const Location ahead = RightBottom() + Dir::GetCellOffset(GetRotation());
    if (map_().ModelAt(ahead.Xi, ahead.Yi) != ChipModel::ID_WALL) return 0;
    const auto frame = static_cast<size_t>(Map().GetMapchip(ahead.Xi, ahead.Yi).Frame());
    return frame < kViewByWallFrame.size() ? kViewByWallFrame[frame] : 0;
}

// A spot counts its gain fivefold, so 10 gained already reach the inner limit of 50.
int32_t Building::GetEnviromentBonus() const {
    const int32_t gained = MoodGained();
    return HalvedAbove(100, ModelId() == ChipModel::ID_SPOT ? HalvedAbove(50, gained * 5) : gained);
}

}  // namespace tarnwick::map
