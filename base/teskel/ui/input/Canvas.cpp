// The canvas's start, its screen, and the services of the device that forms reach through it.
#include "base/teskel/ui/input/Canvas.h"

#include "base/common/cfg/Config.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/form/ScreenCapture.h"
#include "base/teskel/graphics/Offscreen.h"
#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/surface/SurfaceManagerBase.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/input/Keypad.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/text/Language.h"
#include "host/device/Device.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using common::cfg::Config;
using graphics::Offscreen;
using native::VeltoPlugin;
using util::Language;
using util::Log;

// Null until the constructor has finished its work, and null again once the destructor runs. Being
// atomic, it can be read from another thread by GetInstance(false), which never creates the
// canvas.
std::atomic<Canvas*> theCanvas;

// Stripes of two colours, each one step nearer than the one before: where steps are lost, two rows are alike.
bool TellsDepthsApart() {
    constexpr int32_t kSide = 32;
    const auto make = [](int32_t color) {
        Ref<Image> image = Image::CreateImage(kSide, kSide, Image::Format::RGB24);
        image->Clear(color);
        return image;
    };
    const Ref<Image> stripes[] = {make(Graphics::RED), make(Graphics::LIME)};
    const Ref<Image> result = make(Graphics::BLACK);
    // Runs on every way out, also when the drawing throws, but not before the pixels below have
    // been read.
    const Finally dispose([&] {
        for (const Ref<Image>& image : {stripes[0], stripes[1], result})
            image->Dispose();
    });
    // Each stripe image is as tall as the target and starts one row lower than the one before, so
    // it covers everything from its own row down. When each later image wins, row 0 stays red, row
    // 1 lime, row 2 red, and so on to the last row.
    Offscreen::Render(result, [&](Graphics& g, Offscreen& target) {
        target.Clear(Graphics::BLACK);
        for (int32_t row = 0; row < kSide; row++)
            g.DrawImage(stripes[row % 2], 0, static_cast<float>(row));
        return true;
    });
    const auto colorOf = [&](int32_t row) { return Graphics::ColorToRgb(result->GetPixel(kSide / 2, row)); };
    // Neighbours are compared with each other and not with RED and LIME, so the answer doesn't
    // hang on the exact colours that come back.
    for (int32_t row = 1; row < kSide; row++)
        if (colorOf(row) == colorOf(row - 1)) return false;
    return true;
}

String WithLanguage(const String& url) {
    const String parameter =
        (url.Contains(u"?") ? String(u"&_lh=") : String(u"?_lh=")) + Language::GetLanguageCode();
    // The parameter has to stand before the fragment, or it would become part of it. With the code
    // "ja", "page?x=1#top" becomes "page?x=1&_lh=ja#top", and "page" becomes "page?_lh=ja".
    const int32_t mark = url.LastIndexOf(u'#');
    return mark < 0 ? url + parameter : url.Substring(0, mark) + parameter + url.Substring(mark);
}

// Only a phone understands the store's own addresses. A browser needs the address of its page.
String ForBrowser(const String& url) {
    const String prefix = u"market://details?id=";
    const int32_t at = url.IndexOf(prefix);
    if (at < 0) return url;
    const std::u16string_view rest = url.View().substr(static_cast<size_t>(at + prefix.Length()));
    // The id ends at the first character outside this set, or with the address. "a.b&x=1" gives
    // "a.b", so further parameters are dropped, among them the language that OpenBrowser has added
    // before.
    const String id(rest.substr(
        0, rest.find_first_not_of(u"abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789._<>")));
    if (id.Length() == 0) return url;
    return Config::STORE_DETAILS + id +
           u"&referrer=utm_source%3Dappli%26utm_medium%3Dhouse_ad%26utm_campaign%3Dgm" +
           String::Of(Config::PID);
}

}  // namespace

Canvas& Canvas::GetInstance() {
    static Canvas canvas;
    return canvas;
}

// With false it only looks: the answer is null before the first GetInstance() and after the canvas
// has been destroyed.
Canvas* Canvas::GetInstance(bool make) {
    return make ? &GetInstance() : theCanvas.load();
}

Canvas::Canvas() {
    Init();
    // Set last, so nobody gets a half-made canvas through GetInstance(false). Code called by Init
    // must not ask for GetInstance() either, since the static object is still being built then.
    theCanvas = this;
}

Canvas::~Canvas() {
    theCanvas = nullptr;
}

void Canvas::Init() {
    // Assigning a fresh value to each base part resets it without touching the others. The surface
    // manager, the background colour and the paint context are not reset here.
    static_cast<SoftLabels&>(*this) = {};
    static_cast<InputGuards&>(*this) = {};
    static_cast<JoystickState&>(*this) = {};
    static_cast<PointerSampler&>(*this) = {};
    lastInputDevice_ = InputDevices::Unknown;
    joystickSkip_ = false;
    // The whole KeyState is replaced, which also empties the key groups and brings back the usual
    // intervals. InitKeyGroups only appends, so it must come after this. debugAtStart keeps the
    // setting as it is now, because DecideJoystickKeys switches Config::DEBUG while the program
    // runs.
    keys_ = {.keypad = New<Keypad>(),
             .selectIsAButton = Config::USE_FORMEDITOR || Config::FRAMEWORK,
             .debugAtStart = Config::DEBUG};
    InitKeyGroups();
    InitJoystick();
    SetScreenPointer(static_cast<float>(GetWidth() / 2), static_cast<float>(GetHeight() / 2));
    aspectRatio_.reset();
}

