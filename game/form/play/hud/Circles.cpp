// The circle that shows how far a garden's mood or a guide's recommendation reaches. It closes in on the spot
// when the choosing begins.
#include "framework/map/data/ChipStructure.h"
#include "game/data/story/QuestData.h"
#include "game/form/play/hud/Hud.h"

namespace tarnwick::form::hud {
namespace {

// The width in the world of a circle that reaches `range` cells beyond a row of `cells`.
int32_t Diameter(int32_t cells, int32_t range) {
    return (2 * (cells - 1 + 2 * range) - std::max(range - 2, 0)) * GameMap::STEP_X;
}

void DrawCircle(const GameForm& s, Graphics& g, const Point& middle, int32_t diameter, int32_t frame) {
    Seb& circle = *R::Game::Circle();
    const float closing = Graph::Easing(3.0f, 1.0f, 5.0f, static_cast<float>(s.moodCircleFrame_), 80.0f);
    const Point at(s.world_->GetScreenPosition(middle.X, middle.Y));
    const auto scaled =
        pushed::Scale(g, closing * diameter / circle.GetBRect(frame).Width * s.world_->Camera().Scale());
    circle.DrawAnchor(g, at.X, at.Y, frame, kCentred);
}

int32_t GardenHeight(const ChipModel& garden, int32_t frame, const MapChip& chip) {
    if (garden.ground_ == ChipModel::ID_FLOOR)
        return ChipModel::Get(ChipModel::ID_FLOOR).Core()->GetFrameSet(0)->Height[0][0];
    return garden.Core()->CheckSpace(frame) ? chip.GetFloorHeight() : 0;
}

void DrawGarden(const GameForm& s, Graphics& g, const MapChip& chip) {
    constexpr int32_t kSmallBelow = 4;  // for such ranges the set has a circle with a thicker line
    const ChipModel& garden = *s.GetBuildModel();
    const Size size = garden.GetSize(s.buildFrame_);
    const int32_t w = size.Width - 1, h = size.Height - 1;
    const Point middle = chip.GetCenter() + Point(GameMap::STEP_X * h / 2 - GameMap::STEP_X * w / 2,
                                                  -GameMap::STEP_Y * w / 2 - GameMap::STEP_Y * h / 2);
    const int32_t lift = GardenHeight(garden, s.buildFrame_, chip) +
                         (garden.Check(ChipModel::FLAG_LARGE_BUILD) ? GameMap::STEP_Y : 0);
    DrawCircle(s, g, middle - Point(0, lift), Diameter(size.Width, garden.moodRange_),
               garden.moodRange_ < kSmallBelow ? 1 : 0);

    if (!garden.moodAllRange_ || !ShowsGhost(s)) return;
    const Point above(s.world_->GetScreenPosition(middle.X, middle.Y - 30));
    const auto zoomed = pushed::Scale(g, s.world_->Camera().Scale());
    Say(g, above.X, above.Y, 0, u"全体ｱｯﾌﾟ");
}

}  // namespace

void DrawMoodCircle(GameForm& s, Graphics& g) {
    if (!IsPlacing(s) || !s.buildModel_->Check(ChipModel::FLAG_GARDEN)) return;
    if (const MapChip* chip = PointedChip(s)) DrawGarden(s, g, *chip);
    s.moodCircleFrame_++;
}

void DrawGuideCircle(GameForm& s, Graphics& g) {
    if (s.state_ != s.STATE_GUIDE_SPOT) return;
    if (const MapChip* chip = PointedChip(s))
        DrawCircle(s, g, chip->GetCenter(), Diameter(1, s.inviteQuest_->GetGuideSpotRange()), 0);
    s.moodCircleFrame_++;
}

}  // namespace tarnwick::form::hud
