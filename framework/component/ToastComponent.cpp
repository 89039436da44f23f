/*
 * Puts short messages on a form as floating components that live by the clock. Add finds a place
 * below the toasts already there, and TryAdd refuses a repeated message before it calls Add; the
 * versions without a form ask GetToastForm for one. From then on, OnUpdate lifts the toast and
 * ends it, while OnDraw works out its fading from the same time_. toastList_ holds plain pointers
 * to the living toasts of all forms: the constructor enters them, and disposal or destruction
 * takes them out.
 */
#include "framework/component/ToastComponent.h"

#include <algorithm>
#include <utility>

#include "base/java/lang/JSystem.h"
#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "framework/form/FormManager.h"
#include "framework/surface/VfGameView.h"

namespace tarnwick::velto::framework::component {

using form::FormManager;
using java::lang::JSystem;
using teskel::type::PointF;
using teskel::ui::Font;
using teskel::ui::Graphics;

namespace {

constexpr int64_t kLifeMillis = 2000, kFadeMillis = 500;
// In a full life of 2000 ms, a toast rises by 20 units.
constexpr float kMillisPerUnit = 100;  // of its rise
constexpr float kLine = 12;            // from one toast to the next

// A plate on which the letters can be read over any picture: pale behind dark ones, and dark behind pale
// ones.
void DrawBacking(Graphics& g, const String& text, float x, float y, const Graphics::ARGB& ink,
                 int32_t alpha) {
    constexpr float kPadding = 5;
    const float width = g.StringWidthF(text) + 2 * kPadding, left = x - width / 2, top = y - 1;
    // Green alone stands for brightness. Colors::Red has a green of 30 and gets the pale plate,
    // Colors::Aqua has 255 and gets the dark one.
    const bool isLightText = ink.G >= 128;
    g.FillRect(left, top, width, kLine,
               isLightText ? Graphics::GetColorOfRGB(25, 35, 60, alpha)
                           : Graphics::GetColorOfRGB(255, 250, 240, alpha));
    for (const float end : {left, left + width - 1.5f})
        g.FillRect(end, top, 1.5f, kLine, Graphics::GetColorOfRGB(ink.R, ink.G, ink.B, alpha));
}

}  // namespace

ToastComponent::ToastComponent(String name) : ComponentBase(std::move(name)) {
    toastList_.push_back(this);
}

Ref<ToastComponent::FormBase> ToastComponent::GetToastForm() {
    const auto staying = FormManager::GetInstance().FindFromTop<FormBase>(
        [](const FormBase& form) { return form.GetProcessMode() != FormManager::MODE_FINISH; });
    // When every form is closing, the top one has to do. Callers dereference the result, so some
    // form must be open.
    return staying ? staying : FormManager::Top();
}

bool ToastComponent::Add(FormBase& form, const String& message, int32_t color) {
    constexpr float kBottomMargin = 30;
    constexpr int32_t kLayer = 10;
    const surface::VfGameView& view = surface::VfGameView::Instance();
    PointF at(view.GetGameWidth() / 2, view.GetGameHeight() / 2);
    if (const auto others = form.GetComponents<ToastComponent>(); !others.empty()) {
        const auto lowest =
            std::ranges::max(others, {}, [](const auto& toast) { return toast->Position().Y; });
        // With the middle at 120, a lowest toast at 115 puts the new one at 127. If it has risen
        // to 100, there is room again and the new one starts at 120.
        at.Y = std::max(at.Y, lowest->Position().Y + kLine);
        if (lowest->message_ == message && at.Y > view.GetGameHeight() - kBottomMargin) return true;
    }
    const auto toast = New<ToastComponent>(message);
    toast->message_ = message;
    toast->color_ = color;
    toast->time_ = toast->lastTime_ = JSystem::CurrentTimeMillis();
    form.AddComponent(toast, DisplayModes::Float, kLayer);
    toast->SetPosition(at);
    return true;
}

bool ToastComponent::Add(const String& message, int32_t color) {
    return Add(*GetToastForm(), message, color);
}

bool ToastComponent::TryAdd(FormBase& form, const String& message, int32_t color) {
    // All toasts of the form are compared here, while Add looks only at the lowest.
    const auto same = [&](const auto& toast) { return toast->message_ == message; };
    return std::ranges::none_of(form.GetComponents<ToastComponent>(), same) && Add(form, message, color);
}

bool ToastComponent::TryAdd(const String& message, int32_t color) {
    return TryAdd(*GetToastForm(), message, color);
}

void ToastComponent::Clear() {
    // The loop ends because OnDispose takes each toast out of the list; a Dispose that left it
    // there would keep this running forever.
    while (!toastList_.empty())
        toastList_.back()->Dispose();
}

void ToastComponent::OnUpdate() {
    const int64_t now = JSystem::CurrentTimeMillis();
    const bool over = now < time_ || now - time_ > kLifeMillis;  // the clock may have been set back
    if (over || (Form() && Form() != FormManager::Top().Get())) return Dispose();
    const auto millis = static_cast<float>(now - std::exchange(lastTime_, now));
    // The rise follows the time since the last update, not the number of updates: 50 ms make half
    // a unit.
    SetPosition({Position().X, Position().Y - millis / kMillisPerUnit});
}

void ToastComponent::OnDraw(Graphics& g, float x, float y, float, float) {
    constexpr int32_t kFontSize = 10;
    Font::PushLocalizeSetting(false);
    // Takes the setting back however the function is left, so that push and pop stay paired.
    const Finally localize(Font::PopLocalizeSetting);
    const auto font = teskel::ui::pushed::FontSize(g, kFontSize);

    // Below zero for the first 1500 ms, then from 0 to 500 while the toast fades.
    const int64_t fading = JSystem::CurrentTimeMillis() - time_ - (kLifeMillis - kFadeMillis);
    const auto alpha =
        static_cast<int32_t>(teskel::graph::Graph::Easing(int64_t{255}, int64_t{0}, kFadeMillis, fading, 0));
    const Graphics::ARGB color = Graphics::GetColorElements(color_);
    DrawBacking(g, message_, x, y, color, alpha);
    // The shadow's colour is set without an alpha, so it could not fade along with the letters. It
    // is left out as soon as they are no longer opaque.
    if (alpha == 255) {
        g.SetColor(color.R / 4, color.G / 4, color.B / 4);
        for (const PointF& shadow : {PointF(0, 0.5f), PointF(0.5f, 0.5f), PointF(0.5f, 0)})
            g.DrawString(message_, x + shadow.X, y + shadow.Y, Graphics::ANCHOR_CENTER);
    }
    g.SetColor(color.R, color.G, color.B, alpha);
    g.DrawString(message_, x, y, Graphics::ANCHOR_CENTER);
}

}  // namespace tarnwick::velto::framework::component
