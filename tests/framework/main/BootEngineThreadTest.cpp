/*
 * Runs the loading tasks of a boot engine inside the small game and checks their order, the
 * progress on the bar and what a failing task leads to. Each test puts its tasks into
 * SmallBoot::onInit before Start, because the boot form hands over its engine there. The tasks
 * then write their names into ran, and OnLoadComplete marks the end of the loading.
 */
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/util/diagnostics/VeltoException.h"
#include "tests/framework/main/SmallGame.h"

namespace tarnwick::velto::framework::main {
namespace {

using teskel::system::VeltoBase;
using testing::ElementsAre;

class BootEngineThreadTest : public SmallGameTest {
protected:
    // Ends the game while note, ran and completed still exist. SmallGameTest ends it as well, but
    // only after these members are gone.
    ~BootEngineThreadTest() override { End(); }

    const Engine::TaskMethod note = [this](const String& name) { ran.push_back(name); };
    std::vector<String> ran;
    int32_t completed = 0;
};

TEST_F(BootEngineThreadTest, TasksRunInTheirOrderBesideTheScreen) {
    host::Clock::Reset();
    // Atomic because a loading task reads it while the drawing raises it.
    std::atomic<int32_t> draws = 0;
    SmallBoot::onDraw = [&] { draws++; };
    SmallBoot::onInit = [&](Engine& engine) {
        // The last argument gives the order, and equal numbers keep the order of adding: c and d
        // both have 2 and run as c, d, after a with 0 and b with 1.
        engine.AddLoading(note, u"c", 2);
        engine.AddLoading(note, u"b", 1);
        engine.AddLoading(note, u"d", 2);
        engine.AddLoading(note, u"a", 0);
        // This task ends only after more than three draws, so the loading could never complete if
        // the tasks held up the screen.
        engine.AddLoading([&](const String&) { teskel::ui::UiThread::Wait([&] { return draws > 3; }, 1, 0); },
                          u"", 1);
        engine.OnLoadComplete = [&] { completed++; };
    };
    Start();
    Until([&] { return completed > 0; }, INT32_MAX);
    // A few more frames would show a second call of OnLoadComplete.
    Frames(5);
    EXPECT_EQ(completed, 1);
    EXPECT_EQ(ran, (std::vector<String>{u"a", u"b", u"c", u"d"}));
    EXPECT_EQ(engine().LoadingProgress(), 100);

    Start();
    EXPECT_TRUE(savedata::VfSaveManager::ExistsSystem());
    EXPECT_EQ(savedata::VfSystemData::Current()->Version, 123);
    End();  // in the middle of the loading
}

TEST_F(BootEngineThreadTest, OnlineTheServiceIsHalfOfTheBarAndTheFullBarStays) {
    std::vector<int32_t> bar;
    SmallBoot::onDraw = [&] {
        VeltoBase::SetOfflineMode(true);  // the tasks have their weights by now
        bar.push_back(engine().LoadingProgress());
    };
    SmallBoot::onInit = [&](Engine& engine) {
        VeltoBase::SetOfflineMode(false);
        engine.AddLoading(note, u"a", 0);
        engine.AddLoading(note, u"b", 0);
        engine.AddLoading(Engine::SystemLoadings::VeltoService, 1);  // it was there already
        engine.AfterLoadWait = 3;
        engine.OnLoadComplete = [&] { bar.push_back(-1); };
    };
    Start();
    Frames(6);
    // Tasks a and b share the first half, 25 each, and the service fills the other. AfterLoadWait
    // keeps the full bar for three more draws before the -1 of OnLoadComplete.
    EXPECT_THAT(bar, ElementsAre(25, 50, 100, 100, 100, 100, -1, 100));
}

TEST_F(BootEngineThreadTest, AFailedTaskIsShownAndEndsTheGame) {
    host::Clock::Reset();
    SmallBoot::onInit = [&](Engine& engine) {
        // The task throws its own name, so the text expected on the screen is the name given here.
        engine.AddLoading([](const String& name) { throw teskel::util::VeltoException(name); }, u"No fuel.",
                          0);
        engine.AddLoading(note, u"later", 0);
        engine.OnLoadComplete = [&] { completed++; };
    };
    Start();
    Until([] { return Message() == u"No fuel."; }, INT32_MAX);
    Frames(3);
    Cast<teskel::form::DialogForm>(forms().GetTopForm())->Decide();
    Until([&] { return !IsRunning(); });
    End();
    EXPECT_TRUE(ran.empty());
    EXPECT_EQ(completed, 0);
}

}  // namespace
}  // namespace tarnwick::velto::framework::main
