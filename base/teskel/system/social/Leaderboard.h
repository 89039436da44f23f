// Tables of the best scores at the service of the device's maker, by number. Numbers that the table lacks, or
// that are switched off, are logged and otherwise ignored. UI thread only.
#pragma once

#include <vector>

#include "base/teskel/native/SocialPlugin.h"

namespace tarnwick::velto::teskel::system::social {

class Leaderboard {
public:
    // What IsEndRankingLoad answers without a ranking.
    static constexpr int32_t RESULT_CONNECTING = -1, RESULT_ERROR = -2, RESULT_ERROR_OS = -3;
    static constexpr int32_t RESULT_ERROR_NODATA = -4, RESULT_ERROR_CLOSE = -5;

    struct LeaderboardData {
        int32_t id_ = 0;
        String key_ = u"";  // the service's name for it
        bool enable_ = true;
        String title_ = u"";
        int32_t score_ = 0, ranking_ = 0;
        int64_t date_ = -1;
    };

    // Each line an id and a key, then perhaps 0 to switch it off, then perhaps a title; with tabs between.
    static void SetData(const std::vector<String>& lines);
    static const std::vector<LeaderboardData>& GetData() { return datas_; }
    static String GetKey(int32_t n);  // empty without one
    static String GetAllKey();        // each behind a "|", but that of number 0

    static bool IsLogin() { return native::SocialPlugin::IsAuthenticateNativeUser(); }
    static void Show() { native::SocialPlugin::ShowScores(); }
    static void Send(int32_t n, int64_t score);

    static bool StartRankingLoad();  // false when there is nothing to ask for
    static int32_t IsEndRankingLoad() { return native::SocialPlugin::IsEndRankingLoad(); }
    static String GetResultRankingLoad() { return native::SocialPlugin::GetResultRankingLoad(); }

private:
    static inline std::vector<LeaderboardData> datas_;
};

}  // namespace tarnwick::velto::teskel::system::social
