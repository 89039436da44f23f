// The day is over: its visitors as a bar beside those of the days before, and its sales. If flights of ours
// have brought tourists somewhere, a second page_ tells how the friendship with that city has grown. Closing
// it opens the books of the next day; until then everything is booked on this one.
#include "game/game/reports/DayReport.h"

#include <algorithm>

#include "base/teskel/graph/Graph.h"
#include "game/S.h"
#include "game/data/flights/CityData.h"
#include "game/form/windows/shared/Lines.h"
#include "game/game/tours/TourismResult.h"
#include "game/ui/AppDraw.h"

namespace tarnwick::form::day_report {
namespace {

using game::DayReport;
using ui::AppDraw;
using velto::teskel::graph::Graph;
using velto::teskel::type::Rect;

constexpr int32_t kChartPage = 0, kTourismPage = 1;
enum Scene { kOpening, kCounting };  // of both pages
constexpr int32_t kDaysShown = 6, kCountFrames = 40;

// Both pages share this state. TurnToTourism sets scene and isCounted back, so the second page
// starts its own count instead of appearing finished.
struct State {
    Scene scene = kOpening;
    int32_t frame = 0;
    // Until this is set a choice only hurries the count; afterwards it turns the page or closes
    // the window.
    bool isCounted = false;
    // Null on the chart page. DrawTourism dereferences it without a test, so page_ may only change
    // to kTourismPage together with it, as TurnToTourism does.
    data::CityData* city = nullptr;  // that the tourists have seen
    // The part of the gain that is not yet shown. It runs down to zero while the gauge, drawn at
    // friendship_ minus this, fills up.
    int32_t friendshipToCount = 0;
};

DayReport& Today(const SubForm& w) {
    return *w.apdat_->dayReport_();
}

// The newest reports, at most six and fewer early in a game. The span owns nothing and looks into
// dayReports_, so it must not be kept across a change of that list. DrawMonths reads its front and
// therefore needs at least one report.
std::span<const Ref<DayReport>> DaysShown(const SubForm& w) {
    const std::span days(w.apdat_->dayReports_);
    return days.last(std::min<size_t>(days.size(), kDaysShown));
}

// Zero during the opening, then eased towards the total over kCountFrames. Bars and both totals go
// through here with the same frame, so they finish together, and setting frame to kCountFrames
// brings them all to the end at once.
int64_t CountedUp(const State& state, int64_t total) {
    return state.scene == kOpening
               ? 0
               : Graph::Easing(int64_t{0}, total, int64_t{kCountFrames}, int64_t{state.frame}, 80);
}

// A best of zero means there is nothing to beat yet, so a first day gets no mark. Equalling the
// best does not count either: 120 beats 100, but 100 does not.
bool Beats(int64_t value, int64_t best) {
    return best > 0 && value > best;
}

// Needs at least one tour in today's list, which UpdateChart has tested before it calls. The city
// comes from the first tour alone.
void TurnToTourism(SubForm& w, State& state) {
    w.page_ = kTourismPage;
    Enter(state, kOpening);
    state.isCounted = false;
    state.city = &data::CityData::Get(Today(w).tourResultList_.front()->city_);
    // A city that went from 35 to 40 leaves 5 to count, so its gauge starts at 35.
    state.friendshipToCount = state.city->friendship_ - state.city->friendshipBefore_;
}

void UpdateChart(SubForm& w, State& state) {
    constexpr int32_t kOpeningFrames = 30;
    // One reading serves the whole frame: the same press can end the opening and finish the count
    // further down, without a second one.
    const bool selects = Selects();
    if (state.isCounted) {
        if (!selects) return;
        // Without tours there is no city to show, and the report ends with the chart.
        if (Today(w).tourResultList_.empty()) return w.Close();
        return TurnToTourism(w, state);
    }
    if (state.scene == kOpening && (selects || state.frame >= kOpeningFrames)) Enter(state, kCounting);
    // Stands after the change of scene so that the jump holds in the counting scene. A choice in
    // frame 10 of the opening thus enters kCounting, goes to frame 40, passes the test below and
    // completes the chart in a single call.
    if (selects) state.frame = kCountFrames;
    // A day without visitors has no bar to wait for and counts as finished as soon as the opening
    // is over.
    if (state.scene == kOpening || (state.frame < kCountFrames && Today(w).GetCustomerTotal() > 0)) return;
    // The test at the top keeps later frames from getting here again, so the sound is played once.
    state.isCounted = true;
    AppData::PlaySe(R::Sound::COUNT);
}

// Waits kPause frames in each of the two scenes before the gauge moves, then counts one point a
// frame. A city that gained nothing is finished in the first counting frame, because the rest is
// already zero.
void UpdateTourism(SubForm& w, State& state) {
    constexpr int32_t kPause = 5;
    if (state.scene == kOpening && state.frame < kPause) return;
    if (state.scene == kOpening) Enter(state, kCounting);
    const bool selects = Selects();
    if (!state.isCounted) {
        if (state.frame >= kPause && state.friendshipToCount > 0) state.friendshipToCount--;
        // Shows the full value at once. The function still returns below, so the press that skips
        // the count cannot close the window as well.
        if (selects) state.friendshipToCount = 0;
        state.isCounted = state.friendshipToCount <= 0;
        return;
    }
    if (selects) w.Close();
}

void Update(SubForm& w, State& state) {
    // Advanced before the page is updated, so both handlers see 1 on their first frame.
    state.frame++;
    w.page_ == kChartPage ? UpdateChart(w, state) : UpdateTourism(w, state);
}

void Finish(SubForm&) {
    DayReport::CloseBooks();
    AppData::PlaySe(R::Sound::COIN);
}

// ---- The chart

constexpr int32_t kGridLines = 5, kBarStep = 25, kChartMargin = 6;

// About a third more than the best day, rounded so that the grid divides it evenly.
int32_t AxisTop(const SubForm& w) {
    int32_t most = 0;
    for (const auto& day : DaysShown(w))
        most = std::max(most, day->GetCustomerTotal());
    // With 200 visitors on the best day, 200 * 130 / 500 is 52 and times five 260. Whole-number
    // division makes small values fall too low, which is why the best day itself is a lower bound:
    // 11 visitors give 10 at first, then 11. The minimum of 10 also keeps DrawBars from dividing
    // by zero when nobody came.
    const int32_t top = std::max({most * 130 / 500 * kGridLines, most, 10});
    // Rounds up to a multiple of five, so 11 becomes 15 and 260 stays.
    return (top + kGridLines - 1) / kGridLines * kGridLines;
}

void DrawGrid(Graphics& g, const Rect& chart, int32_t top) {
    g.FillRect(chart.X, chart.Y, chart.Width, chart.Height, Graphics::GetColorOfRGB(240, 240, 240));
    g.DrawRect2(chart.X - 1, chart.Y - 1, chart.Width + 2, chart.Height + 2, Graphics::GRAY);
    const auto small = pushed::FontSize(g, 7);
    // Counts upwards from the bottom edge, and the last line lies on the upper edge. Because top
    // is a multiple of kGridLines the labels are exact: 260 gives 52, 104, 156, 208 and 260.
    for (int32_t line = 1; line <= kGridLines; line++) {
        const int32_t y = chart.Bottom() - chart.Height * line / kGridLines;
        g.FillRect(chart.X + 1, y, chart.Width - 2, 1, Graphics::GetColorOfRGB(218, 214, 207));
        g.DrawString(SubForm::LT(u"<0>人", top / kGridLines * line), chart.Right() + 2, y,
                     Graphics::ANCHOR_MIDDLE, Graphics::GetColorOfRGB(255, 68, 0));
    }
}

// A bar is not stretched. The whole picture stands on the lower edge of the chart and a clip shows
// only as much of it as has risen. Only today's bar grows; those of earlier days have their full
// height from the start.
void DrawBars(const SubForm& w, const State& state, Graphics& g, const Rect& chart, int32_t top) {
    constexpr int32_t kFine = 100;  // so that a bar of few visitors grows smoothly too
    int32_t x = chart.X + kChartMargin;
    for (const auto& day : DaysShown(w)) {
        const bool isToday = day == w.apdat_->dayReport_();
        const int64_t visitors = int64_t{day->GetCustomerTotal()} * kFine;
        // CountedUp gives whole numbers, hence the hundredths: a single visitor still rises in up
        // to a hundred steps. For 130 visitors under a top of 260 on a chart 70 high, 13000 * 70 /
        // 100 / 260 makes 35, half the height.
        const float height =
            static_cast<float>(isToday ? CountedUp(state, visitors) : visitors) * chart.Height / kFine / top;
        // The clip lasts as long as this variable. It must be named, or it would end before the
        // bar is drawn, and it must end with the loop body, or it would cut the next bar.
        const auto risen = pushed::Clip(g, x, chart.Bottom() - height, kBarStep, height);
        R::Report::Bar()->DrawAnchor(g, x + kBarStep / 2, chart.Bottom(), isToday ? 1 : 0, kStanding);
        x += kBarStep;
    }
}

// Also draws one more month at each side, of which only the edge can be seen.
void DrawMonths(const SubForm& w, Graphics& g, const Rect& chart) {
    constexpr int32_t kMonths = 12;
    // Cuts the row at the left and right edges of the chart, while its height of 100 leaves room
    // for the calendar and the cursor below.
    const auto strip = pushed::Clip(g, chart.X + 1, chart.Bottom() - 10, chart.Width - 2, 100);
    const auto days = DaysShown(w);
    for (int32_t place = -1; place <= kDaysShown; place++) {
        const int32_t x = chart.X + kChartMargin + kBarStep * place;
        // Months count from 1 in the report and from 0 here. Twelve is added because the remainder
        // of a negative number would be negative: a first month of 1 at place -1 gives 11, the
        // last picture. A first month of 11 at place 3 gives 25 % 12, which is 1.
        const int32_t month = (days.front()->month_ - 1 + place + kMonths) % kMonths;
        R::Report::Calendar()->Draw(g, x, chart.Bottom() + 1, month, -1);
        // The eight places cover fewer than twelve months, so none appears twice and at most one
        // gets the cursor.
        if (month + 1 != Today(w).month_) continue;
        const auto fine = pushed::Scale(g, 0.5f);
        R::Report::Cursor()->DrawAnchor(g, x + kBarStep / 2, chart.Bottom() + 14, 0, kAround);
    }
}

void DrawTotal(Graphics& g, const Rect& chart, int32_t y, const String& caption, const String& value,
               bool isBest) {
    g.DrawString(caption, chart.X + 44, y, kAround, kHeadingBlue);
    g.DrawString(value, chart.Right() - 47, y, kAround, kInk);
    if (isBest) R::Com::Best()->Draw(g, chart.Right() - 7, y + 1, 0, -1);
}

WindowInfo DrawChart(const SubForm& w, const State& state, Graphics& g) {
    const DayReport& today = Today(w);
    const auto fading =
        pushed::Opacity(g, Graph::Easing(0, 255, 20, state.frame, 0), state.scene == kOpening);
    const WindowInfo window =
        Window::Draw2(&g, SubForm::LT(u"<0>月の営業結果", today.month_), {.side = -1, .header = -1});
    // Judged by the final totals and not by the counted ones, so the mark beside a record is there
    // while its figure is still rising. Only the footnote waits for the end of the count.
    const bool isRecord = Beats(today.GetProfitTotal(), S::BestDayProfit());
    if (state.isCounted)
        DrawFootnote(g, window, isRecord ? String(u"記録を更新しました!!") : u"お疲れ様でした!!");

    const auto font = pushed::FontSize(g, kRowFont);
    const Rect chart(window.Box.Center() - 89, window.Box.Top + 15, 162, 70);
    // Grid and bars must get the same top, otherwise the labels would not fit the heights.
    const int32_t top = AxisTop(w);
    DrawGrid(g, chart, top);
    DrawBars(w, state, g, chart, top);
    DrawMonths(w, g, chart);
    DrawTotal(g, chart, chart.Bottom() + 32, u"来場者",
              SubForm::LT(u"<0>人", CountedUp(state, today.GetCustomerTotal())),
              Beats(today.GetCustomerTotal(), S::BestDayCustomer()));
    DrawTotal(g, chart, chart.Bottom() + 48, u"売上", SubForm::YEN(CountedUp(state, today.GetProfitTotal())),
              isRecord);
    return window;
}

// ---- The tourists

// Between a caption and its value; captions are longer in other languages.
Rect GaugePlace(const Rect& area, int32_t y) {
    constexpr int32_t kValue = 30;
    const int32_t caption = SubForm::Jp() ? 40 : 51;
    // What remains between caption and value: an area 160 wide leaves 90 in Japanese and 79
    // elsewhere. The height is zero because the callers use only position and width.
    return {area.X + caption, y, area.Width - caption - kValue, 0};
}

void DrawCityPlate(Graphics& g, const WindowInfo& window, const data::CityData& city) {
    using enum velto::teskel::ui::Seb::WrapModes;
    // Icon and name are centred as one block, the icon taking 17 of it. A name 43 wide makes 60
    // together, so the block begins 30 left of the middle.
    const int32_t y = window.Area.Y + 6, left = kMiddle - (g.StringWidth(city.name_) + 17) / 2;
    R::Tour::Bg()->DrawRect(g, window.Box.Left + 4, y - 3, window.Box.Width() - 8, 18, city.bg_, Scale,
                            Scale);
    // Reaches 4 beyond the block on both sides. Doubling the distance to the middle keeps it
    // centred: 2 * (30 + 4) is 68.
    g.FillRect(left - 4, y - 2, 2 * (kMiddle - left + 4), 16, Graphics::GetColorOfRGB(20, 40, 90, 140));
    R::Com::CityIcon()->Draw(g, left, y, city.icon_, -1);
    g.SetColor(Graphics::WHITE);
    g.DrawStringBold(city.name_, left + 17, y, kInk);
}

void DrawLine(Graphics& g, const Rect& area, int32_t y, const String& caption, const String& value,
              int32_t color = kInk) {
    g.DrawString(caption, area.X, y, kFromLeft, kHeadingBlue);
    g.DrawString(value, area.Right(), y, kFromRight, color);
}

void DrawFriendship(const State& state, Graphics& g, const Rect& area, int32_t y) {
    // With a friendship of 40 and 5 left to count the gauge stands at 35 and the text says +5; at
    // zero the text disappears.
    const int32_t rest = state.friendshipToCount, shown = state.city->friendship_ - rest;
    DrawLine(g, area, y, u"友好度", rest > 0 ? u"+" + String::Of(rest) : u"", Graphics::BLUE);
    const Rect gauge = GaugePlace(area, y);
    AppDraw::DrawFriendshipGauge(g, gauge.X, gauge.Y, gauge.Width,
                                 Percent(shown, state.city->friendshipMax_));
    // The mark takes the place of the "+" figure, so it waits until that is gone, even if the
    // gauge looks full before.
    if (rest <= 0 && shown >= state.city->friendshipMax_)
        R::Com::Max()->DrawAnchor(g, area.Right(), y + 1, 0, kFromRight);
}

WindowInfo DrawTourism(const SubForm& w, const State& state, Graphics& g) {
    const DayReport& today = Today(w);
    const WindowInfo window =
        Window::Draw2(&g, u"観光結果", {.wider = -60, .taller = -30, .header = -1, .footer = -1});
    const Rect& area = window.Area;
    DrawCityPlate(g, window, *state.city);

    const auto font = pushed::FontSize(g, kRowFont);
    const auto line = [&](int32_t number) { return area.Y + 33 + 18 * number; };
    const int32_t load = Percent(today.passengerNum_, today.passengerMax_);
    DrawFriendship(state, g, area, line(0));
    // Without any seats a percentage would mean nothing, so the value stays empty.
    DrawLine(g, area, line(1), u"搭乗率", today.passengerMax_ > 0 ? String::Of(load) + u"%" : u"");
    const Rect gauge = GaugePlace(area, line(1));
    AppDraw::DrawGauge(g, gauge.X, gauge.Y, gauge.Width, load, 1);
    const String flights = String::Of(static_cast<int32_t>(today.tourResultList_.size()));
    // Other languages get the bare number: they translate "<0>便" as the name of one flight, "Flight <0>".
    DrawLine(g, area, line(2), u"発着便", SubForm::Jp() ? SubForm::LT(u"<0>便", flights) : flights);
    // Negative numbers are shown as zero, here and in the sales below.
    DrawLine(g, area, line(3), u"搭乗者", SubForm::LT(u"<0>人", std::max(today.passengerNum_, 0)));
    DrawLine(g, area, line(4), u"売上", SubForm::YEN(std::max(today.ticketProfit_, 0)));
    return window;
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    const WindowInfo window = w.page_ == kChartPage ? DrawChart(w, state, g) : DrawTourism(w, state, g);
    // Appears only when a choice would go on rather than cut the count short.
    if (state.isCounted) R::Com::Push()->Draw(g, window.Right - 8, window.Bottom - 8);
    TakeAnyTap();
}

}  // namespace

extern constexpr WindowKind kWindow{.update = WithState<Update>, .draw = WithState<Draw>, .finish = Finish};

}  // namespace tarnwick::form::day_report
