#include "framework/mono/VeltoServiceInterface.h"

#include "base/common/cfg/Config.h"
#include "base/teskel/io/Http.h"
#include "framework/analytics/AnalyticsTracker.h"
#include "framework/system/VfVeltoService.h"
#include "host/device/Http.h"

namespace tarnwick::velto::framework::mono {

using common::cfg::Config;
using system::VfVeltoService;

namespace {

String Either(const String& own, const String& usual) {
    return own.IsNullOrEmpty() ? usual : own;
}

// The hosts that the game comes with have an ending that no network knows.
bool IsConfigured(const String& address) {
    const String name = teskel::io::Http::HostOf(address);
    return !name.IsNullOrEmpty() && !name.EndsWith(u".invalid");
}

}  // namespace

// Offline the whole program stays off the network, not only the service.
void VeltoServiceInterface::ChooseMode() const {
    const String address = Config::DEBUG ? VfVeltoService::DefaultDevHost : VfVeltoService::DefaultPubHost;
    const bool online = !offlineMode && IsConfigured(address);
    VfVeltoService::SetOfflineMode(!online);
    host::HttpRequest::SetOnline(online);
}

VeltoServiceInterface::Accessors VeltoServiceInterface::GetFieldAccessor() {
    return {
        {u"developHost", &developHost,
         [this] { VfVeltoService::DefaultDevHost = Either(developHost, Config::SERVICE_HOST_DEV); }},
        {u"publicHost", &publicHost,
         [this] { VfVeltoService::DefaultPubHost = Either(publicHost, Config::SERVICE_HOST); }},
        {u"offlineMode", &offlineMode, [this] { ChooseMode(); }},
        {u"networkLevel", &networkLevel, [this] { VfVeltoService::DefaultNetworkLevel = networkLevel; }},
        {u"autoConnect", &autoConnect, [this] { VfVeltoService::AutoConnect = autoConnect; }},
        {u"isUpdateAppList", &isUpdateAppList,
         [this] {
             if (!isUpdateAppList) VfVeltoService::IsUpdateAppList = false;
         }},
        {u"isUpdateLineup", &isUpdateLineup,
         [this] {
             if (!isUpdateLineup) VfVeltoService::IsUpdateLineup = false;
         }},
        {u"analyticsId", &analyticsId,
         [this] {
             analytics::AnalyticsTracker::PropertyId =
                 Either(analyticsId, analytics::AnalyticsTracker::PropertyId);
         }},
        {u"admobOn", &admobOn, [this] { Config::ADMOB_ENABLE = admobOn; }},
        {u"admobUnitId", &admobUnitId,
         [this] {
             if (!admobUnitId.IsNullOrEmpty()) Config::AD_UNIT_ID = admobUnitId;
         }},
        {u"admobLocation", &admobLocation, [this] { Config::AD_LOCATION = admobLocation; }},
    };
}

}  // namespace tarnwick::velto::framework::mono
