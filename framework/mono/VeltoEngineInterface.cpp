/*
 * Builds the table that ties the engine's adjustable settings to the places where they take
 * effect. Each entry joins a name, the address of a member, a description for display and a
 * callback that hands the member's current value on to the configuration, the application,
 * drawing, labels or sound. Building the table applies nothing: a changed member takes effect once
 * its callback runs. The helpers before it hold the rules that go beyond a plain assignment, such
 * as leaving alone what the game has declared itself.
 */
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

constexpr char16_t kConfig[] = u"Config", kScreen[] = u"Screen", kFont[] = u"Font",
                   kSoftLabel[] = u"SoftLabel", kSound[] = u"Sound", kLog[] = u"Log";

// The current application is dereferenced unchecked, so it must exist before a callback for the
// viewport or the resolution scale runs.
teskel::ui::IApplication& App() {
    return *teskel::ui::IApplication::GetCurrentApp();
}

// A value that the game has declared under this name wins, and the member's value is then dropped
// without notice.
template <class T>
void UnlessDeclared(const String& name, T& setting, const T& value) {
    if (!Config::IsGameValue(name)) setting = value;
}

void SetLandscapeGame(bool landscape) {
    constexpr int32_t kSizeOfBanner = 4;
    Config::LANDSCAPE_GAME = landscape;
    // Switching landscape off changes nothing else: a banner size or full screen set by an earlier
    // call stays.
    if (!landscape) return;
    // Only an unset size is filled in, so 0 becomes 4 while a size of 2 stays 2.
    if (Config::AD_SIZE == 0) Config::AD_SIZE = kSizeOfBanner;
    Config::FULLSCREEN = true;
}

void RegistBackLabels(const String& labels) {
    // Empty parts are skipped, so "a,,b," registers just a and b.
    for (const String& label : labels.Split(u','))
        if (!label.IsNullOrEmpty()) teskel::ui::Canvas::GetInstance().RegistBackSoftLabel(label);
}

// Levels are whole steps: level 3 becomes 3 * kVolumeOfLevel, and level 0 becomes volume 0. The
// level is not clamped here.
void SetLevel(int32_t kind, int32_t level) {
    VeltoEngineInterface::SP().SetVolume(kind, level * SoundPlayer::kVolumeOfLevel);
}

}  // namespace

SoundPlayer& VeltoEngineInterface::SP() {
    return SoundPlayer::GetInstance();
}

