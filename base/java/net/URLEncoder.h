#pragma once

#include "base/String.h"

namespace tarnwick::java::net {

// Texts in the query of an address. Every byte becomes "%" and two digits, letters and digits too; only "*",
// "-", "." and "_" stay, and a space becomes "+". Servers see exactly this form, so it must not change.
class URLEncoder {
public:
    static String Encode(const String& s, const String& encoding = u"UTF-8");
};

}  // namespace tarnwick::java::net
