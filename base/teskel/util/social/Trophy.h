// The trophies that consoles and desktop stores keep for a player. The game's rules ask shouldUnlock and then
// call Unlock; where the platform has no trophies, as here, the answer is always no. UI thread only.
#pragma once

#include <array>
#include <vector>

#include "base/String.h"

namespace tarnwick::velto::teskel::util {

class Trophy {
public:
    static constexpr int32_t TROPHY_GRADE_BRONZE = 0, TROPHY_GRADE_SILVER = 1, TROPHY_GRADE_GOLD = 2;
    static constexpr int32_t TROPHY_GRADE_PLATINUM = 3, TROPHY_GRADE_MAX = 4;

    struct TrophyData {
        int32_t id_ = 0;
        int32_t grade_ = TROPHY_GRADE_BRONZE;
        bool hide_ = false;
        String title_ = u"", explain_ = u"";
        int64_t getDate_ = -1;  // while it is locked

        void Load(const String& line);  // the id, or all of the first five, with tabs between
    };

    static bool IsEnable();
    static int32_t LimitNum();  // those from this number on count as unlocked
    static bool IsPlatinum();   // there is one for having all others

    static void SetData(int32_t trophyMax);
    static std::vector<TrophyData>& GetData() { return trophyDatas_; }  // empty until it is set
    static void SetPoints(const std::vector<int32_t>& points);          // one for each grade

    static bool shouldUnlock(int32_t n) { return IsEnable() && !IsUnlock(n); }
    static void Unlock(int32_t n, bool checkOnetime = true);
    static bool IsUnlock(int32_t n);

    static int32_t GetGradePoint(int32_t grade);
    static int32_t GetUnlockPoint(int32_t n);
    static int32_t GetUnlockPoint();  // of all

    // The platform's names for them, by number.
    static void StartAchievementSystem(const std::vector<String>& ids);
    static String GetAchievementId(int32_t n);  // null without one
    static int32_t GetAchievementIndex(const String& id);

    // No platform here needs to be told.
    static void Initialise() {}
    static void Terminate() {}
    static void Lock(int32_t /*n*/) {}
    static void Clear() {}
    static void Update() {}

    static void Reset();  // as at the start of the program

private:
    static constexpr std::array<int32_t, TROPHY_GRADE_MAX> kUsualPoints{3, 6, 18, 36};

    static TrophyData* Find(int32_t n, const String& asker);

    static inline std::array<int32_t, TROPHY_GRADE_MAX> trophyPoints_ = kUsualPoints;
    static inline std::vector<TrophyData> trophyDatas_;
    static inline std::array<String, 100> STEAM_ACHIEVEMENT_IDS;
};

}  // namespace tarnwick::velto::teskel::util
