/*
 * Describes types at run time and uses the descriptions to read and write values at untyped
 * addresses. A description is built as a temporary, handed along a chain of With calls and moved
 * into a static; from then on its address is the identity of the type. Get and Set choose by Kind:
 * truth values, texts and numbers are handled here, while classes, arrays and structs go through
 * function pointers that the header's templates filled in for the C++ type. A registry finds
 * descriptions by full name once Register has been given them.
 */
#include "base/TypeInfo.h"

#include <algorithm>
#include <charconv>
#include <unordered_map>
#include <utility>

#include "base/Number.h"

namespace tarnwick {

// ---- Enumerations

EnumTable::EnumTable(const String& fullName, std::initializer_list<Entry> entries)
    : FullName(fullName), Entries(entries) {}

String EnumTable::NameOf(int32_t value) const {
    // Where two names share a value, the one declared first is given.
    const auto found =
        std::find_if(Entries.begin(), Entries.end(), [=](const Entry& e) { return e.Value == value; });
    return found != Entries.end() ? found->Name : String::Of(value);
}

int32_t EnumTable::Parse(const String& text) const {
    if (text.IsNull()) throw ArgumentException(u"no value of " + FullName);
    // Names must match exactly, in case and white space; only the numeric reading below trims the
    // text.
    const auto found =
        std::find_if(Entries.begin(), Entries.end(), [&](const Entry& e) { return e.Name == text; });
    if (found != Entries.end()) return found->Value;
    const std::string digits = text.Trim().ToUtf8();
    int32_t number = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
    // The whole trimmed text must be the number: "12x" stops early and "2147483648" overflows, so
    // both are refused.
    if (digits.empty() || error != std::errc() || end != digits.data() + digits.size()) {
        throw ArgumentException(text + u" is no value of " + FullName);
    }
    // Not checked against the entries, so that a number NameOf wrote for a value without a name
    // can be read back.
    return number;
}

int32_t EnumTable::Largest() const {
    int32_t largest = -1;
    for (const Entry& entry : Entries)
        largest = std::max(largest, entry.Value);
    return largest;
}

// ---- Types

// Not in the header: a file that describes a class would take half a second longer to compile.
TypeInfo::TypeInfo() = default;
TypeInfo::TypeInfo(TypeInfo&&) noexcept = default;
TypeInfo::~TypeInfo() = default;

bool TypeInfo::Is(const TypeInfo& other) const {
    // Types are compared by address, so a type must have a single description that never moves
    // once others refer to it.
    for (const TypeInfo* type = this; type; type = type->Base) {
        if (type == &other) return true;
    }
    return false;
}

const TypeInfo& TypeInfo::Describing(const std::type_info& cppType) const {
    // Descriptions of plain numbers, texts and enumerations leave cppType_ null and would fail
    // here; TypeOf calls this only for classes and value types.
    if (!cppType_ || *cppType_ != cppType)
        throw InvalidOperationException(u"a class below " + FullName + u" has no Type() of its own");
    return *this;
}

String TypeInfo::SimpleName() const {
    // Without a dot LastIndexOf gives -1, so the cut starts at 0 and keeps the whole name; in
    // "game.Crane" the dot is at 4 and the cut starts at 5.
    return FullName.Substring(FullName.LastIndexOf(u'.') + 1);
}

const FieldInfo* TypeInfo::FindField(const String& name) const {
    // A field hides one of the same name in a base. Static fields are not searched. The result
    // points into Fields, so it holds only while that list stays unchanged.
    for (const TypeInfo* type = this; type; type = type->Base) {
        for (const FieldInfo& field : type->Fields) {
            if (field.Name == name) return &field;
        }
    }
    return nullptr;
}

// Keeps only pointers to the element type and the access table, so both must outlive the result.
// The public ArrayOf then adds boxing and MakePlace through BoxAccess.
TypeInfo TypeInfo::ArrayOf(const TypeInfo& element, const ArrayAccess& access) {
    TypeInfo type;
    type.FullName = element.FullName + u"[]";
    type.Kind = TypeKind::Array;
    type.Element = &element;
    type.Elements = &access;
    return type;
}

// Returns the same object, not a new one: the chain has to end by moving it into a variable within
// the same expression.
TypeInfo&& TypeInfo::With(FieldInfo field) && {
    Fields.push_back(std::move(field));
    return std::move(*this);
}
TypeInfo&& TypeInfo::With(PropertyInfo property) && {
    Properties.push_back(std::move(property));
    return std::move(*this);
}
TypeInfo&& TypeInfo::With(MethodInfo method) && {
    Methods.push_back(std::move(method));
    return std::move(*this);
}

namespace {

// Calls `use` with a null pointer of the number type that `kind` stands for.
template <class Use>
auto WithNumber(TypeKind kind, Use use) {
    // The pointer carries only a type and must not be read through. Enumerations go as int32_t,
    // which TypeOf ensures by asserting their size.
    switch (kind) {
        case TypeKind::Int8:
            return use(static_cast<int8_t*>(nullptr));
        case TypeKind::UInt8:
            return use(static_cast<uint8_t*>(nullptr));
        case TypeKind::Int16:
            return use(static_cast<int16_t*>(nullptr));
        case TypeKind::UInt16:
            return use(static_cast<uint16_t*>(nullptr));
        case TypeKind::Int32:
        case TypeKind::Enum:
            return use(static_cast<int32_t*>(nullptr));
        case TypeKind::UInt32:
            return use(static_cast<uint32_t*>(nullptr));
        case TypeKind::Int64:
            return use(static_cast<int64_t*>(nullptr));
        case TypeKind::UInt64:
            return use(static_cast<uint64_t*>(nullptr));
        case TypeKind::Float:
            return use(static_cast<float*>(nullptr));
        case TypeKind::Double:
            return use(static_cast<double*>(nullptr));
        default:
            throw NotSupportedException(u"no number type");
    }
}

// Takes the number as it is when the type matches; otherwise it goes through double for
// floating-point fields and through int64_t for whole ones.
template <class T>
T NumberOf(const Value& value) {
    if (value.Is<T>()) return value.As<T>();
    if constexpr (std::is_floating_point_v<T>) {
        return static_cast<T>(value.ToDouble());
    } else {
        const int64_t number = value.ToLong();
        // in_range compares by value: 300 is refused for uint8_t, and -1 for uint32_t. The second
        // test catches a uint64_t that came out of ToLong negative, which a signed field would
        // otherwise accept.
        if (!std::in_range<T>(number) || (value.Is<uint64_t>() && number < 0))
            throw InvalidCastException(value.ToString() + u" doesn't fit its field");
        return static_cast<T>(number);
    }
}

}  // namespace

Value TypeInfo::Get(const void* at) const {
    switch (Kind) {
        case TypeKind::Bool:
            return *static_cast<const bool*>(at);
        case TypeKind::String:
            return *static_cast<const String*>(at);
        case TypeKind::Class:
            return GetObject(at);
        case TypeKind::Array:
        case TypeKind::Struct:
            return box_(at);
        default:
            // An enumeration comes out as its int32_t number, not as its C++ type.
            return WithNumber(Kind, [=]<class T>(T*) { return Value(*static_cast<const T*>(at)); });
    }
}

void TypeInfo::Set(void* at, const Value& value) const {
    switch (Kind) {
        case TypeKind::Bool:
            *static_cast<bool*>(at) = value.As<bool>();
            break;
        // A value of none becomes the null text, not the empty one; for a class, below, it becomes
        // a null reference.
        case TypeKind::String:
            *static_cast<String*>(at) = value.IsNone() ? String() : value.As<String>();
            break;
        case TypeKind::Class:
            SetObject(at, value.IsNone() ? Ref<Object>() : value.As<Ref<Object>>());
            break;
        case TypeKind::Array:
        case TypeKind::Struct:
            unbox_(at, value);
            break;
        default:
            // NumberOf runs before the assignment, so a number that doesn't fit leaves the field
            // as it was.
            WithNumber(Kind, [&]<class T>(T*) { *static_cast<T*>(at) = NumberOf<T>(value); });
    }
}

// ---- The registry

namespace {

// Both members hold the same types: the map serves Find, the list keeps the order for All.
struct Registry {
    std::vector<const TypeInfo*> inOrder;
    std::unordered_map<String, const TypeInfo*> byName;
};

Registry& TheRegistry() {
    // Made at the first call, so types can be registered even while other statics are still being
    // initialized.
    static Registry registry;
    return registry;
}

}  // namespace

void Types::Register(std::initializer_list<const TypeInfo*> types) {
    Registry& registry = TheRegistry();
    for (const TypeInfo* type : types) {
        // The first type under a name stays; a later one with the same name is ignored and doesn't
        // enter the list, so registering twice changes nothing.
        if (registry.byName.emplace(type->FullName, type).second) registry.inOrder.push_back(type);
    }
}

const TypeInfo* Types::Find(const String& fullName) {
    const auto found = TheRegistry().byName.find(fullName);
    return found != TheRegistry().byName.end() ? found->second : nullptr;
}

const std::vector<const TypeInfo*>& Types::All() {
    // This is the live list: a later Register may reallocate it and invalidate iterators.
    return TheRegistry().inOrder;
}

// ---- Numbers and texts

namespace detail {

// Defines PlainType for one type, with a single static description. It sets no boxing functions,
// because Get and Set handle these kinds themselves.
#define PLAIN_TYPE(T, name, kind)          \
    template <>                            \
    const TypeInfo& PlainType<T>() {       \
        static const TypeInfo type = [] {  \
            TypeInfo info;                 \
            info.FullName = name;          \
            info.Kind = TypeKind::kind;    \
            info.MakePlace = MakePlace<T>; \
            return info;                   \
        }();                               \
        return type;                       \
    }

// TypeOf sends every arithmetic type to PlainType, which has no general definition: one without a
// specialization compiles but doesn't link.
PLAIN_TYPE(bool, u"System.Boolean", Bool)
PLAIN_TYPE(int8_t, u"System.SByte", Int8)
PLAIN_TYPE(uint8_t, u"System.Byte", UInt8)
PLAIN_TYPE(int16_t, u"System.Int16", Int16)
PLAIN_TYPE(uint16_t, u"System.UInt16", UInt16)
PLAIN_TYPE(int32_t, u"System.Int32", Int32)
PLAIN_TYPE(uint32_t, u"System.UInt32", UInt32)
PLAIN_TYPE(int64_t, u"System.Int64", Int64)
PLAIN_TYPE(uint64_t, u"System.UInt64", UInt64)
PLAIN_TYPE(float, u"System.Single", Float)
PLAIN_TYPE(double, u"System.Double", Double)
PLAIN_TYPE(String, u"System.String", String)

#undef PLAIN_TYPE

}  // namespace detail

}  // namespace tarnwick
