// The game from its start to its title.
#include "game/main/Main.h"

#include "base/teskel/ui/image/Image.h"
#include "base/teskel/ui/sound/SoundPlayer.h"
#include "base/teskel/ui/text/TextFormat.h"
#include "base/teskel/ui/text/TextLayout.h"
#include "base/teskel/util/text/Language.h"
#include "game/R.h"
#include "game/S.h"
#include "game/cfg/MyConfig.h"
#include "game/data/flights/AirplaneData.h"
#include "game/form/SubForm.h"
#include "game/form/TitleForm.h"
#include "game/surface/GameView.h"
#include "game/ui/AppData.h"
#include "host/Errors.h"
#include "host/device/Device.h"
#include "host/drawing/PictureFile.h"
#include "tests/Allocations.h"
#include "tests/ApplicationFixture.h"

namespace tarnwick::main {
namespace {

using form::TitleForm;
using surface::GameView;
using velto::teskel::ui::Canvas;
using velto::teskel::ui::SoundBase;
using velto::teskel::ui::SoundPlayer;
using velto::teskel::util::Language;

class MainTest : public ApplicationFixture<Main> {
protected:
    // Runs after the test's body and fails it if the host has counted an error since errors_ was
    // set, even one that the test didn't notice. The base class is still alive here, so what its
    // own destructor reports isn't counted.
    ~MainTest() override { EXPECT_EQ(host::Errors::Count(), errors_); }

    int32_t BootToTitle() {
        Start();
        return 1 + Until(IsOnTop<TitleForm>);
    }
    static TitleForm& title() { return *ui::AppData::GetInstance().frmTitle_; }

