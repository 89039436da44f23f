// The way from the title's button through the list to another language.
#include "framework/system/form/LanguageForm.h"

#include <chrono>
#include <filesystem>
#include <thread>

#include "base/Finally.h"
#include "base/R/Library/Veltolib.h"
#include "base/teskel/form/DialogForm.h"
#include "base/teskel/form/LanguageSelectForm.h"
#include "base/teskel/io/AssetReader.h"
#include "base/teskel/io/Storage.h"
#include "base/teskel/util/codec/Encrypter.h"
#include "base/teskel/util/text/language/Assets.h"
#include "base/teskel/util/text/language/State.h"
#include "framework/form/engine/VfTitleFormEngine.h"
#include "host/Errors.h"
#include "host/device/Device.h"
#include "host/device/Http.h"
#include "host/files/Preferences.h"
#include "tests/TemporaryFolder.h"
#include "tests/base/teskel/system/TestService.h"
#include "tests/framework/ScreenFixture.h"
#include "tests/host/WebServer.h"

namespace tarnwick::velto::framework::system::form {
namespace {

using teskel::form::DialogForm;
using teskel::form::LanguageSelectForm;
using teskel::io::Storage;
using teskel::util::Language;

// A base class, because the content must be open before the application starts.
struct OpenContent {
    // Stored preferences outlive a test, so they are cleared here and again at the end; otherwise
    // one test's language would be the next one's start.
    OpenContent() {
        host::Files::SetDataFolder(player);
        host::Preferences::Main().DeleteAll();
        teskel::util::Encrypter::LoadKey();
        teskel::io::AssetReader::SetSecurity(nullptr, true);
    }
    ~OpenContent() {
        // Some tests switch the network on; it goes off again here even when an assertion has
        // ended the test early.
        host::HttpRequest::SetOnline(false);
        teskel::io::AssetReader::SetSecurity(nullptr, false);
        host::Preferences::Main().DeleteAll();
    }
    const TemporaryFolder player;
};

// Bases are built in the order in which they are listed and destroyed in reverse, so OpenContent
// has to stay in front: the data folder is set before the screen fixture starts and outlasts it.
class LanguageFormTest : OpenContent, public ScreenFixture {
protected:
    struct Title : framework::form::VfFormBase {
        Title() : VfFormBase(framework::form::FormStyles::Action) {}
        void Draw(Graphics& g) override {
            // The button reports a change of language through this callback, and the tests count
            // the calls.
            LanguageForm::DrawButton(
                g, [this] { changes++; }, Graphics::ANCHOR_RIGHT);
        }
        bool OnTouchEvent(const TouchEvent& e) override { return LanguageForm::OnTouchButton(e); }
        int32_t changes = 0;
    };

    LanguageFormTest() {
        // The title is declared last in the class, yet it exists already, since member
        // initialisers run before the constructor's body.
        forms().Push(title);
        Frames(3);
    }

    Ref<LanguageSelectForm> Open() {
        // This is where the button lies, anchored to the right edge.
        Tap(220, 20);
        Frames(3);
        return Cast<LanguageSelectForm>(forms().GetTopForm());
    }
    void Choose(int32_t row) {
        // Kind 2 is a row of the list, and its value has the row number in the lower half: row 1
        // is 0x20001.
        Tap(AreaOf(view(), 2, 0x20000 + row));
        Frames(5);
    }
    void Press(int32_t key) {
        canvas().KeyClick(key);
        Frames(5);
    }
    // Answers like a device's own panel.
    void Answer(int32_t answer, const String& text) {
        // The two results are the kind of answer, as text, and the address or language that
        // belongs to it. Popping the list hands them over without a tap on a row.
        const Ref<LanguageSelectForm> list = Open();
        list->GetResults()[0] = String::Of(answer);
        list->GetResults()[1] = text;
        list->Pop();
        Frames(8);
    }
    // The network takes real time.
    void PlayUntil(const std::function<bool()>& done) {
        // Gives up after 2000 rounds of 5 ms, ten seconds at least, without failing by itself; the
        // checks after the call have to notice that nothing came.
        for (int32_t i = 0; i < 2000 && !done(); i++) {
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
            Frames();
        }
    }
    static Bytes BytesOf(const String& text) { return teskel::util::language::EncodeUtf8(text); }

