// A cursor over the cells of one row of a content table. Records fill their fields through it, and the
// compiler of formulas walks its tokens with it. Every Read takes the current cell and moves on by one.
//
// A cell can hold a list of up to five levels, which are parted by , & @ # and $ from the innermost out:
// "1,2&3" is [[1, 2], [3]]. In texts, %XX stands for the character of that code.
#pragma once

#include "base/TypeInfo.h"

namespace tarnwick::velto::teskel::type {
class FixedFloat;
}

namespace tarnwick::velto::framework::data {

class BaseData;

template <class T>
using Array2 = Array<Array<T>>;
template <class T>
using Array3 = Array<Array2<T>>;
template <class T>
using Array4 = Array<Array3<T>>;
template <class T>
using Array5 = Array<Array4<T>>;

class DataPointer {
    using FixedFloat = teskel::type::FixedFloat;

public:
    static constexpr char16_t kSeparators[] = u",&@#$";

    DataPointer() : DataPointer(Array<String>(0)) {}
    explicit DataPointer(const String& text);  // cells are parted by tabs
    explicit DataPointer(Array<String> cells) : splits_(std::move(cells)) {}

    const String& Source() const { return source_; }  // null over prepared cells
    const String& Text() const { return splits_[position_]; }
    int32_t Position() const { return position_; }
    void SetPosition(int32_t position) { position_ = position; }
    int32_t Length() const { return splits_.Length(); }
    bool IsEnd() const { return position_ >= Length(); }
    String ToString() const { return IsEnd() ? String(u"[EOL]") : Text(); }

    // ---- Moving. Only reading minds whether there is a cell.

    DataPointer& Next(int32_t step = 1) {
        position_ += step;
        return *this;
    }
    DataPointer& operator++() { return Next(1); }
    DataPointer& operator--() { return Next(-1); }
    DataPointer Clone() const { return *this; }
    DataPointer operator+(int32_t step) const { return Clone().Next(step); }
    DataPointer operator-(int32_t step) const { return Clone().Next(-step); }

    // ---- Reading. Texts come as they stand, not decoded; of all numbers only 1 is true.

    String Read();
    String ReadString() { return Read(); }
    int32_t ReadInt();
    int64_t ReadLong();
    float ReadFloat();
    FixedFloat ReadFixedFloat();
    bool ReadBool();

    Array<String> ReadStrings() { return GetStrings(Read()); }
    Array2<String> ReadStrings2() { return GetStrings2(Read()); }
    Array3<String> ReadStrings3() { return GetStrings3(Read()); }
    Array4<String> ReadStrings4() { return GetStrings4(Read()); }
    Array5<String> ReadStrings5() { return GetStrings5(Read()); }
    Array<int32_t> ReadInts();
    Array2<int32_t> ReadInts2();
    Array3<int32_t> ReadInts3();
    Array4<int32_t> ReadInts4();
    Array5<int32_t> ReadInts5();
    Array<int64_t> ReadLongs();
    Array2<int64_t> ReadLongs2();
    Array<bool> ReadBools();
    Array2<bool> ReadBools2();
    Array<FixedFloat> ReadFixedFloats();

    // By the field's type, with texts decoded. When it fails, the log shows the row and points at the cell.
    void Read(BaseData& record, const FieldInfo& field);
    // For a row that is read in the order of the fields: lets that log name the field of every cell.
    void SetSystemFieldNum(int32_t count) { currentLoadSystemFieldNum_ = count; }

    // ---- The grammar of cells

    // A comma behind a backslash belongs to its element.
    static Array<String> GetStrings(const String& text);
    static Array2<String> GetStrings2(const String& text);
    static Array3<String> GetStrings3(const String& text);
    static Array4<String> GetStrings4(const String& text);
    static Array5<String> GetStrings5(const String& text);

    static String TextDecode(const String& text);
    template <class T>
    static const Array<T>& TextDecode(const Array<T>& list) {  // in place
        for (T& element : list)
            element = TextDecode(element);
        return list;
    }
    // For tools: a text that comes through cells and lists unharmed.
    static String TextEncode(const String& text);

private:
    String DescribeRow(const BaseData& record, const FieldInfo& field, int32_t failed) const;

    String source_;
    Array<String> splits_;
    int32_t position_ = 0;
    int32_t currentLoadSystemFieldNum_ = -1;
};

}  // namespace tarnwick::velto::framework::data
