// Ordering, waiting for the cook, and eating and drinking one dish after the other.
#include "framework/util/VfUtil.h"
#include "game/data/items/GoodsData.h"
#include "game/game/human/stays/Stay.h"
#include "game/map/building/food/Bar.h"
#include "game/map/building/food/Cafe.h"
#include "game/map/building/food/Dining.h"
#include "game/map/building/food/Restaurant.h"
#include "game/map/building/food/Sushi.h"
#include "game/ui/BodySet.h"

namespace tarnwick::game {

using data::GoodsData;
using map::building::Dish;

namespace stays {

using namespace map::building;
using ui::BodySet;
using velto::framework::util::VfUtil;

namespace {

// Plays a customer's visit to a place that serves food, from the order to the empty plates. A
// timeline is gone through again on every frame, so changes to shared state sit behind s.Now(). In
// the café and the dining hall guests fetch their food and move on to a seat. At the bar, the
// sushi counter and in the restaurant they sit down first and share one server, who is claimed
// through a target field and free while it holds kNobody. Except for sushi, Consume then works off
// the dishes at the seat through Human::Eat and Human::Drink.
constexpr int32_t kNobody = -1;
// In the café group 1 holds the chairs, in the dining hall the counter where the meal is handed
// out.
constexpr int32_t kCounter = 0, kSecondStop = 1;  // node groups where one serves oneself

// ---- The order

std::vector<int32_t> OrderOf(const Human& customer) {
    std::vector<int32_t> ids;
    for (const GoodsData* goods : customer.buildGoods_)
        ids.push_back(goods->id_);
    return ids;
}

int32_t FirstDish(const Human& customer) {
    return customer.buildGoods_.empty() ? -1 : customer.buildGoods_.front()->id_;
}

bool IsOfCategory(int32_t goodsId, int32_t category) {
    // An id that Find doesn't know belongs to no category, so Consume has it eaten rather than
    // drunk.
    const GoodsData* goods = GoodsData::Find(goodsId);
    return goods && goods->dishCategory_ == category;
}

// The cook serves one seat at a time. If the guest on it has gone, the cook is free again.
Outcome WaitForCook(Stay& s, int32_t& servedSeat) {
    // The target is cleared through the reference, so the same code frees the cook and the
    // restaurant's waiter. The guest who clears it still holds in this frame.
    if (s.agent.CheckOtherStayCanceld()) servedSeat = kNobody;
    return s.Hold();
}

// Somebody who has finished and waits for the rest of his party isn't served again. The others may be waiting
// for the cook themselves.
bool MayBeCookedFor(const Human& guest) {
    const bool hasFinished = guest.groupStayFinish_ && guest.CheckDisbandGroup();
    // A guest who is still in the queue, or in frame 0 of his stay, doesn't count either.
    return !hasFinished && guest.task_().FirstId() == HumanTask::ID_STAY && guest.task_().First()->Frame >= 1;
}

void CarryOrder(Stay& s) {
    if (const GoodsData* first = s.agent.GetBuildSetting()) TakeInHand(s, *first, true);
    s.agent.isCarry_ = true;
}

// ---- The seat

// For a table for two: each faces the other.
int32_t FacingAt(int32_t node) {
    return node == 0 ? Dir::RIGHT : Dir::LEFT;
}

void SitDownWithOrder(Stay& s, Tables& tables, int32_t seat) {
    tables.Order(seat, OrderOf(s.agent));
    s.agent.isCarry_ = false;
}

void Consume(Stay& s, Tables& tables, int32_t seat, int32_t dir) {
    std::vector<Dish>& dishes = tables.goods_[seat];
    // The count sets the pace in Eat and Drink and so the length of the timeline. It has to stay
    // the same until the last dish is finished, or the later steps would shift.
    const auto count = static_cast<int32_t>(dishes.size());
    for (int32_t i = 0; i < count; i++) {
        Dish& dish = map::At(dishes, i);
        if (s.Now()) {
            tables.goodsIndex_[seat] = i;
            if (const GoodsData* goods = GoodsData::Find(dish.Goods)) TakeInHand(s, *goods, false);
        }
        if (IsOfCategory(dish.Goods, GoodsData::DISHCATE_DRINK))
            s.agent.Drink(s.task, BodySet::GetSeb(Body::DRINK_U, dir), &dish, i, count);
        else
            s.agent.Eat(s.task, BodySet::GetSeb(Body::SIT_U, dir), dish, i, count);
    }
}

// A party needs a table where nobody else sits. Anybody else takes any chair.
bool FindsSeat(const Stay& s, bool isParty, std::initializer_list<int32_t> tables) {
    int32_t free = 0;
    for (const int32_t table : tables) {
        // With two chairs to a table, and one and two of them taken, a single guest finds 1 + 0
        // free chairs. A party is refused, because neither table is empty.
        const int32_t taken =
            s.facility->GetQueueNum(table, {.staying = true, .planned = true, .seats = true});
        if (isParty && taken == 0) return true;
        free += s.facility->GetUsageCapacity(table) - taken;
    }
    return !isParty && free > 0;
}

void SplitOffPartner(Stay& s) {
    const Ref<Human> partner = s.agent.DisbandGroup(false);
    if (!partner) return;
    partner->StartQueue(*s.facility, kSecondStop, Stay::kAnyNode, true);
    partner->task_().AddStay(s.facility, kSecondStop, Stay::kAnyNode, 0);
    // WaitsForPartner reads these flags at the end of the meal. One left over from before would
    // let the first to finish leave without the other.
    s.agent.groupStayFinish_ = partner->groupStayFinish_ = false;
    if (s.facility->Model().groupIndividual_) partner->groupChildSatisfact_ = true;
}

// The guest stays at the counter until there is a free seat.
Outcome GoOnWhenSeatIsFree(Stay& s, std::initializer_list<int32_t> tables) {
    if (!s.Now()) return s.MoveOn(kSecondStop);
    // Half of a party that has already split up counts as a single guest, so one free chair will
    // do.
    const bool isParty = s.agent.groupChara_.size() > 1 && !s.agent.CheckDisbandGroup();
    if (!FindsSeat(s, isParty, tables)) {
        const PointF way = PointF(s.facility->GetUsagePosition(kSecondStop, 0)) - s.agent.Position;
        s.agent.dir_ = Human::GetHumanDirect(way.X, way.Y);
        // The result is GoesOn rather than Held, because EndFrame skips PayWhatIsDue for a stay
        // that is held.
        s.Hold();
        return Outcome::GoesOn;
    }
    const Outcome outcome = s.MoveOn(kSecondStop);
    if (isParty) SplitOffPartner(s);
    return outcome;
}

// ---- The dining hall

Outcome FetchMeal(Stay& s, Dining& hall) {
    s.Wait(10);
    if (s.Now()) hall.cookDish_ = FirstDish(s.agent);
    s.Wait(10);
    s.Act(10, Body::HAND_L, 0);
    int32_t table = Dining::kFirstTable;
    if (s.Now()) {
        CarryOrder(s);
        hall.cookDish_ = -1;
        const int32_t toss = VfUtil::Random(2);
        const int32_t first = s.facility->GetQueueNum(table, {.staying = true});
        const int32_t second = s.facility->GetQueueNum(table + 1, {.staying = true});
        // The emptier table wins and the toss only settles a tie: with two guests at the first and
        // one at the second, the comparison adds 1 and picks the second.
        table += first == second ? toss : second < first;
    }
    return s.MoveOn(table);
}

Outcome EatInHall(Stay& s, Dining& hall) {
    // Two seats to a table, numbered through the hall: node 1 at the second table is 2 * 1 + 1 =
    // 3.
    const int32_t seat = 2 * (s.group - Dining::kFirstTable) + s.node;
    s.Pose(BodySet::GetSeb(Body::SIT_U, FacingAt(s.node)));
    if (s.Now()) SitDownWithOrder(s, hall, seat);
    s.Wait(10);
    Consume(s, hall, seat, FacingAt(s.node));
    return s.DoneAndTidied();
}

}  // namespace

Outcome VisitCafe(Stay& s) {
    constexpr int32_t kBarista = 2;  // the objects before are the chairs
    Cafe& cafe = s.Its<Cafe>();
    if (s.group == kCounter) {
        if (s.Now()) cafe.cookGoods_ = Array<int32_t>::Of(OrderOf(s.agent));
        s.Alternate(3, 4, kBarista, 4, 5);
        s.Set(kBarista, 6);
        s.Pay();
        s.Act(10, Body::HAND_U, 0);
        s.Set(kBarista, 3);
        if (s.Now()) CarryOrder(s);
        return GoOnWhenSeatIsFree(s, {kSecondStop});
    }
    const int32_t dir = FacingAt(s.node);
    s.HideBag();
    s.Pose(BodySet::GetSeb(Body::SIT_U, dir));
    if (s.Now()) {
        // The node is the seat number and also the index of the chair, as the chairs come first
        // among the objects.
        s.Object(s.node).Offset = Dir::GetIsometricOffset(dir) * -1;
        SitDownWithOrder(s, cafe, s.node);
    }
    Consume(s, cafe, s.node, dir);
    s.Reset(s.node);
    return s.Done();
}

Outcome SitAtBar(Stay& s) {
    constexpr int32_t kKeeper = 0;
    Bar& bar = s.Its<Bar>();
    s.HideBag();
    s.Pose(Body::SIT_U);
    if (s.Now()) {
        if (bar.cookTarget_ != kNobody) return WaitForCook(s, bar.cookTarget_);
        // The claim and the order are made in the same frame, so the next seat to look finds the
        // cook taken.
        bar.cookTarget_ = s.node;
        bar.cookDish_ = FirstDish(s.agent);
        bar.Order(s.node, OrderOf(s.agent));
    }
    s.Reset(kKeeper);
    s.Wait(10);
    s.Act(10, Body::SIT_U, 2);
    s.Wait(6);
    // cookDish_ isn't asked, because it may change to the order of the next seat, and the rest of this
    // timeline would shift.
    if (IsOfCategory(FirstDish(s.agent), GoodsData::DISHCATE_DRINK)) {
        s.Show(10, kKeeper, 3);
        s.Alternate(4, 2, kKeeper, 2, 3);
        s.Show(5, kKeeper, 3);
    }
    if (s.Now()) bar.goodsIndex_[s.node] = 0;
    s.Show(10, kKeeper, 4);
    s.Reset(kKeeper);
    // Released before the guest starts to eat, so that the next seat can be served meanwhile.
    if (s.Now()) bar.cookTarget_ = kNobody;
    Consume(s, bar, s.node, Dir::UP);
    s.Wait(10);
    s.Pay();
    return s.Done();
}

Outcome EatSushi(Stay& s) {
    constexpr int32_t kCook = 2;  // the objects before are the stools
    Sushi& bar = s.Its<Sushi>();
    s.HideBag();
    s.Pose(Body::SIT_L);
    if (s.Now()) {
        s.Object(s.node).Offset = {1, 0};
        if (bar.cookTarget_ != kNobody) return WaitForCook(s, bar.cookTarget_);
        bar.cookTarget_ = s.node;
        bar.cookSushi_ = VfUtil::Random(Sushi::kKinds);
    }
    s.Reset(kCook);
    s.Wait(10);
    s.Act(10, Body::SIT_L, 2);
    s.Wait(10);
    s.Show(10, kCook, 4);
    s.Alternate(4, 4, kCook, 5, 6);
    s.Show(10, kCook, 7);
    // A guest on another seat may have cleared the target in WaitForCook since it was claimed.
    // Without the check, -1 would be used as an index.
    if (s.Now() && bar.cookTarget_ != kNobody) bar.sushi_[bar.cookTarget_] = {bar.cookSushi_, 1};
    s.Show(10, kCook, 8);
    s.Reset(kCook);
    // kNobody is -1, so it also serves to say that no sushi is being made.
    if (s.Now()) bar.cookSushi_ = bar.cookTarget_ = kNobody;

    s.Wait(10);
    s.Act(10, Body::SIT_L, 1);
    s.Act(10, Body::SIT_L, 2);
    s.Judge();
    s.Act(10, Body::SIT_L, 1);
    // Only Full drops here. Kind stays until the guest has paid, so an eaten portion differs from
    // an empty place, where Kind is -1.
    if (s.Now()) bar.sushi_[s.node].Full = 0;
    for (const int32_t frame : {2, 1, 0})
        s.Act(10, Body::SIT_L, frame);
    s.Pay();
    s.Reset(s.node);
    if (s.Now()) {
        bar.sushi_[s.node].Kind = -1;
        // Sushi doesn't pass through Human::Eat, which does this for meals.
        s.agent.appetite_ = 0;
    }
    return s.Done();
}

// A ticket from the machine, the meal from the counter, and a table.
Outcome VisitDiningHall(Stay& s) {
    // Asked before the standing pose is set, since guests at the tables sit.
    if (s.group >= Dining::kFirstTable) return EatInHall(s, s.Its<Dining>());
    s.Pose(Body::STAND_L);
    if (s.group == kSecondStop) return FetchMeal(s, s.Its<Dining>());
    s.Wait(10);
    s.Pay();
    s.Act(10, Body::HAND_L, 2);
    s.Wait(10);
    // The guest waits at the machine for a seat at the tables, although his next stop is the
    // counter.
    return GoOnWhenSeatIsFree(s, {Dining::kFirstTable, Dining::kFirstTable + 1});
}

Outcome Dine(Stay& s) {
    Restaurant& house = s.Its<Restaurant>();
    const int32_t seat = 2 * s.group + s.node, dir = s.group == 0 ? Dir::UP : FacingAt(s.node);
    // Read before the claim below, so it is false in the frame in which this guest claims the
    // waiter himself, and true while he is being served.
    const bool isWaiterBusy = house.serveTargetGroup_ != kNobody;
    s.HideBag();
    s.Pose(BodySet::GetSeb(Body::SIT_U, dir));
    if (s.Now()) {
        if (isWaiterBusy) return WaitForCook(s, house.serveTargetGroup_);
        house.serveTargetGroup_ = s.group;
        house.serveTargetNode_ = s.node;
        house.serveFrame_ = 0;
        house.serveDish_ = FirstDish(s.agent);
        house.Order(seat, OrderOf(s.agent));
    }
    s.Wait(10);
    // Nothing has been served yet. While the waiter is busy, with this guest or another, he holds.
    // If the waiter is free, the claim is gone, and the timeline starts over to make it again.
    if (s.Now() && house.goodsIndex_[seat] == Tables::kNotServed)
        return isWaiterBusy ? s.Hold() : s.Restart();
    s.Wait(10);
    Consume(s, house, seat, dir);
    s.Pay();
    s.Wait(20);
    return s.Done();
}

}  // namespace stays

using namespace stays;

// ---- One dish. The more there are, the faster each goes down.

void Human::Eat(Task& task, int32_t seb, Dish& dish, int32_t index, int32_t count) {
    Stay s(*this, task);
    const bool isLast = index == count - 1;
    // A single dish takes ten steps of 10, so 100 frames. In an order of three, the first two take
    // seven steps of 7, or 49 each, and the last takes 56 with its closing step.
    const int32_t pace = count >= 3 ? 7 : count == 2 ? 9 : 10;
    const auto bite = [&] {
        s.Act(pace, seb, 2);
        s.Act(pace, seb, 1);
    };
    s.Act(pace, seb, 1);
    s.Act(pace, seb, 2);
    if (isLast) s.Judge();
    s.Act(pace, seb, 1);
    if (s.Now()) dish.Frame = Dish::kHalf;
    if (count <= 1) bite();
    bite();
    if (s.Now()) dish.Frame = Dish::kEmpty;
    bite();
    if (isLast) s.Act(pace, seb, 0);
    if (!s.Now()) return;
    // The dish has looked empty since before the last bite, but the time until it is cleared
    // starts only now.
    dish.Timer = Dish::kClearTime;
    if (IsOfCategory(dish.Goods, GoodsData::DISHCATE_MEAL)) appetite_ = 0;
}

void Human::Drink(Task& task, int32_t seb, Dish* dish, int32_t index, int32_t count) {
    Stay s(*this, task);
    const bool isLast = index == count - 1;
    const int32_t pace = count >= 3 ? 7 : count == 2 ? 8 : 10;
    // Only the first drink has this lead-in and only the last has the closing step, so several run
    // on without a break. One alone takes nine times the pace, or 90 frames.
    if (index == 0) s.Act(2 * pace, seb, 0);
    if (s.Now() && dish) dish->Frame = Dish::kInHand;
    s.Act(pace, seb, 1);
    s.Act(pace, seb, 2);
    if (isLast) s.Judge();
    s.Act(2 * pace, seb, 2);
    s.Act(pace, seb, 3);
    if (s.Now() && dish) dish->Frame = Dish::kEmpty;
    if (isLast) s.Act(2 * pace, seb, 0);
    if (s.Now() && dish) dish->Timer = Dish::kClearTime;
}

bool Human::CheckOtherStayCanceld() const {
    constexpr int32_t kLooksEvery = 100;
    // The search runs on one count in a hundred. In between the answer is false, so an abandoned
    // claim can block the cook for a while.
    if (task_().First()->Count % kLooksEvery != 0) return false;
    // True when nobody but this guest is left to be served, also when he is the only one there.
    return std::ranges::none_of(targetBuild_->GetStayObjects(0, true), [&](const Ref<MapObject>& other) {
        return other.Get() != this && MayBeCookedFor(*Cast<Human>(other));
    });
}

}  // namespace tarnwick::game
