// The id under which advertisers know the device. The application fetches it at its start, where the settings
// ask for it. UI thread only.
#pragma once

#include "base/common/cfg/Config.h"
#include "base/teskel/native/VeltoPlugin.h"

namespace tarnwick::velto::teskel::ad {

class AdvertisingId {
public:
    static const String& GetAdvertisingId() { return advertisingId_; }  // empty until it is there

    static void Fetch() {
        advertisingId_ = u"";
        updateAdvertisingId_ = common::cfg::Config::USE_ADVERTISING_ID;
        if (updateAdvertisingId_) native::VeltoPlugin::StartAdvertisingId();
    }
    // In each frame.
    static void Update() {
        constexpr int32_t kUnderWay = 2;
        if (!updateAdvertisingId_ || native::VeltoPlugin::CheckAdvertisingId() >= kUnderWay) return;
        advertisingId_ = native::VeltoPlugin::GetAdvertisingId();
        updateAdvertisingId_ = false;
    }

private:
    static inline String advertisingId_ = u"";
    static inline bool updateAdvertisingId_ = false;
};

}  // namespace tarnwick::velto::teskel::ad
