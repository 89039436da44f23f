// The main function of all test programs. Nothing that a test does to the machine reaches the next one or the
// player's own files, so tests pass in any order.
#include <gmock/gmock.h>

#include "host/Clock.h"
#include "host/Device.h"
#include "host/Files.h"
#include "host/Log.h"
#include "host/Preferences.h"
#include "host/Seed.h"
#include "host/Thread.h"
#include "tests/Paths.h"
#include "tests/TemporaryFolder.h"

std::string tarnwick::SourcePath(const std::string& inTree) {
    return TARNWICK_SOURCE "/" + inTree;
}

std::string tarnwick::ProgramPath(const std::string& name) {
    return TARNWICK_BUILD "/bin/" + name;
}

namespace tarnwick::host {
namespace {

class MachineAsBefore : public testing::EmptyTestEventListener {
    void OnTestEnd(const testing::TestInfo&) override {
        Clock::Reset();
        Seed::Reset();
        Files::SetDataFolder("");
        Assets::SetFolder("");
        Device::Install(nullptr);
        SetLogSink({});
    }
};

}  // namespace
}  // namespace tarnwick::host

int main(int count, char** arguments) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");  // a new process each: workers of other tests may run
    testing::InitGoogleMock(&count, arguments);
    const tarnwick::TemporaryFolder data;
    ::setenv("TARNWICK_DATA", data.Path().c_str(), 1);  // programs that the tests start keep to it too
    ::setenv("TARNWICK_CONTENT", TARNWICK_BUILD "/content", 1);
    ::setenv("TARNWICK_LANGUAGE", "ja-JP", 1);  // the same on every machine, and the language of the keys
    ::setenv("TARNWICK_ZONE", "Asia/Tokyo", 1);
    tarnwick::host::Preferences::Main();  // stays with the folder that holds now
    testing::UnitTest::GetInstance()->listeners().Append(new tarnwick::host::MachineAsBefore);
    const int result = RUN_ALL_TESTS();
    tarnwick::host::Thread::AbortAll();
    tarnwick::host::Thread::JoinAll();
    return result;
}
