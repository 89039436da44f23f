// One request, page_ of those in list1_: what it asks, what it gives, and the one thing that can be done
// about it. Once that is done the result is 1, and the board closes too.
#include <algorithm>

#include "framework/form/FormManager.h"
#include "game/S.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/TourData.h"
#include "game/data/items/ItemData.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/data/story/QuestData.h"
#include "game/form/GameForm.h"
#include "game/form/windows/requests/Marks.h"
#include "game/form/windows/shared/Answers.h"
#include "game/form/windows/shared/Lines.h"
#include "game/form/windows/shared/ModelPicture.h"
#include "game/game/Human.h"
#include "game/map/Building.h"
#include "game/ui/AppDraw.h"
#include "game/ui/DataPack.h"

namespace tarnwick::form::request {
namespace {

using namespace data;
using Types = QuestData::Types;

// Lets the player page through requests and act on the one on show. Update hands that request to
// Decide, which splits by type into investments, guests, and goals to fulfil. The branches first
// look for what stands in the way, then ask a question or open the next step, and a question does
// its work in the callback, which closes the window with this result. Draw picks the caption of
// the action by its own tests of state and type, so a change to what can be done has to be made on
// both sides.
constexpr int32_t kActed = 1;
constexpr char16_t kCantPay[] = u"費用が足りません";

// Looked up anew on each call, so a change of page_ is enough to change the request everywhere.
// The index is not checked here: Prepare has to leave at least one id in the list.
QuestData& Shown(const SubForm& w) {
    return QuestData::Get(w.list1_[w.page_]);
}

bool IsRunning(const QuestData& quest) {
    return quest.state_ == QuestData::STATE_CHALLENGE;
}

bool HasGuests(const QuestData& quest) {
    return quest.type_ == Types::Invite || quest.type_ == Types::Tour;
}

// Whether another request has to end before this one can begin. Investments run beside others, and a campaign
// for quality ends when another request begins.
bool IsBusyWithAnother() {
    const QuestData* attempted = AppData::GetChallengeQuest();
    // A running quality campaign gives false here, which is why Accept has to cancel it.
    return attempted && attempted->type_ != Types::Quality;
}

// Both the soft key and its handling ask this, so the key is offered under the same conditions as
// it works. The guest may be absent or already disposed of while the request still runs, hence the
// two tests of human_.
bool CanFollow(const SubForm& w) {
    const QuestData& quest = Shown(w);
    return As<GameForm>(w.formMan_->GetForm(0)) && IsRunning(quest) && HasGuests(quest) && quest.human_ &&
           !quest.human_->IsDisposed();
}

// ---- Building, and quality

const ChipModel& BestFacility() {
    // The result is a reference, so the list needs at least one model. The first one is the answer
    // when no facility has a quality above 0.
    const ChipModel* best = ChipModel::visitBuilds_.at(0);
    int32_t quality = 0;
    for (const ChipModel* model : ChipModel::visitBuilds_) {
        for (const auto& facility : FacilitiesOf(model->id_)) {
            // The comparison has to come before quality is raised, or it could not succeed. Being
            // strict, it keeps the earlier model on a tie: with 5, 8 and 8 the second one wins.
            if (facility->GetTotalQuality() > quality) best = model;
            quality = std::max(quality, facility->GetTotalQuality());
        }
    }
    return *best;
}

void Accept(SubForm& w, QuestData& quest) {
    // DecideOnGoal has turned the player away if any other kind of request was under way, so what
    // is cancelled here is a quality campaign. It is looked up before the new request starts, so
    // that the two cannot be confused.
    if (QuestData* attempted = AppData::GetChallengeQuest()) attempted->Cancel();
    quest.PayAndStart();
    AppData::PlaySe(R::Sound::RESEARCH);
    // The first campaign has an event of its own, which takes two arguments parted by a tab: the
    // request and the best facility. Later campaigns use the common event, spoken by the client.
    if (quest.id_ == QuestData::ID_QUALITY_CAMPAIGN &&
        !AppData::CheckAlreadyEvent(EventData::ID_QUALITY_CAMPAIGN_START)) {
        AppData::ExecEvent(EventData::ID_QUALITY_CAMPAIGN_START,
                           quest.GetName() + u"\t" + BestFacility().name_);
    } else {
        S::SetTalkChara(quest.client_);
        AppData::ExecEvent(EventData::ID_QUEST_START, quest.GetName());
    }
    w.Close(kActed);
}

void GiveUp(SubForm& w, QuestData& quest) {
    quest.CancelQuietly();
    // The speaker has to be set before the event that makes him speak.
    S::SetTalkChara(quest.client_);
    AppData::ExecEvent(EventData::ID_QUEST_CANCEL, quest.GetName());
    w.Close(kActed);
}

void DecideOnGoal(SubForm& w, QuestData& quest) {
    // Completion is tested first, so a running request whose goal is met is finished and not
    // offered for cancelling. One that was not yet begun can be completed here too, without its
    // cost being asked for.
    if (quest.GetProgress().Complete) {
        quest.Complete();
        w.Close(kActed);
    } else if (IsRunning(quest)) {
        w.Ask(u"依頼をキャンセルします", SubForm::kNo, [&w, &quest] { GiveUp(w, quest); });
    } else if (!IsBusyWithAnother() && !RefuseUnlessPaid(quest.GetCost(), kCantPay)) {
        w.Ask(u"この依頼に挑戦しますか？", SubForm::kYes, [&w, &quest] { Accept(w, quest); });
    }
}

// ---- Investments

void Invest(SubForm& w, QuestData& quest) {
    quest.PayAndStart();
    AppData::PlaySe(R::Sound::RESEARCH);
    // If the condition is about a character, that one speaks; otherwise the client does. This
    // holds for the script as well as for the events below.
    const Character* target = quest.GetConditionTarget<Character>();
    S::SetTalkChara(target ? target->id_ : quest.client_);
    if (HasLines(quest.executeScript_)) {
        AppData::ExecuteScript(quest.executeScript_, quest.GetName());
    } else {
        const bool isOwn = quest.client_ == Character::ID_TAVISA;
        AppData::ExecEvent(isOwn ? EventData::ID_INVEST_START_TAVISA : EventData::ID_INVEST_START,
                           quest.GetName());
    }
    w.Close(kActed);
}

void DecideOnInvestment(SubForm& w, QuestData& quest) {
    if (IsRunning(quest)) return;
    // Fairs branch off before the limit and the cost are looked at, so neither test here applies
    // to them.
    if (requests::PlansFair(quest)) return PushAndPassOn(w, requests::MakeFairChoice(quest));
    // With a limit of 3, a player with 2 investments running may begin another, and one with 3 is
    // refused.
    if (AppData::GetInvestNum() >= AppData::GetInvestMax())
        return Refuse(SubForm::LT(u"これ以上同時に投資は出来ません"));
    if (RefuseUnlessPaid(quest.GetCost(), kCantPay)) return;
    // The tab parts the values for <0> and <1>. A negative cost is shown as 0.
    const String terms = quest.GetName() + u"\t" + MoneyText(std::max(quest.GetCost(), 0));
    w.Ask(SubForm::LT(u"『<0>』計画へ<br><1>を投資します", terms), SubForm::kNo,
          [&w, &quest] { Invest(w, quest); });
}

// ---- Guests. The play screen starts these requests, and takes the money, when the player has chosen a place

void Invite(SubForm& w, QuestData& quest) {
    const Ref<GameForm> screen = w.apdat_->frmGame_;
    screen->GuideSpotMode(quest, {});
    w.formMan_->ChangeCurrentForm(screen);
    AppData::ExecEvent(EventData::ID_INVITE_SPOT_SELECT, quest.Guest().name_);
    // Nothing has started yet, but the result is the same as after a start, so that the board
    // makes way for the choice of a place.
    w.Close(kActed);
}

// The next window gets pointers to the tour and the request, not copies, so both have to outlive
// it. Unlike Invite, this does not close the window itself.
void PlanTour(SubForm& w, QuestData& quest) {
    AppData::ExecEvent(EventData::ID_TOUR_PLANE_SELECT, quest.Tour().name_);
    const auto choice = New<SubForm>(SubForm::TYPE_TOUR_PLANE_SELECT);
    choice->tour_ = &quest.Tour();
    choice->quest_ = &quest;
    PushAndPassOn(w, choice);
}

void DecideOnGuests(SubForm& w, QuestData& quest) {
    if (IsRunning(quest) || IsBusyWithAnother()) return;
    const bool isTour = quest.type_ == Types::Tour;
    // A tour without a check-in counter is answered with an event and goes no further, whatever
    // money the player has.
    if (isTour && FacilitiesOf(ChipModel::ID_CHECKIN_COUNTER).empty())
        return AppData::ExecEvent(EventData::ID_WANTS_CHECKIN_COUNTER);
    if (RefuseUnlessPaid(quest.GetCost(), u"費用が不足しています")) return;
    isTour ? PlanTour(w, quest) : Invite(w, quest);
}

void Decide(SubForm& w, QuestData& quest) {
    // Requests in any other state have no action. DrawWhatCanBeDone begins with the same test, so
    // no caption is shown for them either.
    if (quest.state_ != QuestData::STATE_FINDED && !IsRunning(quest)) return;
    if (quest.type_ == Types::Invest) return DecideOnInvestment(w, quest);
    HasGuests(quest) ? DecideOnGuests(w, quest) : DecideOnGoal(w, quest);
}

void Prepare(SubForm& w) {
    // A caller may give a list, or just quest_, which then becomes a list with one page. quest_ is
    // not read if there is a list.
    if (w.list1_.IsNullOrEmpty()) w.list1_ = Array<int32_t>::Of({w.quest_->id_});
}

void Update(SubForm& w) {
    // Pages turn before the keys are read, so a choice made in the same frame applies to the
    // request now on show.
    TurnWithArrows(w.page_, w.list1_.Length());
    if (Selects()) {
        Decide(w, Shown(w));
    } else if (Soft::MODORU) {
        w.Close();
    } else if (Soft::FOLLOW && CanFollow(w)) {
        w.apdat_->frmGame_->StartCatch(Shown(w).human_);
        w.Close(kActed);
    }
}

void ChooseSoftKeys(const SubForm& w, SoftKeys keys) {
    if (CanFollow(w)) keys.left = Soft::FOLLOW.Id;
}

// ---- Drawing

constexpr int32_t kBesidePicture = 70, kHeadHeight = 56;  // above the box

// The request's own text goes before anything worked out from the reward item, and without either
// the result is empty.
String RewardText(const QuestData& quest) {
    if (!quest.rewardText_.IsNullOrEmpty()) return quest.rewardText_;
    const Ref<ui::DataPack> reward = quest.GetRewardItem();
    if (!reward) return u"";
    const auto item = reward->Get<ItemData>();
    // Money and points are given as an amount alone, without the name of the item.
    if (item && (item->id_ == ItemData::ID_MONEY || item->id_ == ItemData::ID_POINT))
        return item->GetNumText(reward->Num());
    const String name = SubForm::LT(reward->Name());
    if (reward->Num() < 2) return name;
    // An item has a unit if its text for the number differs from the bare number. If 3 comes out
    // as plain \"3\", the general counter is added after it; otherwise the item's own text follows
    // the name.
    const bool hasUnit = item && item->GetNumText(reward->Num()) != SubForm::Comma(reward->Num());
    return hasUnit ? name + u" " + item->GetNumText(reward->Num())
                   : name + SubForm::LT(u" <0>個", reward->Num());
}

// If the reward is points, their picture stands before the number.
void DrawQuestPrize(Graphics& g, int32_t x, int32_t y, int32_t width, const QuestData& quest) {
    // A text of the request's own replaces the number, so the icon would have nothing to stand
    // before.
    const bool hasIcon = quest.rewardText_.IsNullOrEmpty() && quest.rewardItem_ == ItemData::ID_POINT;
    const int32_t indent = hasIcon ? 14 : 0;
    DrawFitted(g, RewardText(quest), x + indent, y, width - indent, kFromLeft, kInk);
    // The scale lasts until the end of the function. The text is drawn before it so that only the
    // icon shrinks.
    const auto small = pushed::Scale(g, 0.8f);
    if (hasIcon) ui::AppDraw::DrawIcon(g, x, y - 1, ItemData::Get(ItemData::ID_POINT));
}

// A facility is drawn as a whole, however large it is.
void DrawPicture(Graphics& g, const WindowInfo& window, const QuestData& quest) {
    const int32_t top = window.Box.Top - kHeadHeight;
    // The right edge comes to Box.Left + 69, just short of where the name and terms begin at
    // kBesidePicture. With the box at 100, the room reaches from 40 to 98.
    const velto::teskel::type::Rect room(window.Left + 3, top - 4, window.Box.Left - window.Left + 66,
                                         kHeadHeight + 2);
    // Without a model for its target, a building request falls through to the ordinary picture.
    // Only that one is clipped, as DrawModelWithin is given the room itself.
    const auto model = quest.type_ == Types::Build ? quest.GetConditionTarget<ChipModel>() : nullptr;
    if (model) return DrawModelWithin(g, *model, model->frame_, room);
    const auto inside = pushed::Clip(g, room.X, room.Y, room.Width, room.Height);
    quest.DrawImage(g, window.Box.Left + 14, top + 6, 40, 45, 2, {});
}

void DrawName(Graphics& g, const WindowInfo& window, const QuestData& quest) {
    constexpr int32_t kStar = 16;
    const int32_t left = window.Box.Left + kBesidePicture, room = window.Area.Right() - left,
                  y = window.Box.Top - kHeadHeight + 2;
    const int32_t star = quest.Check(QuestData::FLAG_IMPORTANT) ? kStar : 0;
    const auto font = pushed::FontSize(g, 11);
    g.SetColor(kHeadingBlue);
    const float width = g.DrawText(quest.GetName(), left + star, y, room - star, kAround);
    // Text and star are centred as one. In a room of 100, a name 40 wide starts at 16 + 22 = 38
    // and the star at (100 - 16 - 40) / 2 = 22, which is 16 before it.
    if (star > 0) R::Game::QuestStar()->Draw(g, left + (room - star - width) / 2, y - 1.5f, 1, -1);
    g.FillRect(left, y + 15, room, 1, Graphics::GetColorOfRGB(0, 0, 0, 64));
}

constexpr int32_t kCaptionWidth = 30;

// A caption, and its value at x.
void DrawTerm(Graphics& g, int32_t x, int32_t y, int32_t width, const String& caption, const String& value,
              int32_t color = kInk) {
    constexpr int32_t kCaptionColor = Graphics::GetColorOfRGB(72, 120, 240);
    DrawFitted(g, caption, x - kCaptionWidth, y, kCaptionWidth - 2, kFromLeft, kCaptionColor);
    DrawFitted(g, value, x, y, width, kFromLeft, color);
}

void DrawCost(Graphics& g, int32_t x, int32_t y, int32_t width, const QuestData& quest) {
    const int32_t cost = std::max(quest.GetCost(), 0);
    // The warning colour is for a price still to be paid. A running request keeps the normal ink
    // even if the player has little money now.
    DrawTerm(g, x, y, width, u"費用", MoneyText(cost),
             IsRunning(quest) || AppData::CheckMoney(cost) ? kInk : kTooDear);
}

void DrawTerms(Graphics& g, const WindowInfo& window, const QuestData& quest) {
    const int32_t x = window.Box.Left + kBesidePicture + kCaptionWidth, width = window.Box.Right - x - 4;
    const int32_t first = window.Box.Top - 34, second = first + 14;
    if (quest.type_ != Types::Invest && quest.type_ != Types::Invite) {
        DrawTerm(g, x, first, width, u"条件", quest.GetConditionText());
        // The value is left empty because DrawQuestPrize fills the place, with the icon for points
        // if needed.
        DrawTerm(g, x, second, width, u"報酬", u"");
        DrawQuestPrize(g, x, second, width, quest);
        // Both lines are full, so the price has a place of its own. The player must see it before he pays.
        if (quest.GetCost() > 0)
            DrawCost(g, window.Area.X + kCaptionWidth, window.Box.Bottom - 16, 50, quest);
        return;
    }
    DrawCost(g, x, first, width, quest);
    if (quest.type_ == Types::Invest && IsRunning(quest)) {
        // Held at 0 once the end has passed: an end at 500 seen at 520 gives 0 and not -20.
        const int64_t rest = std::max<int64_t>(quest.endInvestTime_ - S::Gametime(), 0);
        DrawTerm(g, x, second, width, u"あと", QuestData::GetInvestTimeText(rest, false));
    } else {
        // -1 stands for no reward item, in which case the request supplies the text.
        DrawTerm(g, x, second, width, u"報酬",
                 quest.rewardItem_ != -1 ? RewardText(quest) : quest.GetRewardText());
    }
}

void DrawLetter(Graphics& g, const WindowInfo& window, const QuestData& quest) {
    // Other languages get 5 more on each side, so an area 200 wide becomes 210 and begins 5
    // further left.
    const int32_t wider = SubForm::Jp() ? 0 : 5;
    DrawExplanation(g, quest.GetExplain(), window.Area.X - wider, window.Area.Y,
                    window.Area.Width + 2 * wider, 42, Graphics::ANCHOR_DEFAULT);
    const Character* client = Character::Find(quest.client_);
    if (!client) return;
    g.DrawString(client->name_, window.Box.Right - 40, window.Box.Bottom - 16, kFromRight, kInk);
    client->DrawBustup(g, window.Box.Right - 20, window.Box.Bottom - 4, 0);
}

void DrawAction(Graphics& g, const WindowInfo& window, const String& text, int32_t x = kMiddle) {
    g.SetColor(kInk);
    window.DrawCommand(text, x, window.Footer.Y);
}

void DrawInvestmentAction(Graphics& g, const WindowInfo& window, const QuestData& quest) {
    const bool isFair = quest.id_ == QuestData::ID_FAIR;
    if (IsRunning(quest))
        return DrawFootnote(g, window, isFair ? String(u"フェアの準備中です") : u"依頼を実行中です");
    if (isFair) return DrawAction(g, window, u"実施する");
    // The count stays at 0 if more investments run than the limit allows. With a limit of 3 and 1
    // running, it is 2.
    const int32_t free = std::max(AppData::GetInvestMax() - AppData::GetInvestNum(), 0);
    g.SetColor(kHeadingBlue);
    g.DrawText(SubForm::LT(u"あと <co=30,30,30><0>件</co>可能", free), window.Box.Left, window.Footer.Y,
               110 - window.Box.Left, Graphics::ANCHOR_DEFAULT);
    // The count ends at 110, so the command is centred in what remains from 115 to the right edge.
    DrawAction(g, window, u"投資する", (window.Box.Right + 115) / 2);
}

void DrawWhatCanBeDone(Graphics& g, const WindowInfo& window, const QuestData& quest) {
    if (quest.state_ != QuestData::STATE_FINDED && !IsRunning(quest)) return;
    if (quest.type_ == Types::Invest) return DrawInvestmentAction(g, window, quest);
    if (quest.GetProgress().Complete) {
        requests::DrawFulfilled(g, window.Box.Right, window.Footer.Y + 2);
        return DrawAction(g, window, u"達成する");
    }
    if (IsRunning(quest)) {
        // Choosing a running request with guests does nothing, so it gets a note where the others
        // get a command to cancel.
        if (HasGuests(quest)) return DrawFootnote(g, window, u"依頼を実行中です");
        return DrawAction(g, window, u"キャンセルする");
    }
    if (IsBusyWithAnother()) return DrawFootnote(g, window, u"他の依頼を挑戦中です");
    DrawAction(g, window, u"挑戦する");
}

void Draw(const SubForm& w, Graphics& g) {
    QuestData& quest = Shown(w);
    const WindowInfo window = Window::Draw2(
        &g, u"依頼", {.taller = -20, .header = 40, .page = w.page_, .pages = w.list1_.Length()});
    // Drawn before the row font is set, so the commands and notes keep the font of the window.
    DrawWhatCanBeDone(g, window, quest);
    const auto font = pushed::FontSize(g, kRowFont);
    DrawPicture(g, window, quest);
    // This has to follow the picture, as it lies on the same spot and would be covered.
    requests::DrawAttempted(g, quest, window.Box.Left + 14, window.Box.Top - kHeadHeight, 40);
    DrawName(g, window, quest);
    DrawTerms(g, window, quest);
    DrawLetter(g, window, quest);
    if (!quest.IsNew()) return;
    DrawNewBadge(g, window.Area.X - 2, window.Box.Top - 2);
    // Marked as read once its page has been drawn, so requests the player has not turned to stay
    // new. The badge has to be decided before this.
    quest.SetRead(true);
}

}  // namespace

extern constexpr WindowKind kWindow{
    .prepare = Prepare, .update = Update, .draw = Draw, .softKeys = ChooseSoftKeys};

}  // namespace tarnwick::form::request
