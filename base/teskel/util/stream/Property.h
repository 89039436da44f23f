// A container of plain values; see PropertyBase.h.
#pragma once

#include "base/teskel/util/stream/PropertyBase.h"

namespace tarnwick::velto::teskel::util {

class Property : public PropertyList<Property, int32_t, int64_t, String> {
public:
    using PropertyList::Load_iOS_OLD;
    using PropertyList::PropertyList;
    using PropertyList::Read_iOS_OLD;

    // Shares nothing. Defined in one place, as is the end of an XProperty, because hundreds of files include
    // these two: each would compile all that a container can do.
    Ref<Property> ToProperty() const override;

    static constexpr bool DropsSurplus = true;
};

}  // namespace tarnwick::velto::teskel::util
