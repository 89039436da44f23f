// The neighbours who drop in today without flying: how many, who, and when.
#include "base/teskel/graph/Graph.h"
#include "base/teskel/util/collections/ArrayUtil.h"
#include "game/S.h"
#include "game/data/story/GameEventData.h"
#include "game/game/events/Fair.h"
#include "game/game/flights/Reserver.h"
#include "game/ui/appdata/Flights.h"

namespace tarnwick::ui {

using namespace flights;
using data::GameEventData;
using game::Fair;
using velto::teskel::graph::Graph;

namespace {

using Guests = std::vector<Character*>;

// Draws up the day's guests and makes a Reserver for each. PickGuestCount multiplies the usual
// number by a random turnout and adds the effect of a fair; MakeGuestReservers then fills the list
// with fair visitors, residents and newcomers, shuffles it and picks the times. notComeCount_
// links the days: it raises a resident's chance in the lottery and returns to 0 when he is
// invited. This minimum holds before the fair's effect is added.
constexpr int32_t kFewest = 3;

// In hundredths of a guest. Each further guest needs two points of popularity more than the one before.
int32_t UsualGuests() {
    int32_t guests = 200;
    // Up to a popularity of 15 it stays at two guests. At 37, the 22 points above that pay for one
    // guest at 10 and one at 12, which makes 400; at 20, the 5 points buy half a guest, which
    // makes 250.
    for (int32_t left = S::Popularity() - 15, price = 10; left > 0; left -= price, price += 2)
        guests += std::min(left, price) * 100 / price;
    return guests + (AppData::CheckGW() ? 1000 : 0);
}

// How many of the usual guests come today, in percent.
int32_t PickTurnout() {
    int32_t low = 80, high = 120;
    if (S::Advertise() != -1 && S::AdvertiseMonth() >= 0) {
        const int32_t advertised = Graph::Easing(140, 100, 1, S::AdvertiseMonth() - 1, -40);
        low = std::max(low, advertised);
        // Lifting both ends keeps the range valid. From 120 on, low and high are equal and chance
        // has no more say.
        high = std::max(high, advertised);
    }
    int32_t more = AppData::CheckGW() ? 20 : 0;
    for (const GameEventData& event : GameEventData::data())
        if (event.execute_) more += 2 * event.effects_[GameEventData::EFFIDX_GUEST];
    // The + 1 lets the upper end be drawn too.
    return low + more + VfUtil::Random(high - low + 1);
}

int32_t PickGuestCount(const Fair* fair) {
    const int32_t hundredths = PickTurnout() * UsualGuests() / 100;
    // The remainder becomes a chance: 440 hundredths give four guests and, in 40 of 100 cases, a
    // fifth.
    const int32_t count = std::max(hundredths / 100 + (VfUtil::Random(100) < hundredths % 100), kFewest);
    const int32_t bonus = fair ? (fair->effect_ - 50) * 40 / 100 : 0;
    // The bonus counts twice, as heads and as percent. An effect of 75 gives a bonus of 10, and 20
    // guests become 20 + 10 + 2 = 32. An effect of 50 changes nothing.
    return count + bonus + count * bonus / 100;
}

void AddFairVisitors(Guests& guests, const Fair& fair, int32_t count) {
    for (const int32_t id : fair.customers_) {
        Character& chara = Character::Get(id);
        const int32_t usual = chara.Check(Character::FLAG_RESIDENT) ? 20 : 10;
        const int32_t affinity = fair.GetCharaAffinity(id);
        // Residents come to 10, 20 or 24 percent of the count, others to 5, 10 or 12, for a
        // negative, neutral or positive affinity.
        const int32_t percent = affinity < 0 ? usual / 2 : affinity > 0 ? usual * 120 / 100 : usual;
        // Enters the same character several times: 24 percent of 50 makes 12 visits. Everybody on
        // the fair's list comes at least once.
        guests.insert(guests.end(), static_cast<size_t>(std::max(percent * count / 100, 1)), &chara);
        // Reset before AddResidents reads it, so that a resident who visits the fair has only the
        // usual weight in the lottery.
        chara.notComeCount_ = 0;
    }
}

// With each day on which somebody didn't come, he becomes twice as likely to be chosen.
void AddResidents(Guests& guests, int32_t count) {
    constexpr int32_t kUsual = Lottery<Character*>::kUsual, kMostDoublings = 17;
    Lottery<Character*> residents;
    for (Character* resident : Character::residents_)
        if (IsFound(*resident))
            residents.Add(resident, kUsual << std::clamp(resident->notComeCount_, 0, kMostDoublings));
    // Fair visitors are already in the list and count here. If they reach the number alone, no
    // residents are drawn.
    while (CountOf(guests) < count) {
        const auto lot = residents.Pick();
        // Without a lot to draw the loop would never end.
        if (!lot) return;
        guests.push_back(lot->prize);
        // The first draw uses up the bonus for staying away. Later draws make the same resident
        // less likely each time, but he can still come again.
        if (lot->weight > kUsual) {
            lot->weight = kUsual;
        } else {
            lot->Fade(90);
        }
    }
}

void AddNewcomers(Guests& guests) {
    // These come on top of the count.
    for (Character* resident : Character::residents_)
        if (!IsFound(*resident) && resident->stealthCome_) guests.push_back(resident);
}

}  // namespace

// One guest in ten comes early, unless a fair has its own queue at that time. Newcomers come before noon.
void AppData::MakeGuestReservers() {
    constexpr int32_t kMorning = 9, kNoon = 12;
    const GameCalender now = GetGameCalendar();
    const Fair* fair = fair_ && fair_->beginTime_ <= now.GetTimeInMillis() ? fair_.Get() : nullptr;
    const int32_t count = PickGuestCount(fair);

    Guests guests;
    if (fair) AddFairVisitors(guests, *fair, count);
    AddResidents(guests, count);
    AddNewcomers(guests);
    // Has to run before the loop below, which sets those who were invited back to 0; only the
    // others keep the extra day.
    for (Character* resident : Character::residents_)
        if (IsFound(*resident)) resident->notComeCount_++;
    velto::teskel::util::ArrayUtil::Shuffle(guests);

    const int32_t lastHour = Graph::Easing(16, 18, 2, count - kFewest, 0);
    // Counts down through the shuffled list, so chance decides who is early. With 25 guests there
    // are two, with 5 there is one.
    for (int32_t early = fair ? 0 : std::max(count / 10, 1); Character * guest : guests) {
        const bool isEarly = early-- > 0;
        const int32_t from = isEarly ? HotelTime::OPEN_HOUR : kMorning;
        // Noon goes before the other limits: a newcomer among the early guests may come at any
        // time from opening until noon.
        const int32_t to = guest->stealthCome_ ? kNoon : isEarly ? kMorning : lastHour;
        guest->notComeCount_ = 0;
        AddReserver(guest->id_, AnyTimeBetween(now.At(from), now.At(to)), true, -1);
    }
    MakeGuestCars(false);
}

// Shared by both kinds of guests: those on foot come with gate set and -1 as vehicle, those from
// MakeGuestCars without it and with a vehicle's id.
Ref<game::Reserver> AppData::AddReserver(int32_t charaId, int64_t time, bool gate, int32_t vehicleId) {
    const Ref<game::Reserver> party = reservers_.emplace_back(New<game::Reserver>(charaId));
    party->time_ = time;
    party->apeearGate_ = gate;
    party->guest_ = true;
    party->vehicleId_ = vehicleId;
    return party;
}

int32_t AppData::GetGuestCustomerDemand(int32_t month) {
    return GetSeason(month) == SEASON_WINTER ? 80 : 100;
}

// More and more guests come in from opening time until four in the afternoon, then fewer until eight.
int32_t AppData::GetGuestInRatio() {
    constexpr int32_t kOpening = 7 * 60, kPeak = 16 * 60, kOver = 20 * 60;
    const int32_t minute = GetGameCalendar().MinuteOfDay();
    const int32_t rush = minute < kPeak ? Graph::Easing(100, 150, kPeak - kOpening, minute - kOpening, 0)
                                        : Graph::Easing(150, 0, kOver - kPeak, minute - kPeak, 0);
    // Whole numbers only: a rush of 100 gives 5, one of 150 gives 7.
    return rush * 5 / 100;
}

float AppData::GetGuestInHour() {
    // Added up in float, so the result may differ from 2.3f in its last digits; don't compare it
    // for equality.
    return 2 + 0.1f + 0.1f + 0.1f;
}

}  // namespace tarnwick::ui
