// The application object and its form stack at work: an airport's board of departures, a window that chooses
// a gate, and the night, which a worker thread brings. Without a player it plays itself and tells, one line a
// step, which forms are on the stack, in which mode, and what was called.
#include <algorithm>
#include <atomic>
#include <cmath>
#include <cstdio>
#include <string>
#include <vector>

#include "base/common/cfg/Config.h"
#include "base/java/lang/JThread.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/surface/SurfaceManagerBase.h"
#include "base/teskel/ui/app/Dialog.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/input/Canvas.h"
#include "host/Clock.h"
#include "host/drawing/Screen.h"
#include "host/input/Input.h"
#include "tools/demo/Demonstrations.h"

namespace tarnwick::demo {
namespace {

using host::Rect;
using velto::teskel::form::FormBase;
using velto::teskel::form::FormManagerBase;
using velto::teskel::surface::SurfaceBase;
using velto::teskel::surface::SurfaceManagerBase;
using velto::teskel::surface::TouchEvent;
using velto::teskel::ui::Canvas;
using velto::teskel::ui::Dialog;
using velto::teskel::ui::Graphics;
using velto::teskel::ui::IApplication;

// The whole window, with a design in its middle that is as large as fits.
class View : public SurfaceBase {
public:
    static constexpr float kWidth = 240, kHeight = 427;  // of the design

    // The library's dialog finds the view by this name, and hears its touches.
    const TypeInfo* GetType() const override {
        static const TypeInfo type = TypeInfo::Class<View>(u"demo.GameView");
        return &type;
    }

    // The smaller ratio, so the design fits both ways: a screen of 480 by 1000 gives 2 and about
    // 2.34, hence 2.
    static float Scale() {
        return std::min(static_cast<float>(host::Screen::Width()) / kWidth,
                        static_cast<float>(host::Screen::Height()) / kHeight);
    }
    // In units of the design.
    static Rect Window() {
        // On that screen the window is 240 by 500 units and begins at y = (427 - 500) / 2 = -36.5.
        // What lies outside the design is thus negative or beyond its size, and backgrounds use
        // this rectangle to fill it.
        const float width = static_cast<float>(host::Screen::Width()) / Scale();
        const float height = static_cast<float>(host::Screen::Height()) / Scale();
        return {(kWidth - width) / 2, (kHeight - height) / 2, width, height};
    }
    // A part of the design that presses a key when it is clicked.
    static void AddButton(const Rect& at, int32_t key) {
        // Touch areas are counted from the corner of the window, forms draw from the corner of the
        // design; the difference is taken off here. The key travels as the component's value and
        // comes back in OnTouchEvent.
        SurfaceManagerBase::CurrentSurface()->AddTouchComponent(0, ToInt(at.x - Window().x),
                                                                ToInt(at.y - Window().y), ToInt(at.width),
                                                                ToInt(at.height), key, nullptr);
    }

