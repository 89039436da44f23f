// The tour_ of the request quest_ is back. Its members walk in and say, one after the other, how they liked
// it; the sum decides whether the request is met.
#include "base/teskel/graph/Graph.h"
#include "framework/component/EventDialogComponent.h"
#include "framework/component/WorldComponent.h"
#include "framework/util/VfUtil.h"
#include "game/S.h"
#include "game/data/flights/TourData.h"
#include "game/data/people/Character.h"
#include "game/data/story/QuestData.h"
#include "game/form/windows/cities/Satisfaction.h"
#include "game/form/windows/shared/Travel.h"
#include "game/ui/AppDraw.h"
#include "game/ui/BodySet.h"
#include "game/ui/Fukidashi.h"

namespace tarnwick::form::tour_result {
namespace {

using namespace travel;
using game::Human;
using ui::Fukidashi;
using velto::framework::component::EventDialogComponent;
using velto::teskel::graph::Graph;
using velto::teskel::type::Rect;

enum Scene { kWalkingIn, kAsking, kJudged };

struct Member {
    int32_t chara, satisfaction, most;
    // Both stay -1 until he has spoken. means keeps his own mood even when he only agrees, so that
    // the next one can be compared with it.
    int32_t means = -1, says = -1;  // balloons
};

struct Gain {
    int32_t points, percent, age = 0;
};

struct State {
    Scene scene = kWalkingIn;
    int32_t frame = 0;
    std::vector<Member> members;
    int32_t speaker = 0;
    std::optional<Gain> gain;  // what the last speaker added, while it is shown
    // counted jumps with each speaker, shown runs after it, and possible is the full length of the
    // bar.
    int32_t counted = 0, possible = 0, shown = 0;
    bool hasSucceeded = false;
    int32_t verdictHeight = 60;  // from which it drops into the picture
};

constexpr int32_t kWalkFrames = 40, kSpeaksAt = 20, kTurnFrames = 40;

void Prepare(SubForm& w, State& state) {
    const auto page = w.SetEvent(SubForm::EVENT_HOTEL, u"");
    page->Title = w.LT(u"ツアー結果");
    page->PushOffset = velto::teskel::type::Point::Null;
    page->KeyInputMode = EventDialogComponent::KeyInputModes::Disable;  // or it would keep all keys to itself
    page->TextExpand = -58;

    // The tour is found by its request among the customers in the world. Their values are copied,
    // so the window needs the agents no longer.
    for (const Ref<Human>& agent : w.apdat_->world_->GetObjects<Human>()) {
        if (agent->type_ != Human::TYPE_CUSTOMER || agent->inviteQuestId_ != w.quest_->id_) continue;
        const int32_t max = agent->GetInviteSatisfactionMax();
        state.members.push_back({agent->charaId_, agent->inviteSatisfaction_, max});
        state.possible += max;
    }
}

int32_t BalloonFor(int32_t percent) {
    if (percent < 50) return Fukidashi::MANZOKU2;
    if (percent < data::QuestData::kPleasedPercent) return Fukidashi::MANZOKU3;
    return percent < 100 ? Fukidashi::MANZOKU5 : Fukidashi::MANZOKU6;
}

// A member who feels like the one before only agrees.
void Hear(State& state, Member& member) {
    const int32_t percent = Percent(member.satisfaction, member.most);
    member.says = member.means = BalloonFor(percent);
    // Compared by means and not by says, so a third member of the same mood agrees as well,
    // although the second only said MEETO1 or MEETO2.
    if (state.speaker > 0 && state.members[state.speaker - 1].means == member.means)
        member.says = velto::framework::util::VfUtil::Random(2) != 0 ? Fukidashi::MEETO2 : Fukidashi::MEETO1;
    state.counted += member.satisfaction;
    state.gain = Gain{member.satisfaction, percent};
    AppData::PlaySe(R::Sound::COUNT);
}

void Judge(SubForm& w, State& state) {
    Enter(state, kJudged);
    state.gain.reset();
    // The verdict is asked of the quest and isn't worked out from counted.
    state.hasSucceeded = w.quest_->HasPleasedTour();
    AppData::PlayJingle(state.hasSucceeded ? R::Sound::SUCCESS : R::Sound::FAILURE);
}

// A press makes the member speak. If he has already spoken, it is the next one's turn.
void AskMembers(SubForm& w, State& state, bool selects) {
    // frame has already gone up in this update, so at 20 the member speaks now, and only from 21
    // on does a press pass the turn on.
    const bool skips = selects && state.frame > kSpeaksAt;
    // An early press goes straight to the frame in which he is heard, just below.
    if (selects && !skips) state.frame = kSpeaksAt;
    // The test for equality lets a member be heard once in his turn; his satisfaction would
    // otherwise be counted again in the frames that follow.
    if (Member* member = EntryAt(state.members, state.speaker); member && state.frame == kSpeaksAt)
        Hear(state, *member);
    if (!skips && state.frame < kTurnFrames) return;
    // After a press the next member starts at 19, and the next update brings him to 20, where he
    // speaks at once. Otherwise he starts at 0 and waits for 20 frames.
    state.frame = skips ? kSpeaksAt - 1 : 0;
    // Without members the first turn passes in silence and the verdict follows.
    if (++state.speaker >= std::ssize(state.members)) Judge(w, state);
}

void DropVerdict(SubForm& w, State& state, bool selects) {
    int32_t& height = state.verdictHeight;
    if (height > 0) {
        // From 60 it falls by 5, later by less, at least by 1: 60, 55, 50, 45, 41. A press lands
        // it at once, and only a press after that closes the window.
        height -= selects ? height : std::clamp(height / 10, 1, 5);
    } else if (selects) {
        w.Close();
    }
}

// Whether the request has ended meanwhile, perhaps in the very step in which this window was opened.
bool IsCalledOff(const SubForm& w) {
    return w.quest_->id_ != S::ChallengeQuest();
}

void Update(SubForm& w, State& state) {
    constexpr int32_t kGainFrames = 20;
    if (IsCalledOff(w)) return w.Close();
    if (state.gain && ++state.gain->age > kGainFrames) state.gain.reset();
    // Half of the gap, but at least 1, so it arrives without passing counted: a gap of 40 shrinks
    // to 20, 10, 5, 3, 2, 1 and 0.
    if (state.shown < state.counted) state.shown += std::max((state.counted - state.shown) / 2, 1);

    const bool selects = Selects();
    state.frame++;
    if (state.scene == kAsking) return AskMembers(w, state, selects);
    if (state.scene == kJudged) return DropVerdict(w, state, selects);
    if (state.frame < kWalkFrames && !selects) return;
    Enter(state, kAsking);
}

void Finish(SubForm& w) {
    // A request that has been called off must not be concluded here as well.
    if (!IsCalledOff(w)) w.quest_->ConcludeTour();
}

void DrawMembers(const SubForm& w, const State& state, Graphics& g, int32_t ground) {
    constexpr int32_t kSpacing = 24;
    const bool walks = state.scene == kWalkingIn;
    const int32_t pose = walks ? R::Body::WALK_D : R::Body::STAND_D;
    const int32_t first = kMiddle - kSpacing / 2 * (w.tour_->members_.Length() - 1) +
                          (walks ? Graph::Easing(60, 0, kWalkFrames, state.frame, 40) : 0);
    for (int32_t i = 0; i < std::ssize(state.members); i++)
        ui::AppDraw::DrawChara(g, first + kSpacing * i, ground, pose, ui::BodySet::GetFrame(pose, w.draw_),
                               data::Character::Get(state.members[i].chara));
    const Member* speaker = state.scene == kAsking ? EntryAt(state.members, state.speaker) : nullptr;
    // says is -1 in the first frames of a turn, so the balloon opens when he is heard, and its
    // time counts from there.
    if (speaker && speaker->says != -1)
        Fukidashi::Show(g, first + kSpacing * state.speaker, ground, 24, speaker->says,
                        state.frame - kSpeaksAt);
}

void DrawSatisfaction(const State& state, Graphics& g, int32_t y) {
    constexpr satisfaction::Moods kMoods{.smiles = 50, .beams = 100};
    constexpr int32_t kX = 74;
    // The face shows the mood of the last speaker and not that of the sum, and turns back to 0
    // with the end of his gain.
    satisfaction::DrawBar(g, kX, y, state.shown, state.possible,
                          state.gain ? kMoods.FaceOf(state.gain->percent) : 0);
    if (state.gain) DrawPlusDigits(g, state.gain->points, kX + satisfaction::kBarWidth + 1, y);
}

void DrawVerdict(const SubForm& w, const State& state, Graphics& g, const Rect& picture) {
    const auto large = pushed::FontSize(g, 24);
    g.SetColor(Graphics::WHITE);
    g.DrawStringBold(w.LT(state.hasSucceeded ? String(u"成功!!") : u"失敗"), picture.X + picture.Width / 2,
                     picture.Y + picture.Height / 2 - state.verdictHeight,
                     state.hasSucceeded ? Graphics::BLUE : Graphics::RED, kCentred);
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    const auto page = w.GetComponent<EventDialogComponent>();
    const Rect& picture = page->BackGroundArea;
    {
        const auto clip = pushed::Clip(g, picture.X, picture.Y, picture.Width, picture.Height);
        DrawMembers(w, state, g, picture.Bottom() - 2);
        DrawSatisfaction(state, g, picture.Y + 8);
        if (state.scene == kJudged) DrawVerdict(w, state, g, picture);
    }
    // Shown once the verdict has landed, when a press closes the window.
    if (state.scene == kJudged && state.verdictHeight < 1) DrawPushMark(g, page->WindowInfo, 7);
    GameView::AddTouch(GameView::ID_DLGSEL);
}

}  // namespace

extern constexpr WindowKind kWindow{
    .prepare = WithState<Prepare>, .update = WithState<Update>, .draw = WithState<Draw>, .finish = Finish};

}  // namespace tarnwick::form::tour_result