    const int64_t errors_ = host::Errors::Count();
};

TEST_F(MainTest, TheBootLoadsAllThatPlayNeeds) {
    constexpr int32_t kTasks = 29, kFullBar = 10, kFlyOff = 15;
    // The sum is 54 and has to match exactly, so one more task or a longer ending of the boot
    // fails here until the constants follow.
    EXPECT_EQ(BootToTitle(), kTasks + kFullBar + kFlyOff);
    EXPECT_FALSE(R::Load::Resource());
    EXPECT_TRUE(velto::teskel::ui::TextLayout::GetPictograph(u"gold"));
    EXPECT_GT(resource::Resource::bodyHeadHeight_[0], 0);
    for (const data::AirplaneData& model : data::AirplaneData::data()) {
        EXPECT_TRUE(model.GetImage(model.COLOR_RED) && model.GetImage(model.COLOR_SPECIAL5)) << model.id_;
        EXPECT_TRUE(model.GetLampImage(model.COLOR_RED) || !model.Check(model.FLAG_COLOR)) << model.id_;
    }
    EXPECT_EQ(R::Sound::Title()->GetState(), SoundBase::PLAYING);

    // Another boot leaves the music alone.
    const Ref<SoundBase> music = R::Sound::Title();
    // The reference taken above keeps the first music alive, so the comparison after the second
    // boot can't be fooled by a new sound at an old address.
    velto::framework::VeltoEngine::GetInstance().Reboot();
    Until(IsOnTop<TitleForm>);
    EXPECT_EQ(R::Sound::Title(), music);
    EXPECT_EQ(S::System::TitleCount(), 2);
}

// The library knows these two by their names, and an error's report lists the forms by them.
TEST_F(MainTest, BootAndTitleTellTheirNames) {
    Start();
    EXPECT_EQ(forms().GetTopForm()->GetTypeName(), u"BootForm");
    Until(IsOnTop<TitleForm>);
    EXPECT_EQ(forms().GetTopForm()->GetTypeName(), u"TitleForm");
}

TEST_F(MainTest, AnIdleTitleKeepsNoMoreMemoryAsTimeGoesOn) {
    constexpr int64_t kTraffic = 64 << 10;  // more cars, more triangles
    BootToTitle();
    // The first 700 frames let the title settle. Growth is measured over the next 1500, where it
    // has to stay below 65,536 bytes.
    Frames(700);
    const int64_t before = BytesInUse();
    Frames(1500);
    EXPECT_LT(BytesInUse() - before, kTraffic);
}

TEST_F(MainTest, TheTitleAsksBeforeItQuits) {
    BootToTitle();
    Frames(70);
    Play("tap 420 770");
    EXPECT_TRUE(IsOnTop<form::SubForm>());
    Play("key Escape");
    EXPECT_TRUE(IsOnTop<TitleForm>());
    Play("key Escape");
    Play("key Return");
    // Return straight after Escape leaves the game running; the second try moves the choice with
    // Left first. This is an assertion because the keys that follow need a running game.
    ASSERT_TRUE(IsRunning()) << "two keys in a row are no answer";
    Play("key Escape");
    Play("key Left");
    Play("key Return");
    EXPECT_FALSE(IsRunning());
}

TEST_F(MainTest, AnotherLanguageHoldsFromTheNextStart) {
    BootToTitle();
    Frames(200);  // the button has gone again, and any touch brings it back
    // This tap may do no more than bring the button back: the title has to stay on top.
    Play("tap 240 500");
    EXPECT_TRUE(IsOnTop<TitleForm>());
    Frames(6);
    Play("tap 440 40");
    Play("key Down");
    Play("key Return");
    EXPECT_FALSE(Message().IsNull());
    Play("key Return");
    EXPECT_FALSE(IsRunning());
    // A second start within the test shows that the choice outlives the run in which it was made.
    Start();
    EXPECT_TRUE(Language::English());
}

TEST_F(MainTest, TouchValuesChangeTheSettings) {
    BootToTitle();
    SoundPlayer& sounds = SoundPlayer::GetInstance();
    title().SetTouchValue(GameView::VALUE_BGM_VOLUME | 7, 0);
    EXPECT_TRUE(sounds.IsMute(SoundPlayer::TYPE_BGM));
    EXPECT_EQ(title().GetTouchValue(GameView::VALUE_BGM_VOLUME, 0), 0);

    // Setting the level that is already in force is no change, so the sample stays silent; a new
    // level plays it.
    title().SetTouchValue(GameView::VALUE_SE_VOLUME, S::System::SeLevel());
    EXPECT_NE(R::Sound::Sample()->GetState(), SoundBase::PLAYING);
    title().SetTouchValue(GameView::VALUE_SE_VOLUME, 3);
    EXPECT_EQ(R::Sound::Sample()->GetState(), SoundBase::PLAYING);
    EXPECT_EQ(sounds.GetVolume(SoundPlayer::TYPE_SE), 153);

    EXPECT_EQ(title().GetTouchValue(GameView::VALUE_FOCUS, 0), 0);
    // The title gives 0 for a value it doesn't know, but with PRINT on it throws.
    Config::PRINT = true;
    EXPECT_THROW(title().GetTouchValue(GameView::VALUE_FOCUS, 0), ArgumentException);
}

TEST_F(MainTest, AButtonIsChosenUnderTheFingerAndPressedWhenItIsLifted) {
    // A form with two buttons that notes which one was chosen last and how often the select key
    // pulsed. The finger reaches it through the touch areas from Draw(), whose value, 1 or 2, ends
    // up in SetTouchValue().
    struct Screen : form::MyFormBase {
        Screen() : MyFormBase(FormStyles::Action) {}
        bool Update() override {
            presses += canvas_().CheckKeyPulse(Canvas::KEY_SELECT);
            return true;
        }
        void Draw(Graphics& g) override {
            GameView::AddTouch(&g, GameView::ID_BUTTON, 0, 100, 100, 40, Tv(GameView::VALUE_FOCUS, 1));
            GameView::AddTouch(&g, GameView::ID_BUILDTAB, 120, 100, 100, 40, Tv(GameView::VALUE_FOCUS, 2));
        }
        void SetTouchValue(int32_t, int32_t value) override { chosen = value; }
        int32_t chosen = 0, presses = 0;
    };
    BootToTitle();
    EXPECT_EQ(GameView::Instance().GetMouseWheelMode(), Canvas::kWheelSteps);
    const auto screen = New<Screen>();
    forms().Push(screen);
    Frames(12);
    EXPECT_EQ(GameView::Instance().GetMouseWheelMode(), 0);

    // Halved to the form's units, 100 240 is the point 50, 120 in the first area, which spans 0 to
    // 100 across and 100 to 140 down. The tap at 340 240 falls on 170, 120 in the second.
    Play("down 100 240");
    EXPECT_EQ(std::pair(screen->chosen, screen->presses), std::pair(1, 0));
    Play("up 100 240");
    Play("tap 340 240");
    EXPECT_EQ(std::pair(screen->chosen, screen->presses), std::pair(2, 1));
}

TEST_F(MainTest, AnEnglishTextGetsTheLargestLettersInWhichItFits) {
    struct Screen : form::MyFormBase {
        Screen() : MyFormBase(FormStyles::Action) {}
        void Draw(Graphics& g) override {
            const String text = u"Departures and arrivals";
            const int32_t width = g.StringWidth(LF(u"8"), text);
            // Fitting a text needs the Graphics to measure it, so LF() is tried inside Draw(). The
            // list is assigned anew on each call and so keeps its four entries, however many
            // frames are drawn.
            sizes = {LF(nullptr, g, text, width)->GetFont(), LF(u"7", g, text, width)->GetFont(),
                     LF(u"11,+3", g, text, 1)->GetFont(), ToInt(LF(u"11,+3", g, text, width)->GetX(10))};
        }
        std::vector<int32_t> sizes;
    };
    Start();
    ASSERT_TRUE(Language::SetLanguagePack(Language::VELTO_ENGLISH, nullptr, false));
    const auto screen = New<Screen>();
    forms().Push(screen);
    Frames(2);
    // The width is that of the text in size 8, so 8 fits when no size is named, and a named 7
    // isn't enlarged. Width 1 is too narrow and ends at size 2, and the shift +3 turns x 10 into
    // 13.
    EXPECT_THAT(screen->sizes, testing::ElementsAre(8, 7, 2, 13));
}

TEST_F(MainTest, ADeveloperCanHaveTheAtlasesMadeAndWritten) {
    using cfg::MyConfig;
    // Takes the place of the real desktop and notes the folder it was asked to show, so no window
    // opens.
    struct Desktop : host::Device {
        bool OpenFolder(const std::string& path) override {
            shown = path;
            return true;
        }
        std::string shown;
    } desktop;
    host::Device::Install(&desktop);
    MyConfig::LOAD_ATLAS = false;
    MyConfig::CREATE_ATLAS = true;
    const Finally restore([] { std::swap(MyConfig::LOAD_ATLAS, MyConfig::CREATE_ATLAS); });
    BootToTitle();
    EXPECT_TRUE(R::Com::Gauge()->GetImage(R::Com::Gauge()->GetSprite(0, 0).TexId)->GetAtlasRegion());
    const auto heightOf = [&](const std::string& name) {
        return host::ReadPicture(host::Files::Read(data_ / ("files/load_atlas/" + name)).value())
            .value()
            .height;
    };
    EXPECT_EQ(heightOf("schip_0.png"), heightOf("schip_3.png"));
    EXPECT_EQ(desktop.shown, data_ / "files/load_atlas");
    // The device was installed by its address, so it is taken out before desktop goes out of
    // scope.
    host::Device::Install(nullptr);
}

}  // namespace
}  // namespace tarnwick::main
