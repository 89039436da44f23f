// The two regular flights side by side, as cards; select_ is one of them. An empty one asks for its
// destination before it is edited.
#include "base/teskel/ui/text/Balloon.h"
#include "framework/util/VfUtil.h"
#include "game/data/story/EventData.h"
#include "game/form/windows/flights/Plans.h"
#include "game/form/windows/shared/Answers.h"
#include "game/ui/AppDraw.h"
#include "game/ui/Fukidashi.h"
#include "game/ui/TouchGuide.h"

namespace tarnwick::form::plan_list {
namespace {

using namespace travel;
using data::EventData;
using plans::Plan;
using velto::framework::util::VfUtil;
using velto::teskel::type::Rect;

// Gives the list itself, not a copy, so Prepare and BeginPlan change the schedule directly.
std::vector<Ref<Plan>>& Plans(const SubForm& w) {
    return w.apdat_->flightSchedule_->plans_;
}

void Prepare(SubForm& w) {
    w.apdat_->touchGuide_()->Remove(ui::TouchGuide::ID_FLIGHT_PLAN);
    // Has to happen before the first drawing, since DrawFleet and the sums in Plans.cpp
    // dereference each entry without a test.
    for (const Ref<Plan>& plan : Plans(w))
        std::erase(plan->planes_, nullptr);  // aircraft that a save could not find again
}

// before must be a separate copy, never the plan in plans_ itself. Otherwise the editor would
// compare the plan with itself and could neither notice nor take back a change.
void OpenEditor(SubForm& w, const Ref<Plan>& before) {
    const auto editor = New<SubForm>(SubForm::TYPE_FLIGHT_SCHEDULE);
    editor->page_ = before->index_;
    editor->object_ = before;
    w.Push(editor);
}

void BeginPlan(SubForm& w, const Ref<Plan>& plan) {
    AppData::ExecEvent(EventData::ID_PLAN_ROUTE_SELECT, plan->GetName());
    // plan is captured by value because the parameter is only a reference to the caller's Ref,
    // while this runs when the route window closes. If no route was chosen, the plan is left
    // untouched.
    w.Push(New<SubForm>(SubForm::TYPE_PLAN_ROUTE), [&w, plan](const auto& route) {
        if (route.result_ == -1) return;
        // Copied before the destination is written, so it still has toCity_ -1. Cancelling in the
        // editor therefore brings back an empty plan, not one with a city and no aircraft.
        const Ref<Plan> empty = plan->Clone();
        AppData::ExecEvent(EventData::ID_PLAN_PLANE_SELECT, CityData::Get(route.result_).name_);
        plan->toCity_ = route.result_;
        // The new route starts without aircraft, whatever the plan still held; the copy above
        // keeps the old list.
        plan->planes_.clear();
        OpenEditor(w, empty);
    });
}

void Update(SubForm& w) {
    TurnWithArrows(w.select_, game::FlightSchedule::GetPlanMax());
    // -1 marks a plan without a destination, which can't go to the editor yet because choosing an
    // aircraft there needs a city. An existing plan is cloned at this moment, before any edit.
    if (const Ref<Plan>* plan = Chosen(w, Plans(w)); plan && Selects())
        return (*plan)->toCity_ == -1 ? BeginPlan(w, *plan) : OpenEditor(w, (*plan)->Clone());
    if (!Soft::MODORU) return;
    // Done on leaving, when the destinations are settled, and for both plans, whichever is
    // selected.
    for (const Ref<Plan>& plan : Plans(w))
        AdviseSecurityCheck(CityData::Find(plan->toCity_));
    w.Close();
}

void DrawBlank(Graphics& g, const Rect& card) {
    constexpr int32_t kPlusSign = 11;
    const int32_t x = card.X + card.Width / 2, y = card.Y + card.Height / 2;
    g.DrawString(SubForm::LT(u"追加する"), x, y + 10, kAround, kInk);
    // Set only after the caption has been drawn, which would otherwise be enlarged, too.
    const auto large = pushed::Scale(g, 2);
    R::Com::Num18()->DrawAnchor(g, x, y - 6, kPlusSign, kCentred);
}

void DrawDestination(Graphics& g, const Rect& card, const CityData& city) {
    constexpr int32_t kIcon = 17, kNameWidth = 62;
    plans::DrawLandscape(g, city, card.X + 3, card.Y + 16, card.Width - 6, 20);
    g.FillRect(card.X + 3, card.Y + 21, card.Width - 6, 15, plans::kShade);
    {
        const auto large = pushed::FontSize(g, 12);
        // Centres the icon and the name as one group. On a card 120 wide, a name of 40 gives (120
        // - 40 - 17) / 2 = 31 from the left. A name of 80 counts as 62, the width it is drawn in,
        // and gives 20.
        const int32_t x = card.X + (card.Width - std::min(g.StringWidth(city.name_), kNameWidth) - kIcon) / 2;
        DrawCityIcon(g, city, x, card.Y + 22);
        g.SetColor(Graphics::WHITE);
        g.DrawTextBold(city.name_, x + kIcon, card.Y + 22, kNameWidth, kHeadingBlue, 0);
    }
    const int32_t right = card.Right() - 6, y = card.Y + 43;
    const int32_t gauge = SubForm::Jp() ? 43 : 30;  // the caption is longer in other languages
    // The caption gets what the gauge leaves, less a gap of 2. If the card's right edge is 120
    // from its left, that is 63 with the gauge of 43 and 76 with the one of 30.
    DrawCaptionIn(g, u"友好度", card.X + 6, y, right - gauge - 2 - (card.X + 6));
    ui::AppDraw::DrawFriendshipGauge(g, right - gauge, y - 0.5f, gauge, FriendshipPercent(city));
    if (city.friendship_ >= city.friendshipMax_) R::Com::Max()->DrawAnchor(g, right, y + 1, 0, kFromRight);
}

// The aircraft stand side by side, from the right.
void DrawFleet(const SubForm& w, Graphics& g, const Rect& card, const Plan& plan) {
    constexpr int32_t kPlaces = Plan::GetAirplaneMax();
    DrawCaption(g, u"就航中の旅客機", card.X + 6, card.Y + 59);
    // The limit keeps the column kPlaces - 1 - i from going negative. The first aircraft takes the
    // last column, and the one at kPlaces - 1 takes column 0.
    for (int32_t i = 0; i < std::min<int32_t>(plan.planes_.size(), kPlaces); i++) {
        const auto place =
            VfUtil::GetDivisionArea(card.X + 6, card.Right() - 5, 1, kPlaces - 1 - i, kPlaces, true);
        // Renewed for each aircraft, so that a wide miniature can't run into its neighbour's
        // column.
        const auto clip = pushed::Clip(g, place.Left, card.Y + 70, place.Right - place.Left, 19);
        DrawMiniature(g, *plan.planes_[i], place.Center(), card.Y + 82, 0.3f, Shadow::With);
    }
    // A plan with a destination may have no aircraft, since the editor lets the player confirm
    // that. The counter runs from 0 to 59 and starts again.
    if (plan.planes_.empty())
        ui::Fukidashi::Show(g, card.X + card.Width / 2 + 10, card.Y + 88, 0, w.LT(u"未設定"),
                            velto::teskel::ui::Balloon::Red,
                            velto::framework::world::objects::BalloonStyle::Shake, w.loopCounter_ % 60);
}

void DrawFigures(Graphics& g, const Rect& card, const Plan& plan, int32_t ink) {
    DrawCaption(g, u"売上", card.X + 6, card.Y + 91);
    g.DrawString(plans::TakingsText(plan.planes_), card.Right() - 6, card.Y + 91, kFromRight, ink);
    DrawCaption(g, u"搭乗率", card.X + 6, card.Y + 107);
    g.DrawString(plans::LoadText(plan.planes_), card.Right() - 6, card.Y + 107, kFromRight, ink);
}

void DrawPlan(const SubForm& w, Graphics& g, const Rect& card, const Plan& plan) {
    constexpr int32_t kPaper = Graphics::GetColorOfRGB(250, 250, 250);
    const bool isChosen = plan.index_ == w.select_;
    DrawCard(g, card.X, card.Y, card.Width + 1, card.Height + 1);
    {
        // Only the paper and the blue title bar need the round corners. The clip ends with the
        // block, and the finger later on may stick out to the left of the card.
        const auto corners = plans::ClipRound(g, card.X + 1, card.Y + 1, card.Width - 2, card.Height - 2, 5);
        g.FillRect(card.X + 1, card.Y + 1, card.Width - 2, card.Height - 2, kPaper);
        g.FillRect(card.X + 1, card.Y + 1, card.Width - 2, 13, kHeadingBlue);
    }
    g.DrawString(plan.GetName(), card.X + card.Width / 2, card.Y + 3, kAround, Graphics::WHITE);
    // Begins at 15, just below the title bar, which keeps its colour. It must be painted before
    // the contents, or it would cover them.
    if (isChosen)
        g.FillRect(card.X + 2, card.Y + 15, card.Width - 4, card.Height - 17, Window::SelectBackColor());

    if (const CityData* city = CityData::Find(plan.toCity_)) {
        DrawDestination(g, card, *city);
        DrawFleet(w, g, card, plan);
        DrawFigures(g, card, plan, isChosen ? Window::SelectTextColor() : kInk);
    } else {
        DrawBlank(g, card);
    }
    if (isChosen) R::Com::FingerR()->Draw(g, card.X - 2, card.Y + card.Height / 2 - 10);
    GameView::AddTouch(&g, GameView::ID_DLGSEL, card.X, card.Y, card.Width, card.Height,
                       w.Tv(GameView::VALUE_SELECT, plan.index_));
}

void Draw(const SubForm& w, Graphics& g) {
    const WindowInfo window = Window::Draw2(&g, w.LT(u"ﾌﾗｲﾄﾌﾟﾗﾝ"), {.taller = -16, .header = -1});
    DrawFootnote(g, window, w.LT(u"定期便AとBが毎月交互に実行されます"));
    const auto small = pushed::FontSize(g, kRowFont);
    for (const Ref<Plan>& plan : Plans(w)) {
        // The column comes from index_, not from the position in the loop, and DrawPlan compares
        // the same index_ with select_. Both need index_ to match the plan's place in plans_.
        const auto column = VfUtil::GetDivisionArea(window.Box.Left + 6, window.Box.Right - 6, 8,
                                                    plan->index_, game::FlightSchedule::GetPlanMax());
        DrawPlan(w, g,
                 {column.Left, window.Box.Top + 5, column.Right - column.Left, window.Box.Height() - 10},
                 *plan);
    }
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = Prepare, .update = Update, .draw = Draw};

}  // namespace tarnwick::form::plan_list
