// The device's way to a network of advertisers, from any thread. A desktop has none: it gives no banner and
// no interstitial, and without those every answer is false or -1.
#pragma once

#include "base/String.h"
#include "host/device/NativeObject.h"

namespace tarnwick::velto::teskel::native {

class AdMobPlugin {
public:
    using Handle = host::NativeHandle;

    // The id for the player's language. `ids` has one for all, or one for each: "@ja first @en second".
    static String UnitIdForLanguage(const String& ids);

    // ---- The banner
    static constexpr char16_t kScreenHeightParam[] = u"ADMOB_SCREEN_HEIGHT";  // when the banner was made
    static Handle CreateAdMobView(int32_t adSize, const String& adUnitId, int32_t location);
    static inline int32_t AdSize = 0;  // of the last one that was asked for
    static void RemoveAdMobView(const Handle& banner);
    static void Start(const Handle& banner);
    static bool IsStart(const Handle& banner);
    static bool IsLoad(const Handle& banner);

    // ---- The advertisement that fills the screen
    static Handle LoadInterstitialAd(const String& adUnitId);           // null when it can't be had
    static int32_t GetInterstitialAdState(const Handle& interstitial);  // an InterstitialAd::State
    static void ShowInterstitialAd(const Handle& interstitial);

    // No device here needs to be told.
    static void ResetAdMobView() {}
    static void SetWeakOmit(bool /*omit*/) {}
};

}  // namespace tarnwick::velto::teskel::native
