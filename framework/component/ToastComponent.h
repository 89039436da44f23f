// A short message in the middle of the view, such as "not enough money". It rises and fades. It disappears
// after two seconds, or as soon as its form is no longer on top. UI thread only.
#pragma once

#include "framework/component/ComponentBase.h"

namespace tarnwick::velto::framework::component {

class ToastComponent : public ComponentBase {
public:
    using FormBase = teskel::form::FormBase;

    struct Colors {
        static constexpr int32_t Red = static_cast<int32_t>(0xFFFF1E1E);
        static constexpr int32_t Blue = static_cast<int32_t>(0xFF1E1EFF);
        static constexpr int32_t Aqua = static_cast<int32_t>(0xFF1EFFFF);
    };

    // The message appears below those that are shown already. Near the lower edge, it is dropped if it
    // repeats the lowest. The result is always true.
    static bool Add(FormBase& form, const String& message, int32_t color);
    static bool Add(const String& message, int32_t color);
    // False when the message is on the form already.
    static bool TryAdd(FormBase& form, const String& message, int32_t color);
    static bool TryAdd(const String& message, int32_t color);
    static void Clear();

    static Ref<FormBase> GetToastForm();  // where messages go that name none: the topmost that isn't closing

    explicit ToastComponent(String name);
    ~ToastComponent() override { std::erase(toastList_, this); }

protected:
    void OnUpdate() override;
    void OnDraw(teskel::ui::Graphics& g, float x, float y, float width, float height) override;
    void OnDispose() override { std::erase(toastList_, this); }

private:
    static inline std::vector<ToastComponent*> toastList_;

    String message_;
    int32_t color_ = 0;
    int64_t time_ = 0, lastTime_ = 0;  // when it came, and when it last moved
};

}  // namespace tarnwick::velto::framework::component
