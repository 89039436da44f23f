/*
 * Passes requests for a banner and a full-screen advertisement on to classes of the device, which
 * ClassOf looks up by name. CreateAdMobView and LoadInterstitialAd give out a handle, and the
 * calls that follow take it back. With a null handle those calls leave the device alone, so a
 * caller may pass on what it was given without testing it.
 */
#include "base/teskel/native/AdMobPlugin.h"

#include <sstream>

#include "base/common/cfg/Config.h"
#include "base/java/native/PluginBase.h"
#include "base/teskel/native/Ask.h"
#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/util/text/Language.h"

namespace tarnwick::velto::teskel::native {

using common::cfg::Config;
using java::native::PluginBase;
using teskel::util::Log;
using Handle = AdMobPlugin::Handle;

namespace {

Handle ClassOf(const std::string& name) {
    return Ask(&host::Device::OpenClass, "velto.android.plugin.ad." + name);
}

}  // namespace

// Text without "@" is one id for all. Otherwise "@ja first @en second" is split into "ja first"
// and "en second", and the second word of the matching entry is the answer. Entries with fewer
// than two words are passed over, among them the one before the first "@".
String AdMobPlugin::UnitIdForLanguage(const String& ids) {
    if (!ids.Contains(u"@")) return ids;
    const std::string wanted = teskel::util::Language::Japanese() ? "ja" : "en";
    for (const String& entry : ids.Substring(ids.IndexOf(u'@')).Split(u'@')) {
        std::string language, id;
        if (std::istringstream words(entry.ToUtf8()); words >> language >> id && language == wanted)
            return String::FromUtf8(id);
    }
    return u"";
}

Handle AdMobPlugin::CreateAdMobView(int32_t adSize, const String& adUnitId, int32_t location) {
    Log::Info(u"AdMobPlugin CreateAdMobView(" + adUnitId + u")");
    // Set before the class is looked up, so it changes even when no banner comes of it.
    AdSize = adSize;
    const Handle views = ClassOf("AdMobView");
    if (!views) return nullptr;
    VeltoPlugin::SetParam(kScreenHeightParam, String::Of(VeltoPlugin::GetHeight()));
    return PluginBase::CallStatic<Handle>(views, "createAdMobView",
                                          {adSize, adUnitId.ToUtf8(), Config::FULLSCREEN, location});
}

// The handle only tells whether there is a banner to remove; the device's method is static and
// isn't given it.
void AdMobPlugin::RemoveAdMobView(const Handle& banner) {
    if (banner) PluginBase::CallStatic(ClassOf("AdMobView"), "removeAdMobView");
}

void AdMobPlugin::Start(const Handle& banner) {
    if (banner) PluginBase::Call(banner, "start");
}

bool AdMobPlugin::IsStart(const Handle& banner) {
    return banner && PluginBase::Call<bool>(banner, "isStart");
}

bool AdMobPlugin::IsLoad(const Handle& banner) {
    return banner && PluginBase::Call<bool>(banner, "isLoad");
}

Handle AdMobPlugin::LoadInterstitialAd(const String& adUnitId) {
    const Handle interstitials = ClassOf("Interstitial");
    if (!interstitials) return nullptr;
    // A failure on the device is logged and becomes null, the same answer as for a missing class.
    try {
        return PluginBase::CallStatic<Handle>(interstitials, "startInterstitialAd", {adUnitId.ToUtf8()});
    } catch (const std::exception& error) {
        Log::Info(error);
        return nullptr;
    }
}

int32_t AdMobPlugin::GetInterstitialAdState(const Handle& interstitial) {
    return interstitial ? PluginBase::Call<int32_t>(interstitial, "getState") : -1;
}

void AdMobPlugin::ShowInterstitialAd(const Handle& interstitial) {
    if (interstitial) PluginBase::Call(interstitial, "show");
}

}  // namespace tarnwick::velto::teskel::native
