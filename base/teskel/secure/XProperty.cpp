/*
 * Builds a masked container by copying a plain Property through CopyOf, and explicitly
 * instantiates the PropertyList base for the masked number and text types.
 */
#include "base/teskel/secure/XProperty.h"

#include "base/teskel/util/stream/PropertyList.h"

namespace tarnwick::velto::teskel::secure {

XProperty::XProperty(const util::Property& property) {
    CopyOf(property);
}
XProperty::~XProperty() = default;

}  // namespace tarnwick::velto::teskel::secure

template class tarnwick::velto::teskel::util::PropertyList<
    tarnwick::velto::teskel::secure::XProperty, tarnwick::velto::teskel::secure::XInt,
    tarnwick::velto::teskel::secure::XLong, tarnwick::velto::teskel::secure::XString>;
