// The device's way to its maker's achievements and scores. No device here has one: nobody is signed in,
// nothing is shown or sent, and a ranking never arrives.
#pragma once

#include "base/Array.h"
#include "base/teskel/util/diagnostics/Log.h"

namespace tarnwick::velto::teskel::native {

class SocialPlugin {
public:
    static bool IsAuthenticateNativeUser() { return false; }
    static void AuthenticateNativeUser() {}
    static String GetAuthenticateNativeUserName() { return nullptr; }
    static Bytes GetAuthenticateNativeUserImage() { return nullptr; }

    static void TrophyInitialise() {}
    static void TrophyTerminate() {}
    static void TrophyUnlock(int32_t /*n*/) {}
    static bool TrophyIsUnlock(int32_t /*n*/) { return false; }

    static void AchievementShow() {}
    static void AchievementLoad() {}
    static void AchievementSend(const String& /*key*/, int32_t /*progress*/) {}
    static void AchievementResetAll() { teskel::util::Log::Info(u"[AchievementResetAll]End"); }

    static void ShowScores() {}
    static void SendScore(const String& /*key*/, int64_t /*score*/) {}
    static void StartRankingLoad(const String& /*keys*/) {}
    static int32_t IsEndRankingLoad() { return -1; }
    static String GetResultRankingLoad() { return u""; }
};

}  // namespace tarnwick::velto::teskel::native