    void Draw(Graphics& g) override {
        // Scaled first, because the origin on the next line is given in units of the design.
        g.Scale(scaleRatio_);
        g.SetOrigin(-Window().x, -Window().y);
        FormManagerBase::GetInstance()->Draw(g);
    }
    void OnTouchEvent(const TouchEvent& e) override {
        // A click turns into a key press, so the forms need to ask only for keys, however the
        // player answers.
        if (e.type == TouchEvent::TYPE_CLICK) Canvas::GetInstance().KeyClick(e.component->value);
    }
    bool IsGameSurface() const override { return true; }
    void RotateClear() override {}
};

// Holds a single surface, the View, which the constructor puts at the front of the list before it
// registers with the canvas. The layout gives it the whole screen and a scale in percent.
class Screen : public SurfaceManagerBase {
public:
    Screen() {
        surfaceList_.push_back(New<View>());
        Canvas::GetInstance().SetSurfaceManager(this);
    }
    void DrawComponents(Graphics&) override {}

protected:
    void AdjustSurfaceLayout() override {
        surfaceList_.front()->SetSize(host::Screen::Width(), host::Screen::Height());
        surfaceList_.front()->SetScaleRatio(View::Scale() * 100);
    }
};

// ---- The airport behind the forms

constexpr int32_t kInk = Graphics::GetColorOfRGB(58, 42, 53), kPaper = Graphics::GetColorOfRGB(250, 240, 218);
constexpr int32_t kOrange = Graphics::GetColorOfRGB(238, 139, 58);

// The colours that differ between day and night; paper, ink and orange stay the same in both.
struct Daytime {
    int32_t sky, light, grass, tarmac, windows;
};
constexpr Daytime kDay{Graphics::GetColorOfRGB(143, 203, 221), Graphics::GetColorOfRGB(255, 226, 130),
                       Graphics::GetColorOfRGB(139, 186, 98), Graphics::GetColorOfRGB(128, 120, 128),
                       Graphics::GetColorOfRGB(92, 156, 204)};
constexpr Daytime kNight{Graphics::GetColorOfRGB(38, 38, 74), Graphics::GetColorOfRGB(236, 232, 214),
                         Graphics::GetColorOfRGB(46, 74, 70), Graphics::GetColorOfRGB(62, 58, 76),
                         Graphics::GetColorOfRGB(255, 214, 102)};

void DrawTerminal(Graphics& g, const Daytime& time) {
    g.FillRect(18, 300, 104, 40, kPaper);
    g.FillRect(14, 293, 112, 7, kOrange);
    for (int32_t i = 0; i < 6; i++)
        g.FillRect(25 + static_cast<float>(i) * 16, 309, 10, 12, time.windows);
    g.FillRect(148, 268, 12, 72, kPaper);
    g.FillRect(141, 252, 26, 16, time.windows);
    g.FillRect(139, 247, 30, 5, kOrange);
}

void DrawAircraft(Graphics& g, float x, float y) {
    g.FillTriangle(x + 2, y + 4, x - 6, y - 14, x + 18, y + 4, kOrange);
    g.FillRoundRect(x, y, 72, 14, 7, kPaper);
    for (int32_t i = 0; i < 8; i++)
        g.FillRect(x + 14 + static_cast<float>(i) * 6, y + 4, 3, 3, kInk);
    g.FillTriangle(x + 26, y + 9, x + 14, y + 21, x + 44, y + 9, kOrange);
}

// Painted from back to front: sky, sun or moon, terminal, grass, tarmac with its dashes, aircraft.
// All that reaches the edges is measured by the window and not by the design.
void DrawAirport(Graphics& g, const Daytime& time, int32_t frame) {
    const Rect window = View::Window();
    const float below = window.y + window.height;
    g.FillRect(window.x, window.y, window.width, window.height, time.sky);
    g.FillArc(184, 222, 30, 30, 0, 360, time.light);
    DrawTerminal(g, time);
    g.FillRect(window.x, 340, window.width, below - 340, time.grass);
    g.FillRect(window.x, 362, window.width, 36, time.tarmac);
    for (float x = window.x; x < window.x + window.width; x += 24)
        g.FillRect(x, 379, 12, 2, kPaper);
    // The way is 100 longer than the window, so the jump back happens out of sight. With 240 units
    // the aircraft starts at 40, leaves to the right shortly before 260 and comes in again from
    // -80, its length of 72 still hidden.
    const float way = window.width + 100;
    DrawAircraft(g, window.x - 80 + std::fmod(120 + static_cast<float>(frame) * 2, way), 366);
}

// ---- Forms

// A title, some lines, and buttons that are touched or pressed as keys 1, 2, 3.
class BoardForm : public FormBase {
public:
    explicit BoardForm(int32_t id) : FormBase(id) {}

    // Only notes the button; the next Update acts on it. Keys, touches and the demonstration's own
    // play all go through here.
    void Press(size_t button) { pressed_ = button; }

