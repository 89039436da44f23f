#include "framework/script/DelayScript.h"

#include "base/teskel/util/diagnostics/VeltoException.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "framework/data/BaseData.h"
#include "framework/formula/FormulaArgs.h"
#include "framework/script/ScriptData.h"

namespace tarnwick::velto::framework::script {

using data::BaseData;
using formula::FormulaArgs;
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

// The field of the record that the stream names; null when the content has it no more.
const Ref<ScriptData>* ReadOwner(InputStream& stream) {
    const TypeInfo* type = Types::Find(StreamUtil::ReadString(stream));
    const int32_t id = StreamUtil::ReadInt(stream);
    const String name = StreamUtil::ReadString(stream);
    const FieldInfo* field = type ? type->FindField(name) : nullptr;
    if (!field) return nullptr;
    if (!type->Is(BaseData::Type()) || &field->Type() != &ScriptData::Type())
        throw IllegalFileException(type->FullName + u"." + name + u" is no script of a record");

    const Array<Ref<BaseData>>& records = BaseData::GetDataList(*type);
    if (records.IsNull() || id < 0 || id >= records.Length() || !records[id]) return nullptr;
    return static_cast<const Ref<ScriptData>*>(field->Address(*records[id]));
}

Ref<ScriptData> ReadScript(InputStream& stream) {
    const Ref<ScriptData> copy = New<ScriptData>();
    copy->Deserialize(stream);
    const Ref<ScriptData>* own = StreamUtil::ReadBoolean(stream) ? ReadOwner(stream) : nullptr;
    return own ? *own : copy;
}

// They have no length of their own, so those of an unknown class can't be passed over.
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

void DelayScript::Serialize(OutputStream& stream) const {
    StreamUtil::WriteVersion(stream, kVersion);
    WriteScript(stream, *(script_ ? script_ : New<ScriptData>()));
    StreamUtil::WriteBoolean(stream, args_ != nullptr);
    if (args_) {
        StreamUtil::WriteString(stream, args_->GetType()->FullName);
        args_->Serialize(stream);
    }
    StreamUtil::WriteBoolean(stream, !argi_.IsNull());
    if (!argi_.IsNull()) StreamUtil::WriteArray(stream, argi_);
    StreamUtil::WriteInt(stream, line_);
    StreamUtil::WriteInt(stream, wait_);
    StreamUtil::WriteObject(stream, afterScript_);
}

void DelayScript::Read(InputStream& stream, int32_t depth) {
    if (depth > kMaxLinks) throw IllegalFileException(u"too many scripts are linked");
    const auto version = StreamUtil::ReadVersion(stream);
    script_ = ReadScript(stream);
    args_ = StreamUtil::ReadBoolean(stream) ? ReadArguments(stream) : nullptr;
    argi_ = StreamUtil::ReadBoolean(stream) ? StreamUtil::ReadArray<Array<int32_t>>(stream) : nullptr;
    line_ = StreamUtil::ReadInt(stream);
    wait_ = StreamUtil::ReadInt(stream);
    if (line_ < 0) throw IllegalFileException(u"a script waits before its first line");
    afterScript_ =
        stream.Version() >= kVersion && StreamUtil::ReadBoolean(stream) ? New<DelayScript>() : nullptr;
    if (afterScript_) afterScript_->Read(stream, depth + 1);
}

}  // namespace tarnwick::velto::framework::script
