// What is drawn over and around the chips: the cliff at the map's edge, rain on the ground, the balloons of
// fairs and runways, the guide's flag, and the cells that something would cover.
#include <algorithm>

#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/app/IApplication.h"
#include "framework/map/CellArea.h"
#include "framework/world/Camera.h"
#include "game/Macro.h"
#include "game/R.h"
#include "game/S.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/story/FairData.h"
#include "game/data/story/QuestData.h"
#include "game/game/events/Fair.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/map/draw/Outline.h"
#include "game/map/draw/Scopes.h"
#include "game/ui/AppData.h"
#include "game/ui/Fukidashi.h"
#include "game/ui/HotelTime.h"

namespace tarnwick::map {
namespace {

using data::QuestData;
using ui::AppData;
using ui::Fukidashi;
using velto::framework::map::CellsOf;
using velto::framework::map::DepthLayer;
using velto::framework::map::Overlap;
using velto::framework::world::objects::BalloonStyle;
using velto::teskel::graph::Graph;

// Puts a balloon over each finished stall of the running fair. A stall that shows a balloon of its
// own, with an id other than -1, is passed over so that the two don't overlap.
void DrawFairBalloons(Graphics& g, const GameMap& map) {
    const Ref<game::Fair>& fair = AppData::GetInstance().fair_;
    if (!fair || !fair->start_) return;
    for (const Ref<Building>& stall : map.GetFinishedList(data::FairData::Get(fair->fairId_).facility_)) {
        if (stall->GetFukidashiId() != -1) continue;
        const Point at(stall->GetFukidashiPosition());
        Fukidashi::Show(g, at.X, at.Y, at.H + Bob(), form::Macro::LT(u"ﾌｪｱ開催"), kBalloonBlue,
                        BalloonStyle::Normal, 0);
    }
}

void DrawRipple(Graphics& g, const MapChip& chip, const AppData::Ripple& ripple) {
    constexpr float kOnGround = -10;
    const PointF at = AppData::GetIsometric(chip.Xi(), chip.Yi()) + Point(ripple.x, ripple.y);
    // Ripples outside the view are not drawn, but DrawRipples still advances them.
    if (!chip.Map().GetWorld().Camera().CheckHitRect(at.X - 10, at.Y - 5, 20, 10)) return;
    const auto light = Lit(g, chip.GetLightingColor(0));
    // Each picture lasts two frames: ripple frames 6 and 7 both show picture 3.
    R::Game::seb()[ripple.seb]->Render(g, at, chip.Map().GetDepthPosition(at) + kOnGround, ripple.frame / 2);
}

void DrawRipples(Graphics& g, const GameMap& map) {
    AppData& game = AppData::GetInstance();
    // When it is sunny the ripples are neither drawn nor advanced; they stay as they were until
    // the weather changes.
    if (game.rippleMap_.IsNull() || AppData::GetWeather() == AppData::Weathers::Sunny) return;
    Location first, last;
    map.GetWorld().Camera().GetMapArea(first, last);
    // The last cell belongs to the view, hence the added 1: cells 4 to 9 make a width of 6. The
    // overlap with the map then keeps the indices into rippleMap_ valid.
    const Rect inView(first.Xi, first.Yi, last.Xi - first.Xi + 1, last.Yi - first.Yi + 1);
    for (const auto [x, y] : CellsOf(Overlap(inView, map.Bounds()))) {
        std::optional<AppData::Ripple>& ripple = game.rippleMap_[y][x];
        if (!ripple) continue;
        // A negative frame is a delay: the ripple counts up unseen and appears at 0.
        if (ripple->frame >= 0) DrawRipple(g, map.GetMapchip(x, y), *ripple);
        // The increment comes before the division. With 4 pictures, frame 8 gives 4 and the ripple
        // is reset. This has to be the last use of the reference, because the reset may replace
        // the ripple.
        if (++ripple->frame / 2 >= R::Game::seb()[ripple->seb]->Length()) game.ResetRipple(x, y);
    }
}

// A runway is so long that its balloon is drawn in three places.
void DrawBalloons(Graphics& g, RunWay& runway) {
    constexpr int32_t kApart = 60, kHeight = 10, kFrames = 25;
    if (runway.fukidashiId_ == -1) return;
    // The places lie 60 before the middle, at the middle and 60 after it, along the direction of
    // the runway.
    for (const int32_t place : {-1, 0, 1}) {
        const Point at =
            runway.GetFukidashiPosition() + Dir::GetIsometricOffset(runway.GetDirect()) * (place * kApart);
        Fukidashi::Show(g, at.X, at.Y, kHeight, runway.fukidashiId_, runway.fukidashiTime_);
    }
    // Counted once for all three balloons, so they run in step. After 25 frames the id becomes -1,
    // which ends them.
    if (++runway.fukidashiTime_ >= kFrames) runway.fukidashiId_ = -1;
}

void DrawGuideFlag(Graphics& g, const GameMap& map) {
    const QuestData* quest = QuestData::Find(S::ChallengeQuest());
    // The flag belongs to quests that invite or guide someone; with another quest, or none,
    // nothing is drawn.
    if (!quest || (quest->type_ != QuestData::Types::Invite && quest->type_ != QuestData::Types::Tour))
        return;
    const Location cell(S::GuidespotX(), S::GuidespotY());
    const PointF foot = map.GetCellCenter(cell);
    g.SetDepth(map.GetDepthLocation(cell, DepthLayer::Normal));
    // A faint shadow at the foot, drawn at the normal depth so that the flag, which follows at the
    // top depth, covers it.
    g.FillRect(foot.X - 1, foot.Y - 1, 3, 1, Graphics::GetColorOfRGB(0, 0, 0, 64));
    g.SetDepth(map.GetDepthLocation(cell, DepthLayer::Top));
    DrawAt(g, *R::Game::Flag(), foot,
           Mod(velto::teskel::ui::IApplication::TotalFrames() / 2, R::Game::Flag()->Length()));
}

int32_t FadeAtEnds(float cell, int32_t cells) {
    // The distance to the nearer end: of 20 cells, position 19.75 gives 0.25. Beyond the map it is
    // negative.
    const float inside = std::min(cell, static_cast<float>(cells) - cell);
    return ToInt(Graph::Easing(0.0f, 255.0f, 1.0f, inside, 0.0f));
}

}  // namespace

void GameMap::OnPostStaticRender(Graphics& g) {
    constexpr int32_t kAlongLastRow = 0, kCorner = 1, kAlongLastColumn = 2;
    const auto light = Lit(g, ui::HotelTime::IsNight() ? GetAmbientColor() : kUnlit);
    for (const VfMapChip* chip : Mapchips()) {
        const bool lastRow = chip->Yi() == Height() - 1, lastColumn = chip->Xi() == Width() - 1;
        // The cliff runs along the last row and the last column only; the chip that lies in both
        // gets the corner piece.
        if (!lastRow && !lastColumn) continue;
        DrawAt(g, *R::Game::Fault(), Point(chip->X(), chip->Y()),
               !lastRow     ? kAlongLastColumn
               : lastColumn ? kCorner
                            : kAlongLastRow);
    }
}

// Drawing also moves the ripples and the runway balloons on by one frame, so this must run once
// per frame or they change speed.
void GameMap::OnPostDynamicRender(Graphics& g) {
    DrawFairBalloons(g, *this);
    DrawRipples(g, *this);
    for (const Ref<RunWay>& runway : runways_)
        DrawBalloons(g, *runway);
    DrawGuideFlag(g, *this);
}

void GameMap::DrawMapChipRange(Graphics& g, int32_t xi, int32_t yi, const ChipModel& model,
                               int32_t frame) const {
    const Size size = model.GetSize(frame);
    // The given cell is the last one of the model, so the area starts further back: a model of 3
    // by 2 at (10, 8) begins at (8, 7).
    DrawMapChipRange(g, {xi - size.Width + 1, yi - size.Height + 1}, GetMapchip(xi, yi).GetFloorHeight(),
                     size);
}

void GameMap::DrawMapChipRange(Graphics& g, const Location& location, int32_t height,
                               const Size& size) const {
    for (const auto [x, y] :
         CellsOf(Overlap({location.Xi, location.Yi, size.Width, size.Height}, Bounds()))) {
        // The place is counted from the whole area, not from the part on the map. An area that
        // begins at column -1 therefore gets no left border at column 0.
        const int32_t frame = OutlineFrame(x - location.Xi, y - location.Yi, size);
        if (frame == -1 || !CheckLot(x, y)) continue;
        const MapChip& chip = GetMapchip(x, y);
        g.SetDepth(chip.GetDepth(DepthLayer::Normal) + 1);
        DrawAt(g, *R::Game::GreenRange(), Point(chip.X(), chip.Y(), height), frame);
    }
}

int32_t GameMap::GetFadeAlpha(float x, float y) const {
    const PointF cell = GetCellLocationF(x, y);
    // The nearer edge decides, so a corner is faded by the stronger of its two fades.
    return std::min(FadeAtEnds(cell.X, Width()), FadeAtEnds(cell.Y, Height()));
}

}  // namespace tarnwick::map
