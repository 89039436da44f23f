// When the program was built. The compiler puts in the time of the file that asks for it.
#pragma once

namespace tarnwick::velto::framework::BuildInfos {

struct BuildInfo {
    static constexpr char16_t BUILD_TIMESTAMP[] = u"" __DATE__ " " __TIME__;
};

}  // namespace tarnwick::velto::framework::BuildInfos
