// The first two steps of compiling a formula, which know nothing of properties yet.
#pragma once

#include <vector>

#include "base/String.h"

namespace tarnwick::velto::framework::formula {

// Spells out the short forms and the other spellings: "x += 5", "-x", "price+10%", "200の5%", "a <> b",
// "(a)AND(b)", "[name]a,b", one condition on each line. Spaces go, even within quotes.
String RewriteFormula(const String& text);

// Operators, brackets and operands. A name and the list of arguments behind it are one token; a list or a
// quotation that is still open at the end is dropped.
std::vector<String> CutIntoTokens(const String& text);

bool IsWhiteSpace(char16_t unit);

}  // namespace tarnwick::velto::framework::formula
