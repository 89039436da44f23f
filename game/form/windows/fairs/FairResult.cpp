// How the fair went: its visitors and its sales are counted up, and then its guests say what they thought.
// Closing it ends the fair.
#include <algorithm>

#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/app/IApplication.h"
#include "framework/util/VfUtil.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/people/Character.h"
#include "game/data/story/FairData.h"
#include "game/form/windows/results/Stage.h"
#include "game/form/windows/shared/Lines.h"
#include "game/form/windows/shared/ModelPicture.h"
#include "game/game/events/Fair.h"
#include "game/ui/AppDraw.h"

namespace tarnwick::form::fair_result {
namespace {

using data::FairData;
using game::Fair;
using velto::framework::util::VfUtil;

// kLines is the number of lines and also the value of State::line once both are counted, when the
// verdicts and the command appear.
constexpr int32_t kVisitors = 0, kSales = 1, kLines = 2;
constexpr int32_t kPause = 20;  // before each line

// line goes from kVisitors over kSales to kLines and never back. frame starts again at 0 with each
// line.
struct State {
    int32_t line = kVisitors;  // that is being counted
    int32_t frame = 0;
};

// Null if a script opens this window without a fair.
const Ref<Fair>& TheFair(const SubForm& w) {
    return w.apdat_->fair_;
}

// Whatever is not kVisitors gives the profit, so kLines must not be passed. Update returns before
// it could do so, and DrawBoard asks for the two real lines alone.
int64_t FigureOf(const Fair& fair, int32_t line) {
    return line == kVisitors ? fair.visitors_ : fair.profit_;
}

// Visitors one by one, the sales in 30 to 200 steps.
int64_t CountedSoFar(const SubForm& w, const State& state) {
    const int64_t figure = FigureOf(*TheFair(w), state.line);
    // The number of steps grows with the figure, so that large sales take longer, but not in
    // proportion. It starts at 30, which also keeps the division below from dividing by zero.
    const int64_t steps =
        velto::teskel::graph::Graph::Easing(int64_t{30}, int64_t{200}, int64_t{1'000'000}, figure, 0);
    // Sales of 1,000,000 in 200 steps rise by 5,000 a frame. Sales of 10 would give 10 / 30 = 0
    // and never move, hence the minimum of 1.
    const int64_t step = state.line == kSales ? std::max<int64_t>(figure / steps, 1) : 1;
    // During the pause the difference is negative and counts as 0. At frame 25, five visitors are
    // counted. The outer minimum stops at the figure when the last step would pass it; a negative
    // profit is reached at once.
    return std::min(step * std::max(state.frame - kPause, 0), figure);
}

void Update(SubForm& w, State& state) {
    // The helpers below use the fair without a test, so a window without one closes before they
    // are called.
    if (!TheFair(w)) return w.Close();
    if (state.line == kLines) {
        if (Selects()) w.Close();
        return;
    }
    state.frame++;
    // The pause is tested too, because a figure of 0 equals its count from the first frame and its
    // line would end without a pause.
    const bool isCounted =
        state.frame > kPause && CountedSoFar(w, state) == FigureOf(*TheFair(w), state.line);
    // A select press ends the count early. The figure then appears in full, since DrawBoard no
    // longer counts a line that lies behind state.line.
    if (!Selects() && !isCounted) return;
    state.line++;
    state.frame = 0;
    AppData::PlaySe(R::Sound::COUNT);
}

void Finish(SubForm& w) {
    // The Ref is copied, not bound by reference, so the fair lives until Conclude returns even if
    // apdat_->fair_ is changed meanwhile.
    if (const Ref<Fair> fair = TheFair(w)) fair->Conclude();
    // Releases what the window's prepare step loaded, and so it runs without a fair as well.
    stage::Release(w);
}

void DrawFacility(const SubForm& w, Graphics& g, int32_t x, int32_t y) {
    constexpr int32_t kPictureFrame = 1;
    const auto frame = R::Game::FairResult()->GetBRect(kPictureFrame);
    const data::ChipModel& model = data::ChipModel::Get(FairData::Get(TheFair(w)->fairId_).facility_);
    R::Game::FairResult()->Draw(g, x, y, kPictureFrame, -1);
    // The model is fitted one pixel inside the picture frame on each side, so that the border
    // stays visible.
    DrawModelWithin(g, model, model.frame_, {x + 1, y + 1, frame.Width - 2, frame.Height - 2});
}

void DrawBoard(const SubForm& w, const State& state, Graphics& g, const WindowInfo& window) {
    const int32_t width = R::Game::FairResult()->GetBRect(0).Width;
    const int32_t x = window.Box.Center() - width / 2, top = window.Box.Top + 10;
    R::Game::FairResult()->Draw(g, x, top, 0, -1);
    DrawFacility(w, g, x + 7, top + 4);
    {
        // The block ends the large font here, before the two lines of figures are drawn.
        const auto font = pushed::FontSize(g, 14);
        g.SetColor(Graphics::WHITE);
        g.DrawTextBold(TheFair(w)->GetName(), x + 45, top + 10, width - 52, kHeadingBlue,
                       Graphics::ANCHOR_DEFAULT);
    }
    g.SetColor(255, 222, 0);
    for (const int32_t line : {kVisitors, kSales}) {
        const int32_t y = top + 36 + 18 * line;
        g.DrawString(line == kVisitors ? String(u"来場者") : u"売上", x + 11, y);
        // Both labels are there from the start. A figure is left out while its line is still to
        // come, or while its own count is below 1. Once the line is done, a result of 0 is
        // written.
        if (line > state.line || (line == state.line && CountedSoFar(w, state) < 1)) continue;
        const int64_t figure = line == state.line ? CountedSoFar(w, state) : FigureOf(*TheFair(w), line);
        g.DrawString(line == kVisitors ? SubForm::LT(u"<0>人", figure) : SubForm::YEN(figure), x + width - 11,
                     y, kFromRight);
    }
}

void DrawVerdict(Graphics& g, int32_t x, int32_t y, int32_t liking) {
    // Changes between 0 and 1 every 10 frames, so a pleased guest's balloon hops by one pixel. A
    // liking of 0 draws no balloon.
    const int32_t hop = velto::teskel::ui::IApplication::TotalFrames() / 10 % 2;
    if (liking < 0) Balloon(u"うーん…", Balloon::COLOR_RED).Draw(g, x, y);
    if (liking > 0) Balloon(u"良かった!!", Balloon::COLOR_BLUE).Draw(g, x, y - hop);
}

void DrawGuests(const SubForm& w, const State& state, Graphics& g, const WindowInfo& window) {
    const Fair& fair = *TheFair(w);
    const auto& area = window.Area;
    const int32_t count = static_cast<int32_t>(fair.customers_.size()), ground = window.Box.Bottom - 18;
    // A name gets the width of a third of the window however many guests there are. Their places
    // below are divided by the real count, so a single guest stands in the middle.
    const int32_t room = VfUtil::GetDivisionArea(area.X, area.Right(), 6, 0, 3).Width();
    for (int32_t place = 0; place < count; place++) {
        const data::Character& guest = data::Character::Get(fair.customers_[place]);
        const int32_t x = VfUtil::GetDivisionArea(area.X, area.Right(), 6, place, count).Center();
        {
            const auto large = pushed::Scale(g, 1.5f);
            ui::AppDraw::DrawChara(g, x, ground, R::Body::STAND_R, 0, guest);
        }
        // The verdicts wait until both figures are counted.
        if (state.line == kLines) DrawVerdict(g, x, ground - 37, fair.GetCharaAffinity(guest.id_));
        const auto font = pushed::FontSize(g, 8);
        g.SetColor(240, 240, 240);
        g.DrawText(guest.name_, x - room / 2, ground + 3, room, kAround);
    }
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    if (!TheFair(w)) return;
    const WindowInfo window = Window::Draw2(&g, u"フェアの結果", {.taller = 10, .header = -1});
    const auto& box = window.Box;
    {
        const auto inside = pushed::Clip(g, box.Left + 2, box.Top + 3, box.Width() - 4, box.Height() - 5);
        R::Ranking::Rankingbg()->DrawAnchor(g, box.Center(), box.Bottom, 0, kStanding);
    }
    DrawBoard(w, state, g, window);
    DrawGuests(w, state, g, window);
    // While the count runs there is no command to touch, so a tap anywhere is taken, which Update
    // can use to skip.
    if (state.line < kLines) return TakeAnyTap();
    g.SetColor(Graphics::BLACK);
    window.DrawCommand(u"了解", kMiddle, window.Footer.Y);
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = [](SubForm&) { stage::Load(); },
                                    .update = WithState<Update>,
                                    .draw = WithState<Draw>,
                                    .finish = Finish};

}  // namespace tarnwick::form::fair_result
