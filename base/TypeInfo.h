// What the game knows of a type at run time: its full dotted name, its base, how to make one, and its fields
// in declaration order. Saves, content tables, replaceable roles and settings reach types and fields through
// it. Names and order are data that stored files rely on.
//
//     const TypeInfo& Crane::Type() {                                      // a static member of the class
//         static const TypeInfo type = TypeInfo::Class<Crane>(u"game.Crane", &Building::Type())
//                                          .Field<&Crane::load_>(u"load_")
//                                          .Field<&Crane::name_>(u"name_");
//         return type;
//     }
//     const TypeInfo* GetType() const override { return &Type(); }         // in the class
//
// Value types use Struct instead of Class; numbers, texts, arrays and enumerations are known already. Only
// what a floor's start-up list hands to Types::Register can be found by name.
#pragma once

#include <type_traits>
#include <typeinfo>
#include <vector>

#include "base/Value.h"

namespace tarnwick {

namespace java::io {
class InputStream;
class OutputStream;
}  // namespace java::io
namespace velto::teskel::util {
class ISerializable;
}

// The names of an enumeration. It stands next to the enumeration as a function that finds it by argument:
//
//     enum class Side { Land, Air };
//     inline const EnumTable& EnumOf(Side) {
//         static const EnumTable table{u"game.Side", {{u"Land", 0}, {u"Air", 1}}};
//         return table;
//     }
struct EnumTable {
    struct Entry {
        String Name;
        int32_t Value;
    };

    EnumTable(const String& fullName, std::initializer_list<Entry> entries);

    String FullName;
    std::vector<Entry> Entries;  // declaration order

    String NameOf(int32_t value) const;       // the decimal number when the value has no name
    int32_t Parse(const String& text) const;  // a name or a decimal number; anything else is an error
    int32_t Largest() const;                  // -1 without entries
};

enum class TypeKind {
    Bool,
    Int8,
    UInt8,
    Int16,
    UInt16,
    Int32,
    UInt32,
    Int64,
    UInt64,
    Float,
    Double,
    String,
    Enum,
    Array,   // an Array<T>
    Struct,  // a value type that writes and reads itself
    Class    // a Ref<T>
};

struct FieldInfo {
    String Name;
    const TypeInfo& (*Type)();
    void* (*Address)(Object& owner);
    void* Static = nullptr;  // where the field lies when it belongs to the class and not to its objects
};

// What a class may also offer by name; reflection/Members.h makes these of its own functions. Static ones
// take no owner.
struct PropertyInfo {
    String Name;
    bool IsStatic;
    Value (*Get)(Object* owner);
    void (*Set)(Object* owner, const Value& value);  // null when it can only be read
};
struct MethodInfo {
    using Arguments = std::span<const Value>;

    String Name;
    bool IsStatic;
    bool (*Takes)(Arguments args);  // whether these are of exactly the types of its parameters
    Value (*Invoke)(Object* owner, Arguments args);
};

class TypeInfo {
public:
    TypeInfo();
    TypeInfo(TypeInfo&&) noexcept;
    ~TypeInfo();

    String FullName;
    TypeKind Kind = TypeKind::Class;
    const TypeInfo* Base = nullptr;
    const TypeInfo* Element = nullptr;  // of an array
    const EnumTable* Names = nullptr;   // of an enumeration
    std::vector<FieldInfo> Fields;      // of this class alone, without those of its base
    std::vector<FieldInfo> StaticFields;
    std::vector<PropertyInfo> Properties;
    std::vector<MethodInfo> Methods;
    Ref<Object> (*Create)() = nullptr;  // null when the class can't be made without arguments
    // Records hold only the number or text, without a byte before it that tells whether there is one:
    // FixedFloat and the masked types.
    bool Bare = false;
    bool Serializable = false;  // a class whose objects write themselves into records

