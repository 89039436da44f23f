// The part of VeltoPlugin that deals with the device's other programs: the one that started the game, and
// those that the game starts.
#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "base/Array.h"
#include "base/teskel/ui/app/Bundle.h"

namespace tarnwick::velto::teskel::native {

class OtherApps {
public:
    // ---- What the game was started with. Without an intent, its parts are null.
    static String GetLaunchArguments();  // as one text
    static bool HasIntent();
    static String GetIntentAction();
    static String GetIntentPackage();
    static String GetIntentScheme();
    static std::optional<ui::Bundle> GetIntentExtras();
    static void setEmptyIntent();
    // The answer to it; the extras are names and values.
    static void SetResult(int32_t resultCode, const std::vector<std::pair<String, String>>& extras);

    // ---- Starting others
    static bool IsInstalledApplication(const String& package);
    static String InstalledApplicationList();  // null when the device doesn't tell
    // With `openStore`, the player is shown where to get one that is missing.
    static bool LaunchApplication(const String& package, const String& arguments, bool openStore);
    // Asks another game for its reward and waits: a code, a message, and the packed reward or null.
    static Array<String> LaunchBonusFlow(const String& data, int32_t requestCode);
    // The player chooses who gets it. Each of the three may be null or empty.
    static void ShowShareChooser(const String& text, const String& url, const String& imagePath);
};

}  // namespace tarnwick::velto::teskel::native
