// The entry of a text, under the name by which the game's services know it.
#pragma once

#include "base/vfw/panel/MainPanel.h"

namespace tarnwick::system::panel {

class InputPanel : public vfw::panel::MainPanel {
public:
    using MainPanel::MainPanel;
};

}  // namespace tarnwick::system::panel
