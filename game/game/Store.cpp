/*
 * Keeps single pieces in one list of packs, and finds, counts and removes them by scanning it.
 * Items without FLAG_STORE never enter the list: their number is kept in the item record, so the
 * item overloads of Add, Sub and GetStock branch on that flag. A change that Add or Sub makes to
 * the list is followed by Adjust, which sorts it while adjustEnable_ is set. Serialize and
 * Deserialize carry the list alone, not the counts in the records.
 */
#include "game/game/Store.h"

#include <algorithm>
#include <tuple>

#include "base/teskel/util/stream/StreamUtil.h"
#include "game/S.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/game/Parts.h"
#include "game/ui/AppData.h"
#include "game/ui/DataPack.h"

namespace tarnwick::game {

using data::ItemData;
using ui::AppData;
using ui::DataPack;
using velto::framework::ui::VfDataPack;
using velto::teskel::util::StreamUtil;

namespace {

// An item matches by address, so the pack must refer to this very record. The predicate holds a
// reference and mustn't outlive its argument.
auto Holds(const ItemData& item) {
    return [&item](const Ref<VfDataPack>& pack) { return pack->Data.Get() == &item; };
}

// Add stores a copy of the parts, so an address would never match here and Equals has to decide. A
// pack without Data is skipped before it is dereferenced.
auto Holds(const Parts& parts) {
    return [&parts](const Ref<VfDataPack>& pack) { return pack->Data && parts.Equals(*pack->Data); };
}

// Walks from the back, so the last matches go first: taking one A from A B A leaves A B. After an
// erase, the next decrement lands on the pack before the removed one. If there are fewer matches
// than num, it removes those and stops at the front.
void RemoveLast(Store::Packs& stock, int32_t num, const auto& wanted) {
    for (auto pack = stock.end(); num > 0 && pack != stock.begin();) {
        if (!wanted(*--pack)) continue;
        pack = stock.erase(pack);
        num--;
    }
}

// The sort key, compared from left to right: an item with sort_ 900 gives {1, 900, 0} and still
// precedes a part with {2, 10, 3}. Packs that hold neither come first.
std::tuple<int32_t, int32_t, int32_t> PlaceOf(const Ref<VfDataPack>& pack) {
    enum { kOther, kItem, kPart };
    if (const Ref<ItemData> item = pack->Get<ItemData>()) return {kItem, item->sort_, 0};
    const Ref<Parts> parts = pack->Get<Parts>();
    if (parts && parts->Data()) return {kPart, parts->Data()->sort_, parts->level_};
    return {kOther, 0, 0};
}

}  // namespace

Store& Store::GetInstance() {
    static Store store;
    return store;
}

void Store::Init() {
    // Only the list is emptied; the counts in the item records stay as they are.
    stock_.clear();
    adjustEnable_ = true;
}

void Store::Add(ItemData& item, int32_t num) {
    if (num < 1) return;
    item.acquired_ = true;
    if (item.id_ == ItemData::ID_MONEY) AppData::GetInstance().AddMoney(num, AppData::REPORT_ETC);
    if (item.id_ == ItemData::ID_POINT) AppData::AddPoint(num);
    if (!item.Check(ItemData::FLAG_STORE)) {
        item.stock_ += num;
        return;
    }
    // Pieces beyond the capacity are dropped: with 32,766 in the list and num 3, one is added.
    for (; num > 0 && GetTotal() < kCapacity; num--)
        stock_.push_back(DataPack::Make(item));
    Adjust();
}

void Store::Sub(ItemData& item, int32_t num) {
    if (num < 1) return;
    if (item.id_ == ItemData::ID_MONEY) AppData::GetInstance().SubMoney(num, AppData::REPORT_ETC);
    if (item.id_ == ItemData::ID_POINT) AppData::SubPoint(num);
    if (!item.Check(ItemData::FLAG_STORE)) {
        item.stock_ -= num;
        return;
    }
    RemoveLast(stock_, num, Holds(item));
    Adjust();
}

int64_t Store::GetStock(const ItemData& item) const {
    if (item.id_ == ItemData::ID_MONEY) return S::Money();
    return item.Check(ItemData::FLAG_STORE) ? std::ranges::count_if(stock_, Holds(item)) : item.stock_;
}

void Store::Add(const Parts& parts) {
    if (GetTotal() >= kCapacity) return;
    stock_.push_back(DataPack::Make(New<Parts>(parts)));
    Adjust();
}

void Store::Sub(const Parts& parts) {
    RemoveLast(stock_, 1, Holds(parts));
    Adjust();
}

int32_t Store::GetStock(const Parts& parts) const {
    return static_cast<int32_t>(std::ranges::count_if(stock_, Holds(parts)));
}

std::vector<Ref<Parts>> Store::GetParts() const {
    std::vector<Ref<Parts>> all;
    for (const Ref<VfDataPack>& pack : stock_)
        if (const Ref<Parts> parts = pack->Get<Parts>()) all.push_back(parts);
    return all;
}

int32_t Store::Search(const Ref<Object>& object) const {
    const Ref<VfDataPack> given = As<VfDataPack>(object);
    const Ref<Object>& content = given ? given->Data : object;
    const auto found = std::ranges::find_if(
        stock_, [&](const Ref<VfDataPack>& pack) { return pack == given || pack->Data == content; });
    return found == stock_.end() ? -1 : static_cast<int32_t>(found - stock_.begin());
}

void Store::Sort(Packs& list) {
    // Stable, so pieces with equal keys keep their order when Adjust sorts again after each
    // change.
    std::ranges::stable_sort(list, {}, PlaceOf);
}

void Store::Adjust() {
    if (adjustEnable_) Sort();
}

void Store::Serialize(java::io::OutputStream& stream) const {
    // The same limited count is written and used for the loop, so the number at the front agrees
    // with the packs that follow.
    const int32_t count = std::min(GetTotal(), kCapacity);
    StreamUtil::WriteShort(stream, count);
    for (const Ref<VfDataPack>& pack : std::span(stock_).first(static_cast<size_t>(count)))
        pack->Serialize(stream);
}

void Store::Deserialize(java::io::InputStream& stream) {
    // Replaces the list and keeps the order of the stream, without a call of Adjust. A count of
    // zero or less leaves it empty.
    stock_.clear();
    for (int32_t left = StreamUtil::ReadShort(stream); left > 0; left--)
        stock_.emplace_back(New<DataPack>())->Deserialize(stream);
}

}  // namespace tarnwick::game
