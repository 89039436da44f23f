// The second step to a fair (fair_): for whom it is meant. Up to three customers are chosen from list1_,
// which the sort menu brings into another order. focus_ is on the list, or on the command below it.
#include <algorithm>

#include "base/teskel/ui/input/Joystick.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/data/story/FairData.h"
#include "game/form/windows/customers/Roster.h"
#include "game/form/windows/shared/Answers.h"
#include "game/form/windows/shared/Lines.h"
#include "game/ui/AppDraw.h"

namespace tarnwick::form::fair_customer {
namespace {

using data::Character;
using data::EventData;
using roster::kRows;
using velto::teskel::surface::TouchOption;
using velto::teskel::ui::Joystick;

constexpr int32_t kOnList = 0, kOnCommand = 1;  // focus_
// Plan.cpp receives this value in list1_ and removes it as -1, so the two must stay the same.
constexpr int32_t kEmpty = -1;

// Three fixed places that hold character ids, not rows, so the choice survives a new order of the
// list. A place emptied in the middle stays empty until the next invitation fills it.
struct State {
    std::array<int32_t, 3> guests{kEmpty, kEmpty, kEmpty};
};

bool IsInvited(const State& state, const Character& chara) {
    return std::ranges::count(state.guests, chara.id_) > 0;
}

bool InvitesNobody(const State& state) {
    return std::ranges::count(state.guests, kEmpty) == std::ssize(state.guests);
}

void Prepare(SubForm& w) {
    w.list1_ = roster::MakeFairCustomerList(true);
    w.select_ = 1;
    // This has to be asked before an event is run: the _F event is taken as long as it has not
    // happened yet, the other one afterwards.
    const bool isFirst = !AppData::CheckAlreadyEvent(EventData::ID_FAIR_CUSTOMER_SELECT_F);
    AppData::ExecEvent(isFirst ? EventData::ID_FAIR_CUSTOMER_SELECT_F : EventData::ID_FAIR_CUSTOMER_SELECT,
                       w.fair_->name_);
    w.SetJoystickKeycode(SubForm::JOYIDX_B, 0);  // B takes invitations back before it closes the window
}

// If three are chosen already, the new one replaces the third.
void Toggle(State& state, const Character& chara) {
    auto& guests = state.guests;
    // The test comes first, so an id never stands in two places, and the find in this branch
    // always meets it.
    if (IsInvited(state, chara)) {
        *std::ranges::find(guests, chara.id_) = kEmpty;
    } else {
        *std::find(guests.begin(), guests.end() - 1, kEmpty) = chara.id_;
    }
}

void TakeBackLast(SubForm& w, State& state) {
    // With nobody invited the search below would find nothing to point at, so this case leaves
    // first and closes the window. Otherwise the rightmost taken place is emptied, which need not
    // be the latest invitation: a guest may have filled an earlier gap.
    if (InvitesNobody(state)) return w.Close();
    *std::find_if(state.guests.rbegin(), state.guests.rend(), [](int32_t id) { return id != kEmpty; }) =
        kEmpty;
}

void Decide(SubForm& w, State& state) {
    // At least one guest is required. Nothing is pushed on refusal, so the player stays in this
    // window with the choice unchanged.
    if (InvitesNobody(state)) return Refuse(w, SubForm::LT(u"最低１人は設定してください"));
    const auto plan = New<SubForm>(SubForm::TYPE_FAIR_PLAN);
    plan->quest_ = w.quest_;
    plan->fair_ = w.fair_;
    // The empty places go along as well, so the plan shows three cards with the guests in the
    // places they have here.
    plan->list1_ = Ints::Of(state.guests);
    PushAndPassOn(w, plan);
}

void OpenSortMenu(SubForm& w) {
    const auto menu = New<SubForm>(SubForm::TYPE_SORT_MENU);
    // The menu gets this window itself, since it is this window's list that it reorders.
    menu->sort_ = RefTo(&w);
    w.Push(menu);
}

// Left and right change between the list and the command below it.
void MoveFocus(SubForm& w) {
    TurnWithArrows(w.focus_, 2);
    // On the list, up and down belong to the cursor. On the command there is nothing to move
    // through, so either of them leads back to the list.
    if (w.focus_ == kOnList) return roster::MoveCursor(w, w.list1_);
    if (Repeats(Canvas::KEY_UP) || Repeats(Canvas::KEY_DOWN)) w.focus_ = kOnList;
}

void Update(SubForm& w, State& state) {
    // The focus moves first, so a select press in the same frame acts on the new focus.
    MoveFocus(w);
    if (Selects()) {
        if (w.focus_ == kOnCommand) return Decide(w, state);
        // The chosen row can yield no character, as the list also holds headings; the press then
        // has no effect.
        if (const Character* chara = roster::ChosenCharacter(w, w.list1_)) Toggle(state, *chara);
    } else if (Joystick::CheckKeyPulse(Joystick::Buttons::B)) {
        TakeBackLast(w, state);
    } else if (Soft::MODORU) {
        w.Close();
    } else if (Soft::SORT) {
        OpenSortMenu(w);
    } else if (Soft::KETTEI || Joystick::CheckKeyPulse(Joystick::Buttons::X)) {
        Decide(w, state);
    }
}

void DrawHeader(const SubForm& w, const State& state, Graphics& g, const WindowInfo& window) {
    const int32_t y = window.Header.Y;
    // Three icons at a distance of 18 take 54, which leaves 2 to the edge of the box.
    int32_t x = window.Box.Right - 56;
    ui::AppDraw::DrawIcon(g, window.Box.Left + 2, y - 2, data::ChipModel::Get(w.fair_->facility_));
    g.SetColor(kHeadingBlue);
    // The name starts at 22 and its width takes off 24, so it ends 2 before the first icon however
    // wide the box is.
    g.DrawText(w.fair_->name_, window.Box.Left + 22, y, x - window.Box.Left - 24, Graphics::ANCHOR_DEFAULT);
    for (const int32_t id : state.guests) {
        // The background is drawn for an empty place too, which shows how many guests may still be
        // invited.
        R::Com::IconBg()->Draw(g, x, y - 3, 0, -1);
        // The figure is cut to the 16 by 16 inside the icon's border. The clip ends with each
        // round, before the next background is drawn.
        const auto inside = pushed::Clip(g, x + 1, y - 2, 16, 16);
        if (id != kEmpty) ui::AppDraw::DrawChara(g, x + 9, y + 14, R::Body::BUSTUP, 0, Character::Get(id));
        x += 18;
    }
}

// Shared by the heading and the rows, so that the word stands above its icons.
constexpr int32_t kInterestColumn = 82;  // from the right

void DrawHeading(Graphics& g, const WindowInfo& window, const Row& row, int32_t heading) {
    roster::DrawHeading(g, window, row, heading);
    g.DrawString(u"興味", window.Box.Right - kInterestColumn, row.y + 2, kAround);
    g.DrawString(u"ファン", window.Box.Right - 15, row.y + 2, kFromRight);
}

void DrawCustomer(const SubForm& w, const State& state, Graphics& g, const WindowInfo& window, const Row& row,
                  Character& chara) {
    constexpr int32_t kBored = 1, kKeen = 2;
    const bool isInvited = IsInvited(state, chara);
    // The row's touch area carries the focus value of the list, as the command's carries that of
    // the command.
    BeginRow(g, window, kRows, row, TouchOption::Create()->ExtendValues(GameView::VALUE_FOCUS | kOnList));
    // The tint goes over the row's background but under the text and icons, so it must stay
    // between these calls.
    if (isInvited)
        g.FillRect(window.Box.Left + kRows.left, row.y, window.Box.Width() - kRows.left - kRows.right,
                   kRows.height, Graphics::GetColorOfRGB(200, 255, 240, 200));
    // An invitation decides the colour before the cursor does: an invited guest is blue even on
    // the chosen row.
    roster::DrawCustomer(g, window, row, chara, isInvited ? Graphics::BLUE : row.isChosen ? row.ink : kInk);
    if (const int32_t interest = w.fair_->GetCharaAffinity(chara.id_); interest != 0) {
        // The smaller scale is confined to this block, so the fans are drawn at full size. An
        // interest of 0 draws no icon.
        const auto small = pushed::Scale(g, 0.71f);
        R::Com::Compati()->DrawAnchor(g, window.Box.Right - kInterestColumn, row.y + 1,
                                      interest > 0 ? kKeen : kBored, kAround);
    }
    roster::DrawFans(g, chara, window.Area.Right() - 35, row.y + 1, 35);
    if (isInvited) R::Com::Check()->Draw(g, window.Box.Left + 2, row.y + 2, 0, -1);
    DrawFinger(w, g, window, kRows, row);
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    const WindowInfo window = Window::Draw2(&g, u"フェアのターゲット客");
    SubForm::DrawScroll(g, window, w.list1_.Length(), kRows.rows, 0, GameView::VALUE_SELECT);
    DrawHeader(w, state, g, window);
    const bool isOnCommand = w.focus_ == kOnCommand;
    // The touch area is added before that of the last row, because the row's margin covers the upper half of
    // the word.
    const auto option = TouchOption::Create(TouchOption::FLAG_TOUCH_F_RECT | TouchOption::FLAG_MAX_PRIORITY)
                            ->Margin(20, 20, 0, 20);
    g.SetColor(Graphics::BLACK);
    window.DrawCommand(u"決定", window.Footer.X, window.Footer.Y, 10, isOnCommand, isOnCommand,
                       GameView::VALUE_FOCUS | kOnCommand,
                       option->Button(static_cast<int32_t>(Joystick::Buttons::X), 0, 0, 0, 67));

    // Set after the command has been drawn, so it applies to the rows alone.
    const auto font = pushed::FontSize(g, kRowFont);
    // The row is copied because its isChosen is changed below: while the command has the focus, no
    // row may look chosen as well.
    for (Row row : RowsInSight(w, window, kRows, w.list1_.Length())) {
        const int32_t entry = w.list1_[row.index];
        row.isChosen = row.isChosen && !isOnCommand;
        // An entry is either a heading or a character's id, and must be tested before it is looked
        // up as a character.
        if (roster::IsHeading(entry)) {
            DrawHeading(g, window, row, entry);
        } else {
            DrawCustomer(w, state, g, window, row, Character::Get(entry));
        }
    }
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = Prepare, .update = WithState<Update>, .draw = WithState<Draw>};

}  // namespace tarnwick::form::fair_customer
