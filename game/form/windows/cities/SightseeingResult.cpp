// What the passengers of airplane_ bring home from city_: first its friendship, which is counted up here but
// was given there, then their finds, which the player gets when he takes them.
#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/text/Balloon.h"
#include "game/data/items/ItemData.h"
#include "game/form/windows/shared/Travel.h"
#include "game/game/tours/TourismResult.h"
#include "game/ui/AppDraw.h"
#include "game/ui/BodySet.h"
#include "game/ui/DataPack.h"

namespace tarnwick::form::sightseeing_result {
namespace {

using namespace travel;
using data::ItemData;
using game::TourismResult;
using ui::DataPack;
using velto::teskel::graph::Graph;
using velto::teskel::ui::Balloon;

// The passengers have come in at 10, the gain is announced at 20, and the points are counted from
// 40 on, one in each frame.
constexpr int32_t kArrivedAt = 10, kGainAt = 20, kCountsFrom = 40;  // frames

struct State {
    // Their sum stays the city's real friendship during the count: what leaves friendshipToCount
    // is added to shownFriendship.
    int32_t shownFriendship = 0, friendshipToCount = 0;
    int32_t frame = 0;
    bool isCounted = false, showsFinds = false;
};

TourismResult& ResultOf(const SubForm& w) {
    return *w.airplane_->tourResult_;
}

void Prepare(SubForm& w, State& state) {
    const TourismResult& result = ResultOf(w);
    w.city_ = &CityData::Get(result.city_);
    // points_ are already part of friendship_, so they are taken off for the display. With a
    // friendship of 50 and 8 points, the count runs from 42 to 50.
    state.shownFriendship = w.city_->friendship_ - result.points_;
    state.friendshipToCount = result.points_;
    result.CheckFriendship();
}

// Called once per update until the finds are shown. Eight points are counted in frames 40 to 47;
// with none, isCounted is set at frame 40.
void CountFriendship(State& state) {
    if (++state.frame == kGainAt) AppData::PlaySe(R::Sound::COUNT);
    if (state.frame < kCountsFrom) return;
    if (state.friendshipToCount > 0) {
        state.friendshipToCount--;
        state.shownFriendship++;
    }
    state.isCounted = state.friendshipToCount < 1;
}

void Update(SubForm& w, State& state) {
    if (!state.showsFinds) CountFriendship(state);
    // Presses have no effect before the count is complete. The first one after it turns to the
    // finds, or closes the window if there are none; the next one closes it.
    if (!state.isCounted || !Selects()) return;
    if (state.showsFinds || ResultOf(w).pickItems_.empty()) return w.Close();
    state.showsFinds = true;
}

// HandOver runs when the window ends, also when there were no finds to show.
void Finish(SubForm& w) {
    TourismResult::HandOver(*w.airplane_);
}

void DrawFind(Graphics& g, const velto::teskel::type::Rect& card, const DataPack& find) {
    const int32_t y = card.Y + card.Height / 2 - 5;
    DrawCard(g, card.X, card.Y, card.Width, card.Height);
    ui::AppDraw::DrawIcon(g, card.X + 5, y - 2, find);
    const auto item = find.Get<ItemData>();
    // A single piece gets no number. Items have their own way to write a count, and everything
    // else is counted in pieces.
    const String count = find.Num() < 2 ? u"" : item ? item->GetNumText(find.Num()) : Pieces(find.Num());
    g.SetColor(kInk);
    g.DrawString(count, card.Right() - 50, y, kFromRight);
    g.DrawText(find.Name(), card.X + 30, y, card.Width - 84 - g.StringWidth(count), 0);
    R::Com::Get()->DrawAnchor(g, card.Right() - 5, y - 1, 0, kFromRight);
}

void DrawFinds(const SubForm& w, Graphics& g, const WindowInfo& window) {
    DrawCityHeading(g, window, *w.city_, w.LT(u"手に入れたアイテム"), kInk);
    {
        const auto small = pushed::FontSize(g, kRowFont);
        // Update shows this page only when there is at least one find, which the division by their
        // number needs.
        const auto& finds = ResultOf(w).pickItems_;
        // If there are many finds, they stand closer together.
        const int32_t step = std::min<int32_t>(27, (window.Area.Height + 6) / finds.size());
        // Up to a step of 23 the cards touch; at the full step of 27 they are 23 high with 4
        // pixels between them. Six finds in an area 120 high get a step of (120 + 6) / 6 = 21.
        for (int32_t i = 0; const Ref<DataPack>& find : finds)
            DrawFind(g, {window.Area.X, window.Area.Y + step * i++, window.Area.Width, std::min(step, 23)},
                     *find);
    }
    g.SetColor(Graphics::BLACK);
    window.DrawCommand(w.LT(u"受け取る"), kMiddle, window.Footer.Y);
}

void DrawMembers(const SubForm& w, const State& state, Graphics& g, int32_t middle, int32_t ground) {
    constexpr int32_t kInRow = 7, kSpacing = 20, kRowStep = 9;
    const auto& members = ResultOf(w).members_;
    const int32_t alpha = Graph::Easing(0, 255, kArrivedAt, state.frame, 0);
    if (alpha == 0 || members.empty()) return;
    const auto fading = pushed::Opacity(g, alpha, alpha < 255);
    const int32_t pose = state.frame < kArrivedAt ? R::Body::WALK_D : R::Body::STAND_D;
    // Centres a row of up to seven: three members stand 20 to the left, in the middle and 20 to
    // the right. On arrival the whole group slides in from 20 pixels further right.
    const int32_t first = middle - kSpacing / 2 * (std::min<int32_t>(members.size(), kInRow) - 1) +
                          Graph::Easing(20, 0, kArrivedAt, state.frame, 0);
    const int32_t lastRow = (static_cast<int32_t>(members.size()) - 1) / kInRow;
    // With 15 members lastRow is 2, and the rows stand at ground - 9, ground and ground + 9. With
    // 8 they stand at ground and ground + 9.
    const int32_t back = ground - kRowStep * std::max(lastRow - 1, 0);  // one row has room below `ground`
    for (int32_t i = 0; i < std::ssize(members); i++) {
        const int32_t row = i / kInRow;
        ui::AppDraw::DrawChara(g, first + kSpacing * (i % kInRow) + 14 * (row % 2), back + kRowStep * row,
                               pose, ui::BodySet::GetFrame(pose, state.frame), *members[i]);
    }
    const int32_t speaker = std::max(first, middle - 56);  // with its balloon inside of the picture
    if (state.frame >= kGainAt)
        Balloon(w.LT(u"楽しかった!!"), Balloon::COLOR_BLUE).Draw(g, speaker, ground - 25);
}

void DrawGauge(const SubForm& w, const State& state, Graphics& g, int32_t y) {
    constexpr int32_t kX = 90, kWidth = 80, kAfter = kX + kWidth + 2;
    const auto small = pushed::FontSize(g, kRowFont);
    const String caption = w.LT(u"友好度");
    const int32_t percent = Percent(state.shownFriendship, w.city_->friendshipMax_);
    R::Com::Friendship()->DrawAnchor(g, kX - 4 - g.StringWidth(caption), y - 1, 0, kFromRight);
    DrawCaption(g, caption, kX - 2, y, kFromRight);
    ui::AppDraw::DrawFriendshipGauge(g, kX, y, kWidth, percent);
    if (state.frame <= kGainAt) return;
    // While points are left, their number has the place after the gauge; Max may take it only once
    // the count is done.
    if (state.friendshipToCount > 0) {
        DrawPlusDigits(g, state.friendshipToCount,
                       kAfter + Graph::Easing(-10, 0, 5, state.frame - kGainAt, 80), y);
    } else if (percent >= 100) {
        R::Com::Max()->Draw(g, kAfter, y + 1);
    }
}

void DrawFriendship(const SubForm& w, const State& state, Graphics& g, const WindowInfo& window) {
    const auto size = R::Event::Bg()->GetBRect(0);
    const int32_t x = window.Box.Center() - size.Width / 2, top = window.Box.Top + 6,
                  bottom = top + size.Height;
    DrawCityHeading(g, window, *w.city_, w.city_->name_, kHeadingBlue);
    g.FillRect(x - 1, top - 1, size.Width + 2, size.Height + 2, Graphics::BLACK);
    R::Event::Bg()->DrawAnchor(g, x, top, 0, 0);
    DrawMembers(w, state, g, window.Box.Center(), bottom - 10);
    DrawGauge(w, state, g, bottom + 10);
    // Until then a press does nothing, so neither the sentence nor the push mark is shown.
    if (!state.isCounted) return;
    constexpr int32_t kPushMark = 10;
    DrawFitted(g, w.LT(u"<0>と親睦を深めました", w.city_->name_), window.Footer.X, window.Footer.Y,
               window.Box.Width() - 2 * kPushMark, kAround, kHeadingBlue);
    R::Com::Push()->Draw(g, window.Box.Right, window.Bottom - 9);
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    const WindowInfo window = Window::Draw2(&g, w.LT(u"観光結果"), {.wider = -10, .taller = -20});
    state.showsFinds ? DrawFinds(w, g, window) : DrawFriendship(w, state, g, window);
    TakeAnyTap();
}

}  // namespace

extern constexpr WindowKind kWindow{
    .prepare = WithState<Prepare>, .update = WithState<Update>, .draw = WithState<Draw>, .finish = Finish};

}  // namespace tarnwick::form::sightseeing_result
