#include <SDL.h>
#include <dlfcn.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cmath>
#include <csignal>
#include <cstdlib>
#include <ctime>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "host/Utf16.h"
#include "host/desktop/Controllers.h"
#include "host/desktop/Keys.h"
#include "host/drawing/PictureFile.h"
#include "host/drawing/Screen.h"
#include "host/files/Files.h"
#include "host/input/Clipboard.h"
#include "host/input/Input.h"
#include "host/loop/Application.h"
#include "host/loop/LostScreen.h"
#include "host/opengl/OpenGlDrawing.h"

namespace tarnwick::host {
namespace {

constexpr int kSmallestSide = 240;

[[noreturn]] void Fail() {
    throw std::runtime_error(std::string("No window can be opened: ") + ::SDL_GetError());
}

std::atomic<int64_t> endAskedAt = 0;  // in milliseconds; 0 as long as nobody has

// The first signal asks the game to end in order. The end of a session sends several at once, and none of
// them keeps it from saving. A game that hangs is ended by the next signal after a second.
void OnEndSignal(int signal) {
    constexpr int64_t kPatience = 1000;
    timespec time;
    ::clock_gettime(CLOCK_MONOTONIC, &time);
    const int64_t now = time.tv_sec * 1000 + time.tv_nsec / 1'000'000;
    int64_t first = 0;
    if (endAskedAt.compare_exchange_strong(first, now) || now - first < kPatience) return;
    std::signal(signal, SIG_DFL);
    std::raise(signal);
}

void CatchEndSignals() {
    struct sigaction action {};
    action.sa_handler = OnEndSignal;
    action.sa_flags = SA_RESTART;
    for (const int signal : {SIGINT, SIGTERM, SIGHUP}) {
        struct sigaction before {};
        ::sigaction(signal, nullptr, &before);
        // Who started the game with nohup wants it to go on when the terminal closes.
        if (signal != SIGHUP || before.sa_handler != SIG_IGN) ::sigaction(signal, &action, nullptr);
    }
}

// X ends the process when its connection breaks, as it does when the player logs out with the game open. SDL
// doesn't report that.
void CatchLostScreen() {
    using Handler = int (*)(void* connection);
    const auto install = reinterpret_cast<Handler (*)(Handler)>(::dlsym(RTLD_DEFAULT, "XSetIOErrorHandler"));
    if (!install) return;  // not on X
    install([](void*) -> int {
        if (const auto act = std::exchange(LostScreen::LastAct, nullptr)) act();
        ::_exit(EXIT_FAILURE);  // the exit of X would tear down what still runs
    });
}

void SetIcon(SDL_Window* window) {
    const std::optional<Bytes> file = Assets::Read("icon.png");
    std::optional<Picture> icon = file ? ReadPicture(*file) : std::nullopt;
    if (!icon) return;
    const int32_t row = icon->width * 4;
    SDL_Surface* surface =
        ::SDL_CreateRGBSurfaceWithFormat(0, icon->width, icon->height, 32, SDL_PIXELFORMAT_ARGB8888);
    if (!surface) return;
    for (int32_t y = 0; y < icon->height; ++y) {  // a picture's rows run from the bottom up
        ::SDL_memcpy(static_cast<char*>(surface->pixels) + y * surface->pitch,
                     &icon->argb[static_cast<size_t>((icon->height - 1 - y) * icon->width)], row);
    }
    ::SDL_SetWindowIcon(window, surface);
    ::SDL_FreeSurface(surface);
}

struct VideoSystem {
    explicit VideoSystem(const std::string& windowClass) {
        CatchEndSignals();
        ::SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
        ::SDL_setenv("SDL_VIDEO_X11_WMCLASS", windowClass.c_str(), 0);
        ::SDL_setenv("SDL_VIDEO_WAYLAND_WMCLASS", windowClass.c_str(), 0);
        ::SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
        ::SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
        ::SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");       // a finger is no mouse
        ::SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "1");       // but the left button is a finger
        ::SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");  // a game without its player soon stands still
        if (::SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) Fail();
        // Without a screen, SDL uses drivers that show nothing, and the user could never close the window.
        const std::string_view driver = ::SDL_GetCurrentVideoDriver();
        if (driver == "offscreen" || driver == "dummy" || driver == "evdev") {
            ::SDL_QuitSubSystem(SDL_INIT_VIDEO);
            ::SDL_SetError("there is no screen");
            Fail();
        }
        ::SDL_StopTextInput();  // keys are for playing until a text field asks for them
    }
    ~VideoSystem() { ::SDL_QuitSubSystem(SDL_INIT_VIDEO); }
};

// In the middle of the screen; smaller where that doesn't fit.
SDL_Rect WindowPlace(int32_t width, int32_t height) {
    constexpr int kTitleBar = 40;  // its real height is known only when the window is there
    SDL_Rect room;
    if (::SDL_GetDisplayUsableBounds(0, &room) != 0)
        return {SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height};
    room.h -= kTitleBar;
    const float part = std::min({1.0f, static_cast<float>(room.w) / static_cast<float>(width),
                                 static_cast<float>(room.h) / static_cast<float>(height)});
    width = static_cast<int32_t>(static_cast<float>(width) * part);
    height = static_cast<int32_t>(static_cast<float>(height) * part);
    // The title bar begins at y.
    return {room.x + (room.w - width) / 2, room.y + (room.h - height) / 2, width, height};
}

class SystemClipboard : public Clipboard {
public:
    std::u16string Read() override {
        const std::unique_ptr<char, void (*)(void*)> text(::SDL_GetClipboardText(), ::SDL_free);
        return text ? Utf16(text.get()) : std::u16string();
    }
    void Write(const std::u16string& text) override { ::SDL_SetClipboardText(Utf8(text).c_str()); }
};

class Window : public Display {
public:
    Window(int32_t width, int32_t height, const std::string& title, bool maximised) : video_(title) {
        ::SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        ::SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 1);
        // At this version, this asks for a core context.
        ::SDL_GL_SetAttribute(SDL_GL_CONTEXT_FLAGS, SDL_GL_CONTEXT_FORWARD_COMPATIBLE_FLAG);
        ::SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
        const SDL_Rect place = WindowPlace(width, height);
        const bool onWayland = ::SDL_GetCurrentVideoDriver() == std::string_view("wayland");
        uint32_t flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
        if (maximised && !onWayland) flags |= SDL_WINDOW_MAXIMIZED;
        window_.reset(::SDL_CreateWindow(title.c_str(), place.x, place.y, place.w, place.h, flags));
        if (!window_) Fail();
        SetIcon(window_.get());
        ::SDL_SetWindowMinimumSize(window_.get(), kSmallestSide, kSmallestSide);
        if (maximised && onWayland) MaximiseOnWayland(place.w);
        context_.reset(::SDL_GL_CreateContext(window_.get()));
        if (!context_) Fail();
        ::SDL_GL_SetSwapInterval(0);  // the frame loop keeps the time
        drawing_ = OpenGlDrawing::Make();
        Drawing::Install(drawing_.get());
        Clipboard::Install(&clipboard_);
        TakeSize();
        CatchLostScreen();
    }

