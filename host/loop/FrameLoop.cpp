#include <algorithm>
#include <chrono>
#include <csignal>
#include <exception>
#include <thread>
#include <utility>

#include "host/Clock.h"
#include "host/Errors.h"
#include "host/Thread.h"
#include "host/drawing/Camera.h"
#include "host/drawing/Drawing.h"
#include "host/drawing/Screen.h"
#include "host/drawing/Texture.h"
#include "host/files/Files.h"
#include "host/input/Controls.h"
#include "host/input/Input.h"
#include "host/loop/Application.h"
#include "host/loop/LostScreen.h"

namespace tarnwick::host {
namespace {

bool quitAsked = false;
bool updating = false;
FrameLoop::Make successor;  // of the application; empty for none
std::string shotPath;       // of the next frame; empty for none

int64_t FrameTicks() {
    return Clock::kTicksPerSecond / Screen::FrameRate();
}

// The one event that stands for all that the fingers did in this frame. Their list has the details.
GuiEvent FingerEvent() {
    const std::span<const Touch> touches = Input::Current().Touches();
    const auto any = [&](Touch::Phase phase) {
        return std::ranges::count(touches, phase, &Touch::phase) > 0;
    };
    if (any(Touch::Phase::Began)) return GuiEvent::MouseDown;
    if (std::ranges::any_of(touches, &Touch::IsOver)) return GuiEvent::MouseUp;
    if (any(Touch::Phase::Moved)) return GuiEvent::MouseDrag;
    return GuiEvent::Other;
}

// A terminal or a pipe that has gone, and a limit on the size of files, fail one write; they must not end the
// game. Programs that it starts don't inherit a handler, as they would inherit that the signal is ignored.
void SurviveRefusedWrites() {
    for (const int signal : {SIGPIPE, SIGXFSZ})
        std::signal(signal, [](int) {});
}

void WriteShot(const std::string& path) {
    Texture screen(1, 1);
    Drawing::Current().ReadScreen(screen);
    Files::Write(path.starts_with('/') ? path : Files::DataFolder() + "/" + path, screen.EncodePng());
}

}  // namespace

FrameLoop::FrameLoop(std::shared_ptr<Application> application, Display& display)
    : application_(std::move(application)), display_(display) {
    quitAsked = false;
    successor = nullptr;
    SurviveRefusedWrites();
    // OnQuit is left out in the middle of an update, which may have left things half done.
    LostScreen::LastAct = [this] {
        if (!updating && std::exchange(started_, false)) Guard("OnQuit", [&] { application_->OnQuit(); });
    };
}

FrameLoop::FrameLoop(Application& application, Display& display)
    : FrameLoop({std::shared_ptr<void>(), &application}, display) {}

FrameLoop::~FrameLoop() {
    if (started_) display_.Hide();
    LostScreen::LastAct = nullptr;
    if (started_) End();
}

void FrameLoop::End() {
    Guard("OnQuit", [&] { application_->OnQuit(); });
    Thread::AbortAll();
    Thread::JoinAll([&] { Guard("OnJoining", [&] { application_->OnJoining(); }); });
}

void FrameLoop::TakeOver(const Make& next) {
    End();
    started_ = focus_ = false;
    visible_ = true;
    application_ = nullptr;  // before the next one is made: they use the same static state
    application_ = next();
}

template <class Call>
void FrameLoop::Guard(const char* what, Call call) {
    try {
        call();
    } catch (const std::exception& error) {
        Errors::Note(what, error.what());
    }
}

void FrameLoop::Run() {
    int64_t due = Clock::Ticks();
    while (Frame()) {
        if (Clock::IsFrameTime()) continue;
        // After a slow frame the next ones keep their distance: nothing hurries to catch up.
        due = std::max(due + FrameTicks(), Clock::Ticks());
        std::this_thread::sleep_for(std::chrono::nanoseconds(due - Clock::Ticks()));
    }
}

bool FrameLoop::Frame() {
    if (Clock::IsFrameTime()) {
        Clock::NextFrame(FrameTicks());
        Thread::GiveTurns();
    }
    if (const Make next = std::exchange(successor, nullptr)) TakeOver(next);
    if (!std::exchange(started_, true)) Start();

    const Display::News news = display_.Poll();
    bool ends = news.close;
    if (news.close) Guard("OnClose", [&] { ends = application_->OnClose(); });
    if (ends || news.end) return false;
    if (news.close) display_.ComeUp();
    const int64_t last = std::exchange(frameStart_, Clock::Ticks());
    Input::Current().NextFrame(static_cast<float>(frameStart_ - last) / Clock::kTicksPerSecond);
    Report(news);

    updating = true;
    Guard("OnUpdate", [&] { application_->OnUpdate(); });
    Guard("OnLateUpdate", [&] { application_->OnLateUpdate(); });
    updating = false;
    if (visible_) Draw(FingerEvent());
    return !quitAsked;
}

void FrameLoop::Start() {
    frameStart_ = Clock::Ticks();
    Guard("OnCreate", [&] { application_->OnCreate(); });
    Guard("OnStart", [&] { application_->OnStart(); });
}

void FrameLoop::Report(const Display::News& news) {
    if (std::exchange(visible_, news.visible) != news.visible)
        Guard("OnPause", [&] { application_->OnPause(!visible_); });
    if (std::exchange(focus_, news.focus) != news.focus)
        Guard("OnFocus", [&] { application_->OnFocus(focus_); });
}

void FrameLoop::Repaint() {
    Draw(GuiEvent::Other);
}

void FrameLoop::Draw(GuiEvent fingers) {
    Guard("Cameras", [] { Camera::LateUpdateAll(); });
    Guard("Cameras", [] { Camera::RenderAll(); });

    const std::string shot = std::exchange(shotPath, {});
    if (!shot.empty()) display_.WantPicture();
    Drawing::Current().BeginFrame();
    Guard("OnBeforeRender", [&] { application_->OnBeforeRender(); });
    const auto send = [this](GuiEvent event) {
        Controls::BeginEvent(event);
        Guard("OnGui", [&] { application_->OnGui(event); });
    };
    if (fingers != GuiEvent::Other) send(fingers);
    send(GuiEvent::Repaint);
    Drawing::Current().EndFrame();

    if (!shot.empty()) Guard("The picture of the screen", [&] { WriteShot(shot); });
    display_.Present();
}

void FrameLoop::Quit() {
    quitAsked = true;
}

void FrameLoop::Replace(Make next) {
    successor = std::move(next);
}

float FrameLoop::Seconds() {
    return static_cast<float>(static_cast<double>(Clock::Ticks()) / Clock::kTicksPerSecond);
}

void FrameLoop::SaveShot(const std::string& path) {
    shotPath = path;
}

}  // namespace tarnwick::host
