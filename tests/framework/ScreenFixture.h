// A running application without a window, with the framework's forms, surfaces and pictures: tests push forms
// and play with a finger and keys, frame by frame. It is set up like the shipped game.
#pragma once

#include <gmock/gmock.h>

#include "base/teskel/io/PlayerPrefs.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/input/Canvas.h"
#include "framework/R/Framework/Component.h"
#include "framework/R/Framework/System.h"
#include "framework/VeltoEngine.h"
#include "framework/form/FormManager.h"
#include "framework/surface/SurfaceManager.h"
#include "framework/surface/VfGameView.h"
#include "host/drawing/Screen.h"
#include "host/input/Input.h"
#include "host/input/InputScript.h"

namespace tarnwick::velto::framework {

// A form that does what the test gives it, and keeps the keys and touch values that reach it.
class PlayedForm : public form::VfFormBase {
public:
    explicit PlayedForm(form::FormStyles style = form::FormStyles::Action) : VfFormBase(style) {}

    // Both callbacks may stay empty; they run after the keys of the update are noted, and at each
    // paint.
    std::function<void()> onUpdate;
    std::function<void(Graphics&)> onDraw;
    // The left, right and third caption in the order in which OnUpdateSoftLabel hands them on.
    std::array<int32_t, 3> captions{0, 0, -1};
    std::vector<int32_t> pressed;
    std::map<int32_t, int32_t> values;
    // Counts each call of SetTouchValue, also one that writes the value already there, which
    // values alone can't show.
    int32_t writes = 0;

    bool Update() override {
        using teskel::ui::Canvas;
        // Only the keys in this list are kept. They are noted before onUpdate runs, so the
        // callback already sees those of its own update.
        for (const int32_t key :
             {Canvas::KEY_LEFT, Canvas::KEY_UP, Canvas::KEY_RIGHT, Canvas::KEY_DOWN, Canvas::KEY_SELECT,
              Canvas::KEY_SOFT1, Canvas::KEY_SOFT2, Canvas::KEY_SOFT3, Canvas::KEY_SOFT4})
            if (canvas_().GetKeyPulse(key)) pressed.push_back(key);
        if (onUpdate) onUpdate();
        return true;
    }
    void Draw(Graphics& g) override {
        if (onDraw) onDraw(g);
    }
    // A type that was never set reads as 0, and the lookup adds it to values.
    int32_t GetTouchValue(int32_t type, int32_t) override { return values[type]; }
    void SetTouchValue(int32_t type, int32_t value) override {
        values[type] = value;
        writes++;
    }

private:
    void OnUpdateSoftLabel(int32_t& left, int32_t& right, int32_t& third) override {
        // The array is turned into a tuple so that all three references can be assigned at once.
        std::tie(left, right, third) = std::tuple_cat(captions);
    }
};

// Tap and Finger turn units of the screen into pixels and pass them to Play, which feeds the input
// and runs frames; the loop then calls the Application below, which updates and draws the forms.
// Tests look at the results in screen, in the surfaces or in errors().
class ScreenFixture : public testing::Test {
protected:
    using Canvas = teskel::ui::Canvas;
    using Config = common::cfg::Config;
    using Graphics = teskel::ui::Graphics;
    using Pad = surface::VfGamePad;
    using Rect = teskel::type::Rect;
    using TouchOption = teskel::surface::TouchOption;
    using View = surface::VfGameView;

    // The display has to be open before the application is made, and the loop needs both. The form
    // is pushed before the first frame, so even that one has something to show.
    ScreenFixture() {
        host::Clock::StartFrameTime();
        display_ = host::Display::OpenHeadless(480, 854);
        application_.emplace();
        forms().Push(screen);
        loop_.emplace(application_->Callbacks(), *display_);
        Frames(12);  // the first ones take no touches
    }
    ~ScreenFixture() override {
        // The loop holds the application's callbacks and the display, so it must go first. Only
        // when the application is gone too are the static settings put back, as its own cleanup
        // could still use them.
        loop_.reset();
        application_.reset();
        host::Input::Current() = {};
        teskel::io::PlayerPrefs::DeleteKey(Pad::PREF_SETTING);
        teskel::io::PlayerPrefs::Save();
        Pad::DefaultStyle = Pad::Styles::Plain;
        Pad::FullPad = true;
        ui::VfSoftLabel::SetLabelColor(0);
        VeltoEngine::ResetRoles();
        // Puts back every setting at once from the copy taken before the application changed them.
        Config::Create(&settings_);
        canvas().Init();
    }

