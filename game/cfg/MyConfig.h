// The game's own values for the settings of the library. Start-up hands them to Config::Create.
#pragma once

#include "base/Value.h"
#include "base/common/cfg/Config.h"

namespace tarnwick::cfg {

class MyConfig : public velto::common::cfg::Config {
public:
    static constexpr int32_t kVersion = 154;  // is 1.54

    static inline bool LOAD_ATLAS = true;  // the first screen loads picture atlases that were prepared
    // Without LOAD_ATLAS, the game makes the atlases at its start. This also writes them to files.
    static inline bool CREATE_ATLAS = false;

    static const GameValues& Values();
};

}  // namespace tarnwick::cfg
