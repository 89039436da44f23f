// What the game tells a phone and what it does with the answers. On a desktop only a part of this works.
#include <gmock/gmock.h>

#include <filesystem>

#include "base/java/native/PluginBase.h"
#include "base/teskel/ad/AdMobView.h"
#include "base/teskel/ad/InterstitialAd.h"
#include "base/teskel/analytics/AnalyticsTracker.h"
#include "base/teskel/io/PlayerPrefs.h"
#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/ui/app/WebBox.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/util/codec/SHA.h"
#include "base/teskel/util/social/SNSShareUtil.h"
#include "host/recording/RecordingDevice.h"
#include "tests/base/teskel/system/TestService.h"

namespace tarnwick::velto::teskel::native {
namespace {

using analytics::AnalyticsTracker;
using common::cfg::Config;
using host::Files;
using host::RecordingDevice;
using java::native::PluginBase;
using testing::ElementsAre;
using testing::MatchesRegex;
using ui::WebBox;
using ui::WebBoxFlags;
using Plugin = VeltoPlugin;

class PhoneServicesTest : public testing::Test {
protected:
    PhoneServicesTest() { Config::TESKEL_EDITOR = false; }
    ~PhoneServicesTest() override {
        // This field and the tracker's state are static and would reach into the next test. The
        // body runs before the members are destroyed, so the service still stands while the key is
        // deleted.
        ui::Canvas::lastOpenBrowserFrame_ = -1;
        AnalyticsTracker::Reset();
        io::PlayerPrefs::DeleteKey(AnalyticsTracker::ANALYTICS_KEY);
    }

    static String InData(const std::string& name) {
        return String::FromUtf8(Files::DataFolder() + "/" + name);
    }
    // Lays the rows end to end, each in a block of its own, which is the form in which the
    // recording phone hands them out. An empty text makes an empty row.
    static host::Bytes Rows(std::initializer_list<std::string> rows) {
        std::string all;
        for (const std::string& row : rows)
            all += system::ServiceServer::Block(row);
        return {all.begin(), all.end()};
    }
    static std::string Packed(const Plugin::Row& row) {
        return system::ServiceServer::Text(Plugin::PackRecords(row));
    }

