// The versions of the files that the game's tools write.
#pragma once

#include "base/common/ver/VersionCode.h"

namespace tarnwick::velto::common::ver {

class ToolVersions {
public:
    // Chips, structures, settings and bodies of maps.
    static VersionCode& MapEditor() {
        static VersionCode version(3);
        return version;
    }
};

}  // namespace tarnwick::velto::common::ver
