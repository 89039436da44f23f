/*
 * Maps numbers to the keys of score tables and passes scores and ranking requests to the native
 * plugin. SetData comes first, since the lookups read the static table by position. Send takes one
 * key from GetKey, StartRankingLoad the joined keys from GetAllKey, and both stop when they get
 * none.
 */
#include "base/teskel/system/social/Leaderboard.h"

#include "base/java/lang/JInteger.h"
#include "base/teskel/system/social/KeyTable.h"
#include "base/teskel/util/text/StringUtil.h"

namespace tarnwick::velto::teskel::system::social {

using java::lang::JInteger;
using util::Log;

void Leaderboard::SetData(const std::vector<String>& lines) {
    std::vector<LeaderboardData> table;
    for (const String& line : lines) {
        const Array<String> fields = util::StringUtil::Split(line, u"\t");
        table.push_back({JInteger::ParseInt(fields[0]), fields[1]});
        // A line of two fields stays enabled; in the third, a number other than 0 does the same.
        if (fields.Length() > 2) table.back().enable_ = JInteger::ParseInt(fields[2]) != 0;
        if (fields.Length() > 3) table.back().title_ = fields[3];
    }
    datas_ = std::move(table);
}

String Leaderboard::GetKey(int32_t n) {
    const LeaderboardData* row = FindRow(u"Leaderboard", datas_, n);
    if (row && !row->enable_) LogNoKey(u"Leaderboard", n, u"Flag Disable");
    return row && row->enable_ ? row->key_ : u"";
}

String Leaderboard::GetAllKey() {
    String keys = u"";
    for (const LeaderboardData& row : datas_) {
        if (!row.enable_ || row.key_.IsNullOrEmpty()) continue;
        // The address tells row 0 from the others. Keys a, b and c give "a|b|c"; with a switched
        // off the result is "|b|c".
        keys = &row == &datas_.front() ? row.key_ : keys + u"|" + row.key_;
    }
    Log::Info(u"GetAllKey(" + keys + u")");
    return keys;
}

void Leaderboard::Send(int32_t n, int64_t score) {
    const String key = GetKey(n);
    if (key.IsNullOrEmpty()) return;
    Log::Info(u"Leaderboard.SendS( " + key + u" / " + String::Of(score) + u" )");
    native::SocialPlugin::SendScore(key, score);
}

bool Leaderboard::StartRankingLoad() {
    const String keys = GetAllKey();
    Log::Info(u"StartRankingLoad(" + keys + u")");
    if (keys.IsNullOrEmpty()) return false;
    native::SocialPlugin::StartRankingLoad(keys);
    return true;
}

}  // namespace tarnwick::velto::teskel::system::social
