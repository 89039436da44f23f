// The other way to get an install bonus: the companion app works it out and returns it.
#pragma once

#include <functional>

#include "game/system/install/BonusItem.h"

namespace tarnwick::system::install {

struct IbResult {
    bool IsSuccess() const { return response_ == 0; }

    int32_t response_ = 0;  // one of IbHelper's codes
    String message_;
};

class IbHelper {
public:
    // What the other app answers, and the errors on this side.
    static constexpr int32_t RESPONSE_RESULT_OK = 0, RESPONSE_RESULT_USER_CANCELED = 1;
    static constexpr int32_t RESPONSE_RESULT_ERROR = 2, RESPONSE_RESULT_BONUS_ALREADY_RECEIVED = 3;
    static constexpr int32_t IBHELPER_BAD_RESPONSE = -1, IBHELPER_ACTIVITY_NOT_FOUND_EXCEPTION = -2;
    static constexpr int32_t IBHELPER_USER_CANCELLED = -3, IBHELPER_UNKNOWN_INSTALL_BONUS_RESPONSE = -4;
    static constexpr int32_t IBHELPER_UNKNOWN_ERROR = -5;

    // The names under which the two apps talk.
    static String Action() { return Qualified(u".INSTALL_BONUS"); }
    static String ResponseExtra() { return Qualified(u".Response"); }
    static String VersionExtra() { return Qualified(u".InstallBonusDataVersion"); }
    static String DataExtra() { return Qualified(u".InstallBonusData"); }

    using OnIbBonusFinished = std::function<void(const IbResult& result, const Ref<BonusItem>& bonusOrNull)>;
    // Waits for the other app. The listener may be null.
    void LaunchBonusFlow(const String& data, int32_t requestCode, const OnIbBonusFinished& listener,
                         const String& extraData = nullptr) const;

    void EnableDebugLogging(bool enable) { debugLog_ = enable; }
    void LogDebug(const String& msg) const;
    void LogError(const String& msg) const { LogDebug(u"Install bonus error: " + msg); }

private:
    static String Qualified(const String& name);

    bool debugLog_ = false;
};

}  // namespace tarnwick::system::install