    const Ref<Title> title = New<Title>();
};

TEST_F(LanguageFormTest, OnlyAnotherLanguageIsAChange) {
    Open();
    // Row 0 is the language already spoken, so choosing it counts as no change, just like leaving
    // with the soft key below.
    Choose(0);
    Open();
    Press(Canvas::KEY_DOWN);
    Press(Canvas::KEY_SOFT2);
    EXPECT_EQ(title->changes, 0);
    EXPECT_TRUE(Language::Japanese());

    Open();
    Choose(1);
    EXPECT_EQ(title->changes, 1);
    // The choice is also stored in the preferences, not merely active.
    EXPECT_EQ(teskel::io::PlayerPrefs::GetString(Language::PREF_LANG_PACK), Language::VELTO_ENGLISH);
    EXPECT_TRUE(Language::English());
    EXPECT_TRUE(title->IsTop());
    EXPECT_THAT(errors(), testing::IsEmpty());
}

TEST_F(LanguageFormTest, ATitleTellsThatTheGameEndsForAnotherLanguage) {
    New<framework::form::engine::VfTitleFormEngine>()->OnLanguageChanged();
    Frames(2);
    const auto dialog = As<DialogForm>(forms().GetTopForm());
    ASSERT_TRUE(dialog);
    EXPECT_EQ(dialog->GetMessage(), u"ゲームを終了します");
}

TEST_F(LanguageFormTest, TheLibrarysPicturesAreStillThereAfterAWhile) {
    Frames(50);
    // Empty entries are passed over; an image that exists must not have been disposed of.
    for (const auto& image : R::Library::Veltolib::img())
        ASSERT_FALSE(image && image->IsDisposed());
}

TEST_F(LanguageFormTest, APackOfTheGameThatFailsSaysWhy) {
    EXPECT_FALSE(Language::SetLanguagePack(u"fr.csv", nullptr, true));
    Frames(2);
    const auto dialog = As<DialogForm>(forms().GetTopForm());
    ASSERT_TRUE(dialog);
    EXPECT_EQ(dialog->GetMessage(), u"fr.csv is missing.");
}

TEST_F(LanguageFormTest, ThePlayersBrokenPackIsRefusedWithAMessage) {
    ASSERT_TRUE(Language::SetLanguagePack(u"mine", BytesOf(u"@language,de\n@title,Deutsch"), true));
    Open();
    // Goes back to Japanese, which is the one change counted. Setting the pack directly above did
    // not pass through the title.
    Choose(0);
    // The stored file is replaced after it was accepted, so the fault first shows when the row is
    // chosen.
    Storage::Write(Storage::MEDIA_DATAFOLDER, Language::kCustomPackFile, BytesOf(u"@language,de\n\n"));
    Open();
    Choose(2);
    // The refusal leaves the old language in place and the count at 1.
    EXPECT_TRUE(As<DialogForm>(forms().GetTopForm()));
    EXPECT_TRUE(Language::Japanese());
    EXPECT_EQ(title->changes, 1);
    Press(Canvas::KEY_SELECT);
    EXPECT_TRUE(title->IsTop());
}

TEST_F(LanguageFormTest, AFailedDownloadIsToldAndTheListComesBack) {
    Answer(LanguageChoice::kDownload, u"file:///etc/passwd");
    PlayUntil([&] { return As<DialogForm>(forms().GetTopForm()) != nullptr; });
    Frames(5);
    Press(Canvas::KEY_SELECT);
    // Closing the message leads back to the list, from which the player can still leave without a
    // change.
    EXPECT_TRUE(As<LanguageSelectForm>(forms().GetTopForm()));
    Press(Canvas::KEY_SOFT2);
    EXPECT_TRUE(title->IsTop());
    EXPECT_EQ(title->changes, 0);
}

TEST_F(LanguageFormTest, ADownloadedPackIsSpokenAndListed) {
    // The good pack starts with a byte order mark and ends its lines with CR LF, and both must be
    // tolerated. The other address answers with text that is no pack.
    const host::WebServer server(
        {{"/de.csv", "\xEF\xBB\xBF@language,de\r\n@title,Deutsch\r\n"}, {"/de", "Gone"}});
    const String address = String::FromUtf8(server.Root()) + u"/de.csv";
    host::HttpRequest::SetOnline(true);
    Answer(LanguageChoice::kDownload, address);
    PlayUntil([&] { return title->IsTop(); });
    EXPECT_EQ(title->changes, 1);
    EXPECT_EQ(Language::GetLanguageCode(), u"de");

    Answer(LanguageChoice::kDownload, String::FromUtf8(server.Root()) + u"/de");
    PlayUntil([&] { return As<DialogForm>(forms().GetTopForm()) != nullptr; });
    Press(Canvas::KEY_SELECT);
    EXPECT_EQ(title->changes, 1);
    // The failed second download must not disturb the first: address and title are still those of
    // the good pack, and its row is still listed.
    EXPECT_EQ(Language::GetCustomLanguagePackLocation(), address);
    EXPECT_EQ(Language::GetCustomLanguagePackInfo().Title, u"Deutsch");
    Open();
    EXPECT_TRUE(AreaOf(view(), 2, 0x20002));
}

TEST_F(LanguageFormTest, ATemplateGoesToTheServiceWhosePageOpens) {
    struct : host::Device {
        // Records the address instead of opening a browser.
        bool OpenAddress(const std::string& address) override {
            opened = address;
            return true;
        }
        std::string opened;
    } device;
    host::Device::Install(&device);
    // Declared after the device, so it runs first at the end and the pointer is withdrawn before
    // the device is gone.
    const Finally desktop([] { host::Device::Install(nullptr); });
    teskel::system::TestService service;
    service.LoggedIn();
    service.SetAnswer("langpack", service.Ok("1"));
    Answer(LanguageChoice::kUpload, u"en");
    PlayUntil([&] { return title->IsTop(); });
    const auto sent = service.TakeRequests().back();
    EXPECT_EQ(sent.Field("mode"), "set");
    EXPECT_NE(sent.body.find("@language"), std::string::npos);
    EXPECT_NE(device.opened.find("/com/cgi/langpack.php?file="), std::string::npos);
}

TEST_F(LanguageFormTest, TheNameOfAPackIsNoMarkup) {
    // The title opens a tag and the author closes it, so the two could form one when written into
    // the same row.
    ASSERT_TRUE(Language::SetLanguagePack(u"mine", BytesOf(u"@language,de\n@title,<btn=\n@author,>"), true));
    using teskel::util::language::State;
    // The offered pack has a whole tag as its name. It takes row 3, behind two languages and the
    // player's own pack.
    State::Change([](State& state) { state.Offered.push_back({u"<btn=A>", u"fr.csv", u"fr"}); });
    const Finally restore([] { State::Change([](State& state) { state.Offered.pop_back(); }); });
    const int64_t errorsBefore = host::Errors::Count();
    Open();
    EXPECT_TRUE(AreaOf(view(), 2, 0x20003));
    EXPECT_EQ(host::Errors::Count(), errorsBefore);
}

TEST_F(LanguageFormTest, DevelopersWriteTemplatesAndTryASheet) {
    const TemporaryFolder work;
    const auto before = std::filesystem::current_path();
    // Runs before the temporary folder is destroyed, so the process does not stand in a folder
    // that is being removed.
    const Finally back([&] { std::filesystem::current_path(before); });
    std::filesystem::create_directories(work / "game/bin");
    std::filesystem::current_path(work / "game/bin");
    // The names of sheets are encoded letter by letter, and a sheet comes behind its length.
    using namespace std::string_literals;
    // The names split at the slash into "a" and "b c", and a space travels as a plus sign. The
    // length is four bytes, highest first: 0x0C is the 12 letters of "@language,de". The s suffix
    // is needed because a plain literal would end at the first zero byte.
    const host::WebServer server(
        {{"/id/exec?sheetName=%62+%63", "\0\0\0\x0C@language,de"s}, {"/id/exec?sheetName=%61", "?"}});
    host::HttpRequest::SetOnline(true);
    Config::DEBUG = true;
    Config::URL_SPREADSHEET = String::FromUtf8(server.Root()) + u"/";
    Config::CSV_ID = u"id";
    Config::CSV_NAMES = u"a/b c";

    Open();
    Press(Canvas::KEY_SOFT1);
    const String name = Config::OUTPUT_CSV_NAME + u"_ja.csv";
    // The template lands in Localize two folders above the working folder, game/bin.
    const host::Bytes written = host::Files::Read(work / "Localize/" + name.ToUtf8()).value();
    EXPECT_THAT(std::string(written.begin(), written.end()),
                testing::StartsWith("\"@title\",\"日本語\"\r\n"));

    Press(Canvas::KEY_SOFT3);
    // Moves to the second sheet, "b c", the one with a proper pack behind it.
    Press(Canvas::KEY_DOWN);
    Press(Canvas::KEY_SELECT);
    // The sheet comes over the network, so the area to tap appears after an unknown number of
    // frames.
    PlayUntil([&] { return bool(AreaOf(view(), 2, 0)); });
    Tap(AreaOf(view(), 2, 0));
    Frames(3);
    EXPECT_EQ(Language::GetLanguageCode(), u"de");
    EXPECT_TRUE(As<DialogForm>(forms().GetTopForm()));
    EXPECT_THAT(errors(), testing::IsEmpty());
}

TEST_F(LanguageFormTest, SevenLanguagesStandInTwoColumns) {
    const auto list = New<LanguageSelectForm>(
        std::vector<String>{u"English", u"日本語", u"Français", u"Deutsch", u"ไทย", u"हिंदी", u"Italiano"}, 0);
    forms().Push(list);
    Frames(3);
    // The first two entries share a line, so the list runs across before it runs down.
    EXPECT_EQ(AreaOf(view(), 2, 0x20000).Y, AreaOf(view(), 2, 0x20001).Y);
    Press(Canvas::KEY_UP);
    Press(Canvas::KEY_SELECT);
    // Up goes back by a whole line of two and wraps around the seven entries: 0 - 2 + 7 = 5.
    EXPECT_EQ(list->GetResults()[0], u"5");
}

}  // namespace
}  // namespace tarnwick::velto::framework::system::form
