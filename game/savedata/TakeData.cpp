/*
 * Turns the inheritance into one versioned block of the system record and back. An object starts
 * with arrays that cover the present tables, and Stored then fills them from the block. Reading
 * and writing both go through ForEachSet, which fixes the order of the sets, and each set is
 * stored as a list of its filled entries. What was added later is read only from blocks new enough
 * to hold it.
 */
#include "game/savedata/TakeData.h"

#include "base/java/io/ByteArrayInputStream.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "game/S.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/facilities/CombinationData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/items/GoodsData.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/data/people/Character.h"

namespace tarnwick::savedata {

using velto::teskel::util::StreamUtil;

namespace {

// Must rise with each addition to the block, and the addition's read in Deserialize or its line in
// ForEachSet must name the new number.
constexpr int32_t kVersion = 11;

template <class T>
void Grow(Array<T>& set, int32_t length) {
    // An array that is long enough stays, even if its table has shrunk. Otherwise a longer one
    // takes its place and gets the old entries: from length 3 to 5, entries 0 to 2 are carried
    // over.
    if (!set.IsNull() && set.Length() >= length) return;
    const Array<T> before = std::exchange(set, Array<T>(length));
    if (!before.IsNull()) std::ranges::copy(before, set.begin());
}

template <class Record>
void Cover(auto&... sets) {
    (Grow(sets, Record::data().Length()), ...);
}

template <class T>
void WriteSet(java::io::OutputStream& stream, const Array<T>& set) {
    // The count and the loop must use the same test, or the reader would lose its place. Counts of
    // 0, 5, 0, 2 are written as 2, then 1 and 5, then 3 and 2. Flags set at 1 and 3 give 2, 1, 3,
    // without values.
    const auto isSet = [](int32_t value) { return value > 0; };
    StreamUtil::WriteInt(stream, static_cast<int32_t>(std::ranges::count_if(set, isSet)));
    for (int32_t id = 0; id < set.Length(); id++) {
        if (!isSet(set[id])) continue;
        StreamUtil::WriteInt(stream, id);
        if constexpr (!std::is_same_v<T, bool>) StreamUtil::WriteInt(stream, set[id]);
    }
}

template <class T>
void ReadSet(java::io::InputStream& stream, const Array<T>& set) {
    // Entries that aren't set are missing from the stream, so old ones must be cleared first or
    // they would survive.
    std::ranges::fill(set, T{});
    for (int32_t left = StreamUtil::ReadCount(stream, sizeof(int32_t)); left > 0; left--) {
        const int32_t id = StreamUtil::ReadInt(stream);
        const int32_t value = std::is_same_v<T, bool> ? 1 : StreamUtil::ReadInt(stream);
        // The value has been read by now even if the id lies past the end, so the next entry
        // starts at the right place.
        if (id < set.Length()) set[id] = static_cast<T>(value);
    }
}

}  // namespace

TakeData::TakeData() {
    MakeRoom();
}

void TakeData::MakeRoom() {
    Cover<data::ChipModel>(models_, takeModelNum_);
    Cover<data::ItemData>(items_, takeItemNum_);
    Cover<data::Character>(charas_, clearPrize_, bestFans_);
    Cover<data::CombinationData>(combinations_);
    Cover<data::AirplaneData>(airplanes_);
    Cover<data::GoodsData>(dishLevel_, dishStock_);
    Cover<data::PartsData>(partsLevel_, partsStock_);
}

Ref<TakeData> TakeData::Stored() {
    const Ref<TakeData> take = New<TakeData>();
    // As long as nothing has been stored, the empty object from the constructor is the answer.
    if (S::System::binTake().IsNullOrEmpty()) return take;
    java::io::ByteArrayInputStream stream(S::System::binTake());
    take->Deserialize(stream);
    return take;
}

// In the order of the block, each with the version in which it was added.
template <class Self, class Visit>
void TakeData::ForEachSet(Self& self, Visit visit) {
    // Swapping or removing lines would misread blocks that are already saved. A new set may stand
    // anywhere if it carries a new version. A block of version 4, for example, holds seven of
    // these thirteen sets.
    visit(self.models_, 0);
    visit(self.takeModelNum_, 0);
    visit(self.items_, 0);
    visit(self.takeItemNum_, 1);
    visit(self.charas_, 0);
    visit(self.clearPrize_, 8);
    visit(self.combinations_, 0);
    visit(self.bestFans_, 2);
    visit(self.airplanes_, 5);
    visit(self.dishLevel_, 5);
    visit(self.dishStock_, 6);
    visit(self.partsLevel_, 5);
    visit(self.partsStock_, 7);
}

void TakeData::Serialize(OutputStream& stream) const {
    StreamUtil::WriteVersion(stream, kVersion);
    ForEachSet(*this, [&](const auto& set, int32_t) { Write(stream, set); });
    for (const int32_t count : {takeHammers_, takeBalloon_, takeMedals_})
        StreamUtil::WriteInt(stream, count);
    StreamUtil::WriteInt(stream, static_cast<int32_t>(useItemCheck_.size()));
    for (const auto& [model, items] : useItemCheck_) {
        StreamUtil::WriteInt(stream, model);
        StreamUtil::WriteInt(stream, static_cast<int32_t>(items.size()));
        // Items are stored in 16 bits, so their ids must stay below 32768.
        for (const int32_t item : items)
            StreamUtil::WriteShort(stream, item);
    }
}

void TakeData::Deserialize(InputStream& stream) {
    const auto block = StreamUtil::ReadVersion(stream);
    const int32_t version = stream.Version();
    ForEachSet(*this, [&](const auto& set, int32_t since) {
        if (version >= since) Read(stream, set);
    });
    // A number that the block is too old for keeps its present value, which is 0 in a new object.
    // Version 9 has the first two of these but not the third.
    if (version >= 3) takeHammers_ = StreamUtil::ReadInt(stream);
    if (version >= 9) takeBalloon_ = StreamUtil::ReadInt(stream);
    if (version >= 11) takeMedals_ = StreamUtil::ReadInt(stream);
    useItemCheck_.clear();
    // Before version 4 there is no such list, and a count of 0 skips the loop. An entry takes at
    // least two ints, its model and the number of its items.
    for (int32_t left = version >= 4 ? StreamUtil::ReadCount(stream, 2 * sizeof(int32_t)) : 0; left > 0;
         left--) {
        TriedItems& tried = useItemCheck_.emplace_back();
        tried.model = StreamUtil::ReadInt(stream);
        tried.items.resize(static_cast<size_t>(StreamUtil::ReadCount(stream, sizeof(int16_t))));
        for (int32_t& item : tried.items)
            item = StreamUtil::ReadShort(stream);
    }
    // In older versions they were counted in another way.
    if (version <= 9) std::ranges::fill(takeModelNum_, 0);
}

// The visitors in Serialize and Deserialize choose between these overloads by the type of the
// array.
void TakeData::Write(OutputStream& stream, const Flags& flags) {
    WriteSet(stream, flags);
}

void TakeData::Write(OutputStream& stream, const Counts& counts) {
    WriteSet(stream, counts);
}

void TakeData::Read(InputStream& stream, const Flags& flags) {
    ReadSet(stream, flags);
}

void TakeData::Read(InputStream& stream, const Counts& counts) {
    ReadSet(stream, counts);
}

}  // namespace tarnwick::savedata