void Canvas::InitJoystick() {
    joystickPointerAsobi_ = kPointerAsobi;
    joystickPointer_ = {};
    joystickKeyReverse_ = hasJoystick_ = false;
    InitGlyphs();
}

void Canvas::ProbeDepth() {
    constexpr int32_t kFine = 24, kCoarse = 16;
    // The fine depth is in force while the probe draws, and is taken back if the probe fails. The
    // conditions go from cheap to costly: a device without 24 bits, or the low depth test, never
    // gets as far as drawing.
    Offscreen::DepthBits = Graphics::DepthBits = kFine;
    if (!VeltoPlugin::SupportsDepth24() || Config::LOWDEPTH_TEST || !TellsDepthsApart())
        Offscreen::DepthBits = Graphics::DepthBits = kCoarse;
}

// ---- The screen

std::span<const Ref<surface::SurfaceBase>> Canvas::Surfaces() const {
    // Before the screen is laid out the list is empty, so callers must test for that before they
    // take the first surface.
    if (!surfaceManager_) return {};
    return surfaceManager_->GetSurfaceList();
}

int32_t Canvas::GetWidth() const {
    return VeltoPlugin::GetWidth();
}

int32_t Canvas::GetHeight() const {
    if (!aspectRatio_) return VeltoPlugin::GetHeight();
    // The ratio is a percentage: 16 to 9 is kept as 56.25, and a width of 1920 gives 1080. The
    // added 0.01 lifts a product that rounding left just below a whole number, such as 1079.9999.
    return ToInt(*aspectRatio_ * static_cast<float>(GetWidth()) / 100 + 0.01f);
}

void Canvas::SetAspectRatio(int32_t width, int32_t height) {
    aspectRatio_ = static_cast<float>(height) * 100 / static_cast<float>(width);
}

void Canvas::Fullscreen(bool on) {
    // A request made during a capture is dropped, not kept for later.
    if (!form::ScreenCapture::IsCapturing()) VeltoPlugin::Fullscreen(on);
}

bool Canvas::IsFullscreen() {
    return VeltoPlugin::IsFullscreen();
}

int32_t Canvas::GetStatusBarHeight() {
    return VeltoPlugin::GetStatusBarHeight();
}

int32_t Canvas::GetStatusBarPosition() {
    return VeltoPlugin::GetStatusBarPosition();
}

// ---- The device

void Canvas::Vibrator(int32_t millis) {
    Vibrator({0, millis});
}

void Canvas::Vibrator(bool on) {
    constexpr int32_t kMillis = 100;
    // False does not stop a vibration that is running; it merely starts none.
    if (on) Vibrator(kMillis);
}

void Canvas::Vibrator(const std::vector<int64_t>& pattern) {
    VeltoPlugin::Vibrator(pattern);
}

String Canvas::ImeOnBlock(const String& text, int32_t displayMode, int32_t inputMode) {
    return VeltoPlugin::ImeOnBlock(text, displayMode, inputMode);
}

bool Canvas::OpenBrowser(const String& url) {
    // The fields of an address may hold the keys of the player's account.
    const auto forLog = [](const String& address) { return (address + u"").Split(u'?').front(); };
    bool opened = false;
    try {
        const bool toStore = Config::JUMP_TO_PLAY_STORE && url == Config::URL_SITE;
        const String wanted = toStore ? Config::STORE_DETAILS + VeltoPlugin::GetPackageName() : url;
        // The lambda borrows local variables. That holds because its result is returned here, so
        // the call can't come back before it has run.
        opened = IApplication::RunOnUiThread([&] {
            form::FormManagerBase::ProcessEvent(AppEventType::Browser, {wanted});
            // Noted before the browser is asked, so the frame is kept even if the opening fails.
            lastOpenBrowserFrame_ = IApplication::TotalFrames();
            // The language goes in first and the store address is rewritten after it. The event
            // above gets the address without either change.
            const String address = ForBrowser(WithLanguage(wanted));
            Log::Info(u"[OpenURL] " + forLog(address));
            return host::Device::Current().OpenAddress(address.ToUtf8());
        });
    } catch (const std::exception& error) {
        Log::Info(error);
    }
    // Reached both when the device refuses and when something throws, since opened is still false
    // then.
    if (!opened) Log::Info(u"ブラウザの起動に失敗しました。" + forLog(url));
    return opened;
}

bool Canvas::JumpReview() {
    // The page is asked for in Japanese or English only. OpenBrowser still adds its own "_lh"
    // field with the player's language code.
    const String language = Language::Japanese() ? String(u"ja") : String(u"en");
    return OpenBrowser(Config::REVIEW_ROOT + u"/?gid=" + String::Of(Config::PID) + u"&lh=" + language +
                       u"&action=write-review");
}

}  // namespace tarnwick::velto::teskel::ui
