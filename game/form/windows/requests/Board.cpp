// The notice board: a card for each request that is open, those that are running first, then the
// newest. It has no frame, and lies over the whole blurred airport.
#include <algorithm>

#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/util/time/TimeUtil.h"
#include "framework/component/WorldComponent.h"
#include "game/S.h"
#include "game/data/people/Character.h"
#include "game/data/story/QuestData.h"
#include "game/form/windows/requests/Marks.h"
#include "game/form/windows/shared/Answers.h"
#include "game/form/windows/shared/Lines.h"
#include "game/form/windows/shared/Rows.h"
#include "game/surface/GamePad.h"
#include "game/ui/AppDraw.h"
#include "game/ui/BodySet.h"
#include "game/ui/TouchGuide.h"

namespace tarnwick::form::request_board {
namespace {

using data::QuestData;
using velto::teskel::graph::Graph;
using velto::teskel::surface::TouchOption;
using velto::teskel::type::Rect;

// kSlideFrames also holds back input: Update opens no card, and DrawCards shows no finger, until
// the slide is over.
constexpr int32_t kSlideFrames = 6, kGap = 5;

struct Layout {
    Rect first;  // card
    // How many cards are visible at once. Scrolling, drawing and the scroll bar all have to use
    // this same number.
    int32_t rows;
    int32_t scrollBar;  // its x