    system::TestService service;  // with a data folder, and it puts the settings back
};

TEST_F(PhoneServicesTest, APhoneShowsItsOwnWindowsWhereTheGameDrawsNone) {
    // With these off the game draws no windows of its own, and the calls go to the phone.
    Config::GUI_DIALOG = Config::GUI_INPUTPANEL = Config::FORM_LANGUAGESELECT = false;
    RecordingDevice phone;
    phone.chosenButton = 4;
    phone.entered = "Wren";
    EXPECT_EQ(Plugin::ShowDialog(3, u"確認", u"Quit?", nullptr), 4);
    EXPECT_EQ(Plugin::ImeOnBlock(u"Elm", 1, 2), u"Wren");
    EXPECT_EQ(Plugin::ShowFepPanel(u"Name", u"Elm", 0, u"OK", u"No", 8)[1], u"Wren");
    Plugin::StartFepPanel(u"Name", u"Elm", 0, u"OK", u"No", 8);
    // The recording phone answers at once, so a panel that has been started is already finished
    // and its result can be fetched.
    EXPECT_TRUE(Plugin::IsFepPanelFinish() && Plugin::IsLanguagePanelFinish());
    EXPECT_EQ(Plugin::GetFepPanelResult()[0], u"Wren");
    EXPECT_EQ(Plugin::GetLanguagePanelResult()[1], u"en");
    // The record keeps the order of the calls. The blocking and the started panel both arrive as
    // the same TextPanel call.
    EXPECT_EQ(phone.Take(),
              "ShowDialog(3, 確認, Quit?, null) EnterText(Elm, 1, 2) TextPanel(Name, Elm, 0, OK, No, 8) "
              "TextPanel(Name, Elm, 0, OK, No, 8)");
}

TEST_F(PhoneServicesTest, InTheEditorADevelopersProgramShowsThem) {
    // A device that is no phone but names a program to show the windows, here a shell script in
    // the data folder.
    struct : host::Device {
        std::string WebPreview() override { return Files::DataFolder() + "/dialogs"; }
    } desktop;
    host::Device::Install(&desktop);
    Config::TESKEL_EDITOR = true;
    Config::GUI_DIALOG = Config::GUI_INPUTPANEL = false;
    // The script answers as the developer's program would. For the dialog it prints a zero byte
    // unless it gets exactly five arguments, which forces a second call without the buttons. For
    // the input it prints two parts with a space between them, the first in percent code and the
    // second a lone zero byte.
    const std::string script = R"(#!/bin/sh
case "$2 $3" in
"dialog 3") test $# = 5 && printf '"4"' || printf '\0' ;;
"input Name") printf '%%E3%%81%%82+%%20 \0' ;;
esac
)";
    Files::Write(desktop.WebPreview(), host::Bytes(script.begin(), script.end()));
    // A file just written cannot be started until it has the right to run.
    std::filesystem::permissions(desktop.WebPreview(), std::filesystem::perms::owner_all);

    EXPECT_EQ(Plugin::ShowDialog(3, u"確認", u"Two words", u"a,b"), 4) << "asked again without its buttons";
    const Array<String> entry = Plugin::ShowFepPanel(u"Name", u"", 0, u"OK", u"No", 8);
    // Percent codes are decoded but a plus sign stays a plus: %E3%81%82+%20 gives あ, + and a
    // space. The lone zero byte stands for null.
    EXPECT_EQ(entry[0], u"あ+ ");
    EXPECT_TRUE(entry[1].IsNull());
    // The script has no answer for this request, and the text comes back as it was given.
    EXPECT_EQ(Plugin::ImeOnBlock(u"Elm", 0, 0), u"Elm");
}

TEST_F(PhoneServicesTest, CommandsReachThePhoneAndDoNothingOnADesktop) {
    const Plugin::Row one{{u"a", 1}};
    // Each command is paired with what the phone should record. A row travels as bytes, shown in
    // hex: the length of the key in four bytes, the key (61 is a), then 00 and four bytes for an
    // int, or only 03 for null. ExistsSQL takes the column from the condition, so userid=5 selects
    // userid. The advert position is stored as text, and 31 is the digit 1.
    const std::pair<std::function<void()>, std::string> cases[] = {
        {[&] { Plugin::InsertSQL(u"t", one); }, "InsertRow(t, 00000001610000000001)"},
        {[&] {
             Plugin::UpdateSQL(u"t", {{u"b", nullptr}}, u"id=?", {u"5"});
         },
         "UpdateRows(t, 000000016203, id=?, 5)"},
        {[] { Plugin::DeleteSQL(u"t", nullptr, {}); }, "DeleteRows(t, null, )"},
        {[] { Plugin::ExistsSQL(u"t", u"userid=5"); }, "SelectRows(t, userid, userid=5)"},
        {[] { Plugin::ExistsSQL(u"t", nullptr); }, "SelectRows(t, null, null)"},
        {[] { Plugin::CloseVeltoClub(); }, "CloseCompanion()"},
        {[] { Plugin::ClearNotifications(false, true); }, "CancelNotifications(0, 1)"},
        {[] { Plugin::ClearNotifications(false, false); }, ""},
        {[] { Plugin::SetGCMRegistrationId(u"abc"); }, "SetPushToken(abc)"},
        {[] { Plugin::LaunchSetting(); }, "ShowSettings()"},
        {[] {
             // Values are put in quotes, and a quote inside a value gets a backslash.
             Plugin::SetResult(-1, {{u"a", u"say \"b\""}, {u"c", u"d"}});
         },
         R"(SetResult(-1, a = "say \"b\""  , c = "d" ))"},
        {[] { Plugin::LaunchApplication(u"x.y", u"go", false); }, "Launch(x.y, go)"},
        {[] { ad::AdMobView::SetAdmobPosition(1); }, "PutPreference(ADMOB_POSITION, 31)"},
    };
    for (const auto& [command, told] : cases) {
        // The first run has no phone and must pass without an exception. The second has a new one,
        // so its record holds this one command only.
        command();
        RecordingDevice phone;
        command();
        EXPECT_EQ(phone.Take(), told);
    }
}

