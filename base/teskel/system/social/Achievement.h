// Achievements at the service of the device's maker, by number. Numbers that the table lacks are logged and
// otherwise ignored. UI thread only.
#pragma once

#include <vector>

#include "base/teskel/native/SocialPlugin.h"

namespace tarnwick::velto::teskel::system::social {

class Achievement {
public:
    static constexpr int32_t ACHIEVEMENT_GRADE_BRONZE = 0, ACHIEVEMENT_GRADE_SILVER = 1;
    static constexpr int32_t ACHIEVEMENT_GRADE_GOLD = 2, ACHIEVEMENT_GRADE_MAX = 3;

    struct AchievementData {
        int32_t id_ = 0;
        String key_ = u"";      // the service's name for it
        int64_t getDate_ = -1;  // until it is complete
    };

    static void SetData(const std::vector<String>& lines);  // each an id, a tab and a key
    static const std::vector<AchievementData>& GetData() { return datas_; }
    static String GetKey(int32_t n);  // empty without one

    static bool IsLogin() { return native::SocialPlugin::IsAuthenticateNativeUser(); }
    static void Show() { native::SocialPlugin::AchievementShow(); }
    static void LoadAll() { native::SocialPlugin::AchievementLoad(); }
    static void ResetAll();

    // `progress` is in percent. With `checkOnetime`, one that is complete isn't sent again.
    static void Unlock(int32_t n, int32_t progress, bool checkOnetime);
    static int32_t GetUnlockPoint(int32_t n = -1);  // the service gives none

private:
    static inline std::vector<AchievementData> datas_;
};

}  // namespace tarnwick::velto::teskel::system::social
