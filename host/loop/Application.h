#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "host/input/GuiEvent.h"

namespace tarnwick::host {

// What the frame loop drives: the game, or a demonstration. All calls come on the one UI thread. An error
// that leaves a call is noted (Errors.h) and the loop goes on.
class Application {
public:
    virtual ~Application() = default;

    virtual void OnCreate() {}  // once
    virtual void OnStart() {}   // once, before the first frame
    virtual void OnUpdate() {}
    virtual void OnLateUpdate() {}    // then the cameras lay out and render
    virtual void OnBeforeRender() {}  // between the cameras and the interface pass
    virtual void OnGui(GuiEvent) {}   // draws in the repaint, and only there
    virtual void OnFocus(bool) {}
    virtual void OnPause(bool) {}
    virtual bool OnClose() { return true; }  // by the player: whether it ends now, or he is asked first
    virtual void OnQuit() {}                 // once
    virtual void OnJoining() {}  // again and again while the worker threads end: answer what they still ask
};

// Where frames are shown and where input comes from: a window, or nothing but memory. It installs the drawing
// device that fits.
class Display {
public:
    // A maximised window has the given size as soon as the player makes it smaller.
    static std::unique_ptr<Display> OpenWindow(int32_t width, int32_t height, const std::string& title,
                                               bool maximised = false);
    // Which frames get real pixels: all, or only those that FrameLoop::SaveShot asks for, which is a hundred
    // times faster.
    enum class Pictures { All, Wanted };
    static std::unique_ptr<Display> OpenHeadless(int32_t width, int32_t height,
                                                 Pictures pictures = Pictures::All);

    struct News {
        bool close = false;  // the player has just closed the window
        bool end = false;    // the system ends the program
        bool focus = true;
        bool visible = true;
    };

    virtual ~Display() = default;
    virtual News Poll() = 0;       // reports to Input and Screen what happened since the last call
    virtual void WantPicture() {}  // of the frame that is about to be painted
    virtual void Present() = 0;    // shows the finished frame
    virtual void ComeUp() {}       // also when it is minimised: the player is asked something
    virtual void Hide() {}         // for good, so that the player needn't watch the game end
};

// Runs an application frame by frame: input, update, cameras, interface pass. Games call Run(); tests and
// headless tools take the frames one by one.
class FrameLoop {
public:
    using Make = std::function<std::shared_ptr<Application>()>;

    FrameLoop(std::shared_ptr<Application> application, Display& display);
    FrameLoop(Application& application, Display& display);  // which outlives the loop
    ~FrameLoop();                                           // OnQuit, and all worker threads have ended

    void Run();      // until Quit() or the window is closed, at Screen::FrameRate() and idle in between
    bool Frame();    // one frame without waiting; false when it was the last
    void Repaint();  // the last frame once more: without an update, and fingers have done nothing

    static void Quit();  // from any callback; the frame is finished first
    // Before the next frame the application ends, as if the program did, and the one that is made then goes
    // on in its place.
    static void Replace(Make next);
    static float Seconds();  // since the start

    // Writes the next frame that is painted as a PNG. A relative path is one in the data folder.
    static void SaveShot(const std::string& path);

private:
    template <class Call>
    void Guard(const char* what, Call call);
    void Start();
    void End();
    void TakeOver(const Make& next);
    void Report(const Display::News& news);
    void Draw(GuiEvent fingers);

    std::shared_ptr<Application> application_;
    Display& display_;
    int64_t frameStart_ = 0;
    bool started_ = false;
    bool focus_ = false;
    bool visible_ = true;
};

}  // namespace tarnwick::host