    bool Update() override {
        // The keys are single bits in a row, so the shift finds the key for each caption: the
        // first caption has KEY_1, the second the bit above it.
        for (size_t i = 0; i < captions_.size(); i++)
            if (Canvas::GetInstance().CheckKeyPulse(Canvas::KEY_1 << i)) Press(i);
        // Emptied before the button is acted on, because OnPressed may throw, and the same press
        // would otherwise be served again in the next update. kNone is larger than any number of
        // captions and so fails the test below.
        const size_t pressed = std::exchange(pressed_, kNone);
        if (pressed < captions_.size()) OnPressed(pressed);
        return true;
    }
    void Draw(Graphics& g) override {
        const float middle = area_.x + area_.width / 2;
        g.FillRoundRect(area_.x - 2, area_.y - 2, area_.width + 4, area_.height + 4, 10, kPaper);
        g.FillRoundRect(area_.x, area_.y, area_.width, area_.height, 8, kInk);
        Write(g, GetTypeName(), middle, area_.y + 22, 20, kOrange);
        Write(g, line_, middle, area_.y + 46, 12, kPaper);
        for (size_t i = 0; i < captions_.size(); i++) {
            const Rect at = ButtonAt(i);
            // The touch area is registered while drawing and from the same rectangle, so it can't
            // drift away from the button that is seen.
            View::AddButton(at, Canvas::KEY_1 << i);
            g.FillRoundRect(at.x, at.y, at.width, at.height, 6, kPaper);
            Write(g, String::Of(static_cast<int32_t>(i + 1)) + u"  " + captions_[i], middle,
                  at.y + at.height / 2, 12, kInk);
        }
    }
    bool CheckMainWindow() const override { return true; }

protected:
    // Called from Update with an index that is valid in captions_.
    virtual void OnPressed(size_t button) = 0;

    Rect area_{16, 20, 208, 180};
    String line_ = u"";
    std::vector<String> captions_;

private:
    static constexpr size_t kNone = SIZE_MAX;

    Rect ButtonAt(size_t i) const {
        // Buttons 28 high in steps of 36 leave gaps of 8. The third ends at 66 + 72 + 28 = 166,
        // within the usual height of 180; a fourth would need a taller area.
        return {area_.x + 16, area_.y + 66 + 36 * static_cast<float>(i), area_.width - 32, 28};
    }
    static void Write(Graphics& g, const String& text, float x, float y, int32_t size, int32_t color) {
        g.PushFont(size);
        g.DrawString(text, x, y, Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE, color);
        g.PopFont();
    }

    size_t pressed_ = kNone;
};

// A window over the board that keeps its answer after it has closed. DeparturesForm holds a
// reference to it and reads Chosen once the form is no longer usable.
class GateForm : public BoardForm {
public:
    const TypeInfo* GetType() const override {
        static const TypeInfo type = TypeInfo::Class<GateForm>(u"demo.Gate");
        return &type;
    }

    GateForm() : BoardForm(2) {
        area_ = {32, 132, 176, 180};
        line_ = u"Where does it leave?";
        captions_ = {u"North", u"East", u"South"};
    }
    const String& Chosen() const { return chosen_; }  // null when the player went back

    bool CheckMainWindow() const override { return false; }
    bool IsShowLowerForm() const override { return true; }
    // Closes without touching chosen_, which therefore stays null.
    bool ProcessBackKey() override { return Pop(); }

protected:
    void OnPressed(size_t button) override {
        // Stored before the form is popped, since the board takes the answer as soon as it finds
        // the window closed.
        chosen_ = captions_[button];
        Pop();
    }

private:
    String chosen_;
};

class DeparturesForm : public BoardForm {
public:
    const TypeInfo* GetType() const override {
        static const TypeInfo type = TypeInfo::Class<DeparturesForm>(u"demo.Departures");
        return &type;
    }

    DeparturesForm() : BoardForm(1) {
        line_ = u"TW 204 to Port Elm";
        captions_ = {u"Choose a gate", u"Let night fall", u"Trip over a cable"};
    }
    void SetNight(const Ref<FormBase>& night) { night_ = night; }

