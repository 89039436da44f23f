// The MD5 digest, which the online service asks for. It protects nothing.
#pragma once

#include "base/Array.h"

namespace tarnwick::velto::teskel::util {

class MD5 {
public:
    static String GetValue(const Bytes& buf);  // 32 hexadecimal digits in small letters
};

}  // namespace tarnwick::velto::teskel::util
