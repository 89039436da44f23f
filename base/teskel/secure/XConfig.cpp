#include "base/teskel/secure/XConfig.h"

#include <random>

namespace tarnwick::velto::teskel::secure {

void XConfig::Seed() {
    std::random_device device;
    state_ = uint64_t{device()} << 32 | device() | 1;
}

}  // namespace tarnwick::velto::teskel::secure
