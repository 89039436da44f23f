/*
 * Makes the final score of a game out of the airport's figures and enters it among the player's
 * records. Init has to run before Enter: it fills the table, the texts and the points line by
 * line, and Enter reads the grand total from there. The figures come from the saved game, from the
 * data tables by way of Total, and from the facilities on the map.
 */
#include "game/game/reports/Clearpoint.h"

#include "game/S.h"
#include "game/Wording.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/facilities/CombinationData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/CityData.h"
#include "game/data/items/GoodsData.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/data/story/QuestData.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/savedata/TakeData.h"
#include "game/ui/AppData.h"

namespace tarnwick::game {

using form::Wording;
using ui::AppData;

namespace {

// The sum of what each record of a table adds to a figure.
template <class T, class Share>
int64_t Total(const Share& share) {
    // A share may be a number or a yes or no; a yes adds 1, so the same loop sums levels and
    // counts records.
    int64_t total = 0;
    for (const T& record : T::data())
        total += share(record);
    return total;
}

template <class T>
int64_t CountFound() {
    return Total<T>(data::IsFound<T>);
}

bool IsKnownCustomer(const data::Character& chara) {
    return chara.CheckNormalCustomer() && IsFound(chara);
}

int64_t CountRequests() {
    return Total<data::QuestData>([](const data::QuestData& quest) {
        // Random requests are left out even when completed.
        return quest.state_ == data::QuestData::STATE_COMPLETED && !quest.IsRandomQuest();
    });
}

int64_t CountGoodsLevels() {
    // Goods that haven't been found add nothing, whatever their level says.
    return Total<data::GoodsData>([](const auto& goods) { return IsFound(goods) ? goods.level_ : 0; });
}

Ref<map::Building> BestView() {
    Ref<map::Building> best;
    // Starting from 0 means that a facility needs a mood above 0 to be chosen. Among equals, the
    // first in the list stays.
    int32_t bestMood = 0;
    for (const Ref<map::Building>& building : AppData::GetInstance().map_().GetBuildings()) {
        if (building->IsConstructing() || !building->Check(data::ChipModel::FLAG_VISIT)) continue;
        const int32_t mood = building->GetMood();
        if (mood > bestMood) best = building, bestMood = mood;
    }
    return best;
}

// An airport is noted only once, though the player may finish it again from an older save.
void NoteAsCleared() {
    const String id = String::Of(S::DataId()), cleared = S::System::strClearIds();
    if (cleared.IsNullOrEmpty()) return S::System::SetStrClearIds(id);
    // The list is split and whole ids are compared, since a search in the text would find 1 inside
    // 12. The first id was stored above without a comma, so the list never starts with an empty
    // entry.
    if (std::ranges::count(cleared.Split(u','), id) == 0) S::System::SetStrClearIds(cleared + u"," + id);
}

}  // namespace

void Clearpoint::AddData(int32_t id, const String& name, const String& value, float score, int32_t count,
                         int32_t lines) {
    // Checked before anything is written, so a wrong id leaves the table untouched.
    if (id < 0 || id >= POINT_END) ThrowIndexOutOfRange(id, POINT_END);
    pointTable_[id] = {name, value, score, count, lines};
}

void Clearpoint::Init() {
    constexpr int32_t kLineStep = 500, kSumStep = 1'000'000;
    int64_t sum = 0;
    // Reads name and value from pointTable_, so AddData must have filled the row before. The shown
    // points go back to 0, from where the window counts up.
    const auto show = [&](int32_t id, int64_t figure, int64_t points) {
        const String text = id == POINT_MONEY ? Wording::YEN(figure) : AppData::CommaSeparate(figure);
        edItems_[id] = {pointTable_[id].Name, Wording::Replace(pointTable_[id].Value, text)};
        edPoints_[id] = points;
        edEffectPoints_[id] = 0;
    };
    const auto line = [&](int32_t id, const String& name, const String& value, float score, int64_t figure) {
        const int32_t lines = id == POINT_MONEY || id == POINT_MOOD ? 2 : 1;
        AddData(id, Wording::LT(name), Wording::LT(value), score, kLineStep, lines);
        // The 0.1 makes up for rounding: a product that comes out a hair below a whole number
        // doesn't lose a point when it becomes an integer. Seven kinds of customers at 200 each
        // give 1400.1, and so 1400 points.
        show(id, figure, ToLong(score * static_cast<float>(figure) + 0.1f));
        sum += edPoints_[id];
    };
    // Shows the sum so far without adding to it, so the order of the calls below matters. The sum
    // isn't reset between the pages: the first sum covers six figures, the second all twelve.
    const auto sumLine = [&](int32_t id, const String& name, const String& value) {
        AddData(id, Wording::LT(name), Wording::LT(value), 1, kSumStep, 1);
        show(id, sum, sum);
    };
    // Needed before the line for POINT_MOOD, which takes its figure from here and shows 0 if there
    // is no such facility.
    bestMood_ = BestView();

    line(POINT_MONEY, u"最終資金", u"<0>", 0.005f, S::Money());
    line(POINT_RANK, u"ランク", u"<0>  ", 1500, S::Rank());
    line(POINT_POPULARITY, u"空港人気", u"<0>  ", 30, AppData::GetPopularity());
    line(POINT_CUSTOMERTYPE, u"客層", u"<0>種", 200, Total<data::Character>(IsKnownCustomer));
    line(POINT_FANS, u"ファン数", u"<0>  ", 3, data::Character::CountFans());
    line(POINT_CUSTOMERS, u"来客", u"<0>人", 2, S::TotalLodgingCustomers());
    sumLine(POINT_TOTAL1, u"小計", u"<0>P");

    line(POINT_AIRPLANES, u"飛行機", u"<0>種", 2000,
         Total<data::AirplaneData>(std::mem_fn(&data::AirplaneData::acquire_)));
    line(POINT_CITY, u"都市", u"<0>種", 1500, CountFound<data::CityData>());
    line(POINT_QUEST, u"依頼", u"<0>種", 150, CountRequests());
    line(POINT_DISH, u"料理Lv", u"<0>", 150, CountGoodsLevels());
    line(POINT_COMBINATION, u"相性辞典", u"<0>個", 500, CountFound<data::CombinationData>());
    line(POINT_MOOD, u"最高景色", u"<0>  ", 200, bestMood_ ? bestMood_->GetMood() : 0);
    sumLine(POINT_TOTAL2, u"合計", u"<0>P !!");

    // Only a 0 is replaced; any other value that IsClear already has is kept.
    if (S::IsClear() == 0) S::SetIsClear(1);
}

void Clearpoint::Enter() {
    using data::EventData;
    AppData& app = AppData::GetInstance();
    data::Award(AppData::TROPHY_ENDING);
    const int64_t total = edPoints_[POINT_TOTAL2];
    // Decided before the record is overwritten, and kept for the choice of the event below, when
    // the two would be equal. A total that only ties with the record doesn't count as best.
    const bool isBest = total > AppData::GetHighScore();
    if (isBest) {
        AppData::SetHighScore(total);
        S::System::SetStrHighscoreName(S::strName());
    }
    NoteAsCleared();
    // Raises the number to at least 1 and leaves a higher one alone.
    app.take_->takeHammers_ = std::max(app.take_->takeHammers_, 1);
    AppData::ExecEvent(isBest ? EventData::ID_ED_HIGHSCORE : EventData::ID_ED_LOWSCORE,
                       S::strName() + u"\t" + AppData::CommaSeparate(total));
}

}  // namespace tarnwick::game
