// The regular flight number page_: its destination, and a row for each of its aircraft (select_). Every edit
// changes the plan itself at once. object_ is a copy from before, which every way out but the result 1 puts
// back.
#include "game/component/MenuComponent.h"
#include "game/form/windows/flights/Plans.h"
#include "game/form/windows/shared/Answers.h"
#include "game/ui/AppDraw.h"
#include "game/ui/TouchGuide.h"

namespace tarnwick::form::plan_editor {
namespace {

using namespace travel;
using plans::Plan;
using velto::teskel::surface::TouchOption;

constexpr int32_t kDestination = 0, kAircraft = 1, kDone = 2, kPanes = 3;  // focus_
constexpr int32_t kDecided = 1;

// Lives for as long as the window is open. edits counts calls that changed the plan, even if a
// later one undid an earlier one, and Commit reads it to see whether there is anything to decide.
struct State {
    int32_t edits = 0;
    int32_t mostRows = 0;  // so that the window doesn't shrink under the player's finger
};

// A reference to the entry in plans_, not a copy, so that Finish can replace the whole plan. page_
// must be a valid index there; OpenEditor in the plan list takes it from index_.
Ref<Plan>& Edited(const SubForm& w) {
    return w.apdat_->flightSchedule_->plans_.at(w.page_);
}
Ref<Plan> Before(const SubForm& w) {
    return As<Plan>(w.object_);
}

// While the plan has room for another aircraft, the last row is free.
int32_t Rows(const SubForm& w) {
    // An empty plan has 1 row and a plan with one aircraft has 2, but a full plan gets no further
    // row, so the last row isn't always free.
    return std::min<int32_t>(Edited(w)->planes_.size() + 1, Plan::GetAirplaneMax());
}

Ref<Airplane> ChosenAircraft(const SubForm& w) {
    // On the free row there is no entry, and the result is null. The Ref is returned by value, so
    // it stays valid when the list of aircraft changes afterwards.
    const Ref<Airplane>* plane = Chosen(w, Edited(w)->planes_);
    return plane ? *plane : nullptr;
}

void Prepare(SubForm& w) {
    w.focus_ = kAircraft;
    w.apdat_->touchGuide_()->Remove(ui::TouchGuide::ID_FLIGHT_PLAN);
}

// ---- Edits

// Takes some aircraft off the plan, and returns how many.
int32_t TakeOff(SubForm& w, State& state, const auto& test) {
    auto& planes = Edited(w)->planes_;
    // Must be read before the erase, while the rows to be lost still count. Draw only asks whether
    // it is still 0, so one removal keeps the window tall even when no aircraft is left.
    state.mostRows = std::max(state.mostRows, Rows(w));
    const auto count = std::erase_if(planes, test);
    // Keeps the cursor on an existing row. If it stood on row 2 and two of three aircraft went,
    // the size is 1 and the cursor moves to row 1, now the free one.
    w.select_ = std::min<int32_t>(w.select_, planes.size());
    // Counted even if no aircraft matched, because Reroute relies on this for a new destination
    // that all of the aircraft can reach.
    state.edits++;
    return count;
}

void EmptyRow(SubForm& w, State& state) {
    // The lambda holds its own Ref, taken before the erase starts. A pointer to the row would not
    // do, since erasing moves the later entries forward.
    TakeOff(w, state, [chosen = ChosenAircraft(w)](const Ref<Airplane>& plane) { return plane == chosen; });
}

void FillRow(SubForm& w, State& state, const Ref<Airplane>& plane) {
    auto& planes = Edited(w)->planes_;
    // An occupied row is overwritten in place, and the free row has no entry, so a new one is
    // appended. With two aircraft, row 1 replaces the second and row 2 adds a third. The list only
    // grows when row is null, so the pointer can't dangle.
    Ref<Airplane>* row = Chosen(w, planes);
    (row ? *row : planes.emplace_back()) = plane;
    state.edits++;
}

// A new destination can lie beyond the range of aircraft already on the plan. They are taken off
// here, and the player is told how many, but only if there were some.
void Reroute(SubForm& w, State& state, const CityData& city) {
    Edited(w)->toCity_ = city.id_;
    const int32_t lost =
        TakeOff(w, state, [&](const Ref<Airplane>& plane) { return !Reaches(*plane, city); });
    if (lost > 0) AppData::AbortDialog(w.LT(u"飛行機が<0>機解除されました", lost));
}

void ChooseDestination(SubForm& w, State& state) {
    const auto route = New<SubForm>(SubForm::TYPE_PLAN_ROUTE);
    route->city_ = CityData::Find(Edited(w)->toCity_);
    w.Push(route, [&w, &state](const auto& closed) {
        // This runs when the route window closes, so w and state must still be alive then. Neither
        // -1 nor the present destination counts as an edit, and no aircraft is lost.
        if (closed.result_ != -1 && closed.result_ != Edited(w)->toCity_)
            Reroute(w, state, CityData::Get(closed.result_));
    });
}

void ChooseAircraft(SubForm& w, State& state) {
    const auto& fleet = w.apdat_->airplanes_;
    const Ref<Airplane> current = ChosenAircraft(w);
    const auto choice = New<SubForm>(SubForm::TYPE_PLAN_AIRPLANE);
    std::vector<int32_t> offered;
    // An occupied row gets -1 as its first offer, before the aircraft. This also means that the
    // refusal below can only happen on the free row.
    if (current) offered.push_back(-1);
    for (int32_t i = 0; i < std::ssize(fleet); i++) {
        // Taken before the push, so it is the position that the current aircraft is about to get
        // in offered, not its index in the fleet. If fleet[0] is free, fleet[1] is on a plan and
        // fleet[2] is current, offered becomes -1, 0, 2 and select_ is 2.
        if (fleet[i] == current) choice->select_ = offered.size();
        // An aircraft that already has a flight plan is left out, so that it can't serve two. The
        // current one has a plan too, and needs the exception to stay in the list.
        if (!fleet[i]->sold_ && (fleet[i] == current || !fleet[i]->GetFlightPlan())) offered.push_back(i);
    }
    if (offered.empty()) return Refuse(w.LT(u"全ての飛行機が設定済みです"));

    // Get needs an existing city. The plan list keeps to this: it opens the editor only once
    // toCity_ is set.
    choice->city_ = &CityData::Get(Edited(w)->toCity_);
    choice->list1_ = Ints::Of(offered);
    w.Push(choice, [&w, &state](const auto& closed) {
        if (closed.result_ == kNothingChosen) EmptyRow(w, state);
        // The result is an index into airplanes_, not a position among the offered rows. Without
        // an entry at that index the plan stays as it is.
        if (const auto* plane = EntryAt(w.apdat_->airplanes_, closed.result_)) FillRow(w, state, *plane);
    });
}

// ---- The two ways out

void Commit(SubForm& w, State& state) {
    // Nothing to reschedule, but the result must still be kDecided: after BeginPlan the
    // destination is already in the plan, and Finish would take it out again.
    if (state.edits < 1) return w.Close(kDecided);
    const auto commit = [&w] {
        plans::DecideFlightPlan(*Edited(w), *Before(w));
        w.Close(kDecided);
    };
    if (!Edited(w)->planes_.empty()) return commit();
    w.Ask(u"飛行機が未設定ですが、\nこれで作成しますか？", SubForm::kYes, commit);
}

void Cancel(SubForm& w) {
    // Compares the contents rather than edits, so a change that was undone closes without a
    // question. Unlike in DecideFlightPlan, the order of the aircraft counts here. A new route
    // differs from its copy by the destination alone, so leaving it does ask.
    if (Edited(w)->toCity_ == Before(w)->toCity_ && Edited(w)->planes_ == Before(w)->planes_)
        return w.Close();
    w.Ask(u"編集内容をキャンセルします", SubForm::kNo, [&w] { w.Close(); });
}

void Finish(SubForm& w) {
    // Puts the earlier copy itself into plans_ rather than copying its fields. A Ref to the edited
    // plan that was kept elsewhere no longer belongs to the schedule after this.
    if (w.result_ != kDecided) Edited(w) = Before(w);
}

// Up and down move through the rows, and from the last one into the next pane.
void MoveCursor(SubForm& w) {
    const int32_t way = StepOf(Canvas::KEY_UP, Canvas::KEY_DOWN);
    const int32_t last = Rows(w) - 1, row = w.select_ + way;
    if (way == 0) return;
    if (w.focus_ == kAircraft && row >= 0 && row <= last) {
        w.select_ = row;
        return;
    }
    // Adding kPanes keeps the left side from going negative, as % would keep the sign. Up from
    // kDestination gives (0 + 3 - 1) % 3 = 2, which is kDone.
    w.focus_ = (w.focus_ + kPanes + way) % kPanes;
    // Coming from above the cursor enters at the first row, coming from below at the last, so that
    // holding one key passes through every row.
    if (w.focus_ == kAircraft) w.select_ = way > 0 ? 0 : last;
}

void Update(SubForm& w, State& state) {
    MoveCursor(w);
    if (Selects()) {
        if (w.focus_ == kDestination) return ChooseDestination(w, state);
        return w.focus_ == kAircraft ? ChooseAircraft(w, state) : Commit(w, state);
    }
    if (Soft::HAZUSU) return EmptyRow(w, state);
    if (Soft::CANCEL) Cancel(w);
}

// ---- Drawing

void DrawFriendship(Graphics& g, const CityData& city, int32_t y) {
    const auto small = pushed::Scale(g, 0.67f);
    R::Com::Friendship()->DrawAnchor(g, 100.55f, y - 1, 0, kFromRight);
    ui::AppDraw::DrawFriendshipGauge(g, 101.55f, y, 70, FriendshipPercent(city));
    if (city.friendship_ >= city.friendshipMax_) R::Com::Max()->DrawAnchor(g, 158, y, 0, kFromRight);
}

void DrawDestination(const SubForm& w, Graphics& g, int32_t top, const CityData& city) {
    constexpr int32_t kWidth = 90, kHeight = 42, kX = kMiddle - kWidth / 2;
    DrawCard(g, kX, top, kWidth + 1, kHeight + 1);
    {
        // The clip ends with this block. The finger and the badge are drawn after it because they
        // reach over the edge of the card and would be cut off.
        const auto corners = plans::ClipRound(g, kX + 3, top + 3, kWidth - 6, kHeight - 6, 3);
        plans::DrawLandscape(g, city, kX + 1, top + 1, kWidth - 2, kHeight - 2);
        {
            // Has its own block so that only the icon is doubled, not the gauge and the name that
            // follow.
            const auto large = pushed::Scale(g, 2);
            DrawCityIcon(g, city, kMiddle, top + 38, kStanding);
        }
        DrawFriendship(g, city, top + 6);
        g.FillRect(kX, top + 27, kWidth, 12, plans::kShade);
        g.SetColor(Graphics::WHITE);
        g.DrawTextBold(city.name_, kX + 5, top + 37, kWidth - 10, kHeadingBlue, kStanding);
    }
    GameView::AddTouch(&g, GameView::ID_DLGSEL, kX, top, kWidth, kHeight,
                       w.Tv(GameView::VALUE_FOCUS, kDestination),
                       TouchOption::Create(TouchOption::FLAG_TOUCH_F_RECT));
    if (w.focus_ == kDestination) R::Com::FingerR()->Draw(g, kX - 6, top + kHeight / 2);
    if (component::MenuComponent::IsNew(component::MenuComponent::ID_FLIGHT_PLAN))
        DrawNewBadge(g, kX - 1, top - 1);
}

void DrawAssigned(Graphics& g, const WindowInfo& window, int32_t top, const Ref<Airplane>& plane) {
    const int32_t left = window.Box.Right - 81, right = window.Box.Right - 11;
    DrawCaptionIn(g, u"搭乗率", left, top + 5, 46);
    g.DrawString(plans::LoadText({&plane, 1}), right, top + 5, kFromRight, kInk);
    DrawCaptionIn(g, u"売上", left, top + 18, 46);
    g.DrawString(plans::TakingsText({&plane, 1}), right, top + 18, kFromRight, kInk);
    // Stays in force until the end of the function, so the miniature has to come last; the
    // captions and figures lie outside this area.
    const auto clip = pushed::Clip(g, window.Box.Left + 8, top + 2, 44, 27);
    DrawMiniature(g, *plane, window.Box.Left + 31, top + 21, 0.5f, Shadow::With);
}

void DrawRow(const SubForm& w, Graphics& g, const WindowInfo& window, int32_t row) {
    const int32_t top = window.Box.Top + 6 + 34 * row, x = window.Box.Left + 56;
    const bool isChosen = w.focus_ == kAircraft && w.select_ == row;
    const Ref<Airplane>* plane = EntryAt(Edited(w)->planes_, row);
    DrawCard(g, window.Box.Left + 6, top, window.Box.Width() - 11, 32);
    if (plane) DrawAssigned(g, window, top, *plane);

    const String name = plane ? (*plane)->GetName() : w.LT(u"飛行機を追加する");
    // With an aircraft, the name must end before the figures, which begin 81 from the right edge;
    // 84 leaves a gap of 3. The free row has no figures and can use nearly the full width.
    const int32_t room = window.Box.Right - (plane ? 84 : 11) - x;
    if (isChosen) g.FillRect(x - 1, top + 10, g.TextWidth(name, room) + 2, 11, Window::SelectBackColor());
    g.SetColor(isChosen ? Window::SelectTextColor() : kInk);
    g.DrawText(name, x, top + 11, room, 0);
    if (isChosen) R::Com::FingerR()->Draw(g, x - 8, top + 15);
    // A touch sets both select_ and focus_. With the row alone, a tap while another pane has the
    // focus would not bring the cursor to the aircraft.
    GameView::AddTouch(&g, GameView::ID_DLGSEL, window.Box.Left + 6, top, window.Box.Width() - 12, 31,
                       w.Tv(GameView::VALUE_SELECT, row),
                       TouchOption::Create(TouchOption::FLAG_TOUCH_LIGHT)
                           ->ExtendValues(w.Tv(GameView::VALUE_FOCUS, kAircraft)));
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    const Plan& plan = *Edited(w);
    const bool isTall = !plan.planes_.empty() || state.mostRows != 0;
    const WindowInfo window =
        Window::Draw2(&g, w.LT(u"<0>のプラン", plan.GetName()), {.taller = isTall ? 7 : -27, .header = 30});
    {
        const auto tiny = pushed::FontSize(g, 9);
        if (const CityData* city = CityData::Find(plan.toCity_))
            DrawDestination(w, g, window.Header.Y - 32, *city);
        for (int32_t row = 0; row < Rows(w); row++)
            DrawRow(w, g, window, row);
    }
    window.DrawCommand(w.LT(w.Jp() ? String(u"完了") : u"完了_"), kMiddle, window.Footer.Y, 10,
                       w.focus_ == kDone, true, w.Tv(GameView::VALUE_FOCUS, kDone),
                       TouchOption::Create(TouchOption::FLAG_TOUCH_F_RECT));
}

void ChooseSoftKeys(const SubForm& w, SoftKeys keys) {
    if (w.focus_ == kAircraft && ChosenAircraft(w)) keys.left = Soft::HAZUSU.Id;
}

}  // namespace

// Without extern, a constexpr variable at namespace scope has internal linkage and could not be
// referred to from another source file.
extern constexpr WindowKind kWindow{.prepare = Prepare,
                                    .update = WithState<Update>,
                                    .draw = WithState<Draw>,
                                    .finish = Finish,
                                    .softKeys = ChooseSoftKeys};

}  // namespace tarnwick::form::plan_editor
