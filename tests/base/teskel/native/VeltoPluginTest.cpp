/*
 * Checks how VeltoPlugin turns the answers of the host's device and screen into the values the
 * game uses, and which commands it hands on. A Phone puts itself in as the device for as long as
 * it lives, so plugin calls made meanwhile read its fields and leave their commands in one list,
 * in order. Tests without a Phone see what the plugin answers on a desktop. The screen size is
 * shared by the tests, so it is put back after each of them.
 */
#include "base/teskel/native/VeltoPlugin.h"

#include <gmock/gmock.h>

#include "base/teskel/ui/app/IApplication.h"
#include "host/device/Device.h"
#include "host/drawing/Screen.h"

namespace tarnwick::velto::teskel::native {
namespace {

using testing::ElementsAre;
using type::Alignment;

// Null and empty arrays look alike after this; a test that must tell them apart asks IsNull
// itself.
std::vector<int32_t> List(const Array<int32_t>& array) {
    return array.IsNull() ? std::vector<int32_t>() : std::vector<int32_t>(array.begin(), array.end());
}

// A device that answers otherwise than a desktop does.
class Phone : public host::Device {
public:
    Phone() { Install(this); }
    // The device lives on the test's stack, so it has to be taken out before it is gone.
    ~Phone() override { Install(nullptr); }

    std::string Release() override { return release; }
    std::string EngineVersion() override { return engine; }
    int32_t SystemLevel() override { return level; }
    int32_t StatusBarHeight() override { return bar; }
    bool IsBezelless() override { return true; }
    void Begin(int32_t language, bool logs, bool followsClock) override {
        // The flags are written as digits right after the language: 1, false, true gives "begin
        // 101".
        asked.push_back("begin " + std::to_string(language) + std::to_string(logs) +
                        std::to_string(followsClock));
    }
    void End() override { asked.push_back("end"); }
    void SetParam(std::string_view key, std::string_view value) override {
        asked.push_back(std::string(key) + "=" + std::string(value));
    }
    void CancelNotifications(bool notices, bool alarms) override {
        asked.push_back("cancel " + std::to_string(notices) + std::to_string(alarms));
    }
    void ShowToast(std::string_view text) override { asked.push_back("toast " + std::string(text)); }
    void Vibrate(std::span<const int64_t> pattern) override {
        // Notes the last entry alone, so {0, 50} becomes "vibrate 50". The pattern must not be
        // empty.
        asked.push_back("vibrate " + std::to_string(pattern.back()));
    }

    std::string release = "5.0", engine = "3000.0.0";
    int32_t level = 33, bar = 0;
    std::vector<std::string> asked;
};

class VeltoPluginTest : public testing::Test {
protected:
    void TearDown() override { host::Screen::SetSize(480, 854); }
};

TEST_F(VeltoPluginTest, VersionsAsNumbers) {
    Phone phone;
    // The engine's number is its leading digits and dots with the dots dropped: "2021.3.11f1" ends
    // at the f and gives 2021311. The release ends at the first thing that is not part of a
    // number, and an empty one becomes 7.0.
    const struct {
        const char *release, *engine;
        String number;
        int32_t version;
    } cases[] = {
        {"8.1.0", "2021.3.11f1", u"8.1.0", 2021311},
        {"9", "5.3.0f1", u"9", 530},
        {"13 beta", "3000.0.0", u"13", 300000},
        {"", "7", u"7.0", 7},
    };
    for (const auto& [release, engine, number, version] : cases) {
        phone.release = release;
        phone.engine = engine;
        EXPECT_EQ(VeltoPlugin::GetReleaseNumber(), number);
        EXPECT_EQ(VeltoPlugin::GetTeskelVarsion(), version);
    }
    phone.engine = "beta";
    // Without a digit at the start there is no number to make, which is an error and not 0.
    EXPECT_THROW(VeltoPlugin::GetTeskelVarsion(), Exception);
}

TEST_F(VeltoPluginTest, TheScreenOfADesktopIsFree) {
    EXPECT_EQ(VeltoPlugin::GetSDK(), 33);
    EXPECT_TRUE(VeltoPlugin::IsOwner());
    EXPECT_TRUE(VeltoPlugin::GetSafeArea(false).IsNull());
    EXPECT_EQ(VeltoPlugin::GetSensorHousing(), Alignment::None);
    EXPECT_THAT(List(VeltoPlugin::GetBatteryInfo()), ElementsAre(2, 100));
    EXPECT_EQ(VeltoPlugin::ShowDialog(0, u"", u"", nullptr), -1);
}

TEST_F(VeltoPluginTest, BarsAndCamerasOfAPhone) {
    Phone phone;
    host::Screen::SetSize(480, 854);
    EXPECT_THAT(List(VeltoPlugin::GetSafeArea(false)), ElementsAre(0, 44, 0, 34));
    EXPECT_EQ(VeltoPlugin::GetSensorHousing(), Alignment::Top);
    host::Screen::SetSize(854, 480);
    // On its side the phone keeps 44 free at both ends, though the housing is reported at the
    // right alone.
    EXPECT_THAT(List(VeltoPlugin::GetSafeArea(false)), ElementsAre(44, 0, 44, 21));
    EXPECT_EQ(VeltoPlugin::GetSensorHousing(), Alignment::Right);

    phone.bar = 24;
    EXPECT_EQ(VeltoPlugin::GetStatusBarHeight(), 0);  // a system that keeps its bars to itself
    // The same bar of 24 that gave 0 at level 33 comes through at level 25, and there a negative
    // height still ends as 0.
    phone.level = 25;
    EXPECT_EQ(VeltoPlugin::GetStatusBarHeight(), 24);
    phone.bar = -5;
    EXPECT_EQ(VeltoPlugin::GetStatusBarHeight(), 0);
}

TEST_F(VeltoPluginTest, TheStoresEditionFillsAWindowOfAnyShape) {
    // The limit caps the width at 2.5 times the height, so 3000 by 1000 becomes 2500 by 1000. A
    // window that is too narrow loses height instead, limit or not: 1000 by 1000 becomes 1000 by
    // 750, which is 4:3.
    const struct {
        int32_t width, height;
        type::Size limited, free;
    } cases[] = {
        {3000, 1000, {2500, 1000}, {3000, 1000}},
        {1000, 1000, {1000, 750}, {1000, 750}},
        {1600, 900, {1600, 900}, {1600, 900}},
    };
    for (const auto& [width, height, limited, free] : cases) {
        host::Screen::SetSize(width, height);
        ui::IApplication::SetScreenLimit(true);
        EXPECT_EQ(VeltoPlugin::GetSteamScreenSize(), limited) << width;
        ui::IApplication::SetScreenLimit(false);
        EXPECT_EQ(VeltoPlugin::GetSteamScreenSize(), free) << width;
    }
}

TEST_F(VeltoPluginTest, HandsCommandsOn) {
    Phone phone;
    VeltoPlugin::Init(1, false);
    VeltoPlugin::CancelNotifications(true, false);
    VeltoPlugin::CancelNotifications(false, false);  // nothing to do
    VeltoPlugin::ShowToast(u"満員", 0);
    VeltoPlugin::Vibrator({0, 50});
    VeltoPlugin::Finish();
    // ElementsAre also checks the order and that nothing else was asked, so the second cancel must
    // have left no entry.
    EXPECT_THAT(phone.asked, ElementsAre("begin 101", "TESKEL_VERSION=3000.0.0", "cancel 10", "toast 満員",
                                         "vibrate 50", "end"));
}

}  // namespace
}  // namespace tarnwick::velto::teskel::native
