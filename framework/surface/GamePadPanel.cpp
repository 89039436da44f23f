// What the pad has for developers while Config::DEBUG is on: small keys that switch helpful displays, the
// time of the build, and the top form's type and state. With Config::PTW, for testers, there are only a few
// keys.
#include <algorithm>

#include "base/common/cfg/Config.h"
#include "base/java/lang/JSystem.h"
#include "base/teskel/form/ScreenCapture.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/text/Language.h"
#include "framework/form/FormManager.h"
#include "framework/surface/VfGamePad.h"
#include "host/input/Input.h"

namespace tarnwick::velto::framework::surface {

using common::cfg::Config;
using form::FormManager;
using form::VfFormBase;
using java::lang::JSystem;
using teskel::form::ScreenCapture;
using teskel::surface::TouchOption;
using teskel::ui::Canvas;
using teskel::ui::Graphics;
using teskel::util::Log;
using Pad = VfGamePad;

namespace {

constexpr int32_t kNoKey = -1;
constexpr int32_t kTextSize = 7;

using KeyRow = std::array<int32_t, 6>;
// Indexed by optionPage_ through at(), which throws for a page that isn't here. ID_OPTION ends
// every page, so the key that shows the page number keeps its cell when the page changes.
constexpr std::array<KeyRow, 3> kPages{{
    {Pad::ID_HITTEST, Pad::ID_DEBUG, Pad::ID_SKIP, Pad::ID_INFO, Pad::ID_HIDE, Pad::ID_OPTION},
    {Pad::ID_CAPTCHA, Pad::ID_PAUSE, Pad::ID_SLOW, Pad::ID_PROFILE, Pad::ID_TRANSLATE, Pad::ID_OPTION},
    {Pad::ID_LAYOUT, Pad::ID_FPS, kNoKey, kNoKey, kNoKey, Pad::ID_OPTION},
}};
constexpr KeyRow kTesterRow{kNoKey, Pad::ID_DEBUG, kNoKey, Pad::ID_SKIP, Pad::ID_TRANSLATE, kNoKey};
constexpr KeyRow kConsoleRow{Pad::ID_HITTEST, Pad::ID_PAUSE, Pad::ID_SLOW,
                             Pad::ID_PROFILE, Pad::ID_HIDE,  kNoKey};

// On the full pad: two rows of two.
constexpr std::array<std::array<int32_t, 4>, 3> kFullPadPages{{
    {Pad::ID_DEBUG, Pad::ID_HITTEST, Pad::ID_HIDE, Pad::ID_OPTION},
    {Pad::ID_INFO, Pad::ID_CAPTCHA, Pad::ID_PROFILE, Pad::ID_OPTION},
    {Pad::ID_LAYOUT, kNoKey, kNoKey, Pad::ID_OPTION},
}};

// On the panel of the tiny pad.
constexpr int32_t DEBUGPANEL_COMMANDS[] = {Pad::ID_CAPTCHA, Pad::ID_DEBUG, Pad::ID_HIDE,      Pad::ID_LAYOUT,
                                           Pad::ID_PAUSE,   Pad::ID_INFO,  Pad::ID_TRANSLATE, Pad::ID_HITTEST,
                                           Pad::ID_PROFILE, Pad::ID_SKIP};

// Written in the format that ReadCaption parses; "skip||0,255,0,64" sets a tint but no text
// colour. DrawFace looks up the bare text in commandVisibility_, so renaming a caption cuts it off
// from its entry there.
constexpr std::pair<int32_t, std::u16string_view> kCaptions[] = {
    {Pad::ID_DEBUG, u"debug|200,0,0"},
    {Pad::ID_SKIP, u"skip||0,255,0,64"},
    {Pad::ID_DIALOG, u"dialog||0,255,0,64"},
    {Pad::ID_HITTEST, u"hittest"},
    {Pad::ID_SLOW, u"slow|128,0,128|0,255,0,64"},
    {Pad::ID_LAYOUT, u"viewport"},
    {Pad::ID_PAUSE, u"pause"},
    {Pad::ID_CAPTCHA, u"captcha"},
    {Pad::ID_HIDE, u"hide"},
    {Pad::ID_INFO, u"info"},
    {Pad::ID_TRANSLATE, u"localize"},
    {Pad::ID_PROFILE, u"profiler"},
    {Pad::ID_SKIP2, u"skip"},
    {Pad::ID_FPS, u"fps"},
};

bool AreThreeFingersDown() {
    const auto down = [](const host::Touch& touch) {
        return touch.phase != host::Touch::Phase::Ended && touch.phase != host::Touch::Phase::Cancelled;
    };
    return std::ranges::count_if(host::Input::Current().Touches(), down) >= 3;
}

// On a console's title: the build's time, and for how long the button that fetches a save has been held.
void DrawConsoleNotes(Graphics& g) {
    // The same number stands in the <btn=8,0> tag of the text below, and the two have to change
    // together.
    constexpr int32_t kFetchButton = 8;
    const auto top = As<VfFormBase>(FormManager::GetInstance().GetTopForm());
    if (!top || top->FormStyle != form::FormStyles::Title) return;
    const String held = String::Of(Canvas::GetInstance().GetJoystickPressCount(kFetchButton));
    const auto font = teskel::ui::pushed::FontSize(g, kTextSize);
    g.SetColor(Graphics::BLACK);
    g.DrawStringBold(u"BUILD TIME  " + Config::BUILD_TIMESTAMP, 2, 8, Graphics::WHITE);
    g.DrawStringBold2(teskel::util::Language::LT(u"<btn=8,0> : セーブデータ受信") + u"(" + held + u")", 2, 25,
                      Graphics::WHITE);
}

}  // namespace

void VfGamePad::Updated() {
    constexpr int32_t kMiddleButton = 2;
    onDebugKey_ =
        host::Input::Current().KeyDown(host::key::F1) || host::Input::Current().MouseDown(kMiddleButton);
}

void VfGamePad::StepPanel() {
    constexpr int64_t kHeadStartMillis = 50;  // so that its first frame shows a move
    const int64_t now = JSystem::CurrentTimeMillis();
    // The exchange runs on each call, even while the panel is sliding. A press made during a slide
    // is used up by it and doesn't start another one when the slide ends.
    const bool keyIsNew = !std::exchange(mouseDown_, onDebugKey_) && onDebugKey_;
    const bool rests = panelState_ == PanelStates::Show || panelState_ == PanelStates::Hide;
    if (rests && (keyIsNew || AreThreeFingersDown())) {
        panelState_ = panelState_ == PanelStates::Show ? PanelStates::Return : PanelStates::Pull;
        // Setting the start back also shortens the slide by as much. If PANELTIMELENGTH were 200,
        // the panel would begin a quarter of the way in and arrive after 150 milliseconds.
        panelBeginTime_ = now - kHeadStartMillis;
    } else if (!rests && now - panelBeginTime_ >= PANELTIMELENGTH) {
        panelState_ = panelState_ == PanelStates::Pull ? PanelStates::Show : PanelStates::Hide;
    }
}

// ---- Keys

// Null for a button without one.
String VfGamePad::DeveloperCaption(int32_t id) const {
    const FormManager& forms = FormManager::GetInstance();
    // The captions that depend on a state are tried before the table, which has its own entries
    // for ID_SLOW and ID_PAUSE.
    if (id == ID_SLOW && forms.IsSlow()) return u"<slow>|128,0,128|0,255,0,64";
    if (id == ID_PAUSE && forms.IsPause()) return u"play";
    // Pages count from 0 but are shown from 1: optionPage_ 0 with optionPageMax_ 3 reads "1 / 3".
    if (id == ID_OPTION)
        return String::Of(optionPage_ + 1) + u" / " + String::Of(optionPageMax_) +
               u"|255,255,255|200,0,0,128";
    for (const auto& [key, caption] : kCaptions)
        if (key == id) return String(caption);
    return nullptr;
}

void VfGamePad::AddDeveloperKey(Graphics& g, int32_t id, float x, float y, int32_t anchor, int32_t flags) {
    // A gap ends here, before AddTouch looks for a row. The callers have counted its cell already,
    // so the keys after it keep their places.
    if (id == kNoKey) return;
    // Both skip keys send KEY_4. A key with the value 0 can be told apart only by its id.
    const int32_t key = id == ID_DEBUG ? Canvas::KEY_0 : id == ID_SKIP || id == ID_SKIP2 ? Canvas::KEY_4 : 0;
    AddTouch(g, x, y, id, key, true, TouchOption::Create(flags), anchor);
}

void VfGamePad::DrawDeveloperKeys(Graphics& g, const Rect& strip) {
    if (ScreenCapture::IsCapturing()) return;
    constexpr int32_t kCornerKeysAbove = 55;
    // The helpers' own drawing stays out of the draw call log. The old setting comes back on any
    // way out of this method, an exception included.
    const Finally logAgain(
        [logging = std::exchange(Log::IsLoggingDrawCall, false)] { Log::IsLoggingDrawCall = logging; });
    if (Style == Styles::Plain) {
        DrawKeyRow(g, strip);
    } else if (Style == Styles::Full) {
        DrawFullPadKeys(g, strip);
    } else if (Style == Styles::Tiny || !Config::PTW) {
        DrawPanel(g);
    } else if (FormManager::GetInstance().GetFormsNum() == 1) {
        // Testers get two corner keys in place of the panel, and just while a single form is open.
        const float y = GetGameHeight() - kCornerKeysAbove;
        AddDeveloperKey(g, ID_DEBUG, 5, y, Graphics::ANCHOR_LEFT);
        AddDeveloperKey(g, ID_SKIP, GetGameWidth() - 5, y, Graphics::ANCHOR_RIGHT);
    }
    DrawBuildTime(g, strip);
}

// The panel slides in from the top, over the view.
void VfGamePad::DrawPanel(Graphics& g) {
    constexpr int32_t kMiddle = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE;
    const int32_t width = GetGameWidth();
    if (panelState_ == PanelStates::Hide) return;
    // While the keys are hidden, this strip at the top is what remains of the panel, without any
    // picture.
    if (hide_) return AddHideArea({0, 0, width, 32}, 0);
    if (FormManager::GetInstance().IsFormChanging()) return;

    const auto millis = static_cast<float>(JSystem::CurrentTimeMillis() - panelBeginTime_);
    // Clamped because time runs on while the panel rests, and because a slide may be past its end
    // before StepPanel has changed the state.
    const float slid = std::clamp(millis / PANELTIMELENGTH, 0.0f, 1.0f);
    const float outside = panelState_ == PanelStates::Show   ? 0
                          : panelState_ == PanelStates::Pull ? 1 - slid
                                                             : slid;
    // The part outside lies above the screen, and the keys move along on the middle line y. A
    // height of 20 with a quarter outside gives a top of -5 and a y of 5.
    const float top = -DEBUGPANEL_HEIGHT * outside, y = top + DEBUGPANEL_HEIGHT / 2;
    g.FillRect(0, top, width, DEBUGPANEL_HEIGHT, Graphics::GetColorOfRGB(0, 0, 0, 64));

    if (Style == Styles::Tiny) {
        for (int32_t i = 0; const int32_t id : DEBUGPANEL_COMMANDS)
            AddDeveloperKey(g, id, width / 18 + i++ * (width / 9), y, kMiddle,
                            TouchOption::FLAG_TOP_PRIORITY);
        return;
    }
    // A console always shows the same row, which has no key for turning pages, unless the program
    // runs in the editor.
    const KeyRow& row = Config::IsConsole() && !Config::TESKEL_EDITOR ? kConsoleRow : kPages.at(optionPage_);
    for (int32_t i = 0; const int32_t id : row)
        AddDeveloperKey(g, id, GetDivisionArea(width / 2 - 97, width / 2 + 137, 0, i++, 7).Center, y,
                        kMiddle);
}

void VfGamePad::DrawKeyRow(Graphics& g, const Rect& strip) {
    if (plainSize_ == PlainSize::Mini || hide_ || FormManager::GetInstance().IsFormChanging()) return;
    const auto add = [&](int32_t cell, int32_t id) {
        AddDeveloperKey(g, id, GetDivisionArea(strip.X + 3, strip.Right() - 3, 0, cell, 7).Center,
                        strip.Bottom() - 19, Graphics::ANCHOR_CENTER);
    };
    // Cell 0 is reserved for this handle. The six entries of a row take cells 1 to 6 whether or
    // not it is offered, so they don't shift.
    if (OffersFullPad()) add(0, ID_PAD_MINI);
    for (int32_t cell = 1; const int32_t id : Config::PTW ? kTesterRow : kPages.at(optionPage_))
        add(cell++, id);
}

void VfGamePad::DrawFullPadKeys(Graphics& g, const Rect& strip) {
    constexpr int32_t kRightColumn = 30, kRowStep = 22;
    const int32_t top = strip.Y + 50;
    if (hide_) return AddHideArea({1, top, 55, 40}, 0);
    // Placed before the check for testers, who get this key and ID_DEBUG but no pages.
    AddDeveloperKey(g, ID_SKIP2, 188, top + 3, 0);
    if (Config::PTW) return AddDeveloperKey(g, ID_DEBUG, 1, top, 0);
    const int32_t leftColumn = optionPage_ == 0 ? 1 : 0;
    for (int32_t i = 0; const int32_t id : kFullPadPages.at(optionPage_)) {
        // The entries fill the rows from left to right: number 3 lands in the right column at top
        // + 22. The counter is read twice in this call, so it is raised in a statement of its own.
        AddDeveloperKey(g, id, i % 2 == 0 ? leftColumn : kRightColumn, top + i / 2 * kRowStep, 0);
        i++;
    }
}

// ---- Texts

void VfGamePad::DrawBuildTime(Graphics& g, const Rect& strip) const {
    if (Config::TESKEL_EDITOR || !IsBootShown()) return;
    if (Style == Styles::Full) {
        DrawOutlined(g, u"BUILD TIME", strip.Right() - 32, strip.Y + 78, kTextSize, Graphics::ANCHOR_CENTER);
        DrawOutlined(g, u"" + Config::BUILD_TIMESTAMP, strip.Right() - 32, strip.Y + 88, kTextSize,
                     Graphics::ANCHOR_CENTER);
        return;
    }
    if (Style == Styles::Overlap && Config::IsConsole()) return DrawConsoleNotes(g);
    float y = strip.Bottom() - 2.5f;
    // With the strip's bottom at 100 the text stands at 97.5. Visible keys lift it to 78; with
    // hidden keys it goes to 75.5 if the full pad is offered and otherwise stays at 97.5.
    if (Style == Styles::Plain)
        y -= !hide_ ? 19.5f : OffersFullPad() ? 22 : 0;  // above the keys or the handle
    DrawOutlined(g, u"BUILD TIME  " + Config::BUILD_TIMESTAMP, strip.Center().X, y, kTextSize,
                 Graphics::ANCHOR_CENTER | Graphics::ANCHOR_BOTTOM);
}

void VfGamePad::DrawInformation(Graphics& g) const {
    if (!infomation_ || hide_ || ScreenCapture::IsCapturing()) return;
    const auto top = As<VfFormBase>(FormManager::GetInstance().GetTopForm());
    if (!top) return;
    // A type or state of -1 counts as unset and is left out. A state without a type still shows
    // its colon.
    String text = top->type_ != -1 ? top->type_.ToString() : u"";
    if (top->state_ != -1) text = text + u":" + top->state_.ToString();
    const bool steps = Canvas::GetInstance().GetMouseWheelMode() == Canvas::kWheelSteps;
    DrawOutlined(g, text, 30, 0.5f, kTextSize, Graphics::ANCHOR_DEFAULT);
    DrawOutlined(g, u"WheelMode [" + (steps ? String(u"十字") : u"ｽﾞｰﾑ") + u"]", 30, 8.5f, kTextSize,
                 Graphics::ANCHOR_DEFAULT);
}

}  // namespace tarnwick::velto::framework::surface
