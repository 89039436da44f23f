// What a facility model costs to build and to buy, and the stock of those that are not built yet.
#include "base/Number.h"
#include "base/teskel/util/time/TimeUtil.h"
#include "framework/util/VfUtil.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipModel.h"
#include "game/map/GameMap.h"
#include "game/savedata/SaveData.h"
#include "game/ui/AppData.h"

namespace tarnwick::data {

using velto::framework::util::VfUtil;

ChipModel& ChipModel::Root() const {
    const ChipModel* model = this;
    for (int32_t steps = data().Length(); model->designGroup_; model = model->designGroup_)
        if (--steps < 0) throw velto::framework::data::DataException(name_ + u" is a design of itself");
    return const_cast<ChipModel&>(*model);
}

// ---- Building

bool ChipModel::IsBuildEnable() const {
    return buildCategory_ != -1 || (realModel_ && realModel_->buildCategory_ != -1);
}

bool ChipModel::IsBuildPossible() const {
    return state_ == STATE_FINDED && IsBuildEnable() && (!Check(FLAG_UNIQUE) || GetStockNum() > 0);
}

int32_t ChipModel::PlacedNum() const {
    return static_cast<int32_t>(map::At(Game().map_().ModelTable(), id_).size());
}

int32_t ChipModel::PlacedNumWithDesigns() const {
    int32_t placed = PlacedNum();
    for (const int32_t design : designs_)
        if (design >= kFirstDesign) placed += Get(design - kFirstDesign).PlacedNum();
    return placed;
}

// For n facilities that the player has built, the price rises by n quarters and n² twentieths of the first
// price.
int32_t ChipModel::GetBuildPrice(bool) const {
    const ChipModel& root = Root();
    const int32_t first = root.buildPrice_;
    if (root.id_ == ID_APRON) return first;
    if (root.Check(FLAG_UNIQUE)) return VfUtil::GetRoundValue(first) / 100 * 100;

    const int32_t outdoors = root.outdoorModelId_ == -1 ? 0 : Get(root.outdoorModelId_).PlacedNum();
    const auto built =
        static_cast<float>(std::max(root.PlacedNumWithDesigns() + outdoors - root.initialBuildNum_, 0));
    const auto quarter = static_cast<float>(first * 25 / 100),
               twentieth = static_cast<float>(first * 5 / 100);
    const float price = built * quarter + static_cast<float>(first) + built * built * twentieth + 0.01f;
    return VfUtil::GetRoundValue(ToInt(price)) / 100 * 100;
}

// ---- Stock

int32_t ChipModel::GetStockNum() const {
    return IsStock() ? static_cast<int32_t>(Root().stocks_.size()) : -1;
}

int32_t ChipModel::GetTotalStockNum() const {
    return IsStock() ? GetStockNum() + Root().PlacedNumWithDesigns() : -1;
}

// One more each year up to 5, one every second year up to 10, and then one every fourth year.
int32_t ChipModel::GetMaxSales() const {
    if (!moodAllRange_) return -1;
    int32_t most = ui::AppData::GetGameCalendar().Year();
    for (const int32_t knee : {5, 10})
        most = HalvedAbove(knee, most);
    return most;
}

void ChipModel::PushStock(int32_t number, int64_t date, const String& name) {
    ChipModel& root = Root();
    root.stocks_.emplace_back(number, date != 0 ? date : velto::teskel::util::TimeUtil::GetTimeMillis(),
                              name);
    root.acquired_ = true;
    if (root.state_ == STATE_UNFINDED) root.ChangeState(STATE_FINDED);
}

std::optional<ChipModel::Stock> ChipModel::PopStock() {
    std::vector<Stock>& stocks = Root().stocks_;
    if (stocks.empty()) return std::nullopt;
    Stock oldest = std::move(stocks.front());
    stocks.erase(stocks.begin());
    return oldest;
}

// ---- The shop

void ChipModel::SetSaleNum(int32_t num, bool notice) {
    const bool first = Offer(*this, num);
    if (notice && first && num > 0 && ui::AppData::Check(savedata::SaveData::FLAG_SHOP)) TellNewInShop(name_);
}

// If it has no price of its own, it costs as much as building it, and half of that if the player already
// knows it.
int32_t ChipModel::GetSalePrice() const {
    const ChipModel& root = Root();
    if (root.saleNum_ < 1) return -1;
    if (root.salePriceInit_ >= 1) return InThisWeather(RisenPrice(root));
    const int32_t price = root.GetBuildPrice();
    return InThisWeather(root.state_ == STATE_UNFINDED ? price : VfUtil::GetRoundValue(price / 2));
}

}  // namespace tarnwick::data
