/*
 * Implements what the value types share beyond their header: comparison with an open value, hash,
 * text and streaming. Each method asks T::Parts for the components and unpacks them into
 * overloaded helpers, which pick the int32_t or float form. The empty mark is handled apart from
 * the components, since Parts doesn't include it. The templates are instantiated at the end, for
 * the listed types only.
 */
#include "base/teskel/type/ValueType.h"

#include <string>

#include "base/TypeInfo.h"
#include "base/teskel/type/Cylinder.h"
#include "base/teskel/type/Location.h"
#include "base/teskel/type/Padding.h"
#include "base/teskel/type/RectF.h"
#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::velto::teskel::type {

using util::StreamUtil;

namespace {

void WriteNumber(java::io::OutputStream& stream, int32_t number) {
    StreamUtil::WriteInt(stream, number);
}
void WriteNumber(java::io::OutputStream& stream, float number) {
    StreamUtil::WriteFloat(stream, number);
}
void ReadNumber(java::io::InputStream& stream, int32_t& number) {
    number = StreamUtil::ReadInt(stream);
}
void ReadNumber(java::io::InputStream& stream, float& number) {
    number = StreamUtil::ReadFloat(stream);
}

// Floats are scaled, so that small steps tell values apart.
int32_t HashOf(std::same_as<int32_t> auto... parts) {
    // The order of components doesn't count: sizes 3 by 4 and 4 by 3 both hash to 7.
    return (... + parts);
}
int32_t HashOf(std::same_as<float> auto... parts) {
    // The sum is cut once, after scaling: 1.25 and 2.5 give 12.5 + 25 = 37.5, hence 37.
    return ToInt((... + (parts * 10)));
}

// `format` with {0}, {1} … replaced by the parts.
String Fill(std::u16string_view format, std::initializer_list<String> parts) {
    std::u16string text;
    for (size_t i = 0; i < format.size(); i++) {
        if (format[i] == u'{') {
            // Expects one digit, below the number of parts, and a closing brace after each opening
            // one. The index moves on to the closing brace, and the loop's own step passes it.
            text += parts.begin()[format[i + 1] - u'0'].View();
            i += 2;
        } else {
            text += format[i];
        }
    }
    return String(text);
}

}  // namespace

template <class T>
bool ValueType<T>::EqualsOpen(const Value& other) const {
    // No value at all equals an empty T. The type is tested before As is called, so a value of
    // another type is simply unequal.
    return other.IsNone() ? empty_ : other.Is<T>() && Self() == other.As<T>();
}

template <class T>
int32_t ValueType<T>::GetHashCode() const {
    return std::apply([](auto... parts) { return HashOf(parts...); }, T::Parts(Self()));
}

template <class T>
String ValueType<T>::ToString() const {
    if (empty_) return u"null";
    return std::apply([](auto... parts) { return Fill(T::kText, {String::Of(parts)...}); }, T::Parts(Self()));
}

template <class T>
void ValueType<T>::Serialize(java::io::OutputStream& stream) const {
    // Checked before the first write, so a refused value leaves nothing in the stream.
    if (empty_) ThrowNullReference();
    std::apply([&](auto... parts) { (WriteNumber(stream, parts), ...); }, T::Parts(Self()));
}

template <class T>
void ValueType<T>::Deserialize(java::io::InputStream& stream) {
    // The parts are taken by reference here, so the numbers land in this object; the comma fold
    // reads them in the order Serialize wrote them.
    std::apply([&](auto&... parts) { (ReadNumber(stream, parts), ...); }, T::Parts(static_cast<T&>(*this)));
}

template <class T>
const TypeInfo& ValueType<T>::Type() {
    static const TypeInfo type = TypeInfo::Struct<T>(T::kName);
    return type;
}

// The member templates are defined only in this source, so a new value type needs a line here or
// its calls won't link.
template class ValueType<Point>;
template class ValueType<PointF>;
template class ValueType<Location>;
template class ValueType<Size>;
template class ValueType<SizeF>;
template class ValueType<Rect>;
template class ValueType<RectF>;
template class ValueType<Padding>;
template class ValueType<PaddingF>;
template class ValueType<Circle>;
template class ValueType<CircleF>;
template class ValueType<Cylinder>;
template class ValueType<CylinderF>;

}  // namespace tarnwick::velto::teskel::type
