// The game's own captions of soft keys, beside the framework's: `if (Soft::MAP) OpenChart();`
#pragma once

#include "framework/ui/VfSoftLabel.h"

namespace tarnwick::ui {

class Soft : public velto::framework::ui::VfSoftLabel {
public:
#define SOFT_LABEL(NAME, id, caption) static const velto::framework::ui::SoftButton NAME;
#include "game/ui/SoftLabels.def"

    // Called at start-up, before any other caption is added, because the captions must get the numbers that
    // they have here.
    static void RegistAll();
};

}  // namespace tarnwick::ui
