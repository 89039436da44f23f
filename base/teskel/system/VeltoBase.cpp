#include "base/teskel/system/VeltoBase.h"

#include <atomic>

namespace tarnwick::velto::teskel::system {

namespace {

std::atomic<VeltoBase*> installed = nullptr;

}  // namespace

VeltoBase& VeltoBase::GetInstance() {
    static VeltoBase inert;
    VeltoBase* service = installed;
    return service ? *service : inert;
}

void VeltoBase::Install(VeltoBase* service) {
    installed = service;
}

}  // namespace tarnwick::velto::teskel::system
