// The container of the online services' records, built on the older masked holders; see PropertyBase.h.
// Loaded numbers are set in the holders that are there: whoever shares a holder sees them.
#pragma once

#include "base/teskel/util/masked/SecureNumber.h"
#include "base/teskel/util/masked/SecureString.h"
#include "base/teskel/util/stream/Property.h"

namespace tarnwick::velto::teskel::util {

template <class P>
struct PropertySlot<Ref<SecureValue<P>>> {
    using Holder = Ref<SecureValue<P>>;
    static Holder Of(P value) { return New<SecureValue<P>>(value); }
    static Holder Of(const Holder& holder) { return holder; }  // shared
    static P Plain(const Holder& holder) { return holder->Get(); }
    static void Load(Holder& holder, P value) { holder->Set(value); }
};

template <>
struct PropertySlot<Ref<SecureString>> {
    using Holder = Ref<SecureString>;
    static Holder Of(const String& text) { return SecureString::ValueOf(text); }
    static Holder Of(const Holder& holder) { return Of(SecureString::ToString(holder)); }
    static String Plain(const Holder& holder) { return holder->Get(); }
    static void Load(Holder& holder, const String& text) { holder = Of(text); }
};

class SecureProperty
    : public PropertyList<SecureProperty, Ref<SecureInt>, Ref<SecureLong>, Ref<SecureString>> {
public:
    using PropertyList::PropertyList;
    // What a service stores for a new player: zeros, an empty text, and empty blocks.
    static Ref<SecureProperty> OfNewPlayer(int32_t ints, int32_t bins);

    Ref<Property> Get() const { return ToProperty(); }

    static constexpr bool DropsSurplus = false;
};

}  // namespace tarnwick::velto::teskel::util
