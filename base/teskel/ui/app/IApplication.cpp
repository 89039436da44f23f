/*
 * Takes the game from its start through its frames to its end. Awake and Start go through RunBoot,
 * and an error it stores in `bootError_` then replaces both updating and drawing. Otherwise Update
 * steps the game, LateUpdate serves the UI thread's queue once more, and OnGUI handles input,
 * draws, and leaves the rest of the frame to the other threads. These three also ask
 * CheckTermination, so the program ends soon after its last form is gone. Terminate cleans up and
 * raises `termination_`; leaving the frame loop is a separate step that follows it.
 */
#include "base/teskel/ui/app/IApplication.h"

#include <algorithm>

#include "base/Finally.h"
#include "base/Number.h"
#include "base/R/Library/Veltolib.h"
#include "base/java/lang/JSystem.h"
#include "base/java/lang/JThread.h"
#include "base/java/net/URLEncoder.h"
#include "base/teskel/ad/AdMobView.h"
#include "base/teskel/ad/AdvertisingId.h"
#include "base/teskel/analytics/AnalyticsTracker.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/form/GameoverForm.h"
#include "base/teskel/form/ScreenCapture.h"
#include "base/teskel/graphics/Offscreen.h"
#include "base/teskel/io/Http.h"
#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/system/VeltoAccount.h"
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/system/notification/ui/NotifyManager.h"
#include "base/teskel/ui/app/ApplicationManager.h"
#include "base/teskel/ui/app/CommonControl.h"
#include "base/teskel/ui/app/Dialog.h"
#include "base/teskel/ui/app/SplashScreen.h"
#include "base/teskel/ui/draw/DrawLog.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/image/Image.h"
#include "base/teskel/ui/input/ActionReplay.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/input/KInput.h"
#include "base/teskel/ui/input/SteamInputManager.h"
#include "base/teskel/ui/input/XboxManager.h"
#include "base/teskel/ui/sound/SoundPlayer.h"
#include "base/teskel/ui/sprite/Seb.h"
#include "base/teskel/ui/text/Balloon.h"
#include "base/teskel/util/diagnostics/DisplayMetrics.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/diagnostics/Profiler.h"
#include "base/teskel/util/diagnostics/VeltoException.h"
#include "base/teskel/util/reflection/BaseTypes.h"
#include "base/teskel/util/social/Trophy.h"
#include "base/teskel/util/text/Language.h"
#include "base/teskel/util/time/ClockTime.h"
#include "host/Clock.h"
#include "host/Errors.h"
#include "host/device/Device.h"
#include "host/device/Http.h"
#include "host/files/Files.h"
#include "host/files/Preferences.h"
#include "host/input/Controls.h"
#include "host/input/Input.h"

