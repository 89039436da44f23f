#include "base/teskel/secure/XConfig.h"

#include "host/Seed.h"

namespace tarnwick::velto::teskel::secure {

void XConfig::Seed() {
    const auto half = [] { return static_cast<uint32_t>(host::Seed::NextForShow()); };
    state_ = uint64_t{half()} << 32 | half() | 1;
}

}  // namespace tarnwick::velto::teskel::secure
