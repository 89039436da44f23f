// The engines of talks and of the manual.
#include "base/Finally.h"
#include "base/teskel/form/UnaskedForms.h"
#include "base/teskel/ui/text/TextLayout.h"
#include "framework/data/ITalkData.h"
#include "framework/form/engine/VfManualFormEngine.h"
#include "framework/form/engine/VfTalkFormEngine.h"
#include "framework/ui/VfDataPack.h"
#include "tests/framework/component/ComponentFixture.h"

namespace tarnwick::velto::framework::form::engine {
namespace {

using teskel::form::UnaskedForms;

// A speaker whose name is its number.
struct Speaker : ui::VfDataPackOf<Speaker> {
    static const TypeInfo& Type() {
        static const TypeInfo type = TypeInfo::Class<Speaker>(u"test.Speaker", &VfDataPack::Type());
        return type;
    }
    const TypeInfo* GetType() const override { return &Type(); }
    // With the number as its name, the text that a Talk writes down shows which speaker was drawn.
    String Name() const override { return String::Of(Get<int32_t>()); }
    int32_t DataToId(const TypeInfo&, const Ref<Object>&) const override { return kNoId; }
    Ref<Object> DataFromId(const TypeInfo&, int32_t) const override { return nullptr; }
};

// Writes down what it shows: the text, and each speaker with his arguments and, if he is named, a star.
struct Talk : VfTalkFormEngine {
    bool PreDraw(Graphics& g) override {
        // The text is started anew before the engine draws, because the two methods below add to
        // it in the order of their calls. If the engine draws nothing, null tells that the window
        // isn't shown yet.
        shown = textLay_->GetText() + u" |";
        if (!VfTalkFormEngine::PreDraw(g)) shown = nullptr;
        return true;
    }
    void DrawChara(Graphics&, int32_t, int32_t, const Pack& pack) override {
        shown = shown + u" " + pack->Name();
        // A speaker without arguments is written as his number alone.
        for (int32_t i = 0; !pack->Argi.IsNull() && i < pack->Argi.Length(); i++)
            shown = shown + u"," + String::Of(pack->Argi[i]);
    }
    void DrawName(Graphics&, const Rect&, const Pack&) override { shown = shown + u"*"; }

    String shown;
};

// A talk of one page that points to the one after it. It doesn't own that one, which has to live
// at least as long.
struct Line : data::ITalkData {
    Line(int32_t speaker, String text, const Line* next)
        : speaker(speaker), text(std::move(text)), next(next) {}
    const ITalkData* GetNext() const override { return next; }
    Array<String> GetText() const override { return Array<String>::Of({text}); }
    Ref<ui::VfDataPack> GetChara() const override { return Speaker::Make(speaker); }

    int32_t speaker;
    String text;
    const Line* next;
};

class TextEnginesTest : public ComponentFixture {
protected:
    TextEnginesTest() {
        // This makes Speaker the class that the numbers in the tags refer to, so it has to come
        // before any text is read.
        VeltoEngine::Repoint({&Speaker::Type()});
        Frames(10);
    }

    // Waits until the window is shown, which takes a while when another one has just been closed.
    void Open(const Ref<FormEngine>& engine) {
        engine->ShowForm(FormStyles::Dialog);
        Frames(8);
    }

