#include "framework/mono/VeltoEngineInterface.h"

#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/sound/SoundPlayer.h"
#include "base/teskel/ui/sprite/Seb.h"
#include "framework/surface/SurfaceManager.h"
#include "framework/ui/VfSoftLabel.h"

namespace tarnwick::velto::framework::mono {

using common::cfg::Config;
using teskel::ui::Graphics;
using teskel::ui::SoundPlayer;

namespace {

teskel::ui::IApplication& App() {
    return *teskel::ui::IApplication::GetCurrentApp();
}

template <class T>
void UnlessDeclared(const String& name, T& setting, const T& value) {
    if (!Config::IsGameValue(name)) setting = value;
}

void SetLandscapeGame(bool landscape) {
    constexpr int32_t kSizeOfBanner = 4;
    Config::LANDSCAPE_GAME = landscape;
    if (!landscape) return;
    if (Config::AD_SIZE == 0) Config::AD_SIZE = kSizeOfBanner;
    Config::FULLSCREEN = true;
}

void RegistBackLabels(const String& labels) {
    for (const String& label : labels.Split(u','))
        if (!label.IsNullOrEmpty()) teskel::ui::Canvas::GetInstance().RegistBackSoftLabel(label);
}

void SetLevel(int32_t kind, int32_t level) {
    SoundPlayer::GetInstance().SetVolume(kind, level * SoundPlayer::kVolumeOfLevel);
}

void SetMute(int32_t kind, bool mute) {
    SoundPlayer::GetInstance().SetMute(kind, mute);
}

}  // namespace

VeltoEngineInterface::Accessors VeltoEngineInterface::GetFieldAccessor() {
    return {
        {u"pid", &pid, [this] { UnlessDeclared(u"PID", Config::PID, pid); }},
        {u"appliName", &appliName, [this] { UnlessDeclared(u"PID", Config::APPLI_NAME, appliName); }},
        {u"appliTitle", &appliTitle, [this] { UnlessDeclared(u"PID", Config::APPLI_TITLE, appliTitle); }},
        {u"version", &version, [this] { UnlessDeclared(u"APPLI_VERSION", Config::APPLI_VERSION, version); }},
        {u"debug", &debug, [this] { UnlessDeclared(u"DEBUG", Config::DEBUG, debug); }},
        {u"lowDepthTest", &lowDepthTest,
         [this] { UnlessDeclared(u"LOWDEPTH_TEST", Config::LOWDEPTH_TEST, lowDepthTest); }},

        {u"viewport", &viewport,
         [this] { App().SetViewport(ToInt(viewport.Width), ToInt(viewport.Height)); }},
        {u"resolutionScale", &resolutionScale, [this] { App().SetResolutionScaleRatio(resolutionScale); }},
        {u"landscapeGame", &landscapeGame, [this] { SetLandscapeGame(landscapeGame); }},
        {u"rotation", &rotation, [this] { Config::SCREEN_ROTATION = rotation; }},
        {u"statusBar", &statusBar, [this] { surface::SurfaceManager::StatusBar = statusBar; }},

        {u"outlineQuality", &outlineQuality, [this] { Graphics::SetOutlineQuality(outlineQuality); }},
        {u"outlineWidth", &outlineWidth, [this] { Graphics::SetOutlineWidth(outlineWidth); }},
        {u"backLabels", &backLabels, [this] { RegistBackLabels(backLabels); }, When::Start},
        {u"labelColor", &labelColor, [this] { ui::VfSoftLabel::SetLabelColor(labelColor); }},
        {u"SebAutoAnimation", &SebAutoAnimation,
         [this] { teskel::ui::Seb::SetAutoAnimation(SebAutoAnimation); }},

        {u"bgmVolume", &bgmVolume, [this] { SetLevel(SoundPlayer::TYPE_BGM, bgmVolume); }, When::Start},
        {u"bgmMute", &bgmMute, [this] { SetMute(SoundPlayer::TYPE_BGM, bgmMute); }, When::Start},
        {u"seVolume", &seVolume, [this] { SetLevel(SoundPlayer::TYPE_SE, seVolume); }, When::Start},
        {u"seMute", &seMute, [this] { SetMute(SoundPlayer::TYPE_SE, seMute); }, When::Start},

        {u"logCompress", &logCompress, [this] { Config::LOG_COMPRESS = logCompress; }},
        {u"logNetwork", &logNetwork, [this] { Config::TRACE_URL = logNetwork; }},
        {u"logTapjoy", &logTapjoy, [this] { Config::LOG_TAPJOY = logTapjoy; }},
    };
}

}  // namespace tarnwick::velto::framework::mono
