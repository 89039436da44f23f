// Which of our aircraft shall fly: regularly to city_, or for the tour_ of a request. A row is a place in the
// game's list of aircraft, or -1 for the row that takes an aircraft off its plan. Without list1_ all aircraft
// are offered.
#include "game/data/story/EventData.h"
#include "game/form/windows/shared/Answers.h"
#include "game/form/windows/shared/Travel.h"

namespace tarnwick::form {
namespace {

using namespace travel;
using velto::teskel::surface::TouchOption;

// These values name sets of columns, not places of pages: State::pages translates page_ into one
// of them. When an aircraft is chosen for a plan, page 0 shows PLANEINFOPAGE_PLAN and page 1
// PLANEINFOPAGE_MAIN.
enum : int32_t { PLANEINFOPAGE_MAIN, PLANEINFOPAGE_STATUS, PLANEINFOPAGE_TOUR, PLANEINFOPAGE_PLAN };

// Scrolling, drawing and the touch areas all take their measures from here, so they stay in step.
// Rows of height 24 at a step of 28 leave a gap of 4.
constexpr RowStyle kAircraftRows{
    .rows = SubForm::SHOW_PLANE_H, .top = 8, .step = 28, .left = 5, .right = 5, .height = 24};

struct State {
    // Places in airplanes_, not ids of aircraft. A row has to be translated through this list
    // before it means anything outside the window.
    Ints fleet;                      // the rows
    // Indexed by page_, so its size is also the number of pages that Update and Draw work with.
    std::array<int32_t, 2> pages{};  // the columns of each page
};

// Null for the row that takes an aircraft off its plan.
Ref<Airplane> AircraftAt(const SubForm& w, const State& state, int32_t row) {
    // The row itself must exist in fleet; it's the place found there that may lead to no entry, as
    // -1 does.
    const Ref<Airplane>* plane = EntryAt(w.apdat_->airplanes_, state.fleet[row]);
    return plane ? *plane : nullptr;
}

// The first page shows the columns that matter for the choice at hand, the second the general
// ones.
template <int32_t kFirstPage>
void Prepare(SubForm& w, State& state) {
    state.fleet = w.list1_;
    // A missing list is not the same as an empty one: an empty list1_ stays empty and offers
    // nothing. The list built here never has the -1 row, so a caller who wants that row must pass
    // list1_.
    if (state.fleet.IsNull()) {
        std::vector<int32_t> kept;
        // Sold aircraft stay in airplanes_ and are skipped without renumbering the rest. Of three
        // aircraft with the second one sold, the rows become 0 and 2.
        for (int32_t i = 0; i < std::ssize(w.apdat_->airplanes_); i++)
            if (!w.apdat_->airplanes_[i]->sold_) kept.push_back(i);
        state.fleet = Ints::Of(kept);
    }
    state.pages = {kFirstPage, PLANEINFOPAGE_MAIN};
    // Has to follow the filling of fleet, because it needs the final number of rows.
    w.ScrollUpdate(state.fleet.Length(), kAircraftRows.rows);
}

// Both windows share this frame and differ in Choose, which receives the aircraft of the selected
// row, or null for the -1 row. It alone decides whether the window closes.
template <void (&Choose)(SubForm&, State&, const Ref<Airplane>&)>
void Update(SubForm& w, State& state) {
    w.ScrollControl(state.fleet.Length(), kAircraftRows.rows);
    TurnWithArrows(w.page_, std::ssize(state.pages));
    // Without a selected row nothing is asked of Selects, so an empty list can't be answered. The
    // return leaves the back key unread in a frame that made a choice.
    if (Chosen(w, state.fleet) && Selects()) return Choose(w, state, AircraftAt(w, state, w.select_));
    if (Soft::MODORU) w.Close();
}

// Taking an aircraft off its plan needs no check of range. For any other row city_ must be set.
void ChooseForPlan(SubForm& w, State& state, const Ref<Airplane>& plane) {
    if (plane && !Reaches(*plane, *w.city_)) return Refuse(w.LT(u"航続距離が足りません"));
    // The result is the place in airplanes_, not the row. With the rows -1, 0 and 2, the last row
    // gives 2 and the first gives kNothingChosen, which keeps it apart from a place.
    w.Close(plane ? state.fleet[w.select_] : kNothingChosen);
}

// A tour can't do without an aircraft, so a row without one does nothing.
void ChooseForTour(SubForm& w, State&, const Ref<Airplane>& plane) {
    if (!plane) return;
    AppData::ExecEvent(data::EventData::ID_TOUR_CITY_SELECT, plane->GetName());
    const auto cities = New<SubForm>(SubForm::TYPE_TOUR_CITY_SELECT);
    // The next window relies on all three: it hands the request and the aircraft to the game
    // screen, takes the tour's name for an event, and measures the range of the aircraft.
    cities->quest_ = w.quest_;
    cities->tour_ = w.tour_;
    cities->airplane_ = plane;
    PushAndPassOn(w, cities);
}

// The distances from the right edge belong to those in DrawColumns. Whoever moves a column must
// change both, for each set of columns.
void DrawCaptions(Graphics& g, const WindowInfo& window, int32_t columns) {
    const int32_t right = window.Box.Right, y = window.Header.Y;
    if (columns == PLANEINFOPAGE_TOUR) {
        DrawCaption(g, u"航路", right - 74, y, kFromRight);
        DrawCaptionIn(g, u"快適", right - 71, y, 32, kFromRight);
        return DrawCaptionIn(g, u"距離", right - 29, y, 25, kFromRight);
    }
    DrawCaption(g, u"座席", right - 70, y, kFromRight);
    // The cost of the round trip takes the room of service and distance, so this set ends here.
    if (columns == PLANEINFOPAGE_PLAN)
        return DrawCaptionIn(g, u"往復経費", right - 70, y, 60, kFromRight, SubForm::LF(u",+5"));
    DrawCaptionIn(g, u"ｻｰﾋﾞｽ", right - 65, y, 30, kFromRight);
    DrawCaptionIn(g, u"距離", right - 33, y, 28, kFromRight);
}

void DrawColumns(const SubForm& w, const State& state, Graphics& g, int32_t right, int32_t y,
                 const Airplane& plane) {
    const int32_t columns = state.pages[w.page_];
    if (columns == PLANEINFOPAGE_TOUR) {
        // An aircraft may have no plan, and the plan's city may not be found; the place of the
        // icon then stays empty.
        const auto plan = plane.GetFlightPlan();
        if (const CityData* city = plan ? CityData::Find(plan->toCity_) : nullptr)
            DrawCityIcon(g, *city, right - 80, y - 1, kFromRight);
        g.DrawString(plane.GetService(), right - 45, y, kFromRight);
    } else {
        g.DrawString(plane.GetCapacityText(), right - 70, y, kFromRight);
    }
    // This set reads city_ without a check, so it may be used only where a destination is given.
    if (columns == PLANEINFOPAGE_PLAN)
        return g.DrawString(w.YEN(plane.GetFuelCost(*w.city_)), right - 13, y, kFromRight);
    // The tour columns have already drawn the service further left, so they pass by this line and
    // share just the distance below.
    if (columns == PLANEINFOPAGE_MAIN) DrawDigits(g, plane.GetService(), right - 40, y, kFromRight);
    g.DrawText(plane.GetDistanceText(), right - 36, y, 23, kFromRight);
}

void DrawRow(const SubForm& w, const State& state, Graphics& g, const WindowInfo& window, const Row& row) {
    const int32_t left = window.Box.Left, width = window.Box.Width(), y = row.y + 7;
    DrawCard(g, left + kAircraftRows.left, row.y, width - 9, kAircraftRows.height + 1);
    if (row.isChosen) g.FillRoundRect(left + 6, row.y + 1, width - 12, 22, 2, Window::SelectBackColor());
    // Registered before the row without an aircraft returns, so that this row can be tapped as
    // well.
    GameView::AddTouch(&g, GameView::ID_SLIST, left + kAircraftRows.left, row.y, width - 10,
                       kAircraftRows.height, w.Tv(GameView::VALUE_SELECT, row.index),
                       TouchOption::Create(TouchOption::FLAG_TOUCH_LIGHT));

    const Ref<Airplane> plane = AircraftAt(w, state, row.index);
    if (!plane) return g.DrawString(w.LT(u"プランから外す"), left + 65, y, Graphics::ANCHOR_DEFAULT, row.ink);
    {
        // The block ends the clipping before the name is drawn. The picture may reach from left +
        // 7 to left + 43, and the name begins at left + 45.
        const auto clip = pushed::Clip(g, left + 7, row.y + 2, 36, 20);
        DrawMiniature(g, *plane, left + 25, row.y + 17, 0.5f, Shadow::Without);
    }
    // Grey marks an aircraft that can't reach city_, yet its row can still be selected, and
    // ChooseForPlan then refuses it. For a tour there may be no city_ yet, hence the first test.
    // DrawColumns sets no colour itself and goes on with this one.
    g.SetColor(w.city_ && !Reaches(*plane, *w.city_) ? Graphics::GRAY : row.ink);
    g.DrawText(plane->GetName(), left + 45, y, 54, 0);
    DrawColumns(w, state, g, window.Box.Right, y, *plane);
}

void Draw(const SubForm& w, const State& state, Graphics& g, const String& title, const String& hint) {
    const WindowInfo window = Window::Draw2(
        &g, title, {.taller = -12, .page = w.page_, .pages = static_cast<int32_t>(state.pages.size())});
    DrawFootnote(g, window, hint);
    // From here to the end of the method the small font holds, for captions and rows alike. The
    // footnote is drawn before it to keep the normal size.
    const auto small = pushed::FontSize(g, kRowFont);
    DrawCaptions(g, window, state.pages[w.page_]);
    SubForm::DrawScroll(g, window, state.fleet.Length(), kAircraftRows.rows, 0, GameView::VALUE_SELECT);
    for (const Row& row : RowsInSight(w, window, kAircraftRows, state.fleet.Length()))
        DrawRow(w, state, g, window, row);
}

// The hint names the destination, so city_ must be set here too.
void DrawForPlan(const SubForm& w, const State& state, Graphics& g) {
    Draw(w, state, g, w.LT(u"飛行機の選択"), w.LT(u"<0>行きの飛行機を選びましょう", w.city_->name_));
}

void DrawForTour(const SubForm& w, const State& state, Graphics& g) {
    Draw(w, state, g, w.LT(u"搭乗機の選択"), w.LT(u"ツアーを開く飛行機を選びましょう"));
}

}  // namespace

namespace plan_aircraft {
extern constexpr WindowKind kWindow{.prepare = WithState<Prepare<PLANEINFOPAGE_PLAN>>,
                                    .update = WithState<Update<ChooseForPlan>>,
                                    .draw = WithState<DrawForPlan>,
                                    .rows = RowsOf<&State::fleet>};
}

namespace tour_aircraft {
extern constexpr WindowKind kWindow{.prepare = WithState<Prepare<PLANEINFOPAGE_TOUR>>,
                                    .update = WithState<Update<ChooseForTour>>,
                                    .draw = WithState<DrawForTour>,
                                    .rows = RowsOf<&State::fleet>};
}

}  // namespace tarnwick::form
