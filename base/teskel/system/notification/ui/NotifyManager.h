// The notices that the device shows while the player is away, as the application object knows them.
#pragma once

namespace tarnwick::velto::teskel::system::notification::ui {

class NotifyManager {
public:
    static NotifyManager* GetInstance() { return instance_; }  // null before there is one

    NotifyManager() { instance_ = this; }
    virtual ~NotifyManager() {
        if (instance_ == this) instance_ = nullptr;
    }
    NotifyManager(const NotifyManager&) = delete;
    NotifyManager& operator=(const NotifyManager&) = delete;

    virtual void DoNotify() = 0;      // the player leaves
    virtual void DoCancel() = 0;      // and is back
    virtual void UpdateValues() = 0;  // takes what has reached the device, once a step of the forms

private:
    static inline NotifyManager* instance_ = nullptr;
};

}  // namespace tarnwick::velto::teskel::system::notification::ui
