/*
 * Builds zones from identifiers, asking JavaPlugin for the offset once per object.
 */
#include "base/java/util/JTimeZone.h"

#include "base/java/native/JavaPlugin.h"

namespace tarnwick::java::util {

using native::JavaPlugin;

// `id_` is declared before `utcOffset_` and so is filled first; the lookup needs it, as `id` has
// been moved from.
JTimeZone::JTimeZone(String id) : id_(std::move(id)), utcOffset_(JavaPlugin::GetUtcOffset(id_)) {
    if (id_.IsNullOrEmpty()) throw ArgumentException(u"a time zone without identifier");
}

Ref<JTimeZone> JTimeZone::GetDefault() {
    return New<JTimeZone>(JavaPlugin::GetDefaultTimeZone());
}

Ref<JTimeZone> JTimeZone::GetTimeZone(const String& id) {
    return id.IsNullOrEmpty() ? nullptr : New<JTimeZone>(id);
}

}  // namespace tarnwick::java::util
