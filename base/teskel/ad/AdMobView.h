// The advertisers' banner, which the device lays over the strip that the screen keeps for it. There is
// one while Config::ADMOB_ENABLE is on; on a desktop it never starts. UI thread only.
#pragma once

#include "base/teskel/native/AdMobPlugin.h"

namespace tarnwick::velto::teskel::ad {

class AdMobView {
public:
    static constexpr int32_t kAdaptiveSize = 4;  // of Config::AD_SIZE: the banner chooses its height

    static const AdMobView* GetAdMobView() { return instance_.get(); }  // null without one
    // Makes or removes the banner as the settings ask. Returns whether it did either. From any thread.
    static bool UpdateAdMobView();
    static void RemoveAdMobView();
    static void SetReadyAd(bool ready) { readyAd_ = ready; }  // off: updates leave it as it is
    static bool GetReadyAd() { return readyAd_; }
    static void Reset() { instance_ = nullptr; }  // at the application's end, which takes the banner along

    static int32_t GetAdHeight();                    // in pixels
    static void SetAdmobPosition(int32_t position);  // the next update makes a new one there

    explicit AdMobView(host::NativeHandle banner) : banner_(std::move(banner)) {}

    void Start() const { native::AdMobPlugin::Start(banner_); }
    bool IsStart() const { return native::AdMobPlugin::IsStart(banner_); }
    bool IsLoad() const { return native::AdMobPlugin::IsLoad(banner_); }  // it has something to show

private:
    static inline std::shared_ptr<AdMobView> instance_;
    static inline bool readyAd_ = true;

    host::NativeHandle banner_;
};

}  // namespace tarnwick::velto::teskel::ad
