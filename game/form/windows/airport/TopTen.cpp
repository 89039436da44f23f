// The ten facilities with the finest scenery, and the ten most popular of different models.
#include <algorithm>

#include "framework/form/FormManager.h"
#include "game/form/GameForm.h"
#include "game/form/windows/shared/Facilities.h"

namespace tarnwick::form {
namespace {

using map::Building;

constexpr RowStyle kRows{.rows = SubForm::SHOW_MOOD10_H, .top = 6, .right = 10, .band = kPaleBand};

// Sorted with the best first and at most ten long, so an index plus 1 is the place shown.
struct State {
    Facilities facilities;
};

// Both windows run the same code, and only this test tells them apart. It picks the entrants, the
// score, the titles and the way a score is drawn.
bool IsAboutScenery(const SubForm& w) {
    return w.type_ == SubForm::TYPE_MOOD_TOP10;
}

int32_t Score(const SubForm& w, const Building& facility) {
    return IsAboutScenery(w) ? facility.GetMood() : facility.GetTotalQuality();
}

Facilities BestOfEachModel() {
    Facilities best;
    // Takes one facility for each attraction model, and skips a model for which MostPopular finds
    // none.
    for (const data::ChipModel* model : data::ChipModel::data().Where(IsAttraction))
        if (const Ref<Building> facility = MostPopular(*model)) best.push_back(facility);
    return best;
}

void Prepare(SubForm& w, State& state) {
    constexpr size_t kPlaces = 10;
    // For scenery all attractions compete, so one model can take several places. For popularity a
    // model can take only one.
    Facilities entrants = IsAboutScenery(w) ? Attractions() : BestOfEachModel();
    // Negating the score puts the highest first. Scores of 5, 9 and 5 become 9, 5, 5, and the
    // stable sort keeps the two equal ones in their earlier order.
    std::ranges::stable_sort(entrants, {}, [&](const Ref<Building>& one) { return -Score(w, *one); });
    // The minimum lets the list shrink but never grow, as growing would add null entries: 7
    // entrants stay 7.
    entrants.resize(std::min(entrants.size(), kPlaces));
    state.facilities = std::move(entrants);
}

void Update(SubForm& w, State& state) {
    // Must come before the list is scrolled or indexed. Those below a dropped facility move up a
    // place, and no other facility is added here.
    DropDemolished(state.facilities);
    w.ScrollControl(std::ssize(state.facilities), kRows.rows);
    // The pointer is tested first, so an empty choice never reaches the double dereference, which
    // goes through the pointer and then the Ref.
    if (const Ref<Building>* chosen = Chosen(w, state.facilities); chosen && Selects()) {
        GoTo(**chosen);
        w.formMan_->ChangeCurrentForm(w.apdat_->frmGame_);
    } else if (Soft::MODORU) {
        w.Close();
    }
}

void DrawPlace(const SubForm& w, const State& state, Graphics& g, const WindowInfo& window, const Row& row) {
    const Building& facility = *state.facilities[row.index];
    // The score also picks how it is drawn: a 0 is drawn by DrawMood even in the popularity
    // window.
    const int32_t score = Score(w, facility), y = row.y + 1;
    DrawFitted(g, SubForm::LT(u"<0>位", row.index + 1), window.Area.X, y, 22, kFromLeft, kHeadingBlue);
    g.DrawText(facility.GetModelName(), window.Area.X + 24, y, 130, kFromLeft);
    (IsAboutScenery(w) || score == 0 ? DrawMood : DrawQuality)(g, score, window.Area.Right(), y + 1);
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    const bool scenery = IsAboutScenery(w);
    const WindowInfo window = Window::Draw2(&g, scenery ? String(u"景色ﾗﾝｷﾝｸﾞ") : String(u"人気ﾗﾝｷﾝｸﾞ"));
    DrawCaption(g, scenery ? String(u"施設の景色TOP10") : String(u"施設の人気TOP10"), kMiddle,
                window.Header.Y, kAround);
    DrawRows(w, g, window, kRows, std::ssize(state.facilities),
             [&](const Row& row) { DrawPlace(w, state, g, window, row); });
    DrawFootnote(g, window, u"選択した施設へ移動します");
}

constexpr WindowKind kTopTen{.prepare = WithState<Prepare>,
                             .update = WithState<Update>,
                             .draw = WithState<Draw>,
                             .rows = RowsOf<&State::facilities>};

}  // namespace

namespace best_scenery {
extern constexpr WindowKind kWindow = kTopTen;
}
namespace most_popular {
extern constexpr WindowKind kWindow = kTopTen;
}

}  // namespace tarnwick::form
