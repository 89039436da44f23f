/*
 * Opens the windows for day reports, awards, ranks and the final score. Statistics and records are
 * written through S and AppData before Open, so the window finds them in place. Award and TermsAt
 * return functions that do this later, when the scene runs.
 */
#include "game/S.h"
#include "game/data/flights/CityData.h"
#include "game/data/story/RankupData.h"
#include "game/game/reports/DayReport.h"
#include "game/game/tours/TourismResult.h"
#include "tools/demo/windows/Scene.h"

namespace tarnwick::demo::windows {
namespace {

void OpenBusyReport() {
    auto& days = AppData::GetInstance().dayReports_;
    // Leaves exactly the eight reports made below.
    days.clear();
    for (int32_t day = 0; day < 8; day++) {
        game::DayReport& report = *days.emplace_back(game::DayReport::OfToday());
        // Months wrap within 1 to 12: day 0 gives 8, day 4 gives 12 and day 5 gives 1.
        report.month_ = (day + 7) % 12 + 1;
        // Rises overall with dips: 300, 280, 260, then 690, 670, 650, then 1080, 1060.
        report.guests_ = 300 + 130 * day - day % 3 * 150;
    }
    game::DayReport& today = *days.back();
    today.ticketProfit_ = 12'345'678;
    today.passengerNum_ = today.passengerMax_ = 120;
    data::CityData& city = data::CityData::Get(data::CityData::ID_NEIGHBOUR);
    today.tourResultList_.emplace_back(New<game::TourismResult>())->city_ = city.id_;
    city.friendship_ = city.friendshipBefore_ + 60;
    // Both records are set below today's 1060 guests and 12'345'678 of ticket profit.
    S::SetBestDayCustomer(500);
    S::SetBestDayProfit(1000);
    Open(SubForm::TYPE_REPORT);
}

// In the second year.
std::function<void()> Award(const SubForm::Id& type) {
    // Holds the caller's Id by reference, so it must outlive this function.
    return [&type] {
        S::SetRankingPublishCount(1);
        S::SetGreatestScore(50);
        // The four sections add up to 510, well above the greatest score of 50 set before.
        AppData::save_()->latestSectionScore_ = Array<int32_t>::Of({20, 480, 10, 0});
        Open(type);
    };
}

std::function<void()> TermsAt(int32_t rank) {
    return [rank] {
        // Caps the rank at the number of records, so INT32_MAX means the highest one without
        // knowing the table's size.
        S::SetRank(std::min(rank, data::RankupData::data().Length()));
        Open(SubForm::TYPE_RANKUP_INFO);
    };
}

void OpenRankUp() {
    Open(SubForm::TYPE_RANKUP).rankup_ = &data::RankupData::Get(data::RankupData::data().Length() - 1);
}

void OpenRichestSheet() {
    // Too large for 32 bits, so the amount has to stay in a wider type.
    S::SetMoney(9'999'999'999);
    S::SetTotalLodgingCustomers(99'999);
    Open(SubForm::TYPE_CLEARPOINT);
}

void OpenAwardOfLongName() {
    // W is among the widest letters in proportional fonts, which makes the name take up much room.
    S::SetStrName(u"WWWWWWWWWWWWWWWW");
    Open(SubForm::TYPE_RANKING);
}

}  // namespace

Scenes ResultScenes() {
    return {
        {"result-report-first", Plain(SubForm::TYPE_REPORT), "Return"},
        {"result-report", OpenBusyReport, "Return"},
        {"result-report-tourism", OpenBusyReport, "Return Return", 20},
        {"result-award-scores", Award(SubForm::TYPE_RANKING), "Return"},
        {"result-award-detail", Award(SubForm::TYPE_RANKING), "Return +20 Return"},
        {"result-award-total", Award(SubForm::TYPE_RANKING), "Return +20 Right Return +60", 45},
        {"result-award-long-name", OpenAwardOfLongName, "Return +20 Right Return +10"},
        {"result-award-standing", Award(SubForm::TYPE_RANKING_SCORE), "Down"},
        {"result-rank-terms", TermsAt(1)},
        {"result-rank-terms-later", TermsAt(6), "Up"},
        {"result-rank-highest", TermsAt(INT32_MAX)},
        {"result-rank-up", OpenRankUp, "", 50},
        {"result-rank-prizes", OpenRankUp, "+40 Return"},
        {"result-final-a", Plain(SubForm::TYPE_CLEARPOINT), "", 300},
        {"result-final-b", Plain(SubForm::TYPE_CLEARPOINT), "+300 Return", 300},
        {"result-final-richest", OpenRichestSheet, "Return", 300},
        {"result-ending", Plain(SubForm::TYPE_ENDING)},
    };
}

}  // namespace tarnwick::demo::windows
