// A compiled script: lines that are formulas, whose calls do the work, or IF, ELSE IF, ELSE, END IF and
// RETURN. Records hold their scripts and ScriptEngine runs them. A script is shared, never copied: the engine
// knows the runs of a script by the object.
#pragma once

#include "framework/formula/FormulaData.h"

namespace tarnwick::velto::framework::data {
class BaseData;
}

namespace tarnwick::velto::framework::script {

enum class ScriptType : int32_t { Formula, If, ElseIf, Else, EndIf, Return };

struct ScriptCode {
    void Write(java::io::OutputStream& stream, formula::Destination destination) const;
    void Serialize(java::io::OutputStream& stream) const { Write(stream, formula::Destination::Save); }
    void Deserialize(java::io::InputStream& stream);
    String ToString() const;

    ScriptType type_ = ScriptType::Formula;
    Ref<formula::FormulaData> formula_;  // null where a keyword stands alone
    int32_t rank_ = 0;                   // in how many blocks it lies; ELSE and END IF count as their IF does
};

class ScriptData : public Object, public teskel::util::ISerializable, public teskel::util::ITextSerializable {
public:
    static constexpr int32_t kMaxLines = 127;  // in the stored form
    static constexpr int32_t kAnyProperty = -1;

    ScriptData() = default;
    explicit ScriptData(Array<ScriptCode> codes) : Codes(std::move(codes)) {}
    // A call for each row of numbers: the property, then its arguments.
    explicit ScriptData(const Array<int32_t>& script);
    explicit ScriptData(const Array<Array<int32_t>>& script);

    static const Array<ScriptCode>& Empty();
    int32_t Length() const { return IsEmpty() ? 0 : Codes.Length(); }
    std::span<const ScriptCode> Lines() const;
    bool IsEmpty() const { return Codes.IsNullOrEmpty(); }
    static bool CheckEmpty(const Ref<ScriptData>& script) { return !script || script->IsEmpty(); }

    // What the script says about a property, without running it: the id, then the arguments of its first call
    // in any branch. Without a call, the numbers in and behind its first read: "count(12) >= 3" gives the id,
    // 12 and 3. Null when it says nothing.
    Array<int32_t> GetProperty(int32_t propertyId) const;
    Array<Array<int32_t>> GetProperties(int32_t propertyId) const;  // of all calls, or else of all reads

    void Serialize(java::io::OutputStream& stream) const override;
    void Deserialize(java::io::InputStream& stream) override;
    String Pack() const override;  // the empty text for an empty script
    void UnPack(const String& source) override;

    String ToString() const override;

    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    // The record and its field that hold the script, by which a save finds it again. Set when a table is
    // loaded.
    data::BaseData* BelongData = nullptr;
    String BelongField;
    Array<ScriptCode> Codes;

private:
    void Write(java::io::OutputStream& stream, formula::Destination destination) const;
};

}  // namespace tarnwick::velto::framework::script
