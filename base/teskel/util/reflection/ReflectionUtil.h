// Types and their members by the names that texts give them. Only what start-up registered is found; a
// missing name is an error that tells it. For code that learns only at run time what it is to call, such as
// applications and tools; nothing in the game needs more than the fields.
//
//     ReflectionUtil::Invoke(crane, u"Lift", {Value(3)});
#pragma once

#include "base/TypeInfo.h"

namespace tarnwick::velto::teskel::util {

class ReflectionUtil {
    using Arguments = std::vector<Value>;

public:
    // "game.Crane". A package in brackets before the name doesn't count, and a type inside another may be
    // named with a dot.
    static const TypeInfo& GetType(const String& typeFullName);

    // ---- Members, those of the base classes too, and static ones first

    static const FieldInfo& GetField(const TypeInfo& type, const String& fieldName);
    static const FieldInfo& GetField(const String& typeFullName, const String& fieldName) {
        return GetField(GetType(typeFullName), fieldName);
    }
    static const PropertyInfo& GetProperty(const TypeInfo& type, const String& propertyName);
    // The one that takes arguments of exactly these types; where none are given, the first of that name. What
    // follows a bracket in the name doesn't count.
    static const MethodInfo& GetMethod(const TypeInfo& type, const String& methodName, const Arguments& args);
    static const MethodInfo& GetMethod(const TypeInfo& type, const String& methodName);
    // An enumeration's value, as a Value holds it.
    static Value GetEnum(const String& typeFullName, int32_t value);

    // ---- A field, or else the property of that name

    static Value GetValue(Object& obj, const String& name);
    static Value GetValue(const String& typeFullName, const String& name);  // static
    static void SetValue(Object& obj, const String& name, const Value& value);
    static void SetValue(const String& typeFullName, const String& name, const Value& value);

    static Value Invoke(Object& obj, const String& methodName, const Arguments& args = {});
    static Value Invoke(const String& typeFullName, const String& methodName, const Arguments& args = {});

    // The same as a T. Nothing is a null text, array or reference; another type is an error.
    template <class T, class Owner>
    static T GetValue(Owner&& owner, const String& name) {
        return As<T>(GetValue(owner, name));
    }
    template <class T, class Owner>
    static T Invoke(Owner&& owner, const String& methodName, const Arguments& args = {}) {
        return As<T>(Invoke(owner, methodName, args));
    }

private:
    template <class T>
    static T As(const Value& value) {
        if constexpr (std::is_convertible_v<std::nullptr_t, T>) {
            if (value.IsNone()) return nullptr;
        }
        return value.As<T>();
    }
};

}  // namespace tarnwick::velto::teskel::util
