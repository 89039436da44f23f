#include "framework/data/DataPointer.h"

#include <algorithm>

#include "base/java/lang/JFloat.h"
#include "base/java/lang/JInteger.h"
#include "base/java/lang/JLong.h"
#include "base/teskel/secure/XInt.h"
#include "base/teskel/secure/XString.h"
#include "base/teskel/type/FixedFloat.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/stream/ISerializable.h"
#include "framework/data/BaseData.h"
#include "framework/formula/FormulaBase.h"
#include "framework/script/ScriptData.h"

namespace tarnwick::velto::framework::data {

using namespace teskel::secure;
using teskel::type::FixedFloat;
using teskel::util::ITextSerializable;

namespace {

// ---- Lists

Array<String> Split(const String& text, char16_t separator) {
    return Array<String>::Of(text.Split(separator));
}

Array<String> SplitAroundEscapes(const String& text) {
    std::vector<String> elements;
    int32_t start = 0;
    for (int32_t i = 0; i < text.Length(); i++) {
        if (text[i] != u',' || (i > 0 && text[i - 1] == u'\\')) continue;
        elements.push_back(text.Substring(start, i - start));
        start = i + 1;
    }
    if (start < text.Length()) elements.push_back(text.Substring(start));
    for (String& element : elements)
        element = element.Replace(u"\\,", u",");
    return Array<String>::Of(elements);
}

// The pieces of a list that is `levels` deep.
Array<String> SplitList(const String& text, int32_t levels) {
    if (text.IsNullOrEmpty()) return Array<String>(0);
    if (levels == 1 && text.Contains(u"\\,")) return SplitAroundEscapes(text);
    return Split(text, DataPointer::kSeparators[levels - 1]);
}

template <class T>
constexpr int32_t kLevels = 0;
template <class T>
constexpr int32_t kLevels<Array<T>> = kLevels<T> + 1;

// ---- Values

template <class T>
T Parse(const String& text) {
    if constexpr (kLevels<T> != 0) {
        const Array<String> pieces = SplitList(text, kLevels<T>);
        T list(pieces.Length());
        std::transform(pieces.begin(), pieces.end(), list.begin(), Parse<typename T::Element>);
        return list;
    } else if constexpr (std::is_same_v<T, String>) {
        return text;
    } else if constexpr (std::is_same_v<T, FixedFloat>) {
        return FixedFloat::Parse(text);
    } else if constexpr (std::is_same_v<T, bool>) {
        return Parse<int32_t>(text) == 1;
    } else if constexpr (std::is_same_v<T, int64_t>) {
        return java::lang::JLong::ParseLong(text);
    } else if constexpr (std::is_floating_point_v<T>) {
        return java::lang::JFloat::ParseFloat(text);
    } else {
        return static_cast<T>(java::lang::JInteger::ParseInt(text));
    }
}

// ---- Fields

// How a field gets its value from a text, and how deep a list of such values may be.
struct Reader {
    const TypeInfo& (*type)();
    int32_t levels;
    void (*read)(const String& text, void* at, const TypeInfo& type);
};

template <class T, class Plain = T>
constexpr Reader ReaderOf(int32_t levels) {
    return {TypeOf<T>, levels, [](const String& text, void* at, const TypeInfo&) {
                if constexpr (std::is_same_v<Plain, String>) {
                    *static_cast<T*>(at) = T(DataPointer::TextDecode(text));
                } else {
                    *static_cast<T*>(at) = T(Parse<Plain>(text));
                }
            }};
}

void ReadEnum(const String& text, void* at, const TypeInfo& type) {
    type.Set(at, type.Names->Parse(text));
}

void UnPack(const String& text, void* at, const TypeInfo& type) {
    const Ref<Object> object = type.Create();
    dynamic_cast<ITextSerializable&>(*object).UnPack(text);
    type.SetObject(at, object);
}

void UnPackUnlessEmpty(const String& text, void* at, const TypeInfo& type) {
    if (!text.IsNullOrEmpty()) UnPack(text, at, type);
}

void Compile(const String& text, void* at, const TypeInfo&) {
    DataPointer cell(Array<String>::Of({text}));
    *static_cast<Ref<formula::FormulaData>*>(at) = formula::Formula::Read(cell);
}

constexpr Reader kReaders[] = {
    {TypeOf<Ref<script::ScriptData>>, 1, UnPack},
    {TypeOf<Ref<formula::FormulaData>>, 0, Compile},
    ReaderOf<int32_t>(5),
    ReaderOf<bool>(2),
    ReaderOf<String>(5),
    ReaderOf<int64_t>(2),
    ReaderOf<int16_t>(0),
    ReaderOf<float>(0),
    ReaderOf<double>(0),
    ReaderOf<FixedFloat>(1),
    ReaderOf<XShort, int16_t>(0),
    ReaderOf<XInt, int32_t>(5),
    ReaderOf<XLong, int64_t>(0),
    ReaderOf<XString, String>(5),
};
constexpr Reader kEnumReader{nullptr, 1, ReadEnum};
constexpr Reader kPackedReader{nullptr, 0, UnPackUnlessEmpty};

const Reader* FindReader(const TypeInfo& type) {
    for (const Reader& reader : kReaders)
        if (&reader.type() == &type) return &reader;
    if (type.Kind == TypeKind::Enum) return &kEnumReader;
    if (type.Create && As<ITextSerializable>(type.Create())) return &kPackedReader;
    return nullptr;
}

void ReadLevels(const String& text, void* at, const TypeInfo& type, int32_t levels, const Reader& reader) {
    if (levels == 0) return reader.read(text, at, type);
    const Array<String> pieces = SplitList(text, levels);
    type.Elements->Renew(at, pieces.Length());
    for (int32_t i = 0; i < pieces.Length(); i++)
        ReadLevels(pieces[i], type.Elements->At(at, i), *type.Element, levels - 1, reader);
}

void ReadCell(DataPointer& row, void* at, const TypeInfo& type) {
    const TypeInfo* element = &type;
    int32_t levels = 0;
    for (; element->Element; levels++)
        element = element->Element;
    const Reader* reader = FindReader(*element);
    if (!reader || levels > reader->levels) {
        throw NotSupportedException(u"DataPointer.ReadData( BaseData ) では " + type.FullName +
                                    u" 型を読み込めません。");
    }
    ReadLevels(row.Read(), at, type, levels, *reader);
}

int32_t HexDigit(char16_t unit) {
    const size_t digit = std::u16string_view(u"0123456789abcdef").find(ToLower(unit));
    return digit == std::u16string_view::npos ? -1 : static_cast<int32_t>(digit);
}

}  // namespace

DataPointer::DataPointer(const String& text) : source_(text), splits_(Split(text, u'\t')) {}

String DataPointer::Read() {
    String text = Text();
    position_++;
    return text;
}

// clang-format off
int32_t DataPointer::ReadInt() { return Parse<int32_t>(Read()); }
int64_t DataPointer::ReadLong() { return Parse<int64_t>(Read()); }
float DataPointer::ReadFloat() { return Parse<float>(Read()); }
FixedFloat DataPointer::ReadFixedFloat() { return Parse<FixedFloat>(Read()); }
bool DataPointer::ReadBool() { return Parse<bool>(Read()); }

Array<int32_t> DataPointer::ReadInts() { return Parse<Array<int32_t>>(Read()); }
Array2<int32_t> DataPointer::ReadInts2() { return Parse<Array2<int32_t>>(Read()); }
Array3<int32_t> DataPointer::ReadInts3() { return Parse<Array3<int32_t>>(Read()); }
Array4<int32_t> DataPointer::ReadInts4() { return Parse<Array4<int32_t>>(Read()); }
Array5<int32_t> DataPointer::ReadInts5() { return Parse<Array5<int32_t>>(Read()); }
Array<int64_t> DataPointer::ReadLongs() { return Parse<Array<int64_t>>(Read()); }
Array2<int64_t> DataPointer::ReadLongs2() { return Parse<Array2<int64_t>>(Read()); }
Array<bool> DataPointer::ReadBools() { return Parse<Array<bool>>(Read()); }
Array2<bool> DataPointer::ReadBools2() { return Parse<Array2<bool>>(Read()); }
Array<FixedFloat> DataPointer::ReadFixedFloats() { return Parse<Array<FixedFloat>>(Read()); }

Array<String> DataPointer::GetStrings(const String& text) { return Parse<Array<String>>(text); }
Array2<String> DataPointer::GetStrings2(const String& text) { return Parse<Array2<String>>(text); }
Array3<String> DataPointer::GetStrings3(const String& text) { return Parse<Array3<String>>(text); }
Array4<String> DataPointer::GetStrings4(const String& text) { return Parse<Array4<String>>(text); }
Array5<String> DataPointer::GetStrings5(const String& text) { return Parse<Array5<String>>(text); }
// clang-format on

void DataPointer::Read(BaseData& record, const FieldInfo& field) {
    const int32_t cell = position_;
    try {
        ReadCell(*this, field.Address(record), field.Type());
    } catch (const std::exception&) {
        teskel::util::Log::Info(DescribeRow(record, field, cell));
        throw;
    }
}

String DataPointer::DescribeRow(const BaseData& record, const FieldInfo& field, int32_t failed) const {
    const RecordClass& recordClass = record.GetClass();
    const int32_t systemCells = currentLoadSystemFieldNum_;
    const auto nameOf = [&](int32_t cell) -> String {
        if (systemCells < 0) return nullptr;
        if (cell < systemCells) {
            if (cell >= std::ssize(BaseData::SYSTEM_FIELDS)) return nullptr;
            return String(std::u16string_view(BaseData::SYSTEM_FIELDS[cell]));
        }
        const auto index = static_cast<size_t>(cell - systemCells);
        return index < recordClass.GetLoadFields().size() ? recordClass.GetLoadFields()[index]->Name
                                                          : nullptr;
    };

    String text = recordClass.Name() + u" Read\n";
    for (int32_t i = 0; i < Length(); i++) {
        text = text + u"[" + String::Of(i) + u"] " + splits_[i];
        if (i == failed) {
            text = text + u" <-- now! ( " + field.Type().SimpleName() + u" " + recordClass.Name() + u"." +
                   field.Name + u" )";
        } else if (const String name = nameOf(i); !name.IsNull()) {
            text = text + u" = " + name;
        }
        text = text + u"\n";
    }
    return text;
}

String DataPointer::TextDecode(const String& text) {
    if (text.IsNullOrEmpty() || text.IndexOf(u'%') < 0) return text;
    std::u16string plain;
    for (int32_t i = 0; i < text.Length(); i++) {
        if (text[i] == u'%' && i + 2 < text.Length() && HexDigit(text[i + 1]) >= 0 &&
            HexDigit(text[i + 2]) >= 0) {
            plain += static_cast<char16_t>(HexDigit(text[i + 1]) * 16 + HexDigit(text[i + 2]));
            i += 2;
        } else {
            plain += text[i];
        }
    }
    return String(plain);
}

String DataPointer::TextEncode(const String& text) {
    constexpr std::u16string_view kSpecial = u"%\t\n\r\\,&@#$", kDigits = u"0123456789ABCDEF";
    std::u16string coded;
    for (const char16_t unit : text.ViewOrEmpty()) {
        if (kSpecial.find(unit) == kSpecial.npos) {
            coded += unit;
        } else {
            coded += {u'%', kDigits[unit / 16], kDigits[unit % 16]};
        }
    }
    return String(coded);
}

}  // namespace tarnwick::velto::framework::data
