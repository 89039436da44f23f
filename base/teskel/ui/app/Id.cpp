/*
 * Turns ids into text and bytes and back. Serialize and Deserialize must keep the same order of
 * fields: name, type, key, number. Reading passes each text through the table in Regist.
 */
#include "base/teskel/ui/app/Id.h"

#include <mutex>
#include <unordered_set>

#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::velto::teskel::ui {

using util::StreamUtil;

constinit const Id Id::Empty;

String Id::Key() const {
    if (!key_.IsNull()) return key_;
    if (Value == -1) return u"";
    // Type "form.PlayForm" with 3 gives "form.PlayForm.3"; without a type it is just "3".
    return (Type.IsNullOrEmpty() ? Type : Type + u".") + String::Of(Value);
}

bool Id::Equals(const tarnwick::Value& other) const {
    if (other.Is<int32_t>()) return other.As<int32_t>() == Value;
    return other.Is<Id>() && other.As<Id>() == *this;
}

String Id::ToString() const {
    const String text = name_ + u"(" + String::Of(Value) + u")";
    const int32_t dot = Type.IsNull() ? -1 : Type.LastIndexOf(u'.');
    return dot < 0 ? text : Type.Substring(dot + 1) + u"." + text;
}

void Id::Serialize(java::io::OutputStream& stream) const {
    StreamUtil::WriteString(stream, name_);
    StreamUtil::WriteString(stream, Type);
    StreamUtil::WriteString(stream, Key());
    StreamUtil::WriteInt(stream, Value);
}

void Id::Deserialize(java::io::InputStream& stream) {
    name_ = Regist(StreamUtil::ReadString(stream));
    Type = Regist(StreamUtil::ReadString(stream));
    key_ = Regist(StreamUtil::ReadString(stream));
    Value = StreamUtil::ReadInt(stream);
}

String Id::Regist(const String& text) {
    static std::mutex lock;
    static std::unordered_set<String> cache;
    // Null must stay null, since a null key_ makes Key derive its text.
    if (text.IsNull()) return text;
    const std::lock_guard guard(lock);
    // The result is copied before the guard lets go. Nothing is ever taken out of the table.
    return *cache.insert(text).first;
}

}  // namespace tarnwick::velto::teskel::ui
