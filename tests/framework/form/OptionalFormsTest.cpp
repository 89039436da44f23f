// The library's forms that this game never opens, played on a real screen in both languages.
#include "base/teskel/form/DialogForm.h"
#include "base/teskel/form/optional/AccountDeleteForm.h"
#include "base/teskel/form/optional/CaptionSketch.h"
#include "base/teskel/form/optional/ControllerForm.h"
#include "base/teskel/form/optional/GraphicsFontForm.h"
#include "base/teskel/form/optional/ReviewForm.h"
#include "base/teskel/form/optional/SocialForm.h"
#include "base/teskel/form/optional/SplashForm.h"
#include "base/teskel/form/optional/TrophyManagementForm.h"
#include "base/teskel/io/AssetReader.h"
#include "base/teskel/io/RecordStore.h"
#include "base/teskel/system/social/Leaderboard.h"
#include "base/teskel/ui/app/ReviewManager.h"
#include "base/teskel/ui/image/Image.h"
#include "base/teskel/ui/input/SteamInputManager.h"
#include "base/teskel/util/social/Trophy.h"
#include "host/files/Preferences.h"
#include "tests/base/teskel/system/TestService.h"
#include "tests/base/teskel/ui/input/Player.h"
#include "tests/framework/ScreenFixture.h"

namespace tarnwick::velto::framework {
namespace {

using namespace teskel::form;
using teskel::io::PlayerPrefs;
using teskel::io::RecordStore;
using teskel::util::GraphicsFont;
using teskel::util::Language;
using teskel::util::Trophy;

// The parameter is the language. Buttons are found by their id and value, never by their text, so
// the same steps work in both.
class OptionalFormsTest : public ScreenFixture, public testing::WithParamInterface<int32_t> {
protected:
    static constexpr int32_t kButton = 2, kArrow = 18, kLock = 31;  // touch areas
    static constexpr int32_t kSelect = 0x20000, kSwitch = 0x50000;  // their values

    OptionalFormsTest() {
        Config::LANGUAGE = GetParam();
        teskel::util::Encrypter::LoadKey();
        teskel::io::AssetReader::SetSecurity(nullptr, true);
        Language::Init();
        // The language has to be chosen before its table of translations is loaded.
        Language::SetLanguagePack(GetParam() == Language::ENGLISH ? String(Language::VELTO_ENGLISH)
                                                                  : String(Language::VELTO_JAPANESE),
                                  nullptr, false);
        Language::LoadTranslateTable();
        // A Japanese text translates to itself in Japanese and must become another one in English,
        // which shows that the right table is in use.
        EXPECT_EQ(Language::LT(u"レビューする") == u"レビューする", Language::Japanese());
    }
    // Trophies and preferences outlive a form, and a test that follows must not find them.
    ~OptionalFormsTest() override {
        Trophy::Reset();
        teskel::io::AssetReader::SetSecurity(nullptr, false);
        host::Preferences::Main().DeleteAll();
    }

    // The frames after the push give the form time to open and lay out its buttons before a test
    // looks for them.
    template <class Form, class... Arguments>
    Ref<Form> Open(Arguments... arguments) {
        const auto form = New<Form>(arguments...);
        forms().Push(form);
        Frames(3);
        return form;
    }
    void Key(const std::string& name) {
        Play("key " + name);
        Frames(4);
    }
    // The area is looked up at the moment of the touch, so the button has to be on the screen by
    // then.
    void Touch(int32_t id, int32_t value) {
        Tap(AreaOf(view(), id, value));
        Frames(3);
    }
    bool AllClosed() const { return forms().GetTopForm().Get() == screen.Get(); }
    static bool Asks() { return static_cast<bool>(As<DialogForm>(forms().GetTopForm())); }
    // For answers that take an unknown number of frames. There is no limit, so the condition has
    // to include every way the wait can end.
    void Await(const std::function<bool()>& done) {
        while (!done())
            Frames();
        Frames(3);
    }

