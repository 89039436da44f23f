/*
 * Turns the elements of a formula into text and bytes and back. Writing and reading walk the same
 * recursive layout, so WriteValue and ReadValue must change together. ReadElements checks each
 * list of elements before evaluation can meet it. Pack and UnPack wrap the bytes in Base64 for a
 * table, while Serialize chooses the save form, where texts go by their slot among the registered
 * ones. Those must be in the TextTable before a formula that refers to them is read, because
 * ContentsText looks them up at once.
 */
#include "framework/formula/FormulaData.h"

#include "base/Number.h"
#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/teskel/ui/text/TextTable.h"
#include "base/teskel/util/codec/Base64.h"
#include "base/teskel/util/diagnostics/VeltoException.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "framework/formula/FormulaBase.h"
#include "framework/formula/Operator.h"
#include "framework/util/VfUtil.h"

namespace tarnwick::velto::framework::formula {

using java::io::InputStream;
using java::io::OutputStream;
using teskel::ui::TextTable;
using teskel::util::IllegalFileException;
using teskel::util::StreamUtil;

// ---- Elements

Contents::Contents(ContentsType type) : Type(type) {}

// A Single is converted from the float itself, since cutting its 64-bit integer_ could wrap:
// 3000000000 would come out as -1294967296. A Long does lose its upper 32 bits here.
int32_t Contents::ToInt() const {
    return Type == ContentsType::Single ? tarnwick::ToInt(single_) : static_cast<int32_t>(integer_);
}

// A Single takes the float overload, which fills both single_ and integer_. Kinds other than Long
// keep the low 32 bits: 4294967301 in an Integer becomes 5.
void Contents::Set(int64_t value) {
    if (Type == ContentsType::Single) return Set(static_cast<float>(value));
    integer_ = Type == ContentsType::Long ? value : static_cast<int32_t>(value);
}

void Contents::Set(float value) {
    single_ = value;
    const bool wide = Type == ContentsType::Long || Type == ContentsType::Single;
    integer_ = wide ? tarnwick::ToLong(value) : tarnwick::ToInt(value);
}

// An id below USERHEAD is looked up anew each time. From USERHEAD on, the copy taken by
// ContentsText answers, whatever the table holds under that id by now.
String Contents::Text() const {
    return integer_ < TextTable::USERHEAD ? TextTable::Get(ToInt()) : registered_;
}

Contents ContentsInt(ContentsType type, int32_t value) {
    Contents element(type);
    element.Set(value);
    return element;
}

Contents ContentsLong(int64_t value) {
    Contents element(ContentsType::Long);
    element.Set(value);
    return element;
}

Contents ContentsFloat(float value) {
    Contents element(ContentsType::Single);
    element.Set(value);
    return element;
}

// Set alone would leave registered_ unfilled, so a String with an id from USERHEAD on must be made
// here, while the table still has the text under this id.
Contents ContentsText(int32_t id) {
    Contents element = ContentsInt(ContentsType::String, id);
    if (id >= TextTable::USERHEAD) element.registered_ = TextTable::Get(id);
    return element;
}

namespace {

template <class T>
String Joined(const std::vector<T>& parts, const String& separator) {
    String text = u"";
    for (const T& part : parts)
        text = (&part == parts.data() ? text : text + separator) + part.ToString();
    return text;
}

String NameOf(const Contents& element) {
    switch (element.Type) {
        case ContentsType::Operator:
            return Operator::data.at(static_cast<size_t>(element.ToInt())).ToString();
        case ContentsType::Boolean:
            return FormulaValue(element.ToInt() == 1).ToString();
        case ContentsType::Single:
            return String::Of(element.ToFloat());
        case ContentsType::String:
            return u"\"" + element.Text() + u"\"";
        case ContentsType::Property:
        case ContentsType::Call:
            return FormulaBase::PropertyName(element.ToInt());
        case ContentsType::Argument:
            return u"$";
        default:
            return String::Of(element.ToLong());
    }
}

}  // namespace

String Contents::ToString() const {
    return Arguments ? NameOf(*this) + u"(" + Joined(*Arguments, u",") + u")" : NameOf(*this);
}

// ---- The stored form: a count, then for each element its kind, its value, a count and so many arguments

namespace {

constexpr int32_t kNoArguments = -1;

// The value, when a signed number of type T holds it.
template <class T>
int32_t Fitting(int64_t value, const String& what) {
    // A value that does not fit throws instead of being cut: with int8_t, 127 passes and 128 is
    // refused.
    if (!std::in_range<T>(value))
        throw OverflowException(u"a stored formula has no room for " + what + u": " + String::Of(value));
    return static_cast<int32_t>(value);
}

// Sixteen bits name a text: the content's by its id, a registered one by -1 - its slot.
int32_t StoredTextId(const Contents& text, Destination destination) {
    // Only a table may keep a content id as it is. Otherwise the text is registered and its slot
    // stored below zero: slot 0 becomes -1, slot 1 becomes -2, so the sign alone tells the two
    // apart on reading.
    if (destination == Destination::Table && text.ToInt() < TextTable::USERHEAD) return text.ToInt();
    return -1 - (TextTable::Regist(text.Text()) - TextTable::USERHEAD);
}

// Undoes StoredTextId: 5 stays 5, -1 gives USERHEAD and -2 gives USERHEAD + 1.
Contents TextOfStoredId(int32_t id) {
    return ContentsText(id >= 0 ? id : TextTable::USERHEAD + (-1 - id));
}

void WriteValue(OutputStream& stream, const Contents& element, Destination destination) {
    switch (element.Type) {
        case ContentsType::Integer:
            return StreamUtil::WriteInt(stream, element.ToInt());
        case ContentsType::Long:
            return StreamUtil::WriteLong(stream, element.ToLong());
        case ContentsType::Single:
            return StreamUtil::WriteFloat(stream, element.ToFloat());
        case ContentsType::String:
            return StreamUtil::WriteShort(stream,
                                          Fitting<int16_t>(StoredTextId(element, destination), u"this text"));
        case ContentsType::Property:
        case ContentsType::Call:
            return StreamUtil::WriteShort(stream, Fitting<int16_t>(element.ToInt(), u"this property"));
        default:
            return StreamUtil::WriteByte(stream, Fitting<int8_t>(element.ToInt(), u"this index"));
    }
}

Contents ReadValue(InputStream& stream) {
    // The kind is stored as its position in ContentsType, so moving or inserting an entry there
    // changes the meaning of bytes already stored.
    const auto type = static_cast<ContentsType>(StreamUtil::ReadUnsignedByte(stream));
    switch (type) {
        case ContentsType::Operator:
        case ContentsType::Boolean:
        case ContentsType::Argument:
            return ContentsInt(type, StreamUtil::ReadByte(stream));
        case ContentsType::Integer:
            return ContentsInt(type, StreamUtil::ReadInt(stream));
        case ContentsType::Long:
            return ContentsLong(StreamUtil::ReadLong(stream));
        case ContentsType::Single:
            return ContentsFloat(StreamUtil::ReadFloat(stream));
        case ContentsType::String:
            return TextOfStoredId(StreamUtil::ReadShort(stream));
        case ContentsType::Property:
        case ContentsType::Call:
            return ContentsInt(type, StreamUtil::ReadShort(stream));
    }
    throw IllegalFileException(u"a formula holds an unknown kind of element");
}

// Replays the height of the evaluation stack without any values. "a 1 >=" counts 1, 2, 1 and
// passes; "a >=" counts 1, 0 and is refused. An empty list passes, as it evaluates to false.
void CheckOperators(const std::vector<Contents>& elements) {
    int32_t values = 0;
    for (const Contents& element : elements) {
        if (element.Type != ContentsType::Operator) {
            values++;
            continue;
        }
        const int32_t code = element.ToInt();
        if (code < 0 || code >= Operator::kCount)
            throw IllegalFileException(u"a formula holds an unknown operator");
        // NOT replaces its one operand, whereas the others, assignment included, turn two into
        // one.
        if (code != Operator::NOT) values--;
        if (values < 1) throw IllegalFileException(u"an operator of a formula lacks an operand");
    }
}

// Reads one list of elements and, by recursion, the lists of their arguments. The formula itself
// has depth 0, so arguments nested 64 deep are accepted and 65 are refused, which also bounds the
// recursion on damaged input.
std::vector<Contents> ReadElements(InputStream& stream, int32_t depth) {
    const int32_t count = StreamUtil::ReadByte(stream);
    if (count < 0 || depth > FormulaData::kMaxDepth) throw IllegalFileException(u"a formula is too large");
    std::vector<Contents> elements;
    elements.reserve(static_cast<size_t>(count));
    for (int32_t i = 0; i < count; i++) {
        Contents& element = elements.emplace_back(ReadValue(stream));
        const int32_t arguments = StreamUtil::ReadByte(stream);
        // -1 means no argument list, which differs from 0, an empty one.
        if (arguments == kNoArguments) continue;
        if (arguments < 0) throw IllegalFileException(u"an element of a formula has too many arguments");
        element.Arguments.emplace().reserve(static_cast<size_t>(arguments));
        for (int32_t k = 0; k < arguments; k++)
            element.Arguments->emplace_back(ReadElements(stream, depth + 1));
    }
    // Each list is checked on its own, for an argument is evaluated apart from the formula around
    // it.
    CheckOperators(elements);
    return elements;
}

}  // namespace

void FormulaData::Write(OutputStream& stream, Destination destination) const {
    StreamUtil::WriteByte(stream, Fitting<int8_t>(std::ssize(Contents), u"so many elements"));
    for (const formula::Contents& element : Contents) {
        StreamUtil::WriteByte(stream, static_cast<int32_t>(element.Type));
        WriteValue(stream, element, destination);
        if (!element.Arguments) {
            StreamUtil::WriteByte(stream, kNoArguments);
            continue;
        }
        StreamUtil::WriteByte(stream, Fitting<int8_t>(std::ssize(*element.Arguments), u"so many arguments"));
        for (const FormulaData& argument : *element.Arguments)
            argument.Write(stream, destination);
    }
}

void FormulaData::Deserialize(InputStream& stream) {
    // The new elements replace the old only after all were read and checked, so a failure leaves
    // the formula as it was.
    Contents = ReadElements(stream, 0);
}

String FormulaData::Pack() const {
    java::io::ByteArrayOutputStream stream;
    Write(stream, Destination::Table);
    return util::VfUtil::Base64EncodePadding(stream.ToByteArray());
}

void FormulaData::UnPack(const String& source) {
    java::io::ByteArrayInputStream stream(DecodeCell(source));
    Deserialize(stream);
}

Bytes DecodeCell(const String& cell) {
    const Bytes bytes = teskel::util::Base64::Decode(cell);
    if (bytes.IsNull()) throw FormatException(u"no Base64: " + cell);
    return bytes;
}

// ---- The formula

FormulaData::FormulaData(const Array<int32_t>& formula) {
    // The numbers 7, 1, 2 become a call of property 7 with two arguments, each a formula of one
    // Integer. At least the first number must be there; if it stands alone, the argument list is
    // present but empty.
    auto& arguments = Contents.emplace_back(ContentsInt(ContentsType::Call, formula[0])).Arguments.emplace();
    for (const int32_t value : formula.Span().subspan(1))
        arguments.emplace_back(std::vector{ContentsInt(ContentsType::Integer, value)});
}

String FormulaData::ToString() const {
    return Joined(Contents, u" ");
}

const TypeInfo& FormulaData::Type() {
    static const TypeInfo type = TypeInfo::Class<FormulaData>(u"velto.framework.formula.FormulaData");
    return type;
}

}  // namespace tarnwick::velto::framework::formula
