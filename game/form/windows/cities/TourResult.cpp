// The tour_ of the request quest_ is back. Its members (qlist1_) walk in and say, one after the other
// (select_), how they liked it; the sum decides whether the request is met.
#include "base/teskel/graph/Graph.h"
#include "framework/component/EventDialogComponent.h"
#include "framework/component/WorldComponent.h"
#include "framework/util/VfUtil.h"
#include "game/S.h"
#include "game/data/flights/TourData.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/data/story/QuestData.h"
#include "game/form/windows/cities/Satisfaction.h"
#include "game/form/windows/shared/Travel.h"
#include "game/ui/AppDraw.h"
#include "game/ui/BodySet.h"
#include "game/ui/Fukidashi.h"

namespace tarnwick::form::tour_result {
namespace {

using namespace travel;
using data::EventData;
using game::Human;
using ui::Fukidashi;
using velto::framework::component::EventDialogComponent;
using velto::teskel::graph::Graph;
using velto::teskel::type::Rect;
using Ints = Array<int32_t>;

constexpr int32_t kWalkingIn = 0, kAsking = 1, kJudged = 2;  // mode_
enum { kChara, kSatisfaction, kMax, kSaid, kMeant };         // in a member's row; the last two are balloons
enum { kGain, kAge, kGainPercent };                          // in list1_, while a member's share is shown
int32_t& Counted(SubForm& w) {
    return w.value1_;
}
int32_t& Possible(SubForm& w) {
    return w.value2_;
}
int32_t& Shown(SubForm& w) {
    return w.value3_;
}
int32_t& HasSucceeded(SubForm& w) {
    return w.value4_;
}
int32_t& VerdictHeight(SubForm& w) {  // from which it drops into the picture
    return w.list2_[0];
}

constexpr int32_t kWalkFrames = 40, kSpeaksAt = 20, kTurnFrames = 40, kPassPercent = 95;

void Prepare(SubForm& w) {
    const auto page = w.SetEvent(SubForm::EVENT_HOTEL, u"");
    page->Title = w.LT(u"ツアー結果");
    page->PushOffset = velto::teskel::type::Point::Null;
    page->KeyInputMode = EventDialogComponent::KeyInputModes::Disable;  // or it would keep all keys to itself
    page->TextExpand = -58;

    std::vector<Ints> members;
    for (const Ref<Human>& agent : w.apdat_->world_->GetObjects<Human>()) {
        if (agent->type_ != Human::TYPE_CUSTOMER || agent->inviteQuestId_ != w.quest_->id_) continue;
        const int32_t max = agent->GetInviteSatisfactionMax();
        members.push_back(Ints::Of({agent->charaId_, agent->inviteSatisfaction_, max, -1, -1}));
        Possible(w) += max;
    }
    w.qlist1_ = Array<Ints>::Of(members);
}

int32_t BalloonFor(int32_t percent) {
    if (percent < 50) return Fukidashi::MANZOKU2;
    if (percent < kPassPercent) return Fukidashi::MANZOKU3;
    return percent < 100 ? Fukidashi::MANZOKU5 : Fukidashi::MANZOKU6;
}

// Who feels like the one before him only agrees.
void Hear(SubForm& w, const Ints& member) {
    const int32_t percent = Percent(member[kSatisfaction], member[kMax]);
    member[kSaid] = member[kMeant] = BalloonFor(percent);
    if (w.select_ > 0 && w.qlist1_[w.select_ - 1][kMeant] == member[kMeant])
        member[kSaid] =
            velto::framework::util::VfUtil::Random(2) != 0 ? Fukidashi::MEETO2 : Fukidashi::MEETO1;
    Counted(w) += member[kSatisfaction];
    w.list1_ = Ints::Of({member[kSatisfaction], 0, percent});
    AppData::PlaySe(R::Sound::COUNT);
}

void Judge(SubForm& w) {
    w.mode_ = kJudged;
    w.frame_ = 0;
    w.list1_ = nullptr;
    w.list2_ = Ints::Of({60});
    HasSucceeded(w) = Percent(Counted(w), Possible(w)) >= kPassPercent;
    AppData::PlayJingle(HasSucceeded(w) ? R::Sound::SUCCESS : R::Sound::FAILURE);
}

// A press makes the member speak, or the next one if he has.
void AskMembers(SubForm& w, bool selects) {
    const bool skips = selects && w.frame_ > kSpeaksAt;
    if (selects && !skips) w.frame_ = kSpeaksAt;
    if (const Ints* member = Chosen(w, w.qlist1_); member && w.frame_ == kSpeaksAt) Hear(w, *member);
    if (!skips && w.frame_ < kTurnFrames) return;
    w.frame_ = skips ? kSpeaksAt - 1 : 0;
    if (++w.select_ >= w.qlist1_.Length()) Judge(w);
}

void Conclude(SubForm& w) {
    data::QuestData& quest = *w.quest_;
    const String group = w.tour_->GetGroupName();
    S::SetTalkChara(data::TourData::kFirstSpeaker + w.tour_->id_);
    if (const auto& script = HasSucceeded(w) ? quest.inviteSucceed_ : quest.inviteFailed_;
        data::HasLines(script)) {
        AppData::ExecuteScript(script, group);
    } else {
        AppData::ExecEvent(HasSucceeded(w) ? EventData::ID_TOUR_SUCCESS : EventData::ID_TOUR_FAILURE, group);
    }
    if (HasSucceeded(w)) {
        quest.Complete();
    } else {
        quest.Cancel(false);
        quest.inviteFailedCount_++;
    }
    w.Pop();
}

void DropVerdict(SubForm& w, bool selects) {
    int32_t& height = VerdictHeight(w);
    if (height > 0) {
        height -= selects ? height : std::clamp(height / 10, 1, 5);
    } else if (selects) {
        Conclude(w);
    }
}

void Update(SubForm& w) {
    constexpr int32_t kGainFrames = 20;
    // Two members who come back in the same step each open one of these.
    if (w.quest_->id_ != S::ChallengeQuest()) return void(w.Pop());
    if (!w.list1_.IsNull() && ++w.list1_[kAge] > kGainFrames) w.list1_ = nullptr;
    if (Shown(w) < Counted(w)) Shown(w) += std::max((Counted(w) - Shown(w)) / 2, 1);

    const bool selects = Selects();
    w.frame_++;
    if (w.mode_ == kAsking) return AskMembers(w, selects);
    if (w.mode_ == kJudged) return DropVerdict(w, selects);
    if (w.frame_ < kWalkFrames && !selects) return;
    w.mode_ = kAsking;
    w.frame_ = 0;
}

void DrawMembers(const SubForm& w, Graphics& g, int32_t ground) {
    constexpr int32_t kSpacing = 24;
    const bool walks = w.mode_ == kWalkingIn;
    const int32_t pose = walks ? R::Body::WALK_D : R::Body::STAND_D;
    const int32_t first = kMiddle - kSpacing / 2 * (w.tour_->members_.Length() - 1) +
                          (walks ? Graph::Easing(60, 0, kWalkFrames, w.frame_, 40) : 0);
    for (int32_t i = 0; i < w.qlist1_.Length(); i++)
        ui::AppDraw::DrawChara(g, first + kSpacing * i, ground, pose,
                               ui::BodySet::GetFrame(pose, w.draw_, true),
                               data::Character::Get(w.qlist1_[i][kChara]));
    if (const Ints* speaker = Chosen(w, w.qlist1_); speaker && w.mode_ == kAsking && (*speaker)[kSaid] != -1)
        Fukidashi::Show(g, first + kSpacing * w.select_, ground, 24, (*speaker)[kSaid], w.frame_ - kSpeaksAt);
}

void DrawSatisfaction(SubForm& w, Graphics& g, int32_t y) {
    constexpr satisfaction::Moods kMoods{.smiles = 50, .beams = 100};
    constexpr int32_t kX = 74;
    const bool gains = !w.list1_.IsNull();
    satisfaction::DrawBar(g, kX, y, Shown(w), Possible(w), gains ? kMoods.FaceOf(w.list1_[kGainPercent]) : 0);
    if (gains) DrawPlusDigits(g, w.list1_[kGain], kX + satisfaction::kBarWidth + 1, y);
}

void DrawVerdict(SubForm& w, Graphics& g, const Rect& picture) {
    const auto large = pushed::FontSize(g, 24);
    g.SetColor(Graphics::WHITE);
    g.DrawStringBold(w.LT(HasSucceeded(w) ? String(u"成功!!") : u"失敗"), picture.X + picture.Width / 2,
                     picture.Y + picture.Height / 2 - VerdictHeight(w),
                     HasSucceeded(w) ? Graphics::BLUE : Graphics::RED, kCentred);
}

void Draw(SubForm& w, Graphics& g) {
    const auto page = w.GetComponent<EventDialogComponent>();
    const Rect& picture = page->BackGroundArea;
    {
        const auto clip = pushed::Clip(g, picture.X, picture.Y, picture.Width, picture.Height);
        DrawMembers(w, g, picture.Bottom() - 2);
        DrawSatisfaction(w, g, picture.Y + 8);
        if (w.mode_ == kJudged) DrawVerdict(w, g, picture);
    }
    if (w.mode_ == kJudged && VerdictHeight(w) < 1) DrawPushMark(g, page->WindowInfo, 7);
    GameView::AddTouch(GameView::ID_DLGSEL);
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = Prepare, .update = Update, .draw = Draw};

}  // namespace tarnwick::form::tour_result