TEST_F(PhoneServicesTest, ADesktopHasNoneOfIt) {
    EXPECT_FALSE(Plugin::HasIntent() || Plugin::GetIntentExtras() || Plugin::IsInstalledVeltoClub() ||
                 Plugin::SelectSQL(u"t", nullptr, nullptr) || Plugin::SaveToSd(u"png", Bytes(1)) ||
                 Plugin::LaunchApplication(u"x.y", u"", true) || WebBox::Create(nullptr, WebBoxFlags::Old));
    EXPECT_TRUE(Plugin::GetIntentAction().IsNull() && Plugin::GetCloudData().IsNull());
    EXPECT_EQ(Plugin::GetNotificationDataDirect().Length(), 0);
    // Failure has the shape of a normal answer: a code, a text and null in third place. Callers
    // can read all three without a phone.
    EXPECT_THAT(Plugin::LaunchBonusFlow(u"", 1).Span(), ElementsAre(String(u"-2"), String(u""), String()));

    ad::InterstitialAd advert;
    // Loading without an id is a mistake of the caller and throws. With an id the desktop merely
    // reports false, and showing an advert that never loaded changes nothing.
    EXPECT_THROW(advert.Load(), ArgumentException);
    advert.SetAdUnitId(u"unit");
    EXPECT_FALSE(advert.Load());
    advert.Show();
    EXPECT_EQ(advert.GetState(), ad::InterstitialAd::kNone);
}

TEST_F(PhoneServicesTest, RowsOfTheCompanionApp) {
    RecordingDevice phone;
    // An entry with the key x and a type byte the reader does not know. The second account stands
    // behind it and is still found below, so reading goes on past it. The repeated key adds no
    // third entry to the row, which keeps the size 2.
    const std::string unknown = system::ServiceServer::Block("x") + '\x09';
    phone.rows =
        Rows({Packed({{u"account", 1}, {u"b", Bytes(2)}}) + unknown + Packed({{u"account", u"a&b"}}), ""});
    const auto rows = Plugin::SelectSQL(u"t", nullptr, nullptr).value();
    ASSERT_EQ(rows.size(), 2u);
    ASSERT_EQ(rows[0].size(), 2u);
    EXPECT_EQ(std::get<Bytes>(rows[0][1].second).Length(), 2);
    EXPECT_TRUE(rows[1].empty());

    // The rows are there already, but without the companion app installed there is no account.
    EXPECT_TRUE(Plugin::GetAccount().IsNull());
    phone.installed = {"net.veltosoft.android.veltoclub"};
    EXPECT_EQ(Plugin::GetAccount(), u"a&b");

    // The cloud data is fetched over the network, so the host is pointed at the test's own server,
    // which has an answer ready for "user".
    Config::COMPANION_HOST = service.Root();
    service.Init();
    service.SetAnswer("user", service.Ok("kept"));
    EXPECT_EQ(service.Text(Plugin::GetCloudData()), "kept");
    // A bare & would end the field in the request, so the account must not appear in it as it
    // stands.
    EXPECT_THAT(service.TakeRequests().at(0).whole, testing::Not(testing::HasSubstr("a&b")));

    // Where a length belongs stands 2147483647 with no bytes behind it. That has to end in an
    // exception, not in an attempt to read so much.
    phone.rows = host::Bytes{0x7F, 0xFF, 0xFF, 0xFF};
    EXPECT_THROW(Plugin::SelectSQL(u"t", nullptr, nullptr), Exception);
}