    const Ref<Talk> talk = New<Talk>();
};

TEST_F(TextEnginesTest, TagsSayWhoSpeaks) {
    // A tag gives the place, the speaker and his arguments. <chr2,7> puts 7 in the second place
    // and the star with him. The guest 0x1F, which is 31, stays for one page, and then 1 is back.
    // Tags for a place without a speaker, for the places 3 and 0 or with another name leave no
    // trace.
    const std::pair<String, String> pages[] = {
        {u"<chr2>nobody there", u"nobody there | 1,5,0*"},
        {u"<chr2,7>left", u"left | 1,5,0 7*"},
        {u"right", u"right | 1,5,0* 7,5,0"},
        {u"<chr1> <br><BR>up<br><chr>down", u"up<br>down | 1,5,0* 7,5,0"},
        {u"<chr1,0x1F, 3,4>guest", u"guest | 31,3,4* 7,5,0"},
        {u"<chr,,9,9><chr2,7,8,8>moods", u"moods | 1,9,9 7,8,8*"},
        {u"kept", u"kept | 1,9,0* 7,8,0"},
        {u"<chr3,4><chr0><chrome>odd", u"odd | 1,9,0* 7,8,0"},
    };
    Array<String> texts(static_cast<int32_t>(std::size(pages)));
    std::ranges::transform(pages, texts.begin(), [](const auto& page) { return page.first; });
    // Argument 0 starts as 5 and lasts from page to page, argument 1 falls back to 0. After 9,9 on
    // the page "moods", the page "kept" therefore shows 9,0.
    talk->SetArgumentSetting(0, 5, true);
    talk->SetArgumentSetting(1, 0, false);
    talk->SetText(Speaker::Make(1), texts);
    Open(talk);
    for (const auto& page : pages) {
        EXPECT_EQ(talk->shown, page.second);
        // One key turns one page, and after the last it closes the window.
        Keys({"Escape"});
    }
    EXPECT_TRUE(screen->IsTop());
}

TEST_F(TextEnginesTest, ATouchCompletesAPageAndTheNextTurnsIt) {
    // The text is long enough to be still appearing when the first touch comes. That touch shows
    // the rest of it, and only the second one turns the page.
    const String speech(std::u16string(120, u'a'));
    // The second line is made first, as the other one keeps its address.
    const Line second(2, u"Bye <0>", nullptr), first(1, u"<0>" + speech, &second);
    talk->SetText(first, u"Hi");
    Open(talk);
    Tap(120, 20);
    EXPECT_EQ(talk->shown, u"Hi" + speech + u" | 1*");
    Tap(120, 20);
    Frames(10);
    // The argument "Hi" went into the first line. A <0> in the line after it stays as written.
    EXPECT_EQ(talk->shown, u"Bye <0> | 2*");
    Tap(120, 20);
    EXPECT_TRUE(screen->IsTop());
}

TEST_F(TextEnginesTest, TheWindowOfAnotherSpeakerWaitsAMoment) {
    talk->SetText(Speaker::Make(1), u"one");
    Open(talk);
    const auto next = New<Talk>();
    next->SetText(Speaker::Make(2), u"two");
    next->ShowForm(FormStyles::Dialog);
    // After three frames nothing is drawn yet, and after three more the new speaker is there. Both
    // checks depend on these numbers, so a change of the delay has to change them too.
    Frames(3);
    EXPECT_TRUE(next->shown.IsNull());
    Frames(3);
    EXPECT_EQ(next->shown, u"two | 2*");
}

TEST_F(TextEnginesTest, AWindowThatWaitedCantBeLeftBeforeItIsSeen) {
    // The switch is shared by all tests, so it is set back however this one ends.
    UnaskedForms::AlsoForPrograms = true;
    const Finally quickAgain([] { UnaskedForms::AlsoForPrograms = false; });
    talk->SetText(Speaker::Make(1), u"one");
    Open(talk);
    const auto next = New<Talk>();
    next->SetText(Speaker::Make(2), u"two");
    const auto window = New<PlayedForm>(FormStyles::Dialog);
    window->SetEngine(next);
    // The window is entered as unasked before it is pushed, so that the wait applies from its
    // first frame.
    UnaskedForms::Add(*window);
    forms().Push(window);
    Frames(12);
    // This touch comes too early and must not close the window. Two frames later the same touch
    // does.
    Tap(120, 20);
    EXPECT_TRUE(window->IsTop());
    Frames(2);
    Tap(120, 20);
    EXPECT_FALSE(window->IsTop());
}

TEST_F(TextEnginesTest, TheManualsPagesGoRound) {
    const auto manual = New<VfManualFormEngine>(Array<String>::Of({u"one", u"two", u""}));
    const auto window = New<PlayedForm>(FormStyles::Dialog);
    RunComponents(*window);
    window->SetEngine(manual);
    forms().Push(window);
    Frames(2);
    // Left from the first page goes to the last, and Right from there to the first. Return then
    // needs two steps to reach the last page again, so the empty text counts as a page.
    for (const auto& [key, last] :
         {std::pair("Left", true), {"Right", false}, {"Return", false}, {"Return", true}}) {
        Keys({key});
        EXPECT_EQ(manual->IsLastPage(), last) << key;
    }
    Keys({"Escape"});
    EXPECT_TRUE(screen->IsTop());
}

TEST_F(TextEnginesTest, AManualMayBeEmpty) {
    const auto window = New<PlayedForm>(FormStyles::Dialog);
    RunComponents(*window);
    window->SetEngine(New<VfManualFormEngine>(Array<String>(0)));
    forms().Push(window);
    Frames(2);
    // There is no page to turn to, and the key must do no harm. Escape still closes the window.
    Keys({"Right", "Escape"});
    EXPECT_TRUE(screen->IsTop());
}

}  // namespace
}  // namespace tarnwick::velto::framework::form::engine
