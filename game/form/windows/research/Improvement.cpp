// More seats or more comfort, as select_ says, for one of the aircraft models that the player has flown: a
// page for each, beginning with planeData_. The result is 1 when the work has begun.
#include "game/data/flights/AirplaneData.h"
#include "game/data/story/EventData.h"
#include "game/form/windows/research/Research.h"
#include "game/form/windows/shared/Answers.h"
#include "game/form/windows/shared/Travel.h"
#include "game/ui/AppDraw.h"
#include "game/ui/GUtil.h"
#include "game/ui/TouchGuide.h"

namespace tarnwick::form::improvement {
namespace {

using namespace research;
using data::AirplaneData;
using ui::AppDraw;
using velto::teskel::type::Rect;

// Offers two kinds of improvement for the aircraft on the current page. Each entry of kWays names
// the fields and the cost method by pointers to members, so one set of functions serves both
// kinds. Prepare gathers the models and picks the first page; Update passes the chosen way to
// Propose, which checks cost, laboratories and points before it asks, and the callback then pays
// and starts the work. While a model is being improved, its page shows progress and takes no
// choice.
struct Way {
    AirplaneData::ImproveTypes type;
    int32_t AirplaneData::*level, AirplaneData::*most;
    int32_t (AirplaneData::*cost)() const;
    std::u16string_view name, underWay, benefit, question;
};
// The order is fixed from two sides: select_ and the touch value count rows by it, and
// DrawProgress uses the model's ImproveTypes value as an index. A new entry has to sit at the
// position of its enum value.
constexpr std::array<Way, 2> kWays{{
    {AirplaneData::ImproveTypes::Capacity, &AirplaneData::improveCapacity_,
     &AirplaneData::capacityImproveMax_, &AirplaneData::GetImproveCapacityCost, u"座席の増加",
     u"座席の増加中", u"一度に乗れる人数を増やします", u"研究ポイントを使って\n座席数を増やします"},
    {AirplaneData::ImproveTypes::Quality, &AirplaneData::improveQuality_, &AirplaneData::qualityImproveMax_,
     &AirplaneData::GetImproveQualityCost, u"快適性の向上", u"快適性の向上中",
     u"乗客の満足度や運賃に影響します", u"研究ポイントを使って\nサービスを向上させます"},
}};

struct State {
    Ints models;  // one on each page
};

// Null if the page has no model, as when the player has not flown any. Callers have to test for
// it.
AirplaneData* Shown(const SubForm& w, const State& state) {
    const int32_t* id = EntryAt(state.models, w.page_);
    return id ? &AirplaneData::Get(*id) : nullptr;
}

void Prepare(SubForm& w, State& state) {
    // Built once on opening, so the pages keep their order while the window is open.
    state.models = SortedIds(AirplaneData::data().Where(std::mem_fn(&AirplaneData::acquire_)));
    // A negative search result becomes 0, so a model that is not listed opens the first page.
    // Without planeData_ the page is left as it was.
    if (w.planeData_) w.page_ = std::max(AppData::SearchInteger(state.models, w.planeData_->id_), 0);
    // This is the guide that the laboratory points at its first row; reaching this window fulfils
    // it.
    w.apdat_->touchGuide_()->Remove(ui::TouchGuide::ID_IMPROVE);
    AppData::TryExecEvent(data::EventData::ID_IMPROVE_EXPLAIN);
}

void Propose(SubForm& w, AirplaneData& model, const Way& way) {
    const int32_t cost = (model.*way.cost)();
    // A cost below 1 means that there is nothing to buy. DrawWay shows no price then, and choosing
    // the row has no effect.
    if (cost < 1) return;
    // Asked before the points, so with every laboratory busy the player is told that and not about
    // a lack of points.
    if (IdleLaboratories(w) < 1) return Refuse(u"これ以上研究出来ません");
    if (RefuseUnlessPaidInPoints(cost, kLackOfPoints)) return;
    // The cost is copied, so what is charged is what was checked before the question. The window
    // and the model are held by reference and must last until the answer; the way belongs to a
    // constant table.
    w.Ask(String(way.question), SubForm::kYes, [&w, &model, &way, cost] {
        AppData::SubPoint(cost);
        model.StartImprove(way.type);
        TellBegun(u"<0> <1>の改良を開始します", model.model_ + u"\t" + model.name_);
        w.Close(1);
    });
}

void Update(SubForm& w, State& state) {
    TurnWithArrows(w.page_, state.models.Length());
    // Pages can still be turned while a model is being improved, but its rows can be neither moved
    // through nor chosen.
    if (AirplaneData* model = Shown(w, state); model && !model->IsImproving()) {
        // Both rows fit at once, so the number of entries and the number in sight are equal.
        w.ScrollControl(kWays.size(), kWays.size());
        if (const Way* way = Chosen(w, kWays); way && Repeats(Canvas::KEY_SELECT))
            return Propose(w, *model, *way);
    }
    if (Soft::MODORU) w.Close();
}

// ---- Drawing

void DrawPortrait(Graphics& g, const Rect& area, const AirplaneData& model) {
    constexpr int32_t kWidth = 80, kHeight = 62, kFrame = 3, kSky = Graphics::GetColorOfRGB(0, 128, 255);
    // Three filled rectangles, each 1 further in, make a black, white and black frame: 80 by 62,
    // 78 by 60, then 76 by 58. The sky of 74 by 56 covers the rest.
    for (int32_t ring = 0; ring < kFrame; ring++)
        g.FillRect(area.X + ring, area.Y + ring, kWidth - 2 * ring, kHeight - 2 * ring,
                   ring == 1 ? Graphics::WHITE : Graphics::BLACK);
    const Rect sky(area.X + kFrame, area.Y + kFrame, kWidth - 2 * kFrame, kHeight - 2 * kFrame);
    ui::GUtil::FillGradientRect(g, sky.X, sky.Y, sky.Width, sky.Height, Graphics::WHITE, Graphics::WHITE,
                                kSky, kSky);
    const auto inside = pushed::Clip(g, sky.X, sky.Y, sky.Width, sky.Height);
    // A balloon stands 10 lower than an aeroplane, which gives it 49 above its base inside the sky
    // where the others have 39.
    const int32_t y = area.Y + (travel::IsBalloon(model) ? 52 : 42);
    // The shrinking has to be in force before the aircraft is drawn, and ends with the function.
    const auto fitted = travel::ShrinkToFit(g, model, y - sky.Y, sky.Width / 2);
    travel::DrawAircraft(g, model, model.GetColor(), sky.Center().X, y, travel::Shadow::Without);
}

void DrawFigures(Graphics& g, const Rect& area, const AirplaneData& model) {
    constexpr int32_t kStep = 16;
    // The values below are placed by line number, so a caption that moves has to take its value
    // along.
    const std::array<String, 4> captions{u"航続距離", u"燃費", u"座席数", u"快適性"};
    const int32_t x = area.X + 145, y = area.Y + 2;
    for (int32_t line = 0; line < std::ssize(captions); line++)
        DrawFitted(g, captions[line], area.X + 90, y + line * kStep, 50, kFromLeft, kHeadingBlue);
    R::Com::NumColor()->DrawAnchor(g, x, y - 1, model.distance_, kFromLeft);
    R::Com::RankGrade()->DrawAnchor(g, x, y + kStep - 1, model.GetFuleCostRank(), kFromLeft);
    DrawFitted(g, model.GetCapacityText(), x, y + 2 * kStep, 44, kFromLeft, kInk);
    g.DrawString(String::Of(model.GetService()), x, y + 3 * kStep, kFromLeft, kInk);
}

void DrawWay(const SubForm& w, Graphics& g, const Rect& area, const AirplaneData& model, int32_t index) {
    const Way& way = kWays[index];
    // The rows lie at 80 and 100 below the top of the area, and the cost is read through the
    // entry's method pointer.
    const int32_t y = area.Y + 80 + 20 * index, cost = (model.*way.cost)();
    const bool isChosen = index == w.select_;
    if (isChosen) g.FillRect(area.X - 1, y, 63, 16, Window::SelectBackColor());
    DrawFitted(g, String(way.name), area.X + 1, y + 3, 60, kFromLeft, kHeadingBlue);
    AppDraw::DrawTuneGauge(g, area.X + 65, area.Right() - 45, y + 3, model.*way.level, model.*way.most,
                           isChosen);
    if (cost > 0) ui::GUtil::DrawNumPointCost(g, cost, area.Right(), y + 4, kFromRight, true);
    if (isChosen) R::Com::FingerR()->Draw(g, area.X - 8, y + 8);
    // The touch area spans the full row, price included, and carries the index with the flag for a
    // selection.
    GameView::AddTouch(&g, GameView::ID_DLGSEL, area.X - 1, y, area.Width + 2, 16,
                       GameView::VALUE_SELECT | index);
}

void DrawProgress(Graphics& g, const Rect& area, const AirplaneData& model) {
    const int32_t y = area.Y + 93, done = model.improveProgress_, time = model.GetImproveTime();
    // Sensible only while an improvement runs, since improveType_ picks the entry. A type outside
    // the table makes at() throw.
    DrawFitted(g, String(kWays.at(static_cast<size_t>(model.improveType_)).underWay), area.X, y, 76,
               kFromLeft, kHeadingBlue);
    AppDraw::DrawBuildGauge(g, area.X + 80, y - 2, done, time, 0, area.Width - 110);
    g.DrawString(String::Of(Percent(done, time)) + u"%", area.Right(), y, kFromRight, kInk);
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    const WindowInfo window =
        Window::Draw2(&g, u"飛行機の改良", {.page = w.page_, .pages = state.models.Length()});
    const AirplaneData* model = Shown(w, state);
    // The window and its page marks are already drawn, so a player without aircraft sees an empty
    // frame.
    if (!model) return;
    const Rect& area = window.Area;
    const int32_t top = window.Header.Y;
    DrawFitted(g, model->model_ + u" " + SubForm::LT(model->name_), area.X, top, 105, kFromLeft, kInk);
    DrawFitted(g, u"改良率", area.Right() - 30, top, 44, kFromRight, kHeadingBlue);
    g.DrawString(String::Of(model->GetImproveRatio()) + u"%", area.Right(), top, kFromRight, kInk);
    if (model->IsImproving()) {
        DrawFootnote(g, window, u"改良作業を実施中です");
    } else if (const Way* way = Chosen(w, kWays)) {
        DrawFootnote(g, window, String(way->benefit));
    }
    DrawPortrait(g, area, *model);
    const auto small = pushed::FontSize(g, kRowFont);
    DrawFigures(g, area, *model);
    DrawRule(g, window, area.Y + 72, 5);
    // The progress takes the place of the two ways, matching Update, which takes no choice then.
    if (model->IsImproving()) return DrawProgress(g, area, *model);
    for (int32_t index = 0; index < std::ssize(kWays); index++)
        DrawWay(w, g, area, *model, index);
}

}  // namespace

extern constexpr WindowKind kWindow{
    .prepare = WithState<Prepare>, .update = WithState<Update>, .draw = WithState<Draw>};

}  // namespace tarnwick::form::improvement
