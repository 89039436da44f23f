// What the library itself draws over or in place of forms, on a recording device.
#include <gmock/gmock.h>

#include "base/java/lang/JThread.h"
#include "base/teskel/util/diagnostics/Profiler.h"
#include "host/Clock.h"
#include "host/drawing/Screen.h"
#include "host/recording/RecordingDrawing.h"
#include "tests/base/teskel/form/FormStackFixture.h"
#include "tests/base/teskel/surface/TestScreen.h"

namespace tarnwick::velto::teskel::form {
namespace {

using host::DrawCall;
using testing::ElementsAre;
using util::Profiler;

class FormOverlayTest : public FormStackTest {
protected:
    FormOverlayTest() {
        host::Clock::StartFrameTime();
        host::Screen::SetSize(240, 400);
        surface::SurfaceManagerBase::currentSurface_ = &screen.Add(0, 0, 240, 400);
        manager.Push(Form('A'));
    }
    ~FormOverlayTest() override {
        // The pointer is global and leads into the member screen, so it must be cleared before
        // that member is destroyed.
        surface::SurfaceManagerBase::currentSurface_ = nullptr;
        Profiler::SetEnabled(false);
        Profiler::SetVisible(false);
    }
    // Taking the calls also empties the recording, so a second call lists just the labels drawn
    // since the first.
    std::vector<std::string> Texts() {
        std::vector<std::string> texts;
        for (const DrawCall& call : drawing.Take())
            if (call.kind == DrawCall::Kind::Label) texts.push_back(String(call.text).ToUtf8());
        return texts;
    }
    host::RecordingDrawing drawing;
    surface::TestScreen screen;
};

TEST_F(FormOverlayTest, TheProfilerListsWhatFormsTook) {
    Form('A')->onUpdate = [] {
        // The sample ends with this object, on leaving the hook. It lies inside the sample of
        // FormBase.Update, so both rows show the same 2 ms and Routes is indented below.
        const Profiler::Controller sample(Profiler::BeginSample(u"Routes"));
        java::lang::JThread::Sleep(2);
        return true;
    };
    Frame();
    EXPECT_THAT(Texts(), ElementsAre());
    Profiler::ChangePattern();
    // Two frames are measured, yet the rows read (1) and 2.00 ms: the figures stand for one frame,
    // not for the sum.
    for (int32_t i = 0; i < 2; i++) {
        Profiler::FrameUpdate();
        Frame();
    }
    Profiler::FrameUpdate();
    Profiler::SecondUpdate();
    // Throws away the labels of the frames above, so that the list below comes from a single draw.
    Texts();
    manager.OnDraw();
    EXPECT_THAT(Texts(), ElementsAre("Normal", testing::EndsWith(" kb"), "FormBase.Update (1)", "  2.00 ms ",
                                     "　Routes (1)", "  2.00 ms "));
    EXPECT_TRUE(Profiler::Enabled());
    // The first change of pattern showed the list, the second marks its heading with [stop].
    Profiler::ChangePattern();
    manager.OnDraw();
    EXPECT_EQ(Texts().at(0), "Normal [stop]");
}

TEST_F(FormOverlayTest, TheLoadingScreen) {
    manager.DrawLoading(g, 255, ui::Graphics::BLACK, u"Loading");
    EXPECT_THAT(Texts(), ElementsAre("Loading"));
    // No real time is negative, so leaving -1 proves that the method was called. It draws nothing
    // here, and the empty recording shows that the label is left out too.
    int64_t elapsed = -1;
    manager.SetAsyncMethod([&](ui::Graphics&, int64_t millis) { elapsed = millis; });
    manager.DrawLoading(g, 255, ui::Graphics::BLACK, u"Loading");
    EXPECT_GE(elapsed, 0);
    EXPECT_TRUE(drawing.Take().empty());
}

}  // namespace
}  // namespace tarnwick::velto::teskel::form
