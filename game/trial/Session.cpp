#include "game/trial/Session.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "base/Finally.h"
#include "base/teskel/surface/SurfaceBase.h"
#include "base/teskel/ui/input/Canvas.h"
#include "framework/form/FormManager.h"
#include "game/form/GameFormBase.h"
#include "game/form/TitleForm.h"
#include "game/main/Main.h"
#include "host/Clock.h"
#include "host/headless/HeadlessRun.h"
#include "host/input/InputScript.h"

namespace tarnwick::trial {

using velto::framework::form::FormManager;

Session::Session(int32_t width, int32_t height, uint64_t seed)
    : display_(host::Display::OpenHeadless(width, height, host::Display::Pictures::Wanted)) {
    constexpr int32_t kLongestBoot = 2000;
    host::HeadlessRun::PrepareMachine(seed);
    // The random numbers of a new game come from the clock, so the clock is set.
    host::Clock::SetUtcMillis(host::Clock::UtcMillis() + static_cast<int64_t>(seed % 1'000'003) * 1000);
    game_ = std::make_unique<main::Main>();
    loop_ = std::make_unique<host::FrameLoop>(game_->Callbacks(), *display_);
    const auto showsTitle = [] { return !!As<form::TitleForm>(FormManager::Top()); };
    if (!Until(showsTitle, kLongestBoot)) throw std::runtime_error("The game doesn't get to its title");
}

Session::~Session() = default;

void Session::Frames(int32_t count) {
    for (int32_t i = 0; i < count; i++) {
        if (!loop_->Frame()) throw std::runtime_error("The game has ended");
        if (afterFrame) afterFrame();
    }
}

bool Session::Until(const std::function<bool()>& condition, int32_t mostFrames) {
    for (int32_t i = 0; i < mostFrames && !condition(); i++)
        Frames();
    return condition();
}

void Session::Do(const std::string& line) {
    constexpr int32_t kDownUpAndAnswer = 4;
    const bool zooms = line == "key +" || line == "key -";  // these zoom like two fingers do
    isTouching_ = zooms || !line.starts_with("key ");
    const Finally letGo([this] { isTouching_ = false; });
    if (isTouching_) Look();
    host::InputScript("0 " + line).NextFrame();
    Frames(kDownUpAndAnswer);
    if (!As<form::GameFormBase>(FormManager::Top())) Look();
}

void Session::Photograph(const std::string& path) {
    host::FrameLoop::SaveShot(path);
    Frames();
}

// ---- Paints that are left out

void Session::SparePaints() {
    game_->AddUpdatedEvent(this, [this] {
        isUnseen_ = !IsWorthPainting();
        if (isUnseen_) FormManager::GetInstance().DrawSkip();
    });
}

namespace {

// While a finger is down, every frame is painted, because touches need the areas of the last paint. The wheel
// also plays fingers, for longer than it turns.
bool IsAFingerDown() {
    return std::ranges::any_of(velto::teskel::ui::Canvas::GetInstance().Surfaces(),
                               [](const auto& surface) { return surface->IsTouch(); });
}

}  // namespace

// The game itself needs no paints. They are for a program that looks for mistakes on the screen: it must see
// each new form, what a press leads to, and otherwise one frame every five seconds.
bool Session::IsWorthPainting() {
    constexpr int32_t kInterval = 100;
    const FormManager& forms = FormManager::GetInstance();
    const Ref<Object> top = forms.GetTopForm();
    if (std::exchange(top_, top) != top || isTouching_ || IsAFingerDown()) return true;
    return ++unseenFrames_ % kInterval == 0;
}

void Session::Look() {
    if (std::exchange(isUnseen_, false)) loop_->Repaint();
}

}  // namespace tarnwick::trial
