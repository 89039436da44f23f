// Forms that write down what the stack does with them, and the pieces around them that the stack talks to.
#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <map>
#include <string>

#include "base/common/cfg/Config.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/ui/app/SaveRecorderBase.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/input/Canvas.h"

namespace tarnwick::velto::teskel::form {

// Each hook goes through Called, which logs it and then asks the matching function, so a test sets
// behaviour by assigning a function or a flag and reads the order of calls from the log.
class TestForm : public FormBase {
public:
    TestForm(char name, std::string& calls) : FormBase(name), calls_(calls) {}

    bool Init() override {
        // The label is the form's own letter, so Caption tells whose label is in force.
        SetSoftLabel(String(std::u16string(1, static_cast<char16_t>(GetId()))), u"");
        return Called("Init", onInit);
    }
    bool Update() override { return Called("Update", onUpdate); }
    void Draw(ui::Graphics&) override { Called("Draw", onDraw); }
    bool Resume() override { return Called("Resume", nullptr); }
    bool Finish() override { return Called("Finish", onFinish); }
    // The event is logged even if it is refused, because Called runs before the flag is looked at.
    bool ProcessEvent(const ui::AppEvent&) override { return Called("Event", nullptr) && takesEvents; }
    bool IsFilledScreen() const override { return fills; }
    bool CheckMainWindow() const override { return fills; }
    bool IsShowLowerForm() const override { return showsLower; }

    std::function<bool()> onInit, onUpdate, onDraw, onFinish;
    bool takesEvents = false, fills = true, showsLower = false;

private:
    // Adds an entry such as "A.Init", with a space before it unless the log is empty. The entry is
    // written before the function runs, so it stays even if that throws. Without a function the
    // answer is true.
    bool Called(const char* what, const std::function<bool()>& then) {
        calls_ += std::string(calls_.empty() ? "" : " ") + static_cast<char>(GetId()) + "." + what;
        return !then || then();
    }
    std::string& calls_;
};

class FormStackTest : public testing::Test {
protected:
    FormStackTest() {
        canvas.Init();
        common::cfg::Config::FRAMEWORK = true;
    }
    ~FormStackTest() override { common::cfg::Config::FRAMEWORK = false; }

    // Makes the form on first use and gives the same one for that letter until NewForms, so hooks
    // can be set before or after a push.
    Ref<TestForm> Form(char name) {
        Ref<TestForm>& form = forms_[name];
        if (!form) form = New<TestForm>(name, calls);
        return form;
    }
    void NewForms() { forms_.clear(); }
    // The stack from the bottom up, with the forms' modes: "A3 B1".
    std::string Stack() const {
        std::string text;
        for (int32_t i = 0; i < manager.GetFormsNum(); i++) {
            const Ref<FormBase> form = manager.GetForm(i);
            text += std::string(i ? " " : "") + static_cast<char>(form->GetId()) +
                    std::to_string(form->GetProcessMode());
        }
        return text;
    }
    // Leaves the log empty, so the next call tells what happened since.
    std::string Calls() { return std::exchange(calls, {}); }
    std::string Caption() {
        canvas.UpdateSoftLabel();
        return canvas.GetSoftLabelL().ToUtf8();
    }
    void Frame() {
        manager.Execute();
        manager.OnDraw();
    }

    // Forms keep a reference to this string. It stands before manager and forms_ and is therefore
    // destroyed after both.
    std::string calls;
    ui::Canvas& canvas = ui::Canvas::GetInstance();
    ui::Graphics g;
    FormManagerBase manager;

private:
    std::map<char, Ref<TestForm>> forms_;
};

}  // namespace tarnwick::velto::teskel::form
