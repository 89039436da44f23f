/*
 * Keeps a static table of achievements and passes progress on to the native plugin. SetData fills
 * the table; GetKey and Unlock then address its rows by position, not by id_. getDate_ holds the
 * local time of completion, which Unlock sets and ResetAll takes back.
 */
#include "base/teskel/system/social/Achievement.h"

#include <algorithm>

#include "base/java/lang/JInteger.h"
#include "base/java/lang/JSystem.h"
#include "base/teskel/system/social/KeyTable.h"
#include "base/teskel/util/text/StringUtil.h"

namespace tarnwick::velto::teskel::system::social {

using util::Log;

void Achievement::SetData(const std::vector<String>& lines) {
    std::vector<AchievementData> table;
    for (const String& line : lines) {
        const Array<String> fields = util::StringUtil::Split(line, u"\t");
        table.push_back({java::lang::JInteger::ParseInt(fields[0]), fields[1]});
    }
    // Replaces the whole table, dates included, so each row starts again at -1.
    datas_ = std::move(table);
}

String Achievement::GetKey(int32_t n) {
    const AchievementData* row = FindRow(u"Achievement", datas_, n);
    return row ? row->key_ : u"";
}

void Achievement::ResetAll() {
    for (AchievementData& row : datas_)
        row.getDate_ = -1;
    native::SocialPlugin::AchievementResetAll();
}

void Achievement::Unlock(int32_t n, int32_t progress, bool checkOnetime) {
    const String key = GetKey(n);
    if (key.IsNullOrEmpty()) return;
    // A key that isn't empty proves that n is a row of the table.
    int64_t& date = datas_[static_cast<size_t>(n)].getDate_;
    if (checkOnetime && date != -1) {
        Log::Info(u"Achievement.Unlock( " + key + u" )    ALREADY");
        return;
    }
    progress = std::clamp(progress, 0, 100);
    // A date once set stays. Progress 130 is clamped to 100 and sets it; 60 leaves -1, so
    // checkOnetime lets the next call through.
    if (date == -1 && progress == 100) date = java::lang::JSystem::CurrentTimeMillis();
    Log::Info(u"Achievement.Unlock( " + key + u" / " + String::Of(progress) + u" )");
    native::SocialPlugin::AchievementSend(key, progress);
}

int32_t Achievement::GetUnlockPoint(int32_t n) {
    if (datas_.empty())
        Log::Info(u"Achievement._getUnlockPoint(" + String::Of(n) + u")    [ERROR]Not Set Data");
    return 0;
}

}  // namespace tarnwick::velto::teskel::system::social
