// A gain in popularity flies to its counter in pieces, and is announced and feeds the fair's gauge as they
// arrive. The airport itself has it all from the start.
#include "base/java/util/JRandom.h"
#include "framework/component/VfPopupMessageComponent.h"
#include "game/R.h"
#include "game/data/people/Character.h"
#include "game/form/play/Play.h"
#include "game/surface/GameView.h"
#include "game/ui/DataPack.h"
#include "host/Seed.h"

namespace tarnwick::form {

using namespace play;
using velto::teskel::m3d4::util3d::FastMath;

namespace {

Point Source(const GameForm& screen, const Location& cell) {
    constexpr float kAbove = 30;
    if (cell.IsEmpty()) return {screen.view_->GetGameWidth() / 2, screen.view_->GetGameHeight() / 2};
    const PointF ground(screen.apdat_->map_().GetCellCenter(cell));
    return Point(screen.world_->GetScreenPosition(ground.X, ground.Y - kAbove));
}

Point Scatter() {
    static java::util::JRandom random(host::Seed::NextForShow());
    const auto distance = static_cast<float>(random.NextInt(10));
    const auto angle = static_cast<float>(random.NextInt(360));
    return Point(PointF(FastMath::Sin(angle), FastMath::Cos(angle)) * distance);
}

String PictureOf(int32_t glyph) {
    return u"<pic=num18," + String::Of(glyph) + u">";
}

// One message counts all points that arrive, and stays for as long as more are on their way.
void Announce(velto::framework::component::VfPopupMessageComponent& popups, int32_t gain) {
    static constexpr char16_t kKey[] = u"popularity";
    constexpr int32_t kPlusSign = 11;
    const String news = GameForm::LT(u"空港の人気がアップしました!!");
    auto message = popups.Get(kKey);
    if (!message || message->Option.IsNull()) {
        const auto speaker = ui::DataPack::Make(data::Character::Get(data::Character::ID_TAVISA));
        message = popups.Add(news, speaker, nullptr, Array<int32_t>(1), kKey);
    }
    message->Option[0] += gain;
    message->Frame = std::min(message->Frame, popups.MoveTime);
    message->Text = news + u" " + PictureOf(kPlusSign);
    for (const char digit : std::to_string(message->Option[0]))
        message->Text = message->Text + PictureOf(digit - '0');
}

void Arrive(GameForm& screen, int32_t points) {
    const int32_t gain = std::min(points, AppData::GetPopularity() - screen.showRank_);
    if (gain <= 0) return;
    screen.showRank_ += gain;
    if (screen.rankAddFrame_ == 0) screen.rankAddFrame_ = 1;
    AppData::PlaySe(R::Sound::COUNT);
    if (screen.IsMainState()) Announce(*screen.apdat_->popup_, gain);
    screen.FeedFairGauge();
}

// How many updates a piece needs to the counter in the lower right corner.
int32_t FlightTime(const GameForm& screen, const Point& from) {
    constexpr float kPace = 20;
    constexpr int32_t kStart = 10;
    const Point corner(screen.view_->GetGameWidth(), screen.view_->GetGameHeight());
    return ToInt((corner - from).Length() / kPace) + kStart;
}

}  // namespace

void GameForm::AddPopularityEffect(int32_t points, const Location& location) {
    constexpr int32_t kMostPieces = 20;
    const int32_t pieces = std::min(points, kMostPieces);
    const int32_t spacing = Graph::Easing(5, 2, kMostPieces, pieces, 0);
    const auto carriedBy = [&](int32_t first) { return Graph::Easing(0, points, pieces, first, 0); };
    for (int32_t i = 0; i < pieces; i++)
        if (const int32_t share = carriedBy(i + 1) - carriedBy(i); share > 0)
            rankPointList_.push_back({.begin_ = Source(*this, location),
                                      .to_ = Scatter(),
                                      .points_ = share,
                                      .delay_ = 1 + i * spacing});
}

// When a piece arrives and is removed, the next in the list moves on only in the next update.
void GameForm::UpdateRankPointPiece() {
    for (size_t i = 0; i < rankPointList_.size(); i++) {
        RankPointPiece& piece = rankPointList_[i];
        if (piece.delay_ > 0) {
            if (--piece.delay_ == 0 && piece.length_ == 0) piece.length_ = FlightTime(*this, piece.begin_);
        } else if (piece.length_ > 0 && ++piece.frame_ > piece.length_) {
            Arrive(*this, piece.points_);
            rankPointList_.erase(rankPointList_.begin() + static_cast<ptrdiff_t>(i));
        }
    }
}

}  // namespace tarnwick::form
