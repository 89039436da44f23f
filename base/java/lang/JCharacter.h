// A boxed unit of text, and what kind of letter it is; see Wrapper.h.
#pragma once

#include "base/java/lang/Wrapper.h"

namespace tarnwick::java::lang {

class JCharacter : public Wrapper<char16_t> {
public:
    using Wrapper::Wrapper;
    char16_t CharValue() const { return value_; }

    static bool IsDigit(char16_t ch);  // the decimal digits of every script, full width included
    static bool IsLowerCase(char16_t ch) { return IsLower(ch); }
    static bool IsUpperCase(char16_t ch) { return IsUpper(ch); }
    static char16_t ToLowerCase(char16_t ch) { return ToLower(ch); }
    static char16_t ToUpperCase(char16_t ch) { return ToUpper(ch); }
};

}  // namespace tarnwick::java::lang
