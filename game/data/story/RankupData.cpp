/*
 * Measures how far the player is with the conditions of a rank, and raises the rank once they are
 * met. Update compares each open condition with GetProgress and notes those that are met in
 * termsComplete_, which runs parallel to terms_. When none is open, the state becomes STATE_OK,
 * and Reach later gives the prizes, runs the script and completes the record. A new game and a
 * loaded save both set up termsComplete_ in the length of terms_, which Update relies on.
 */
#include "game/data/story/RankupData.h"

#include <algorithm>

#include "framework/script/ScriptData.h"
#include "game/Macro.h"
#include "game/S.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/people/Character.h"
#include "game/data/story/QuestData.h"
#include "game/formula/CustomFormula.h"
#include "game/map/Building.h"
#include "game/ui/AppData.h"
#include "game/ui/TouchGuide.h"

namespace tarnwick::data {

using ui::AppData;

namespace {

// Counts models and not facilities: three shops of one model that reach the quality count as one,
// since any_of stops at the first.
int64_t ModelsReaching(int32_t quality) {
    const auto reaches = [=](const Ref<map::Building>& facility) {
        return facility->GetTotalQuality() >= quality;
    };
    return std::ranges::count_if(ChipModel::visitBuilds_, [&](const ChipModel* model) {
        return std::ranges::any_of(FacilitiesOf(model->id_), reaches);
    });
}

// Fairs and publicity are offered again after they were done, so their state doesn't tell. Their events do.
bool IsAchieved(const QuestData& quest) {
    // A deleted request doesn't count, whatever its state or its events say.
    if (quest.Check(QuestData::FLAG_DELETE)) return false;
    if (quest.id_ == QuestData::ID_PUBLICITY) return AppData::CheckAlreadyEvent(EventData::ID_FIND_EMPLOYEE);
    if (quest.id_ != QuestData::ID_FAIR) return quest.state_ == QuestData::STATE_COMPLETED;
    return AppData::CheckAlreadyEvent(EventData::ID_FAIR_RESULT_GOOD, EventData::ID_FAIR_RESULT_GREAT) ||
           AppData::CheckAlreadyEvent(EventData::ID_FAIR_RESULT_FAILED);
}

void AwardTrophies() {
    constexpr std::pair<int32_t, AppData::Trophy> kTrophies[] = {{8, AppData::TROPHY_RANK_8},
                                                                 {6, AppData::TROPHY_RANK_6},
                                                                 {4, AppData::TROPHY_RANK_4},
                                                                 {2, AppData::TROPHY_RANK_2}};
    // Goes through all thresholds, not just the newest: at rank 6 it awards the trophies for 6, 4
    // and 2.
    for (const auto& [rank, trophy] : kTrophies)
        if (S::Rank() >= rank) Award(trophy);
}

}  // namespace

RankupData::Progress RankupData::GetProgress(int32_t term) const {
    // row[0] is the kind of condition and row[1] is usually the target. For facilities row[1] is
    // the quality to reach, and the target, the number of models, is in row[2].
    const Ints& row = terms_[term];
    switch (row[0]) {
        case TERMID_FACILITY:
            return {ModelsReaching(row[1]), row[2]};
        case TERMID_POPULARITY:
            return {AppData::GetPopularity(), row[1]};
        case TERMID_MONEY:
            return {S::Money(), row[1]};
        case TERMID_AIRPLANE:
            return {Game().GetAirplanesNum(), row[1]};
        case TERMID_FANS:
            return {Character::CountFans(), row[1]};
        case TERMID_QUEST:
            return {std::ssize(QuestData::data().Where(IsAchieved)), row[1]};
        default:
            // A kind not known here stays at 0, so it is met only if its target is 0 or less.
            return {0, row[1]};
    }
}

void RankupData::Update(bool announce) {
    if (state_ == STATE_OK || state_ == STATE_COMPLETED) return;
    std::vector<int32_t> newlyMet;
    for (int32_t term = 0; term < terms_.Length(); term++) {
        // A condition once met stays met and isn't measured again. Money that reached its target
        // may be spent afterwards.
        if (termsComplete_[term] || !GetProgress(term).Complete()) continue;
        termsComplete_[term] = true;
        newlyMet.push_back(term);
    }
    // Also true if the rank has no conditions, so such a record becomes ready on the first update.
    if (std::ranges::count(termsComplete_, false) == 0) {
        state_ = STATE_OK;
        // When the last condition is met, the touch guide takes the place of the messages for
        // single conditions, even with announce set.
        Game().touchGuide_()->Add(ui::TouchGuide::ID_RANKUP);
    } else if (announce) {
        for (const int32_t term : newlyMet)
            Tell(Character::ID_TAVISA,
                 form::Macro::LT(u"ﾗﾝｸｱｯﾌﾟ条件 <co=60,100,200>No.<0></co> を達成しました!!", term + 1));
    }
}

void RankupData::Reach() {
    // The rank goes up before everything else, because IsRankMax and AwardTrophies below must see
    // the new one.
    S::SetRank(S::Rank() + 1);
    if (prizeMoney_ > 0) Game().AddMoney(prizeMoney_, AppData::REPORT_ETC);
    if (prizePoints_ > 0) AppData::AddPoint(prizePoints_);
    AppData::ExecuteScript(script_);
    ChangeState(STATE_COMPLETED);
    // A script with a talk of its own replaces the usual event. Without a script or a talk in it,
    // the event for the first rank-up or for later ones is run.
    if (!script_ || script_->GetProperty(formula::CustomFormula::TALK).IsNull()) {
        const bool isFirst = !AppData::CheckAlreadyEvent(EventData::ID_FIRST_RANKUP);
        AppData::ExecEvent(isFirst ? EventData::ID_FIRST_RANKUP : EventData::ID_RANKUP);
    }
    StopTelling(u"rankup");
    if (AppData::IsRankMax()) AppData::TryExecEvent(EventData::ID_APPEAR_DOREVEVA);
    AwardTrophies();
}

// ---- A new game and the save

void RankupData::OnNewGame() {
    termsComplete_ = Bools(terms_.Length());
    // Records with FLAG_INIT_FIND start out as found. The others wait until something changes
    // their state.
    BeginState(*this, Check(FLAG_INIT_FIND));
}

// The table may have more or fewer conditions than when the game was saved.
void RankupData::OnDeserialize(InputStream&) {
    // The stored marks are taken out and replaced by a list of today's length. With 3 stored and 5
    // conditions now, the first three are copied and the last two start unmet. Marks go by
    // position, so reordering the rows of the table would give them to other conditions.
    const Bools stored = std::exchange(termsComplete_, Bools(terms_.Length()));
    if (!stored.IsNull())
        std::copy_n(stored.begin(), std::min(stored.Length(), terms_.Length()), termsComplete_.begin());
}

}  // namespace tarnwick::data
