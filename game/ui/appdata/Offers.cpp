// What is chosen by chance: the pedlar's three offers, and the contents of presents.
#include "game/S.h"
#include "game/data/Rules.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/data/story/EventData.h"
#include "game/game/Parts.h"
#include "game/ui/AppData.h"
#include "game/ui/DataPack.h"
#include "game/ui/HotelTime.h"
#include "game/ui/TouchGuide.h"
#include "game/ui/appdata/Lottery.h"

namespace tarnwick::ui {

using data::EventData;
using data::ItemData;
using data::PartsData;
using data::TermsHold;
using game::Parts;
using velto::framework::util::VfUtil;

namespace {

// The pedlar doesn't offer parts that fit none of the player's facilities.
std::vector<PartsData*> PartsForSale() {
    // Holds pointers into the data table itself, so the entries must stay where they are while the
    // list is in use.
    std::vector<PartsData*> kinds;
    for (PartsData& kind : PartsData::data()) {
        if (kind.GetEquipModels().empty()) continue;
        // Being on sale is remembered in the table: once the terms have held, the kind stays on
        // sale even if they no longer hold later. A kind unlocked here can be offered at once.
        if (!kind.sales_ && TermsHold(kind.saleTerms_)) kind.sales_ = true;
        if (kind.sales_ && !kind.Check(PartsData::FLAG_TAKE)) kinds.push_back(&kind);
    }
    return kinds;
}

// In two of three cases rare parts are unlikely, in the third the common ones. Null if no kind is left.
PartsData* TakeParts(std::vector<PartsData*>& kinds) {
    const bool holdsBackRare = VfUtil::Random(3) != 0;
    Lottery<PartsData*> lottery;
    // The group held back gets 10, the other 100. With one rare and four common kinds, the rare
    // one has 10 of 410 in the usual case, but 100 of 140 in the third.
    for (PartsData* kind : kinds)
        lottery.Add(kind, (kind->rare_ != 0) == holdsBackRare ? 10 : 100);
    const auto lot = lottery.Pick();
    if (!lot) return nullptr;
    // Taken from the caller's list, so that the next call can't offer the same kind again.
    std::erase(kinds, lot->prize);
    return lot->prize;
}

// The random part runs from 0 to 40, which makes 80 to 120 percent of the usual price. For 5000
// and a random 10 that is 90 percent, 4500, before GetRoundValue rounds it. The product is formed
// in 64 bits and only the result is narrowed.
Array<int32_t> AskingPrice(int64_t usual) {
    return Array<int32_t>::Of(
        {VfUtil::GetRoundValue(static_cast<int32_t>(usual * (VfUtil::Random(41) + 80) / 100))});
}

Ref<DataPack> Gift(int32_t itemId, int32_t count = 1) {
    return DataPack::Make(ItemData::Get(itemId), count);
}

// Expects a roll from 0 to 99 and takes the first step that lies above it. Without FLAG_LABO the
// rolls from 25 to 49 fall through to the materials, which then have half of all rolls.
Ref<DataPack> GiftOfRoll(int32_t roll) {
    // The 1 added to the rank makes sure that rank 0 gets something too: 5000 there, 15000 at rank
    // 2.
    if (roll < 25) return Gift(ItemData::ID_MONEY, (S::Rank() + 1) * 5000);
    if (roll < 50 && AppData::Check(savedata::SaveData::FLAG_LABO))
        return Gift(ItemData::ID_POINT, (S::Rank() + 1) * 10);
    if (roll < 75) {
        const auto materials = ItemData::data().Where([](const ItemData& item) {
            return item.category_ == 0 && item.sales_ && !item.Check(ItemData::FLAG_SEED);
        });
        // Roll 0 ends in the money branch, so this call goes no deeper than one level.
        return materials.empty() ? GiftOfRoll(0) : Gift(Any(materials)->id_);
    }
    if (roll < 94) return Gift(VfUtil::Random(2) == 0 ? ItemData::ID_SEED_CHARGE : ItemData::ID_SEED_QUALITY);
    if (roll < 99) {
        // Any throws on an empty list, so the data needs at least one kind whose rare_ is 0.
        const auto common = PartsData::data().Where([](const PartsData& kind) { return kind.rare_ == 0; });
        return DataPack::Make(New<Parts>(*Any(common), 1));
    }
    return Gift(ItemData::ID_AUB);
}

}  // namespace

// Takes the first month after the current one, which relies on SPECIALSALE_MONTH being in
// ascending order. The current month itself doesn't count: if the list were 3 and 9, month 9 would
// lead to month 3 of the next year.
int64_t AppData::NextSpecialSale() {
    const auto today = HotelTime::Calender();
    for (const int32_t month : SPECIALSALE_MONTH)
        if (month > today.Month()) return GetGameTime(today.Year(), month, 0);
    return GetGameTime(today.Year() + 1, SPECIALSALE_MONTH.front(), 0);
}

// Either two parts and an item, or one part and two items.
void AppData::MakeSpecialSale() {
    // One list for all calls of TakeParts, which shortens it with each pick.
    std::vector<PartsData*> kinds = PartsForSale();
    Lottery<ItemData*> items;
    for (ItemData& item : ItemData::data())
        if (item.specialSaleRatio_ > 0 && TermsHold(item.specialSaleTerms_))
            items.Add(&item, item.specialSaleRatio_);

    const int32_t itemCount = VfUtil::Random(2) + 1;
    specialSales_.clear();
    // Starts at the number of items, so that parts fill the places the items leave: of three,
    // itemCount 1 leaves the passes 1 and 2. If the kinds run out, the remaining places stay
    // empty.
    for (int32_t i = itemCount; i < SPECIALSALE_NUM; i++) {
        const PartsData* kind = TakeParts(kinds);
        if (!kind) break;
        const auto parts = New<Parts>(*kind, 1);
        specialSales_.push_back(DataPack::Make(parts, 1, AskingPrice(parts->GetSpecialSalePrice())));
    }
    for (int32_t i = 0; i < itemCount; i++) {
        const auto lot = items.Pick();
        if (!lot) break;
        // The weight refers into the lottery, so 0 excludes this item from the next pick and no
        // item is offered twice.
        lot->weight = 0;
        specialSales_.push_back(
            DataPack::Make(*lot->prize, 1, AskingPrice(lot->prize->GetSpecialSalePrice())));
    }
}

// The first present of a game is money.
Ref<DataPack> AppData::MakeGiftItem(const ItemData& box) {
    constexpr int32_t kPurse = 1;
    const int32_t roll = VfUtil::Random(100);
    // The length is tested first, because a box may have no data. A purse returns before the count
    // below and so doesn't use up the first present.
    if (box.data_.Length() > 0 && box.data_[0][0] == kPurse)
        return Gift(ItemData::ID_MONEY, S::Rank() * 100'000);
    // Roll 0 always gives money. The count is raised only afterwards, or the first present would
    // no longer be recognized.
    const Ref<DataPack> gift = GiftOfRoll(S::OpenBoxCount() == 0 ? 0 : roll);
    S::SetOpenBoxCount(S::OpenBoxCount() + 1);
    return gift;
}

ItemData* AppData::GetRandomItems(int32_t, bool satisfaction, bool includeSeeds) {
    const auto items = ItemData::data().Where([&](const ItemData& item) {
        return satisfaction && item.availSatisfaction_ && (item.sales_ || item.grade_ == 0) &&
               (includeSeeds || !item.Check(ItemData::FLAG_SEED));
    });
    // Null if no item passes the test, so callers have to check before they use it.
    return items.empty() ? nullptr : Any(items);
}

void AppData::EndSpecialSale() {
    // Also true if there were no offers at all.
    const bool isSoldOut =
        std::ranges::none_of(specialSales_, [](const Ref<DataPack>& offer) { return offer->Num() > 0; });
    ExecEvent(isSoldOut ? EventData::ID_SPECIALSHOP_SOLDOUT : EventData::ID_SPECIALSHOP_EXIT);
    S::SetSpecialsaleTime(NextSpecialSale());
    ItemData& flyer = ItemData::Get(ItemData::ID_FLYER);
    // Takes away the whole stock, however many there are.
    flyer.SubStock(flyer.GetStock());
    touchGuide_()->Remove(TouchGuide::ID_FLYER);
}

}  // namespace tarnwick::ui
