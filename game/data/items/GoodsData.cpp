/*
 * Works out what goods are worth at a given seller and follows them from being found to their last
 * level. The rows of facilities_ give the picture and the fit for each model, and quality and
 * charge grow with level_ before that fit is applied. Acquire is the way in for new goods: it
 * changes the state first, and then may suggest a menu, which depends on that state.
 */
#include "game/data/items/GoodsData.h"

#include <algorithm>
#include <map>
#include <set>

#include "framework/map/Grid.h"
#include "game/Announcements.h"
#include "game/Macro.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/map/GameMap.h"
#include "game/ui/AppData.h"

namespace tarnwick::data {

using ui::AppData;

namespace {

// The picture that most sellers use, or the first of several; -1 if there is none.
int32_t CommonestImage(const Ints2& sellers) {
    std::map<int32_t, int32_t> counts;
    for (const Ints& seller : sellers)
        if (seller[GoodsData::kImage] != -1) counts[seller[GoodsData::kImage]]++;
    // The map is sorted by image, and max_element keeps the first of equal counts, so the lowest
    // number wins a tie: images 5, 2, 5, 2 give 2.
    const auto most = std::ranges::max_element(counts, {}, [](const auto& entry) { return entry.second; });
    return most == counts.end() ? -1 : most->first;
}

int32_t CellOf(const Ints& row, int32_t cell) {
    return row.IsNull() ? -1 : row[cell];
}

// Counts different dish categories among the goods already found, so two soups and a drink make
// two.
size_t CoursesOf(const ChipModel& model) {
    std::set<int32_t> courses;
    for (const int32_t id : model.goods_) {
        const GoodsData& goods = GoodsData::Get(id);
        if (IsFound(goods) && goods.dishCategory_ != -1) courses.insert(goods.dishCategory_);
    }
    return courses.size();
}

// Advises a menu once the seller has enough dishes for one. Without a dining hall the advice never comes.
void SuggestMenu(const GoodsData& goods, const ChipModel& seller) {
    constexpr int32_t kAdvice = EventData::ID_DINING_GOODS_ADDITION;
    constexpr size_t kFullMenu = 3;
    if (AppData::CheckAlreadyEvent(kAdvice) || CoursesOf(seller) < kFullMenu) return;
    if (Game().map_().GetFinishedNum(ChipModel::ID_DINING) < 1) return AppData::KillEvent(kAdvice);
    AppData::ExecEvent(kAdvice, goods.name_ + u"\t" + ChipModel::Get(ChipModel::ID_DINING).name_);
}

}  // namespace

void GoodsData::OnNewGame() {
    level_ = 1;
    exp_ = 0;
    sampleImage_ = CommonestImage(facilities_);
    BeginState(*this, Check(FLAG_INIT_FIND));
    // This must follow BeginState, which settles state_. A sandwich known from the start needs no
    // event.
    if (id_ == ID_SANDWICH && state_ == STATE_FINDED)
        EventData::Get(EventData::ID_SANDWICH_GET).executed_ = true;
}

// The event for the sandwich explains the menu of the café. If the player has no café, it is left out for
// good.
void GoodsData::ChangeState(int32_t state) {
    if (!EnterState(*this, state) || id_ != ID_SANDWICH) return;
    if (ChipModel::Get(ChipModel::ID_CAFE).PlacedNum() > 0)
        AppData::TryExecEvent(EventData::ID_SANDWICH_GET, name_);
    EventData::Get(EventData::ID_SANDWICH_GET).executed_ = true;
}

void GoodsData::Acquire(const ChipModel* seller) {
    ShowPopularityOf([this] {
        ChangeState(STATE_FINDED);
        if (Check(FLAG_STOCK)) stock_++;
    });
    // The goods must be marked as found by now, because CoursesOf leaves out those that aren't,
    // and the new dish may be the one that completes the menu.
    if (seller) SuggestMenu(*this, *seller);
    if (Check(FLAG_TAKE)) AppData::ExecEvent(EventData::ID_GET_TAKEITEM, name_);
}

// ---- What it is worth

int32_t GoodsData::GetImage(const ChipModel* model) const {
    return CellOf(model ? RowOf(facilities_, model->id_) : facilities_[0], kImage);
}

int32_t GoodsData::GetBuildAffinity(const ChipModel* model) const {
    return model ? CellOf(RowOf(facilities_, model->id_), kFit) : 100;
}

int32_t GoodsData::GetQuality(const ChipModel* model, bool bonus) const {
    const int32_t gained = std::max(level_ - 1, 0);
    // Each level above the first adds one point and a tenth of the base. A base of 20 at level 3
    // gives 20 + 2 + 4 = 26, and a fit of 150 makes that 39.
    const int32_t quality = quality_ + gained + quality_ * gained * 10 / 100;
    return bonus ? std::max(GetBuildAffinity(model) * quality / 100, 1) : quality;
}

int32_t GoodsData::GetCharge(const ChipModel* model, bool bonus) const {
    const int32_t charge = charge_ + charge_ * std::max(level_ - 1, 0) * 10 / 100;
    // The fit comes first, then the rounding down to tens. A base of 120 at level 3 gives 144, and
    // with a fit of 150 it is 216, so 210 is charged.
    return (bonus ? std::max(GetBuildAffinity(model) * charge / 100, 1) : charge) / 10 * 10;
}

int32_t GoodsData::GetGoodsAffinity(const GoodsData& goods) const {
    return CellOf(RowOf(goods_, goods.id_), 1);
}

int32_t GoodsData::GetCompatiIcon(int32_t value) {
    constexpr int32_t kIconsFrom[] = {50, 100, 200, 300};
    // The mark is the number of limits that the value has reached: 49 gives 0, 50 gives 1, 150
    // gives 2 and 300 gives 4.
    return value == 100 ? -1 : static_cast<int32_t>(std::ranges::upper_bound(kIconsFrom, value) - kIconsFrom);
}

// ---- Levels

int32_t GoodsData::GetNextLevelExp() const {
    return level_ >= LEVEL_MAX ? -1 : velto::framework::map::At(NEXT_LEVEL_EXP, level_ - 1);
}

void GoodsData::LevelUp() {
    level_++;
    // Experience counts from zero within each level, so any surplus is not carried over.
    exp_ = 0;
    Screens().TellBetterGoods(*this);
}

}  // namespace tarnwick::data
