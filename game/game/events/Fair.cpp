#include "game/game/events/Fair.h"

#include "game/Macro.h"
#include "game/S.h"
#include "game/data/Rules.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/data/story/FairData.h"
#include "game/game/Fields.h"
#include "game/ui/AppData.h"

namespace tarnwick::game {

using namespace saved;
using data::Character;
using data::EventData;
using data::FairData;
using ui::AppData;

Fair::Fair() : beforeFans_(Character::data().Length()) {}

void Fair::Start() {
    for (const Character& chara : Character::data()) {
        if (chara.type_ == Character::TYPE_CUSTOMER && IsFound(chara))
            beforeFans_[chara.id_] = chara.repeater_;
    }
    // A new fair attracts most visitors. With each repetition it attracts fewer, up to the sixth time.
    effect_ = 10 - 5 * std::clamp(FairData::Get(fairId_).count_, 0, 5);
    for (const int32_t customer : customers_)
        effect_ += 10 * GetCharaAffinity(customer);
    start_ = true;
}

void Fair::Conclude() {
    constexpr int32_t kGoodAtMost = 2, kGaugeBonus = 10;
    FairData::Get(fairId_).count_++;
    data::Tell(Character::ID_TAVISA, form::Macro::LT(u"<co=60,100,200><0></co>が終了しました", GetName()));
    int32_t liking = 0;
    for (const int32_t guest : customers_)
        liking += GetCharaAffinity(guest);
    if (liking > kGoodAtMost) {
        AppData::ExecEvent(EventData::ID_FAIR_RESULT_GREAT, GetName());
        data::Game().AddFairGauge(kGaugeBonus);
    } else {
        AppData::ExecEvent(liking < 0 ? EventData::ID_FAIR_RESULT_FAILED : EventData::ID_FAIR_RESULT_GOOD,
                           GetName());
    }
    S::SetFairWait(1);
    data::Game().fair_ = nullptr;
}

String Fair::GetName() const {
    return FairData::Get(fairId_).name_;
}

int64_t Fair::GetEndTime() const {
    constexpr int32_t kClosingHour = 19;
    return main::GameCalender(beginTime_).At(kClosingHour);
}

// For each further guest in the queue, more popularity is needed than for the one before.
int32_t Fair::GetQueueNum() const {
    const int32_t popularity = AppData::GetPopularity();
    int32_t count = 10;
    for (int64_t mark = 15, step = 5; popularity > mark; mark += step, step += 2)
        count++;
    return count * effect_ / 100;
}

bool Fair::CheckTargetCustomer(int32_t charaId) const {
    return std::ranges::find(customers_, charaId) != customers_.end();
}

int32_t Fair::GetCharaAffinity(int32_t charaId) const {
    return FairData::Get(fairId_).GetCharaAffinity(charaId);
}

void Fair::Describe(Fields& fields) {
    // The effect decides how many visitors are booked. In play it never comes near this limit, but a damaged
    // save could.
    constexpr int32_t kEffectLimit = 10'000;
    fields.IdOrNone<FairData>(fairId_);
    fields.List(customers_, sizeof(int32_t), [&](int32_t& customer) { fields.Id<Character>(customer); });
    fields(beginTime_, visitors_, profit_);
    fields.Within(effect_, -kEffectLimit, kEffectLimit);
    fields(start_, closeEvent_);
    // The save may come from a content with more or fewer characters.
    std::vector<int32_t> fans(beforeFans_.begin(), beforeFans_.end());
    fields(fans);
    std::copy_n(fans.begin(), std::min<int64_t>(std::ssize(fans), beforeFans_.Length()), beforeFans_.begin());
}

}  // namespace tarnwick::game
