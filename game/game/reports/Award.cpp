/*
 * Turns the points of an examination into a rank, and the rank into stars and a prize. Publish
 * leads the way: it fetches the sheet, looks up rank and prize, has Record store the figures, and
 * then sets off the events for the prize, the closing words and the stars.
 */
#include "game/game/reports/Award.h"

#include <algorithm>

#include "game/S.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/savedata/SaveData.h"
#include "game/ui/AppData.h"

namespace tarnwick::game {

using data::EventData;
using ui::AppData;

namespace {

// The latest figures are overwritten each time, while the greatest can only rise, for the total
// and the rank as well as for each field on its own.
void Record(const AppData::ExamSheet& sheet, int32_t rank) {
    S::SetRankingPublishCount(S::RankingPublishCount() + 1);
    S::SetLatestScore(sheet.total);
    S::SetGreatestScore(std::max(S::GreatestScore(), sheet.total));
    S::SetLatestRank(rank);
    S::SetGreatestRank(std::max(S::GreatestRank(), rank));
    savedata::SaveData& save = *AppData::save_();
    for (int32_t field = 0; field < AppData::EXAM_NUM; field++) {
        save.latestSectionScore_[field] = sheet.points[field];
        save.greatestSectionScore_[field] = std::max(save.greatestSectionScore_[field], sheet.points[field]);
        for (const AppData::ExamRow& row : sheet.rows[field])
            data::ChipModel::Get(row.model).SetLatestExamPoint(field, row.points);
    }
}

// Publish has to ask this before it sets off the gift events, because a star counts as new only
// while its gift event hasn't happened. With 3 stars, the event looked up is ID_GETSTART1_GIFT +
// 2.
int32_t ClosingWords(int32_t stars) {
    if (!AppData::CheckAlreadyEvent(EventData::ID_RANKINGEND_NOSTAR, EventData::ID_RANKINGEND_STAR))
        return stars > 0 ? EventData::ID_RANKINGEND_STAR : EventData::ID_RANKINGEND_NOSTAR;
    const bool hasNewStar =
        stars > 0 && !AppData::CheckAlreadyEvent(EventData::ID_GETSTART1_GIFT + stars - 1);
    return hasNewStar ? EventData::ID_GETSTART1_TALK + stars - 1 : EventData::ID_RANKINGEND_NORMAL;
}

}  // namespace

// The score in a row is the highest total that still belongs to that rank. If the first two rows
// said 100 and 200, a total of 100 would give rank 0 and 101 rank 1. The last rank has no upper
// limit, as the loop stops there without reading its score.
int32_t award::RankOf(int32_t total) {
    int32_t rank = 0;
    while (rank + 1 < AppData::EXAM_RANK_MAX &&
           AppData::RANKING_RANK_PARAM[rank][AppData::RANKP_SCORE] < total)
        rank++;
    return rank;
}

int32_t award::HalfStarsOf(int32_t rank) {
    return AppData::RANKING_RANK_PARAM.at(rank)[AppData::RANKP_STAR];
}

void award::Publish() {
    constexpr int32_t kAllStars = 5;
    const AppData::ExamSheet sheet = data::Game().GetExamPoints();
    // The table counts half stars, and an odd half is dropped: 7 of them make 3 stars.
    const int32_t rank = RankOf(sheet.total), stars = HalfStarsOf(rank) / 2;
    const int32_t prize = AppData::RANKING_RANK_PRIZE[rank];
    Record(sheet, rank);
    AppData::ExecEvent(EventData::ID_RANKING_PRIZE, data::MoneyText(prize), Array<int32_t>::Of({prize}));
    AppData::ExecEvent(ClosingWords(stars));
    // Starts at the first star, so a jump from one star to three tries the gifts of the second and
    // the third, too.
    for (int32_t star = 0; star < stars; star++) {
        S::SetTalkChara(data::Character::ID_JUDGE);
        AppData::TryExecEvent(EventData::ID_GETSTART1_GIFT + star);
    }
    AppData::TryExecEvent(EventData::ID_REALTIME_AWARD_EXPLAIN);
    if (stars >= 3) AppData::TryExecEvent(EventData::ID_GET_3STAR);
    if (stars >= kAllStars) AppData::TryExecEvent(EventData::ID_GET_5STAR);
}

}  // namespace tarnwick::game
