// A value whose type is really open: event parameters, settings reached by name, the options of a task.
// Everything else is written with its own type.
#pragma once

#include <variant>

#include "base/Array.h"
#include "base/Ref.h"

namespace tarnwick {

// Carries a value type or an array where only objects can go.
template <class T>
class Boxed : public Object {
public:
    explicit Boxed(T value) : Content(std::move(value)) {}
    bool Equals(const Object& other) const override;
    int32_t GetHashCode() const override {
        if constexpr (requires { Content.GetHashCode(); }) return Content.GetHashCode();
        return 0;  // equal boxes must agree, and this content has no number of its own
    }
    String ToString() const override {
        if constexpr (requires { Content.ToString(); }) return Content.ToString();
        return Object::ToString();
    }
    const TypeInfo* GetType() const override {
        if constexpr (requires { T::Type(); }) return &T::Type();
        return nullptr;
    }

    T Content;
};

// Characters and pointers would become a number or `true`: they come as a String or a Ref.
template <class T>
concept NumberOrBool = std::is_arithmetic_v<T> && !std::is_same_v<T, char> && !std::is_same_v<T, wchar_t> &&
                       !std::is_same_v<T, char16_t> && !std::is_same_v<T, char32_t>;

class Value {
public:
    Value();  // none
    Value(std::nullptr_t) : Value() {}
    Value(const Value&);
    Value(Value&&) noexcept;
    Value& operator=(const Value&);
    Value& operator=(Value&&) noexcept;
    ~Value();
    template <NumberOrBool T>
    Value(T v);
    Value(const String& text);  // a null text is none
    template <size_t N>
    Value(const char16_t (&literal)[N]) : Value(String(literal)) {}
    Value(const Ref<Object>& object);
    template <class T>
    requires std::is_base_of_v<Object, T> Value(const Ref<T>& object) : Value(Ref<Object>(object)) {}
    // Value types and arrays travel in a box.
    template <class T>
    static Value Box(T value) {
        return Owning(new Boxed<T>(std::move(value)));
    }

    bool IsNone() const { return std::holds_alternative<std::monostate>(content_); }
    bool IsNumber() const;

    // Whether exactly a T is held; for objects and boxes, whether the content is a T.
    template <class T>
    bool Is() const {
        return Find<T>() != nullptr;
    }
    // The content as exactly a T; another type is an error.
    template <class T>
    T As() const {
        const T* found = Find<T>();
        if (!found) throw InvalidCastException(u"the value is of another type");
        return *found;
    }
    // The object as a T: null when there is none or it is something else.
    template <class T>
    Ref<T> AsObject() const {
        const auto* object = std::get_if<Ref<Object>>(&content_);
        return object ? tarnwick::As<T>(*object) : Ref<T>();
    }

    // Any number, converted; other contents are an error.
    int64_t ToLong() const;
    double ToDouble() const;
    // The content's own text, "null" for none.
    String ToString() const;
    // The same type and the same content.
    friend bool operator==(const Value& a, const Value& b);

private:
    static Value Owning(Object* box);  // New would compile a class for each type that is boxed

    using Content = std::variant<std::monostate, bool, int8_t, uint8_t, int16_t, uint16_t, int32_t, uint32_t,
                                 int64_t, uint64_t, float, double, String, Ref<Object>>;

    template <class T, class... Types>
    static constexpr bool Holds(const std::variant<Types...>*) {
        return (std::is_same_v<T, Types> || ...);
    }
    template <class T>
    const T* Find() const {
        if constexpr (Holds<T>(static_cast<const Content*>(nullptr))) {
            return std::get_if<T>(&content_);
        } else {
            const auto* object = std::get_if<Ref<Object>>(&content_);
            const auto* box = object ? dynamic_cast<const Boxed<T>*>(object->Get()) : nullptr;
            return box ? &box->Content : nullptr;
        }
    }

    Content content_;
};

template <class T>
bool Boxed<T>::Equals(const Object& other) const {
    const auto* box = dynamic_cast<const Boxed<T>*>(&other);
    if (!box) return false;
    // Value types are stricter here: == takes all their empty values as one.
    if constexpr (requires { static_cast<bool (T::*)(const T&) const>(&T::Equals); })
        return Content.Equals(box->Content);
    else
        return Content == box->Content;
}

}  // namespace tarnwick
