// The application object and its form stack at work: an airport's board of departures, a window that chooses
// a gate, and the night, which a worker thread brings. Without a player it plays itself and tells, one line a
// step, which forms are on the stack, in which mode, and what was called.
#include <atomic>
#include <cstdio>
#include <optional>
#include <string>
#include <vector>

#include "base/common/cfg/Config.h"
#include "base/java/lang/JThread.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/surface/SurfaceManagerBase.h"
#include "base/teskel/ui/Canvas.h"
#include "base/teskel/ui/Dialog.h"
#include "base/teskel/ui/IApplication.h"
#include "host/Clock.h"
#include "host/Controls.h"
#include "host/Input.h"
#include "host/Screen.h"
#include "tools/demo/Demonstrations.h"

namespace tarnwick::demo {
namespace {

using host::Color;
using host::Rect;
using velto::teskel::form::FormBase;
using velto::teskel::form::FormManagerBase;
using velto::teskel::ui::Canvas;
using velto::teskel::ui::Dialog;
using velto::teskel::ui::Graphics;
using velto::teskel::ui::IApplication;

// The screen as the forms know it: one surface, on which they draw through the host, and what was pressed in
// this frame. Each press counts once, and none outlives the form that it was meant for.
class Screen : public Canvas, velto::teskel::surface::SurfaceManagerBase {
public:
    Screen() {
        surfaceManager_ = this;
        Install(this);
    }
    ~Screen() override { Install(nullptr); }
    static Screen& Get() { return static_cast<Screen&>(GetInstance()); }

    void Update() override {
        constexpr std::pair<int32_t, int32_t> kKeys[] = {{'1', 1 << 1},
                                                         {'2', 1 << 2},
                                                         {'3', 1 << 3},
                                                         {host::key::Left, KEY_LEFT},
                                                         {host::key::Right, KEY_RIGHT},
                                                         {host::key::Return, KEY_SELECT}};
        ClearKeyBuffer();
        const host::Input& input = host::Input::Current();
        for (const auto& [code, key] : kKeys)
            if (input.KeyDown(code)) pulses_ |= key;
        for (const host::Touch& touch : input.Touches())
            if (touch.phase == host::Touch::Phase::Ended) tap_ = touch.at;
    }
    void ClearKeyBuffer() override {
        pulses_ = 0;
        tap_.reset();
    }
    bool CheckKeyPulse(int32_t key) override { return (std::exchange(pulses_, pulses_ & ~key) & key) != 0; }
    bool CheckTap(const Rect& at) {
        if (!tap_) return false;
        const float x = tap_->x - at.x, y = static_cast<float>(host::Screen::Height()) - tap_->y - at.y;
        if (x < 0 || x >= at.width || y < 0 || y >= at.height) return false;
        tap_.reset();
        return true;
    }

    void Draw(Graphics& g) override { FormManagerBase::GetInstance()->Draw(g); }

private:
    int32_t pulses_ = 0;
    std::optional<host::Point> tap_;
};

// ---- Forms

// A title, some lines, and buttons that are touched or pressed as keys 1, 2, 3.
class BoardForm : public FormBase {
public:
    explicit BoardForm(int32_t id) : FormBase(id) {}

    void Press(size_t button) { pressed_ = button; }

    bool Update() override {
        for (size_t i = 0; i < captions_.size(); i++)
            if (Screen::Get().CheckTap(OnScreen(ButtonAt(i))) || Screen::Get().CheckKeyPulse(2 << i))
                Press(i);
        const size_t pressed = std::exchange(pressed_, kNone);
        if (pressed < captions_.size()) OnPressed(pressed);
        return true;
    }
    void Draw(Graphics&) override {
        host::Controls::Box(OnScreen(area_), paper_);
        Write({area_.x, area_.y + 10, area_.width, 24}, GetTypeName(), 18);
        Write({area_.x, area_.y + 40, area_.width, 16}, line_, 10);
        for (size_t i = 0; i < captions_.size(); i++) {
            host::Controls::Box(OnScreen(ButtonAt(i)), kButton);
            Write(ButtonAt(i), String::Of(static_cast<int32_t>(i + 1)) + u"  " + captions_[i], 10);
        }
    }
    bool CheckMainWindow() const override { return true; }

protected:
    virtual void OnPressed(size_t button) = 0;

    static constexpr float kWidth = 240, kHeight = 427;  // the design, which fills the screen
    Rect area_{0, 0, kWidth, kHeight};
    Color paper_;
    String line_ = u"";
    std::vector<String> captions_;

private:
    static constexpr size_t kNone = SIZE_MAX;
    static constexpr Color kButton{0.16f, 0.2f, 0.3f, 1};

    Rect ButtonAt(size_t i) const {
        return {area_.x + 20, area_.y + 70 + 34 * static_cast<float>(i), area_.width - 40, 26};
    }
    static Rect OnScreen(const Rect& at) {
        const float x = static_cast<float>(host::Screen::Width()) / kWidth;
        const float y = static_cast<float>(host::Screen::Height()) / kHeight;
        return {at.x * x, at.y * y, at.width * x, at.height * y};
    }
    static void Write(const Rect& at, const String& text, float size) {
        const float scale = static_cast<float>(host::Screen::Height()) / kHeight;
        host::Controls::Label(OnScreen(at), text.View(), {.size = static_cast<int32_t>(size * scale)}, true);
    }
    size_t pressed_ = kNone;
};

class GateForm : public BoardForm {
public:
    static const TypeInfo& Type() {
        static const TypeInfo type = TypeInfo::Class<GateForm>(u"demo.Gate");
        return type;
    }
    const TypeInfo* GetType() const override { return &Type(); }

