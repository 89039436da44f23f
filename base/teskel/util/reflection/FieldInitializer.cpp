#include "base/teskel/util/reflection/FieldInitializer.h"

#include <map>

#include "base/TypeInfo.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/text/StringUtil.h"

namespace tarnwick::velto::teskel::util {

namespace {

bool IsPlain(const TypeInfo& type) {
    return type.Kind <= TypeKind::String;
}

// What a field holds, with the elements of an array copied out of it.
struct Content {
    static Content Of(const TypeInfo& type, const void* at) {
        if (type.Kind != TypeKind::Array) return {type.Get(at), {}};
        const int32_t length = type.Elements->Length(at);
        Content content{length < 0 ? Value() : Value(length), {}};
        for (int32_t i = 0; i < length; i++)
            content.Elements.push_back(type.Element->Get(type.Elements->At(at, i)));
        return content;
    }
    void Restore(const TypeInfo& type, void* at) const {
        if (type.Kind != TypeKind::Array) return type.Set(at, Own);
        type.Elements->Renew(at, Own.IsNone() ? -1 : Own.As<int32_t>());
        for (size_t i = 0; i < Elements.size(); i++)
            type.Element->Set(type.Elements->At(at, static_cast<int32_t>(i)), Elements[i]);
    }
    bool operator==(const Content&) const = default;

    Value Own;  // of an array: its length
    std::vector<Value> Elements;
};

struct Data {
    const FieldInfo* Field;
    Content Saved;
};

struct Snapshot {
    std::weak_ptr<Object> Owner;  // another object may later live at the same address
    std::vector<Data> Fields;
};

std::map<const Object*, Snapshot>& Snapshots() {
    static std::map<const Object*, Snapshot> snapshots;
    return snapshots;
}

// Objects are remembered only where they are missing, so that a restore drops what came since.
bool CanSave(const TypeInfo& type, const void* at) {
    if (type.Kind == TypeKind::Class) return !type.GetObject(at);
    if (type.Kind == TypeKind::Array) return IsPlain(*type.Element) || type.Elements->Length(at) < 0;
    return IsPlain(type);
}

String ReportLine(const TypeInfo& type, const Data& data, const Content& now) {
    const String saved = data.Saved.Own.IsNone()        ? String(u"null")
                         : type.Kind == TypeKind::Array ? type.FullName
                                                        : data.Saved.Own.ToString();
    const String change = type.Kind == TypeKind::Array ? saved : now.Own.ToString() + u" ⇒ " + saved;
    return StringUtil::FormatString(type.SimpleName(), 15, u' ', true) + u" : " +
           StringUtil::FormatString(data.Field->Name, 20, u' ', true) + u" ( " + change + u" )";
}

}  // namespace

void FieldInitializer::BackupFields(const Ref<Object>& obj) {
    Snapshot snapshot{obj.Shared(), {}};
    for (const TypeInfo* type = obj->GetType(); type; type = type->Base) {
        for (const FieldInfo& field : type->Fields) {
            const void* at = field.Address(*obj);
            if (CanSave(field.Type(), at)) {
                snapshot.Fields.push_back({&field, Content::Of(field.Type(), at)});
            }
        }
    }
    Snapshots()[obj.Get()] = std::move(snapshot);
}

void FieldInitializer::RestoreFields(const Ref<Object>& obj) {
    if (!IsBackupFields(obj)) return;
    std::vector<String> report;
    for (const Data& data : Snapshots()[obj.Get()].Fields) {
        const TypeInfo& type = data.Field->Type();
        void* at = data.Field->Address(*obj);
        const Content now = Content::Of(type, at);
        if (now == data.Saved) continue;
        report.push_back(ReportLine(type, data, now));
        data.Saved.Restore(type, at);
    }
    if (report.empty()) return;
    Log::Info(u"[RESTORE FIELDS]  " + obj->GetType()->SimpleName() + u" (" +
              String::Of(static_cast<int32_t>(report.size())) + u")\n" +
              StringUtil::Join(u"\n", Array<String>::Of(std::span<const String>(report))));
}

bool FieldInitializer::IsBackupFields(const Ref<Object>& obj) {
    const auto found = Snapshots().find(obj.Get());
    return obj && found != Snapshots().end() && found->second.Owner.lock() == obj.Shared();
}

void FieldInitializer::Execute(const Ref<Object>& obj) {
    if (!obj) return;
    IsBackupFields(obj) ? RestoreFields(obj) : BackupFields(obj);
}

}  // namespace tarnwick::velto::teskel::util
