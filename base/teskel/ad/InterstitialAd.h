// An advertisement that fills the screen, after a short countdown. Load and Show wait for seconds, so they
// belong on a worker; the form stack draws a mark meanwhile. On a desktop there is nothing to wait for.
#pragma once

#include <atomic>
#include <mutex>

#include "base/String.h"
#include "host/device/NativeObject.h"

namespace tarnwick::velto::teskel::ui {
class Graphics;
}

namespace tarnwick::velto::teskel::ad {

class InterstitialAd {
public:
    enum State : int32_t { kNone = -1, kLoad = 0, kLoaded = 1, kShow = 2, kClose = 3, kError = 10 };
    static constexpr int64_t COUNTDOWN_MILISECOND = 3000;

    InterstitialAd() { isEnabledCountDown_ = true; }

    void SetAdUnitId(const String& id);  // may have one for each language, as Config::AD_UNIT_ID
    bool Load();                         // whether there is one, although it may still be on its way
    void Show();                         // until the player has closed it; then it is disposed
    void Dispose();                      // also while a worker shows it
    int32_t GetState() const;
    bool IsLoaded() const;

    // ---- The mark that is drawn while any advertisement loads or counts down
    static void DrawLoading(ui::Graphics& g);
    static void DisableShowLoading() { showLoading_ = false; }
    static void SetEnabledCountDown(bool enabled) { isEnabledCountDown_ = enabled; }

private:
    host::NativeHandle Interstitial() const;  // null once it is disposed
    void SetInterstitial(host::NativeHandle interstitial);
    void AwaitLoad(int64_t since) const;
    static void CountDown();

    static inline std::atomic<bool> showLoading_ = false, showCountDown_ = false, isEnabledCountDown_ = true;
    static inline std::atomic<int64_t> showCountBegin_ = 0;

    String adUnitId_;
    mutable std::mutex lock_;
    host::NativeHandle interstitial_;
};

}  // namespace tarnwick::velto::teskel::ad
