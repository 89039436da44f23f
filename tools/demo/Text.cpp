// All that a text can do, on one sheet: every tag, wrapping, shrinking, readings, a typewriter that turns its
// pages, and balloons on the screen and in a picture. A press of the mouse changes the language.
#include <cmath>
#include <limits>

#include "base/R/Library/Veltolib.h"
#include "base/teskel/graphics/Offscreen.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/text/Balloon.h"
#include "base/teskel/ui/text/Pictograph.h"
#include "base/teskel/ui/text/TextContents.h"
#include "base/teskel/ui/text/TextLayout.h"
#include "base/teskel/util/text/Language.h"
#include "game/R.h"
#include "game/cfg/MyConfig.h"
#include "host/input/Input.h"
#include "tools/demo/Demonstrations.h"

namespace tarnwick::demo {
namespace {

using namespace velto::teskel::ui;
using R::Library::Veltolib;
using velto::teskel::graphics::Offscreen;
using velto::teskel::graphics::RectangleF;
using velto::teskel::util::Language;

constexpr int32_t kWidth = 240;  // of the sheet
// The margin is 8 on both sides, which leaves 224 for the contents.
constexpr float kLeft = 8, kInner = kWidth - 2 * kLeft;
// Doubled, the picture is 224 by 60 and so just as wide as kInner.
constexpr int32_t kMapWidth = 112, kMapHeight = 30;  // shown twice as large

constexpr int32_t kPaper = OpaqueColor(0xFAF0DA), kInk = OpaqueColor(0x3A2A35), kBar = OpaqueColor(0xEE8B3A);
constexpr int32_t kBox = OpaqueColor(0xFFFFFF), kGrass = OpaqueColor(0x7EB068), kWall = OpaqueColor(0x787680);

// The Japanese text is also the key to the English one. The drawing code passes only the Japanese,
// and the table set in Speak supplies the translation.
struct Words {
    String japanese, english;
};
const Words kTitle{u"空港だより", u"Airport News"};
// Each language carries its own tags, as the whole line is replaced. The second line holds a tag
// that does not exist, to show what becomes of it.
const Words kTags[] = {
    {u"<co=D03030>赤</co>と<co=1E6ED2>青</co>、<si=18>大</si>と<si=8>小</si>、<st=1>太字</"
     u"st>と<st=2>斜体</st>",
     u"<co=D03030>Red</co>, <co=30,110,210>blue</co>, <si=18>big</si>, <si=7>small</si>, <st=1>bold</st>, "
     u"<st=2>italic</st>"},
    {u"<bo=3A2A35><co=FFE060>縁取り</co></bo>、<bl=10>点滅</bl>、<em>大切</em>なこと、<謎のタグ>",
     u"<bo=3A2A35><co=FFE060>Outlined</co></bo>, <bl=10>blinking</bl>, <em>stressed</em>, <no tag>"},
    {u"<ruby=かん/せい/とう>管制塔</ruby>から<ruby=ランウェイ>滑走路</ruby>と空港が見える",
     u"Readings are for <ruby=かんじ>kanji</ruby> only"},
    {u"<pic=gold,0>500G、<pic=icon,2>と<pic=icon,∞,10>を<btn=0>で買う",
     u"<pic=gold,0>500G buys <pic=icon,2> and <pic=icon,∞,10>: press <btn=0>"},
};
const Words kNotice{u"本日の最終便は定刻に出発します。", u"The last flight of the day will leave on time."};
const Words kCaption{u"国際線ターミナル", u"International Terminal"};
const Words kTalk{u"ようこそ！<br>ここがあなたの空港です。<ff>まずは<co=D03030>滑走路</co>を作りましょう。",
                  u"Welcome!<br>This airport is all yours.<ff>Let's begin with a <co=D03030>runway</co>."};
const Words kCheer{u"うまい!!", u"Tasty!!"}, kLost{u"道がない…", u"No way through…"},
    kWait{u"まだかな", u"Any time now"};

// Switches the language pack and, for English, sets the table of translations after it. Japanese
// needs no table, since the keys are the texts themselves.
void Speak(bool english) {
    Language::SetLanguagePack(english ? String(Language::VELTO_ENGLISH) : String(Language::VELTO_JAPANESE),
                              nullptr, false);
    if (!english) return;
    Language::Rows rows;
    // A new text has to be listed here as well, or English would have no row for it.
    for (const Words& words : {kTitle, kNotice, kCaption, kTalk, kCheer, kLost, kWait})
        rows.push_back({words.japanese, words.english});
    for (const Words& words : kTags)
        rows.push_back({words.japanese, words.english});
    Language::SetTextTable(rows);
}

// ---- Texts

void DrawTags(Graphics& g, float y) {
    // Four lines of 20 each: from 24 they reach down to 104, just above the boxes at 112.
    for (const Words& line : kTags) {
        TextLayout::Draw(g, line.japanese, kLeft, y, kInner, 20, kInk, 0,
                         Graphics::ANCHOR_LEFT | Graphics::ANCHOR_BOTTOM, true);
        y += 20;
    }
}

// The box is given by its edges, not by its size, and the text is laid out in the very area that
// was filled.
void DrawInBox(Graphics& g, const String& text, const RectangleF& box, int32_t lineSpace, int32_t anchor) {
    g.FillRect(box.left, box.top, box.Width(), box.Height(), kBox);
    TextLayout::Draw(g, text, box.left, box.top, box.Width(), box.Height(), kInk, lineSpace, anchor);
}

// Wrapped and aligned; the last box is too low for letters of the usual size.
void DrawWrapped(Graphics& g, float y) {
    DrawInBox(g, kNotice.japanese, {kLeft, y, 80, y + 56}, 2, Graphics::ANCHOR_DEFAULT);
    DrawInBox(g, kNotice.japanese, {84, y, 156, y + 56}, 2,
              Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE);
    // The text is looked up by hand, because with the tag in front it would no longer match its
    // key in the table.
    DrawInBox(g, u"<po=rb>" + Language::LT(kNotice.japanese), {160, y, 232, y + 28}, 2, 0);
}

void DrawShrunk(Graphics& g, float y) {
    float x = kLeft;
    // The same caption in ever narrower boxes. With gaps of 4 they start at 8, 116 and 188 and end
    // at 232, the right margin.
    for (const float width : {104.0f, 68.0f, 44.0f}) {
        DrawInBox(g, kCaption.japanese, {x, y, x + width, y + 14}, 0,
                  Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE);
        x += width + 4;
    }
    TextContents(kCaption.japanese, kInk, TextContents::Styles::Shadow, 0)
        .Draw(g, kLeft, y + 20, Graphics::ANCHOR_LEFT);
    TextContents outlined(kCaption.japanese, kBox, TextContents::Styles::Bold, kBar, 16);
    // Anchored at the right margin of 232, the caption may reach left as far as 122 and no
    // further.
    outlined.WidthMax = 110;
    outlined.Draw(g, kWidth - kLeft, y + 18, Graphics::ANCHOR_RIGHT);
}

// ---- Balloons

Balloon WithFace(const String& text, int32_t color) {
    Balloon balloon(text, color);
    balloon.SetSpace(R::Com::Icon(), 2, nullptr, 0, 4, 4);
    return balloon;
}

void DrawBalloons(Graphics& g, float y) {
    // Stands for a side on which SetBorder sets no limit.
    constexpr float kOpen = std::numeric_limits<float>::quiet_NaN();
    g.FillRect(kLeft, y, kInner, 84, kGrass);
    Balloon(kCheer.japanese, Balloon::Blue).Draw(g, 36, y + 32);
    WithFace(kLost.japanese, Balloon::Red).Draw(g, 114, y + 32);

    Balloon gauge(u"", Balloon::Black);
    // The callback draws into the space of 30 kept on the left: a dark groove over the full width,
    // then a bar over 0.7 of it, which is 21. The order matters, as the bar lies on the groove.
    gauge.SetSpace(30, 0, 0, 0, [](Graphics& on, float top, const RectangleF& left, const RectangleF&) {
        on.FillRect(left.left, top + 2, left.Width(), 4, kWall);
        on.FillRect(left.left, top + 2, left.Width() * 0.7f, 4, kBar);
    });
    gauge.Draw(g, 200, y + 32);

    // Pushed in by a border, behind a wall, and large without a tail.
    Balloon::SetBorder(kLeft, kOpen, kOpen, kOpen);
    Balloon(kWait.japanese, Balloon::Black).Draw(g, 22, y + 72);
    // The border is shared by all balloons and not held by one, so it has to be lifted before the
    // next is drawn.
    Balloon::SetBorder(kOpen, kOpen, kOpen, kOpen);
    g.FillRect(128, y + 44, 16, 36, kWall);
    Balloon masked(kLost.japanese, Balloon::Red);
    // Begins at the wall's left edge and covers the same rows, but is 100 wide where the wall is
    // 16. Otherwise the balloon could come out again on the right of the wall.
    masked.AddMask(128, ToInt(y) + 44, 100, 36);
    masked.Draw(g, 116, y + 72);
    Balloon large(u"<pic=gold,0>120", Balloon::Blue);
    large.SetScale(1.5f);
    large.SetTail(false);
    large.Draw(g, 186, y + 76);
}

class TextShow : public IApplication {
public:
    TextShow() : IApplication(&cfg::MyConfig::Values()) {}

private:
    // The content is opened here so that OnStart can load the images of R::Com from it.
    void OnAwake() override { resource::Resource::OpenContent(); }

