// One call of a phone's own classes and objects, from any thread. It runs on the UI thread; the caller waits,
// and gets its result or its error.
//
//     if (PluginBase::Call<bool>(banner, "isLoad")) …
#pragma once

#include <type_traits>

#include "base/Exception.h"
#include "base/teskel/ui/app/UiThread.h"
#include "host/device/NativeObject.h"

namespace tarnwick::java::native {

class PluginBase {
public:
    using Handle = host::NativeHandle;
    using Arguments = host::NativeArguments;

    // T is one of the types of host::NativeValue, or String. Texts and handles may come back null.
    template <class T = void>
    static T Call(const Handle& javaObject, std::string_view methodName, const Arguments& args = {}) {
        return Ask<T>(javaObject, [&] { return javaObject->Call(methodName, args); });
    }
    template <class T>
    static T Get(const Handle& javaObject, std::string_view fieldName) {
        return Ask<T>(javaObject, [&] { return javaObject->Get(fieldName); });
    }

    template <class T = void>
    static T CallStatic(const Handle& javaClass, std::string_view methodName, const Arguments& args = {}) {
        return Call<T>(javaClass, methodName, args);
    }
    template <class T>
    static T GetStatic(const Handle& javaClass, std::string_view fieldName) {
        return Get<T>(javaClass, fieldName);
    }

private:
    template <class T, class Question>
    static T Ask(const Handle& target, Question question) {
        if (!target) ThrowNullReference();
        const host::NativeValue answer = velto::teskel::ui::UiThread::RunOnUiThread(question);
        if constexpr (!std::is_void_v<T>) return Unbox<T>(answer);
    }

    template <class T>
    static T Unbox(const host::NativeValue& value) {
        if constexpr (std::is_class_v<T>) {
            if (std::holds_alternative<std::monostate>(value)) return T();
        }
        if constexpr (std::is_same_v<T, String>) {
            return String::FromUtf8(Unbox<std::string>(value));
        } else {
            if (const T* found = std::get_if<T>(&value)) return *found;
            throw InvalidCastException(u"the device answered with another type");
        }
    }
};

}  // namespace tarnwick::java::native
