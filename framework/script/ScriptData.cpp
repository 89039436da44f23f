/*
 * Turns the lines of a script into bytes and back, and finds what a script says about a property
 * without running it. Saves and tables share one layout and one reader: Serialize and Pack both go
 * through Write and differ in the Destination they hand on to the formulas, while UnPack decodes
 * its text and ends in Deserialize. GetProperty and GetProperties both ask Mentions, which gathers
 * calls and falls back to reads. The loops take their lines from Lines, so Codes may be null.
 */
#include "framework/script/ScriptData.h"

#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/teskel/util/diagnostics/VeltoException.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "framework/formula/FormulaBase.h"
#include "framework/script/ScriptEngine.h"
#include "framework/util/VfUtil.h"

namespace tarnwick::velto::framework::script {

using formula::Contents;
using formula::ContentsType;
using formula::Destination;
using formula::FormulaData;
using teskel::util::IllegalFileException;
using teskel::util::StreamUtil;

// ---- A line

void ScriptCode::Write(java::io::OutputStream& stream, Destination destination) const {
    StreamUtil::WriteByte(stream, static_cast<int32_t>(type_));
    StreamUtil::WriteBoolean(stream, formula_ != nullptr);
    if (formula_) formula_->Write(stream, destination);
    StreamUtil::WriteByte(stream, rank_);
}

void ScriptCode::Deserialize(java::io::InputStream& stream) {
    type_ = static_cast<ScriptType>(StreamUtil::ReadUnsignedByte(stream));
    // The byte is read unsigned, so this one bound keeps the type inside the enum: 5 is Return, 6
    // is refused. ToString uses the value as an index.
    if (type_ > ScriptType::Return) throw IllegalFileException(u"a script holds an unknown kind of line");
    formula_ = StreamUtil::ReadObject<FormulaData>(stream);
    rank_ = StreamUtil::ReadByte(stream);
}

String ScriptCode::ToString() const {
    static constexpr std::array<std::u16string_view, 6> kNames = {u"Formula", u"If",    u"ElseIf",
                                                                  u"Else",    u"EndIf", u"Return"};
    // AssignRanks gives a surplus END IF a negative rank. Without the max, the cast to size_t
    // would ask for a huge indent.
    const std::u16string indent(4 * static_cast<size_t>(std::max(rank_, 0)), u' ');
    return String(indent) + u"[" + String(kNames.at(static_cast<size_t>(type_))) + u"] " +
           (formula_ ? formula_->ToString() : String());
}

// ---- The script

ScriptData::ScriptData(const Array<int32_t>& script) : ScriptData(Array<Array<int32_t>>::Of({script})) {}

ScriptData::ScriptData(const Array<Array<int32_t>>& script) : Codes(script.Length()) {
    for (int32_t i = 0; i < script.Length(); i++)
        Codes[i].formula_ = New<FormulaData>(script[i]);
}

const Array<ScriptCode>& ScriptData::Empty() {
    static const Array<ScriptCode> none(0);
    return none;
}

std::span<const ScriptCode> ScriptData::Lines() const {
    return IsEmpty() ? std::span<ScriptCode>() : Codes.Span();
}

void ScriptData::Write(java::io::OutputStream& stream, Destination destination) const {
    // The count is stored in one byte that Deserialize reads as signed: 127 comes back as it is,
    // 128 would come back as -128. The test stands before the first write, so a script that is too
    // long leaves no half record.
    if (Length() > kMaxLines)
        throw OverflowException(u"a script can't be stored with " + String::Of(Length()) + u" lines");
    StreamUtil::WriteByte(stream, Length());
    for (const ScriptCode& code : Lines())
        code.Write(stream, destination);
}

void ScriptData::Serialize(java::io::OutputStream& stream) const {
    Write(stream, Destination::Save);
}

void ScriptData::Deserialize(java::io::InputStream& stream) {
    const int32_t count = StreamUtil::ReadByte(stream);
    if (count < 0) throw IllegalFileException(u"a script has too many lines");
    // The lines are read into an array of their own, so a failure on the way leaves Codes as it
    // was.
    const Array<ScriptCode> codes(count);
    for (ScriptCode& code : codes)
        code.Deserialize(stream);
    Codes = codes;
}

String ScriptData::Pack() const {
    if (IsEmpty()) return u"";
    java::io::ByteArrayOutputStream stream;
    Write(stream, Destination::Table);
    return util::VfUtil::Base64EncodePadding(stream.ToByteArray());
}

void ScriptData::UnPack(const String& source) {
    // Pack writes no count byte for an empty script, so there is nothing to decode here.
    if (source.IsNullOrEmpty()) {
        Codes = Empty();
        return;
    }
    java::io::ByteArrayInputStream stream(formula::DecodeCell(source));
    Deserialize(stream);
}

String ScriptData::ToString() const {
    String text = u"";
    for (const ScriptCode& code : Lines())
        text = (text.IsNullOrEmpty() ? text : text + u"  ") + u"{" + code.ToString() + u"}";
    return text;
}

const TypeInfo& ScriptData::Type() {
    static const TypeInfo type = TypeInfo::Class<ScriptData>(u"velto.framework.script.ScriptData");
    return type;
}

// ---- What a script says about a property

namespace {

using Mention = std::vector<int32_t>;  // the property, then numbers

bool Names(const Contents& element, ContentsType kind, int32_t propertyId) {
    return element.Type == kind && (propertyId == ScriptData::kAnyProperty || element.ToInt() == propertyId);
}

std::span<const FormulaData> ArgumentsOf(const Contents& element) {
    return element.Arguments ? std::span(*element.Arguments) : std::span<const FormulaData>();
}

// One entry for each call: the id, then its arguments. Branches are ignored, and calls in the
// condition of an IF or in a RETURN don't count. Arguments are calculated without any run behind
// them, so 3 + 4 arrives as 7. Once `most` is reached, further calls are passed over before their
// arguments are calculated.
std::vector<Mention> Calls(std::span<const ScriptCode> lines, int32_t propertyId, size_t most) {
    std::vector<Mention> calls;
    for (const ScriptCode& code : lines) {
        if (code.type_ != ScriptType::Formula || !code.formula_) continue;
        for (const Contents& element : code.formula_->Contents) {
            if (!Names(element, ContentsType::Call, propertyId) || calls.size() == most) continue;
            // The 1 is a size: the vector starts with one element, the id.
            Mention& call = calls.emplace_back(1, element.ToInt());
            for (const FormulaData& argument : ArgumentsOf(element))
                call.push_back(
                    ScriptEngine::GetFormulaEngine()._calculate(argument, nullptr, nullptr).ToInt());
        }
    }
    return calls;
}

// Unlike in Calls, nothing is calculated: the integers are taken as they stand, so an argument
// made of 3 and 4 adds both.
Mention BeginRead(const Contents& element) {
    Mention read{element.ToInt()};
    for (const FormulaData& argument : ArgumentsOf(element)) {
        for (const Contents& part : argument.Contents)
            if (part.Type == ContentsType::Integer) read.push_back(part.ToInt());
    }
    return read;
}

// The integers behind a read belong to it up to the next read, also in later lines.
std::vector<Mention> Reads(std::span<const ScriptCode> lines, int32_t propertyId) {
    std::vector<Mention> reads;
    bool open = false;
    for (const ScriptCode& code : lines) {
        if (!code.formula_) continue;
        for (const Contents& element : code.formula_->Contents) {
            if (element.Type == ContentsType::Integer && open) reads.back().push_back(element.ToInt());
            if (element.Type != ContentsType::Property) continue;
            // A read of another property closes the one before: asked for a, "a >= 3 && b >= 5"
            // gives a and 3, but not 5. While `open` is true `reads` has an entry, which back()
            // above relies on.
            open = Names(element, ContentsType::Property, propertyId);
            if (open) reads.push_back(BeginRead(element));
        }
    }
    return reads;
}

// A single call hides all reads, and the limit doesn't apply to reads.
std::vector<Mention> Mentions(std::span<const ScriptCode> lines, int32_t propertyId, size_t mostCalls) {
    const std::vector<Mention> calls = Calls(lines, propertyId, mostCalls);
    return calls.empty() ? Reads(lines, propertyId) : calls;
}

}  // namespace

Array<int32_t> ScriptData::GetProperty(int32_t propertyId) const {
    const std::vector<Mention> mentions = Mentions(Lines(), propertyId, 1);
    return mentions.empty() ? nullptr : Array<int32_t>::Of(mentions.front());
}

Array<Array<int32_t>> ScriptData::GetProperties(int32_t propertyId) const {
    std::vector<Array<int32_t>> rows;
    for (const Mention& mention : Mentions(Lines(), propertyId, SIZE_MAX))
        rows.push_back(Array<int32_t>::Of(mention));
    return rows.empty() ? nullptr : Array<Array<int32_t>>::Of(rows);
}

}  // namespace tarnwick::velto::framework::script
