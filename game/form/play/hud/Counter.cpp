// The airport's popularity in the lower right corner, seen while the player builds, and the points that fly
// there in every state.
#include "base/java/util/JRandom.h"
#include "game/form/play/hud/Hud.h"
#include "game/ui/AppDraw.h"
#include "game/ui/GUtil.h"
#include "host/Seed.h"

namespace tarnwick::form::hud {
namespace {

// Works as a pair with DrawPopularity, which calls this before it advances rankAddFrame_. At 0 the
// number rests, at 1 it hops up one pixel and flashes, and at 2 it only hops.
void DrawCounter(const GameForm& s, Graphics& g, int32_t right, int32_t bottom) {
    constexpr int32_t kBox = 2;
    R::Com::Btminfobar()->Draw(g, right - 60, bottom - 17, kBox, -1);
    if (AppData::Check(savedata::SaveData::FLAG_FAIR)) {
        R::Com::FairGauge()->DrawAnchor(g, right - 39, bottom - 35, 0, kFromRight);
        // Multiplying before the integer division keeps the percentage: 45 of 60 gives 4500 / 60 =
        // 75, whereas 45 / 60 would be 0.
        ui::AppDraw::DrawFairGauge(g, right - 37, bottom - 29, 36,
                                   S::FairGauge() * 100 / AppData::GetFairGaugeMax());
    }
    const auto small = pushed::Scale(g, 0.8f);
    const auto drawNumber = [&] {
        const int32_t hop = s.rankAddFrame_ > 0 ? 1 : 0;
        ui::GUtil::DrawNumImage(g, R::Com::Num22(), s.showRank_, right - 8, bottom - 13 - hop, 0, kFromRight);
    };
    drawNumber();
    if (s.rankAddFrame_ != 1) return;
    const auto pale = pushed::BlendMode(g, Graphics::BLEND_COLOR, Graphics::GetColorOfRGB(255, 255, 200));
    const auto flash = pushed::Opacity(g, 64);
    drawNumber();
}

// Each piece flies on one of three curves, which swing out to the left.
Point ChoosePivot(const Point& begin, int32_t right, int32_t height) {
    // Taking a swing from begin moves the pivot left, and up or, for the third, down. With right
    // 240, height 320 and begin (100, 200) the pivots are (40, 40), (-20, 120) and (-20, 280).
    const Point swings[] = {{right / 4, height / 2}, {right / 2, height / 4}, {right / 2, -height / 4}};
    return begin - swings[java::util::JRandom(host::Seed::NextForShow()).NextInt(3)];
}

void DrawPiece(Graphics& g, const GameForm::RankPointPiece& piece, const Point& end) {
    constexpr int32_t kFading = 3, kPictures = 5;
    const auto [x, y] = Graph::BezierF(piece.begin_.X, piece.begin_.Y, piece.pivot_.X, piece.pivot_.Y, end.X,
                                       end.Y, Graph::Easing(0, 4096, piece.length_, piece.frame_, 0));
    // Only the last three frames fade. With length 20 the time is 0 at frame 17 and 3 at frame 20.
    const int32_t opacity = Graph::Easing(255, 32, kFading, piece.frame_ - piece.length_ + kFading, 0);
    const auto fading = pushed::Opacity(g, opacity, opacity < 255);
    // Halving the eased 4 to 2 gives a scale from 2 down to 1, reached halfway through the flight.
    const auto shrinking = pushed::Scale(g, Graph::Easing(4, 2, piece.length_ / 2, piece.frame_, 0) * 0.5f);
    R::Effect::LocusY()->Draw(g, x, y, piece.frame_ % kPictures, -1);
}

}  // namespace

void DrawPopularity(GameForm& s, Graphics& g, int32_t right, int32_t bottom) {
    if (s.IsBuildState()) DrawCounter(s, g, right, bottom);
    for (GameForm::RankPointPiece& piece : s.rankPointList_) {
        if (piece.delay_ > 0 || piece.points_ < 0) continue;
        const Point end = Point(right - 15, bottom - 9) + piece.to_;
        // The pivot is kept in the piece, since a fresh random choice at each draw would make it
        // jump between curves.
        if (!piece.pivot_) piece.pivot_ = ChoosePivot(piece.begin_, right, s.view_->GetGameHeight());
        DrawPiece(g, piece, end);
    }
    // Runs 1, 2, 0 and then rests at 0, one step for each draw, in every state.
    if (s.rankAddFrame_ > 0) s.rankAddFrame_ = (s.rankAddFrame_ + 1) % 3;
}

}  // namespace tarnwick::form::hud