    GateForm() : BoardForm(2) {
        area_ = {20, 120, 200, 180};
        paper_ = {0.3f, 0.36f, 0.45f, 1};
        line_ = u"Where does it leave?";
        captions_ = {u"North", u"East", u"South"};
    }
    const String& Chosen() const { return chosen_; }  // null when the player went back

    bool CheckMainWindow() const override { return false; }
    bool IsShowLowerForm() const override { return true; }
    bool ProcessBackKey() override { return Pop(); }

protected:
    void OnPressed(size_t button) override {
        chosen_ = captions_[button];
        Pop();
    }

private:
    String chosen_;
};

class DeparturesForm : public BoardForm {
public:
    static const TypeInfo& Type() {
        static const TypeInfo type = TypeInfo::Class<DeparturesForm>(u"demo.Departures");
        return type;
    }
    const TypeInfo* GetType() const override { return &Type(); }

    DeparturesForm() : BoardForm(1) {
        paper_ = {0.25f, 0.5f, 0.7f, 1};
        line_ = u"TW 204 to Port Elm";
        captions_ = {u"Choose a gate", u"Let night fall", u"Trip over a cable"};
    }
    void SetNight(const Ref<FormBase>& night) { night_ = night; }

    bool Update() override {
        if (gate_ && !gate_->CheckUsable()) TakeGate();
        return BoardForm::Update();
    }

protected:
    void OnPressed(size_t button) override {
        if (button == 0) Push(gate_ = New<GateForm>());
        if (button == 1) LetNightFall();
        if (button == 2) throw InvalidOperationException(u"a cable lay in the way");
    }

private:
    void TakeGate() {
        const Ref<GateForm> gate = std::exchange(gate_, nullptr);
        if (gate->Chosen().IsNull()) return;
        line_ = u"TW 204 to Port Elm: gate " + gate->Chosen();
        FormManagerBase::GetInstance()->SetWait(3);  // the board turns its letters
    }
    void LetNightFall() {
        std::atomic<bool> fallen = false;
        java::lang::JThread worker([&] {
            FormManagerBase::GetInstance()->ChangeCurrentForm(night_);
            fallen = true;
        });
        worker.Start();
        IApplication::Wait([&] { return fallen.load(); }, 1, 0);
        worker.Join();
    }

    Ref<GateForm> gate_;
    Ref<FormBase> night_;
};

class NightForm : public BoardForm {
public:
    static const TypeInfo& Type() {
        static const TypeInfo type = TypeInfo::Class<NightForm>(u"demo.Night");
        return type;
    }
    const TypeInfo* GetType() const override { return &Type(); }

    NightForm() : BoardForm(3) {
        paper_ = {0.05f, 0.06f, 0.14f, 1};
        line_ = u"The airport sleeps";
        captions_ = {u"Wait for the morning"};
    }
    void SetDay(FormBase& day) { day_ = &day; }

protected:
    void OnPressed(size_t) override { FormManagerBase::GetInstance()->ChangeCurrentForm(RefTo(day_)); }

private:
    FormBase* day_ = nullptr;
};

// ---- The application around them

// The stack, which also writes down what it calls.
class ToldStack : public FormManagerBase {
public:
    bool DoMethod(FormBase& form, CallMethodType kind, Graphics* g) override {
        constexpr const char* kNames[] = {"Init", "Update", "Draw", "Resume", "Suspend", "Finish"};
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

class Shell : public IApplication {
protected:
    void OnAwake() override { velto::common::cfg::Config::FRAMEWORK = true; }

    void OnCreate() override {
        departures_->SetNight(night_);
        night_->SetDay(*departures_);
        forms_.SetTargetFps(20);
        forms_.Push(departures_);
    }

    void OnUpdate() override {
        const host::Input& input = host::Input::Current();
        if (input.AnyKey() || !input.Touches().empty()) playsItself_ = false;
        if (playsItself_) Play();
        if (input.KeyDown(host::key::Escape)) forms_.ProcessBackKey();
        try {
            forms_.Execute();
        } catch (const Exception& error) {
            Report(error);
        }
        host::Screen::SetFrameRate(forms_.GetTargetFps());
        stack_ = forms_.Forms();
    }

    void OnDraw() override {
        forms_.OnDraw();
        Print();
    }

    void OnDestroy() override { Print(); }

private:
    void Print() {
        const std::string calls = forms_.TakeCalls();
        if (host::Clock::IsFrameTime() && !calls.empty())
            std::printf("%3d %s |%s\n", TotalFrames(), stack_.c_str(), calls.c_str());
    }

    // What a player would do, and in which frame.
    void Play() {
        const int32_t frame = TotalFrames();
        if (frame == 5) departures_->Press(0);
        if (frame == 10) Cast<GateForm>(forms_.GetTopForm())->Press(1);
        if (frame == 20) departures_->Press(2);
        if (frame == 25) CancelGUI_Dialog();
        if (frame == 30) departures_->Press(1);
        if (frame == 35) night_->Press(0);
        if (frame == 40) forms_.Push(night_);
        if (frame == 45) forms_.RemoveAllForms();
    }

    void Report(const Exception& error) {
        forms_.Tell("! " + error.ToString().ToUtf8());
        const auto dialog = New<Dialog>(Dialog::DIALOG_ERROR, u"ｴﾗｰ");
        dialog->SetText(error.Message());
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
    return {shell, &shell->Callbacks()};
}

}  // namespace tarnwick::demo