    ~Window() override {
        Clipboard::Install(nullptr);
        Drawing::Install(nullptr);
    }

    News Poll() override {
        FollowTextField();
        if (Input::Current().Controllers() && !controllers_) controllers_.emplace();
        news_.close = false;
        SDL_Event event;
        while (::SDL_PollEvent(&event) != 0)
            Handle(event);
        news_.end = endAskedAt != 0;
        return news_;
    }

    void Present() override {
        int width = 0, height = 0;
        ::SDL_GL_GetDrawableSize(window_.get(), &width, &height);
        drawing_->Show(width, height);
        ::SDL_GL_SwapWindow(window_.get());
    }

    void ComeUp() override {
        if (::SDL_GetWindowFlags(window_.get()) & SDL_WINDOW_MINIMIZED) ::SDL_RestoreWindow(window_.get());
        ::SDL_RaiseWindow(window_.get());
    }

    void Hide() override { ::SDL_HideWindow(window_.get()); }

private:
    // A compositor may end a game whose window is made maximised, and one that begins its first picture
    // before the window has its new size.
    void MaximiseOnWayland(int widthBefore) {
        constexpr int kPatience = 300;  // in milliseconds
        ::SDL_MaximizeWindow(window_.get());
        int width = widthBefore;
        for (int waited = 0; waited < kPatience && width == widthBefore; ++waited) {
            ::SDL_Delay(1);
            ::SDL_PumpEvents();
            ::SDL_GetWindowSize(window_.get(), &width, nullptr);
        }
    }

