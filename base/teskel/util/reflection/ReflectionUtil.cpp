#include "base/teskel/util/reflection/ReflectionUtil.h"

namespace tarnwick::velto::teskel::util {

namespace {

const FieldInfo& FieldOf(Object& obj, const String& fieldName) {
    if (!obj.GetType()) throw ArgumentException(u"the object's type has no name");
    return ReflectionUtil::GetField(*obj.GetType(), fieldName);
}

}  // namespace

const TypeInfo& ReflectionUtil::GetType(const String& typeFullName) {
    const String name = typeFullName.Substring(typeFullName.LastIndexOf(u']') + 1).Trim();
    String wanted = name;
    for (int32_t dot = name.Length(); dot >= 0; dot = wanted.LastIndexOf(u'.')) {
        // A type inside another is registered with a "+" between the two names.
        if (dot < name.Length()) wanted = wanted.Substring(0, dot) + u"+" + wanted.Substring(dot + 1);
        if (const TypeInfo* type = Types::Find(wanted)) return *type;
    }
    throw Exception(u"クラスが見つかりません:" + name);
}

const FieldInfo& ReflectionUtil::GetField(const TypeInfo& type, const String& fieldName) {
    const FieldInfo* field = type.FindField(fieldName);
    if (!field) throw Exception(u"フィールド名が見つかりません:" + type.FullName + u"." + fieldName);
    return *field;
}

Value ReflectionUtil::GetValue(Object& obj, const String& fieldName) {
    const FieldInfo& field = FieldOf(obj, fieldName);
    return field.Type().Get(field.Address(obj));
}

void ReflectionUtil::SetValue(Object& obj, const String& fieldName, const Value& value) {
    const FieldInfo& field = FieldOf(obj, fieldName);
    field.Type().Set(field.Address(obj), value);
}

}  // namespace tarnwick::velto::teskel::util
