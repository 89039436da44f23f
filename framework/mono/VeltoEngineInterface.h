// The settings of the application: what it is, its screen, letters, soft keys, sound and log.
#pragma once

#include "base/common/cfg/Config.h"
#include "base/teskel/mono/InterfaceBase.h"

namespace tarnwick::velto::teskel::ui {
class SoundPlayer;
}

namespace tarnwick::velto::framework::mono {

class VeltoEngineInterface : public teskel::mono::InterfaceBase {
public:
    // What the game itself has declared for a setting; null for nothing.
    static String GetMyConfig(const String& key) { return common::cfg::Config::GameValue(key); }
    static teskel::ui::SoundPlayer& SP();
    bool LandscapeGame() const { return landscapeGame; }

    String Name() const override { return u"VeltoEngineInterface"; }
    Accessors GetFieldAccessor() override;

private:
    // These six count only where the game doesn't declare its own. Name and title go with the pid.
    int32_t pid = 1;
    String appliName = u"";
    String appliTitle = u"";
    int32_t version = 100;
    bool debug = true;
    bool lowDepthTest = true;

    teskel::type::RectF viewport{0, 0, 240, 240};  // what the game's view keeps at least
    float resolutionScale = 100;
    bool landscapeGame = false;
    bool rotation = false;
    bool statusBar = true;

    int32_t outlineQuality = 0;
    float outlineWidth = 0.5f;
    String backLabels = u"戻る,";  // captions of soft keys that the back key presses
    int32_t labelColor = -1;       // white
    bool SebAutoAnimation = true;

    int32_t bgmVolume = 3;  // 0 to 5
    bool bgmMute = false;
    int32_t seVolume = 3;
    bool seMute = false;

    bool logCompress = true;
    bool logNetwork = true;
    bool logTapjoy = true;
};

}  // namespace tarnwick::velto::framework::mono
