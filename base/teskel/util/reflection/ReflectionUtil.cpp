/*
 * Finds registered types and their members by name, then reads, writes or calls them. Each request
 * starts with a TypeInfo, taken from an object or looked up by its full name, and the search goes
 * on from there through the base classes. Target joins that type with an object or with null, so
 * the same code serves both instance and static access. A name is tried as a field first and as a
 * property after that. A lookup that ends with nothing throws an exception that names what was
 * wanted.
 */
#include "base/teskel/util/reflection/ReflectionUtil.h"

#include <algorithm>

namespace tarnwick::velto::teskel::util {

namespace {

// The first member, of the class or a class that it derives from, that passes the test; null when none does.
template <class Member, class Test>
const Member* FindMember(const TypeInfo& type, std::vector<Member> TypeInfo::*members, Test test) {
    // The class itself comes before its bases, so its member hides one of the same name further
    // up. The result points into the class's own list and holds only while that list isn't
    // changed.
    for (const TypeInfo* owner = &type; owner; owner = owner->Base) {
        const auto found = std::ranges::find_if(owner->*members, test);
        if (found != (owner->*members).end()) return &*found;
    }
    return nullptr;
}

// The first pass covers the whole chain of bases before the second begins: a static member of a
// base class wins over an instance member of the class itself.
template <class Member, class Test>
const Member* FindStaticFirst(const TypeInfo& type, std::vector<Member> TypeInfo::*members, Test test) {
    const Member* found =
        FindMember(type, members, [&](const Member& member) { return member.IsStatic && test(member); });
    return found ? found : FindMember(type, members, test);
}

const FieldInfo* FindField(const TypeInfo& type, const String& name) {
    const FieldInfo* found =
        FindMember(type, &TypeInfo::StaticFields, [&](const FieldInfo& field) { return field.Name == name; });
    return found ? found : type.FindField(name);
}

template <class Test>
const MethodInfo& FindMethod(const TypeInfo& type, const String& methodName, Test test) {
    // "Lift(int)" has its bracket at 4 and becomes "Lift"; without a bracket the index is negative
    // and the name stays whole.
    const int32_t bracket = methodName.LastIndexOf(u'(');
    const String name = bracket < 0 ? methodName : methodName.Substring(0, bracket);
    const MethodInfo* method = FindStaticFirst(type, &TypeInfo::Methods, [&](const MethodInfo& candidate) {
        return candidate.Name == name && test(candidate);
    });
    if (!method) throw Exception(u"メソッド名が見つかりません:" + type.FullName + u"." + name);
    return *method;
}

const TypeInfo& TypeOfObject(const Object& obj) {
    if (!obj.GetType()) throw ArgumentException(u"the object's type has no name");
    return *obj.GetType();
}

// The members of a type, reached through one of its objects or, when they are static, through none.
struct Target {
    const TypeInfo& Type;
    Object* Owner;

    Value Get(const String& name) const {
        // A field hides a property of the same name, here and in Set, so that both reach the same
        // member.
        if (const FieldInfo* field = FindField(Type, name)) return field->Type().Get(At(*field));
        return ReflectionUtil::GetProperty(Type, name).Get(Owner);
    }
    void Set(const String& name, const Value& value) const {
        if (const FieldInfo* field = FindField(Type, name)) return field->Type().Set(At(*field), value);
        const PropertyInfo& property = ReflectionUtil::GetProperty(Type, name);
        if (!property.Set) throw ArgumentException(Type.FullName + u"." + name + u" can only be read");
        property.Set(Owner, value);
    }
    // A static field has its own address and ignores Owner. An instance field needs an object, and
    // the typeFullName overloads below pass null, so they end in the exception.
    void* At(const FieldInfo& field) const {
        if (field.Static) return field.Static;
        if (!Owner) ThrowNullReference();
        return field.Address(*Owner);
    }
};

}  // namespace

const TypeInfo& ReflectionUtil::GetType(const String& typeFullName) {
    // "[pkg]game.Crane" has its bracket at 4 and is cut from 5 on. Without a bracket the index is
    // -1, and the cut at 0 keeps everything.
    const String name = typeFullName.Substring(typeFullName.LastIndexOf(u']') + 1).Trim();
    String wanted = name;
    // The first pass starts at the name's length and so tries the name unchanged. Each later pass
    // turns the last dot that is left into a "+": "game.Crane.Arm", then "game.Crane+Arm", then
    // "game+Crane+Arm". The loop ends when no dot remains.
    for (int32_t dot = name.Length(); dot >= 0; dot = wanted.LastIndexOf(u'.')) {
        // A type inside another is registered with a "+" between the two names.
        if (dot < name.Length()) wanted = wanted.Substring(0, dot) + u"+" + wanted.Substring(dot + 1);
        if (const TypeInfo* type = Types::Find(wanted)) return *type;
    }
    throw Exception(u"クラスが見つかりません:" + name);
}

const FieldInfo& ReflectionUtil::GetField(const TypeInfo& type, const String& fieldName) {
    const FieldInfo* field = FindField(type, fieldName);
    if (!field) throw Exception(u"フィールド名が見つかりません:" + type.FullName + u"." + fieldName);
    return *field;
}

const PropertyInfo& ReflectionUtil::GetProperty(const TypeInfo& type, const String& propertyName) {
    const PropertyInfo* property =
        FindStaticFirst(type, &TypeInfo::Properties,
                        [&](const PropertyInfo& candidate) { return candidate.Name == propertyName; });
    if (!property) throw Exception(u"プロパティ名が見つかりません:" + type.FullName + u"." + propertyName);
    return *property;
}

const MethodInfo& ReflectionUtil::GetMethod(const TypeInfo& type, const String& methodName,
                                            const Arguments& args) {
    return FindMethod(type, methodName, [&](const MethodInfo& method) { return method.Takes(args); });
}
// Every candidate passes the test, so of several overloads the first one found is returned,
// whatever its parameters are.
const MethodInfo& ReflectionUtil::GetMethod(const TypeInfo& type, const String& methodName) {
    return FindMethod(type, methodName, [](const MethodInfo&) { return true; });
}

// The result is a plain int32_t Value, the form in which IsExactly accepts an enumeration
// parameter.
Value ReflectionUtil::GetEnum(const String& typeFullName, int32_t value) {
    const TypeInfo& type = GetType(typeFullName);
    if (type.Kind != TypeKind::Enum) throw ArgumentException(type.FullName + u" is no enumeration");
    return value;
}

Value ReflectionUtil::GetValue(Object& obj, const String& name) {
    return Target{TypeOfObject(obj), &obj}.Get(name);
}
Value ReflectionUtil::GetValue(const String& typeFullName, const String& name) {
    return Target{GetType(typeFullName), nullptr}.Get(name);
}
void ReflectionUtil::SetValue(Object& obj, const String& name, const Value& value) {
    Target{TypeOfObject(obj), &obj}.Set(name, value);
}
void ReflectionUtil::SetValue(const String& typeFullName, const String& name, const Value& value) {
    Target{GetType(typeFullName), nullptr}.Set(name, value);
}

Value ReflectionUtil::Invoke(Object& obj, const String& methodName, const Arguments& args) {
    return GetMethod(TypeOfObject(obj), methodName, args).Invoke(&obj, args);
}
Value ReflectionUtil::Invoke(const String& typeFullName, const String& methodName, const Arguments& args) {
    // Without an object, a method made by MethodOf that isn't static is still found here, but
    // throws when it is invoked.
    return GetMethod(GetType(typeFullName), methodName, args).Invoke(nullptr, args);
}

}  // namespace tarnwick::velto::teskel::util
