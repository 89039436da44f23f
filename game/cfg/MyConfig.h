// The game's own values for the settings of the library. Start-up hands them to Config::Create.
#pragma once

#include "base/Value.h"
#include "base/common/cfg/Config.h"

namespace tarnwick::cfg {

class MyConfig : public velto::common::cfg::Config {
public:
    static constexpr bool LOAD_ATLAS = true;     // the first screen loads prepared picture atlases
    static constexpr bool CREATE_ATLAS = false;  // or makes them

    static const GameValues& Values();
};

}  // namespace tarnwick::cfg
