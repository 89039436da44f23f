// What windows write of a request.
#include <algorithm>

#include "base/teskel/util/time/TimeUtil.h"
#include "game/Macro.h"
#include "game/S.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipArea.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/TourData.h"
#include "game/data/people/Character.h"
#include "game/data/story/QuestData.h"
#include "game/formula/CustomFormula.h"
#include "game/game/Human.h"
#include "game/ui/AppData.h"
#include "game/ui/DataPack.h"

namespace tarnwick::data {

using form::Macro;
using velto::teskel::util::TimeUtil;

namespace {

// The tab parts the arguments of Macro::LT, so the first number fills <0> and the second fills
// <1>.
String Both(int64_t first, int64_t second) {
    return String::Of(first) + u"\t" + String::Of(second);
}

// Used when the table has no condition text. The placeholders must fit the order in which
// GetArguments lists the values for the same type, for example the model's name as <0> and the
// count as <1> for Build.
String UsualCondition(QuestData::Types type) {
    if (type == QuestData::Types::Build) return u"<0> <1>個";
    if (type == QuestData::Types::Invest) return u"投資 <0>";
    if (type == QuestData::Types::Quality) return u"人気 <0>以上の施設";
    return u"満足させよう!!";
}

// The amount turns red when CheckMoney says that the player can't pay it.
String CostText(int32_t cost) {
    return ui::AppData::CheckMoney(cost) ? MoneyText(cost) : u"<co=255,0,0>" + MoneyText(cost) + u"</co>";
}

String DateText(int64_t time) {
    const main::GameCalender day(time);
    return Macro::LT(u"<0>年 <1>月", Both(day.Year(), day.Month()));
}

// The blank makes it a text of its own: 到着 without one is the heading over arrivals.
String HereText() {
    return Macro::LT(u"到着 ").Trim();
}

String GuestText(const QuestData& quest) {
    // Until the guest has passed the gate, also while no human exists for them yet, the text is
    // the month they are expected. After that they count as arrived, and once home_ is set the
    // text is empty.
    if (!quest.human_ || !quest.human_->passedGate_) return DateText(quest.inviteComingDate_);
    return quest.human_->home_ ? u"" : HereText();
}

String TourText(const QuestData& quest) {
    using States = TourData::ProgressStates;
    // A tour that has come back reads the same as one that has just arrived. Stages not listed
    // here show the expected month, so a new stage without a case of its own would show a date.
    switch (quest.Tour().progress_) {
        case States::Arrived:
        case States::ReturnArrived:
            return HereText();
        case States::Depatured:
            return Macro::LT(u"出発済み");
        case States::Tourism:
            return Macro::LT(u"観光中");
        case States::Return:
            return Macro::LT(u"帰還中");
        default:
            return DateText(quest.inviteComingDate_);
    }
}

}  // namespace

String QuestData::GetName() const {
    // Only requests that can be repeated get a number, and only after the first time: after two
    // completions the name ends in "+2".
    return Check(FLAG_INFINITY) && completeCount_ > 0 ? name_ + u"+" + String::Of(completeCount_) : name_;
}

String QuestData::GetConditionText() const {
    return Macro::LT(conditionText_.IsNullOrEmpty() ? UsualCondition(type_) : conditionText_, GetArguments());
}

String QuestData::GetExplain() const {
    return Macro::LT(explain_, GetArguments());
}

// The values for <0>, <1> and so on, joined by tabs. Their order is fixed for each type, since the
// condition text and the explanation both refer to it: changing it would put values in the wrong
// places.
String QuestData::GetArguments() const {
    const String value = String::Of(conditionValue_);
    switch (type_) {
        case Types::Build: {
            const ChipModel* model = GetConditionTarget<ChipModel>();
            // A missing model leaves its place empty but keeps the tab, so the count stays <1> and
            // the reward stays <2>.
            return (model ? model->name_ : u"") + u"\t" + value + u"\t" + GetRewardText();
        }
        case Types::Invite:
            return Guest().name_ + u"\t" + GetRewardText();
        case Types::Invest:
            return CostText(GetCost());
        case Types::Quality:
            return value + u"\t" + GetRewardText();
        default:
            return value;
    }
}

// If there is no reward, the text names what its scripts let the player build.
String QuestData::GetRewardText(int32_t) const {
    // The first source that has something wins: the table's own text, the reward record, what the
    // scripts build, and at last question marks.
    if (!rewardText_.IsNullOrEmpty()) return rewardText_;
    if (const BaseData* reward = RewardRecord()) {
        const Ref<ui::DataPack> given = GetRewardItem();
        // If the pack holds the very record that RewardRecord names, the reward is that thing and
        // its name is shown. Otherwise its number is shown as an amount of money.
        return given->Get<BaseData>().Get() == reward ? reward->name_ : MoneyText(given->Num());
    }
    for (const Script& script : {completeScript_, inviteSucceed_}) {
        // One number covers two tables: below kIdsPerTable it is the id of a ChipModel, from there
        // on that of a ChipArea, so kIdsPerTable + 3 means area 3. -1 means that this script
        // builds nothing, and the next one is tried.
        const int32_t built = ArgumentOf(script, formula::CustomFormula::BUILD);
        if (built >= kIdsPerTable) return ChipArea::Get(built - kIdsPerTable).name_;
        if (built != -1) return ChipModel::Get(built).name_;
    }
    return Macro::LT(u"？？？？");
}

String QuestData::GetProgressText() const {
    const auto [value, complete] = GetProgress();
    // Tested first, so the texts below deal only with open requests. For Build the remainder is
    // thus what is still lacking: 5 wanted and 2 there gives 3.
    if (complete) return Macro::LT(u"達成!!");
    switch (type_) {
        case Types::Build:
            return Macro::LT(u"あと <0>個", conditionValue_ - value);
        case Types::Invite:
            return GuestText(*this);
        case Types::Tour:
            return TourText(*this);
        case Types::Invest:
            return GetInvestTimeText(endInvestTime_ - S::Gametime(), true);
        default:
            return Macro::LT(u"施設人気 <0>/<1>", Both(value, conditionValue_));
    }
}

// An hour that has begun counts as a whole. A day at the airport is a month of the calendar.
String QuestData::GetInvestTimeText(int64_t time, bool simple) {
    const auto left = TimeUtil::GetTimeElements(time);
    // The added hour can complete a day: 2 days and 23 hours become 3 months and 0 hours, while 2
    // days and 3 hours become 2 months and 4 hours.
    const int32_t months = left.Days() + (left.Hour() + 1) / 24, hours = (left.Hour() + 1) % 24;
    if (months < 1) return Macro::LT(u"<0>時間", hours);
    // The hours are left out when the caller wants the short form or when there are none to show.
    return simple || hours == 0 ? Macro::LT(u"<0>ヶ月", months)
                                : Macro::LT(u"<0>ヶ月と<1>時間", Both(months, hours));
}

String QuestData::GetPostPeriodText() const {
    const auto left = TimeUtil::GetTimeElements(postPeriod_);
    // Counts in hours throughout, so 1 day and 5 hours is 29. Anything under an hour shows as 1,
    // never as 0.
    return Macro::LT(u"<0>時間", std::max(24 * left.Days() + left.Hour(), 1));
}

}  // namespace tarnwick::data
