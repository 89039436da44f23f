// Where to fly, among the cities that were found. For a regular flight the cursor begins on city_, and the
// result is a city's id. For the tour_ of a request, with airplane_, a choice leads on to the play screen.
#include "framework/form/FormManager.h"
#include "game/data/flights/TourData.h"
#include "game/data/story/EventData.h"
#include "game/form/GameForm.h"
#include "game/form/windows/shared/Answers.h"
#include "game/form/windows/shared/Travel.h"

namespace tarnwick::form {
namespace {

using namespace travel;
using data::EventData;

constexpr RowStyle kCityRows{.rows = SubForm::SHOW_ROUTECITY_H, .top = 9, .takesTwoTaps = true};

struct Destinations {
    // Ids of cities, unlike the lists of aircraft and flights, which hold places.
    Ints cities;  // the rows
};

// The last column of the list.
struct Column {
    std::u16string_view caption;
    String (*text)(const SubForm& w, const CityData& city);
};
// One entry for each page of the route window, in the order of the pages.
constexpr Column kRouteColumns[] = {
    {u"友好度",
     [](const SubForm&, const CityData& city) { return String::Of(FriendshipPercent(city)) + u"%"; }},
    {u"運賃",
     [](const SubForm& w, const CityData& city) { return w.YEN(city.GetTicketPrice(w.airplane_.Get())); }}};
// The fuel depends on the aircraft. Without one, the cost stored with the city is shown.
constexpr Column kTourColumn{u"燃料代", [](const SubForm& w, const CityData& city) {
                                 return w.YEN(w.airplane_ ? w.airplane_->GetFuelCost(city) : city.fuelCost_);
                             }};

// Fills the rows for both windows. The window isn't needed, but the parameter keeps the form that
// WithState is given elsewhere.
void ListCities(SubForm&, Destinations& state) {
    state.cities = Ints::Of(KnownDestinations());
}

// Null if no row is selected, as in an empty list, so callers must test it before they use the
// city.
CityData* ChosenCity(const SubForm& w, const Destinations& state) {
    const int32_t* id = Chosen(w, state.cities);
    return id ? &CityData::Get(*id) : nullptr;
}

// Without an aircraft no city is too far. The tour window refuses such a city, while the route
// window just colours it and accepts it.
bool IsTooFar(const SubForm& w, const CityData& city) {
    return w.airplane_ && !Reaches(*w.airplane_, city);
}

void DrawCity(const SubForm& w, const Destinations& state, Graphics& g, const WindowInfo& window,
              const Row& row, const Column& last) {
    CityData& city = CityData::Get(state.cities[row.index]);
    const int32_t left = window.Box.Left, right = window.Area.Right(), y = row.y + 2;
    DrawCityIcon(g, city, left + 10, y - 1);
    // For a city out of reach the name is red and the numbers after it are grey. The two settings
    // must stay on either side of the name, because a colour holds until the next one is set.
    if (IsTooFar(w, city)) g.SetColor(Graphics::RED);
    // The name may reach to right - 88, which leaves 3 before the next column.
    g.DrawText(city.name_, left + 28, y, right - 88 - (left + 28), 0);
    if (IsTooFar(w, city)) g.SetColor(Graphics::GRAY);
    g.DrawString(city.GetTourismPopularity(), right - 85, y);
    g.DrawString(city.GetDistanceText(), right - 55, y);
    g.DrawString(last.text(w, city), right, y, kFromRight);
    // The badge is decided before SetRead, so it is still seen in the frame that marks the city.
    // Drawing is what marks it: a city whose row was never drawn stays unmarked.
    if (city.new_) DrawNewBadge(g, left + 4, y - 3);
    city.SetRead(true);
}

void DrawCities(const SubForm& w, const Destinations& state, Graphics& g, const WindowInfo& window,
                const Column& last) {
    const auto& box = window.Box;
    const int32_t right = window.Area.Right(), y = window.Header.Y;
    DrawCaption(g, u"観光", right - 70, y, kFromRight);
    g.DrawString(w.LF(u",+5"), u"距離", right - 40, y, kFromRight, kHeadingBlue);
    DrawCaptionIn(g, String(last.caption), right, y, -40, kFromRight, w.LF(u",+10"));
    // The captions above keep the normal font; the rows and the explanation of the selected city
    // share the small one.
    const auto small = pushed::FontSize(g, kRowFont);
    DrawRows(w, g, window, kCityRows, state.cities.Length(),
             [&](const Row& row) { DrawCity(w, state, g, window, row, last); });
    DrawRule(g, window, box.Bottom - 32);
    if (const CityData* city = ChosenCity(w, state))
        DrawExplanation(g, city->explain_, box.Left + 5, box.Bottom - 28, box.Width() - 10, 24);
}

}  // namespace

namespace plan_route {
namespace {

// Follows the array, so that the number of pages and the number of columns agree.
constexpr int32_t kPages = std::size(kRouteColumns);

void Prepare(SubForm& w, Destinations& state) {
    ListCities(w, state);
    // If city_ isn't among the known cities, the negative answer of the search becomes the first
    // row.
    if (w.city_) w.select_ = std::max(AppData::SearchInteger(state.cities, w.city_->id_), 0);
    // Follows the filled list and the new select_, so that the list is scrolled with the cursor
    // already in place.
    w.ScrollUpdate(state.cities.Length(), kCityRows.rows);
    AppData::TryExecEvent(EventData::ID_FIRST_SELECT_PLAN_ROUTE);
}

void Update(SubForm& w, Destinations& state) {
    TurnWithArrows(w.page_, kPages);
    w.ScrollControl(state.cities.Length(), kCityRows.rows);
    // Selects is asked only if there is a city under the cursor. The range isn't checked here, so
    // the opener may receive a city that airplane_ can't reach.
    if (const CityData* city = ChosenCity(w, state); city && Selects()) return w.Close(city->id_);
    if (Soft::MODORU) w.Close();
}

void Draw(const SubForm& w, const Destinations& state, Graphics& g) {
    const WindowInfo window = Window::Draw2(&g, w.LT(u"路線の選択"), {.page = w.page_, .pages = kPages});
    // Page 0 takes the friendship and any other page the fare, so the index stays within the two
    // entries. A third column would need page_ itself as the index.
    DrawCities(w, state, g, window, kRouteColumns[w.page_ != 0]);
    DrawFootnote(g, window, w.LT(u"路線を選んでください"));
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = WithState<Prepare>,
                                    .update = WithState<Update>,
                                    .draw = WithState<Draw>,
                                    .rows = RowsOf<&Destinations::cities>};

}  // namespace plan_route

namespace tour_city {
namespace {

// The refusal comes before anything is changed, and the window stays open for another choice.
// Beyond that point quest_ and tour_ must both be set.
void Choose(SubForm& w, CityData& city) {
    if (IsTooFar(w, city)) return Refuse(w.LT(u"この飛行機では遠すぎます"));
    const Ref<GameForm> screen = w.apdat_->frmGame_;
    // The game screen learns the request, the city and the aircraft before it becomes the current
    // form, so it never appears without them.
    screen->GuideSpotMode(*w.quest_, {&city, w.airplane_});
    w.formMan_->ChangeCurrentForm(screen);
    AppData::ExecEvent(EventData::ID_TOUR_SPOT_SELECT, w.tour_->name_);
    // Here 1 says just that a choice was made. It is no city's id, because the city has already
    // gone to the game screen.
    w.Close(1);
}

void Update(SubForm& w, Destinations& state) {
    w.ScrollControl(state.cities.Length(), kCityRows.rows);
    if (CityData* city = ChosenCity(w, state); city && Selects()) return Choose(w, *city);
    if (Soft::MODORU) w.Close();
}

void Draw(const SubForm& w, const Destinations& state, Graphics& g) {
    const WindowInfo window = Window::Draw2(&g, w.LT(u"行き先の選択"));
    // This window has a single page, so its last column is fixed.
    DrawCities(w, state, g, window, kTourColumn);
    DrawFootnote(g, window, w.LT(u"行き先を選んでください"));
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = WithState<ListCities>,
                                    .update = WithState<Update>,
                                    .draw = WithState<Draw>,
                                    .rows = RowsOf<&Destinations::cities>};

}  // namespace tour_city

}  // namespace tarnwick::form
