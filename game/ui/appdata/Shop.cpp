// The merchant's deliveries: a few pieces each morning, first of what is sold out, then by chance.
#include "base/teskel/util/time/TimeUtil.h"
#include "game/S.h"
#include "game/Wording.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/items/ItemData.h"
#include "game/data/people/Character.h"
#include "game/ui/AppData.h"
#include "game/ui/appdata/Lottery.h"

namespace tarnwick::ui {

using data::ChipModel;
using data::ItemData;
using form::Wording;
using savedata::SaveData;
using velto::framework::util::VfUtil;

namespace {

// The place of an item or of a facility model in the shop.
struct Shelf {
    template <class Record>
    explicit Shelf(Record& ware)
        : name(ware.name_),
          category(ware.arrivalCategory_),
          count(std::max(ware.saleNum_, 0)),
          isAutomatic(ware.saleAutoArrival_),
          isRefilled(ware.sales_ && isAutomatic && category != -1),
          isKnown(ware.acquired_),
          daysEmpty(ware.outOfStock_),
          daysFilled(ware.arrivalMonth_) {
        if constexpr (std::is_same_v<Record, ItemData>) {
            item = &ware;
        } else {
            model = &ware;
        }
    }

    bool HoldsLand() const { return item && item->id_ == ItemData::ID_LAND_EXPAND; }
    bool HoldsSeed() const { return item && item->Check(ItemData::FLAG_SEED); }
    bool IsSoldOut() const { return daysEmpty > 999; }
    // How many more of it the player may own.
    int32_t Room() const {
        return model && model->GetMaxSales() != -1 ? model->GetMaxSales() - model->GetTotalStockNum()
                                                   : INT32_MAX;
    }

    ItemData* item = nullptr;  // either this or the model
    ChipModel* model = nullptr;
    String name;
    int32_t category, count;
    bool isAutomatic, isRefilled, isKnown;
    int32_t &daysEmpty, &daysFilled;
    int32_t delivered = 0;
};

class Delivery {
public:
    Delivery() {
        for (ItemData& item : ItemData::data())
            shelves_.emplace_back(item);
        for (ChipModel& model : ChipModel::data())
            shelves_.emplace_back(model);
    }

    void Make(bool drop) {
        for (Shelf& shelf : shelves_)
            Age(shelf);
        if (drop) ConsiderShelfWarmers();
        pieces_ = AppData::GetShopArrival() + VfUtil::Random(3);
        BringSeeds();
        BringWhatIsOwed();
        BringByChance();
        BringLand();
        for (Shelf& shelf : shelves_)
            if (shelf.delivered > 0) Unpack(shelf);
    }

    void Announce() const {
        if (!isWorthTelling_) return;
        S::SetShopArrival(novelties_.empty() ? 1 : 2);
        for (const Shelf* shelf : novelties_)
            data::TellNewInShop(shelf->name);
        if (!novelties_.empty() || refills_.empty()) return;
        String wares = Wording::LT(u"『<co=60,100,200><0></co>』", Headline().name);
        if (refills_.size() > 1) wares = wares + Wording::LT(u"等");
        data::Tell(data::Character::ID_PUMPKIN, Wording::LT(u"<0>を補充しました", wares));
    }

private:
    static void Age(Shelf& shelf) {
        if (shelf.count > 0) {
            shelf.daysFilled++;
        } else if (shelf.isRefilled && shelf.Room() > 0) {
            shelf.daysEmpty++;
        }
    }

    // Nothing that didn't sell is taken back. But a random number is drawn for each such shelf all the same,
    // because later draws depend on it.
    void ConsiderShelfWarmers() const {
        for (const Shelf& shelf : shelves_)
            if (shelf.isAutomatic && shelf.isKnown && shelf.daysFilled == 1) VfUtil::Random(2);
    }

    // Some facilities only come as a reward, and are never sold here.
    static bool IsOwed(const Shelf& shelf) {
        if (!shelf.IsSoldOut() || shelf.HoldsSeed()) return false;
        return shelf.item || (shelf.category != -1 && IsWorthBuying(*shelf.model));
    }

    // Things that the shop must have again. Facilities come first; what this delivery has no room for comes
    // with the next.
    void BringWhatIsOwed() {
        for (Shelf& shelf : shelves_)
            if (shelf.model && IsOwed(shelf)) Bring(shelf);
        for (Shelf& shelf : shelves_)
            if (shelf.item && IsOwed(shelf)) Bring(shelf);
    }

    // Facilities that visitors use are delivered one at a time.
    void Bring(Shelf& shelf) {
        const int32_t some = std::min(VfUtil::Random(2) + 1, std::max(pieces_, 0));
        const bool isSingle = shelf.model && shelf.model->Check(ChipModel::FLAG_VISIT);
        Give(shelf, std::min(isSingle ? 1 : some, std::max(shelf.Room(), 1)));
    }

