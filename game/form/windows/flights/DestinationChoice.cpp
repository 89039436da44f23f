// Where to fly, among the cities of list1_. For a regular flight the cursor begins on city_, and the result
// is a city's id. For the tour_ of a request, with airplane_, a choice leads on to the play screen.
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

// The last column of the list.
struct Column {
    std::u16string_view caption;
    String (*text)(const SubForm& w, const CityData& city);
};
constexpr Column kRouteColumns[] = {
    {u"友好度", [](const SubForm&, const CityData& city) { return PercentText(FriendshipPercent(city)); }},
    {u"運賃", [](const SubForm& w, const CityData& city) {
         return w.YEN(city.GetTicketPrice(w.airplane_.Get()), true);
     }}};
constexpr Column kTourColumn{u"燃料代", [](const SubForm& w, const CityData& city) {
                                 return w.YEN(w.airplane_ ? w.airplane_->GetFuelCost(city) : city.fuelCost_,
                                              true);
                             }};

void ListCities(SubForm& w) {
    w.list1_ = AppData::IntegerVectorToIntAry(KnownDestinations());
}

CityData* ChosenCity(const SubForm& w) {
    const int32_t* id = Chosen(w, w.list1_);
    return id ? &CityData::Get(*id) : nullptr;
}

bool IsTooFar(const SubForm& w, const CityData& city) {
    return w.airplane_ && !Reaches(*w.airplane_, city);
}

void DrawCity(const SubForm& w, Graphics& g, const WindowInfo& window, const Row& row, const Column& last) {
    CityData& city = CityData::Get(w.list1_[row.index]);
    const int32_t left = window.Box.Left, right = window.Area.Right(), y = row.y + 2;
    DrawCityIcon(g, city, left + 10, y - 1);
    if (IsTooFar(w, city)) g.SetColor(Graphics::RED);
    g.DrawText(city.name_, left + 28, y, right - 88 - (left + 28), 0);
    if (IsTooFar(w, city)) g.SetColor(Graphics::GRAY);
    g.DrawString(city.GetTourismPopularity(), right - 85, y);
    g.DrawString(city.GetDistanceText(), right - 55, y);
    g.DrawString(last.text(w, city), right, y, kFromRight);
    if (city.new_) DrawNewBadge(g, left + 4, y - 3);
    city.SetRead(true);
}

void DrawCities(SubForm& w, Graphics& g, const WindowInfo& window, const Column& last) {
    const auto& box = window.Box;
    const int32_t right = window.Area.Right(), y = window.Header.Y;
    DrawCaption(g, u"観光", right - 70, y, kFromRight);
    g.DrawString(w.LF(u",+5"), u"距離", right - 40, y, kFromRight, kHeadingBlue);
    DrawCaptionIn(g, String(last.caption), right, y, -40, kFromRight, w.LF(u",+10"));
    const auto small = pushed::FontSize(g, kRowFont);
    DrawRows(w, g, window, kCityRows, w.list1_.Length(),
             [&](const Row& row) { DrawCity(w, g, window, row, last); });
    DrawRule(g, window, box.Bottom - 32);
    if (const CityData* city = ChosenCity(w))
        DrawExplanation(g, city->explain_, box.Left + 5, box.Bottom - 28, box.Width() - 10, 24);
}

}  // namespace

namespace plan_route {
namespace {

constexpr int32_t kPages = std::size(kRouteColumns);

void Prepare(SubForm& w) {
    ListCities(w);
    if (w.city_) w.select_ = std::max(AppData::SearchInteger(w.list1_, w.city_->id_), 0);
    w.ScrollUpdate(w.list1_.Length(), kCityRows.rows);
    AppData::TryExecEvent(EventData::ID_FIRST_SELECT_PLAN_ROUTE);
}

void Update(SubForm& w) {
    w.frame_++;
    TurnWithArrows(w.page_, kPages);
    w.ScrollControl(w.list1_.Length(), kCityRows.rows);
    if (const CityData* city = ChosenCity(w); city && Selects()) return void(w.Pop(city->id_));
    if (Soft::MODORU) w.Pop();
}

void Draw(SubForm& w, Graphics& g) {
    const WindowInfo window = Window::Draw2(&g, w.LT(u"路線の選択"), {.page = w.page_, .pages = kPages});
    DrawCities(w, g, window, kRouteColumns[w.page_ != 0]);
    DrawFootnote(g, window, w.LT(u"路線を選んでください"));
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = Prepare, .update = Update, .draw = Draw};

}  // namespace plan_route

namespace tour_city {
namespace {

void Choose(SubForm& w, CityData& city) {
    if (IsTooFar(w, city)) return void(AppData::AbortDialog(w.LT(u"この飛行機では遠すぎます")));
    w.apdat_->frmGame_->GuideSpotMode(*w.quest_, {&city, w.airplane_});
    w.formMan_->ChangeCurrentForm(w.apdat_->frmGame_);
    AppData::ExecEvent(EventData::ID_TOUR_SPOT_SELECT, w.tour_->name_);
    w.Pop(1);
}

void Update(SubForm& w) {
    w.frame_++;
    w.ScrollControl(w.list1_.Length(), kCityRows.rows);
    if (CityData* city = ChosenCity(w); city && Selects()) return Choose(w, *city);
    if (Soft::MODORU) w.Pop();
}

void Draw(SubForm& w, Graphics& g) {
    const WindowInfo window = Window::Draw2(&g, w.LT(u"行き先の選択"));
    DrawCities(w, g, window, kTourColumn);
    DrawFootnote(g, window, w.LT(u"行き先を選んでください"));
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = ListCities, .update = Update, .draw = Draw};

}  // namespace tour_city

}  // namespace tarnwick::form
