// The bar over a satisfied customer. Its points were booked when it earned them; here they are shown running
// in, and new fans are celebrated at the moment when the bar overflows.
#include <ranges>

#include "game/Announcements.h"
#include "game/R.h"
#include "game/data/items/ItemData.h"
#include "game/data/story/EventData.h"
#include "game/game/human/Walkers.h"
#include "game/resource/Resource.h"

namespace tarnwick::game {

using namespace walkers;
using data::EventData;
using resource::Resource;

namespace {

// The counter runs from 1 to 20 before the bar moves, is held at 20 while points are left to show,
// and then runs on to 40, where the bar goes.
constexpr int32_t kFillsAfter = 20, kVanishesAt = 40;  // frames of the bar
constexpr int32_t kFansPerTip = 20, kFansPerMilestone = 10;

// Moves the new fans one by one from addRepeaterUp_ to addRepeaterNow_. The counter starts at 1,
// so a fan is counted at 2, 5, 8 and so on; the sum of the two fields stays the same throughout.
void CountUpFans(Human& customer) {
    constexpr int32_t kFramesPerFan = 3, kFlashFrames = 40;
    if (customer.addRepeaterFrame_ >= 1) {
        if (customer.addRepeaterUp_ <= 0) {
            customer.addRepeaterFrame_ = 0;
        } else if (++customer.addRepeaterFrame_ % kFramesPerFan == kFramesPerFan - 1) {
            customer.addRepeaterUp_--;
            customer.addRepeaterNow_++;
        }
    }
    // Runs from 1 to 39 and wraps to 0, which also stops it.
    if (customer.repeaterUpFrame_ > 0)
        customer.repeaterUpFrame_ = (customer.repeaterUpFrame_ + 1) % kFlashFrames;
}

// The tip lies at the last facility that he has used, if that still stands, or at the one before.
void LeaveTip(const Human& customer, const data::Character& chara) {
    if (data::ItemData::boxItems_.empty()) return;
    for (const map::human::ActionRecord& use : customer.Leader().actionRecord_ | std::views::reverse) {
        const Ref<map::Building> facility = customer.map_().GetBuildingFromLocation(use.Xi, use.Yi);
        // Something else may have been built on the spot since, so the model has to match the
        // record as well.
        if (!facility || facility->ModelId() != use.ModelId) continue;
        facility->AddTip(*data::ItemData::boxItems_.front());
        return AppData::TryExecEvent(chara, EventData::ID_PRESENT_APPEAR, facility->Model().name_);
    }
}

void PassMilestone(data::Character& chara, int32_t milestone) {
    if (!chara.CheckSatisfactEventExecuted(milestone)) chara.AddSatisfactEvent(milestone);
}

// Needs addRepeaterNow_ from before the count-up. With 18 fans and 3 new ones, after is 21: 18 /
// 20 and 21 / 20 differ, so a tip is left, and 18 / 10 and 21 / 10 differ, so milestone 2 is
// passed. A jump over several tens passes just the last of them.
void CelebrateFans(Human& customer, data::Character& chara) {
    constexpr int32_t kAll = data::Character::REPEATER_MAX;
    if (customer.addRepeaterUp_ >= 1) {
        customer.addRepeaterFrame_ = customer.repeaterUpFrame_ = 1;
        customer.RepeaterUpEvent(customer.addRepeaterUp_);
        S::SetTalkChara(chara.id_);
        AppData::TryExecEvent(EventData::ID_FIRST_FANUP, customer.GetName());
    }
    const int32_t before = customer.addRepeaterNow_, after = before + customer.addRepeaterUp_;
    if (before / kFansPerTip != after / kFansPerTip) LeaveTip(customer, chara);
    if (before < kAll && after >= kAll) {
        PassMilestone(chara, kAll);
    } else if (before / kFansPerMilestone != after / kFansPerMilestone) {
        PassMilestone(chara, after / kFansPerMilestone);
    }
    if (after >= kAll && !chara.clearPrizeEvent_) chara.DoClearPrizeEvent(false);
}

// In each frame the bar grows by a fifth of what is left.
void Fill(Human& customer) {
    int32_t& left = customer.addSatisfactionValue_;
    // Integer division would give 0 below 5 and the bar would never finish, so the rest goes in
    // ones: 12 goes down to 10, 8, 7, 6, 5, 4 and so on to 0. The caller makes sure that something
    // is left.
    const int32_t step = std::abs(left) >= 5 ? left / 5 : left < 0 ? -1 : 1;
    left -= step;
    if (customer.IsInvited()) {
        customer.inviteSatisfaction_ += step;
        return;
    }
    int32_t &now = customer.addSatisfactionNow_, &full = customer.addSatisfactionMax_;
    now += step;
    // A maximum of -1 means that the bar can't overflow.
    if (full == -1 || now < full) return;

    data::Character& chara = customer.Leader().Character();
    if (chara.IsStarGuest()) {
        now = full;
        return;
    }
    // Takes off the old maximum and sets the next one in a single step. With 105 of 100, the new
    // bar begins at 5.
    now -= std::exchange(full, chara.GetSatisfactionMax());
    CelebrateFans(customer, chara);
}

}  // namespace

void Human::UpdateSatisfactionBar() {
    // Comes before the return below, so that fans are still counted up after the bar has vanished.
    CountUpFans(*this);
    if (addSatisfactionFrame_ < 1) return;

    addSatisfactionFrame_++;
    // Reached once per bar: while it fills, the counter is set back to 20 further down and is
    // already 21 when it gets here again.
    if (addSatisfactionFrame_ == kFillsAfter && addSatisfactionValue_ != 0 && IsInvited()) {
        addSatisfactionMax_ = GetEvalMax();
        addSatisfactionFace_ =
            addEvalPoints_ >= 1 ? Resource::BARBG_SATISFACTION_HAPPY : Resource::BARBG_SATISFACTION_NORMAL;
    }
    if (addSatisfactionFrame_ > kFillsAfter && addSatisfactionValue_ != 0) {
        addSatisfactionFrame_ = kFillsAfter;
        Fill(*this);
    }
    if (addSatisfactionFrame_ >= kVanishesAt) {
        addSatisfactionValue_ = addSatisfactionFrame_ = 0;
        addSatisfactionBuild_ = nullptr;
        addSatisfactionFace_ = Resource::BARBG_SATISFACTION_NORMAL;
    }
}

void Human::RepeaterUpEvent(int32_t up) {
    if (up <= 0) return;
    const int32_t money = MoneyUp();
    Screens().TellMoreFans(Leader().Character(), up, money);
    AppData::PlaySe(R::Sound::LEVELUP);
}

}  // namespace tarnwick::game
