// The yearly award. The four fields are counted one after the other from last year's scores to the new ones;
// then the total rolls up and the stars light. It can only be left by taking the prize.
#include <algorithm>

#include "base/teskel/graph/Graph.h"
#include "game/S.h"
#include "game/form/windows/results/Stage.h"
#include "game/form/windows/shared/Answers.h"
#include "game/form/windows/shared/Lines.h"
#include "game/game/reports/Award.h"
#include "game/ui/GUtil.h"

namespace tarnwick::form::award {
namespace {

using namespace game::award;
using ui::GUtil;
using velto::teskel::graph::Graph;

// The order counts: scenes up to kScored belong to the scores and later ones to the total, and the
// stars are lit from kLighting on. A new scene must be put in its place with these comparisons in
// mind.
enum Scene { kScoring, kScored, kPause, kRolling, kLighting, kReady };
constexpr int32_t kFields = AppData::EXAM_NUM, kStars = 5;
constexpr int32_t kSeeDetail = 0;  // select_; 1 goes on

// A timer at kNext has 20 frames to go before zero. One at kQueued is also counted up each frame,
// but starts so low that it doesn't get there in practice.
constexpr int32_t kNext = -20, kQueued = INT32_MIN;  // timers

struct Field {
    int32_t score, shown;
    int32_t timer = kQueued;  // frames since its count began, negative before that
};

struct State {
    Scene scene = kScoring;
    int32_t frame = 0;
    std::vector<Field> fields;
    int32_t shownTotal = 0, framesAtTotal = 0;
};

// Adds the final scores and not the shown ones, so the result is the same however far the counting
// has come.
int32_t Total(const State& state) {
    int32_t total = 0;
    for (const Field& field : state.fields)
        total += field.score;
    return total;
}

// All fields begin queued with last year's score on show. Only the first gets a running timer;
// CountField wakes each of the others when the one before it is done.
void Prepare(SubForm& w, State& state) {
    stage::Load();
    const AppData::ExamSheet sheet = w.apdat_->GetExamPoints();
    for (int32_t field = 0; field < kFields; field++)
        state.fields.push_back({sheet.points[field], AppData::save_()->latestSectionScore_[field]});
    state.fields.front().timer = kNext;
}

// ---- Counting

void CountField(State& state, int32_t index) {
    constexpr int32_t kShortestCount = 10;
    auto& [score, shown, timer] = state.fields[index];
    // The gap is taken anew each frame, so the count slows down towards its end.
    const int32_t gap = score - shown;
    timer++;
    if (timer == 2) AppData::PlaySe(gap < 0 ? R::Sound::OFF : R::Sound::COUNT);
    // A third of the gap is added each time: from 0 to 10 the number shows 3, 5, 6, 7, 8, 9, 10.
    // Below 3 the division would give 0 and the count would stall, hence the steps of one.
    if (timer >= 2) shown += std::abs(gap) < 3 ? std::clamp(gap, -1, 1) : gap / 3;
    // Even an unchanged score takes until its timer is at 10, which keeps the fields from rushing
    // past.
    if (shown != score || timer < kShortestCount) return;
    if (index + 1 == kFields) {
        state.scene = kScored;
    } else {
        int32_t& next = state.fields[index + 1].timer;
        // A finished field comes through here every frame. The maximum lifts a queued timer to -20
        // once and leaves one that is already further along alone.
        next = std::max(next, kNext);
    }
}

void UpdateScores(SubForm& w, State& state) {
    TurnWithArrows(w.select_, 2);
    for (int32_t field = 0; field < kFields; field++)
        CountField(state, field);
    if (!Selects()) return;
    // A press during the count sets every number to its end and brings waiting timers to 0. The
    // scene changes only when the last field's timer reaches 10, so the commands appear a moment
    // later.
    if (state.scene == kScoring) {
        for (auto& [score, shown, timer] : state.fields) {
            shown = score;
            timer = std::max(timer, 0);
        }
    } else if (w.select_ == kSeeDetail) {
        w.Push(New<SubForm>(SubForm::TYPE_RANKING_DETAIL));
    } else {
        Enter(state, kPause);
    }
}

// Larger totals roll longer: 80 takes 5 frames and 640 takes 40. The full number then stands until
// its fourth frame before the stars begin.
void RollTotal(State& state) {
    constexpr int32_t kHoldFrames = 4;
    const int32_t total = Total(state), length = total < 100 ? 5 : total < 500 ? 20 : total < 1000 ? 40 : 60;
    state.shownTotal = Graph::Easing(0, total, length, state.frame, 60);
    // The order of the two tests matters, as the frames are counted only once the total has been
    // reached.
    if (state.shownTotal < total || ++state.framesAtTotal < kHoldFrames) return;
    Enter(state, kLighting);
    AppData::PlaySe(R::Sound::COUNT);
}

// The scenes are tested in their order, so one that is entered here can already be handled in the
// same frame. A press before kReady skips to the end, and the next one closes.
void UpdateTotal(SubForm& w, State& state) {
    constexpr int32_t kPauseFrames = 10;
    if (state.scene == kPause && state.frame >= kPauseFrames) Enter(state, kRolling);
    if (state.scene == kRolling) RollTotal(state);
    if (state.scene == kLighting && state.frame > kPauseFrames) state.scene = kReady;
    if (!Selects()) return;
    if (state.scene == kReady) return w.Close();
    state.shownTotal = Total(state);
    // Only the scene changes, while frame runs on. Skipping at frame 30 of the roll therefore
    // shows the earned stars at once, without their bounce.
    state.scene = kReady;
}

void Update(SubForm& w, State& state) {
    state.frame++;
    state.scene <= kScored ? UpdateScores(w, state) : UpdateTotal(w, state);
}

// Publish is left to the end, as the drawing compares the new scores with last year's up to the
// last frame. The release answers the Load in Prepare.
void Finish(SubForm& w) {
    Publish();
    stage::Release(w);
}

// ---- Drawing

void DrawScores(const SubForm& w, const State& state, Graphics& g) {
    const WindowInfo window =
        Window::Draw2(&g, u"ｴｱﾎﾟｰﾄ･ｱﾜｰﾄﾞ - 採点 -", {.wider = 10, .taller = 26, .header = -1});
    for (int32_t field = 0; field < kFields; field++) {
        stage::DrawField(g, window, field, state.fields[field].shown);
        // The change appears just after the number has begun to move. It is taken from the saved
        // score and not from the shown one, so it stands still during the count.
        if (state.fields[field].timer <= 2) continue;
        const auto plate = stage::PlateOf(window, field);
        const int32_t change = state.fields[field].score - AppData::save_()->latestSectionScore_[field];
        GUtil::DrawNumImage(g, R::Ranking::NumRanking2(), change < 0 ? u"b" : u"a", std::abs(change), nullptr,
                            plate.Right() - 40, plate.Y + 26, 0, kFromLeft);
    }
    // The two commands are missing during the count, when a tap anywhere serves to skip it.
    if (state.scene == kScoring) return TakeAnyTap();
    DrawTwoCommands(w, window, 0, u"内訳を見る", u"次へ");
}

void DrawNamePlate(Graphics& g, const WindowInfo& window) {
    constexpr int32_t kEnds = 16;  // of the ribbon
    const auto plate = R::Ranking::Namebar()->GetBRect();
    const int32_t x = window.Box.Center() - plate.Width / 2, y = window.Box.Top + 10;
    R::Ranking::Namebar()->Draw(g, x, y, 0, -1);
    const auto font = pushed::FontSize(g, 18);
    g.SetColor(66, 29, 9);
    g.DrawTextShadow(S::strName(), x + kEnds, y + plate.Height / 2 - 3, plate.Width - 2 * kEnds,
                     Graphics::GetColorOfRGB(241, 224, 165), kCentred);
}

// Without an earlier best score both its caption and the mark for a new one are left out. The mark
// compares the rolling number, so it appears as that passes the old best.
void DrawPanel(const State& state, Graphics& g, int32_t top) {
    const auto panel = R::Ranking::Rankingwindow()->GetBRect(0);
    const int32_t right = kMiddle + panel.Width / 2, best = S::GreatestScore();
    R::Ranking::Rankingwindow()->DrawAnchor(g, kMiddle, top, 0, kAround);
    if (best > 0) {
        const auto font = pushed::FontSize(g, 8);
        const String points = SubForm::LT(u"<0>点", best);
        g.SetColor(200, 240, 255);
        g.DrawStringShadow(u"最高", right - 5 - g.StringWidth(points), top - 10, kInk, kFromRight);
        g.SetColor(Graphics::WHITE);
        g.DrawStringShadow(points, right - 2, top - 10, kInk, kFromRight);
    }
    const auto font = pushed::FontSize(g, 9);
    const int32_t rim = Graphics::GetColorOfRGB(67, 80, 55), digits = top + 18;
    g.SetColor(Graphics::WHITE);
    g.DrawStringBold(u"合計", kMiddle - panel.Width / 2 + 10, top + 5, rim);
    GUtil::DrawNumImage(g, R::Ranking::NumRanking3(), state.shownTotal, kMiddle, digits, 0, kAround);
    g.DrawStringBold(u"点", right - 7, top + panel.Height - 4, rim, kFromRight | Graphics::ANCHOR_BOTTOM);
    if (best > 0 && state.shownTotal > best) R::Com::Best()->Draw(g, right - 25, top + 5, 0, -1);
    if (state.scene == kLighting && state.frame + 1 < R::Com::ItemUseSuccess()->Length())
        R::Com::ItemUseSuccess()->Draw(g, kMiddle, digits + R::Ranking::NumRanking3()->GetBRect(0).Height / 2,
                                       state.frame + 1, -1);
}

// Now and then a light moves across it.
void DrawShine(Graphics& g, int32_t x, int32_t y, int32_t frame, int32_t time) {
    const auto star = R::Ranking::Rankstar()->GetSprite(frame, 0);
    // The strip is two pixels wide and moves two per frame, in a round of 40 frames. On a star 20
    // wide it shows at times 7 to 16 and is outside the star for the rest.
    const int32_t reach = time % 40 * 2;
    const int32_t left = std::max(reach - 15, 0), right = std::min(reach - 13, star.W - 1);
    if (right <= left) return;
    const auto light = pushed::RenderMode(g, Graphics::OP_ADD, 255, 255);
    g.DrawImage(R::Ranking::Rankstar()->GetImage(star.TexId), x + star.X + left, y + star.Y, star.U + left,
                star.V, right - left, star.H);
}

void DrawStar(const State& state, Graphics& g, int32_t star, int32_t y) {
    constexpr int32_t kSocket = 0, kUnlit = 1, kHalf = 2, kWhole = 3;
    auto& set = *R::Ranking::Rankstar();
    const int32_t x = 72 + 24 * star, age = state.frame - star;
    // What is left for this star: 7 half stars give 7, 5, 3, 1 and -1, so three are whole, the
    // fourth is half and the last stays unlit. The age starts each star one frame after its
    // neighbour.
    const int32_t halves = HalfStarsOf(RankOf(Total(state))) - 2 * star;
    set.Draw(g, x, y, kSocket, -1);
    if (state.scene < kLighting || age < 0 || halves < 1) return set.Draw(g, x, y, kUnlit, -1);

    const int32_t frame = halves == 1 ? kHalf : kWhole, bounce = age == 0 ? -2 : age == 2 ? 1 : 0;
    // The half picture needs the unlit star beneath it, moved by the same bounce.
    if (frame == kHalf) set.Draw(g, x, y + bounce, kUnlit, -1);
    set.Draw(g, x, y + bounce, frame, -1);
    if (age <= 2) return;
    DrawShine(g, x, y, frame, state.frame);
    // Only stars wholly beyond the old best count as new. With a best of 3 half stars, the second
    // star isn't marked but the third is. The first award marks none.
    const bool isNew = S::RankingPublishCount() > 0 && 2 * star >= HalfStarsOf(S::GreatestRank());
    if (isNew && state.frame / 10 % 2 == 0) AppData::DrawNew(g, x - 1, y + 2, kAround, 0.3f);
}

void DrawTotal(const State& state, Graphics& g) {
    using enum velto::teskel::ui::Seb::WrapModes;
    const WindowInfo window =
        Window::Draw2(&g, u"ｴｱﾎﾟｰﾄ･ｱﾜｰﾄﾞ - 総合評価 -",
                      {.wider = 10, .taller = 26, .side = -3, .header = -20, .footer = -17});
    const auto& box = window.Box;
    R::Ranking::Rankingbg()->DrawRect(g, box.Left + 3, box.Top + 3, box.Width() - 6, box.Height() - 6, 0,
                                      Scale, Scale);
    DrawNamePlate(g, window);
    DrawPanel(state, g, box.Top + 70);
    for (int32_t star = 0; star < kStars; star++)
        DrawStar(state, g, star, box.Bottom - 22);
    {
        const auto large = pushed::Scale(g, 2);
        // The figures stand still until the stars light, and then run through their pictures for
        // as long as the window is open.
        const int32_t cheer = state.scene < kLighting ? 0 : state.frame + 15;
        R::Event::MiniHappy2()->Draw(g, box.Right - 30, box.Bottom - 15,
                                     cheer % R::Event::MiniHappy2()->Length(), -1);
        R::Event::MiniHappy3()->Draw(g, box.Left + 30, box.Bottom - 15,
                                     cheer % R::Event::MiniHappy3()->Length(), -1);
    }
    if (state.scene >= kLighting) R::Com::Push()->Draw(g, box.Right - 10, box.Bottom + 3);
    TakeAnyTap();
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    state.scene <= kScored ? DrawScores(w, state, g) : DrawTotal(state, g);
}

}  // namespace

extern constexpr WindowKind kWindow{
    .prepare = WithState<Prepare>, .update = WithState<Update>, .draw = WithState<Draw>, .finish = Finish};

}  // namespace tarnwick::form::award
