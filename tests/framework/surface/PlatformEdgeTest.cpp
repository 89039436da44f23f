// What lies around the game on other platforms and for developers: advertisements, pictures of the screen,
// the storefront's background, and the keys and switches of debug builds.
#include <thread>

#include "base/teskel/ad/AdMobView.h"
#include "base/teskel/ad/InterstitialAd.h"
#include "base/teskel/form/ScreenCapture.h"
#include "base/teskel/ui/app/SplashScreen.h"
#include "base/teskel/ui/image/Image.h"
#include "base/teskel/util/social/SNSShareUtil.h"
#include "base/teskel/util/text/Language.h"
#include "framework/surface/VfGameBanner.h"
#include "host/files/Preferences.h"
#include "host/recording/RecordingDevice.h"
#include "tests/TemporaryFolder.h"
#include "tests/framework/ScreenFixture.h"

namespace tarnwick::velto::framework::surface {
namespace {

using teskel::ad::InterstitialAd;
using teskel::form::ScreenCapture;
using teskel::ui::IApplication;
using teskel::ui::Image;
using teskel::util::Language;
using testing::HasSubstr;
using testing::Not;

class PlatformEdgeTest : public ScreenFixture {
protected:
    // The screen is painted green, well beyond its edges, so that a pixel of another colour shows
    // that something else was drawn there or that the picture reaches further than the view.
    PlatformEdgeTest() {
        host::Files::SetDataFolder(data / "Android/data");
        screen->onDraw = [](Graphics& g) { g.FillRect(0, 0, 999, 999, Graphics::GREEN); };
    }

    // SaveShot merely asks for the picture. The frame after it writes the file, so Frames must
    // come before the read.
    Ref<Image> Shot() {
        host::FrameLoop::SaveShot(data / "shot.png");
        Frames();
        return Image::Load(Bytes::Of(*host::Files::Read(data / "shot.png")));
    }
    static int32_t PixelOf(const Ref<Image>& image, int32_t x, int32_t y) {
        return image->GetARGBPixel(x, y);
    }

