/*
 * Holds a value of open type in a variant and answers by visiting the alternative in force. The
 * constructors store a null text or a null reference as none, and ToString() relies on that when
 * it calls the object it finds. Conversions accept numbers alone, and comparison wants the same
 * type on both sides.
 */
#include "base/Value.h"

#include "base/Number.h"

namespace tarnwick {

namespace {

// C++ counts bool as arithmetic, but it is no number here: ToLong() of true throws instead of
// giving 1.
template <class T>
constexpr bool kIsNumber = std::is_arithmetic_v<T> && !std::is_same_v<T, bool>;

}  // namespace

// Here and not in the header, where each file that includes it would compile them.
Value::Value() = default;
Value::Value(const Value&) = default;
Value::Value(Value&&) noexcept = default;
Value& Value::operator=(const Value&) = default;
Value& Value::operator=(Value&&) noexcept = default;
Value::~Value() = default;

template <NumberOrBool T>
Value::Value(T v) : content_(v) {}
// Only the types listed here have a definition to link against, though the header's concept admits
// other arithmetic types.
template Value::Value(bool);
template Value::Value(int8_t);
template Value::Value(uint8_t);
template Value::Value(int16_t);
template Value::Value(uint16_t);
template Value::Value(int32_t);
template Value::Value(uint32_t);
template Value::Value(int64_t);
template Value::Value(uint64_t);
template Value::Value(float);
template Value::Value(double);

Value::Value(const String& text) {
    if (!text.IsNull()) content_ = text;
}
Value::Value(const Ref<Object>& object) {
    if (object) content_ = object;
}

Value Value::Owning(Object* box) {
    // The shared_ptr takes the box over, so the caller must not delete it.
    return Ref<Object>(std::shared_ptr<Object>(box));
}

bool Value::IsNumber() const {
    return std::visit([](const auto& v) { return kIsNumber<std::decay_t<decltype(v)>>; }, content_);
}

int64_t Value::ToLong() const {
    return std::visit(
        [](const auto& v) -> int64_t {
            using T = std::decay_t<decltype(v)>;
            // A plain cast from floating point is undefined when the result doesn't fit in
            // int64_t, so these go through the library's function.
            if constexpr (std::is_floating_point_v<T>)
                return tarnwick::ToLong(v);
            else if constexpr (kIsNumber<T>)
                return static_cast<int64_t>(v);
            else
                throw InvalidCastException(u"the value is no number");
        },
        content_);
}

double Value::ToDouble() const {
    return std::visit(
        [](const auto& v) -> double {
            // Whole numbers beyond 2^53 may be rounded here.
            if constexpr (kIsNumber<std::decay_t<decltype(v)>>)
                return static_cast<double>(v);
            else
                throw InvalidCastException(u"the value is no number");
        },
        content_);
}

String Value::ToString() const {
    return std::visit(
        [](const auto& v) -> String {
            using T = std::decay_t<decltype(v)>;
            if constexpr (std::is_same_v<T, std::monostate>)
                return u"null";
            else if constexpr (std::is_same_v<T, String>)
                return v;
            else if constexpr (std::is_same_v<T, Ref<Object>>)
                return v->ToString();
            else
                return String::Of(v);
        },
        content_);
}

bool operator==(const Value& a, const Value& b) {
    const auto* objectA = std::get_if<Ref<Object>>(&a.content_);
    const auto* objectB = std::get_if<Ref<Object>>(&b.content_);
    if (objectA && objectB) return Equal(*objectA, *objectB);
    // Variants compare the alternative before the content: an int32_t 1 and an int64_t 1 are
    // unequal.
    return a.content_ == b.content_;
}

}  // namespace tarnwick
