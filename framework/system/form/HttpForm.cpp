/*
 * Runs a network routine on a worker thread and passes its outcome to the UI thread through one
 * atomic state. Init starts the worker, Run fills resultData_ and then sets the final state, and
 * Update waits for that state before it touches the results. Update then takes the form away and
 * calls either the error display or the second routine.
 */
#include "framework/system/form/HttpForm.h"

#include <algorithm>

#include "base/R/Library/Veltolib.h"
#include "base/teskel/io/Http.h"
#include "base/teskel/ui/app/Dialog.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "framework/form/KeepingThread.h"
#include "framework/surface/VfGameView.h"

namespace tarnwick::velto::framework::system::form {

namespace pushed = teskel::ui::pushed;
using R::Library::Veltolib;
using teskel::ui::Dialog;
using teskel::ui::IApplication;
using teskel::util::Log;
using Entry = std::pair<String, Value>;

void HttpForm::ResultData::Add(const String& key, const Value& value) {
    // A key that exists keeps its place and gets the new value: adding a=1, b=2, a=3 leaves a=3,
    // b=2.
    if (!HasKey(key)) data_.emplace_back(key, nullptr);
    std::ranges::find(data_, key, &Entry::first)->second = value;
}

Value HttpForm::ResultData::Get(const String& key) const {
    return HasKey(key) ? std::ranges::find(data_, key, &Entry::first)->second : Value();
}

bool HttpForm::ResultData::HasKey(const String& key) const {
    return std::ranges::count(data_, key, &Entry::first) > 0;
}

const TypeInfo& HttpForm::Type() {
    static const TypeInfo type =
        TypeInfo::Class<HttpForm>(u"velto.framework.system.form.HttpForm", &VfFormBase::Type());
    return type;
}

HttpForm::HttpForm(HttpMethod connectMethod, HttpMethod resultMethod)
    : VfFormBase(framework::form::FormStyles::Dialog),
      connectMethod_(std::move(connectMethod)),
      resultMethod_(std::move(resultMethod)) {}

bool HttpForm::Init() {
    VfFormBase::Init();
    SetSoftLabel(u"", u"");
    resultData_ = {};
    // Set before the thread starts. A quick worker could otherwise finish first, and its final
    // state would be overwritten, leaving the form waiting for good.
    threadState_ = THSTATE_RUN;
    framework::form::StartKeepingThread({RefTo(this)}, [this] { Run(); });
    return true;
}

void HttpForm::Run() {
    try {
        if (connectMethod_) connectMethod_(*this, resultData_);
        // Reached without a first routine too, so a form that has none counts as a success.
        resultData_.Succeed = true;
    } catch (const std::exception& error) {
        Log::Info(error);
        resultData_.Error = teskel::io::Http::PopErrorText();
        resultData_.Exception = std::current_exception();
    }
    // Must stay the last step: this store publishes resultData_, and the UI thread may read it
    // from here on.
    threadState_ = resultData_.Succeed ? THSTATE_SUCCESS : THSTATE_FAILURE;
}

bool HttpForm::Update() {
    VfFormBase::Update();
    const int32_t state = threadState_;
    if (state == THSTATE_NONE || state == THSTATE_RUN) return true;
    // Back to none, so that a later Update can't deliver the same results twice.
    threadState_ = THSTATE_NONE;
    // The form leaves first, so a form or dialog that the handler opens isn't the one taken away.
    Pop();
    // With ProcessError off, a failure goes to the second routine as well, which then has to look
    // at Succeed.
    if (state == THSTATE_FAILURE && ProcessError) {
        ShowError(resultData_.Error);
    } else if (resultMethod_) {
        resultMethod_(*this, resultData_);
    }
    return true;
}

void HttpForm::ShowError(const String& text) {
    Dialog::TellError(text);
}

void HttpForm::Draw(Graphics& g) {
    VfFormBase::Draw(g);
    if (threadState_ != THSTATE_NONE) DrawConnect(g);
}

void HttpForm::DrawConnect(Graphics& g) {
    constexpr int32_t kStepDegrees = 30, kStepsOfTurn = 12, kFontSize = 10;
    const surface::VfGameView& view = surface::VfGameView::Instance();
    const int32_t x = view.GetGameWidth() / 2, y = view.GetGameHeight() / 2,
                  frame = IApplication::TotalFrames();
    const auto inView = pushed::NoOrigin(g);
    {
        const auto small = pushed::Scale(g, 0.5f);
        Veltolib::ConnectingBg()->Draw(g, x, y);
        // One step of 30 degrees in two frames, a turn in 24: frame 50 gives 25 % 12 = 1, so 30
        // degrees.
        const auto degrees = static_cast<float>(frame / 2 % kStepsOfTurn * kStepDegrees);
        const auto turned = pushed::Transform(g, teskel::ui::Matrix::Rotate(degrees, 0, 0));
        Veltolib::ConnectingAnim()->Draw(g, x, y, 0, -1);
    }
    const auto font = pushed::FontSize(g, kFontSize);
    const String text = u"Transmission", dots = String(u"...").Substring(0, frame / 4 % 4);
    g.SetColor(Graphics::WHITE);
    // Centred by the word without its dots, or it would jump sideways as they come and go.
    g.DrawStringBold(text + dots, x - g.StringWidth(text) / 2 - 7, y - 42, Graphics::BLACK);
}

}  // namespace tarnwick::velto::framework::system::form
