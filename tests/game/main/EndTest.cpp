// However the player leaves, his airport is as he left it when he comes back. Only after an error it is as it
// was last saved.
#include "base/teskel/ui/app/IApplication.h"
#include "host/Log.h"
#include "tests/game/PlayFixture.h"

namespace tarnwick::main {
namespace {

using velto::teskel::ui::IApplication;

class EndTest : public PlayFixture {
protected:
    void Leaves(const std::function<void()>& how, bool isSaved = true) {
        S::SetMoney(money_ + 1);
        if (isSaved) money_++;
        how();
        Boot();
        ui::AppData::LoadGame(kAutoSlot);
        EXPECT_EQ(S::Money(), money_);
        ShowPlayScreen();
    }

private:
    int64_t money_ = 7'000'000;
};

TEST_F(EndTest, TheAirportIsSavedFirstUnlessAnErrorEndsTheGame) {
    Leaves([this] { End(); });  // he closes the window, or a signal does
    Leaves([this] {
        Keys({"Escape", "Left", "Return"});
        EXPECT_FALSE(IsRunning());
    });
    host::SetLogSink([](std::string_view) {});
    const auto fail = [this] {
        IApplication::RunOnUpdate([] { throw IOException(u"a fault of the program"); });
        Frames(10);
        Keys({"Return"});
        EXPECT_FALSE(IsRunning());
    };
    Leaves(fail, false);
    errors_ = host::Errors::Count();
}

}  // namespace
}  // namespace tarnwick::main
