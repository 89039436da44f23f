// People who are new to the airport. human_ has come for the first time, or is the aircraft of a guest
// airline_ with the characters of list1_ aboard; the kind of customer in list1_ will come from now on.
#include "base/teskel/graph/Graph.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/CityData.h"
#include "game/data/people/Character.h"
#include "game/data/people/Titles.h"
#include "game/form/windows/notices/Notice.h"
#include "game/game/flights/TimeTable.h"
#include "game/ui/AppDraw.h"
#include "game/ui/Fukidashi.h"

namespace tarnwick::form {

using namespace notice;
using data::Character;
using game::Human;
using ui::Fukidashi;

namespace {

constexpr int32_t kApart = 20;

}  // namespace

// Draws the members from x onwards, each `step` further: with x 140 and step 20 they stand at 140,
// 160 and 180. An empty party draws nothing.
void notice::DrawParty(const SubForm& w, Graphics& g, const Party& party, int32_t x, int32_t step,
                       int32_t pose) {
    for (const int32_t id : party) {
        const Character& member = Character::Get(id);
        const int32_t floor = FloorOf(Stage(w)), frame = w.loopCounter_ / 4;
        // Only these members can take the pose that was asked for. The others are drawn as
        // residents with the talking picture, even while the party walks.
        if (member.talk_ == -1 || member.bodies_[0] != -1) {
            // The picture changes every four updates, and Mod keeps it within the length of this
            // pose.
            ui::AppDraw::DrawChara(g, x, floor, pose, Mod(frame, R::Body::seb()[pose]->Length()), member);
        } else {
            ui::AppDraw::DrawResident(g, x, floor, R::Resident::TALK, 0, member);
        }
        x += step;
    }
}

void notice::DrawWelcome(const SubForm& w, Graphics& g, const Party& party, int32_t step, int32_t balloon) {
    constexpr int32_t kHostess = 100, kGuest = 140, kWay = 60, kWalk = 40, kBow = 20;
    // The offset shrinks from 60 to 0 during the first 40 draws, so the party starts at x 200 and
    // stops at 140.
    const int32_t x = kGuest + velto::teskel::graph::Graph::Easing(kWay, 0, kWalk, w.draw_, 0);
    const bool isThere = w.draw_ >= kWalk;
    const auto onStage = ClipTo(g, Stage(w));
    DrawParty(w, g, party, x, step, isThere ? R::Body::STAND_D : R::Body::WALK_D);
    R::Com::TavisaBow()->Draw(g, kHostess, FloorOf(Stage(w)), w.draw_ / kBow % 2, -1);
    // The balloon's own count starts at 0 on arrival: at draw_ 45 it is 5.
    if (isThere) Fukidashi::Show(g, x, FloorOf(Stage(w)), 30, balloon, w.draw_ - kWalk);
}

namespace customer_coming {
namespace {

// Filled once by Prepare and read by each Draw, so the picture needn't work out again who has
// come.
struct State {
    Party guests;
};

// Null without an airline, and for any airline but these two. The caller then uses the text about
// passengers in general.
const Character* StarOf(const data::AirlineData* airline) {
    const int32_t id = airline ? airline->id_ : -1;
    if (id == data::AirlineData::ID_GORREL) return Character::Find(Character::ID_GORREL);
    return id == data::AirlineData::ID_ZENTRIK ? Character::Find(Character::ID_ZENTRIK) : nullptr;
}

void Prepare(SubForm& w, State& state) {
    const auto announce = [&](const String& text, const String& name) {
        Announce(w, u"来客", text, name, SubForm::EVENT_HOTEL);
    };
    // Somebody who isn't an aircraft is the only guest. For an aircraft, human_ is just the
    // vehicle, and the guests come from list1_.
    if (w.human_->type_ != Human::TYPE_PLANE) {
        state.guests = Party::Of({w.human_->charaId_});
        return announce(u"<co=3c64c8><0></co>さんが<br>初めて訪れました!!", w.human_->GetName());
    }
    state.guests = w.list1_;
    if (const Character* star = StarOf(w.airline_))
        return announce(u"<co=3c64c8><0></co>さんが<br>訪れました!!", star->name_);
    // This text has no "<0>" to fill, so there is no name to pass.
    announce(u"飛行船の乗客が<br>訪れました!!", nullptr);
}

// The plan_ of an aircraft that has landed is its departure. Who came with it is listed in the arrival.
void FollowFirstPassenger(SubForm& w) {
    if (!w.human_->plan_) return;
    const auto& arrivals = w.apdat_->arriveTimeTable_;
    // The way back from departure to arrival is a search, as the link is followed from the
    // arrival's side. If no arrival matches, or nobody was aboard, the camera stays where it is.
    const auto arrival =
        std::ranges::find(arrivals, w.human_->plan_, [](const auto& flight) { return flight->departure_; });
    if (arrival == arrivals.end() || (*arrival)->passengerList_.empty()) return;
    Follow((*arrival)->passengerList_.front()->human_);
}

void Meet(SubForm& w) {
    Character* chara = w.human_->GetCharacter();
    // No character means that there is nobody to meet, as with an aircraft, so only the camera
    // moves.
    if (!chara) return FollowFirstPassenger(w);
    chara->Meet();
    Follow(w.human_);
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    DrawWelcome(w, g, state.guests, kApart, Fukidashi::WAKUWAKU);
}

}  // namespace

extern constexpr WindowKind kWindow{
    .prepare = WithState<Prepare>, .update = CloseOnceRead, .draw = WithState<Draw>, .finish = Meet};

}  // namespace customer_coming

namespace new_customer {
namespace {

using data::CityData;

String TextWithFlag(const CityData& city) {
    const String text = SubForm::LT(
        u"<pic=city,$0><co=3c64c8><1></co>の<br>"
        u"<co=3c64c8><0></co>さんが<br>客層に追加されました!!");
    // The icon goes in after the translation, so the text given to LT is the same for every city.
    // Icon 7 turns the start into "<pic=city,7>".
    return text.Replace(u"$0", String::Of(city.icon_));
}

void Prepare(SubForm& w) {
    const Character& chara = Character::Get(w.list1_[0]);
    const CityData* city = CityData::Find(chara.city_);
    const String text = city ? TextWithFlag(*city)
                             : String(u"<1>在住の<br><co=3c64c8><0></co>さんが<br>客層に追加されました!!");
    // Without a city of their own, the customer is said to live in the city ID_MY.
    const String home = (city ? *city : CityData::Get(CityData::ID_MY)).name_;
    // The tab separates the parts: the name fills "<0>", and the home fills "<1>".
    Announce(w, u"新しい客層", text, NameBesideFlag(chara) + u"\t" + home, SubForm::EVENT_HAPPY_HOTEL);
}

void Find(SubForm& w) {
    Character::Get(w.list1_[0]).Discover();
}

void Draw(const SubForm& w, Graphics& g) {
    DrawParty(w, g, w.list1_, kMiddle, kApart, R::Body::WALK_D);
    Fukidashi::Show(g, kMiddle, FloorOf(Stage(w)), 26, Fukidashi::YOROSIKU, w.loopCounter_);
}

}  // namespace

extern constexpr WindowKind kWindow{
    .prepare = Prepare, .update = CloseOnceRead, .draw = Draw, .finish = Find};

}  // namespace new_customer
}  // namespace tarnwick::form