    void OnStart() override {
        TerminateCheckEnable = false;  // there are no forms
        R::Com::Load();
        // The name is what the pic tags in kTags refer to. The images must have been loaded by
        // then, and the names must be known before the first text is drawn.
        TextLayout::AddPictograph(u"gold", R::Com::Money(), -1, 1, 0, -2, 0, 100, false)
            ->Transform.SetScale(0.42f, 0.42f, 0, 0);
        TextLayout::AddPictograph(u"icon", R::Com::Icon(), -1, 1, 0, -1, 0, 100, false);
        // Gives the word its reading without a tag; the third line of kTags has it untagged.
        TextLayout::AddRuby(u"空港|くう/こう");
        Canvas::GetInstance().joystickButtonType_ = 1;
        // The callback holds this, so the picture must not be painted after the show is gone;
        // OnDestroy disposes of it.
        map_ = Offscreen::CreateOffscreen([this](Graphics& g, Offscreen& map) { return DrawMap(g, map); },
                                          nullptr,
                                          [] {
                                              return Offscreen::Layout{kMapWidth, kMapHeight};
                                          },
                                          0, 1);
        Graphics::SetOutlineWidth(0.75f);
        Graphics::SetOutlineQuality(1);
        // Keeps to the language that is set already: only if that is not Japanese does the show
        // begin in English.
        Begin(!Language::Japanese());
    }

