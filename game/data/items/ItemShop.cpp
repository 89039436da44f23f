// What items cost, and how they come into the shops.
#include "framework/util/VfUtil.h"
#include "game/Macro.h"
#include "game/S.h"
#include "game/data/Rules.h"
#include "game/data/items/CategoryData.h"
#include "game/data/items/ItemData.h"
#include "game/data/people/Character.h"
#include "game/ui/AppData.h"

namespace tarnwick::data {

using velto::framework::util::VfUtil;

namespace {

// After the first half year the price rises every month, in whole thousands.
int32_t SeedPrice() {
    constexpr int32_t kFirst = 20'000, kMonthly = 800, kKnee = 100'000;
    const main::GameCalender now = ui::AppData::GetGameCalendar();
    const int32_t month = now.Year() == 1 ? now.Month() - 3 : now.Month();
    // In year 1 three is taken off the month, so month 9 gives 12 + 6 - 18 = 0 rises and month 10
    // the first one. Month 5 of year 2 gives 24 + 5 - 18 = 11 rises, and 28,800 is cut to 28,000
    // before the knee is applied.
    const int32_t rises = std::max(12 * now.Year() + month - 18, 0);
    return VfUtil::GetRoundValue(HalvedAbove(kKnee, (kFirst + kMonthly * rises) / 1000 * 1000));
}

}  // namespace

void ItemData::SetSaleNum(int32_t num, bool notice) {
    // Must run whether or not a notice is wanted. Its result picks between the message for a new
    // article and the one for a repeated delivery, which also needs FLAG_ARRIVAL_NOTICE.
    const bool first = Offer(*this, num);
    if (notice && num > 0 && saleShop_ == SHOP_PUMPKIN && ui::AppData::Check(savedata::SaveData::FLAG_SHOP)) {
        if (first) {
            TellNewInShop(name_);
        } else if (Check(FLAG_ARRIVAL_NOTICE)) {
            Tell(Character::ID_PUMPKIN, form::Macro::LT(u"『<co=60,100,200><0></co>』を入荷しました", name_));
        }
    }
    if (Check(FLAG_SEED)) S::SetSeedArrivedCount(0);
}

int32_t ItemData::GetPrice() const {
    // A seed ignores its own price fields, a medal price rises in equal steps and isn't touched by
    // the weather, and a starting price below 1 is returned as it stands.
    if (Check(FLAG_SEED)) return InThisWeather(SeedPrice());
    if (saleShop_ == SHOP_MEDAL) return salePriceInit_ + raiseUp_ * salePriceAdd_;
    return salePriceInit_ < 1 ? salePriceInit_ : InThisWeather(RisenPrice(*this));
}

int32_t ItemData::GetPurchaseCost() const {
    return CheckCategory(CategoryData::FLAG_SALE) ? GetPrice() : 0;
}

int32_t ItemData::GetSpecialSalePrice() const {
    constexpr float kFirst = 30'000, kMonthly = 2'000;
    constexpr int32_t kKnee = 200'000;
    const main::GameCalender now = ui::AppData::GetGameCalendar();
    const int32_t monthsPlayed = now.DayNumber() - main::GameCalender(1, 4, 0).DayNumber();
    const int32_t usual = HalvedAbove(kKnee, VfUtil::GetLevelValue(kFirst, kMonthly, 0, monthsPlayed));
    // Here specialSalePrice_ is a percentage: 50 turns a usual price of 40,000 into 20,000. The
    // product is formed in 64 bits so that it can't overflow before the division.
    return VfUtil::GetRoundValue(static_cast<int32_t>(int64_t{usual} * specialSalePrice_ / 100));
}

}  // namespace tarnwick::data