    int32_t Step() const { return first.Height + kGap; }
};

struct State {
    Ints requests;  // the cards
};

// The cards fill the lower three quarters of the view.
Layout LayOut(const SubForm& w) {
    const Rect card = R::Game::QuestBox()->GetBRect();
    const int32_t width = w.view_->GetGameWidth(), height = w.view_->GetGameHeight();
    const int32_t step = card.Height + kGap, room = height - height / 4;
    // More than three rows are rounded down, fewer to the nearest number, and there is always at
    // least one. With a step of 55, a height of 320 gives room 240 and 4 rows. A height of 200
    // gives room 150, which would hold only 2, but (150 + 27) / 55 makes it 3, so the cards then
    // reach a little above the three quarters.
    const int32_t rows = std::max(room / step > 3 ? room / step : (room + step / 2) / step, 1);
    const bool isWide = w.pad_->IsOverlapStyle();
    const int32_t left = isWide ? (width - card.Width) / 2 : 10;
    // The rows are counted up from the bottom edge: height 320 with 4 steps of 55 puts the first
    // card at 100. The last one ends kGap above the edge.
    return {{left, height - step * rows, card.Width, card.Height},
            rows,
            isWide ? left + card.Width + 20 : width - 8};
}

void Prepare(SubForm& w, State& state) {
    std::vector<int32_t> open;
    for (const QuestData& quest : QuestData::data())
        if (quest.state_ == QuestData::STATE_FINDED || quest.state_ == QuestData::STATE_CHALLENGE)
            open.push_back(quest.id_);
    // False sorts before true, so running requests lead, and the negated time puts later ones
    // first. Times are compared in whole thousands: 5200 and 5900 both give -5 and keep the order
    // of the data, while 7000 gives -7 and comes before them.
    std::ranges::stable_sort(open, {}, [](int32_t id) {
        const QuestData& quest = QuestData::Get(id);
        return std::pair(quest.state_ != QuestData::STATE_CHALLENGE, -(quest.findedTime_ / 1000));
    });
    state.requests = Array<int32_t>::Of(open);
    w.apdat_->touchGuide_()->Remove(ui::TouchGuide::ID_QUEST);
    // Finish has to take this back, or the airport would stay blurred after the board has closed.
    w.apdat_->world_->SetBlur(true);
}

// A fair that is still to be chosen gets its own question. Any other request opens in a window
// that receives the whole list and the current index.
void Open(SubForm& w, State& state, QuestData& quest) {
    if (requests::PlansFair(quest)) return PushAndPassOn(w, requests::MakeFairChoice(quest));
    const auto request = New<SubForm>(SubForm::TYPE_QUEST);
    request->list1_ = state.requests;
    request->page_ = w.select_;
    // The callback holds w by reference, so the board must outlive the window it pushes. A result
    // other than -1 closes the board as well; otherwise the selection moves to the page that was
    // shown last.
    w.Push(request, [&w](auto& closed) {
        if (closed.result_ != -1) return w.Close();
        w.select_ = static_cast<SubForm&>(closed).page_;
    });
}

void Update(SubForm& w, State& state) {
    w.ScrollControl(state.requests.Length(), LayOut(w).rows);
    // A card chosen during the slide is ignored, but going back works from the first update.
    if (const int32_t* id = Chosen(w, state.requests); Selects() && id && w.loopCounter_ > kSlideFrames) {
        Open(w, state, QuestData::Get(*id));
    } else if (Soft::MODORU) {
        w.Close();
    }
}

// ---- A card

constexpr int32_t kTextLeft = 46;

// Returns the width that it takes.
int32_t DrawPostPeriod(Graphics& g, const QuestData& quest, const Rect& card, bool isFulfilled) {
    // There is no time to show for -1, nor for 0 once the request is running. The width 0 leaves
    // the condition its full line.
    if (quest.postPeriod_ == -1 || (quest.postPeriod_ == 0 && quest.state_ == QuestData::STATE_CHALLENGE))
        return 0;
    const String left =
        velto::teskel::util::TimeUtil::GetTimeTextUnit(quest.postPeriod_, false, 1, false, u' ');
    const auto font = pushed::FontSize(g, 9);
    g.SetColor(96, 96, 128);
    // DrawFulfilled puts its mark in this same corner, so the word gives way to it.
    if (!isFulfilled) g.DrawString(u"あと", card.Right() - 10, card.Y + 9, kFromRight);
    g.DrawString(left, card.Right() - 10, card.Y + 25, kFromRight);
    // Measured while the small font is still set. The extra 4 keep the condition text off the
    // time.
    return g.StringWidth(left) + 4;
}

void DrawName(Graphics& g, const QuestData& quest, const Rect& card, int32_t right) {
    int32_t x = card.X + kTextLeft;
    if (quest.Check(QuestData::FLAG_IMPORTANT)) {
        R::Game::QuestStar()->Draw(g, x, card.Y + 6, 1, -1);
        x += 18;
    }
    const auto font = pushed::FontSize(g, 12);
    g.SetColor(kHeadingBlue);
    // The room is what remains up to `right`, so a star makes the name narrower instead of pushing
    // it out of the card.
    g.DrawText(quest.GetName(), x, card.Y + 7, right - x, Graphics::ANCHOR_DEFAULT);
}

void DrawState(Graphics& g, const QuestData& quest, const Rect& card, int32_t right, int32_t ink) {
    const int32_t x = card.X + kTextLeft, y = card.Y + 25;
    const auto font = pushed::FontSize(g, 9);
    // Only an investment that is running has a gauge; everything else shows its condition as text.
    if (quest.type_ != QuestData::Types::Invest || quest.state_ != QuestData::STATE_CHALLENGE) {
        g.SetColor(ink);
        g.DrawText(quest.GetConditionText(), x, y, right - x, Graphics::ANCHOR_DEFAULT);
        return;
    }
    const int64_t begin = quest.beginInvestTime_, end = quest.endInvestTime_, now = S::Gametime();
    // The gauge takes a percentage: with begin 1000, end 5000 and now 2000 it stands at 25. The 80
    // kept free on the right are for the remaining time.
    ui::AppDraw::DrawGauge(g, x, y, card.Right() - x - 80,
                           Graph::Easing(int64_t{0}, int64_t{100}, end - begin, now - begin, 0), 0);
    // Once the end has passed, the remaining time stays at 0 instead of going negative.
    g.DrawString(QuestData::GetInvestTimeText(std::max<int64_t>(end - now, 0), false), card.Right() - 13,
                 y + 1, kFromRight, kInk);
}

void DrawCard(Graphics& g, QuestData& quest, const Rect& card, bool isChosen) {
    const int32_t paper = quest.type_ == QuestData::Types::Tour     ? 4
                          : quest.type_ == QuestData::Types::Invest ? 2
                                                                    : 0;
    // Each paper has two frames, plain and chosen: 4 and 5 for a tour, 2 and 3 for an investment,
    // 0 and 1 for the rest.
    R::Game::QuestBox()->Draw(g, card.X, card.Y + 2, paper + isChosen, -1);
    const Rect picture(card.X + 5, card.Y + 5, 31, card.Height - 7);
    {
        const auto inside = pushed::Clip(g, picture.X - 4, picture.Y, picture.Width + 7, picture.Height);
        quest.DrawImage(g, picture.X, picture.Y, picture.Width, picture.Height, 1, {});
    }
    requests::DrawAttempted(g, quest, picture.X, picture.Y + 3, picture.Width);

    const bool isFulfilled = quest.GetProgress().Complete;
    // The period is drawn before the texts because its width limits them. If the card ends at 200
    // and the period takes 40, the name stops at 166 and the condition at 152.
    const int32_t right = card.Right() - 8, period = DrawPostPeriod(g, quest, card, isFulfilled);
    if (isFulfilled) requests::DrawFulfilled(g, right - 2, card.Y + 9);
    DrawName(g, quest, card, isFulfilled || period > 0 ? right - 26 : right);
    DrawState(g, quest, card, right - period, isChosen ? Window::SelectTextColor() : kInk);
    if (quest.IsNew()) DrawNewBadge(g, card.X - 1, card.Y - 1);
    // Drawing a card is what marks its request as read, so this comes after the badge. Requests
    // that haven't been scrolled into view aren't marked.
    quest.SetRead(true);
}

// ---- The board

void DrawCards(const SubForm& w, const State& state, Graphics& g, const Layout& layout) {
    const int32_t first = std::max(w.scrollValue_, 0);
    // The last page may be short: 10 requests from index 8 leave 2 cards, even with 4 rows. An
    // empty list draws none.
    for (int32_t line = 0; line < std::min(layout.rows, state.requests.Length() - first); line++) {
        const int32_t index = first + line;
        const Rect card(
            Graph::Easing(w.view_->GetGameWidth(), layout.first.X, kSlideFrames, w.loopCounter_ - line, 80),
            layout.first.Y - 2 + line * layout.Step(), layout.first.Width, layout.first.Height);
        DrawCard(g, QuestData::Get(state.requests[index]), card, index == w.select_);
        // The value carries the index in the whole list, not the line on the screen, so a touch
        // still finds the right request after scrolling.
        GameView::AddTouch(&g, GameView::ID_SLIST, card.X - 1, card.Y + 1, card.Width + 2, card.Height + 2,
                           GameView::VALUE_SELECT | index,
                           TouchOption::Create(TouchOption::FLAG_MIN_PRIORITY)->Margin(10, -10, 3, 3));
        if (index == w.select_ && w.IsActive() && w.loopCounter_ > kSlideFrames)
            R::Com::FingerR()->Draw(g, card.X - 1, card.Y + card.Height / 2 + 2);
    }
}

void DrawScrollBar(const State& state, Graphics& g, const Layout& layout) {
    // Step counts a gap below the last card too, which is taken off here: 4 rows of 55 give 213.
    const int32_t y = layout.first.Y + 1, height = layout.Step() * layout.rows - kGap - 2;
    GameView::AddTouch(&g, GameView::ID_VSCROLLBAR, layout.scrollBar, y, 3, height, GameView::VALUE_SCROLL,
                       TouchOption::Create(Array<int32_t>::Of(
                           {state.requests.Length(), layout.rows, GameView::VALUE_SELECT})));
    GameView::AddTouch(&g, GameView::ID_SCROLLBG, layout.scrollBar, y, 3, height, 0);
}

void DrawNobodyAsks(Graphics& g, int32_t x, int32_t y) {
    const int32_t frame =
        ui::BodySet::GetFrame(R::Body::STAND_D, velto::teskel::ui::IApplication::TotalFrames());
    ui::AppDraw::DrawChara(g, x, y, R::Body::STAND_D, frame,
                           data::Character::Get(data::Character::ID_TAVISA));
    Say(g, x, y, 28, u"依頼はありません");
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    // LayOut measures from the corner of the view, so the window's own origin must be off before
    // anything is drawn.
    const auto wholeView = pushed::NoOrigin(g);
    const Layout layout = LayOut(w);
    const int32_t middle = w.view_->GetGameWidth() / 2, top = layout.first.Y;
    DrawScrollBar(state, g, layout);
    R::Game::QuestTab()->Draw(g, middle - 40, top - 34, 0, -1);
    const auto font = pushed::FontSize(g, 12);
    g.SetColor(kInk);
    g.DrawText(u"掲示板", middle - 36, top - 18, 72, kCentred);
    if (state.requests.Length() == 0) DrawNobodyAsks(g, middle, top + 60);
    DrawCards(w, state, g, layout);
}

void Finish(SubForm& w) {
    // The world may already be gone when the board closes.
    if (w.apdat_->world_) w.apdat_->world_->SetBlur(false);
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = WithState<Prepare>,
                                    .update = WithState<Update>,
                                    .draw = WithState<Draw>,
                                    .finish = Finish,
                                    .rows = RowsOf<&State::requests>};

}  // namespace tarnwick::form::request_board
