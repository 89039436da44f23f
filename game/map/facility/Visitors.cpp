// A facility's book of visitors, the items that the player has used on it, and the tips that lie there.
#include <algorithm>

#include "game/Macro.h"
#include "game/R.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/items/ItemData.h"
#include "game/game/Human.h"
#include "game/map/Building.h"
#include "game/map/effect/MyEffect.h"
#include "game/ui/AppData.h"

namespace tarnwick::map {
namespace {

using ui::AppData;

// Keeps a facility's visits on one page per month, newest first, together with the uses of items
// and the waiting tips. A visit may be entered in two calls, one with the money and one with the
// satisfaction, where -1 means not known yet. Money also goes into the month's profit of both the
// facility and its model.
constexpr int32_t kMostItemUses = 999;

// The hours after midnight still count for the day before.
int32_t PageOfToday() {
    constexpr int32_t kFirstHour = 5;
    const main::GameCalender now = AppData::GetGameCalendar();
    // Adding kMonths keeps the result from going negative: in month 1 before five o'clock, 1 - 2 +
    // kMonths gives the last page.
    return (now.Month() - (now.Hour() >= kFirstHour ? 1 : 2) + Building::kMonths) % Building::kMonths;
}

}  // namespace

void Building::AddVisitorRecord(const Human& human, int32_t money, int32_t satisfaction) {
    if (!Check(data::ChipModel::FLAG_VISIT)) return;
    auto& lastPage = At(visitorRecord_, lastVisitorMonth_);
    // Looks for a visit whose missing half this call can fill: an entry of 500 and -1 followed by
    // a call with -1 and 40 becomes 500 and 40. The page of the last entry is searched, so a visit
    // is completed even if the month has changed since.
    const auto begun = std::ranges::find_if(lastPage, [&](const VisitorRecord& visit) {
        return visit.objId_ == human.Id() && (visit.money_ == -1 || money == -1) &&
               (visit.satisfaction_ == -1 || satisfaction == -1);
    });
    lastVisitorMonth_ = PageOfToday();
    lastVisitorId_ = human.Id();
    if (begun != lastPage.end()) {
        begun->money_ = std::max(begun->money_, money);
        begun->satisfaction_ = std::max(begun->satisfaction_, satisfaction);
    } else {
        auto& page = At(visitorRecord_, lastVisitorMonth_);
        // The oldest visit is at the back and makes room for the new one in front.
        if (std::ssize(page) >= kMostListed) page.pop_back();
        page.insert(page.begin(), {human.Id(), human.charaId_, money, satisfaction});
    }

    highestCharge_ = std::max(highestCharge_, money);
    highestSatisfaction_ = std::min<int32_t>(std::max(highestSatisfaction_, satisfaction), INT8_MAX);
    // The call without money adds nothing, so a visit in two parts is earned once.
    if (money == -1) return;
    Model().thisMonthProfit_ += money;
    thisMonthProfit_ += money;
}

// Months count from 1 here, pages from 0; a month out of range is ignored.
void Building::RemoveVisitorRecord(int32_t month) {
    if (month >= 1 && month <= kMonths) At(visitorRecord_, month - 1).clear();
}

void Building::ClearVisitorRecord() {
    visitorRecord_ = {};
}

int32_t Building::GetVisitorRecordNum() const {
    size_t count = 0;
    for (const auto& page : visitorRecord_)
        count += page.size();
    return static_cast<int32_t>(count);
}

// ---- Items

int32_t Building::GetItemUseNum(const data::ItemData& item) const {
    const auto found = std::ranges::find(itemUseNum_, item.id_, &ItemUse::Item);
    return found == itemUseNum_.end() ? 0 : found->Uses;
}

// Sets the number of uses rather than adding to it, and creates the entry at the first use. The
// cap of 999 also keeps it within 16 bits.
void Building::SetItemUseNum(const data::ItemData& item, int32_t num) {
    const auto found = std::ranges::find(itemUseNum_, item.id_, &ItemUse::Item);
    ItemUse& use = found == itemUseNum_.end() ? itemUseNum_.emplace_back() : *found;
    use = {static_cast<int16_t>(item.id_), static_cast<int16_t>(std::min(num, kMostItemUses))};
}

// ---- Tips

void Building::AddTip(const data::ItemData& item) {
    if (!tip_) tip_.emplace();
    tip_->push_back(item.id_);
}

bool Building::PickTip() {
    constexpr float kAboveMedal = 26;
    // front() needs a tip to be there, so this check has to come first. Tips are picked up in the
    // order in which they were left.
    if (!CheckTip()) return false;
    data::ItemData& item = data::ItemData::Get(tip_->front());
    tip_->erase(tip_->begin());

    const PointF at = GetFukidashiPosition();
    AppData::PlaySe(R::Sound::SELECT);
    effect::MyEffect::AddCasket(ToInt(at.X), ToInt(at.Y), ToInt(at.H + kAboveMedal), item.id_);
    item.AddStock(1);
    data::ReplaceMessage(u"box", form::Macro::LT(u"<co=60,100,200><0></co>を拾いました!!", item.name_));
    return true;
}

}  // namespace tarnwick::map
