// Which of our aircraft shall fly: regularly to city_, or the tour_ of a request. list1_ has places in the
// game's list of aircraft, and -1 for the row that takes one off its plan. Each page has other columns.
#include "game/data/story/EventData.h"
#include "game/form/windows/shared/Answers.h"
#include "game/form/windows/shared/Travel.h"

namespace tarnwick::form {
namespace {

using namespace travel;
using velto::teskel::surface::TouchOption;

enum : int32_t { PLANEINFOPAGE_MAIN, PLANEINFOPAGE_STATUS, PLANEINFOPAGE_TOUR, PLANEINFOPAGE_PLAN };

constexpr RowStyle kAircraftRows{
    .rows = SubForm::SHOW_PLANE_H, .top = 8, .step = 28, .left = 5, .right = 5, .height = 24};

// Null for the row without one.
Ref<Airplane> AircraftAt(const SubForm& w, int32_t row) {
    const Ref<Airplane>* plane = EntryAt(w.apdat_->airplanes_, w.list1_[row]);
    return plane ? *plane : nullptr;
}

template <int32_t kFirstPage>
void Prepare(SubForm& w) {
    if (w.list1_.IsNull()) {
        std::vector<int32_t> kept;
        for (int32_t i = 0; i < std::ssize(w.apdat_->airplanes_); i++)
            if (!w.apdat_->airplanes_[i]->sold_) kept.push_back(i);
        w.list1_ = AppData::IntegerVectorToIntAry(kept);
    }
    w.pages_ = Array<int32_t>::Of({kFirstPage, PLANEINFOPAGE_MAIN});
    w.ScrollUpdate(w.list1_.Length(), kAircraftRows.rows);
}

template <void (&Choose)(SubForm&, const Ref<Airplane>&)>
void Update(SubForm& w) {
    w.frame_++;
    w.ScrollControl(w.list1_.Length(), kAircraftRows.rows);
    TurnWithArrows(w.page_, w.pages_.Length());
    if (Chosen(w, w.list1_) && Selects()) return Choose(w, AircraftAt(w, w.select_));
    if (Soft::MODORU) w.Pop();
}

void ChooseForPlan(SubForm& w, const Ref<Airplane>& plane) {
    if (plane && !Reaches(*plane, *w.city_)) return void(AppData::AbortDialog(w.LT(u"航続距離が足りません")));
    w.Pop(plane ? w.list1_[w.select_] : kNothingChosen);
}

void ChooseForTour(SubForm& w, const Ref<Airplane>& plane) {
    if (!plane) return;
    AppData::ExecEvent(data::EventData::ID_TOUR_CITY_SELECT, plane->GetName());
    const auto cities = New<SubForm>(SubForm::TYPE_TOUR_CITY_SELECT);
    cities->quest_ = w.quest_;
    cities->tour_ = w.tour_;
    cities->airplane_ = plane;
    PushAndPassOn(w, cities);
}

void DrawCaptions(Graphics& g, const WindowInfo& window, int32_t columns) {
    const int32_t right = window.Box.Right, y = window.Header.Y;
    if (columns == PLANEINFOPAGE_TOUR) {
        DrawCaption(g, u"航路", right - 74, y, kFromRight);
        DrawCaptionIn(g, u"快適", right - 71, y, 32, kFromRight);
        return DrawCaptionIn(g, u"距離", right - 29, y, 25, kFromRight);
    }
    DrawCaption(g, u"座席", right - 70, y, kFromRight);
    if (columns == PLANEINFOPAGE_PLAN)
        return DrawCaptionIn(g, u"往復経費", right - 70, y, 60, kFromRight, SubForm::LF(u",+5"));
    DrawCaptionIn(g, u"ｻｰﾋﾞｽ", right - 65, y, 30, kFromRight);
    DrawCaptionIn(g, u"距離", right - 33, y, 28, kFromRight);
}

void DrawColumns(const SubForm& w, Graphics& g, int32_t right, int32_t y, const Airplane& plane) {
    const int32_t columns = w.pages_[w.page_];
    if (columns == PLANEINFOPAGE_TOUR) {
        const auto plan = plane.GetFlightPlan();
        if (const CityData* city = plan ? CityData::Find(plan->toCity_) : nullptr)
            DrawCityIcon(g, *city, right - 80, y - 1, kFromRight);
        g.DrawString(plane.GetService(), right - 45, y, kFromRight);
    } else {
        g.DrawString(plane.GetCapacityText(), right - 70, y, kFromRight);
    }
    if (columns == PLANEINFOPAGE_PLAN)
        return g.DrawString(w.YEN(plane.GetFuelCost(*w.city_), true), right - 13, y, kFromRight);
    if (columns == PLANEINFOPAGE_MAIN) DrawDigits(g, plane.GetService(), right - 40, y, kFromRight);
    g.DrawText(plane.GetDistanceText(), right - 36, y, 23, kFromRight);
}

void DrawRow(const SubForm& w, Graphics& g, const WindowInfo& window, const Row& row) {
    const int32_t left = window.Box.Left, width = window.Box.Width(), y = row.y + 7;
    DrawCard(g, left + kAircraftRows.left, row.y, width - 9, kAircraftRows.height + 1);
    if (row.isChosen) g.FillRoundRect(left + 6, row.y + 1, width - 12, 22, 2, Window::SelectBackColor());
    GameView::AddTouch(&g, GameView::ID_SLIST, left + kAircraftRows.left, row.y, width - 10,
                       kAircraftRows.height, w.Tv(GameView::VALUE_SELECT, row.index),
                       TouchOption::Create(TouchOption::FLAG_TOUCH_LIGHT));

    const Ref<Airplane> plane = AircraftAt(w, row.index);
    if (!plane) return g.DrawString(w.LT(u"プランから外す"), left + 65, y, Graphics::ANCHOR_DEFAULT, row.ink);
    {
        const auto clip = pushed::Clip(g, left + 7, row.y + 2, 36, 20);
        DrawMiniature(g, *plane, left + 25, row.y + 17, 0.5f, Shadow::Without);
    }
    g.SetColor(w.city_ && !Reaches(*plane, *w.city_) ? Graphics::GRAY : row.ink);
    g.DrawText(plane->GetName(), left + 45, y, 54, 0);
    DrawColumns(w, g, window.Box.Right, y, *plane);
}

void Draw(SubForm& w, Graphics& g, const String& title, const String& hint) {
    const WindowInfo window =
        Window::Draw2(&g, title, {.taller = -12, .page = w.page_, .pages = w.pages_.Length()});
    DrawFootnote(g, window, hint);
    const auto small = pushed::FontSize(g, kRowFont);
    DrawCaptions(g, window, w.pages_[w.page_]);
    SubForm::DrawScroll(g, window, w.list1_.Length(), kAircraftRows.rows, 0, GameView::VALUE_SELECT);
    for (const Row& row : RowsInSight(w, window, kAircraftRows, w.list1_.Length()))
        DrawRow(w, g, window, row);
}

void DrawForPlan(SubForm& w, Graphics& g) {
    Draw(w, g, w.LT(u"飛行機の選択"), w.LT(u"<0>行きの飛行機を選びましょう", w.city_->name_));
}

void DrawForTour(SubForm& w, Graphics& g) {
    Draw(w, g, w.LT(u"搭乗機の選択"), w.LT(u"ツアーを開く飛行機を選びましょう"));
}

}  // namespace

namespace plan_aircraft {
extern constexpr WindowKind kWindow{
    .prepare = Prepare<PLANEINFOPAGE_PLAN>, .update = Update<ChooseForPlan>, .draw = DrawForPlan};
}

namespace tour_aircraft {
extern constexpr WindowKind kWindow{
    .prepare = Prepare<PLANEINFOPAGE_TOUR>, .update = Update<ChooseForTour>, .draw = DrawForTour};
}

}  // namespace tarnwick::form
