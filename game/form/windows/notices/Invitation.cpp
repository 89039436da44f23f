// human_ is an invited guest, or the first of a tour, who comes for quest_. After the greeting the mood of
// the airport is counted up, and then the satisfaction with which that lets the visit begin; frame_ counts
// within each of these modes.
#include "base/teskel/graph/Graph.h"
#include "framework/component/WorldComponent.h"
#include "game/S.h"
#include "game/data/Rules.h"
#include "game/data/flights/TourData.h"
#include "game/data/story/EventData.h"
#include "game/data/story/QuestData.h"
#include "game/form/windows/notices/Notice.h"
#include "game/form/windows/shared/Lines.h"
#include "game/game/Human.h"
#include "game/game/flights/Airplane.h"
#include "game/game/flights/TimeTable.h"
#include "game/ui/Fukidashi.h"
#include "game/ui/GUtil.h"
#include "game/ui/Util.h"

namespace tarnwick::form::invitation {
namespace {

using namespace notice;
using data::EventData;
using data::QuestData;
using data::TourData;
using game::Human;
using game::TimeTable;
using ui::Fukidashi;
using ui::GUtil;
using velto::teskel::graph::Graph;
using velto::teskel::type::Point;

enum Mode : int32_t { kGreeting, kCountingMood, kCountingGain };

constexpr int32_t kSkipFrom = 10;  // the frame of a count from which a key completes it
constexpr int32_t kPleased = 5, kDelighted = 15;
constexpr int32_t kApart = 16;

int32_t& Mood(SubForm& w) {
    return w.value1_;
}
int32_t& Gain(SubForm& w) {
    return w.value2_;
}
int32_t& CountedMood(SubForm& w) {
    return w.list1_[0];
}
int32_t& CountedHundredths(SubForm& w) {
    return w.list1_[1];
}
bool& IsCounted(SubForm& w) {
    return w.switch_;
}

// The harder the request, the more mood it takes to make any impression.
int32_t Impression(int32_t mood, float difficulty) {
    const float expected = difficulty * 30 + 50 + difficulty * difficulty * 4;
    const float least = expected * 60 / 100 - 10;
    if (mood <= least) return 0;
    int32_t gain = ToInt((mood - least) * 30 / (expected - least));
    for (const int32_t knee : {30, 40, 50, 60})
        gain = data::HalvedAbove(knee, gain);
    return gain;
}

void Prepare(SubForm& w) {
    w.quest_ = QuestData::Find(w.human_->inviteQuestId_);
    if (w.quest_ && w.quest_->type_ == QuestData::Types::Tour) w.tour_ = &w.quest_->Tour();
    Announce(w, w.tour_ ? String(u"ツアー客") : String(u"招待客"),
             u"<co=3c64c8><0></co>さんが<br>いらっしゃいました!!",
             w.tour_ ? w.tour_->GetGroupName() : w.human_->GetName(), SubForm::EVENT_HOTEL);
    if (!w.quest_) return;
    Mood(w) = w.apdat_->GetAirportMood();
    const int32_t whim = ui::Util::Random(kPleased);
    const int32_t most = std::max(w.human_->GetInviteSatisfactionMax() - 5, 0);
    Gain(w) = std::min(std::max(Impression(Mood(w), w.quest_->GetDifficulty()), whim), most);
}

void Comment(SubForm& w, int32_t guestEvent, int32_t tourEvent) {
    S::SetTalkChara(w.tour_ ? TourData::kFirstSpeaker + w.tour_->id_ : w.human_->charaId_);
    AppData::ExecEvent(w.tour_ ? tourEvent : guestEvent);
}

void Close(SubForm& w) {
    Follow(w.human_);
    w.Pop();
}

void Greet(SubForm& w) {
    EventDialogComponent& page = PageOf(w);
    if (!page.IsFinished()) return;
    if (!w.quest_) return Close(w);
    EnterMode(w, kCountingMood);
    w.list1_ = Array<int32_t>(3);
    page.SetText(String(u""));
    page.PushOffset = Point::Null;
    page.KeyInputMode = EventDialogComponent::KeyInputModes::Disable;
    Comment(w, EventData::ID_INVITE_MOOD_BONUS, EventData::ID_TOUR_MOOD_BONUS);
}

void CountMood(SubForm& w) {
    constexpr int32_t kPause = 20;
    int32_t& count = CountedMood(w);
    if (++w.frame_ >= kSkipFrom && Selects()) count = Mood(w);
    if (w.frame_ >= kPause) count = std::min(count + std::clamp((Mood(w) - count) / 20, 1, 100), Mood(w));
    if (count < Mood(w)) return;
    EnterMode(w, kCountingGain);
    AppData::PlaySe(R::Sound::COUNT);
}

void Book(const Ref<Human>& member, const Ref<TimeTable>& flight) {
    if (member->plan_ && member->plan_->state_ != TimeTable::States::Canceled) return;
    member->plan_ = flight;
    auto& seats = flight->passengerList_;
    auto seat = std::ranges::find(seats, member->GetCharacter(), [](const auto& one) { return one->chara_; });
    if (seat == seats.end()) seat = seats.insert(seat, New<TimeTable::Passenger>(member->Character()));
    (*seat)->human_ = member;
}

void WelcomeTour(SubForm& w) {
    const Ref<game::Airplane>& plane = w.tour_->airplane_;
    const auto flight = plane ? w.apdat_->GetTimeTable(plane, TimeTable::Types::Departure, false) : nullptr;
    for (const Ref<Human>& agent : w.apdat_->world_->GetObjects<Human>()) {
        if (agent->type_ != Human::TYPE_CUSTOMER || agent->inviteQuestId_ != w.quest_->id_) continue;
        agent->AddSatisfaction(Gain(w), nullptr);
        if (flight) Book(agent, flight);
    }
}

void Conclude(SubForm& w) {
    if (Gain(w) >= kPleased) {
        Comment(w, EventData::ID_INVITE_MOOD_GOOD, EventData::ID_TOUR_MOOD_GOOD);
    } else {
        Comment(w, EventData::ID_INVITE_MOOD_BAD, EventData::ID_TOUR_MOOD_BAD);
    }
    if (w.tour_) {
        WelcomeTour(w);
    } else if (!w.human_->IsDisposed()) {
        w.human_->AddSatisfaction(Gain(w), nullptr);
    }
    Close(w);
}

// One press can both complete the count and close the window.
void CountGain(SubForm& w) {
    constexpr int32_t kPause = 30;
    const int32_t target = Gain(w) * 100;
    const bool pressed = Selects();
    int32_t& count = CountedHundredths(w);
    if (++w.frame_ >= kSkipFrom && pressed) count = target;
    if (w.frame_ >= kPause) count = std::min(count + std::max((target - count) / 20, 50), target);
    if (count < target) return;
    PageOf(w).PushOffset = {};
    IsCounted(w) = true;
    if (pressed) Conclude(w);
}

void Update(SubForm& w) {
    constexpr std::array kSteps{Greet, CountMood, CountGain};
    kSteps.at(w.mode_)(w);
}

// ---- Drawing

Party Guests(const SubForm& w) {
    if (!w.tour_) return Party::Of({w.human_->charaId_});
    const Party members(w.tour_->members_.Length());
    std::ranges::transform(w.tour_->members_, members.begin(),
                           [](auto& row) { return row[TourData::kMember]; });
    return members;
}

void DrawGuests(SubForm& w, Graphics& g) {
    const Party party = Guests(w);
    DrawParty(w, g, party, kMiddle - (party.Length() - 1) * kApart / 2, kApart, R::Body::STAND_D);
    if (!IsCounted(w)) return;
    const int32_t verdict = Gain(w) < kPleased     ? Fukidashi::MANZOKU2
                            : Gain(w) < kDelighted ? Fukidashi::MANZOKU3
                                                   : Fukidashi::MANZOKU5;
    Fukidashi::Show(g, kMiddle, FloorOf(Stage(w)), 30, verdict, w.frame_);
}

void DrawSatisfaction(SubForm& w, Graphics& g) {
    constexpr int32_t kStrip = 1, kFill = 2;
    const int32_t y = Stage(w).Y + 8, count = CountedHundredths(w);
    const int32_t filled = Graph::Easing(1, 96, w.human_->GetInviteSatisfactionMax() * 100, count, 0);
    R::Com::PassBar()->DrawHorizontalLayer(g, 74, y, 100, kStrip, 0);
    if (count > 0) R::Com::PassBar()->DrawRepeat(g, 76, y, filled, -1, kFill);
    R::Com::Face()->Draw(g, 77, y - 1, count < 1000 ? 0 : count < 3000 ? 1 : 2, -1);
    const int32_t toCome = Gain(w) - count / 100;
    if (w.mode_ != kCountingGain || w.frame_ <= 2 || toCome < 1) return;
    GUtil::DrawNumImage(g, R::Com::Num18(), u"b", toCome, nullptr,
                        175 + Graph::Easing(-10, 0, 5, w.frame_ - 2, 100), y, 0, kFromLeft);
}

void DrawMood(SubForm& w, Graphics& g) {
    constexpr int32_t kFade = 10;
    const Rect& area = PageOf(w).TextArea;
    const bool isRising = w.mode_ == kCountingMood;
    for (const int32_t x : {64, 176}) {
        const auto small = pushed::Scale(g, 0.75f);
        R::SeasonChip::Tree()->DrawAnchor(g, x, area.Bottom() + 5, 0, kAround | Graphics::ANCHOR_BOTTOM);
    }
    DrawCaption(g, u"空港の雰囲気", kMiddle, area.Y + 10, kAround);
    if (!isRising && w.frame_ < R::Effect::ItemUseSuccess()->Length())
        R::Effect::ItemUseSuccess()->Draw(g, kMiddle, area.Y + 33, w.frame_, -1);
    const int32_t drop =
        isRising ? Graph::Easing(10, 0, kFade, w.frame_, 100) : ui::Util::Easing2(0, -2, 6, w.frame_, 100);
    const auto fading = pushed::Opacity(g, Graph::Easing(0, 255, kFade, w.frame_, 0), isRising);
    GUtil::DrawNumImage(g, R::Com::Num21(), CountedMood(w), kMiddle, area.Y + 28 + drop, 0, kAround);
}

void Draw(SubForm& w, Graphics& g) {
    if (w.mode_ == kGreeting) return DrawWelcome(w, g, Guests(w), kApart, Fukidashi::YOROSIKU);
    DrawGuests(w, g);
    DrawSatisfaction(w, g);
    DrawMood(w, g);
    GameView::AddTouch(GameView::ID_DLGSEL);
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = Prepare, .update = Update, .draw = Draw};

}  // namespace tarnwick::form::invitation