    void Give(Shelf& shelf, int32_t pieces) {
        shelf.delivered += pieces;
        pieces_ -= pieces;
    }

    // Seeds come in one of six deliveries, and at the latest in every third.
    void BringSeeds() {
        std::vector<Shelf*> empty;
        for (Shelf& shelf : shelves_)
            if (shelf.item && std::ranges::count(ItemData::SHOP_SEEDITEMS, shelf.item->id_) > 0 &&
                shelf.item->sales_ && shelf.item->saleShop_ == ItemData::SHOP_PUMPKIN && shelf.count == 0)
                empty.push_back(&shelf);
        if (empty.empty()) return;
        Shelf& shelf = *Any(empty);
        S::SetSeedArrivedCount(S::SeedArrivedCount() + 1);
        if (VfUtil::Random(6) != 0) return Give(shelf, S::SeedArrivedCount() > 2 ? 1 : 0);
        const int32_t twoOnceIn = 12 - 2 * std::clamp(S::ArrivalMax(), 0, 2);
        Give(shelf, VfUtil::Random(twoOnceIn) == 0 ? 2 : 1);
    }

    // The longer a shelf has been empty, the more likely it is filled.
    void BringByChance() {
        std::array<Lottery<Shelf*>, ItemData::ARRIVALCATE_END> candidates;
        for (Shelf& shelf : shelves_)
            if (shelf.isRefilled && shelf.count == 0 && !shelf.IsSoldOut() && !shelf.HoldsSeed())
                candidates.at(static_cast<size_t>(shelf.category)).Add(&shelf, shelf.daysEmpty * 20 + 1);
        const std::vector<int32_t> shares(ItemData::ARRIVAL_AMOUNT.begin(), ItemData::ARRIVAL_AMOUNT.end());
        while (pieces_ > 0) {
            if (const auto lot = candidates[static_cast<size_t>(VfUtil::RandomChoice(shares))].Pick()) {
                lot->weight = 0;
                Bring(*lot->prize);
            } else {
                pieces_--;
            }
        }
    }

    // Only one piece of land at a time.
    void BringLand() {
        for (Shelf& shelf : shelves_)
            if (shelf.HoldsLand() && shelf.item->sales_ && shelf.count == 0 && shelf.item->GetStock() == 0 &&
                shelf.item->buyNum_ < AppData::GetLandTicketSaleNum())
                shelf.delivered = 1;
    }

    void Unpack(Shelf& shelf) {
        const bool isShown = shelf.model || (shelf.item->saleShop_ == ItemData::SHOP_PUMPKIN &&
                                             AppData::Check(SaveData::FLAG_SHOP));
        isWorthTelling_ |= isShown;
        if (isShown && shelf.count == 0) (shelf.isKnown ? refills_ : novelties_).push_back(&shelf);
        if (shelf.item) shelf.item->SetSaleNum(shelf.count + shelf.delivered, true);
        if (shelf.model) shelf.model->SetSaleNum(shelf.count + shelf.delivered, true);
        shelf.daysEmpty = shelf.daysFilled = 0;
    }

    // What the news of the delivery names: land if there is any, else seeds, else something by chance.
    const Shelf& Headline() const {
        const Shelf* best = Any(refills_);
        for (const Shelf* shelf : refills_) {
            if (shelf->HoldsLand()) return *shelf;
            if (shelf->HoldsSeed()) best = shelf;
        }
        return *best;
    }

    std::vector<Shelf> shelves_;
    int32_t pieces_ = 0;  // how many are still to be handed out
    bool isWorthTelling_ = false;
    std::vector<const Shelf*> novelties_, refills_;
};

}  // namespace

void AppData::UpdateShopArrival() {
    if (Check(SaveData::FLAG_SHOP)) ArrivalGoods(true, true);
}

bool AppData::ArrivalGoods(bool drop, bool notice) {
    S::SetArrivalTime(velto::teskel::util::TimeUtil::GetTimeMillis());
    Delivery delivery;
    delivery.Make(drop);
    if (notice) delivery.Announce();
    return true;
}

int32_t AppData::GetShopArrival() {
    return S::ArrivalMax() + ItemData::Get(ItemData::ID_SHOP_ARRIVAL_UP).buyNum_ + 2;
}

int32_t AppData::GetShopItemNum() {
    int32_t count = 0;
    for (const ItemData& item : ItemData::data())
        if (item.saleShop_ == ItemData::SHOP_PUMPKIN) count += std::max(item.saleNum_, 0);
    for (const ChipModel& model : ChipModel::data())
        if (model.arrivalCategory_ != -1) count += std::max(model.saleNum_, 0);
    return count;
}

int32_t AppData::GetLandTicketSaleNum() {
    return S::LandexpandSales() + 1;
}

}  // namespace tarnwick::ui
