// Today's departures and, on the second page, arrivals. tab_ chooses between two sets of columns.
#include "game/form/windows/shared/Answers.h"
#include "game/form/windows/shared/Travel.h"
#include "game/game/Human.h"
#include "game/game/flights/TimeTable.h"
#include "game/map/Building.h"
#include "game/ui/AppDraw.h"
#include "game/ui/HotelTime.h"

namespace tarnwick::form::flight_board {
namespace {

using namespace travel;
using game::TimeTable;
using main::GameCalender;

// These numbers are values of page_ and also indices of State::flights, so ListFlights must fill
// the array in this order.
constexpr int32_t kDepartures = 0, kArrivals = 1, kPages = 2;
constexpr int32_t kWhereAndHow = 0;  // tab_; the other has gate and airline
constexpr RowStyle kRows{.rows = SubForm::SHOW_TIMETABLE_H, .top = 4, .step = 22, .height = 18};

// The lists hold places, not the flights themselves. Whenever the timetable loses or gains entries
// they must be made again, as ShowAircraft does after its window closes.
struct State {
    // For each page the places of its flights in the game's timetable, the earliest first.
    std::array<Ints, kPages> flights;
};

const std::vector<Ref<TimeTable>>& Timetable(const SubForm& w, int32_t page) {
    return page == kDepartures ? w.apdat_->depatureTimeTable_ : w.apdat_->arriveTimeTable_;
}

// Counts the flights of the current page, so the answer changes as soon as page_ does.
int32_t Count(const SubForm& w, const State& state) {
    return state.flights[w.page_].Length();
}

// Null outside the list.
Ref<TimeTable> FlightAt(const SubForm& w, const State& state, int32_t row) {
    // Two lookups, each of which may fail: the row may lie outside the page's list, and the place
    // outside the timetable.
    const int32_t* place = EntryAt(state.flights[w.page_], row);
    const Ref<TimeTable>* flight = place ? EntryAt(Timetable(w, w.page_), *place) : nullptr;
    return flight ? *flight : nullptr;
}

Array<int32_t> TodaysOf(const std::vector<Ref<TimeTable>>& flights) {
    // Days are compared by number, so a flight shortly after midnight belongs to the next day and
    // isn't listed.
    const int32_t today = ui::HotelTime::Calender().DayNumber();
    std::vector<int32_t> places;
    for (int32_t i = 0; i < std::ssize(flights); i++)
        if (GameCalender(flights[i]->time_).DayNumber() == today) places.push_back(i);
    // Sorts the places by the time of their flights and leaves the timetable as it is. Flights at
    // the same time keep its order: with 9:00, 6:00 and 9:00 at places 0, 1 and 2 the result is 1,
    // 0, 2.
    std::ranges::stable_sort(places, {}, [&](int32_t place) { return flights[place]->time_; });
    return Ints::Of(places);
}

// Fills both pages together, so that turning the page needs no new search.
void ListFlights(SubForm& w, State& state) {
    state.flights = {TodaysOf(Timetable(w, kDepartures)), TodaysOf(Timetable(w, kArrivals))};
}

// The rows depend on page_, so a single member of the state can't stand for them as in the other
// lists; this picks the list of the current page.
std::vector<Value> Rows(const SubForm& w, const State& state) {
    const Ints& places = state.flights[w.page_];
    return std::vector<Value>(places.begin(), places.end());
}

// An aircraft keeps the record of its arrival until everybody has left it, and then that of its departure.
Ref<game::Human> AgentOf(AppData& app, const Ref<TimeTable>& flight) {
    // Searches backwards: an arrival knows its departure, but a departure doesn't know its
    // arrival, so this looks for the arrival that names this flight.
    const auto before = std::ranges::find(app.arriveTimeTable_, flight, &TimeTable::departure_);
    const Ref<TimeTable> arrival = before == app.arriveTimeTable_.end() ? nullptr : *before;
    // The flight's own record is tried first, then the departure that follows it, then the arrival
    // before it; missing ones are skipped. For a departure whose passengers of the last flight are
    // still leaving, it is the arrival that finds the aircraft.
    for (const Ref<TimeTable>& leg : {flight, flight->departure_, arrival})
        if (const auto agent = leg ? app.GetAirplaneObject(leg) : nullptr) return agent;
    return nullptr;
}

// A flight with plane_ can be shown wherever the aircraft is. Without it the aircraft must be
// present as an object in the airport, or there is nothing to show.
void ShowAircraft(SubForm& w, State& state, const Ref<TimeTable>& flight) {
    const auto info = New<SubForm>(SubForm::TYPE_AIRPLANE_INFO);
    info->airplane_ = flight->plane_;
    if (!flight->plane_) info->human_ = AgentOf(*w.apdat_, flight);
    if (!info->airplane_ && !info->human_) return Refuse(w.LT(u"空港内に存在しません"));
    // The player may sell the aircraft there, which takes its flights off the timetable.
    w.Push(info, [&w, &state](const auto&) { ListFlights(w, state); });
}

void Update(SubForm& w, State& state) {
    w.ScrollControl(Count(w, state), kRows.rows);
    // Remembered to notice a turn of the page. The other page has a list of its own, perhaps a
    // shorter one, so cursor and scrolling start again at the top.
    const int32_t page = w.page_;
    TurnWithArrows(w.page_, kPages);
    if (w.page_ != page) w.select_ = w.scrollValue_ = 0;

    // Looked up after the page may have turned, so that the key applies to the list now on show.
    // An empty list gives null and the key does nothing.
    if (const Ref<TimeTable> flight = FlightAt(w, state, w.select_); flight && Selects())
        return ShowAircraft(w, state, flight);
    if (Soft::KIRIKAE) w.tab_ = 1 - w.tab_;
    if (Soft::MODORU) w.Close();
}

// Where each column begins. The second set of columns has the gate in place of the airport, and the airline
// in place of number and state.
struct Columns {
    // Captions, grid and texts each build this from the same window, which keeps them aligned. A
    // column is moved here and nowhere else.
    explicit Columns(const WindowInfo& window)
        : time(window.Area.X + 22),
          airport(window.Area.X + 52),
          number(window.Area.Right() - 86),
          state(window.Area.Right() - 42),
          end(window.Box.Right - 5) {}

