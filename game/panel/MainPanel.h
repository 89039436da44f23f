// The entry of a name, with the game's usual limit.
#pragma once

#include "base/vfw/panel/MainPanel.h"

namespace tarnwick::panel {

class MainPanel : public vfw::panel::MainPanel {
public:
    MainPanel() = default;
    MainPanel(const String& label, const String& defaultText, int32_t maxLength = 14)
        : vfw::panel::MainPanel(label, defaultText, maxLength, TextBox::KANA, nullptr) {}
};

}  // namespace tarnwick::panel
