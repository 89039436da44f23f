// What the bottom bar tells of the aircraft or the person that the camera follows.
#include "base/common/cfg/Config.h"
#include "base/teskel/util/text/Language.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/CityData.h"
#include "game/data/people/Character.h"
#include "game/form/play/hud/Hud.h"
#include "game/game/flights/Airplane.h"
#include "game/game/flights/TimeTable.h"
#include "game/game/human/tasks/Waiting.h"
#include "game/ui/AppDraw.h"
#include "game/ui/GUtil.h"

namespace tarnwick::form::hud {
namespace {

using data::Character;
using game::Human;
using game::TimeTable;
using ui::AppDraw;
using velto::teskel::util::Language;

void DrawFigure(Graphics& g, const InfoBar& bar, const Character& chara, int32_t place) {
    AppDraw::DrawChara(g, bar.X(place), bar.Bottom() - 2, R::Body::BUSTUP, 0, chara);
}

void SayAt(Graphics& g, const InfoBar& bar, int32_t y, const String& text) {
    // The small font has to be set before StringWidth measures the text, or the place would be
    // worked out for another size.
    const auto small = pushed::FontSize(g, 9);
    // Half the width plus 8 keeps a long text inside the left edge: a width of 100 gives 58, while
    // 40 gives 28 and is raised to 38.
    Say(g, bar.X(std::max(38, g.StringWidth(text) / 2 + 8)), y, 0, text);
}

// Only for developers. It stands above the place of a popup, which often tells about the same matter.
void TellWhyItWaits(Graphics& g, const InfoBar& bar, const Human& plane) {
    constexpr int32_t kPopupHeight = 24;
    const String reason = game::tasks::WhyItWaits(plane);
    if (!reason.IsNullOrEmpty()) SayAt(g, bar, bar.Top() - kPopupHeight, reason);
}

// ---- Aircraft

// In Japanese the word for seats is a label beside the number; in other languages the text contains it.
void TellOfSeats(const InfoBar& bar, const String& seats, int32_t end) {
    // Both forms fill the same 49 units up to end, so callers need not know the language. With end
    // at -8 the label covers -57 to -33 and the number -31 to -8.
    if (!GameForm::Jp()) return bar.Text(seats, end - 49, 49, kFromRight);
    bar.Label(u"座席", end - 49, 24);
    bar.Text(seats, end - 23, 23, kFromRight);
}

// The parts share the bar without touching. The name ends 116 before the right edge, the seats
// start at -114 and end at -65, and the status fills -43 to -8.
void TellOfDelivery(Graphics& g, const InfoBar& bar, const data::AirplaneData& model) {
    const String status = Wording::LT(u"輸送中");
    bar.Text(model.GetModelAndName(), 24, bar.Width() - 140);
    TellOfSeats(bar, model.GetCapacityText(), -65);
    // The figure keeps just left of the right-aligned status. A status 30 wide puts it at -48, and
    // any width above 35 at -53, as the text gets no more room than that.
    DrawFigure(g, bar, Character::Get(Character::ID_PUMPKIN), -18 - std::min(g.StringWidth(status), 35));
    bar.Text(status, -43, 35, kFromRight);
}

void TellOfOwn(Graphics& g, const InfoBar& bar, const game::Airplane& plane, bool hasFlight) {
    const auto route = plane.GetFlightPlan();
    // A flight plan may exist without a destination, which is marked by -1. Such a plane is
    // treated like one without a plan, and no city is looked up.
    const bool showsRoute = route && route->toCity_ != -1;
    // The name gives way to what stands right of it. In a bar 240 wide it gets 61 beside a route,
    // 141 beside a flight alone and 86 beside range and seats. These widths must change together
    // with the positions below.
    bar.Text(plane.GetName(), 24, bar.Width() - 24 - (showsRoute ? 155 : hasFlight ? 75 : 130));
    if (showsRoute) {
        const data::CityData& city = data::CityData::Get(route->toCity_);
        R::Com::CityIcon()->Draw(g, bar.X(-153), bar.IconY(), city.icon_, -1);
        // With a flight the city ends at -75, just before the part that TellOfFlight fills from
        // -73. Without one it may run on to -8.
        bar.Text(GameForm::Jp() ? Wording::LT(u"<0>便", city.name_) : city.name_, -137, hasFlight ? 62 : 129);
    } else if (!hasFlight) {
        bar.Label(u"航続距離", -128, 40);
        bar.Text(plane.GetDistanceText(), -83, 24);
        TellOfSeats(bar, plane.GetCapacityText(), -8);
    }
}

// The hour for today, the date for later.
String DepartureText(int64_t time) {
    const main::GameCalender at(time);
    // Whole day numbers are compared, so a time earlier today is also shown as an hour.
    if (at.DayNumber() == AppData::GetGameCalendar().DayNumber()) return InfoBar::ClockText(time);
    return Wording::LT(u"<0>年<1>月",
                       String::Of(at.Year()) + u"\t" + Wording::Format(at.Month(), GameForm::Jp() ? 2 : 1));
}

void TellOfFlight(const InfoBar& bar, const Human& plane, const TimeTable& flight) {
    // Cancellation is tested first, because it replaces the passengers of an arrival as well as
    // the time of a departure.
    if (flight.state_ == TimeTable::States::Canceled) {
        bar.Text(u"欠航", -73, 65, kFromRight);
    } else if (flight.type_ == TimeTable::Types::Arrival) {
        bar.Label(u"乗客", -73, 40);
        // The passengers are counted from crew_, so the number follows whoever is on that list at
        // the moment.
        bar.Text(Wording::LT(u"<0>人", std::ssize(plane.crew_)), -31, 23, kFromRight);
    } else {
        bar.Time(u"出発", DepartureText(flight.time_));
    }
}

void TellOfAircraft(Graphics& g, const InfoBar& bar, const Human& plane) {
    bar.Aircraft(*plane.GetPlaneData(), plane.GetColor(), 0);
    // A delivery ends here, so neither a flight nor the developers' reason for waiting is shown
    // for it.
    if (plane.isDelivery_) return TellOfDelivery(g, bar, *plane.GetPlaneData());
    const Ref<TimeTable>& flight = plane.plan_;
    // One of the player's planes names itself and its route. Another is known only by its flight,
    // and with neither of the two just the picture remains. TellOfFlight then fills the right end
    // for both kinds.
    if (const Ref<game::Airplane> own = plane.GetPlane()) {
        TellOfOwn(g, bar, *own, bool(flight));
    } else if (flight) {
        bar.Flight(flight->GetFlightNo(), flight->airlineCompany_, bar.Width() - 165);
    }
    if (flight) TellOfFlight(bar, plane, *flight);
    if (velto::common::cfg::Config::DEBUG) TellWhyItWaits(g, bar, plane);
}

// ---- People

void DrawStamina(Graphics& g, const InfoBar& bar, const Human& person) {
    // The gauge is cut into segments of a tenth of the maximum. At least 1 is needed, since a
    // maximum below 10 would otherwise lead to a division by zero.
    const int32_t x = bar.X(98), segment = std::max(person.staminaMax_ / 10, 1);
    R::Com::Stamina()->DrawAnchor(
        g, x, bar.IconY() - (Language::GetLanguage() == Language::Languages::Thai ? 2 : 0), 0, kAround);
    // With a maximum of 100 and a stamina of 57 this fills 58 / 10 = 5 of 10 segments. Because of
    // the added 1, a stamina of 99 already fills all ten.
    AppDraw::DrawStaminaGauge(g, x, ToInt(bar.TextY() + 7), (person.stamina_ + 1) / segment,
                              person.staminaMax_ / segment, kAround);
}

void DrawWallet(Graphics& g, const InfoBar& bar, int32_t money) {
    {
        // The inner block ends the half scale before the amount is written, which would otherwise
        // shrink along with the wallet.
        const auto half = pushed::Scale(g, 0.5f);
        R::Game::Wallet()->DrawAnchor(g, bar.X(118), bar.TextY() + 5, money < 1 ? 1 : 0,
                                      Graphics::ANCHOR_MIDDLE);
    }
    bar.Text(MyFormBase::YEN(money), 132, 46);
}

// An invited guest is shown with his satisfaction, because this visit decides whether he is won. Others are
// shown with how fond they are of the airport.
void DrawFondness(Graphics& g, const InfoBar& bar, const Human& person) {
    // Both the word and the number below depend on this one answer, so that they speak of the same
    // value.
    const bool invited = person.IsInvited();
    const auto small = pushed::FontSize(g, 9);
    g.SetColor(255, 255, 39);
    g.DrawTextShadow(invited ? String(u"満足") : String(u"ファン"), bar.X(-61), bar.TextY() + 1, 30,
                     Graphics::BLACK, kFromRight);
    ui::GUtil::DrawNumImage(g, R::Com::NumLevel(),
                            invited ? person.inviteSatisfaction_ : person.Character().repeater_, bar.X(-8),
                            bar.TextY(), 0, kFromRight);
}

void DrawTicket(Graphics& g, const InfoBar& bar, const TimeTable& flight) {
    const main::GameCalender at(flight.time_);
    // The minutes are filled up to two digits but the hour is not, so five past nine reads 9:05,
    // followed by the flight number.
    const String text =
        String::Of(at.Hour()) + u":" + Wording::Format(at.Minute(), 2, u'0') + u" " + flight.GetFlightNo();
    SayAt(g, bar, bar.Top() + 5, text);
}

void TellOfPerson(Graphics& g, const InfoBar& bar, const Human& person) {
    // Only the name is taken from the leader in this case. The figure, stamina, money, fondness
    // and ticket stay those of the person followed.
    const Human& named = person.CheckDisbandGroup() ? person.Leader() : person;
    DrawFigure(g, bar, person.Character(), 12);
    bar.Text(named.Character().name_, 24, 60);
    DrawStamina(g, bar, person);
    DrawWallet(g, bar, person.Money());
    DrawFondness(g, bar, person);
    if (person.plan_ && person.plan_->type_ == TimeTable::Types::Departure) DrawTicket(g, bar, *person.plan_);
}

}  // namespace

void TellOfFollowed(Graphics& g, const InfoBar& bar, const Human& agent) {
    const bool isAircraft = agent.type_ == Human::TYPE_PLANE;
    // Tested before the plate is drawn, so that someone without a character leaves no empty bar
    // behind, and TellOfPerson can count on having one.
    if (!isAircraft && !agent.GetCharacter()) return;
    R::Com::Btmbar()->DrawHorizontalRect(g, bar.Left(), bar.Top(), bar.Width(), bar.Height(), 0);
    isAircraft ? TellOfAircraft(g, bar, agent) : TellOfPerson(g, bar, agent);
}

}  // namespace tarnwick::form::hud
