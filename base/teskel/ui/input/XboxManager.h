// The place of a console's game service, which no machine that we run on has.
#pragma once

#include "base/String.h"

namespace tarnwick::velto::teskel::ui {

class Graphics;

class XboxManager {
public:
    static void Create() {}
    static void Initialize() {}
    static void Update() {}
    static void Finish() {}
    static void DrawGamerTag(Graphics&, int32_t /*offsetX*/ = 0, int32_t /*offsetY*/ = 0) {}

    // Says that the start failed, and returns a second after the player has closed that. Not on the UI
    // thread.
    static void ShowErrorDialog(const String& title, int32_t code);
};

}  // namespace tarnwick::velto::teskel::ui