    bool Update() override {
        frame_++;
        // The window doesn't call back, so the board looks in each update whether it is still
        // open. The answer is taken before the base class serves a new press, which could put
        // another window into gate_.
        if (gate_ && !gate_->CheckUsable()) TakeGate();
        return BoardForm::Update();
    }
    void Draw(Graphics& g) override {
        DrawAirport(g, kDay, frame_);
        BoardForm::Draw(g);
    }

protected:
    void OnPressed(size_t button) override {
        // The reference is kept besides the one handed to the stack, so the answer can still be
        // read when the stack has let the form go.
        if (button == 0) Push(gate_ = New<GateForm>());
        if (button == 1) LetNightFall();
        // Not caught in any form: it leaves through the stack's Execute and ends in
        // Shell::OnUpdate, which reports it in a dialog.
        if (button == 2) throw InvalidOperationException(u"a cable lay in the way");
    }

private:
    void TakeGate() {
        // Empties gate_, so an answer is taken once. If the player went back, the line keeps the
        // gate that it had.
        const Ref<GateForm> gate = std::exchange(gate_, nullptr);
        if (gate->Chosen().IsNull()) return;
        line_ = u"TW 204 to Port Elm: gate " + gate->Chosen();
        FormManagerBase::GetInstance()->SetWait(3);  // the board turns its letters
    }
    // Changes the form from a second thread while this one waits in IApplication::Wait. The worker
    // refers to the local flag, so the function must not return before Join.
    void LetNightFall() {
        std::atomic<bool> fallen = false;
        java::lang::JThread worker([&] {
            FormManagerBase::GetInstance()->ChangeCurrentForm(night_);
            // Set only after ChangeCurrentForm has returned, so the wait lasts until the change
            // has been made.
            fallen = true;
        });
        worker.Start();
        IApplication::Wait([&] { return fallen.load(); }, 1, 0);
        worker.Join();
    }

    int32_t frame_ = 0;  // the aircraft stands while a window is open
    Ref<GateForm> gate_;
    Ref<FormBase> night_;
};

class NightForm : public BoardForm {
public:
    const TypeInfo* GetType() const override {
        static const TypeInfo type = TypeInfo::Class<NightForm>(u"demo.Night");
        return &type;
    }

    NightForm() : BoardForm(3) {
        area_.height = 108;
        line_ = u"The airport sleeps";
        captions_ = {u"Wait for the morning"};
    }
    void SetDay(FormBase& day) { day_ = &day; }
    void Draw(Graphics& g) override {
        // Always frame 0, so the aircraft stands still at night.
        DrawAirport(g, kNight, 0);
        BoardForm::Draw(g);
    }

protected:
    void OnPressed(size_t) override { FormManagerBase::GetInstance()->ChangeCurrentForm(RefTo(day_)); }

private:
    // A plain pointer, because the board already holds a counted reference to the night; a second
    // one back would keep both alive for good. Shell owns both and sets this before any form runs.
    FormBase* day_ = nullptr;
};

// ---- The application around them

// The stack, which also writes down what it calls.
class ToldStack : public FormManagerBase {
public:
    bool DoMethod(FormBase& form, CallMethodType kind, Graphics* g) override {
        // In the order of CallMethodType, whose value is the index; a new kind needs its name at
        // the same place.
        constexpr const char* kNames[] = {"Init", "Update", "Draw", "Resume", "Suspend", "Finish"};
        // Written before the call, so a method that throws is in the record too.
        calls_ += " " + form.GetTypeName().ToUtf8() + "." + kNames[static_cast<size_t>(kind)];
        return FormManagerBase::DoMethod(form, kind, g);
    }
    void Tell(const std::string& event) { calls_ += " " + event; }
    std::string TakeCalls() { return std::exchange(calls_, {}); }