TEST_F(PhoneServicesTest, PicturesAreNamedByTheTimeAndFoldersCopiedWhole) {
    RecordingDevice phone;
    String name;
    EXPECT_TRUE(Plugin::SaveToSd(u"png", Bytes(1), &name));
    // Eight digits for the date and six for the time, returned through the last argument.
    EXPECT_THAT(name.ToUtf8(), MatchesRegex("[0-9]{8}-[0-9]{6}\\.png"));
    Config::TESKEL_EDITOR = true;
    // The answer is false in the editor, yet the picture does lie in tmp/capture, as the copy
    // below shows. {date} becomes the same 15 characters as in the name above.
    EXPECT_FALSE(Plugin::SaveToTmpCaptureDirectory(u"shot_{date}.png", Bytes(3), &name));

    // A leftover in the target. The copy replaces the folder and does not merge into it, so this
    // file must be gone afterwards.
    Files::Write(InData("copy/old").ToUtf8(), {});
    Plugin::CopyDirectory(InData("tmp"), InData("copy"));
    EXPECT_THAT(Files::ListTree(InData("copy").ToUtf8()),
                ElementsAre(MatchesRegex("capture/shot_[-0-9]{15}\\.png")));
    // The source lies inside the target and would vanish when the target is cleared, so the copy
    // is refused.
    EXPECT_THROW(Plugin::CopyDirectory(InData("copy/capture"), InData("copy")), ArgumentException);
    Plugin::DeleteTmpCaptureDirectory();
    EXPECT_FALSE(Plugin::ExistsSaveDirectory(u"tmp/capture"));
    EXPECT_TRUE(Plugin::ExistsSaveDirectory(u"copy/capture"));
}

TEST_F(PhoneServicesTest, IntentsInBothDirections) {
    using Extra = std::pair<std::string, host::Intent::Extra>;
    RecordingDevice phone;
    // The last text holds the extras as keys and values, which GetIntentExtras turns into a
    // bundle.
    phone.intent = {"VIEW", "x.y", "", "level=3"};
    EXPECT_EQ(Plugin::GetIntentExtras()->GetInt(u"level"), 3);
    Plugin::setEmptyIntent();
    EXPECT_FALSE(Plugin::HasIntent());

    // The type follows from the ending .png. An empty or null text adds no extra, so only the
    // picture remains, and its path becomes a content address that other apps can open.
    Plugin::ShowShareChooser(u"", nullptr, u"/a.png");
    EXPECT_EQ(phone.started.type, "image/png");
    EXPECT_THAT(phone.started.extras,
                ElementsAre(Extra("android.intent.extra.STREAM",
                                  "content://com.example.tarnwick.fileprovider/a.png")));
    // A line break in HTML becomes a real one, and a tab parts the text from the address.
    teskel::util::SNSShareUtil::ShareText(u"a<br>b", u"https://a.test");
    EXPECT_THAT(phone.started.extras,
                ElementsAre(Extra("android.intent.extra.TEXT", "a\nb\thttps://a.test")));

    // Empties the record, so that only the calls after this point are compared.
    phone.Take();
    Plugin::LaunchZuve(u"data", 1, 0);
    EXPECT_EQ(phone.Take(), "Start(net.veltosoft.android.ZUVE_RANKING)");
    // From now on the phone refuses to start anything. The attempt is still recorded, and the web
    // address follows as the way out.
    phone.willing = false;
    Plugin::LaunchZuve(u"data", 2, 0);
    EXPECT_THAT(phone.Take(), testing::StartsWith("Start(android.intent.action.MAIN) OpenAddress(https://"));
}

