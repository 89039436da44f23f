/*
 * Packs the target and the reward of a request into single numbers, unpacks them again, and
 * carries requests through loading, a new game and the save. Such a number is the id of a record
 * plus the start of its table, and Decode and Encode translate it by kTargets and kRewards. OnLoad
 * keeps the table's reward, OnLoadAll sorts the requests into lists, and OnNewGame puts the
 * starting values back. ForOwnData names the extra saved fields in one place, so that OnSerialize
 * and OnDeserialize handle the same ones in the same order.
 */
#include "game/data/story/QuestData.h"

#include <algorithm>

#include "base/teskel/util/stream/StreamUtil.h"
#include "framework/script/ScriptData.h"
#include "game/S.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipArea.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/CityData.h"
#include "game/data/flights/TourData.h"
#include "game/data/items/ItemData.h"
#include "game/data/people/Character.h"
#include "game/data/people/CustomerZone.h"
#include "game/formula/CustomFormula.h"
#include "game/game/Fields.h"
#include "game/ui/DataPack.h"

namespace tarnwick::data {

using game::saved::Fields;
using velto::framework::data::BaseData;
using velto::framework::savedata::VfSaveData;
using velto::teskel::util::StreamUtil;

// OnLoadAll fills these lists. AddRandomQuest doesn't add its request to them.
std::vector<QuestData*> QuestData::invests_, QuestData::invites_, QuestData::autoQuests_,
    QuestData::nationalMayors_, QuestData::internationalMayors_;

namespace {

// A table to which a request refers by the id of a record plus `first`.
struct Range {
    int32_t first;
    const TypeInfo& (*type)();
    BaseData& (*get)(int32_t id);
};

template <class T>
constexpr Range RangeOf(int32_t first) {
    // The lambda captures nothing, so it can become the plain function pointer that Range holds.
    return {first, T::Type, [](int32_t id) -> BaseData& { return T::Get(id); }};
}

// kNumberTarget has no row, because a number isn't a record: Decode gives null for it. The starts
// differ between targets and rewards: model 7 is 7 as a target, but kIdsPerTable + 7 as a reward,
// so a code must be read with its own table.
constexpr Range kTargets[] = {
    RangeOf<ChipModel>(QuestData::kModelTarget), RangeOf<ChipArea>(QuestData::kAreaTarget),
    RangeOf<Character>(QuestData::kCharacterTarget), RangeOf<CustomerZone>(QuestData::kZoneTarget),
    RangeOf<TourData>(QuestData::kTourTarget)};
constexpr Range kRewards[] = {RangeOf<ItemData>(QuestData::kItemReward),
                              RangeOf<ChipModel>(QuestData::kModelReward),
                              RangeOf<ChipArea>(QuestData::kAreaReward)};

BaseData* Decode(std::span<const Range> ranges, int32_t code) {
    if (code == -1) return nullptr;
    // Rounds down to the start of a table: 2 * kIdsPerTable + 7 gives 2 * kIdsPerTable, which
    // leaves 7 as the id.
    const int32_t first = std::max(code, 0) / kIdsPerTable * kIdsPerTable;
    const auto range = std::ranges::find(ranges, first, &Range::first);
    return range == ranges.end() ? nullptr : &range->get(code - first);
}

int32_t Encode(std::span<const Range> ranges, const BaseData* record) {
    // The id must be below kIdsPerTable, or the sum would fall into the next table. A null record,
    // or one of a class without a row, becomes -1.
    for (const Range& range : ranges)
        if (record && record->GetType() == &range.type()) return range.first + record->id_;
    return -1;
}

}  // namespace

// ---- Loading and a new game

void QuestData::OnLoad(DataPointer&) {
    // Kept apart because play and a save can change the reward, and OnNewGame needs the first one
    // again.
    tableReward_ = rewardItem_;
    tableRewardNum_ = rewardNum_;
}

void QuestData::OnLoadAll() {
    invests_ = data().Where([](const QuestData& quest) { return quest.type_ == Types::Invest; });
    invites_ = data().Where([](const QuestData& quest) { return quest.type_ == Types::Invite; });
    autoQuests_ = data().Where([](const QuestData& quest) { return HasLines(quest.termsScript_); });
    // Counts among invites_, so that list must be filled first; IsAutoInvite asks for the guest,
    // which only an invitation has.
    autoInviteNum_ = static_cast<int32_t>(std::ranges::count_if(invites_, &QuestData::IsAutoInvite));
    // Emptied first, because the loop only adds to them, and a second load would list each mayor
    // twice.
    nationalMayors_ = internationalMayors_ = {};
    for (QuestData* quest : data().With(FLAG_MAYOR)) {
        const bool national = CityData::Get(quest->CityId()).Check(CityData::FLAG_NATIONAL);
        (national ? nationalMayors_ : internationalMayors_).push_back(quest);
    }
}

void QuestData::OnNewGame() {
    progress_ = completeWait_ = 0;
    state_ = STATE_UNFINDED;
    client_ = firstClient_;
    rewardItem_ = tableReward_;
    rewardNum_ = tableRewardNum_;
    // Outside a new game, OnDeserialize does this instead, once it knows the saved state.
    if (VfSaveData::State() == VfSaveData::States::NewGame && Check(FLAG_INIT_FIND))
        ChangeState(STATE_FINDED);
}

QuestData& QuestData::AddRandomQuest() {
    constexpr int32_t kFirstId = 1000;
    const Ref<QuestData> quest = New<QuestData>();
    // With a table of 300 requests the first id is 1000, and with 1200 it is 1200, so it stays
    // clear of the table's ids.
    quest->id_ = std::max(data().Length(), kFirstId);
    quest->groupId_ = -1;
    // IsRandomQuest tests this mark, and by it ForOwnData writes all the fields that no table
    // could give back.
    quest->dataType_ = DataType::Random;
    Class().Add(quest);
    return *quest;
}

// ---- Target and reward

BaseData* QuestData::TargetRecord() const {
    return Decode(kTargets, conditionTarget_);
}

Ref<ui::DataPack> QuestData::GetConditionTarget() const {
    // Asked first, because TargetRecord gives null for a number.
    if (const std::optional<int32_t> number = GetConditionTarget<int32_t>())
        return ui::DataPack::Make(*number);
    BaseData* record = TargetRecord();
    return record ? ui::DataPack::Make(*record) : nullptr;
}

void QuestData::SetConditionTarget(const BaseData* record) {
    conditionTarget_ = Encode(kTargets, record);
}

Character& QuestData::Guest() const {
    return Character::Get(TargetId(kCharacterTarget));
}

TourData& QuestData::Tour() const {
    return TourData::Get(TargetId(kTourTarget));
}

int32_t QuestData::CityId() const {
    // The city isn't a field of its own: it is read from the script for success, so a change to
    // that script can change the city.
    return ArgumentOf(inviteSucceed_, formula::CustomFormula::CITY);
}

bool QuestData::IsAutoInvite() const {
    return Guest().difficulty_ == -1;
}

BaseData* QuestData::RewardRecord() const {
    return Decode(kRewards, rewardItem_);
}

// If the player can already build the facility, he gets the price of one instead.
Ref<ui::DataPack> QuestData::GetRewardItem() const {
    BaseData* record = RewardRecord();
    const auto* model = dynamic_cast<const ChipModel*>(record);
    // Decided anew at each call, so the answer can change while the request is open. The money is
    // the price of one facility, whatever rewardNum_ is, and a model without a price is given as
    // it is.
    if (model && !IsWorthBuying(*model) && model->BuildPrice() > 0)
        return ui::DataPack::Make(ItemData::Get(ItemData::ID_MONEY), model->BuildPrice());
    return record ? ui::DataPack::Make(*record, rewardNum_) : nullptr;
}

void QuestData::SetRewardItem(const ui::DataPack& pack) {
    // A pack whose record has no row in kRewards leaves the request without a reward.
    rewardItem_ = Encode(kRewards, pack.Get<BaseData>().Get());
    rewardNum_ = pack.Num();
}

// ---- The save

// What must be in the save because no table has it: everything of a request that was made during play, and
// the last reward of a request that can be repeated.
template <class Transfer>
void QuestData::ForOwnData(Transfer transfer) {
    // The order of these fields is the order in the save. When reading, dataType_ and
    // completeCount_ must already have their saved values, because they decide which fields
    // follow.
    if (IsRandomQuest()) {
        transfer(name_, icon_, type_, cost_, conditionTarget_, conditionValue_, conditionValueSub1_,
                 conditionValueSub2_, conditionText_, rewardItem_, rewardNum_, rewardText_, termsScript_,
                 executeScript_, completeScript_, inviteSucceed_, inviteFailed_, client_, explain_);
    }
    if (Check(FLAG_INFINITY) && completeCount_ > 0) transfer(rewardItem_, rewardNum_);
}

void QuestData::OnSerialize(OutputStream& stream) {
    // The guest comes first, and OnDeserialize must read in this same order.
    Fields(stream).Agent(human_);
    ForOwnData([&](const auto&... fields) { (StreamUtil::WriteTyped(stream, fields), ...); });
}

void QuestData::OnDeserialize(InputStream& stream) {
    Fields(stream, RefTo(this)).Agent(human_);
    // Each field is read as its own type T, and the fold over the comma goes from left to right,
    // as in writing.
    ForOwnData([&]<class... T>(T&... fields) {
        // The request may have become repeatable since the game was saved. Then the save has no reward for
        // it.
        if (!IsRandomQuest() && stream.Available() == 0) return;
        ((fields = StreamUtil::ReadTyped<T>(stream)), ...);
    });
    // A request that was made during play isn't in the table: it keeps its client, and belongs to no group.
    if (IsRandomQuest()) {
        groupId_ = -1;
    } else if (firstClient_ != -1) {
        client_ = firstClient_;
    }
    // Reaches a request that is still unfound in the save although the table now has it found from
    // the start.
    if (Check(FLAG_INIT_FIND) && state_ == STATE_UNFINDED) ChangeState(STATE_FINDED);
}

}  // namespace tarnwick::data