    teskel::system::TestService service;
};

TEST_P(OptionalFormsTest, AReviewFadesInOpensTheStoreAndThanks) {
    const teskel::ui::Browser browser;
    Config::URL_REVIEW = u"https://review.test/";
    // Open() isn't used here, because the fade has to be set back before the first frame is drawn.
    const auto form = New<ReviewForm>(view().GetGameWidth(), view().GetGameHeight());
    form->fadeFrame_ = 0;
    forms().Push(form);
    // During the fade a key must not count as an answer. The result is still none, and the touch
    // after FRAME_MAX frames is the first one that works.
    Key("Return");
    EXPECT_EQ(form->result_, ReviewForm::RESLUT_NONE);
    Frames(ReviewForm::FRAME_MAX);
    Touch(kButton, kSelect);
    EXPECT_THAT(browser.opened, testing::StartsWith("https://review.test/"));
    EXPECT_EQ(PlayerPrefs::GetInt(u"@REVIEW_MANAGER_STATE"), teskel::ui::ReviewManager::STATE_FINISH);
    // Any place will do to close the thanks, and only then is the form gone.
    Tap(3, 40);
    Frames(3);
    EXPECT_TRUE(AllClosed() && form->result_ == ReviewForm::RESLUT_REVIEW);

    const auto refused = Open<ReviewForm>(240, 240);
    Key("Escape");
    EXPECT_TRUE(AllClosed() && refused->result_ == ReviewForm::RESLUT_CANCEL);
    // The state is kept outside the form, so it is put back by hand.
    teskel::ui::ReviewManager::ChangeState(teskel::ui::ReviewManager::STATE_NONE, 0);
}

TEST_P(OptionalFormsTest, AnAccountIsDeletedOnlyAfterThreeYesAndTheServicesAnswer) {
    using Form = AccountDeleteForm;
    service.Init();
    // The login runs on a thread of its own while this one goes on drawing frames. It is joined
    // only when the service says that it has started.
    std::thread login([] { teskel::system::VeltoBase::GetInstance().Start(); });
    Await([] { return teskel::system::VeltoBase::GetInstance().IsStart(); });
    login.join();
    RecordStore::Setup();
    // One small record stands for the player's save. Whether it still exists tells if the deletion
    // took place.
    RecordStore::OpenRecordStore(0).WriteRecord(1, Bytes(4));
    const auto saved = [] { return RecordStore::OpenRecordStore(0).ExistRecord(1); };
    const auto form = Open<Form>(Form::TYPE_GAME_ACCOUNT, String(u"delete"));
    EXPECT_THAT(Form::MakePassword().ToUtf8(), testing::MatchesRegex("[0-9a-f]{16}"));
    Touch(kButton, kSelect);
    // On the second page Return goes back to the first, so nobody gets through by pressing the
    // same key again and again.
    Key("Return");
    EXPECT_EQ(form->GetPage(), Form::PAGE_0_SELECT);

    Touch(kButton, kSelect);
    // Each touch turns a lock over. Lock 0 is opened, closed and opened again, so all four are
    // open only after the sixth touch. Before each touch the button to go on must be absent.
    for (const int32_t lock : {0, 1, 2, 0, 3, 0}) {
        EXPECT_FALSE(view().GetComponent(kButton, kSelect));
        Touch(kLock, kSwitch + lock);
    }
    Touch(kButton, kSelect);
    // A refusal has to end in a question, with the save untouched. The data may go only after the
    // service has agreed.
    service.SetAnswer("user_operation", service.Refusal(1));
    Touch(kButton, kSelect);
    Await([&] { return Asks() || form->GetPage() != Form::PAGE_3_DELETE; });
    EXPECT_TRUE(Asks() && saved());

    service.SetAnswer("user_operation", service.Ok("1"));
    // Return in the dialog tries again, and this time the answer is a yes.
    Key("Return");
    Await([&] { return Asks() || form->GetPage() != Form::PAGE_3_DELETE; });
    EXPECT_TRUE(form->GetPage() == Form::PAGE_4_EXIT && !saved());
    Key("Return");
    EXPECT_EQ(form->result_, Form::RESLUT_DELETE);
    // After the deletion not even the screen below is left.
    EXPECT_EQ(forms().GetFormsNum(), 0);
}

TEST_P(OptionalFormsTest, TheSocialMenuAsksForASignInAndItsWaitCanBeCancelled) {
    teskel::system::social::Leaderboard::SetData({u"0\tpopularity", u"1\tprofit"});
    const auto form = Open<SocialForm>();
    Key("Down");
    Key("Right");
    // Nobody is signed in, so sending a score leads to a question instead.
    Touch(kButton, kSelect + SocialForm::MENU_SEND_SCORE);
    EXPECT_TRUE(Asks());
    Key("Return");
    // The state is set directly, which gives a wait that no answer will end. Escape has to lead
    // back to the menu and only the next Escape out of it.
    form->SetState(SocialForm::STATE_LEADERBOARD_RECV);
    Frames(3);
    Key("Escape");
    EXPECT_EQ(form->ToString(), u"SocialForm:0");
    Key("Escape");
    EXPECT_TRUE(AllClosed());
    // The number itself is shown at the end of the text for a result below zero.
    EXPECT_TRUE(SocialForm::DescribeRanking(-2).EndsWith(u"\n\n(-2)"));
    // The boards are shared by all tests and are emptied again.
    teskel::system::social::Leaderboard::SetData({});
}

TEST_P(OptionalFormsTest, TrophiesStandInColumnsAndTheThanksCanBeReset) {
    using teskel::ui::SteamInputManager;
    // Twenty entries are more than one column holds. Number 14 is still at the left edge, and
    // number 15 is level with number 0, so a column has fifteen.
    Trophy::StartAchievementSystem(std::vector<String>(20, u"ACH_AIRPORT"));
    PlayerPrefs::SetInt(SteamInputManager::PREF_STEAM_REVIEW, 1);
    const auto form = Open<TrophyManagementForm>();
    EXPECT_EQ(AreaOf(view(), kButton, kSelect + 14).X, 0);
    EXPECT_EQ(AreaOf(view(), kButton, kSelect + 15).Y, AreaOf(view(), kButton, kSelect).Y);
    // Up from the first entry goes round to the end of the list, where all trophies are reset.
    Key("Up");
    Key("Return");
    EXPECT_EQ(form->GetLog(), u"全ての実績をリセットしました");
    // The trophies have the values 0 to 19, so 22 is one of the entries behind them. It removes
    // the note about the thanks.
    Touch(kButton, kSelect + 22);
    EXPECT_FALSE(PlayerPrefs::HasKey(SteamInputManager::PREF_STEAM_REVIEW));
}

TEST_P(OptionalFormsTest, TheSplashInsistsOnAnAnswerAndHandsOver) {
    const auto form = Open<SplashForm>();
    const auto next = New<PlayedForm>();
    form->nextForm_ = next;
    form->SetState(SplashForm::STATE_AUTOSAVE);
    Frames(2);
    form->SetState(SplashForm::STATE_RESTART);
    Frames(3);
    // Escape is no answer here, and the form stays in its state. Return leads on to a dialog, and
    // the Return after that to the next form.
    Key("Escape");
    EXPECT_EQ(form->ToString(), u"SplashForm:10");
    Key("Return");
    EXPECT_TRUE(Asks() && form->ToString() == u"SplashForm:6");
    Key("Return");
    Frames(3);
    // The next form takes the place of all others, the first screen included.
    EXPECT_TRUE(forms().GetFormsNum() == 1 && forms().GetTopForm().Get() == next.Get());

    Open<SplashForm>();
    // Left alone, the splash is still there after 3 + 50 frames and has gone by itself after 12
    // more. This one has no next form, so the one below shows again.
    Frames(50);
    EXPECT_EQ(forms().GetFormsNum(), 2);
    Frames(12);
    EXPECT_EQ(forms().GetFormsNum(), 1);
}

TEST_P(OptionalFormsTest, TheCursorsHelpComesOnceAndGoesWithItsMode) {
    canvas().ChangeControllerType();
    ASSERT_TRUE(canvas().IsScreenCursor());
    ControllerForm::Start();
    // The second call finds the help already open and must not add another, so there are two forms
    // with the screen.
    ControllerForm::Start();
    Frames(3);
    EXPECT_EQ(forms().GetFormsNum(), 2);
    canvas().ChangeControllerType();
    Frames(3);
    EXPECT_TRUE(AllClosed());
    // The flag belongs to the class and would reach into the next test.
    ControllerForm::disp = false;
}

TEST_P(OptionalFormsTest, ACaptionIsPaintedAndStored) {
    Config::TESKEL_EDITOR = true;
    // Each of these colours has some green in it or neither red nor blue. That lets the loop below
    // recognise pure red and blue, with which a caption is first drawn, if any of it is left over.
    const auto look =
        New<GraphicsFont::Data>(u"probe", u"CLEAR！", 30, 2, u"41,255,122|182,255,128|248,255,231", u"-80,80",
                                u"0,0,0,128", u"20,40,120|255,255,255");
    GraphicsFont::Create(look, true);
    Frames(12);
    ASSERT_TRUE(look->image_);
    EXPECT_THAT(look->image_->GetHeight(), testing::AllOf(testing::Gt(30), testing::Lt(80)));
    for (const host::Color& pixel :
         look->image_->GetPixels(0, 0, look->image_->GetWidth(), look->image_->GetHeight()))
        ASSERT_FALSE(pixel.a > 0 && pixel.g == 0 && pixel.r + pixel.b > 0.5f) << "a key colour is left";
    // Besides the picture a hash is stored.
    const std::string stem =
        host::Files::DataFolder() + "/Assets/Resources/Data/" + GraphicsFont::GetFolder().ToUtf8() + "/probe";
    EXPECT_TRUE(host::Files::Exists(stem + ".png.bytes") && host::Files::Exists(stem + "_hash.txt"));
    EXPECT_TRUE(Asks());
    GraphicsFont::Clear();
}

INSTANTIATE_TEST_SUITE_P(, OptionalFormsTest, testing::Values(Language::JAPANESE, Language::ENGLISH));

TEST(CaptionSketchTest, StairsAreSmoothedAndThreeColoursShareTheRows) {
    constexpr host::Color kRed{1, 0, 0, 1}, kBlue{0, 0, 1, 1};
    const std::vector stairs{kRed, kBlue, kRed, kBlue, kRed, kBlue, kRed};
    std::vector line = stairs;
    // The unchanged copy is passed along with the line that gets changed. In red, pixel 2 and its
    // blue neighbours give (0 + 1 + 0) / 3, while the blue pixel 1 stays as it is.
    CaptionSketch::AntiAliasing(line, stairs);
    EXPECT_EQ(line[1].r, 0);
    EXPECT_NEAR(line[2].r, 1.0f / 3, 0.001f);

    // A bar one pixel wide and 21 high, so each index below is a row.
    CaptionSketch bar(1, std::vector(21, kRed));
    bar.CutToLetters(10);
    GraphicsFont::Data look;
    look.FontColors = {{0, 0, 0, 1}, {0, 1, 0, 1}, {1, 1, 0, 1}};
    look.ShadowColor = kBlue;
    bar.Convert(look);
    ASSERT_EQ(bar.Pixels().size(), 23u);
    // Three colours make two gradients, over 10 and 11 rows. Row 5 is halfway from black to green,
    // 5 / 10. Row 20 is ten rows into the way from green to yellow, so its red is 10 / 11.
    EXPECT_NEAR(bar.Pixels()[5].g, 0.5f, 0.001f);
    EXPECT_NEAR(bar.Pixels()[20].r, 10.0f / 11, 0.001f);
    // The picture has grown by two rows, and the last one shows the shadow alone.
    EXPECT_EQ(bar.Pixels()[22].b, 1);
}

}  // namespace
}  // namespace tarnwick::velto::framework
