// The game's notifications. It sends none, because a player who has closed the game should not be disturbed.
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
