// Asks the player, once in the life of an installation, to review the game. A game that wants this calls
// Start when the moment has come, and Update in every frame. UI thread only.
#pragma once

#include <cstdint>

namespace tarnwick::velto::teskel::ui {

class ReviewManager {
public:
    static constexpr char16_t PREF_STATE[] = u"@REVIEW_MANAGER_STATE";
    static constexpr char16_t PREF_FRAME[] = u"@REVIEW_MANAGER_WAIT";
    static constexpr int32_t STATE_NONE = 0, STATE_START = 1, STATE_SHOW = 2, STATE_FINISH = 3;
    static constexpr int32_t DEFAULT_WAIT = 0, kAtOnce = -1;

    static void Initialize();  // takes up where the last run has stopped

    static void Start(int32_t wait = DEFAULT_WAIT);  // in calls of Update; only the first start counts
    static bool Update();                            // whether it has just asked
    static void Reset();
    static bool IsFinish();

    static void ChangeState(int32_t state, int32_t frame);  // the form that asks ends with STATE_FINISH
    static void Save();
    static void Show();

private:
    static void InitializeOnce();

    static inline int32_t state_ = STATE_NONE, frame_ = 0;
    static inline int32_t wait_ = DEFAULT_WAIT;  // not stored: after a restart it asks at once
    static inline bool shown_ = false;           // in this run
    static inline bool initialized_ = false;
};

}  // namespace tarnwick::velto::teskel::ui
