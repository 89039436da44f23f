// The bar at the lower edge tells of the aircraft or the city that has the focus.
#include "game/chart/Building.h"
#include "game/chart/ChartCursor.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/ChartChip.h"
#include "game/data/flights/CityData.h"
#include "game/form/ChartForm.h"
#include "game/form/chart/Planes.h"
#include "game/form/overlays/Kit.h"
#include "game/form/windows/shared/Travel.h"
#include "game/map/GameMap.h"
#include "game/ui/AppDraw.h"

namespace tarnwick::form {
namespace {

using namespace overlays;
using data::AirlineData;
using data::CityData;

// Brings the three kinds of aircraft into one form, so that TellOfPlane needn't know which it has.
struct Facts {
    const data::AirplaneData* model;
    const AirlineData* airline;
    int32_t color;
    String number;
    int64_t arrival;  // -1 when it isn't known
    bool abroad = false;
};

Facts FactsOf(const AppData& game, const Ref<Object>& plane) {
    if (const auto arrival = As<game::TimeTable>(plane)) {
        return {arrival->data_, arrival->airlineCompany_, arrival->GetColor(), arrival->GetFlightNo(),
                arrival->GetAppearTime()};
    }
    if (const auto other = As<game::MapPlane>(plane)) {
        const AirlineData& airline = AirlineData::Get(other->airline_);
        return {other->plane_, &airline, airline.GetColor(-1), other->GetFlightNo(), other->endTime_};
    }
    // What is neither an arrival nor a MapPlane has to be ours. A color_ of -1 means that it takes
    // its owner's colour, and a missing flight number becomes an empty text.
    const auto own = Cast<game::Airplane>(plane);
    const String number = route_chart::HomeFlightNo(game, own);
    return {own->data_,
            own->owner_,
            own->color_ == -1 ? own->owner_->GetColor(-1) : own->color_,
            number.IsNull() ? String(u"") : number,
            own->flightEndTime_,
            own->state_ == game::Airplane::STATE_COUNTRY};
}

void TellOfPlane(const InfoBar& bar, const Facts& plane) {
    bar.Aircraft(*plane.model, plane.color, SpinningPropeller());
    bar.Flight(plane.number, plane.airline, 70);
    // abroad goes first, because an aircraft that stays in a city still has the end of its last
    // flight in flightEndTime_, which would otherwise be shown as an arrival to come.
    if (plane.abroad) {
        bar.Text(u"滞在中", -73, 65, kFromRight);
    } else if (plane.arrival != -1) {
        bar.Time(u"到着", InfoBar::ClockText(plane.arrival));
    }
}

void TellOfAirport(Graphics& g, const InfoBar& bar, AppData& game) {
    const CityData& home = CityData::Get(CityData::ID_MY);
    R::Com::CityIcon()->Draw(g, bar.X(8), bar.IconY(), home.icon_, -1);
    bar.Text(home.GetAirportName(), 24, 80);
    bar.Label(u"駐機場", 107, 36);
    // The spots are counted on the game's map, not on the chart's, and the count takes the place
    // of <0>.
    bar.Text(Wording::LT(u"<0>ヵ所", game.map_().GetModelNum(data::ChipModel::ID_SPOT)), 148, 30);
    bar.Label(ChartForm::Jp() ? String(u"人気") : u"空港人気", -72, 44);
    bar.Text(String::Of(AppData::GetPopularity()), -27, 19, kFromRight);
}

void TellOfCity(Graphics& g, const InfoBar& bar, const CityData& city) {
    R::Com::CityIcon()->Draw(g, bar.X(8), bar.IconY(), city.icon_, -1);
    bar.Text(city.name_, 24, 54);
    bar.Label(u"距離", 80, 28);
    bar.Text(city.GetDistanceText(), 113, 20);
    bar.Label(ChartForm::Jp() ? String(u"友好度") : u"友好度_", -104, 28);
    const int32_t percent = travel::FriendshipPercent(city);
    // Full friendship shows a picture where the number would be: 99 reads 99%, but 100 gets Max.
    // The gauge is drawn in both cases.
    if (percent == 100) {
        R::Com::Max()->DrawAnchor(g, bar.X(-48), bar.TextY() + 1, kFromRight);
    } else {
        bar.Text(String::Of(percent) + u"%", -74, 26, kFromRight);
    }
    ui::AppDraw::DrawFriendshipGauge(g, bar.X(-46), bar.TextY(), 38, percent);
}

}  // namespace

// The bar itself is drawn even if nothing has the focus. A followed aircraft goes before one under
// the cursor, and both go before a city.
void ChartForm::DrawMapInfoBar(Graphics& g) {
    const InfoBar bar(g, 0);
    R::Game::Townbar()->DrawHorizontalLayer(g, bar.Left(), bar.Top(), bar.Width(), 0, 0);
    const Ref<chart::ChartObject>& plane = followTarget_ ? followTarget_ : focusPlane_;
    if (plane && plane->obj_) return TellOfPlane(bar, FactsOf(*apdat_, plane->obj_));
    if (!focusChip_) return;
    const data::ChartChip& place = *focusChip_->Model();
    if (place.id_ == data::ChartChip::ID_AIRPORT) return TellOfAirport(g, bar, *apdat_);
    // GetSelectChip, which gives focusChip_ its value when the player picks a city, refuses one
    // that isn't found yet, so its name doesn't show here.
    if (place.city_ != -1) TellOfCity(g, bar, CityData::Get(place.city_));
}

}  // namespace tarnwick::form
