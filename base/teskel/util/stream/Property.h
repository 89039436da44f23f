// A container of plain values; see PropertyBase.h.
#pragma once

#include "base/teskel/util/stream/PropertyBase.h"

namespace tarnwick::velto::teskel::util {

class Property : public PropertyList<Property, int32_t, int64_t, String> {
public:
    using PropertyList::Load_iOS_OLD;
    using PropertyList::PropertyList;
    using PropertyList::Read_iOS_OLD;

    // The result shares nothing with this one. Like the destructor of XProperty it stands in a source file:
    // otherwise each of the hundreds of files that include these headers would compile all of PropertyList.
    Ref<Property> ToProperty() const override;

    static constexpr bool DropsSurplus = true;
};

}  // namespace tarnwick::velto::teskel::util