    void Handle(const SDL_Event& event) {
        Input& input = Input::Current();
        switch (event.type) {
            case SDL_QUIT:
                news_.close = true;
                return;
            case SDL_WINDOWEVENT:
                return HandleWindow(event.window);
            case SDL_MOUSEMOTION:
                return input.ReportMouse(OnScreen(event.motion.x, event.motion.y));
            case SDL_MOUSEBUTTONDOWN:
            case SDL_MOUSEBUTTONUP:
                return PressMouse(event.button);
            case SDL_FINGERDOWN:
            case SDL_FINGERMOTION:
            case SDL_FINGERUP:
                return MoveFinger(event.tfinger);
            case SDL_MOUSEWHEEL:
                return input.ReportScroll({event.wheel.preciseX, event.wheel.preciseY});
            case SDL_KEYDOWN:
            case SDL_KEYUP:
                return PressKey(event.key);
            case SDL_TEXTINPUT:
                return input.ReportText(Utf16(event.text.text));
            case SDL_TEXTEDITING:
                return input.ReportComposition(Utf16(event.edit.text));
            default:
                if (controllers_) controllers_->Handle(event);
                return;
        }
    }

    void HandleWindow(const SDL_WindowEvent& event) {
        switch (event.event) {
            case SDL_WINDOWEVENT_SIZE_CHANGED:
                return TakeSize();
            case SDL_WINDOWEVENT_FOCUS_GAINED:
                news_.focus = true;
                return;
            case SDL_WINDOWEVENT_FOCUS_LOST:
                news_.focus = false;
                fingers_.clear();
                return Input::Current().ReleaseAll();
            case SDL_WINDOWEVENT_MINIMIZED:
            case SDL_WINDOWEVENT_HIDDEN:
                news_.visible = false;
                return;
            case SDL_WINDOWEVENT_RESTORED:
            case SDL_WINDOWEVENT_SHOWN:
                news_.visible = true;
                return;
            default:
                return;
        }
    }

    void TakeSize() {
        int width = 0, height = 0;
        ::SDL_GL_GetDrawableSize(window_.get(), &width, &height);
        Screen::SetSize(width, height);
    }

    // How many of the screen's pixels one of the window's units covers: more than one where the display is
    // finer than the window system counts, or where the game has set a size of its own.
    Point Scale() const {
        int width = 1, height = 1;
        ::SDL_GetWindowSize(window_.get(), &width, &height);
        return {static_cast<float>(Screen::Width()) / static_cast<float>(std::max(width, 1)),
                static_cast<float>(Screen::Height()) / static_cast<float>(std::max(height, 1))};
    }

    Point OnScreen(int32_t x, int32_t y) const {
        const Point scale = Scale();
        return {static_cast<float>(x) * scale.x,
                static_cast<float>(Screen::Height()) - static_cast<float>(y) * scale.y};
    }

    void PressMouse(const SDL_MouseButtonEvent& event) {
        constexpr int32_t kButtons[] = {0, 2, 1};  // left, middle and right, which SDL counts from 1
        if (event.button > std::size(kButtons)) return;
        Input::Current().ReportMouse(OnScreen(event.x, event.y));
        Input::Current().ReportMouseButton(kButtons[event.button - 1], event.state == SDL_PRESSED);
    }

