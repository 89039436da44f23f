// What a facility adds to the record of its building. Which blocks there are depends on its model.
#include <algorithm>

#include "framework/map/Records.h"
#include "game/S.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/items/GoodsData.h"
#include "game/data/items/ItemData.h"
#include "game/game/Human.h"
#include "game/game/Parts.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"

namespace tarnwick::map {
namespace {

using data::ChipModel;
using game::Human;
using velto::framework::map::CheckCount;
using velto::framework::map::CheckRecord;
using velto::framework::map::WriteCount;

// The last versions in which nobody visited a nap room, and in which an ATM kept a book of visitors.
constexpr int32_t kNapRoomWithoutBook = 19, kAtmWithBook = 16;
constexpr int32_t kVisitBytes = 20;

// ---- Those who belong to it

int32_t PlaceInWorld(const Building& facility, const Ref<Human>& human) {
    if (!human) return -1;
    const auto& objects = facility.Map().GetWorld().Objects();
    const auto found = std::ranges::find_if(objects, [&](const auto& object) { return object == human; });
    return found == objects.end() ? -1 : static_cast<int32_t>(found - objects.begin());
}

void WritePeople(OutputStream& stream, const Building& facility) {
    if (facility.Model().type_ == ChipModel::TYPE_GUEST_ROOM)
        StreamUtil::WriteInt(stream, PlaceInWorld(facility, facility.reserver_));
    if (facility.Check(ChipModel::FLAG_GARDEN)) return;
    const auto listed =
        std::span(facility.humans_).last(std::min<size_t>(facility.humans_.size(), Building::kMostListed));
    StreamUtil::WriteByte(stream, static_cast<int32_t>(listed.size()));
    for (const Ref<Human>& human : listed)
        StreamUtil::WriteLong(stream, human->Id());
}

void ReadPeople(InputStream& stream, Building& facility) {
    const int32_t reserver =
        facility.Model().type_ == ChipModel::TYPE_GUEST_ROOM ? StreamUtil::ReadInt(stream) : -1;
    std::vector<int64_t> ids;
    if (!facility.Check(ChipModel::FLAG_GARDEN))
        ids.resize(CheckCount(stream, StreamUtil::ReadByte(stream), sizeof(int64_t)));
    for (int64_t& id : ids)
        id = StreamUtil::ReadLong(stream);
    if (reserver == -1 && ids.empty()) return;

    StreamUtil::AddFinalDeserialize([facility = RefTo(&facility), reserver, ids] {
        const auto& world = facility->Map().GetWorld();
        for (const int64_t id : ids) {
            if (const auto human = world.GetObject<Human>(id)) facility->humans_.push_back(human);
        }
        if (reserver >= 0 && reserver < std::ssize(world.Objects()))
            facility->reserver_ = As<Human>(At(world.Objects(), reserver));
    });
}

// ---- Its visitors

void WriteHighs(OutputStream& stream, const Building& facility) {
    StreamUtil::WriteLong(stream, facility.lastVisitorId_);
    StreamUtil::WriteByte(stream, facility.lastVisitorMonth_);
    StreamUtil::WriteByte(stream, facility.highestSatisfaction_);
    StreamUtil::WriteInt(stream, facility.highestCharge_);
}

void ReadHighs(InputStream& stream, Building& facility) {
    facility.lastVisitorId_ = StreamUtil::ReadLong(stream);
    facility.lastVisitorMonth_ = StreamUtil::ReadByte(stream);
    CheckRecord(facility.lastVisitorMonth_ >= 0 && facility.lastVisitorMonth_ < Building::kMonths,
                u"the month of a visit");
    facility.highestSatisfaction_ = StreamUtil::ReadByte(stream);
    facility.highestCharge_ = StreamUtil::ReadInt(stream);
}

void WriteBook(OutputStream& stream, const Building& facility) {
    for (const auto& page : facility.visitorRecord_) {
        StreamUtil::WriteByte(stream, static_cast<int32_t>(page.size()));
        for (const VisitorRecord& visit : page) {
            StreamUtil::WriteLong(stream, visit.objId_);
            for (const int32_t number : {visit.charaId_, visit.money_, visit.satisfaction_})
                StreamUtil::WriteInt(stream, number);
        }
    }
    StreamUtil::WriteInt(stream, facility.lastMonthProfit_);
    StreamUtil::WriteInt(stream, facility.thisMonthProfit_);
    WriteCount(stream, facility.combinations_.Span().size());
    for (const int8_t takesPart : facility.combinations_)
        StreamUtil::WriteByte(stream, takesPart);
    StreamUtil::WriteArray(stream, facility.affinityBonus_);
}

// The content may have more or fewer records by now, or nobody may visit the facility any more.
template <class T>
void ReadTable(InputStream& stream, const Array<T>& table, T (*read)(InputStream&)) {
    const int32_t count = StreamUtil::ReadCount(stream, sizeof(T));
    for (int32_t i = 0; i < count; i++) {
        const T value = read(stream);
        if (!table.IsNull() && i < table.Length()) table[i] = value;
    }
}

void ReadBook(InputStream& stream, Building& facility) {
    for (auto& page : facility.visitorRecord_) {
        page.resize(CheckCount(stream, StreamUtil::ReadByte(stream), kVisitBytes));
        for (VisitorRecord& visit : page) {
            visit.objId_ = StreamUtil::ReadLong(stream);
            for (int32_t* number : {&visit.charaId_, &visit.money_, &visit.satisfaction_})
                *number = StreamUtil::ReadInt(stream);
        }
    }
    facility.lastMonthProfit_ = StreamUtil::ReadInt(stream);
    facility.thisMonthProfit_ = StreamUtil::ReadInt(stream);
    ReadTable(stream, facility.combinations_, StreamUtil::ReadByte);
    ReadTable(stream, facility.affinityBonus_, StreamUtil::ReadInt);
}

// ---- Its things. Tips and goods that the tables have lost are gone.

void WriteItemUses(OutputStream& stream, const Building& facility) {
    WriteCount(stream, facility.itemUseNum_.size());
    for (const auto [item, uses] : facility.itemUseNum_) {
        StreamUtil::WriteShort(stream, item);
        StreamUtil::WriteShort(stream, uses);
    }
}

void ReadItemUses(InputStream& stream, Building& facility) {
    facility.itemUseNum_.resize(StreamUtil::ReadCount(stream, 2 * sizeof(int16_t)));
    for (auto& [item, uses] : facility.itemUseNum_) {
        item = StreamUtil::ReadShort(stream);
        uses = StreamUtil::ReadShort(stream);
    }
}

void ReadTips(InputStream& stream, Building& facility) {
    const auto items = StreamUtil::ReadArray<Array<int32_t>>(stream);
    facility.tip_.reset();
    if (items.IsNull()) return;
    facility.tip_.emplace(items.begin(), items.end());
    std::erase_if(*facility.tip_, [](int32_t id) { return !data::ItemData::Find(id); });
}

void WriteGoods(OutputStream& stream, const Building& facility) {
    StreamUtil::WriteInt(stream, facility.goods_.Length());
    for (const data::GoodsData* goods : facility.goods_)
        StreamUtil::WriteInt(stream, goods ? goods->id_ : -1);
    if (facility.Model().HasGoods()) StreamUtil::WriteArray(stream, facility.goodsInfo_);
}

void ReadGoods(InputStream& stream, Building& facility) {
    facility.goods_ = Array<data::GoodsData*>(StreamUtil::ReadCount(stream, sizeof(int32_t)));
    for (data::GoodsData*& goods : facility.goods_)
        goods = data::GoodsData::Find(StreamUtil::ReadInt(stream));
    if (!facility.Model().HasGoods()) return;
    facility.goodsInfo_ = StreamUtil::ReadArray<Array<Array<int32_t>>>(stream);
    if (facility.goodsInfo_.IsNull()) return;
    std::vector<Array<int32_t>> offered(facility.goodsInfo_.begin(), facility.goodsInfo_.end());
    for (const Array<int32_t>& row : offered)
        CheckRecord(!row.IsNull() && row.Length() == Building::GINFO_END, u"the goods of a facility");
    std::erase_if(offered, [](const Array<int32_t>& row) {
        return data::GoodsData::Class().HasLost(row[Building::GINFO_DATA]);
    });
    facility.goodsInfo_ = Array<Array<int32_t>>::Of(offered);
}

}  // namespace

void Building::OnSerialize(OutputStream& stream) const {
    const bool hasBook = Check(ChipModel::FLAG_VISIT);
    StreamUtil::WriteInt(stream, number_);
    if (hasBook && Model().IsBuildEnable()) WriteHighs(stream, *this);
    WritePeople(stream, *this);
    if (hasBook) WriteBook(stream, *this);
    WriteItemUses(stream, *this);
    StreamUtil::WriteInt(stream, gotoWorkWait_);
    StreamUtil::WriteInt(stream, showBuildEnd_);
    if (Model().type_ == ChipModel::TYPE_PRODUCTS) {
        StreamUtil::WriteLong(stream, productTime_);
        StreamUtil::WriteLong(stream, productLastTime_);
    }
    StreamUtil::WriteArray(stream, tip_ ? Ints::Of(*tip_) : nullptr);
    StreamUtil::WriteInt(stream, bestProfit_);
    StreamUtil::WriteBoolean(stream, initialBuild_);
    WriteGoods(stream, *this);
    StreamUtil::WriteObject(stream, parts_);
}

void Building::OnDeserialize(InputStream& stream) {
    bool hasBook = Check(ChipModel::FLAG_VISIT);
    if (ModelId() == ChipModel::ID_NAP_ROOM && S::SavedataVersion() <= kNapRoomWithoutBook) hasBook = false;
    if (ModelId() == ChipModel::ID_ATM && S::SavedataVersion() <= kAtmWithBook) {
        hasBook = true;
        OpenToVisitors();
    }

    number_ = StreamUtil::ReadInt(stream);
    if (hasBook && Model().IsBuildEnable()) ReadHighs(stream, *this);
    ReadPeople(stream, *this);
    if (hasBook) ReadBook(stream, *this);
    ReadItemUses(stream, *this);
    gotoWorkWait_ = StreamUtil::ReadInt(stream);
    showBuildEnd_ = StreamUtil::ReadInt(stream);
    if (Model().type_ == ChipModel::TYPE_PRODUCTS) {
        productTime_ = StreamUtil::ReadLong(stream);
        productLastTime_ = StreamUtil::ReadLong(stream);
    }
    ReadTips(stream, *this);
    bestProfit_ = StreamUtil::ReadInt(stream);
    initialBuild_ = StreamUtil::ReadBoolean(stream);
    ReadGoods(stream, *this);
    parts_ = StreamUtil::ReadObject<game::Parts>(stream);
}

}  // namespace tarnwick::map
