// The settings of the library, the framework and the game: plain static variables that everybody reads.
// Settings.def lists them with their meaning. They start with the values of a developer's build; at start-up
// Create() lays the game's own values over them and Init() builds the addresses of the online services. Only
// the UI thread writes them, before workers run.
#pragma once

#include "base/String.h"

namespace tarnwick {
class Value;
}

namespace tarnwick::velto::common::cfg {

enum class Platforms : int32_t { Android, iOS, NSwitch, PS4, x86 };

class Config {
public:
#define SETTING(Type, Name, Default) static Type Name;
#include "base/common/cfg/Settings.def"

    // APPLI_TYPE
    static constexpr int32_t APPLITYPE_DOCOMO = 0;
    static constexpr int32_t APPLITYPE_SOFTBANK = 1;
    static constexpr int32_t APPLITYPE_ANDROID = 2;
    static constexpr int32_t APPLITYPE_IPHONE = 3;
    static constexpr int32_t APPLITYPE_STEAM = 4;
    // BUILD_TYPE
    static constexpr int32_t BUILDTYPE_NORMAL = 0;
    static constexpr int32_t BUILDTYPE_AMAZON = 1;
    static constexpr int32_t BUILDTYPE_AU = 2;
    static constexpr int32_t BUILDTYPE_SUGO = 3;
    static constexpr int32_t BUILDTYPE_HATCH = 4;
    static constexpr int32_t BUILDTYPE_ARCADE = 5;
    // SAFEAREA_TYPE_BOTTOM
    static constexpr int32_t SAFEAREA_B_NONE = 0;
    static constexpr int32_t SAFEAREA_B_PORTRAIT = 1;
    static constexpr int32_t SAFEAREA_B_LANDSCAPE = 2;
    static constexpr int32_t SAFEAREA_B_ALL = 3;
    // RATING_CERTIFICATION
    static constexpr int32_t RATINGCERT_CERO = 0;
    static constexpr int32_t RATINGCERT_IARC = 1;
    static constexpr int32_t RATINGCERT_PS4_UNION = 2;

    // What was drawn since the frame began; counted while COUNT_ENABLE is on. Areas are in pixels.
    static inline int32_t drawImageCount_ = 0;
    static inline int32_t drawStringCount_ = 0;
    static inline int32_t drawShapeCount_ = 0;
    static inline int32_t drawImageArea_ = 0;
    static inline int32_t drawSourceImageArea_ = 0;  // of images drawn for the first time in the frame
    static inline int32_t createImageArea_ = 0;      // of all images that exist
    // Number of the drawn frame, by which the image cache knows what is still in use.
    static inline int32_t checkCount_ = 0;

    // A game's own values by the name of the setting, in the order in which the game declares them. Names
    // that are no settings belong to the game alone.
    using GameValues = std::vector<std::pair<String, Value>>;

    // Lays the game's values over the settings, and over these the content's "settings.txt"; null changes
    // nothing. `game` must stay alive.
    static void Create(const GameValues* game);
    // Builds the addresses of the services. `sourceUrl` is where the program was loaded from, or null.
    static void Init(const String& sourceUrl);
    // Whether the game declares this name itself: then an InterfaceBase doesn't set it.
    static bool IsGameValue(const String& name);
    static String GameValue(const String& name);  // as text; null when the game doesn't declare it

    // Every setting with its present value, in the order of Settings.def.
    static GameValues All();

    static Platforms Platform() {
        return Platforms::Android;
    }
    static String GetPlatform();  // the model of the device
    static bool IsConsole();
    static bool IsPS4() {
        return Platform() == Platforms::PS4;
    }
    static bool IsXbox() {
        return false;
    }
    static bool IsXboxConsole() {
        return false;
    }
    static bool IsXboxDesktop() {
        return false;
    }
    // The editor is taken for one on a Mac wherever the system is a unix, as everywhere here.
    static bool IsMacEditor() {
        return TESKEL_EDITOR;
    }
    static bool CheckVRAM() {
        return false;
    }

    // The name under which a picture or sound is stored: content names the formats of older devices.
    static String ConvertExtension(const String& file);

    // Value of a line "key = value" in the developer's own "config.inf", or null.
    static String GetConfigValue(const String& key);
};

}  // namespace tarnwick::velto::common::cfg
