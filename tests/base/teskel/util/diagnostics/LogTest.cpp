/*
 * Checks the static Log, covering short error names, what gets printed, what a listener hears, the
 * stored entries and the draw-call counts, and also the texts of NotPermitException. The fixture
 * catches printed lines through the host's sink and is itself the listener, so a test compares two
 * plain lists. Printing is switched off before each test, and a test that wants output switches it
 * on.
 */
#include "base/teskel/util/diagnostics/Log.h"

#include <gmock/gmock.h>

#include "base/common/cfg/Config.h"
#include "base/teskel/util/diagnostics/VeltoException.h"
#include "host/Log.h"
#include "host/files/Files.h"
#include "tests/TemporaryFolder.h"

namespace tarnwick::velto::teskel::util {
namespace {

using Texts = std::vector<String>;

using common::cfg::Config;
using testing::ElementsAre;
using testing::IsEmpty;

class LogTest : public testing::Test, protected LogListener {
protected:
    void SetUp() override {
        host::SetLogSink([this](std::string_view line) { printed_.emplace_back(line); });
        Config::PRINT = false;
    }
    void TearDown() override {
        // The sink holds a pointer to this fixture and the listener may be this fixture too, so
        // both must be taken away before it is destroyed. PRINT is global as well and goes back to
        // true for other tests.
        host::SetLogSink({});
        Log::SetListener(nullptr);
        Config::PRINT = true;
    }
    void OnRecvLog(const String& text) override { received_.push_back(text); }

    std::vector<std::string> printed_;
    std::vector<String> received_;
};

TARNWICK_EXCEPTION(BrokenError, Exception);
TARNWICK_EXCEPTION(ErrorException, Exception);

TEST_F(LogTest, ShortNamesOfErrors) {
    EXPECT_EQ(Log::GetThrowableName(IOException()), u"IO");
    EXPECT_EQ(Log::GetThrowableName(BrokenError()), u"Broken");
    // Both endings are cut, Exception and then Error, so BrokenError gives Broken and this name
    // leaves nothing.
    EXPECT_EQ(Log::GetThrowableName(ErrorException()), u"");
    EXPECT_EQ(Log::GetThrowableName(VeltoException(u"shown")), u"Velto");
}

TEST_F(LogTest, PrintsOnlyWhenTold) {
    EXPECT_EQ(Log::Info(u"load"), u"load");
    EXPECT_EQ(Log::Info(nullptr), u"");
    EXPECT_EQ(Log::Info(u"load", IOException(u"gone")), u"IO:load");
    EXPECT_THAT(printed_, IsEmpty());
    // The returned text doesn't depend on PRINT, only the printing does. With an error, its own
    // text follows as a second line.
    Config::PRINT = true;
    Log::Info(u"load", IOException(u"gone"));
    EXPECT_THAT(printed_, ElementsAre("IO:load", "IOException: gone"));
}

TEST_F(LogTest, ListenerHearsErrorsAlways) {
    Log::SetListener(this);
    Log::Info(u"fine");
    Log::Error(u"bad");
    Log::Error(nullptr);
    Log::Error(IOException(u"gone"));
    // Info isn't passed on. Errors arrive although PRINT is false here, and a null text still
    // counts as a message.
    EXPECT_EQ(received_, Texts({u"bad", String(), u"IOException: gone"}));
}

TEST_F(LogTest, KeepsEntriesForTheNextRun) {
    const TemporaryFolder folder;
    host::Files::SetDataFolder(folder);
    Log::Write(u"a");
    Log::Write(u"b\n");
    // An entry gets a line break where it lacks one, so "b\n" doesn't get a second.
    EXPECT_EQ(Log::Read(), u"a\nb\n");
    Log::Delete();
    EXPECT_EQ(Log::Read(), u"");
}

TEST_F(LogTest, CountsDrawCallsByName) {
    Log::StartLogDrawCall();
    Log::AddLogDrawCall(String(), 1);
    Log::AddLogDrawCall(u"runway", 2);
    Log::AddLogDrawCall(u"runway", 3);
    Log::AddLogDrawCallOfImage(u"", 1);
    const Log::Material material{3000, u"Sprite", true, u"gate"};
    Log::AddLogDrawCall(&material, 1);
    // The calls for runway add up to 2 + 3 = 5. The material was added last and is still listed
    // first.
    EXPECT_THAT(Log::EndLogDrawCall(),
                ElementsAre(std::pair(String(u"3000 Sprite : gate"), 1), std::pair(String(u"runway"), 5),
                            std::pair(String(u"unknown"), 1)));
}

TEST(NotPermitExceptionTest, TellsThePlayerWhatToDo) {
    const auto inner = std::make_exception_ptr(IOException(u"denied"));
    const NotPermitException error(NotPermitException::PermissionType::Storage, u"denied/Read:save", inner);
    EXPECT_TRUE(error.DisplayMessage().EndsWith(u"ゲームを再起動してください。<br>denied/Read:save"));
    EXPECT_EQ(error.ToString(), u"IOException: denied");
}

}  // namespace
}  // namespace tarnwick::velto::teskel::util
