#include "base/teskel/util/masked/SecureProperty.h"

#include "base/teskel/util/stream/PropertyList.h"

namespace tarnwick::velto::teskel::util {

template class PropertyList<SecureProperty, Ref<SecureInt>, Ref<SecureLong>, Ref<SecureString>>;

}  // namespace tarnwick::velto::teskel::util
