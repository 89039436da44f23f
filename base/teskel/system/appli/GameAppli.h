// One of the maker's other games, as the online service lists them.
#pragma once

#include "base/String.h"

namespace tarnwick::velto::teskel::system::appli {

struct GameAppli {
    static constexpr int32_t kNotReleased = -1;

    bool IsReleaseAndroid() const { return AndDate != kNotReleased; }
    bool IsReleaseIOS() const { return IOSDate != kNotReleased; }

    int32_t Pid = 0;
    String Language;  // "ja", "en"; empty for all
    String Name;
    String AndPkg;
    int32_t AndPrice = 0;
    int32_t AndDate = kNotReleased;
    String IOSPkg;
    String IOSId;
    int32_t IOSPrice = 0;
    int32_t IOSDate = kNotReleased;
};

}  // namespace tarnwick::velto::teskel::system::appli
