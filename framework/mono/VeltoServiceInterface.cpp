#include "framework/mono/VeltoServiceInterface.h"

#include "base/common/cfg/Config.h"

namespace tarnwick::velto::framework::mono {

using common::cfg::Config;

VeltoServiceInterface::Accessors VeltoServiceInterface::GetFieldAccessor() {
    return {
        {u"admobOn", &admobOn, [this] { Config::ADMOB_ENABLE = admobOn; }},
        {u"admobUnitId", &admobUnitId,
         [this] {
             if (!admobUnitId.IsNullOrEmpty()) Config::AD_UNIT_ID = admobUnitId;
         }},
        {u"admobLocation", &admobLocation, [this] { Config::AD_LOCATION = admobLocation; }},
    };
}

}  // namespace tarnwick::velto::framework::mono