    int32_t time, airport, number, state, end;
};

void DrawCaptions(const SubForm& w, Graphics& g, const WindowInfo& window) {
    const Columns at(window);
    // Centres a caption between two borders: with number at 150 and state at 194 it stands at 172.
    const auto caption = [&](const String& text, int32_t from, int32_t to) {
        DrawCaption(g, text, (from + to) / 2, window.Header.Y, kAround);
    };
    DrawCaptionIn(g, u"定刻", at.time, window.Header.Y, w.Jp() ? 24 : 44, kFromRight, w.LF(u",-20"));
    if (w.tab_ == kWhereAndHow) {
        caption(u"空港", at.airport, at.number);
        caption(u"便名", at.number, at.state);
        caption(u"状況", at.state, at.end);
    } else {
        // The gate column holds the same number on both pages and is merely called an exit for
        // arrivals. The airline takes the width of two columns, up to the end.
        caption(w.page_ == kArrivals ? String(u"出口") : u"ゲート", at.airport, at.number);
        caption(u"航空会社", at.number, at.end);
    }
}

void DrawGrid(const SubForm& w, Graphics& g, const WindowInfo& window) {
    const auto& box = window.Box;
    const Columns at(window);
    g.SetColor(Window::BorderColor());
    // Lines run between rows only, so they begin with 1: the first lies at Box.Top + 23, the next
    // at Box.Top + 45.
    for (int32_t line = 1; line < kRows.rows; line++)
        g.FillRect(box.Left, box.Top + 1 + kRows.step * line, box.Width(), 1);
    // The second set of columns has no border at state, because the airline's name runs across it.
    for (const int32_t x : {at.airport, at.number, at.state})
        if (x != at.state || w.tab_ == kWhereAndHow) g.FillRect(x, box.Top + 2, 1, box.Height() - 3);
}

// Our flights are blue, and those that are over are pale.
int32_t InkOf(const TimeTable& flight, const Row& row) {
    const bool isDone = !flight.IsExpected();
    // Our own flights come first, so they stay blue even in the chosen row. My is compared by
    // address, which works because flights point to the shared entry.
    if (flight.airlineCompany_ == &AirlineData::My())
        return isDone ? Graphics::GetColorOfRGB(160, 160, 255) : Graphics::GetColorOfRGB(30, 30, 200);
    // A finished flight of another airline turns grey unless its row is chosen; there it keeps the
    // row's colour.
    return isDone && !row.isChosen ? Graphics::GetColorOfRGB(160, 160, 160) : row.ink;
}

void DrawTexts(const SubForm& w, Graphics& g, const Columns& at, int32_t y, const TimeTable& flight) {
    const GameCalender due(flight.time_);
    // Hour and minute are filled up to two digits, so five past nine reads 09:05.
    g.DrawString(w.Format(due.Hour(), 2, u'0') + u":" + w.Format(due.Minute(), 2, u'0'), at.time, y);
    if (w.tab_ == kWhereAndHow) {
        if (flight.city_)
            g.DrawText(flight.city_->name_, at.airport + 2, y, at.number - at.airport - 3, kAround);
        g.DrawText(flight.flightNo_, at.number + 3, y, at.state - at.number - 5, kAround);
        // The value of state_ is the index, so the names must stand in the order of the states.
        g.DrawText(TimeTable::STATE_NAMES.at(static_cast<size_t>(flight.state_)), at.state + 5, y,
                   at.end - at.state - 5, kAround);
        return;
    }
    // A flight without a gate shows dashes.
    g.DrawString(flight.gate_ ? String::Of(flight.gate_->number_) : u"--", (at.airport + at.number) / 2, y,
                 kAround);
    // The name begins 26 after the border to leave room for the icon, which is drawn at 7.
    g.DrawText(flight.airlineCompany_->name_, at.number + 26, y, at.end - at.number - 26, 0);
    ui::AppDraw::DrawIcon(g, at.number + 7, y - 1, *flight.airlineCompany_);
}

void DrawFlight(const SubForm& w, Graphics& g, const WindowInfo& window, const Row& row,
                const TimeTable& flight) {
    using velto::teskel::surface::TouchOption;
    constexpr int32_t kSky = Graphics::GetColorOfRGB(190, 224, 240);
    const auto& area = window.Area;
    // The highlight begins at area.X + 19, exactly where the strip of sky behind the aircraft
    // ends, so neither covers the other.
    if (row.isChosen)
        g.FillRect(area.X + 19, row.y, area.Width - 11, kRows.height, Window::SelectBackColor());
    // DrawTexts sets no colour of its own and relies on this one.
    g.SetColor(InkOf(flight, row));
    DrawTexts(w, g, Columns(window), row.y + 4, flight);
    GameView::AddTouch(&g, GameView::ID_SLIST, area.X - 1, row.y + 2, area.Width + 6, 14,
                       w.Tv(GameView::VALUE_SELECT, row.index),
                       TouchOption::Create(TouchOption::FLAG_MARKER));

    // Behind the picture, because a white aircraft couldn't be seen without it.
    g.FillRect(window.Box.Left + 1, row.y - 1, area.X + 18 - window.Box.Left, kRows.step - 3, kSky);
    // Keeps the aircraft within its row and ends 2 before the airport column, however long the
    // model is.
    const auto clip = pushed::Clip(g, window.Box.Left, row.y + 1, area.X + 50 - window.Box.Left, 16);
    const auto small = pushed::Scale(g, MiniatureScale(*flight.data_, 0.3f));
    DrawAircraft(g, *flight.data_, flight.GetColor(), area.X + 7, row.y + 12, Shadow::Without);
}

void DrawOperator(Graphics& g, const WindowInfo& window, const TimeTable& flight) {
    constexpr int32_t kIcon = 18;
    const AirlineData& airline = *flight.airlineCompany_;
    const int32_t left = window.Box.Left, right = window.Box.Right, y = window.Footer.Y;
    g.SetColor(kInk);
    // With plane_ there is an aircraft with a name to show, so the airline moves to the left
    // without a caption. Otherwise the airline stands alone on the right.
    if (flight.plane_) {
        g.DrawText(airline.name_, left + kIcon, y, 70, 0);
        g.DrawText(flight.plane_->GetName(), right, y, -110, kFromRight);
        return ui::AppDraw::DrawIcon(g, left, y + 1, airline);
    }
    DrawCaption(g, u"航空会社", left, y);
    g.DrawString(airline.name_, right, y, kFromRight);
    // The icon's place follows from the width of the name: with right at 230 and a name 60 wide it
    // begins at 230 - 60 - 18 = 152.
    ui::AppDraw::DrawIcon(g, right - g.StringWidth(airline.name_) - kIcon, y + 1, airline);
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    // The longer word doesn't fit beside the word for arrivals.
    const String departures = w.Jp() ? String(u"出発") : u"出発_";
    // The word is translated first and then put into the translated title.
    const String title =
        w.LT(u"ﾌﾗｲﾄｽｹｼﾞｭｰﾙ -<0> -", w.LT(w.page_ == kArrivals ? String(u"到着") : departures));
    const WindowInfo window =
        Window::Draw2(&g, title, {.wider = kRoomForCityNames, .page = w.page_, .pages = kPages});
    DrawCaptions(w, g, window);
    // Describes the selected flight, and is drawn before the small font is set. On an empty page
    // the footer stays blank.
    if (const Ref<TimeTable> flight = FlightAt(w, state, w.select_)) DrawOperator(g, window, *flight);

    const auto small = pushed::FontSize(g, kRowFont);
    SubForm::DrawScroll(g, window, Count(w, state), kRows.rows, 0, GameView::VALUE_SELECT);
    for (const Row& row : RowsInSight(w, window, kRows, Count(w, state)))
        if (const Ref<TimeTable> flight = FlightAt(w, state, row.index))
            DrawFlight(w, g, window, row, *flight);
    // Drawn last, because the strips of sky and the highlight would otherwise cover the lines.
    DrawGrid(w, g, window);
}

}  // namespace

extern constexpr WindowKind kWindow{
    .prepare = WithState<ListFlights>,
    .update = WithState<Update>,
    .draw = WithState<Draw>,
    .softKeys = [](const SubForm&, SoftKeys keys) { keys.left = Soft::KIRIKAE.Id; },
    .rows = WithState<Rows>};

}  // namespace tarnwick::form::flight_board
