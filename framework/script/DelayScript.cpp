/*
 * Saves a waiting script run and brings it back: the script, its arguments, its line and wait, and
 * the run linked behind it. A script that belongs to a record is stored as a full copy, followed
 * by the record's class, id and field. On loading, the copy is compared with the script which that
 * field holds now; if they agree the run goes on in the record's own, else in the copy. Read must
 * take the values in the very order in which Serialize writes them.
 */
#include "framework/script/DelayScript.h"

#include <algorithm>
#include <ranges>

#include "base/teskel/util/diagnostics/VeltoException.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "framework/data/BaseData.h"
#include "framework/formula/FormulaArgs.h"
#include "framework/formula/FormulaBase.h"
#include "framework/script/ScriptData.h"
#include "framework/script/ScriptEngine.h"

namespace tarnwick::velto::framework::script {

using data::BaseData;
using formula::Contents;
using formula::ContentsType;
using formula::FormulaArgs;
using formula::FormulaData;
using java::io::InputStream;
using java::io::OutputStream;
using teskel::util::IllegalFileException;
using teskel::util::StreamUtil;

namespace {

constexpr int32_t kVersion = 1;  // brought the link to another continuation
constexpr int32_t kMaxLinks = 64;

void WriteScript(OutputStream& stream, const ScriptData& script) {
    script.Serialize(stream);
    StreamUtil::WriteBoolean(stream, script.BelongData != nullptr);
    if (!script.BelongData) return;
    StreamUtil::WriteString(stream, script.BelongData->GetClass().Type().FullName);
    StreamUtil::WriteInt(stream, script.BelongData->id_);
    StreamUtil::WriteString(stream, script.BelongField);
}

// The record and its field that hold a script. Without a record when the content has lost either.
struct Owner {
    BaseData* record = nullptr;
    String field;
    Ref<ScriptData> script;
};

// All three values are read before the first return, so the stream stands behind them even when
// the record is gone.
Owner ReadOwner(InputStream& stream) {
    const TypeInfo* type = Types::Find(StreamUtil::ReadString(stream));
    const int32_t id = StreamUtil::ReadInt(stream);
    const String name = StreamUtil::ReadString(stream);
    const FieldInfo* field = type ? type->FindField(name) : nullptr;
    if (!field) return {};
    // The cast below takes the field's address for a script reference, so a field of another type
    // has to stop here.
    if (!type->Is(BaseData::Type()) || &field->Type() != &ScriptData::Type())
        throw IllegalFileException(type->FullName + u"." + name + u" is no script of a record");

    const Array<Ref<BaseData>>& records = BaseData::GetDataList(*type);
    if (records.IsNull() || id < 0 || id >= records.Length() || !records[id]) return {};
    return {records[id].Get(), name, *static_cast<const Ref<ScriptData>*>(field->Address(*records[id]))};
}

bool AreSame(const std::vector<Contents>& a, const std::vector<Contents>& b);

bool AreSame(const Contents& a, const Contents& b) {
    const auto sameArgument = [](const FormulaData& one, const FormulaData& other) {
        return AreSame(one.Contents, other.Contents);
    };
    if (a.Type != b.Type || a.Arguments.has_value() != b.Arguments.has_value()) return false;
    if (a.Arguments && !std::ranges::equal(*a.Arguments, *b.Arguments, sameArgument)) return false;
    // Numbers must agree in both forms, since a whole number can hide a fraction and a float can
    // round a large number.
    return a.Type == ContentsType::String ? a.Text() == b.Text()
                                          : a.ToLong() == b.ToLong() && a.ToFloat() == b.ToFloat();
}

bool AreSame(const std::vector<Contents>& a, const std::vector<Contents>& b) {
    return std::ranges::equal(a, b,
                              [](const Contents& one, const Contents& other) { return AreSame(one, other); });
}

bool AreSameLines(const ScriptCode& a, const ScriptCode& b) {
    // If either formula is null, the lines agree only when both are.
    const bool sameFormula = a.formula_ && b.formula_ ? AreSame(a.formula_->Contents, b.formula_->Contents)
                                                      : a.formula_ == b.formula_;
    return sameFormula && a.type_ == b.type_ && a.rank_ == b.rank_;
}

// Every build of the content numbers talks anew. A saved script takes the numbers from the record's present
// one, matched from the end, because there the run goes on. Talks missing there are left out.
void RenumberSpeech(std::span<ScriptCode> saved, std::span<const ScriptCode> present) {
    // With talks numbered 10, 11, 12 in the save and 20, 21 in the record, all made by the same
    // call, 12 becomes 21, 11 becomes 20, and 10 finds nothing left.
    for (ScriptCode& line : saved | std::views::reverse) {
        Contents* const speech = SpeechOf(line);
        if (!speech) continue;
        const auto isAlike = [&](const ScriptCode& other) {
            return SpeechOf(other) && SpeechOf(other)->ToInt() == speech->ToInt();
        };
        while (!present.empty() && !isAlike(present.back()))
            present = present.first(present.size() - 1);
        if (present.empty()) {
            // Only the formula goes. The line itself stays, so the saved line number still points
            // to the same place.
            line.formula_ = nullptr;
            continue;
        }
        speech->Arguments->front() = SpeechOf(present.back())->Arguments->front();
        present = present.first(present.size() - 1);
    }
}

// A line is only a number, so a script that has changed while it waited is no place to go on: calls would be
// left out or made twice. What the run still has to do is in the save.
Ref<ScriptData> ReadScript(InputStream& stream) {
    const Ref<ScriptData> saved = New<ScriptData>();
    saved->Deserialize(stream);
    if (!StreamUtil::ReadBoolean(stream)) return saved;
    const Owner owner = ReadOwner(stream);
    const auto present = owner.script ? owner.script->Lines() : std::span<const ScriptCode>();
    // Must come before the comparison, or new talk numbers alone would make an unchanged script
    // look changed. It alters only the copy, never the record's script.
    RenumberSpeech(saved->Codes.Span(), present);
    if (owner.script && std::ranges::equal(saved->Lines(), present, AreSameLines)) return owner.script;
    // The copy keeps its tie to the record, so the next save stores the owner again. If the owner
    // was lost, both values are empty and the script is stored without one.
    saved->BelongData = owner.record;
    saved->BelongField = owner.field;
    return saved;
}

// A save doesn't tell how long the arguments are, so those of an unknown class can't be passed over.
Ref<FormulaArgs> ReadArguments(InputStream& stream) {
    const String name = StreamUtil::ReadString(stream);
    const TypeInfo* type = name == FormulaArgs::Type().FullName ? &FormulaArgs::Type() : Types::Find(name);
    if (!type || !type->Is(FormulaArgs::Type()) || !type->Create)
        throw IllegalFileException(u"no class of script arguments: " + name);
    const Ref<FormulaArgs> args = Cast<FormulaArgs>(type->Create());
    args->Deserialize(stream);
    return args;
}

}  // namespace

// Gives the call only if it is the line's whole formula and has an argument, so callers may use
// the first argument unchecked. Writing through the pointer changes the line's own formula.
Contents* SpeechOf(const ScriptCode& line) {
    if (!line.formula_ || line.formula_->Contents.size() != 1) return nullptr;
    Contents& call = line.formula_->Contents.front();
    const bool speaks = call.Type == ContentsType::Call && call.Arguments && !call.Arguments->empty() &&
                        ScriptEngine::GetFormulaEngine().NamesSpeech(call.ToInt());
    return speaks ? &call : nullptr;
}

void DelayScript::Serialize(OutputStream& stream) const {
    StreamUtil::WriteVersion(stream, kVersion);
    // A missing script is stored as an empty one, because ReadScript always expects a script here.
    WriteScript(stream, *(script_ ? script_ : New<ScriptData>()));
    StreamUtil::WriteBoolean(stream, args_ != nullptr);
    if (args_) {
        StreamUtil::WriteString(stream, args_->GetType()->FullName);
        args_->Serialize(stream);
    }
    // The flag keeps a null array apart from an empty one.
    StreamUtil::WriteBoolean(stream, !argi_.IsNull());
    if (!argi_.IsNull()) StreamUtil::WriteArray(stream, argi_);
    // A set repeatedLine_ is stored in place of line_, and Read puts it into line_, so the loaded
    // run starts from the repeated line.
    StreamUtil::WriteInt(stream, repeatedLine_.value_or(line_));
    StreamUtil::WriteInt(stream, wait_);
    StreamUtil::WriteObject(stream, afterScript_);
}

void DelayScript::Read(InputStream& stream, int32_t depth) {
    // Each link is read by a nested call, so the limit bounds the depth of the stack when a
    // damaged save claims an endless chain. Counted from 0, depth 64 still passes and 65 throws.
    if (depth > kMaxLinks) throw IllegalFileException(u"too many scripts are linked");
    const auto version = StreamUtil::ReadVersion(stream);
    script_ = ReadScript(stream);
    args_ = StreamUtil::ReadBoolean(stream) ? ReadArguments(stream) : nullptr;
    argi_ = StreamUtil::ReadBoolean(stream) ? StreamUtil::ReadArray<Array<int32_t>>(stream) : nullptr;
    line_ = StreamUtil::ReadInt(stream);
    wait_ = StreamUtil::ReadInt(stream);
    if (line_ < 0) throw IllegalFileException(u"a script waits before its first line");
    // Saves below version 1 hold no flag here. The version is tested first so that nothing is read
    // from them, as that would eat a byte of whatever comes next.
    afterScript_ =
        stream.Version() >= kVersion && StreamUtil::ReadBoolean(stream) ? New<DelayScript>() : nullptr;
    if (afterScript_) afterScript_->Read(stream, depth + 1);
}

}  // namespace tarnwick::velto::framework::script
