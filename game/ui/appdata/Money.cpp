// Money and research points, the books in which money is entered, and the high scores.
#include "game/S.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/ui/AppData.h"

namespace tarnwick::ui {
namespace {

// Both flags together, for the categories in REPORTFLAGS that can come in as well as go out.
constexpr int32_t kBothPages = AppData::REPORTFLAG_IN | AppData::REPORTFLAG_OUT;

// The balance never leaves the range of its type.
int64_t Plus(int64_t balance, int64_t amount) {
    // The builtin reports an overflow instead of wrapping. A sum can only leave the range in the
    // direction of the amount, so its sign picks the limit: INT64_MAX plus 1 stays INT64_MAX.
    int64_t sum = 0;
    if (!__builtin_add_overflow(balance, amount, &sum)) return sum;
    return amount > 0 ? INT64_MAX : INT64_MIN;
}

int64_t Minus(int64_t balance, int64_t amount) {
    // Here the signs are reversed, since taking away a negative amount raises the balance. Plus
    // with a negated amount wouldn't do, because INT64_MIN has no positive counterpart.
    int64_t rest = 0;
    if (!__builtin_sub_overflow(balance, amount, &rest)) return rest;
    return amount < 0 ? INT64_MAX : INT64_MIN;
}

}  // namespace

constexpr std::array<std::u16string_view, AppData::REPORT_END> AppData::REPORTTEXT{
    u"買い物", u"施設", u"着陸料", u"航空券", u"維持費", u"依頼", u"その他", u"来客数"};
// Runs parallel to REPORTTEXT, so both need the same order. An entry left out at the end would
// silently become 0.
constexpr std::array<int32_t, AppData::REPORT_END> AppData::REPORTFLAGS{
    kBothPages, kBothPages, REPORTFLAG_IN, REPORTFLAG_IN, REPORTFLAG_OUT, kBothPages, kBothPages, kBothPages};

Ref<game::DayReport> AppData::dayReport_() const {
    return dayReports_.empty() ? nullptr : dayReports_.back();
}

// The new balance has to be set before the high score is compared with it. Once S::Ending() is no
// longer 0, income leaves the high score as it is.
int64_t AppData::AddMoney(int64_t amount, int32_t category) {
    AddReport(REPORTTYPE_IN, category, static_cast<int32_t>(amount));
    S::SetMoney(Plus(S::Money(), amount));
    if (S::Ending() == 0) RaiseMoneyHighScore();
    return S::Money();
}

// Doesn't ask whether the balance covers the amount, so it can fall below zero. CheckMoney answers
// that beforehand.
int64_t AppData::SubMoney(int64_t amount, int32_t category) {
    AddReport(REPORTTYPE_OUT, category, static_cast<int32_t>(amount));
    S::SetMoney(Minus(S::Money(), amount));
    return S::Money();
}

int64_t AppData::AddPoint(int64_t amount) {
    S::SetPoint(Plus(S::Point(), amount));
    return S::Point();
}

int64_t AppData::SubPoint(int64_t amount) {
    S::SetPoint(Minus(S::Point(), amount));
    return S::Point();
}

// Something that costs nothing can be had even with a negative balance.
bool AppData::CheckMoney(int64_t price) {
    return price < 1 || S::Money() >= price;
}

bool AppData::CheckPoint(int64_t points) {
    return points < 1 || S::Point() >= points;
}

// Enters the amount in every term of recordReports_, so that they stay in step. Expenses are
// entered with the sign they were passed with; the type tells them from income.
void AppData::AddReport(int32_t type, int32_t category, int32_t amount) {
    for (Report& term : recordReports_)
        map::At(map::At(term, type), category) += amount;
}

int32_t AppData::GetTotalUpkeep() {
    int32_t total = 0;
    for (const auto& building : map_().VfMap::GetBuildings())  // the list itself, not a copy
        total += static_cast<map::Building&>(*building).GetUpkeep();
    return total;
}

// ---- High scores

int64_t AppData::GetHighScore() {
    return S::System::Highscore();
}

void AppData::SetHighScore(int64_t score) {
    S::System::SetHighscore(score);
}

int64_t AppData::GetNetHighScore() {
    return S::System::NetHighscore();
}

void AppData::SetNetHighScore(int64_t score) {
    S::System::SetNetHighscore(score);
}

int64_t AppData::GetMoneyHighScore() {
    return S::System::MoneyHighscore();
}

void AppData::SetMoneyHighScore(int64_t score) {
    S::System::SetMoneyHighscore(score);
}

// A balance that only equals the record doesn't replace the name that stands there.
void AppData::RaiseMoneyHighScore() {
    if (S::Money() <= GetMoneyHighScore()) return;
    S::System::SetStrMoneyHighscoreName(S::strName());
    SetMoneyHighScore(S::Money());
}

int64_t AppData::GettMoneyNetHighScore() {
    return S::System::MoneyNetHighscore();
}

void AppData::SettMoneyNetHighScore(int64_t score) {
    S::System::SetMoneyNetHighscore(score);
}

}  // namespace tarnwick::ui