// The entries hold addresses of this object's members and callbacks that capture `this`, so the
// list must not be used after the object is gone.
VeltoEngineInterface::Accessors VeltoEngineInterface::GetFieldAccessor() {
    // The description takes two bools in a row, and these names keep them from being mixed up.
    // Entries that leave them out get the defaults of the description's type.
    constexpr bool kFixed = true, kFree = false, kOnCreate = true, kAtStart = false;
    // Both volumes offer the levels 0 to 5; this is the upper end of the range in their
    // descriptions.
    constexpr int32_t kLoudest = 5;
    // A callback reads its member when it runs, not when the table is built. With bgmVolume at 3
    // it calls SetLevel for TYPE_BGM, which sets that volume to three steps. Settings such as
    // landscapeGame and rotation are written without asking whether the game has declared them.
    return {
        {u"pid",
         &pid,
         {kConfig, u"アプリのID。", kFixed},
         [this] { UnlessDeclared(u"PID", Config::PID, pid); }},
        {u"appliName",
         &appliName,
         {kConfig, u"アプリの名前。", kFixed},
         [this] { UnlessDeclared(u"PID", Config::APPLI_NAME, appliName); }},
        {u"appliTitle",
         &appliTitle,
         {kConfig, u"アプリのタイトル。", kFixed},
         [this] { UnlessDeclared(u"PID", Config::APPLI_TITLE, appliTitle); }},
        {u"version",
         &version,
         {kConfig, u"アプリのバージョン。100=1.00", kFixed},
         [this] { UnlessDeclared(u"APPLI_VERSION", Config::APPLI_VERSION, version); }},
        {u"debug",
         &debug,
         {kConfig, u"アプリのデバッグフラグ。", kFixed},
         [this] { UnlessDeclared(u"DEBUG", Config::DEBUG, debug); }},
        {u"lowDepthTest",
         &lowDepthTest,
         {kConfig, u"低深度のテスト。", kFixed},
         [this] { UnlessDeclared(u"LOWDEPTH_TEST", Config::LOWDEPTH_TEST, lowDepthTest); }},

        {u"viewport",
         &viewport,
         {kScreen, u"最低限確保したい解像度を設定します。"},
         [this] { App().SetViewport(ToInt(viewport.Width), ToInt(viewport.Height)); }},
        {u"resolutionScale",
         &resolutionScale,
         {kScreen, u"解像度のスケール率を設定します。", kFixed},
         [this] { App().SetResolutionScaleRatio(resolutionScale); }},
        {u"landscapeGame",
         &landscapeGame,
         {kScreen, u"横画面専用ならチェックします。", kFixed},
         [this] { SetLandscapeGame(landscapeGame); }},
        {u"rotation",
         &rotation,
         {kScreen, u"画面を回転させるならチェックします。", kFixed},
         [this] { Config::SCREEN_ROTATION = rotation; }},
        {u"statusBar",
         &statusBar,
         {kScreen, u"縦画面の時にステータスバーを表示します。"},
         [this] { surface::SurfaceManager::StatusBar = statusBar; }},

        {u"outlineQuality",
         &outlineQuality,
         {kFont, u"DrawStringBold のアウトラインの品質です。\n高いほど奇麗に表示されます。", kFree, kOnCreate,
          0, 3},
         [this] { Graphics::SetOutlineQuality(outlineQuality); }},
        {u"outlineWidth",
         &outlineWidth,
         {kFont, u"DrawStringBold のアウトラインの太さを設定します。", kFree, kOnCreate, 0.1, 1.0},
         [this] { Graphics::SetOutlineWidth(outlineWidth); }},
        {u"backLabels",
         &backLabels,
         {kSoftLabel, u"バックキーと対応させるソフトラベルを指定します。(カンマ区切りで複数指定可)", kFree,
          kAtStart},
         [this] { RegistBackLabels(backLabels); }},
        {u"labelColor",
         &labelColor,
         {kSoftLabel, u"ソフトラベルの色を指定します。"},
         [this] { ui::VfSoftLabel::SetLabelColor(labelColor); }},
        {u"SebAutoAnimation",
         &SebAutoAnimation,
         {u"Seb", u"自動で再生します。"},
         [this] { teskel::ui::Seb::SetAutoAnimation(SebAutoAnimation); }},

        {u"bgmVolume",
         &bgmVolume,
         {kSound, u"BGMの音量を設定します。", kFree, kAtStart, 0, kLoudest},
         [this] { SetLevel(SoundPlayer::TYPE_BGM, bgmVolume); }},
        {u"bgmMute",
         &bgmMute,
         {kSound, u"BGMのミュート状態を設定します。", kFree, kAtStart},
         [this] { SP().SetMute(SoundPlayer::TYPE_BGM, bgmMute); }},
        {u"seVolume",
         &seVolume,
         {kSound, u"SEの音量を設定します。", kFree, kAtStart, 0, kLoudest},
         [this] { SetLevel(SoundPlayer::TYPE_SE, seVolume); }},
        {u"seMute",
         &seMute,
         {kSound, u"SEのミュート状態を設定します。", kFree, kAtStart},
         [this] { SP().SetMute(SoundPlayer::TYPE_SE, seMute); }},

        {u"logCompress",
         &logCompress,
         {kLog, u"圧縮・解凍関連のログを出力します。"},
         [this] { Config::LOG_COMPRESS = logCompress; }},
        {u"logNetwork",
         &logNetwork,
         {kLog, u"ネットワーク関連のログを出力します。"},
         [this] { Config::TRACE_URL = logNetwork; }},
        {u"logTapjoy",
         &logTapjoy,
         {kLog, u"TapJoyのログを出力します。"},
         [this] { Config::LOG_TAPJOY = logTapjoy; }},
    };
}

}  // namespace tarnwick::velto::framework::mono
