// A compiled formula: its elements in the order of evaluation, operands before their operator. FormulaBase
// makes it from a text and evaluates it; tables and saves hold it as bytes.
#pragma once

#include <optional>
#include <vector>

#include "base/Array.h"
#include "base/Ref.h"
#include "base/teskel/util/stream/ISerializable.h"

namespace tarnwick::velto::framework::formula {

enum class ContentsType : uint8_t {
    Operator,
    Boolean,
    Integer,
    Long,
    Single,
    String,
    Property,  // reads the property with this id
    Call,      // calls it
    Argument   // "$n": one of the integers of the evaluation
};

class FormulaData;

// One element. It is made by ContentsInt, ContentsLong, ContentsFloat or ContentsText, below.
class Contents {
public:
    explicit Contents(ContentsType type);

    int64_t ToLong() const { return integer_; }
    int32_t ToInt() const;
    float ToFloat() const { return Type == ContentsType::Single ? single_ : static_cast<float>(integer_); }
    // The value is cut to what this kind of element holds.
    void Set(int64_t value);
    void Set(int32_t value) { Set(int64_t{value}); }
    void Set(float value);

    String Text() const;  // of a String, whose value is an id of the text table
    String ToString() const;

    ContentsType Type;
    std::optional<std::vector<FormulaData>> Arguments;  // of a property or a call

private:
    friend Contents ContentsText(int32_t id);

    float single_ = 0;
    int64_t integer_ = 0;
    String registered_;  // the text itself, for every load gives the ids of registered texts another meaning
};

Contents ContentsInt(ContentsType type, int32_t value);
Contents ContentsLong(int64_t value);
Contents ContentsFloat(float value);
Contents ContentsText(int32_t id);

// Where the bytes of a formula are written to. This decides how they refer to texts.
enum class Destination {
    Table,  // by its id among the texts of the content
    // By an entry that is written to the same save, because the content may have changed when it is read.
    Save
};

class FormulaData : public Object,
                    public teskel::util::ISerializable,
                    public teskel::util::ITextSerializable {
public:
    static constexpr int32_t kMaxCount = 127;  // of elements, and of arguments, in the stored form
    static constexpr int32_t kMaxDepth = 64;   // of arguments within arguments

    FormulaData() = default;  // empty, which evaluates to false
    explicit FormulaData(std::vector<formula::Contents> contents) : Contents(std::move(contents)) {}
    // A call of the property with the first number, with the others as its arguments.
    explicit FormulaData(const Array<int32_t>& formula);

    // Writing refuses what the stored form can't hold, reading what could not be evaluated.
    void Write(java::io::OutputStream& stream, Destination destination) const;
    void Serialize(java::io::OutputStream& stream) const override { Write(stream, Destination::Save); }
    void Deserialize(java::io::InputStream& stream) override;
    String Pack() const override;
    void UnPack(const String& source) override;

    String ToString() const override;  // "a 1 >= b &&"

    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    std::vector<formula::Contents> Contents;
};

// The bytes of a packed formula or script; an error when it is no Base64.
Bytes DecodeCell(const String& cell);

}  // namespace tarnwick::velto::framework::formula
