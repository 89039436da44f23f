// A container of plain values; see PropertyBase.h.
#pragma once

#include "base/teskel/util/stream/PropertyBase.h"

namespace tarnwick::velto::teskel::util {

class Property : public PropertyList<Property, int32_t, int64_t, String> {
public:
    using PropertyList::Load_iOS_OLD;
    using PropertyList::PropertyList;
    using PropertyList::Read_iOS_OLD;

    Ref<Property> ToProperty() const override { return New<Property>(*this); }  // shares nothing

    static constexpr bool DropsSurplus = true;
};

}  // namespace tarnwick::velto::teskel::util
