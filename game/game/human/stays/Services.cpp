// The small errands of a traveller.
#include "framework/component/WorldComponent.h"
#include "framework/world/Camera.h"
#include "game/game/human/Wallet.h"
#include "game/game/human/stays/Stay.h"
#include "game/map/effect/MyEffect.h"
#include "game/ui/AppData.h"

namespace tarnwick::game::stays {

namespace {

// The difference is taken before SetMoney, as it would be 0 afterwards. With 120 in the wallet and
// a maximum of 500, the wallet goes to 500 and the effect gets 380.
void RefillWallet(Human& customer) {
    const int32_t drawn = customer.MoneyMax() - customer.Money();
    customer.SetMoney(customer.MoneyMax());
    const Point figure = PlaceOfFigure(customer);
    map::effect::MyEffect::AddSurplus(figure.X, figure.Y, figure.H, drawn, false);
    const PointF& at = customer.Position;
    // The sound plays only if a square of 40 by 40 round the customer is in view. H lifts its
    // middle: at X 100, Y 200 and H 10, it begins at 80, 170.
    if (customer.GetWorld().Camera().CheckHitRect(at.X - 20, at.Y - at.H - 20, 40, 40))
        ui::AppData::PlaySe(R::Sound::COUNT);
}

// Puts the agent there at once, without walking.
void MoveTo(Stay& s, int32_t nodeGroup, bool turnedRound) {
    Point place;
    int32_t dir = 0;
    s.facility->GetUsagePosition(nodeGroup, 0, place, dir);
    s.agent.Position = place;
    // Two steps further is the opposite direction. The remainder brings a sum past the last
    // direction back to the first ones.
    s.agent.dir_ = (dir + (turnedRound ? 2 : 0)) % Dir::END;
}

}  // namespace

Outcome WithdrawMoney(Stay& s) {
    s.Pose(Body::STAND_L);
    s.Wait(10);
    s.Fiddle(4, Body::HAND_L);
    s.Act(4, Body::HAND_L, 2);
    s.Wait(20);
    // Reached after 10 + 32 + 4 + 20 = 66 frames. Without Now, the refill and its effect would
    // come again in every frame.
    if (s.Now()) RefillWallet(s.agent);
    s.Act(10, Body::HAND_L, 0);
    s.Wait(10);
    return s.Done();
}

Outcome AskTheWay(Stay& s) {
    s.Pose(Body::STAND_U);
    s.Show(4, kClerk, 2);  // a bow
    s.Show(10, kClerk, 3);
    s.Show(4, kClerk, 2);
    s.Show(10, kClerk, 1);
    s.Fiddle(2, Body::HAND_U);
    s.Wait(4);
    s.Show(10, kClerk, 4);
    s.Alternate(6, 4, kClerk, 5, 4);
    s.Judge();
    s.Show(10, kClerk, 4);
    // The parting bow is queued in the clerk itself, and its waits add up to 22 frames. None of
    // them count in the stay, so the customer can leave while the clerk still bows.
    s.Start(kClerk, {Cue::Wait(4), Cue::SetFrame(2), Cue::Wait(4), Cue::SetFrame(3), Cue::Wait(10),
                     Cue::SetFrame(2), Cue::Wait(4), Cue::Reset()});
    return s.Done();
}

// The customer pays at the panel, and then goes to the locker.
Outcome UseLocker(Stay& s) {
    s.HideBag();
    s.Pose(Body::STAND_U);
    s.Wait(20);
    // Both halves of the errand run through this function. Group 0 takes the money and hands over
    // to any node of group 1, where the customer judges.
    if (s.group == 0) {
        s.Pay();
        s.Fiddle(4, Body::HAND_U);
        s.Act(4, Body::HAND_U, 2);
        s.Wait(10);
        return s.MoveOn(1);
    }
    s.Act(10, Body::HAND_U, 1);
    s.Act(10, Body::HAND_U, 2);
    s.Wait(10);
    s.Judge(10);
    s.Act(20, Body::HAND_U, 0);
    s.Wait(10);
    s.Act(10, Body::HAND_U, 2);
    s.Act(10, Body::HAND_U, 1);
    s.Wait(10);
    return s.Done();
}

// Node 0 is the counter. If it is taken, a customer first fills in a form. With that he is served at either
// node, as somebody from the line may have taken the counter meanwhile.
Outcome PostParcel(Stay& s) {
    s.HideBag();
    s.Pose(Body::STAND_U);
    s.Wait(20);
    if (s.node != 0 && s.agent.lastStayModelId_ != ChipModel::ID_POST) {
        s.Act(4, Body::HAND_U, 1);
        // The counter part calls Judge as well, but JudgeOnce lets only the first call in a visit
        // count.
        s.Judge();
        s.Act(10, Body::HAND_U, 0);
        s.Wait(10);
        return s.MoveOn(0, 0);
    }
    s.Set(kClerk, 5);
    s.Pay();
    s.Act(10, Body::HAND_U, 0);
    s.Show(10, kClerk, 1);
    s.Alternate(3, 4, kClerk, 2, 3);
    s.Show(4, kClerk, 1);
    s.Set(kClerk, 6);
    s.Judge();
    s.Act(10, Body::HAND_U, 1);
    s.Show(10, kClerk, 1);
    return s.Done();
}

Outcome Rent(Stay& s) {
    s.Wait(10);
    s.Alternate(4, 4, kClerk, 3, 4);
    s.Set(kClerk, 5);
    s.Pay();
    s.Act(10, Body::HAND_U, 0);
    s.Reset(kClerk);
    s.Wait(10);
    return s.Done();
}

Outcome HaveShoesShined(Stay& s) {
    // The first two are indices of moving parts, while kChair is a node group for MoveTo.
    constexpr int32_t kShoes = 0, kShiner = 1, kChair = 1;
    s.HideBag();
    s.Pose(Body::SIT_U, 0, {0, 0, 8});
    s.Act(10, Body::STAND_L, 0);
    // The seat is taken once, after the 10 standing frames. From then on the sitting pose set at
    // the top shows, as no later step replaces it.
    if (s.Now()) MoveTo(s, kChair, false);
    s.Wait(4);
    s.Reveal(kShoes);
    s.Wait(4);

    const auto dip = [&] {
        s.Alternate(1, 4, kShiner, 3, 4);
        s.Show(4, kShiner, 3);
    };
    dip();
    s.Alternate(6, 2, kShiner, 5, 6);
    dip();
    s.Show(4, kShiner, 7);
    s.Alternate(2, 2, kShiner, 8, 7);
    s.Alternate(1, 4, kShiner, 8, 7);
    s.Show(4, kShiner, 8);
    s.Alternate(6, 2, kShiner, 9, 10);
    s.Sparkle(12);
    s.Show(2, kShiner, 11);
    s.Wait(30);
    // Brings the customer back from the chair to group 0, facing away from it, before the stay
    // ends.
    if (s.Now()) MoveTo(s, 0, true);
    return s.DoneAndTidied();
}

Outcome SeeDoctor(Stay& s) {
    s.Wait(120);
    return s.Done();
}

Outcome UseToilet(Stay& s) {
    s.Pose(Body::STAND_U);
    s.Wait(40);
    return s.DoneAndTidied();
}

}  // namespace tarnwick::game::stays
