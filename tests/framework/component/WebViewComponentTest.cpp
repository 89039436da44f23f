/*
 * Checks a web page laid over a form, from its loading to its closing, in three settings: on a
 * phone, on a desktop, and in the editor, where a program outside shows the page. Phone installs
 * itself as the device for as long as it lives and hands out one Page, which records what it is
 * told to do. The preview tests write a small shell script as that program and read its reports
 * back through the component's callbacks. Such a program runs beside the frames, so these tests
 * play frames until something has happened.
 */
#include "framework/component/WebViewComponent.h"

#include <fstream>
#include <thread>

#include "host/device/Device.h"
#include "host/device/WebView.h"
#include "tests/TemporaryFolder.h"
#include "tests/framework/ScreenFixture.h"

namespace tarnwick::velto::framework::component {
namespace {

struct Page : host::WebView {
    void Load(const std::string& to) override { address = to; }
    void SetMargins(int32_t, int32_t, int32_t, int32_t) override {}
    void SetVisible(bool on) override { visible = on; }
    // Counts down with each call: with one earlier page the first call gives true and the second
    // false.
    bool GoBack() override { return earlierPages-- > 0; }

    std::string address;
    bool visible = false;
    int32_t earlierPages = 1;
};

struct Phone : host::Device {
    // The device is installed while this object lives, so a test without a Phone runs as on a
    // desktop. The members are built before this body, so page is ready when the device becomes
    // known.
    Phone() { Install(this); }
    ~Phone() override { Install(nullptr); }
    std::shared_ptr<host::WebView> OpenWebView() override { return page; }
    std::string WebPreview() override { return preview; }

    std::string preview;

    const std::shared_ptr<Page> page = std::make_shared<Page>();
};

struct WebViewComponentTest : ScreenFixture {
    WebViewComponentTest() {
        screen->onUpdate = [this] { screen->UpdateComponents(); };
        screen->onDraw = [this](Graphics& g) { screen->DrawComponents(g); };
    }
};

TEST_F(WebViewComponentTest, ItShowsOnceItIsLoadedAndLeavesByTheBackKey) {
    const Phone phone;
    const auto web = screen->AddComponent(New<WebViewComponent>(u"web", true));
    web->InvisibleLoading() = true;
    // The plain http address reaches the page as https.
    web->LoadUrl(u"http://a.test/");
    Frames(2);
    EXPECT_EQ(phone.page->address, "https://a.test/");
    EXPECT_FALSE(phone.page->visible);
    // With InvisibleLoading set, the page stays hidden until this report that it has loaded.
    phone.page->onLoaded("");
    Frames(2);
    EXPECT_TRUE(phone.page->visible && web->Visible());

    // A form on top hides the page, even a dialog.
    const auto cover = New<PlayedForm>(form::FormStyles::Dialog);
    forms().Push(cover);
    Frames(2);
    EXPECT_FALSE(phone.page->visible);
    cover->Pop();

    // The first back key goes to the page's one earlier page and keeps the component. The second
    // finds none left, and the component is disposed of.
    for (const bool gone : {false, true}) {
        forms().ProcessBackKey(false);
        Frames(2);
        EXPECT_EQ(web->IsDispose(), gone);
    }
}

// There is no Phone here to open a web view, so the load ends in the failure callback, which gets
// the address that was asked for.
TEST_F(WebViewComponentTest, OnADesktopTheLoadFails) {
    const auto web = screen->AddComponent(New<WebViewComponent>(u"web", false));
    String failed;
    web->OnLoadFailure() = [&](const String& address) { failed = address; };
    web->LoadUrl(u"https://a.test/");
    Frames(2);
    EXPECT_EQ(failed, u"https://a.test/");
}

struct WebPreviewTest : WebViewComponentTest {
    WebPreviewTest() {
        std::filesystem::create_directory(folder.Path());
        phone.preview = folder / "preview";
        Config::TESKEL_EDITOR = true;
    }
    void WriteProgram(const std::string& script) {
        // The stream is a temporary, closed at the end of this statement. The file is therefore
        // complete before it is made executable and run.
        std::ofstream(phone.preview) << "#!/bin/sh\n" << script << "\n";
        std::filesystem::permissions(phone.preview, std::filesystem::perms::owner_all);
    }

    const TemporaryFolder folder;
    Phone phone;
};

TEST_F(WebPreviewTest, InTheEditorADevelopersProgramShowsThePage) {
    // A report is a digit and a text, ended by a zero byte: 1 tells of the loaded address, 2
    // carries a message. The script sends its fifth argument as the address and its second to
    // fourth as the message. For end.test it then ends by itself; otherwise exec turns the shell
    // itself into the sleep, so no second process is left behind.
    WriteProgram(R"(printf '1%s\0' "$5"
printf '2%s %s %s\0' "$2" "$3" "$4"
test "$5" = https://end.test/ || exec sleep 1000)");
    // The page can be closed from either side: by the program ending, or by the back key while it
    // still runs. The forms are paused until then, and the component is disposed of in both cases.
    for (const bool endsItself : {false, true}) {
        const auto web = screen->AddComponent(New<WebViewComponent>(u"web", true));
        String loaded, heard;
        web->OnLoadSuccess() = [&](const String& address) { loaded = address; };
        web->OnMessage() = [&](const String& message) { heard = message; };
        const String page = endsItself ? String(u"https://end.test/") : String(u"https://a.test/");
        web->LoadUrl(page);
        EXPECT_TRUE(forms().IsPause());
        while (heard.IsNull())
            Frames();
        EXPECT_EQ(heard, u"web 1 255,254,253");
        EXPECT_EQ(loaded, page);
        if (!endsItself) forms().ProcessBackKey(false);
        while (forms().IsPause())
            Frames();
        Frames(2);
        EXPECT_TRUE(web->IsDispose());
    }
}

TEST_F(WebPreviewTest, WhateverGoesWrongIsAFailedLoad) {
    // The case without a program has to stay first, because a script once written remains in the
    // folder. The last two scripts would report a loaded page, so there the failure has to come
    // from the address.
    const struct {
        const char *script, *address;
    } cases[] = {
        {nullptr, "https://a.test/"},  // there is no program
        {"exit 1", "https://a.test/"},
        {"sleep 1000 &", "https://a.test/"},  // somebody else keeps its output open
        {"exec yes", "https://a.test/"},      // a report without end
        {"printf '1\\0'; exec sleep 1000", "https://a.test/ --option"},
        {"printf '1\\0'; exec sleep 1000", "file:///etc/passwd"},
    };
    for (const auto& [script, address] : cases) {
        if (script) WriteProgram(script);
        const auto web = screen->AddComponent(New<WebViewComponent>(u"web", false));
        bool failed = false;
        web->OnLoadFailure() = [&](const String&) { failed = true; };
        web->LoadUrl(String::FromUtf8(address));
        // The pause gives the outside process real time to act, and the limit, at least ten
        // seconds in all, ends the wait if no failure is ever reported.
        for (int32_t frames = 0; !failed && frames < 10'000; frames++) {
            Frames();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        EXPECT_TRUE(failed) << (script ? script : address);
        web->Dispose();
    }
}

}  // namespace
}  // namespace tarnwick::velto::framework::component