    // The game pinches with its fingers 0 and 1; the system numbers them as it likes. Both are lifted with
    // the first, because Wayland doesn't always tell of the second.
    void MoveFinger(const SDL_TouchFingerEvent& event) {
        constexpr size_t kMost = 2;
        if (event.type == SDL_FINGERDOWN && fingers_.size() < kMost) fingers_.push_back(event.fingerId);
        const auto finger = std::ranges::find(fingers_, event.fingerId);
        if (finger == fingers_.end()) return;
        const auto width = static_cast<float>(Screen::Width()), height = static_cast<float>(Screen::Height());
        const Point at{std::round(event.x * width), height - std::round(event.y * height)};
        auto number = static_cast<int32_t>(finger - fingers_.begin());
        if (event.type != SDL_FINGERUP) return Input::Current().ReportFinger(number, at, true);
        for (auto lifted = finger; lifted != fingers_.end(); ++lifted)
            Input::Current().ReportFinger(number++, at, false);
        fingers_.erase(finger, fingers_.end());
    }

    void PressKey(const SDL_KeyboardEvent& event) {
        const int32_t code = KeyCode(event.keysym);
        const bool down = event.state == SDL_PRESSED;
        if (code != 0 && event.repeat == 0) Input::Current().ReportKey(code, down);
        if (!down || !::SDL_IsTextInputActive()) return;
        if (code == key::Backspace) Input::Current().ReportText(u"\b");
        if (code == key::Return || code == key::KeypadEnter) Input::Current().ReportText(u"\r");
    }

    void FollowTextField() {
        const std::optional<Rect>& field = Input::Current().TextField();
        const bool active = ::SDL_IsTextInputActive() == SDL_TRUE;
        if (!field && active) {
            ::SDL_StopTextInput();
            interrupted_ = !Input::Current().Composition().empty();
        }
        if (!field) return;
        if (!active) ::SDL_StartTextInput();
        // Only now does SDL hear the last word of an input method that the end of a field interrupted.
        if (std::exchange(interrupted_, false)) {
            ::SDL_PumpEvents();
            ::SDL_FlushEvents(SDL_TEXTEDITING, SDL_TEXTINPUT);
        }
        const Point scale = Scale();
        const SDL_Rect place{static_cast<int>(field->x / scale.x), static_cast<int>(field->y / scale.y),
                             static_cast<int>(field->width / scale.x),
                             static_cast<int>(field->height / scale.y)};
        if (::SDL_RectEquals(&place, &textPlace_)) return;
        textPlace_ = place;
        ::SDL_SetTextInputRect(&place);
    }

    struct Close {
        void operator()(SDL_Window* window) const { ::SDL_DestroyWindow(window); }
        void operator()(void* context) const { ::SDL_GL_DeleteContext(context); }
    };

    const VideoSystem video_;
    SystemClipboard clipboard_;
    std::optional<Controllers> controllers_;
    std::unique_ptr<SDL_Window, Close> window_;
    std::unique_ptr<void, Close> context_;
    std::unique_ptr<OpenGlDrawing> drawing_;
    News news_;
    std::vector<SDL_FingerID> fingers_;  // that act, in the order in which they came
    SDL_Rect textPlace_{};
    bool interrupted_ = false;  // an input method, by the end of its text field
};

}  // namespace

std::unique_ptr<Display> Display::OpenWindow(int32_t width, int32_t height, const std::string& title,
                                             bool maximised) {
    try {
        return std::make_unique<Window>(width, height, title, maximised);
    } catch (const std::runtime_error&) {
        // The graphics chip may be too old for the game. Mesa can draw without it.
        ::setenv("LIBGL_ALWAYS_SOFTWARE", "1", 0);
        return std::make_unique<Window>(width, height, title, maximised);
    }
}

}  // namespace tarnwick::host