    const TemporaryFolder data;
    // Notes the calls made to the device, answers them from a table and hands the notes over with
    // Take, which also empties them.
    host::RecordingDevice phone;
};

TEST_F(PlatformEdgeTest, TheBannerTakesItsStripStartsLateAndGoesWithItsSwitch) {
    constexpr int32_t kHeight = 80;
    bool started = false, loaded = false;
    // The answers refer to the local flags, so the test decides when the advertisement counts as
    // loaded and sees when it was started.
    phone.answers = {{"createAdMobView", [&] { return phone.NewObject(); }},
                     {"start", [&] { return started = true; }},
                     {"isStart", [&] { return started; }},
                     {"isLoad", [&] { return loaded; }}};
    const VfGameBanner& strip = *VfGameBanner::GetInstance();
    Config::ADMOB_ENABLE = true;
    Config::AD_UNIT_ID = u"unit";
    Config::AD_LOCATION = 1;
    Frames(2);
    EXPECT_THAT(phone.Take(), HasSubstr("createAdMobView(0, unit, 0, 1)"));
    // Location 1 puts the strip at the bottom: it begins at 854 - 80 = 774, and the pad loses
    // those 80 rows.
    EXPECT_EQ(Rect(strip.x_, strip.y_, strip.width_, strip.height_), Rect(0, 854 - kHeight, 480, kHeight));
    EXPECT_EQ(pad().height_, 854 - kHeight);
    EXPECT_TRUE(strip.Visible() && !started);

    // Location 0 moves the strip to the top, pushing view and pad down. The ten seconds let the
    // delayed start happen, and once the advertisement is loaded, the strip itself no longer
    // shows.
    Config::AD_LOCATION = 0;
    host::Clock::AddSleep(10 * host::Clock::kTicksPerSecond);
    Frames(2);
    loaded = true;
    EXPECT_TRUE(started && !strip.Visible());
    EXPECT_TRUE(strip.y_ == 0 && view().y_ >= kHeight && pad().y_ == kHeight);

    // A new height can't be given to the existing advertisement, so it is removed and made anew.
    phone.params["ADMOB_SCREEN_HEIGHT"] = "600";
    Frames(2);
    EXPECT_THAT(phone.Take(), HasSubstr("removeAdMobView() createAdMobView("));
    // Switching it off must also give the pad its full height back.
    Config::ADMOB_ENABLE = false;
    Frames(2);
    EXPECT_THAT(phone.Take(), HasSubstr("removeAdMobView()"));
    EXPECT_TRUE(!teskel::ad::AdMobView::GetAdMobView() && pad().height_ == 854);
}

TEST_F(PlatformEdgeTest, AnInterstitialIsMarkedWhileItLoadsAndCountsDown) {
    int32_t state = InterstitialAd::kLoad;
    bool asked = false;
    // Being asked for the state shows that loading has begun, which is what the main thread waits
    // for.
    const auto tellState = [&] {
        asked = true;
        return state;
    };
    phone.answers = {{"startInterstitialAd", [&] { return phone.NewObject(); }},
                     {"getState", tellState},
                     {"show", [&] { return state = InterstitialAd::kClose; }}};
    // Written by the worker and read by the main thread, hence atomic.
    std::atomic<bool> over = false;
    // Load and Show wait for calls that the main thread has to serve, so on this thread they would
    // block the test.
    std::thread worker([&] {
        InterstitialAd advert;
        advert.SetAdUnitId(u"unit");
        if (advert.Load()) advert.Show();
        over = true;
    });
    const auto serveUntil = [](const auto& done) {  // while the clock stands still
        while (!done())
            IApplication::ExecuteUIMethods();
    };
    // A row has 480 pixels. Fewer than 400 green ones mean that something is drawn across it.
    const auto isMarked = [&](int32_t y) {
        const Ref<Image> shot = Shot();
        return std::ranges::count(shot->GetARGBPixels(0, y, 480, 1), Graphics::GREEN) < 400;
    };
    // A row close to the lower end of the view, where the countdown shows, while the loading mark
    // shows in the middle at 427.
    const int32_t corner = view().y_ + view().height_ - 14;
    serveUntil([&] { return asked; });
    EXPECT_TRUE(isMarked(427) && !isMarked(corner));

    state = InterstitialAd::kLoaded;
    const int64_t begin = host::Clock::UtcMillis();
    // The body can stay empty because isMarked takes a shot, and each shot runs a frame.
    while (!over && !isMarked(corner)) {
    }
    EXPECT_FALSE(over);
    while (!over)
        Frames();
    worker.join();
    // The frames must have moved the clock on by at least the whole countdown before the
    // advertisement was over.
    EXPECT_GE(host::Clock::UtcMillis() - begin, InterstitialAd::COUNTDOWN_MILISECOND);
    EXPECT_TRUE(state == InterstitialAd::kClose && !isMarked(427) && !isMarked(corner));
}

TEST_F(PlatformEdgeTest, ACaptureHasTheSizesOfItsTable) {
    // The number goes into the file name with three digits: 7 becomes "_gm007".
    Config::PID = 7;
    // An entry is a size and the end of the file name. Without a size the picture gets that of the
    // view, less one row. At 100 by 400 it reaches below what the screen paints, so its lowest
    // part stays black.
    const struct {
        String entry;
        int32_t width, height, lowestColor;
    } cases[] = {
        {u" ,_view", 240, view().GetGameHeight() - 1, Graphics::GREEN},
        {u"100 : 400, _tall", 100, 400, Graphics::BLACK},
    };
    for (const auto& [entry, width, height, lowestColor] : cases) {
        std::vector<String> names;
        ScreenCapture::Capture(
            canvas().Surfaces().front(), {entry}, [&](const auto& saved) { names = saved; }, false, false);
        // A capture is spread over several frames, and the names arrive when it is done.
        Frames(25);
        ASSERT_EQ(names.size(), 1u);
        EXPECT_TRUE(names[0].EndsWith(u"_gm007" + entry.Split(u',')[1].Trim() + u".png"));
        const auto picture = Image::Load(Bytes::Of(phone.picture));
        EXPECT_EQ(std::pair(picture->GetWidth(), picture->GetHeight()), std::pair(width, height));
        EXPECT_EQ(PixelOf(picture, 50, height - 2), lowestColor);
    }
    // The capture leaves the forms paused, and what it stored meanwhile in the data folder must be
    // gone.
    EXPECT_TRUE(forms().IsPause() && ScreenCapture::IsCapturing());
    EXPECT_THAT(host::Files::ListTree(host::Files::DataFolder()),
                Not(testing::Contains(HasSubstr("screenshot"))));

    phone.Take();
    // A size that is no pair of numbers leads to a toast and nothing else, so no picture may be
    // saved.
    ScreenCapture::Capture(nullptr, {u"wide:high"}, nullptr, false, false);
    Frames(25);
    EXPECT_THAT(phone.Take(), testing::MatchesRegex("ShowToast\\([^)]*\\)"));
}

TEST_F(PlatformEdgeTest, AScreenshotIsSharedOnceItsFileIsThere) {
    bool captured = false;
    teskel::util::SNSShareUtil::ShareScreenshot2(u"look", nullptr, [&] { captured = true; });
    Frames(30);
    // The call holds the name of the file, which the test needs in order to write that file in the
    // device's place.
    const std::string told = phone.Take(), call = "SavePicture(";
    ASSERT_TRUE(captured && told.starts_with(call) && told.ends_with("_share_screenshot.png)")) << told;
    // The game goes on before the file exists; just the sharing still waits.
    EXPECT_FALSE(forms().IsPause() || ScreenCapture::IsCapturing());
    host::Files::Write(data / ("veltosoft/" + told.substr(call.size(), told.size() - call.size() - 1)),
                       phone.picture);
    Frames();
    // One frame after the file appears nothing has been sent yet. The intent follows within three
    // more.
    EXPECT_EQ(phone.Take(), "");
    Frames(3);
    EXPECT_EQ(phone.Take(), "Start(android.intent.action.SEND)");
}

TEST_F(PlatformEdgeTest, ThePadsKeyTakesTheStoresPictures) {
    Config::DEBUG = true;
    // The option key turns the pad's pages. It is looked up again for each page, as keys and their
    // places may change, and three pages at most are tried.
    for (int32_t page = 0; page < 3 && !pad().GetComponentId(Pad::ID_CAPTCHA); page++) {
        Frames(2);
        const auto key = pad().GetComponentId(Pad::ID_OPTION);
        ASSERT_TRUE(key);
        Tap({key->x, key->y, key->width, key->height});
    }
    const auto key = pad().GetComponentId(Pad::ID_CAPTCHA);
    ASSERT_TRUE(key);
    Tap({key->x, key->y, key->width, key->height});
    // The key must hide during the capture, or it would be in the pictures.
    EXPECT_TRUE(ScreenCapture::IsCapturing() && !pad().GetComponentId(Pad::ID_CAPTCHA));
}

TEST_F(PlatformEdgeTest, TheStorefrontHasAPatternBesideTheView) {
    // Without the green, the point shows what is painted there by itself, first plainly and then
    // for the storefront.
    screen->onDraw = nullptr;
    const int32_t plain = PixelOf(Shot(), 240, 300);
    Config::APPLI_TYPE = Config::APPLITYPE_STEAM;
    EXPECT_NE(PixelOf(Shot(), 240, 300), plain);
}

TEST_F(PlatformEdgeTest, TheSplashFadesInAndOut) {
    // Compares the middle with a corner, which differ while the splash is visible. The waits add
    // up: the checks happen 0, 900 and 2600 milliseconds after the start.
    const auto showsAfter = [&](int64_t millis) {
        host::Clock::AddSleep(millis * host::Clock::kTicksPerSecond / 1000);
        const Ref<Image> shot = Shot();
        return PixelOf(shot, 240, 427) != PixelOf(shot, 0, 0);
    };
    teskel::ui::SplashScreen::Start();
    EXPECT_FALSE(showsAfter(0));
    EXPECT_TRUE(showsAfter(900));
    EXPECT_FALSE(showsAfter(1700));
}

TEST_F(PlatformEdgeTest, QSwitchesTheTranslationInDebugBuildsOnly) {
    const bool before = Language::TranslateEnable();
    // The first press must change nothing. The next two switch over and back, which also leaves
    // the setting as it was found.
    for (const auto& [debug, expected] : {std::pair(false, before), {true, !before}, {true, before}}) {
        Config::DEBUG = debug;
        Play("key q");
        Frames(4);
        EXPECT_EQ(Language::TranslateEnable(), expected);
    }
}

TEST_F(PlatformEdgeTest, ADevelopersSwitchesCountInTheEditorBuildOnly) {
    // "usual" is the value in the editor build with nothing stored, "shipped" the one outside the
    // editor build.
    const struct {
        bool (*isOn)();
        const char* key;
        bool shipped, usual;
    } switches[] = {{IApplication::IsPaintModeEnable, "DEVCMD_PAINTMODE", false, false},
                    {IApplication::IsMetaKeyEnable, "DEVCMD_METAKEY", true, true},
                    {IApplication::IsTimeSkipEnable, "DEVCMD_TIMESKIP", false, true}};
    for (const auto& [isOn, key, shipped, usual] : switches) {
        Config::TESKEL_EDITOR = true;
        EXPECT_EQ(isOn(), usual) << key;
        host::Preferences::Main().SetText(key, usual ? "off" : "on");
        EXPECT_EQ(isOn(), !usual) << key;
        // The stored text is still there, so this shows that it has no influence outside the
        // editor build.
        Config::TESKEL_EDITOR = false;
        EXPECT_EQ(isOn(), shipped) << key;
    }
    // The preferences are shared by the whole program and would change the switches for later
    // tests.
    host::Preferences::Main().DeleteAll();
}

}  // namespace
}  // namespace tarnwick::velto::framework::surface
