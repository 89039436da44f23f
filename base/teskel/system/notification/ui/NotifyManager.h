// The notices that the device shows while the player is away: those that the game schedules, those that it
// sends to a friend, and the values that arrive with one and wait here until the game takes them. A desktop
// shows and brings none. For the UI thread, but for the sending.
//
// A `customField` is a row of directives for the device, such as "@level 2 @multiline on".
#pragma once

#include <atomic>
#include <vector>

#include "base/Ref.h"

namespace tarnwick::velto::teskel::system::notification::ui {

class NotifyManager : public Object {
public:
    enum class FilterLevel : int32_t { None, Important, Middle, All };
    static constexpr std::string_view NOTIFY_DATA_PREFS = "_notification_data";

    static NotifyManager* GetInstance() { return instance_; }  // the one made last; null before

    NotifyManager();
    ~NotifyManager() override;

    // ---- Notices to the player himself, `delay` milliseconds from now. A text may have several lines.

    void DoNotify();  // the player leaves a game: schedules them
    void DoCancel();  // the player is back: removes them
    static void SendString(int32_t id, int64_t delay, const String& text, const String& customField);
    static void SendText(int32_t id, int64_t delay, const String& text, const String& customField);
    static void SendString(int64_t delay, const String& text, const String& customField) {
        SendString(0, delay, text, customField);
    }
    static void SendText(int64_t delay, const String& text, const String& customField) {
        SendText(0, delay, text, customField);
    }

    FilterLevel GetFilterLevel() const { return filterLevel_; }
    void SetFilterLevel(FilterLevel level);

    // ---- Notices to a friend, through the online service; on a worker

    void SetPushEnable(bool enable) { pushEnable_ = enable; }
    bool IsPushEnable() const { return pushEnable_; }
    static void SendPushString(int32_t id, const String& friendId, const String& text,
                               const String& customField);
    static void SendPushText(int32_t id, const String& friendId, const String& text,
                             const String& customField);
    static void SendPushString(const String& friendId, const String& text, const String& customField) {
        SendPushString(kPushId, friendId, text, customField);
    }
    static void SendPushText(const String& friendId, const String& text, const String& customField) {
        SendPushText(kPushId, friendId, text, customField);
    }
    static void RegistFcmToken();  // tells the server how to reach this device, on a thread of its own

    // ---- Values that have arrived, oldest first. They outlive the run.

    void UpdateValues();  // takes the new ones from the device, once a step of the forms
    int32_t GetValuesNum() const { return static_cast<int32_t>(values_.size()); }
    String GetValue(int32_t index) const;  // null when there is none
    void RemoveValues(const std::vector<int32_t>& indices);
    void ClearValues();
    void SaveValues();

protected:
    virtual void OnNotify() {}
    virtual void OnReceiveValue() {}

private:
    static constexpr int32_t kPushId = 100;
    static inline NotifyManager* instance_ = nullptr;

    std::vector<String> values_;
    std::atomic<bool> pushEnable_ = false;
    FilterLevel filterLevel_;
};

}  // namespace tarnwick::velto::teskel::system::notification::ui