TEST_F(PhoneServicesTest, CallsByNameWaitForTheirWorkerAndKeepTheirTypes) {
    RecordingDevice phone;
    int32_t polls = 0;
    // The first two polls report a running worker and the third ends the wait, which explains the
    // three isRunning calls before getResult. The result is a list in brackets, and its empty
    // third part turns into null.
    phone.answers = {{"launchBonusFlowAsync", [&] { return phone.NewObject(); }},
                     {"isRunning", [&] { return ++polls < 3; }},
                     {"getResult", [] { return std::string(R"("0","fine","")"); }}};
    EXPECT_THAT(Plugin::LaunchBonusFlow(u"data", 7).Span(),
                ElementsAre(String(u"0"), String(u"fine"), String()));
    EXPECT_EQ(phone.Take(), "launchBonusFlowAsync(data, 7) isRunning() isRunning() isRunning() getResult()");

    // No answer was prepared for this name, which gives null. A text where a number is wanted is
    // refused and not converted, and a call without a class throws.
    EXPECT_TRUE(PluginBase::Get<String>(phone.NewObject(), "unset").IsNull());
    EXPECT_THROW(PluginBase::Call<int32_t>(phone.NewObject(), "getResult"), InvalidCastException);
    EXPECT_THROW(PluginBase::CallStatic(nullptr, "any"), Exception);
}

TEST_F(PhoneServicesTest, WebBoxesOpenOnlyWebAddressesAndCloseOnce) {
    RecordingDevice phone;
    int32_t closed = 0;
    const auto tab = WebBox::Create([&] { closed++; }, WebBoxFlags::None);
    // Anything but a web address fails at once and never reaches the phone: the record below holds
    // only the second address.
    tab->LoadUrl(u"file:///etc/passwd");
    EXPECT_EQ(tab->LoadingState, WebBox::LoadingStates::Failure);
    // Plain http is raised to https everywhere in the text, even in the address inside the query.
    tab->LoadUrl(u"http://a.test/?to=http://b.test");
    EXPECT_EQ(tab->LoadingState, WebBox::LoadingStates::Success);
    EXPECT_EQ(phone.Take(), "OpenBrowserTab(https://a.test/?to=https://b.test)");
    EXPECT_FALSE(WebBox::ProcessBackKey());
    // The phone may report the closing twice, but the callback must run only once.
    phone.onPageClosed();
    phone.onPageClosed();
    EXPECT_TRUE(tab->IsDispose() && closed == 1);

    WebBox old(nullptr, WebBoxFlags::Old);
    old.SetViewRect(nullptr, 1, 2, 3, 4);
    old.LoadUrl(u"https://a.test");
    // Leaves nothing in the record here, where the other calls are passed on one by one.
    old.Back();
    old.Dispose();
    EXPECT_EQ(phone.Take(), "create() setViewRect(1, 2, 3, 4) loadUrl(https://a.test) dispose()");
}

