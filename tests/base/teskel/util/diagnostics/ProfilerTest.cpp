/*
 * Checks the static Profiler with a clock that moves by exactly the time slept, so results can be
 * compared without tolerance. Frame plays one frame with a section nested in another, and the
 * tests read the finished lines after SecondUpdate. The profiler's state is shared by the tests,
 * so the fixture switches it off and hides it at the end.
 */
#include "base/teskel/util/diagnostics/Profiler.h"

#include <gtest/gtest.h>

#include "base/java/lang/JThread.h"
#include "host/Clock.h"

namespace tarnwick::velto::teskel::util {
namespace {

// In frame time a sleep lasts exactly as long as it should.
class ProfilerTest : public testing::Test {
protected:
    ProfilerTest() { host::Clock::StartFrameTime(); }
    ~ProfilerTest() override {
        Profiler::SetEnabled(false);
        Profiler::SetVisible(false);
    }
    static void Spend(int32_t millis) { java::lang::JThread::Sleep(millis); }
    // A frame of 4 ms: 2 in the outer section, 2 in one inside it.
    static void Frame() {
        Profiler::FrameUpdate();
        const Profiler::Controller outer(Profiler::BeginSample(u"outer"));
        Spend(2);
        // The controllers are destroyed in reverse order, so inner ends before outer. Outer
        // therefore spans 4 ms, of which 2 are its own.
        const Profiler::Controller inner(Profiler::BeginSample(u"inner"));
        Spend(2);
    }
    static String Names() {
        String names = u"";
        // Rank goes in front of the name, so "1inner" is a section one level down.
        for (const auto& line : Profiler::Logs())
            names = names + String::Of(line.Rank) + line.Name + u" ";
        return names;
    }
};

TEST_F(ProfilerTest, TimesOfNestedSections) {
    const struct {
        Profiler::Modes mode;
        const char16_t* names;
        // Normal counts inner sections too, 2 + 2 = 4. Unit and Flat count a section's own 2 ms,
        // and Flat also drops the nesting, so both ranks are 0.
        double outer;  // milliseconds a frame
    } cases[] = {
        {Profiler::Modes::Normal, u"0outer 1inner ", 4},
        {Profiler::Modes::Unit, u"0outer 1inner ", 2},
        {Profiler::Modes::Flat, u"0outer 0inner ", 2},
    };
    for (const auto& c : cases) {
        Profiler::SetMode(c.mode);
        Profiler::SetEnabled(true);
        for (int32_t i = 0; i < 5; i++)
            Frame();
        // Frame calls FrameUpdate at its start, so the fifth frame needs one more call to end it
        // before SecondUpdate.
        Profiler::FrameUpdate();
        Profiler::SecondUpdate();
        EXPECT_EQ(Names(), String(std::u16string_view(c.names)));
        EXPECT_DOUBLE_EQ(Profiler::GetSampleTime(u"outer"), c.outer);
        EXPECT_DOUBLE_EQ(Profiler::GetSampleTime(u"inner"), 2);
    }
}

TEST_F(ProfilerTest, NothingWhileOff) {
    EXPECT_FALSE(Profiler::BeginSample(u"off"));
    Profiler::SetEnabled(true);
    Profiler::EndSample();  // none is open
    Profiler::SecondUpdate();
    EXPECT_TRUE(Profiler::Logs().empty());
}

TEST_F(ProfilerTest, OneButtonForAllPatterns) {
    String seen = u"";
    for (int32_t press = 0; press < 7; press++) {
        Profiler::ChangePattern();
        seen = seen +
               (Profiler::Visible() ? String::Of(static_cast<int32_t>(Profiler::Mode())) : String(u"-")) +
               (Profiler::Enabled() ? String(u"r ") : String(u"s "));
    }
    // Each press gives the mode, or "-" when hidden, then r for running or s for stopped. Six
    // presses step through running and stopped in three modes, and the seventh hides the profiler.
    // The test relies on it being hidden at the start.
    EXPECT_EQ(seen, u"0r 0s 1r 1s 2r 2s -s ");
}

}  // namespace
}  // namespace tarnwick::velto::teskel::util
