// human_ is an invited guest, or the first of a tour. After the greeting the mood of the airport is counted
// up, and then the satisfaction with which that lets the visit begin.
#include "base/teskel/graph/Graph.h"
#include "game/data/flights/TourData.h"
#include "game/data/story/EventData.h"
#include "game/data/story/QuestData.h"
#include "game/form/windows/notices/Notice.h"
#include "game/form/windows/shared/Lines.h"
#include "game/game/Human.h"
#include "game/game/events/Welcome.h"
#include "game/ui/Fukidashi.h"
#include "game/ui/GUtil.h"
#include "game/ui/Util.h"

namespace tarnwick::form::invitation {
namespace {

using namespace notice;
using data::EventData;
using data::QuestData;
using data::TourData;
namespace welcome = game::welcome;
using ui::Fukidashi;
using ui::GUtil;
using velto::teskel::graph::Graph;
using velto::teskel::type::Point;

// Runs through the scenes in this order, and never back. Prepare fixes the mood and the gain once;
// the two counting scenes only move displayed figures towards them, and Finish applies the gain. A
// guest without a quest never leaves kGreeting: Greet closes the window, and Finish merely follows
// him.
enum Scene { kGreeting, kCountingMood, kCountingGain };

constexpr int32_t kSkipFrom = 10;  // the frame of a count from which a key completes it
constexpr int32_t kDelighted = 15;
constexpr int32_t kApart = 16;

// mood and gain are the results, the counted fields what the screen shows so far. The gain is
// counted in hundredths of a point so that the bar moves smoothly: a gain of 7 is complete at 700.
struct State {
    Scene scene = kGreeting;
    int32_t frame = 0;
    data::TourData* tour = nullptr;  // null for a single guest
    int32_t mood = 0, countedMood = 0;
    int32_t gain = 0, countedHundredths = 0;
    bool isCounted = false;
};

void Prepare(SubForm& w, State& state) {
    w.quest_ = QuestData::Find(w.human_->inviteQuestId_);
    if (w.quest_ && w.quest_->type_ == QuestData::Types::Tour) state.tour = &w.quest_->Tour();
    Announce(w, state.tour ? String(u"ツアー客") : String(u"招待客"),
             u"<co=3c64c8><0></co>さんが<br>いらっしゃいました!!",
             state.tour ? state.tour->GetGroupName() : w.human_->GetName(), SubForm::EVENT_HOTEL);
    // Without a quest there is nothing to count; mood and gain stay 0, and Greet ends the window
    // after the greeting.
    if (!w.quest_) return;
    state.mood = w.apdat_->GetAirportMood();
    state.gain = welcome::PickGain(*w.quest_, *w.human_, state.mood);
}

void Greet(SubForm& w, State& state) {
    EventDialogComponent& page = PageOf(w);
    if (!page.IsFinished()) return;
    if (!w.quest_) return w.Close();
    // Leaving the greeting here makes the steps below happen once.
    Enter(state, kCountingMood);
    page.SetText(String(u""));
    page.PushOffset = Point::Null;
    // From now on the counting scenes read the keys themselves through Selects, so the component
    // must not react to them as well.
    page.KeyInputMode = EventDialogComponent::KeyInputModes::Disable;
    welcome::Comment(*w.quest_, *w.human_, EventData::ID_INVITE_MOOD_BONUS, EventData::ID_TOUR_MOOD_BONUS);
}

void CountMood(State& state) {
    constexpr int32_t kPause = 20;
    int32_t& count = state.countedMood;
    // The frame advances on every call, but a key is looked at only from kSkipFrom on, so a press
    // left over from the greeting does not skip the count.
    if (++state.frame >= kSkipFrom && Selects()) count = state.mood;
    // Each step is a twentieth of what is left, from 1 to 100. A mood of 500 goes to 25 and then
    // to 48, as 475 / 20 is 23. The lower bound lets the count arrive at all, and the outer min
    // holds it at the target after a key has completed it.
    if (state.frame >= kPause)
        count = std::min(count + std::clamp((state.mood - count) / 20, 1, 100), state.mood);
    if (count < state.mood) return;
    Enter(state, kCountingGain);
    AppData::PlaySe(R::Sound::COUNT);
}

// One press can complete the counting and close the window.
void CountGain(SubForm& w, State& state) {
    constexpr int32_t kPause = 30;
    const int32_t target = state.gain * 100;
    const bool pressed = Selects();
    int32_t& count = state.countedHundredths;
    if (++state.frame >= kSkipFrom && pressed) count = target;
    // The step is at least 50, half a point: a target of 700 starts with 50, as 700 / 20 is only
    // 35, while 2000 starts with 100.
    if (state.frame >= kPause) count = std::min(count + std::max((target - count) / 20, 50), target);
    if (count < target) return;
    PageOf(w).PushOffset = {};
    // Lets DrawGuests show the verdict, which would otherwise give away the result during the
    // count.
    state.isCounted = true;
    if (pressed) w.Close();
}

void Update(SubForm& w, State& state) {
    if (state.scene == kGreeting) return Greet(w, state);
    state.scene == kCountingMood ? CountMood(state) : CountGain(w, state);
}

// Applies the gain chosen in Prepare and not the counted figure, so the result does not depend on
// how far the display has run.
void Finish(SubForm& w, State& state) {
    if (w.quest_) welcome::Please(*w.quest_, *w.human_, state.gain);
    Follow(w.human_);
}

// ---- Drawing

Party Guests(const SubForm& w, const State& state) {
    if (!state.tour) return Party::Of({w.human_->charaId_});
    const Party members(state.tour->members_.Length());
    // Takes just the kMember column of each row, in the order of the tour.
    std::ranges::transform(state.tour->members_, members.begin(),
                           [](auto& row) { return row[TourData::kMember]; });
    return members;
}

void DrawGuests(const SubForm& w, const State& state, Graphics& g) {
    const Party party = Guests(w, state);
    // Centres the row: three guests stand at kMiddle - 16, kMiddle and kMiddle + 16.
    DrawParty(w, g, party, kMiddle - (party.Length() - 1) * kApart / 2, kApart, R::Body::STAND_D);
    if (!state.isCounted) return;
    // The tests run upwards, so kPleased must stay below kDelighted for the middle verdict to
    // appear. A gain equal to a limit belongs to the group above it.
    const int32_t verdict = state.gain < welcome::kPleased ? Fukidashi::MANZOKU2
                            : state.gain < kDelighted      ? Fukidashi::MANZOKU3
                                                           : Fukidashi::MANZOKU5;
    Fukidashi::Show(g, kMiddle, FloorOf(Stage(w)), 30, verdict, state.frame);
}

void DrawSatisfaction(const SubForm& w, const State& state, Graphics& g) {
    constexpr int32_t kStrip = 1, kFill = 2;
    const int32_t y = Stage(w).Y + 8, count = state.countedHundredths;
    // The maximum is in points and is multiplied by 100 to match the count. The length starts at 1
    // and not at 0, which is why the fill is drawn only once count is above 0.
    const int32_t filled = Graph::Easing(1, 96, w.human_->GetInviteSatisfactionMax() * 100, count, 0);
    R::Com::PassBar()->DrawHorizontalLayer(g, 74, y, 100, kStrip, 0);
    if (count > 0) R::Com::PassBar()->DrawRepeat(g, 76, y, filled, -1, kFill);
    // The face changes at 10 and at 30 points.
    R::Com::Face()->Draw(g, 77, y - 1, count < 1000 ? 0 : count < 3000 ? 1 : 2, -1);
    // Rounding the count down keeps the last point on show until it is complete: with a gain of 7
    // and a count of 650, 1 is still to come.
    const int32_t toCome = state.gain - count / 100;
    // The number waits for two frames and then slides in from 10 units to the left.
    if (state.scene != kCountingGain || state.frame <= 2 || toCome < 1) return;
    GUtil::DrawNumImage(g, R::Com::Num18(), u"b", toCome, nullptr,
                        175 + Graph::Easing(-10, 0, 5, state.frame - 2, 100), y, 0, kFromLeft);
}

void DrawMood(const SubForm& w, const State& state, Graphics& g) {
    constexpr int32_t kFade = 10;
    const Rect& area = PageOf(w).TextArea;
    const bool isRising = state.scene == kCountingMood;
    for (const int32_t x : {64, 176}) {
        const auto small = pushed::Scale(g, 0.75f);
        R::SeasonChip::Tree()->DrawAnchor(g, x, area.Bottom() + 5, 0, kStanding);
    }
    DrawCaption(g, u"空港の雰囲気", kMiddle, area.Y + 10, kAround);
    // Plays only after the mood has been counted, and the length test stops it behind its last
    // frame.
    if (!isRising && state.frame < R::Effect::ItemUseSuccess()->Length())
        R::Effect::ItemUseSuccess()->Draw(g, kMiddle, area.Y + 33, state.frame, -1);
    // During the count the number moves up into place from 10 units below; in the next scene it
    // shifts by 2 instead.
    const int32_t drop = isRising ? Graph::Easing(10, 0, kFade, state.frame, 100)
                                  : ui::Util::Easing2(0, -2, 6, state.frame, 100);
    // isRising limits the fade to the counting of the mood, so the finished number does not fade
    // in a second time.
    const auto fading = pushed::Opacity(g, Graph::Easing(0, 255, kFade, state.frame, 0), isRising);
    GUtil::DrawNumImage(g, R::Com::Num21(), state.countedMood, kMiddle, area.Y + 28 + drop, 0, kAround);
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    if (state.scene == kGreeting) return DrawWelcome(w, g, Guests(w, state), kApart, Fukidashi::YOROSIKU);
    DrawGuests(w, state, g);
    DrawSatisfaction(w, state, g);
    DrawMood(w, state, g);
    // Reached only in the counting scenes, where Update waits for Selects.
    GameView::AddTouch(GameView::ID_DLGSEL);
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = WithState<Prepare>,
                                    .update = WithState<Update>,
                                    .draw = WithState<Draw>,
                                    .finish = WithState<Finish>};

}  // namespace tarnwick::form::invitation