    bool Is(const TypeInfo& other) const;                  // this type or one that derives from it
    String SimpleName() const;                             // behind the last dot
    const FieldInfo* FindField(const String& name) const;  // in this class, then in its bases

    // ---- A value at an address. `at` points to a T, an Array<T> or a Ref<T>, as Kind says.

    Value Get(const void* at) const;
    // Numbers are converted to the field's own kind. One that doesn't fit is an error, like other content.
    void Set(void* at, const Value& value) const;

    // A place of its own for such a value, as newly made, for code that knows the type only by its name.
    std::shared_ptr<void> (*MakePlace)() = nullptr;

    struct ArrayAccess {
        int32_t (*Length)(const void* array);        // -1 for null
        void (*Renew)(void* array, int32_t length);  // a new array; null for -1
        void* (*At)(const void* array, int32_t index);
    };
    const ArrayAccess* Elements = nullptr;

    void (*Write)(const void* at, java::io::OutputStream& stream) = nullptr;  // Struct, holders
    void (*Read)(void* at, java::io::InputStream& stream) = nullptr;          // Struct, holders
    void (*Reset)(void* at) = nullptr;                                        // Struct: as newly made
    Ref<Object> (*GetObject)(const void* at) = nullptr;                       // Class
    void (*SetObject)(void* at, const Ref<Object>& object) = nullptr;         // Class

    // ---- Descriptions

    template <class T>
    static TypeInfo Class(String fullName, const TypeInfo* base = nullptr);
    template <class T>
    static TypeInfo Struct(String fullName);
    template <class T>
    static TypeInfo ArrayOf();  // T is an Array<…>
    template <auto Member>
    TypeInfo&& Field(String name) &&;
    template <class T>
    TypeInfo&& StaticField(String name, T& field) &&;
    TypeInfo&& With(FieldInfo field) &&;
    TypeInfo&& With(PropertyInfo property) &&;
    TypeInfo&& With(MethodInfo method) &&;
    TypeInfo&& AsBare() && {
        Bare = true;
        return std::move(*this);
    }