    // Changes the language and then makes the typewriter anew, so that neither text nor progress
    // is left from the language before.
    void Begin(bool english) {
        Speak(english);
        talk_ = TextLayout(false, true);
        talk_.SetColor(kInk);
        talk_.SetLineSpace(4);
        // The white box in DrawTalk is 224 by 36, and the text starts 4 in from its left and top.
        // This size leaves 4 on the right and ends level with the bottom.
        talk_.SetSize(kInner - 8, 32);
        talk_.AdjustSize();
        talk_.SetSpeed(600);
        talk_.SetText(kTalk.japanese);
    }

    void OnUpdate() override {
        // Japanese() tells the language before the change, so passing it as the wish for English
        // switches to the other one.
        if (host::Input::Current().MouseUp(0)) Begin(Language::Japanese());
        talk_.Frame();
        // Starts the typewriter over every 200 frames, whether or not it has come to the end.
        if (GetTotalFrames() % 200 == 0) talk_.Reset();
    }

    // The picture has half the pixels, and its balloon all.
    bool DrawMap(Graphics& g, Offscreen& map) const {
        map.Clear(kGrass);
        // Swings between 26 and 86 and is back after about 314 frames. The balloon below uses the
        // same x, and its y of 21 is just above the top of the little car at 22.
        const float x = kMapWidth / 2 + 30 * std::sin(static_cast<float>(GetTotalFrames()) * 0.02f);
        g.FillRect(0, 25, kMapWidth, 4, kWall);
        g.FillRect(x - 2, 22, 4, 5, kBar);
        Balloon(kCheer.japanese, Balloon::Blue).Draw(g, x, 21);
        return true;
    }

    void DrawTalk(Graphics& g, float y) {
        // A page is the visible height and one line space, since that space also lies between the
        // last line of a page and the first of the next.
        const int32_t page = talk_.GetRenderingHeight() + talk_.GetLineSpace();
        g.FillRect(kLeft, y, kInner, 36, kBox);
        // The division drops the rest, so the text jumps by whole pages: with a page of 36, a next
        // height of 30 gives 0 and one of 40 gives 36.
        talk_.Draw(g, kLeft + 4, y + 4, static_cast<float>(talk_.GetNextHeight() / page * page));
    }

    void OnDraw() override {
        Canvas& canvas = Canvas::GetInstance();
        Graphics* g = canvas.BeginPaint();
        if (!g) return;
        // Set up only once BeginPaint has given a Graphics, and then carried out on every way out
        // of the method.
        const Finally endPaint([&] { canvas.EndPaint(); });
        // Comes before the scaling, because the window's size is in its own pixels; from the next
        // line on, lengths are those of the 240 wide sheet.
        g->FillRect(0, 0, static_cast<float>(GetWidth()), static_cast<float>(GetHeight()), kPaper);
        g->Scale(GetScaleRatio());
        g->FillRect(0, 0, kWidth, 20, kBar);
        g->SetColor(kBox);
        g->DrawStringShadow(kTitle.japanese, kWidth / 2, 10, kInk,
                            Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE);
        // The parts are stacked by these fixed heights, so one that grows has to push down those
        // below it: the balloons, for one, take 260 to 344, and the picture follows at 352.
        DrawTags(*g, 24);
        DrawWrapped(*g, 112);
        DrawShrunk(*g, 174);
        DrawTalk(*g, 216);
        DrawBalloons(*g, 260);
        g->DrawScaledImage(map_->GetImage(), kLeft, 352, 2 * kMapWidth, 2 * kMapHeight, 0, 0, kMapWidth,
                           kMapHeight);
    }

    // What uses the images goes first, the picture and the pictographs, and the managers that hold
    // resources go last.
    void OnDestroy() override {
        map_->Dispose();
        TextLayout::ClearPictographs();
        for (const Ref<ResourceManager>& manager : ResourceManager::All())
            manager->Dispose();
    }

    TextLayout talk_;
    Ref<Offscreen> map_;
};

}  // namespace

std::shared_ptr<host::Application> MakeTextDemo() {
    const auto show = std::make_shared<TextShow>();
    // The result points at the callbacks but shares the ownership of the show, which therefore
    // lives as long as anyone holds the result.
    return {show, &show->Callbacks()};
}

}  // namespace tarnwick::demo
