#include "base/teskel/util/reflection/FieldInitializer.h"

#include <map>

#include "base/TypeInfo.h"
#include "base/teskel/ui/resource/ResourceManager.h"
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

struct FieldState {
    String Name;
    const TypeInfo* Type;
    void* At;
    Content Saved;
};
using Snapshot = std::vector<FieldState>;

struct ObjectSnapshot {
    std::weak_ptr<Object> Owner;  // another object may later live at the same address
    Snapshot Fields;
};

std::map<const Object*, ObjectSnapshot>& Objects() {
    static std::map<const Object*, ObjectSnapshot> snapshots;
    return snapshots;
}
std::map<const TypeInfo*, Snapshot>& Classes() {
    static std::map<const TypeInfo*, Snapshot> snapshots;
    return snapshots;
}
bool allClasses = false;

// A field for an object is remembered only while it is null, so that a restore drops what came since.
bool CanSave(const TypeInfo& type, const void* at) {
    if (type.Kind == TypeKind::Class) return !type.GetObject(at);
    if (type.Kind == TypeKind::Array) return IsPlain(*type.Element) || type.Elements->Length(at) < 0;
    return IsPlain(type);
}

void Remember(Snapshot& snapshot, const FieldInfo& field, void* at) {
    const TypeInfo& type = field.Type();
    if (CanSave(type, at)) snapshot.push_back({field.Name, &type, at, Content::Of(type, at)});
}

String ReportLine(const FieldState& data, const Content& now) {
    const bool isArray = data.Type->Kind == TypeKind::Array;
    const String saved = data.Saved.Own.IsNone() ? String(u"null")
                         : isArray               ? data.Type->FullName
                                                 : data.Saved.Own.ToString();
    const String change = isArray ? saved : now.Own.ToString() + u" ⇒ " + saved;
    return StringUtil::FormatString(data.Type->SimpleName(), 15, u' ', true) + u" : " +
           StringUtil::FormatString(data.Name, 20, u' ', true) + u" ( " + change + u" )";
}

void Restore(const Snapshot& snapshot, const TypeInfo& owner) {
    std::vector<String> report;
    for (const FieldState& data : snapshot) {
        const Content now = Content::Of(*data.Type, data.At);
        if (now == data.Saved) continue;
        report.push_back(ReportLine(data, now));
        // Its pictures are released here, because something else may still refer to the manager.
        if (const auto resources = now.Own.AsObject<ui::ResourceManager>()) resources->Dispose();
        data.Saved.Restore(*data.Type, data.At);
    }
    if (report.empty()) return;
    Log::Info(u"[RESTORE FIELDS]  " + owner.SimpleName() + u" (" + String::Of(report.size()) + u")\n" +
              StringUtil::Join(u"\n", Array<String>::Of(report)));
}

}  // namespace

// ---- The fields of an object

void FieldInitializer::BackupFields(const Ref<Object>& obj) {
    ObjectSnapshot snapshot{obj.Shared(), {}};
    for (const TypeInfo* type = obj->GetType(); type; type = type->Base) {
        for (const FieldInfo& field : type->Fields)
            Remember(snapshot.Fields, field, field.Address(*obj));
    }
    Objects()[obj.Get()] = std::move(snapshot);
}

void FieldInitializer::RestoreFields(const Ref<Object>& obj) {
    if (IsBackupFields(obj)) Restore(Objects()[obj.Get()].Fields, *obj->GetType());
}

bool FieldInitializer::IsBackupFields(const Ref<Object>& obj) {
    const auto found = Objects().find(obj.Get());
    return obj && found != Objects().end() && found->second.Owner.lock() == obj.Shared();
}

void FieldInitializer::Execute(const Ref<Object>& obj) {
    if (!obj) return;
    IsBackupFields(obj) ? RestoreFields(obj) : BackupFields(obj);
}

// ---- The static fields of a class

void FieldInitializer::BackupFields(const TypeInfo& type) {
    Snapshot snapshot;
    for (const FieldInfo& field : type.StaticFields)
        Remember(snapshot, field, field.Static);
    Classes()[&type] = std::move(snapshot);
}

void FieldInitializer::RestoreFields(const TypeInfo& type) {
    if (IsBackupFields(type)) Restore(Classes()[&type], type);
}

bool FieldInitializer::IsBackupFields(const TypeInfo& type) {
    return Classes().contains(&type);
}

void FieldInitializer::Execute(const TypeInfo& type) {
    IsBackupFields(type) ? RestoreFields(type) : BackupFields(type);
}

void FieldInitializer::BackupAllFields() {
    for (const TypeInfo* type : Types::All())
        BackupFields(*type);
    allClasses = true;
}

void FieldInitializer::RestoreAllFields() {
    for (const TypeInfo* type : Types::All())
        RestoreFields(*type);
}

bool FieldInitializer::IsBackupAllFields() {
    return allClasses;
}

void FieldInitializer::ExecuteAll() {
    allClasses ? RestoreAllFields() : BackupAllFields();
}

}  // namespace tarnwick::velto::teskel::util