    // Returns this description. It is an error if it was made for another C++ type: then a class lacks a
    // Type() of its own, and has inherited that of its base.
    const TypeInfo& Describing(const std::type_info& cppType) const;

private:
    static TypeInfo ArrayOf(const TypeInfo& element, const ArrayAccess& access);
    template <class T>
    void BoxAccess();
    const std::type_info* cppType_ = nullptr;  // of classes and value types
    Value (*box_)(const void* at) = nullptr;
    void (*unbox_)(void* at, const Value& value) = nullptr;
};

// The types that can be found by name, in the order in which they were registered.
class Types {
public:
    static void Register(std::initializer_list<const TypeInfo*> types);
    static const TypeInfo* Find(const String& fullName);  // null when unknown
    static const std::vector<const TypeInfo*>& All();
};

// ---- From a C++ type to its description

template <class T>
const TypeInfo& TypeOf();

namespace detail {

template <class T>
const TypeInfo& PlainType();  // numbers and texts

template <class T>
struct IsArray : std::false_type {};
template <class T>
struct IsArray<Array<T>> : std::true_type {};
template <class T>
struct IsRef : std::false_type {};
template <class T>
struct IsRef<Ref<T>> : std::true_type {
    using Target = T;
};

template <class Owner, class Member>
Owner& OwnerOf(Member Owner::*);

template <class T>
std::shared_ptr<void> MakePlace() {
    // make_shared would compile a class for each of hundreds of types.
    return {static_cast<void*>(new T()), +[](void* place) { delete static_cast<T*>(place); }};
}

}  // namespace detail

template <class T>
void TypeInfo::BoxAccess() {
    cppType_ = &typeid(T);
    MakePlace = detail::MakePlace<T>;
    box_ = [](const void* at) { return Value::Box(*static_cast<const T*>(at)); };
    unbox_ = [](void* at, const Value& value) { *static_cast<T*>(at) = value.As<T>(); };
}

template <class T>
TypeInfo TypeInfo::Class(String fullName, const TypeInfo* base) {
    TypeInfo type;
    type.FullName = std::move(fullName);
    type.Base = base;
    type.cppType_ = &typeid(T);
    type.MakePlace = detail::MakePlace<Ref<T>>;
    if constexpr (std::is_default_constructible_v<T>) {
        type.Create = [] { return Ref<Object>(New<T>()); };
    }
    type.Serializable = std::is_base_of_v<velto::teskel::util::ISerializable, T>;
    type.GetObject = [](const void* at) { return Ref<Object>(*static_cast<const Ref<T>*>(at)); };
    type.SetObject = [](void* at, const Ref<Object>& object) { *static_cast<Ref<T>*>(at) = Cast<T>(object); };
    return type;
}

template <class T>
TypeInfo TypeInfo::Struct(String fullName) {
    TypeInfo type;
    type.FullName = std::move(fullName);
    type.Kind = TypeKind::Struct;
    type.Write = [](const void* at, java::io::OutputStream& stream) {
        static_cast<const T*>(at)->Serialize(stream);
    };
    type.Read = [](void* at, java::io::InputStream& stream) { static_cast<T*>(at)->Deserialize(stream); };
    type.Reset = [](void* at) { *static_cast<T*>(at) = T(); };
    type.BoxAccess<T>();
    return type;
}

template <class T>
TypeInfo TypeInfo::ArrayOf() {
    static constexpr ArrayAccess kAccess{
        [](const void* at) {
            const T& array = *static_cast<const T*>(at);
            return array.IsNull() ? -1 : array.Length();
        },
        [](void* at, int32_t length) { *static_cast<T*>(at) = length < 0 ? T() : T(length); },
        [](const void* at, int32_t index) -> void* { return &(*static_cast<const T*>(at))[index]; }};
    TypeInfo type = ArrayOf(TypeOf<typename T::Element>(), kAccess);
    type.BoxAccess<T>();
    return type;
}

template <auto Member>
TypeInfo&& TypeInfo::Field(String name) && {
    using Owner = std::remove_reference_t<decltype(detail::OwnerOf(Member))>;
    using Type = std::remove_cvref_t<decltype(std::declval<Owner&>().*Member)>;
    return std::move(*this).With(FieldInfo{std::move(name), &TypeOf<Type>, [](Object& owner) -> void* {
                                               return &(static_cast<Owner&>(owner).*Member);
                                           }});
}

template <class T>
TypeInfo&& TypeInfo::StaticField(String name, T& field) && {
    StaticFields.push_back({std::move(name), &TypeOf<T>, nullptr, &field});
    return std::move(*this);
}

template <class T>
const TypeInfo& TypeOf() {
    if constexpr (std::is_arithmetic_v<T> || std::is_same_v<T, String>) {
        return detail::PlainType<T>();
    } else if constexpr (std::is_enum_v<T>) {
        static_assert(sizeof(T) == sizeof(int32_t), "enumerations are stored as 32-bit numbers");
        static const TypeInfo type = [] {
            TypeInfo info;
            info.Kind = TypeKind::Enum;
            info.Names = &EnumOf(T{});
            info.FullName = info.Names->FullName;
            info.MakePlace = detail::MakePlace<T>;
            return info;
        }();
        return type;
    } else if constexpr (detail::IsArray<T>::value) {
        static const TypeInfo type = TypeInfo::ArrayOf<T>();
        return type;
    } else if constexpr (detail::IsRef<T>::value) {
        using Target = typename detail::IsRef<T>::Target;
        static_assert(std::is_same_v<decltype(detail::OwnerOf(&Target::GetType)), Target&>,
                      "the class needs a Type() and a GetType() of its own: it would be read as its base");
        return Target::Type().Describing(typeid(Target));
    } else {
        return T::Type().Describing(typeid(T));
    }
}

}  // namespace tarnwick
