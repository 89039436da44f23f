/*
 * Turns a changed plan into departures and messages, and supplies the figures and drawing helpers
 * that the plan windows share. DecideFlightPlan compares the plan with its earlier copy and
 * rebuilds the timetable if the service differs. Only then does it look for the next departure,
 * which supplies the popup and, for a new destination, the event text. The balloons use each
 * aircraft's own next flight instead. All of these texts pick their wording by the number of days
 * until departure.
 */
#include "game/form/windows/flights/Plans.h"

#include "base/teskel/ui/text/Balloon.h"
#include "game/data/Rules.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/game/Human.h"
#include "game/game/flights/TimeTable.h"
#include "game/ui/HotelTime.h"
#include "game/ui/appdata/Flights.h"

namespace tarnwick::form::plans {

using namespace travel;
using data::EventData;
using game::TimeTable;
using main::GameCalender;

namespace {

constexpr char16_t kNoFigure[] = u"---";

// How the next departure is announced: one of today, of tomorrow, or of a later day.
constexpr struct Notice {
    // The placeholders are positions in a list separated by tabs. Each popup gets the same list of
    // year, month, count and city, and the first two texts simply skip what they don't need. The
    // balloons differ: they get the hour alone, or month and hour for a later day.
    std::u16string_view balloon, popup, day;
} kNotices[] = {
    {u"今月 <0>時発", u"今月<co=60,100,200><3>行き</co>が<co=60,100,200><2>本</co>出発します", u"\t今日中"},
    {u"来月 <0>時発", u"来月<co=60,100,200><3>行き</co>が<co=60,100,200><2>本</co>出発します", u"\t来月"},
    {u"<0>月 <1>時発", u"<0>年<1>月に<co=60,100,200><3>行き</co>が<co=60,100,200><2>本</co>出発します",
     u"\t<0>月"}};
constexpr int32_t kLater = 2;

int32_t NoticeFor(const GameCalender& due) {
    // The result is an index into kNotices: 0 for today, 1 for tomorrow, and 2 for anything later,
    // so 5 days ahead also gives 2. There is no lower limit, so due must not lie before today.
    return std::min(due.DayNumber() - ui::HotelTime::Calender().DayNumber(), kLater);
}

std::vector<Ref<TimeTable>> OurDepartures(const AppData& app) {
    // A copy of the list, so the erase below doesn't remove anything from the timetable itself.
    auto flights = app.depatureTimeTable_;
    std::erase_if(flights, [](const Ref<TimeTable>& flight) {
        return flight->IsOtherPlane() || ui::flights::IsCanceled(*flight);
    });
    return flights;
}

Ref<TimeTable> NextDeparture(const AppData& app) {
    Ref<TimeTable> next;
    for (const Ref<TimeTable>& flight : OurDepartures(app)) {
        // Skips flights that are no longer checking in or whose time has passed. Of two flights at
        // the same time the first in the list is kept; with none left the result is null.
        if (flight->state_ != TimeTable::States::CheckIn || flight->time_ < ui::HotelTime::Time()) continue;
        if (!next || flight->time_ < next->time_) next = flight;
    }
    return next;
}

// The two routes leave on different days, so each aircraft tells its own.
void LabelAircraft(AppData& app) {
    constexpr int32_t kFrames = 40;
    for (const Ref<Airplane>& plane : app.airplanes_) {
        const Ref<game::Human> agent = app.GetAirplaneObject(plane);
        const Ref<TimeTable> next = app.GetNextFlight(plane, TimeTable::Types::Departure);
        if (!agent || !next) continue;
        const GameCalender due(next->time_);
        const int32_t notice = NoticeFor(due);
        // The later text has two placeholders and the others one. Month 3 and hour 14 make "3", a
        // tab and "14"; for today or tomorrow only "14" is passed, which then fills the first
        // placeholder.
        const String month = notice == kLater ? String::Of(due.Month()) + u"\t" : u"";
        const String text = SubForm::LT(String(kNotices[notice].balloon), month + String::Of(due.Hour()));
        agent->SetFukidashi(text, kFrames, 0, velto::teskel::ui::Balloon::Blue,
                            velto::framework::world::objects::BalloonStyle::Shake);
    }
}

void Announce(AppData& app, const TimeTable& next) {
    static constexpr char16_t kKey[] = u"flightschedule";
    const GameCalender due(next.time_);
    // Counts the flights to the same city on the same day, including the next one itself, so
    // flights of the other route don't add to the number.
    const int64_t count = std::ranges::count_if(OurDepartures(app), [&](const Ref<TimeTable>& flight) {
        return flight->city_ == next.city_ && GameCalender(flight->time_).DayNumber() == due.DayNumber();
    });
    const String parts = String::Of(due.Year()) + u"\t" + String::Of(due.Month()) + u"\t" +
                         String::Of(count) + u"\t" + next.city_->name_;
    data::ReplaceMessage(kKey, SubForm::LT(String(kNotices[NoticeFor(due)].popup), parts));
}

// For the very first route, the player is also told on which day its first flight leaves.
void TellOfNewRoute(const Plan& plan, const Ref<TimeTable>& next) {
    // Needs a departure to name a day. If there is none yet, for example because the plan has no
    // aircraft, the ordinary message is used.
    if (next && !AppData::CheckAlreadyEvent(EventData::ID_PLAN_CREATED_FIRST)) {
        const GameCalender due(next->time_);
        const String day = SubForm::LT(String(kNotices[NoticeFor(due)].day), due.Month());
        // day begins with a tab, which makes it the second argument after the plan's name.
        AppData::ExecEvent(EventData::ID_PLAN_CREATED_FIRST, plan.GetName() + day);
    } else if (plan.toCity_ != -1) {
        AppData::ExecEvent(EventData::ID_PLAN_CREATED, plan.GetName());
    }
}

// The order doesn't matter: an aircraft that was taken off and put back stands last.
bool IsSameService(const Plan& edited, const Plan& before) {
    return edited.toCity_ == before.toCity_ && std::ranges::is_permutation(edited.planes_, before.planes_);
}

}  // namespace

void DecideFlightPlan(const Plan& edited, const Plan& before) {
    AppData& app = AppData::GetInstance();
    if (!IsSameService(edited, before)) {
        // All aircraft of the plan start again together, tomorrow at the earliest. Today's remaining flights
        // are lost.
        for (const Ref<Airplane>& plane : before.planes_)
            app.RemoveDepatureTimeTable(plane);
        app.MakeRegularTimeTable();
    }

    // Must follow the rebuilding above, or it could find a departure that has just been removed.
    const Ref<TimeTable> next = NextDeparture(app);
    if (next) {
        LabelAircraft(app);
        Announce(app, *next);
    }
    if (edited.toCity_ != before.toCity_) TellOfNewRoute(edited, next);
}

String TakingsText(std::span<const Ref<Airplane>> planes) {
    int64_t sum = 0;
    // -1 means that there is no figure yet, and must not be added: 500, -1 and 300 give 800, not
    // 799. Any sum below 1 is shown as dashes.
    for (const Ref<Airplane>& plane : planes)
        if (plane->lastCruiseProfit_ != -1) sum += plane->lastCruiseProfit_;
    return sum < 1 ? String(kNoFigure) : SubForm::YEN(sum);
}

// Divides the totals instead of averaging the percentages, so large aircraft weigh more: 30 of 100
// and 45 of 50 seats make 75 of 150, or 50%, not 60%. Without seats there are dashes, which also
// avoids dividing by zero.
String LoadText(std::span<const Ref<Airplane>> planes) {
    int64_t taken = 0, seats = 0;
    for (const Ref<Airplane>& plane : planes) {
        if (plane->lastCruiseCrewNum_ == -1) continue;
        taken += plane->lastCruiseCrewNum_;
        seats += plane->lastCruiseCrewMax_;
    }
    return seats < 1 ? String(kNoFigure) : String::Of(Percent(taken, seats)) + u"%";
}

void DrawLandscape(Graphics& g, const CityData& city, int32_t x, int32_t y, int32_t width, int32_t height) {
    using Wrap = velto::teskel::ui::Seb::WrapModes;
    R::Tour::Bg()->DrawRect(g, x, y, width, height, city.bg_, Wrap::Repeat, Wrap::Scale);
}

// The shape filled between begin and end becomes the clip. The caller must keep the result in a
// named variable, since a temporary would end the clip with the same statement.
pushed::Pop ClipRound(Graphics& g, int32_t x, int32_t y, int32_t width, int32_t height, int32_t radius) {
    g.SetFigureClipBegin(true);
    g.FillRoundRect(x, y, width, height, radius);
    g.SetFigureClipEnd();
    return {g, &Graphics::ClearFigureClip};
}

}  // namespace tarnwick::form::plans
