// Types and fields by the names that texts give them. Only what start-up registered is found; a
// missing name is an error that tells it.
#pragma once

#include "base/TypeInfo.h"

namespace tarnwick::velto::teskel::util {

class ReflectionUtil {
public:
    // "game.Crane". A package in brackets before the name doesn't count, and a type inside another may be
    // named with a dot.
    static const TypeInfo& GetType(const String& typeFullName);
    static const FieldInfo& GetField(const TypeInfo& type, const String& fieldName);
    static const FieldInfo& GetField(const String& typeFullName, const String& fieldName) {
        return GetField(GetType(typeFullName), fieldName);
    }

    static Value GetValue(Object& obj, const String& fieldName);
    template <class T>
    static T GetValue(Object& obj, const String& fieldName) {
        return GetValue(obj, fieldName).template As<T>();
    }
    static void SetValue(Object& obj, const String& fieldName, const Value& value);
};

}  // namespace tarnwick::velto::teskel::util
