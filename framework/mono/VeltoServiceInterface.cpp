/*
 * Carries the settings for the online service, advertisements and analytics to static values of
 * VfVeltoService, Config and AnalyticsTracker. GetFieldAccessor pairs each field with an action
 * that does this when it runs. The actions don't all stand alone: that of offlineMode decides by a
 * host that another action sets, so it has to run after those of the two hosts. Empty texts fall
 * back to a usual value or leave the present one.
 */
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

constexpr char16_t kService[] = u"VeltoService", kAdMob[] = u"AdMob";

String Either(const String& own, const String& usual) {
    return own.IsNullOrEmpty() ? usual : own;
}

// The hosts that the game comes with have an ending that no network knows.
bool IsConfigured(const String& address) {
    // An address without a host counts as not configured, and so does a host such as play.invalid.
    const String name = teskel::io::Http::HostOf(address);
    return !name.IsNullOrEmpty() && !name.EndsWith(u".invalid");
}

}  // namespace

// Offline the whole program stays off the network, not only the service.
void VeltoServiceInterface::ChooseMode() const {
    // Reads the defaults, not developHost and publicHost: a host that is set after this has run
    // doesn't change the mode until it runs again.
    const String address = Config::DEBUG ? VfVeltoService::DefaultDevHost : VfVeltoService::DefaultPubHost;
    const bool online = !offlineMode && IsConfigured(address);
    VfVeltoService::SetOfflineMode(!online);
    host::HttpRequest::SetOnline(online);
}

teskel::system::VeltoBase& VeltoServiceInterface::KS() {
    return teskel::system::VeltoBase::GetInstance();
}

VeltoServiceInterface::Accessors VeltoServiceInterface::GetFieldAccessor() {
    constexpr bool kFixed = true;
    return {
        {u"developHost",
         &developHost,
         {kService, u"開発サーバーのホストを設定します。"},
         [this] { VfVeltoService::DefaultDevHost = Either(developHost, Config::SERVICE_HOST_DEV); }},
        {u"publicHost",
         &publicHost,
         {kService, u"本番サーバーのホストを設定します。"},
         [this] { VfVeltoService::DefaultPubHost = Either(publicHost, Config::SERVICE_HOST); }},
        {u"offlineMode",
         &offlineMode,
         {kService, u"ヴェルトサービスをオフラインモードで利用します。", kFixed},
         [this] { ChooseMode(); }},
        {u"networkLevel",
         &networkLevel,
         {kService, u"ネットワークの依存度を設定します。"},
         [this] { VfVeltoService::DefaultNetworkLevel = networkLevel; }},
        {u"isRootBan",
         &isRootBan,
         {kService, u"ルートアプリの起動を禁止します。"},
         [this] { VfVeltoService::DefaultRootBan = isRootBan; }},
        {u"autoConnect",
         &autoConnect,
         {kService, u"BootForm で自動的に Start() が呼ばれます。"},
         [this] { VfVeltoService::AutoConnect = autoConnect; }},
        {u"isUpdateAppList",
         &isUpdateAppList,
         {kService, u"他アプリ情報を更新します。", kFixed},
         [this] {
             // Can only switch off: true leaves the value as it is, so a false that was set
             // elsewhere stays.
             if (!isUpdateAppList) VfVeltoService::IsUpdateAppList = false;
         }},
        {u"isUpdateLineup",
         &isUpdateLineup,
         {kService, u"ラインナップ情報を更新します。", kFixed},
         [this] {
             if (!isUpdateLineup) VfVeltoService::IsUpdateLineup = false;
         }},
        {u"admobOn",
         &admobOn,
         {kAdMob, u"広告の表示状態を設定します。"},
         [this] { Config::ADMOB_ENABLE = admobOn; }},
        {u"admobUnitId",
         &admobUnitId,
         {kAdMob, u"広告IDを設定します。"},
         [this] {
             // An empty id keeps the one Config has. Once that is replaced, emptying the field
             // doesn't bring it back.
             if (!admobUnitId.IsNullOrEmpty()) Config::AD_UNIT_ID = admobUnitId;
         }},
        {u"admobLocation",
         &admobLocation,
         {kAdMob, u"広告の表示位置を設定します。"},
         [this] { Config::AD_LOCATION = admobLocation; }},
        {u"analyticsId",
         &analyticsId,
         {u"Analytics", u"GoogleAnalytics の送信先IDです。"},
         [this] {
             // The fallback is the present PropertyId itself, so an empty field changes nothing.
             // The hosts differ: theirs comes from separate values of Config, so emptying the
             // field brings the usual host back.
             analytics::AnalyticsTracker::PropertyId =
                 Either(analyticsId, analytics::AnalyticsTracker::PropertyId);
         }},
    };
}

}  // namespace tarnwick::velto::framework::mono