    std::string Forms() const {
        std::string text;
        for (int32_t i = 0; i < GetFormsNum(); i++)
            text +=
                " " + GetForm(i)->GetTypeName().ToUtf8() + ":" + std::to_string(GetForm(i)->GetProcessMode());
        return text;
    }

private:
    std::string calls_;
};

// Each frame runs in a fixed order: the play presses its buttons, the stack executes, the stack is
// noted, then the forms are drawn and the line is printed. Calls and events gather in forms_ until
// Print takes them.
class Shell : public IApplication {
protected:
    void OnAwake() override { velto::common::cfg::Config::FRAMEWORK = true; }

    void OnCreate() override {
        // The two forms know each other before the first is pushed, as each leads to the other by
        // a button.
        departures_->SetNight(night_);
        night_->SetDay(*departures_);
        forms_.SetTargetFps(20);
        forms_.Push(departures_);
    }

    void OnUpdate() override {
        const host::Input& input = host::Input::Current();
        // The first key or touch ends the play for good; nothing sets it again.
        if (input.AnyKey() || !input.Touches().empty()) playsItself_ = false;
        // Before Execute, so that a button pressed here is served in the same frame.
        if (playsItself_) Play();
        try {
            forms_.Execute();
        } catch (const Exception& error) {
            Report(error);
        }
        host::Screen::SetFrameRate(forms_.GetTargetFps());
        // Noted after Execute, so the printed line shows the stack as this update left it,
        // together with the drawing calls that follow.
        stack_ = forms_.Forms();
    }

    void OnDraw() override {
        forms_.OnDraw();
        Print();
    }

    // Prints what was called after the last drawing.
    void OnDestroy() override { Print(); }

private:
    void Print() {
        // Taken even when nothing is to be printed, or the record would grow as long as the
        // program runs.
        const std::string calls = forms_.TakeCalls();
        if (host::Clock::IsFrameTime() && !calls.empty())
            std::printf("%3d %s |%s\n", TotalFrames(), stack_.c_str(), calls.c_str());
    }

    // What a player would do, and in which frame.
    void Play() {
        const int32_t frame = TotalFrames();
        // The gate window opens at 5 and gets button 1, East, at 10, which relies on its being on
        // top by then. At 20 the cable raises the error, and 25 answers its dialog. Night falls at
        // 30 and day returns at 35; then the night is pushed on top of the board, and at last the
        // stack is emptied.
        if (frame == 5) departures_->Press(0);
        if (frame == 10) Cast<GateForm>(forms_.GetTopForm())->Press(1);
        if (frame == 20) departures_->Press(2);
        if (frame == 25) Canvas::GetInstance().KeyClick(Canvas::KEY_SELECT);
        if (frame == 30) departures_->Press(1);
        if (frame == 35) night_->Press(0);
        if (frame == 40) forms_.Push(night_);
        if (frame == 45) forms_.RemoveAllForms();
    }

    void Report(const Exception& error) {
        forms_.Tell("! " + error.ToString().ToUtf8());
        const auto dialog = New<Dialog>(Dialog::DIALOG_ERROR, u"ｴﾗｰ");
        dialog->SetText(error.Message());
        // The answer comes later through the callback and is told like a call, so it appears in
        // the line of the frame in which it was given.
        dialog->Show([this](int32_t answer) { forms_.Tell("answer=" + std::to_string(answer)); });
    }

    bool playsItself_ = host::Clock::IsFrameTime();  // without a window, until somebody touches it
    Screen screen_;
    ToldStack forms_;
    std::string stack_;
    const Ref<DeparturesForm> departures_ = New<DeparturesForm>();
    const Ref<NightForm> night_ = New<NightForm>();
};

}  // namespace

std::shared_ptr<host::Application> MakeShellDemo() {
    const auto shell = std::make_shared<Shell>();
    // The pointer leads to the callbacks but shares ownership of the shell, so the whole shell
    // lives as long as somebody holds its application.
    return {shell, &shell->Callbacks()};
}

}  // namespace tarnwick::demo
