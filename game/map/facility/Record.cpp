// What a facility adds to the record of its building. Which blocks there are depends on its model.
#include <algorithm>

#include "game/data/facilities/ChipModel.h"
#include "game/data/items/GoodsData.h"
#include "game/data/items/ItemData.h"
#include "game/game/Fields.h"
#include "game/game/Human.h"
#include "game/game/Parts.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"

namespace tarnwick::map {
namespace {

using data::ChipModel;
using game::Human;
using game::saved::Fields;
using Ints = Array<int32_t>;

// The first version in which visits to a nap room were saved, and the first in which those to an ATM weren't.
constexpr int32_t kNapRoomWithBook = 20, kAtmWithoutBook = 17;
constexpr int32_t kVisitBytes = 20;

// The same code saves and loads: the count starts as the size of the list and, on loading, is
// replaced by the stored one before the entries are read. As it goes into one byte, the lists have
// to be short; People and AddVisitorRecord keep theirs to kMostListed.
void CountedInByte(Fields& fields, auto& list, int32_t bytesEach, const auto& visit) {
    auto count = static_cast<int32_t>(list.size());
    fields.Byte(count);
    fields.Entries(list, count, bytesEach, visit);
}

// ---- Those who belong to it

int32_t PlaceInWorld(const Building& facility, const Ref<Human>& human) {
    // -1 stands for nobody, and also for a person who isn't among the objects of the world. The
    // place is just a position in that list, so it holds only if the objects are loaded in the
    // order in which they were saved.
    if (!human) return -1;
    const auto& objects = facility.Map().GetWorld().Objects();
    const auto found = std::ranges::find_if(objects, [&](const auto& object) { return object == human; });
    return found == objects.end() ? -1 : static_cast<int32_t>(found - objects.begin());
}

void People(Fields& fields, Building& facility) {
    int32_t reserver = -1;
    // Only guest rooms have this field in the record, so the model has to be known before it is
    // read.
    if (facility.Model().type_ == ChipModel::TYPE_GUEST_ROOM) {
        reserver = PlaceInWorld(facility, facility.reserver_);
        fields(reserver);
    }
    std::vector<int64_t> ids;
    if (!facility.Check(ChipModel::FLAG_GARDEN)) {
        for (const Ref<Human>& human : facility.humans_)
            ids.push_back(human->Id());
        // Drops from the front, so with three too many the first three go and the latest arrivals
        // stay.
        if (ids.size() > Building::kMostListed) ids.erase(ids.begin(), ids.end() - Building::kMostListed);
        CountedInByte(fields, ids, sizeof(int64_t), [&](int64_t& id) { fields(id); });
    }
    if (reserver == -1 && ids.empty()) return;

    // People can't be looked up until the world is loaded, so the links are made afterwards. The
    // ids and the place are captured by value because these locals are gone by then; the facility
    // is held by reference and has to live until that moment.
    fields.WhenLoaded([&facility, reserver, ids] {
        const auto& world = facility.Map().GetWorld();
        for (const int64_t id : ids) {
            // An id that no longer belongs to anyone in the world is left out.
            if (const auto human = world.GetObject<Human>(id)) facility.humans_.push_back(human);
        }
        // The stored place is checked against the number of objects, as it comes from the save.
        if (reserver >= 0 && reserver < std::ssize(world.Objects()))
            facility.reserver_ = As<Human>(At(world.Objects(), reserver));
    });
}

// ---- Its visitors

void VisitRecords(Fields& fields, Building& facility) {
    fields(facility.lastVisitorId_);
    fields.Byte(facility.lastVisitorMonth_);
    // The month is used as an index into the pages of the book, so a value outside 0 to kMonths -
    // 1 must not get through.
    fields.Require(facility.lastVisitorMonth_ >= 0 && facility.lastVisitorMonth_ < Building::kMonths,
                   u"the month of a visit");
    // Fits into a byte because AddVisitorRecord caps it at INT8_MAX.
    fields.Byte(facility.highestSatisfaction_);
    fields(facility.highestCharge_);
}

// The content may have more or fewer records than when the game was saved, and the facility may no longer be
// one that people visit.
template <class T>
void Table(Fields& fields, const Array<T>& table) {
    // A null table becomes an empty span: the stored values are still read, to keep the place in
    // the stream, and then dropped.
    const std::span<T> present = table.IsNull() ? std::span<T>() : table.Span();
    std::vector<T> stored(present.begin(), present.end());
    fields(stored);
    // The table keeps its present size. Of 12 stored values, a table of 10 takes the first 10; of
    // 10 stored values, a table of 12 takes them all and its last two stay as they were.
    std::copy_n(stored.begin(), std::min(stored.size(), present.size()), present.begin());
}

// All pages are written, empty ones too, so a page's position gives its month.
void Book(Fields& fields, Building& facility) {
    for (auto& page : facility.visitorRecord_)
        CountedInByte(fields, page, kVisitBytes, [&](VisitorRecord& visit) {
            fields(visit.objId_, visit.charaId_, visit.money_, visit.satisfaction_);
        });
    fields(facility.lastMonthProfit_, facility.thisMonthProfit_);
    Table(fields, facility.combinations_);
    Table(fields, facility.affinityBonus_);
}

// ---- Its things. Tips and goods that the tables have lost are gone.

void Tips(Fields& fields, Building& facility) {
    // A null array says that there is no list of tips, which is kept apart from a list that is
    // empty.
    Array<int32_t> items = facility.tip_ ? Array<int32_t>::Of(*facility.tip_) : nullptr;
    fields(items);
    if (!fields.AreRead()) return;
    if (items.IsNull()) return facility.tip_.reset();
    facility.tip_.emplace(items.begin(), items.end());
    std::erase_if(*facility.tip_, [](int32_t id) { return !data::ItemData::Find(id); });
}

void Goods(Fields& fields, Building& facility) {
    std::vector<data::GoodsData*> goods(facility.goods_.begin(), facility.goods_.end());
    fields.List(goods, sizeof(int32_t), [&](data::GoodsData*& sold) {
        // Goods are saved by id, with -1 for an empty slot, and looked up again on loading.
        int32_t id = sold ? sold->id_ : -1;
        fields(id);
        sold = data::GoodsData::Find(id);
    });
    // The list above is a copy, so what was read has to be put back; on saving, the facility stays
    // untouched.
    if (fields.AreRead()) facility.goods_ = Array<data::GoodsData*>::Of(goods);
    if (!facility.Model().HasGoods()) return;
    fields(facility.goodsInfo_);
    if (!fields.AreRead() || facility.goodsInfo_.IsNull()) return;
    std::vector<Ints> offered(facility.goodsInfo_.begin(), facility.goodsInfo_.end());
    // Later code reads the rows by their GINFO_ positions, beginning with the removal just below,
    // so the length must be checked first.
    for (const Ints& row : offered)
        fields.Require(!row.IsNull() && row.Length() == Building::GINFO_END, u"the goods of a facility");
    std::erase_if(
        offered, [](const Ints& row) { return data::GoodsData::Class().HasLost(row[Building::GINFO_DATA]); });
    facility.goodsInfo_ = Array<Ints>::Of(offered);
}

}  // namespace

void Building::OnSerialize(OutputStream& stream) const {
    Fields fields(stream);
    // Describe serves both directions and therefore needs a building it can change. On saving, it
    // must leave the facility as it is.
    const_cast<Building*>(this)->Describe(fields);
}

void Building::OnDeserialize(InputStream& stream) {
    Fields fields(stream, RefTo(this));
    Describe(fields);
}

// The order of the calls is the layout of the record, for saving and loading alike. A field that
// is added, dropped or moved needs a check on the version, or older saves would be read out of
// step.
void Building::Describe(Fields& fields) {
    // The flag tells what the model is now; the two cases below correct it for saves from before
    // the change.
    bool hasBook = Check(ChipModel::FLAG_VISIT);
    if (ModelId() == ChipModel::ID_NAP_ROOM && !fields.Since(kNapRoomWithBook)) hasBook = false;
    if (ModelId() == ChipModel::ID_ATM && !fields.Since(kAtmWithoutBook)) {
        hasBook = true;
        // The book of an old ATM still has to be read, and the tables must be there for its values
        // to be copied into.
        OpenToVisitors();
    }

    fields(number_);
    // A model that can't be built leaves out this summary but still has its book further down.
    if (hasBook && Model().IsBuildEnable()) VisitRecords(fields, *this);
    People(fields, *this);
    if (hasBook) Book(fields, *this);
    fields.List(itemUseNum_, 2 * sizeof(int16_t), [&](ItemUse& use) { fields(use.Item, use.Uses); });
    fields(gotoWorkWait_, showBuildEnd_);
    if (Model().type_ == ChipModel::TYPE_PRODUCTS) fields(productTime_, productLastTime_);
    Tips(fields, *this);
    fields(bestProfit_, initialBuild_);
    Goods(fields, *this);
    fields(parts_);
}

}  // namespace tarnwick::map
