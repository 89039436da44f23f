/*
 * Common answers to keys, closed children and refused actions, so that windows react alike.
 */
#include "game/form/windows/shared/Answers.h"

#include <algorithm>

#include "framework/component/ToastComponent.h"

namespace tarnwick::form {

using velto::framework::component::ToastComponent;

void TurnWithArrows(int32_t& page, int32_t count) {
    const int32_t step = StepOf(Canvas::KEY_LEFT, Canvas::KEY_RIGHT);
    // An empty list is caught first, because clamp needs an upper bound of at least 0. Adding
    // count avoids a negative remainder: page 0 of 3 with step -1 gives (0 - 1 + 3) % 3 = 2.
    page = count < 1 ? 0 : (std::clamp(page, 0, count - 1) + step + count) % count;
}

void PushAndPassOn(SubForm& w, const Ref<SubForm>& next) {
    // The callback keeps a reference to w, so w has to outlive the child.
    w.Push(next, [&w](const velto::framework::form::VfFormBase& closed) {
        if (closed.result_ != -1) w.Pop(closed.result_);
    });
}

void ToastDone(const String& text) {
    ToastComponent::Add(text, ToastComponent::Colors::Aqua);
}

void Refuse(const String& reason) {
    AppData::AbortDialog(reason);
}

void Refuse(SubForm& w, const String& reason) {
    w.Push(reason);
}

bool RefuseUnlessPaid(int64_t price, const String& reason) {
    // LackMoney is reached only if the check fails, and its result is then the answer.
    return !AppData::CheckMoney(price) && AppData::LackMoney(price, reason);
}

bool RefuseUnlessPaidInPoints(int64_t points, const String& reason) {
    return !AppData::CheckPoint(points) && AppData::LackPoint(points, reason);
}

}  // namespace tarnwick::form
