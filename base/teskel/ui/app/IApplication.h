// The one object that the frame loop drives. It starts the game, runs each frame around the form stack
// (input, queued work, the forms' step, the paint), follows focus and pause, and ends everything. The
// framework's subclass fills in the hooks.
//
//     VfMain application(&MyConfig::Values());
//     host::FrameLoop(application.Callbacks(), *display).Run();
//
// From any thread, IApplication::RunOnUiThread is the way to forms, drawing and the device.
#pragma once

#include <atomic>
#include <exception>
#include <vector>

#include "base/common/cfg/Config.h"
#include "base/teskel/ui/app/ApplicationDevice.h"
#include "base/teskel/ui/app/ApplicationGui.h"
#include "base/teskel/ui/app/ApplicationScreen.h"
#include "base/teskel/ui/app/Handler.h"
#include "base/teskel/ui/app/UiThread.h"
#include "host/Clock.h"
#include "host/loop/Application.h"

namespace tarnwick::velto::teskel::form {
class FormManagerBase;
}

namespace tarnwick::velto::teskel::ui {

class CommonControl;
class ResourceManager;

class IApplication : public UiThread,
                     public ApplicationScreen,
                     public ApplicationDevice,
                     public ApplicationGui {
public:
    using GameValues = common::cfg::Config::GameValues;

    // Null before there is an application: tools and tests run without one.
    static IApplication* GetCurrentApp() { return instance_; }

    explicit IApplication(const GameValues* settings = nullptr);  // the game's own, which must stay alive
    virtual ~IApplication();
    IApplication(const IApplication&) = delete;
    IApplication& operator=(const IApplication&) = delete;

    host::Application& Callbacks() { return callbacks_; }

    // ---- The end. It also comes when the last form has left the stack.
    void Terminate();
    void Gameover();  // the same, but where only the player can end a game, he is asked to
    bool IsTermination() const { return termination_; }
    static inline bool TerminateCheckEnable = true;  // off: an empty stack ends nothing

    // Shows the error and ends the application.
    void Error(const std::exception_ptr& error);
    // The program is about to end, for whatever reason, and its forms still exist. What would be lost can be
    // saved now. This may be called again when the forms are gone.
    virtual void OnEnding() {}

    // ---- The frame
    static int32_t TotalFrames() { return instance_ ? instance_->totalFrames_ : 0; }
    int32_t GetTotalFrames() const { return totalFrames_; }
    bool IsRendering() const;  // inside the interface pass, or while an offscreen picture is painted
    // How long the last frame took, in milliseconds.
    int64_t GetUpdateTime() const { return updateTime_; }
    int64_t GetRenderTime() const { return renderTime_; }

    // Handlers run once a frame, after the forms' step. Each owner has at most one.
    void AddUpdatedEvent(const void* owner, std::function<void()> handler);
    void RemoveUpdatedEvent(const void* owner);
    Handler& GetHandler() { return handler_; }  // for work that comes later

    // ---- State
    bool Visibe() const { return visible_; }
    bool Focus() const { return visible_ && isFocus_; }
    bool HasWindowFocus() const { return isFocus_; }
    static void Deactivate();  // the next step of the forms is not measured against the last one
    bool TouchOffset() const { return touchOffset_; }  // the screen changed its height soon after the start
    // The system hid the status bar although the game doesn't fill the screen.
    bool IsIllegalHiddenStatusBar() const { return illegalHiddenStatusBar_; }
    static String GetDataPath();
    static String GetSourceURL() { return common::cfg::Config::URL_PACKAGE; }
    static const Ref<ResourceManager>& GetResource();  // the library's own pictures; null without them

    // A developer's preferences, which count in the editor build only
    static bool IsPaintModeEnable();  // Shift draws rulers
    static bool IsMetaKeyEnable();    // Shift or Control are the soft keys
    static bool IsTimeSkipEnable();

    // How records refer to objects; the library's own until another is set, at start-up.
    static CommonControl& GetCommonControl();
    static void SetCommonControl(Ref<CommonControl> control);

    virtual form::FormManagerBase* GetFormManager();  // null before there is one

    // ---- The online service
    // Posts the texts as the form fields "keyword1", "keyword2" and so on. `then` gets the answer in a later
    // frame, empty when there was none in time.
    void DoProcOnSrv(const String& url, const std::vector<String>& keys,
                     std::function<void(const String& answer)> then);
    // The player asks for help: on the title he held the site's key, or a controller's button, for long.
    virtual void OnSupport() {}
    // Sends the requests that were put off, on a thread of its own.
    void StartAsyncConnectThread();

protected:
    virtual void OnAwake() {}          // the game's settings hold; nothing else is there
    virtual void OnConfigure() {}      // the framework's settings
    virtual void OnCreate() {}         // makes the first form
    virtual void OnLoadResources() {}  // the framework's pictures
    virtual void OnStart() {}
    virtual void OnUpdate() = 0;  // the forms' step
    virtual void OnDraw() = 0;
    virtual void OnRestart() {}  // focus gained
    virtual void OnStop() {}     // focus lost
    virtual void OnSuspend() {}  // paused
    virtual void OnResume() {}
    virtual void OnDestroy() {}

private:
    // The frame loop's calls. They have names of their own here, so that the hooks can keep theirs.
    struct Driver : host::Application {
        explicit Driver(IApplication& application) : app(application) {}
        void OnCreate() override { app.Awake(); }
        void OnStart() override { app.Start(); }
        void OnUpdate() override { app.Update(); }
        void OnLateUpdate() override { app.LateUpdate(); }
        void OnBeforeRender() override { app.renderBeginTime_ = host::Clock::Ticks(); }
        void OnGui(host::GuiEvent event) override { app.OnGUI(event); }
        void OnFocus(bool focus) override { app.OnApplicationFocus(focus); }
        void OnPause(bool pause) override { app.OnApplicationPause(pause); }
        bool OnClose() override { return app.OnApplicationClose(); }
        void OnQuit() override { app.OnApplicationQuit(); }
        void OnJoining() override { ExecuteUIMethods(); }
        IApplication& app;
    };
    void Awake();
    void Start();
    void Update();
    void LateUpdate();
    void OnGUI(host::GuiEvent event);
    void OnApplicationFocus(bool focus);
    void OnApplicationPause(bool pause);
    bool OnApplicationClose();
    void OnApplicationQuit();

    void RunBoot(const std::function<void()>& step);
    void UpdateBootError();
    void DrawBootError() const;

    void WatchScreen();
    bool AsksForSupport();
    void WatchDebugKeys();
    bool CheckTermination(bool force);
    static bool OffersRecording();
    void Step();
    void Input(host::GuiEvent event);
    void Draw();
    void ServeRestOfFrame() const;

    static inline IApplication* instance_ = nullptr;

    Driver callbacks_{*this};
    const GameValues* settings_;
    bool showsError_ = false;
    String bootError_;  // what the player reads of a failed start; null while all is well
    int64_t bootErrorBeginTime_ = 0;

    bool termination_ = false;
    bool visible_ = false;
    bool isFocus_ = false;
    bool rendering_ = false;
    int32_t totalFrames_ = 0;
    int32_t delayQuitFrames_ = 0;  // until the program ends; 0 for none
    int64_t frameStart_ = 0;       // on the stopwatch, as the next two
    int64_t renderBeginTime_ = 0;
    int64_t lastUpdateDisplayMetrics_ = 0;
    int64_t updateTime_ = 0, renderTime_ = 0;
    std::vector<std::pair<const void*, std::function<void()>>> updated_;

    int64_t beginJoystickTime_ = 0;  // since when the button for support is held; 0 while it is not
    int64_t beginLeftTrigger_ = 0, beginRightTrigger_ = 0;  // the same for a developer's

    int32_t lastScreenHeight_ = 0;
    type::Size portraitSize_;  // the screen's before it was first turned sideways
    bool updatePortraitSize_ = true;
    bool touchOffset_ = false;
    bool illegalHiddenStatusBar_ = false;

    std::atomic<bool> asyncConnecting_ = false;
    Handler handler_;
};

}  // namespace tarnwick::velto::teskel::ui
