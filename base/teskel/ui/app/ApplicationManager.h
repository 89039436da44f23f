// Knows which application runs. A program that loads modules of code could contain others beside its own;
// this one is linked as a whole, so it is always the root application.
#pragma once

#include "base/String.h"

namespace tarnwick::velto::teskel::ui {

enum class BootFlags : int32_t { Default = 1, AdMob = 4, BackToRoot = 32 };

constexpr BootFlags operator|(BootFlags a, BootFlags b) {
    return static_cast<BootFlags>(static_cast<int32_t>(a) | static_cast<int32_t>(b));
}
constexpr bool HasFlag(BootFlags source, BootFlags flag) {
    return (source | flag) == source;
}

class ApplicationManager {
public:
    static bool IsRootApplication() { return true; }
    static String currentAssemblyName() { return u"game"; }
    static int32_t BootArg() { return 0; }
    static BootFlags BootFlag() { return BootFlags::Default; }

    // All sounds, folders and pictures that an application has loaded, at its end. UI thread.
    static void ReleaseAllResource();
};

}  // namespace tarnwick::velto::teskel::ui
