#include "base/teskel/util/masked/SecureProperty.h"

#include "base/teskel/util/stream/PropertyList.h"

namespace tarnwick::velto::teskel::util {

Ref<SecureProperty> SecureProperty::OfNewPlayer(int32_t ints, int32_t bins) {
    const Array<Bytes> blocks(bins);
    std::fill(blocks.begin(), blocks.end(), Bytes(0));
    return New<SecureProperty>(Array<int32_t>(ints), Array<String>::Of({u""}), blocks);
}

template class PropertyList<SecureProperty, Ref<SecureInt>, Ref<SecureLong>, Ref<SecureString>>;

}  // namespace tarnwick::velto::teskel::util
