/*
 * Keeps the trophies, the points of each grade and the platform's ids in static lists. SetData has
 * to build the table before Unlock and IsUnlock can find an entry, and an entry is locked as long
 * as its date is -1. IsEnable and LimitNum decide which numbers count at all; the limit depends in
 * turn on the table's size and the ids, through IsPlatinum.
 */
#include "base/teskel/util/social/Trophy.h"

#include <algorithm>

#include "base/common/cfg/Config.h"
#include "base/java/lang/JInteger.h"
#include "base/java/lang/JSystem.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/text/StringUtil.h"

namespace tarnwick::velto::teskel::util {

using common::cfg::Config;
using common::cfg::Platforms;
using java::lang::JInteger;

void Trophy::TrophyData::Load(const String& line) {
    // A line has either one field or at least five: "7", or "7", "2", "1", a title and an
    // explanation, which makes number 7 a hidden gold trophy. The date isn't touched.
    const Array<String> fields = StringUtil::Split(line, u"\t");
    id_ = JInteger::ParseInt(fields[0]);
    if (fields.Length() == 1) return;
    grade_ = JInteger::ParseInt(fields[1]);
    hide_ = JInteger::ParseInt(fields[2]) == 1;
    title_ = fields[3];
    explain_ = fields[4];
}

bool Trophy::IsEnable() {
    return Config::Platform() == Platforms::PS4 || Config::Platform() == Platforms::x86;
}

int32_t Trophy::LimitNum() {
    constexpr int32_t kWithPlatinum = 128, kOnXbox = 100, kUsual = 6;
    return IsPlatinum() ? kWithPlatinum : Config::IsXbox() ? kOnXbox : kUsual;
}

// The trophy for having all others is number 0. The platform awards it by itself, so it has no name there.
bool Trophy::IsPlatinum() {
    constexpr size_t kTableWithPlatinum = 19;
    // Number 0 must be null while number 1 has an id. The second half keeps a list that was never
    // filled, with null everywhere, from counting.
    return trophyDatas_.size() == kTableWithPlatinum ||
           (STEAM_ACHIEVEMENT_IDS[0].IsNull() && !STEAM_ACHIEVEMENT_IDS[1].IsNullOrEmpty());
}

void Trophy::SetData(int32_t trophyMax) {
    // A number below 1 leaves the table as it is. Any other builds it anew, and the dates of
    // unlocking are lost.
    if (trophyMax < 1) return;
    trophyDatas_.clear();
    for (int32_t n = 0; n < trophyMax; n++)
        trophyDatas_.push_back({n});
}

void Trophy::SetPoints(const std::vector<int32_t>& points) {
    if (points.size() == trophyPoints_.size())
        std::ranges::copy(points, trophyPoints_.begin());
    else
        Log::Info(u"Trophy.SetPoints[ERROR]    points.Length = " + String::Of(points.size()) + u"(MISMATCH)");
}

Trophy::TrophyData* Trophy::Find(int32_t n, const String& asker) {
    if (trophyDatas_.empty())
        Log::Info(u"Trophy." + asker + u"(" + String::Of(n) + u")    [ERROR]Not Set Data");
    // A negative number becomes a huge one in the cast and so gives null too. The pointer holds
    // only until the table is changed.
    return static_cast<size_t>(n) < trophyDatas_.size() ? &trophyDatas_[static_cast<size_t>(n)] : nullptr;
}

void Trophy::Unlock(int32_t n, bool checkOnetime) {
    TrophyData* trophy = n < LimitNum() && IsEnable() ? Find(n, u"Unlock") : nullptr;
    if (!trophy) return;
    const bool had = trophy->getDate_ != -1;
    // Only the first unlocking sets the date; a later one keeps it. checkOnetime changes nothing
    // but the log line.
    if (!had) trophy->getDate_ = java::lang::JSystem::CurrentTimeMillis();
    Log::Info(u"Trophy.Unlock(" + String::Of(n) +
              (had && checkOnetime ? String(u")    ALREADY") : String(u")")));
}

bool Trophy::IsUnlock(int32_t n) {
    // This comes before IsEnable, so numbers past the limit count as unlocked on any platform.
    if (n >= LimitNum()) return true;
    const TrophyData* trophy = IsEnable() ? Find(n, u"IsUnlock") : nullptr;
    return trophy && trophy->getDate_ != -1;
}

int32_t Trophy::GetGradePoint(int32_t grade) {
    // The remainder keeps the index within the four grades: 5 is read as 1, and -1 as 3.
    return trophyPoints_[static_cast<size_t>(grade) % TROPHY_GRADE_MAX];
}

int32_t Trophy::GetUnlockPoint(int32_t n) {
    const TrophyData* trophy = n < LimitNum() ? Find(n, u"_getUnlockPoint") : nullptr;
    return trophy && trophy->getDate_ != -1 ? GetGradePoint(trophy->grade_) : 0;
}

int32_t Trophy::GetUnlockPoint() {
    int32_t sum = 0;
    // Locked trophies and those past the limit add 0. With the usual points, one bronze and one
    // gold unlocked give 3 + 18 = 21.
    for (int32_t n = 0; n < std::ssize(trophyDatas_); n++)
        sum += GetUnlockPoint(n);
    return sum;
}

void Trophy::StartAchievementSystem(const std::vector<String>& ids) {
    // Ids beyond the 100 places are dropped. A shorter list leaves the later places as they were.
    std::copy_n(ids.begin(), std::min(ids.size(), STEAM_ACHIEVEMENT_IDS.size()),
                STEAM_ACHIEVEMENT_IDS.begin());
}

String Trophy::GetAchievementId(int32_t n) {
    const auto at = static_cast<size_t>(n);
    return at < STEAM_ACHIEVEMENT_IDS.size() && !STEAM_ACHIEVEMENT_IDS[at].IsNullOrEmpty()
               ? STEAM_ACHIEVEMENT_IDS[at]
               : String();
}

int32_t Trophy::GetAchievementIndex(const String& id) {
    const auto found = std::ranges::find(STEAM_ACHIEVEMENT_IDS, id);
    return found == STEAM_ACHIEVEMENT_IDS.end() ? -1
                                                : static_cast<int32_t>(found - STEAM_ACHIEVEMENT_IDS.begin());
}

void Trophy::Reset() {
    trophyPoints_ = kUsualPoints;
    trophyDatas_.clear();
    STEAM_ACHIEVEMENT_IDS = {};
}

}  // namespace tarnwick::velto::teskel::util
