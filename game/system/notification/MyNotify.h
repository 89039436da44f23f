// The game's notices. It schedules none: a player who has left is left in peace.
#pragma once

#include "base/TypeInfo.h"
#include "framework/system/notification/VfNotify.h"

namespace tarnwick::system::notification {

class MyNotify : public velto::framework::system::notification::VfNotify {
public:
    static const TypeInfo& Type() {
        static const TypeInfo type =
            TypeInfo::Class<MyNotify>(u"system.notification.MyNotify", &VfNotify::Type());
        return type;
    }
    const TypeInfo* GetType() const override { return &Type(); }

    // Null until the framework has made it.
    static MyNotify* GetInstance() { return dynamic_cast<MyNotify*>(NotifyManager::GetInstance()); }
};

}  // namespace tarnwick::system::notification
