// The bookkeeping at midnight.
#include "game/Wording.h"
#include "game/ui/appdata/clock/Rules.h"

namespace tarnwick::ui::clock::books {

void OpenDay(AppData& app, const TimeStep& step) {
    S::SetDays(S::Days() + 1);
    app.recordReports_[AppData::REPORTTERM_MONTH] = {};
    app.AddLodgingLog(-1, AppData::LOGTYPE_MONTH, step.before.Month());
    for (const Ref<Building>& facility : app.map_().GetBuildings())
        facility->RemoveVisitorRecord(step.now.Month());
}

void PayUpkeep(AppData& app) {
    const int32_t upkeep = app.GetTotalUpkeep();
    if (upkeep <= 0) return;
    app.SubMoney(upkeep, AppData::REPORT_MAINTENANCE);
    data::Tell(Character::ID_TAVISA, form::Wording::LT(u"維持費が <0>ひかれました", data::MoneyText(upkeep)));
}

// What each facility, and each model, has earned in the month, less its upkeep. Where visitors leave research
// points instead of money, the upkeep doesn't count.
void CloseAccounts(AppData& app) {
    for (ChipModel& model : ChipModel::data())
        model.lastMonthProfit_ = std::exchange(model.thisMonthProfit_, 0);
    for (const Ref<Building>& facility : app.map_().GetBuildings()) {
        const bool inspires = facility->Model().chargeType_ == ChipModel::ChargeTypes::Point;
        const int32_t upkeep = inspires ? 0 : facility->GetUpkeep();
        facility->lastMonthProfit_ = std::exchange(facility->thisMonthProfit_, 0) - upkeep;
        facility->Model().lastMonthProfit_ -= upkeep;
    }
}

}  // namespace tarnwick::ui::clock::books
