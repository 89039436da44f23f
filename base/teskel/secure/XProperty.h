// The container of save slots, whose numbers and texts lie masked in memory; see PropertyBase.h. Slots are
// read and written in place: slots.ints[i] = 5.
#pragma once

#include "base/teskel/secure/XString.h"
#include "base/teskel/util/stream/Property.h"

namespace tarnwick::velto::teskel::secure {

class XProperty : public util::PropertyList<XProperty, XInt, XLong, XString> {
public:
    using PropertyList::Load_iOS_OLD;
    using PropertyList::PropertyList;
    using PropertyList::Read_iOS_OLD;
    explicit XProperty(const util::Property& property);
    ~XProperty() override;

    Ref<util::Property> Get() const { return ToProperty(); }

    static constexpr bool DropsSurplus = false;
};

}  // namespace tarnwick::velto::teskel::secure
