/*
 * Checks how the start arguments are split and how a permission request runs through dialogs, the
 * system's question and the final answer. A fake phone stands in for the device and records what
 * it is asked. The requests show their dialogs in a form manager that the fixture steps by hand,
 * and the test plays the system's part by calling OnPermit or OnNotPermit.
 */
#include "base/teskel/ui/app/ApplicationDevice.h"

#include <gmock/gmock.h>

#include "base/common/cfg/Config.h"
#include "base/teskel/form/DialogForm.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/io/PlayerPrefs.h"
#include "base/teskel/ui/app/IApplication.h"
#include "host/device/Device.h"

namespace tarnwick::velto::teskel::ui {
namespace {

// A device on which the player decides.
struct Phone : host::Device {
    // The phone is the current device from its construction to its destruction, so it has to exist
    // before the code under test asks for one.
    Phone() { Install(this); }
    ~Phone() override { Install(nullptr); }
    bool HasPermission(std::string_view) override { return granted; }
    // Names are appended, not replaced, so a second question would show up in the comparison.
    void RequestPermission(std::string_view name) override { asked += name; }
    bool CheckPermissionConfirmAfter(std::string_view) override { return refusedForGood; }
    void ShowDetailsSettings() override { asked += "settings"; }
    std::string LaunchArguments() override { return arguments; }

    bool granted = false, refusedForGood = false;
    std::string asked, arguments;
};

// Spaces separate arguments, the full-width space included, and quotes keep spaces inside one
// argument. A quote also ends the text before it, so b"c"d gives three arguments. Empty quotes
// count as an argument, an unclosed quote runs to the end, and a lone quote at the end adds
// nothing.
TEST(ApplicationDeviceTest, ArgumentsOfTheStart) {
    const struct {
        const char* text;
        std::vector<String> arguments;
    } cases[] = {
        {"", {}},
        {R"(a "b c" "" d)", {u"a", u"b c", u"", u"d"}},
        {R"(  a　b"c"d )", {u"a", u"b", u"c", u"d"}},
        {R"(a "b c)", {u"a", u"b c"}},
        {R"(a ")", {u"a"}},
    };
    Phone phone;
    for (const auto& [text, arguments] : cases) {
        phone.arguments = text;
        const Array<String> found = ApplicationDevice::GetLaunchArguments();
        EXPECT_EQ(std::vector<String>(found.begin(), found.end()), arguments) << text;
    }
}

class Application : public IApplication {
    void OnUpdate() override {}
    void OnDraw() override {}
};

class PermissionTest : public testing::Test {
protected:
    void SetUp() override {
        // With this switch on, the messages appear as dialog forms in the manager, where
        // TakeDialog finds them.
        common::cfg::Config::GUI_DIALOG = true;
        application_.Callbacks().OnFocus(true);
        forms_.Push(New<form::FormBase>(1));
        Step();
    }
    void TearDown() override {
        common::cfg::Config::GUI_DIALOG = false;
        // The stored entry would outlast the fixture and could make the next test see a right that
        // was already requested.
        io::PlayerPrefs::DeleteKey(u"REQUEST_WRITE_EXTERNAL_STORAGE");
    }

    void Request(const String& message, bool reboot) {
        application_.RequestPermission(kRight, message, reboot, [this](bool granted) {
            // Answers are appended, so the text shows their number and order as well as their
            // content.
            answers_ += granted ? "yes " : "no ";
            return true;
        });
    }
    void Step() {
        forms_.Execute();
        forms_.OnDraw();
    }
    // The message of the dialog that is open, which the player then closes.
    String TakeDialog() {
        // The first step lets a newly opened dialog reach the top, and the one after Decide
        // carries out the closing. The reference keeps the dialog alive, so its message can still
        // be read afterwards.
        Step();
        const auto dialog = As<form::DialogForm>(forms_.GetTopForm());
        if (!dialog) return nullptr;
        dialog->Decide();
        Step();
        return dialog->GetMessage();
    }

    static constexpr auto kRight = ApplicationDevice::Permissions::WRITE_EXTERNAL_STORAGE;
    const String kName = ApplicationDevice::GetPermissionName(kRight);
    Phone phone_;
    Application application_;
    form::FormManagerBase forms_;
    std::string answers_;
};

TEST_F(PermissionTest, AGrantedRightAsksNobody) {
    phone_.granted = true;
    Request(u"May I?", true);
    // The answer arrives within the request itself, before any step of the forms.
    EXPECT_EQ(answers_, "yes ");
    EXPECT_EQ(phone_.asked, "");
    EXPECT_EQ(TakeDialog(), nullptr);
}

TEST_F(PermissionTest, TheProgramEndsAfterARightThatNeedsANewStart) {
    Request(u"May I?", true);
    EXPECT_EQ(phone_.asked, "");  // first comes the reason
    EXPECT_EQ(TakeDialog(), u"May I?");
    // Closing the dialog is what triggers the system's question. The callback has to wait for the
    // system's reply.
    EXPECT_EQ(phone_.asked, kName.ToUtf8());
    EXPECT_EQ(answers_, "");

    // A reply about a different right must not settle this request.
    application_.OnPermit(u"another right");
    EXPECT_EQ(answers_, "");
    application_.OnPermit(kName);
    EXPECT_EQ(answers_, "yes ");
    // The new start was asked for with the reboot argument. Once this message is closed, the forms
    // are taken down until none is left.
    EXPECT_EQ(TakeDialog(), u"アプリを再起動してください。");
    Step();
    EXPECT_EQ(forms_.GetFormsNum(), 0);
}

TEST_F(PermissionTest, ARefusalForGoodIsNotAskedAgain) {
    phone_.refusedForGood = true;  // the system says so even before the first question
    // Without a message there is no dialog first, and the system is asked at once.
    Request(nullptr, false);
    EXPECT_EQ(phone_.asked, kName.ToUtf8());
    application_.OnNotPermit(kName);
    EXPECT_EQ(answers_, "no ");
    EXPECT_TRUE(TakeDialog().Contains(u"アプリ情報"));

    phone_.asked = "";
    Request(u"Please!", false);
    // The second refusal is answered immediately, without a question to the system. The message is
    // still shown, and closing it leads to the settings, where the player can grant the right.
    EXPECT_EQ(answers_, "no no ");
    EXPECT_EQ(phone_.asked, "");
    EXPECT_EQ(TakeDialog(), u"Please!");
    EXPECT_EQ(phone_.asked, "settings");
}

}  // namespace
}  // namespace tarnwick::velto::teskel::ui
