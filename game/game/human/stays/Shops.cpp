// Shops with shelves and a till, and stalls at which one is served.
#include "game/data/items/PartsData.h"
#include "game/game/human/stays/Stay.h"
#include "game/ui/BodySet.h"

namespace tarnwick::game {

namespace stays {

namespace {

constexpr int32_t kShelves = 0, kTill = 1;  // node groups

// Customers without buildParts_ count as having no fast till, so the pointer is tested before its
// id.
bool HasFastTill(const Stay& s) {
    return s.agent.buildParts_ && s.agent.buildParts_->id_ == data::PartsData::ID_SPEED_REGI;
}

// Judge belongs to the shelf, because PayAtTill has none. A shop that lets its customers skip this
// step would get their money but no judgement.
void PickFromShelf(Stay& s, int32_t reach) {
    s.Wait(20);
    s.Judge();
    s.Act(10, reach, 0);
}

// After 20 + 10 + 10 = 40 frames the stay hands over to node 0 of the till group, where the same
// shop function runs again and takes its other branch.
Outcome Browse(Stay& s, int32_t reach) {
    PickFromShelf(s, reach);
    s.Wait(10);
    return s.MoveOn(kTill, 0);
}

// The clerk's frames begin at `idle`. Then come two for typing, one for taking the goods, and one for handing
// them back.
Outcome PayAtTill(Stay& s, int32_t idle) {
    s.Wait(10);
    // The fast till leaves out 10 + 5 + 24 + 5 = 44 frames, so the customer pays after 10 frames
    // instead of 54. With `idle` 1, the clerk types with frames 2 and 3, takes the goods with 4
    // and hands them back with 5.
    if (!HasFastTill(s)) {
        s.Set(kClerk, idle + 3);
        s.Act(10, Body::HAND_U, 0);
        s.Show(5, kClerk, idle);
        s.Alternate(3, 4, kClerk, idle + 1, idle + 2);
        s.Show(5, kClerk, idle);
    }
    s.Pay();
    s.Set(kClerk, idle + 4);
    s.Act(10, Body::HAND_U, 0);
    s.Reset(kClerk);
    return s.Done();
}

// Goes on from frame 6 of DRINK_U, which both callers show just before. The customer judges at the
// first sip, 40 frames before this ends.
void DrinkUp(Stay& s) {
    s.Judge();
    s.Act(20, Body::DRINK_U, 7);
    s.Act(10, Body::DRINK_U, 8);
    s.Wait(10);
}

}  // namespace

Outcome BuyBook(Stay& s) {
    constexpr int32_t kSeller = 1;
    if (s.group == kShelves) return Browse(s, Body::HAND_U);
    s.Wait(10);
    if (!HasFastTill(s)) {
        s.Reveal(kSeller);
        s.Act(10, Body::HAND_U, 0);
        s.Alternate(3, 4, kSeller, 3, 4);
    }
    s.Pay();
    s.Set(kSeller, 5);
    s.Act(10, Body::HAND_U, 0);
    // A suitcase is kept. Whatever else the customer has in hand gives way to a handbag, once,
    // when the book is handed over.
    if (s.Now() && !Human::IsSuitCase(s.agent.baggage_)) s.agent.baggage_ = Human::Baggages::HandBag;
    return s.Done();
}

Outcome BuyGift(Stay& s) {
    return s.group == kShelves ? Browse(s, Body::HAND_L) : PayAtTill(s, 2);
}

Outcome BuyGoods(Stay& s) {
    return s.group == kShelves ? Browse(s, Body::HAND_U) : PayAtTill(s, 1);
}

Outcome BuyClothes(Stay& s) {
    return s.group == kShelves ? Browse(s, Body::HAND_L) : PayAtTill(s, 1);
}

Outcome BuyGadget(Stay& s) {
    if (s.group != kShelves) return PayAtTill(s, 1);
    // Browse can't be used here, since it ends in MoveOn, and MoveOn has to be the last step.
    // Trying out the gadget must come before it.
    PickFromShelf(s, Body::HAND_L);
    s.Act(20, Body::HAND_L, 2);  // and tries it out
    return s.MoveOn(kTill, 0);
}

Outcome BuyTonic(Stay& s) {
    s.Pose(Body::STAND_U);
    s.Wait(10);
    // The fast till saves 16 + 4 + 16 + 16 = 52 frames here.
    if (!HasFastTill(s)) {
        s.Fiddle(2, Body::HAND_U);
        s.Wait(4);
        s.Alternate(2, 4, kClerk, 2, 3);
        s.Alternate(2, 4, kClerk, 4, 5);
    }
    s.Set(kClerk, 6);
    s.Pay();
    s.Act(10, Body::HAND_U, 0);
    s.Show(10, kClerk, 1);
    s.Act(10, Body::DRINK_U, 6);
    s.Sparkle(10);
    DrinkUp(s);
    s.Reset(kClerk);
    return s.Done();
}

Outcome BuyCan(Stay& s) {
    s.Pose(Body::STAND_U);
    s.Wait(10);
    s.Pay();
    s.Act(10, Body::HAND_U, 0);
    s.Wait(20);
    s.Act(10, Body::DRINK_U, 6);
    DrinkUp(s);
    return s.Done();
}

Outcome BuySweets(Stay& s) {
    s.Pose(Body::STAND_L);
    s.Wait(10);
    s.Judge();
    s.Act(10, Body::HAND_L, 2);
    s.Wait(4);
    s.Alternate(3, 4, kClerk, 4, 1);
    s.Alternate(3, 4, kClerk, 2, 3);
    s.Set(kClerk, 5);
    s.Pay();
    s.Act(20, Body::HAND_L, 0);
    s.Reset(kClerk);
    s.Wait(10);
    return s.Done();
}

// The money moves over the counter, and the box comes back the same way.
Outcome BuyLunchBox(Stay& s) {
    constexpr int32_t kOnCounter = 1, kBox = 5, kMoney = 6, kSlideFrames = 3;
    // Queues the movement in the object, so it takes no frames of the timeline. From {-6, 3} with
    // step {2, -1}, the money goes through {-4, 2} and {-2, 1} to {0, 0}. The box later takes the
    // same way back.
    const auto slide = [&](const Point& from, const Point& step) {
        if (!s.Now()) return;
        ChipObject& thing = s.Object(kOnCounter);
        thing.Offset = from;
        for (int32_t i = 1; i <= kSlideFrames; i++) {
            if (i > 1) thing.AddTask(Cue::Wait(1));
            thing.AddTask(Cue::SetOffset(from.X + step.X * i, from.Y + step.Y * i, 0));
        }
    };
    s.HideBag();
    s.Pose(Body::STAND_U);
    s.Wait(20);
    s.Reveal(kOnCounter, kMoney);
    if (s.Now()) s.Object(kOnCounter).Offset = {-8, 3};
    s.Act(10, Body::HAND_U, 2);
    s.Set(kClerk, 4);
    slide({-6, 3}, {2, -1});
    // The slide has only just been queued at this instant, so its length is passed on as the delay
    // of the payment.
    s.Pay(kSlideFrames);
    s.Act(15, Body::HAND_U, 0);
    s.Conceal(kOnCounter);

    s.Alternate(3, 4, kClerk, 2, 3);
    s.Set(kClerk, 4);
    s.Reveal(kOnCounter, kBox);
    slide({0, 0}, {-2, 1});
    s.Judge(kSlideFrames);
    s.Act(15, Body::HAND_U, 0);
    s.Conceal(kOnCounter);
    s.Show(10, kClerk, 1);
    return s.DoneAndTidied();
}

}  // namespace stays

using namespace stays;

// ---- What was bought, piece by piece

void Human::Pick(Task& task, int32_t seb) {
    Stay s(*this, task);
    for (size_t i = 0; i < buildGoods_.size(); i++) {
        // The first piece is taken at once, and each further one needs 10 frames of standing
        // before its own 10. Three pieces take 10 + 20 + 20 = 50 frames. Judge comes with the last
        // piece, so an empty list leads to no judgement.
        if (i > 0) s.Act(10, ui::BodySet::GetSeb(Body::CARRY_STAND_U, ui::BodySet::GetDir(seb)), 0);
        if (s.Now()) {
            isCarry_ = true;
            TakeInHand(s, *buildGoods_[i], true);
        }
        if (i + 1 == buildGoods_.size()) s.Judge();
        s.Act(10, seb, 3);
    }
}

void Human::Put(Task& task, int32_t seb) {
    Stay s(*this, task);
    if (s.Now()) isCarry_ = false;
    // Runs backwards, so the piece picked last is put down first. The test comes before the
    // decrement, which keeps the unsigned index from wrapping when there are no goods.
    for (size_t i = buildGoods_.size(); i-- > 0;) {
        if (i + 1 < buildGoods_.size()) s.Act(10, seb, 0);
        if (s.Now()) TakeInHand(s, *buildGoods_[i], true);
        s.Act(10, seb, 3);
    }
}

}  // namespace tarnwick::game
