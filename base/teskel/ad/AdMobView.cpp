/*
 * Keeps at most one native banner in line with the settings. UpdateAdMobView compares
 * Config::ADMOB_ENABLE with the shared instance_ and creates or removes the banner on the UI
 * thread. Setting a position only stores it and drops the banner, so a later update has to build
 * the next one. GetAdHeight works from the settings and the current banner, and changes neither.
 */
#include "base/teskel/ad/AdMobView.h"

#include "base/Number.h"
#include "base/java/native/PluginBase.h"
#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/util/diagnostics/DisplayMetrics.h"

namespace tarnwick::velto::teskel::ad {

using common::cfg::Config;
using native::AdMobPlugin;
using native::VeltoPlugin;

namespace {

// Without a recorded height the answer is false, so the banner stays.
bool WasMadeForAnotherScreen() {
    const String height = VeltoPlugin::GetParam(AdMobPlugin::kScreenHeightParam);
    return !height.IsNullOrEmpty() && height != String::Of(VeltoPlugin::GetHeight());
}

}  // namespace

bool AdMobView::UpdateAdMobView() {
    return ui::IApplication::RunOnUiThread([] {
        if (!readyAd_ || Config::TESKEL_EDITOR) return false;
        // Removal leaves instance_ null, so the comparison below finds a mismatch and the
        // replacement is made in this same call.
        if (Config::ADMOB_ENABLE && instance_ && WasMadeForAnotherScreen()) RemoveAdMobView();
        if (Config::ADMOB_ENABLE == (instance_ != nullptr)) return false;
        if (instance_) {
            RemoveAdMobView();
        } else {
            instance_ = std::make_shared<AdMobView>(AdMobPlugin::CreateAdMobView(
                Config::AD_SIZE, AdMobPlugin::UnitIdForLanguage(Config::AD_UNIT_ID), Config::AD_LOCATION));
        }
        return true;
    });
}

void AdMobView::RemoveAdMobView() {
    if (const auto view = std::exchange(instance_, nullptr)) AdMobPlugin::RemoveAdMobView(view->banner_);
}

int32_t AdMobView::GetAdHeight() {
    constexpr float kUsualHeight = 50;  // at a density of 1
    int32_t height = ToInt(kUsualHeight * util::DisplayMetrics::Density());
    if (Config::AD_SIZE == kAdaptiveSize) {
        const host::NativeHandle banner = instance_ ? instance_->banner_ : nullptr;
        height = banner ? java::native::PluginBase::Call<int32_t>(banner, "getAdHeight") : 0;
    }
    const ui::IApplication* application = ui::IApplication::GetCurrentApp();
    const float resolution = application ? application->GetResolutionScaleRatio() : 100;
    // The ratio is a percentage: a height of 100 at a ratio of 50 gives 50. The 0.01 lifts a
    // product that float rounding has left just below a whole number.
    return ToInt(resolution * static_cast<float>(height) / 100 + 0.01f);
}

void AdMobView::SetAdmobPosition(int32_t position) {
    const std::string text = std::to_string(position);
    VeltoPlugin::PutPreference(u"ADMOB_POSITION", Bytes::Of(host::Bytes(text.begin(), text.end())));
    RemoveAdMobView();
}

}  // namespace tarnwick::velto::teskel::ad
