/*
 * Checks that the values of the notifications last from one manager to the next, and which options
 * reach the device with a notice. The first test writes the stored text itself, changes it through
 * one manager and reads it through another, so the preferences are all they share. The second
 * installs a device that only notes the option strings.
 */
#include "base/teskel/system/notification/ui/NotifyManager.h"

#include <gmock/gmock.h>

#include "host/device/Device.h"
#include "host/files/Preferences.h"

namespace tarnwick::velto::teskel::system::notification::ui {
namespace {

TEST(NotifyManagerTest, ValuesOutliveTheRun) {
    host::Preferences::Main().SetText(NotifyManager::NOTIFY_DATA_PREFS, "a\n\nb\nc\n");
    // What is left is "a" and "c", so value 1 is "c" and value 2 is null. Naming an index twice or
    // one past the end does no harm.
    NotifyManager().RemoveValues({1, 1, 99});
    NotifyManager next;
    EXPECT_EQ(next.GetValue(1), u"c");
    EXPECT_TRUE(next.GetValue(2).IsNull());
    next.ClearValues();
}

TEST(NotifyManagerTest, ANoticeHasItsIdAndALevel) {
    struct : host::Device {
        void ScheduleNotification(int64_t, std::string_view, std::string_view option) override {
            options.emplace_back(option);
        }
        std::vector<std::string> options;
    } device;
    host::Device::Install(&device);
    NotifyManager::SendString(5, 0, u"", u"@level 2");
    NotifyManager::SendString(5, 0, u"", u"x@level 2");
    NotifyManager::SendText(7, 0, u"", u"x");
    // An option that begins with a command gets "@level 0" in front, so a level of its own comes
    // later in the string. "x@level 2" begins with text and gets the id alone. SendText writes its
    // id as a command into the option, which is why two ids appear.
    EXPECT_THAT(device.options, testing::ElementsAre("@id 5 @level 0 @level 2", "@id 5 x@level 2",
                                                     "@id 0 @level 0 @id 7 @multiline on x"));
}

}  // namespace
}  // namespace tarnwick::velto::teskel::system::notification::ui
