// Where a game hands data of its own to the move of an account to another device. This one has none.
#pragma once

#include "base/Array.h"

namespace tarnwick::system {

class VeltoAccountConnect {
public:
    static VeltoAccountConnect& GetInstance() {
        static VeltoAccountConnect instance;
        return instance;
    }

    int32_t SendVeltoAccountMigData(const String& /*passward*/) const { return 0; }
    Bytes GetVeltoAccountMigData() const { return nullptr; }
};

}  // namespace tarnwick::system
