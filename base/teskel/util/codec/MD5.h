// The MD5 digest, which the online service asks for. It protects nothing.
#pragma once

#include "base/Array.h"
#include "host/Digest.h"

namespace tarnwick::velto::teskel::util {

class MD5 {
public:
    // 32 hexadecimal digits in small letters.
    static String GetValue(const Bytes& buf) { return String::FromUtf8(host::Digest("MD5", buf.Span())); }
};

}  // namespace tarnwick::velto::teskel::util