namespace tarnwick::velto::teskel::ui {

using analytics::AnalyticsTracker;
using common::cfg::Config;
using form::FormManagerBase;
using host::Clock;
using host::GuiEvent;
using java::lang::JSystem;
using java::lang::JThread;
using java::net::URLEncoder;
using native::VeltoPlugin;
using system::VeltoBase;
using system::notification::ui::NotifyManager;
using type::Size;

namespace {

constexpr int64_t kBootErrorMillis = 3000;
constexpr int32_t kSettlingFrames = 20;   // in which a device may still move its bars
constexpr int32_t kFramesForBrowser = 3;  // the browser opens only while the program runs
constexpr float kPostSeconds = 10;        // for the online service to answer

// Made at the first call, so it does not depend on the order in which static objects are built.
// SetCommonControl swaps the object behind this reference.
Ref<CommonControl>& TheCommonControl() {
    static auto control = New<CommonControl>();
    return control;
}

// The game also runs without them.
void LoadLibraryPictures() {
    try {
        R::Library::Veltolib::Load();
    } catch (const std::exception& error) {
        util::Log::Survived(u"the library's pictures", error);
    }
}

// An application that starts again finds its static fields as they were at its first start.
void BeginFromFirstState() {
    // The copy is kept per assembly name: the first start under a name finds none and makes it, a
    // later one takes the fields back from it.
    const String name = ApplicationManager::currentAssemblyName();
    if (ApplicationManager::CheckBackupedStaticFields(name))
        return ApplicationManager::RestoreStaticFields(name);
    ApplicationManager::BackupStaticFields(name);
}

String TextOfBootError(const std::exception_ptr& error) {
    // Throwing the error again lets the handlers sort it by type. They are tried from the top, so
    // the two known kinds show their own message and the rest get the general description. The
    // error must be a std::exception, as RunBoot hands over; anything else would leave this
    // function.
    try {
        std::rethrow_exception(error);
    } catch (const util::SignInException& known) {
        return known.Message();
    } catch (const util::VeltoException& known) {
        return known.DisplayMessage().Replace(u"<br>", u"\n");
    } catch (const std::exception&) {
        return DescribeError(error);
    }
}

// `usual` is the answer when nothing is stored under the key. Any stored text but "on" means off.
bool IsDeveloperSwitchOn(std::string_view key, std::string_view usual) {
    return host::Preferences::Main().GetText(key, usual) == "on";
}

// `since` remembers from call to call when the hold began; 0 while there is none.
bool IsHeldLongerThan(int64_t millis, bool held, int64_t& since) {
    const int64_t now = JSystem::CurrentTimeMillis();
    // A hold that begins at 10000 sets `since` to 10000 and keeps it; with 400 ms the answer turns
    // true at 10401 and stays so until the release sets `since` back to 0.
    since = !held ? 0 : since == 0 ? now : since;
    return held && now - since > millis;
}

int64_t MillisSince(int64_t ticks) {
    return (Clock::Ticks() - ticks) / (Clock::kTicksPerSecond / 1000);
}

}  // namespace

IApplication::IApplication(const GameValues* settings) : settings_(settings) {
    instance_ = this;
    SetCreating(true);
    Canvas::lastOpenBrowserFrame_ = -1;  // frames are counted anew
}

IApplication::~IApplication() {
    Balloon::ClearTemplate();
    R::Library::Veltolib::resource = nullptr;  // while there still is a drawing device
    util::Language::InitStaticFields();
    AnalyticsTracker::Reset();
    ad::AdMobView::Reset();
    form::ScreenCapture::Reset();
    SplashScreen::Dispose();
    // Another application may have taken the place since; its entry has to stay.
    if (instance_ == this) instance_ = nullptr;
}

// ---- Start

// An error of the start takes the place of the game: it is shown for a while, then the program ends. A device
// with dialogs of its own shows it in one.
void IApplication::RunBoot(const std::function<void()>& step) {
    // Once a step has failed, or its error dialog has ended the application, later steps are left
    // out: after a failed Awake, Start does nothing.
    if (!bootError_.IsNull() || termination_) return;
    try {
        step();
    } catch (const std::exception&) {
        const std::exception_ptr error = std::current_exception();
        // The device's own dialog needs no frames of the game, so Error can show it now. Otherwise
        // the text in `bootError_` makes Update and OnGUI show it instead of the game.
        if (host::OnDevice() && !Config::GUI_DIALOG) return Error(error);
        bootError_ = TextOfBootError(error);
        host::Errors::Note("the start", bootError_.ToUtf8());
    }
}

void IApplication::Awake() {
    RunBoot([this] {
        SetUiThread();
        util::RegisterBaseTypes();
        host::Input::Current().SetMultiTouch(true);
        // Comes before the steps that read Config. The switches for a run without a device are
        // laid over these values afterwards.
        Config::Create(settings_);
        SetCreating(false);
        // Without a device around the game, the game draws what the device would show.
        if (!host::OnDevice())
            Config::GUI_DIALOG = Config::GUI_INPUTPANEL = Config::FORM_LANGUAGESELECT = true;
        host::Input::Current().SetControllers(Config::JOYSTICK_ENABLE);
        host::Input::Current().SetEditorAxes(Config::TESKEL_EDITOR);
        XboxManager::Create();
        OnAwake();
        ActionReplay::Create();
        OnConfigure();

        VeltoPlugin::Init(util::Language::Get(), Config::PRINT);
        VeltoPlugin::CancelNotifications(true, false);
        VeltoPlugin::SetNotificationBackground(false);
        AnalyticsTracker::Setup();
        VeltoPlugin::Fullscreen(false);
        util::DisplayMetrics::Update();
        Canvas::GetInstance().Init();
        ad::AdMobView::UpdateAdMobView();
        RunOnUpdate(Canvas::ProbeDepth);
        ActionReplay::Init();
        // Before OnCreate, so that the game's own set-up begins from the saved fields and isn't
        // undone by them.
        if (Config::MULTIPLE_PACKAGE) BeginFromFirstState();
        OnCreate();
        OnLoadResources();
        LoadLibraryPictures();
        util::Language::SetTranslateEnable(Config::TRANSLATE && Config::LANG_EN_ENABLE);
        // The sign of SPLASH plays no part here: 1 and -1 both start the splash screen. Until it
        // is disposed, Update leaves out Step, and Draw shows it in place of the game.
        if (Config::APPLI_TYPE == Config::APPLITYPE_STEAM && std::abs(Config::SPLASH) == 1)
            SplashScreen::Start();
    });
}

void IApplication::Start() {
    RunBoot([this] {
        util::Language::Init();
        VeltoPlugin::Fullscreen(false);
        OnStart();
        OnApplicationFocus(true);
        ad::AdvertisingId::Fetch();
    });
}

void IApplication::UpdateBootError() {
    const int64_t now = JSystem::CurrentTimeMillis();
    // The time runs from the first Update and not from the failure, so a slow start doesn't
    // shorten it. With a first Update at 5000, the end is asked for from 8001 on.
    if (bootErrorBeginTime_ == 0) bootErrorBeginTime_ = now;
    if (now - bootErrorBeginTime_ > kBootErrorMillis) CheckTermination(true);
}

void IApplication::DrawBootError() const {
    const auto width = static_cast<float>(GetWidth()), height = static_cast<float>(GetHeight());
    host::Controls::Box({0, 0, width, height}, {0, 0, 0, 1});
    const host::TextStyle style{.size = ToInt(GetScaleRatio() * 9 / 100)};
    host::Controls::Label({5, 80, width - 10, height - 80}, bootError_.View(), style, false);
}

// ---- The frame

void IApplication::Update() {
    if (!bootError_.IsNull()) return UpdateBootError();
    util::Profiler::FrameUpdate();
    const util::Profiler::Controller sample(util::Profiler::BeginSample(u"Update"));
    XboxManager::Update();
    KInput::Update();
    util::Trophy::Update();
    // As long as the button is held beyond the limit, the rest of the frame is skipped, the game's
    // step included.
    if (SplashScreen::IsDisposed() && AsksForSupport()) return OnSupport();
    if (Config::DEBUG) WatchDebugKeys();
    frameStart_ = Clock::Ticks();
    WatchScreen();
    if (SplashScreen::IsDisposed()) ad::AdvertisingId::Update();
    // CheckTermination sets the counter to 3 when the browser was opened in the same frame. The
    // next two calls of Update only count down to 1, and the third quits.
    if (delayQuitFrames_ > 0) {
        if (delayQuitFrames_ == 1) return host::FrameLoop::Quit();
        delayQuitFrames_--;
        return;
    }
    if (CheckTermination(false)) return;

    KeepResolution();
    totalFrames_++;
    Image::asyncImageTime_ = 0;
    if (frameStart_ - lastUpdateDisplayMetrics_ > Clock::kTicksPerSecond) {
        util::DisplayMetrics::Update();
        lastUpdateDisplayMetrics_ = frameStart_;
    }
    SetUpdating(true);
    const Finally end([] { SetUpdating(false); });
    try {
        if (SplashScreen::IsDisposed()) Step();
        // The copy also keeps the running handler and what it captured alive after it has removed
        // itself; the one in DoProcOnSrv still uses its request then. A handler added meanwhile
        // runs from the next frame on.
        const auto handlers = updated_;  // a handler may remove itself
        for (const auto& [owner, handler] : handlers)
            handler();
    } catch (const std::exception&) {
        Error(std::current_exception());
    }
    if (Config::USE_STEAM) SteamInputManager::Update();
    updateTime_ = MillisSince(frameStart_);
}

void IApplication::Step() {
    constexpr int32_t kTemplateFrame = 5;  // the first frames have enough to do
    if (totalFrames_ >= kTemplateFrame && !Balloon::HasTemplate()) Balloon::MakeTemplate();
    SoundPlayer::GetInstance().UpdateJingle();
    // Work that was handed to the UI thread runs before the game's own step, so OnUpdate already
    // sees its results.
    ExecuteUIMethods();
    ExecuteUpdateMethods();
    OnUpdate();
}

void IApplication::LateUpdate() {
    if (!bootError_.IsNull() || CheckTermination(false) || !SplashScreen::IsDisposed()) return;
    ExecuteUIMethods();
    FormManagerBase* forms = GetFormManager();
    if (Config::TESKEL_EDITOR && forms && KInput::GetKeyDown(host::key::KeypadPlus)) forms->FrameAdvance();
}

// Whether a button on the title was held so long that the player wants to reach the support. Players whose
// title no longer reacts need this way.
bool IApplication::AsksForSupport() {
    constexpr int32_t kButtons[] = {6, 8};
    constexpr int64_t kMillis = 4000;
    Canvas& canvas = Canvas::GetInstance();
    const FormManagerBase* forms = GetFormManager();
    const Ref<form::FormBase> top = forms ? forms->GetTopForm() : nullptr;
    // Only the title form with this left label counts, so the two buttons can be held elsewhere
    // without leading to the support.
    const bool held = top && top->GetTypeName().Contains(u"Title") && canvas.GetSoftLabelL() == u"ｻｲﾄ" &&
                      std::any_of(std::begin(kButtons), std::end(kButtons),
                                  [&](int32_t button) { return canvas.GetJoystickButton(button); });
    return IsHeldLongerThan(kMillis, held, beginJoystickTime_);
}

// Q switches translation on and off. Held for a moment, the left trigger is the left soft key of a screen,
// and the right one asks to skip; neither counts as a press when it is let go.
void IApplication::WatchDebugKeys() {
    constexpr int64_t kMillis = 400;
    if (KInput::GetKeyDown('q') && !IsOpenGUI() && Config::Platform() == common::cfg::Platforms::Android)
        util::Language::SetTranslateEnable(!util::Language::TranslateEnable());

    Canvas& canvas = Canvas::GetInstance();
    const FormManagerBase* forms = GetFormManager();
    const bool onScreen =
        forms && forms->GetFormsNum() == 1 && !forms->GetTopForm()->GetTypeName().Contains(u"Title");
    // A trigger that has a key assigned keeps that meaning and is left out here.
    const auto isFree = [&](int32_t trigger) { return canvas.GetJoystick2Keycode(trigger) == 0; };
    constexpr int32_t kLeft = Canvas::JOYSTICK_INDEX_ZL, kRight = Canvas::JOYSTICK_INDEX_ZR;

    if (IsHeldLongerThan(kMillis, onScreen && isFree(kLeft) && canvas.GetJoystickPress(kLeft),
                         beginLeftTrigger_)) {
        canvas.KeyClick(Canvas::KEY_SOFT1);
        canvas.SetInputGuardJoystick();
    }
    const bool skips =
        IsHeldLongerThan(kMillis, isFree(kRight) && Canvas::GetJoystickButton(kRight), beginRightTrigger_);
    // True just in the frame in which skipping ends: the old value was true and the new one is
    // false. That frame's number is noted as the guard against the release.
    if (std::exchange(canvas.joystickSkip_, skips) && !skips)
        canvas.inputGuardJoystickAppFrame_ = totalFrames_;
}

// Notices when the system takes or gives space with its bars. Where there are none, it was the player who
// resized the window.
void IApplication::WatchScreen() {
    if (host::Device::Current().StatusBarHeight() <= 0) return;
    const Size screen{VeltoPlugin::GetWidth(), VeltoPlugin::GetHeight()};
    const bool portrait = screen.Width < screen.Height;
    const bool fullscreen = Canvas::IsFullscreen();
    // A landscape size ends the learning of the portrait size. While learning is off, a taller
    // portrait screen outside fullscreen means that the status bar is gone: with 1080 × 2200
    // remembered, 1080 × 2280 sets the flag, and 1080 × 2200 doesn't.
    if (!portrait) updatePortraitSize_ = false;
    if (updatePortraitSize_) {
        if (!fullscreen) portraitSize_ = screen;
    } else if (portrait && !fullscreen && portraitSize_.Height > 0 && portraitSize_.Height < screen.Height) {
        illegalHiddenStatusBar_ = true;
    }

    const int32_t lastHeight = std::exchange(lastScreenHeight_, screen.Height);
    if (lastHeight != 0 && lastHeight != screen.Height && totalFrames_ < kSettlingFrames) touchOffset_ = true;
}

void IApplication::OnGUI(GuiEvent event) {
    if (!bootError_.IsNull()) return DrawBootError();
    if (CheckTermination(false)) return;
    {
        rendering_ = true;
        // The flag falls at the end of this block, before DrawGUI, and also when something inside
        // throws.
        const Finally end([this] { rendering_ = false; });
        if (SplashScreen::IsDisposed()) ExecuteUIMethods();
        // A dialog over the game takes all input, and the game below it stays on the screen.
        if (!IsOpenGUI() || UpdateGUI()) Input(event);
        // The picture is drawn for Repaint alone; other events only bring input. The steps above
        // may have ended the application a moment ago, so `termination_` is looked at again.
        if (event == GuiEvent::Repaint && !termination_) Draw();
    }
    DrawGUI();
    if (event != GuiEvent::Repaint) return;
    renderTime_ = MillisSince(renderBeginTime_);
    WriteDrawLogs();
    if (SplashScreen::IsDisposed()) ServeRestOfFrame();
}

bool IApplication::IsRendering() const {
    return rendering_ || graphics::Offscreen::IsRendering();
}

void IApplication::Input(GuiEvent event) {
    Canvas& canvas = Canvas::GetInstance();
    // A cancelled touch stays cancelled until no finger is left on the screen.
    if (host::Input::Current().Touches().empty()) canvas.touchCancel_ = false;
    if (event != GuiEvent::Repaint && event != GuiEvent::Other) canvas.OnInputUpdate();
}

void IApplication::Draw() {
    const util::Profiler::Controller sample(util::Profiler::BeginSample(u"OnDraw"));
    Seb::ThisFrameRenderAnimation();
    Seb::ResetThisFrameRender();
    Graphics::InitGUIGroup();
    // Closes the group on each way out, also for the splash screen and after an error.
    const Finally endGroup(Graphics::EndGUIGroup);
    if (!SplashScreen::IsDisposed()) return SplashScreen::Draw();
    try {
        OnDraw();
    } catch (const std::exception&) {
        Error(std::current_exception());
        if (FormManagerBase* forms = GetFormManager()) forms->RemoveAllForms();
    }
}

// The rest of the frame is for the other threads, which load and save through the UI thread. It ends early if
// they have asked for nothing during half a frame. In frame time there is nothing to wait for.
void IApplication::ServeRestOfFrame() const {
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    const int32_t fps = forms ? forms->GetTargetFps() : 0;
    if (!Config::FAST_LOADER || fps < 1 || Clock::IsFrameTime()) return;
    // At 50 frames a second, `frame` is 20 ms. If this begins 6 ms into the frame and nobody asks
    // for anything, it ends at 16 ms; a served request moves that to 10 ms after it, but not past
    // 20 ms.
    const int64_t frame = Clock::kTicksPerSecond / fps;
    int64_t lastServed = Clock::Ticks();
    const auto left = [&] {
        return std::chrono::nanoseconds(std::min(frameStart_ + frame, lastServed + frame / 2) -
                                        Clock::Ticks());
    };
    while (left().count() > 0 && WaitForUIMethods(left()))
        if (ExecuteUIMethods() > 0) lastServed = Clock::Ticks();
}

void IApplication::AddUpdatedEvent(const void* owner, std::function<void()> handler) {
    // An owner has one handler at most: a second one for the same owner is ignored, and the first
    // stays. To replace it, RemoveUpdatedEvent has to come first.
    const auto known = std::find_if(updated_.begin(), updated_.end(),
                                    [=](const auto& entry) { return entry.first == owner; });
    if (known == updated_.end()) updated_.emplace_back(owner, std::move(handler));
}

void IApplication::RemoveUpdatedEvent(const void* owner) {
    std::erase_if(updated_, [=](const auto& entry) { return entry.first == owner; });
}

// ---- Focus and pause

namespace {

// Takes up a login whose page was left open. On a desktop the return of the focus already calls
// this; on a phone it waits for the end of the pause.
void ResumeLogin() {
    if (system::VeltoAccount::IsOpendLoginPage()) system::VeltoAccount::Resume();
}

}  // namespace

void IApplication::OnApplicationFocus(bool focus) {
    if (!bootError_.IsNull()) return;
    if (Config::TESKEL_EDITOR && !focus) return;  // a developer looks at the game from his other windows
    isFocus_ = focus;
    if (focus) {
        OnRestart();
        visible_ = true;
        // On a desktop, the browser only takes the focus. The game stays visible and isn't paused.
        if (!host::Device::Current().IsPhone()) ResumeLogin();
        return;
    }
    visible_ = false;
    Deactivate();
    OnStop();
    SoundPlayer::GetInstance().Suspend();
}

void IApplication::OnApplicationPause(bool pause) {
    if (!bootError_.IsNull()) return;
    FormManagerBase* forms = GetFormManager();
    NotifyManager* notices = NotifyManager::GetInstance();
    if (notices) {
        pause ? notices->DoNotify() : notices->DoCancel();
    }
    VeltoPlugin::SetNotificationBackground(pause);
    FormManagerBase::ProcessEvent(pause ? AppEventType::Hidden : AppEventType::Resume);
    if (!pause) AnalyticsTracker::DispatchPageView();
    if (forms) {
        pause ? forms->SuspendForms() : forms->ResumeForms();
    }
    if (pause) {
        Deactivate();
        return OnSuspend();
    }
    // From here on it is the return to the game. The pause may have been long, so waiting
    // connections are sent and the server's time is updated.
    OnResume();
    ResumeLogin();
    StartAsyncConnectThread();
    util::ClockTime::UpdateServerTime();
}

void IApplication::Deactivate() {
    if (FormManagerBase* forms = FormManagerBase::GetInstance()) forms->Deactivate();
}

// ---- The online service

void IApplication::DoProcOnSrv(const String& url, const std::vector<String>& keys,
                               std::function<void(const String& answer)> then) {
    // Two keys x and y give `keyword1=x&keyword2=y`; the numbers begin with 1.
    String form = u"";
    for (size_t i = 0; i < keys.size(); i++) {
        const String number = String::Of(static_cast<int64_t>(i + 1));
        form = form + (i > 0 ? String(u"&") : String(u"")) + u"keyword" + number + u"=" +
               URLEncoder::Encode(keys[i]);
    }
    const String address = io::Http::GetHttpsUrl(url);
    const std::string fields = form.ToUtf8();
    const host::Bytes body(fields.begin(), fields.end());
    const std::shared_ptr<host::HttpRequest> request = host::HttpRequest::Post(address.ToUtf8(), body);

    const float start = host::FrameLoop::Seconds();
    // The request's address is the owner, so several requests can wait side by side; the captured
    // pointer keeps the request alive and its address taken. Update asks once per frame until the
    // request is done or 10 seconds have passed.
    AddUpdatedEvent(request.get(), [this, request, start, then = std::move(then)] {
        const bool done = request->IsDone();
        if (!done && host::FrameLoop::Seconds() - start < kPostSeconds) return;
        // Removed before `then` is called, so that `then` runs at most once, even if it throws.
        RemoveUpdatedEvent(request.get());
        if (!done) util::Log::DebugLog(u"TimeOut");
        if (!done || !request->Error().empty()) return then(u"");
        const host::Bytes& answer = request->Body();
        then(String::FromUtf8({reinterpret_cast<const char*>(answer.data()), answer.size()}));
    });
}

void IApplication::StartAsyncConnectThread() {
    VeltoBase& service = VeltoBase::GetInstance();
    if (!service.IsLogin() || VeltoBase::OfflineMode()) return;
    // The flag is tested last, so it is raised only when there is something to send; exchange lets
    // in just one of two callers.
    if (service.GetAsyncConnectNum() < 1 || asyncConnecting_.exchange(true)) return;
    JThread([this, &service] {
        const auto connection = service.ReadyConnection();
        VeltoBase::ExecuteAsyncConnects();
        asyncConnecting_ = false;
        RunOnUiThread([&] { service.Save(); });
    }).Start();
}

// ---- The end

void IApplication::Error(const std::exception_ptr& error) {
    const String text = DescribeError(error);
    host::Errors::Note("the application", text.ToUtf8());
    if (termination_ || std::exchange(showsError_, true)) return;  // the first error is the one to read
    Dialog::TellError(text, [this] { Terminate(); });
}

void IApplication::Terminate() {
    // After an error of the start there is no question about a recording. OffersRecording returns
    // true when it has asked, and the answer calls Terminate again, so this call stops here.
    if (termination_ || (bootError_.IsNull() && OffersRecording())) return;
    // Raised before the clean-up, so that a call from within it returns at once. Nothing here
    // stops the frame loop; CheckTermination does that when it next finds no form.
    termination_ = true;
    host::Thread::AbortAll();
    if (FormManagerBase* forms = GetFormManager()) forms->RemoveAllForms();
    FormManagerBase::ProcessEvent(AppEventType::Exit);
    VeltoBase::GetInstance().Finish();
    util::ClockTime::Destroy();
}

void IApplication::Gameover() {
    FormManagerBase* forms = GetFormManager();
    // Outside the consoles, or without a form manager, a game over is the end of the program.
    if (!forms || !Config::IsConsole()) return Terminate();
    forms->Push(New<form::GameoverForm>());
}

// Ends the program when no form is left. Whether it did.
bool IApplication::CheckTermination(bool force) {
    // While the frames for the browser are counted down, Update does the quitting; a quit from
    // here would cut them short.
    if (!TerminateCheckEnable || delayQuitFrames_ > 0) return false;
    FormManagerBase* forms = GetFormManager();
    if (!force && forms && forms->GetFormsNum() > 0) return false;
    Terminate();
    // Still false when Terminate has only asked about a recording; the program then goes on until
    // the answer.
    if (!termination_) return false;
    if (Canvas::lastOpenBrowserFrame_ == totalFrames_) {
        delayQuitFrames_ = kFramesForBrowser;
    } else {
        host::FrameLoop::Quit();
    }
    return true;
}

// Whether there is a question before the end: a developer has recorded his play, and may want to see where.
// His answer ends the application.
bool IApplication::OffersRecording() {
    const std::string folder = ActionReplay::KeepRecording();
    if (folder.empty()) return false;
    Dialog::Ask(u"ﾒｯｾｰｼﾞ", u"リプレイが記録されました。\nフォルダを開きますか？", [folder](bool yes) {
        if (yes) host::Device::Current().OpenFolder(folder);
        if (instance_) instance_->Terminate();
    });
    return true;
}

bool IApplication::OnApplicationClose() {
    FormManagerBase* forms = GetFormManager();
    // After an error, or without a form manager, the forms have no say in the closing.
    if (showsError_ || !forms) return true;
    try {
        return forms->Quit();
    } catch (const std::exception&) {
        Error(std::current_exception());
        return true;
    }
}

void IApplication::OnApplicationQuit() {
    if (!showsError_) OnEnding();  // after an error, a broken airport would replace the last save
    if (NotifyManager* notices = NotifyManager::GetInstance()) notices->DoNotify();
    VeltoPlugin::SetNotificationBackground(true);
    FormManagerBase::ProcessEvent(AppEventType::Exit);
    XboxManager::Finish();
    OnDestroy();
    VeltoPlugin::Finish();
    // This may bring back the player's saves, on which another game may have the lock after a failed start.
    if (bootError_.IsNull()) ActionReplay::Finish();
}

// ---- What others ask of the application

FormManagerBase* IApplication::GetFormManager() {
    return FormManagerBase::GetInstance();
}

bool IApplication::IsPaintModeEnable() {
    return Config::TESKEL_EDITOR && IsDeveloperSwitchOn("DEVCMD_PAINTMODE", "off");
}

bool IApplication::IsMetaKeyEnable() {
    // Outside the developer's mode this is always true; the stored switch counts only within it,
    // and is on until changed.
    return !Config::TESKEL_EDITOR || IsDeveloperSwitchOn("DEVCMD_METAKEY", "on");
}

bool IApplication::IsTimeSkipEnable() {
    return Config::TESKEL_EDITOR && IsDeveloperSwitchOn("DEVCMD_TIMESKIP", "on");
}

CommonControl& IApplication::GetCommonControl() {
    // The reference lasts until SetCommonControl puts another object in place, unless something
    // else holds the old one.
    return *TheCommonControl();
}

void IApplication::SetCommonControl(Ref<CommonControl> control) {
    TheCommonControl() = std::move(control);
}

const Ref<ResourceManager>& IApplication::GetResource() {
    // The application's destructor sets this to null, so a caller can't count on an object at any
    // time.
    return R::Library::Veltolib::resource;
}

String IApplication::GetDataPath() {
    return String::FromUtf8(host::Files::DataFolder());
}

}  // namespace tarnwick::velto::teskel::ui
