/*
 * Gives Object its defaults: a hash of the address, which agrees with Equals by identity, and a
 * text.
 */
#include "base/Ref.h"

#include "base/TypeInfo.h"

namespace tarnwick {

Object::~Object() {
    living_.fetch_sub(1, std::memory_order_relaxed);
}

int32_t Object::GetHashCode() const {
    return static_cast<int32_t>(std::hash<const Object*>()(this));
}

String Object::ToString() const {
    return GetType() ? GetType()->FullName : String(u"object");
}

}  // namespace tarnwick