TEST_F(PhoneServicesTest, StoredPageViewsAreSentUntilOneFails) {
    // Puts a text in the store, restarts the tracker on it and waits until the store holds what is
    // expected.
    const auto becomes = [](const String& stored, const String& expected) {
        io::PlayerPrefs::SetString(AnalyticsTracker::ANALYTICS_KEY, stored);
        AnalyticsTracker::Reset();
        AnalyticsTracker::Setup();
        const auto isThere = [&] {
            return io::PlayerPrefs::GetString(AnalyticsTracker::ANALYTICS_KEY) == expected;
        };
        ui::UiThread::Wait(isThere, 1, 20'000);
        // Workers may be waiting for work on this thread, so that work is carried out while they
        // are joined. The second look is needed because the text can match from the start, as with
        // the rubbish below, and still change before the workers end.
        host::Thread::JoinAll(ui::UiThread::ExecuteUIMethods);
        return isThere();
    };
    // Makes this thread the one that runs the UI work in the wait above.
    ui::UiThread::SetUiThread();
    const String good = service.Root() + u"/hit.php\t0\t5";
    // An empty store becomes "1", and the same mark stands before the stored lines in the cases
    // below.
    EXPECT_TRUE(becomes(u"", u"1"));
    EXPECT_TRUE(becomes(u"1" + good + u"\n" + good, u"1"));
    EXPECT_EQ(service.TakeRequests().size(), 2u);
    // The first line cannot be sent, so its count goes from 0 to 1 and the good line behind it
    // stays unsent for later.
    EXPECT_TRUE(becomes(u"1file:///a\t0\t7\n" + good, u"1file:///a\t1\t7\n" + good));
    // One unreadable line stops everything: the good line before it is not sent either, and the
    // text stays as it was.
    EXPECT_TRUE(becomes(u"1" + good + u"\nrubbish", u"1" + good + u"\nrubbish"));
    EXPECT_TRUE(service.TakeRequests().empty());

    // The tilde needs no code, while space and slash do, and other characters are coded byte by
    // byte in UTF-8.
    EXPECT_EQ(AnalyticsTracker::Encode(u"a~ /あ"), u"a~%20%2F%E3%81%82");
    EXPECT_EQ(AnalyticsTracker::GetApplicationName(), u"tarnwick");
    // The shape of a random UUID: the third group starts with the version 4 and the fourth with 8,
    // 9, a or b.
    EXPECT_THAT(AnalyticsTracker::MakeClientId().ToUtf8(),
                MatchesRegex("[-0-9a-f]{14}4...-[89ab][-0-9a-f]{16}"));
}

TEST_F(PhoneServicesTest, AnAdvertsIdGoesByTheLanguage) {
    // Language 1 selects the part marked @en. The mark needs its @, so a bare "en" finds nothing
    // and gives an empty id, while a text without any @ serves every language.
    Config::LANGUAGE = 1;
    EXPECT_EQ(AdMobPlugin::UnitIdForLanguage(u"@ja X@en  Y @fr Z"), u"Y");
    EXPECT_EQ(AdMobPlugin::UnitIdForLanguage(u"en A @fr Z"), u"");
    EXPECT_EQ(AdMobPlugin::UnitIdForLanguage(u"plain"), u"plain");
}

TEST(BundleTest, KeysAndValuesTakeTurns) {
    // Spaces, commas and the wide space U+3000 all part the entries, and those at the start are
    // skipped. A repeated key keeps its last value, so a is 1. The final word has no value: it is
    // not among the keys, and asking for it throws even with a default.
    const ui::Bundle bundle(u" ,a=0 a=1, b=\"x y,\\\"z\\\"\"\u3000f=1.5e2 last");
    EXPECT_THAT(bundle.Keys(), ElementsAre(String(u"a"), String(u"b"), String(u"f")));
    EXPECT_EQ(bundle.GetInt(u"a"), 1);
    EXPECT_EQ(bundle.GetString(u"b"), u"x y,\"z\"");
    EXPECT_EQ(bundle.GetFloat(u"f"), 150);
    // A default covers a value that is present but no number. Without one, as in the next line,
    // the same case throws.
    EXPECT_EQ(bundle.GetLong(u"b", 7), 7);
    EXPECT_THROW(bundle.GetInt(u"f"), FormatException);
    EXPECT_THROW(bundle.GetInt(u"last", 0), Exception);
    // Two signs make no number, and neither does the word nan, which a lenient parser would accept
    // as a float.
    EXPECT_EQ(ui::Bundle(u"n=+-5 x=1").GetInt(u"n", 7), 7);
    EXPECT_EQ(ui::Bundle(u"n=nan x=1").GetFloat(u"n", 7), 7);
    EXPECT_TRUE(ui::Bundle(u"").IsEmpty());
}

TEST(SHATest, KnownDigests) {
    using teskel::util::SHA;
    // The text has 56 bytes. With the closing byte and eight bytes of length that makes 65, one
    // more than a block of 64.
    const std::string text = "abcdbcdecdefdefgefghfghighijhijkijkljklmklmnlmnomnopnopq";  // fills two blocks
    const std::vector<uint8_t> data(text.begin(), text.end());
    EXPECT_EQ(SHA::Of1({}), u"da39a3ee5e6b4b0d3255bfef95601890afd80709");
    EXPECT_EQ(SHA::Of1(data), u"84983e441c3bd26ebaae4aa1f95129e5e54670f1");
    EXPECT_EQ(SHA::Of256(data), u"248d6a61d20638b8e5c026930c3e6039a33ce45964ff2167f6ecedd419db06c1");
}

}  // namespace
}  // namespace tarnwick::velto::teskel::native
