/*
 * Compiles the plain Property's PropertyList once, with a few small operations of the containers.
 */
#include "base/teskel/util/stream/PropertyList.h"

namespace tarnwick::velto::teskel::util {

String PropertyBase::GetTypeTag(int32_t type) {
    // The order must follow the TYPE_ numbers, which index this table: 3 gives "str".
    static const String kTags[] = {u"pro", u"int", u"lng", u"str", u"bin"};
    return type >= 0 && type < TYPE_END ? kTags[type] : String();
}

void PropertyBase::DisposeBin() {
    for (Bytes& block : detail::ElementsOf(bins))
        block = Bytes(0);
}

Ref<Property> Property::ToProperty() const {
    return New<Property>(*this);
}

template class PropertyList<Property, int32_t, int64_t, String>;

}  // namespace tarnwick::velto::teskel::util
