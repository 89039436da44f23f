/*
 * Draws the page about one aircraft and sends the camera after it. DrawOurs assembles the whole
 * page from the record of an aircraft of ours, while other windows call single parts when they
 * have no record or no aircraft to show. What is known about the flight comes from the agent's
 * plan first, and the record only helps out with the city. Nothing is kept between calls: the
 * highlighted button follows from the window's select_, and the caller has to supply a fresh
 * Subject each time it draws.
 */
#include "game/form/windows/aircraft/AircraftPage.h"

#include "framework/form/FormManager.h"
#include "game/form/GameForm.h"
#include "game/form/windows/shared/Answers.h"
#include "game/game/Human.h"
#include "game/game/flights/TimeTable.h"
#include "game/ui/HotelTime.h"

namespace tarnwick::form::aircraft_page {

using namespace travel;
using game::TimeTable;
using velto::teskel::surface::TouchOption;

namespace {

constexpr char16_t kUnknown[] = u"----";

// The city to which it flies, or from which it comes back; null at the airport.
const CityData* CityOf(const Airplane& plane) {
    // An aircraft that is abroad is at city_. In flight the destination is tried before the
    // origin, and an id counts only above ID_MY. On the way home toCity_ is ID_MY, which fails the
    // test, so fromCity_ names the city.
    if (plane.state_ == Airplane::STATE_COUNTRY) return CityData::Find(plane.city_);
    if (plane.state_ != Airplane::STATE_FLIGHT) return nullptr;
    for (const int32_t id : {plane.toCity_, plane.fromCity_})
        if (id > CityData::ID_MY) return CityData::Find(id);
    return nullptr;
}

String TimeText(int64_t time) {
    const main::GameCalender due(time);
    // A time in the current month is given as a clock time, and another one only as year and
    // month.
    if (due.Month() == ui::HotelTime::Calender().Month())
        return String::Of(due.Hour()) + u":" + SubForm::Format(due.Minute(), 2, u'0');
    const int32_t width = SubForm::Jp() ? 2 : 1;
    // The tab separates the two values that fill <0> and <1>, so their order has to match the
    // text.
    return SubForm::LT(u"<0>年<1>月",
                       SubForm::Format(due.Year(), width) + u"\t" + SubForm::Format(due.Month(), width));
}

void DrawOffer(const SubForm& w, Graphics& g, const WindowInfo& window, const Airplane& plane) {
    // The note takes the place of both price and button, in step with the windows, which refuse to
    // sell such an aircraft again.
    if (plane.sold_) return DrawFootnote(g, window, w.LT(u"この飛行機は売却済みです"));
    const bool isActive = w.select_ == kDealButton;
    g.SetColor(kInk);
    DrawCaption(g, u"買取", window.Box.Left + 5, window.Footer.Y);
    g.DrawString(w.YEN(plane.GetPurchasePrice()), kMiddle, window.Footer.Y, kFromRight);
    // The price ends at the middle, so the button is centred in the right half: with the middle at
    // 120 and the box ending at 220, it stands at 170.
    window.DrawCommand(w.LT(u"売却する"), (kMiddle + window.Box.Right) / 2, window.Footer.Y, 10, isActive,
                       isActive, w.Tv(GameView::VALUE_SELECT, kDealButton));
}

}  // namespace

velto::teskel::type::Point PicturePlace(const WindowInfo& window) {
    return {window.Box.Left + 45, window.Area.Y + 40};
}

void DrawPicture(Graphics& g, const WindowInfo& window, const AirplaneData& model, int32_t color) {
    const auto place = PicturePlace(window);
    // A balloon hangs lower. The lowered y also goes into the room for shrinking, so the balloon
    // may be that much taller before it is made smaller.
    const int32_t y = place.Y + (IsBalloon(model) ? kBalloonDrop : 0);
    // The room is measured from the place to the upper and left edges of the box, less a margin of
    // 2. `fitted` has to stay alive until the aircraft is drawn.
    const auto fitted = ShrinkToFit(g, model, y - window.Box.Top - 2, place.X - window.Box.Left - 2);
    DrawAircraft(g, model, color, place.X, y);
}

void DrawFlight(Graphics& g, const WindowInfo& window, const Subject& subject) {
    constexpr int32_t kLine = 18, kCaptionWidth = 30, kIcon = 18;
    const Ref<TimeTable> flight = subject.agent ? subject.agent->plan_ : nullptr;
    // Every type but a departure counts as an arrival. Without a flight the captions are those of
    // a departure.
    const bool arrives = flight && flight->type_ != TimeTable::Types::Departure;
    const CityData* city = flight ? flight->city_ : nullptr;
    // An aircraft abroad or on its way can lack a plan, but its record still knows the city.
    if (!city && subject.plane) city = CityOf(*subject.plane);

    const auto small = pushed::FontSize(g, kRowFont);
    const int32_t left = window.Box.Left + 90, right = window.Area.Right(), y = window.Area.Y + 10;
    const String leaves = SubForm::Jp() ? String(u"出発") : u"出発_";
    const String where = SubForm::LT(arrives ? String(u"空港") : u"目的地");
    DrawCaptionIn(g, where, left, y, kCaptionWidth);
    DrawCaptionIn(g, SubForm::LT(arrives ? String(u"到着") : leaves), left, y + kLine, kCaptionWidth);
    DrawCaptionIn(g, u"状況", left, y + 2 * kLine, kCaptionWidth);

    g.SetColor(kInk);
    if (city) {
        // The name gets what the caption, the icon and a gap of 2 leave of the line. A line of 120
        // with a caption of 30 leaves 120 - 30 - 18 - 2 = 70.
        const float room = right - left - g.TextWidth(where, kCaptionWidth) - kIcon - 2;
        // DrawText returns the width that it used, and the icon goes directly to the left of that.
        // A name 50 wide that ends at 200 puts the icon at 200 - 50 - 18 = 132.
        DrawCityIcon(g, *city, right - g.DrawText(city->name_, right, y, -room, kFromRight) - kIcon, y - 1);
    } else {
        g.DrawString(kUnknown, right, y, kFromRight);
    }
    g.DrawString(flight ? TimeText(flight->time_) : String(kUnknown), right, y + kLine, kFromRight);
    g.DrawText(flight ? TimeTable::STATE_NAMES.at(static_cast<size_t>(flight->state_)) : String(kUnknown),
               right - 55, y + 2 * kLine, 55, kFromRight);
}

void DrawFigures(Graphics& g, const WindowInfo& window, const Airplane* plane) {
    const int32_t left = window.Area.X + 15, right = window.Area.Right(), middle = (left + right) / 2;
    // The figures stand in two rows and two columns, and each value is drawn at the height of its
    // caption. A change to either row has to move both.
    const int32_t upper = window.Area.Y + 73, lower = upper + 18;
    const auto small = pushed::FontSize(g, kRowFont);
    const auto caption = [&](const String& text, int32_t x, int32_t y) {
        DrawCaptionIn(g, text, x, y, 50, 0, SubForm::LF(u",-10"));
    };
    DrawRule(g, window, upper - 9, 5);
    caption(u"航続距離", left, upper);
    caption(u"座席数", middle + 10, upper);
    caption(u"燃費", left, lower);
    caption(u"快適性", middle + 10, lower);
    if (!plane) return;
    g.SetColor(kInk);
    g.DrawText(plane->GetDistanceText(), middle - 36, upper, 26, kFromRight);
    g.DrawString(plane->GetCapacityText(), right, upper, kFromRight);
    R::Com::RankGrade()->DrawAnchor(g, middle - 10, lower - 1, plane->GetFuleCostRank(), kFromRight);
    g.DrawString(plane->GetService(), right, lower, kFromRight);
}

void DrawOurs(const SubForm& w, Graphics& g, const WindowInfo& window, const Subject& subject) {
    const Airplane& plane = *subject.plane;
    const bool isNaming = w.select_ == kNameButton;
    DrawCityIcon(g, CityData::Get(CityData::ID_MY), window.Box.Left + 5, window.Header.Y + 1);
    g.SetColor(kInk);
    window.DrawSelect(plane.GetName(), kMiddle, window.Header.Y, 10, isNaming, isNaming,
                      w.Tv(GameView::VALUE_SELECT, kNameButton),
                      TouchOption::Create(TouchOption::FLAG_TOUCH_F_RECT));
    // A color_ of -1 means that the aircraft has no paint of its own and wears its owner's colour.
    // The owner is only looked at in that case.
    DrawPicture(g, window, *plane.data_, plane.color_ != -1 ? plane.color_ : plane.owner_->GetColor(-1));
    DrawFlight(g, window, subject);
    DrawFigures(g, window, &plane);
    DrawOffer(w, g, window, plane);
}

void Follow(SubForm& w, const Ref<game::Human>& agent) {
    if (!agent) return Refuse(w.LT(u"空港内に存在しません"));
    // The game form is told whom to catch before it becomes the current form. Without an agent the
    // return above leaves the windows open.
    w.apdat_->frmGame_->StartCatch(agent);
    w.formMan_->ChangeCurrentForm(w.apdat_->frmGame_);
}

}  // namespace tarnwick::form::aircraft_page