    static form::FormManager& forms() { return form::FormManager::GetInstance(); }
    static Canvas& canvas() { return Canvas::GetInstance(); }
    static View& view() { return View::Instance(); }
    static Pad& pad() { return *Pad::GetInstance(); }
    std::vector<String>& errors() { return application_->errors; }  // that left an update
    int32_t supportCalls() const { return application_->supportCalls; }

    void Frames(int32_t count = 1) {
        for (int32_t i = 0; i < count; i++)
            loop_->Frame();
    }
    // A line of an input script without its number, then two frames: one hears it, the next answers.
    void Play(const std::string& line) {
        host::InputScript("0 " + line).NextFrame();
        Frames(2);
    }
    // Positions are units of the screen.
    void Finger(const std::string& verb, int32_t x, int32_t y) {
        // scaleRatio_ is a percentage: at 150, 40 units become 60 pixels.
        const auto pixel = [](int32_t units) {
            return std::to_string(ToInt(units * view().scaleRatio_ / 100));
        };
        Play(verb + " " + pixel(x) + " " + pixel(y));
    }
    // Takes five frames: two for the press, two for the lift and one more for what the tap has set
    // off.
    void Tap(int32_t x, int32_t y) {
        Finger("down", x, y);
        Finger("up", x, y);
        Frames();
    }
    void Tap(const Rect& area) { Tap(area.Center().X, area.Center().Y); }

    // Of the last paint; empty when there is no such area.
    static Rect AreaOf(const teskel::surface::SurfaceBase& surface, int32_t id, int32_t value) {
        // The numbers are copied, so the Rect stays good when the next paint registers its areas
        // anew.
        const auto area = surface.GetComponent(id, value);
        return area ? Rect(area->x, area->y, area->width, area->height) : Rect::Null;
    }

private:
    struct Application : teskel::ui::IApplication {
        Application() {}  // clang can't make an optional one without it
        // This body runs before the members are destroyed, so the forms still exist while the
        // surfaces are disposed of. The static resources are cleared so that the next test doesn't
        // meet the pictures of this one.
        ~Application() override {
            surface::SurfaceManager::Dispose();
            R::Framework::System::resource = R::Framework::Component::resource = nullptr;
        }
        void OnAwake() override {
            Config::FRAMEWORK = true;
            Config::DEBUG = Config::SHOW_FPS = Config::TESKEL_EDITOR = Config::PRINT = false;
        }
        void OnCreate() override {
            ui::VfSoftLabel::SetLabelColor(Graphics::WHITE);
            surface::SurfaceManager::Setup();
        }
        void OnLoadResources() override { R::Framework::Component::Load(); }
        // An exception that leaves a form is kept as its message and the frame goes on, so a test
        // can check for it afterwards. Exceptions of other types are not caught here. The frame
        // rate is set after a failed update as well.
        void OnUpdate() override {
            try {
                forms.Execute();
            } catch (const Exception& error) {
                errors.push_back(error.Message());
            }
            host::Screen::SetFrameRate(forms.GetTargetFps());
        }
        void OnDraw() override { forms.OnDraw(); }
        void OnSupport() override { supportCalls++; }

        form::FormManager forms;
        std::vector<String> errors;
        int32_t supportCalls = 0;
    };

    // A copy and not a reference, and declared before the application, so it holds the settings
    // from before OnAwake changes them.
    const Config::GameValues settings_ = Config::All();
    std::unique_ptr<host::Display> display_;
    // Optional, so that the constructor can make it after the display is open and the destructor
    // can end it at a chosen moment.
    std::optional<Application> application_;
    std::optional<host::FrameLoop> loop_;

protected:
    // Though declared last, it is made before the constructor's body, which pushes it as the first
    // form.
    const Ref<PlayedForm> screen = New<PlayedForm>();
};

}  // namespace tarnwick::velto::framework
