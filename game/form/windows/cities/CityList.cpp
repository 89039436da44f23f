// Home and the cities that were found, with how many of their residents the player has met.
#include "game/form/windows/shared/Travel.h"
#include "game/ui/AppDraw.h"

namespace tarnwick::form::city_list {
namespace {

using namespace travel;

constexpr RowStyle kRows{.rows = SubForm::SHOW_CITY_H, .top = 7, .right = 10};

struct State {
    Ints cities;  // the rows
};

// Home goes in front of the known destinations, so the list has at least one row, and home is row
// 0 however many cities are known.
void Prepare(SubForm&, State& state) {
    std::vector<int32_t> ids = KnownDestinations();
    ids.insert(ids.begin(), CityData::ID_MY);
    state.cities = Ints::Of(ids);
}

void Update(SubForm& w, State& state) {
    w.ScrollControl(state.cities.Length(), kRows.rows);
    // Selects() is asked only if a row is chosen, and id can be dereferenced below.
    if (const int32_t* id = Chosen(w, state.cities); id && Selects()) {
        const auto info = New<SubForm>(SubForm::TYPE_CITY_INFO);
        info->city_ = &CityData::Get(*id);
        // The info window gets the whole list along with the row number, so that list1_[page_] is
        // the same city as city_.
        info->list1_ = state.cities;
        info->page_ = w.select_;
        return w.GiveWayTo(info);
    }
    if (Soft::MODORU) w.Close();
}

void DrawCity(Graphics& g, const WindowInfo& window, int32_t y, const CityData& city) {
    constexpr int32_t kGaugeWidth = 25;
    DrawCityIcon(g, city, window.Box.Left + 10, y - 1);
    g.DrawText(city.name_, window.Box.Left + 30, y, 76, 0);
    g.DrawString(SubForm::LT(u"<0>種", std::ssize(FoundResidents(city))), window.Box.Right - 70, y,
                 kFromRight);
    // Home has no friendship to show, so its row ends after the number of residents.
    if (city.id_ == CityData::ID_MY) return;

    // The gauge ends at the right edge of the area, and the text to its left ends two pixels
    // before x.
    const int32_t x = window.Area.Right() - kGaugeWidth, percent = FriendshipPercent(city);
    ui::AppDraw::DrawFriendshipGauge(g, x, y, kGaugeWidth, percent);
    // At 100 the Max picture stands in for the number; 99 is still written as 99%.
    if (percent == 100) return R::Com::Max()->DrawAnchor(g, x - 2, y + 1, kFromRight);
    g.DrawString(String::Of(percent) + u"%", x - 2, y, kFromRight);
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    const WindowInfo window = Window::Draw2(&g, w.LT(u"都市の一覧"));
    DrawCaption(g, u"名前", window.Box.Left + 10, window.Header.Y);
    DrawCaption(g, u"発見住民", window.Box.Right - 70, window.Header.Y, kFromRight);
    DrawCaption(g, u"友好度", window.Box.Right - 10, window.Header.Y, kFromRight);
    DrawFootnote(g, window, w.LT(u"選択して詳細を見ます"));
    const auto small = pushed::FontSize(g, kRowFont);
    DrawRows(w, g, window, kRows, state.cities.Length(),
             [&](const Row& row) { DrawCity(g, window, row.y + 2, CityData::Get(state.cities[row.index])); });
}

}  // namespace

extern constexpr WindowKind kWindow{
    .prepare = WithState<Prepare>, .update = WithState<Update>, .draw = WithState<Draw>};

}  // namespace tarnwick::form::city_list
